// Finds the phrases of a page: words that stand close on one line, such as the content of a cell.
import type { Box } from '../../common/drawn-page.ts'
import type { GreyPicture } from './page-picture.ts'
import { findModel } from './phrase-models.ts'
import { inkedPart, partOf } from './picture-part.ts'

/** Pixels for each point of the page. With fewer, small type is missed. */
const SCALE = 2.4
/** Of the picture's sides, for the model. */
const STEP = 32
/** How sure the model is that there is text: at the edge of a phrase, and on the whole. */
const [EDGE, SURE] = [0.3, 0.5]
/** Specks of a bad copy can look like as many. */
const MOST_PHRASES = 2000

interface Phrases {
  /** In pixels of the picture, from the top left. */
  phrases: Box[]
  /** Those written up or down the page, as the headings of narrow columns are. */
  upright: Box[]
  /** What is written across the level page, as rubber stamps and signatures are, in short pieces. */
  slanted: Box[]
}

export async function findPhrases(picture: GreyPicture): Promise<Phrases> {
  const { areas, onPage } = await findText(picture, SCALE)
  const [slanted, straight] = [areas.filter(isSlanted), areas.filter(area => area.isSure && !isSlanted(area))]
  const boxes = straight.map(({ box }) => box)
  return {
    phrases: onPage(joined(boxes.filter(box => !isUpright(box)))),
    upright: onPage(boxes.filter(isUpright)),
    slanted: onPage(slanted.flatMap(piecesOf)),
  }
}

/** Enough to see where text is and how it lies, in a quarter of the time. */
export async function findRoughly(picture: GreyPicture): Promise<Box[]> {
  const { areas, onPage } = await findText(picture, SCALE / 2)
  return onPage(areas.filter(({ isSure }) => isSure).map(({ box }) => box))
}

/** `onPage` puts boxes of the smaller picture around all of their letters on the page. */
async function findText(page: GreyPicture, scale: number): Promise<{ areas: Area[]; onPage(boxes: Box[]): Box[] }> {
  const inked = inkedPart(page)
  if (!inked) return { areas: [], onPage: boxes => boxes }
  const picture = partOf(page, inked)
  const small = shrunk(picture, Math.min(1, scale / picture.scale))
  const [width, height] = [small.width, small.height].map(side => Math.ceil(side / STEP) * STEP) as [number, number]
  const { values } = await findModel(coloured(small, width, height), width, height)
  const grow = picture.width / small.width
  return {
    areas: areasOf(values, width, height),
    onPage: boxes => boxes.map(box => widened(box).map((side, at) => side * grow + inked[at % 2]!) as Box),
  }
}

function shrunk({ width, height, grey, scale }: GreyPicture, factor: number): GreyPicture {
  const [w, h] = [Math.round(width * factor), Math.round(height * factor)]
  const sums = new Uint32Array(w * h)
  const counts = new Uint32Array(w * h)
  const columns = Uint32Array.from({ length: width }, (_, x) => Math.min(w - 1, Math.floor(x * factor)))
  for (let y = 0, at = 0; y < height; y++) {
    const row = Math.min(h - 1, Math.floor(y * factor)) * w
    for (let x = 0; x < width; x++, at++) {
      const to = row + columns[x]!
      sums[to]! += grey[at]!
      counts[to]!++
    }
  }
  const small = new Uint8Array(w * h)
  for (let at = 0; at < small.length; at++) small[at] = sums[at]! / counts[at]!
  return { width: w, height: h, grey: small, scale: scale * factor }
}

/** The mean and the deviation of the pictures from which the model learned. */
const CHANNELS = [
  [0.485, 0.229],
  [0.456, 0.224],
  [0.406, 0.225],
] as const

function coloured({ width, height, grey }: GreyPicture, fullWidth: number, fullHeight: number): Float32Array {
  const size = fullWidth * fullHeight
  const picture = new Float32Array(3 * size)
  for (const [channel, [mean, deviation]] of CHANNELS.entries()) {
    const shades = Float32Array.from({ length: 256 }, (_, shade) => (shade / 255 - mean) / deviation)
    picture.fill(shades[255]!, channel * size, (channel + 1) * size)
    for (let y = 0; y < height; y++)
      for (let x = 0; x < width; x++) picture[channel * size + y * fullWidth + x] = shades[grey[y * width + x]!]!
  }
  return picture
}

