// Goes through pages of a PDF, on the thread that calls.
import { readFileSync } from 'node:fs'
import type { PDFPageProxy } from 'pdfjs-dist'
import { withPdf } from './open-pdf.ts'

export interface ReadPages<Page> {
  /** Of the whole document. */
  pages: number
  read: Page[]
}

/** Pages `from` to `to`, counted from 1, so that several threads can share a long document. */
export const readPages = <Page>(
  file: string,
  from: number,
  to: number,
  read: (page: PDFPageProxy) => Promise<Page>,
): Promise<ReadPages<Page>> =>
  withPdf(readFileSync(file), async document => {
    const done: Page[] = []
    for (let number = from; number <= Math.min(to, document.numPages); number++) {
      const page = await document.getPage(number)
      done.push(await read(page))
      page.cleanup()
    }
    return { pages: document.numPages, read: done }
  }).catch(failed)

/** The reason as the rest of a sentence. */
function failed({ name, message }: Error): never {
  if (name === 'PasswordException') throw new Error('it is locked with a password: save a copy without it')
  if (name === 'InvalidPDFException') throw new Error('it is damaged or no PDF: ask for it again')
  throw new Error(message)
}
