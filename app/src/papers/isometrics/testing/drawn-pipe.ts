// Draws pipe in the manner of an office: as one wide line, however it is written, or as its two sides.
import type { Point, Segment } from '../../documents/common/drawn-page.ts'
import { ahead, cross, direction, distance, dot, segDist } from '../../documents/common/geometry.ts'
import type { HouseStyle } from './house-styles.ts'
import type { Plot } from './plot.ts'

/**
 * Only what pipes need. The larger sheet of drawn-sheet.ts fits it too, as types are compared by
 * their members.
 */
interface Sheet {
  plot: Plot
  style: HouseStyle
}

/**
 * A quarter turn that keeps the length: [1, 0] becomes [0, 1]. With a direction of length 1,
 * offsets along it are true distances.
 */
export const across = ([x, y]: Point): Point => [-y, x]

export const hasSides = ({ pipe }: HouseStyle): boolean => pipe.as === 'two lines'

export function drawPipe({ plot, style }: Sheet, [from, to]: Segment, width: number): void {
  // Pipes whose start rounds to an odd x are wider by `uneven`: with a width of 4 and 0.5 uneven,
  // x = 101 gives 4.5 and x = 102 gives 4.
  const w = width + (Math.round(from[0]) % 2) * (style.pipe.uneven ?? 0)
  const way = direction(from, to)
  const side = across(way)
  // In order around the pipe: 0 to 1 and 3 to 2 are its long sides, and 0 to 2 is the diagonal
  // that parts the two triangles below.
  const corners = [
    ahead(from, side, w / 2),
    ahead(to, side, w / 2),
    ahead(to, side, -w / 2),
    ahead(from, side, -w / 2),
  ] as const
  if (style.pipe.as === 'stroke') {
    plot.pen(w)
    plot.line([from, to])
  } else if (style.pipe.as === 'outline') plot.fill([...corners])
  else if (style.pipe.as === 'shaded') {
    // Like a cylinder in the light, strip by strip.
    const strips = [0.5, 0.7, 0.95, 0.8, 0.6]
    strips.forEach((grey, at) => {
      // The edges of a strip, measured from the centre line: with w = 10 the first strip runs from
      // -5 to -3.
      const [low, high] = [at, at + 1].map(edge => (edge / strips.length - 0.5) * w) as [number, number]
      plot.color(grey)
      plot.fill([ahead(from, side, low), ahead(to, side, low), ahead(to, side, high), ahead(from, side, high)])
    })
    // Back to black, for the two edges here and for all that is drawn later.
    plot.color(0)
    plot.pen(style.line)
    plot.line([corners[0], corners[1]])
    plot.line([corners[3], corners[2]])
  } else if (style.pipe.as === 'triangles') {
    plot.fill([corners[0], corners[1], corners[2]])
    plot.fill([corners[0], corners[2], corners[3]])
  } else if (style.pipe.as === 'many strokes') {
    plot.pen(style.line)
    // Strokes lie at most 0.8 of a line apart, so they overlap without gaps. With w = 5 and a line
    // of 0.5 there are 13, each 0.375 from the next. This counts on w being larger than the line,
    // as one stroke alone has no spacing.
    const strokes = Math.ceil((w - style.line) / (0.8 * style.line)) + 1
    for (let at = 0; at < strokes; at++) {
      // The outermost strokes stay half a line inside, so that the whole is exactly w wide.
      const off = (at / (strokes - 1) - 0.5) * (w - style.line)
      plot.line([ahead(from, side, off), ahead(to, side, off)])
    }
  } else {
    plot.pen(style.line)
    plot.line([corners[0], corners[1]])
    plot.line([corners[3], corners[2]])
    if (!style.centreLine) return
    const long = distance(from, to)
    // Dashes of 6 in every 9, the last one cut at the end of the pipe: a length of 20 gives 0 to
    // 6, 9 to 15 and 18 to 20.
    for (let at = 0; at < long; at += 9) plot.line([ahead(from, way, at), ahead(from, way, Math.min(at + 6, long))])
  }
}

/** Round, or with a corner. */
export function drawBend({ plot, style }: Sheet, [start, corner, end]: [Point, Point, Point], w: number): void {
  const [into, out] = [across(direction(start, corner)), across(direction(corner, end))]
  // Where the sides before and behind the corner meet.
  const bisector: Point = [into[0] + out[0], into[1] + out[1]]
  // The corner moves along the bisector until it is `off` away from both legs. For a right angle
  // with the bisector [1, 1] and off = 3 it moves by [3, 3]. A leg that turns straight back has no
  // such point.
  const side = (off: number): [Point, Point, Point] => [
    ahead(start, into, off),
    ahead(corner, bisector, (2 * off) / dot(bisector, bisector)),
    ahead(end, out, off),
  ]
  const sides = hasSides(style) ? [side(w / 2), side(-w / 2)] : [side(0)]
  plot.pen(hasSides(style) ? style.line : w)
  for (const line of sides) style.bends === 'round' ? plot.curve(...line) : plot.line(line)
}

/**
 * Only the first point of the line is tested, so a branch has to be given from its run outwards.
 * Lines that meet the run within 2 of its ends are continuations, not branches.
 */
export const isBranchOf = ([from]: Segment, run: Segment): boolean =>
  run.every(end => distance(end, from) > 2) && segDist(from, run).d < 0.1

/** A branch starts at the side of its run. */
export function fromSideOf(run: Segment, runWidth: number, [from, to]: Segment): Segment {
  // Half the width of the run is divided by the sine of the angle between them, as a slanting
  // branch has further to go to the side: with a width of 6 at 60 degrees it starts 3.46 along
  // instead of 3. The two must not be parallel.
  const way = direction(from, to)
  return [ahead(from, way, runWidth / 2 / Math.abs(cross(way, direction(...run)))), to]
}
