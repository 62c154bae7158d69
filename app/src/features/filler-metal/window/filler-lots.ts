// Every lot of filler metal with its certificate, and the welds that it went into.

import { today, validDate } from '../../../base/kernel/common/days.ts'
import { addTo } from '../../../base/kernel/common/groups.ts'
import type { SheetRow } from '../../../base/kernel/common/records.ts'
import { remember } from '../../../base/kernel/common/remember.ts'
import { listed, nameKey, plainOrder } from '../../../base/kernel/common/text.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { memoData } from '../../../base/kernel/window/flags.ts'
import { askHost } from '../../../base/kernel/window/host.ts'
import { editRecord, type FieldDef } from '../../../base/kernel/window/record-editor.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import type { Choice } from '../../../base/page/fields.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { type Column, register } from '../../../base/page/register.ts'
import { toast } from '../../../base/page/toast.ts'
import { withInchMark } from '../../../trade/measures.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { LIMIT, lengthLabel } from '../../welding/window/size-unit.ts'
import { usedOn } from '../../welding/window/used-on.ts'
import { weldsInOrder } from '../../welding/window/weld-list.ts'
import { FILLER_CLASSES, isLowHyd } from '../common/filler-metal.ts'
import type { FillerLotRecord } from '../common/records.ts'

/**
 * The fields of the lot editor, also given to EXT.lists as the labels of this list. Label and list
 * are getters where their text depends on data that can change after this module has loaded.
 */
const LOT_DEFS: FieldDef<FillerLotRecord>[] = [
  { k: 'lot', label: 'Lot / heat no.' },
  { k: 'cls', label: 'AWS classification', list: FILLER_CLASSES },
  { k: 'sfa', label: 'SFA / AWS spec' },
  {
    k: 'size',
    get label() {
      return lengthLabel('Size (in)')
    },
    asText: LIMIT,
  },
  { k: 'maker', label: 'Manufacturer / brand' },
  { k: 'received', label: 'Received', type: 'date' },
  { k: 'qty', label: 'Quantity' },
  { k: 'unit', label: 'Unit', type: 'select', options: ['lb', 'kg', 'cans', 'spools', 'boxes'] },
  { k: 'expires', label: 'Expiry / use by', type: 'date' },
  { k: 'certNo', label: 'Certificate no.' },
  { k: 'po', label: 'PO' },
  {
    k: 'supplier',
    label: 'Supplier',
    // Read at each access, so a supplier added later is offered too.
    get list() {
      return db.suppliers.map(({ name }) => name)
    },
  },
  { k: 'notes', label: 'Notes', full: true },
]

/**
 * An index from the name key of a lot to the welds that took it, in the order of weldsInOrder. A
 * weld with "L1, L2" is entered under both lots. The table, the editor and the workbook all look
 * up here instead of searching all welds for each lot.
 */
const weldsByLot = () =>
  memoData('welds by filler lot', () => {
    const found = new Map<string, WeldRecord[]>()
    // The Set keeps a weld from being listed twice under a lot that was typed twice on it. The
    // keys are made with nameKey, as in weldsOfLot; the two must stay alike or lookups find
    // nothing.
    const lotsIn = remember((lots: string | undefined) => new Set(listed(lots).map(nameKey)))
    for (const weld of weldsInOrder()) for (const lot of lotsIn(weld.fillerLots)) addTo(found, lot, weld)
    return found
  })

/** The project's welds that took a lot. */
export const weldsOfLot = (lot: string): readonly WeldRecord[] => weldsByLot().get(nameKey(lot)) ?? []

/**
 * The comparison is strict, so a lot can still be used on its expiry date and is expired from the
 * next day on. An empty text sorts before any date, so without validDate a lot with no expiry
 * would count as expired.
 */
export const isExpired = ({ expires }: FillerLotRecord): boolean => validDate(expires) && expires < today()

/** For fields that name a lot: "L7018 · E7018-1 · 1/8"". */
export const lotChoices = (lots: readonly FillerLotRecord[] = db.consumables): Choice[] =>
  lots.map(({ lot, cls, size }) => [lot, [lot, cls, withInchMark(size)].filter(Boolean).join(' · ')])

const allWelds = (lot: string): Html =>
  html`<button type="button" class="button small" data-act="filler-welds" data-v="${lot}">Show all…</button>`

/**
 * Serves for adding and editing. Without an id, or with one that no lot has, the id passed on is
 * undefined and the form opens for a new lot.
 */
