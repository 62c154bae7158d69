// Reads a page of a PDF that has no text layer. It runs on a background thread.
import { readFileSync } from 'node:fs'
import type { PDFPageProxy } from 'pdfjs-dist'
import type { LayoutPage } from '../../readers/document.ts'
import { withPdf } from './open-pdf.ts'
import { pageLines } from './page-lines.ts'
import { type Matrix, mapped } from './page-operators.ts'
import { pagePicture } from './page-picture.ts'
import type { Piece } from './pieces.ts'
import { recognise, type Word } from './recognise.ts'
import { textLayer, typedTexts } from './typed-texts.ts'

export async function readScannedPage(file: string, page: number): Promise<LayoutPage> {
  const { picture, texts } = await withPdf(readFileSync(file), async document => {
    const scanned = await document.getPage(page)
    return { picture: await pagePicture(scanned), texts: await textsOver(scanned) }
  })
  if (!picture) return { page, lines: [] }
  const { words, confidence } = await recognise(picture)
  return {
    page,
    ocr: true,
    confidence,
    lines: pageLines([...words.map(word => pieceOf(word, picture.scale)), ...texts], WORD_GAP),
  }
}

/** What was stamped on the scan or typed over it, in its place on the page as seen. */
async function textsOver(page: PDFPageProxy): Promise<Piece[]> {
  const { transform: view } = page.getViewport({ scale: 1 })
  const texts = [...(await textLayer(page)), ...(await typedTexts(page))].filter(({ str }) => str.trim())
  return texts.map(({ str, transform: [, , c, d, e, f], width }) => {
    const [x, y] = mapped(view as Matrix, e, f)
    return { text: str, x, y: -y, width, height: Math.hypot(c, d) }
  })
}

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
