// Reads the pages of a vector PDF as lines and texts.
import type { PDFDocumentProxy, PDFPageProxy } from 'pdfjs-dist'
import type {
  Box,
  DrawnPage,
  DrawnPath,
  PageAnnotation,
  Point,
  Segment,
  TextPiece,
} from '../../documents/common/drawn-page.ts'
import { boxOf } from '../../documents/common/geometry.ts'
import { type Matrix, mapped } from '../../documents/host/matrix.ts'
import { lib, withPdf } from '../../documents/host/open-pdf.ts'
import { cornersOf, readOperators } from '../../documents/host/page-operators.ts'
import { strokeTexts } from '../common/stroke-texts.ts'
import { joinTexts } from '../common/text-lines.ts'
import { wholePaths } from '../common/whole-paths.ts'
import { readStrokes } from './read-strokes.ts'

/** All pages, one after the other. */
export const readPdf = (bytes: Uint8Array): Promise<DrawnPage[]> =>
  withPdf(bytes, async document => {
    const pages: DrawnPage[] = []
    for (let n = 1; n <= document.numPages; n++) pages.push(await readPage(document, n))
    return pages
  })

/** Pages count from 1. */
export async function readPage(document: PDFDocumentProxy, n: number): Promise<DrawnPage> {
  const { AnnotationMode, OPS } = await lib()
  const page = await document.getPage(n)
  try {
    const { width, height, transform } = page.getViewport({ scale: 1 })
    const [operators, layers, annots] = await Promise.all([
      page.getOperatorList({ annotationMode: AnnotationMode.DISABLE }),
      document.getOptionalContentConfig(),
      annotations(page, transform as Matrix),
    ])
    const { paths, texts, pictures } = readOperators(operators, OPS, {
      view: transform as Matrix,
      isVisible: group => layers.isVisible(group),
      fontScale: name => (page.commonObjs.has(name) ? (page.commonObjs.get(name).fontMatrix?.[0] ?? 0.001) : 0.001),
    })
    const noted = texts.length ? texts : notedTexts(annots)
    const all = noted.length ? noted : await drawnTexts(paths, width, height)
    return {
      n,
      width,
      height,
      rotate: page.rotate,
      paths: wholePaths(paths),
      ...joinTexts(all),
      ...(all !== noted && all.length > 0 && { isRecognized: true }),
      annots,
      pictures: pictures.map(cornersOf).map(boxOf),
    }
  } finally {
    page.cleanup()
  }
}

/** Where a drawing program plots its letters as lines, it often notes the texts beside them. */
const notedTexts = (annots: PageAnnotation[]): TextPiece[] =>
  annots
    .filter(({ title, contents }) => /\bSHX Text$/i.test(title) && contents.trim())
    .map(({ rect, contents }) => textIn(rect, contents.trim()))

async function drawnTexts(paths: DrawnPath[], width: number, height: number): Promise<TextPiece[]> {
  const level = strokeTexts(paths)
  // On a sheet that lies on its side, each letter seems a text of its own.
  const upwards = strokeTexts(paths.map(turnedBy(([x, y]) => [height - y, x])))
  const isLying = upwards.length >= LEAST_TEXTS && (level.length === 0 || upwards.length < 0.6 * level.length)
  if (!isLying) return level.length >= LEAST_TEXTS ? readStrokes(level) : []
  const up = (await readStrokes(upwards)).map(placed(([x, y]) => [y, height - x], [0, -1]))
  if (up.some(isOfTitle)) return up
  const downwards = strokeTexts(paths.map(turnedBy(([x, y]) => [y, width - x])))
  return (await readStrokes(downwards)).map(placed(([x, y]) => [width - y, x], [0, 1]))
}

/** A sheet has a title block and a table; a few marks are no text. */
const LEAST_TEXTS = 10

const turnedBy =
  (turned: (point: Point) => Point) =>
  (path: DrawnPath): DrawnPath => {
    const [x0, y0, x1, y1] = path.bbox
    const segs = path.segs.map(([from, to]): Segment => [turned(from), turned(to)])
    return { ...path, segs, bbox: boxOf([turned([x0, y0]), turned([x1, y1])]) }
  }

const placed =
  (turned: (point: Point) => Point, dir: Point) =>
  (piece: TextPiece): TextPiece => ({ ...piece, base: turned(piece.base), dir })

/** Texts that are read upside down have no such words. */
const isOfTitle = ({ chars }: TextPiece): boolean =>
  /\b(?:DRAWING|DWG|LINE|DATE|REV|SHEET|SIZE|DESCRIPTION|PIPE|PROJECT|NOTES?|QTY|ISO|ISOMETRIC)\b/.test(
    chars.map(({ text }) => text).join(''),
  )

/** Only the box around the text is known. One that is higher than wide reads up the page. */
function textIn([x0, y0, x1, y1]: Box, text: string): TextPiece {
  const isUpright = text.length > 1 && y1 - y0 > x1 - x0
  const [length, size] = isUpright ? [y1 - y0, x1 - x0] : [x1 - x0, y1 - y0]
  const width = length / text.length
  return {
    base: isUpright ? [x1, y1] : [x0, y1],
    dir: isUpright ? [0, -1] : [1, 0],
    size,
    chars: [...text].map((char, at) => ({ text: char, from: at * width, to: (at + 1) * width })),
  }
}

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
