// The pipe diameters that a WPS or a welder's test qualifies, as the form writes them: "2 7/8 in. and over".
import { cols, restOf, spaced, valueCells } from './lines.ts'

const LABEL = spaced(
  /pipe (?:outside)? dia(?:meter|\.)? (?:range|qualified|limits)?|outside diameter (?:range|qualified)?|O\.? D\.? (?:range|qualified)|diameter (?:range|qualified|limits)|enter diameter if pipe (?:or tube)? \)?/,
)

export function diameterOf(lines: string[]): string {
  const line = lines.find(line => LABEL.test(line) && !/coupon|test\s+piece/i.test(line))
  const written = line ? qualified(restOf([line], LABEL)!.replace(/^[\s:–—-]+/, '')) : ''
  return /\d|\b(?:all|any|unlimited|no limit)\b/i.test(written) ? written.replace(/^groove\s*/i, '') : ''
}

/** "1.0 and over", "NPS 2 and over", "All" or an empty field; any other words begin the next field of the line. */
const DIAMETER = /^(?:[^a-z]|(?:groove|all|any|over|under|up|min|max|unlimited|no|none|n\/a|NPS|DN)\b)/i

function qualified(row: string): string {
  const [withWall = ''] = /^and\s+wall\s+thickness[\s:]*/i.exec(row) ?? []
  const groove = /groove(?:\s*[:–-])?\s*((?:(?!\s{3}|fillet).)*)/i.exec(row)
  const inRow = valueCells(cols(groove?.[1] ?? row.slice(withWall.length)))
  const nextField = inRow.findIndex(cell => !DIAMETER.test(cell))
  const cells = nextField < 0 ? inRow : inRow.slice(0, nextField)
  if (withWall) return cells.length === 2 ? cells[0]! : ''
  if (cells.length % 2 === 1) return cells.at(-1)!
  // Values of the test first, then the ranges for groove, fillet and overlay in turn.
  const ranges = cells.slice(cells.length / 2)
  // Two processes, each with its value and range: the second half tells nothing apart.
  const repeats = ranges.length > 1 && ranges.every((range, at) => range === cells[at] && range !== ranges[at - 1])
  return repeats ? '' : (ranges[0] ?? '')
}
