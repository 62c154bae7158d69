// Tells which rows of a scanned table have lost the number of their weld, and how many are missing altogether: each may
// be a weld that nobody would look for.
import { colFor, type LayoutTable } from '../layout-tables.ts'
import { isFooter } from './findings.ts'
import { weldColumn } from './result-columns.ts'
import { viewColumn } from './tables/column-kinds.ts'

interface Columns {
  weld: number
  /** Of the film or length that a row is about */
  view: number
}

/** By the places of the rows. Never in a table that has rows of films below their weld. */
export function unnamedRows({ rows, ocr, lines, cols }: LayoutTable, { weld, view }: Columns): Set<number> {
  if (!ocr) return new Set()
  const filled = (cells: readonly string[]) => cells.filter((cell, at) => at !== weld && cell !== '').length
  const named = rows.filter(cells => /\d/.test(cells[weld] ?? ''))
  const usual = named.map(filled).sort((a, b) => a - b)[Math.floor(named.length / 2)] ?? 0
  const last = rows.findLastIndex(cells => /\d/.test(cells[weld] ?? ''))
  const unnamed = rows.flatMap((cells, at) => {
    const isLikeOthers = filled(cells) >= Math.max(2, 0.7 * usual) && !cells[view]
    // Nothing stands there on the paper: the row tells more of the weld above it.
    const isBlank = lines[at]?.unread?.every(x => colFor(cols, { s: '', x0: x, x1: x }) !== weld)
    return !cells[weld] && !isBlank && at <= last + 1 && isLikeOthers && !isFooter(cells.find(Boolean)!) ? [at] : []
  })
  return new Set(unnamed.length < named.length ? unnamed : [])
}

/** Those without the number of a weld, and the numbers that are left out of "1, 2, 4" in the first column. */
export function countUnread(tables: readonly LayoutTable[]): number {
  return tables.reduce((count, table) => {
    const weld = weldColumn(table.headers)
    const columns = { weld, view: viewColumn(table.headers, weld, () => false) }
    return weld !== -1 && table.ocr
      ? count + Math.max(unnamedRows(table, columns).size, leftOut(table, columns))
      : count
  }, 0)
}

const COUNTS = /^(?:(?:item|line|s(?:e?r|l)?|n)\b[ ./]*(?:no?\b\.?)?|no\b\.?|#|lp\.?)$/i

function leftOut({ headers, rows }: LayoutTable, { weld }: Columns): number {
  if (weld === 0 || !COUNTS.test(headers[0]!)) return 0
  const numbers = rows.map(([first = '']) => first).filter(cell => /^\d{1,3}$/.test(cell))
  const seen = new Set(numbers.map(Number))
  // A misread number is no proof: the others must follow each other.
  const [first, last] = [Math.min(...seen), Math.max(...seen)]
  const missing = last - first + 1 - seen.size
  return seen.size === numbers.length && missing > 0 && missing <= seen.size / 2 ? missing : 0
}
