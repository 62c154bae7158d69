// The book that the client gets at handover: printed sections and the documents filed with them,
// joined into one PDF with bookmarks, and an exact list of what it lacks.
import { appendFileSync, readFileSync, writeFileSync } from 'node:fs'
import { PDFDocument } from '@cantoo/pdf-lib'
import { replaceWhole } from '../../kernel/host/files.ts'
import { PRODUCT, WEB_SITE } from '../../product.ts'
import type { Skipped } from '../common/channels.ts'
import { addOutline, type Bookmark, type SectionBookmark } from './bookmarks.ts'
import { openPdf, whyUnreadable } from './filed-pdf.ts'
import { joinPages } from './join-pages.ts'

export interface Section {
  title: string
  /** The printed pages that it begins with. */
  pdf?: Uint8Array
  docs: { title: string; pdf: Uint8Array }[]
}

export interface SectionFiles extends Omit<Section, 'docs'> {
  docs: { title: string; file: string }[]
}

export async function writeBook(file: string, sections: SectionFiles[], title: string) {
  const { bytes, pages, marks, skipped } = await buildBook(sections.map(readWhenNeeded), { title })
  replaceWhole(file, `${file}.tmp`, half => writeInPieces(half, bytes))
  return { pages, sections: marks.length, skipped }
}

/** Node writes 2 GB at once at most; a book of scans can be larger. */
function writeInPieces(file: string, bytes: Uint8Array): void {
  const piece = 2 ** 30
  writeFileSync(file, '')
  for (let start = 0; start < bytes.length; start += piece)
    appendFileSync(file, bytes.subarray(start, start + piece), { flush: true })
}

/** A book can hold thousands of scans: each is in memory only while it is joined. */
function readWhenNeeded(section: SectionFiles): Section {
  return {
    ...section,
    docs: section.docs.map(({ title, file }) => ({
      title,
      get pdf() {
        return readFileSync(file)
      },
    })),
  }
}

export async function buildBook(sections: Section[], { title }: { title: string }) {
  const book = await PDFDocument.create()
  book.setTitle(title)
  book.setAuthor(PRODUCT)
  book.setProducer(PRODUCT)
  book.setCreator(`${PRODUCT} · ${WEB_SITE}`)

  const marks: SectionBookmark[] = []
  const skipped: Skipped[] = []
  let pages = 0
  for (const section of sections) {
    const mark = { title: section.title, page: pages, docs: [] as Bookmark[] }
    if (section.pdf) {
      try {
        pages += await append(book, section.pdf)
      } catch (failure) {
        skipped.push({ title: section.title, reason: (failure as Error).message })
      }
    }
    for (const doc of section.docs) {
      try {
        const added = await append(book, doc.pdf)
        if (added) mark.docs.push({ title: doc.title, page: pages })
        else skipped.push({ title: doc.title, reason: 'a PDF without pages' })
        pages += added
      } catch (failure) {
        skipped.push({ title: doc.title, reason: whyUnreadable(failure as Error) })
      }
    }
    if (pages > mark.page) marks.push(mark)
  }
  addOutline(book, marks)
  // Object streams would save a twentieth of the size, for a time that grows with the square of the pages.
  const bytes = await book.save({ useObjectStreams: false, objectsPerTick: Infinity })
  return { bytes, pages, marks, skipped }
}

/** Adds all pages of a PDF to the end of the book. Answers how many. */
async function append(book: PDFDocument, pdf: Uint8Array): Promise<number> {
  return joinPages(book, await openPdf(pdf))
}
