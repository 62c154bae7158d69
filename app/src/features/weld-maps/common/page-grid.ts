// A page in small cells, each marked or not: tells quickly whether a place on it is clear.
import type { Box, Point, Segment } from '../../../papers/documents/common/drawn-page.ts'
import { distance } from '../../../papers/documents/common/geometry.ts'

/** Side of a cell in points. */
export const G = 3

export class PageGrid {
  readonly columns: number
  readonly rows: number
  /** Row by row: 1 where something is marked. */
  readonly cells: Uint8Array
  /**
   * Running totals for count, built when first asked for and dropped by each markBox. Code that
   * writes to cells directly would leave them out of date.
   */
  #sums: Uint32Array | undefined

  constructor({ width, height }: { width: number; height: number }) {
    // One column more than the width needs, so that the right edge itself has a cell: at a width
    // of 600 there are 201, and x = 600 falls into the last, 200.
    this.columns = Math.ceil(width / G) + 1
    this.rows = Math.ceil(height / G) + 1
    this.cells = new Uint8Array(this.columns * this.rows)
  }

  markBox(box: Box, grown = 0): void {
    const [left, top, right, bottom] = this.#cellsIn(box, grown)
    for (let row = top; row <= bottom; row++)
      this.cells.fill(1, row * this.columns + left, row * this.columns + right + 1)
    this.#sums = undefined
  }

  markLine([from, to]: Segment, width: number): void {
    // Steps of at most half a cell leave no gap in the line: 30 points take 20 steps of 1.5. A
    // line without length gets one step, which avoids dividing by zero.
    const steps = Math.ceil((2 * distance(from, to)) / G) || 1
    for (let step = 0; step <= steps; step++) {
      const x = from[0] + ((to[0] - from[0]) * step) / steps
      const y = from[1] + ((to[1] - from[1]) * step) / steps
      this.markBox([x, y, x, y], width / 2)
    }
  }

  markDisc([x, y]: Point, radius: number): void {
    for (let dy = -radius; dy <= radius; dy += G) {
      const half = Math.sqrt(radius * radius - dy * dy)
      this.markBox([x - half, y + dy, x + half, y + dy])
    }
  }

  /** How many cells are marked in a box. */
  count(box: Box, grown = 0): number {
    const [left, top, right, bottom] = this.#cellsIn(box, grown)
    // A box wholly off the page holds no cells and counts as 0.
    if (right < left || bottom < top) return 0
    this.#sums ??= sumsOf(this)
    const sums = this.#sums
    const at = (row: number, column: number) => sums[row * (this.columns + 1) + column]!
    // The total up to the lower right corner, less what lies above and what lies left; the part
    // above and left was taken away twice and is added back.
    return at(bottom + 1, right + 1) - at(top, right + 1) - at(bottom + 1, left) + at(top, left)
  }

  /**
   * Both ends are inclusive: 4 to 10 covers cells 1 to 3, and grown by 2 it covers 0 to 4.
   */
  #cellsIn([x0, y0, x1, y1]: Box, grown: number): [left: number, top: number, right: number, bottom: number] {
    return [
      Math.max(0, Math.floor((x0 - grown) / G)),
      Math.max(0, Math.floor((y0 - grown) / G)),
      Math.min(this.columns - 1, Math.floor((x1 + grown) / G)),
      Math.min(this.rows - 1, Math.floor((y1 + grown) / G)),
    ]
  }
}

/** At each corner between cells, the marks above and left of it. */
function sumsOf({ columns, rows, cells }: PageGrid): Uint32Array {
  // An extra row and column of zeros let count look up the top and left edges without a special
  // case.
  const wide = columns + 1
  const sums = new Uint32Array(wide * (rows + 1))
  for (let row = 0; row < rows; row++) {
    let inRow = 0
    for (let column = 0; column < columns; column++) {
      inRow += cells[row * columns + column]!
      sums[(row + 1) * wide + column + 1] = sums[row * wide + column + 1]! + inRow
    }
  }
  return sums
}
