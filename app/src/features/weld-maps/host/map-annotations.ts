// The markups of a weld map. Each is an annotation that PDF readers can move and edit, and brings its own drawing,
// so that all readers show it alike. Points here are those of the PDF page: y grows upwards.
import { PDFHexString, type PDFObject, type PDFPage, PDFString } from '@cantoo/pdf-lib'
import type { Box, Point } from '../../../papers/documents/common/drawn-page.ts'
import { around, boxOf } from '../../../papers/documents/common/geometry.ts'
import type { Color } from '../common/joint-colors.ts'
import type { Letters } from './letters.ts'

interface Markup {
  /** Part of its name that says what it is. */
  code: string
  /**
   * In page coordinates, while `drawing` counts from its lower left corner; each builder below has
   * to subtract that corner itself.
   */
  rect: Box
  /** How it is drawn, from the lower left corner of `rect`. */
  drawing: string[]
  /**
   * Reaches the drawing under the name `F1`, which is what `textAt` selects. Needed as soon as the
   * drawing has text.
   */
  font?: Letters
  /**
   * What the kind of annotation adds to the common entries. They are spread after those and can
   * replace them, but not the appearance `AP`, which comes last.
   */
  entries: Record<string, string | number | number[] | Record<string, string | number> | PDFObject>
}

export function addMarkup(page: PDFPage, { code, rect, drawing, font, entries }: Markup): void {
  const { context } = page.doc
  const [x0, y0, x1, y1] = rect
  // The form is exactly as large as `rect`, so a reader places it without scaling. Whatever is
  // drawn beyond this box is cut off, which is why the builders leave a margin for the width of
  // their lines.
  const look = context.flateStream(drawing.join('\n'), {
    Type: 'XObject',
    Subtype: 'Form',
    BBox: [0, 0, x1 - x0, y1 - y0],
    Resources: font ? { Font: { F1: font.ref } } : {},
  })
  // The first 19 signs of the ISO time without dashes, colons and the T are 14 digits, from year
  // to second. The time is UTC, hence the `Z` after it.
  const now = new Date().toISOString().slice(0, 19).replace(/\D/g, '')
  const annotation = context.obj({
    Type: 'Annot',
    Rect: rect,
    F: 4, // printed as well
    T: PDFString.of('Tolvex'),
    M: PDFString.of(`D:${now}Z`),
    NM: PDFString.of(`tolvex-${code}-${Math.random().toString(36).slice(2, 10)}`),
    ...entries,
    AP: { N: context.register(look) },
  })
  page.node.addAnnot(context.register(annotation))
}

/**
 * Three decimals are enough for a page, and rounding also keeps tiny values from being written
 * like 1e-7, a form that PDF does not allow.
 */
const short = (value: number): string => String(Math.round(value * 1000) / 1000)
const put = (values: number[], operator: string): string => `${values.map(short).join(' ')} ${operator}`

const CIRCLE = 2.6
const LINE = 1.8

/**
 * With a radius of 15, `half` is 17.6 and the box 35.2 wide. The line runs from 13.7 to 16.3
 * around the centre, so it stays within the box. `RD` tells readers to take 2.6 off each side,
 * which leaves the 30 of the circle itself.
 */
export function circle(centre: Point, radius: number, color: Color, lines: string[]): Markup {
  const half = radius + CIRCLE
  // Distance of the control points that makes a Bézier curve pass for a quarter of a circle: about
  // 8.28 for a radius of 15. Four such curves follow, counterclockwise from the rightmost point.
  const bend = 0.5523 * radius
  // Offsets are from the centre, x and y in turn. Adding `half` to both works because the box is
  // square and the centre lies at `half` in either direction.
  const at = (...offsets: number[]) =>
    put(
      offsets.map(offset => half + offset),
      'c',
    )
  return {
    code: 'c',
    rect: around(centre, half),
    drawing: [
      'q',
      put(color, 'RG'),
      put([CIRCLE], 'w'),
      put([half + radius, half], 'm'),
      at(radius, bend, bend, radius, 0, radius),
      at(-bend, radius, -radius, bend, -radius, 0),
      at(-radius, -bend, -bend, -radius, 0, -radius),
      at(bend, -radius, radius, -bend, radius, 0),
      'h S Q',
    ],
    entries: {
      Subtype: 'Circle',
      C: color,
      BS: { W: CIRCLE, S: 'S' },
      RD: [CIRCLE, CIRCLE, CIRCLE, CIRCLE],
      Contents: PDFHexString.fromText(lines.join(' / ')),
    },
  }
}

