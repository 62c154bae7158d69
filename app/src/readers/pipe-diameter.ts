// The pipe diameters that a WPS or a welder's test qualifies, as the form writes them: "2 7/8 in. and over".
import { cols, spaced, valueCells } from './form-lines.ts'

const LABEL = spaced(
  /pipe (?:outside)? dia(?:meter|\.)? (?:range)?|outside diameter (?:range|qualified)?|O\.? D\.? (?:range|qualified)|diameter (?:range|qualified|limits)|enter diameter if pipe (?:or tube)? \)?/,
)

export function diameterOf(lines: string[]): string {
  const line = lines.find(line => LABEL.test(line) && !/coupon|test\s+piece/i.test(line))
  if (!line) return ''
  const label = LABEL.exec(line)!
  const rest = line.slice(label.index + label[0].length).replace(/^[\s:–—-]+/, '')
  const groove = /groove(?:\s*[:–-])?\s*((?:(?!\s{3}|fillet).)*)/i.exec(rest)
  const cells = valueCells(cols(groove ? groove[1]! : rest))
  // Values of the test first, then the ranges for groove, fillet and overlay in turn.
  const isRow = cells.length > 0 && cells.length % 2 === 0
  const cell = (isRow ? cells[cells.length / 2] : cells.at(-1)) ?? ''
  const isDiameter = /\d|\b(?:all|any|unlimited|no limit)\b/i.test(cell) && !/^[a-z][^:]{0,40}:/i.test(cell)
  return isDiameter ? cell.replace(/^groove\s*/i, '') : ''
}
