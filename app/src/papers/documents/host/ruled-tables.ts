// Finds the tables that stand between drawn lines on a page of a PDF. In them the text of a cell stays together,
// however often it wraps.
import type { Box, DrawnPath, Point } from '../common/drawn-page.ts'
import { hangingTogether } from '../common/hanging-together.ts'
import type { Cell } from './table-rows.ts'

/** A drawn line along the page or across it. */
export interface Rule {
  isLevel: boolean
  /** Its y when it is level, else its x. */
  at: number
  from: number
  to: number
}

/** Lengths are points, y grows up the page. */
export interface RuledTable {
  box: Box
  rows: { top: number; cells: Cell[] }[]
  /** The cell around a point. */
  cellAt(point: Point): Cell | undefined
  /** The left and right edge of a cell. */
  sidesOf(cell: Cell): [left: number, right: number]
}

/** Lines that should meet are so far apart at most. */
const NEAR = 2.5
/** A page with more lines is a drawing. */
const MOST_RULES = 2000

/** The smallest first: a table may stand inside the frame of the page. Columns without lines are told by the texts. */
export const ruledTables = (paths: readonly DrawnPath[], texts: readonly Box[]): RuledTable[] =>
  tablesBetween(paths.flatMap(rulesOf), texts)

export function tablesBetween(lines: readonly Rule[], texts: readonly Box[]): RuledTable[] {
  const rules = joined(lines)
  if (rules.length > MOST_RULES) return []
  const { all = [], frames = [] } = Object.groupBy(withBands(groups(rules)), group =>
    isFrame(group) ? 'frames' : 'all',
  )
  const runs = runsOf(frames.flat().filter(({ isLevel }) => isLevel))
  const isTable = (levels: readonly Rule[]) =>
    levels.length > 3 || (levels.length > 2 && besideMerged(levels, runs).length > 3)
  const open = runs.filter(isTable).flatMap(levels => withoutForm(levels, texts))
  return [...all, ...withMerged(open, runs).map(levels => [...levels, ...columnRules(levels, texts)])]
    .flatMap(group => tableOf(group) ?? [])
    .sort((a, b) => areaOf(a.box) - areaOf(b.box))
}

/** A level line, or several between two upright ones: a frame, or the shade behind a heading, parts no columns. */
const isFrame = (group: readonly Rule[]): boolean => {
  const [first, ...others] = group.filter(({ isLevel }) => isLevel)
  const isAtEnd = ({ at }: Rule) => [first!.from, first!.to].some(end => Math.abs(at - end) < NEAR)
  return (
    first !== undefined &&
    others.every(rule => isAsLong(rule, first)) &&
    group.every(rule => rule.isLevel || isAtEnd(rule))
  )
}

const areaOf = ([x0, y0, x1, y1]: Box): number => (x1 - x0) * (y1 - y0)

/** Many programs draw a line as a thin filled box, and a shaded cell has edges like one with lines. */
function rulesOf({ segs, bbox: [x0, y0, x1, y1], curves, fill, stroke }: DrawnPath): Rule[] {
  if (curves > 0) return []
  const level = (at: number): Rule => ({ isLevel: true, at, from: x0, to: x1 })
  const upright = (at: number): Rule => ({ isLevel: false, at, from: y0, to: y1 })
  if (fill) {
    if (segs.length > 5) return []
    // Of a dotted line, which may go on in either way.
    if (Math.max(x1 - x0, y1 - y0) < NEAR) return [level((y0 + y1) / 2), upright((x0 + x1) / 2)]
    if (y1 - y0 < NEAR) return [level((y0 + y1) / 2)]
    if (x1 - x0 < NEAR) return [upright((x0 + x1) / 2)]
    return [level(y0), level(y1), upright(x0), upright(x1)]
  }
  if (!stroke) return []
  return segs.flatMap(([[ax, ay], [bx, by]]): Rule[] => {
    if (Math.abs(ay - by) < 0.5) return [{ isLevel: true, at: ay, from: Math.min(ax, bx), to: Math.max(ax, bx) }]
    if (Math.abs(ax - bx) < 0.5) return [{ isLevel: false, at: ax, from: Math.min(ay, by), to: Math.max(ay, by) }]
    return []
  })
}

/** Shorter ones are the dots of a line that goes the other way. */
const SHORTEST = 5

