// Reads by how much the analysis in a table is multiplied: "% x 100" over it, or "x1000" under P alone.
import { isAnalysisKey } from './chemistry.ts'
import { colFor, type LayoutToken, type TableColumn } from './columns.ts'
import type { TableLine } from './row-places.ts'
import { type ScaleMark, scaleMarks } from './scale-marks.ts'

interface HeaderLines {
  above: TableLine[]
  head: TableLine
  below: TableLine[]
}

/** Answers the scale of the whole table: 1, 100 or 1000. A column that has its own mark keeps it in `scale`. */
export function readScale({ above, head, below }: HeaderLines, columns: TableColumn[]): number {
  const analysis = columns.filter(column => isAnalysisKey(column.key))
  let tableScale = 1
  for (const line of [...above, head, ...below]) {
    const marks = marksOn(line.tokens)
    const groups = line === head ? undefined : groupsUnder(marks, analysis)
    marks.forEach((mark, index) => {
      const isSingled = marks.length > 1 || mark.scale > 1000 || (!above.includes(line) && standsAmid(mark, analysis))
      if (!isSingled) {
        tableScale = Math.max(tableScale, mark.scale)
        return
      }
      const left = analysis.filter(column => column.x0 < mark.x0).at(-1)
      const nearest = line === head ? left : colFor(analysis, mark)
      const own = marks.length === analysis.length ? analysis[index] : nearest
      for (const column of groups?.[index] ?? [own]) if (column) column.scale = mark.scale
    })
  }
  return tableScale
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

type PlacedMark = Pick<ScaleMark, 'scale' | 'isCaption'> & { x0: number; x1: number }

/** A lone mark with elements on both sides belongs to one of them, unless it reads "% x 100" or reaches over several. */
function standsAmid({ isCaption, x0, x1 }: PlacedMark, elements: TableColumn[]): boolean {
  const under = elements.filter(column => column.x0 < x1 && column.x1 > x0)
  return !isCaption && under.length < 2 && elements.some(({ x0: x }) => x < x0) && elements.some(({ x0: x }) => x > x1)
}

/** The scale marks of a line with the edges of their words. */
function marksOn(tokens: LayoutToken[]): PlacedMark[] {
  let offset = 0
  const words = tokens.map(token => {
    const start = offset
    offset += token.s.length + 1
    return { ...token, start, end: start + token.s.length }
  })
  return scaleMarks(words.map(word => word.s).join(' ')).map(({ scale, isCaption, index, length }) => {
    const own = words.filter(word => word.start < index + length && word.end > index)
    return { scale, isCaption, x0: own[0]!.x0, x1: own.at(-1)!.x1 }
  })
}
