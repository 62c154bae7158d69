// A page without a text layer as a grey picture: all the scans that lie on it, wherever and however turned, and
// letters that a program drew as outlines. It needs no drawing surface.
import type { PDFPageProxy } from 'pdfjs-dist'
import { lib } from '../../isometrics/host/open-pdf.ts'
import { type Matrix, readOperators } from '../../isometrics/host/page-operators.ts'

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

interface Placed {
  bitmap: Bitmap
  /** From the unit square, whose y grows up, to points of the page as seen. */
  matrix: Matrix
}

/** Smaller type loses its points: ".18" becomes "18". */
const GOOD_DPI = 300
const MOST_ENLARGED = 2.5
/** Logos and signatures are smaller, in pixels. */
const LEAST_SIDE = 300

/** Nothing for a page that has neither scans nor outlines worth reading. */
export async function pagePicture(page: PDFPageProxy): Promise<GreyPicture | undefined> {
  const { AnnotationMode } = await lib()
  const { width, height, transform } = page.getViewport({ scale: 1 })
  const operators = await page.getOperatorList({ annotationMode: AnnotationMode.DISABLE })
  const scans = await placedScans(page, operators, transform as Matrix)
  const outlines = await letterOutlines(operators, transform as Matrix)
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

/** Pixels for each point: those of the scan, or more where it is coarse. */
function goodScale({ bitmap, matrix: [a, b] }: Placed): number {
  const dpi = (bitmap.width / Math.hypot(a, b)) * 72
  return (dpi * (dpi < 280 ? Math.min(MOST_ENLARGED, GOOD_DPI / dpi) : 1)) / 72
}

type Operators = Awaited<ReturnType<PDFPageProxy['getOperatorList']>>

async function placedScans(page: PDFPageProxy, { fnArray, argsArray }: Operators, view: Matrix): Promise<Placed[]> {
  const { OPS, Util } = await lib()
  const found: { matrix: Matrix; bitmap: Promise<Bitmap | null> | Bitmap }[] = []
  const saved: Matrix[] = []
  let matrix = view
  const transform = (inner: Matrix) => {
    matrix = Util.transform(matrix, inner) as Matrix
  }
  const named = (id: string) =>
    new Promise<Bitmap | null>(resolve => (id.startsWith('g_') ? page.commonObjs : page.objs).get(id, resolve))
  fnArray.forEach((operator, at) => {
    const given = argsArray[at] ?? []
    if (operator === OPS.save) saved.push(matrix)
    else if (operator === OPS.restore || operator === OPS.paintFormXObjectEnd) matrix = saved.pop() ?? matrix
    else if (operator === OPS.transform) transform(given as Matrix)
    else if (operator === OPS.paintFormXObjectBegin) {
      saved.push(matrix)
      if (given[0]) transform(given[0])
    } else if (operator === OPS.paintImageXObject) found.push({ matrix, bitmap: named(given[0]) })
    else if (operator === OPS.paintInlineImageXObject) found.push({ matrix, bitmap: given[0] })
    // A fax is often a mask.
    else if (operator === OPS.paintImageMaskXObject)
      found.push({ matrix, bitmap: given[0].data?.length ? given[0] : named(given[0].data) })
  })
  const placed = await Promise.all(found.map(async ({ matrix, bitmap }) => ({ matrix, bitmap: await bitmap })))
  return placed.filter(
    (scan): scan is Placed =>
      Boolean(scan.bitmap?.data) && Math.max(scan.bitmap!.width, scan.bitmap!.height) > LEAST_SIDE,
  )
}

function lay({ width, height, grey, scale }: GreyPicture, { bitmap, matrix: [a, b, c, d, e, f] }: Placed): void {
  const source = greyOf(bitmap)
  const [w, h] = [bitmap.width, bitmap.height]
  const size = a * d - b * c
  if (!size) return
  // How far one pixel of the page goes in the scan.
  const [ux, uy] = [(d / size / scale) * w, (b / size / scale) * h]
  const [vx, vy] = [(-c / size / scale) * w, (-a / size / scale) * h]
  const corners = [
    [e, f],
    [e + a, f + b],
    [e + c, f + d],
    [e + a + c, f + b + d],
  ] as const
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

type Outline = ReturnType<typeof readOperators>['paths'][number]

/** A page of text has more letters; fewer shapes are a drawing or a logo. */
const LEAST_OUTLINES = 100
/** In points. Larger shapes are grounds of cells. */
const LARGEST_LETTER = 40

async function letterOutlines(operators: Operators, view: Matrix): Promise<Outline[]> {
  const { OPS } = await lib()
  const { paths } = readOperators(operators, OPS, { view, isVisible: () => true, fontScale: () => 0.001 })
  return paths.filter(
    ({ fill, bbox: [x0, y0, x1, y1] }) => fill && x1 - x0 < LARGEST_LETTER && y1 - y0 < LARGEST_LETTER,
  )
}

/** Fills the outlines: a pixel is black where the lines to its left go around it. */
function ink({ width, height, grey, scale }: GreyPicture, outlines: readonly Outline[]): void {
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
