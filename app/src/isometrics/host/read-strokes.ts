// Reads texts that are drawn as lines: each is drawn large into one picture, which the text recognition reads.
import { dirname } from 'node:path'
import { fileURLToPath } from 'node:url'
import type * as Tesseract from 'tesseract.js'
import type { Segment } from '../common/drawn-page.ts'
import type { StrokeText } from '../common/stroke-texts.ts'
import type { TextPiece } from '../common/text-lines.ts'

/** Pixels: height of the letters, width of the pen, and the room between texts. */
const LETTERS = 36
/**
 * Half the pen goes to each side of a point, so an even number keeps the pixel offsets whole.
 */
const PEN = 4
const ROOM = 24
/** Height of capital letters, in type sizes. */
const CAPITALS = 0.72

/**
 * The recognition knows nothing of the texts: each line it finds is matched to its text by height
 * in the picture alone. A text in which no words are found is missing from the answer.
 */
export async function readStrokes(texts: StrokeText[]): Promise<TextPiece[]> {
  const placed = placeTexts(texts)
  // `pictureOf` needs at least one text for its width and height, and no worker is started for
  // nothing.
  if (!placed.length) return []
  const { createWorker, OEM, PSM } = await import('tesseract.js')
  const data = dirname(fileURLToPath(import.meta.resolve('@tesseract.js-data/eng/package.json')))
  // A rejected `createWorker` and an error given to `errorHandler` both end the wait here. Once
  // the promise is settled, later errors change nothing in it.
  const worker = await new Promise<Awaited<ReturnType<typeof createWorker>>>((resolve, errorHandler) => {
    const options = { langPath: `${data}/4.0.0_best_int`, cacheMethod: 'none', errorHandler }
    createWorker('eng', OEM.LSTM_ONLY, options).then(resolve, errorHandler)
  })
  try {
    await worker.setParameters({
      tessedit_pageseg_mode: PSM.SINGLE_COLUMN,
      preserve_interword_spaces: '1',
      user_defined_dpi: '300',
    })
    const page = await worker.recognize(pictureOf(placed), {}, { text: false, blocks: true })
    const lines = (page.data.blocks ?? []).flatMap(({ paragraphs }) => paragraphs.flatMap(one => one.lines))
    return lines.flatMap(({ bbox, words }) => {
      // Each text owns its letters and half the room above and below. The first has its top at 24
      // and takes middles from 12 to 72, the second at 84 takes 72 to 132, so no line fits two
      // texts.
      const middle = (bbox.y0 + bbox.y1) / 2
      const text = placed.find(({ top }) => middle > top - ROOM / 2 && middle < top + LETTERS + ROOM / 2)
      return text && words.length ? [pieceOf(words, text)] : []
    })
  } finally {
    await worker.terminate()
  }
}

interface Placed extends StrokeText {
  /** Pixels from the top of the picture. */
  top: number
  /**
   * Pixels for one unit of the page, different for each text: a box 9 high gets 36 / 9 = 4.
   * Dividing by it leads back to the page.
   */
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

type Word = Pick<Tesseract.Word, 'text' | 'bbox'>

/** One text again, with a blank between its words. */
function pieceOf(words: Word[], { box, scale }: Placed): TextPiece {
  const [left, top, , bottom] = box
  const start = words[0]!.bbox.x0
  const chars = words.flatMap(({ text, bbox: { x0, x1 } }, at) => {
    // Only the word's box is used, so its letters share the width evenly: "ABC" from 100 to 160
    // gets 20 pixels each.
    const width = (x1 - x0) / text.length
    const letters = [...text.replace(/[–—]/g, '-')].map((char, i) => ({
      text: char,
      from: x0 + i * width,
      to: x0 + (i + 1) * width,
    }))
    return at ? [{ text: ' ', from: words[at - 1]!.bbox.x1, to: x0 }, ...letters] : letters
  })
  // The picture has a margin of `ROOM` at the left, which comes off before scaling back: a start
  // at 44 with scale 4 lies 5 units right of the box. The `chars` count from that start, not from
  // the page's edge.
  return {
    base: [left + (start - ROOM) / scale, bottom],
    dir: [1, 0],
    size: (bottom - top) / CAPITALS,
    chars: chars.map(({ text, from, to }) => ({ text, from: (from - start) / scale, to: (to - start) / scale })),
  }
}

/** As a grey picture with its own heading (PGM). */
function pictureOf(placed: Placed[]): Buffer {
  const width = Math.ceil(Math.max(...placed.map(({ box, scale }) => (box[2] - box[0]) * scale))) + 2 * ROOM
  const height = placed.at(-1)!.top + LETTERS + ROOM
  const pixels = Buffer.alloc(width * height, 255)
  for (const { lines, box, top, scale } of placed) {
    for (const line of lines) {
      const [from, to] = line.map(([x, y]) => [(x - box[0]) * scale + ROOM, (y - box[1]) * scale + top]) as Segment
      // Steps are at most a pixel apart, so the stroke has no gaps. The added 1 keeps a line
      // without length from dividing by zero; it becomes a dot.
      const steps = Math.ceil(Math.hypot(to[0] - from[0], to[1] - from[1])) + 1
      for (let step = 0; step <= steps; step++) {
        const x = Math.round(from[0] + ((to[0] - from[0]) * step) / steps)
        const y = Math.round(from[1] + ((to[1] - from[1]) * step) / steps)
        for (let dy = -PEN / 2; dy < PEN / 2; dy++)
          pixels.fill(0, (y + dy) * width + x - PEN / 2, (y + dy) * width + x + PEN / 2)
      }
    }
  }
  return Buffer.concat([Buffer.from(`P5\n${width} ${height}\n255\n`), pixels])
}
