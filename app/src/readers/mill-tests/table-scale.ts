// Reads by how much the analysis in a table is multiplied: "% x 100" over it, or "x1000" under P alone.
import { isElement, type ScaleMark, scaleMarks } from './chemistry.ts'
import { colFor, type LayoutToken, type TableColumn } from './columns.ts'
import type { TableLine } from './row-places.ts'

interface HeaderLines {
  above: TableLine[]
  head: TableLine
  below: TableLine[]
}

/** Answers the scale of the whole table: 1, 100 or 1000. A column that has its own mark keeps it in `scale`. */
export function readScale({ above, head, below }: HeaderLines, columns: TableColumn[]): number {
  const elements = columns.filter(column => isElement(column.key))
  let tableScale = 1
  for (const line of [...above, head, ...below]) {
    const marks = marksOn(line.tokens)
    marks.forEach((mark, index) => {
      const isSingled = marks.length > 1 || mark.scale > 1000 || (!above.includes(line) && standsAmid(mark, elements))
      if (!isSingled) {
        tableScale = Math.max(tableScale, mark.scale)
        return
      }
      const left = elements.filter(column => column.x0 < mark.x0).at(-1)
      const nearest = line === head ? left : colFor(elements, mark)
      const column = marks.length === elements.length ? elements[index] : nearest
      if (column) column.scale = mark.scale
    })
  }
  return tableScale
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
