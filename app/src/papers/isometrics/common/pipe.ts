// Tells the pipe from the other lines of an isometric. It runs on the three axes of the drawing, is drawn wider
// than dimensions and leaders, and carries the weld dots, which stick out on both sides of it.
import type { DrawnPage, Point, Segment } from '../../documents/common/drawn-page.ts'
import { around, centreOf, direction, distance, lengthOf, middle, segDist } from '../../documents/common/geometry.ts'
import { hangingTogether } from '../../documents/common/hanging-together.ts'
import { LONGEST_SYMBOL, withoutFittings } from './heavy-fittings.ts'
import { type Ink, inkOf, type Spot, type Stroke } from './ink.ts'
import { isExample } from './legend.ts'
import { linesNear } from './near-lines.ts'
import { isLevel, isOnAxis, isSlanted, likePipe, VALVE } from './pipe-ways.ts'
import type { Detection } from './records.ts'
import { withClosedPairs } from './two-line-pipe.ts'
import { barsOn } from './weld-bars.ts'
import { crossesIn, crossesOn, withCross } from './weld-crosses.ts'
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
      !arms.has(stroke) && !circles.some(circle => isPartOf(stroke, circle)) && !isAcross(stroke.line, page, 0.8),
  )
  const marks = dotsOn(heavy, ink.spots)
  const pipe = new Set(withoutFrames(withoutFittings(plain, marks), marks, page))
  const onPipe = dotsOn([...pipe], ink.spots)
  const thin = strokes.filter(stroke => !pipe.has(stroke)).map(({ line }) => line)
  const arrows = arrowDots([...pipe], ink.spots, thin)
  if (arrows.size && arrows.size < ink.spots.length)
    return pipeIn({ ...ink, spots: ink.spots.filter(spot => !arrows.has(spot)) }, page)
  const links = linksToFittings(onPipe, ink.spots, [...pipe], thin)
  const linked = links.map(
    ([, weld]): Spot => ({
      ...ink.spots.find(({ box }) => distance(centreOf(box), weld) < 0.01),
      box: around(weld, usualSize(onPipe) / 2),
    }),
  )
  const marked = [
    ...onPipe.map(dot => withCross(dot, crosses)),
    ...linked,
    ...crossesOn([...pipe], crosses, [...onPipe, ...linked]),
  ]
  const isDotted = marked.some(({ isOpen, isCross }) => !isOpen && !isCross)
  const bars = isDotted
    ? []
    : barsOn(
        [...pipe],
        strokes.filter(stroke => !arms.has(stroke)),
      )
  return {
    format: main.area ? (main.width < 1.6 ? 'one-pen' : 'solid-fill') : 'stroked',
    width: main.width,
    segs: [...pipe].map(({ line }) => line),
    thin,
    dots: bars.length > marked.length ? bars : marked,
    links,
  }
}

/** Open circles of welds may be drawn with the pen of the pipe. */
function isPartOf({ line }: Stroke, { box }: Spot): boolean {
  const radius = (box[2] - box[0]) / 2
  const isOnRim = (end: Point) => Math.abs(distance(end, centreOf(box)) - radius) < 0.15 * radius
  return lengthOf(line) < radius && line.every(isOnRim)
}

/** Level or upright over so much of the page, as its frame is. */
function isAcross([[ax, ay], [bx, by]]: Segment, { width, height }: Sheet, share: number): boolean {
  const [across, down] = [Math.abs(bx - ax), Math.abs(by - ay)]
  return (down < 1 && across > share * width) || (across < 1 && down > share * height)
}

interface WidthClass {
  width: number
  area: boolean
  strokes: Stroke[]
  /** Without those of the page's frame. */
  inner: Stroke[]
  /** Those of them that run as pipe does and carry weld dots. */
  dotted: Stroke[]
  dots: number
  isPipe: boolean
}

