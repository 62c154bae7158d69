// Draws the welds of a sheet in the manner of an office: dots, crosses, flags, or numbers alone.
import type { Point } from '../../documents/common/drawn-page.ts'
import { ahead } from '../../documents/common/geometry.ts'
import { label, textSize } from './drawn-labels.ts'
import { across } from './drawn-pipe.ts'
import type { Sheet } from './drawn-sheet.ts'
import type { HouseStyle } from './house-styles.ts'
import type { KnownJoint } from './pipe-route.ts'

/**
 * Marks a joint in the shape that the style asks for. `way` matters only for the bar, which stands
 * across the pipe. Shapes that change the pen put the thin one back, since callers go on drawing
 * with it.
 */
export function drawDot(sheet: Sheet, at: Point, way: Point = [1, 0]): void {
  const { plot, style, scale } = sheet
  const r = (style.dot.size * scale) / 2
  // Points on a circle of radius r; `size` in the style is the diameter.
  const ring = (corners: number) =>
    Array.from({ length: corners }, (_, i) =>
      ahead(at, [Math.cos((2 * Math.PI * i) / corners), Math.sin((2 * Math.PI * i) / corners)], r),
    )
  if (style.dot.as === 'bar') plot.line([ahead(at, across(way), r), ahead(at, across(way), -r)])
  else if (style.dot.as === 'cross') drawCross(sheet, at, r)
  else if (style.dot.as === 'ring') drawRing(sheet, at)
  else if (style.dot.as === 'circle') plot.circle(at, r, 'f')
  else if (style.dot.as === 'polygon') plot.fill(ring(10))
  else if (style.dot.as === 'triangles') {
    // A disc cut like a cake into 12 triangles; the remainder lets the last one close with the
    // first point.
    const rim = ring(12)
    rim.forEach((point, i) => {
      plot.fill([at, point, rim[(i + 1) % rim.length]!])
    })
  } else if (style.dot.as === 'thick ring') {
    // A pen as wide as r on a circle of radius r / 2 covers everything from the centre to r: with
    // r = 4 the circle of radius 2 is inked from 0 to 4.
    plot.pen(r)
    plot.circle(at, r / 2)
    plot.pen(style.line)
  } else if (style.dot.as === 'pen') {
    // A line without length shows nothing but its caps, so this mark depends on the line caps of
    // the plot.
    plot.pen(2 * r)
    plot.line([at, at])
    plot.pen(style.line)
  } else {
    plot.line(ring(8), true)
    // Fills the outline with level lines closer together than they are thick. Each is a chord of
    // the circle: with r = 5 and y = -3 it reaches 4 to either side.
    for (let y = -r; y <= r; y += 0.7 * style.line) {
      const half = Math.sqrt(r * r - y * y)
      plot.line([
        [at[0] - half, at[1] + y],
        [at[0] + half, at[1] + y],
      ])
    }
  }
}

/** Whether field welds have a mark of their own in place of the dot. */
export const hasOwn = ({ field }: HouseStyle): boolean => ['open', 'square', 'diamond'].includes(field)

/**
 * Expects one of the fields that `hasOwn` accepts. The diamond is 1.2 times as wide as the dot and
 * filled; the square and the ring are empty inside.
 */
export function drawOwn(sheet: Sheet, [x, y]: Point): void {
  const { plot, style, scale } = sheet
  const r = (style.dot.size * scale) / 2
  const corners: Point[] =
    style.field === 'square'
      ? [
          [x - r, y - r],
          [x + r, y - r],
          [x + r, y + r],
          [x - r, y + r],
        ]
      : [
          [x, y - 1.2 * r],
          [x + 1.2 * r, y],
          [x, y + 1.2 * r],
          [x - 1.2 * r, y],
        ]
  if (style.field === 'open') drawRing(sheet, [x, y])
  else if (style.field === 'diamond') plot.fill(corners)
  else {
    // White first, to cover the pipe below, then the outline in black. It works only if the pipe
    // is already drawn.
    plot.color(1)
    plot.fill(corners)
    plot.color(0)
    plot.line(corners, true)
  }
}

/** White inside, so that the pipe does not show. */
function drawRing({ plot, style, scale }: Sheet, at: Point): void {
  plot.color(1)
  plot.circle(at, (style.dot.size * scale) / 2, 'B')
  // Later texts and fills count on black.
  plot.color(0)
}

/**
 * Counts from 11: the first joint, at index 0, is 11, or W11 with the prefix W.
 */
export const numberOf = ({ numberPrefix = '' }: HouseStyle, at: number): string => numberPrefix + (at + 11)

export function drawNumber(sheet: Sheet, at: Point, number: string): void {
  const { plot } = sheet
  // Serves both as the type size and as the radius of the white disc, which hides the pipe behind
  // the number.
  const size = 0.8 * textSize(sheet)
  plot.color(1)
  plot.circle(at, size, 'B')
  plot.color(0)
  plot.text(number, [at[0] - plot.widthOf(number, size) / 2, at[1] + 0.3 * size], size)
}

function drawCross({ plot }: Sheet, [x, y]: Point, r: number): void {
  // One diagonal for each sign. The cross keeps to the axes of the page, whichever way the pipe
  // runs.
  for (const way of [1, -1])
    plot.line([
      [x - r, y - way * r],
      [x + r, y + way * r],
    ])
}

/**
 * Adds the sign of a field weld over what already marks the joint. A field that names none of the
 * shapes is written as a label with the tag behind it, except FW, which stands alone.
 */
export function drawField(sheet: Sheet, { x, y }: KnownJoint, tag: number): void {
  const { plot, style, scale } = sheet
  // Built from the whole size of the dot, not half of it, so r is 3.2 times the radius of the dot
  // and the sign stands out around it.
  const r = 1.6 * style.dot.size * scale
  if (style.field === 'flag') {
    // The pole goes up from the weld, as y grows downwards; the pennant takes its top 0.8 r and
    // points to the right.
    const top: Point = [x, y - 3 * r]
    plot.line([[x, y], top])
    plot.fill([top, [x + 2 * r, y - 2.6 * r], [x, y - 2.2 * r]])
  } else if (style.field === 'cross' || style.field === 'bare cross') {
    // Both crosses look the same here; `drawnSheet` leaves out the dot below the bare one.
    drawCross(sheet, [x, y], r)
  } else if (style.field === 'box') {
    const [left, top, right, foot] = [x - 0.7 * r, y - 0.7 * r, x + 0.7 * r, y + 0.7 * r]
    plot.line(
      [
        [left, top],
        [right, top],
        [right, foot],
        [left, foot],
      ],
      true,
    )
  } else if (style.field === 'ring') plot.circle([x, y], r)
  else label(sheet, [x, y], style.field === 'FW' ? 'FW' : `${style.field}${tag}`)
}
