// Draws the texts that point at the pipe, each on free ground and with its leader.
import type { Point } from '../../documents/common/drawn-page.ts'
import { ahead, direction } from '../../documents/common/geometry.ts'
import { across } from './drawn-pipe.ts'
import type { Sheet } from './drawn-sheet.ts'
import type { HouseStyle } from './house-styles.ts'

/** A text with a leader to a point, and a frame where the office draws one. */
export function label(sheet: Sheet, to: Point, text: string, frame?: HouseStyle['marks']): void {
  const { plot, random, scale } = sheet
  const size = textSize(sheet)
  const width = plot.widthOf(text, size)
  // All 30 places are made before one is chosen, so every label takes 60 random numbers wherever
  // it ends up. Each place lies 20 to 40 times the scale from the point, plus one more for each
  // try, so later tries reach further out.
  const tries = Array.from({ length: 30 }, (_, at) => {
    const angle = random() * 2 * Math.PI
    const out: Point = [Math.cos(angle), Math.sin(angle)]
    return { out, start: ahead(to, out, (20 + 20 * random() + at) * scale) }
  })
  // Being far enough away in height or in width is enough. The distance is measured between the
  // starts of leaders, with the width of this text standing for that of the other.
  const isFree = (place: Point) =>
    sheet.texts.every(
      other => Math.abs(other[1] - place[1]) > 2.5 * size || Math.abs(other[0] - place[0]) > 2 * width + size,
    )
  // With no free place the first try is taken, even if it overlaps.
  const { out, start } = tries.find(one => isFree(one.start)) ?? tries[0]!
  sheet.texts.push(start)
  const room = frame && frame !== 'none' ? 0.9 * size : 0.35 * size
  // The leader meets the middle of the side that looks at the pipe.
  const isSide = Math.abs(out[0]) > 0.6
  // Half the width and height of the frame. Circles and diamonds go by the type size alone, so a
  // long text does not widen them.
  const half: Point = frame === 'circle' || frame === 'diamond' ? [size, size] : [width / 2 + room, 0.5 * size + room]
  // Moved outwards by half the frame, so that the start of the leader lies on its edge: from 100
  // with a half width of 15, the centre is at 115.
  const centre: Point = isSide
    ? [start[0] + Math.sign(out[0]) * half[0], start[1]]
    : [start[0], start[1] + Math.sign(out[1]) * half[1]]
  plot.text(text, [centre[0] - width / 2, centre[1] + 0.28 * size], size)
  plot.line([start, to])
  arrow(sheet, to, direction(start, to), sheet.style.leader)
  const [cx, cy] = centre
  const [w, h] = half
  if (frame === 'box')
    plot.line(
      [
        [cx - w, cy - h],
        [cx + w, cy - h],
        [cx + w, cy + h],
        [cx - w, cy + h],
      ],
      true,
    )
  if (frame === 'circle') plot.circle(centre, size)
  if (frame === 'diamond')
    plot.line(
      [
        [cx - w, cy],
        [cx, cy - h],
        [cx + w, cy],
        [cx, cy + h],
      ],
      true,
    )
}

/**
 * `way` is the direction in which the arrow points, so the barbs lie 6 behind the tip. Any style
 * but dot and filled gives two open strokes.
 */
export function arrow({ plot, style, scale }: Sheet, tip: Point, way: Point, as = style.arrow): void {
  const back = ahead(tip, way, -6 * scale)
  const barbs = [ahead(back, across(way), 1.2 * scale), ahead(back, across(way), -1.2 * scale)] as const
  if (as === 'dot') plot.circle(tip, 1.4 * scale, 'f')
  else if (as === 'filled') plot.fill([tip, ...barbs])
  else for (const barb of barbs) plot.line([barb, tip])
}

/**
 * Frames, row heights and gaps are multiples of this, so they grow together with the page.
 */
export const textSize = ({ scale, style }: Sheet): number => (style.text ?? 6.4) * scale
