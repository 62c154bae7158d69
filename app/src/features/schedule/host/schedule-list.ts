// Schedules as lists: what planning programs and spreadsheets save as text, a line for each activity.
import type { Day } from '../../../base/kernel/common/records.ts'
import { daysComeFirst, inOneOrder } from '../../../papers/readers/date-order.ts'
import { toISO } from '../../../papers/readers/dates.ts'
import type { ReadSchedule } from '../common/channels.ts'

/** Titles and notes may stand above the headings. */
const MOST_ABOVE = 20

export function readList(text: string): ReadSchedule {
  const lines = text.split(/\r\n?|\n/)
  const top = lines.slice(0, MOST_ABOVE).findIndex(line => isHeadings(cellsOf(line)[0] ?? []))
  const [headings = [], ...rows] = cellsOf(lines.slice(Math.max(top, 0)).join('\n'))
  const { code, name, start, finish } = columnsOf(headings)
  const dates = headings.flatMap((heading, at) => (DATES.test(heading) ? at : []))
  const isDayFirst = daysComeFirst(rows.flatMap(row => dates.map(at => row[at] ?? '')))
  const day = (cell = ''): Day => toISO(inOneOrder(cell, isDayFirst))
  return {
    activities: rows
      // Some programs write their headings twice, first as the names of fields.
      .filter(row => row[name] && !/start/i.test(row[start] ?? ''))
      .map(row => ({ code: row[code] ?? '', name: row[name]!, start: day(row[start]), finish: day(row[finish]) })),
    codesMove: !headings[code] || /^id$|wbs|outline/i.test(headings[code]),
  }
}

const DATES = /start|finish|date|(?<![a-z])end/i

interface Columns {
  code: number
  name: number
  start: number
  finish: number
}

/** Each is -1 when the list lacks it. */
const columnsOf = (headings: readonly string[]): Columns => ({
  code: columnOf(headings, [/(?:activity|task).?(?:id|code)|^id$/i, /code/i]),
  name: columnOf(headings, [
    /^(?:(?:activity|task).?)?(?:name|description)$|^activity$/i,
    /name|description|activity$/i,
  ]),
  start: dateColumn(headings, [/start/i]),
  finish: dateColumn(headings, [/finish/i, /(?<![a-z])end/i]),
})

const isHeadings = (cells: readonly string[]): boolean => {
  const { name, start } = columnsOf(cells)
  return name >= 0 && start >= 0
}

const columnOf = (headings: readonly string[], words: readonly RegExp[], unless = /^$/): number =>
  words.map(word => headings.findIndex(one => word.test(one) && !unless.test(one))).find(at => at >= 0) ?? -1

/** What was planned once, or could be, is no date to go by while the list has a better one. */
const NOT_CURRENT = /base|variance|constraint|(?<![a-z])(?:bl|actual|late)/i
const PLANNED_ONCE = new RegExp(`${NOT_CURRENT.source}|plan`, 'i')

const dateColumn = (headings: readonly string[], words: readonly RegExp[]): number =>
  [PLANNED_ONCE, NOT_CURRENT, /^$/].map(unless => columnOf(headings, words, unless)).find(at => at >= 0) ?? -1

/**
 * The cells of each line that is not empty, trimmed. The first line tells what parts them: commas stand in names as
 * well, and where they are decimal signs, spreadsheets write semicolons.
 */
function cellsOf(text: string): string[][] {
  const [first = ''] = text.split('\n', 1)
  const count = (sign: string) => first.split(sign).length
  const separator = first.includes('\t') ? '\t' : count(';') > count(',') ? ';' : ','
  // A cell in quotes may hold separators, line breaks and, doubled, quotes.
  const cell = new RegExp(`(?:"([^"]*(?:""[^"]*)*)"|([^${separator}\n]*))(${separator}|\n|$)`, 'y')
  const rows: string[][] = [[]]
  while (cell.lastIndex < text.length) {
    const [, quoted, plain = '', end] = cell.exec(text)!
    rows.at(-1)!.push((quoted?.replaceAll('""', '"') ?? plain).trim())
    if (end === '\n') rows.push([])
  }
  return rows.filter(row => row.some(Boolean))
}
