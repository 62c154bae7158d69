// The pipe as a net of lines that meet at points, with its breaks at valves and fittings bridged.
import type { Point, Segment } from '../../documents/common/drawn-page.ts'
import { ahead, cross, direction, distance, dot, segDist } from '../../documents/common/geometry.ts'
import { linesNear } from './near-lines.ts'
import type { Pipe } from './pipe.ts'
import { bendBetween, type End } from './pipe-ways.ts'

export interface PipeGraph {
  nodes: Point[]
  /** Nodes by their place on the page. */
  cells: Map<string, number[]>
  segs: Segment[]
  /** How many of them are drawn; the rest are bridges. */
  drawn: number
  /** For each node, where its lines lead to, in the order of `segs`. */
  steps: { to: number; seg: number }[][]
  /** Nodes at which the pipe ends on this sheet. */
  ends: number[]
}

/**
 * How near to each joint a line must be to hold it: as near as the nearest, for others only pass by. A joint farther
 * than `most` from all of them lies on none.
 */
export const reachOfJoints = (joints: readonly Point[], segs: readonly Segment[], most: number): number[] =>
  joints.map(joint => Math.min(most, 1 + Math.min(...segs.map(line => segDist(joint, line).d))))

/** Lines that end closer than this meet. */
const MEETING = 2.5
/** Breaks this short are fittings, whatever their direction. */
const FITTING = 30
/** Branch fittings are no longer. */
const OLET = 15

export function pipeGraph({ segs, links }: Pick<Pipe, 'segs' | 'links'>, gap: number): PipeGraph {
  const graph: PipeGraph = { nodes: [], cells: new Map(), segs: [], drawn: 0, steps: [], ends: [] }
  const olets = acrossOlets(segs)
  for (const segment of splitAtBranches(segs, [...olets, ...links])) add(graph, ...nodesOf(graph, segment), segment)
  graph.drawn = graph.segs.length
  for (const link of [...links, ...olets]) add(graph, ...nodesOf(graph, link), link)
  const free = new Set(looseEnds(graph))
  bridge(graph, free, inLineBreaks(graph, [...free], gap))
  bridge(graph, free, bends(graph, [...free], gap))
  bridge(graph, free, shortBreaks(graph, [...free]))
  graph.ends = looseEnds(graph)
  return graph
}

/** A branch fitting is drawn between the run and the pipe that leaves it. Answers the lines from such pipe to the run. */
function acrossOlets(pipe: Segment[]): Segment[] {
  const near = linesNear(pipe)
  const isMet = (end: Point, own: number) =>
    near(end, MEETING).some(at => at !== own && segDist(end, pipe[at]!).d < MEETING)
  return pipe.flatMap((line, own) =>
    [line, [line[1], line[0]] as Segment].flatMap(([from, end]): Segment[] => {
      if (distance(from, end) < OLET || isMet(end, own)) return []
      const way = direction(from, end)
      const feet = near(end, OLET).flatMap(at => {
        const run = pipe[at]!
        const [d, across] = [segDist(end, run).d, Math.abs(cross(way, direction(...run)))]
        const foot = ahead(end, way, d / across)
        // Plates of flanges stand square on the pipe; on an isometric a branch does not.
        const isRun = across > 0.4 && across < 0.95 && distance(...run) > OLET
        return isRun && d / across < OLET && segDist(foot, run).d < 0.5 ? [foot] : []
      })
      // Pipe that passes behind another goes on beyond it.
      const [foot] = feet.filter(foot => !isMet(ahead(end, way, 2 * distance(end, foot)), own))
      return foot ? [[end, foot]] : []
    }),
  )
}

/** A branch ends on the middle of the run: there the run becomes two lines. */
function splitAtBranches(pipe: Segment[], olets: Segment[]): Segment[] {
  const near = linesNear(pipe)
  const cuts = pipe.map((): number[] => [])
  ;[...pipe, ...olets].forEach((branch, at) => {
    for (const end of branch) {
      for (const other of near(end, MEETING)) {
        if (other === at) continue
        const run = pipe[other]!
        const { d, t } = segDist(end, run)
        if (d < MEETING && run.every(point => distance(point, end) > MEETING)) cuts[other]!.push(t)
      }
    }
  })
  return pipe.flatMap(([from, to], at) => {
    const parts = [0, ...cuts[at]!.sort((a, b) => a - b), 1]
    const point = (t: number): Point => [from[0] + (to[0] - from[0]) * t, from[1] + (to[1] - from[1]) * t]
    return parts.slice(1).map((t, i): Segment => [point(parts[i]!), point(t)])
  })
}

