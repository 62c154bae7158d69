// The pipe from one joint to the next: a piece of pipe, or a fitting.
import type { Point, Segment } from '../../documents/common/drawn-page.ts'
import { distance, lengthOf, segDist } from '../../documents/common/geometry.ts'
import { hangingTogether } from '../../documents/common/hanging-together.ts'
import { endsNear } from './near-lines.ts'
import { type PipeGraph, reachOfJoints } from './pipe-graph.ts'

export interface PipeRun {
  lines: Segment[]
  length: number
  /** Where a valve, a flange or a reducer is drawn in place of pipe. */
  isGap: boolean
  /** Positions of the joints at its ends. */
  joints: Set<number>
}

interface Piece {
  line: Segment
  isBridge: boolean
  /** The joint that cuts the pipe at either end. */
  joints: [number | undefined, number | undefined]
}

/** Farther from the pipe, a joint does not cut it. */
const ON_PIPE = 6

export function runsBetween(joints: Point[], { segs, drawn }: PipeGraph): PipeRun[] {
  const reach = reachOfJoints(joints, segs, ON_PIPE)
  const pieces = segs.flatMap((line, at) => cut(line, joints, reach, at >= drawn))
  const near = endsNear(pieces.map(({ line }) => line))
  /** Ends at which the pipe goes on. */
  const open = pieces.map(({ line, joints }) => line.filter((_, side) => joints[side] === undefined))
  const groups = hangingTogether(
    pieces.length,
    at => open[at]!.flatMap(end => near(end, 3)),
    (at, other) => open[at]!.some(end => open[other]!.some(point => distance(point, end) < 2.5)),
  )
  return groups.map(group => runOf(group.map(at => pieces[at]!)))
}

function runOf(pieces: Piece[]): PipeRun {
  const lengthIn = (some: Piece[]) => some.reduce((sum, { line }) => sum + lengthOf(line), 0)
  const length = lengthIn(pieces)
  return {
    lines: pieces.map(({ line }) => line),
    length,
    isGap: lengthIn(pieces.filter(({ isBridge }) => isBridge)) > length / 2,
    joints: new Set(pieces.flatMap(({ joints }) => joints.filter(joint => joint !== undefined))),
  }
}

function cut(line: Segment, joints: Point[], reach: number[], isBridge: boolean): Piece[] {
  const cuts = joints
    .map((joint, at) => ({ at, ...segDist(joint, line) }))
    .filter(({ at, d }) => d < reach[at]!)
    .sort((a, b) => a.t - b.t)
  const [[ax, ay], [bx, by]] = line
  const point = (t: number): Point => [ax + (bx - ax) * t, ay + (by - ay) * t]
  const places: { t: number; at?: number }[] = [{ t: 0 }, ...cuts, { t: 1 }]
  return places.slice(1).flatMap((to, i): Piece[] => {
    const from = places[i]!
    const piece: Segment = [point(from.t), point(to.t)]
    return lengthOf(piece) > 0.3 ? [{ line: piece, isBridge, joints: [from.at, to.at] }] : []
  })
}
