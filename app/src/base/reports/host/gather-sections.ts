// What goes into the turnover book: the printed pages of each section and the files of its documents,
// and what cannot come in, with the reason that the user reads.
import { statSync } from 'node:fs'
import { basename, extname } from 'node:path'
import { renderPdf } from '../../desktop/printing.ts'
import { inBackground } from '../../kernel/host/background.ts'
import { storedDocument } from '../../kernel/host/documents.ts'
import type { BookPart, Skipped } from '../common/channels.ts'
import { UNREADABLE } from './filed-pdf.ts'
import type { SectionFiles } from './turnover-book.ts'

const MOST_SECTIONS = 60
const MOST_DOCUMENTS = 2000

export async function gatherSections(parts: BookPart[], documents: string) {
  const sections: SectionFiles[] = []
  const skipped: Skipped[] = []
  for (const [place, part] of parts.entries()) {
    const title = part.title || 'Section'
    const docs = (part.docs ?? []).map(doc => ({ title: doc.title || basename(doc.stored), stored: doc.stored }))
    if (place >= MOST_SECTIONS) {
      const reason = `beyond the ${MOST_SECTIONS} sections that a book holds`
      skipped.push({ title, reason }, ...docs.map(doc => ({ title: doc.title, reason })))
      continue
    }
    const section: SectionFiles = { title, docs: [] }
    if (part.html) section.pdf = await renderPdf(part.html, part.landscape)
    const found = docs.map(async ({ title, stored }, number) => {
      const file = await storedDocument(documents, stored)
      const reason =
        number < MOST_DOCUMENTS
          ? await whyNot(file)
          : `beyond the ${MOST_DOCUMENTS.toLocaleString('en')} documents that a section holds`
      return { title, file, reason }
    })
    for (const { title, file, reason } of await Promise.all(found)) {
      if (file && !reason) section.docs.push({ title, file })
      else skipped.push({ title, reason })
    }
    sections.push(section)
  }
  return { sections, skipped }
}

async function whyNot(file: string | undefined): Promise<string> {
  if (!file) return 'file not found in the documents folder'
  const extension = extname(file)
  if (extension.toLowerCase() !== '.pdf') return `${extension} file, not a PDF`
  return (await isTooHeavy(file)) ? UNREADABLE : ''
}

/** A small file can be made to unpack to gigabytes, or to pages without end. */
async function isTooHeavy(file: string): Promise<boolean> {
  const size = statSync(file).size / 1e6
  const limits = { seconds: 20 + size / 5, megabytes: 500 + size * 4 }
  const { tryPdf } = inBackground<typeof import('./filed-pdf.ts')>(import.meta.resolve('./filed-pdf.ts'), limits)
  return tryPdf(file).then(
    () => false,
    () => true,
  )
}
