// The look that all workbooks of a weld map package share: a title, lines about it, and a table that filters and
// prints one page wide.
import type { Cell, Style, Workbook, Worksheet } from '@cj-tech-master/excelts'
import { writeWhole } from '../../../base/kernel/host/files.ts'
import {
  addTable,
  bytesOf,
  contentOf,
  fitRow,
  linesIn,
  newWorkbook,
  type Table,
} from '../../../base/reports/host/workbook-table.ts'

/**
 * Colours are ARGB in hex, opacity first: FF1F3A5F is 1F3A5F at full opacity.
 */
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

/**
 * The title takes row 1 and the lines about it the rows from 2 on, so `headerRow` must lie below
 * them: with two lines, the first free row is 4.
 */
interface TitledTable extends Pick<Table, 'name' | 'rows' | 'frozenColumns' | 'hasFilter'> {
  title: string
  /** Lines under the title. */
  about?: { text: string; isBold?: boolean }[]
  columns: Column[]
  headerRow: number
  /** Background of a cell. */
  fill?(row: number, column: number): string | undefined
}

export async function newWeldMapWorkbook(): Promise<Workbook> {
  return Object.assign(await newWorkbook(), { creator: 'Tolvex Weld Map', created: new Date() })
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

/**
 * Prepares one style for each column, lets addTable place headings and rows, then writes the title
 * and its lines above them. `fill` gets the column counted from 0, whereas cells of the sheet
 * count from 1.
 */
export function addTitledTable(book: Workbook, { title, about = [], fill, ...table }: TitledTable): Worksheet {
  const columns = table.columns.map(({ color = NAVY, isCentred, ...column }) => ({
    ...column,
    heading: {
      font: font(10, { bold: true, color: { argb: 'FFFFFFFF' } }),
      fill: filled(color),
      alignment: { wrapText: true, horizontal: 'center', vertical: 'middle' } as const,
      border,
    },
  }))
  const styles = table.columns.map(({ isCentred, wraps }) => ({
    font: font(10),
    alignment: { vertical: 'top', horizontal: isCentred ? 'center' : undefined, wrapText: wraps } as const,
    border,
  }))
  // The spread comes first, so that the styled columns and the filter replace those of the caller.
  // The filter is on unless `hasFilter` is false, and a table without rows gets none in either
  // case.
  const sheet = addTable(book, {
    ...table,
    columns,
    hasFilter: table.hasFilter !== false && table.rows.length > 0,
    // The cells of a column share one style object, so a coloured cell gets a copy: a fill set on
    // the shared one would colour its neighbours too.
    styleOf(row, column) {
      const color = fill?.(row, column)
      return color ? { ...styles[column], fill: filled(color) } : styles[column]!
    },
  })
  write(sheet, 1, title, heading(14))
  about.forEach(({ text, isBold }, at) => {
    write(sheet, at + 2, text, isBold ? font(10, { bold: true }) : aside())
  })
  // Headings wrap, so the row is fitted to the lines that they take at the widths of their
  // columns.
  fitRow(sheet, table.headerRow, ...columns.map(({ header, width }) => linesIn(header, width)))
  return sheet
}

/**
 * The bytes are complete before the file is written, so a workbook that fails to build leaves the
 * file as it was.
 */
export async function saveWorkbook(book: Workbook, file: string): Promise<string> {
  writeWhole(file, await bytesOf(book))
  return file
}
