// Finds the WPS and the welder that a weld names.
import { nameKey } from '../../../base/kernel/common/text.ts'
import { stampKey } from '../../../trade/typed-values.ts'
import type { WelderRecord, WpsRecord } from './records.ts'

/** Where rows share a number, the first holds. A row without a number is still being typed. */
export function wpsByNumber(register: readonly WpsRecord[]): Map<string, WpsRecord> {
  return byName(register, row => nameKey(row.number))
}

export function welderByStamp(register: readonly WelderRecord[]): Map<string, WelderRecord> {
  return byName(register, row => stampKey(row.stamp))
}

function byName<Row>(register: readonly Row[], keyOf: (row: Row) => string): Map<string, Row> {
  const rows = new Map<string, Row>()
  for (const row of register) {
    const key = keyOf(row)
    if (key && !rows.has(key)) rows.set(key, row)
  }
  return rows
}
