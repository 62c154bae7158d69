// Gives every joint its pipe size: from the labels that point at the pipe, carried along it from joint to joint.
// A size changes only in a reducer or a tee, and where a branch is welded onto the run.

import type { Point, Segment } from '../../documents/common/drawn-page.ts'
import { centreOf, direction, distance, doCross, dot, segDist } from '../../documents/common/geometry.ts'
import type { BillOfMaterials } from './bill-of-materials.ts'
import type { Leaders } from './leaders.ts'
import type { PipeGraph } from './pipe-graph.ts'
import { type PipeRun, runsBetween } from './pipe-runs.ts'
import type { DetectedJoint } from './records.ts'
import type { SizeLabel } from './size-labels.ts'

interface Run extends PipeRun {
  /** How many labels name each size. */
  labelled: Map<number, number>
  /** Both sizes of a reducing fitting. */
  reduces?: [large: number, small: number]
  isValve: boolean
  /** From its label, or carried here. */
  size?: number
  /** The joint over which its size came. */
  by?: number
}

interface Sheet {
  joints: DetectedJoint[]
  graph: PipeGraph
  thin: Segment[]
  leaders: Leaders
  labels: SizeLabel[]
  bom: BillOfMaterials
}

/** Writes the sizes into the joints, and into the labels whether they reach the pipe. Answers the sizes on the sheet. */
export function sizeJoints({ joints, graph, thin, leaders, labels, bom }: Sheet): number[] {
  const places = joints.map(joint => joint.at ?? onItsRun(joint, graph))
  const runs = runsBetween(places, graph).map(
    (run): Run => ({ ...run, labelled: new Map(), isValve: isValve(run, thin) }),
  )
  for (const label of labels) tie(label, runs, places, leaders)
  const sizes = sizesOnSheet(labels, bom)
  if (sizes.length === 1) {
    const isSure = (at: number) => !mayHaveOthers(labels, bom) || runsAt(at, runs).some(({ labelled }) => labelled.size)
    joints.forEach((joint, at) => {
      Object.assign(joint, isSure(at) ? { sizeSure: true } : { sizeNote: NOT_LABELLED }, { size: sizes[0] })
    })
    return sizes
  }
  carry(runs, places)
  joints.forEach((joint, at) => {
    Object.assign(joint, sizeOf(at, places, runs))
    joint.size ??= sizes.at(-1) ?? null
  })
  return sizes
}

/** The weld of a branch fitting on the run may be drawn beside it, so that its dot just touches the pipe. */
function onItsRun({ pt, r }: DetectedJoint, { nodes, steps }: PipeGraph): Point {
  const meetings = nodes.filter((node, at) => steps[at]!.length > 2 && distance(node, pt) < 1.2 * r)
  return meetings.sort((a, b) => distance(a, pt) - distance(b, pt))[0] ?? pt
}

/** Its bow tie or flanges cross the line of the pipe. The outline of a reducer lies beside that line, but for its ends. */
function isValve({ isGap, lines }: PipeRun, thin: Segment[]): boolean {
  if (!isGap) return false
  const inner = lines.map(([[ax, ay], [bx, by]]): Segment => {
    const [dx, dy] = [0.1 * (bx - ax), 0.1 * (by - ay)]
    return [
      [ax + dx, ay + dy],
      [bx - dx, by - dy],
    ]
  })
  return thin.filter(line => inner.some(part => doCross(part, line))).length > 1
}

function sizesOnSheet(labels: SizeLabel[], { pipeSizes }: BillOfMaterials): number[] {
  const traced = labels.filter(label => label.traced)
  // A size drawn only beside a vent's symbol belongs to no joint.
  const known = (traced.length ? traced : labels).flatMap(({ sizes }) => sizes)
  const all = traced.length || !known.length ? [...known, ...pipeSizes] : known
  return [...new Set(all)].sort((a, b) => a - b)
}

