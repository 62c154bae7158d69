// Many programs plot a drawing on its side and have it shown turned. Markups would lie on their side as well: so the
// page is turned itself, and looks as before.
import {
  concatTransformationMatrix,
  degrees,
  PDFArray,
  PDFDict,
  PDFName,
  PDFNumber,
  type PDFPage,
  PDFStream,
  popGraphicsState,
  pushGraphicsState,
} from '@cantoo/pdf-lib'

type Matrix = [number, number, number, number, number, number]

export function makeUpright(page: PDFPage): void {
  const turned = (((page.getRotation().angle % 360) + 360) % 360) as keyof typeof TURNS
  if (!TURNS[turned]) return
  const { node, doc } = page
  const { x, y, width, height } = page.getCropBox()
  const matrix = TURNS[turned](x, y, width, height)
  const { context } = doc
  const before = context.register(context.contentStream([pushGraphicsState(), concatTransformationMatrix(...matrix)]))
  const after = context.register(context.contentStream([popGraphicsState()]))
  node.normalize()
  node.wrapContentStreams(before, after)

  for (const box of ['CropBox', 'TrimBox', 'BleedBox', 'ArtBox']) node.delete(PDFName.of(box))
  const isOnSide = turned !== 180
  page.setMediaBox(0, 0, isOnSide ? height : width, isOnSide ? width : height)
  page.setRotation(degrees(0))
  const drawings = new Set<PDFStream>()
  for (const entry of node.Annots()?.asArray() ?? []) {
    const annotation = context.lookup(entry)
    if (annotation instanceof PDFDict) turnAnnotation(annotation, matrix, drawings)
  }
}

/** From the page as it is stored to the page as it is seen, by its angle, with the box that is seen of it. */
const TURNS = {
  90: (x: number, y: number, width: number, _: number): Matrix => [0, -1, 1, 0, -y, width + x],
  180: (x: number, y: number, width: number, height: number): Matrix => [-1, 0, 0, -1, width + x, height + y],
  270: (x: number, y: number, _: number, height: number): Matrix => [0, 1, -1, 0, height + y, -x],
}

/** Places of notes and markups, as pairs of numbers. */
const PLACES = ['Rect', 'QuadPoints', 'L', 'Vertices', 'CL', 'InkList']

/** `drawings` are those that are turned already: several annotations may share one. */
function turnAnnotation(annotation: PDFDict, matrix: Matrix, drawings: Set<PDFStream>): void {
  for (const name of PLACES) {
    const places = annotation.lookup(PDFName.of(name))
    if (places instanceof PDFArray) annotation.set(PDFName.of(name), annotation.context.obj(turnPlaces(places, matrix)))
  }
  const [a, b, c, d] = matrix
  for (const drawing of streamsIn(annotation.lookup(PDFName.of('AP')))) {
    if (drawings.has(drawing)) continue
    drawings.add(drawing)
    const own = drawing.dict.lookup(PDFName.of('Matrix'))
    const [e, f, g, h, i, j] = own instanceof PDFArray ? numbersIn(own) : [1, 0, 0, 1, 0, 0]
    const turned = [
      a * e! + c * f!,
      b * e! + d * f!,
      a * g! + c * h!,
      b * g! + d * h!,
      a * i! + c * j!,
      b * i! + d * j!,
    ]
    drawing.dict.set(PDFName.of('Matrix'), drawing.dict.context.obj(turned))
  }
}

/** One for each state, such as a tick box has. */
function streamsIn(given: unknown): PDFStream[] {
  if (given instanceof PDFStream) return [given]
  return given instanceof PDFDict ? given.keys().flatMap(key => streamsIn(given.lookup(key))) : []
}

type Places = number[] | Places[]

function turnPlaces(places: PDFArray, matrix: Matrix): Places {
  if (places.lookup(0) instanceof PDFArray)
    return places.asArray().map((_, at) => turnPlaces(places.lookup(at, PDFArray), matrix)) as Places[]
  const [a, b, c, d, e, f] = matrix
  const numbers = numbersIn(places)
  return numbers.map((number, at) =>
    at % 2 === 0 ? a * number + c * numbers[at + 1]! + e : b * numbers[at - 1]! + d * number + f,
  )
}

const numbersIn = (list: PDFArray): number[] =>
  list.asArray().map((_, at) => {
    const number = list.lookup(at)
    return number instanceof PDFNumber ? number.asNumber() : 0
  })
