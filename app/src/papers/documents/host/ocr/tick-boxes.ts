// Finds the boxes of a form that are ticked or left open. The engines read them as letters, or not at all.
import type { GreyPicture } from './page-picture.ts'
import type { Word } from './recognise.ts'

/** In points. */
const [SMALLEST, LARGEST] = [5.5, 16]
const DARK = 175
/** Of a side that is drawn thinly, on a coarse scan. */
const FAINT = 220
/** Of a side, which a tick or a speck may break. No letter has four such sides. */
const DRAWN = 0.85
/** Of the room within the box. */
const TICKED = 0.06

/** The picture comes back without them. */
export function takeTickBoxes(picture: GreyPicture): { picture: GreyPicture; boxes: Word[] } {
  const { width, height, scale } = picture
  const grey = picture.grey.slice()
  const boxes: Word[] = []
  for (let y = 1; y < height - SMALLEST * scale; y++)
    for (let x = 1, from = 1; x < width; x++) {
      if (grey[y * width + x]! < FAINT) continue
      const side = x - from
      const foot = side >= SMALLEST * scale && side <= LARGEST * scale && footOf({ width, height, grey }, from, x, y)
      if (foot) {
        const text = isTicked({ width, grey }, from, x, y, foot) ? '☒' : '☐'
        boxes.push({ text, bbox: { x0: from, y0: y, x1: x, y1: foot } })
        // With the grey at its edges.
        const edge = Math.ceil(scale / 2)
        for (let row = y - edge; row < Math.min(height, foot + edge); row++)
          if (row >= 0) grey.fill(255, row * width + Math.max(0, from - edge), row * width + Math.min(width, x + edge))
      }
      from = x + 1
    }
  return { picture: { ...picture, grey }, boxes }
}

type Grey = Pick<GreyPicture, 'width' | 'height' | 'grey'>

/** Where the box ends whose upper side this is; nothing when it is none. */
function footOf({ width, height, grey }: Grey, x0: number, x1: number, top: number): number | undefined {
  const side = x1 - x0
  /** Whether most rows have ink in these columns. */
  const isDrawn = (from: number, to: number, y0: number, y1: number, most: number, shade = DARK) => {
    let drawn = 0
    for (let y = y0; y < y1; y++) {
      let x = from
      while (x < to && grey[y * width + x]! >= shade) x++
      if (x < to) drawn++
    }
    return drawn > most * (y1 - y0)
  }
  const isCrowded = (y0: number, y1: number) => {
    let inked = 0
    for (let x = x0; x < x1; x++) {
      let y = Math.max(0, y0)
      while (y < Math.min(height, y1) && grey[y * width + x]! >= DARK) y++
      if (y < Math.min(height, y1)) inked++
    }
    return inked > side / 2
  }
  const isBox = (foot: number) => {
    // Where round letters reach out.
    const third = Math.round((foot - top) / 3)
    const bulges = [x0 - 2, x1 + 1].some(x => isDrawn(x, x + 1, top + third, foot - third, 0.4))
    const inside = Math.round(0.22 * side)
    const isBold = [x0 + inside, x1 - inside].some(x => isDrawn(x, x + 1, top, foot, 0.75))
    // An "N" that is written up the page looks like a box, but another letter stands right above or below it.
    const near = Math.round(0.45 * side)
    const isLetter = [top - near, foot + 3].some(y => isCrowded(y, y + near - 3))
    return !bulges && !isBold && !isLetter && [x0, x1 - 3].every(x => isDrawn(x, x + 3, top, foot, DRAWN, FAINT))
  }
  for (let foot = Math.min(height - 1, Math.round(top + 1.2 * side)); foot > top + 0.8 * side; foot--) {
    let drawn = 0
    for (let x = x0; x < x1; x++) if (grey[foot * width + x]! < FAINT) drawn++
    if (drawn > DRAWN * side) return isBox(foot) ? foot + 1 : undefined
  }
  return undefined
}

function isTicked({ width, grey }: Omit<Grey, 'height'>, x0: number, x1: number, y0: number, y1: number): boolean {
  const edge = Math.ceil((x1 - x0) * 0.22)
  let [dark, all] = [0, 0]
  for (let y = y0 + edge; y < y1 - edge; y++)
    for (let x = x0 + edge; x < x1 - edge; x++) {
      if (grey[y * width + x]! < DARK) dark++
      all++
    }
  return dark > TICKED * all
}