/** A single label led to the pipe, and what the others name is not only the size of a vent. */
const mayHaveOthers = (labels: SizeLabel[], { pipeSizes }: BillOfMaterials): boolean => {
  const traced = labels.filter(label => label.traced)
  const isOther = ({ sizes }: SizeLabel) => sizes.some(size => !traced[0]?.sizes.includes(size))
  return traced.length === 1 && !pipeSizes.size && labels.some(isOther)
}

const runsAt = (joint: number, runs: Run[]): Run[] => runs.filter(run => run.joints.has(joint))

const apart = (point: Point, { lines }: Run): number => Math.min(...lines.map(line => segDist(point, line).d))

/** Notes the label's size on the run that its leader reaches, or that it stands beside. */
function tie(label: SizeLabel, runs: Run[], joints: Point[], leaders: Leaders): void {
  const { sizes, box, run: text, needsLeader } = label
  const ends = leaders.tipsOf(text, box)
  const isLed = ends.length > 0 || needsLeader
  const beside = Math.max(box[2] - box[0], box[3] - box[1]) / 2 + 18
  const limit = needsLeader ? 3 : isLed ? 14 : beside
  const points = isLed ? ends : [centreOf(box)]
  const near = points.flatMap(point =>
    runs.map(run => ({ run, point, d: apart(point, run) })).filter(({ d }) => d < limit),
  )
  if (!near.length) return
  label.traced = true
  if (sizes.length === 1) {
    const { run } = near.reduce((a, b) => (b.d < a.d ? b : a))
    run.labelled.set(sizes[0], (run.labelled.get(sizes[0]) ?? 0) + (label.isFitting ? 0.01 : 1))
    return
  }
  // What joins two sizes is short, and its outline lies off the line of the pipe, which seldom goes through it.
  const reducers = near
    .filter(({ run }) => run.isGap || run.length < LONGEST_FITTING)
    .map(({ run, d }) => {
      return { run, d: d + 0.15 * run.length + (run.isGap ? 0 : 10), isBranch: isBranch(run, runs, joints) }
    })
  // The label of a branch fitting points at the joint on the run itself, or at the pipe beside it.
  const branches = joints.flatMap((joint, at) => {
    const run = branchAt(joint, runsAt(at, runs))
    const d = Math.min(...points.map(point => distance(joint, point)))
    return run && d < 2 * limit ? { run, d, isBranch: true } : []
  })
  const [found] = [...branches, ...reducers].sort((a, b) => a.d - b.d)
  if (found?.isBranch) found.run.labelled.set(sizes[1], found.run.labelled.get(sizes[1]) ?? 0.01)
  else if (found) found.run.reduces = sizes
}

/** In points. */
const LONGEST_FITTING = 60

const isBranch = (run: Run, runs: Run[], joints: Point[]): boolean =>
  [...run.joints].some(at => branchAt(joints[at]!, runsAt(at, runs)) === run)

/** Where three runs meet in a joint, the one that does not go straight on. */
function branchAt(joint: Point, runs: Run[]): Run | undefined {
  if (runs.length < 3) return
  const ways = runs.map(run => wayFrom(joint, run))
  return runs.find((_, at) => ways.every((way, other) => other === at || dot(way, ways[at]!) > -0.97))
}

/** The direction in which a run leaves a joint. */
function wayFrom(joint: Point, { lines }: Run): Point {
  const ends = lines.flatMap(([a, b]) => [
    { near: a, far: b },
    { near: b, far: a },
  ])
  const { near, far } = ends.reduce((a, b) => (distance(b.near, joint) < distance(a.near, joint) - 0.01 ? b : a))
  return direction(near, far)
}

