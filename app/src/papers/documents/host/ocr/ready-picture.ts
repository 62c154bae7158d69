// Makes a scan ready to be read: its lines level, and without the rules of tables, which the OCR engine takes for letters.
import type { Box, Point } from '../../common/drawn-page.ts'
import { withoutDarkGrounds } from './dark-grounds.ts'
import { type GreyPicture, shadeAt } from './page-picture.ts'

export const levelPicture = (picture: GreyPicture): GreyPicture => withoutDarkGrounds(straightened(onWhite(picture)))

const DARK = 140
/** Of a thin line on a coarse scan. Between letters there is paper. */
const FAINT = 200
/** In points. No letter of a running text is as high, or as wide. */
const RULE = 24
/** Of a cell, in points. */
const SIDE = 7
/** A feeder takes paper in no more crookedly. */
const MOST_CROOKED = 6

/** Grey or yellowed paper becomes white, and its specks go with it. */
function onWhite(picture: GreyPicture): GreyPicture {
  const { grey } = picture
  const counts = new Uint32Array(256)
  for (let at = 0; at < grey.length; at++) counts[grey[at]!]!++
  const paper = counts.indexOf(Math.max(...counts.subarray(100)))
  const ink = darkest(counts, grey.length * INKED)
  const white = paper - (paper - ink) * 0.35
  const shades = Uint8Array.from(counts, (_, shade) =>
    Math.max(0, Math.min(255, (255 * (shade - ink)) / (white - ink || 1))),
  )
  const next = new Uint8Array(grey.length)
  for (let at = 0; at < grey.length; at++) next[at] = shades[grey[at]!]!
  return { ...picture, grey: next }
}

/** Of a page, even one with little text. */
const INKED = 0.003

function darkest(counts: Uint32Array, pixels: number): number {
  let [shade, seen] = [0, counts[0]!]
  while (seen < pixels) seen += counts[++shade]!
  return shade
}

function straightened(picture: GreyPicture): GreyPicture {
  const dots = darkDots(picture)
  const best = (from: number, to: number, step: number): number => {
    let found = { angle: 0, order: lineOrder(dots, 0) }
    for (let angle = from; angle <= to; angle += step) {
      const order = lineOrder(dots, angle)
      if (order > found.order) found = { angle, order }
    }
    return found.angle
  }
  const rough = best(-MOST_CROOKED, MOST_CROOKED, 0.5)
  const angle = best(rough - 0.5, rough + 0.5, 0.05)
  return Math.abs(angle) < 0.04 ? picture : rotated(picture, angle)
}

interface Dots {
  x: Int32Array
  y: Int32Array
  /** Bands of equal height across the page. */
  bands: number
}

const STEP = 4

function darkDots({ width, height, grey }: GreyPicture): Dots {
  const [x, y]: [number[], number[]] = [[], []]
  for (let row = 0; row < height; row += STEP)
    for (let column = 0; column < width; column += STEP)
      if (grey[row * width + column]! < DARK) {
        x.push(column)
        y.push(row)
      }
  return { x: Int32Array.from(x), y: Int32Array.from(y), bands: Math.ceil((height + width) / STEP) }
}

/** Greatest where the lines of text are level: then the dots crowd in few bands. */
function lineOrder({ x, y, bands }: Dots, angle: number): number {
  const slope = Math.tan((angle * Math.PI) / 180)
  const counts = new Int32Array(bands * 2)
  for (let at = 0; at < x.length; at++) counts[(bands / 2 + (y[at]! - x[at]! * slope) / STEP) | 0]!++
  return counts.reduce((sum, count) => sum + count * count, 0)
}

function rotated({ width, height, grey, scale }: GreyPicture, angle: number): GreyPicture {
  const [cos, sin] = [Math.cos((angle * Math.PI) / 180), Math.sin((angle * Math.PI) / 180)]
  const next = new Uint8Array(grey.length).fill(255)
  const [cx, cy] = [width / 2, height / 2]
  for (let y = 0; y < height; y++) {
    let fromX = cx - cx * cos - (y - cy) * sin
    let fromY = cy - cx * sin + (y - cy) * cos
    for (let x = 0; x < width; x++, fromX += cos, fromY += sin) {
      if (fromX < 0 || fromY < 0 || fromX >= width - 1 || fromY >= height - 1) continue
      next[y * width + x] = shadeAt(grey, width, fromX, fromY)
    }
  }
  return { width, height, grey: next, scale }
}

/** The picture without its long lines, and where they were, in pixels: a thick one is several beside each other. */
export function withoutRules({ width, height, grey, scale }: GreyPicture): { picture: GreyPicture; rules: Box[] } {
  const next = grey.slice()
  const rules: Box[] = []
  const placeOf = (dot: number): Point => [dot % width, Math.floor(dot / width)]
  const isWiped = (dot: number) => grey[dot]! < FAINT && next[dot] === 255
  /** The side of a cell in a single row is no higher than some letters, but ends at the lines above and below it. */
  const isSide = (first: number, last: number) => isWiped(first) && isWiped(last)
  /** Whitens the long dark runs of a row or column, with the grey at their sides. */
  const wipe = (start: number, step: number, length: number, aside: number) => {
    for (let from = 0, at = 0; at <= length; at++) {
      if (at < length && grey[start + at * step]! < FAINT) continue
      const [first, last] = [start + from * step, start + (at - 1) * step]
      if (at - from >= RULE * scale || (step > 1 && at - from >= SIDE * scale && isSide(first, last))) {
        rules.push([...placeOf(first), ...placeOf(last)])
        for (let dot = first; dot <= last; dot += step) next[dot - aside] = next[dot] = next[dot + aside] = 255
      }
      from = at + 1
    }
  }
  for (let y = 1; y < height - 1; y++) wipe(y * width, 1, width, width)
  for (let x = 1; x < width - 1; x++) wipe(x, width, height, 1)
  return { picture: { width, height, grey: next, scale }, rules }
}
