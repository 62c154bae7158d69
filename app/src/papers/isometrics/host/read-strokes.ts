// Reads texts that are drawn as lines: each is drawn large as a picture of its own, which the text recognition reads.
import { createHash } from 'node:crypto'
import type { Segment, TextPiece } from '../../documents/common/drawn-page.ts'
import type { GreyPicture } from '../../documents/host/ocr/page-picture.ts'
import type { Word } from '../../documents/host/ocr/recognise.ts'
import type { StrokeText } from '../common/stroke-texts.ts'

/** Pixels: height of the letters, width of the pen, and the room around them. */
const LETTERS = 32
const PEN = 3
const ROOM = 8
/** Height of capital letters, in type sizes. */
const CAPITALS = 0.72

/** A table has the same sizes again and again, and all sheets of an office have the same headings. */
const known = new Map<string, Word[]>()
const MOST_KNOWN = 20_000

export async function readStrokes(texts: StrokeText[]): Promise<TextPiece[]> {
  // Few drawings need it.
  const { readWords } = await import('../../documents/host/ocr/read-phrases.ts')
  if (known.size > MOST_KNOWN) known.clear()
  const pieces: TextPiece[] = []
  for (const text of texts) {
    const look = lookOf(text)
    const words = known.get(look) ?? (await readWords(pictureOf(text)))
    known.set(look, words)
    if (words.length) pieces.push(pieceOf(words, text))
  }
  return pieces
}

const heightOf = ({ box }: StrokeText): number => box[3] - box[1]

function lookOf({ box: [left, top], lines }: StrokeText): string {
  const places = lines.flatMap(line => line.flatMap(([x, y]) => [x - left, y - top]))
  return createHash('sha1')
    .update(Int16Array.from(places, place => Math.round(10 * place)))
    .digest('base64')
}

function pieceOf(words: Word[], text: StrokeText): TextPiece {
  const [left, , , bottom] = text.box
  const scale = LETTERS / heightOf(text)
  const start = words[0]!.bbox.x0
  const chars = words.flatMap(({ text, bbox: { x0, x1 } }, at) => {
    const width = (x1 - x0) / text.length
    const letters = [...text].map((letter, i) => ({ text: letter, from: x0 + i * width, to: x0 + (i + 1) * width }))
    return at ? [{ text: ' ', from: words[at - 1]!.bbox.x1, to: x0 }, ...letters] : letters
  })
  return {
    base: [left + (start - ROOM) / scale, bottom],
    dir: [1, 0],
    size: heightOf(text) / CAPITALS,
    chars: chars.map(({ text, from, to }) => ({ text, from: (from - start) / scale, to: (to - start) / scale })),
  }
}

function pictureOf(text: StrokeText): GreyPicture {
  const { box, lines } = text
  const scale = LETTERS / heightOf(text)
  const width = Math.ceil((box[2] - box[0]) * scale) + 2 * ROOM
  const height = LETTERS + 2 * ROOM
  const grey = new Uint8Array(width * height).fill(255)
  for (const line of lines) {
    const [from, to] = line.map(([x, y]) => [(x - box[0]) * scale + ROOM, (y - box[1]) * scale + ROOM]) as Segment
    const steps = Math.ceil(Math.hypot(to[0] - from[0], to[1] - from[1])) + 1
    for (let step = 0; step <= steps; step++) {
      const x = Math.round(from[0] + ((to[0] - from[0]) * step) / steps - PEN / 2)
      const y = Math.round(from[1] + ((to[1] - from[1]) * step) / steps - PEN / 2)
      for (let row = y; row < y + PEN; row++) grey.fill(0, row * width + x, row * width + x + PEN)
    }
  }
  return { width, height, grey, scale }
}
