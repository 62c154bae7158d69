// Which lines of a drawing are as wide as its pipe. They carry weld dots, and run on the axes of the drawing.
import type { DrawnPage, Segment } from '../../documents/common/drawn-page.ts'
import { centreOf, direction, lengthOf, segDist } from '../../documents/common/geometry.ts'
import { LONGEST_SYMBOL } from './heavy-fittings.ts'
import type { Spot, Stroke } from './ink.ts'
import { isOnAxis, isSlanted, likePipe } from './pipe-ways.ts'
import { dotsOn } from './weld-dots.ts'

type PageSize = Pick<DrawnPage, 'width' | 'height'>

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
export function widthClasses(strokes: Stroke[], spots: Spot[], page: PageSize): WidthClass[] {
  const classes = alike(strokes).map((strokes): WidthClass => {
    const { width, area } = strokes[Math.floor(strokes.length / 2)]!
    // A speck on the frame is no weld.
    const inner = strokes.filter(({ line }) => !spansPage(line, page, 0.5))
    return { width, area, strokes, inner, ...dotted(inner, spots), isPipe: false }
  })
  for (const symbols of symbolsAmong(classes)) symbols.dots = 0
  classes.sort((a, b) => b.dots - a.dots || b.width - a.width)
  const [main] = classes
  if (!main) return []
  // Dimensions, leaders and tables are most of the lines; a bend of the pipe has many short ones.
  const lines = ({ strokes }: WidthClass) => strokes.filter(({ line }) => lengthOf(line) > 8).length
  const linework = classes.reduce((a, b) => (lines(b) > lines(a) ? b : a))
  if (main === linework) {
    // Some spots lie on thin lines by chance.
    const isWide = (one: WidthClass) =>
      one.width > 1.3 * linework.width &&
      runsOnAxes(one.inner) &&
      (one.dots > 1 || lengthIn(one.strokes) > lengthIn(main.dotted))
    if (!classes.some(isWide))
      return [{ ...main, strokes: main.dotted, isPipe: main.dots > 1 && main.dotted.some(isSloping) }]
    main.dots = 0
  }
  for (const one of classes) one.isPipe = isPipe(one, main, linework)
  return classes
}

/** Valves have dots too. Their lines are short, also beside those of the pipe, which is wider. */
function symbolsAmong(classes: WidthClass[]): WidthClass[] {
  const reach = new Map(classes.map(one => [one, longest(one.dotted.filter(isOnAxis))]))
  return classes.filter(one => {
    const own = reach.get(one)!
    const isPipeBeside = (other: WidthClass) =>
      other.width > 1.15 * one.width && reach.get(other)! > Math.max(40, 2.5 * own)
    return own < LONGEST_SYMBOL && classes.some(isPipeBeside)
  })
}

function isPipe(one: WidthClass, main: WidthClass, linework: WidthClass): boolean {
  // Without any dots, the pipe is what is clearly wider and runs on the axes.
  const isHeavy = !main.dots && runsOnAxes(one.inner) && one.width > 1.3 * linework.width
  const isWider = one !== linework && (one.area || one.width > 1.15 * linework.width)
  // Branches may be drawn thinner than the run, and have few welds.
  const isBranch = one.dots > 0 && lengthIn(one.dotted) > 0.5 * lengthIn(one.strokes)
  return isWider && (one.dots > 0.2 * main.dots || isBranch || isHeavy)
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

/** Level or upright over so much of the page, as its frame is. */
export function spansPage([[ax, ay], [bx, by]]: Segment, { width, height }: PageSize, share: number): boolean {
  const [across, down] = [Math.abs(bx - ax), Math.abs(by - ay)]
  return (down < 1 && across > share * width) || (across < 1 && down > share * height)
}
