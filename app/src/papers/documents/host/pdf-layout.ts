// The texts of a PDF page by page, as lines and cells. It runs on a background thread.
import type { PDFPageProxy } from 'pdfjs-dist'
import type { LayoutPage } from '../../readers/document.ts'
import { drawnOn } from './drawn-on-page.ts'
import { pageLines } from './page-lines.ts'
import { typedTexts } from './page-texts.ts'
import { type ReadPages, readPages } from './pdf-pages.ts'
import { boxOf } from './pieces.ts'
import { ruledTables } from './ruled-tables.ts'
import { type UprightTexts, uprightTexts } from './upright-texts.ts'
import { withWholeCells } from './whole-cells.ts'

export const readPdfLayout = (file: string, from: number, to: number): Promise<ReadPages<LayoutPage>> =>
  readPages(file, from, to, async (page, own) => {
    const [main, ...others] = uprightTexts([...own, ...(await typedTexts(page))])
    const upright = main ? withWholeCells(main.pieces, await tablesOf(page, main)) : []
    const turned = others.flatMap(({ pieces }) => pageLines(pieces))
    return { page: page.pageNumber, lines: [...pageLines(upright), ...turned] }
  })

const tablesOf = async (page: PDFPageProxy, { view, pieces }: UprightTexts) =>
  ruledTables((await drawnOn(page, view)).paths, pieces.map(boxOf))