/**
 * The margin of 2 exceeds half the line width, 0.9, so that the round ends and corners are not cut
 * off. The drawing moves the points into the box, whereas `Vertices` keeps them in page
 * coordinates. The first line of the tag names the leader in its contents.
 */
export function leader(points: Point[], color: Color, [first = '']: string[]): Markup {
  const [x0, y0, x1, y1] = boxOf(points)
  const rect: Box = [x0 - 2, y0 - 2, x1 + 2, y1 + 2]
  return {
    code: 'l',
    rect,
    drawing: [
      put(color, 'RG'),
      put([LINE], 'w 1 j 1 J'),
      ...points.map(([x, y], at) => put([x - rect[0], y - rect[1]], at ? 'l' : 'm')),
      'S',
    ],
    entries: {
      Subtype: 'PolyLine',
      Vertices: points.flat(),
      C: color,
      BS: { W: LINE, S: 'S' },
      Contents: PDFHexString.fromText(`${first} leader`),
    },
  }
}

export function tag(rect: Box, lines: string[], color: Color, size: number, font: Letters): Markup {
  const [width, height] = [rect[2] - rect[0], rect[3] - rect[1]]
  // Centres each line by itself: one of 40 in a box of 60 starts at 10. A line wider than the box
  // gets a negative start and sticks out on both sides.
  const lefts = lines.map(line => (width - font.widthOf(line, size)) / 2)
  // The color for `DS`, from parts between 0 and 1 to hex pairs: 0.5 becomes 128 and then 80.
  const hex = color
    .map(part =>
      Math.round(part * 255)
        .toString(16)
        .padStart(2, '0'),
    )
    .join('')
  // The drawing is what shows at first; `DA` and `DS` repeat font, size and color for a reader
  // that sets the text anew after an edit. At size 18 in a box 60 high, the first baseline lies at
  // 60 - 5 - 16.2 = 38.8 and the next one 20.7 lower.
  return {
    code: 't',
    rect,
    font,
    drawing: [
      '1 1 1 rg',
      put(color, 'RG'),
      put([LINE], 'w'),
      put([LINE / 2, LINE / 2, width - LINE, height - LINE], 're B'),
      put(color, 'rg'),
      ...textAt(lines, lefts, height - 5 - 0.9 * size, 1.15 * size, size, font),
    ],
    entries: {
      Subtype: 'FreeText',
      Contents: PDFHexString.fromText(lines.join('\r')),
      DA: PDFString.of(`/Helv ${size} Tf ${color.join(' ')} rg`),
      Q: 1,
      BS: { W: LINE, S: 'S' },
      IC: [1, 1, 1],
      DS: PDFString.of(`font: bold Helvetica ${size}pt; text-align:center; color:#${hex}`),
    },
  }
}

const CREAM: Color = [1, 1, 0.92]

/**
 * Drawn like a tag, but every line starts 8 from the left edge and the colors are fixed.
 */
export function legend(rect: Box, lines: string[], size: number, font: Letters): Markup {
  const [width, height] = [rect[2] - rect[0], rect[3] - rect[1]]
  return {
    code: 'legend',
    rect,
    font,
    drawing: [
      put(CREAM, 'rg'),
      '0.3 0.3 0.3 RG 1 w',
      put([0.5, 0.5, width - 1, height - 1], 're B'),
      '0.1 0.1 0.1 rg',
      ...textAt(
        lines,
        lines.map(() => 8),
        height - 6 - size,
        1.2 * size,
        size,
        font,
      ),
    ],
    entries: {
      Subtype: 'FreeText',
      Contents: PDFHexString.fromText(lines.join('\r')),
      DA: PDFString.of(`/Helv ${size} Tf 0.1 0.1 0.1 rg`),
      Q: 0,
      IC: CREAM,
    },
  }
}

/** Each line starts at its own `left`; the first baseline lies at `top`. */
function textAt(lines: string[], lefts: number[], top: number, pitch: number, size: number, font: Letters): string[] {
  // `Td` moves from the start of the previous line, not from the corner, so later lines give the
  // difference: starts of 10 and 14 at a pitch of 20.7 yield `10 top` and then `4 -20.7`.
  const starts = lines.map((line, at) => {
    const [dx, dy] = at ? [lefts[at]! - lefts[at - 1]!, -pitch] : [lefts[0]!, top]
    return `${put([dx, dy], 'Td')} ${font.written(line)} Tj`
  })
  return ['BT', `/F1 ${put([size], 'Tf')}`, ...starts, 'ET']
}
