// Follows the drawing operators of a PDF page and notes what they paint: lines, pieces of text, and pictures.
import type { OPS } from 'pdfjs-dist'
import type { DrawnPath, Point, TextPiece } from '../common/drawn-page.ts'
import { boxOf } from '../common/geometry.ts'
import { type Matrix, mapped, product, scaleOf } from './matrix.ts'
import { CLOSE, partsOf } from './path-parts.ts'

interface PageFacts {
  /** From PDF units to the page as seen. */
  view: Matrix
  /** Whether a layer is switched on. */
  isVisible(layer: unknown): boolean
  /** Of the units in which a font gives its widths. */
  fontScale(font: string): number
  /** The outline of a letter, in the size 1; without it letters are no paths. */
  outlineOf?(font: string, letter: string): Float32Array | undefined
}

export interface PlacedPicture {
  /** The pixels, or the name under which the library keeps them, also as `data` of a mask. */
  source: string | { data: string | Uint8Array | Uint8ClampedArray; width: number; height: number; kind?: number }
  /** From the unit square, whose y grows up, to the page as seen. */
  matrix: Matrix
}

/** Where a picture lies. */
export const cornersOf = ({ matrix }: PlacedPicture): Point[] => [
  mapped(matrix, 0, 0),
  mapped(matrix, 0, 1),
  mapped(matrix, 1, 0),
  mapped(matrix, 1, 1),
]

/** A blank is not in its font, which would draw an empty box for it. */
type Glyph = number | { unicode: string; fontChar: string; isInFont: boolean; width: number; isSpace: boolean }

/** What `save` keeps and `restore` brings back. */
interface State {
  matrix: Matrix
  lineWidth: number
  /** As #rrggbb. */
  fillColor: string
  font: string
  fontScale: number
  fontSize: number
  charSpacing: number
  wordSpacing: number
  stretch: number
  leading: number
  rise: number
}

const START: State = {
  matrix: [1, 0, 0, 1, 0, 0],
  lineWidth: 1,
  fillColor: '#000000',
  font: '',
  fontScale: 0.001,
  fontSize: 0,
  charSpacing: 0,
  wordSpacing: 0,
  stretch: 1,
  leading: 0,
  rise: 0,
}

