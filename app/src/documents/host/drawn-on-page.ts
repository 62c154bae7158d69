// What is drawn on a page of a PDF besides its text layer: the lines of tables, letters as outlines, and scans.
import type { PDFPageProxy } from 'pdfjs-dist'
import type { DrawnPath } from '../common/drawn-page.ts'
import { lib } from './open-pdf.ts'
import { type Matrix, type PlacedPicture, readOperators } from './page-operators.ts'

export async function drawnOn(
  page: PDFPageProxy,
  view: Matrix,
): Promise<{ paths: DrawnPath[]; pictures: PlacedPicture[] }> {
  const { AnnotationMode, OPS } = await lib()
  const operators = await page.getOperatorList({ annotationMode: AnnotationMode.DISABLE })
  return readOperators(operators, OPS, { view, isVisible: () => true, fontScale: () => 0.001 })
}
