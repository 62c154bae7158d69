// Gives every joint its pipe size: from the labels that point at the pipe, carried along it from joint to joint.
import type { BillOfMaterials } from './bill-of-materials.ts'
import type { Box, DrawnPage, Point, Segment } from './drawn-page.ts'
import { centreOf, distance, lengthOf, nearBox, segDist } from './geometry.ts'
import type { Leaders } from './leaders.ts'
import { endsNear } from './near-lines.ts'
import type { PipeGraph } from './pipe-graph.ts'
import type { Patterns } from './profile.ts'
import type { DetectedJoint } from './records.ts'
import { isReference } from './references.ts'
import { sizeNumber } from './sizes.ts'

export interface SizeLabel {
  text: string
  size: number
  kind: 'line' | 'npd' | 'mark'
  box: Box
  /**
   * False until `tie` finds a run of pipe for the label.
   */
  traced: boolean
}

interface Sheet {
  page: DrawnPage
  joints: DetectedJoint[]
  graph: PipeGraph
  leaders: Leaders
  bom: BillOfMaterials
  patterns: Patterns
}

/** Writes the sizes into the joints; answers the labels, and the sizes on the sheet. */
export function sizeJoints(sheet: Sheet): { labels: SizeLabel[]; sizes: number[] } {
  const { joints, bom } = sheet
  // The order matters: labels are tied to runs first, then joints take the sizes of the runs they
  // touch, and only then are sizes carried further.
  const labels = [...sizeLabels(sheet), ...markLabels(sheet)]
  const runs = runsBetween(joints, sheet.graph.segs)
  for (const label of labels) tie(label, runs, sheet.leaders)
  const traced = labels.filter(label => label.traced)
  // A size drawn only beside a vent's symbol belongs to no joint.
  const known = traced.length ? [...traced.map(({ size }) => size), ...bom.pipeSizes] : labels.map(({ size }) => size)
  // The bill of materials stands in for missing labels only if it knows a single pipe size; with
  // several there would be no telling which one applies.
  const all = new Set(known.length || bom.pipeSizes.size !== 1 ? known : bom.pipeSizes)
  const sizes = [...all].sort((a, b) => a - b)
  firstSizes(joints, runs, sizes)
  // Repeated because a reducer end found in one pass is a source of sizes for the next.
  if (sizes.length > 1) for (let pass = 0; pass < 4; pass++) spread(joints, runs, pass)
  // What is still open gets the largest size and keeps its note to check; it stays null if the
  // sheet gave no size.
  for (const joint of joints) joint.size ??= sizes.at(-1) ?? null
  return { labels, sizes }
}

/** Line numbers, and sizes written beside the pipe. */
function sizeLabels({ page: { runs }, leaders, patterns }: Sheet): SizeLabel[] {
  return runs.flatMap(run => {
    const text = run.str.trim()
    const [line, npd] = [patterns.linePattern.exec(text), patterns.npdPattern.exec(text)]
    const size = sizeNumber((line ?? npd)?.[1] ?? '')
    // A text that fits both patterns counts as a line number. Only line numbers are dropped as
    // references.
    if (!size || (line && isReference(run, runs))) return []
    return { text, size, kind: line ? 'line' : 'npd', box: leaders.labelBox(run), traced: false }
  })
}

const PIECE_NUMBER = /^<\s*\d+\s*>/

/** Numbers of pipes in the bill of materials, where they point at the pipe. */
function markLabels({ page, bom, leaders }: Sheet): SizeLabel[] {
  if (!bom.pipeMarks.size) return []
  const { runs, width, height } = page
  const pieces = runs.filter(({ str }) => /^<\s*\d+\s*>$/.test(str.trim()))
  const marksFollowPieces = runs.some(({ str }) => /^<\s*\d+\s*>\s*\d+$/.test(str.trim()))
  return runs.flatMap(run => {
    const text = run.str.trim()
    // "<3> 12" gives mark 12; a text of another form is looked up as it stands.
    const mark = /^<\s*\d+\s*>\s*(\d+)$/.exec(text)?.[1] ?? text
    const size = bom.pipeMarks.get(mark)
    const [x, y] = centreOf([run.x0, run.y0, run.x1, run.y1])
    const isInTable = bom.region && nearBox([x, y], bom.region, 0)
    // Numbers inside the table are no pointers, nor are those low on the right: on a page of 1000
    // by 800, beyond x 550 and y 640.
    if (!size || isInTable || (x > 0.55 * width && y > 0.8 * height)) return []
    const piece = pieces.find(
      ({ x1, y0, y1 }) => Math.abs((y0 + y1) / 2 - y) < 5 && run.x0 - x1 > -2 && run.x0 - x1 < 14,
    )
    // Once a sheet writes a mark behind its piece number in one text, a bare number without a
    // piece number to its left is taken for something else.
    if (marksFollowPieces && !piece && !PIECE_NUMBER.test(text)) return []
    const [x0, y0, x1, y1] = leaders.labelBox(run)
    // Covers the piece number too, since a leader may start from either part. The right edge needs
    // no widening, as the piece stands on the left.
    const box: Box = piece
      ? [Math.min(x0, piece.x0), Math.min(y0, piece.y0), x1, Math.max(y1, piece.y1)]
      : [x0, y0, x1, y1]
    return { text: `mark ${mark}`, size, kind: 'mark', box, traced: false }
  })
}

