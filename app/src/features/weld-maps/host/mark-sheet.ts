// Marks up one sheet of a package: reads its drawing, finds room for the tags and writes its weld map.
// It runs on the background threads.

import { readFile } from 'node:fs/promises'
import type { Point } from '../../../papers/documents/common/drawn-page.ts'
import { withPdf } from '../../../papers/documents/host/open-pdf.ts'
import { pipeLines } from '../../../papers/isometrics/common/analyse.ts'
import type { JointKind } from '../../../papers/isometrics/common/records.ts'
import { readPage } from '../../../papers/isometrics/host/read-pages.ts'
import { colorOf } from '../common/joint-colors.ts'
import { place, textWidth } from '../common/place-tags.ts'
import type { WeldMapDrawing, WeldMapSettings } from '../common/records.ts'
import { writeWeldMap } from './weld-map-pdf.ts'

export interface SheetTag {
  id: string
  pt: Point
  kind: JointKind
  lines: string[]
}

export interface MarkedSheet {
  /** A PDF with this sheet alone. */
  bytes: Uint8Array
  /** Joints without a tag: the sheet has no room for it. */
  unplaced: number
  /** Whether there was room for the legend. */
  legend: boolean
}

const LEGEND_SIZE = 16

export async function markSheet(
  { file, page }: Pick<WeldMapDrawing, 'file' | 'page'>,
  tags: SheetTag[],
  settings: Pick<WeldMapSettings, 'fontSize' | 'circle'>,
  legend: string[] = [],
): Promise<MarkedSheet> {
  const bytes = await readFile(file)
  const drawn = await withPdf(bytes, document => readPage(document, page + 1))
  const fontSize = Number(settings.fontSize) || 18
  const widest = Math.max(0, ...legend.map(line => 0.85 * textWidth(line, LEGEND_SIZE)))
  const legendSize = { w: Math.ceil(widest + 24), h: Math.ceil(legend.length * LEGEND_SIZE * 1.2 + 14) }
  const placed = place(drawn, tags, {
    fontSize,
    circle: settings.circle || 15,
    pipeSegs: pipeLines(drawn),
    ...(legend.length && { legend: legendSize }),
  })
  const placements = placed.items.map(({ radius, box, leader }, at) => {
    const { pt, kind, lines } = tags[at]!
    return { joint: pt, lines, color: colorOf(kind), radius, box, leader }
  })
  const legendBox = placed.legend && {
    box: placed.legend,
    lines: legend,
    fontSize: (LEGEND_SIZE * (placed.legend[2] - placed.legend[0])) / legendSize.w,
  }
  return {
    bytes: await writeWeldMap(bytes, page, placements, legendBox, { fontSize }),
    unplaced: placements.filter(({ box }) => !box).length,
    legend: legendBox !== null,
  }
}
