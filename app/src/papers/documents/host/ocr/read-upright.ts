// Reads what is written up the page, or down, as the headings of narrow columns are: its part of the page is turned.
import type { Box } from '../../common/drawn-page.ts'
import { findPhrases } from './find-phrases.ts'
import { withShapes } from './letter-shapes.ts'
import { withLikelySigns } from './likely-signs.ts'
import type { GreyPicture } from './page-picture.ts'
import { partWords } from './part-words.ts'
import { partOf } from './picture-part.ts'
import { readPhrase } from './read-phrase.ts'
import type { Word } from './recognise.ts'
import { turned } from './turned-picture.ts'

const LEAST_SURE = 0.5
/** Enough to tell whether they are written up or down. */
const SAMPLE = 3

/**
 * `boxes`: where upright texts were found, perhaps without their first or last letters, which then are among the level
 * words. Those of more letters stand close above or below.
 */
export async function readUpright(page: GreyPicture, boxes: readonly Box[], words: readonly Word[]): Promise<Word[]> {
  // One alone is a note along the edge of the page, or what is left of its frame.
  if (boxes.length < 2) return []
  const picture = without(
    page,
    words.filter(({ text }) => text.length > 1),
  )
  const part = partOf(picture, aroundAll(boxes))
  const [left, top] = aroundAll(boxes).map(side => Math.max(0, Math.floor(side))) as Box
  const quarters = await quartersOf(picture, boxes)
  const level = turned(part, quarters)
  const found: Word[] = []
  for (const box of (await findPhrases(level)).phrases) {
    const letters = await readPhrase(level, box)
    const sure = letters.reduce((sum, letter) => sum + letter.sure, 0)
    const isSign = box[2] - box[0] < 1.3 * (box[3] - box[1])
    if (isSign || sure < LEAST_SURE * letters.length) continue
    const parts = partWords(level, box, withShapes(level, box, letters))
    if (parts.length === 0) continue
    const text = parts.map(word => withLikelySigns(word.text)).join(' ')
    const { y0, y1 } = parts[0]!.bbox
    const [x0, x1] = [parts[0]!.bbox.x0, parts.at(-1)!.bbox.x1]
    const bbox =
      quarters === 1
        ? { x0: left + y0, y0: top + part.height - x1, x1: left + y1, y1: top + part.height - x0 }
        : { x0: left + part.width - y1, y0: top + x0, x1: left + part.width - y0, y1: top + x1 }
    found.push({ text, bbox, quarters })
  }
  return found
}

function without(picture: GreyPicture, words: readonly Word[]): GreyPicture {
  const grey = picture.grey.slice()
  for (const { bbox } of words)
    for (let y = bbox.y0; y < bbox.y1; y++) grey.fill(255, y * picture.width + bbox.x0, y * picture.width + bbox.x1)
  return { ...picture, grey }
}

/** With room for one more letter at each end. */
function aroundAll(boxes: readonly Box[]): Box {
  const room = Math.max(...boxes.map(([x0, , x1]) => x1 - x0))
  const edge = (at: number) => boxes.map(box => box[at]!)
  return [
    Math.min(...edge(0)) - room,
    Math.min(...edge(1)) - room,
    Math.max(...edge(2)) + room,
    Math.max(...edge(3)) + room,
  ]
}

async function quartersOf(picture: GreyPicture, boxes: readonly Box[]): Promise<1 | 3> {
  let more = 0
  for (const box of boxes.slice(0, SAMPLE)) {
    const part = partOf(picture, box)
    more += (await certainty(turned(part, 1))) - (await certainty(turned(part, 3)))
  }
  return more < 0 ? 3 : 1
}

const certainty = async (phrase: GreyPicture): Promise<number> =>
  (await readPhrase(phrase, [0, 0, phrase.width, phrase.height])).reduce((sum, { sure }) => sum + sure, 0)
