// What a weld map project reads off the pages of a PDF. These functions run on the background threads.
import { readFile } from 'node:fs/promises'
import type { PDFDocumentProxy } from 'pdfjs-dist'
import type { DrawnPage, Point } from '../../documents/common/drawn-page.ts'
import { withPdf } from '../../documents/host/open-pdf.ts'
import { analyse, reorder } from '../common/analyse.ts'
import { readBom, readCuts } from '../common/bill-of-materials.ts'
import { isCover, isVector } from '../common/iso-sheet.ts'
import { DEFAULT_PROFILE, patternsOf } from '../common/profile.ts'
import type { BomItem, CutPiece, Detection, DetectionProfile, JointKind } from '../common/records.ts'
import { drawingNumber, lineNumber, linesBySize, revision, sheetLabel } from '../common/title-block.ts'
import { uprightView } from '../common/usual-view.ts'
import { whyClosed } from './read-isometric.ts'
import { readPage } from './read-pages.ts'

export interface SheetTitle {
  width: number
  height: number
  /** Blank when the title block has none. */
  number: string
  rev: string
  sheetLabel: string
  vector: boolean
  isCover: boolean
  /** Its texts without blanks, in capitals. */
  words: string[]
}

/** Of pages `from` to `to`, as far as there are any. */
export const readTitles = (file: string, from: number, to: number): Promise<{ sheets: SheetTitle[]; pages: number }> =>
  fromPdf(file, async document => {
    const pages = document.numPages
    const sheets: SheetTitle[] = []
    for (let n = from; n <= Math.min(to, pages); n++) sheets.push(titleOf(await readPage(document, n)))
    return { sheets, pages }
  })

function titleOf(page: DrawnPage): SheetTitle {
  const upright = uprightView(page).page
  // A short pipe has few lines. Its welds tell it from a scan.
  const vector = isVector(page) || analyse(page).joints.length > 0
  return {
    width: page.width,
    height: page.height,
    number: drawingNumber(upright),
    rev: revision(upright),
    sheetLabel: sheetLabel(upright),
    vector,
    isCover: !vector && isCover(page),
    words: page.runs.map(({ str }) => str.replace(/\s/g, '').toUpperCase()),
  }
}

interface DrawingFacts extends Materials {
  found: Detection
  /** The first line number of each pipe size. */
  lineBySize: Record<string, string>
  /** Where no text names a line with its size. */
  line: string
}

export interface Materials {
  bom: BomItem[]
  cuts: CutPiece[]
}

/** Pages count from 0. */
export const readDrawing = (
  file: string,
  page: number,
  number: string,
  profile: Partial<DetectionProfile>,
): Promise<DrawingFacts> =>
  onPage(file, page, drawn => {
    const { linePattern } = patternsOf({ ...DEFAULT_PROFILE, ...profile })
    const upright = uprightView(drawn).page
    return {
      found: analyse(drawn, profile),
      lineBySize: linesBySize(upright, linePattern),
      line: lineNumber(upright, linePattern, number),
      ...materialsOn(drawn),
    }
  })

export const readMaterialLists = (file: string, page: number): Promise<Materials> => onPage(file, page, materialsOn)

function materialsOn(page: DrawnPage): Materials {
  const { runs } = uprightView(page).page
  const cuts = readCuts(runs)
  return { bom: readBom(runs).items, cuts: page.isRecognized ? cuts.map(cut => ({ ...cut, check: true })) : cuts }
}

/** Positions of the joints along the pipe, from `start`; without a readable page, from each to the nearest. */
export const readOrder = (
  file: string,
  page: number,
  joints: { pt: Point; kind: JointKind }[],
  start: Point | undefined,
  gap: number,
): Promise<number[]> => {
  const order = (drawn: DrawnPage) => reorder(drawn, joints, start, gap)
  return onPage(file, page, order).catch(() => order(NOTHING))
}

const NOTHING: DrawnPage = {
  n: 1,
  width: 0,
  height: 0,
  rotate: 0,
  paths: [],
  runs: [],
  chars: [],
  annots: [],
  pictures: [],
}

const onPage = <Answer>(file: string, page: number, read: (drawn: DrawnPage) => Answer): Promise<Answer> =>
  fromPdf(file, async document => read(await readPage(document, page + 1)))

async function fromPdf<Answer>(file: string, read: (document: PDFDocumentProxy) => Promise<Answer>): Promise<Answer> {
  const bytes = await readFile(file)
  try {
    return await withPdf(bytes, read)
  } catch (failure) {
    throw new Error(whyClosed(failure as Error), { cause: failure })
  }
}
