// Tells where a table without lines ends: what stands further down than its rows are apart is no row of it.
import type { LayoutLine } from '../document.ts'

/** In rows of the table. */
const FAR = 1.25

/** The place of the first line below the `rows` with a wider gap above it than most of them have; the number of all without one. */
export function firstFarLine(lines: readonly LayoutLine[], rows: number): number {
  const gaps = lines.map(({ y }, at) => (lines[at - 1]?.y ?? 0) - (y ?? 0))
  const ofRows = gaps.slice(1, rows).sort((a, b) => a - b)
  const usual = ofRows[Math.floor(ofRows.length / 2)]
  const far = usual ? gaps.findIndex((gap, at) => at >= rows && gap > FAR * usual) : -1
  return far === -1 ? lines.length : far
}
