// The lines that are drawn on a page of a PDF, by which its tables are found.
import type { PDFPageProxy } from 'pdfjs-dist'
import type { DrawnPath } from '../../isometrics/common/drawn-page.ts'
import { lib } from '../../isometrics/host/open-pdf.ts'
import { type Matrix, readOperators } from '../../isometrics/host/page-operators.ts'

export async function drawnPaths(page: PDFPageProxy, view: Matrix): Promise<DrawnPath[]> {
  const { AnnotationMode, OPS } = await lib()
  const operators = await page.getOperatorList({ annotationMode: AnnotationMode.DISABLE })
  return readOperators(operators, OPS, { view, isVisible: () => true, fontScale: () => 0.001 }).paths
}
