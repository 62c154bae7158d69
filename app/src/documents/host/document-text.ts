// Reads the text of a PDF, Word or text file for the readers, with its pages parted by form feeds.
import { readFileSync } from 'node:fs'
import { basename, extname } from 'node:path'
import { inBackground } from '../../kernel/host/background.ts'
import type { Host } from '../../kernel/host/host.ts'
import type { readPdfPages } from './pdf-text.ts'
import { plainText } from './plain-text.ts'
import type { wordText } from './word-text.ts'

const pagesInBackground = inBackground<typeof readPdfPages>(import.meta.resolve('./pdf-text.ts'), 'readPdfPages')
const wordInBackground = inBackground<typeof wordText>(import.meta.resolve('./word-text.ts'), 'wordText')

/** Long documents are read in parts of so many pages, on several threads. */
const PART = 40

/** Says in the window how far it is. Fails on a file that cannot be opened. */
export async function documentText(
  file: string,
  { working }: Pick<Host, 'working'>,
  name = basename(file),
): Promise<string> {
  switch (extname(file).toLowerCase()) {
    case '.pdf':
      return pdfText(file, name, working)
    case '.docx':
      return working(`Reading ${name}…`, wordInBackground(readFileSync(file)))
    default:
      return plainText(readFileSync(file))
  }
}

async function pdfText(file: string, name: string, working: Host['working']): Promise<string> {
  const { pages, texts } = await working(`Reading ${name}…`, pagesInBackground(file, 1, PART))
  let done = texts.length
  /** Until all of it is read. */
  const tell = () => void working(`Reading ${name}: ${done} of ${pages} pages…`, rest).catch(() => {})
  const starts = Array.from({ length: Math.ceil(pages / PART) - 1 }, (_, part) => (part + 1) * PART + 1)
  const rest = Promise.all(
    starts.map(async from => {
      const part = await pagesInBackground(file, from, from + PART - 1)
      done += part.texts.length
      if (done < pages) tell()
      return part.texts
    }),
  )
  if (starts.length) tell()
  return [...texts, ...(await rest).flat()].join('\n\f\n')
}
