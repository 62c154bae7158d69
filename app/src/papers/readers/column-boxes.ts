// Tells how far the columns of a table reach beyond their labels. Under centred labels values often start at the left
// of the box, far from the label; under labels at the left they may be centred. All columns of a table do it alike.
import type { LayoutCell } from './document.ts'
import type { LayoutColumn } from './header-columns.ts'

type Edges = Pick<LayoutColumn, 'x0' | 'x1'>

/** `rows`: the cells of the lines below the header. */
export function boxesOf(cols: LayoutColumn[], rows: readonly LayoutCell[][]): LayoutColumn[] {
  const side = sideOf(cols, rows.flat())
  if (!side) return cols
  const edges = rows.flat()
  return cols.map((col, at) => {
    if (side < 0) return { ...col, x0: at ? cols[at - 1]!.x1 + 1 : Math.min(col.x0, ...edges.map(cell => cell.x0)) }
    return { ...col, x1: at + 1 < cols.length ? cols[at + 1]!.x0 - 1 : col.x1 }
  })
}

/** -1 when values stand to the left of their labels' middles, 1 to the right, 0 when neither holds for most. */
function sideOf(cols: LayoutColumn[], cells: LayoutCell[]): number {
  // Labels and values begin at the same edge, and a long drawing number reaches under the next label.
  const aligned = cells.filter(cell => cols.some(col => Math.abs(col.x0 - cell.x0) <= 2))
  if (aligned.length > 0.8 * cells.length) return 0
  const sides = cells.flatMap(cell => {
    if (cell.x1 < cols[0]!.x0) return [-1]
    if (cell.x0 > cols.at(-1)!.x1) return [1]
    const [label, second] = cols.filter(col => col.x0 < cell.x1 && cell.x0 < col.x1)
    return label && !second ? [Math.sign(Math.trunc((middle(cell) - middle(label)) / 4))] : []
  })
  const sum = sides.reduce((total, side) => total + side, 0)
  return Math.abs(sum) > sides.length / 3 ? Math.sign(sum) : 0
}

const middle = ({ x0, x1 }: Edges) => (x0 + x1) / 2
