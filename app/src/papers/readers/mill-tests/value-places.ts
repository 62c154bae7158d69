// Finds where the values of a table stand. A heading can stand at one side of its column and the values at the
// other, nearer to the next heading: then each element would get the value of its neighbour.
import type { LayoutCell } from '../document.ts'
import type { LayoutToken } from './cell-words.ts'
import { colFor, type TableColumn } from './columns.ts'
import { isLimitRow } from './limits.ts'
import type { TableLine } from './row-places.ts'

type Place = Pick<LayoutCell, 'x0' | 'x1'>

/**
 * The columns at the places of their values. As soon as the rows together have one for each column, their order
 * tells which is whose. Rows of limits come last: they can run out of their places.
 */
export function whereValuesStand(columns: TableColumn[], rows: readonly TableLine[]): TableColumn[] {
  const inPlace = rows.filter(({ cells, isRunTogether }) => !isRunTogether && cells.length > 2)
  const [limits, results] = [inPlace.filter(isLimitRow), inPlace.filter(row => !isLimitRow(row))]
  let places: Place[] = []
  for (const { cells } of [...results, ...limits]) {
    places = joined([...places, ...cells])
    const all = withEachImpact(columns, places.length)
    if (
      places.length === all.length &&
      places.every((place, at) => isBetween(place, all, at)) &&
      !isShifted(places, all)
    ) {
      return all.map((column, at) => ({ ...column, x0: places[at]!.x0, x1: places[at]!.x1 }))
    }
  }
  return columns
}

/** Three values of an impact test can stand below one heading. */
function withEachImpact(columns: TableColumn[], count: number): TableColumn[] {
  const at = columns.findIndex(({ key }) => key === 'impact')
  const [impact, next] = [columns[at], columns[at + 1]]
  const more = count - columns.length
  if (!impact || more < 1 || more > 3) return columns
  const width = ((next?.x0 ?? impact.x1 + 60) - impact.x0) / (more + 1)
  const each = Array.from({ length: more + 1 }, (_, index) => {
    const x0 = impact.x0 + index * width
    return { ...impact, x0, x1: x0 + width / 2 }
  })
  return columns.toSpliced(at, 1, ...each)
}

/** What stands above one another belongs to one column. */
function joined(places: readonly Place[]): Place[] {
  const columns: { x0: number; x1: number }[] = []
  for (const { x0, x1 } of places.toSorted((a, b) => a.x0 - b.x0)) {
    const last = columns.at(-1)
    if (last && x0 < last.x1) last.x1 = Math.max(last.x1, x1)
    else columns.push({ x0, x1 })
  }
  return columns
}

/** One heading too few and one column too many: most values stand under the heading of a neighbour. */
function isShifted(places: readonly Place[], columns: readonly TableColumn[]): boolean {
  const isUnder = (place: Place, column: Place) => place.x0 < column.x1 && place.x1 > column.x0
  const others = places.filter(
    (place, at) => !isUnder(place, columns[at]!) && columns.some(column => isUnder(place, column)),
  )
  return others.length * 2 > places.length
}

const middle = ({ x0, x1 }: Place) => (x0 + x1) / 2

function isBetween(place: Place, columns: TableColumn[], at: number): boolean {
  const [before, after] = [columns[at - 1], columns[at + 1]]
  return (!before || middle(place) > middle(before)) && (!after || middle(place) < middle(after))
}

/** In points, whether both are centred or begin or end together. */
const standsRightBelow = (value: Place, column: Place): boolean =>
  [value.x0 - column.x0, value.x1 - column.x1, middle(value) - middle(column)].some(apart => Math.abs(apart) < 3)

/** How far, in points, the values of a table can stand beside their headings, and in which steps that is tried. */
const MOST_SHIFT = 30
const STEP = 3

/**
 * The words of a row moved under their headings. Where headings stand in the middle of their columns and values at
 * one side, the nearest heading can be the neighbour's: then two values meet under one heading.
 */
export function linedUp(words: LayoutToken[], columns: TableColumn[]): LayoutToken[] {
  const values = words.filter(({ s, cell }, at) => /\d/.test(s) && words[at - 1]?.cell !== cell)
  // Where a value stands right below nearly each heading, what meets has a column without a heading.
  const headed = columns.filter(column => values.some(value => standsRightBelow(value, column)))
  if (headed.length > 0.8 * columns.length) return words
  const meetings = (shift: number) => {
    const places = values.map(({ x0, x1 }) => colFor(columns, { x0: x0 + shift, x1: x1 + shift }))
    return values.length - new Set(places.filter(place => place)).size
  }
  if (!meetings(0)) return words
  const distance = (shift: number) =>
    values.reduce((sum, { x0, x1 }) => {
      const centre = (x0 + x1) / 2 + shift
      return sum + Math.min(MOST_SHIFT, ...columns.map(column => Math.abs((column.x0 + column.x1) / 2 - centre)))
    }, 0)
  const shifts = Array.from({ length: (2 * MOST_SHIFT) / STEP + 1 }, (_, at) => at * STEP - MOST_SHIFT)
  const least = Math.min(...shifts.map(meetings))
  const [best = 0] = shifts.filter(shift => meetings(shift) === least).sort((a, b) => distance(a) - distance(b))
  return words.map(word => ({ ...word, x0: word.x0 + best, x1: word.x1 + best }))
}