/** Pipe from one joint to the next. */
interface Run {
  lines: Segment[]
  length: number
  /** Positions of the joints at its ends. */
  joints: Set<number>
  /** What its labels say. */
  sizes: Set<number>
}

interface Piece {
  line: Segment
  /** The joint that cuts the pipe at either end. */
  joints: [number | undefined, number | undefined]
}

const onPipe = ({ at, pt }: DetectedJoint): Point => at ?? pt

/**
 * Cuts each line at its joints, then gathers the pieces that meet at ends without a joint. A run
 * therefore goes round corners and over small gaps, but stops at joints.
 */
function runsBetween(joints: DetectedJoint[], pipe: Segment[]): Run[] {
  const pieces = pipe.flatMap(line => piecesOf(line, joints))
  const near = endsNear(pieces.map(({ line }) => line))
  const seen = new Set<number>()
  return pieces.flatMap((_, first) => {
    if (seen.has(first)) return []
    const group = [first]
    seen.add(first)
    // The group grows while it is walked, so pieces added below are visited as well.
    for (const at of group) {
      const { line, joints: ends } = pieces[at]!
      line.forEach((end, side) => {
        if (ends[side] !== undefined) return
        for (const next of near(end, 3)) {
          const other = pieces[next]!
          // Both ends must be free of joints and less than 2.5 apart; `near` only narrows the
          // choice.
          const meets = other.line.some((point, side) => other.joints[side] === undefined && distance(point, end) < 2.5)
          if (!meets || seen.has(next)) continue
          seen.add(next)
          group.push(next)
        }
      })
    }
    const parts = group.map(at => pieces[at]!)
    return {
      lines: parts.map(({ line }) => line),
      length: parts.reduce((sum, { line }) => sum + lengthOf(line), 0),
      joints: new Set(parts.flatMap(({ joints }) => joints.filter(joint => joint !== undefined))),
      sizes: new Set<number>(),
    }
  })
}

/**
 * Joints less than 6 from the line cut it, in their order along it. Joints 4 and 7 at 0.3 and 0.8
 * of a line give three pieces, with the ends [none, 4], [4, 7] and [7, none]. A line without
 * joints stays one piece with two free ends.
 */
function piecesOf(line: Segment, joints: DetectedJoint[]): Piece[] {
  const cuts = joints
    .map((joint, at) => ({ at, ...segDist(onPipe(joint), line) }))
    .filter(({ d }) => d < 6)
    .sort((a, b) => a.t - b.t)
  const [[ax, ay], [bx, by]] = line
  const point = (t: number): Point => [ax + (bx - ax) * t, ay + (by - ay) * t]
  const places: { t: number; at?: number }[] = [{ t: 0 }, ...cuts, { t: 1 }]
  return places.slice(1).map((to, i): Piece => {
    const from = places[i]!
    return { line: [point(from.t), point(to.t)], joints: [from.at, to.at] }
  })
}

/** Notes the label's size on the run that its leader reaches, or that it stands beside. */
function tie(label: SizeLabel, runs: Run[], leaders: Leaders): void {
  const ends = leaders.endsFrom(label.box, label.kind === 'mark' ? 12 : 5)
  // The run closest to one of the points, or nothing if it is not within the limit. Without points
  // the distance is infinite, so nothing is found.
  const nearest = (points: Point[], limit: number) => {
    const apart = runs.map(run => ({
      run,
      d: Math.min(...run.lines.flatMap(line => points.map(point => segDist(point, line).d))),
    }))
    const best = apart.reduce<(typeof apart)[0] | undefined>((a, b) => (a && a.d <= b.d ? a : b), undefined)
    return best && best.d < limit ? best.run : undefined
  }
  const [x0, y0, x1, y1] = label.box
  // Measured from the label's middle, so half its longer side is added: a label of 40 by 10
  // reaches 38.
  const beside = Math.max(x1 - x0, y1 - y0) / 2 + 18
  // Where the leader ends comes first. If a leader ends away from the pipe, a line number or
  // written size is not given to the pipe beside it; a mark still is.
  const run =
    nearest(ends, 14) ?? (!ends.length || label.kind === 'mark' ? nearest([centreOf(label.box)], beside) : undefined)
  run?.sizes.add(label.size)
  label.traced = Boolean(run)
}

