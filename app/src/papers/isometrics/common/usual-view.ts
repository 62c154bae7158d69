// Distances on a drawing mean something beside its text, and its axes stand upright when its text does. A sheet that was
// plotted much smaller or larger than usual, or on its side, is read as if it were as usual.
import type { Box, DrawnPage, Point, Segment, TextRun } from '../../documents/common/drawn-page.ts'
import { boxOf } from '../../documents/common/geometry.ts'

export interface View {
  page: DrawnPage
  /** How many times larger than on the page itself. */
  by: number
  /** From the page itself to this view, and back. */
  to(point: Point): Point
  back(point: Point): Point
}

/** Points of the texts on a drawing of A3 to A1, at its full size. */
const USUAL = 6.5

export function usualView(page: DrawnPage): View {
  const turned = uprightView(page)
  const by = reductionOf(page)
  if (by === 1) return turned
  const scaled = seen(turned.page, by, [by * turned.page.width, by * turned.page.height], ([x, y]) => [x * by, y * by])
  return {
    page: scaled,
    by,
    to: point => times(turned.to(point), by),
    back: point => turned.back(times(point, 1 / by)),
  }
}

const times = ([x, y]: Point, by: number): Point => [x * by, y * by]

function reductionOf({ runs }: DrawnPage): number {
  const sizes = runs.map(({ size }) => size).sort((a, b) => a - b)
  const ratio = USUAL / (sizes[Math.floor(sizes.length / 2)] ?? USUAL)
  return ratio > 1.4 || ratio < 0.6 ? ratio : 1
}

/** As somebody reads it who turns the screen: most of its text is level. */
export function uprightView(page: DrawnPage): View {
  const { width, height } = page
  const same = (point: Point) => point
  const letters = (angle: number) =>
    page.runs.filter(run => Math.abs(run.angle - angle) < 1).reduce((sum, { str }) => sum + str.length, 0)
  const [level, up, down] = [letters(0), letters(-90), letters(90)]
  if (Math.max(up, down) <= 2 * level) return { page, by: 1, to: same, back: same }
  const [to, back]: ((point: Point) => Point)[] =
    up > down
      ? [([x, y]) => [height - y, x], ([x, y]) => [y, height - x]]
      : [([x, y]) => [y, width - x], ([x, y]) => [width - y, x]]
  return { page: seen(page, 1, [height, width], to!), by: 1, to: to!, back: back! }
}

function seen(page: DrawnPage, by: number, [width, height]: Point, point: (point: Point) => Point): DrawnPage {
  const segment = ([from, to]: Segment): Segment => [point(from), point(to)]
  const box = ([x0, y0, x1, y1]: Box): Box => boxOf([point([x0, y0]), point([x1, y1])])
  const corners = <T extends { x0: number; y0: number; x1: number; y1: number }>(one: T): T => {
    const [x0, y0, x1, y1] = box([one.x0, one.y0, one.x1, one.y1])
    return { ...one, x0, y0, x1, y1 }
  }
  const text = (run: TextRun): TextRun => {
    const [from, to] = [point([0, 0]), point(run.dir)]
    const dir: Point = [(to[0] - from[0]) / by, (to[1] - from[1]) / by]
    const angle = (Math.atan2(dir[1], dir[0]) * 180) / Math.PI
    const parts = run.parts && { parts: run.parts.map(text) }
    return { ...corners(run), size: run.size * by, base: point(run.base), dir, angle, ...parts }
  }
  return {
    ...page,
    width,
    height,
    paths: page.paths.map(path => ({
      ...path,
      pts: path.pts.map(point),
      segs: path.segs.map(segment),
      lw: path.lw * by,
      bbox: box(path.bbox),
    })),
    runs: page.runs.map(text),
    chars: page.chars.map(corners),
  }
}
