// Distances on a drawing mean something beside its text. A sheet that was plotted much smaller or larger than usual
// is read as if it had the usual size.
import type { Box, DrawnPage, Point, Segment } from './drawn-page.ts'

/** Points of the texts on a drawing of A3 to A1, at its full size. */
const USUAL = 6.5

/** How many times smaller than usual the page is drawn; 1 when it is nearly as usual. */
export function reductionOf({ runs }: DrawnPage): number {
  const sizes = runs.map(({ size }) => size).sort((a, b) => a - b)
  const ratio = USUAL / (sizes[Math.floor(sizes.length / 2)] ?? USUAL)
  return ratio > 1.4 || ratio < 0.5 ? ratio : 1
}

export function scaledPage(page: DrawnPage, by: number): DrawnPage {
  const point = ([x, y]: Point): Point => [x * by, y * by]
  const segment = ([from, to]: Segment): Segment => [point(from), point(to)]
  const box = (sides: Box): Box => sides.map(side => side * by) as Box
  const corners = <T extends { x0: number; y0: number; x1: number; y1: number }>(one: T): T => {
    return { ...one, x0: one.x0 * by, y0: one.y0 * by, x1: one.x1 * by, y1: one.y1 * by }
  }
  return {
    ...page,
    width: page.width * by,
    height: page.height * by,
    paths: page.paths.map(path => ({
      ...path,
      pts: path.pts.map(point),
      segs: path.segs.map(segment),
      lw: path.lw * by,
      bbox: box(path.bbox),
    })),
    runs: page.runs.map(run => ({ ...corners(run), size: run.size * by, base: point(run.base) })),
    chars: page.chars.map(corners),
  }
}
