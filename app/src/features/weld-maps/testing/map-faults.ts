// What is wrong with the markups that a sheet would get: tags that cover something, and leaders that cross.

import type { Box, DrawnPage, Point, Segment } from '../../../papers/documents/common/drawn-page.ts'
import { doCross, sidesOf } from '../../../papers/documents/common/geometry.ts'
import { pipeLines } from '../../../papers/isometrics/common/analyse.ts'
import type { DetectedJoint } from '../../../papers/isometrics/common/records.ts'
import { place } from '../common/place-tags.ts'

export interface MapFaults {
  /** Joints without a tag. */
  untagged: number
  /** Tags over a text or another tag. */
  covering: number
  /** Pairs of leaders. */
  crossing: number
}

export function mapFaults(page: DrawnPage, joints: DetectedJoint[]): MapFaults {
  const tags = joints.map(({ at, pt }, number) => {
    return { id: String(number), pt: at ?? pt, lines: [`W-${String(number + 1).padStart(3, '0')}`, 'J-01'] }
  })
  const { items } = place(page, tags, { pipeSegs: pipeLines(page) })
  const boxes = items.flatMap(({ box }) => (box ? [box] : []))
  const texts = page.chars.map(sidesOf)
  const leaders = items.map(({ leader }) => linesOf(leader ?? []))
  const areCrossing = (a: Segment[], b: Segment[]) => a.some(line => b.some(other => doCross(line, other)))
  return {
    untagged: items.length - boxes.length,
    covering: boxes.filter(box => [...texts, ...boxes].some(other => other !== box && overlap(box, other))).length,
    crossing: leaders.flatMap((leader, at) => leaders.slice(0, at).filter(other => areCrossing(leader, other))).length,
  }
}

const linesOf = (points: Point[]): Segment[] => points.slice(1).map((to, at) => [points[at]!, to])

const overlap = (a: Box, b: Box): boolean => a[0] < b[2] && b[0] < a[2] && a[1] < b[3] && b[1] < a[3]
