// Reads a page of a PDF that is a scan, with what was stamped or typed on it. It runs on a background thread.
import { readFileSync } from 'node:fs'
import type { LayoutPage } from '../../readers/document.ts'
import type { Box } from '../common/drawn-page.ts'
import { type Matrix, mapped } from './matrix.ts'
import { withPdf } from './open-pdf.ts'
import { pageLines } from './page-lines.ts'
import { pagePicture } from './page-picture.ts'
import { isGibberish, type PageText, textLayer, typedTexts } from './page-texts.ts'
import { boxOf, type Piece } from './pieces.ts'
import { recognise, type Word } from './recognise.ts'
import { type Rule, tablesBetween } from './ruled-tables.ts'
import { withWholeCells } from './whole-cells.ts'

export async function readScannedPage(file: string, page: number): Promise<LayoutPage> {
  const { picture, own, typed } = await withPdf(readFileSync(file), async document => {
    const scanned = await document.getPage(page)
    const { transform } = scanned.getViewport({ scale: 1 })
    const seen = (texts: PageText[]) =>
      texts.filter(({ str }) => str.trim()).map(text => asSeen(text, transform as Matrix))
    const texts = await textLayer(scanned)
    const isDrawn = isGibberish(texts)
    return {
      picture: await pagePicture(scanned, isDrawn),
      own: isDrawn ? [] : seen(texts),
      typed: seen(await typedTexts(scanned)),
    }
  })
  if (!picture) return { page, lines: [] }
  const { words, rules, confidence } = await recognise(picture)
  const read = words.filter(({ text }) => !RULE.test(text)).map(word => pieceOf(word, picture.scale))
  // What the copier read off the scan lies over it unseen, a stamp beside its words.
  const isReadTwice = (text: Piece) => read.some(word => /[\p{L}\d]{2}/u.test(word.text) && isOver(text, word))
  const stamps = own.filter(text => !isReadTwice(text))
  const texts = [...read, ...stamps, ...typed]
  const tables = tablesBetween(
    rules.map(box => ruleOf(box, picture.scale)),
    texts.map(boxOf),
  )
  return { page, ocr: true, confidence, lines: pageLines(withWholeCells(texts, tables), WORD_GAP) }
}

/** In points up the page, as the words. */
function ruleOf(box: Box, scale: number): Rule {
  const [x0, y0, x1, y1] = box.map(pixels => pixels / scale) as Box
  return y0 === y1 ? { isLevel: true, at: -y0, from: x0, to: x1 } : { isLevel: false, at: x0, from: -y1, to: -y0 }
}

/** What is left of a line, or of the corner of a cell. */
const RULE = /^[|\\]+$/

/** In its place on the page as seen, where the words of the scan are. */
function asSeen({ str, transform: [, , c, d, e, f], width }: PageText, view: Matrix): Piece {
  const [x, y] = mapped(view, e, f)
  return { text: str, x, y: -y, width, height: Math.hypot(c, d) }
}

const isOver = (text: Piece, word: Piece): boolean =>
  text.x < word.x + word.width && word.x < text.x + text.width && Math.abs(text.y - word.y) < text.height / 2

/** Between boxes that end with the ink of the letters. */
const WORD_GAP = 1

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
