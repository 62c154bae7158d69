// The dialog with all that a WPS says for the checks, also what the register has no column for.
import { db } from '../../../base/kernel/window/database.ts'
import { editRecord, type FieldDef } from '../../../base/kernel/window/record-editor.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { toast } from '../../../base/page/toast.ts'
import { inCodes } from '../../../trade/processes.ts'
import type { WpsRecord } from '../common/records.ts'
import { limitDoubt } from '../common/weld-entry.ts'
import { replacedBy } from '../common/wps-revisions.ts'
import { LIMIT, lengthLabel, showWall } from './size-unit.ts'

/**
 * PQR has to stay first: UNTOLD_BASIS cuts off the first entry and puts an empty value labelled
 * PQR in its place.
 */
export const WPS_BASIS = ['PQR', 'SWPS', 'Prequalified']

/** A WPS that names none is qualified by a PQR. */
const UNTOLD_BASIS = [['', 'PQR'] as const, ...WPS_BASIS.slice(1)]

/**
 * Called for each dialog, so that the thickness labels and hints show the unit in force at that
 * time.
 */
const fields = (): FieldDef<WpsRecord>[] => [
  { k: 'number', label: 'WPS no.' },
  { k: 'revision', label: 'Revision' },
  { k: 'process', label: 'Process', hint: 'e.g. GTAW/SMAW' },
  { k: 'pNos', label: 'P-Nos', hint: 'e.g. 1, 8' },
  { k: 'thkMin', label: lengthLabel('Min thickness (in)'), hint: `e.g. ${showWall('0.0625')}`, asText: LIMIT },
  { k: 'thkMax', label: lengthLabel('Max thickness (in)'), hint: `e.g. ${showWall('0.75')}`, asText: LIMIT },
  { k: 'diaQual', label: 'Diameter qualified', hint: 'e.g. 2-7/8" OD and over', asText: LIMIT },
  { k: 'positions', label: 'Positions', hint: 'e.g. All' },
  { k: 'fNo', label: 'F-No' },
  { k: 'fillers', label: 'Filler', hint: 'e.g. ER70S-2' },
  { k: 'preheat', label: 'Min preheat (°F)', hint: 'e.g. 50' },
  { k: 'pwht', label: 'PWHT' },
  { k: 'basis', label: 'Qualified by', type: 'select', options: WPS_BASIS },
  { k: 'pqr', label: 'PQR / SWPS' },
]

async function editWps(id: string): Promise<void> {
  // An unknown id gives neither number nor basis. If the basis is missing, the select below offers
  // the empty value as PQR, so the dialog shows what holds without claiming that somebody chose
  // it.
  const { number, basis } = db.wps.find(wps => wps.id === id) ?? {}
  const saved = await editRecord({
    list: 'wps',
    id,
    title: number ? `WPS ${number}` : 'WPS without a number',
    fields: fields().map(field => (field.k === 'basis' && !basis ? { ...field, options: UNTOLD_BASIS } : field)),
    // Works on `values` in place and returns a message by field, or undefined if nothing is wrong.
    check(values, before) {
      // What replacedBy returns is merged into the values to be stored. A revision changed from 1
      // to 2 thus adds revision 1 to the earlier ones.
      if (before) Object.assign(values, replacedBy(before, values.revision))
      if (values.process) values.process = inCodes(values.process)
      // Only a number that was emptied is refused; an undefined one passes.
      if (values.number === '') return { number: 'WPS number is required' }
      // The minimum is looked at first, so if both limits are in doubt, only its message appears.
      const wrong = (['thkMin', 'thkMax'] as const).find(limit => limitDoubt(values[limit]))
      return wrong && { [wrong]: limitDoubt(values[wrong]) }
    },
    deleted: 'WPS deleted',
  })
  if (saved) toast('WPS saved')
}

export function installWpsEditor(): void {
  EXT.actions['edit-wps'] = button => editWps(button.dataset.id ?? '')
}
