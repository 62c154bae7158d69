// What the legend of a sheet says of its symbols: some offices draw shop welds as open circles and field welds as dots.
import type { Point, Segment, TextRun } from '../../documents/common/drawn-page.ts'
import { centreOf, distance, lengthOf, middle, sidesOf } from '../../documents/common/geometry.ts'
import type { Spot } from './ink.ts'
import type { JointKind } from './records.ts'

export interface Symbols {
  solid: JointKind
  open: JointKind
  /** Of squares, where other welds are circles. */
  corners?: JointKind
}

const USUAL: Symbols = { solid: 'Shop', open: 'FW' }

export function symbolsOf(runs: TextRun[], spots: Spot[]): Symbols {
  const symbolOf = (name: RegExp) => {
    const found = runs.filter(({ str }) => name.test(str.trim())).flatMap(run => symbolBefore(run, spots) ?? [])
    return found.length === 1 ? found[0] : undefined
  }
  const shop = symbolOf(/^SHOP\s+(?:BUTT\s*)?WELDS?$/i)
  const field = symbolOf(/^(?:FIELD|SITE)\s+(?:BUTT\s*)?WELDS?$/i)
  if (!shop || !field) return USUAL
  if (shop.isOpen !== field.isOpen) return shop.isOpen ? { solid: 'FW', open: 'Shop' } : USUAL
  return shop.hasCorners === field.hasCorners ? USUAL : { ...USUAL, corners: field.hasCorners ? 'FW' : 'Shop' }
}

/** Left of its name, on the same line. */
function symbolBefore(run: TextRun, spots: Spot[]): Spot | undefined {
  const [, middle] = centreOf(sidesOf(run))
  return spots.find(({ box }) => {
    const [x, y] = centreOf(box)
    return x < run.x0 && x > run.x0 - 10 * run.size && Math.abs(y - middle) < run.size
  })
}

const NAMES_WELD = /^(?:(?:SHOP|FIELD|SITE|BUTT|SOCKET)\s+)*WELDS?$/i

/** Whether a line is no pipe but shows what welds look like: it is short, with a dot in its middle and its name behind. */
export function isExample(line: Segment, dots: Point[], runs: TextRun[]): boolean {
  const [x, y] = middle(line)
  const end = Math.max(line[0][0], line[1][0])
  return (
    lengthOf(line) < 50 &&
    dots.some(dot => distance(dot, [x, y]) < 1) &&
    runs.some(run => {
      const isBehind =
        run.x0 > end && run.x0 < end + 4 * run.size && Math.abs((run.y0 + run.y1) / 2 - y) < 1.5 * run.size
      return isBehind && NAMES_WELD.test(run.str.trim())
    })
  )
}
