// Undoes what merged and wrapped cells do to the rows of a result table: a drawing that is printed once beside its
// welds, and a result that runs over two lines. Of each weld only its number is left.
import type { LayoutTable } from '../layout-tables.ts'
import { SHEET } from './drawing-names.ts'
import { isLegend } from './findings.ts'
import { type ResultColumns, statedColumns } from './result-columns.ts'
import { isTick } from './ticks.ts'
import { verdictOf } from './verdicts.ts'

type Columns = ResultColumns & { weld: number; drawing: number }

/** `prefixes`: the letters that the project's weld numbers begin with. */
export function mendedRows(table: LayoutTable, columns: Columns, prefixes: ReadonlySet<string>): string[][] {
  const whole = withShifted(withoutWraps(withoutItems(withStrays(table, columns), columns), columns), columns)
  const numbered = withoutLabels(withoutFilms(whole, columns, table.headers[columns.weld]), columns, prefixes)
  return withDrawings(numbered, columns)
}

/**
 * Where the rows of each group end when its name stands beside one of them: groups begin alike, as in
 * "A-B  B-C  A-B  B-C", or each reaches as far below its name as above it. Nothing when neither comes out.
 */
export const groupEnds = (marks: readonly string[], named: readonly number[]): number[] | undefined =>
  endsByMarks(marks, named) ?? endsAround(marks.length, named)

export function endsByMarks(marks: readonly string[], named: readonly number[]): number[] | undefined {
  const starts = marks.map(mark => /^[^\s-]+/.exec(mark)?.[0].toLowerCase())
  const first = starts.find(mark => mark !== undefined)
  const [, ...others] = starts.flatMap((mark, at) => (mark !== undefined && mark === first ? [at] : []))
  const ends = [...others, marks.length]
  const areSound =
    ends.length === named.length && named.every((place, at) => place < ends[at]! && place >= (ends[at - 1] ?? 0))
  return areSound ? ends : undefined
}

function endsAround(length: number, named: readonly number[]): number[] | undefined {
  const ends: number[] = []
  for (const place of named) {
    const start = ends.at(-1) ?? 0
    if (place < start) return undefined
    ends.push(2 * place - start + 1)
  }
  return ends.at(-1) === length ? ends : undefined
}

/** Repeats a drawing beside each of its welds where it stands beside the middle of them. */
function withDrawings(rows: string[][], { weld, drawing }: { weld: number; drawing: number }): string[][] {
  const named = rows.flatMap((cells, at) => (cells[drawing] ? [at] : []))
  // Where the first row has its drawing, the blank cells below take the one above them.
  if (!named.length || named[0] === 0) return rows
  const ends = groupEnds(
    rows.map(cells => cells[weld] ?? ''),
    named,
  )
  if (!ends) return rows
  return rows.map((cells, at) => cells.with(drawing, rows[named[ends.findIndex(end => at < end)]!]![drawing]!))
}

/**
 * A result in the middle of a high row may stand alone on a line of its own, above or below its weld's: it goes to the
 * nearer of the two that lacks one.
 */
function withStrays({ rows, lines }: LayoutTable, columns: ResultColumns & { weld: number }): string[][] {
  const mended = rows.map(cells => [...cells])
  const apart = (one: number, other: number) => Math.abs((lines[one]?.y ?? 0) - (lines[other]?.y ?? 0))
  for (const column of statedColumns(columns))
    mended.forEach((cells, at) => {
      if (!cells[column] || cells.filter(Boolean).length > 1 || isLegend([cells[column]])) return
      // "cont. next page"
      if (verdictOf(cells[column]) === 'Unclear' && !isTick(cells[column])) return
      const named = (row: string[]) => row[columns.weld] !== ''
      const beside = [
        mended.slice(0, at).findLastIndex(named),
        mended.findIndex((row, place) => place > at && named(row)),
      ]
      const [near, far] = beside.filter(place => place !== -1).sort((a, b) => apart(a, at) - apart(b, at))
      const isSure = near !== undefined && (far === undefined || apart(near, at) < 0.7 * apart(far, at))
      if (!isSure || mended[near]![column]) return
      mended[near]![column] = cells[column]
      cells[column] = ''
    })
  return mended
}

