// Tells the pipe from the other lines of an isometric. It runs on the three axes of the drawing, is drawn wider
// than dimensions and leaders, and carries the weld dots, which stick out on both sides of it.
import type { DrawnPage, Point, Segment } from '../../documents/common/drawn-page.ts'
import { around, centreOf, distance, lengthOf, middle, segDist } from '../../documents/common/geometry.ts'
import { hangingTogether } from '../../documents/common/hanging-together.ts'
import { withoutFittings } from './heavy-fittings.ts'
import { type Ink, inkOf, type Spot, type Stroke } from './ink.ts'
import { isExample } from './legend.ts'
import { linesNear } from './near-lines.ts'
import { isLevel, isSlanted, VALVE } from './pipe-ways.ts'
import { spansPage, widthClasses } from './pipe-width.ts'
import type { Detection } from './records.ts'
import { withClosedPairs } from './two-line-pipe.ts'
import { barsOn } from './weld-bars.ts'
import { type Cross, crossesIn, crossesOn, withCross } from './weld-crosses.ts'
import { arrowDots, dotsOn, linksToFittings, usualSize } from './weld-dots.ts'

export interface Pipe {
  format: Detection['format']
  /** Null when the page shows no pipe. */
  width: number | null
  segs: Segment[]
  /** Across fittings, from the pipe to welds that lie beyond its end. */
  links: Segment[]
  /** All other lines. */
  thin: Segment[]
  /** The weld dots. Where some are solid, open ones are field welds. */
  dots: Spot[]
}

/** No sheet has as many welds, nor as many spots: it is a plan, a map or a picture. */
const MOST_DOTS = 500
const MOST_SPOTS = 5000

type Sheet = Pick<DrawnPage, 'paths' | 'runs' | 'width' | 'height'>

export function findPipe(page: Sheet, ink: Ink = inkOf(page)): Pipe {
  if (ink.spots.length > MOST_SPOTS) return noPipe(ink)
  const pipe = pipeIn(ink, page)
  if (pipe) return pipe
  const closed = withClosedPairs(ink)
  return (closed && pipeIn(closed, page)) ?? noPipe(ink)
}

const noPipe = ({ strokes }: Ink): Pipe => {
  return { format: '', width: null, segs: [], links: [], thin: strokes.map(({ line }) => line), dots: [] }
}

function pipeIn(ink: Ink, page: Sheet): Pipe | undefined {
  const strokes = ink.strokes.filter(({ line }) => lengthOf(line) >= 0.3)
  const classes = widthClasses(strokes, ink.spots, page)
  const main = classes.find(one => one.isPipe)
  if (!main) return
  if (main.dots > MOST_DOTS) return noPipe(ink)
  const heavy = classes.filter(one => one.isPipe).flatMap(one => one.strokes)
  const crosses = crossesIn(strokes)
  const arms = new Set(crosses.flatMap(cross => cross.arms))
  const circles = ink.spots.filter(({ isOpen }) => isOpen)
  const plain = heavy.filter(
    stroke =>
      !arms.has(stroke) && !circles.some(circle => isPartOf(stroke, circle)) && !spansPage(stroke.line, page, 0.8),
  )
  const marks = dotsOn(heavy, ink.spots)
  const pipe = new Set(withoutFrames(withoutFittings(plain, marks), marks, page))
  const onPipe = dotsOn([...pipe], ink.spots)
  const thin = strokes.filter(stroke => !pipe.has(stroke)).map(({ line }) => line)
  const arrows = arrowDots([...pipe], ink.spots, thin)
  if (arrows.size && arrows.size < ink.spots.length)
    return pipeIn({ ...ink, spots: ink.spots.filter(spot => !arrows.has(spot)) }, page)
  const links = linksToFittings(onPipe, ink.spots, [...pipe], thin)
  return {
    format: main.area ? (main.width < 1.6 ? 'one-pen' : 'solid-fill') : 'stroked',
    width: main.width,
    segs: [...pipe].map(({ line }) => line),
    thin,
    dots: weldsOn([...pipe], onPipe, links, { ...ink, strokes }, crosses),
    links,
  }
}

/** Dots mark them, crosses, or bars across the pipe. */
function weldsOn(pipe: Stroke[], dots: Spot[], links: Segment[], { strokes, spots }: Ink, crosses: Cross[]): Spot[] {
  const linked = links.map(
    ([, weld]): Spot => ({
      ...spots.find(({ box }) => distance(centreOf(box), weld) < 0.01),
      box: around(weld, usualSize(dots) / 2),
    }),
  )
  const marked = [
    ...dots.map(dot => withCross(dot, crosses)),
    ...linked,
    ...crossesOn(pipe, crosses, [...dots, ...linked]),
  ]
  if (marked.some(({ isOpen, isCross }) => !isOpen && !isCross)) return marked
  const arms = new Set(crosses.flatMap(cross => cross.arms))
  const bars = barsOn(
    pipe,
    strokes.filter(stroke => !arms.has(stroke)),
  )
  return bars.length > marked.length ? bars : marked
}

/** Open circles of welds may be drawn with the pen of the pipe. */
function isPartOf({ line }: Stroke, { box }: Spot): boolean {
  const radius = (box[2] - box[0]) / 2
  const isOnRim = (end: Point) => Math.abs(distance(end, centreOf(box)) - radius) < 0.15 * radius
  return lengthOf(line) < radius && line.every(isOnRim)
}

/** Frames, tables and legends are often drawn as wide as the pipe, but with level lines, which it has only beside others. */
function withoutFrames(strokes: Stroke[], dots: Spot[], page: Sheet): Stroke[] {
  const points = dots.map(({ box }) => centreOf(box))
  const groups = connected(
    strokes.map(({ line }) => line),
    1.5,
  )
  const linesOf = (group: number[]) => group.map(at => strokes[at]!.line)
  const isDotted = (group: number[]) => linesOf(group).some(line => points.some(point => segDist(point, line).d < 2))
  const isPipe = (group: number[]) => {
    const lines = linesOf(group)
    const level = lines.filter(isLevel)
    if (lines.length === 1 && isExample(lines[0]!, points, page.runs)) return false
    if (isDotted(group)) return level.length < lines.length
    const isSloping = lines.some(line => isSlanted(line) && lengthOf(line) > 8)
    const isFrame = lines.some(line => lengthOf(line) > 0.6 * Math.max(page.width, page.height) && !isSlanted(line))
    return !isFrame && (isSloping || !level.length)
  }
  const pipe = new Set(groups.filter(isPipe))
  // Behind a valve, level pipe has only itself.
  const level = groups.filter(group => !pipe.has(group) && isDotted(group))
  const goesOn = (group: number[]) =>
    !pipe.has(group) && [...pipe].some(other => linesOf(other).some(line => linesOf(group).some(isBehind(line))))
  for (let next = level.find(goesOn); next; next = level.find(goesOn)) pipe.add(next)
  return [...pipe].flatMap(group => group.map(at => strokes[at]!))
}

const isBehind =
  (before: Segment) =>
  (line: Segment): boolean =>
    isLevel(before) &&
    before.some(end => line.some(start => Math.abs(start[1] - end[1]) < 0.5 && distance(start, end) < VALVE))

/** Lines that touch each other, as groups of their positions. */
function connected(lines: Segment[], gap: number): number[][] {
  const near = linesNear(lines)
  const points = lines.map(line => [...line, middle(line)])
  return hangingTogether(
    lines.length,
    at => points[at]!.flatMap(point => near(point, gap)),
    (at, other) => points[at]!.some(point => segDist(point, lines[other]!).d <= gap),
  )
}
