// What goes into the turnover book: the printed pages of each section and the files of its documents,
// and what cannot come in, with the reason that the user reads.
import { basename, extname } from 'node:path'
import { renderPdf } from '../../desktop/printing.ts'
import { storedDocument } from '../../kernel/host/documents.ts'
import type { BookPart, Skipped } from '../common/channels.ts'
import type { SectionFiles } from './turnover-book.ts'

const MOST_SECTIONS = 60
const MOST_DOCUMENTS = 2000

/**
 * Parts are taken one at a time and in order, so sections and skipped both follow the order of the
 * input. A document lands in exactly one of the two lists. If rendering a page fails, the whole
 * call rejects and no partial result comes back.
 */
export async function gatherSections(parts: BookPart[], documents: string) {
  const sections: SectionFiles[] = []
  const skipped: Skipped[] = []
  for (const [place, part] of parts.entries()) {
    const title = part.title || 'Section'
    const docs = (part.docs ?? []).map(doc => ({ title: doc.title || basename(doc.stored), stored: doc.stored }))
    // Places count from zero: 0 to 59 come in, and the 61st part is the first refused. Nothing of
    // it is rendered, but its documents are named one by one beside it.
    if (place >= MOST_SECTIONS) {
      const reason = `beyond the ${MOST_SECTIONS} sections that a book holds`
      skipped.push({ title, reason }, ...docs.map(doc => ({ title: doc.title, reason })))
      continue
    }
    const section: SectionFiles = { title, docs: [] }
    if (part.html) section.pdf = await renderPdf(part.html, part.landscape)
    for (const [number, doc] of docs.entries()) {
      const file = storedDocument(documents, doc.stored)
      // The count starts again in each section. An empty reason means that the document comes in.
      const reason =
        number < MOST_DOCUMENTS
          ? whyNot(file)
          : `beyond the ${MOST_DOCUMENTS.toLocaleString('en')} documents that a section holds`
      if (file && !reason) section.docs.push({ title: doc.title, file })
      else skipped.push({ title: doc.title, reason })
    }
    sections.push(section)
  }
  return { sections, skipped }
}

function whyNot(file: string | undefined): string {
  if (!file) return 'file not found in the documents folder'
  const extension = extname(file)
  return extension.toLowerCase() === '.pdf' ? '' : `${extension} file, not a PDF`
}
