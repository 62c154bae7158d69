// Reads the sheets of a workbook, or of a text file with one record on each line, as a person sees them: every value
// as its displayed text, and days as ISO text whatever their cell's format.
import { readFileSync } from 'node:fs'
import { read, SSF, utils, type WorkBook, type WorkSheet } from '@e965/xlsx'
import { serialDay } from '../../readers/dates.ts'
import { plainText } from './plain-text.ts'

interface ReadSheet {
  name: string
  rows: Record<string, string>[]
}

/** The rows of each sheet, keyed by its headings. */
export const readBook = (file: string): ReadSheet[] =>
  sheetsOf(file).map(([name, sheet]) => ({
    name,
    rows: utils.sheet_to_json<Record<string, string>>(sheet, { raw: false, defval: '' }),
  }))

/** The cells of each sheet, without blank rows: a log may begin with titles and notes. */
export const readCells = (file: string): SheetCells[] =>
  cellsOf(file, { blankrows: false }).map(({ name, aoa }) => ({
    name,
    // Some programs write an empty text into each cell of a blank row.
    aoa: aoa.filter(row => row.some(cell => cell.trim())),
  }))

/** The same with every row at its place. */
export const readAllCells = (file: string): SheetCells[] => cellsOf(file, { blankrows: true, range: 0 })

interface SheetCells {
  name: string
  aoa: string[][]
}

const cellsOf = (file: string, rows: { blankrows: boolean; range?: number }): SheetCells[] =>
  sheetsOf(file).map(([name, sheet]) => ({
    name,
    aoa: utils.sheet_to_json<string[]>(sheet, { header: 1, raw: false, defval: '', ...rows }),
  }))

function sheetsOf(file: string): [name: string, sheet: WorkSheet][] {
  const bytes = readFileSync(file)
  const book = isWorkbook(bytes) ? openBook(bytes) : readText(plainText(bytes))
  writeDays(book)
  for (const sheet of Object.values(book.Sheets)) {
    endAtLastText(sheet)
    fillMerged(sheet)
  }
  return book.SheetNames.map(name => [name, book.Sheets[name]!])
}

/** Office programs leave a format or a blank in the last row or column there is, a million rows further down. */
function endAtLastText(sheet: WorkSheet): void {
  const end = { r: 0, c: 0 }
  for (const [place, cell] of Object.entries(sheet)) {
    if (place.startsWith('!') || !String(cell.w ?? cell.v ?? '').trim()) continue
    const { r, c } = utils.decode_cell(place)
    end.r = Math.max(end.r, r)
    end.c = Math.max(end.c, c)
  }
  if (sheet['!ref']) sheet['!ref'] = utils.encode_range({ s: utils.decode_range(sheet['!ref']).s, e: end })
}

/** By its first bytes, now and before 2007: what other programs name .xls is often a text with tabs, or a web page. */
const isWorkbook = ([first, second]: Uint8Array): boolean =>
  (first === 0x50 && second === 0x4b) || (first === 0xd0 && second === 0xcf)

function openBook(bytes: Uint8Array): WorkBook {
  try {
    return read(bytes, { cellNF: true })
  } catch (cause) {
    // What the library says of anything but a password helps nobody.
    if (/password/i.test((cause as Error).message)) throw cause
    throw new Error(DAMAGED, { cause })
  }
}

const DAMAGED = 'it is damaged or no workbook: ask for it again'

/** Nothing is converted: "007", "1-2" and "0,237" stay as they were written. */
function readText(text: string): WorkBook {
  if (text.includes('\0')) throw new Error(DAMAGED)
  if (/^\s*<(?:[!?]|html|head|meta|style|table)/i.test(text))
    return read(text, { type: 'string', raw: true, cellNF: true })
  // With the mark in front no first cell is taken for the sign of another format.
  const book = read(text.replace(/^"?/, '$&\ufeff'), { type: 'string', raw: true, FS: separatorOf(text) })
  const first = book.Sheets[book.SheetNames[0]!]?.A1
  if (first) first.w = first.v = String(first.v).replace(/^\ufeff/, '')
  return book
}

function separatorOf(text: string): string {
  const start = text.split('\n', 5).join('\n')
  const count = (sign: string) => start.split(sign).length - 1
  const [tabs, semicolons, commas] = [count('\t'), count(';'), count(',')]
  if (tabs > commas && tabs >= semicolons) return '\t'
  return semicolons > commas ? ';' : ','
}

/** The days from 1900 to 1904, where some workbooks begin to count. */
const LATER_START = 1462

function writeDays({ Sheets, Workbook }: WorkBook): void {
  const start = Workbook?.WBProps?.date1904 ? LATER_START : 0
  for (const sheet of Object.values(Sheets))
    for (const [place, cell] of Object.entries(sheet))
      if (!place.startsWith('!') && cell.t === 'n' && cell.v >= 1 && SSF.is_date(String(cell.z ?? '')))
        cell.w = serialDay(cell.v + start)
}

/**
 * A drawing that is merged over the rows of its welds belongs to each of them. A heading over two rows stands once:
 * neither it nor those beside its second row have numbers.
 */
function fillMerged(sheet: WorkSheet): void {
  const hasNumber = (row: number, column: number) => /\d/.test(sheet[utils.encode_cell({ r: row, c: column })]?.w ?? '')
  const end = utils.decode_range(sheet['!ref'] ?? 'A1').e
  const overRows = (sheet['!merges'] ?? []).filter(({ s: first, e: last }) => first.c === last.c && last.r > first.r)
  for (const { s: first, e: last } of overRows) {
    const isOfRows = overRows.some(({ s, e }) => s.r === first.r && e.r === last.r && hasNumber(s.r, s.c))
    if (!isOfRows || !Array.from({ length: end.c + 1 }).some((_, column) => hasNumber(first.r + 1, column))) continue
    const cell = sheet[utils.encode_cell(first)]
    for (let row = first.r + 1; row <= Math.min(last.r, end.r); row++)
      sheet[utils.encode_cell({ r: row, c: first.c })] = cell
  }
}
