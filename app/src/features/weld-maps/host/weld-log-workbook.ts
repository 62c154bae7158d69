// The weld log of a package as an Excel workbook: every joint with columns to fill in as work proceeds, a register of
// the drawings that counts them, and notes.
import type { Workbook, Worksheet } from '@cj-tech-master/excelts'
import { fitRow, linesIn } from '../../../base/reports/host/workbook-table.ts'
import type { WeldMapSettings } from '../common/records.ts'
import type { NumberedRow } from '../common/weld-numbers.ts'
import {
  addTitledTable,
  aside,
  type Column,
  heading,
  newWeldMapWorkbook,
  plain,
  saveWorkbook,
  write,
} from './styled-workbook.ts'

/**
 * The order matters beyond the looks: the register's formulas get their column letters from the
 * places in this list. `weldNo` is first and so A, `drawing` D, `sheet` F, `shopField` N and
 * `status` O.
 */
const LOG_COLUMNS: (Column & { key: keyof NumberedRow })[] = [
  { key: 'weldNo', header: 'Tolvex Weld No.', width: 12, isCentred: true },
  { key: 'clientId', header: 'Client Weld ID', width: 28 },
  { key: 'epcId', header: 'Drawing / EPC Weld No.', width: 27 },
  { key: 'drawing', header: 'Drawing', width: 27 },
  { key: 'rev', header: 'Rev', width: 6, isCentred: true },
  { key: 'sheet', header: 'Sheet', width: 8, isCentred: true },
  { key: 'n', header: 'Joint on Sheet', width: 8, isCentred: true },
  { key: 'system', header: 'System', width: 16 },
  { key: 'line', header: 'Line Number', width: 28 },
  { key: 'spool', header: 'Spool', width: 14, isCentred: true },
  { key: 'size', header: 'Size (in)', width: 8, isCentred: true },
  { key: 'material', header: 'Material', width: 24 },
  { key: 'jointType', header: 'Joint Type', width: 13 },
  { key: 'shopField', header: 'Shop / Field', width: 10, isCentred: true },
  { key: 'status', header: 'Status', width: 9, isCentred: true },
  { key: 'notes', header: 'Notes', width: 44, wraps: true },
]

/**
 * Each set follows the columns of the log. The heading that begins with "Visual" is found by that
 * word and gets a list of choices, so a new wording has to keep it in front.
 */
const RECORD_COLUMNS: Record<WeldMapSettings['recordColumns'], [header: string, width: number][]> = {
  fusion: [
    ['Fusion Date', 11],
    ['Operator ID', 11],
    ['Machine ID', 11],
    ['Heater Temp (°F)', 10],
    ['Fusion Pressure (psig)', 11],
    ['Cool Time (min)', 9],
    ['Data Logger Record', 13],
    ['Visual (Acc/Rej)', 9],
    ['Inspector', 11],
    ['Remarks', 24],
  ],
  weld: [
    ['Weld Date', 11],
    ['Welder ID', 11],
    ['WPS', 11],
    ['Fit-up (Acc/Rej)', 9],
    ['Visual (Acc/Rej)', 9],
    ['NDE Method', 10],
    ['NDE Report', 13],
    ['NDE Result', 9],
    ['Inspector', 11],
    ['Remarks', 24],
  ],
  none: [],
}

/**
 * Title in row 1, two lines about it in rows 2 and 3, and row 4 left blank; the first joint stands
 * in row 6.
 */
const HEADER_ROW = 5
const [HELD, TO_FILL_IN, TO_FILL_IN_HEADING] = ['FFFBE3E3', 'FFFFF7D6', 'FF8A6D1F']
const YELLOW =
  'Yellow columns are the field record (fill in as work proceeds). The other columns come from the isometrics.'

interface LogMeta {
  logTitle?: string
  /** A line about client and site. */
  header?: string
  recordColumns?: WeldMapSettings['recordColumns']
  /** Those that begin with "# " are headings. */
  notes?: string[]
}

interface RegisterRow {
  drawing: string
  rev: string
  sheet: string
  spools: string[]
  /** Its weld numbers. */
  range: string
  sizes: string
  /** Name of the PDF. */
  file: string
}

/**
 * Builds log, register and notes in this order, which is also the order of the sheets, and answers
 * the path of the saved file. The register refers to the log by its sheet name and cell addresses,
 * so both must get the same `rows`.
 */
