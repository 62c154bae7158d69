// Reads the header over a table of a page. Its labels stand on several lines: words are wrapped, one label heads a
// group of columns, and those beside a group stand at its top, middle or foot. So the labels of all close lines
// are gathered first, and the columns are then named by what stands above what.
import { isAnswer, isDate, isName, isUnit, labelish } from './cell-kinds.ts'
import { dateLike } from './dates.ts'
import type { LayoutCell, LayoutLine } from './document.ts'
import { monthOf } from './sheets/dates.ts'

export interface LayoutColumn {
  /** Joined from all header lines: "Fit-Up Date". */
  label: string
  x0: number
  x1: number
  /** The label over a group of columns: "Fit-Up". */
  parent?: string
}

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
  const core = isHeader === undefined ? coreLine(lines, at) : isHeader ? at : undefined
  if (core === undefined) return undefined
  let end = core + 1
  while (end - core < MOST_LINES_BELOW && isClose(lines, end) && goesOnBelow(lines, at, end)) end++
  return { cols: columnsOf(lines.slice(at, end).map(line => line.cells)), used: end - at }
}

const MOST_LINES_BELOW = 4
const MOST_LINES_ABOVE = 3

/** How many labels a line holds; 0 when it cannot be a header by itself. */
export function labelScore(cells: LayoutCell[]): number {
  const counts = countsIn(cells)
  if (cells.length < 3 || namesItsSubject(cells, counts) || isForm(cells) || cells.some(cell => cell.s.length > 60)) {
    return 0
  }
  const labels = cells.filter(cell => counts.has(cell) || (labelish(cell.s) && !holdsValue(cell.s))).length
  return labels >= 0.7 * cells.length ? labels : 0
}

/** "Date 2026-03-12" and "Report No. RT-0417" are labels with their values; "March 2026" heads a column. */
const holdsValue = (text: string) => dateLike(text) !== '' || / (?!20\d\d$)\S*\d{3}\S*$/.test(text)

/** "W-1  Accept  None" has the look of a header, but it is a weld's row. */
export const namesItsSubject = (cells: LayoutCell[], counts = countsIn(cells)) =>
  cells.slice(0, 2).some(cell => isName(cell.s) && !counts.has(cell))

/** "1  2  3  1  2  3" under "Base metal" and "Weld metal", or "R1  R2  R3", number the readings. */
function countsIn(cells: LayoutCell[]): Set<LayoutCell> {
  const counts = new Set<LayoutCell>()
  cells.forEach((cell, at) => {
    const kind = /^([A-Z]{0,2}[. ]?)1$/i.exec(cell.s)?.[1]
    if (kind === undefined || cells[at + 1]?.s !== `${kind}2`) return
    for (let next = at; cells[next]?.s === `${kind}${next - at + 1}`; next++) counts.add(cells[next]!)
  })
  return counts
}

