// Reads the words of a scan, however it lies. Tables and forms are read phrase by phrase; running text, whose blanks
// get lost in that way, by an engine that knows its language.
import type { Box } from '../../common/drawn-page.ts'
import { findRoughly } from './find-phrases.ts'
import type { GreyPicture } from './page-picture.ts'
import { partOf } from './picture-part.ts'
import { readPhrase } from './read-phrase.ts'
import { readPhrases } from './read-phrases.ts'
import { readProse } from './read-prose.ts'
import { levelPicture, withoutRules } from './ready-picture.ts'
import { takeTickBoxes } from './tick-boxes.ts'
import { turned } from './turned-picture.ts'

export interface Word {
  text: string
  /** Pixels of the picture as it was read, from the top left. */
  bbox: { x0: number; y0: number; x1: number; y1: number }
  /** Of an upright one: the quarters clockwise that set it level. */
  quarters?: 1 | 3
}

export interface ReadPicture {
  words: Word[]
  /** Mean, 0 to 100. */
  confidence: number
  /** Where something stands that could not be read, in pixels; nothing where nobody can tell. */
  unread?: Box[]
}

/** With the lines of its tables, in pixels as well. */
export interface ReadScan extends ReadPicture {
  rules: Box[]
}

export async function recognise(scan: GreyPicture): Promise<ReadScan> {
  const level = withoutRules(levelPicture(scan))
  const { isProse, quarters } = await layout(level.picture)
  // How crooked a page lies shows only where its lines run across.
  const { picture, rules } = quarters ? withoutRules(levelPicture(turned(scan, quarters))) : level
  const { picture: texts, boxes } = takeTickBoxes(picture)
  const read = await (isProse ? readProse : readPhrases)(texts)
  return { ...read, words: [...read.words, ...boxes], rules }
}

/** How the page is set, and the quarters clockwise that right it. */
async function layout(picture: GreyPicture): Promise<{ isProse: boolean; quarters: number }> {
  const phrases = await findRoughly(picture)
  const area = (some: readonly Box[]) => some.reduce((sum, box) => sum + longSide(box) * shortSide(box), 0)
  const lines = phrases.filter(box => longSide(box) > LINE * shortSide(box))
  return {
    isProse: area(lines) > MOSTLY * area(phrases),
    quarters: await quartersOf(picture, phrases),
  }
}

/** A line of running text is so many times as long as high. */
const LINE = 22
const MOSTLY = 0.6

/** Enough to tell how a page lies. */
const SAMPLE = 6
/** In heights: longer phrases take longer, and tell no more. */
const LONG = 8
const NO_DOUBT = 0.7

/** Upright letters are read without doubt. Upside down some are, too, such as those of a narrow font, but fewer. */
async function quartersOf(picture: GreyPicture, phrases: readonly Box[]): Promise<number> {
  const length = (box: Box) => longSide(box) / shortSide(box)
  const sample = phrases.toSorted((a, b) => Math.abs(length(a) - LONG) - Math.abs(length(b) - LONG)).slice(0, SAMPLE)
  const isOnSide = sample.filter(([x0, y0, x1, y1]) => y1 - y0 > x1 - x0).length > sample.length / 2
  const [first, second] = isOnSide ? ([1, 3] as const) : ([0, 2] as const)
  let more = 0
  for (const box of sample) {
    const phrase = partOf(picture, box)
    more += (await clearLetters(turned(phrase, first))) - (await clearLetters(turned(phrase, second)))
  }
  return more < 0 ? second : first
}

async function clearLetters(phrase: GreyPicture): Promise<number> {
  const read = await readPhrase(phrase, [0, 0, phrase.width, phrase.height])
  return read.filter(({ sure }) => sure > NO_DOUBT).length
}

const longSide = ([x0, y0, x1, y1]: Box): number => Math.max(x1 - x0, y1 - y0)
const shortSide = ([x0, y0, x1, y1]: Box): number => Math.min(x1 - x0, y1 - y0)
