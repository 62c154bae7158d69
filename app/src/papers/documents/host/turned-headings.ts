// Narrow columns have their headings upright or slanted: "Accept" and "Reject" over the ticks of a visual report. Each
// is set level in its cell, as if there were room.
import { type Matrix, mapped } from './matrix.ts'
import { type Piece, rowsOf, textOf } from './pieces.ts'
import type { RuledTable } from './ruled-tables.ts'
import type { Cell } from './table-rows.ts'
import type { UprightTexts } from './upright-texts.ts'

/** Of a heading, in letters. */
export const LONGEST = 40

interface Turned {
  piece: Piece
  /** Of its first letter, on the page as it is turned for the others. */
  x: number
  y: number
}

/** The headings among the turned texts, and what stands elsewhere, such as a note along the edge of the page. */
export function turnedHeadings(
  { view, pieces: level }: UprightTexts,
  turned: readonly UprightTexts[],
  tables: readonly RuledTable[],
): { headings: Piece[]; others: Piece[][] } {
  const headings: Piece[] = []
  const used = new Set<Piece>()
  for (const { view: own, pieces } of turned) {
    const texts = pieces.filter(({ text }) => text.trim().length <= LONGEST).map(piece => startOf(piece, own, view))
    for (const table of tables) {
      // Beside a heading of several rows, the shorter ones may begin in any of them.
      const rows = Map.groupBy(texts, ({ x, y }) => {
        const row = y > table.box[1] ? table.rows.findLastIndex(({ top }) => top >= y) : -1
        return row < 0 ? row : (table.cellAt([x, y])?.rows[0] ?? row)
      })
      for (const [row, inRow] of rows) {
        const cells = row < 0 ? [] : cellsOf(inRow, table, row, level)
        // One alone may name the rows beside it.
        if (new Set(cells).size < 2) continue
        const y = Math.min(...inRow.map(text => text.y))
        for (const [cell, lines] of Map.groupBy(inRow, text => cells[inRow.indexOf(text)])) {
          const own = lines.map(({ piece }) => piece)
          if (!cell || own.every(piece => used.has(piece))) continue
          const [left, right] = table.sidesOf(cell)
          headings.push({ ...own[0]!, text: wholeText(own), x: left + 1, width: right - left - 2, y })
          for (const piece of own) used.add(piece)
        }
      }
    }
  }
  return { headings, others: turned.map(({ pieces }) => pieces.filter(piece => !used.has(piece))) }
}

/** Of a heading in several lines. */
export const wholeText = (pieces: readonly Piece[]): string =>
  rowsOf(pieces)
    .map(line => textOf(line.sort((a, b) => a.x - b.x)).trim())
    .join(' ')

/** The cell of each text. Slanted ones begin beside their own: there as many cells must be free as there are texts. */
function cellsOf(texts: Turned[], table: RuledTable, row: number, level: readonly Piece[]): (Cell | undefined)[] {
  if (!texts.some(({ piece }) => piece.isSlanted)) return texts.map(({ x, y }) => table.cellAt([x, y]))
  const taken = new Set(level.map(({ x, y, width, height }) => table.cellAt([x + width / 2, y + height / 4])))
  const free = table.rows[row]!.cells.filter(cell => cell.rows[0] === row && !taken.has(cell))
  const inOrder = texts.toSorted((a, b) => a.x - b.x)
  return free.length === texts.length ? texts.map(text => free[inOrder.indexOf(text)]) : []
}

function startOf(piece: Piece, own: Matrix, view: Matrix): Turned {
  // Turned back, a matrix of a turn has its rows and columns exchanged.
  const [a, b, c, d] = own
  const [x, y] = mapped(view, ...mapped([a, c, b, d, 0, 0], piece.x + 2, piece.y + piece.height / 4))
  return { piece, x, y }
}