/** Each cell has its own borders, side by side or on top of each other. */
function joined(rules: readonly Rule[]): Rule[] {
  const sorted = rules.toSorted(
    (a, b) => Number(a.isLevel) - Number(b.isLevel) || Math.round(a.at) - Math.round(b.at) || a.from - b.from,
  )
  const inLine = withNext(sorted, 1, (a, b) => Math.round(a.at) === Math.round(b.at))
  return withNext(
    inLine.filter(({ from, to }) => to - from > SHORTEST),
    4,
    (a, b) => Math.abs(a.at - b.at) < 1.5,
  )
}

/** Joins each with one of the `few` before it that it goes on from. */
function withNext(rules: readonly Rule[], few: number, areBeside: (one: Rule, other: Rule) => boolean): Rule[] {
  const whole: Rule[] = []
  for (const rule of rules) {
    const last = whole
      .slice(-few)
      .find(
        other =>
          other.isLevel === rule.isLevel &&
          areBeside(other, rule) &&
          rule.from <= other.to + NEAR &&
          rule.to >= other.from - NEAR,
      )
    if (!last) whole.push({ ...rule })
    else Object.assign(last, { from: Math.min(last.from, rule.from), to: Math.max(last.to, rule.to) })
  }
  return whole
}

const meet = (a: Rule, b: Rule): boolean =>
  a.isLevel !== b.isLevel && a.at > b.from - NEAR && a.at < b.to + NEAR && b.at > a.from - NEAR && b.at < a.to + NEAR

function groups(rules: readonly Rule[]): Rule[][] {
  const all = [...rules.keys()]
  const found = hangingTogether(
    rules.length,
    () => all,
    (at, other) => meet(rules[at]!, rules[other]!),
  )
  return found.map(group => group.map(at => rules[at]!))
}

/** Sorted places, where those that lie close together are one. */
function places(all: readonly number[], apart = 2 * NEAR): number[] {
  const found: number[] = []
  for (const at of all.toSorted((a, b) => a - b)) if (at - (found.at(-1) ?? -Infinity) > apart) found.push(at)
  return found
}

function tableOf(rules: readonly Rule[]): RuledTable | undefined {
  const levels = rules.filter(({ isLevel }) => isLevel)
  const uprights = rules.filter(({ isLevel }) => !isLevel)
  // A table may be open at its sides: its level lines then end where it does.
  // The borders of two tables beside each other are no further apart than the edges of some dashed lines.
  const sides = places(
    uprights.map(({ at }) => at),
    NEAR,
  )
  const ends = levels.flatMap(({ from, to }) => [from, to])
  const open = places(ends.filter(end => !sides.some(side => Math.abs(side - end) <= 2 * NEAR)))
  const xs = [...sides, ...open].sort((a, b) => a - b)
  const ys = places(levels.map(({ at }) => at)).reverse()
  if (xs.length < 3 || ys.length < 2) return undefined

  const isBetween = (lines: readonly Rule[], at: number, beside: number, near = 2 * NEAR) =>
    lines.some(line => Math.abs(line.at - at) <= near && line.from < beside && line.to > beside)
  const middle = (edges: readonly number[], index: number) => (edges[index]! + edges[index + 1]!) / 2
  const grid: Cell[][] = ys.slice(1).map(() => [])
  for (const [row, cells] of grid.entries()) {
    for (let column = 0; column < xs.length - 1; column++) {
      const above = grid[row - 1]?.[column]
      const left = cells[column - 1]
      if (above && !isBetween(levels, ys[row]!, middle(xs, column))) {
        above.rows[1] = row
        cells.push(above)
      } else if (left?.rows[0] === row && !isBetween(uprights, xs[column]!, middle(ys, row), NEAR)) {
        left.columns[1] = column
        cells.push(left)
      } else cells.push({ columns: [column, column], rows: [row, row] })
    }
  }
  return {
    box: [xs[0]!, ys.at(-1)!, xs.at(-1)!, ys[0]!],
    rows: grid.map((cells, row) => ({ top: ys[row]!, cells: [...new Set(cells)] })),
    cellAt: ([x, y]) => grid[ys.findLastIndex(edge => edge >= y)]?.[xs.findLastIndex(edge => edge <= x)],
    sidesOf: ({ columns: [first, last] }) => [xs[first]!, xs[last + 1]!],
  }
}

