// A table as all Excel workbooks of the app have it: its headings stay in sight and filter, it prints in letters
// that can be read, and texts that are too long for their column take several lines.
import type { AddWorksheetOptions, Style, Workbook, Worksheet } from '@cj-tech-master/excelts'

export type CellContent = string | number | boolean | null | undefined | { formula: string; result: string | number }

export interface TableColumn {
  header: string
  width: number
  wraps?: boolean
  heading: Partial<Style>
  /** Also of what somebody types below the table later. */
  style?: Partial<Style>
}

export interface Table {
  name: string
  columns: TableColumn[]
  rows: CellContent[][]
  headerRow?: number
  frozenColumns?: number
  hasFilter?: boolean
  printed?: AddWorksheetOptions['headerFooter']
  /** Of a single cell. */
  styleOf?(row: number, column: number): Partial<Style>
}

export async function newWorkbook(): Promise<Workbook> {
  // Loading it takes longer than writing a small workbook.
  const { Workbook } = await import('@cj-tech-master/excelts')
  return new Workbook()
}

/** So many characters stand side by side on a page in letters seven points high. */
const PAGE = 200

export function addTable(book: Workbook, table: Table): Worksheet {
  const { name, columns, rows, headerRow = 1, frozenColumns = 0, hasFilter = true, printed, styleOf } = table
  const pagesWide = Math.ceil(columns.reduce((sum, { width }) => sum + width, 0) / PAGE)
  const sheet = book.addWorksheet(name, {
    views: [{ state: 'frozen', xSplit: frozenColumns, ySplit: headerRow }],
    pageSetup: {
      orientation: 'landscape',
      fitToPage: true,
      fitToWidth: pagesWide,
      fitToHeight: 0,
      printTitlesRow: `${headerRow}:${headerRow}`,
      // On each page the first column tells what a row is about.
      ...(pagesWide > 1 && { printTitlesColumn: 'A:A' }),
    },
    ...(printed && { headerFooter: printed }),
  })
  columns.forEach(({ header, width, heading, style }, at) => {
    // Exactly 9 is not written.
    Object.assign(sheet.getColumn(at + 1), { width: width === 9 ? 9.1 : width, ...(style && { style }) })
    Object.assign(sheet.getCell(headerRow, at + 1), { value: header, style: heading })
  })
  rows.forEach((cells, at) => {
    const row = headerRow + 1 + at
    columns.forEach((_, column) => {
      const value = contentOf(cells[column])
      if (value === undefined && !styleOf) return
      const cell = sheet.getCell(row, column + 1)
      cell.value = value
      if (styleOf) cell.style = styleOf(at, column)
    })
    fitRow(sheet, row, ...columns.map(({ wraps, width }, column) => (wraps ? linesIn(cells[column], width) : 1)))
  })
  const last = sheet.getColumn(columns.length).letter
  if (hasFilter) sheet.autoFilter = `A${headerRow}:${last}${headerRow + rows.length}`
  return sheet
}

/** In points. */
const LINE = 15
const TALLEST = 409

/** Excel works out the height by itself; LibreOffice would lay the lines over the next row. */
export function fitRow(sheet: Worksheet, row: number, ...lines: number[]): void {
  const most = Math.max(...lines)
  if (most > 1) Object.assign(sheet.getRow(row), { height: Math.min(most * LINE, TALLEST), customHeight: false })
}

/** Words that have no room at the end of a line leave some of it empty. */
export const linesIn = (value: unknown, width: number): number =>
  String(value ?? '')
    .split('\n')
    .reduce((lines, text) => lines + Math.max(1, Math.ceil((text.length * 1.1) / width)), 0)

const LONGEST_TEXT = 32_767
const CUT = ' … (cut: a cell holds no more)'

/** An empty text would count as a value in Excel's formulas; one longer than Excel allows fails the workbook. */
export function contentOf<Value>(value: Value): Exclude<Value, null> | string | undefined {
  if (value === '' || value === null) return undefined
  if (typeof value !== 'string') return value as Exclude<Value, null>
  return value.length > LONGEST_TEXT ? value.slice(0, LONGEST_TEXT - CUT.length) + CUT : value
}

export async function bytesOf(book: Workbook): Promise<Uint8Array> {
  nameFilters(book)
  // The library would read it all again to check its own work, which takes as long as writing it.
  return new Uint8Array(await book.xlsx.writeBuffer({ validate: false }))
}

/** LibreOffice shows a filter only with this name. */
function nameFilters(book: Workbook): void {
  book.definedNames.model = book.worksheets.flatMap(({ name, autoFilter }, localSheetId) => {
    if (!autoFilter) return []
    const cells = String(autoFilter).replace(/[A-Z]+|\d+/g, '$$$&')
    const ranges = [`'${name.replaceAll("'", "''")}'!${cells}`]
    return { name: '_xlnm._FilterDatabase', ranges, localSheetId, hidden: true }
  })
}
