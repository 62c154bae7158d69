// Tables that are set out in another way: with a column for each weld, or going on beside themselves.
import { fold } from '../cell-kinds.ts'
import { norm } from './headings.ts'

/** With the titles above them. */
const MOST_FIELDS = 60

/** "Weld No.   1   2   3" over "Size   6   6   2": with a row for each weld, below the same titles. */
export function upright(rows: unknown[][], aliases: readonly string[]): unknown[][] {
  if (rows.length > MOST_FIELDS) return rows
  const names = new Set(aliases.map(norm))
  const isName = (cell: unknown) => fold(cell) !== '' && names.has(norm(cell))
  const isOfWelds = (row: unknown[]) => isName(row[0]) && row.filter(cell => fold(cell) !== '').length > 2
  const labels = rows.filter(isOfWelds).length
  const [start, end] = [rows.findIndex(isOfWelds), rows.findLastIndex(isOfWelds) + 1]
  if (labels < 5 || rows.some(row => row.filter(isName).length > 2)) return rows
  const across = rows.slice(start, end)
  const width = Math.max(...across.map(row => row.length))
  return [...rows.slice(0, start), ...Array.from({ length: width }, (_, at) => across.map(row => row[at]))]
}

/** "Weld   Size   Welder      Weld   Size   Welder": what stands on the right comes below what stands on the left. */
export function withoutParallels(names: string[], rows: unknown[][]): { names: string[]; grid: unknown[][] } {
  const width = names.indexOf(names[0]!, 1)
  const isAgain = names.every((name, at) => at < width || name === '' || name === names[at % width])
  if (width < 3 || !names[0] || !isAgain || names.slice(width).filter(Boolean).length < 3) return { names, grid: rows }
  const starts = names.flatMap((_, at) => (at % width === 0 ? at : []))
  const parts = starts.flatMap(start => rows.map(row => row.slice(start, start + width)))
  return { names: names.slice(0, width), grid: parts.filter(row => row.some(cell => fold(cell) !== '')) }
}
