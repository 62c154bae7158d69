// The text layer of a PDF as the readers take it: line by line, the columns of a table parted by three blanks.
import { readFileSync } from 'node:fs'
import type { PDFPageProxy } from 'pdfjs-dist'
import type { TextItem } from 'pdfjs-dist/types/src/display/api.js'
import type { Box, DrawnPath } from '../../isometrics/common/drawn-page.ts'
import { lib, openPdf } from '../../isometrics/host/open-pdf.ts'
import { type Matrix, mapped, readOperators } from '../../isometrics/host/page-operators.ts'
import { ruledTables } from './ruled-tables.ts'
import { linesOfTable } from './table-rows.ts'
import { GAP, type Line, linesOf, type Piece } from './text-lines.ts'

export interface PdfPages {
  /** Of the whole document. */
  pages: number
  texts: string[]
}

/** Pages `from` to `to`, counted from 1, so that several threads can share a long document. */
export async function readPdfPages(file: string, from: number, to: number): Promise<PdfPages> {
  const document = await openPdf(readFileSync(file))
  try {
    const texts: string[] = []
    for (let number = from; number <= Math.min(to, document.numPages); number++) {
      const page = await document.getPage(number)
      texts.push(await pageText(page))
      page.cleanup()
    }
    return { pages: document.numPages, texts }
  } finally {
    await document.loadingTask.destroy()
  }
}

/** Turn texts upright that read to the right, up, upside down and down. */
const TURNS: readonly Matrix[] = [
  [1, 0, 0, 1, 0, 0],
  [0, -1, 1, 0, 0, 0],
  [-1, 0, 0, -1, 0, 0],
  [0, 1, -1, 0, 0, 0],
]

/** Tables are often printed sideways: texts of each direction are turned upright, and most of them come first. */
async function pageText(page: PDFPageProxy): Promise<string> {
  const { items } = await page.getTextContent()
  const turns = Map.groupBy(
    items.filter(item => 'str' in item).filter(({ str }) => str.trim()),
    ({ transform: [a, b] }) => (Math.round(Math.atan2(b, a) / (Math.PI / 2)) + 4) % 4,
  )
  const [most, ...others] = Array.from(turns).sort(([, a], [, b]) => b.length - a.length)
  if (!most) return ''
  const [turn, texts] = most
  const view = TURNS[turn]!
  const pieces = texts.map(text => upright(text, view))
  const lines = linesOf(pieces)
  const mayHaveTable = lines.filter(({ text }) => text.includes(GAP)).length > 1
  const upper = mayHaveTable ? withTables(pieces, await drawnPaths(page, view)) : lines
  return [...upper, ...others.flatMap(([turn, texts]) => linesOf(texts.map(text => upright(text, TURNS[turn]!))))]
    .map(({ text }) => text)
    .join('\n')
}

function upright({ str, transform, width }: TextItem, view: Matrix): Piece {
  const [a = 0, b = 0, c = 0, d = 0, e = 0, f = 0] = transform as number[]
  const [x, y] = mapped(view, e, f)
  return { text: str, x, y, width, height: Math.hypot(c, d) || Math.hypot(a, b) || 8 }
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
