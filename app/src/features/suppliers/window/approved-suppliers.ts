// The approved supplier list: what each supplier may deliver, until when, and how its deliveries turned out.
import { today } from '../../../base/kernel/common/days.ts'
import type { SheetRow } from '../../../base/kernel/common/records.ts'
import { NUMCMP } from '../../../base/kernel/common/text.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { editRecord, type FieldDef } from '../../../base/kernel/window/record-editor.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { type Column, register } from '../../../base/page/register.ts'
import { SUP_SCOPES, type SupplierRecord } from '../common/records.ts'
import { isIsoExpired, isReviewDue, statusFrom, supplierScores } from '../common/suppliers.ts'

/**
 * Serves both the editor and the labels of the list. `barredSince` has no field here, since
 * `check` derives it from the status.
 */
const SUPPLIER_DEFS: FieldDef<SupplierRecord>[] = [
  { k: 'name', label: 'Supplier name' },
  { k: 'location', label: 'Location' },
  { k: 'contact', label: 'Contact (name, email, phone)', full: true },
  {
    k: 'status',
    label: 'Status',
    type: 'select',
    options: ['Approved', 'Conditional', 'Pending', 'Suspended', 'Not approved'],
  },
  { k: 'approved', label: 'Approved on', type: 'date' },
  { k: 'reviewDue', label: 'Next review', type: 'date' },
  { k: 'iso', label: 'ISO 9001 certified', type: 'select', options: ['', 'Yes', 'No'] },
  { k: 'isoExpires', label: 'Certificate expires', type: 'date' },
  { k: 'stamps', label: 'ASME / NB stamps, other approvals' },
  { k: 'basis', label: 'Basis of approval (audit, questionnaire, history)', full: true },
  { k: 'notes', label: 'Notes', type: 'textarea', full: true },
  { k: 'scopes', label: 'Approved to supply', type: 'several', options: SUP_SCOPES },
]

/**
 * An id that no supplier has opens the form for a new one: `supplier && id` is then undefined, so
 * the title and the id always agree.
 */
function editSupplier(id?: string) {
  const supplier = db.suppliers.find(one => one.id === id)
  return editRecord({
    list: 'suppliers',
    id: supplier && id,
    title: supplier ? supplier.name : 'Add supplier',
    fields: SUPPLIER_DEFS,
    preset: { status: 'Pending', scopes: [] },
    deleted: 'Record deleted',
    // Whenever a status comes in, `barredSince` is worked out from the stored one and written into
    // the same values. Going from "Suspended" to "Not approved" keeps the first day, going to
    // "Approved" empties it, and a new supplier entered as barred gets today. The name falls back
    // to the stored one only where the values hold none; a name that was emptied is '' and is
    // refused.
    check(values, before) {
      if (values.status) Object.assign(values, statusFrom(before ?? {}, values.status, today()))
      return (values.name ?? before?.name) ? undefined : { name: 'Name is required' }
    },
  })
}

/** How a supplier stands, wherever one is named. */
function supStatusTag(supplier: SupplierRecord): Html {
  const { status = '' } = supplier
  // "Conditional" and "Pending" stay without a colour, and a missing status reads as "Pending".
  // The ISO tag below appears whatever the status is, while `supplierFlags` reports an expired
  // certificate for approved suppliers only.
  const look = status === 'Approved' ? 'good' : status === 'Not approved' || status === 'Suspended' ? 'bad' : ''
  return html`<span class="tag ${look}">${status || 'Pending'}</span>${
    isReviewDue(supplier, today()) && html` <span class="tag bad">review due</span>`
  }${isIsoExpired(supplier, today()) && html` <span class="tag bad">ISO cert expired</span>`}`
}

/**
 * A function, so that each drawing groups the receipts and NCRs anew, and does it once for all
 * rows instead of once per cell. It also lets `qualitySystem`, a const further down, be set before
 * it is read.
 */
const columns = (): readonly Column<SupplierRecord>[] => {
  const scoreOf = supplierScores(db.receiving, db.ncrs)
  return [
    {
      label: 'Supplier',
      cell: ({ name, location }) => html`<b>${name}</b> <small class="muted">${location}</small>`,
      style: 'wide',
    },
    { label: 'Scope', cell: ({ scopes }) => scopes.join(', '), style: 'wide' },
    { label: 'Status', cell: supStatusTag, style: 'whole' },
    { label: 'Approved', cell: ({ approved }) => approved },
    { label: 'Review due', cell: ({ reviewDue }) => reviewDue },
    { label: 'Quality system', cell: qualitySystem, style: 'wide' },
    { label: 'Receipts', cell: supplier => scoreOf(supplier).receipts, style: 'number' },
    {
      label: 'Accepted',
      // No receipts give a dash, while a supplier whose deliveries all failed shows 0%. The test
      // must be for undefined, as 0 is falsy too.
      cell: supplier => {
        const { rate } = scoreOf(supplier)
        return rate === undefined ? '—' : `${rate}%`
      },
      style: 'number',
    },
    { label: 'NCRs', cell: supplier => scoreOf(supplier).ncrs || '', style: 'number' },
  ]
}

/**
 * With iso "Yes" and stamps "U, PP" it reads "ISO 9001 · U, PP"; with iso "No" the stamps stand
 * alone, without a dot. The expiry date follows whenever there is one.
 */
const qualitySystem = ({ iso, stamps, isoExpires }: SupplierRecord): Html =>
  html`${[iso === 'Yes' && 'ISO 9001', stamps].filter(Boolean).join(' · ')} ${
    isoExpires && html`<small class="muted">to ${isoExpires}</small>`
  }`

/**
 * `toSorted` makes a copy, so drawing the tab leaves the stored order of `db.suppliers` as it is.
 */
export const suppliersTab = (): Html =>
  register({
    id: 'approvedSuppliers',
    label: 'Approved suppliers',
    columns: columns(),
    rows: db.suppliers.toSorted((a, b) => NUMCMP(a.name, b.name)),
    open: 'sup-edit',
    empty: {
      text: 'No suppliers yet. Add each supplier with what it is approved to supply.',
      buttons: [['Add supplier', 'sup-new']],
    },
  })

/**
 * The rows keep the stored order. A supplier without receipts gets an empty "Accepted %", not 0,
 * so that it can't be mistaken for one with only bad deliveries; receipts and NCRs are written as
 * 0.
 */
export function supplierRows(): SheetRow[] {
  const scoreOf = supplierScores(db.receiving, db.ncrs)
  return db.suppliers.map(supplier => {
    const { receipts, rate, ncrs } = scoreOf(supplier)
    return {
      Supplier: supplier.name,
      Location: supplier.location,
      Scope: supplier.scopes.join(', '),
      Status: supplier.status,
      Approved: supplier.approved,
      'Review Due': supplier.reviewDue,
      ISO: supplier.iso,
      'ISO Expires': supplier.isoExpires,
      Stamps: supplier.stamps,
      Receipts: receipts,
      'Accepted %': rate ?? '',
      NCRs: ncrs,
    }
  })
}

/**
 * The table and the workbook both call `scopes.join`, which throws where the array is missing;
 * hence the empty one in `always`. The action names must match those in the table's `open` and in
 * the buttons, and the edit action takes the id from the clicked element's data.
 */
export function installApprovedSuppliers(): void {
  EXT.lists.suppliers = { labels: () => SUPPLIER_DEFS, always: { name: '', scopes: [] } }
  EXT.actions['sup-new'] = () => editSupplier()
  EXT.actions['sup-edit'] = ({ dataset }) => editSupplier(dataset.id)
}
