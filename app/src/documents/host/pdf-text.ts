// The text layer of a PDF as the readers take it: line by line, the columns of a table parted by three blanks.
import type { PDFPageProxy } from 'pdfjs-dist'
import type { Box, DrawnPath } from '../../isometrics/common/drawn-page.ts'
import { lib } from '../../isometrics/host/open-pdf.ts'
import { type Matrix, readOperators } from '../../isometrics/host/page-operators.ts'
import type { Piece } from './page-lines.ts'
import { type ReadPages, readPages } from './pdf-pages.ts'
import { ruledTables } from './ruled-tables.ts'
import { linesOfTable } from './table-rows.ts'
import { GAP, type Line, linesOf } from './text-lines.ts'
import { uprightTexts } from './upright-texts.ts'

/** Tables are found by their lines. */
export const readPdfText = (file: string, from: number, to: number): Promise<ReadPages<string>> =>
  readPages(file, from, to, pageText)

async function pageText(page: PDFPageProxy): Promise<string> {
  const [main, ...others] = uprightTexts(await page.getTextContent())
  if (!main) return ''
  const { pieces, view } = main
  const lines = linesOf(pieces)
  const mayHaveTable = lines.filter(({ text }) => text.includes(GAP)).length > 1
  const upper = mayHaveTable ? withTables(pieces, await drawnPaths(page, view)) : lines
  return [...upper, ...others.flatMap(({ pieces }) => linesOf(pieces))].map(({ text }) => text).join('\n')
}

async function drawnPaths(page: PDFPageProxy, view: Matrix): Promise<DrawnPath[]> {
  const { AnnotationMode, OPS } = await lib()
  const operators = await page.getOperatorList({ annotationMode: AnnotationMode.DISABLE })
  return readOperators(operators, OPS, { view, isVisible: () => true, fontScale: () => 0.001 }).paths
}

/** In a ruled table the text of a cell stays together, however often it wraps. */
function withTables(pieces: readonly Piece[], paths: readonly DrawnPath[]): Line[] {
  const free = new Set(pieces)
  const rows: Line[] = []
  for (const { rows: tableRows, cellAt } of ruledTables(paths, pieces.map(boxOf))) {
    const texts = Map.groupBy(free, ({ x, y, width, height }) => cellAt([x + width / 2, y + height / 4]))
    const lines = linesOfTable(
      tableRows.map(({ cells }) => cells),
      cell => cellText(texts.get(cell) ?? []),
    )
    for (const [at, { top, cells }] of tableRows.entries()) {
      const used = cells.flatMap(cell => texts.get(cell) ?? [])
      if (!lines[at] || used.length === 0) continue
      rows.push({ text: lines[at], y: top })
      for (const piece of used) free.delete(piece)
    }
  }
  return [...linesOf([...free]), ...rows].sort((a, b) => b.y - a.y)
}

const boxOf = ({ x, y, width, height }: Piece): Box => [x, y, x + width, y + height]

/** Nothing for a cell of a form, where labels stand below each other with their values. */
function cellText(pieces: readonly Piece[]): string | undefined {
  const lines = linesOf(pieces).map(({ text }) => text)
  const labelled = lines.filter(line => /:|\S {3}/.test(line))
  if (lines.length > 2 && labelled.length * 2 > lines.length) return undefined
  return lines
    .map(line => line.trim().replace(/\s+/g, ' '))
    .reduce((text, line) => (/[a-z]-$/i.test(text) ? text + line : `${text} ${line}`), '')
    .trim()
}
