// Registers as an Excel workbook that goes to the client as it is: a sheet for each, whose headings stay in sight
// and filter, and which prints one page wide under the names of project and client.
import type { AddWorksheetOptions, Workbook } from '@cj-tech-master/excelts'
import type { Sheet, SheetRow } from '../../kernel/common/records.ts'

/** What stands over each printed page. */
interface PrintHeader {
  project: string
  client: string
}

/** The sheets come as JSON, in pieces. */
export const writtenWorkbook = (sheets: Uint8Array[], header: PrintHeader): Promise<Uint8Array> =>
  workbook(JSON.parse(Buffer.concat(sheets).toString()), header)

export async function workbook(sheets: Sheet[], header: PrintHeader): Promise<Uint8Array> {
  // Loading it takes longer than writing a small workbook.
  const { Workbook } = await import('@cj-tech-master/excelts')
  const book = new Workbook()
  const names = sheetNames(sheets.map(({ name }) => name))
  sheets.forEach(({ rows, widths }, place) => {
    const sheet = book.addWorksheet(names[place]!, layout(names[place]!, header))
    const { headings, columns } = columnsOf(rows, widths)
    sheet.columns = columns
    sheet.addRow(headings).eachCell(heading => {
      heading.style = HEADING
    })
    for (const row of rows) {
      const written = sheet.addRow(headings.map(heading => contentOf(row[heading])))
      const lines = Math.max(
        ...columns.map(({ width, style }, at) => (style?.alignment.wrapText ? linesIn(row[headings[at]!], width) : 1)),
      )
      // Excel works out the height by itself; LibreOffice would lay the lines over the next row.
      if (lines > 1) Object.assign(written, { height: Math.min(lines * LINE, TALLEST), customHeight: false })
    }
    sheet.autoFilter = `A1:${sheet.getColumn(headings.length).letter}${rows.length + 1}`
  })
  return bytesOf(book)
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

const HEADING = {
  font: { bold: true },
  fill: { type: 'pattern', pattern: 'solid', fgColor: { argb: 'FFE8ECEF' } },
  border: { bottom: { style: 'thin' } },
} as const

const layout = (name: string, { project, client }: PrintHeader): Partial<AddWorksheetOptions> => ({
  views: [{ state: 'frozen', ySplit: 1 }],
  pageSetup: { orientation: 'landscape', fitToPage: true, fitToWidth: 1, fitToHeight: 0, printTitlesRow: '1:1' },
  headerFooter: {
    oddHeader: `&L${printed(project)}&C&"-,Bold"${printed(name)}&R${printed(client)}`,
    oddFooter: '&L&D&RPage &P of &N',
  },
})

/** In headers and footers an ampersand begins a code. */
const printed = (text: string): string => text.replaceAll('&', '&&')

const WIDEST = 40

/** As wide as their longest value; beyond that, texts take several lines. */
function columnsOf(rows: SheetRow[], widths: Sheet['widths'] = []) {
  const longest = new Map<string, number>()
  for (const row of rows) {
    for (const [heading, value] of Object.entries(row)) {
      const known = longest.get(heading) ?? Math.max(heading.length + 2, 8)
      longest.set(heading, Math.max(known, String(value ?? '').length))
    }
  }
  const lengths = [...longest.values()]
  const wraps = (length: number, at: number) => length > (widths[at] ?? WIDEST)
  const columns = lengths.map((length, at) => ({
    // Exactly 9 is not written.
    width: (widths[at] ?? Math.min(length, WIDEST)) + 2.1,
    // Beside a text of several lines the others begin at its top. What is typed into given widths wraps too.
    ...(lengths.some(wraps) && {
      style: { alignment: { wrapText: widths.length > 0 || wraps(length, at), vertical: 'top' as const } },
    }),
  }))
  return { headings: [...longest.keys()], columns }
}

/** In points. */
const LINE = 15
const TALLEST = 409

/** Words that have no room at the end of a line leave some of it empty. */
const linesIn = (value: unknown, width: number): number =>
  String(value ?? '')
    .split('\n')
    .reduce((lines, text) => lines + Math.max(1, Math.ceil((text.length * 1.1) / width)), 0)

const LONGEST_TEXT = 32_767
const CUT = ' … (cut: a cell holds no more)'

/** An empty text would count as a value in Excel's formulas; one longer than Excel allows fails the workbook. */
export function contentOf<Value>(value: Value): Value | string | undefined {
  if (value === '' || value === null) return undefined
  if (typeof value !== 'string') return value
  return value.length > LONGEST_TEXT ? value.slice(0, LONGEST_TEXT - CUT.length) + CUT : value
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
