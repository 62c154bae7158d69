// Draws a made-up isometric in the manner of an office, and knows the joints on it.
import type { Point, Segment } from '../../documents/common/drawn-page.ts'
import { ahead, direction, distance, middle, segDist } from '../../documents/common/geometry.ts'
import { drawFitting } from './drawn-fitting.ts'
import { drawFurniture } from './drawn-furniture.ts'
import { arrow, label, textSize } from './drawn-labels.ts'
import { drawBend, drawPipe, fromSideOf, hasSides, isBranchOf } from './drawn-pipe.ts'
import { type Cut, drawTables, type Material } from './drawn-tables.ts'
import { drawDot, drawField, drawNumber, drawOwn, hasOwn, numberOf } from './drawn-welds.ts'
import type { HouseStyle } from './house-styles.ts'
import { type KnownJoint, pipeRoute, type Random, randomFrom } from './pipe-route.ts'
import { type Plot, plotter } from './plot.ts'

/**
 * The drawing together with what a reader should find in it. The joints are in the coordinates of
 * the finished page, so they are turned along with it when the style is lying.
 */
export interface DrawnSheet {
  bytes: Uint8Array
  width: number
  height: number
  joints: KnownJoint[]
  /** The rows of its two tables. */
  material: Material[]
  /**
   * Empty when the style has no list of cut pieces.
   */
  cuts: Cut[]
}

/**
 * Shared by all drawing functions of one page. Labels and tables both draw from `random`, and each
 * label adds to `texts`, so a change in the order of calls moves the labels that come after it.
 */
export interface Sheet {
  plot: Plot
  style: HouseStyle
  random: Random
  /** 1 on a page as large as A3. */
  scale: number
  /** Centres of the texts so far: draughtsmen keep them apart. */
  texts: Point[]
}

/**
 * Lays out the route, then draws frame, tables, pipe, fittings, bends, welds and notes, in that
 * order, since later marks have to lie over the pipe. The style and the seed decide all random
 * choices.
 */
