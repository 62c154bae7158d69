// A page without readable texts as a grey picture: all the scans that lie on it, wherever and however turned, and
// letters that a program drew as outlines, or a font. It needs no drawing surface.
import type { PDFPageProxy } from 'pdfjs-dist'
import type { DrawnPath } from '../../common/drawn-page.ts'
import { drawnOn } from '../drawn-on-page.ts'
import type { Matrix } from '../matrix.ts'
import { cornersOf, type PlacedPicture } from '../page-operators.ts'

/** One byte for each pixel, 0 is black. */
export interface GreyPicture {
  width: number
  height: number
  grey: Uint8Array
  /** Pixels for each point of the page. */
  scale: number
}

/** As the PDF library hands it over: one bit for each pixel, or three or four bytes. */
interface Bitmap {
  width: number
  height: number
  data: Uint8Array | Uint8ClampedArray
  kind?: number
}

interface Scan extends PlacedPicture {
  bitmap: Bitmap
}

/** Smaller type loses its points: ".18" becomes "18". */
const GOOD_DPI = 300
const MOST_ENLARGED = 2.5
/** Takes the engine twice as long, and gives it specks to read. */
const FINE_DPI = 580
/** Logos and signatures are smaller, in pixels. */
const LEAST_SIDE = 300
/** A page of text has more letters; fewer shapes are a drawing or a logo. */
const LEAST_OUTLINES = 100
/** In points. Larger shapes are grounds of cells. */
const LARGEST_LETTER = 40

/** Nothing for a page that has neither scans nor outlines worth reading. The letters of fonts are left out, or drawn. */
export async function pagePicture(page: PDFPageProxy, withLetters: boolean): Promise<GreyPicture | undefined> {
  const { width, height, transform } = page.getViewport({ scale: 1 })
  const { paths, pictures } = await drawnOn(page, transform as Matrix, withLetters)
  const scans = (await Promise.all(pictures.map(picture => scanOf(page, picture)))).filter(scan => scan !== undefined)
  const outlines = paths.filter(
    ({ fill, bbox: [x0, y0, x1, y1] }) => fill && x1 - x0 < LARGEST_LETTER && y1 - y0 < LARGEST_LETTER,
  )
  if (scans.length === 0 && outlines.length < LEAST_OUTLINES) return undefined
  const scale = Math.max(...scans.map(goodScale), scans.length === 0 ? GOOD_DPI / 72 : 0)
  const picture = blank(Math.round(width * scale), Math.round(height * scale), scale)
  for (const scan of scans) lay(picture, scan)
  ink(picture, outlines)
  return picture
}

const blank = (width: number, height: number, scale: number): GreyPicture => ({
  width,
  height,
  scale,
  grey: new Uint8Array(width * height).fill(255),
})

/** Pixels for each point: those of the scan, more where it is coarse, and half of them where it is very fine. */
function goodScale({ bitmap, matrix: [a, b] }: Scan): number {
  let dpi = (bitmap.width / Math.hypot(a, b)) * 72
  while (dpi > FINE_DPI) dpi /= 2
  return (dpi * (dpi < 280 ? Math.min(MOST_ENLARGED, GOOD_DPI / dpi) : 1)) / 72
}

async function scanOf(page: PDFPageProxy, picture: PlacedPicture): Promise<Scan | undefined> {
  const { source } = picture
  const name = typeof source === 'string' ? source : source.data
  const bitmap = typeof name === 'string' ? await kept(page, name) : (source as Bitmap)
  const isLarge = bitmap?.data && Math.max(bitmap.width, bitmap.height) > LEAST_SIDE
  return isLarge ? { ...picture, bitmap } : undefined
}

const kept = (page: PDFPageProxy, name: string): Promise<Bitmap | null> =>
  new Promise(resolve => (name.startsWith('g_') ? page.commonObjs : page.objs).get(name, resolve))

