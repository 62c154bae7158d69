// Goes through pages of a PDF, on the thread that calls.
import { readFileSync } from 'node:fs'
import type { PDFPageProxy } from 'pdfjs-dist'
import { drawnOn } from './drawn-on-page.ts'
import type { Matrix } from './matrix.ts'
import { withPdf } from './open-pdf.ts'
import { isGibberish, type PageText, textLayer } from './page-texts.ts'

export interface ReadPages<Page> {
  /** Of the whole document. */
  pages: number
  read: Page[]
  /** Numbers of those that hold a picture in place of texts, or texts that nobody can read. */
  scans: number[]
}

/** Pages `from` to `to`, counted from 1, so that several threads can share a long document. */
export const readPages = <Page>(
  file: string,
  from: number,
  to: number,
  read: (page: PDFPageProxy, texts: readonly PageText[]) => Promise<Page>,
): Promise<ReadPages<Page>> =>
  withPdf(readFileSync(file), async document => {
    const done: Page[] = []
    const scans: number[] = []
    for (let number = from; number <= Math.min(to, document.numPages); number++) {
      const page = await document.getPage(number)
      const texts = await textLayer(page)
      done.push(await read(page, texts))
      if (await isScan(page, texts)) scans.push(number)
      page.cleanup()
    }
    return { pages: document.numPages, read: done, scans }
  }).catch(failed)

/** Signs of text. With fewer, a page is a scan, perhaps with a number of its own. */
const LEAST_TEXT = 40
/** Document control stamps whole lines on scans. */
const MOST_STAMPED = 400

async function isScan(page: PDFPageProxy, texts: readonly PageText[]): Promise<boolean> {
  const signs = texts.reduce((sum, { str }) => sum + str.replace(/\s/g, '').length, 0)
  if (signs < LEAST_TEXT || isGibberish(texts)) return true
  if (signs > MOST_STAMPED) return false
  const { width, height, transform } = page.getViewport({ scale: 1 })
  const { pictures } = await drawnOn(page, transform as Matrix)
  const covered = pictures.reduce((sum, { matrix: [a, b, c, d] }) => sum + Math.abs(a * d - b * c), 0)
  return covered > 0.6 * width * height
}

/** The reason as the rest of a sentence. */
function failed({ name, message }: Error): never {
  if (name === 'PasswordException') throw new Error('it is locked with a password: save a copy without it')
  if (name === 'InvalidPDFException') throw new Error('it is damaged or no PDF: ask for it again')
  throw new Error(message)
}
