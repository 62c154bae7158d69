// Inspections at the supplier's shop, before anything is sent.
import { today } from '../../../base/kernel/common/days.ts'
import type { SheetRow } from '../../../base/kernel/common/records.ts'
import { plainOrder } from '../../../base/kernel/common/text.ts'
import { db, mine } from '../../../base/kernel/window/database.ts'
import { editRecord, type FieldDef } from '../../../base/kernel/window/record-editor.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { type Column, register } from '../../../base/page/register.ts'
import { staffNames } from '../../quality/window/staff-names.ts'
import { myName } from '../../quality/window/user.ts'
import type { SourceInspectionRecord } from '../common/records.ts'

/**
 * Used twice: as the fields of the editor and as the labels of the list.
 */
const SOURCE_DEFS: FieldDef<SourceInspectionRecord>[] = [
  { k: 'date', label: 'Date', type: 'date' },
  {
    k: 'supplier',
    label: 'Supplier',
    // Read from the database each time, so that a supplier added after loading is offered too.
    // Only names are given here, without the status that receipts show beside them.
    get list() {
      return db.suppliers.map(({ name }) => name)
    },
  },
  { k: 'scope', label: 'Scope (items, PO, hold points witnessed)', type: 'textarea', full: true },
  {
    k: 'result',
    label: 'Result',
    type: 'select',
    options: ['Satisfactory', 'Satisfactory with remarks', 'Unsatisfactory'],
  },
  { k: 'inspector', label: 'Inspector', list: 'staffNames' },
  { k: 'report', label: 'Report no.' },
  { k: 'findings', label: 'Findings', type: 'textarea', full: true },
]

/**
 * There is no check, unlike for receipts: an inspection at a barred or unlisted shop is saved
 * without a question, and it touches neither the material register nor the NCRs. `staffNames` is
 * passed as a function, and goes with the inspector field, which names that list.
 */
const editInspection = (id?: string) =>
  editRecord({
    list: 'sourceInsp',
    id,
    title: 'Source inspection',
    fields: SOURCE_DEFS,
    preset: { date: today(), result: 'Satisfactory', inspector: myName() },
    extra: staffNames,
    deleted: 'Record deleted',
  })

const COLUMNS: readonly Column<SourceInspectionRecord>[] = [
  { label: 'Date', cell: ({ date }) => date },
  { label: 'Supplier', cell: ({ supplier }) => supplier, style: 'wide' },
  { label: 'Scope', cell: ({ scope }) => scope, style: 'wide' },
  {
    label: 'Result',
    // Stricter than for receipts: "Satisfactory with remarks" is marked bad as well, since only
    // the plain "Satisfactory" is good. An empty result shows no tag at all.
    cell: ({ result }) =>
      result && html`<span class="tag ${result === 'Satisfactory' ? 'good' : 'bad'}">${result}</span>`,
    style: 'whole',
  },
  { label: 'Inspector', cell: ({ inspector }) => inspector },
  { label: 'Report', cell: ({ report }) => report },
]

/**
 * Holds only what `mine` gives, the latest date on top.
 */
export const sourceTab = (): Html =>
  register({
    id: 'sourceInspections',
    label: 'Source inspections',
    columns: COLUMNS,
    rows: mine('sourceInsp').sort((a, b) => plainOrder(b.date, a.date)),
    open: 'si-edit',
    empty: { text: 'No source (shop) inspections yet.' },
  })

/**
 * One line of the workbook's sheet. The findings are not among its columns, so they are read in
 * the editor.
 */
export const sourceRow = (inspection: SourceInspectionRecord): SheetRow => ({
  Date: inspection.date,
  Supplier: inspection.supplier,
  Scope: inspection.scope,
  Result: inspection.result,
  Inspector: inspection.inspector,
  Report: inspection.report,
})

/**
 * "si-edit" is what a row of the table opens, and "si-new" the button above the tabs; a new name
 * has to be changed in both places.
 */
export function installSourceInspections(): void {
  EXT.lists.sourceInsp = { labels: () => SOURCE_DEFS, ofProject: 'source inspection' }
  EXT.actions['si-new'] = () => editInspection()
  EXT.actions['si-edit'] = ({ dataset }) => editInspection(dataset.id)
}
