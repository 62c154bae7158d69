// A table of a Word file while it is being read.
import { fold } from '../../readers/cell-kinds.ts'
import { type Cell, linesOfTable } from './table-rows.ts'
import { GAP } from './text-lines.ts'

interface WordCell extends Cell {
  text: string
  tables: WordTable[]
}

export class WordTable {
  readonly rows: WordCell[][] = []

  startRow(): void {
    this.rows.push([])
  }

  startCell(): void {
    const row = this.rows.length - 1
    const column = (this.rows[row]!.at(-1)?.columns[1] ?? -1) + 1
    this.rows[row]!.push({ columns: [column, column], rows: [row, row], text: '', tables: [] })
  }

  /** The open cell takes so many columns. */
  widen(columns: number): void {
    const cell = this.rows.at(-1)?.at(-1)
    if (cell && columns > 1) cell.columns[1] = cell.columns[0] + columns - 1
  }

  /** The open cell is one with that above. */
  joinAbove(): void {
    const [above = [], row = []] = this.rows.slice(-2)
    const [start] = row.at(-1)!.columns
    const cell = above.find(({ columns }) => columns[0] === start)
    if (!cell) return
    cell.rows[1]++
    row[row.length - 1] = cell
  }

  /** To the open cell. */
  add(content: string | WordTable): void {
    const cell = this.rows.at(-1)?.at(-1)
    if (!cell) return
    if (typeof content === 'string') cell.text = fold(`${cell.text} ${content}`)
    else cell.tables.push(content)
  }

  /** Tables within its cells follow their row. */
  get lines(): string[] {
    const lines = linesOfTable(this.rows, ({ text }) => text)
    return this.rows.flatMap((cells, row) => {
      const inner = tablesIn(cells, row).flatMap(table => table.lines)
      const isFrame = inner.length > 0 && cells.every(({ text }) => !text)
      return isFrame ? inner : [lines[row] ?? cells.map(({ text }) => text || '-').join(GAP), ...inner]
    })
  }
}

/** Those of a cell that stands beside several rows come once. */
export const tablesIn = (cells: readonly WordCell[], row: number): WordTable[] =>
  cells.filter(cell => cell.rows[0] === row).flatMap(({ tables }) => tables)
