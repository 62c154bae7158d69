// A table of a Word file while it is being read.
import { type Cell, linesOfTable } from './table-rows.ts'
import { GAP } from './text-lines.ts'

interface WordCell extends Cell {
  text: string
}

export class WordTable {
  private readonly rows: WordCell[][] = []

  startRow(): void {
    this.rows.push([])
  }

  startCell(): void {
    const row = this.rows.length - 1
    const column = (this.rows[row]!.at(-1)?.columns[1] ?? -1) + 1
    this.rows[row]!.push({ columns: [column, column], rows: [row, row], text: '' })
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

  add(text: string): void {
    const cell = this.rows.at(-1)?.at(-1)
    if (cell) cell.text = [cell.text, text.replaceAll('\n', ' ')].filter(Boolean).join(' ')
  }

  get lines(): string[] {
    const lines = linesOfTable(this.rows, ({ text }) => text)
    return this.rows.map((cells, row) => lines[row] ?? cells.map(({ text }) => text || '-').join(GAP))
  }
}
