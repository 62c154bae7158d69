// Writes lines and texts into a PDF page as drawing programs do. Points are seen from the top left, y downwards.
import { degrees, PDFDocument, PDFName, StandardFonts } from '@cantoo/pdf-lib'
import type { Point } from '../../documents/common/drawn-page.ts'
import { STROKE_FONT } from './stroke-font.ts'

export interface PlotOptions {
  width: number
  height: number
  /** Degrees by which the viewer turns the page: its content lies on its side or head. */
  turned?: 0 | 90 | 180 | 270
  /** Nothing tells the viewer to turn it: it is seen on its side. */
  isLying?: boolean
  /** Outlines and circles are written as lines of their own. */
  isLineByLine?: boolean
  font?: keyof typeof StandardFonts
  /** At once, in words, letter by letter, or as lines without any text. */
  texts?: 'whole' | 'words' | 'letters' | 'lines'
}

export type Plot = Awaited<ReturnType<typeof plotter>>

const number = (value: number): string => value.toFixed(3)

export async function plotter(options: PlotOptions) {
  const { width, height, turned = 0, isLying, isLineByLine, font = 'Helvetica', texts = 'whole' } = options
  const document = await PDFDocument.create()
  const letters = document.embedStandardFont(StandardFonts[font])
  const content: string[] = []
  const put = (text: string) => void content.push(text)
  const path = (points: Point[]) =>
    put(points.map(([x, y], at) => `${number(x)} ${number(y)} ${at ? 'l' : 'm'}`).join(' '))
  const widthOf = (text: string, size: number) =>
    texts === 'lines'
      ? text.length * 0.7 * size
      : [...text].reduce((sum, char) => sum + letters.widthOfTextAtSize(char, size), 0)

  const plot = {
    width,
    height,
    /** Of what is filled: 0 is black, 1 white. */
    color: (grey: number) => put(`${grey} g`),
    pen: (lineWidth: number) => put(`${number(lineWidth)} w`),
    line(points: Point[], closed = false) {
      if (isLineByLine && points.length > 2) {
        const ends = closed ? [...points.slice(1), points[0]!] : points.slice(1)
        ends.forEach((end, at) => {
          plot.line([points[at]!, end])
        })
        return
      }
      path(points)
      put(closed ? 'h S' : 'S')
    },
    fill(points: Point[]) {
      path(points)
      put('h f')
    },
    /** Round the corner. */
    curve(from: Point, corner: Point, to: Point) {
      const inner = (end: Point): Point => [(end[0] + 2 * corner[0]) / 3, (end[1] + 2 * corner[1]) / 3]
      put(`${from.map(number).join(' ')} m ${[inner(from), inner(to), to].flat().map(number).join(' ')} c S`)
    },
    circle([x, y]: Point, r: number, paint: 'S' | 'f' | 'B' = 'S') {
      if (isLineByLine && paint === 'S') {
        const chords = Array.from({ length: 20 }, (_, at) => (at * Math.PI) / 10)
        const rim = chords.map((angle): Point => [x + r * Math.cos(angle), y + r * Math.sin(angle)])
        plot.line(rim, true)
        return
      }
      const k = 0.5523 * r
      put(`${number(x + r)} ${number(y)} m`)
      const quarter = (...points: number[]) => put(`${points.map(number).join(' ')} c`)
      quarter(x + r, y + k, x + k, y + r, x, y + r)
      quarter(x - k, y + r, x - r, y + k, x - r, y)
      quarter(x - r, y - k, x - k, y - r, x, y - r)
      quarter(x + k, y - r, x + r, y - k, x + r, y)
      put(`h ${paint}`)
    },
    widthOf,
    /** `at` is the start of the baseline. */
    text(text: string, at: Point, size: number, turn = 0) {
      const angle = (turn * Math.PI) / 180
      const [cos, sin] = [Math.cos(angle), Math.sin(angle)]
      if (texts === 'lines') {
        for (const line of strokesOf(text, size))
          plot.line(line.map(([x, y]) => [at[0] + x * cos + y * sin, at[1] + x * sin - y * cos]))
        return
      }
      const parts = texts === 'whole' ? [text] : texts === 'words' ? text.split(/(?<= )/) : [...text]
      let along = 0
      for (const part of parts) {
        const place = [cos, sin, sin, -cos, at[0] + along * cos, at[1] + along * sin].map(number).join(' ')
        put(`BT /F ${number(size)} Tf ${place} Tm (${part.trimEnd().replace(/[()\\]/g, '\\$&')}) Tj ET`)
        along += widthOf(part, size)
      }
    },
    async save(): Promise<Uint8Array> {
      const isSide = turned % 180 !== 0
      const page = document.addPage(isSide ? [height, width] : [width, height])
      const place = {
        0: [1, 0, 0, -1, 0, height],
        90: [0, 1, 1, 0, 0, 0],
        180: [-1, 0, 0, 1, width, 0],
        270: [0, -1, -1, 0, height, width],
      }[turned]
      const stream = document.context.flateStream(`${place.join(' ')} cm\n1 J 1 j\n${content.join('\n')}`)
      page.node.set(PDFName.of('Contents'), document.context.register(stream))
      page.node.setFontDictionary(PDFName.of('F'), letters.ref)
      page.setRotation(degrees(isLying ? 0 : turned))
      return document.save()
    },
  }
  return plot
}

function strokesOf(text: string, size: number): Point[][] {
  return [...text.toUpperCase()].flatMap((char, at) =>
    (STROKE_FONT[char] ?? '')
      .split(' ')
      .map(line =>
        (line.match(/../g) ?? []).map(([x, y]): Point => [((Number(x) + at * 5.6) * size) / 8, (Number(y) * size) / 8]),
      ),
  )
}
