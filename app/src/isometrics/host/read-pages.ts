// Reads the pages of a vector PDF as lines and texts.
import type { PDFDocumentProxy, PDFPageProxy } from 'pdfjs-dist'
import type { DrawnPage, PageAnnotation } from '../common/drawn-page.ts'
import { boxOf } from '../common/geometry.ts'
import { joinTexts } from '../common/text-lines.ts'
import { lib, openPdf } from './open-pdf.ts'
import { type Matrix, mapped, readOperators } from './page-operators.ts'

/** All pages, one after the other. Fails on a file that is damaged or locked. */
export async function readPdf(bytes: Uint8Array): Promise<DrawnPage[]> {
  // A page that fails ends the whole read, and the pages before it are lost with it.
  const document = await openPdf(bytes)
  try {
    const pages: DrawnPage[] = []
    for (let n = 1; n <= document.numPages; n++) pages.push(await readPage(document, n))
    return pages
  } finally {
    await document.loadingTask.destroy()
  }
}

/** Pages count from 1. */
export async function readPage(document: PDFDocumentProxy, n: number): Promise<DrawnPage> {
  const { AnnotationMode, OPS } = await lib()
  const page = await document.getPage(n)
  try {
    // The viewport's size and transform already include the page's rotation, so paths, texts and
    // annotations mapped with this one matrix share the same coordinates.
    const { width, height, transform } = page.getViewport({ scale: 1 })
    // Annotations are left out of the operator list because they are handed over separately in
    // `annots`; otherwise they could turn up twice.
    const [operators, layers, annots] = await Promise.all([
      page.getOperatorList({ annotationMode: AnnotationMode.DISABLE }),
      document.getOptionalContentConfig(),
      annotations(page, transform as Matrix),
    ])
    const { paths, texts } = readOperators(operators, OPS, {
      view: transform as Matrix,
      isVisible: group => layers.isVisible(group),
      // `commonObjs.get` throws for a font that has not arrived, so `has` is asked first. With the
      // fallback of 0.001, 500 font units make half a type size.
      fontScale: name => (page.commonObjs.has(name) ? (page.commonObjs.get(name).fontMatrix?.[0] ?? 0.001) : 0.001),
    })
    return { n, width, height, rotate: page.rotate, paths, ...joinTexts(texts), annots }
  } finally {
    page.cleanup()
  }
}

/**
 * Corners are mapped first and boxed afterwards, since the view can flip or turn them. An
 * annotation without a rectangle is dropped.
 */
async function annotations(page: PDFPageProxy, view: Matrix): Promise<PageAnnotation[]> {
  const all = await page.getAnnotations()
  return all
    .filter(({ rect }) => rect)
    .map(({ subtype, rect: [x0, y0, x1, y1], lineCoordinates: line, contentsObj, titleObj }) => ({
      subtype,
      rect: boxOf([mapped(view, x0, y0), mapped(view, x1, y1)]),
      line: line ? [mapped(view, line[0], line[1]), mapped(view, line[2], line[3])] : null,
      contents: contentsObj?.str ?? '',
      title: titleObj?.str ?? '',
    }))
}