/** Labelled runs give their size to their neighbours, through pipe, bends and valves before other gaps. */
function carry(runs: Run[], joints: Point[]): void {
  const open: { run: Run; size: number; cost: number; by?: number }[] = []
  for (const run of runs) {
    const [most] = [...run.labelled].sort((a, b) => b[1] - a[1] || a[0] - b[0])
    if (most && !run.reduces) open.push({ run, size: most[0], cost: most[1] < 1 ? 0.25 : 0 })
  }
  while (open.length) {
    open.sort((a, b) => b.cost - a.cost)
    const { run, size, cost, by } = open.pop()!
    if (run.size !== undefined) continue
    Object.assign(run, { size, by })
    for (const at of run.joints) {
      if (at === by) continue
      const meeting = runsAt(at, runs)
      const branch = branchAt(joints[at]!, meeting)
      const beyond = sizeAt(at, run, joints)
      for (const next of meeting) {
        if (next.size !== undefined || next === run || (branch && (next === branch || run === branch))) continue
        // A tee has the size of its run, from wherever that is known, before that of its branch.
        const fromBranch = isBranchOf(next, at, joints) ? REDUCING : 0
        open.push({ run: next, size: beyond, cost: cost + costOf(next) + fromBranch, by: at })
      }
    }
  }
}

/** What a run that has a size brings to the joint at its other end. */
function sizeAt(joint: number, run: Run, joints: Point[]): number {
  const { size, by, reduces } = run as Run & { size: number }
  if (!reduces || by === undefined || by === joint || goesThrough(run, by, joint, joints)) return size
  return size === reduces[0] ? reduces[1] : reduces[0]
}

/** Of the three joints of a tee, those of the run lie farthest apart. */
function goesThrough(tee: Run, one: number, two: number, joints: Point[]): boolean {
  const all = [...tee.joints]
  const length = distance(joints[one]!, joints[two]!)
  return all.length > 2 && all.every(a => all.every(b => distance(joints[a]!, joints[b]!) <= length + 0.5))
}

const isBranchOf = (tee: Run, joint: number, joints: Point[]): boolean =>
  tee.joints.size > 2 && ![...tee.joints].some(other => other !== joint && goesThrough(tee, joint, other, joints))

/** The cost of what may change the size. */
const REDUCING = 3

/** What stands in a gap and is no valve is most likely a reducer; a short run of pipe may be one too. */
function costOf({ isGap, isValve, length }: Run): number {
  if (isGap && !isValve) return REDUCING
  return isGap || length < 45 ? 0.3 : 0.05
}

const NOT_LABELLED = 'size not labelled next to this joint — check'

type Sized = Pick<DetectedJoint, 'size' | 'sizeSure' | 'sizeNote' | 'reducerEnd'>

function sizeOf(joint: number, joints: Point[], all: Run[]): Sized {
  const runs = runsAt(joint, all)
  const branch = branchAt(joints[joint]!, runs)
  if (branch) {
    if (branch.size !== undefined) return { size: branch.size, sizeSure: true }
    const smallest = Math.min(...runs.flatMap(({ size }) => size ?? []))
    return { size: Number.isFinite(smallest) ? smallest : null, sizeSure: false, sizeNote: NOT_LABELLED }
  }
  const sized = runs.filter(({ size }) => size !== undefined)
  const pipes = sized.filter(({ reduces }) => !reduces)
  const [fitting] = sized
  if (!pipes.length && fitting) return { size: sizeAt(joint, fitting, joints), sizeSure: true }
  const sizes = [...new Set(pipes.map(({ size }) => size!))]
  if (!sizes.length) return { size: null, sizeSure: false, sizeNote: NOT_LABELLED }
  if (sizes.length === 1) return { size: sizes[0]!, sizeSure: true }
  // A branch is smaller than its run without any reducer.
  const tee = pipes.find(run => isBranchOf(run, joint, joints))
  const out = tee && pipes.find(run => run !== tee && !run.isGap)
  if (out && out.size! < tee.size!) return { size: out.size!, sizeSure: true }
  // The pipe tells the size; the fitting beside it is a reducer that nobody labelled.
  const { size } = pipes.reduce((a, b) => (b.length > a.length ? b : a)) as { size: number }
  const [small, large] = [Math.min(...sizes), Math.max(...sizes)]
  const isLarge = size === large
  const sizeNote = isLarge
    ? `large end of a ${large}x${small} reducer — check`
    : `runs labelled ${sizes.join('" and ')}" meet here — check`
  return { size, sizeSure: false, sizeNote, ...(isLarge && { reducerEnd: true }) }
}
