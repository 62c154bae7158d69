// One page of an isometric PDF, read for the weld log.

import type { DrawnPage } from '../../documents/common/drawn-page.ts'
import { analyse } from './analyse.ts'
import { DEFAULT_PROFILE, patternsOf } from './profile.ts'
import type { DetectedJoint, IsoSheet, IsoWeld } from './records.ts'
import { drawingNumber, lineNumber, revision, sheetLabel } from './title-block.ts'
import { uprightView } from './usual-view.ts'

/** Few lines are no drawing. */
const hasLines = ({ paths }: DrawnPage): boolean => paths.length > 50

/** Pictures cover most of it. Stamps and recognised text may lie over them. */
const isScan = ({ pictures, width, height }: DrawnPage): boolean =>
  pictures.reduce((sum, [x0, y0, x1, y1]) => sum + (x1 - x0) * (y1 - y0), 0) > 0.5 * width * height

/** Few characters are a cover. */
export const isVector = (page: DrawnPage): boolean => hasLines(page) && page.chars.length > 20 && !isScan(page)

export const isCover = (page: DrawnPage): boolean => hasLines(page) && !isVector(page) && !isScan(page)

const COVER = 'Looks like a cover sheet'
const SCAN = 'No vector drawing on this page (scanned?) — weld numbers come from the text only'

export function readSheet(page: DrawnPage): IsoSheet {
  const vector = isVector(page)
  try {
    const found = analyse(page)
    // A short pipe has few lines, and some offices draw their texts as lines. The welds tell such sheets from others.
    if (!vector && !found.joints.length) return unread(page.n, false, isCover(page) ? COVER : SCAN)
    const upright = uprightView(page).page
    const drawing = drawingNumber(upright)
    return {
      page: page.n,
      iso: found.joints.length > 0 || (found.pipeWidth !== null && found.hasBom),
      vector: true,
      format: found.format,
      drawing,
      revision: revision(upright),
      sheet: sheetLabel(upright),
      line: lineNumber(upright, patternsOf(DEFAULT_PROFILE).linePattern, drawing),
      sizes: found.sizesOnSheet,
      welds: found.joints.map(joint => weldOf(joint, page)),
      warnings: found.warnings,
    }
  } catch (error) {
    return unread(page.n, vector, `Could not read the drawing: ${(error as Error).message}`)
  }
}

export const unread = (page: number, vector: boolean, warning: string): IsoSheet => ({
  page,
  iso: false,
  vector,
  welds: [],
  warnings: [warning],
})

const weldOf = (joint: DetectedJoint, { width, height }: DrawnPage): IsoWeld => ({
  at: [rounded(joint.pt[0] / width), rounded(joint.pt[1] / height)],
  drawn: joint.existing ?? '',
  tag: joint.tag ?? '',
  kind: joint.kind,
  size: joint.size,
  sizeSure: joint.sizeSure,
  hold: joint.hold ?? false,
  tieIn: joint.tieIn ?? '',
  note: [joint.sizeNote, joint.holdNote].filter(Boolean).join('; '),
})

const rounded = (part: number): number => Math.round(part * 1000) / 1000
