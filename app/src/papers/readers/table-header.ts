// Finds the header over a table of a page. Its labels stand on several lines, so those of all close lines are
// gathered first, and the columns are then named by what stands above what.
import { isAnswer, isDate, isName, isUnit } from './cell-kinds.ts'
import type { LayoutCell, LayoutLine } from './document.ts'
import { drawnColumns, drawnHeader } from './drawn-header.ts'
import {
  columnsOf,
  distance,
  isAligned,
  isPair,
  isYear,
  type LayoutColumn,
  NO,
  overlap,
  YES,
} from './header-columns.ts'
import { areLabels, headWords, isForm, labelScore, namesItsSubject } from './header-labels.ts'
import { monthOf } from './sheets/dates.ts'
import { isTitle } from './title-block.ts'

/** A line with its cells, cut once. */
export interface Line {
  line: LayoutLine
  cells: LayoutCell[]
}

/** Nothing when the line does not begin a header; `used` counts its lines. `isHeader`: the caller knows. */
export function readHeader(
  lines: Line[],
  at: number,
  isHeader?: boolean,
): { cols: LayoutColumn[]; used: number } | undefined {
  const drawn = isHeader === false ? undefined : readDrawnHeader(lines, at)
  if (drawn) return drawn
  const core = isHeader === undefined ? coreLine(lines, at) : isHeader ? at : undefined
  if (core === undefined) return undefined
  // A title stands above it.
  for (let below = at + 1; below <= core; below++) if (readDrawnHeader(lines, below)) return undefined
  let end = core + 1
  while (end - core < MOST_LINES_BELOW && goesOn(lines, at, end)) end++
  const header = lines.slice(at, end)
  return { cols: drawnColumns(header) ?? columnsOf(besideEachOther(header)), used: end - at }
}

export function readDrawnHeader(lines: Line[], at: number): { cols: LayoutColumn[]; used: number } | undefined {
  const drawn = drawnHeader(lines, at)
  if (!drawn || drawn.cols.length < 3) return undefined
  // "1   2   3", "100   2011   50x" or "MB1   ZAC1" below a group name its columns, and "Imperfections (ISO 6520-1)" names a standard.
  const [first] = drawn.cells as [LayoutCell & { grid: { rows: number[] } }]
  const labels = drawn.cells
    .filter(({ s, grid }) => !/^\p{L}{0,4}\d{1,3}[\dx]?$/u.test(s) || grid.rows[0] === first.grid.rows[0])
    .map(cell => ({
      ...cell,
      s: cell.s
        .replace(STANDARD, '')
        .replace(/(?<=\S) ?\([^()]*\)/g, '')
        .trim(),
    }))
    .filter(cell => cell.s)
  return areLabels(labels) && headWords(labels) > 1 ? drawn : undefined
}

const STANDARD = /(?:\b(?:DIN|EN|ISO|BS|NF|UNI|SS|PN|NS)\b[ -]?)+\d{4,5}(?:-\d+)?/g

/** A label of one line stands a little higher or lower than the two lines of the one beside it, but not above them. */
const MOST_BESIDE = 5

function besideEachOther(lines: readonly Line[]): LayoutCell[][] {
  const rows: LayoutCell[][] = []
  let above: Line | undefined
  for (const { line, cells } of lines) {
    const isBeside =
      above?.line.y !== undefined &&
      above.line.y - (line.y ?? 0) <= MOST_BESIDE &&
      !cells.some(cell => rows.at(-1)!.some(other => overlap(cell, other)))
    if (isBeside) rows.push([...rows.pop()!, ...cells].sort((a, b) => a.x0 - b.x0))
    else rows.push(cells)
    above = { line, cells }
  }
  return rows
}

const goesOn = (lines: Line[], start: number, at: number): boolean =>
  (isClose(lines, at) && goesOnBelow(lines, start, at)) || isTranslated(lines[at - 1]!, lines[at])

const MOST_LINES_BELOW = 4
const MOST_LINES_ABOVE = 3

/**
 * The place of the first line that is a header by itself; the lines from `at` on must lead to it. A title or a row
 * of "Client   Northmoor" above a header does not stand over its columns as a group's label does.
 */
