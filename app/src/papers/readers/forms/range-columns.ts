// Forms that give the ends of a range, and its unit, a column each: "Thickness   5   20   mm" under "From   To   Unit".
import { cols } from './lines.ts'

const LEAST = /^(?:from|min(?:imum|\.)?)(?: (?:qualified|range))?$/i
const MOST = /^(?:to|max(?:imum|\.)?)(?: (?:qualified|range))?$/i
/** Below the least or the most one, with the other cell blank: the name of such a row tells which it is. */
const DEGREES = /^[°º] ?[CF]$/
const UNIT = /^\(?(?:mm|in(?:ch)?\.?)\)?$/i

/** The lines with each such range in one cell, and without the wider ranges of fillet welds. */
export const withRanges = (lines: string[]): string[] => withRangesJoined(withoutFillets(withRangesLast(turned(lines))))

/** "Position   F-No." over "Actual   6G   4" and "Qualified   All   1-4": each variable gets a line of its own. */
function turned(lines: string[]): string[] {
  return lines.flatMap((line, at) => {
    if (isTable(lines, at - 1) || isTable(lines, at - 2)) return []
    if (!isTable(lines, at)) return line
    const [actual, qualified] = [cols(lines[at + 1]!), cols(lines[at + 2]!)]
    return cols(line).map((name, column) => [name, actual[column + 1], qualified[column + 1]].join('   '))
  })
}

function isTable(lines: string[], at: number): boolean {
  const [names, actual, qualified] = [0, 1, 2].map(below => cols(lines[at + below] ?? ''))
  const isWide = names!.length > 2 && [actual, qualified].every(row => row!.length === names!.length + 1)
  return isWide && /^(?:actual|tested|test|used)\b/i.test(actual![0]!) && /^(?:range|qualified)\b/i.test(qualified![0]!)
}

const RANGE = /^(?:range|qualified|qualification range|approved range)\b/i
const TESTED = /^(?:test|tested|actual)\b/i

/** "Variable   Range qualified   Test value": the readers look for the range behind what was tested. */
function withRangesLast(lines: string[]): string[] {
  let width = 0
  return lines.map(line => {
    const cells = cols(line)
    const [name = '', range = '', tested = ''] = cells
    if (cells.length === 3 && RANGE.test(range) && TESTED.test(tested)) width = 3
    else if (cells.length !== width) width = 0
    return width > 0 ? [name, tested, range].join('   ') : line
  })
}

/** "Groove   Fillet" under "Range qualified": a form that has both asks the groove's of a register. */
function withoutFillets(lines: string[]): string[] {
  let width = 0
  return lines.map((line, at) => {
    const cells = cols(line)
    const isHeading = /^groove(?: welds?)?$/i.test(cells.at(-2) ?? '') && /^fillet(?: welds?)?$/i.test(cells.at(-1)!)
    if (isHeading) width = cells.length > 2 ? cells.length : cols(lines[at - 1] ?? '').length + 1
    else if (cells.length < 3) width = 0
    return width > 2 && cells.length === width ? cells.slice(0, -1).join('   ') : line
  })
}

function withRangesJoined(lines: string[]): string[] {
  let heading: string[] = []
  let isAfterShort = false
  return lines.map(line => {
    const cells = cols(line)
    if (isHeading(cells)) {
      heading = cells
      isAfterShort = false
      return joined(cells, heading, () => 'Range')
    }
    const unit = cells.find(cell => UNIT.test(cell)) ?? ''
    // The units may stand below the heading of the names.
    const [, degrees = '', value] = cells
    if (cells.length === 3 && heading.length > 2 && DEGREES.test(degrees)) return `${cells[0]}   ${value} ${degrees}`
    const row = unit && cells.length === heading.length + 1 ? cells.filter(cell => cell !== unit) : cells
    // "Preheat   50" has no greatest one, and the table goes on below it.
    const areMeasures = row.slice(1).every(cell => /^[\d.]/.test(cell))
    const isShort = areMeasures && row.length === heading.length - 1
    if (isShort || row.length !== heading.length || (isAfterShort && !areMeasures)) {
      isAfterShort = isShort
      if (!isShort) heading = []
      return line
    }
    return joined(row, heading, (least, most) => rangeOf(least, most, unit.replace(/[()]/g, '')))
  })
}

const isHeading = (cells: string[]): boolean =>
  cells.some((cell, at) => at > 0 && LEAST.test(cell) && MOST.test(cells[at + 1] ?? ''))

function joined(cells: string[], heading: string[], join: (least: string, most: string) => string): string {
  const read = cells.flatMap((cell, at) => {
    if (at > 0 && LEAST.test(heading[at]!) && MOST.test(heading[at + 1] ?? '')) return join(cell, cells[at + 1]!)
    const isJoined = at > 1 && MOST.test(heading[at]!) && LEAST.test(heading[at - 1]!)
    return isJoined || (at > 0 && (UNIT.test(cell) || /^units?$/i.test(cell))) ? [] : cell
  })
  return read.join('   ')
}

function rangeOf(least: string, most: string, unit: string): string {
  const [from, to] = [least, most].map(end => (/^[\d.,/ -]*\d$/.test(end) && unit ? `${end} ${unit}` : end))
  if (from === to) return from!
  const isOpen = (end = '') => !/\d/.test(end)
  if (isOpen(from)) return isOpen(to) ? to! : `max ${to}`
  return isOpen(to) ? `${from} and over` : `${from} to ${to}`
}
