// Reads tables of a drawing by their headings. Cells stand under their heading, level with the number of their row.
import type { TextRun } from '../../documents/common/drawn-page.ts'

/** One table, or one of several side by side under one row of headings. */
export interface Table {
  headings: TextRun[]
  rows: Row[]
}

export interface Row {
  /** The cell that numbers the row. */
  key: TextRun
  /** The text of the cell under the heading that matches, blank when there is none. */
  cell(heading: RegExp): string
  /** From left to right. */
  cells: TextRun[]
  /** The last heading between the rows above: PIPE, FITTINGS. */
  section: string
}

export const isLevel = ({ angle }: TextRun): boolean => Math.abs(angle) < 1

export const middleOf = ({ x0, y0, x1, y1 }: TextRun): [cx: number, cy: number] => [(x0 + x1) / 2, (y0 + y1) / 2]

const heightOf = ({ y0, y1 }: TextRun): number => y1 - y0

/**
 * All tables with a heading that matches `first`, over the numbers of the rows, and the others on the same line.
 * `key` is what numbers a row.
 */
export function tablesWith(runs: TextRun[], first: RegExp, others: RegExp[], key: RegExp): Table[] {
  const level = runs.filter(isLevel)
  const named = level.filter(run => first.test(run.str.trim()))
  const starts = named.filter(run => !named.some(above => isSecondLine(run, above)))
  const hasOthers = (headings: TextRun[]) => others.every(other => headings.some(({ str }) => other.test(str.trim())))
  return starts.flatMap(start => {
    const line = level.filter(run => isOnLine(run, start)).sort((a, b) => a.x0 - b.x0)
    const at = line.indexOf(start)
    const next = line.slice(at + 1).find(run => starts.includes(run))
    const onwards = line.slice(at, next && line.indexOf(next))
    // Some offices number the rows in the last column.
    const isLast = !hasOthers(onwards)
    const before = line.slice(0, at).findLastIndex(run => starts.includes(run))
    const texts = isLast ? line.slice(before + 1, at + 1) : onwards
    if (!hasOthers(texts)) return []
    const isNeeded = ({ str }: TextRun) => others.some(other => other.test(str.trim()))
    const headings = withinTable(texts, isNeeded, start, level, key)
    const height = heightOf(start)
    const left = headings[0]!.x0 - 2 * height
    const right = next && !isLast ? next.x0 - 0.5 * height : headings.at(-1)!.x1 + (isLast ? 2 : 12) * height
    const below = level.filter(run => run.y0 > start.y1 - 1 && run.x0 >= left && run.x0 < right)
    const end = Math.min(...below.filter(run => starts.includes(run) && run.x0 < start.x1).map(run => run.y0 - 1))
    const rows = rowsOf(
      headings,
      start,
      below.filter(run => run.y0 < end),
      key,
    )
    return rows.length ? [{ headings, rows }] : []
  })
}

/** "PT" over "NO" is one heading. */
const isSecondLine = (run: TextRun, above: TextRun): boolean =>
  Math.abs(run.x0 - above.x0) < heightOf(run) && run.y0 > above.y0 && run.y0 - above.y1 < heightOf(run)

/** Headings of two lines stand half a line apart from those of one. */
const isOnLine = (run: TextRun, start: TextRun): boolean =>
  Math.abs(middleOf(run)[1] - middleOf(start)[1]) < 0.75 * heightOf(start)

/** Texts of the drawing may stand level with the headings, but have no column of cells below them. */
function withinTable(
  texts: TextRun[],
  isNeeded: (text: TextRun) => boolean,
  start: TextRun,
  level: TextRun[],
  key: RegExp,
): TextRun[] {
  const isUnder = (cell: TextRun, text: TextRun) => cell.y0 > text.y1 - 1 && gapTo(cell, text) < heightOf(text)
  const keys = unbroken(level.filter(run => key.test(run.str.trim()) && isUnder(run, start)))
  const isHeading = (text: TextRun) => {
    const column = level.filter(cell => isUnder(cell, text))
    return isNeeded(text) || 2 * keys.filter(row => column.some(cell => isOnLine(cell, row))).length >= keys.length
  }
  return texts.slice(texts.findIndex(isHeading), texts.findLastIndex(isHeading) + 1)
}

/** Below 0 where one stands over the other. */
const gapTo = (cell: TextRun, text: TextRun): number => Math.max(cell.x0 - text.x1, text.x0 - cell.x1)

/** `first` is the heading over the numbers of the rows. */
function rowsOf(headings: TextRun[], first: TextRun, cells: TextRun[], key: RegExp): Row[] {
  const keys = unbroken(cells.filter(run => headingOf(run, headings) === first && key.test(run.str.trim())))
  const apart = Math.min(...keys.slice(1).map((run, at) => middleOf(run)[1] - middleOf(keys[at]!)[1]))
  const reach = Math.min(apart / 2, heightOf(first))
  const isLevelWith = (run: TextRun) => (key: TextRun) => Math.abs(middleOf(run)[1] - middleOf(key)[1]) < reach
  const between = cells.filter(run => !keys.some(isLevelWith(run))).sort((a, b) => a.y0 - b.y0)
  return keys.map(key => {
    const own = cells.filter(run => run !== key && isLevelWith(run)(key))
    own.sort((a, b) => a.x0 - b.x0)
    const section = between.findLast(run => run.y0 < key.y0)
    return {
      key,
      cells: own,
      section: section?.str.trim() ?? '',
      cell(heading) {
        const under = own.filter(run => heading.test(headingOf(run, headings).str.trim()))
        return under.map(({ str }) => str.trim()).join(' ')
      },
    }
  })
}

/** A table ends where nothing stands for many lines; numbers far below belong to the title block. */
function unbroken(keys: TextRun[]): TextRun[] {
  keys.sort((a, b) => a.y0 - b.y0)
  const end = keys.findIndex((run, at) => at > 0 && run.y0 - keys[at - 1]!.y1 > 12 * heightOf(run))
  return end < 0 ? keys : keys.slice(0, end)
}

/** The heading with which a cell is aligned on its left, in the middle or on its right. */
function headingOf(cell: TextRun, headings: TextRun[]): TextRun {
  const apart = (heading: TextRun) =>
    Math.min(
      Math.abs(cell.x0 - heading.x0),
      Math.abs(middleOf(cell)[0] - middleOf(heading)[0]),
      Math.abs(cell.x1 - heading.x1),
    )
  return headings.reduce((a, b) => (apart(b) < apart(a) ? b : a))
}
