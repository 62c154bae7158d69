// The text layer of a PDF page by page, as lines and cells. It runs on a background thread.
import type { LayoutPage } from '../../readers/document.ts'
import { pageLines } from './page-lines.ts'
import { type ReadPages, readPages } from './pdf-pages.ts'
import { uprightTexts } from './upright-texts.ts'

export const readPdfLayout = (file: string, from: number, to: number): Promise<ReadPages<LayoutPage>> =>
  readPages(file, from, to, async page => {
    const texts = uprightTexts(await page.getTextContent())
    return { page: page.pageNumber, lines: texts.flatMap(({ pieces }) => pageLines(pieces)) }
  })
