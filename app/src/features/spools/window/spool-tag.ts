// Where a spool is, in a word.
import { type Html, html } from '../../../base/page/html.ts'
import type { Traveler } from '../common/travelers.ts'

/**
 * The order of the checks ranks them: a hold hides everything else, even that the spool has
 * shipped, and a shipped spool no longer shows a bad step.
 */
export function spTag({ spool, isShipped, steps, now }: Traveler): Html {
  if (spool.hold?.on) return html`<span class="tag bad">HOLD</span>`
  if (isShipped) return html`<span class="tag good">shipped</span>`
  const trouble = steps.find(({ state }) => state === 'bad')
  return trouble
    ? html`<span class="tag bad">${trouble.stage.short} issue</span>`
    : html`<span class="tag">${now?.short}</span>`
}
