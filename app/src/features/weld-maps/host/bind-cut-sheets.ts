// Puts the weld maps of each spool behind its printed cut sheet. It runs on the background threads.
import { PDFDocument } from '@cantoo/pdf-lib'
import { writeWhole } from '../../../base/kernel/host/files.ts'
import { pagesOfPlaces } from '../../../base/reports/host/contents-pages.ts'
import { openPdf } from '../../../base/reports/host/filed-pdf.ts'
import { joinPages, orderPages } from '../../../base/reports/host/join-pages.ts'

interface BoundSpool {
  /** The element of the print with which its sheets begin. */
  place: string
  /** A PDF of one page each. */
  maps: Uint8Array[]
}

export async function bindCutSheets(
  file: string,
  printed: Uint8Array,
  spools: BoundSpool[],
  author: string,
): Promise<void> {
  const book = await PDFDocument.load(printed)
  book.setAuthor(author)
  book.setCreator('Tolvex Weld Map')
  const pageOf = await pagesOfPlaces(book)
  const starts = [...spools.map(({ place }) => pageOf(place) - 1), book.getPageCount()]
  let pages = book.getPageCount()
  const order: number[] = []
  for (const [at, { maps }] of spools.entries()) {
    for (let page = starts[at]!; page < starts[at + 1]!; page++) order.push(page)
    for (const map of maps) {
      joinPages(book, await openPdf(map))
      order.push(pages++)
    }
  }
  orderPages(book, order)
  writeWhole(file, await book.save())
}
