// Reads one document of any kind for the readers: a PDF with its lines and cells, its scanned pages by OCR, a Word
// file with its tables, the sheets of a workbook, a plain text. All of it runs on background threads.
import { readFileSync, statSync } from 'node:fs'
import { extname } from 'node:path'
import { FOREIGN, inBackground } from '../../../base/kernel/host/background.ts'
import type { ReadDocument } from '../../readers/document.ts'
import { readScans, textOfPage } from './ocr/scans.ts'
import { plainText } from './plain-text.ts'
import { withSameHeadings } from './repeated-headings.ts'

interface DocumentContent extends Pick<ReadDocument, 'text' | 'pages' | 'layout' | 'ocr' | 'sheets'> {
  /** Scanned pages that were too many, or could not be recognised. */
  unread?: number
}

export const MOST_BYTES = 60 * 2 ** 20
export const TOO_LARGE = 'it is larger than 60 MB'

/** Fails on a file that cannot be opened, with the reason as the rest of a sentence. */
export async function readDocument(file: string): Promise<DocumentContent> {
  if (statSync(file).size > MOST_BYTES) throw new Error(TOO_LARGE)
  switch (extname(file).toLowerCase()) {
    case '.pdf':
      return readPdf(file)
    case '.docx':
      return readWord(readFileSync(file))
    case '.xlsx':
    case '.xls':
    case '.xlsm':
    case '.csv':
      return { text: '', sheets: await readCells(file) }
    default: {
      const text = plainText(readFileSync(file))
      return isTable(text) ? { text: '', sheets: await readCells(file) } : { text }
    }
  }
}

/** A text file that a program has written as a table. Sentences have commas, too, but not as many in each line. */
function isTable(text: string): boolean {
  const lines = text.split('\n', 3)
  const isParted = (sign: string) => lines.every(line => line.split(sign).length > 3)
  const commas = new Set(lines.map(line => line.split(',').length))
  return lines.length === 3 && (isParted('\t') || isParted(';') || (isParted(',') && commas.size === 1))
}

const { readPdfLayout } = inBackground<typeof import('./pdf-layout.ts')>(
  import.meta.resolve('./pdf-layout.ts'),
  FOREIGN,
)
const { readWord } = inBackground<typeof import('./word-document.ts')>(
  import.meta.resolve('./word-document.ts'),
  FOREIGN,
)
const { readCells } = inBackground<typeof import('./read-book.ts')>(import.meta.resolve('./read-book.ts'), FOREIGN)

/** The places of texts are handed on for so many pages, as a printed log of 12,000 welds has; longer ones are books. */
const MOST_WITH_LAYOUT = 500
/** Each takes some seconds. */
const MOST_SCANNED = 100

async function readPdf(file: string): Promise<DocumentContent> {
  const { pages, read: printed, scans } = await readPdfLayout(file, 1, Number.POSITIVE_INFINITY)
  const recognised = await Promise.all(readScans(file, scans.slice(0, MOST_SCANNED)))
  const read = recognised.filter(page => page !== undefined)
  for (const page of read) if (page.lines.length > 0) printed[page.page - 1] = page
  const layout = withSameHeadings(printed)
  return {
    pages,
    text: layout.map(textOfPage).join('\n\f\n'),
    ocr: layout.some(({ ocr }) => ocr),
    unread: scans.length - read.length,
    ...(pages <= MOST_WITH_LAYOUT && { layout }),
  }
}
