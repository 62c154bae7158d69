// What came in through the gate, and the welds that its heats went into.
import { today } from '../../../base/kernel/common/days.ts'
import type { SheetRow } from '../../../base/kernel/common/records.ts'
import { nextRef } from '../../../base/kernel/common/references.ts'
import { plainOrder, plural } from '../../../base/kernel/common/text.ts'
import { db, mine } from '../../../base/kernel/window/database.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { editRecord, type FieldDef } from '../../../base/kernel/window/record-editor.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { mayWrite } from '../../../base/kernel/window/rights.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { askConfirm } from '../../../base/page/dialogs.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { type Column, register } from '../../../base/page/register.ts'
import { showUndo } from '../../../base/page/toast.ts'
import { FORMS } from '../../materials/common/save-heat.ts'
import { heatsOf } from '../../materials/common/weld-heats.ts'
import { weldsOfHeats } from '../../materials/window/welds-of-heats.ts'
import { editNcr } from '../../ncrs/window/ncrs.ts'
import { staffNames } from '../../quality/window/staff-names.ts'
import { myName } from '../../quality/window/user.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { usedOn } from '../../welding/window/used-on.ts'
import { weldPapers } from '../../welding/window/weld-drawer.ts'
import type { ReceivingRecord } from '../common/records.ts'
import { heatList, newHeats, supplierProblem } from '../common/suppliers.ts'

/**
 * The first one is preset in a new receipt, so their order matters.
 */
const CHECKS = ['Markings, MTR, dimensions, visual', 'Markings and MTR', 'Visual only', 'Quantity only']

const RECEIVING_DEFS: FieldDef<ReceivingRecord>[] = [
  { k: 'ref', label: 'Receipt / report no.' },
  { k: 'date', label: 'Date', type: 'date' },
  {
    k: 'supplier',
    label: 'Supplier',
    // A getter, because this constant is built once on loading: each read gives the suppliers of
    // that moment, each with its status beside the name.
    get list() {
      return db.suppliers.map(({ name, status }) => [name, status] as const)
    },
  },
  { k: 'po', label: 'PO / packing list' },
  { k: 'items', label: 'Items received (description, size, quantity)', type: 'textarea', full: true },
  {
    k: 'heats',
    label: 'Heat numbers (comma separated — added to the material register)',
    type: 'textarea',
    rows: 2,
    full: true,
  },
  { k: 'spec', label: 'Material spec / grade' },
  { k: 'form', label: 'Form', type: 'select', options: ['', ...FORMS] },
  {
    k: 'checks',
    label: 'Checked',
    type: 'select',
    options: CHECKS,
  },
  {
    k: 'result',
    label: 'Result',
    type: 'select',
    options: ['Accepted', 'Accepted with remarks', 'On hold', 'Rejected'],
  },
  { k: 'inspector', label: 'Inspector', list: 'staffNames' },
  { k: 'remarks', label: 'Remarks', type: 'textarea', full: true },
]

/**
 * `heatList` brings the typed heats to the form by which the welds are looked up. A weld that
 * joins H-1 and H-2 is found twice when both came with this receipt, and the Set counts it once.
 */
function weldsOf({ heats }: ReceivingRecord): WeldRecord[] {
  const byHeat = weldsOfHeats()
  return [...new Set(heatList(heats).flatMap(heat => byHeat.get(heat) ?? []))]
}

/**
 * Saves the receipt first, and only then adds its heats to the material register or offers an NCR.
 * Both later steps work from the saved record, so whatever is answered there, the receipt stays.
 */
async function editReceipt(id?: string): Promise<void> {
  const receipt = mine('receiving').find(one => one.id === id)
  const saved = await editRecord({
    list: 'receiving',
    id: receipt && id,
    title: receipt ? `Receiving ${receipt.ref}` : 'Receiving inspection',
    fields: RECEIVING_DEFS,
    preset: {
      ref: nextRef('RI', mine('receiving')),
      date: today(),
      checks: CHECKS[0],
      result: 'Accepted',
      inspector: myName(),
    },
    // A new receipt has no `before`, and so no welds to show.
    extra: before => html`${staffNames()}${before && usedOn(weldsOf(before))}`,
    deleted: 'Record deleted',
    // The edited values lie over the stored ones, so that a change of the date alone is still
    // judged with the stored supplier. A barred or unlisted supplier is no hard stop: who confirms
    // gets undefined and the save goes on, who declines sees the problem at the supplier field.
    async check(values, before) {
      const { supplier = '', date = '' } = { ...before, ...values }
      const problem = supplierProblem(supplier, db.suppliers, date)
      return problem && !(await askConfirm(`${problem}. Save anyway?`)) ? { supplier: problem } : undefined
    },
  })
  if (!saved) return
  // `newHeats` leaves out what the project's register has, so saving the same receipt again adds
  // nothing twice. It returns records without an id, which they get here. Heats are only added:
  // one struck from a receipt later stays in the register.
  const heats = newHeats(saved, mine('materials'), today()).map(heat => ({ ...heat, id: uid() }))
  // The register has a right of its own; without it the receipt is saved and the register left
  // alone.
  if (heats.length > 0 && mayWrite('materials')) {
    const said = `${plural(heats.length, 'heat')} added to the material register`
    // Must come before `db.materials` is replaced, since the step to go back to is the one without
    // the new heats.
    takeUndo(said)
    db.materials = [...(db.materials ?? []), ...heats]
    commit(heats)
    showUndo(said)
  }
  // A rejected receipt has brought in no heats above. The question follows every save with this
  // result, also when an older receipt is edited.
  if (saved.result === 'Rejected' && (await askConfirm('Raise a supplier NCR for this rejection?')))
    await raiseNcr(saved)
}

