// Reads a whole isometric PDF for the weld log: title block and welds of every page.
import { readSheet, unread } from '../common/iso-sheet.ts'
import type { IsoSheet } from '../common/records.ts'
import { openPdf } from './open-pdf.ts'
import { readPage } from './read-pages.ts'

/** One record for each page. A file that cannot be opened has one that says why. */
export async function readIsoPdf(bytes: Uint8Array): Promise<IsoSheet[]> {
  const document = await openPdf(bytes).catch((error: Error) => whyClosed(error))
  if (typeof document === 'string') return [unread(1, false, document)]
  try {
    const sheets: IsoSheet[] = []
    for (let n = 1; n <= document.numPages; n++) {
      const page = await readPage(document, n).catch((error: Error) => error)
      sheets.push(
        page instanceof Error ? unread(n, false, `Could not read the drawing: ${page.message}`) : readSheet(page),
      )
    }
    return sheets
  } finally {
    await document.loadingTask.destroy()
  }
}

/** What the user can do about a PDF that does not open. */
export function whyClosed({ name, message }: Error): string {
  if (name === 'PasswordException') return 'This PDF is locked with a password — save a copy without it'
  if (name === 'InvalidPDFException') return 'This file is damaged or no PDF — ask for it again'
  return `Could not read the drawing: ${message}`
}