/** Strokes by their width, the likeliest pipe first. */
function widthClasses(strokes: Stroke[], spots: Spot[], page: Sheet): WidthClass[] {
  const classes = alike(strokes).map((strokes): WidthClass => {
    const { width, area } = strokes[Math.floor(strokes.length / 2)]!
    // A speck on the frame is no weld.
    const inner = strokes.filter(({ line }) => !isAcross(line, page, 0.5))
    return { width, area, strokes, inner, ...dotted(inner, spots), isPipe: false }
  })
  const reach = new Map(classes.map(one => [one, longest(one.dotted.filter(isOnAxis))]))
  for (const one of classes) {
    // Valves have dots too. Their lines are short, also beside those of the pipe, which is wider.
    const own = reach.get(one)!
    const isSymbol =
      own < LONGEST_SYMBOL &&
      classes.some(other => other.width > 1.15 * one.width && reach.get(other)! > Math.max(40, 2.5 * own))
    if (isSymbol) one.dots = 0
  }
  classes.sort((a, b) => b.dots - a.dots || b.width - a.width)
  const [main] = classes
  if (!main) return []
  // Dimensions, leaders and tables are most of the lines; a bend of the pipe has many short ones.
  const lines = ({ strokes }: WidthClass) => strokes.filter(({ line }) => lengthOf(line) > 8).length
  const linework = classes.reduce((a, b) => (lines(b) > lines(a) ? b : a))
  /** Some spots lie on thin lines by chance. */
  const isWide = (one: WidthClass) =>
    one.width > 1.3 * linework.width &&
    runsOnAxes(one.inner) &&
    (one.dots > 1 || lengthIn(one.strokes) > lengthIn(main.dotted))
  if (main === linework && classes.some(isWide)) main.dots = 0
  else if (main === linework) {
    return [{ ...main, strokes: main.dotted, isPipe: main.dots > 1 && main.dotted.some(isSloping) }]
  }
  for (const one of classes) {
    // Without any dots, the pipe is what is clearly wider and runs on the axes.
    const isHeavy = !main.dots && runsOnAxes(one.inner) && one.width > 1.3 * linework.width
    const isWider = one !== linework && (one.area || one.width > 1.15 * linework.width)
    // Branches may be drawn thinner than the run, and have few welds.
    const isBranch = one.dots > 0 && lengthIn(one.dotted) > 0.5 * lengthIn(one.strokes)
    one.isPipe = isWider && (one.dots > 0.2 * main.dots || isBranch || isHeavy)
  }
  return classes
}

/** Tables and frames are level and upright; pipe may be turned off the axes. */
const isSloping = ({ line }: Stroke): boolean => direction(...line).every(part => Math.abs(part) > 0.05)

/** Strokes of one kind and nearly one width, the thinnest first. */
function alike(strokes: Stroke[]): Stroke[][] {
  const groups: Stroke[][] = []
  for (const stroke of strokes.toSorted((a, b) => Number(a.area) - Number(b.area) || a.width - b.width)) {
    const [first] = groups.at(-1) ?? []
    // A plotter that fills pipe with strokes makes some bands one stroke wider.
    const widest = first && Math.max(1.12 * first.width + 0.02, first.width + (first.pen ?? 0))
    if (first?.area === stroke.area && stroke.width <= widest!) groups.at(-1)!.push(stroke)
    else groups.push([stroke])
  }
  return groups
}

const lengthIn = (strokes: Stroke[]): number => strokes.reduce((sum, { line }) => sum + lengthOf(line), 0)

/** Valves may be drawn with the same pen, but their lines are short. */
function runsOnAxes(strokes: Stroke[]): boolean {
  const long = strokes.filter(({ line }) => lengthOf(line) > LONGEST_SYMBOL)
  const most = long.length ? long : strokes
  const hasSlanted = lengthIn(most.filter(({ line }) => isSlanted(line))) > 20
  return hasSlanted && lengthIn(most.filter(isOnAxis)) > 0.7 * lengthIn(most)
}

const longest = (strokes: Stroke[]): number => Math.max(0, ...strokes.map(({ line }) => lengthOf(line)))

/** Where the pipe is as thin as all other lines, it is what runs on an axis from dot to dot, or ends in one. */
function dotted(strokes: Stroke[], spots: Spot[]): Pick<WidthClass, 'dotted' | 'dots'> {
  const lines = likePipe(strokes, spots)
  const dots = dotsOn(lines, spots).map(({ box }) => centreOf(box))
  return { dotted: lines.filter(({ line }) => dots.some(point => segDist(point, line).d < 1)), dots: dots.length }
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
