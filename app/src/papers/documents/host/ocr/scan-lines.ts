// Puts the words of a scan together to lines and cells, with what was typed or stamped on its page.
import type { LayoutLine } from '../../../readers/document.ts'
import type { Box } from '../../common/drawn-page.ts'
import { headingsOverValues } from '../headings-over-values.ts'
import type { Matrix } from '../matrix.ts'
import { pageLines } from '../page-lines.ts'
import type { PageText } from '../page-texts.ts'
import { boxOf, type Piece, rowsOf } from '../pieces.ts'
import { type Rule, tablesBetween } from '../ruled-tables.ts'
import { turnedHeadings } from '../turned-headings.ts'
import { uprightTexts } from '../upright-texts.ts'
import { withWholeCells } from '../whole-cells.ts'
import type { ReadScan, Word } from './recognise.ts'

/** `scale`: pixels for each point; `own`: the page's texts as the copier read them, and stamps; `typed`: into its fields. */
export function scanLines(
  { words, rules, unread }: Omit<ReadScan, 'confidence'>,
  scale: number,
  { own, typed }: Record<'own' | 'typed', readonly Piece[]>,
): LayoutLine[] {
  const written = words.filter(({ text }) => !RULE.test(text))
  const read = written.filter(({ quarters }) => !quarters).map(word => pieceOf(word, scale))
  // What the copier read off the scan lies over it unseen, a stamp beside its words.
  const isReadTwice = (text: Piece) => read.some(word => /[\p{L}\d]{2}/u.test(word.text) && isOver(text, word))
  const texts = [...read, ...own.filter(text => !isReadTwice(text)), ...typed]
  const tables = tablesBetween(
    rules.map(box => ruleOf(box, scale)),
    texts.map(boxOf),
  )
  const upright = uprightTexts(written.filter(({ quarters }) => quarters).map(word => uprightText(word, scale)))
  const level = { view: LEVEL, pieces: texts }
  const { headings, others } = turnedHeadings(level, upright, tables)
  const open = headingsOverValues(
    level,
    upright.map((group, at) => ({ ...group, pieces: others[at]! })),
  )
  const lines = pageLines(withWholeCells([...texts, ...headings, ...open.headings], tables), wordGapOf(read))
  return unread ? lines.map(line => ({ ...line, unread: besideLine(line, unread, scale) })) : lines
}

/** The middles of what stands on the line, in points. */
const besideLine = ({ y = 0, h = 0 }: LayoutLine, boxes: readonly Box[], scale: number): number[] =>
  boxes
    .filter(([, y0, , y1]) => -y0 / scale > y && -y1 / scale < y + h / TYPE_SIZE)
    .map(([x0, , x1]) => Math.round((x0 + x1) / 2 / scale))

const LEVEL: Matrix = [1, 0, 0, 1, 0, 0]

/** As a PDF gives a text that is written up the page, or down. */
function uprightText({ text, bbox, quarters }: Word, scale: number): PageText {
  const [x0, y0, x1, y1] = [bbox.x0, bbox.y0, bbox.x1, bbox.y1].map(pixels => pixels / scale) as Box
  const size = x1 - x0
  const place = quarters === 1 ? [0, size, -size, 0, x1 - 0.2 * size, -y1] : [0, -size, size, 0, x0 + 0.2 * size, -y0]
  return { str: text, transform: place, width: y1 - y0 }
}

/** In points up the page, as the words. */
function ruleOf(box: Box, scale: number): Rule {
  const [x0, y0, x1, y1] = box.map(pixels => pixels / scale) as Box
  return y0 === y1 ? { isLevel: true, at: -y0, from: x0, to: x1 } : { isLevel: false, at: x0, from: -y1, to: -y0 }
}

/** What is left of a line, or of the corner of a cell. */
const RULE = /^[|\\]+$/

const isOver = (text: Piece, word: Piece): boolean =>
  text.x < word.x + word.width && word.x < text.x + text.width && Math.abs(text.y - word.y) < text.height / 2

/** Words of one cell stand no further apart, in heights of the text; the boxes of words end with the ink of the letters. */
const MOST_APART = 1

/** Less than that where the page has narrower blanks than a typewriter: "Kyle Brandt   Level: II" are two texts. */
function wordGapOf(texts: readonly Piece[]): number {
  const gaps = rowsOf(texts).flatMap(row => {
    const inOrder = row.toSorted((a, b) => a.x - b.x)
    return inOrder.slice(1).map(({ x, height }, at) => (x - inOrder[at]!.x - inOrder[at]!.width) / height)
  })
  const blanks = gaps.filter(gap => gap > 0 && gap < 1.2 * MOST_APART).sort((a, b) => a - b)
  return blanks.length < ENOUGH ? MOST_APART : Math.min(MOST_APART, 1.8 * blanks[blanks.length >> 1]!)
}

const ENOUGH = 8

/** Of the box around a word; with the room that a font keeps above and below. */
const TYPE_SIZE = 1.4

/** The box of a word reaches a little below its baseline. */
function pieceOf({ text, bbox: { x0, y0, x1, y1 } }: Word, scale: number): Piece {
  const height = y1 - y0
  return {
    text,
    x: x0 / scale,
    y: -(y1 - 0.2 * height) / scale,
    width: (x1 - x0) / scale,
    height: (TYPE_SIZE * height) / scale,
  }
}
