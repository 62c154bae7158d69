// Draws valves and reducers, with their sizes.
import type { Point } from '../../documents/common/drawn-page.ts'
import { ahead } from '../../documents/common/geometry.ts'
import { label } from './drawn-labels.ts'
import { across } from './drawn-pipe.ts'
import type { Sheet } from './drawn-sheet.ts'
import { drawDot } from './drawn-welds.ts'
import { behindEccentric, type Fitting, OLET } from './pipe-route.ts'

/**
 * Draws the symbol of one fitting and then its sizes. For valves and the plain reducer `at` is the
 * middle of the symbol, while the eccentric reducer and the olet begin at `at` and reach along
 * `way`. Kinds without a branch here, such as an elbow or a tee, get no symbol, only a label when
 * they have two sizes.
 */
export function drawFitting(sheet: Sheet, { kind, at, way, length, sizes, run }: Fitting): void {
  const { plot, style, scale } = sheet
  plot.pen(style.heavyFittings ? style.pipe.width : style.line)
  const side = across(way)
  const [start, end] = [ahead(at, way, -length / 2), ahead(at, way, length / 2)]
  const plate = (place: Point, half: number) => plot.line([ahead(place, side, half), ahead(place, side, -half)])
  // Both ends are listed in the same order, first the plus side and then the minus side, so the
  // closed outline crosses itself halfway and makes two triangles tip to tip.
  const bow = (from: Point, to: Point) =>
    plot.line(
      [
        ahead(from, side, 5 * scale),
        ahead(from, side, -5 * scale),
        ahead(to, side, 5 * scale),
        ahead(to, side, -5 * scale),
      ],
      true,
    )
  if (kind === 'valve') bow(start, end)
  if (kind === 'flanged valve') {
    // Two plates at each end, 3 and 5 in from it; the bow starts at 6, so the valve has to be
    // longer than 12 times the scale.
    for (const place of [3, 5]) {
      plate(ahead(start, way, place * scale), 6 * scale)
      plate(ahead(end, way, -place * scale), 6 * scale)
    }
    bow(ahead(start, way, 6 * scale), ahead(end, way, -6 * scale))
  }
  if (style.globes && kind.endsWith('valve')) drawDot(sheet, at)
  if (kind === 'reducer')
    plot.line(
      [
        ahead(start, side, 5 * scale),
        ahead(end, side, 3 * scale),
        ahead(end, side, -3 * scale),
        ahead(start, side, -5 * scale),
      ],
      true,
    )
  // The heavy pen is for valves and plain reducers only; what follows, the leader of the label
  // too, is thin.
  plot.pen(style.line)
  if (kind === 'eccentric reducer') {
    const end = behindEccentric(at, way, scale)
    const [large, small] = [5.5 * scale, 1.5 * scale]
    // Its lower side is flat.
    plot.line(
      [ahead(at, side, large), ahead(end, side, small), ahead(end, side, -small), ahead(at, side, -large)],
      true,
    )
    for (const place of [4, 6]) {
      const behind = ahead(end, way, place * scale)
      plot.line([ahead(behind, side, 5 * scale), ahead(behind, side, -5 * scale)])
    }
  }
  if (kind === 'olet' && style.branches) {
    const top = ahead(at, way, OLET * scale)
    plot.line([
      ahead(at, run!, 4 * scale),
      ahead(top, run!, 2 * scale),
      ahead(top, run!, -2 * scale),
      ahead(at, run!, -4 * scale),
    ])
    // Dashes of 6 with gaps of 3, from 6 to 39 beyond the top; a fitted branch has none.
    for (const dash of style.branches === 'fitted' ? [] : [6, 15, 24, 33])
      plot.line([ahead(top, way, dash * scale), ahead(top, way, (dash + 6) * scale)])
  }
  // The unit before the first x is dropped: 6 IN and 4 IN become 6x4 IN.
  if (sizes.length === 2 && !style.sizesOnce)
    label(
      sheet,
      kind === 'olet' && style.branches === 'fitted' ? ahead(at, way, 1.8 * OLET * scale) : at,
      sizes
        .map(size => style.sizes(size))
        .join('x')
        .replace(/[A-Z ]+x/, 'x'),
    )
}