export async function drawnSheet(style: HouseStyle, seed: number): Promise<DrawnSheet> {
  const random = randomFrom(seed)
  const [width, height] = style.page
  const scale = style.scale ?? width / 1191
  const plot = await plotter({ width, height, ...style })
  const sheet: Sheet = { plot, style, random, scale, texts: [] }
  // The limits given here stay short of the rules that `frame` draws at 0.7 of the width and 0.86
  // of the height.
  const route = pipeRoute(random, 0.68 * width, 0.8 * height, scale, style)
  frame(sheet)
  const tables = drawTables(
    sheet,
    route.pipe.map(({ size }) => size),
    route.fittings,
  )
  // The first pipe sets the main size; anything smaller is drawn with the width of a branch, if
  // the style has one.
  const main = route.pipe[0]!.size
  const corners = route.legs.slice(1).map(([corner]) => corner)
  const isBend = (line: Segment) => corners.some(corner => line.some(end => distance(end, corner) < 0.1))
  const bends = corners.map((corner): [Point, Point, Point] => {
    // The first two pipes that touch the corner, in the order of the route: the one that comes in
    // and the one that goes out. The bend takes the far end of each, so it replaces both of them
    // whole.
    const [into, out] = route.pipe.map(({ line }) => line).filter(line => line.some(end => distance(end, corner) < 0.1))
    return [into![0], corner, out![1]]
  })
  const widthOf = (size: number) => (size < main ? (style.pipe.branch ?? style.pipe.width) : style.pipe.width)
  // Pipe with two sides needs its sides joined at the corner even where the bend is not round. In
  // other styles with sharp bends the two straight pieces are drawn like any pipe.
  const hasWholeBends = style.bends === 'round' || hasSides(style)
  for (const { line, size } of route.pipe) {
    // These pieces are drawn by `drawBend` below.
    if (hasWholeBends && isBend(line)) continue
    // Only pipe with two sides shows its inside, where the end of a branch would be seen crossing
    // the side of the run.
    const run = hasSides(style) && route.pipe.find(other => isBranchOf(line, other.line))
    drawPipe(sheet, run ? fromSideOf(run.line, widthOf(run.size), line) : line, widthOf(size))
  }
  for (const fitting of route.fittings) drawFitting(sheet, fitting)
  if (hasWholeBends)
    for (const bend of bends) drawBend(sheet, bend, widthOf(route.pipe.find(({ line }) => line[0] === bend[0])!.size))
  // Undefined when no pipe passes within 0.1 of the joint; `drawDot` then falls back to its own
  // default direction.
  const wayAt = (joint: Point) => {
    const pipe = route.pipe.find(({ line }) => segDist(joint, line).d < 0.1)
    return pipe && direction(...pipe.line)
  }
  plot.pen(style.line)
  route.joints.forEach((joint, at) => {
    const { x, y, kind } = joint
    // At most one mark sits on the joint itself: the office's own field mark, a number, or a dot.
    // Styles with numbers only have no dot, nor has a field weld drawn as a bare cross.
    if (kind === 'FW' && hasOwn(style)) drawOwn(sheet, [x, y])
    else if (style.numbers === 'on pipe') drawNumber(sheet, [x, y], numberOf(style, at))
    else if (style.numbers !== 'only' && (style.field !== 'bare cross' || kind !== 'FW'))
      drawDot(sheet, [x, y], wayAt([x, y]))
    // Comes on top of the dot or number. The tag counts from 1, whereas `numberOf` starts at 11.
    if (kind === 'FW' && !hasOwn(style)) {
      plot.pen(style.fieldLine ?? style.line)
      drawField(sheet, joint, at + 1)
      // Field marks can have a pen of their own; the labels and the next joints need the thin one
      // again.
      plot.pen(style.line)
    }
    if (style.numbers && style.numbers !== 'on pipe')
      label(sheet, [x, y], numberOf(style, at), style.numberFrame ?? 'circle')
  })
  if (style.legend) legend(sheet)
  if (style.furniture) drawFurniture(sheet, route.pipe, route.legs)
  for (const leg of route.legs) dimension(sheet, leg)
  noteSizes(sheet, route.pipe)
  if (style.instruments) instruments(sheet, route.pipe)
  const bytes = await plot.save()
  if (!style.isLying) return { bytes, width, height, joints: route.joints, ...tables }
  // A quarter turn of the page: on a width of 1191 the joint (100, 200) goes to (200, 1091), and
  // width and height change places.
  const joints = route.joints.map(joint => ({ ...joint, x: joint.y, y: width - joint.x }))
  return { bytes, width: height, height: width, joints, ...tables }
}

function frame({ plot, style, scale }: Sheet): void {
  const { width, height } = plot
  plot.pen(style.frame ?? style.line)
  const edge = 24 * scale
  plot.line(
    [
      [edge, edge],
      [width - edge, edge],
      [width - edge, height - edge],
      [edge, height - edge],
    ],
    true,
  )
  // The speck is given by its diameter and sits on the lower left corner of the frame. After it
  // the two dividing rules are drawn with the thin pen; without it they keep the pen of the frame.
  if (style.speck) {
    plot.circle([edge, height - edge], style.speck / 2, 'f')
    plot.pen(style.line)
  }
  plot.line([
    [0.7 * width, edge],
    [0.7 * width, height - edge],
  ])
  plot.line([
    [edge, 0.86 * height],
    [width - edge, 0.86 * height],
  ])
  plot.pen(style.line)
}

function legend(sheet: Sheet): void {
  const { plot, style, scale } = sheet
  const [x, y]: Point = [60 * scale, 0.93 * plot.height]
  const name = (text: string, at: Point) => plot.text(text, [at[0] + 30 * scale, at[1] + 2 * scale], textSize(sheet))
  if (style.legend === 'marks') {
    drawDot(sheet, [x, y])
    name('SHOP WELD', [x, y])
    drawOwn(sheet, [x, y + 12 * scale])
    name('FIELD WELD', [x, y + 12 * scale])
    return
  }
  // Sloping pipe rises at 30 degrees: 20 across gives 11.5 up on either side of the middle, so the
  // dot at [x + half, y] is on the pipe in both cases.
  const [half, rise] = [20 * scale, style.legend === 'sloping' ? 20 * scale * Math.tan(Math.PI / 6) : 0]
  drawPipe(
    sheet,
    [
      [x, y + rise],
      [x + 2 * half, y - rise],
    ],
    style.pipe.width,
  )
  // `drawPipe` can leave the pen as wide as the pipe.
  plot.pen(style.line)
  drawDot(sheet, [x + half, y])
  name('SHOP WELD', [x + half, y])
}

