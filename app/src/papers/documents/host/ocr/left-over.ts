// Finds what stands alone in its cell and was missed: a cross under "Rej.", a figure or a dash. The engine looks for
// words, and a single sign is often none to it.
import type { Box } from '../../common/drawn-page.ts'
import type { GreyPicture } from './page-picture.ts'

const DARK = 130
/** Holds the strokes of a signature together. */
const PALE = 180
/** In points. */
const [LEAST_HIGH, MOST_HIGH, MOST_WIDE] = [3.5, 16, 16]
/** A dash is as wide at least, and no higher than a point. */
const DASH = 2
/** A page with more is worn: those are specks. */
const MOST = 150

/** Boxes around single signs outside of the given phrases, with room on all sides as phrases have it; none of a worn page. */
export function leftOver({ width, height, grey, scale }: GreyPicture, phrases: readonly Box[]): Box[] | undefined {
  const seen = new Uint8Array(width * height)
  for (const [x0, y0, x1, y1] of phrases)
    for (let y = Math.max(0, Math.floor(y0)); y < Math.min(height, y1); y++)
      seen.fill(1, y * width + Math.max(0, Math.floor(x0)), y * width + Math.min(width, Math.ceil(x1)))
  const found: Box[] = []
  for (let start = 0; start < grey.length; start++) {
    if (seen[start] || grey[start]! >= DARK) continue
    const { box, isPart } = inkFrom(start, { width, height, grey }, seen)
    if (isPart) continue
    const [wide, high] = [(box[2] - box[0]) / scale, (box[3] - box[1]) / scale]
    const isSign = high > LEAST_HIGH && high < MOST_HIGH && wide < MOST_WIDE
    const isDash = wide > DASH && wide < MOST_WIDE && high < wide / 2
    if (isSign || isDash) found.push(box)
  }
  return found.length > MOST ? undefined : found.map(box => withRoom(box, scale))
}

/** All pixels that hang together with the first; `isPart`: of a letter that reaches out of its phrase. */
function inkFrom(
  start: number,
  { width, height, grey }: Omit<GreyPicture, 'scale'>,
  seen: Uint8Array,
): { box: Box; isPart: boolean } {
  let isPart = false
  const box: Box = [width, height, 0, 0]
  const open = [start]
  seen[start] = 2
  while (open.length > 0) {
    const at = open.pop()!
    const [x, y] = [at % width, Math.floor(at / width)]
    box[0] = Math.min(box[0], x)
    box[1] = Math.min(box[1], y)
    box[2] = Math.max(box[2], x + 1)
    box[3] = Math.max(box[3], y + 1)
    for (const row of [y - 1, y, y + 1])
      for (const column of [x - 1, x, x + 1]) {
        const next = row * width + column
        if (row < 0 || row >= height || column < 0 || column >= width || grey[next]! >= PALE) continue
        if (seen[next] === 1) isPart = true
        if (seen[next]) continue
        seen[next] = 2
        open.push(next)
      }
  }
  return { box, isPart }
}

/** Of a line of text around the sign; a dash stands in the middle of one. */
function withRoom([x0, y0, x1, y1]: Box, scale: number): Box {
  const high = Math.max(y1 - y0, USUAL * scale)
  const [middle, beside] = [(y0 + y1) / 2, 0.25 * high]
  return [x0 - beside, middle - 0.75 * high, x1 + beside, middle + 0.75 * high]
}

/** The height of usual figures, in points. */
const USUAL = 6
