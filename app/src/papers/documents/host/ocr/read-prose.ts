// Reads running text with an OCR engine that keeps its blanks. One engine stays with each background thread.
import { PSM, type Worker } from 'tesseract.js'
import { isDecimal, startsWithPoint } from './leading-points.ts'
import { pictureFile, startReader } from './ocr-engine.ts'
import type { GreyPicture } from './page-picture.ts'
import type { ReadPicture, Word } from './recognise.ts'

const DARK = 128
const LEAST_CONFIDENCE = 20

/** One mode finds every word of a table and line, but not the lone crosses and figures, which the other one finds. */
export async function readProse(picture: GreyPicture): Promise<ReadPicture> {
  const first = await readOnce(picture, PSM.SPARSE_TEXT)
  const rest = withoutWords(picture, first.words)
  const second = rest && (await readOnce(rest, PSM.SINGLE_BLOCK))
  return { ...first, words: withWholeFigures([...first.words, ...(second?.words ?? [])]) }
}

/** "0." and "19", or "2" and ".3", are one figure where they stand close. */
function withWholeFigures(words: Word[]): Word[] {
  const joined = new Set<Word>()
  for (const word of words) {
    const { bbox } = word
    const height = bbox.y1 - bbox.y0
    const next = words.find(
      ({ text, bbox: { x0, y0, y1 } }) =>
        x0 > bbox.x0 && x0 - bbox.x1 < 0.7 * height && y0 < bbox.y1 && y1 > bbox.y0 && isRest(word.text, text),
    )
    if (!next || joined.has(word)) continue
    joined.add(next)
    word.text = `${word.text.replace(/[.,]$/, '')}.${next.text.replace(/^\./, '')}`
    bbox.x1 = next.bbox.x1
  }
  return words.filter(word => !joined.has(word))
}

const isRest = (start: string, rest: string): boolean =>
  (/^\d{1,3}[.,]$/.test(start) && /^\.?\d+$/.test(rest)) || (/^\d{1,3}$/.test(start) && /^\.\d+$/.test(rest))

/** What was not read, such as lone crosses in a table; nothing when all of it was. */
function withoutWords(picture: GreyPicture, words: readonly Word[]): GreyPicture | undefined {
  const { width, height, scale } = picture
  const grey = picture.grey.slice()
  const margin = Math.round(scale)
  for (const { bbox } of words)
    for (let y = Math.max(0, bbox.y0 - margin); y < Math.min(height, bbox.y1 + margin); y++)
      grey.fill(255, y * width + Math.max(0, bbox.x0 - 3 * margin), y * width + Math.min(width, bbox.x1 + margin))
  const dark = grey.reduce((sum, shade) => sum + Number(shade < DARK), 0)
  return dark > LEAST_SIGN * scale * scale ? { width, height, scale, grey } : undefined
}

/** Of the ink of a letter, in square points. */
const LEAST_SIGN = 5

async function readOnce({ width, height, grey }: GreyPicture, mode: PSM): Promise<ReadPicture> {
  words ??= startReader()
  const reader = await words
  await reader.setParameters({ tessedit_pageseg_mode: mode })
  const { data } = await reader.recognize(pictureFile(width, height, grey), {}, { text: false, blocks: true })
  const found = (data.blocks ?? []).flatMap(({ paragraphs }) =>
    paragraphs.flatMap(({ lines }) => lines.flatMap(line => line.words)),
  )
  return {
    confidence: Math.round(data.confidence ?? 0),
    words: found
      .filter(({ text, confidence }) => text.trim() && confidence >= LEAST_CONFIDENCE)
      .map(({ text, bbox }) => ({
        text: isDecimal(text) && startsWithPoint(grey, width, bbox) ? `.${text}` : text,
        bbox,
      })),
  }
}

let words: Promise<Worker> | undefined
