// Parts the tables of a report into blocks with one column of welds each.
import type { PageLayout } from '../../document.ts'
import type { LayoutTable } from '../../layout-tables.ts'
import { headingInEnglish, wordsInEnglish } from '../other-languages.ts'
import { weldColumn } from '../result-columns.ts'
import { namedIn, OF_WELDS } from '../text/named-welds.ts'
import type { Log } from '../weld-log.ts'
import { weldsAmongWords } from '../welds-among-words.ts'
import { CALLED_WELD, namesPlacedWeld } from '../welds-in-cell.ts'
import { linesAbove, textOf } from './above.ts'
import { headingOf } from './column-kinds.ts'
import { type Row, rowsOf } from './rows.ts'
import type { Column } from './schemes.ts'

/**
 * Turns one layout table into blocks, each with a single weld column, whose place in `columns` and
 * in the cells of a row is `weld`. That column is sought by heading first, then by comparing the
 * cells with the log, and a run of headings that repeats cuts the table into several blocks.
 * `withWeldAbove` gives a table a weld column where only a line above it names the weld.
 * `withRowsGoingOn` takes blocks of several pages and changes their `rows` in place.
 */
export interface Block {
  table: LayoutTable
  cols: LayoutTable['cols']
  columns: Column[]
  headers: string[]
  rows: Row[]
  weld: number
}

/** The table in English, parted where it has columns for several welds in each row. */
export function blocksOf(table: LayoutTable, log?: Log): Block[] {
  const columns = table.cols.map(({ parent = '' }, at): Column => {
    // "Result *)"
    const whole = table.headers[at]!.replace(/ ?\*{1,3}\)?$/, '')
    // Under the parent "Result", "Result Acc" keeps only "Acc" as its own part. Where nothing is
    // left, the whole header is the label and the group stays blank, so `headers` doesn't say it
    // twice.
    const own = parent && whole.startsWith(parent) ? whole.slice(parent.length).trim() : whole
    return { label: headingInEnglish(own || whole), written: own || whole, group: own ? headingInEnglish(parent) : '' }
  })
  const headers = columns.map(({ label, group }) => `${group} ${label}`.trim())
  const [whole, own] = [weldColumn(headers), weldColumn(columns.map(({ label }) => label))]
  const all = rowsOf(table)
  const isOther = (at: number) => at !== -1 && /\bproc/i.test(headers[at]!)
  const named = [own, whole].find(at => at !== -1 && !isOther(at)) ?? -1
  // A column found by its heading may still give way to another when it merely counts the rows.
  const weld = named === -1 ? unnamedColumn(table, columns, all, log) : (besideItems(columns, all, named, log) ?? named)
  if (weld === -1) return []
  const rows = weldsAlone(all, weld)
  const { label } = columns[weld]!
  const alike = columns.flatMap((column, at) => (column.label === label ? [at] : []))
  const first = alike[0]!
  // In "Weld   Film   Result" twice over, 3 repeats 0 because 1 matches 4 and 2 matches 5, so the
  // width is 3. The same label alone isn't enough.
  const isAgain = (at: number) =>
    at > first + 1 && [1, 2].every(beside => columns[first + beside]?.label === columns[at + beside]?.label)
  const second = alike.find(isAgain)
  if (second === undefined || /^item\b/i.test(label)) return [{ table, cols: table.cols, columns, headers, rows, weld }]
  const width = second - first
  let before = 0
  // Columns left of the weld join the block if they repeat, too. In "Drawing   Weld   Film
  // Result" twice over, first is 1 and second 5; "Drawing" at 0 equals that at 4, so start is 0.
  while (
    first - before > 0 &&
    columns[first - before - 1]!.label === columns[second - before - 1]!.label &&
    before < width
  )
    before++
  const start = first - before
  const count = Math.floor((columns.length - start) / width)
  // Columns outside the full blocks go into each of them. "Date", two blocks of three and
  // "Remarks" make 8 columns: start is 1, count is 2, and 0 and 7 are common.
  const isCommon = (at: number) => at < start || at >= start + count * width
  return Array.from({ length: count }, (_, block) => {
    const places = columns.flatMap((_, at) => (isCommon(at) || Math.floor((at - start) / width) === block ? [at] : []))
    const pick = <Value>(all: readonly Value[]) => places.map(at => all[at]!)
    // `cols` leaves out the common columns, so its indexes may differ from those of `columns`.
    // Each block gets its own array of rows, and moving rows out of one leaves the others whole.
    return {
      table,
      cols: pick(table.cols).filter((_, at) => !isCommon(places[at]!)),
      columns: pick(columns),
      headers: pick(headers),
      rows: rows.map(row => ({ ...row, cells: pick(row.cells), mergedFrom: pick(row.mergedFrom) })),
      weld: places.indexOf(first + block * width),
    }
  })
}

/** "Pipe", "FW-6   Weld", "Elbow": an analyzer tells of what stands between the welds, too. */
function weldsAlone(rows: readonly Row[], weld: number): Row[] {
  const named = rows.filter(({ cells }) => cells[weld])
  const isWeld = (cell = '') => /^weld\b/i.test(wordsInEnglish(cell))
  const part = rows[0]?.cells.findIndex(
    (_, at) => at !== weld && named.length > 1 && named.every(({ cells }) => isWeld(cells[at])),
  )
  // A row with both cells blank stays. Either way the array is new, so `withRowsGoingOn` can
  // splice it without changing the rows passed in.
  return part === undefined || part === -1 ? [...rows] : rows.filter(({ cells }) => cells[weld] || !cells[part])
}

