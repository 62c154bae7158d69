// Reads the words of tables and forms: figures, heats, stamps and weld numbers above all.
import { findPhrases } from './find-phrases.ts'
import type { GreyPicture } from './page-picture.ts'
import { partWords } from './part-words.ts'
import { readPhrase } from './read-phrase.ts'
import { isDecimal, startsWithPoint, withWholeFigures } from './read-prose.ts'
import type { ReadPicture, Word } from './recognise.ts'

export async function readPhrases(picture: GreyPicture): Promise<ReadPicture> {
  const words: Word[] = []
  const sure: number[] = []
  for (const box of await findPhrases(picture)) {
    const letters = await readPhrase(picture, box)
    // Specks look like letters now and then, but like no certain ones.
    if (letters.reduce((sum, letter) => sum + letter.sure, 0) < LEAST_SURE * letters.length) continue
    sure.push(...letters.map(letter => letter.sure))
    words.push(...partWords(picture, box, letters))
  }
  const likely = words.map(word => ({ ...word, text: withLikelySigns(word.text) }))
  return {
    words: withWholeFigures(withPoints(picture, likely)),
    confidence: Math.round((100 * sure.reduce((sum, one) => sum + one, 0)) / (sure.length || 1)),
  }
}

const LEAST_SURE = 0.25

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
    .replace(/(?<=\d)[OC](?=\d)/g, '0')
    .replace(/(?<=[a-z])0(?=[a-z])/g, 'o')
  return /^[A-Z\d]*[jsvwxc][A-Z\d]*$/.test(figures) ? figures.toUpperCase() : figures
}
