// The texts of a PDF page by page, as lines and cells. It runs on a background thread.
import type { PDFPageProxy } from 'pdfjs-dist'
import type { LayoutPage } from '../../readers/document.ts'
import { drawnOn } from './drawn-on-page.ts'
import { headingsOverValues } from './headings-over-values.ts'
import { pageLines } from './page-lines.ts'
import { typedTexts } from './page-texts.ts'
import { type ReadPages, readPages } from './pdf-pages.ts'
import { boxOf } from './pieces.ts'
import { withRaisedSigns } from './raised-signs.ts'
import { ruledTables } from './ruled-tables.ts'
import { turnedHeadings } from './turned-headings.ts'
import { type UprightTexts, uprightTexts } from './upright-texts.ts'
import { withWholeCells } from './whole-cells.ts'

export const readPdfLayout = (file: string, from: number, to: number): Promise<ReadPages<LayoutPage>> =>
  readPages(file, from, to, async (page, own) => {
    // Values typed into form fields join the page's own texts before these are sorted by
    // direction, so they share lines with their labels. The scan check in readPages sees `own`
    // alone: a filled form on a scan is still a scan.
    const [first, ...others] = uprightTexts([...own, ...(await typedTexts(page))])
    if (!first) return { page: page.pageNumber, lines: [] }
    const main = { ...first, pieces: withRaisedSigns(first.pieces) }
    const tables = await tablesOf(page, main)
    const turned = turnedHeadings(main, others, tables)
    // `turned.others` stands in the order of `others`, so the index brings each set of pieces back
    // to its own view.
    const rest = others.map((texts, at) => ({ ...texts, pieces: turned.others[at]! }))
    const open = headingsOverValues(main, rest)
    const upright = withWholeCells([...main.pieces, ...turned.headings, ...open.headings], tables)
    // Each direction makes its own lines, so level and turned texts never mix in one. Those of the
    // main direction come first.
    const lines = [upright, ...open.others].flatMap(pieces => pageLines(pieces))
    return { page: page.pageNumber, lines }
  })

const tablesOf = async (page: PDFPageProxy, { view, pieces }: UprightTexts) =>
  ruledTables((await drawnOn(page, view)).paths, pieces.map(boxOf))
