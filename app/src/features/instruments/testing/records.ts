// Instruments for tests: in service, without a calibration unless told.
import type { CalibrationEntry, EquipmentRecord } from '../common/records.ts'

/**
 * The given fields are spread last and win over the defaults. Each call without a calHistory gets
 * a new array, so recording into one instrument leaves the others alone.
 */
export const instrument = (number: string, fields: Partial<EquipmentRecord> = {}): EquipmentRecord => ({
  ...{ id: number, number, type: 'Pressure gauge', make: '', model: '', serial: '', range: '' },
  ...{ calDate: '', calInterval: '12', calDue: '', calBy: '', certNo: '', location: '' },
  ...{ status: 'In service', calHistory: [], ...fields },
})

/**
 * Unless told otherwise the entry counts as good for lastGood.
 */
export const calibrated = (
  date: string,
  due: string,
  asFound: CalibrationEntry['asFound'] = 'In tolerance',
): CalibrationEntry => ({ date, due, by: '', certNo: '', asFound })
