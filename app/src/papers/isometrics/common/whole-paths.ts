// Some programs write a circle, a box or an outline as arcs or lines of their own that follow each other.
import type { DrawnPath, Point } from '../../documents/common/drawn-page.ts'
import { boxOf, distance } from '../../documents/common/geometry.ts'

/** Arcs that go on become one path, and so do single lines that come back to where they began. */
export function wholePaths(paths: DrawnPath[]): DrawnPath[] {
  const whole: DrawnPath[] = []
  /** Where in `whole` the lines begin that follow each other up to now. */
  let first = 0
  for (const path of paths) {
    const last = whole.at(-1)
    const goesOn = last !== undefined && isOneMore(last, path)
    if (goesOn && path.curves > 0 && last.curves > 0) {
      whole[whole.length - 1] = joined([last, path])
      continue
    }
    if (!goesOn || path.segs.length !== 1 || last.segs.length !== 1) first = whole.length
    whole.push(path)
    const isLoop = whole.length - first > 3 && isSame(path.pts.at(-1)!, whole[first]!.pts[0]!)
    if (isLoop) whole.splice(first, Infinity, { ...joined(whole.slice(first)), closed: true })
  }
  return whole
}

function isOneMore(last: DrawnPath, path: DrawnPath): boolean {
  const isLine = (one: DrawnPath) => one.stroke && !one.fill && !one.closed
  return isLine(last) && isLine(path) && last.lw === path.lw && isSame(last.pts.at(-1)!, path.pts[0]!)
}

const isSame = (a: Point, b: Point): boolean => distance(a, b) < 0.05

function joined(parts: DrawnPath[]): DrawnPath {
  const pts = parts.flatMap((part, at) => (at ? part.pts.slice(1) : part.pts))
  const curves = parts.reduce((sum, part) => sum + part.curves, 0)
  return { ...parts[0]!, pts, segs: parts.flatMap(({ segs }) => segs), curves, bbox: boxOf(pts) }
}
