// Registers as an Excel workbook that goes to the client as it is: a sheet for each, whose headings stay in sight
// and filter, and which prints under the names of project and client.
import type { Sheet, SheetRow } from '../../kernel/common/records.ts'
import { addTable, bytesOf, contentOf, newWorkbook, type Table, type TableColumn } from './workbook-table.ts'

/** What stands over each printed page. */
interface PrintHeader {
  project: string
  client: string
}

/** The sheets come as JSON, in pieces. */
export const writtenWorkbook = (sheets: Uint8Array[], header: PrintHeader): Promise<Uint8Array> =>
  workbook(JSON.parse(Buffer.concat(sheets).toString()), header)

export async function workbook(sheets: Sheet[], header: PrintHeader): Promise<Uint8Array> {
  const book = await newWorkbook()
  const names = sheetNames(sheets.map(({ name }) => name))
  sheets.forEach(({ rows, widths, onlyFilled }, place) => {
    const name = names[place]!
    const hasValue = ({ header }: TableColumn) => rows.some(row => contentOf(row[header]) !== undefined)
    const columns = columnsOf(rows, widths).filter(column => !onlyFilled || hasValue(column))
    const cells = rows.map(row => columns.map(({ header }) => row[header]))
    addTable(book, { name, columns, rows: cells, printed: printedOn(name, header) })
  })
  return bytesOf(book)
}

const HEADING = {
  font: { bold: true },
  fill: { type: 'pattern', pattern: 'solid', fgColor: { argb: 'FFE8ECEF' } },
  border: { bottom: { style: 'thin' } },
} as const

const printedOn = (name: string, { project, client }: PrintHeader): Table['printed'] => ({
  oddHeader: `&L${printed(project)}&C&"-,Bold"${printed(name)}&R${printed(client)}`,
  oddFooter: '&L&D&RPage &P of &N',
})

/** In headers and footers an ampersand begins a code. */
const printed = (text: string): string => text.replaceAll('&', '&&')

const WIDEST = 40

/** As wide as their longest value; beyond that, texts take several lines. */
function columnsOf(rows: SheetRow[], widths: Sheet['widths'] = []): TableColumn[] {
  const longest = new Map<string, number>()
  for (const row of rows) {
    for (const [heading, value] of Object.entries(row)) {
      const known = longest.get(heading) ?? Math.max(heading.length + 2, 8)
      longest.set(heading, Math.max(known, String(value ?? '').length))
    }
  }
  const isLong = (length: number, at: number) => length > (widths[at] ?? WIDEST)
  const hasLong = [...longest.values()].some(isLong)
  return [...longest].map(([header, length], at) => {
    // Beside a text of several lines the others begin at its top. What is typed into given widths wraps too.
    const wraps = hasLong && (widths.length > 0 || isLong(length, at))
    const style = { alignment: { wrapText: wraps, vertical: 'top' } } as const
    const width = (widths[at] ?? Math.min(length, WIDEST)) + 2.1
    return { header, width, wraps, heading: HEADING, ...(hasLong && { style }) }
  })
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