function lay({ width, height, grey, scale }: GreyPicture, scan: Scan): void {
  const { bitmap, matrix } = scan
  const [a, b, c, d, e, f] = matrix
  const source = greyOf(bitmap)
  const [w, h] = [bitmap.width, bitmap.height]
  const size = a * d - b * c
  if (!size) return
  // How far one pixel of the page goes in the scan.
  const [ux, uy] = [(d / size / scale) * w, (b / size / scale) * h]
  const [vx, vy] = [(-c / size / scale) * w, (-a / size / scale) * h]
  const corners = cornersOf(scan)
  const [x0, x1] = range(
    corners.map(([x]) => x * scale),
    width,
  )
  const [y0, y1] = range(
    corners.map(([, y]) => y * scale),
    height,
  )
  for (let y = y0; y < y1; y++) {
    // The middle of the pixel, as pixels of the scan count from their middles.
    const [px, py] = [x0 + 0.5 - e * scale, y + 0.5 - f * scale]
    let sx = px * ux + py * vx - 0.5
    let sy = h + px * uy + py * vy - 0.5
    for (let x = x0; x < x1; x++, sx += ux, sy += uy) {
      if (sx < -0.5 || sy < -0.5 || sx > w - 0.5 || sy > h - 0.5) continue
      grey[y * width + x] = shadeAt(
        source,
        w,
        Math.min(Math.max(0, sx), w - 1.001),
        Math.min(Math.max(0, sy), h - 1.001),
      )
    }
  }
}

/** Between pixels: mixed from the four around the place. */
export function shadeAt(grey: Uint8Array, width: number, x: number, y: number): number {
  const [column, row] = [x | 0, y | 0]
  const [right, down] = [x - column, y - row]
  const at = row * width + column
  const upper = grey[at]! * (1 - right) + grey[at + 1]! * right
  const lower = grey[at + width]! * (1 - right) + grey[at + width + 1]! * right
  return upper * (1 - down) + lower * down
}

function range(edges: readonly number[], most: number): [from: number, to: number] {
  return [Math.max(0, Math.floor(Math.min(...edges))), Math.min(most, Math.ceil(Math.max(...edges)))]
}

const RGBA = 3

function greyOf({ width, height, data, kind = 1 }: Bitmap): Uint8Array {
  // One more row and pixel, as the last ones are mixed with their neighbours, too.
  const grey = new Uint8Array(width * (height + 1) + 1)
  if (kind === 1) {
    const bytes = (width + 7) >> 3
    for (let y = 0; y < height; y++)
      for (let x = 0; x < width; x++) grey[y * width + x] = data[y * bytes + (x >> 3)]! & (0x80 >> (x & 7)) ? 255 : 0
    return grey
  }
  const step = kind === RGBA ? 4 : 3
  for (let at = 0, from = 0; at < width * height; at++, from += step)
    grey[at] = (77 * data[from]! + 150 * data[from + 1]! + 29 * data[from + 2]!) >> 8
  return grey
}

/** Fills the outlines: a pixel is black where the lines to its left go around it. */
function ink({ width, height, grey, scale }: GreyPicture, outlines: readonly DrawnPath[]): void {
  if (outlines.length === 0) return
  const turns = new Int8Array(width * height)
  for (const { segs } of outlines)
    for (const [[ax, ay], [bx, by]] of segs) {
      const way = ay < by ? 1 : -1
      const [top, foot] = way > 0 ? [ay, by] : [by, ay]
      const from = Math.max(0, Math.ceil(top * scale - 0.5))
      const to = Math.min(height, Math.ceil(foot * scale - 0.5))
      for (let y = from; y < to; y++) {
        const x = ax + ((bx - ax) * ((y + 0.5) / scale - ay)) / (by - ay)
        const at = Math.max(0, Math.round(x * scale))
        if (at < width) turns[y * width + at]! += way
      }
    }
  for (let y = 0; y < height; y++)
    for (let x = 0, around = 0; x < width; x++) {
      around += turns[y * width + x]!
      if (around !== 0) grey[y * width + x] = 0
    }
}
