// Registers as an Excel workbook: a sheet for each, with its headings in the first row.
import { utils, write } from '@e965/xlsx'
import type { Sheet, SheetRow } from '../../kernel/common/records.ts'
import { writeWhole } from '../../kernel/host/files.ts'

export function writeWorkbook(file: string, sheets: Sheet[]): void {
  writeWhole(file, workbook(sheets))
}

export function workbook(sheets: Sheet[]): Uint8Array {
  const book = utils.book_new()
  const names = sheetNames(sheets.map(sheet => sheet.name))
  sheets.forEach(({ rows }, place) => {
    utils.book_append_sheet(book, worksheet(rows), names[place])
  })
  return write(book, { type: 'buffer', bookType: 'xlsx', bookSST: true, compression: true })
}

function worksheet(rows: SheetRow[]) {
  const headings = [...new Set(rows.flatMap(row => Object.keys(row)))]
  const sheet = utils.aoa_to_sheet([headings, ...rows.map(row => headings.map(heading => cell(row[heading])))])
  sheet['!cols'] = Object.keys(rows[0] ?? {}).map(heading => ({ wch: Math.min(Math.max(heading.length + 4, 10), 40) }))
  return sheet
}

const LONGEST_TEXT = 32_767
const CUT = ' … (cut: a cell holds no more)'

/** An empty text would count as a value in Excel's formulas; a longer one than Excel allows fails the workbook. */
function cell(value: SheetRow[string]): SheetRow[string] {
  if (value === '') return null
  if (typeof value !== 'string') return value
  const text = value.length > LONGEST_TEXT ? value.slice(0, LONGEST_TEXT - CUT.length) + CUT : value
  // Workbooks write odd characters as "_x000B_": a drawing number that looks like one must not become one.
  return text.replace(/_(?=x[\da-f]{4}_)/gi, '_x005F_')
}

const LONGEST_NAME = 31

/** Names that Excel takes: it forbids some characters, the same name twice in any case, and "History". */
export function sheetNames(wanted: string[]): string[] {
  const taken = new Set(['history'])
  return wanted.map(name => {
    const allowed = name.replace(/[\\/?*[\]:\u0000-\u001f]/g, '-').replace(/^'|'$/g, '-') || 'Sheet'
    let result = allowed.slice(0, LONGEST_NAME)
    for (let count = 2; taken.has(result.toLowerCase()); count++) {
      const number = ` (${count})`
      result = allowed.slice(0, LONGEST_NAME - number.length) + number
    }
    taken.add(result.toLowerCase())
    return result
  })
}
