// The pipe diameters that a WPS or a welder's test qualifies, as the form writes them: "2 7/8 in. and over".
import { cellsOf, readForm, rowsOf, type Wording } from './fields.ts'
import { cols, valueCells } from './lines.ts'

const OF_PIPE: readonly Wording[] = [
  ['pipe dia', 'outside od nominal range qualified size no'],
  ['outside dia group', 'pipe range qualified'],
  ['pipe od', 'outside dia range qualified'],
  ['outside dia', 'range qualified od'],
  ['od', 'range qualified'],
  ['dia range', 'qualified weld'],
  ['dia group', 'pipe'],
  ['dia qualified', 'weld'],
]
/** "Pipe outside diameter and wall thickness:   2.375 in. thru 12.750 in.   0.188 in. thru 0.750 in." */
const WITH_WALL: readonly Wording[] = [['dia thk', 'pipe outside wall range qualified']]
/** The diameter and the wall, each in its cell or parted by a semicolon. */
export const ofBoth = (cells: string[]): string[] => (cells.length === 1 ? cells[0]!.split(/;\s*/) : cells)

/** Wire has a diameter too, and a size may be that of the coupon. */
const ANY: readonly Wording[] = [['dia'], ['pipe size', 'range qualified nominal']]

/** `isOfTest`: an outside diameter alone is then that of the coupon, and tells nothing of the range. */
export function diameterOf(lines: string[], { isOfTest = false } = {}): string {
  const form = readForm(lines.map(line => line.replace(PLATE_OR_PIPE, 'Pipe diameter')))
  const written = (cells: string[]) => qualified(cells).replace(/^groove\W*/i, '')
  const isDiameter = (cells: string[]) => /\d|\b(?:all|any|unlimited|no limit)\b/i.test(written(cells))
  const isRange = (cells: string[]) =>
    /\d.*\b(?:to|thru|through|over|above|up|greater|min|max)\b|\b(?:over|above|from) \d|^(?:all|unlimited)\b/i.test(
      written(cells),
    )
  const withWall = ofBoth(cellsOf(form, WITH_WALL, cells => ofBoth(cells).length === 2))
  if (withWall[0]) return withWall[0]
  const isCoupon = ({ field, cells }: ReturnType<typeof rowsOf>[number]) =>
    isOfTest && cells.length === 1 && !isRange(cells) && !field.words.some(word => /^(?:range|qualified)$/.test(word))
  const qualifying = rowsOf(form, OF_PIPE).find(row => isDiameter(row.cells) && !isCoupon(row))
  return written(qualifying?.cells ?? []) || written(cellsOf(form, ANY, isRange)) || inPassing(lines)
}

/** "☒ Pipe (enter diameter if pipe or tube)", "Plate or pipe" */
const PLATE_OR_PIPE =
  /^.{0,40}\benter dia(?:meter|\.)?(?![a-z])[^)]{0,40}\)?|^(?:plate ?(?:or|\/) ?pipe|pipe ?(?:or|\/) ?plate)(?=:|$| {3})/i

const ALL_PIPE = /\ball (?:pipe )?(?:outside )?(?:diameters|pipe sizes)\b/i
const OF_DIAMETER = /^(?:pipe )?[≥>]? ?\d.{0,12} ?(?:dia|O\.?D)\b.{0,8}(?:and|or|&) (?:over|above|up|larger|greater)/i

/** "Other: All pipe diameters", or the range of pipe among those of thickness. Fillet welds have wider ones. */
function inPassing(lines: string[]): string {
  const isOfFillets = (cell = '') => /fillet/i.test(cell)
  const cells = lines.flatMap(line =>
    cols(line).filter((cell, at, row) => !isOfFillets(cell) && !isOfFillets(row[at - 1])),
  )
  return cells.some(cell => ALL_PIPE.test(cell)) ? 'All' : (cells.find(cell => OF_DIAMETER.test(cell)) ?? '')
}

/** "1.0 and over", "NPS 2 and over", "All" or an empty field; any other words begin the next field of the line. */
const DIAMETER =
  /^(?:[^a-z]|(?:plate|pipe)\b.*\d|(?:groove|all|any|over|under|up|min|max|unlimited|no|none|n\/a|NPS|DN|≥)\b)/i

function qualified(row: string[]): string {
  // The test on a plate qualifies for pipe, too.
  const values = valueCells(row).filter(cell => row.length === 1 || !/^plate$/i.test(cell))
  const nextField = values.findIndex(cell => !DIAMETER.test(cell))
  const cells = nextField < 0 ? values : values.slice(0, nextField)
  if (cells.length % 2 === 1) return cells.at(-1)!
  // Values of the test first, then the ranges for groove, fillet and overlay in turn.
  const ranges = cells.slice(cells.length / 2)
  // Two processes, each with its value and range: the second half tells nothing apart.
  const repeats = ranges.length > 1 && ranges.every((range, at) => range === cells[at] && range !== ranges[at - 1])
  return repeats ? '' : (ranges[0] ?? '')
}