/** "NRI" that reaches over the cells behind it moves the result of its row: one word beside its blank column is meant for it. */
function withShifted(rows: string[][], columns: ResultColumns & { weld: number }): string[][] {
  const stated = statedColumns(columns)
  const [column] = stated
  if (column === undefined || stated.length > 1) return rows
  return rows.map(cells => {
    const beside = cells[column - 1] ?? ''
    const isMoved = !cells[column] && column - 1 !== columns.weld && /^(?:accept|reject)\w*$/i.test(beside)
    return isMoved ? cells.with(column, beside).with(column - 1, '') : cells
  })
}

const MOST_LINES_APART = 3

/** "Not" and "acceptable", "Accept-" and "able", "No" and "relevant indications" are one result. */
const goesOn = (text: string, next: string) =>
  (/[a-z][-‐‑\u00ad]$/i.test(text) && /^[a-z]/.test(next)) ||
  /(?:^|\s)(?:not|non|does)$/i.test(text) ||
  (/^no(?: \w+)?$/i.test(text) && /^(?:relevant|recordable|reportable|significant|defect|indication)/i.test(next))

/** "P207-B01-1", "P207-B01-2" below "Weld & film No." number the films of B01. */
function withoutFilms(rows: string[][], { weld }: { weld: number }, header = ''): string[][] {
  const parts = rows.flatMap(cells => (cells[weld] ? [/^(.*\d)-(\d{1,2})$/.exec(cells[weld])] : []))
  const areCounted = parts.every(
    (part, at) => part && part[2] === (part[1] === parts[at - 1]?.[1] ? String(Number(parts[at - 1]![2]) + 1) : '1'),
  )
  return /film/i.test(header) && areCounted
    ? rows.map(cells => cells.with(weld, cells[weld]!.replace(/-\d{1,2}$/, '')))
    : rows
}

/** "Sht 1 - BW01" */
const OF_DRAWING = new RegExp(String.raw`^(?:${SHEET}|drawing|dwg|iso\w*|line|spool)\b`, 'i')

/** "Las 1", "Las 2" and "Weld Jt. No. 17" say in each row what the heading of the column says. */
function withoutLabels(rows: string[][], { weld }: { weld: number }, prefixes: ReadonlySet<string>): string[][] {
  const named = rows.flatMap(cells => cells[weld] || [])
  const [label = ''] = /^\p{L}{3}[\p{L}. ]* (?=\S*\d)/u.exec(named[0] ?? '') ?? []
  const isLabel =
    label !== '' &&
    !OF_DRAWING.test(label) &&
    !prefixes.values().some(prefix => prefix.startsWith(label.trim().toUpperCase())) &&
    named.every(cell => cell.startsWith(label) && /^\S+(?: \(.*\))?$/.test(cell.slice(label.length)))
  return isLabel ? rows.map(cells => cells.with(weld, cells[weld]!.slice(label.length))) : rows
}

/** "6 7" where the column of the item numbers nearly touches that of the welds */
function withoutItems(rows: string[][], { weld }: { weld: number }): string[][] {
  const parts = rows.map(cells => /^(\d{1,3})\.? (\S+)$/.exec(cells[weld] ?? ''))
  const items = parts.flatMap(part => (part ? [Number(part[1])] : []))
  const areItems = items.length > 1 && items.every((item, at) => item === at + items[0]!)
  const named = rows.filter(cells => /\d/.test(cells[weld] ?? ''))
  return areItems && items.length === named.length
    ? rows.map((cells, at) => (parts[at] ? cells.with(weld, parts[at][2]!) : cells))
    : rows
}

function withoutWraps(rows: string[][], columns: ResultColumns & { weld: number }): string[][] {
  const mended = rows.map(cells => [...cells])
  for (const column of statedColumns(columns)) {
    mended.forEach((cells, at) => {
      const text = cells[column] ?? ''
      const apart = mended.slice(at + 1, at + 1 + MOST_LINES_APART).findIndex(below => below[column])
      const end = at + 1 + apart
      if (!text || apart === -1 || !goesOn(text, mended[end]![column]!)) return
      const whole = `${text} ${mended[end]![column]}`.replace(/(?<=[a-z])[-‐‑\u00ad] (?=[a-z])/, '')
      cells[column] = mended[end]![column] = ''
      // Of a row with centred cells the weld's number stands between the two.
      const own = mended.slice(at, end + 1).find(row => row[columns.weld]) ?? cells
      own[column] = whole
    })
  }
  return mended
}
