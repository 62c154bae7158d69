// The number that every page has in the turnover book, at its upper right corner. Scans and drawings keep their own
// numbers, and it is drawn upright and in proportion on each of them. How many pages there are is known last: so each
// page only names the drawing of its number, which is written then.
import { PDFArray, type PDFContext, PDFDict, PDFName, type PDFPage, PDFRawStream, PDFRef } from '@cantoo/pdf-lib'

const NAME = 'BookPage'
/** In points on every sheet: further out printers leave it white, further in drawings have their frame. */
const FROM_EDGE = 8
/** In points on a letter sheet. */
const [WIDTH, HEIGHT] = [150, 9]
const LETTER_WIDTH = 612

/** Answers the number of the object that will draw the page's number. */
export function placeForNumber(book: PDFContext): (page: PDFPage, node: PDFDict) => number {
  const draw = (operators: string) => book.register(PDFRawStream.of(book.obj({}), Buffer.from(operators)))
  // What a page sets for itself, such as a scale, ends before its number is drawn.
  let begin: PDFRef | undefined
  return (page, node) => {
    const label = book.nextRef()
    const resources = ownDict(book, node, 'Resources')
    ownDict(book, resources, 'XObject').set(PDFName.of(NAME), label)
    begin ??= draw('q\n')
    const place = cornerOf(page).map(value => value.toFixed(3))
    const end = draw(`\nQ q ${place.join(' ')} cm /${NAME} Do Q\n`)
    node.set(PDFName.Contents, book.obj([begin, ...contentsOf(book, node), end]))
    return label.objectNumber
  }
}

/** Other pages may share what the page has there. */
function ownDict(book: PDFContext, parent: PDFDict, name: string): PDFDict {
  const shared = parent.lookupMaybe(PDFName.of(name), PDFDict)
  const own = shared?.clone(book) ?? book.obj({})
  parent.set(PDFName.of(name), own)
  return own
}

function contentsOf(book: PDFContext, node: PDFDict) {
  const entry = node.get(PDFName.Contents)
  const contents = book.lookup(entry)
  if (contents instanceof PDFArray) return contents.asArray()
  return entry instanceof PDFRef && contents ? [entry] : []
}

/** Moves, turns and scales what follows to the corner that the reader sees at the upper right. */
function cornerOf(page: PDFPage): number[] {
  const { x, y, width, height } = shownPart(page)
  const scale = Math.min(width, height) / LETTER_WIDTH
  const [left, bottom] = [x + FROM_EDGE, y + FROM_EDGE]
  const [right, top] = [x + width - FROM_EDGE, y + height - FROM_EDGE]
  switch (((page.getRotation().angle % 360) + 360) % 360) {
    case 90:
      return [0, scale, -scale, 0, left, top]
    case 180:
      return [-scale, 0, 0, -scale, left, bottom]
    case 270:
      return [0, -scale, scale, 0, right, bottom]
    default:
      return [scale, 0, 0, scale, right, top]
  }
}

function shownPart(page: PDFPage) {
  const [crop, media] = [page.getCropBox(), page.getMediaBox()]
  const [x, y] = [Math.max(crop.x, media.x), Math.max(crop.y, media.y)]
  const width = Math.min(crop.x + crop.width, media.x + media.width) - x
  const height = Math.min(crop.y + crop.height, media.y + media.height) - y
  return width > 0 && height > 0 ? { x, y, width, height } : media
}

/** What draws the numbers of all pages. `labels` are the objects that the pages name, in their order. */
export function drawNumbers(book: PDFContext, labels: readonly number[]): void {
  const font = book.register(book.obj({ Type: 'Font', Subtype: 'Type1', BaseFont: 'Helvetica' }))
  const shared = {
    ...{ Type: 'XObject', Subtype: 'Form', BBox: [-WIDTH, -HEIGHT, 0, 0] },
    Resources: { Font: { F: font } },
  }
  const all = labels.length.toLocaleString('en')
  for (const [at, label] of labels.entries()) {
    const text = `Book page ${(at + 1).toLocaleString('en')} of ${all}`
    const width = widthOf(text)
    const background = `1 g ${-width - 4} ${-HEIGHT} ${width + 4} ${HEIGHT} re f`
    const drawing = `${background} 0.3 g BT /F ${SIZE} Tf ${-width - 2} -7 Td (${text}) Tj ET`
    book.assign(PDFRef.of(label), PDFRawStream.of(book.obj(shared), Buffer.from(drawing)))
  }
}

const SIZE = 7

/** Of Helvetica, in thousandths of its size. */
const WIDTHS: Record<string, number> = { ' ': 278, ',': 278, f: 278, B: 667, k: 500 }

const widthOf = (text: string): number =>
  ([...text].reduce((sum, letter) => sum + (WIDTHS[letter] ?? 556), 0) * SIZE) / 1000
