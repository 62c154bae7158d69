// Tells whether a drawing counts its welds anew. They are compared in their order, as two versions of a text are: what came
// in between moves all that follow. Numbers move only where that explains much more than corrections of the log would.
import { compared, type Told } from './made-alike.ts'

interface Compared<Weld, Row> {
  welds: readonly Told<Weld>[]
  rows: readonly Told<Row>[]
  /** Whether the log has all welds that were made, and not those of a week. */
  isWhole: boolean
}

/** Which row tells of each weld now; nothing where the numbers are those of before. Both lists are in their order. */
export function numberedAnew<Weld, Row>(
  list: Compared<Weld, Row>,
  isLikely: boolean,
): ReadonlyMap<Told<Weld>, Told<Row>> | undefined {
  const { welds, rows } = list
  if (welds.length * rows.length > MOST) return undefined
  const byNumber = new Map(rows.map(row => [row.number, row]))
  if (welds.every(weld => !weld.isMade || isSame(weld, byNumber.get(weld.number)))) return undefined
  const before = sumOf(list, weld => byNumber.get(weld.number))
  // From the other end of the line, too.
  const [likeliest] = [rows, rows.toReversed()]
    .map(inOrder => inTurn({ ...list, rows: inOrder }))
    .map(pairs => ({ pairs, gain: sumOf(list, weld => pairs.get(weld)) - before }))
    .sort((a, b) => b.gain - a.gain)
  const { pairs, gain } = likeliest!
  const isMoved = [...pairs].some(([weld, row]) => weld.isMade && weld.number !== row.number)
  // In the log of a week a new weld may just be made as another one was: two that moved tell more.
  if (!isMoved || gain < (list.isWhole ? 1.5 : isLikely ? 3.5 : 7)) return undefined
  const found = new Set(pairs.values())
  const free = rows.filter(row => !found.has(row))
  for (const weld of welds.toSorted((a, b) => Number(b.isMade) - Number(a.isMade))) {
    // One may have been corrected as well. What nobody has made yet has no results that could go astray.
    const at = pairs.has(weld) ? -1 : free.findIndex(row => !weld.isMade || (list.isWhole && isNearly(weld, row)))
    if (at >= 0) pairs.set(weld, free.splice(at, 1)[0]!)
  }
  return pairs
}

/** No revision counts the welds of a whole plant anew, and a log without drawings has them all on one. */
const MOST = 250_000

/** The pairs that fit best, without any that cross. */
function inTurn<Weld, Row>({ welds, rows, isWhole }: Compared<Weld, Row>): Map<Told<Weld>, Told<Row>> {
  const lost = welds.map(weld => fit(weld, undefined, isWhole))
  const best = Array.from({ length: welds.length + 1 }, () => new Float64Array(rows.length + 1))
  const paired = (at: number, to: number) => best[at + 1]![to + 1]! + fit(welds[at]!, rows[to], isWhole)
  for (let at = welds.length - 1; at >= 0; at--) {
    best[at]![rows.length] = best[at + 1]![rows.length]! + lost[at]!
    for (let to = rows.length - 1; to >= 0; to--)
      best[at]![to] = Math.max(paired(at, to), best[at + 1]![to]! + lost[at]!, best[at]![to + 1]!)
  }
  const pairs = new Map<Told<Weld>, Told<Row>>()
  for (let at = 0, to = 0; at < welds.length && to < rows.length; ) {
    if (best[at]![to] === paired(at, to)) pairs.set(welds[at++]!, rows[to++]!)
    else if (best[at]![to] === best[at]![to + 1]) to++
    else at++
  }
  return pairs
}

const sumOf = <Weld, Row>(
  { welds, isWhole }: Compared<Weld, Row>,
  rowOf: (weld: Told<Weld>) => Told<Row> | undefined,
): number => welds.reduce((sum, weld) => sum + fit(weld, rowOf(weld), isWhole), 0)

/** How much more speaks for one weld than against it, or for a weld that the log has no more. */
function fit(weld: Told, row: Told | undefined, isWhole: boolean): number {
  if (!weld.isMade) return row ? 0.1 : 0
  if (!row) return isWhole ? -2 : 0
  const isAsBefore = weld.number === row.number
  if (!row.isMade) return isAsBefore ? -1 : NEVER
  const [same, others] = compared(weld, row)
  // Of welds that were made alike each keeps its number.
  if (isAsBefore) return same - others + 0.01
  return others === 0 ? same : NEVER
}

const NEVER = -9

function isNearly(weld: Told, row: Told): boolean {
  const [same, others] = compared(weld, row)
  return row.isMade && same >= 3 * others
}

const isSame = (weld: Told, row: Told | undefined): boolean => row?.isMade === true && compared(weld, row)[1] === 0
