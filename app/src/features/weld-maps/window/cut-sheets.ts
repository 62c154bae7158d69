// Has the cut sheets of the spools written, and says what the shop should look at in them.
import { localTime } from '../../../base/kernel/common/days.ts'
import { plural } from '../../../base/kernel/common/text.ts'
import { ACTIONS } from '../../../base/page/events.ts'
import { type Html, html } from '../../../base/page/html.ts'
import type { ExportedCutSheets } from '../common/exported.ts'
import { adoptMaterials } from './materials.ts'
import { adopt, project, projectOpened } from './open-project.ts'
import { countToRead } from './read-sheets.ts'
import { numbersNow, settleNumbers } from './settle-numbers.ts'
import { fileButton, folderButton, isWriting, writePapers } from './write-papers.ts'

/** Of the open project, since it was opened. */
let exported: ExportedCutSheets | undefined

/**
 * Needs an open project. The time comes from the project's own state, while the result below it
 * comes from this window's memory, so a project just opened can show a last time and no result.
 */
export function cutSheetButtons(): Html {
  const { lastCutSheets } = project!
  return html`<div class="buttons between"><button class="button main-action" data-act="export-cut-sheets" data-once ${
    (isWriting || countToRead() > 0) && html`disabled`
  }>Export spool cut sheets (PDF + Excel)…</button>
    ${lastCutSheets && html`<span class="muted">Last cut sheets ${localTime(lastCutSheets.at)}</span>`}</div>
    ${exported && result(exported)}`
}

/**
 * Each remark appears only above zero: with confirm 3 and noBom 0, the warning tag is there and
 * the bill of materials remark is left out.
 */
const result = ({
  pdf,
  xlsx,
  spools,
  confirm,
  noBom,
}: ExportedCutSheets): Html => html`<p><b>${plural(spools, 'spool cut sheet')}</b>${
  confirm > 0 &&
  html` <span class="tag warn">${confirm} on shared sheets — items not assigned to a spool are marked "confirm spool"</span>`
}${noBom > 0 && html` <span class="muted">· ${noBom} with no bill of materials read</span>`}</p>
  <div class="buttons between">${fileButton('Open cut sheets PDF', pdf)}${fileButton('Open cut list (Excel)', xlsx)}${folderButton(pdf)}</div>`

const ISSUED = {
  than: 'than on the last cut sheets',
  known: 'The shop knows them by the old ones.',
  label: 'Use new numbers',
}

async function exportCutSheets(): Promise<void> {
  // Without earlier cut sheets, undefined is passed on. A falsy answer ends here, before anything
  // is written.
  if (!(await settleNumbers(project!.lastCutSheets?.numbers, ISSUED))) return
  // Taken before the wait for the writing: the project may change meanwhile, and the record should
  // hold the numbers the export began with.
  const numbers = numbersNow()
  const answer = await writePapers('wm:cutsheets:export', 'Cut sheets')
  if (!answer) return
  // What was read goes to the materials; the rest is what result() shows.
  const { read, ...files } = answer
  exported = files
  adoptMaterials(read)
  adopt(state => ({ ...state, lastCutSheets: { at: new Date().toISOString(), pdf: files.pdf, numbers } }))
}

export function installCutSheets(): void {
  ACTIONS['export-cut-sheets'] = exportCutSheets
  projectOpened.extend(next => () => {
    // Otherwise the buttons would open the files of the project before.
    exported = undefined
    next()
  })
}
