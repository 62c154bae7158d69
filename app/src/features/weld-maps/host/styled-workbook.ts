// The look that all workbooks of a weld map package share: a title, lines about it, and a table that filters and
// prints one page wide.
import type { Cell, Style, Workbook, Worksheet } from '@cj-tech-master/excelts'
import { writeWhole } from '../../../base/kernel/host/files.ts'
import { bytesOf, contentOf } from '../../../base/reports/host/workbook.ts'

const NAVY = 'FF1F3A5F'
const GREY = 'FF555555'

export interface Column {
  header: string
  width: number
  /** Of its heading; navy by default. */
  color?: string
  isCentred?: boolean
  /** Long texts take several lines. */
  wraps?: boolean
}

export type CellContent = string | number | undefined | { formula: string; result: string | number }

export interface Table {
  name: string
  title: string
  /** Lines under the title. */
  about?: { text: string; isBold?: boolean }[]
  columns: Column[]
  headerRow: number
  frozenColumns?: number
  rows: CellContent[][]
  /** Background of a cell. */
  fill?(row: number, column: number): string | undefined
  hasFilter?: boolean
}

export async function newWorkbook(): Promise<Workbook> {
  // Loading it takes longer than writing a small workbook.
  const { Workbook } = await import('@cj-tech-master/excelts')
  const book = new Workbook()
  book.creator = 'Tolvex Weld Map'
  book.created = new Date()
  return book
}

const font = (size: number, look: Partial<Style['font']> = {}) => ({ name: 'Arial', size, ...look })
const filled = (argb: string) => ({ type: 'pattern', pattern: 'solid', fgColor: { argb } }) as const
const side = { style: 'thin', color: { argb: 'FFBFC7D1' } } as const
const border = { top: side, left: side, bottom: side, right: side }

/** Writes a text in the first column. */
export function write(sheet: Worksheet, row: number, text: string, look: ReturnType<typeof font>): Cell {
  const cell = sheet.getCell(row, 1)
  cell.value = contentOf(text)
  cell.font = look
  return cell
}

export const heading = (size: number): ReturnType<typeof font> => font(size, { bold: true, color: { argb: NAVY } })
export const plain = (size = 10): ReturnType<typeof font> => font(size)
export const aside = (): ReturnType<typeof font> => font(9, { italic: true, color: { argb: GREY } })

export function addTable(book: Workbook, table: Table): Worksheet {
  const { name, title, about = [], columns, headerRow, frozenColumns = 0, rows, fill, hasFilter = true } = table
  const sheet = book.addWorksheet(name, {
    views: [{ state: 'frozen', xSplit: frozenColumns, ySplit: headerRow }],
    pageSetup: {
      orientation: 'landscape',
      fitToPage: true,
      fitToWidth: 1,
      fitToHeight: 0,
      printTitlesRow: `${headerRow}:${headerRow}`,
    },
  })
  write(sheet, 1, title, heading(14))
  about.forEach(({ text, isBold }, at) => {
    write(sheet, at + 2, text, isBold ? font(10, { bold: true }) : aside())
  })
  columns.forEach(({ header, width, color = NAVY }, at) => {
    // Exactly 9 is not written.
    sheet.getColumn(at + 1).width = width === 9 ? 9.1 : width
    const cell = sheet.getCell(headerRow, at + 1)
    cell.value = header
    cell.style = {
      font: font(10, { bold: true, color: { argb: 'FFFFFFFF' } }),
      fill: filled(color),
      alignment: { wrapText: true, horizontal: 'center', vertical: 'middle' },
      border,
    }
  })
  const styles = columns.map(({ isCentred, wraps }) => ({
    font: font(10),
    alignment: { vertical: 'top', horizontal: isCentred ? 'center' : undefined, wrapText: wraps } as const,
    border,
  }))
  sheet.getRow(headerRow).height = lineHeight(...columns.map(({ header, width }) => linesIn(header, width)))
  rows.forEach((cells, row) => {
    const lines = columns.map(({ wraps, width }, column) => (wraps ? linesIn(String(cells[column] ?? ''), width) : 1))
    sheet.getRow(headerRow + 1 + row).height = lineHeight(...lines)
    columns.forEach((_, column) => {
      const cell = sheet.getCell(headerRow + 1 + row, column + 1)
      cell.value = contentOf(cells[column])
      const color = fill?.(row, column)
      cell.style = color ? { ...styles[column], fill: filled(color) } : styles[column]!
    })
  })
  if (rows.length && hasFilter)
    sheet.autoFilter = `A${headerRow}:${sheet.getColumn(columns.length).letter}${headerRow + rows.length}`
  return sheet
}

/** Not every program fits a row to texts that wrap. Excel knows none higher than 409 points. */
export const lineHeight = (...lines: number[]): number => Math.min(409, 2 + 13 * Math.max(1, ...lines))

/** How many a text takes in a column: letters are a little wider than its unit, and words stay whole. */
export const linesIn = (text: string, width: number): number =>
  text.split('\n').reduce((sum, line) => sum + Math.max(1, Math.ceil((1.15 * line.length) / width)), 0)

export async function saveWorkbook(book: Workbook, file: string): Promise<string> {
  writeWhole(file, await bytesOf(book))
  return file
}
