// What is drawn on a page of a PDF besides its text layer: the lines of tables, letters as outlines, and scans.
import type { PDFPageProxy } from 'pdfjs-dist'
import type { DrawnPath } from '../common/drawn-page.ts'
import type { Matrix } from './matrix.ts'
import { lib } from './open-pdf.ts'
import { type PlacedPicture, readOperators } from './page-operators.ts'

/** `withLetters`: the outlines of those that fonts draw are among the paths. */
export async function drawnOn(
  page: PDFPageProxy,
  view: Matrix,
  withLetters = false,
): Promise<{ paths: DrawnPath[]; pictures: PlacedPicture[] }> {
  const { AnnotationMode, OPS } = await lib()
  const operators = await page.getOperatorList({ annotationMode: AnnotationMode.DISABLE })
  const outlineOf = (font: string, letter: string): Float32Array | undefined => {
    const name = `${font}_path_${letter}`
    return page.commonObjs.has(name) ? page.commonObjs.get(name)?.path : undefined
  }
  return readOperators(operators, OPS, {
    view,
    isVisible: () => true,
    fontScale: () => 0.001,
    ...(withLetters && { outlineOf }),
  })
}
