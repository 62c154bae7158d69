// The headings of many forms are white on a dark ground, which looks like a thick line: they become black on white.
import type { Box } from '../../common/drawn-page.ts'
import type { GreyPicture } from './page-picture.ts'

const DARK = 140
/** No letters would show on it that are darker. */
const BLACK = 60
/** In points: the ground of the narrowest heading. A lower one is a line. */
const [LEAST_WIDE, LEAST_HIGH] = [24, 7]
/** Of a row of the ground is left between bold letters. */
const BETWEEN = 0.2
/** Brings the specks of the ground to white with it. */
const LIGHTER = 1.25

export function withoutDarkGrounds(picture: GreyPicture): GreyPicture {
  const { width, height, scale } = picture
  const grey = picture.grey.slice()
  for (let y = 0; y < height; y++)
    for (let x = 0, from = 0; x <= width; x++) {
      if (x < width && grey[y * width + x]! < DARK) continue
      const foot = x - from >= LEAST_WIDE * scale ? footOf({ width, height, grey }, from, x, y) : y
      if (foot - y >= LEAST_HIGH * scale) {
        // The first row of a ground that lies not quite level is only a part of it.
        const below = (y + Math.round(scale)) * width
        const isGround = (at: number) =>
          at > 0 && at < width && Math.min(grey[below + at]!, grey[below + at + 1]!) < DARK
        while (isGround(from - 1)) from--
        while (isGround(x)) x++
        lighten(grey, width, [from, y, x, foot])
      }
      from = x + 1
    }
  return { ...picture, grey }
}

/** Where the ground ends that begins with a dark row. */
function footOf({ width, height, grey }: Omit<GreyPicture, 'scale'>, x0: number, x1: number, top: number): number {
  for (let y = top + 1; y < height; y++) {
    let dark = 0
    for (let x = x0; x < x1; x++) if (grey[y * width + x]! < DARK) dark++
    if (dark < BETWEEN * (x1 - x0)) return y
  }
  return height
}

/** Its upper and lower edge stay as lines of the table. */
function lighten(grey: Uint8Array, width: number, [x0, y0, x1, y1]: Box): void {
  const counts = new Uint32Array(256)
  for (let y = y0; y < y1; y++) for (let x = x0; x < x1; x++) counts[grey[y * width + x]!]!++
  const ground = counts.indexOf(Math.max(...counts.subarray(0, DARK)))
  const pixels = (from: number, to: number) => counts.subarray(from, to).reduce((sum, count) => sum + count, 0)
  const isWhiteOnDark = ground < BLACK || pixels((ground + 255) >> 1, 256) >= pixels(0, ground >> 1)
  const shades = Uint8Array.from(counts, (_, shade) =>
    Math.min(255, 255 * LIGHTER * (isWhiteOnDark ? (255 - shade) / (255 - ground) : shade / (ground || 1))),
  )
  for (let y = y0; y < y1; y++)
    for (let x = x0; x < x1; x++) {
      const at = y * width + x
      grey[at] = y === y0 || y === y1 - 1 ? 0 : shades[grey[at]!]!
    }
}