function dimension(sheet: Sheet, [from, to]: Segment): void {
  const { plot, scale } = sheet
  const way = direction(from, to)
  // Extension lines run along another axis of the drawing.
  const out: Point = Math.abs(way[0]) < 0.1 ? [0.866, 0.5] : [0, 1]
  // The dimension line lies 34 from the pipe. The extension lines start 5 away from it and end 4
  // past the dimension line.
  const [a, b] = [ahead(from, out, 34 * scale), ahead(to, out, 34 * scale)]
  for (const end of [from, to]) plot.line([ahead(end, out, 5 * scale), ahead(end, out, 38 * scale)])
  const [cx, cy] = middle([a, b])
  const gap = 14 * scale
  plot.line([a, ahead([cx, cy], way, -gap)])
  plot.line([ahead([cx, cy], way, gap), b])
  // The arrows point outwards, to the extension lines, so the first one goes against the direction
  // of the leg.
  arrow(sheet, a, [-way[0], -way[1]])
  arrow(sheet, b, way)
  // Turns texts that would run to the left or straight down: a leg along [-1, 0] gets the angle 0
  // instead of 180, and one along [0, 1] gets -90.
  const turned = way[0] < -0.01 || (Math.abs(way[0]) < 0.01 && way[1] > 0) ? -1 : 1
  const angle = (Math.atan2(way[1] * turned, way[0] * turned) * 180) / Math.PI
  const text = String(Math.round(17 * distance(from, to)))
  const size = textSize(sheet)
  // A text is placed by its start, so it begins half its width before the middle, along its own
  // direction.
  plot.text(text, ahead([cx, cy], [way[0] * turned, way[1] * turned], -plot.widthOf(text, size) / 2), size, angle)
}

/** Sizes beside the pipe, and its numbers in the bill of materials. */
function noteSizes(sheet: Sheet, pipe: { line: Segment; size: number }[]): void {
  const { style } = sheet
  // In order of first appearance, the same order as in `drawTables`, so that position plus one is
  // the mark in the bill of materials.
  const sizes = [...new Set(pipe.map(({ size }) => size))]
  const long = pipe.filter(({ line }) => distance(...line) > 24 * sheet.scale)
  const byLength = pipe.toSorted((a, b) => distance(...b.line) - distance(...a.line))
  const longest = sizes.map(size => byLength.find(one => one.size === size)!)
  // One label on the first pipe, one on the longest pipe of each size, or one on every pipe longer
  // than 24 times the scale.
  for (const { line, size } of style.sizesAtChanges ? pipe.slice(0, 1) : style.sizesOnce ? longest : long) {
    const [from, to] = line
    // Size and mark point at different places, 0.4 and 0.65 along the pipe, so that their leaders
    // do not end on each other.
    const at = (t: number): Point => [from[0] + (to[0] - from[0]) * t, from[1] + (to[1] - from[1]) * t]
    label(sheet, at(0.4), style.sizes(size))
    if (style.marks !== 'none') label(sheet, at(0.65), String(sizes.indexOf(size) + 1), style.marks)
  }
}

/** Pressure gauges and the like: circles with letters over a number, on the pipe. */
function instruments(sheet: Sheet, pipe: { line: Segment }[]): void {
  const { plot } = sheet
  const size = textSize(sheet)
  for (const { line } of pipe.filter(({ line }) => distance(...line) > 60 * sheet.scale).slice(0, 3)) {
    const at = middle(line)
    // [0.6, -0.8] has length 1, so the circle is exactly 45 times the scale away, up and to the
    // right.
    const centre = ahead(at, [0.6, -0.8], 45 * sheet.scale)
    plot.circle(centre, 1.8 * size)
    plot.text('PI', [centre[0] - 0.5 * size, centre[1] - 0.2 * size], size)
    plot.text('7401', [centre[0] - plot.widthOf('7401', size) / 2, centre[1] + 0.9 * size], size)
    // Starts at the rim, one radius from the centre back towards the pipe, so the line stays out
    // of the letters.
    plot.line([ahead(centre, [-0.6, 0.8], 1.8 * size), at])
  }
}
