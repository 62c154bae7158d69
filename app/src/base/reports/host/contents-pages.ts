// Page numbers for the contents of a document. Only its print tells them, so that it is printed a second time.

const PLACE = /(?<=<i data-page-of="([^"]*)">)/g

/** `<i data-page-of="scope"></i>` gets the number of the page on which the element `scope` stands. */
export async function printWithContents(
  html: string,
  print: (html: string) => Promise<Uint8Array>,
): Promise<Uint8Array> {
  const pdf = await print(html)
  if (html.search(PLACE) < 0) return pdf
  // Few need it, and it would make every start slower.
  const { PDFArray, PDFDict, PDFDocument, PDFName } = await import('@cantoo/pdf-lib')
  const document = await PDFDocument.load(pdf)
  const pages: unknown[] = document.getPages().map(({ ref }) => ref)
  const places = document.catalog.lookupMaybe(PDFName.of('Dests'), PDFDict)
  const pageOf = (id: string) => {
    const [page] = places?.lookupMaybe(PDFName.of(id), PDFArray)?.asArray() ?? []
    return pages.indexOf(page) + 1
  }
  return print(fillPages(html, pageOf))
}

/** Without a page its place stays empty. */
export const fillPages = (html: string, pageOf: (id: string) => number | undefined): string =>
  html.replace(PLACE, (_, id) => pageOf(id)?.toLocaleString('en') || '')
