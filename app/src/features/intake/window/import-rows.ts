// The rows of a sheet as an import takes them in: each field with the text of its column.
import { today } from '../../../base/kernel/common/days.ts'
import type { Steps } from '../../../base/kernel/common/steps.ts'
import { daysComeFirst, inOneOrder } from '../../../papers/readers/date-order.ts'
import { findDate } from '../../../papers/readers/forms/dates.ts'
import { detectMethod } from '../../../papers/readers/nde/methods.ts'
import { expandWide } from '../../../papers/readers/sheets/continuity-columns.ts'
import { inEnglish, parted } from '../../../papers/readers/sheets/headings.ts'
import { joinStamps, lineColumn } from '../../../papers/readers/sheets/import-columns.ts'
import { yearAbove } from '../../../papers/readers/sheets/table.ts'
import { normResult } from '../../../trade/result-words.ts'
import { placeNamed } from '../../welding/common/made-where.ts'
import { afterRepair } from '../common/after-repair.ts'
import type { ImportedRow } from '../common/weld-rows.ts'
import { type Units, unitsIn, withItsUnit } from './column-units.ts'
import { daysComeFirstHere } from './day-order.ts'
import { IMPORT_KINDS, type ImportKind } from './import-kinds.ts'
import {
  type ImportTable,
  isShortType,
  otherLots,
  otherVisuals,
  otherWelders,
  SHORT_TYPES,
  wideOf,
} from './import-tables.ts'

export function* rowsOf(kind: ImportKind, written: ImportTable): Steps<ImportedRow[]> {
  const table = withYears(written)
  const { months, procs } = wideOf(kind, table.headers)
  const rows = withDaysFirst(table, [...months.map(({ h }) => h), ...procs])
  yield
  const units = unitsIn(table)
  yield
  const isWeldLog = kind === IMPORT_KINDS.welds
  const read = isWeldLog ? weldReader(table, units) : cellReader(table, units)
  const found: Row[] = []
  for (const row of rows) {
    const record = read(row)
    const above = found.at(-1)
    if (isWeldLog && above && isOtherSide(record, above)) above.welders = joinStamps([above.welders, record.welders])
    else found.push(record)
    if (found.length % 200 === 0) yield
  }
  if (months.length + procs.length === 0) return found

  const expand = (year: number) => expandWide(rows, table.headers, read, { year, today: today() }).records
  const year = yearAbove(table.above)
  const thisYear = new Date().getFullYear()
  let records = expand(year ?? thisYear)
  // In January, the log with an X under December is that of last year.
  if (!year && records.some(({ date }) => date > today())) records = expand(thisYear - 1)
  const nameOf = ({ stamp, process }: Row) => (procs.length > 0 ? stamp : `${stamp}|${process}`)
  const dated = new Set(records.map(nameOf))
  // The register still learns of who has no date in the log.
  return [...records, ...found.filter(row => !dated.has(nameOf(row)))]
}

type Row = Record<string, string>

/** Reads what stands in the columns of the fields. */
function cellReader({ columns, headers }: ImportTable, units: Units): (row: Row) => Row {
  const fields = Object.entries(columns).filter(([key, heading]) => heading && key !== SHORT_TYPES)
  const names = partsOfName(columns.name, headers)
  return row => {
    const cells = fields.map(([key, heading]) => [key, withItsUnit(key, heading, row[heading] ?? '', units)])
    const record: Row = Object.fromEntries(cells)
    if (names) record.name = names.flatMap(heading => row[heading] || []).join(' ')
    return record
  }
}

/** A tube that is sound outside may be rejected from within. What has a number in it is a report or a video. */
function worstOf([first = '', ...others]: readonly (string | undefined)[]): string {
  const results = others.filter(text => !/\d/.test(text ?? ''))
  return [first, ...results].find(text => normResult(text) === 'Reject') ?? (first || results.find(normResult) || '')
}

/** A weld log tells more than its fields: in further columns, and in what they are called. */
function weldReader(table: ImportTable, units: Units): (row: Row) => Row {
  const { columns, headers } = table
  const cellsOf = cellReader(table, units)
  const others = otherWelders(IMPORT_KINDS.welds, table)
  const lots = otherLots(IMPORT_KINDS.welds, table)
  const visuals = otherVisuals(IMPORT_KINDS.welds, table)
  const line = lineColumn(headers)
  const tellsPlace = SHORT_TYPES in columns && columns[SHORT_TYPES] !== 'joint'
  const methodOf = methodReader(columns)
  const withLastExams = afterRepair(columns, headers)
  const day = dayOfReport(table)
  return row => {
    const record = cellsOf(row)
    if (others.length > 0) record.welders = joinStamps([record.welders, ...others.map(heading => row[heading])])
    if (lots.length > 0) record.fillerLots = each([record.fillerLots, ...lots.map(heading => row[heading])])
    if (visuals.length > 0) record.visual = worstOf([record.visual, ...visuals.map(heading => row[heading])])
    if (line) record.x_line = row[line] ?? ''
    if (record.x_place) record.x_place = placeIn(record.x_place, columns.x_place!)
    if (Object.values(row).some(cell => DELETED.test(cell))) record.x_deleted = 'yes'
    for (const key of NAMES) if (NO_NAME.test(record[key] ?? '')) record[key] = ''
    if (tellsPlace && isShortType(record.jointType)) {
      record.x_place ||= record.jointType ?? ''
      delete record.jointType
    }
    if (day && record.welders) record.weldDate = day
    const method = methodOf(record)
    if (method) record.x_method = method
    return withLastExams(record, row)
  }
}

