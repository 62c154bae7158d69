// The rows of a sheet as an import takes them in: each field with the text of its column.
import { today } from '../../../base/kernel/common/days.ts'
import type { Steps } from '../../../base/kernel/common/steps.ts'
import { daysComeFirst, inOneOrder } from '../../../papers/readers/date-order.ts'
import { withUnit } from '../../../papers/readers/forms/lines.ts'
import { detectMethod } from '../../../papers/readers/nde/methods.ts'
import { expandWide } from '../../../papers/readers/sheets/continuity-columns.ts'
import { inEnglish, parted } from '../../../papers/readers/sheets/headings.ts'
import { joinStamps, lineColumn } from '../../../papers/readers/sheets/import-columns.ts'
import { yearAbove } from '../../../papers/readers/sheets/table.ts'
import { scalesIn } from '../../../trade/hardness.ts'
import { tempF } from '../../../trade/written-values.ts'
import { afterRepair } from '../common/after-repair.ts'
import type { ImportedRow } from '../common/weld-rows.ts'
import {
  areOutsideDiameters,
  hasMetricLimits,
  hasMetricSizes,
  inMillimetres,
  inUsualSigns,
  LIMITS,
  wallUnit,
} from './column-units.ts'
import { daysComeFirstHere } from './day-order.ts'
import { IMPORT_KINDS, type ImportKind } from './import-kinds.ts'
import { type ImportTable, isShortType, otherWelders, SHORT_TYPES, wideOf } from './import-tables.ts'

