// How a weld was made tells which one a log means, whatever its number is.
import { NUMCMP } from '../../../base/kernel/common/text.ts'
import { stampKey, weldersOf } from '../../../trade/typed-values.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { openRejects } from '../../welding/common/results.ts'
import { plainName } from '../../welding/common/weld-identity.ts'

/** What a log says of a weld. */
export type Logged = Partial<WeldRecord>

/** When, by whom and of what a weld was made, as far as the log tells. */
export function inDetail(rows: readonly Logged[]): (weld: Logged) => string {
  const parts = PARTS.filter(key => rows.some(row => row[key] !== undefined))
  return weld => madeBy(weld) && [madeBy(weld), ...parts.map(key => weld[key])].map(plainName).join('|')
}

/** Those of which `tell` says the same, where as many are on record as in the log. */
export function pairedBy(
  tell: (weld: Logged) => string,
  welds: readonly WeldRecord[],
  rows: readonly Logged[],
): (readonly [WeldRecord, Logged])[] {
  const logged = Map.groupBy(inOrder(rows), tell)
  return [...Map.groupBy(inOrder(welds), tell)].flatMap(([how, alike]) => {
    const same = logged.get(how) ?? []
    return how && same.length === alike.length ? alike.map((weld, at) => [weld, same[at]!] as const) : []
  })
}

/** Made on another day and of other pipe or, where that is not told, by others. A reject may have been made anew. */
export function isAnotherWeld(row: Logged, weld: Logged = {}): boolean {
  if (!weld.weldDate || !row.weldDate || weld.weldDate === row.weldDate) return false
  if (weld.visual === 'Reject' || openRejects(weld).length > 0) return false
  const told = PARTS.filter(key => weld[key] && row[key])
  if (told.some(key => plainName(weld[key]) !== plainName(row[key]))) return true
  const welders = weldersOf(weld.welders).map(stampKey)
  return !told.includes('heat1') && !weldersOf(row.welders).some(stamp => welders.includes(stampKey(stamp)))
}

const PARTS = ['size', 'heat1', 'heat2'] as const

/** When and by whom; nothing of a weld that is not even fit up. */
export const madeBy = ({ weldDate, fitUpDate, welders }: Logged): string =>
  weldDate || fitUpDate ? [weldDate || `fit up ${fitUpDate}`, ...weldersOf(welders).map(stampKey).sort()].join(' ') : ''

export const inOrder = <Weld extends Logged>(welds: readonly Weld[]): Weld[] =>
  welds.toSorted((a, b) => NUMCMP(a.weldNo, b.weldNo))