export function readOperators(
  { fnArray, argsArray }: { fnArray: number[]; argsArray: unknown[] },
  ops: typeof OPS,
  { view, isVisible, fontScale, outlineOf }: PageFacts,
): { paths: DrawnPath[]; texts: TextPiece[]; pictures: PlacedPicture[] } {
  const paths: DrawnPath[] = []
  const texts: TextPiece[] = []
  const pictures: PlacedPicture[] = []
  const saved: State[] = []
  let state = { ...START, matrix: view }
  /** Where the next glyph goes: the line's own matrix, the start of the line in it, and the way along it. */
  let line: Matrix = START.matrix
  let [lineX, lineY, along] = [0, 0, 0]
  /** One entry for each open piece of marked content: whether it hides what it holds. */
  const hidden: boolean[] = []

  const save = () => void saved.push({ ...state })
  const restore = () => {
    state = saved.pop() ?? state
  }
  const set = (change: Partial<State>) => void Object.assign(state, change)
  const transform = (matrix: Matrix) => set({ matrix: product(state.matrix, matrix) })
  const startLine = (matrix: Matrix) => {
    line = matrix
    lineX = lineY = along = 0
  }
  const setFont = (font: string, fontSize: number) => set({ font, fontScale: fontScale(font), fontSize })
  const moveText = (x: number, y: number) => {
    lineX += x
    lineY += y
    along = 0
  }

  const fills = new Set([
    ops.fill,
    ops.eoFill,
    ops.fillStroke,
    ops.eoFillStroke,
    ops.closeFillStroke,
    ops.closeEOFillStroke,
  ])
  const closes = new Set([ops.closeStroke, ops.closeFillStroke, ops.closeEOFillStroke])
  const strokes = new Set([ops.stroke, ops.fillStroke, ops.eoFillStroke, ...closes])

  function paint(operator: number, data: Float32Array | null): void {
    const stroke = strokes.has(operator)
    // White hides the lines under a text or an empty circle, and is not seen itself.
    const fill = fills.has(operator) && state.fillColor !== '#ffffff'
    if (!data || hidden.includes(true) || !(fill || stroke)) return
    const lw = state.lineWidth * scaleOf(state.matrix)
    // The library adds the closing line of "close and stroke", which the path does not hold itself.
    const end = closes.has(operator) && data.at(-1) === CLOSE ? data.length - 1 : data.length
    for (const part of partsOf(data, end, state.matrix))
      paths.push({ ...part, fill, stroke, lw, bbox: boxOf(part.pts) })
  }

  function drawLetter(letter: string, matrix: Matrix): void {
    const { font, fontSize, stretch, rise } = state
    const outline = outlineOf?.(font, letter)
    if (!outline) return
    const place: Matrix = [fontSize * stretch, 0, 0, fontSize, lineX + along * stretch, lineY + rise]
    for (const part of partsOf(outline, outline.length, product(matrix, place)))
      paths.push({ ...part, fill: true, stroke: false, lw: 0, bbox: boxOf(part.pts) })
  }

  function showText(glyphs: Glyph[]): void {
    const { fontSize, stretch, charSpacing, wordSpacing } = state
    const matrix = product(state.matrix, line)
    const x = (at: number) => mapped(matrix, lineX + at * stretch, lineY + state.rise)
    const chars: TextPiece['chars'] = []
    const start = along
    for (const glyph of glyphs) {
      if (typeof glyph === 'number') {
        along -= (glyph * fontSize) / 1000
        continue
      }
      if (glyph.isInFont) drawLetter(glyph.fontChar, matrix)
      const width = glyph.width * state.fontScale * fontSize
      chars.push({ text: glyph.unicode, from: along - start, to: along - start + width })
      along += width + charSpacing + (glyph.isSpace ? wordSpacing : 0)
    }
    if (hidden.includes(true) || !chars.some(({ text }) => text.trim())) return
    const [a, b, c, d] = matrix
    const unit = Math.hypot(a, b) * stretch
    const sign = Math.sign(fontSize * stretch) || 1
    texts.push({
      base: x(start),
      dir: unit ? [(a * sign) / Math.hypot(a, b), (b * sign) / Math.hypot(a, b)] : [1, 0],
      size: Math.abs(fontSize) * Math.hypot(c, d) || 8,
      chars: chars.map(({ text, from, to }) => ({ text, from: Math.abs(from * unit), to: Math.abs(to * unit) })),
    })
  }

  function paintPicture(source: PlacedPicture['source']): void {
    if (!hidden.includes(true)) pictures.push({ source, matrix: state.matrix })
  }

  // biome-ignore lint/suspicious/noExplicitAny: each operator has arguments of its own
  const effects: Record<number, (...args: any[]) => void> = {
    [ops.save]: save,
    [ops.restore]: restore,
    [ops.transform]: (...matrix) => transform(matrix as Matrix),
    [ops.paintFormXObjectBegin](matrix: Matrix | null) {
      save()
      if (matrix) transform(matrix)
    },
    [ops.paintFormXObjectEnd]: restore,
    [ops.setFillRGBColor]: fillColor => set({ fillColor }),
    [ops.setLineWidth]: lineWidth => set({ lineWidth }),
    [ops.setGState](entries: [string, unknown][]) {
      for (const [key, value] of entries) {
        if (key === 'LW') set({ lineWidth: value as number })
        if (key === 'Font') setFont(...(value as [string, number]))
      }
    },
    [ops.constructPath]: (operator: number, [data]: [Float32Array | null]) => paint(operator, data),
    [ops.beginMarkedContent]: () => void hidden.push(false),
    [ops.beginMarkedContentProps]: (tag, layer) => void hidden.push(tag === 'OC' && !isVisible(layer)),
    [ops.endMarkedContent]: () => void hidden.pop(),
    [ops.beginText]: () => startLine(START.matrix),
    [ops.setTextMatrix]: startLine,
    [ops.moveText]: moveText,
    [ops.setLeadingMoveText](x: number, y: number) {
      state.leading = -y
      moveText(x, y)
    },
    [ops.nextLine]: () => moveText(0, -state.leading),
    [ops.setLeading]: leading => set({ leading }),
    [ops.setFont]: setFont,
    [ops.setCharSpacing]: charSpacing => set({ charSpacing }),
    [ops.setWordSpacing]: wordSpacing => set({ wordSpacing }),
    [ops.setHScale]: percent => set({ stretch: percent / 100 }),
    [ops.setTextRise]: rise => set({ rise }),
    [ops.showText]: showText,
    [ops.paintImageXObject]: paintPicture,
    [ops.paintImageMaskXObject]: paintPicture,
    [ops.paintInlineImageXObject]: paintPicture,
  }
  fnArray.forEach((operator, i) => {
    effects[operator]?.(...((argsArray[i] as unknown[] | null) ?? []))
  })
  return { paths, texts, pictures }
}
