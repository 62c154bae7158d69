// The outline that a reader shows beside the pages: the sections, and under each its documents.
import { type PDFDocument, PDFHexString, PDFName, type PDFRef } from '@cantoo/pdf-lib'

export interface Bookmark {
  title: string
  /** Counted from 0. */
  page: number
}

export interface SectionBookmark extends Bookmark {
  docs: Bookmark[]
}

const LONGEST_TITLE = 200

/** The book opens with its bookmarks shown, the sections collapsed. */
export function addOutline(book: PDFDocument, marks: SectionBookmark[]): void {
  if (!marks.length) return
  const { context } = book
  const pages = book.getPages()

  function addLevel(parent: PDFRef, level: (Bookmark & { docs?: Bookmark[] })[]) {
    const refs = level.map(() => context.nextRef())
    level.forEach(({ title, page, docs = [] }, place) => {
      const inside = docs.filter(doc => doc.page < pages.length)
      const bookmark = context.obj({
        // As UTF-16, so letters of any language survive.
        Title: PDFHexString.fromText([...title].slice(0, LONGEST_TITLE).join('')),
        Parent: parent,
        Prev: refs[place - 1],
        Next: refs[place + 1],
        Dest: [pages[Math.min(page, pages.length - 1)]!.ref, 'Fit'],
        // A negative count keeps it collapsed.
        ...(inside.length && { ...addLevel(refs[place]!, inside), Count: -inside.length }),
      })
      context.assign(refs[place]!, bookmark)
    })
    return { First: refs[0], Last: refs.at(-1) }
  }

  const outline = context.nextRef()
  context.assign(outline, context.obj({ Type: 'Outlines', ...addLevel(outline, marks), Count: marks.length }))
  book.catalog.set(PDFName.of('Outlines'), outline)
  book.catalog.set(PDFName.of('PageMode'), PDFName.of('UseOutlines'))
}