/** "Drawing No.   N-4   Date   02/03/2026": each label with its value beside it. */
export function isForm(cells: LayoutCell[]): boolean {
  const counts = countsIn(cells)
  const isValue = (cell: LayoutCell) =>
    !counts.has(cell) && (isDate(cell.s) || (isName(cell.s) && !/[°"”%]|^\d(?:st|nd|rd|th)$/i.test(cell.s)))
  return cells.some((cell, at) => at > 0 && isValue(cell) && FIELD.test(cells[at - 1]!.s))
}

const FIELD =
  /\b(?:no|number|date|drawing|dwg|iso|isometric|report|rev|procedure|project|job|contract|order|ref)\b[.:]*$/i

/**
 * The place of the first line that is a header by itself; the lines from `at` on must lead to it. A title or a row
 * of "Client   Northmoor" above a header does not stand over its columns as a group's label does.
 */
function coreLine(lines: Line[], at: number): number | undefined {
  for (let core = at; core < Math.min(lines.length, at + MOST_LINES_ABOVE + 1); core++) {
    const { cells } = lines[core]!
    if (core > at && !isClose(lines, core)) return undefined
    const score = labelScore(cells)
    const next = isClose(lines, core + 1) ? lines[core + 1]!.cells : []
    const isAbove =
      labelScore(next) > 0 &&
      ((next.length > cells.length && labelScore(next) > score) ||
        (headWords(next) > headWords(cells) && headWords(cells) < cells.length / 3))
    if (score > 0 && !isAbove) return core
    if (!areLabels(cells) || !next.length) return undefined
    if (core > at && !areLabels(next) && isHeaderTogether(lines.slice(at, core + 1))) return core
    if (!headsBelow(lines, core, core === at)) return undefined
  }
  return undefined
}

/** Of three labels none may share its line with the two others. */
function isHeaderTogether(lines: Line[]): boolean {
  const header = lines.map(line => line.cells)
  return headWords(header.flat()) > 1 && columnsOf(header).length > 2
}

function areLabels(cells: LayoutCell[]): boolean {
  const counts = countsIn(cells)
  const isLabel = (cell: LayoutCell) =>
    counts.has(cell) ||
    /^[/&]$/.test(cell.s) ||
    ((labelish(cell.s) || isUnit(cell.s)) && !/:$/.test(cell.s) && !isName(cell.s))
  return cells.length > 0 && (cells.every(isYear) || cells.every(isLabel))
}

/** Years stand over their months. */
const isYear = ({ s }: { s: string }) => /^(?:19|20)\d\d$/.test(s)

function isClose(lines: Line[], at: number): boolean {
  const [above, below] = [lines[at - 1]?.line, lines[at]?.line]
  if (!above || !below || !lines[at]!.cells.length) return false
  return above.y === undefined || below.y === undefined || Math.abs(above.y - below.y) <= 22
}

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
    const under = below.map(labels => labels.filter(other => overlap(cell, other))).find(labels => labels.length) ?? []
    if (TITLE.test(cell.s) || (isFirst && (cell.x1 < first || cell.x0 > last))) return false
    // A section's title stands at the left of its table or over the middle of it, and is alone.
    const isNumber = under.length === 1 && /^(?:no|number|id|ident\w*)\b\.?$/i.test(under[0]!.s)
    if (cells.length === 1 && !isNumber && (cell.x0 <= first + 2 || under.length > 3)) return false
    if (under.length > 1) return isAligned(cell, { ...cell, x0: under[0]!.x0, x1: under.at(-1)!.x1 }, 12)
    if (under[0] && (YES.test(under[0].s) || NO.test(under[0].s))) return true
    // Of wrapped words the lower is short, as in "Joint" over "No."; under "Inspected By" stands a label of its own.
    return !under[0] || (isAligned(cell, under[0]) && /^(?:\S+|[a-z/&].*)$/.test(under[0].s))
  })
}

