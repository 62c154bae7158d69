// Reads by how much the analysis in a table is multiplied: "% x 100" over it, or "x1000" under P alone.
import type { LayoutToken } from './cell-words.ts'
import { isAnalysisKey } from './chemistry.ts'
import { type ColumnKey, keyOf } from './column-names.ts'
import { colFor, type TableColumn } from './columns.ts'
import { type TableLine, wordsInPlace } from './row-places.ts'
import { type ScaleMark, scaleMarks } from './scale-marks.ts'

/**
 * Answers the scale of the whole table: 1, 100 or 1000; none when there are marks and nothing tells for which columns.
 * A column that has its own mark keeps it in `scale`.
 */
export function readScale(
  head: TableLine,
  { above, below }: { above: TableLine[]; below: TableLine[] },
  columns: TableColumn[],
): number | undefined {
  const analysis = columns.filter(column => isAnalysisKey(column.key))
  let tableScale = 1
  let isClear = true
  for (const line of [...above, head, ...below]) {
    const listed = listedScales(line.text)
    if (listed.size > 0) {
      for (const column of analysis) column.scale ??= listed.get(column.key)
      continue
    }
    const placed = wordsInPlace(line, head, columns)
    const marks = marksOn(placed ?? line.tokens)
    const [only] = marks
    if (!only) continue
    const isForAll = marks.length === 1 && only.scale <= 1000 && (above.includes(line) || !standsAmid(only, analysis))
    const isPlaced = placed !== undefined || marks.length === analysis.length
    const groups = isPlaced && !isForAll ? columnsOf(marks, analysis, line === head) : []
    if (isForAll) tableScale = Math.max(tableScale, only.scale)
    else if (!groups.length) isClear = false
    groups.forEach((group, index) => {
      for (const column of group) column.scale = marks[index]!.scale
    })
  }
  return isClear ? tableScale : undefined
}

/** "(C, Si, Mn: % x 100; P, S: % x 1000)" */
function listedScales(text: string): Map<ColumnKey, number> {
  const lists = Array.from(text.matchAll(LISTED)).filter(([list]) => /[,:]/.test(list))
  return new Map(
    lists.flatMap(([, names = '', scale]) =>
      (names.match(/\w+/g) ?? []).map(name => [keyOf(name) ?? '?', Number(scale)]),
    ),
  )
}
const LISTED = /((?:\b(?:C|Si|Mn|P|S|Cr|Ni|Mo|Cu|V|Nb|Ti)\b[ ,.]*)+):? ?%? ?[x×*] ?(1000|100)\b/g

/** The columns that each mark is for; none when the marks stand in a sentence. */
function columnsOf(marks: PlacedMark[], analysis: TableColumn[], isInHead: boolean): TableColumn[][] {
  if (marks.length === analysis.length) return analysis.map(column => [column])
  if (isInHead) return marks.map(({ x0 }) => analysis.filter(column => column.x0 < x0).slice(-1))
  if (!marks.every(mark => mark.hasOwnCell)) return []
  return groupsUnder(marks, analysis) ?? marks.map(mark => analysis.filter(column => column === colFor(analysis, mark)))
}

/**
 * Marks printed once for several columns, "x100" in the middle under C Si Mn and "x1000" under P S.
 * None unless every column belongs to a mark.
 */
function groupsUnder(marks: PlacedMark[], columns: TableColumn[]): TableColumn[][] | undefined {
  if (marks.length < 2 || marks.length >= columns.length) return undefined
  const pitch = (columns.at(-1)!.x0 - columns[0]!.x0) / (columns.length - 1)
  let rest = columns
  const groups: TableColumn[][] = []
  for (const mark of marks) {
    const offsets = rest.map(last => Math.abs(rest[0]!.x0 + last.x1 - mark.x0 - mark.x1) / 2)
    const least = Math.min(...offsets)
    if (!(least <= pitch / 4)) return undefined
    const size = offsets.indexOf(least) + 1
    groups.push(rest.slice(0, size))
    rest = rest.slice(size)
  }
  return rest.length ? undefined : groups
}

type PlacedMark = Pick<ScaleMark, 'scale' | 'isCaption'> & { x0: number; x1: number; hasOwnCell: boolean }

/** A lone mark with elements on both sides belongs to one of them, unless it reads "% x 100" or reaches over several. */
function standsAmid({ isCaption, x0, x1 }: PlacedMark, elements: TableColumn[]): boolean {
  const under = elements.filter(column => column.x0 < x1 && column.x1 > x0)
  return !isCaption && under.length < 2 && elements.some(({ x0: x }) => x < x0) && elements.some(({ x0: x }) => x > x1)
}

const MARK_ALONE = /^(?:[\s%()[\]x×*/\d^²³⁻−-]|wt|mass|ppm)*$/i

/** The scale marks of a line with the edges of their words. */
function marksOn(tokens: LayoutToken[]): PlacedMark[] {
  let offset = 0
  const words = tokens.map(token => {
    const start = offset
    offset += token.s.length + 1
    return { ...token, start, end: start + token.s.length }
  })
  return scaleMarks(words.map(word => word.s).join(' ')).map(({ scale, isCaption, index, length }) => {
    const all = words.filter(word => word.start < index + length && word.end > index)
    // The per cent of the column before: "%   ×100   ×1000".
    const own = all[0]!.s === '%' && all[1] && all[0]!.cell !== all[1].cell ? all.slice(1) : all
    const hasOwnCell = own.every(({ cell }) => MARK_ALONE.test(cell.s))
    return { scale, isCaption: isCaption && own === all, x0: own[0]!.x0, x1: own.at(-1)!.x1, hasOwnCell }
  })
}
