// Import / export: what leaves the app, the user's own copies, and deletions in bulk.
import { proj } from '../../kernel/window/database.ts'
import { EXT } from '../../kernel/window/registry.ts'
import { screenHead } from '../../kernel/window/screen.ts'
import { extendable } from '../../page/extendable.ts'
import { type Html, html } from '../../page/html.ts'
import { slot } from '../../page/slot.ts'
import { PRODUCT } from '../../product.ts'
import { exportButtons, installExports } from './export.ts'

/** What the user brings in stands first. */
export const uploadSections = slot()

/** Below the exports: what follows on a delivered job. */
export const afterExports = slot()

/** Further sections, such as the demo project's. */
export const dataSections = slot()

/** Behind "About", in the last line. */
export const lastLinks = slot()

interface Deletion {
  place: number
  title: string
  /** What goes, and what stays. */
  text: () => string
  button: string
  action: string
  value?: string
}

export const bulkDeletions: Deletion[] = []

type Button = [label: string, action: string]

export const buttonRow = (buttons: Button[]): Html =>
  html`<div class="buttons">${buttons.map(
    ([label, action]) => html`<button class="button" data-act="${action}">${label}</button>`,
  )}</div>`

export const dataSection = (title: string, note: string, content: Html): Html =>
  html`<div class="section-head"><div><h2>${title}</h2><p>${note}</p></div></div>${content}`

/** Where the data are kept, and the button that shows the place. */
export const dataPlace = extendable((): { text: string; button: Button } => ({
  text: 'All data stays on this computer.',
  button: ['Show data file', 'reveal'],
}))

const dataView = (): Html => html`${screenHead('Import / export', dataPlace().text)}
  ${uploadSections()}
  ${dataSection(
    'Export reports',
    'Excel workbooks for the client or turnover package.',
    buttonRow([
      ...exportButtons.map(({ label, action }): Button => [label, action]),
      ['Full QC workbook', 'export-all'],
    ]),
  )}
  ${afterExports()}
  ${dataSection(
    'Backup',
    'Save the records of every project to a file, or restore them from one, which replaces the current data. The files of reports, certificates and drawings are not in it.',
    buttonRow([['Save backup…', 'backup'], ['Restore backup…', 'restore'], dataPlace().button]),
  )}
  ${dataSections()}
  <div class="section-head"><h2>Delete in bulk</h2></div>
  <div class="card tight">${bulkDeletions.toSorted((a, b) => a.place - b.place).map(deletion)}</div>
  <p class="between muted">Each delete asks you to type a word to confirm and can be undone right after. Save a backup first if you may need the data later.</p>
  <p class="muted">${PRODUCT} · <button class="link" data-act="about">About</button>${lastLinks()}</p>`

const deletion = ({ title, text, button, action, value }: Deletion): Html =>
  html`<div class="line"><div><b>${title}</b><p class="muted">${text()}</p></div>
    <button class="button danger" data-act="${action}" data-v="${value}">${button}</button></div>`

export function installReports(): void {
  installExports()
  EXT.views.data = { draw: dataView, label: 'Import / export', icon: 'data', section: 'Data', place: 10 }
  bulkDeletions.push({
    place: 20,
    title: 'Delete this project',
    text: () => `“${proj().name}” with all its records. What that is, you see before anything is deleted.`,
    button: 'Delete project…',
    action: 'del-project',
  })
}
