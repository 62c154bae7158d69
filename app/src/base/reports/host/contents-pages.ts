// Page numbers for the contents of a document. Only its print tells them, so that it is printed a second time.
import type { PDFDocument } from '@cantoo/pdf-lib'

const PLACE = /(?<=<i data-page-of="([^"]*)">)/g

/** `<i data-page-of="scope"></i>` gets the number of the page on which the element `scope` stands. */
export async function printWithContents(
  html: string,
  print: (html: string) => Promise<Uint8Array>,
): Promise<Uint8Array> {
  const pdf = await print(html)
  if (html.search(PLACE) < 0) return pdf
  // Few need it, and it would make every start slower.
  const { PDFDocument } = await import('@cantoo/pdf-lib')
  return print(fillPages(html, await pagesOfPlaces(await PDFDocument.load(pdf))))
}

/** Answers on which page of a print an element stands, by its id. Only those that a link leads to are known; others have 0. */
export async function pagesOfPlaces(document: PDFDocument): Promise<(id: string) => number> {
  const { PDFArray, PDFDict, PDFName } = await import('@cantoo/pdf-lib')
  const pages: unknown[] = document.getPages().map(({ ref }) => ref)
  const places = document.catalog.lookupMaybe(PDFName.of('Dests'), PDFDict)
  return id => {
    const [page] = places?.lookupMaybe(PDFName.of(id), PDFArray)?.asArray() ?? []
    return pages.indexOf(page) + 1
  }
}

/** Without a page its place stays empty. */
export const fillPages = (html: string, pageOf: (id: string) => number | undefined): string =>
  html.replace(PLACE, (_, id) => pageOf(id)?.toLocaleString('en') || '')
