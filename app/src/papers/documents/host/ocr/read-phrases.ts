// Reads the words of tables and forms: figures, heats, stamps and weld numbers above all.
import type { Box } from '../../common/drawn-page.ts'
import { findPhrases } from './find-phrases.ts'
import { isDecimal, startsWithPoint } from './leading-points.ts'
import { leftOver } from './left-over.ts'
import { withShapes } from './letter-shapes.ts'
import { withLikelySigns } from './likely-signs.ts'
import { loneSign } from './lone-signs.ts'
import type { GreyPicture } from './page-picture.ts'
import { partWords } from './part-words.ts'
import { readPhrase } from './read-phrase.ts'
import { readUpright } from './read-upright.ts'
import type { ReadPicture, Word } from './recognise.ts'

export async function readPhrases(picture: GreyPicture): Promise<ReadPicture> {
  const words: Word[] = []
  const sure: number[] = []
  const unread: Box[] = []
  const read = async (box: Box, leastSure: number) => {
    const letters = await readPhrase(picture, withRoom(box))
    const isUnsure = letters.length < 2 && letters.every(letter => letter.sure < SURE || letter.sign === '√')
    const sign = isUnsure && loneSign(picture, box)
    if (sign) {
      const [x0, y0, x1, y1] = box.map(Math.round) as Box
      words.push({ text: sign, bbox: { x0, y0, x1, y1 } })
      return
    }
    // Specks look like letters now and then, but like no certain ones.
    if (letters.reduce((sum, letter) => sum + letter.sure, 0) < leastSure * letters.length || !letters.length) {
      unread.push(box)
      return
    }
    sure.push(...letters.map(letter => letter.sure))
    words.push(...partWords(picture, box, withShapes(picture, box, letters)))
  }
  const { phrases, upright, slanted } = await findPhrases(picture)
  const likely = phrases.filter(([, y0, , y1]) => y1 - y0 > SPECK * picture.scale)
  for (const box of likely) await read(box, LEAST_SURE)
  const signs = leftOver(picture, [...likely, ...upright, ...slanted])
  for (const box of signs ?? []) await read(box, LEAST_SURE_ALONE)
  const headings = await readUpright(picture, upright, words)
  const isOfHeading = (box: Box) => headings.some(heading => isWithin(box, heading))
  // A large letter alone is as narrow.
  for (const box of upright) if (!isOfHeading(box)) await read(box, LEAST_SURE_ALONE)
  const clean = words
    .filter(({ bbox: { x0, y0, x1, y1 } }) => !isOfHeading([x0, y0, x1, y1]))
    .map(word => ({ ...word, text: withLikelySigns(word.text) }))
    .filter(({ text }) => !BLOT.test(text))
  return {
    words: [...withPoints(picture, withVanadium(withoutDashes(clean))), ...headings],
    confidence: Math.round((100 * sure.reduce((sum, one) => sum + one, 0)) / (sure.length || 1)),
    // A stamp may hide what stands below it.
    ...(signs && { unread: [...unread, ...slanted] }),
  }
}

/** Above and below the line, where the model has found letters as narrowly as they stand. */
function withRoom([x0, y0, x1, y1]: Box): Box {
  const room = 0.1 * (y1 - y0)
  return [x0, y0 - room, x1, y1 + room]
}

/** Its last letter may have been found apart. */
const isWithin = ([x0, y0, x1, y1]: Box, { bbox }: Word): boolean =>
  x0 + x1 > 2 * bbox.x0 && x0 + x1 < 2 * bbox.x1 && y0 + y1 > 2 * bbox.y0 && y0 + y1 < 2 * bbox.y1

/** Of a picture that holds one phrase alone. */
export async function readWords(picture: GreyPicture): Promise<Word[]> {
  const box: Box = [0, 0, picture.width, picture.height]
  return partWords(picture, box, await readPhrase(picture, box)).map(word => ({
    ...word,
    text: withLikelySigns(word.text),
  }))
}

/** What is left of a word is a speck. */
const BLOT = /^[.,'`]+$/
const [LEAST_SURE, LEAST_SURE_ALONE, SURE] = [0.25, 0.5, 0.9]
/** In points; the smallest type is twice as high. */
const SPECK = 4

/** On a page with so many numbers that begin with a point it is one; elsewhere a speck looks the same. */
const MANY_POINTS = 3

function withPoints({ grey, width }: GreyPicture, words: Word[]): Word[] {
  const read = words.filter(({ text }) => /^\.\d/.test(text))
  const seen = new Set(words.filter(({ text, bbox }) => isDecimal(text) && startsWithPoint(grey, width, bbox)))
  if (read.length === 0 || read.length + seen.size < MANY_POINTS) return words
  return words.map(word => (seen.has(word) ? { ...word, text: `.${word.text}` } : word))
}

/** Typewriters draw a line as many dashes. Those of empty cells stand further apart. */
function withoutDashes(words: Word[]): Word[] {
  const dashes = words.filter(({ text }) => /^[-_]+$/.test(text))
  const isBesideOthers = ({ bbox: { x0, y0, x1, y1 } }: Word) => {
    const near = 8 * (x1 - x0)
    const level = dashes.filter(
      ({ bbox }) => bbox.y0 < y1 && bbox.y1 > y0 && bbox.x0 < x1 + near && bbox.x1 > x0 - near,
    )
    return level.length > 4
  }
  return words.filter(word => !dashes.includes(word) || !isBesideOthers(word))
}

/** Among the elements of an analysis, a tick is the V of vanadium. */
const withVanadium = (words: Word[]): Word[] =>
  words.some(({ text }) => /^Mn$/i.test(text))
    ? words.map(word => ({ ...word, text: word.text.replace(/^[√<]$/, 'V') }))
    : words
