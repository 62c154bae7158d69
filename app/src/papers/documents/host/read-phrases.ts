// Reads the words of tables and forms: figures, heats, stamps and weld numbers above all.
import { findPhrases } from './find-phrases.ts'
import { withShapes } from './letter-shapes.ts'
import type { GreyPicture } from './page-picture.ts'
import { partWords } from './part-words.ts'
import { readPhrase } from './read-phrase.ts'
import { isDecimal, startsWithPoint } from './read-prose.ts'
import type { ReadPicture, Word } from './recognise.ts'

export async function readPhrases(picture: GreyPicture): Promise<ReadPicture> {
  const words: Word[] = []
  const sure: number[] = []
  for (const box of await findPhrases(picture)) {
    if (box[3] - box[1] < SPECK * picture.scale) continue
    const letters = await readPhrase(picture, box)
    // Specks look like letters now and then, but like no certain ones.
    if (letters.reduce((sum, letter) => sum + letter.sure, 0) < LEAST_SURE * letters.length) continue
    sure.push(...letters.map(letter => letter.sure))
    words.push(...partWords(picture, box, withShapes(picture, box, letters)))
  }
  const likely = words.map(word => ({ ...word, text: withLikelySigns(word.text) }))
  return {
    words: withPoints(picture, likely),
    confidence: Math.round((100 * sure.reduce((sum, one) => sum + one, 0)) / (sure.length || 1)),
  }
}

const LEAST_SURE = 0.25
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

/** Signs that look alike, told apart by those beside them. */
function withLikelySigns(text: string): string {
  if (text === '<') return 'V'
  const figures = text
    .replace(/(?<=\d)[lI](?=\d)/g, '1')
    .replace(/(?<=\d)[OoC](?=\d)/g, '0')
    .replace(/(?<=[a-z])0(?=[a-z])/g, 'o')
    .replace(/(?<![A-Z\d])0(?=[a-z]{2})/, 'O')
    .replace(/(?<![A-Z\d])(0D|P0|N0|IS0)(?![A-Z\d])/, word => word.replace('0', 'O'))
    .replace(/(?<=[a-z])I+(?![A-Z])|(?<=^A)[Il]{2}$|^I(?=bs?$)/g, letters => 'l'.repeat(letters.length))
    .replace(/(?<=[A-Z])l(?=[A-Z]|-\d)/g, 'I')
  // Alone, nothing shows how high they are; a small x is a cross, or stands between two lengths.
  return /^[A-Z\d]*[jsvwc][A-Z\d]*$/.test(figures) ? figures.toUpperCase() : figures
}
