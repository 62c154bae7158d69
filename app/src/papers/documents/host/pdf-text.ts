// The text layer of a PDF as the readers take it: line by line, the columns of a table parted by three blanks.
import type { PDFPageProxy } from 'pdfjs-dist'
import type { DrawnPath } from '../common/drawn-page.ts'
import { drawnOn } from './drawn-on-page.ts'
import type { PageText } from './page-texts.ts'
import { type ReadPages, readPages } from './pdf-pages.ts'
import { boxOf, type Piece } from './pieces.ts'
import { plainTables, type TableRow } from './plain-tables.ts'
import { withFootnoteSigns } from './raised-signs.ts'
import { ruledTables } from './ruled-tables.ts'
import { linesOfTable } from './table-rows.ts'
import { linesInColumns } from './text-columns.ts'
import { GAP, linesOf } from './text-lines.ts'
import { middleIn, type UprightTexts, uprightTexts } from './upright-texts.ts'

/** Tables are found by their lines. */
export const readPdfText = (file: string, from: number, to: number): Promise<ReadPages<string>> =>
  readPages(file, from, to, pageText)

async function pageText(page: PDFPageProxy, own: readonly PageText[]): Promise<string> {
  const texts = uprightTexts(own).map(text => ({ ...text, pieces: withFootnoteSigns(text.pieces) }))
  const [main] = texts
  if (!main) return ''
  const lines = linesOf(main.pieces)
  const mayHaveTable = lines.filter(({ text }) => text.includes(GAP)).length > 1
  const rows = mayHaveTable ? tableRows(texts, (await drawnOn(page, main.view)).paths) : []
  const ruled = new Set(rows.flatMap(({ pieces }) => pieces))
  rows.push(...plainTables(main.pieces.filter(piece => !ruled.has(piece))))
  const used = new Set(rows.flatMap(({ pieces }) => pieces))
  const [upright = [], ...others] = texts.map(({ pieces }) => linesInColumns(pieces.filter(piece => !used.has(piece))))
  const upper = [...upright, ...rows].sort((a, b) => b.y - a.y)
  return [...upper, ...others.flat()].map(({ text }) => text).join('\n')
}

/** In a ruled table the text of a cell stays together, however often it wraps, and also when it is written upwards. */
function tableRows(texts: readonly UprightTexts[], paths: readonly DrawnPath[]): TableRow[] {
  const [{ view: main, pieces: upright }] = texts as [UprightTexts]
  const places = new Map(
    texts.flatMap(({ view, pieces }) => pieces.map(piece => [piece, middleIn(piece, view, main)] as const)),
  )
  return ruledTables(paths, upright.map(boxOf)).flatMap(({ rows, cellAt }) => {
    const inCells = Map.groupBy(places.keys(), piece => cellAt(places.get(piece)!))
    const lines = linesOfTable(
      rows.map(({ cells }) => cells),
      cell => cellText(inCells.get(cell) ?? []),
    )
    return rows.flatMap(({ top, cells }, at) => {
      const pieces = cells.flatMap(cell => inCells.get(cell) ?? [])
      if (!lines[at] || pieces.length === 0) return []
      for (const piece of pieces) places.delete(piece)
      return { text: lines[at], y: top, pieces }
    })
  })
}

/** Pages in two languages are often set as a table, whole sections side by side. */
const CLAUSE = /^\d{1,2}(?:\.\d{1,2})*\.?\s+[A-Z]/

/** Nothing for a cell of a form, where labels stand below each other with their values, nor for one with clauses. */
function cellText(pieces: readonly Piece[]): string | undefined {
  const lines = linesOf(pieces).map(({ text }) => text)
  const labelled = lines.filter(line => /:|\S {3}/.test(line))
  const clauses = lines.filter(line => CLAUSE.test(line))
  if ((lines.length > 2 && labelled.length * 2 > lines.length) || clauses.length > 1) return undefined
  return lines
    .map(line => line.trim().replace(/\s+/g, ' '))
    .reduce((text, line) => (/[a-z]-$/i.test(text) ? text + line : `${text} ${line}`), '')
    .trim()
}
