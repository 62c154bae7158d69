// The last part of the book's file: what holds all pieces together, and where each object begins.
import { PDFContext, PDFHexString, PDFRef, PDFString } from '@cantoo/pdf-lib'
import { PRODUCT, WEB_SITE } from '../../product.ts'
import { ALL_PAGES, CATALOG, type Piece } from './book-piece.ts'
import { addOutline, type SectionBookmark } from './bookmarks.ts'
import { drawNumbers } from './page-numbers.ts'
import { writeObjects } from './written-objects.ts'

interface WholeBook {
  title: string
  /** In the order of the pages. */
  pieces: readonly Pick<Piece, 'branch' | 'pages' | 'layers'>[]
  marks: readonly SectionBookmark[]
  /** The first number that is free. */
  next: number
  /** Where each object begins that is written already, by its number; 0 for one that is not. */
  places: Float64Array
  /** What is written already, in bytes. */
  length: number
}

export function endOfBook({ title, pieces, marks, next, places, length }: WholeBook): Uint8Array {
  const book = PDFContext.create()
  book.largestObjectNumber = next - 1
  const pages = pieces.flatMap(piece => piece.pages)
  const branches = pieces.map(({ branch }) => PDFRef.of(branch))
  book.assign(PDFRef.of(ALL_PAGES), book.obj({ Type: 'Pages', Kids: branches, Count: pages.length }))
  drawNumbers(
    book,
    pages.map(({ label }) => label),
  )
  const layers = pieces.flatMap(piece => piece.layers)
  const ref = ({ layer }: (typeof layers)[number]) => PDFRef.of(layer)
  const outline = addOutline(book, marks)
  const catalog = {
    ...{ Type: 'Catalog', Pages: PDFRef.of(ALL_PAGES) },
    // The book opens with its bookmarks shown.
    ...(outline && { Outlines: outline, PageMode: 'UseOutlines' }),
    ...(layers.length > 0 && {
      OCProperties: { OCGs: layers.map(ref), D: { OFF: layers.filter(({ isShown }) => !isShown).map(ref) } },
    }),
  }
  book.assign(PDFRef.of(CATALOG), book.obj(catalog))
  const info = book.register(
    book.obj({
      Title: PDFHexString.fromText(title),
      ...{ Author: PDFHexString.fromText(PRODUCT), Producer: PDFHexString.fromText(PRODUCT) },
      Creator: PDFHexString.fromText(`${PRODUCT} · ${WEB_SITE}`),
      CreationDate: PDFString.fromDate(new Date()),
    }),
  )
  const written = writeObjects(book)
  const all = new Float64Array(book.largestObjectNumber + 1)
  all.set(places.subarray(0, next))
  for (const [at, number] of written.numbers.entries()) all[number] = length + written.places[at]!
  const trailer = `trailer\n<</Size ${all.length}/Root ${CATALOG} 0 R/Info ${info.objectNumber} 0 R>>`
  const start = length + written.bytes.length
  return Buffer.concat([written.bytes, Buffer.from(`${table(all)}${trailer}\nstartxref\n${start}\n%%EOF\n`)])
}

/** Every line has 20 bytes. */
function table(places: Float64Array): string {
  const lines = Array.from(places, place =>
    place > 0 ? `${String(place).padStart(10, '0')} 00000 n \n` : '0000000000 65535 f \n',
  )
  return `xref\n0 ${places.length}\n${lines.join('')}`
}