const isAsLong = (a: Rule, b: Rule): boolean => Math.abs(a.from - b.from) < NEAR && Math.abs(a.to - b.to) < NEAR

/** In points: more than the row of a table that no shade marks. The boxes at the head and foot of a page are apart. */
const TALLEST_BAND = 90

/** Where every second row is shaded, the rows between them have no edges of their own. */
function withBands(all: readonly Rule[][]): Rule[][] {
  const edges = (group: readonly Rule[], isLevel: boolean) =>
    places(group.filter(rule => rule.isLevel === isLevel).map(({ at }) => at))
  const isRow = (group: readonly Rule[]) => edges(group, true).length === 2 && edges(group, false).length > 2
  // A shaded heading hangs together with the first row.
  const tables = all.filter(group => !isRow(group)).map(group => [...group])
  for (const row of all.filter(isRow).sort((a, b) => edges(b, true)[0]! - edges(a, true)[0]!)) {
    const columns = edges(row, false)
    const [, top = 0] = edges(row, true)
    const above = tables.find(table => {
      const [foot = 0] = edges(table, true)
      const isNear = foot > top - NEAR && foot - top < TALLEST_BAND
      return isNear && edges(table, false).map(Math.round).join() === columns.map(Math.round).join()
    })
    if (!above) tables.push([...row])
    else above.push(...row, ...columns.map(at => ({ isLevel: false, at, from: top, to: edges(above, true)[0]! })))
  }
  return tables
}

/** Level lines of one length below each other: a table with lines between its rows alone. */
function runsOf(levels: readonly Rule[]): Rule[][] {
  const tables: Rule[][] = []
  for (const rule of levels.toSorted((a, b) => b.at - a.at)) {
    const table = tables.find(table => isAsLong(table[0]!, rule) && table.at(-1)!.at - rule.at < TALLEST_BAND)
    if (table) table.push(rule)
    else tables.push([rule])
  }
  return tables
}

const isWithin = ([short, ...others]: readonly Rule[], [long, ...more]: readonly Rule[]): boolean =>
  short!.at < long!.at &&
  (others.at(-1) ?? short!).at > more.at(-1)!.at &&
  (Math.abs(short!.to - long!.to) < NEAR
    ? short!.from > long!.from + NEAR
    : Math.abs(short!.from - long!.from) < NEAR && short!.to < long!.to)

/** Beside merged cells the lines between the rows are shorter, and end with those of the whole table. */
const besideMerged = (table: readonly Rule[], runs: readonly Rule[][]): Rule[] =>
  runs.filter(run => isWithin(run, table)).flat()

const withMerged = (tables: readonly Rule[][], runs: readonly Rule[][]): Rule[][] =>
  tables
    .filter(table => !tables.some(other => isWithin(table, other)))
    .map(table => [...table, ...besideMerged(table, runs)].sort((a, b) => b.at - a.at))

const FEWEST_IN_FORM = 3

/** The lines of a form may be as long as those of the table right below it, whose header has more cells than any row above. */
function withoutForm(levels: Rule[], texts: readonly Box[]): Rule[][] {
  const cells = levels.slice(1).map((_, at) => columnRules(levels.slice(at, at + 2), texts).length)
  const header = cells.findIndex((own, at) => at >= FEWEST_IN_FORM && own > Math.max(...cells.slice(0, at)))
  const isTable = header !== -1 && columnRules(levels.slice(header), texts).length === cells[header]
  return isTable ? [levels.slice(0, header + 1), levels.slice(header)] : [levels]
}

/** Where no text of the table stands, from its top to its foot, a column ends. */
function columnRules(levels: readonly Rule[], texts: readonly Box[]): Rule[] {
  const [{ at: top, from: left, to: right }] = levels as [Rule]
  const foot = levels.at(-1)!.at
  const inside = texts.filter(([x0, y0, x1]) => y0 < top && y0 > foot && x1 > left && x0 < right)
  const rules: Rule[] = []
  let end = Infinity
  for (const [x0, , x1] of inside.toSorted(([a], [b]) => a - b)) {
    if (x0 - end > 2 * NEAR) rules.push({ isLevel: false, at: (x0 + end) / 2, from: foot, to: top })
    end = end === Infinity ? x1 : Math.max(end, x1)
  }
  // Numbers and their clauses are no table.
  return rules.length > 1 ? rules : []
}
