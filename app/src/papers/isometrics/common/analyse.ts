// Finds the weld joints on a page of an isometric: where they are, their kind and size, and their order.

import { plural } from '../../../base/kernel/common/text.ts'
import type { DrawnPage, Segment, TextRun } from '../../documents/common/drawn-page.ts'
import { centreOf, distance, sidesOf } from '../../documents/common/geometry.ts'
import { readBom } from './bill-of-materials.ts'
import { fieldWeldSymbols } from './field-welds.ts'
import { inkOf } from './ink.ts'
import { readHolds, readTags, readTieIns, readWeldLabels } from './joint-labels.ts'
import { sizeJoints } from './joint-sizes.ts'
import { leadersOf } from './leaders.ts'
import { symbolsOf } from './legend.ts'
import { markedJoints, tellKinds, tellKindsByTags, withoutLeaderDots } from './marked-joints.ts'
import { findPipe } from './pipe.ts'
import { type PipeGraph, pipeGraph } from './pipe-graph.ts'
import { DEFAULT_PROFILE, patternsOf } from './profile.ts'
import type { DetectedJoint, Detection, DetectionProfile } from './records.ts'
import { sizeLabels } from './size-labels.ts'
import { usualView, type View } from './usual-view.ts'
import { type WeldNumber, weldNumbersOn } from './weld-numbers-on-sheet.ts'
import { byNumber, orderAlongPipe } from './weld-order.ts'

export function analyse(page: DrawnPage, profile: Partial<DetectionProfile> = {}): Detection {
  const view = usualView(page)
  const found = detect(view.page, { ...DEFAULT_PROFILE, ...profile })
  return view.page === page ? found : seenFrom(view, found)
}

function seenFrom({ by, back }: View, found: Detection): Detection {
  return {
    ...found,
    pipeWidth: found.pipeWidth && found.pipeWidth / by,
    joints: found.joints.map(joint => {
      return { ...joint, pt: back(joint.pt), r: joint.r / by, ...(joint.at && { at: back(joint.at) }) }
    }),
    pipe: found.pipe.map(([from, to]) => [back(from), back(to)]),
    ends: found.ends.map(back),
  }
}

const RECOGNIZED = 'The texts of this sheet are drawn as lines: compare its number, sizes and lengths with the drawing'

function detect(page: DrawnPage, profile: DetectionProfile): Detection {
  const patterns = patternsOf(profile)
  const { runs, paths, isRecognized } = page
  const ink = inkOf(page)
  const pipe = findPipe(page, ink)
  const marks = [...pipe.dots, ...ink.spots].map(({ box }) => box)
  const leaders = leadersOf(pipe.thin, paths, marks)
  const bom = readBom(runs)

  const numbers = pipe.width ? weldNumbersOn({ page, rings: ink.rings, pipe, leaders, bom, patterns }) : []
  const { mode, joints: marked } = markedJoints(
    profile.mode,
    pipe.dots,
    numbers,
    symbolsOf(runs, ink.spots),
    isRecognized,
  )
  const isField = fieldWeldSymbols(pipe, ink, paths)
  tellKinds(marked, numbers, isField)
  const warnings: string[] = []
  const sheet = { runs, joints: marked, pipe, leaders, patterns, warnings }
  readTags(sheet)
  tellKindsByTags(marked, pipe.dots, isField)
  readWeldLabels(sheet)
  // A number that was misread would make its weld a leader's dot.
  const joints = isRecognized ? marked : withoutLeaderDots(marked, runs, leaders)

  const graph = pipeGraph(pipe, profile.gap)
  const labels = sizeLabels({ page: withoutNumbers(page, numbers), leaders, bom, patterns })
  const sizesOnSheet = sizeJoints({ joints, graph, thin: pipe.thin, leaders, labels, bom })
  const ends = graph.ends.map(node => graph.nodes[node]!)
  readHolds({ ...sheet, joints })
  readTieIns({ ...sheet, joints }, ends)

  const isIso = ISOMETRIC.test(runs.map(({ str }) => str).join(' '))
  warnings.push(...whatIsMissing(pipe.width, isIso, joints))
  if (isRecognized) warnings.push(RECOGNIZED)
  return {
    mode,
    format: pipe.format,
    pipeWidth: pipe.width,
    joints: inOrder(joints, graph),
    sizesOnSheet,
    warnings,
    pipe: graph.segs,
    ends,
    notIso: !pipe.width && !isIso,
    hasBom: Boolean(bom.region),
    sizeLabels: labels.map(({ text, sizes: [size], traced }) => ({ text, size, traced })),
  }
}

/** The number of a weld is no size. */
function withoutNumbers(page: DrawnPage, numbers: readonly WeldNumber[]): DrawnPage {
  const isNumber = (run: TextRun) =>
    numbers.some(({ centre, radius }) => distance(centre, centreOf(sidesOf(run))) < radius)
  return { ...page, runs: page.runs.filter(run => !isNumber(run)) }
}

/** Renumbers joints along the pipe of a page, from the one at `start`. Answers their positions in the new order. */
export function reorder(
  page: DrawnPage,
  joints: Pick<DetectedJoint, 'pt' | 'kind'>[],
  start = joints.find(({ kind }) => kind === 'FFW')?.pt,
  gap = DEFAULT_PROFILE.gap,
): number[] {
  const view = usualView(page)
  return orderAlongPipe(
    joints.map(({ pt }) => view.to(pt)),
    pipeGraph(findPipe(view.page), gap),
    start && view.to(start),
  )
}

/** Centre lines of the pipe on a page. */
export function pipeLines(page: DrawnPage): Segment[] {
  const { page: usual, back } = usualView(page)
  return findPipe(usual).segs.map(([from, to]) => [back(from), back(to)])
}

function inOrder(joints: DetectedJoint[], graph: PipeGraph): DetectedJoint[] {
  const places = joints.map(({ at, pt }) => at ?? pt)
  const start = joints.find(({ kind }) => kind === 'FFW')
  const order = orderAlongPipe(places, graph, start?.at ?? start?.pt).map(at => joints[at]!)
  const isNumbered = order.filter(({ existing }) => existing).length >= 0.8 * order.length
  return isNumbered ? byNumber(order) : order
}

const ISOMETRIC =
  /\b(?:ISOMETRIC|ISO\b|BILL OF MATERIALS|FABRICATION MATERIALS|CUT PIPE|ERECTION MATERIALS|PIPE SPEC|PIPING CLASS)/i

function whatIsMissing(pipeWidth: number | null, isIso: boolean, joints: DetectedJoint[]): string[] {
  if (!pipeWidth) {
    return isIso
      ? ['Could not tell the pipe from other linework — joints may need to be added by hand']
      : ['No piping drawn on this sheet — it looks like a cover, index, notes or plan sheet']
  }
  if (!joints.length) return ['No weld joints were found on this sheet — use manual mode or AI assist']
  const unsure = joints.filter(({ sizeSure }) => !sizeSure).length
  return unsure
    ? [`${plural(unsure, 'joint sits', 'joints sit')} at a size change (reducer) — confirm the flagged sizes`]
    : []
}
