// Reads a page of a PDF that is a scan, with what was stamped or typed on it. It runs on a background thread.
import { readFileSync } from 'node:fs'
import type { LayoutPage } from '../../../readers/document.ts'
import { type Matrix, mapped } from '../matrix.ts'
import { withPdf } from '../open-pdf.ts'
import { isGibberish, type PageText, textLayer, typedTexts } from '../page-texts.ts'
import type { Piece } from '../pieces.ts'
import { pagePicture } from './page-picture.ts'
import { recognise } from './recognise.ts'
import { scanLines } from './scan-lines.ts'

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
  const read = await recognise(picture)
  return { page, ocr: true, confidence: read.confidence, lines: scanLines(read, picture.scale, { own, typed }) }
}

/** In its place on the page as seen, where the words of the scan are. */
function asSeen({ str, transform: [, , c, d, e, f], width }: PageText, view: Matrix): Piece {
  const [x, y] = mapped(view, e, f)
  return { text: str, x, y: -y, width, height: Math.hypot(c, d) }
}