function coreLine(lines: Line[], at: number): number | undefined {
  for (let core = at; core < Math.min(lines.length, at + MOST_LINES_ABOVE + 1); core++) {
    const { cells } = lines[core]!
    if (core > at && (!isClose(lines, core) || isAboveGrid(lines, core))) return undefined
    const score = labelScore(cells)
    const ahead = lines.slice(core + 1, core + 1 + MOST_LINES_ABOVE).findIndex(({ line }) => line.table !== undefined)
    const next = core + 1 + ahead
    // "Radiographer   Ann Moss   Assistant   Jo Ruiz" ends the heading of a report, above the header of its table.
    if (ahead !== -1 && isOtherTable(lines[core]!.line, lines[next]!.line) && coreLine(lines, next) !== undefined)
      return undefined
    if (core === at && isForm(cells)) return undefined
    const below = isClose(lines, core + 1) ? lines[core + 1]!.cells : []
    const isAbove =
      labelScore(below) > 0 &&
      ((below.length > cells.length && labelScore(below) > score) ||
        (headWords(below) > headWords(cells) && headWords(cells) < cells.length / 3))
    if (score > 0 && !isAbove) return core
    if (!areLabels(cells) || !below.length) return undefined
    if (core > at && !areLabels(below) && isHeaderTogether(lines.slice(at, core + 1))) return core
    if (!headsBelow(lines, core, core === at)) return undefined
  }
  return undefined
}

/** Of three labels none may share its line with the two others. */
function isHeaderTogether(lines: Line[]): boolean {
  const header = lines.map(line => line.cells)
  return headWords(header.flat()) > 1 && columnsOf(header).length > 2
}

function isClose(lines: Line[], at: number): boolean {
  const [above, below] = [lines[at - 1]?.line, lines[at]?.line]
  if (!above || !below || !lines[at]!.cells.length) return false
  if (isOtherTable(above, below)) return false
  // Drawn cells may be taller than the lines of plain text.
  const most = above.table !== undefined && above.table === below.table ? 30 : 22
  return above.y === undefined || below.y === undefined || Math.abs(above.y - below.y) <= most
}

/** A drawn grid has its whole header inside: what stands above it is the title of a page. */
const isAboveGrid = (lines: Line[], at: number): boolean =>
  lines[at - 1]!.line.table === undefined && lines[at]!.line.table !== undefined

export const isOtherTable = ({ table }: LayoutLine, below: LayoutLine): boolean =>
  table !== undefined && below.table !== undefined && table !== below.table

/** Whether every label of a line stands as the upper part of a header does: over a group, over one word, or in a gap. */
function headsBelow(lines: Line[], at: number, isFirst: boolean): boolean {
  const below: LayoutCell[][] = []
  for (let next = at + 1; next <= at + MOST_LINES_ABOVE && isClose(lines, next); next++) {
    if (!areLabels(lines[next]!.cells)) break
    below.push(lines[next]!.cells)
  }
  // The rows tell how far the table reaches.
  const table = lines.slice(at + 1, at + 2 + MOST_LINES_ABOVE).flatMap(line => line.cells)
  const first = Math.min(...table.map(cell => cell.x0))
  const last = Math.max(...table.map(cell => cell.x1))
  const { cells } = lines[at]!
  return cells.every(cell => {
    const labels = below.find(line => line.some(other => overlap(cell, other))) ?? []
    const under = labels.filter(other => overlap(cell, other))
    if (isTitle(cell.s) || (isFirst && (cell.x1 < first || cell.x0 > last))) return false
    // A section's title stands at the left of its table or over the middle of it, and is alone.
    const isNumber = under.length === 1 && /^(?:no|number|id|ident\w*)\b\.?$/i.test(under[0]!.s)
    const isSection = cell.x0 <= first + 2 || (under.length > 3 && !isDrawnOver(lines[at]!.line, cell, under, below))
    if (isFirst && cells.length === 1 && !isNumber && isSection) return false
    if (under.length > 1) return isAligned(cell, { ...cell, x0: under[0]!.x0, x1: under.at(-1)!.x1 }, 12)
    if (under[0] && (YES.test(under[0].s) || NO.test(under[0].s))) return true
    if (isOverTwo(cell, labels) || UNFINISHED.test(cell.s)) return true
    // "Date  Result  Date  Result" need the labels above.
    const isRepeated = labels.some(label => labels.some(other => other !== label && other.s === label.s))
    if (isRepeated && under[0] && isAligned(cell, under[0])) return true
    // Of wrapped words the lower is short, as in "Joint" over "No."; under "Inspected By" stands a label of its own.
    return !under[0] || (isAligned(cell, under[0]) && /^(?:\S+|[a-z/&].*)$/.test(under[0].s))
  })
}