/**
 * An order "PO-118" stays as it is, "118" becomes "PO 118", and an empty one "PO —". The supplier
 * is handed over under the exact name, by which `supplierScores` counts NCRs.
 */
function raiseNcr({ ref, supplier, po, items, remarks }: ReceivingRecord) {
  // The first line of the items makes the title; where it is empty, the receipt's number stands
  // in.
  const [item] = items.split('\n')
  // Most orders have it in their number.
  const order = /^PO\b/i.test(po) ? po : `PO ${po || '—'}`
  return editNcr(undefined, {
    title: `Rejected at receiving: ${item || ref}`,
    supplier,
    description: `${ref} from ${supplier} (${order}) rejected at receiving. ${remarks}`.trim(),
  })
}

const COLUMNS: readonly Column<ReceivingRecord>[] = [
  { label: 'Date', cell: ({ date }) => date },
  { label: 'Receipt', cell: ({ ref }) => html`<b>${ref}</b>` },
  { label: 'Supplier', cell: supplierCell, style: 'whole' },
  { label: 'PO', cell: ({ po }) => po },
  { label: 'Items', cell: ({ items }) => items, style: 'wide' },
  { label: 'Heats', cell: ({ heats }) => heatList(heats).join(', ') },
  { label: 'Welds', cell: receipt => weldsOf(receipt).length || '', style: 'number' },
  {
    label: 'Result',
    // "Accepted with remarks" and "On hold" get neither colour, and an empty result reads
    // "Pending".
    cell: ({ result }) =>
      html`<span class="tag ${result === 'Accepted' ? 'good' : result === 'Rejected' && 'bad'}">${result || 'Pending'}</span>`,
  },
  { label: 'Inspector', cell: ({ inspector }) => inspector },
]

/**
 * Judges by the supplier's status now, not on the day of the receipt as `supplierProblem` does. So
 * an old delivery that raises no flag can still carry a tag here, and "Conditional" and "Pending"
 * are shown too. Receipts without a supplier get none.
 */
function supplierCell({ supplier: name }: ReceivingRecord): Html {
  const supplier = db.suppliers.find(one => one.name === name)
  const problem =
    !name || supplier?.status === 'Approved' ? '' : supplier ? supplier.status || 'not approved' : 'not on list'
  return html`${name} ${problem && html`<span class="tag bad">${problem}</span>`}`
}

/**
 * Newest first, as b is compared with a.
 */
export const receivingTab = (): Html =>
  register({
    id: 'receiving',
    label: 'Receiving inspection',
    columns: COLUMNS,
    rows: mine('receiving').sort((a, b) => plainOrder(b.date, a.date)),
    open: 'rcv-edit',
    empty: { text: 'No receiving inspections yet.' },
  })

/**
 * The heats go out as typed, while the table shows them in upper case and without duplicates.
 */
export const receivingRow = (receipt: ReceivingRecord): SheetRow => ({
  Ref: receipt.ref,
  Date: receipt.date,
  Supplier: receipt.supplier,
  PO: receipt.po,
  Items: receipt.items,
  Heats: receipt.heats,
  Result: receipt.result,
  Inspector: receipt.inspector,
  Remarks: receipt.remarks,
})

/** From a weld to the receipts of its heats. */
function receiptLinks(weld: WeldRecord): Html[] {
  // One heat in common is enough. The weld's heats are compared as they come with the keys from
  // `heatList`, so both sides must be written alike.
  const heats = heatsOf(weld)
  const receipts = mine('receiving').filter(receipt => heatList(receipt.heats).some(heat => heats.includes(heat)))
  return receipts.map(
    ({ id, ref, supplier }) =>
      html`<button class="button small" data-act="rcv-edit" data-id="${id}" title="${supplier}">Received ${ref}</button>`,
  )
}

/**
 * "rcv-edit" is called from the table and from the buttons among a weld's papers, which carry the
 * receipt's id in `data-id`.
 */
export function installReceiving(): void {
  EXT.lists.receiving = { labels: () => RECEIVING_DEFS, ofProject: 'receiving report' }
  EXT.actions['rcv-new'] = () => editReceipt()
  EXT.actions['rcv-edit'] = ({ dataset }) => editReceipt(dataset.id)
  weldPapers.add(receiptLinks)
}
