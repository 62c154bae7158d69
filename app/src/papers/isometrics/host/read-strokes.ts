// Reads texts that are drawn as lines: each is drawn large into one picture, which the text recognition reads.
import type * as Tesseract from 'tesseract.js'
import type { Segment, TextPiece } from '../../documents/common/drawn-page.ts'
import type { StrokeText } from '../common/stroke-texts.ts'

/** Pixels: height of the letters, width of the pen, and the room between texts. */
const LETTERS = 36
const PEN = 4
const ROOM = 24
/** Height of capital letters, in type sizes. */
const CAPITALS = 0.72

export async function readStrokes(texts: StrokeText[]): Promise<TextPiece[]> {
  const placed = placeTexts(texts)
  if (!placed.length) return []
  // Few drawings need it.
  const { PSM } = await import('tesseract.js')
  const { pictureFile, startReader } = await import('../../documents/host/ocr-engine.ts')
  const reader = await startReader()
  try {
    await reader.setParameters({ tessedit_pageseg_mode: PSM.SINGLE_COLUMN })
    const { width, height, grey } = pictureOf(placed)
    const page = await reader.recognize(pictureFile(width, height, grey), {}, { text: false, blocks: true })
    const lines = (page.data.blocks ?? []).flatMap(({ paragraphs }) => paragraphs.flatMap(one => one.lines))
    return lines.flatMap(({ bbox, words }) => {
      const middle = (bbox.y0 + bbox.y1) / 2
      const text = placed.find(({ top }) => middle > top - ROOM / 2 && middle < top + LETTERS + ROOM / 2)
      return text && words.length ? [pieceOf(words, text)] : []
    })
  } finally {
    await reader.terminate()
  }
}

interface Placed extends StrokeText {
  /** Pixels from the top of the picture. */
  top: number
  scale: number
}

/** One under the other. */
function placeTexts(texts: StrokeText[]): Placed[] {
  return texts.map((text, at) => ({
    ...text,
    top: ROOM + at * (LETTERS + ROOM),
    scale: LETTERS / (text.box[3] - text.box[1]),
  }))
}

type Word = Pick<Tesseract.Word, 'symbols'>

/** Pixels. A plotter's letters have equal room, so that a narrow one stands farther from the next, but not this far. */
const BLANK = 0.8 * LETTERS

/** One text again, with a blank between its words. The recognition takes 1 1/2 for one word, and drops its blank. */
function pieceOf(words: Word[], { box, scale }: Placed): TextPiece {
  const [left, top, , bottom] = box
  const letters = words.flatMap(({ symbols }) =>
    symbols.map(({ text, bbox: { x0, x1 } }, at) => ({ text: text.replace(/[–—]/g, '-'), from: x0, to: x1, at })),
  )
  const start = letters[0]!.from
  const chars = letters.flatMap((letter, i) => {
    const before = letters[i - 1]
    const isApart = before && (letter.at === 0 || letter.from - before.to > BLANK)
    return isApart ? [{ text: ' ', from: before.to, to: letter.from }, letter] : [letter]
  })
  return {
    base: [left + (start - ROOM) / scale, bottom],
    dir: [1, 0],
    size: (bottom - top) / CAPITALS,
    chars: chars.map(({ text, from, to }) => ({ text, from: (from - start) / scale, to: (to - start) / scale })),
  }
}

function pictureOf(placed: Placed[]): { width: number; height: number; grey: Uint8Array } {
  const width = Math.ceil(Math.max(...placed.map(({ box, scale }) => (box[2] - box[0]) * scale))) + 2 * ROOM
  const height = placed.at(-1)!.top + LETTERS + ROOM
  const grey = new Uint8Array(width * height).fill(255)
  for (const { lines, box, top, scale } of placed) {
    for (const line of lines) {
      const [from, to] = line.map(([x, y]) => [(x - box[0]) * scale + ROOM, (y - box[1]) * scale + top]) as Segment
      const steps = Math.ceil(Math.hypot(to[0] - from[0], to[1] - from[1])) + 1
      for (let step = 0; step <= steps; step++) {
        const x = Math.round(from[0] + ((to[0] - from[0]) * step) / steps)
        const y = Math.round(from[1] + ((to[1] - from[1]) * step) / steps)
        for (let dy = -PEN / 2; dy < PEN / 2; dy++)
          grey.fill(0, (y + dy) * width + x - PEN / 2, (y + dy) * width + x + PEN / 2)
      }
    }
  }
  return { width, height, grey }
}
