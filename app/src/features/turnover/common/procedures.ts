// The procedures of the welds in a turnover book, however the weld log writes them.
import { nameKey } from '../../../base/kernel/common/text.ts'
import type { WpsRecord } from '../../welding/common/records.ts'
import { wpsRowsNamed } from '../../welding/common/registers.ts'
import type { TurnoverScope } from './scope.ts'

/** All revisions of each, in the order of the register; and what it does not know. */
export function proceduresOf({ wps }: Pick<TurnoverScope, 'wps'>, register: readonly WpsRecord[]) {
  const rowsOf = wpsRowsNamed(register)
  const named = wps.map(written => ({ written, rows: rowsOf(written) }))
  const used = new Set(named.flatMap(({ rows }) => rows.map(({ number }) => nameKey(number))))
  return {
    rows: register.filter(({ number }) => used.has(nameKey(number))),
    unknown: named.filter(({ rows }) => rows.length === 0).map(({ written }) => written),
  }
}