/** A point that was met before is the same node; else the nearest one within reach. */
function nodesOf({ nodes, cells, steps }: PipeGraph, segment: Segment): [number, number] {
  return segment.map(point => {
    const [column, row] = point.map(place => Math.floor(place / MEETING)) as [number, number]
    const around = [-1, 0, 1].flatMap(x => [-1, 0, 1].flatMap(y => cells.get(`${column + x},${row + y}`) ?? []))
    const nearest = around.reduce(
      (a, b) => (a < 0 || distance(nodes[b]!, point) < distance(nodes[a]!, point) ? b : a),
      -1,
    )
    if (nearest >= 0 && distance(nodes[nearest]!, point) < MEETING) return nearest
    steps.push([])
    const node = nodes.push(point) - 1
    const key = `${column},${row}`
    cells.set(key, [...(cells.get(key) ?? []), node])
    return node
  }) as [number, number]
}

function add({ segs, steps }: PipeGraph, from: number, to: number, segment: Segment): void {
  const seg = segs.push(segment) - 1
  // Part of a bend, shorter than what counts as one point.
  if (from === to) return
  steps[from]!.push({ to, seg })
  steps[to]!.push({ to: from, seg })
}

const looseEnds = ({ steps }: PipeGraph): number[] => steps.flatMap((all, node) => (all.length === 1 ? node : []))

interface Break {
  ends: [number, number]
  cost: number
}

const outward = ({ nodes, steps }: PipeGraph, end: number): Point => direction(nodes[steps[end]![0]!.to]!, nodes[end]!)

/** A bend may be drawn with another pen than the pipe. */
const bends = (graph: PipeGraph, ends: number[], gap: number): Break[] =>
  pairs(graph.nodes, ends, gap).flatMap(([a, b]) => {
    const [one, other] = [a, b].map(end => ({ end: graph.nodes[end]!, way: outward(graph, end) })) as [End, End]
    const cost = distance(one.end, other.end)
    return cost < gap && bendBetween(one, other) ? { ends: [a, b], cost } : []
  })

/** Both ends look at each other across a valve, an in-line item or a flow arrow. */
function inLineBreaks(graph: PipeGraph, ends: number[], gap: number): Break[] {
  const { nodes } = graph
  return pairs(nodes, ends, gap).flatMap(([a, b]) => {
    const d = distance(nodes[a]!, nodes[b]!)
    if (d < 0.5 || d > gap) return []
    const across = direction(nodes[a]!, nodes[b]!)
    const [one, two] = [dot(outward(graph, a), across), -dot(outward(graph, b), across)]
    return one > 0.94 && two > 0.94 ? { ends: [a, b], cost: d * (3 - one - two) } : []
  })
}

const shortBreaks = ({ nodes, steps }: PipeGraph, ends: number[]): Break[] =>
  pairs(nodes, ends, FITTING).flatMap(([a, b]) => {
    const cost = distance(nodes[a]!, nodes[b]!)
    // A branch that goes on elsewhere may leave close to the end of its run.
    const areOnePiece = steps[a]![0]!.to === steps[b]![0]!.to
    return cost < FITTING && !areOnePiece ? { ends: [a, b], cost } : []
  })

/** Ends that lie no farther apart than `reach`. */
function pairs(nodes: Point[], ends: number[], reach: number): [number, number][] {
  const near = linesNear(
    ends.map((end): Segment => [nodes[end]!, nodes[end]!]),
    reach,
  )
  return ends.flatMap((a, i) =>
    near(nodes[a]!, reach)
      .filter(j => j > i)
      .map((j): [number, number] => [a, ends[j]!]),
  )
}

/** The cheapest first; each end is bridged once. */
function bridge(graph: PipeGraph, free: Set<number>, breaks: Break[]): void {
  for (const { ends } of breaks.toSorted((a, b) => a.cost - b.cost)) {
    const [a, b] = ends
    if (!free.has(a) || !free.has(b)) continue
    add(graph, a, b, [graph.nodes[a]!, graph.nodes[b]!])
    free.delete(a)
    free.delete(b)
  }
}
