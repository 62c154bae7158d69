// Transmittals: what was sent to whom, as a list that the client's document control system takes in.
import { today } from '../../../base/kernel/common/days.ts'
import { nextRef } from '../../../base/kernel/common/references.ts'
import { plainOrder } from '../../../base/kernel/common/text.ts'
import { mine } from '../../../base/kernel/window/database.ts'
import { askHost } from '../../../base/kernel/window/host.ts'
import { editRecord, type FieldDef } from '../../../base/kernel/window/record-editor.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { type Column, register } from '../../../base/page/register.ts'
import { showFailure, toast } from '../../../base/page/toast.ts'
import { inFileName } from '../../../base/reports/common/file-name.ts'
import { PURPOSES, type Transmittal } from '../common/records.ts'
import { transmittalCsv } from '../common/transmittal-csv.ts'
import { TR_SOURCES } from './sent-documents.ts'

const COLUMNS: readonly Column<Transmittal>[] = [
  { label: 'No.', cell: ({ number }) => html`<b>${number}</b>` },
  { label: 'Date', cell: ({ date }) => date },
  { label: 'To', cell: ({ to }) => to, style: 'wide' },
  { label: 'Purpose', cell: ({ purpose }) => purpose, style: 'whole' },
  { label: 'Documents', cell: ({ rows }) => rows.length, style: 'number' },
  {
    ...{ label: 'File', unseen: true, stays: true },
    cell: ({ id }) => html`<button class="button small" data-act="tr-csv" data-id="${id}">CSV</button>`,
  },
]

/**
 * The arguments are swapped to put the latest date on top.
 */
export const transmittalsTab = (): Html =>
  register({
    id: 'transmittalList',
    label: 'Transmittals',
    columns: COLUMNS,
    rows: mine('transmittals').sort((a, b) => plainOrder(b.date, a.date)),
    open: 'tr-edit',
    empty: {
      text: 'No transmittals yet. A transmittal lists the documents you send (ITPs, procedures, drawings, reports) as a CSV your document control system can import.',
      buttons: [['New transmittal…', 'tr-new']],
    },
  })

/**
 * Shared by the form for a new transmittal and the one for an existing one. The documents are
 * missing here on purpose of the rule that a sent list doesn't change: only the new form adds
 * them.
 */
const FIELDS: readonly FieldDef<Transmittal>[] = [
  { k: 'number', label: 'Transmittal no.' },
  { k: 'date', label: 'Date', type: 'date' },
  { k: 'to', label: 'To' },
  { k: 'purpose', label: 'Purpose', type: 'select', options: PURPOSES },
]

/**
 * Asks for the details, stores the transmittal with a copy of the chosen registers' contents, and
 * then offers the CSV for saving.
 */
async function newTransmittal(): Promise<void> {
  // Each option is a pair of key and label. The counts are taken as the form opens; the documents
  // themselves are read again on saving, so the two can differ.
  const sources = TR_SOURCES.map(
    ({ key, label, rows }) => [key, `${label} (${rows().length.toLocaleString('en')})`] as const,
  )
  // Waits until the form is closed, and gives the stored record or nothing if the user gave up.
  // The number offered follows from those already used in this project.
  const saved = await editRecord({
    list: 'transmittals',
    title: 'New transmittal',
    fields: [...FIELDS, { k: 'rows', label: 'Include', type: 'several', options: sources }],
    preset: {
      number: nextRef(
        'TR',
        mine('transmittals').map(({ number }) => ({ ref: number })),
      ),
      date: today(),
      purpose: 'For approval',
    },
    // Does more than check: it replaces the ticked keys in values with the documents, before the
    // record is stored.
    check(values) {
      // The form names the registers; what they hold now is what is sent.
      const ticked = values.rows as unknown as string[]
      // Follows the order of TR_SOURCES, not that of the ticks. The keys must be read out before
      // this line, as it overwrites them. Each row is copied with its type, so later changes to a
      // register don't reach the transmittal.
      values.rows = TR_SOURCES.filter(({ key }) => ticked.includes(key)).flatMap(({ label, rows }) =>
        rows().map(row => ({ ...row, type: label })),
      )
      // Looks at the documents, not the ticks: a ticked register that is empty, such as "ITPs
      // (0)", brings the same message as no tick at all.
      return values.rows.length > 0 ? undefined : { rows: 'Tick what to include' }
    },
  })
  // The record is already stored here. If the user closes the file dialog or writing fails, the
  // transmittal remains, and the CSV button of its row can make the file later.
  if (saved) await saveCsv(saved.id)
}

const find = (id = ''): Transmittal | undefined => mine('transmittals').find(transmittal => transmittal.id === id)

/** What it lists stays as it was sent. */
const editTransmittal = (id: string) =>
  editRecord({
    ...{ list: 'transmittals', id, title: `Transmittal ${find(id)?.number}`, fields: FIELDS, wide: true },
    // The documents are drawn as a plain table beside the fields, so they can be read but not
    // edited.
    extra: transmittal => html`<div class="table-box"><table>
      <thead><tr><th>Document</th><th>Title</th><th>Rev</th><th>Type</th></tr></thead>
      <tbody>${transmittal?.rows.map(
        ({ docNo, title, rev, type }) =>
          html`<tr><td>${docNo}</td><td class="wrap">${title}</td><td>${rev}</td><td>${type}</td></tr>`,
      )}</tbody></table></div>`,
    deleted: 'Transmittal deleted',
  })

/**
 * Serves both a new transmittal and the button in the list. The content comes from the stored
 * rows, so a file saved later lists the same documents as one saved at once.
 */
async function saveCsv(id: string): Promise<void> {
  const transmittal = find(id)
  if (!transmittal) return
  // A number from which no usable file name remains gives "Transmittal.csv".
  const file = {
    suggestedName: `${inFileName(transmittal.number) || 'Transmittal'}.csv`,
    content: transmittalCsv(transmittal),
    ext: 'csv',
    label: 'CSV',
  }
  try {
    // The answer is falsy when the user closes the dialog without choosing a file; then nothing is
    // said.
    if (await askHost('file:saveText', file)) toast('Transmittal saved')
  } catch (failure) {
    showFailure(`Could not save the file: ${(failure as Error).message}`)
  }
}

export function installTransmittals(): void {
  EXT.lists.transmittals = { ofProject: 'transmittal', always: { number: '', date: '', rows: [] } }
  EXT.actions['tr-new'] = newTransmittal
  EXT.actions['tr-edit'] = ({ dataset }) => editTransmittal(dataset.id ?? '')
  EXT.actions['tr-csv'] = ({ dataset }) => saveCsv(dataset.id ?? '')
}
