// Tells the pipe from the other lines of an isometric. It runs on the three axes of the drawing, is drawn wider
// than dimensions and leaders, and carries the weld dots, which stick out on both sides of it.
import type { Box, DrawnPage, Point, Segment } from './drawn-page.ts'
import { centreOf, cross, direction, distance, dot, lengthOf, middle, segDist } from './geometry.ts'
import { type Ink, inkOf, type Spot, type Stroke } from './ink.ts'
import { linesNear } from './near-lines.ts'
import type { Detection } from './records.ts'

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

export function findPipe(page: Pick<DrawnPage, 'paths' | 'runs' | 'width' | 'height'>, ink: Ink = inkOf(page)): Pipe {
  const strokes = ink.strokes.filter(({ line }) => lengthOf(line) >= 0.3)
  const classes = widthClasses(strokes, ink.spots)
  const main = classes.find(one => one.isPipe)
  if (!main) return { format: '', width: null, segs: [], links: [], thin: strokes.map(({ line }) => line), dots: [] }
  const heavy = classes.filter(one => one.isPipe).flatMap(one => one.strokes)
  const pipe = new Set(withoutFrames(heavy, dotsOn(heavy, ink.spots), page))
  const onPipe = dotsOn([...pipe], ink.spots)
  const links = linksToFittings(onPipe, ink.spots, [...pipe])
  const radius = middleOf(onPipe.map(({ box }) => sizeOf(box))) / 2
  const linked = links.map(([, [x, y]]): Spot => ({ box: [x - radius, y - radius, x + radius, y + radius] }))
  return {
    format: main.area ? (main.width < 1.6 ? 'one-pen' : 'solid-fill') : 'stroked',
    width: main.width,
    segs: [...pipe].map(({ line }) => line),
    thin: strokes.filter(stroke => !pipe.has(stroke)).map(({ line }) => line),
    dots: [...onPipe, ...linked],
    links,
  }
}

interface WidthClass {
  width: number
  area: boolean
  strokes: Stroke[]
  dots: number
  isPipe: boolean
}

/** Strokes by their width, the likeliest pipe first. */
function widthClasses(strokes: Stroke[], spots: Spot[]): WidthClass[] {
  const classes: WidthClass[] = []
  for (const stroke of strokes.toSorted((a, b) => Number(a.area) - Number(b.area) || a.width - b.width)) {
    const last = classes.at(-1)
    if (last && last.area === stroke.area && stroke.width <= 1.12 * last.width + 0.02) last.strokes.push(stroke)
    else classes.push({ width: stroke.width, area: stroke.area, strokes: [stroke], dots: 0, isPipe: false })
  }
  for (const one of classes) {
    one.width = one.strokes[Math.floor(one.strokes.length / 2)]!.width
    // Leaders and crosses touch the dots too, but they do not run on the axes of the drawing.
    one.dots = dotsOn(one.strokes.filter(isOnAxis), spots).length
  }
  classes.sort((a, b) => b.dots - a.dots || b.width - a.width)
  const [main] = classes
  if (!main) return []
  // Dimensions, leaders and tables are most of the lines; a bend of the pipe has many short ones.
  const lines = ({ strokes }: WidthClass) => strokes.filter(({ line }) => lengthOf(line) > 8).length
  const linework = classes.reduce((a, b) => (lines(b) > lines(a) ? b : a))
  if (main === linework) {
    const pipe = dotted(main.strokes, spots)
    return [{ ...main, strokes: pipe, isPipe: main.dots > 1 && pipe.some(({ line }) => isSlanted(line)) }]
  }
  for (const one of classes) {
    const lengthIn = (strokes: Stroke[]) => strokes.reduce((sum, { line }) => sum + lengthOf(line), 0)
    const slanted = lengthIn(one.strokes.filter(({ line }) => isSlanted(line)))
    const isOnAxes = slanted > 20 && lengthIn(one.strokes.filter(isOnAxis)) > 0.7 * lengthIn(one.strokes)
    // Without any dots, the pipe is what is clearly wider and runs on the axes.
    const isHeavy = !main.dots && isOnAxes && one.width > 1.3 * linework.width
    const isWider = one !== linework && (one.area || one.width > 1.15 * linework.width)
    // Branches may be drawn thinner than the run, and have few welds.
    const isBranch = one.dots > 0 && lengthIn(dotted(one.strokes, spots)) > 0.5 * lengthIn(one.strokes)
    one.isPipe = isWider && (one.dots > 0.2 * main.dots || isBranch || isHeavy)
  }
  return classes
}

/** Where the pipe is as thin as all other lines, it is what runs on an axis from dot to dot, or ends in one. */
function dotted(strokes: Stroke[], spots: Spot[]): Stroke[] {
  const dots = dotsOn(strokes.filter(isOnAxis), spots).map(({ box }) => centreOf(box))
  return strokes.filter(stroke => isOnAxis(stroke) && dots.some(point => segDist(point, stroke.line).d < 1))
}

const isOnAxis = ({ line }: Stroke): boolean =>
  lengthOf(line) > 5 && (isSlanted(line) || Math.abs(direction(...line)[0]) < 0.01)

/** 30 degrees up or down, as both slanted axes run. */
function isSlanted([from, to]: Segment): boolean {
  const [ux, uy] = direction(from, to)
  return Math.abs(Math.abs(uy) - 0.5) < 0.035 && Math.abs(ux) > 0.8
}