export async function weldLogXlsx(
  meta: LogMeta,
  rows: NumberedRow[],
  drawings: RegisterRow[],
  file: string,
): Promise<string> {
  const book = await newWeldMapWorkbook()
  addLog(book, meta, rows)
  addRegister(book, rows, drawings)
  // A height of 0 lets the notes run over as many printed pages as they need, while their width is
  // kept to one.
  const notes = book.addWorksheet('Notes', { pageSetup: { fitToPage: true, fitToWidth: 1, fitToHeight: 0 } })
  notes.getColumn(1).width = 120
  ;(meta.notes ?? []).forEach((line, at) => {
    const isHeading = line.startsWith('# ')
    const cell = write(notes, at + 1, isHeading ? line.slice(2) : line, isHeading ? heading(11) : plain())
    cell.alignment = { wrapText: true, vertical: 'top' }
    fitRow(notes, at + 1, linesIn(line, 120))
  })
  return saveWorkbook(book, file)
}

/**
 * Without a choice of record columns the log gets those for fusion; a choice that the table does
 * not know adds none.
 */
function addLog(book: Workbook, { logTitle, header = '', recordColumns = 'fusion' }: LogMeta, rows: NumberedRow[]) {
  const records = (RECORD_COLUMNS[recordColumns] ?? []).map(([header, width]) => {
    return { header, width, color: TO_FILL_IN_HEADING }
  })
  const columns: Column[] = [...LOG_COLUMNS, ...records]
  const sheet = addTitledTable(book, {
    name: 'Weld Log',
    title: logTitle || 'Weld Log',
    about: [{ text: header }, { text: YELLOW }],
    columns,
    headerRow: HEADER_ROW,
    frozenColumns: 2,
    rows: rows.map(row => LOG_COLUMNS.map(({ key }) => row[key] as string | number)),
    // The field record stays yellow even for a joint on hold, whose other cells turn to the colour
    // for held ones.
    fill(row, column) {
      if (column >= LOG_COLUMNS.length) return TO_FILL_IN
      return rows[row]!.hold ? HELD : undefined
    },
  })
  sheet.getRow(HEADER_ROW).height = 42
  // Without joints the ranges below would run backwards, from row 6 to row 5, and take in the
  // heading.
  if (!rows.length) return
  // `column` counts from 0 and the sheet from 1. With three joints, the status at place 14 gives
  // O6:O8. The choices form one quoted text split at its commas, so none of them may hold a comma.
  const choose = (column: number, choices: string) => {
    const { letter } = sheet.getColumn(column + 1)
    const cells = `${letter}${HEADER_ROW + 1}:${letter}${HEADER_ROW + rows.length}`
    sheet.dataValidations.add(cells, { type: 'list', allowBlank: true, formulae: [`"${choices}"`] })
  }
  choose(
    LOG_COLUMNS.findIndex(({ key }) => key === 'status'),
    'Open,Fused,Welded,Accepted,Rejected,HOLD,Cut out',
  )
  // Its place depends on the record: 16 + 7 = 23, column X, for fusion and 16 + 4 = 20, column U,
  // for welds. With no record columns it is -1 and there is nothing to choose.
  const visual = columns.findIndex(({ header }) => header.startsWith('Visual'))
  if (visual >= 0) choose(visual, 'Acc,Rej')
}

/** Headings of the register's counts, and what each counts in the weld log besides drawing and sheet. */
const COUNTS: { header: string; width: number; key?: keyof NumberedRow; values: string[] }[] = [
  { header: 'Total Joints', width: 9, values: [] },
  { header: 'Shop', width: 8, key: 'shopField', values: ['Shop'] },
  { header: 'Field (FW)', width: 9, key: 'shopField', values: ['Field'] },
  { header: 'Field Fit (FFW)', width: 9, key: 'shopField', values: ['Field fit'] },
  { header: 'On HOLD', width: 8, key: 'status', values: ['HOLD'] },
  { header: 'Done', width: 8, key: 'status', values: ['Fused', 'Welded'] },
  { header: 'Accepted', width: 9, key: 'status', values: ['Accepted'] },
]

/**
 * The formulas name cells of this very sheet: the drawing in column A, the sheet in C and the
 * first count in E. Columns moved or added before the counts would need those letters and
 * FIRST_COUNT changed as well.
 */
