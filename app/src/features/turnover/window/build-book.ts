// "Build turnover PDF": the host joins the book while the user works on, and tells what it had to leave out.
import { today } from '../../../base/kernel/common/days.ts'
import { plural } from '../../../base/kernel/common/text.ts'
import { proj } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { isDialogOpen, modal } from '../../../base/page/dialogs.ts'
import { html } from '../../../base/page/html.ts'
import { showFailure, toast } from '../../../base/page/toast.ts'
import type { BuiltBook } from '../../../base/reports/common/channels.ts'
import { exportName } from '../../../base/reports/common/file-name.ts'
import { buildBook } from '../../../base/reports/window/build-book.ts'
import { toParts } from './assemble.ts'
import { scopeNow } from './turnover-state.ts'

/** Of the scope's name, which can list twenty drawings: systems take 255 characters in all. */
const LONGEST_LABEL = 80

/**
 * Shared by all calls of build, so one book is made at a time.
 */
let isBuilding = false

async function build(): Promise<void> {
  const { label, welds } = scopeNow()
  // Both early returns come before the flag is set and outside the try, so a refused call does not
  // clear the flag of the build that is running.
  if (welds.length === 0) return toast('No welds in this scope')
  if (isBuilding) return toast('The last book is still being built')
  // Set before the first await; otherwise a second click could get past the check above while
  // toParts is still writing pages.
  isBuilding = true
  try {
    const parts = await toParts()
    // The documents of a part also include reports printed together, which carry html and no
    // stored copy. They are not counted as filed.
    const filed = parts.flatMap(({ docs = [] }) => docs.filter(doc => 'stored' in doc)).length
    toast(`Building turnover package: ${plural(parts.length, 'section')}, ${plural(filed, 'filed document')}…`)
    // Each run of other characters becomes one space: 'Drawings: ISO-2, ISO-9' gives 'Drawings
    // ISO-2 ISO-9'. The last trim is for a cut that lands right behind a word and leaves a space
    // at the end.
    const short = label
      .replace(/[^\p{L}\p{M}\p{N}_-]+/gu, ' ')
      .trim()
      .slice(0, LONGEST_LABEL)
      .trim()
    const { name } = proj()
    const built = await buildBook({
      suggestedName: exportName(name, `Turnover ${short}`, today(), 'pdf'),
      title: `${name} — turnover package (${label})`,
      parts,
    })
    // Without a result there is nothing to tell. The wait is inside the try, so isBuilding stays
    // set until tell is through, including its wait for another dialog to close.
    if (built) await tell(built)
  } catch (failure) {
    showFailure(`Could not build the turnover package: ${(failure as Error).message}`)
  } finally {
    // Runs after a failure too, or one failed build would block all later ones until a restart.
    isBuilding = false
  }
}

async function tell({ pages, sections, skipped }: BuiltBook): Promise<void> {
  const said = `${plural(pages, 'page')}, ${plural(sections, 'section')}`
  const lacks = skipped.length > 0 ? ` — ${plural(skipped.length, 'document')} left out` : ''
  // Told before the wait below, so the user hears of the saved file even while a form stays open.
  toast(`Turnover package saved: ${said}${lacks}`)
  if (skipped.length === 0) return
  // Minutes have passed: a form that is open now is not wiped out.
  while (isDialogOpen()) await new Promise(resolve => setTimeout(resolve, 500))
  // Reached just when documents were skipped; the toast gives their number, this list their titles
  // and reasons.
  await modal(() => ({
    title: 'Turnover package saved',
    body: html`<p>${plural(pages, 'page')}, ${plural(sections, 'bookmarked section')}. These filed documents were left out:</p>
      <ul class="left-out">${skipped.map(({ title, reason }) => html`<li>${title} — ${reason}</li>`)}</ul>`,
    foot: html`<button class="button main-action" data-act="close-modal" autofocus>OK</button>`,
  }))
}

export function installBuild(): void {
  EXT.actions['to-build'] = build
}
