// One document as a piece of the turnover book: its pages with everything they show and the links between them, in the
// form in which the book's file holds them. The objects of a PDF have numbers; these follow those of the pieces before.
import { PDFArray, PDFContext, PDFDict, type PDFDocument, PDFName, PDFRef } from '@cantoo/pdf-lib'
import { openPdf } from './filed-pdf.ts'
import { copyObjects, standAlone } from './join-pages.ts'
import { placeForNumber } from './page-numbers.ts'
import { type WrittenObjects, writeObjects } from './written-objects.ts'

export interface Piece extends WrittenObjects {
  /** The first number that it leaves free. */
  next: number
  /** What holds its pages: searching one long list for its end would take readers ever longer. */
  branch: number
  pages: BookPage[]
  layers: Layer[]
  /** The page on which each element stands that a printed page links to, by its id. */
  pageOf: Record<string, number>
}

/** By the numbers of their objects. */
export interface BookPage {
  page: number
  /** What draws its number in the book, which is known once all pieces are there. */
  label: number
}

interface Layer {
  layer: number
  isShown: boolean
}

/** The objects that every book begins with. */
export const CATALOG = 1
export const ALL_PAGES = 2

export async function pieceOf(pdf: Uint8Array, first: number): Promise<Piece> {
  const added = await openPdf(pdf)
  const pages = added.getPages()
  for (const { node } of pages) standAlone(node)
  const book = PDFContext.create()
  book.largestObjectNumber = first - 1
  const copyOf = copyObjects(
    added.context,
    book,
    pages.map(page => page.ref),
  )
  const branch = book.nextRef()
  const placeLabel = placeForNumber(book)
  const placed = pages.map((page): BookPage => {
    const copy = copyOf.get(page.ref)!
    const node = book.lookup(copy, PDFDict)
    node.set(PDFName.Parent, branch)
    return { page: copy.objectNumber, label: placeLabel(page, node) }
  })
  const kids = placed.map(({ page }) => PDFRef.of(page))
  book.assign(branch, book.obj({ Type: 'Pages', Parent: PDFRef.of(ALL_PAGES), Kids: kids, Count: kids.length }))
  return {
    ...writeObjects(book),
    ...{ next: book.largestObjectNumber + 1, branch: branch.objectNumber, pages: placed },
    ...{ layers: layersOf(added, copyOf), pageOf: placesOf(added, copyOf) },
  }
}

function placesOf({ catalog }: PDFDocument, copyOf: ReadonlyMap<PDFRef, PDFRef>): Record<string, number> {
  const places = catalog.lookupMaybe(PDFName.of('Dests'), PDFDict)?.entries() ?? []
  return Object.fromEntries(
    places.flatMap(([id, place]) => {
      const page = place instanceof PDFArray && copyOf.get(place.get(0) as PDFRef)
      return page ? [[id.decodeText(), page.objectNumber]] : []
    }),
  )
}

/** Drawings can hold layers that are switched off, such as an earlier revision: they must not appear in the book. */
const layersOf = (added: PDFDocument, copyOf: ReadonlyMap<PDFRef, PDFRef>): Layer[] =>
  added.getOptionalContentGroups().flatMap(({ ref, visible }) => {
    const copy = copyOf.get(ref)
    return copy ? [{ layer: copy.objectNumber, isShown: visible }] : []
  })
