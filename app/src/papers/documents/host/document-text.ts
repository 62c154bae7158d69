// Reads the text of a PDF, Word or text file for the readers, with its pages parted by form feeds.
import { readFileSync, statSync } from 'node:fs'
import { basename, extname } from 'node:path'
import { sideBySide } from '../../../base/kernel/common/turns.ts'
import { FOREIGN, inBackground } from '../../../base/kernel/host/background.ts'
import type { Host } from '../../../base/kernel/host/host.ts'
import { readScans, textOfPage } from './ocr/scans.ts'
import { plainText } from './plain-text.ts'
import { MOST_BYTES, TOO_LARGE } from './read-document.ts'

const { readPdfText } = inBackground<typeof import('./pdf-text.ts')>(import.meta.resolve('./pdf-text.ts'), FOREIGN)
const { wordText } = inBackground<typeof import('./word-text.ts')>(import.meta.resolve('./word-text.ts'), FOREIGN)

/** Long documents are read in parts of so many pages, on several threads. */
const PART = 40

export interface DocumentText {
  text: string
  /** Pages whose words were recognised in a picture, counted from 1. */
  scans: number[]
}

/** Says in the window how far it is. Fails on a file that cannot be opened. */
export async function documentText(
  file: string,
  { working }: Pick<Host, 'working'>,
  name = basename(file),
): Promise<DocumentText> {
  const extension = extname(file).toLowerCase()
  // Scanned specifications can be larger: only their pages are read, some at a time.
  if (extension === '.pdf') return pdfText(file, name, working)
  if (statSync(file).size > MOST_BYTES) throw new Error(TOO_LARGE)
  const text =
    extension === '.docx'
      ? await working(`Reading ${name}…`, wordText(readFileSync(file)))
      : plainText(readFileSync(file))
  return { text, scans: [] }
}

async function pdfText(file: string, name: string, working: Host['working']): Promise<DocumentText> {
  const first = await working(`Reading ${name}…`, readPdfText(file, 1, PART))
  const { pages } = first
  const starts = Array.from({ length: Math.ceil(pages / PART) - 1 }, (_, part) => (part + 1) * PART + 1)
  const others = await withProgress(
    starts.map(from => () => readPdfText(file, from, from + PART - 1)),
    done => `Reading ${name}: ${(done + 1) * PART} of ${pages} pages…`,
    working,
  )
  const parts = [first, ...others]
  const texts = parts.flatMap(({ read }) => read)
  const scans = parts.flatMap(part => part.scans)
  const words = await withProgress(
    readScans(file, scans).map(page => async () => textOfPage((await page) ?? { lines: [] })),
    done => `Reading ${name}: ${done} of ${scans.length} scanned pages…`,
    working,
  )
  for (const [at, page] of scans.entries()) texts[page - 1] = words[at] || texts[page - 1]!
  return { text: texts.join('\n\f\n'), scans: scans.filter((_, at) => words[at]) }
}

/** A long document leaves threads to the others. */
const AT_A_TIME = 3

/** The results in their order, while the window shows how many are there. */
function withProgress<Result>(
  work: readonly (() => Promise<Result>)[],
  progress: (done: number) => string,
  working: Host['working'],
): Promise<Result[]> {
  let done = 0
  const tell = () => void working(progress(done), all).catch(() => {})
  const all = sideBySide(AT_A_TIME, work, async read => {
    const result = await read()
    if (++done < work.length) tell()
    return result
  })
  if (work.length > 0) tell()
  return all
}