function editLot(id?: string): Promise<FillerLotRecord | undefined> {
  const lot = db.consumables.find(one => one.id === id)
  return editRecord({
    list: 'consumables',
    id: lot && id,
    title: lot ? `Filler lot ${lot.lot}` : 'Add filler lot',
    fields: LOT_DEFS,
    preset: { received: today(), unit: 'lb' },
    // The certificate buttons and the list of welds need a stored lot, so nothing is added below
    // the form while a lot is new.
    extra: saved =>
      html`${
        saved &&
        html`<p class="buttons">${saved.certDoc && html`<button type="button" class="button small" data-act="open-doc" data-doc="${saved.certDoc}">Open certificate</button>`}
          <button type="button" class="button small" data-act="lot-cert" data-id="${saved.id}">${saved.certDoc ? 'Replace' : 'Attach'} certificate file</button></p>
        ${usedOn(weldsOfLot(saved.lot), allWelds(saved.lot))}`
      }`,
    deleted: 'Record deleted',
    // The typed values are laid over the stored record, so a field that is absent from values
    // still counts with its stored content. The class is normalised in values itself, which is
    // what gets saved: "e7018" is kept as "E7018". A missing lot number is reported before a
    // missing class.
    check(values, before) {
      const { lot: number, cls } = { ...before, ...values }
      if (values.cls) values.cls = nameKey(values.cls)
      const missing = 'Lot number and AWS class are required'
      return number ? (cls ? undefined : { cls: missing }) : { lot: missing }
    },
  })
}

/** The lot's editor stays open, with all that was typed there. */
async function attachCertificate(id: string): Promise<void> {
  // The user may take any time over the file dialog, so the lot is looked up only afterwards. If
  // no file was chosen or the lot is gone by then, nothing changes.
  const file = await askHost('doc:attach', 'consumables')
  const lot = db.consumables.find(one => one.id === id)
  if (!file || !lot) return
  // Only the reference to the stored file is kept on the lot, and it has to be set before commit
  // is called with the record. An earlier reference is replaced.
  lot.certDoc = file.stored
  toast('Certificate attached')
  commit(lot)
}

const COLUMNS: readonly Column<FillerLotRecord>[] = [
  { label: 'Lot / heat', cell: ({ lot }) => html`<b>${lot}</b>` },
  { label: 'AWS class', cell: ({ cls }) => cls },
  { label: 'SFA', cell: ({ sfa }) => sfa },
  { label: 'Size', cell: ({ size }) => size },
  { label: 'Manufacturer', cell: ({ maker }) => maker },
  { label: 'Received', cell: ({ received }) => received },
  { label: 'Qty', cell: ({ qty, unit }) => qty && `${qty} ${unit}` },
  {
    label: 'Expires',
    // An expired date gets a red tag; an empty or future one appears as plain text.
    cell: lot => (isExpired(lot) ? html`<span class="tag bad">${lot.expires}</span>` : lot.expires),
  },
  { label: 'Low-H', cell: ({ cls }) => isLowHyd(cls) && 'yes' },
  {
    label: 'Welds',
    // With no welds the cell yields false instead of a button, so there is no link to an empty
    // list. Otherwise the number opens the traceability tab through the action filler-welds.
    cell: ({ lot }) => {
      const { length } = weldsOfLot(lot)
      return (
        length > 0 &&
        html`<button class="link" data-act="filler-welds" data-v="${lot}" title="Show these welds">${length}</button>`
      )
    },
    style: 'number',
  },
  {
    label: 'Cert',
    // A stored file comes first, as a button with the certificate number as its tooltip. Without a
    // file the number alone is shown, and the red tag "none" appears only if both are missing.
    cell: ({ certDoc, certNo }) =>
      certDoc
        ? html`<button class="button small" data-act="open-doc" data-doc="${certDoc}" title="${certNo}">Cert</button>`
        : certNo || html`<span class="tag bad">none</span>`,
  },
]

/**
 * The arguments of plainOrder are swapped to put the lot received last at the top. toSorted works
 * on a copy, so the register keeps its own order, and a lot without a received date is compared as
 * an empty text.
 */
export const lotsTab = (): Html =>
  register({
    id: 'fillerLots',
    label: 'Filler lots',
    columns: COLUMNS,
    rows: db.consumables.toSorted((a, b) => plainOrder(b.received ?? '', a.received ?? '')),
    open: 'lot-edit',
    empty: {
      text: 'No filler lots yet. Add each lot (heat) of electrodes and wire as it is received, with its certificate (AWS A5 / SFA conformance).',
      buttons: [['Add filler lot', 'lot-new']],
    },
  })

/**
 * A workbook row has the plain fields of a lot. The number of welds comes from the same index as
 * the table, so both show the same count.
 */
export const lotRow = (lot: FillerLotRecord): SheetRow => ({
  Lot: lot.lot,
  'AWS Class': lot.cls,
  SFA: lot.sfa,
  Size: lot.size,
  Manufacturer: lot.maker,
  Received: lot.received,
  Qty: lot.qty,
  Unit: lot.unit,
  Expires: lot.expires,
  'Cert No': lot.certNo,
  PO: lot.po,
  Supplier: lot.supplier,
  'Welds Used On': weldsOfLot(lot.lot).length,
})

/**
 * The buttons carry their record's id in data-id. If it is missing, lot-edit opens the form for a
 * new lot, while lot-cert gets an empty id, which leads to no change.
 */
export function installFillerLots(): void {
  EXT.lists.consumables = { labels: () => LOT_DEFS }
  EXT.actions['lot-new'] = () => editLot()
  EXT.actions['lot-edit'] = ({ dataset }) => editLot(dataset.id)
  EXT.actions['lot-cert'] = ({ dataset }) => attachCertificate(dataset.id ?? '')
}
