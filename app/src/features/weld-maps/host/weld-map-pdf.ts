// Writes the weld map of one sheet: its drawing with a circle around every joint, a tag and a leader between them.
import { PDFDict, PDFDocument, PDFObjectCopier } from '@cantoo/pdf-lib'
import { openPdf } from '../../../base/reports/host/filed-pdf.ts'
import { joinPages } from '../../../base/reports/host/join-pages.ts'
import type { Box, Point } from '../../../papers/documents/common/drawn-page.ts'
import type { Color } from '../common/joint-colors.ts'
import { lettersFor } from './letters.ts'
import { addMarkup, circle, leader, legend as legendBox, tag } from './map-annotations.ts'
import { makeUpright } from './upright-page.ts'

/** The markups of one joint, in points from the top left of the page. */
export interface Placement {
  joint: Point
  /** Of its tag, the top line first. */
  lines: string[]
  color: Color
  radius: number
  /** None when the page has no room for a tag. */
  box?: Box | null
  leader?: Point[] | null
}

interface Legend {
  box: Box
  lines: string[]
  fontSize?: number
}

/** Answers a PDF with that page alone. Pages count from 0. */
export async function writeWeldMap(
  source: Uint8Array,
  pageIndex: number,
  placements: Placement[],
  legend: Legend | null,
  { fontSize = 18 } = {},
): Promise<Uint8Array> {
  const map = await singlePage(source, pageIndex)
  const page = map.getPage(0)
  makeUpright(page)

  const seen = page.getCropBox()
  const point = ([x, y]: Point): Point => [seen.x + x, seen.y + seen.height - y]
  const box = ([x0, y0, x1, y1]: Box): Box => [...point([x0, y1]), ...point([x1, y0])]
  const bold = await lettersFor(
    map,
    placements.flatMap(({ lines }) => lines),
    true,
  )
  for (const { joint, lines, color, radius, ...room } of placements) {
    addMarkup(page, circle(point(joint), radius, color, lines))
    if (!room.box) continue
    if (room.leader && room.leader.length > 1) addMarkup(page, leader(room.leader.map(point), color, lines))
    addMarkup(page, tag(box(room.box), lines, color, fontSize, bold))
  }
  if (legend) {
    const font = await lettersFor(map, legend.lines, false)
    addMarkup(page, legendBox(box(legend.box), legend.lines, legend.fontSize || 16, font))
  }
  return map.save()
}

/** A document of its own: pages that are only removed stay in the file. */
async function singlePage(bytes: Uint8Array, pageIndex: number): Promise<PDFDocument> {
  const source = await openPdf(bytes)
  const { context } = source
  for (const [at, { ref }] of source.getPages().entries().toArray().reverse()) {
    if (at === pageIndex) continue
    source.removePage(at)
    // Or a link to it would take it along.
    context.delete(ref)
  }
  const map = await PDFDocument.create({ updateMetadata: false })
  joinPages(map, source)
  const facts = context.lookup(context.trailerInfo.Info)
  if (facts instanceof PDFDict)
    map.context.trailerInfo.Info = map.context.register(PDFObjectCopier.for(context, map.context).copy(facts))
  return map
}