/** The spots that sit on these strokes and are wider than they are. Weld dots of one sheet are alike. */
function dotsOn(strokes: Stroke[], spots: Spot[]): Spot[] {
  const long = strokes.filter(({ line }) => lengthOf(line) > 2)
  const near = linesNear(long.map(({ line }) => line))
  const on = spots.filter(({ box, isOpen }) => {
    const centre = centreOf(box)
    const size = sizeOf(box)
    return near(centre, 8).some(at => {
      const { line, width } = long[at]!
      const isSticking = size > 1.25 * width && size < 12 * Math.max(width, 0.5)
      if (!isSticking) return false
      // The pipe may stop at an open circle, and goes on behind it.
      const reach = width / 2 + 0.15 * size
      return (
        segDist(centre, line).d <= reach ||
        (isOpen && segDist(centre, line).d < 0.6 * size && offLine(centre, line) < reach)
      )
    })
  })
  const solid = on.filter(({ isOpen }) => !isOpen)
  const usual = middleOf((solid.length ? solid : on).map(({ box }) => sizeOf(box)))
  const dots: Spot[] = []
  for (const spot of [...solid, ...on.filter(({ isOpen }) => isOpen)]) {
    const size = sizeOf(spot.box)
    const isUsual = spot.isOpen ? Math.abs(size - usual) < 0.25 * usual : size > 0.6 * usual && size < 1.7 * usual
    const isNew = dots.every(({ box }) => distance(centreOf(box), centreOf(spot.box)) > 0.35 * usual)
    if (isUsual && isNew) dots.push(spot)
  }
  return dots
}

/** Distance from the line, however far it is drawn on. */
const offLine = (point: Point, [from, to]: Segment): number =>
  Math.abs(cross(direction(from, to), [point[0] - from[0], point[1] - from[1]]))

/**
 * Where fitting is welded to fitting there is no pipe, but the weld lies in line with it and looks like the others.
 * Answers the lines from the pipe to these welds.
 */
function linksToFittings(dots: Spot[], spots: Spot[], pipe: Stroke[]): Segment[] {
  const usual = middleOf(dots.map(({ box }) => sizeOf(box)))
  const places = dots.map(({ box }) => centreOf(box))
  const open = spots
    .filter(spot => !spot.isOpen && dots.some(({ box }) => isAlike(box, spot.box)))
    .map(({ box }) => centreOf(box))
  const ends = pipe.flatMap(({ line: [from, to] }) =>
    distance(from, to) > usual
      ? [
          [from, to],
          [to, from],
        ]
      : [],
  ) as Segment[]
  const links: Segment[] = []
  for (;;) {
    const isNew = (point: Point) => places.every(place => distance(place, point) > 0.35 * usual)
    const next = open
      .filter(isNew)
      .flatMap(point => [...ends, ...links].map(([back, end]) => ({ point, back, end, d: distance(end, point) })))
      .filter(({ point, back, end, d }) => {
        const [way, on] = [direction(back, end), direction(end, point)]
        return d < 12 * usual && dot(way, on) > 0 && Math.abs(cross(way, on)) * d < 0.4 * usual
      })
      .filter(({ point, end }) => !isHalfWay(point, end, [...places, ...ends.map(([, other]) => other)]))
      .sort((a, b) => a.d - b.d)[0]
    if (!next) return links
    links.push([next.end, next.point])
    places.push(next.point)
  }
}

/** The ball or plug in the middle of a valve is no weld: the pipe goes on as far behind it as it ends before it. */
function isHalfWay(point: Point, end: Point, others: Point[]): boolean {
  const behind: Point = [2 * point[0] - end[0], 2 * point[1] - end[1]]
  return others.some(other => distance(other, behind) < 0.15 * distance(end, point))
}

const isAlike = (a: Box, b: Box): boolean =>
  [0, 1].every(side => Math.abs(a[side + 2]! - a[side]! - b[side + 2]! + b[side]!) < 0.1 * sizeOf(a))

const middleOf = (all: number[]): number => all.sort((a, b) => a - b)[Math.floor(all.length / 2)] ?? 0

const sizeOf = ([x0, y0, x1, y1]: Box): number => Math.max(x1 - x0, y1 - y0)

/** Frames, tables and legends are often drawn as wide as the pipe, but with level lines, which it has only beside others. */
function withoutFrames(strokes: Stroke[], dots: Spot[], page: Pick<DrawnPage, 'width' | 'height'>): Stroke[] {
  const points = dots.map(({ box }) => centreOf(box))
  const groups = connected(
    strokes.map(({ line }) => line),
    1.5,
  )
  return groups.flatMap(group => {
    const lines = group.map(at => strokes[at]!.line)
    const level = lines.filter(line => Math.abs(direction(...line)[1]) < 0.01)
    const isSloping = lines.some(line => isSlanted(line) && lengthOf(line) > 8)
    const isFrame = lines.some(line => lengthOf(line) > 0.6 * Math.max(page.width, page.height) && !isSlanted(line))
    const isDotted = lines.some(line => points.some(point => segDist(point, line).d < 2))
    const isPipe = isDotted ? level.length < lines.length : !isFrame && (isSloping || !level.length)
    return isPipe ? group.map(at => strokes[at]!) : []
  })
}

/** Lines that touch each other, as groups of their positions. */
function connected(lines: Segment[], gap: number): number[][] {
  const near = linesNear(lines)
  const groups: number[][] = []
  const seen = new Set<number>()
  lines.forEach((_, first) => {
    if (seen.has(first)) return
    const group = [first]
    seen.add(first)
    for (const at of group) {
      const line = lines[at]!
      for (const point of [...line, middle(line)]) {
        for (const next of near(point, gap)) {
          if (seen.has(next) || segDist(point, lines[next]!).d > gap) continue
          seen.add(next)
          group.push(next)
        }
      }
    }
    groups.push(group)
  })
  return groups
}
