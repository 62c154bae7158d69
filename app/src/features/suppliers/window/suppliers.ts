// Suppliers: who is approved for what, what they delivered, and what was inspected at their shops.
import { today } from '../../../base/kernel/common/days.ts'
import { db, mine } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { html } from '../../../base/page/html.ts'
import { tabbedScreen } from '../../../base/reports/window/tabbed-screen.ts'
import { NCR_FIELDS } from '../../ncrs/window/ncrs.ts'
import { supplierFlags } from '../common/suppliers.ts'
import { installApprovedSuppliers, supplierRows, suppliersTab } from './approved-suppliers.ts'
import { installSupplierDemo } from './demo.ts'
import { installReceiving, receivingRow, receivingTab } from './receiving.ts'
import { installSourceInspections, sourceRow, sourceTab } from './source-inspections.ts'

/**
 * The empty first choice lets an NCR stay without a cause.
 */
const CAUSE_CATEGORIES = [
  '',
  'Workmanship',
  'Material',
  'Procedure',
  'Design / drawing',
  'Supplier',
  'Inspection / NDE',
  'Documentation',
  'Equipment',
  'Other',
]

/**
 * Only registers things. Labels, tabs, sheets and flags are handed over as functions, so that they
 * read the database when they are called and not at this moment. The buttons name actions that the
 * install calls at the end put in place.
 */
export function installSuppliers(): void {
  tabbedScreen({
    screen: 'suppliers',
    label: 'Suppliers',
    icon: 'suppliers',
    section: 'Welding QC',
    place: 100,
    heading: 'Suppliers',
    text: "Approved supplier list with scope, approval and review dates and quality certifications; receiving inspections that add heat numbers to the material register; shop (source) inspections; and each supplier's acceptance rate and NCRs.",
    buttons: html`<button class="button" data-act="si-new">Source inspection</button>
      <button class="button" data-act="rcv-new">Receiving inspection</button>
      <button class="button main-action" data-act="sup-new">Add supplier</button>`,
    tabs: [
      { key: 'avl', label: () => `Approved suppliers (${db.suppliers.length})`, draw: suppliersTab },
      { key: 'receiving', label: () => `Receiving inspection (${mine('receiving').length})`, draw: receivingTab },
      { key: 'source', label: () => `Source inspections (${mine('sourceInsp').length})`, draw: sourceTab },
    ],
    workbook: {
      what: 'Suppliers',
      // The suppliers are the whole company's, and their scores count all projects, while the
      // other two sheets are limited to what `mine` returns. The receipts in the first sheet can
      // therefore add up to more than the second one lists.
      sheets: () => [
        { name: 'Approved suppliers', rows: supplierRows() },
        { name: 'Receiving', rows: mine('receiving').map(receivingRow) },
        { name: 'Source inspections', rows: mine('sourceInsp').map(sourceRow) },
      ],
    },
  })
  // Suppliers are checked as a whole, but receipts only through `mine`, so a bad delivery is not
  // reported for another project.
  EXT.flags.push(() => supplierFlags(db.suppliers, mine('receiving'), today()))
  // The supplier field is what ties an NCR to a supplier: its text must equal the name exactly to
  // count in the score. `raiseNcr` fills the same key.
  NCR_FIELDS.push(
    {
      k: 'supplier',
      label: 'Supplier (supplier NCR)',
      // A getter, so that the choices follow the list of suppliers as it changes.
      get list() {
        return db.suppliers.map(({ name }) => name)
      },
    },
    { k: 'causeCat', label: 'Cause category', type: 'select', options: CAUSE_CATEGORIES },
    { k: 'cost', label: 'Cost of the nonconformance ($)' },
    { k: 'hours', label: 'Rework hours' },
  )
  installApprovedSuppliers()
  installReceiving()
  installSourceInspections()
  installSupplierDemo()
}