export function* rowsOf(kind: ImportKind, written: ImportTable): Steps<ImportedRow[]> {
  const table = withYears(written)
  const { columns, headers } = table
  const wide = wideOf(kind, headers)
  const rows = withDaysFirst(table, [...wide.months.map(({ h }) => h), ...wide.procs])
  yield
  const others = otherWelders(kind, table)
  const line = kind === IMPORT_KINDS.welds && lineColumn(headers)
  const names = partsOfName(columns.name, headers)
  const units: Units = {
    isMetric: hasMetricSizes(columns, table.rows),
    wall: wallUnit(columns, table.rows),
    limit: hasMetricLimits(table) ? 'mm' : '',
    diameters: ['size', 'od'].filter(key => inMillimetres(columns[key], table.rows)),
    isOutside: areOutsideDiameters(columns.size, table.rows),
  }
  yield
  // "UT Result" names the method that no column has.
  const method = kind === IMPORT_KINDS.welds && !columns.ndeMethod && detectMethod(columns.ndeResult)
  const isOfSeveral = /\/ ?[RUMP]T\b/i.test(columns.ndeResult ?? '')
  const mapped = Object.entries(columns).filter(([key, heading]) => heading && key !== SHORT_TYPES)
  const lastExams =
    kind === IMPORT_KINDS.welds ? afterRepair(columns, headers) : (record: Record<string, string>) => record
  const tellsPlace = SHORT_TYPES in columns && columns[SHORT_TYPES] !== 'joint'
  const read = (row: Record<string, string>): Record<string, string> => {
    const record = Object.fromEntries(
      mapped.map(([key, heading]) => [key, withItsUnit(key, heading, row[heading] ?? '', units)]),
    )
    if (others.length > 0) record.welders = joinStamps([record.welders, ...others.map(heading => row[heading])])
    if (line) record.x_line = row[line] ?? ''
    if (names) record.name = names.flatMap(heading => row[heading] || []).join(' ')
    if (tellsPlace && isShortType(record.jointType)) delete record.jointType
    // Of "RT/PT Result" the report tells which it was.
    const made = isOfSeveral ? detectMethod(record.ndeReport) : method
    if (method && made) record.x_method = made
    return lastExams(record, row)
  }
  const found: Record<string, string>[] = []
  for (const row of rows) {
    const record = read(row)
    const above = found.at(-1)
    if (kind === IMPORT_KINDS.welds && above && isOtherSide(record, above))
      above.welders = joinStamps([above.welders, record.welders])
    else found.push(record)
    if (found.length % 200 === 0) yield
  }
  const { months, procs } = wide
  if (months.length + procs.length === 0) return found
  const year = yearAbove(table.above) ?? new Date().getFullYear()
  const { records } = expandWide(rows, headers, read, { year, today: today() })
  const nameOf = ({ stamp, process }: Record<string, string>) => (procs.length > 0 ? stamp : `${stamp}|${process}`)
  const dated = new Set(records.map(nameOf))
  // The register still learns of who has no date in the log.
  return [...records, ...found.filter(row => !dated.has(nameOf(row)))]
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

const LENGTHS = ['size', 'od', 'thk', 'thkMin', 'thkMax', 'maxThk', 'diaQual']

/** 40, S40S, STD, or those of both pipes: 40/80. */
const SCHEDULE = /^(S[- ]?(?=\d))?(\d+S?|STD|X{1,2}S)(?:\s*\/\s*(?:S[- ]?)?(?:\d+S?|STD|X{1,2}S))?$/i

/** What DN can be: 1-1/2, 2" and 60.3 are other sizes, also in such a column. */
const WHOLE = /^\d+(?:\.0+)?(?:\s*[x×]\s*\d+)?(?: ?(?:mm|N\.?B\.?))?$/i

/** 12.7, or 12.7/15.9 where pipe of two walls meets. */
const WALLS = /^\d+(?:[.,]\d+)?(?: ?[/x×-] ?\d+(?:[.,]\d+)?)?$/

interface Units {
  /** Of bare numbers under the size. */
  isMetric: boolean
  wall: ReturnType<typeof wallUnit>
  /** Which of size and outside diameter have pipe in millimetres. */
  diameters: readonly string[]
  /** Whether the sizes are outside diameters in inches. */
  isOutside: boolean
  /** Of bare numbers under the walls that a test qualifies. */
  limit: 'mm' | ''
}

/** "Thk. (mm)" and "DN" say in the heading what the cells leave out: 7.1 is no wall in inches. */
function withItsUnit(key: string, heading: string, written: string, units: Units): string {
  const { isMetric, wall, limit, diameters, isOutside } = units
  // "190" under "Härte HV10"
  if (key === 'x_HT' && /^[\d.,;/ –-]+$/.test(written)) return [written, ...scalesIn(heading)].join(' ')
  if (key === 'preheat') return inFahrenheit(written, heading)
  if (!LENGTHS.includes(key)) return written
  const cell = inUsualSigns(written)
  const [, letter, schedule] = (key === 'thk' && SCHEDULE.exec(cell)) || []
  if (schedule && (letter || wall === 'SCH' || /\bsch/i.test(heading))) return `SCH ${schedule}`
  if (isMetric && key === 'size' && WHOLE.test(cell)) return `DN ${cell}`
  if (diameters.includes(key) && /^\d+(?:[.,]\d+)?$/.test(cell)) return `${cell} mm`
  if (isOutside && key === 'size' && /^[\d.]+$/.test(cell)) return `${cell} OD`
  // No wall is thinner: beside metric sizes 0.237 is in inches all the same.
  if (wall === 'mm' && key === 'thk' && WALLS.test(cell) && Number.parseFloat(cell) >= 1)
    return cell.replace(/\d+(?:[.,]\d+)?/g, '$& mm')
  // So is a qualified wall of 0.864 beside one of 8 mm.
  return withUnit(cell, LIMITS.includes(key) && limit && !/^0?[.,]\d/.test(cell) ? limit : heading)
}

/** The register has the preheat in °F: 50 under "Preheat (°C)" is 122 there. */
function inFahrenheit(written: string, heading: string): string {
  const isBare = /^[\s≥>=]*\d+(?:\s*min\.?)?\s*$/i.test(written)
  const cell = isBare && /[°º˚]\s?C\b|\(C\)|celsius/i.test(heading) ? written.replace(/\d+/, '$& °C') : written
  return /\d\s?[°º˚]?\s?C\b|celsius/i.test(cell) ? tempF(cell) || written : written
}
