// A drawing may have been numbered anew since a report was written: then its weld 3 is another one than that of today.
import type { Day } from '../../../base/kernel/common/records.ts'
import { memoData } from '../../../base/kernel/window/flags.ts'
import type { KnownWeld } from '../../../papers/readers/nde/known-welds.ts'
import { stampKey, weldersOf } from '../../../trade/typed-values.ts'
import { numbersOn } from '../../welding/common/former-numbers.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { pWelds, weldsById } from '../../welding/window/weld-list.ts'
import type { Item, Row } from './nde-item.ts'

/**
 * Reads a report by the numbers that the welds had on its day, unless its welders or the days of welding tell that it
 * has the new ones already. Where nothing tells, the user decides: these rows are not ticked.
 */
export function readByNumbersThen(read: (known: readonly KnownWeld[]) => Item): Item {
  const now = read(pWelds())
  const day = lastDay(now)
  const known = knownOn(day)
  return known ? likelier(now, read(known), day) : now
}

/** Nothing where all welds have the same numbers still. Reports from before one renumbering share a list, and its index. */
function knownOn(day: Day): readonly KnownWeld[] | undefined {
  const ends = pWelds().flatMap(({ formerNumbers = [] }) => formerNumbers.map(({ until }) => until))
  const [next] = ends.filter(until => day < until).sort()
  return next === undefined ? undefined : memoData(`welds as numbered until ${next}`, () => numberedOn(day))
}

function numberedOn(day: Day): readonly KnownWeld[] {
  const numberOn = numbersOn(day, pWelds())
  return pWelds().flatMap(weld => {
    const weldNo = numberOn(weld)
    return weldNo === undefined ? [] : [{ ...weld, weldNo }]
  })
}

function likelier(now: Item, then: Item, day: Day): Item {
  const byName = new Map(now.rows.map(row => [nameOf(row), row.weldId]))
  const moved = then.rows.filter(row => (byName.get(nameOf(row)) ?? row.weldId) !== row.weldId)
  const fitting = moved.map(row => {
    const [was, is] = [row.weldId, byName.get(nameOf(row))!].map(id => weldsById().get(id)!)
    return [fits(row, was!, is!, day), fits(row, is!, was!, day)] as const
  })
  const tellsThen = fitting.some(([was, is]) => was && !is)
  const tellsNow = fitting.some(([was, is]) => is && !was)
  if (tellsThen !== tellsNow) return tellsThen ? then : now
  for (const row of moved) row.include = false
  return { ...then, ...(moved.length > 0 && { areNumbersUnsure: true }) }
}

const nameOf = ({ weldNo, drawing, method = '' }: Row): string => `${weldNo} ${drawing} ${method}`

/** Whether the row can mean a weld, which was made by then, rather than another one. */
function fits({ line = '' }: Row, weld: WeldRecord, other: WeldRecord, day: Day): boolean {
  const words = line.split(/[\s,;/|]+/).map(stampKey)
  const isNamed = ({ welders }: WeldRecord) => weldersOf(welders).some(stamp => words.includes(stampKey(stamp)))
  return Boolean(weld.weldDate) && weld.weldDate! <= day && (isNamed(weld) || !isNamed(other))
}

/** The report was written no earlier. */
const lastDay = ({ data, rows }: Item): Day =>
  rows.reduce((last, { date = '' }) => (date > last ? date : last), data.date)
