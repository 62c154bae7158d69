// A drawing may have been numbered anew since a report was written: then its weld 3 is another one than that of today.
import type { Day } from '../../../base/kernel/common/records.ts'
import type { KnownWeld } from '../../../papers/readers/nde/known-welds.ts'
import { numbersOn } from '../../welding/common/former-numbers.ts'
import { pWelds, weldsById } from '../../welding/window/weld-list.ts'
import type { Item, Row } from './nde-item.ts'

/**
 * Reads a report by the numbers that the welds had on its day, unless only those of today are of welds that were made by
 * then. Where both may be, the user decides: these rows are not ticked.
 */
export function readByNumbersThen(read: (known: readonly KnownWeld[]) => Item): Item {
  const now = read(pWelds())
  const day = lastDay(now)
  const numberOn = numbersOn(day, pWelds())
  if (pWelds().every(weld => numberOn(weld) === weld.weldNo)) return now
  const known = pWelds().flatMap(weld => {
    const weldNo = numberOn(weld)
    return weldNo === undefined ? [] : [{ ...weld, weldNo }]
  })
  const then = read(known)
  const today = new Map(now.rows.map(row => [nameOf(row), row.weldId]))
  const moved = then.rows.filter(row => (today.get(nameOf(row)) ?? row.weldId) !== row.weldId)
  const isMade = (id: string | undefined) => isMadeBy(day, id)
  const tellsThen = moved.some(row => isMade(row.weldId) && !isMade(today.get(nameOf(row))))
  const tellsNow = moved.some(row => !isMade(row.weldId) && isMade(today.get(nameOf(row))))
  if (tellsNow && !tellsThen) return now
  if (tellsNow || !tellsThen) for (const row of moved) row.include = false
  return then
}

const nameOf = ({ weldNo, drawing, method = '' }: Row): string => `${weldNo} ${drawing} ${method}`

const isMadeBy = (day: Day, id = ''): boolean => {
  const { weldDate } = weldsById().get(id) ?? {}
  return Boolean(weldDate) && weldDate! <= day
}

/** The report was written no earlier. */
const lastDay = ({ data, rows }: Item): Day =>
  rows.reduce((last, { date = '' }) => (date > last ? date : last), data.date)
