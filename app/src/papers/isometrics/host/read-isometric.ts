// Reads isometric PDFs for the weld log: title block and welds of every page. A page that cannot be read
// has a record that says why, and the others go on.
import { readFile } from 'node:fs/promises'
import type { PDFDocumentProxy } from 'pdfjs-dist'
import { withPdf } from '../../documents/host/open-pdf.ts'
import { readSheet, unread } from '../common/iso-sheet.ts'
import type { IsoSheet } from '../common/records.ts'
import { readPage } from './read-pages.ts'

/** One record for each page. */
export const readIsoPdf = (bytes: Uint8Array): Promise<IsoSheet[]> =>
  withPdf(bytes, document => sheetsOf(document, 1, document.numPages)).catch(error => [
    unread(1, false, whyClosed(error)),
  ])

/** For background threads, which share the pages of a file: those from one to another, as far as there are any. */
export async function readSheets(
  file: string,
  from: number,
  to: number,
): Promise<{ sheets: IsoSheet[]; pages: number }> {
  try {
    return await withPdf(await readFile(file), async document => {
      const pages = document.numPages
      return { sheets: await sheetsOf(document, from, Math.min(to, pages)), pages }
    })
  } catch (error) {
    return { sheets: [unread(from, false, whyClosed(error as Error))], pages: from }
  }
}

async function sheetsOf(document: PDFDocumentProxy, from: number, to: number): Promise<IsoSheet[]> {
  const sheets: IsoSheet[] = []
  for (let n = from; n <= to; n++) {
    const sheet = await readPage(document, n).then(readSheet, error => unread(n, false, whyClosed(error)))
    sheets.push(sheet)
  }
  return sheets
}

/** What the user can do about a PDF that does not open. */
export function whyClosed({ name, message }: Error): string {
  if (name === 'PasswordException') return 'This PDF is locked with a password — save a copy without it'
  if (name === 'InvalidPDFException') return 'This file is damaged or no PDF — ask for it again'
  return `Could not read the drawing: ${message}`
}
