// What an NDE report says beside the results that were read from it: a line that rejects, a weld without a result, a
// total that differs. A click adds the weld.
import { plural } from '../../../base/kernel/common/text.ts'
import { type Html, html } from '../../../base/page/html.ts'
import type { KnownWeld } from '../../../papers/readers/nde/known-welds.ts'
import { overlooked, type ReadResult, type Said } from '../../../papers/readers/nde/overlooked.ts'

/**
 * With 11 welds left over, 8 get a button and the text ends in "and 3 more".
 */
const MOST_SHOWN = 8

/**
 * Compares what the report says with the results read, to which the card also adds those of welds
 * that are not in the log, so that these do not count as overlooked.
 */
export function ndeOverlooked(at: number, said: Said, read: readonly ReadResult[]): Html {
  const { rejects, welds, totals } = overlooked(said, read)
  // The button changes nothing itself: it carries the place of the report, the weld and the result
  // to the "review-add-row" action. An empty result leaves the choice to the user.
  const add = (label: string, weld?: KnownWeld, result = '') =>
    html`<button type="button" class="button small" data-act="review-add-row" data-i="${at}" data-weld="${weld?.id}" data-result="${result}">${label}</button>`
  // A weld in a rejecting line is not offered again without a result. The set compares objects, so
  // both lists must hold the same ones.
  const rejected = new Set(rejects.flatMap(({ welds }) => welds))
  const others = welds.filter(weld => !rejected.has(weld))
  return html`${
    rejects.length > 0 &&
    html`<div class="overlooked"><p class="problem">The report speaks of rejects that were not read as such. Compare the page:</p>
      <ul>${rejects
        .slice(0, MOST_SHOWN)
        .map(
          ({ line, welds: [weld] }) =>
            html`<li>“${line}” ${weld ? add(`Reject ${weld.weldNo}`, weld, 'Reject') : add('+ Add the weld', undefined, 'Reject')}</li>`,
        )}</ul></div>`
  }${
    others.length > 0 &&
    html`<div class="overlooked"><p class="problem">The report lists ${plural(others.length, 'weld')} for which no result was read:
      ${others.slice(0, MOST_SHOWN).map(weld => html`${add(`+ ${weld.weldNo}`, weld)} `)}${others.length > MOST_SHOWN && html`and ${others.length - MOST_SHOWN} more`}</p></div>`
  }${totals.map(({ line }) => html`<p class="problem">The report says “${line}”, which is not what was read. Compare the page.</p>`)}`
}