/** Of pixels that hang together. */
interface Area {
  box: Box
  /** How far its middle moves up or down the page for each pixel across it. */
  slope: number
  pixels: number
  isSure: boolean
}

function areasOf(map: Float32Array, width: number, height: number): Area[] {
  const seen = new Uint8Array(map.length)
  const found: Area[] = []
  for (let start = 0; start < map.length && found.length < MOST_PHRASES; start++) {
    if (seen[start] || map[start]! < EDGE) continue
    const open = [start]
    seen[start] = 1
    let [x0, y0, x1, y1, sum, count] = [width, height, 0, 0, 0, 0]
    let [sumX, sumY, sumXX, sumXY] = [0, 0, 0, 0]
    while (open.length > 0) {
      const at = open.pop()!
      const [x, y] = [at % width, Math.floor(at / width)]
      ;[x0, y0, x1, y1] = [Math.min(x0, x), Math.min(y0, y), Math.max(x1, x + 1), Math.max(y1, y + 1)]
      sum += map[at]!
      count++
      ;[sumX, sumY, sumXX, sumXY] = [sumX + x, sumY + y, sumXX + x * x, sumXY + x * y]
      for (const next of [x > 0 ? at - 1 : -1, x < width - 1 ? at + 1 : -1, at - width, at + width]) {
        if (next < 0 || next >= map.length || seen[next] || map[next]! < EDGE) continue
        seen[next] = 1
        open.push(next)
      }
    }
    const slope = (sumXY - (sumX * sumY) / count) / (sumXX - (sumX * sumX) / count)
    if (x1 - x0 > 2 && y1 - y0 > 2)
      found.push({ box: [x0, y0, x1, y1], slope, pixels: count, isSure: sum / count > SURE })
  }
  return found
}

/** Higher than a single sign is. */
const isUpright = ([x0, y0, x1, y1]: Box): boolean => y1 - y0 > Math.max(1.8 * (x1 - x0), 12 * SCALE)

const thicknessOf = ({ box: [x0, , x1], pixels }: Area): number => pixels / (x1 - x0)

/** Of a short word the slope says nothing: a tail or a power moves its middle, too. */
function isSlanted(area: Area): boolean {
  const [x0, , x1] = area.box
  const size = thicknessOf(area)
  return Math.abs(area.slope) > 0.08 && Math.abs(area.slope) * (x1 - x0) > size && x1 - x0 > 4 * size
}

/** Along its slope, each as long as high. */
function piecesOf(area: Area): Box[] {
  const [x0, y0, x1, y1] = area.box
  const size = thicknessOf(area)
  return Array.from({ length: Math.ceil((x1 - x0) / size) }, (_, at) => {
    const x = x0 + at * size
    const y = (y0 + y1) / 2 + area.slope * (x + size / 2 - (x0 + x1) / 2)
    return [x, y - size, x + size, y + size]
  })
}

/** In heights of the higher phrase: two that stand closer would both hold the letters between them once they are widened. */
const CLOSE = 1.2

function joined(boxes: Box[]): Box[] {
  const left = boxes.toSorted(([a], [b]) => a - b)
  const whole: Box[] = []
  for (const [x0, y0, x1, y1] of left) {
    const before = whole.find(box => {
      const heights = [box[3] - box[1], y1 - y0]
      const beside = Math.min(box[3], y1) - Math.max(box[1], y0)
      return x0 - box[2] < CLOSE * Math.max(...heights) && beside > Math.min(...heights) / 2
    })
    if (before)
      before.splice(0, 4, before[0], Math.min(before[1], y0), Math.max(before[2], x1), Math.max(before[3], y1))
    else whole.push([x0, y0, x1, y1])
  }
  return whole
}

/** The model marks the middle of the letters only. */
function widened([x0, y0, x1, y1]: Box): Box {
  const [width, height] = [x1 - x0, y1 - y0]
  const by = (1.5 * width * height) / (2 * (width + height))
  return [x0 - by, y0 - by, x1 + by, y1 + by]
}