const TITLE =
  /\b(?:reports?|record|log|sheet|certificate|ltd|limited|inc|llc|gmbh|page)\b(?! ?(?:no|n[uo]m|#|date|ref))(?<!^(?:report|sheet|page))/i

/** A label may reach a little over its neighbour's column. */
const overlap = (a: Edges, b: Edges) =>
  Math.min(a.x1, b.x1) - Math.max(a.x0, b.x0) > Math.min(5, (a.x1 - a.x0) / 2, (b.x1 - b.x0) / 2)

/** Left, centre or right edges stand above each other; a character is some 5 points wide. */
export const isAligned = (a: LayoutCell, b: LayoutCell, tolerance = 6) =>
  Math.min(Math.abs(a.x0 - b.x0), Math.abs(a.x1 - b.x1), Math.abs(middle(a) - middle(b))) <= tolerance

/** Names that hardly any row holds as a value. */
const HEAD_WORD =
  /\b(?:no|nos|number|id|dates?|weld|joint|drawing|dwg|iso|line|size|dia|thk|film|view|results?|remarks?|comments?|welder|process|heat|type|location|length|depth|width|report|stamp|name|item|qty|description|qualified|used|from|to|min|max)\b\.?$|#$/i

/** More of the header below its first full line: wrapped words, the labels of a group, units; no row of words. */
function goesOnBelow(lines: Line[], start: number, at: number): boolean {
  const { cells } = lines[at]!
  if (cells.some(cell => isDate(cell.s)) || cells.every(isYear) || !areLabels(cells) || namesItsSubject(cells))
    return false
  if (cells.every(cell => isUnit(cell.s))) return true
  const above = lines.slice(start, at).flatMap(line => line.cells)
  const over = (cell: LayoutCell) => above.filter(head => overlap(head, cell))
  // "Acc /" over "Rej"
  const isHalf = (cell: LayoutCell) => over(cell).some(head => /(?:\/|\bor|&)$/i.test(head.s))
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

export const headWords = (cells: LayoutCell[]) => cells.filter(cell => HEAD_WORD.test(cell.s)).length

/** Two columns to be ticked: "Accept  Reject", "Yes  No". */
const YES = /^(?:a|acc[a-z]*|yes|y|s|sat[a-z]*|pass|ok|c)\.?$/i
const NO = /^(?:r|rej[a-z]*|no|n|u|unsat[a-z]*|fail|ng|nc|rep[a-z]*|(?:un|not |non-?)acc[a-z]*)\.?$/i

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

/** Names the columns: of each line its labels go under those of the lines above. */
function columnsOf(header: LayoutCell[][], isWhole = true): LayoutColumn[] {
  const [first = [], ...others] = header
  return others.reduce(
    (above, cells, at) => joinLine(above, cells, isWhole && at === others.length - 1),
    first.map(column),
  )
}

const column = ({ s, x0, x1 }: LayoutCell): LayoutColumn => ({ label: s, x0, x1 })

function joinLine(above: LayoutColumn[], cells: LayoutCell[], isLast: boolean): LayoutColumn[] {
  const heads = headsAbove(above, cells, isLast)
  const joined = above.flatMap((head): LayoutColumn[] => {
    const under = cells.filter((_, at) => heads[at] === head)
    const [only, ...others] = under
    if (!only) return [head]
    const label = (cell: LayoutCell) => `${head.label} ${cell.s}`
    if (others.length) return under.map(cell => ({ ...column(cell), label: label(cell), parent: head.label }))
    const edges = { x0: Math.min(head.x0, only.x0), x1: Math.max(head.x1, only.x1) }
    // A wide label must not take the values of the column beside it.
    const isWide = cells.some(cell => cell !== only && overlap(cell, edges))
    return [{ ...head, label: label(only), x0: isWide ? only.x0 : edges.x0, x1: isWide ? only.x1 : edges.x1 }]
  })
  const alone = cells.filter((_, at) => !heads[at]).map(column)
  return [...joined, ...alone].sort((a, b) => a.x0 - b.x0)
}

/** The label above each label of a line; nothing for one that begins a column of its own. */
function headsAbove(above: LayoutColumn[], cells: LayoutCell[], isLast: boolean): (LayoutColumn | undefined)[] {
  if (cells.every(cell => isUnit(cell.s))) return cells.map(cell => nearest(above, cell))
  // Only the last line can hold the columns of a group; those before stand between the wrapped words beside them.
  return isLast ? headsOfLast(above, cells) : cells.map(cell => above.find(head => overlap(head, cell)))
}

const nearest = (above: LayoutColumn[], cell: LayoutCell): LayoutColumn | undefined =>
  above.toSorted((a, b) => gap(a, cell) - gap(b, cell) || distance(a, cell) - distance(b, cell))[0]

type Edges = Pick<LayoutColumn, 'x0' | 'x1'>

const middle = ({ x0, x1 }: Edges) => (x0 + x1) / 2
const distance = (a: Edges, b: Edges) => Math.abs(middle(a) - middle(b))
const gap = (a: Edges, b: Edges) => Math.max(0, a.x0 - b.x1, b.x0 - a.x1)

const MOST_IN_GROUPS = 40

function headsOfLast(above: LayoutColumn[], cells: LayoutCell[]): (LayoutColumn | undefined)[] {
  const years = above.filter(head => isYear({ s: head.label }))
  const months = cells.filter(cell => monthOf(cell.s))
  const ofMonths = (years.length > 0 && months.length > 1 && share(years, months)) || []
  if (!ofMonths.length) return headsOfLabels(above, cells)
  const others = cells.filter(cell => !months.includes(cell))
  const ofOthers = headsOfLabels(
    above.filter(head => !years.includes(head)),
    others,
  )
  return cells.map(cell => (months.includes(cell) ? ofMonths[months.indexOf(cell)] : ofOthers[others.indexOf(cell)]))
}

function headsOfLabels(above: LayoutColumn[], cells: LayoutCell[]): (LayoutColumn | undefined)[] {
  const direct = cells.map(cell => above.find(head => overlap(head, cell)))
  const free = above.filter(head => !direct.includes(head))
  const alone = cells.filter((_, at) => !direct[at])
  if (!alone.length || cells.length > MOST_IN_GROUPS || above.length > MOST_IN_GROUPS) return direct

  // Labels beside a group stand at its top or at its foot: the first of them tells.
  const standHigh = free.length > 0 && free[0]!.x0 < alone[0]!.x0
  if (standHigh) return share(above, cells) ?? direct
  const heads = cells.map(
    (_, at) => direct[at] ?? free.find(head => isBetween(head, cells, at)) ?? pairedHead(cells, direct, at),
  )
  // "Date  Result  Report  Date  Result  Report": each label above heads its own ones.
  const isRepeated = cells.map(({ s }, at) => cells.some((other, place) => place !== at && other.s === s))
  const [from, to] = [isRepeated.indexOf(true), isRepeated.lastIndexOf(true) + 1]
  if (from === -1) return heads
  const part = cells.slice(from, to)
  const over = above.filter(head => overlap(head, { x0: part[0]!.x0, x1: part.at(-1)!.x1 }))
  return over.length < 2 ? heads : heads.toSpliced(from, to - from, ...(share(over, part) ?? part.map(() => undefined)))
}

/** Of "Accept  Reject" under one label, either may be the one that it overlaps. */
const pairedHead = (cells: LayoutCell[], heads: (LayoutColumn | undefined)[], at: number): LayoutColumn | undefined =>
  isPair(cells[at], cells[at + 1]) ? heads[at + 1] : isPair(cells[at - 1], cells[at]) ? heads[at - 1] : undefined

const isPair = (cell: LayoutCell | undefined, next: LayoutCell | undefined) =>
  YES.test(cell?.s ?? '') && NO.test(next?.s ?? '')

/** A narrow label over the gap between its two columns. */
function isBetween(head: LayoutColumn, cells: LayoutCell[], at: number): boolean {
  const right = cells.findIndex(cell => cell.x0 >= middle(head))
  if (right < 1 || (at !== right && at !== right - 1)) return false
  return distance(head, { x0: cells[right - 1]!.x0, x1: cells[right]!.x1 }) <= 10
}

/** Gives every label a head above it, in their order, so that each head stands over the middle or the left of its group. */
function share(heads: LayoutColumn[], cells: LayoutCell[]): LayoutColumn[] | undefined {
  interface Way {
    cost: number
    heads: LayoutColumn[]
  }
  // ways[n]: the best way to give heads to the first n labels.
  let ways: (Way | undefined)[] = [{ cost: 0, heads: [] }]
  for (const [place, head] of heads.entries()) {
    // No group reaches under its neighbour's head.
    const from = (heads[place - 1]?.x1 ?? Number.NEGATIVE_INFINITY) - 5
    const to = (heads[place + 1]?.x0 ?? Number.POSITIVE_INFINITY) + 5
    const next = ways.slice()
    ways.forEach((way, first) => {
      if (!way || (cells[first]?.x0 ?? 0) < from) return
      for (let end = first + 1; end <= cells.length && cells[end - 1]!.x1 <= to; end++) {
        if (isPair(cells[end - 1], cells[end])) continue
        const span = { x0: cells[first]!.x0, x1: cells[end - 1]!.x1 }
        const cost = way.cost + gap(head, span) + Math.min(distance(head, span), Math.abs(head.x0 - span.x0))
        if (cost >= (next[end]?.cost ?? Number.POSITIVE_INFINITY)) continue
        next[end] = { cost, heads: [...way.heads, ...Array.from({ length: end - first }, () => head)] }
      }
    })
    ways = next
  }
  return ways[cells.length]?.heads
}