/** "Readings (HB)" in a drawn cell as wide as its columns, beside which others stand. */
const isDrawnOver = (
  { table }: LayoutLine,
  cell: LayoutCell,
  under: readonly LayoutCell[],
  below: readonly LayoutCell[][],
): boolean =>
  table !== undefined &&
  under.every(({ x0, x1 }) => x0 >= cell.x0 && x1 <= cell.x1) &&
  below.flat().some(other => other.x1 < cell.x0)

/** A narrow label over the middle of two columns. */
const isOverTwo = (cell: LayoutCell, labels: LayoutCell[]): boolean =>
  labels.some((label, at) => {
    const next = labels[at + 1]
    return next !== undefined && distance(cell, { x0: label.x0, x1: next.x1 }) <= 12
  })

/** "Acc /" over "Rej" */
const UNFINISHED = /(?:\/|\bor|&)$/i

/** More of the header below its first full line: wrapped words, the labels of a group, units; no row of words. */
function goesOnBelow(lines: Line[], start: number, at: number): boolean {
  const { cells } = lines[at]!
  if (cells.some(cell => isDate(cell.s)) || cells.every(isYear) || !areLabels(cells) || namesItsSubject(cells))
    return false
  if (cells.every(cell => isUnit(cell.s))) return true
  if (cells.every(cell => monthOf(cell.s)) && lines[at - 1]!.cells.some(isYear)) return true
  const above = lines.slice(start, at).flatMap(line => line.cells)
  const over = (cell: LayoutCell) => above.filter(head => overlap(head, cell))
  // "LINE NO. 0621-P" across the table heads the rows below it.
  if (cells.some(cell => over(cell).length > 1 && (isMerged(cell) || isAcross(lines[at]!.line, cell)))) return false
  const isHalf = (cell: LayoutCell) => over(cell).some(head => UNFINISHED.test(head.s))
  const hasPair = cells.some((cell, place) => isPair(cell, cells[place + 1]))
  if (!hasPair && cells.some(cell => isAnswer(cell.s) && !isHalf(cell))) return false
  if (recurs(lines, start, at)) return false
  const isBeside = cells.every(cell => !over(cell).length)
  const isGrouped = above.some(head => cells.filter(cell => overlap(cell, head)).length > 1)
  const isShorter =
    cells.length <
    columnsOf(
      lines.slice(start, at).map(line => line.cells),
      false,
    ).length
  const isWrapped = cells.filter(cell => /^[a-z]/.test(cell.s)).length >= cells.length / 2
  return hasPair || isGrouped || isBeside || isShorter || isWrapped || headWords(cells) > cells.length / 2
}

/** Of a drawn table, but wider than any of its columns. */
export const isAcross = ({ table }: LayoutLine, { grid }: LayoutCell): boolean => table !== undefined && !grid

const isMerged = ({ grid }: LayoutCell): boolean => grid !== undefined && grid.columns[0] < grid.columns[1]

/** "Nr spoiny   Ocena   …" over "Weld No.   Evaluation   …": each label again in the language of the client. */
const isTranslated = ({ line, cells: above }: Line, { line: below, cells }: Line = { line, cells: [] }): boolean =>
  cells.length >= 5 &&
  cells.length === above.length &&
  !isOtherTable(line, below) &&
  cells.every((cell, at) => isAligned(cell, above[at]!, 3)) &&
  !cells.some(cell => isAnswer(cell.s) || isName(cell.s)) &&
  (headWords(cells) >= 3 || (headWords(above) >= 3 && !cells.some(cell => /\d/.test(cell.s))))

/** A value stands again further down in its column, a label only where the whole header is repeated. */
function recurs(lines: Line[], start: number, at: number): boolean {
  const { cells } = lines[at]!
  const first = lines[start]!.cells[0]!.s
  for (const line of lines.slice(at + 1, at + 13)) {
    if (line.cells[0]?.s === first) return false
    if (cells.some(cell => !isUnit(cell.s) && line.cells.some(other => other.s === cell.s && isAligned(other, cell)))) {
      return true
    }
  }
  return false
}
