// Continuity logs that have a column for each month or process: every date in
// them becomes a record of its own.
import type { Day } from '../../../base/kernel/common/records.ts'
import { fold } from '../cell-kinds.ts'
import { inOneOrder } from '../date-order.ts'
import { lastDayOf, toISO } from '../dates.ts'
import { isMark, type MonthRef, monthOf, periodOf, signedDate } from './dates.ts'

interface WideColumnSet {
  /** Of a half-year or quarter it is the last month: a mark does not tell in which one the process was used. */
  months: { h: string; mo: MonthRef; isPeriod?: boolean }[]
  procs: string[]
}

interface WideExpansion<Read> {
  records: (Read & { date: Day; month: string; process?: string })[]
  /** How many of the records were dated from a mark. */
  marks: number
  months: string[]
  procs: string[]
}

const PROC_RX = new RegExp(
  [
    /^(?:(?:last|date|used?|process|weld(?:ed|ing)?)[\s:-]{0,3})*/,
    // Also by the numbers of ISO 4063.
    /(?:GTAW|SMAW|GMAW|FCAW|SAW|PAW|TIG|STICK|MIG|FLUX CORED?|111|114|121|13[1568]|141)/,
    /(?: [-:]? (?:(?:date )?last used|last weld(?:ed)?|last date|date(?: used| welded)?|used))?$/,
  ]
    .map(part => part.source.replaceAll(' ', ' ?'))
    .join(''),
  'i',
)

export function wideColumns(headers: readonly string[]): WideColumnSet {
  return {
    months: headers.flatMap(h => {
      const [mo, period] = [monthOf(h), periodOf(h)]
      return mo ? [{ h, mo }] : period ? [{ h, mo: period, isPeriod: true }] : []
    }),
    procs: headers.filter(header => PROC_RX.test(fold(header))),
  }
}

/** A workbook may have a sheet for each year, with the months alone in its heading. */
export function withYear<Row extends Record<string, string>>(
  headers: readonly string[],
  rows: readonly Row[],
  year: number | undefined,
): { headers: string[]; rows: Record<string, string>[] } {
  const bare = new Set(wideColumns(headers).months.flatMap(({ h, mo, isPeriod }) => (mo.y || isPeriod ? [] : h)))
  const dated = (header: string) => (year && bare.has(header) ? `${header} ${year}` : header)
  return {
    headers: headers.map(dated),
    rows: rows.map(row => Object.fromEntries(Object.entries(row).map(([header, cell]) => [dated(header), cell]))),
  }
}

/** What a cell below a month says, which tells that "3/4" is of April, and the year of "14-Jan". */
function dayIn({ m, y }: Partial<MonthRef>, cell: unknown): Day {
  const text = fold(cell)
  const dates = [signedDate(cell), signedDate(inOneOrder(text, true))]
  const date = dates.find(day => Number(day.slice(5, 7)) === m) ?? dates[0]!
  if (date || !y) return date
  // "7/12" and "12/7" under July
  const [, one, other] = /^(\d{1,2})[/.-](\d{1,2})\.?$/.exec(text) ?? []
  const dayOfMonth = Number(one) === m ? other : Number(other) === m ? one : undefined
  if (dayOfMonth) return toISO(`${y}-${m}-${dayOfMonth}`)
  const [, day, word] = /^(\d{1,2})(?:st|nd|rd|th)?[\s.-]*([a-z]{3,9})\.?$/i.exec(text) ?? []
  return monthOf(word)?.m === m ? toISO(`${day} ${word} ${y}`) : ''
}

/** A mark under the month that is not over yet tells of its days so far. */
function markedDay(year: number, month: number, today = ''): Day {
  const last = lastDayOf(year, month)
  return last > today && last.slice(0, 7) === today.slice(0, 7) ? today : last
}

/** `base` reads the other columns of a row; `year` serves months that name none. */
export function expandWide<Row extends Record<string, unknown>, Read extends object>(
  rows: readonly Row[],
  headers: readonly string[],
  base: (row: Row) => Read,
  options: { year?: number; today?: Day } = {},
): WideExpansion<Read> {
  const { months, procs } = wideColumns(headers)
  let marks = 0
  const records = rows.flatMap(row => {
    const read = base(row)
    const inMonths = months.flatMap(({ h, mo, isPeriod }) => {
      const year = mo.y ?? options.year
      const date = dayIn(isPeriod ? {} : { m: mo.m, y: year }, row[h])
      const isMarked = !date && !isPeriod && year !== undefined && isMark(row[h])
      if (isMarked) marks++
      return date || isMarked ? [{ ...read, date: date || markedDay(year!, mo.m, options.today), month: h }] : []
    })
    const ofProcesses = procs.flatMap(process => {
      const date = signedDate(row[process])
      return date ? [{ ...read, process, date, month: process }] : []
    })
    return [...inMonths, ...ofProcesses]
  })
  return { records, marks, months: months.map(({ h }) => h), procs }
}
