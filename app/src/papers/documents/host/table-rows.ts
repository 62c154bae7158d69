// Writes the rows of a table as lines. An empty cell keeps its place, and one that stands for several rows or
// columns is repeated, so that each value still meets its heading.
import { GAP } from './text-lines.ts'

/** A merged cell takes several columns and rows. They count from the top left. */
export interface Cell {
  columns: Columns
  rows: [first: number, last: number]
}

type Columns = [first: number, last: number]

/** Nothing for rows that are no list: those of a form or a title block, where each row has columns of its own. */
export function linesOfTable<TableCell extends Cell>(
  rows: readonly (readonly TableCell[])[],
  textOf: (cell: TableCell) => string | undefined,
): (string | undefined)[] {
  const lines: (string | undefined)[] = rows.map(() => undefined)
  const isList = rows.map(cells => cells.length > 1 && cells.every(cell => textOf(cell) !== undefined))
  // The headings of a table whose rows follow on the next page.
  const isLone = rows.length === 1 && rows[0]!.length > 3 && isList[0]
  const lone = isLone ? [{ from: 0, to: 0, columns: rows[0]!.map(({ columns }) => columns) }] : []
  for (const { from, to, columns } of [...lone, ...evenRows(rows, isList)]) {
    for (let row = from; row <= to; row++) {
      const texts = columns.map(column => {
        const cell = rows[row]!.find(cell => covers(cell, column))!
        const text = textOf(cell) ?? ''
        return cell.rows[0] === row || text.length < LONG ? text : ''
      })
      lines[row] = texts.map(text => text || '-').join(GAP)
    }
  }
  return lines
}

/** What stands beside several rows is repeated as far as it is a name, and no sentence. */
const LONG = 80

const covers = ({ columns: [first, last] }: Cell, [from, to]: Columns): boolean => first <= from && last >= to

/** Rows below each other with the same columns, and what stands above or below them for several columns. */
function evenRows(rows: readonly (readonly Cell[])[], isList: readonly boolean[]) {
  const parts = rows.map(cells => cells.map(({ columns }) => columns.join('-')).join())
  const found: { from: number; to: number; columns: Columns[] }[] = []
  for (let at = 0; at < rows.length - 1; at++) {
    if (!isList[at] || !isList[at + 1] || parts[at] !== parts[at + 1]) continue
    const columns = rows[at]!.map(cell => cell.columns)
    const fits = (row: number) =>
      isList[row] === true && columns.every(column => rows[row]!.some(cell => covers(cell, column)))
    const free = (found.at(-1)?.to ?? -1) + 1
    let from = at
    while (from > free && fits(from - 1)) from--
    let to = at + 1
    while (fits(to + 1)) to++
    found.push({ from, to, columns })
    at = to
  }
  return found
}