/** Above the welds of one day or shift: "DAILY WELDING REPORT   Date: 11/28/2026" */
function dayOfReport({ columns, above }: ImportTable): string {
  if (columns.weldDate || !above.some(text => /\bdaily\b/i.test(text))) return ''
  const isDayFirst = daysComeFirst(above, daysComeFirstHere())
  return above.map(text => findDate(inOneOrder(text, isDayFirst))).find(Boolean) ?? ''
}

/** The same wire may be used for root and cap. */
function each(lots: readonly (string | undefined)[]): string {
  const named = lots.flatMap(lot => lot?.trim() || []).filter(lot => !NO_NAME.test(lot))
  return [...new Set(named)].join(', ')
}

const NAMES = 'system spool lineClass material heat1 heat2 jointType wps welders fillerLots notes'.split(' ')

/** "N/A" is the name of no heat, and "-" that of no spool. */
const NO_NAME = /^\s*(?:[^\p{L}\p{N}]+|N\W?A\W?|none|nil|tb[acd])\s*$/iu

/** "B" and "Baustelle" below "Werkstatt/Baustelle" are the field. */
function placeIn(written: string, heading: string): string {
  const [, field = ''] = heading.toLowerCase().split('/')
  return placeNamed(written) || (field.trim().startsWith(written.trim().toLowerCase()) ? 'Field' : '')
}

/** "DELETED BY REV 2" and "Joint cancelled", but not "Cancelled RT" */
const DELETED = /^\W*(?:(?:weld|joint) )?(?:deleted|cancell?ed)\b(?: (?:by|as|per|in|on|due|rev)\b.*|\W*)$/i

/** "UT Result" names the method that no column has; of "RT/PT Result" the report tells which it was. */
function methodReader({ ndeMethod, ndeResult = '' }: Row): (record: Row) => string | undefined {
  const method = ndeMethod ? undefined : detectMethod(ndeResult)
  const isOfSeveral = /\/ ?[RUMP]T\b/i.test(ndeResult)
  return ({ ndeReport }) => (method && isOfSeveral ? detectMethod(ndeReport) : method)
}

/** The columns of a welder's first and last name; one of them may be called "Name" alone. */
function partsOfName(name: string | undefined, headers: readonly string[]): [string, string] | undefined {
  const called = (words: RegExp) => headers.find(header => words.test(inEnglish(parted(header))))
  const [first, last] = [called(/\b(?:first|given) name\b/i), called(/\b(?:last|family) name\b|\bsurname\b/i)]
  const isPart = name !== undefined && (name === last || /^(?:name|nom)$/i.test(inEnglish(name)))
  const [given, family] = [first ?? name, last ?? name]
  return isPart && given && family && given !== family ? [given, family] : undefined
}

/** Two weld large pipe at once, one on each side: the stamps of the second stand in a line of their own below the first. */
const isOtherSide = (record: ImportedRow, above: ImportedRow): boolean =>
  Boolean(record.welders) &&
  Object.entries(record).every(([key, text]) => key === 'welders' || !text || text === above[key])

const isDate = (key: string) => /date$|^released$/i.test(key)

/** 25/03/2026 in one row tells that 05/03/2026 in another is of March. `wide` columns hold dates, too. */
function withDaysFirst({ columns, rows, above }: ImportTable, wide: readonly string[]): Record<string, string>[] {
  const dates = Object.entries(columns).flatMap(([key, heading]) => (isDate(key) && heading ? heading : []))
  const dated = [...dates, ...wide]
  const texts = [...above, ...dated, ...rows.flatMap(row => dated.map(heading => row[heading] ?? ''))]
  if (!daysComeFirst(texts, daysComeFirstHere())) return rows
  const read = (row: Record<string, string>) => dated.map(heading => [heading, inOneOrder(row[heading] ?? '', true)])
  return rows.map(row => ({ ...row, ...Object.fromEntries(read(row)) }))
}

/** "Year: 2024" above a log makes 9/23 a day. A welder may have been tested years before: nobody can tell when. */
function withYears(table: ImportTable): ImportTable {
  const year = yearAbove(table.above)
  const dates = Object.entries(table.columns).flatMap(([key, heading]) =>
    isDate(key) && key !== 'qualDate' && heading ? heading : [],
  )
  const isShort = (row: Record<string, string>) => dates.some(heading => SHORT_DAY.test(row[heading] ?? ''))
  if (!year || !table.rows.some(isShort)) return table
  const read = (row: Record<string, string>) =>
    dates.map(heading => [heading, row[heading]?.replace(SHORT_DAY, `$&/${year}`)])
  return { ...table, rows: table.rows.map(row => ({ ...row, ...Object.fromEntries(read(row)) })) }
}

const SHORT_DAY = /^\d{1,2}\/\d{1,2}$/
