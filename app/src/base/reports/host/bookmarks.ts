// The outline that a reader shows beside the pages: the sections, and under each its documents.
import { type PDFContext, PDFHexString, PDFRef } from '@cantoo/pdf-lib'

export interface Bookmark {
  title: string
  /** The number of the page's object. */
  page: number
}

export interface SectionBookmark extends Bookmark {
  docs: Bookmark[]
}

const LONGEST_TITLE = 200

/** The sections are collapsed at first. Answers nothing without any. */
export function addOutline(book: PDFContext, marks: readonly SectionBookmark[]): PDFRef | undefined {
  if (!marks.length) return undefined

  function addLevel(parent: PDFRef, level: readonly (Bookmark & { docs?: Bookmark[] })[]) {
    const refs = level.map(() => book.nextRef())
    level.forEach(({ title, page, docs = [] }, place) => {
      const bookmark = book.obj({
        // As UTF-16, so letters of any language survive.
        Title: PDFHexString.fromText([...title].slice(0, LONGEST_TITLE).join('')),
        Parent: parent,
        Prev: refs[place - 1],
        Next: refs[place + 1],
        Dest: [PDFRef.of(page), 'Fit'],
        // A negative count keeps it collapsed.
        ...(docs.length && { ...addLevel(refs[place]!, docs), Count: -docs.length }),
      })
      book.assign(refs[place]!, bookmark)
    })
    return { First: refs[0], Last: refs.at(-1) }
  }

  const outline = book.nextRef()
  book.assign(outline, book.obj({ Type: 'Outlines', ...addLevel(outline, marks), Count: marks.length }))
  return outline
}
