// The procedures of the welds in a turnover book, however the weld log writes them.
import { nameKey } from '../../../base/kernel/common/text.ts'
import type { WpsRecord, WpsRevision } from '../../welding/common/records.ts'
import { wpsRowsNamed } from '../../welding/common/registers.ts'
import { revisionFor } from '../../welding/common/wps-revisions.ts'
import type { TurnoverScope } from './scope.ts'

/** All revisions of each, in the order of the register, but for those in force at other times; and what it lacks. */
export function proceduresOf({ wps, welds }: Pick<TurnoverScope, 'wps' | 'welds'>, register: readonly WpsRecord[]) {
  const rowsOf = wpsRowsNamed(register)
  const named = new Map(wps.map(written => [written, rowsOf(written)]))
  const used = new Set([...named.values()].flat().map(({ number }) => nameKey(number)))
  const madeTo = new Set(welds.flatMap(weld => (named.get(weld.wps ?? '') ?? []).map(row => revisionFor(row, weld))))
  const inForce = (row: WpsRecord): WpsRevision[] => {
    const revisions = [...(row.earlier ?? []), row].filter(one => madeTo.has(one))
    return revisions.length > 0 ? revisions : [row]
  }
  return {
    rows: register.filter(({ number }) => used.has(nameKey(number))).flatMap(inForce),
    unknown: [...named].flatMap(([written, rows]) => (rows.length === 0 ? written : [])),
  }
}