const runsAt = (joint: number, runs: Run[]): Run[] => runs.filter(run => run.joints.has(joint))

function firstSizes(joints: DetectedJoint[], runs: Run[], sizes: number[]): void {
  joints.forEach((joint, at) => {
    const labelled = sizes.length === 1 ? sizes : [...new Set(runsAt(at, runs).flatMap(run => [...run.sizes]))]
    // Where labels disagree the smaller size is written for now, unsure, for `spread` to
    // reconsider. With one size on the whole sheet every joint has it and is sure.
    joint.size = labelled.length ? Math.min(...labelled) : null
    joint.sizeSure = labelled.length === 1
    if (!labelled.length) joint.sizeNote = 'size not labelled next to this joint — check'
    if (labelled.length > 1) joint.sizeNote = `runs labelled ${labelled.join('" and ')}" meet here — check`
  })
}

/** Shorter pieces are fittings, where a size may change. */
const FITTING = 45

/**
 * Ten long pipes cost 0.5 and one fitting costs 1, so a search prefers a long way through pipe to
 * a short one through a fitting.
 */
const costOf = ({ length }: Run): number => (length < FITTING ? 1 : 0.05)

interface Found {
  /**
   * The run by which the search left the joint, not the one where the size was found.
   */
  run: Run
  size: number
  cost: number
}

/** Carries sizes along the pipe to the joints beside which none is written. */
function spread(joints: DetectedJoint[], runs: Run[], pass: number): void {
  joints.forEach((joint, at) => {
    // Settled joints stay as they are in later passes; the others are worked out anew.
    if (joint.sizeSure || joint.reducerEnd) return
    const found = runsAt(at, runs).flatMap(run => search(run, at, joints, runs) ?? [])
    if (!found.length) return
    const sizes = [...new Set(found.map(({ size }) => size))]
    const [small, large] = [Math.min(...sizes), Math.max(...sizes)]
    // The smaller size arrives over a short run whose other joint already has it: that run is the
    // reducer, and this joint is its large end.
    const throughReducer = found.some(
      ({ run, size }) =>
        size === small &&
        run.length < FITTING &&
        [...run.joints].some(other => other !== at && joints[other]!.size === small),
    )
    if (sizes.length === 1) {
      Object.assign(joint, { size: small, sizeSure: true, sizeNote: undefined })
    } else if (pass > 0 && throughReducer) {
      const sizeNote = `large end of a ${large}x${small} reducer — check`
      Object.assign(joint, { size: large, reducerEnd: true, sizeNote })
    } else {
      // Takes the size that was cheapest to reach, but stays unsure, so that the next pass tries
      // again.
      joint.size = found.reduce((a, b) => (b.cost < a.cost ? b : a)).size
      joint.sizeNote = `between ${sizes.map(size => `${size}"`).join(' and ')} runs — check`
    }
  })
}

/** The nearest size in one direction, by way of pipe rather than fittings. */
function search(start: Run, from: number, joints: DetectedJoint[], runs: Run[]): Found | undefined {
  const costs = new Map([[start, costOf(start)]])
  const open = new Set([start])
  // The joint itself counts as passed, so the search cannot turn back through it into the other
  // directions.
  const passed = new Set([from])
  while (open.size) {
    const run = [...open].reduce((a, b) => (costs.get(b)! < costs.get(a)! ? b : a))
    const cost = costs.get(run)!
    open.delete(run)
    // The cheapest run is taken first, so the first one with a label ends the search. From an
    // unlabelled pipe (0.05) through an elbow (1) to a labelled pipe (0.05) the cost is 1.1.
    if (run.sizes.size) return { run: start, size: Math.min(...run.sizes), cost }
    for (const at of run.joints) {
      if (passed.has(at)) continue
      passed.add(at)
      const { reducerEnd, size } = joints[at]!
      // A known reducer end answers with its own size, since beyond it the pipe may be smaller.
      if (reducerEnd && size) return { run: start, size, cost: cost + 0.5 }
      for (const next of runsAt(at, runs)) {
        const total = cost + costOf(next)
        if (total >= (costs.get(next) ?? Infinity)) continue
        costs.set(next, total)
        open.add(next)
      }
    }
  }
}