/** Beside "Item", which counts the rows, another column may hold the welds. */
function besideItems(columns: readonly Column[], rows: readonly Row[], items: number, log?: Log): number | undefined {
  // Items 1, 2, 4 fail at the third row, and so does a word, as NaN equals nothing. The caller
  // then keeps the column it had.
  const areCounted = rows.every(
    ({ cells }, at) => at === 0 || Number(cells[items]) === Number(rows[at - 1]!.cells[items]) + 1,
  )
  if (!/^(?:item|no|#)/i.test(columns[items]!.label) || !areCounted) return undefined
  // "Butt welds FW-1, 2, 4 & 5"
  const namesWelds = (cell: string) => log !== undefined && weldsAmongWords(cell, log.hasNumber).length > 0
  const holdsWelds = (at: number) =>
    at !== items &&
    headingOf(columns[at]!.label, columns[at]!.group).kind === 'other' &&
    rows.every(({ cells }) => cells[at] && (log?.has(cells[at], []) || namesWelds(cells[at])))
  // "Pipe 3"   Weld J1   Elbow 90"
  const listsParts = (at: number) =>
    at !== items &&
    rows.filter(({ cells }) => CALLED_WELD.test(cells[at] ?? '') && log?.hasNumber(cells[at]!)).length > 2
  return columns.keys().find(at => holdsWelds(at) || listsParts(at))
}

/** "N." below "SOLDADURAS EXAMINADAS", or any column that holds welds of the log alone */
function unnamedColumn({ above }: LayoutTable, columns: readonly Column[], rows: readonly Row[], log?: Log): number {
  const isTitled = above
    .slice(-2)
    .some(text => text.length < 50 && /\b(?:welds|joints|seams)\b/i.test(wordsInEnglish(text)))
  const numbered = isTitled ? columns.findIndex(({ label }) => /^(?:n[ro]?|#|id|num\w*|n[º°])\W*$/i.test(label)) : -1
  if (numbered !== -1) return numbered
  return columns.findIndex(({ label, group }, at) => {
    if (headingOf(label, group).kind === 'never') return false
    const cells = rows.flatMap(({ cells }) => cells[at] || [])
    const welds = cells.filter(cell => /^\S*\p{L}\S*$/u.test(cell) && log?.writes(cell, []))
    // "CX-04 PIPE 1" between "CX-04 W1" and "CX-04 W2"
    const placed = log ? cells.filter(cell => namesPlacedWeld(cell, log)) : []
    // Each test wants three different values, so one weld repeated isn't enough. Of 10 filled
    // cells the first needs 9, as 8 isn't more than 0.8 × 10; the last needs only 5, because parts
    // stand between the welds. Without a log none of them holds.
    return (
      (new Set(welds).size > 2 && welds.length > 0.8 * cells.length) ||
      (log && new Set(cells.filter(cell => CALLED_WELD.test(cell) && log.hasNumber(cell))).size > 2) ||
      (new Set(placed).size > 2 && placed.length > 0.4 * cells.length)
    )
  })
}

/** "Weld No. T-16" over "Method   Result" */
export function withWeldAbove(table: LayoutTable, layout: PageLayout | null | undefined, log: Log): LayoutTable {
  const headers = table.headers.map(headingInEnglish)
  const method = headers.findIndex(header => /^method\b/i.test(header))
  if (method === -1 || weldColumn(headers) !== -1) return table
  const above = linesAbove(table, layout).map(textOf)
  const named = above
    .filter(line => OF_WELDS.test(wordsInEnglish(line)))
    .flatMap(line => namedIn(line, above, log, false))
  // One weld named on two lines still counts once. With two different welds nothing tells whose
  // the rows are, and the table stays as it was.
  const [only, other] = new Set(named.map(({ token }) => token))
  if (only === undefined || other !== undefined) return table
  const [first] = table.cols
  return {
    ...table,
    headers: ['Weld No', ...table.headers],
    cols: [{ label: 'Weld No', x0: first!.x0 - 1, x1: first!.x0 - 1 }, ...table.cols],
    rows: table.rows.map(cells => [only, ...cells]),
  }
}

/** The films of a weld may go on over the page: they belong to the last one before. */
export function withRowsGoingOn(blocks: readonly Block[], isWeld: (cell: string) => boolean): void {
  blocks.forEach(({ rows, weld, headers, table: { page } }, at) => {
    const before = blocks
      .slice(0, at)
      .findLast(other => other.table.page === page - 1 && other.headers.join() === headers.join())
    if (!before) return
    const first = rows.findIndex(({ cells }) => cells[weld] && isWeld(cells[weld]))
    // `first` is 0 when the table opens with a weld and -1 when no row names one, and nothing
    // moves in either case. A row with fewer than two filled cells before the first weld stops the
    // move as well.
    const areFilms = first > 0 && !rows.slice(0, first).some(({ cells }) => cells.filter(Boolean).length < 2)
    if (areFilms) before.rows.push(...rows.splice(0, first))
  })
}