function addRegister(book: Workbook, rows: NumberedRow[], drawings: RegisterRow[]): void {
  const inLog = columnsOfLog(rows.length)
  // Each formula has to name the row it stands in: the third drawing, at place 2, is in row 6.
  const counts = drawings.map((drawing, at) => countsOf(drawing, FIRST_DRAWING + at, rows, inLog))
  const sheet = addTitledTable(book, {
    name: 'Drawing Register',
    title: 'Drawing Register and Joint Counts',
    columns: [
      { header: 'Drawing', width: 30 },
      { header: 'Rev', width: 6 },
      { header: 'Sheet', width: 8 },
      { header: 'Spools on Sheet', width: 32, wraps: true },
      ...COUNTS.map(({ header, width }) => ({ header, width, isCentred: true })),
      { header: 'Tolvex Weld Nos.', width: 18 },
      { header: 'Sizes', width: 14 },
      { header: 'Source File', width: 40 },
    ],
    headerRow: FIRST_DRAWING - 1,
    frozenColumns: 1,
    rows: drawings.map(({ drawing, rev, sheet, spools, range, sizes, file }, at) => [
      drawing,
      rev,
      sheet,
      spools.join('\n'),
      ...counts[at]!,
      range,
      sizes,
      file,
    ]),
    hasFilter: false,
  })
  addTotals(sheet, counts, rows.length, inLog)
}

/**
 * The heading is in the row above, 3, and the title in row 1.
 */
const FIRST_DRAWING = 4
/** The counts stand behind drawing, revision, sheet and spools. */
const FIRST_COUNT = 5

interface Count {
  formula: string
  /** What programs show that work out no formulas. */
  result: number
}

type CellsInLog = (key: keyof NumberedRow) => string

/** Of each column of the weld log, as formulas name its cells. */
function columnsOfLog(joints: number): CellsInLog {
  // At least one row, so that an empty log gives row 6 to 6. A range from 6 to 5 would be turned
  // round and count the heading.
  const last = HEADER_ROW + Math.max(joints, 1)
  return key => {
    // One letter reaches as far as the 26th column, which holds for the 16 of the log. With three
    // joints, `drawing` becomes 'Weld Log'!$D$6:$D$8.
    const letter = String.fromCharCode(65 + LOG_COLUMNS.findIndex(column => column.key === key))
    return `'Weld Log'!$${letter}$${HEADER_ROW + 1}:$${letter}$${last}`
  }
}

/**
 * Counts the same thing twice: as a formula that follows later entries in the log, and as a number
 * from the rows of today. Both must use the same conditions, or the figures change once a program
 * recalculates.
 */
function countsOf({ drawing, sheet }: RegisterRow, at: number, rows: NumberedRow[], inLog: CellsInLog): Count[] {
  const here = rows.filter(row => row.drawing === drawing && row.sheet === sheet)
  // Sheets of one drawing share its number.
  const onSheet = `${inLog('drawing')},$A${at},${inLog('sheet')},$C${at}`
  return COUNTS.map(({ key, values }) => {
    if (!key) return { formula: `COUNTIFS(${onSheet})`, result: here.length }
    // COUNTIFS wants all its conditions met at once, so several values need a sum: "Done" is the
    // count of "Fused" plus the count of "Welded".
    const formula = values.map(value => `COUNTIFS(${onSheet},${inLog(key)},"${value}")`).join('+')
    return { formula, result: here.filter(row => values.includes(String(row[key]))).length }
  })
}

function addTotals(sheet: Worksheet, counts: Count[][], joints: number, inLog: CellsInLog): void {
  // The row after the last drawing: three drawings fill rows 4 to 6 and the total stands in 7.
  // With none it stands in 5 and sums the blank row 4, since a total in row 4 would sum itself.
  const total = FIRST_DRAWING + Math.max(counts.length, 1)
  const sumOf = (count: number) => counts.reduce((sum, row) => sum + row[count]!.result, 0)
  write(sheet, total, 'Total', { ...plain(), bold: true })
  COUNTS.forEach((_, at) => {
    const { letter } = sheet.getColumn(FIRST_COUNT + at)
    const cell = sheet.getCell(total, FIRST_COUNT + at)
    cell.value = { formula: `SUM(${letter}${FIRST_DRAWING}:${letter}${total - 1})`, result: sumOf(at) }
    cell.style = { font: { ...plain(), bold: true }, alignment: { horizontal: 'center' } }
  })
  write(sheet, total + 1, 'Check: total equals weld log rows', aside())
  const check = sheet.getCell(total + 1, FIRST_COUNT)
  // The first count, in column E, is that of all joints. A joint whose drawing and sheet have no
  // row in the register makes it too low, and two rows for the same sheet make it too high: 12
  // joints with 11 counted give "CHECK".
  check.value = {
    formula: `IF(E${total}=COUNTA(${inLog('weldNo')}),"OK","CHECK")`,
    result: sumOf(0) === joints ? 'OK' : 'CHECK',
  }
  check.style = { font: aside(), alignment: { horizontal: 'center' } }
}
