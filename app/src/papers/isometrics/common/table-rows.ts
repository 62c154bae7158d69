// The rows of a table on a drawing. Each cell stands under its heading, level with the number of its row.
import type { TextRun } from '../../documents/common/drawn-page.ts'
import { boxAround, sidesOf } from '../../documents/common/geometry.ts'
import { hangingTogether } from '../../documents/common/hanging-together.ts'
import { gapTo, heightOf, isOnLine, middleOf, type Sides } from './text-places.ts'

/** Of one column. Its lines are joined: "PT" over "NO" is "PT NO". */
export type Heading = Sides & { str: string }

export interface Row {
  /** The cell that numbers the row. */
  key: TextRun
  /** The text of the cell under the heading that matches, blank when there is none. */
  cell(heading: RegExp): string
  /** The same of all cells under such headings, those with a text. */
  eachCell(heading: RegExp): string[]
  cells: TextRun[]
  /** The last heading between the rows above: PIPE, FITTINGS. */
  section: string
}

interface Cell {
  run: TextRun
  heading: Heading | undefined
}

export function rowsOf(headings: Heading[], keys: TextRun[], below: TextRun[]): Row[] {
  const height = heightOf(keys[0]!)
  const apart = Math.min(...keys.slice(1).map((run, at) => middleOf(run)[1] - middleOf(keys[at]!)[1]))
  const reach = Math.min(apart / 2, height)
  const isLevelWith = (run: TextRun, key: TextRun) => Math.abs(middleOf(run)[1] - middleOf(key)[1]) < reach
  const rows = keys.map(key => ({ key, runs: below.filter(run => isLevelWith(run, key)) }))
  const headingOf = columnsUnder(
    headings,
    rows.flatMap(({ runs }) => runs),
  )
  const between = below.filter(run => !keys.some(key => isLevelWith(run, key))).sort((a, b) => a.y0 - b.y0)
  return rows.map(({ key, runs }, at): Row => {
    const cells: Cell[] = runs.map(run => ({ run, heading: headingOf(run) }))
    const next = keys[at + 1]?.y0 ?? Infinity
    for (const run of between.filter(({ y0 }) => y0 > key.y0 && y0 < next)) {
      const last = cells.findLast(cell => isNextLine(run, cell.run))
      if (last) cells.push({ run, heading: last.heading })
    }
    cells.sort((a, b) => (isOnLine(a.run, b.run) ? a.run.x0 - b.run.x0 : a.run.y0 - b.run.y0))
    const eachCell = (wanted: RegExp) => {
      const found = cells.filter(({ heading }) => heading && wanted.test(heading.str))
      const columns = Map.groupBy(found, ({ heading }) => heading)
      return [...columns.values()].map(column => column.map(({ run }) => run.str.trim()).join(' '))
    }
    return {
      key,
      cells: cells.map(({ run }) => run),
      section: between.findLast(run => run.y0 < key.y0 && SECTION.test(run.str))?.str ?? '',
      eachCell,
      cell: wanted => eachCell(wanted).join(' '),
    }
  })
}

/** Titles between the rows. */
const SECTION =
  /^(?:[\s/&,()-]|AND\b|PIP(?:ES?|ING)\b|TUB(?:ES?|ING)\b|FITTINGS?|FLANGES?|GASKETS?|BOLT(?:S|ING)?\b|STUDS?|NUTS?|VALVES?|IN-?LINE|ITEMS?|SUPPORTS?|INSTRUMENTS?|SPECIALS?|MISC\w*|OTHERS?|\w*FABRICATION|ERECTION|SHOP|FIELD|MATERIALS?)+$/i

/** Long descriptions take several lines. */
const isNextLine = (run: TextRun, above: TextRun): boolean =>
  Math.abs(run.x0 - above.x0) < 0.5 * heightOf(run) &&
  run.y0 > above.y0 &&
  run.y0 - above.y1 < 0.5 * heightOf(run) &&
  !SECTION.test(run.str)

/** Cells of one column are aligned on their left, in their middle or on their right. Answers the heading over each. */
function columnsUnder(headings: Heading[], cells: TextRun[]): (cell: TextRun) => Heading | undefined {
  const all = cells.map((_, at) => at)
  const areAligned = (at: number, other: number) => {
    const [a, b] = [cells[at]!, cells[other]!]
    return [a.x0 - b.x0, a.x1 - b.x1, middleOf(a)[0] - middleOf(b)[0]].some(off => Math.abs(off) < 0.1 * heightOf(a))
  }
  const columns = hangingTogether(cells.length, () => all, areAligned).map(group => group.map(at => cells[at]!))
  const found = new Map<TextRun, Heading>()
  const nearest = (column: TextRun[], free: Heading[]) => {
    const [x0, y0, x1, y1] = boxAround(column.map(sidesOf))
    return free
      .map(heading => ({ heading, gap: gapTo(heading, { x0, y0, x1, y1 }) }))
      .reduce<{ heading?: Heading; gap: number }>((a, b) => (b.gap < a.gap ? b : a), { gap: Infinity })
  }
  const beside = columns.filter(column => {
    const { heading, gap } = nearest(column, headings)
    if (!heading || gap > 0.5 * heightOf(column[0]!)) return true
    for (const cell of column) found.set(cell, heading)
    return false
  })
  // Numbers may stand beside their heading, which then has no others.
  const free = headings.filter(heading => !found.values().some(other => other === heading))
  for (const column of beside) {
    const { heading } = nearest(column, free)
    if (heading) for (const cell of column) found.set(cell, heading)
  }
  const isBefore = (one: TextRun, cell: TextRun) =>
    isOnLine(one, cell) && cell.x0 > one.x0 && cell.x0 - one.x1 < 1.5 * heightOf(cell)
  return cell => found.get(cell) ?? found.get(cells.find(one => isBefore(one, cell))!)
}
