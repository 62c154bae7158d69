// The Export tab: the package for the client, the hand-off to the weld log, and what comes after the delivery.
import { localTime } from '../../../base/kernel/common/days.ts'
import { inShort, plural } from '../../../base/kernel/common/text.ts'
import { ACTIONS } from '../../../base/page/events.ts'
import { type Html, html } from '../../../base/page/html.ts'
import type { ExportedPackage } from '../common/exported.ts'
import { figures, TABS, tabHead } from './frame.ts'
import { allRows, countsOf } from './numbers.ts'
import { adopt, project, projectOpened } from './open-project.ts'
import { rateButton } from './rate-job.ts'
import { countToRead } from './read-sheets.ts'
import { packageTwiceNote } from './revised-sheets.ts'
import { askForTarget, sendBox } from './send-joints.ts'
import { numbersNow, settleNumbers } from './settle-numbers.ts'
import { fileButton, folderButton, isWriting, writePapers } from './write-papers.ts'

/** Of the open project, since it was opened. */
let exported: ExportedPackage | undefined

/**
 * Needs an open project. It is called again at each redraw while the tab is shown, so the figures
 * follow the project.
 */
function draw(): Html {
  const rows = allRows()
  // Flagged joints are counted and told of, but do not hold up the export. The button is disabled
  // when there are no joints, while sheets are still being read, or while papers are being
  // written.
  const toCheck = rows.filter(({ check }) => check).length
  const sheets = project!.drawings.filter(({ excluded }) => !excluded).length
  const { lastExport } = project!
  const toRead = countToRead()
  return html`${tabHead(
    'Export',
    'Weld map PDFs (editable markups kept clear of the drawing’s text), the Excel weld log, and a cover sheet merged into one package PDF.',
  )}
    <section class="card">${figures([
      ['Isometrics', sheets],
      ['Joints', rows.length],
      ['Still to check', toCheck, true],
    ])}
      ${
        toCheck > 0 &&
        html`<p class="note between">${plural(toCheck, 'joint is', 'joints are')} flagged (size at a reducer, HOLD or AI-placed). You can export now; they are listed on the Notes tab of the weld log.</p>`
      }
      ${toRead > 0 && html`<p class="note between">${plural(toRead, 'sheet is', 'sheets are')} still being read.</p>`}
      ${packageTwiceNote()}
      <div class="buttons between"><button class="button main-action" data-act="export-package" data-once ${
        (rows.length === 0 || toRead > 0 || isWriting) && html`disabled`
      }>Export package…</button>
        ${lastExport && html`<span class="muted">Last export ${localTime(lastExport.at)}</span>`}</div>
      ${exported && result(exported)}</section>
    ${sendBox(rows)}
    <section class="card"><h2>After delivery</h2>
      <p>Ask the client how you did. The email opens in your mail program, ready to send.</p>
      <div class="buttons between">${rateButton()}</div></section>`
}

function result({ package: book, log, rows, report }: ExportedPackage): Html {
  // Sheets on which every tag was placed drop out. A drawing ISO-7 with 3 unplaced tags reads
  // "ISO-7 (3)".
  const crowded = report
    .filter(({ unplaced }) => unplaced > 0)
    .map(({ drawing, unplaced }) => `${drawing} (${unplaced})`)
  // Sheets without vector content that have joints. They also bear on the sentence above: with no
  // crowded sheet but at least one scan, the claim that every tag found clear space is withheld,
  // and the advice to look at the scans stands alone.
  const scans = project!.drawings.filter(sheet => !sheet.vector && countsOf(sheet).joints > 0)
  return html`<p><b>Done — ${plural(rows, 'joint')}</b></p>
    <div class="buttons between">${fileButton('Open package PDF', book)}${fileButton('Open weld log', log)}${folderButton(book)}${rateButton(folderOf(book))}</div>
    <p class="muted">${
      crowded.length > 0
        ? `Some tags found no clear space and were left as circles only: ${crowded.join(', ')}. Move them in your PDF tool, or lower the tag size.`
        : scans.length === 0 && 'Every tag found clear space on its sheet.'
    }</p>
    ${scans.length > 0 && html`<p class="muted">On a scan a tag can cover lines of the drawing. Look at ${inShort(scans.map(({ number }) => number))}.</p>`}`
}

const ISSUED = {
  than: 'than in the last package',
  known: 'Whoever has that package knows them by the old ones.',
  label: 'Use new numbers',
}

async function exportPackage(): Promise<void> {
  // The numbers of the last package, or undefined before the first one. When this is not settled,
  // no file is asked for and the last result stays on the page.
  if (!(await settleNumbers(project!.lastExport?.numbers, ISSUED))) return
  // Read before the writing starts, so that an edit made during the wait does not get into the
  // record of this package.
  const numbers = numbersNow()
  const answer = await writePapers('wm:export:run', 'Package')
  // Without an answer both the shown result and the project's last export remain as they were.
  if (!answer) return
  exported = answer
  const lastExport = { at: new Date().toISOString(), dir: folderOf(answer.package), rows: answer.rows, numbers }
  // Built on the state at this moment, not on the one from before the wait, which would drop
  // changes made in between.
  adopt(state => ({ ...state, lastExport }))
}

/**
 * Cuts off the last slash of either kind and what follows it: D:\out\Unit 5.pdf gives D:\out. A
 * name without a slash comes back unchanged.
 */
const folderOf = (file: string): string => file.replace(/[\\/][^\\/]*$/, '')

export function installExport(): void {
  // The frame calls opened when the tab comes into view, not at each redraw, so the target is not
  // asked for again after every edit.
  TABS.export = { label: 'Export', place: 60, draw, opened: askForTarget }
  ACTIONS['export-package'] = exportPackage
  projectOpened.extend(next => () => {
    // The files belong to the project that was open before.
    exported = undefined
    next()
  })
}
