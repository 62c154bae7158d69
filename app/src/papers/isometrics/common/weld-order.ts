// The order in which a welder walking the pipe meets its joints: the straight run first, then the branches.
import type { Point } from '../../documents/common/drawn-page.ts'
import { direction, distance, dot, segDist } from '../../documents/common/geometry.ts'
import { type PipeGraph, reachOfJoints } from './pipe-graph.ts'
import type { DetectedJoint } from './records.ts'

/** A joint farther from the pipe lies on none. */
const ON_PIPE = 8

/** Answers the positions of the joints, from the end of the pipe nearest to `start`. */
export function orderAlongPipe(joints: Point[], graph: PipeGraph, start?: Point): number[] {
  if (!joints.length) return []
  if (!graph.segs.length) return nearestFirst(joints, start ?? joints[0]!)
  const keys = joints.map(() => Infinity)
  // A branch's first weld lies near the run too.
  const reach = reachOfJoints(joints, graph.segs, ON_PIPE)
  walk(graph, start ?? [0, 0]).forEach(({ seg, from }, rank) => {
    const segment = graph.segs[seg]!
    const isForward = distance(segment[0], graph.nodes[from]!) <= distance(segment[1], graph.nodes[from]!)
    joints.forEach((joint, at) => {
      const { d, t } = segDist(joint, segment)
      if (d < reach[at]!) keys[at] = Math.min(keys[at]!, rank + 0.999 * (isForward ? t : 1 - t))
    })
  })
  return joints.map((_, at) => at).sort((a, b) => (keys[a] === keys[b] ? a - b : keys[a]! - keys[b]!))
}

function nearestFirst(joints: Point[], start: Point): number[] {
  const left = joints.map((_, at) => at)
  const order: number[] = []
  for (let from = start; left.length; from = joints[order.at(-1)!]!) {
    const next = left.reduce((a, b) => (distance(joints[b]!, from) < distance(joints[a]!, from) ? b : a))
    left.splice(left.indexOf(next), 1)
    order.push(next)
  }
  return order
}

interface Step {
  seg: number
  from: number
}

/** Every line once, straight on before turning. Pipe that is not connected follows. */
function walk(graph: PipeGraph, start: Point): Step[] {
  const { nodes, steps, ends } = graph
  const walked = new Set<number>()
  const way: Step[] = []
  const straightest = (node: number, came?: number) => {
    const open = steps[node]!.filter(({ seg }) => !walked.has(seg))
    if (came === undefined) return open[0]
    const on = direction(nodes[came]!, nodes[node]!)
    const bend = ({ to }: { to: number }) => -dot(on, direction(nodes[node]!, nodes[to]!))
    return open.reduce<(typeof open)[0] | undefined>((a, b) => (a && bend(a) <= bend(b) ? a : b), undefined)
  }
  const walkFrom = (first: number) => {
    const stack: { node: number; came?: number }[] = [{ node: first }]
    while (stack.length) {
      const { node, came } = stack.at(-1)!
      const next = straightest(node, came)
      if (!next) {
        stack.pop()
        continue
      }
      walked.add(next.seg)
      way.push({ seg: next.seg, from: node })
      stack.push({ node: next.to, came: node })
    }
  }
  const nearest = (all: number[]) =>
    all.reduce((a, b) => (distance(nodes[b]!, start) < distance(nodes[a]!, start) ? b : a))
  const isOpen = (node: number) => steps[node]!.some(({ seg }) => !walked.has(seg))
  walkFrom(nearest(ends.length ? ends : nodes.map((_, at) => at)))
  // Another line on the same sheet begins at its own end.
  for (let open = ends.filter(isOpen); open.length; open = open.filter(isOpen)) walkFrom(nearest(open))
  nodes.forEach((_, node) => {
    walkFrom(node)
  })
  return way
}

/**
 * Numbers on the sheet set the order; a joint without one stays behind the joint before it. So do field welds that are
 * counted by themselves, F1 beside S1.
 */
export function byNumber<Joint extends Pick<DetectedJoint, 'existing'>>(joints: Joint[]): Joint[] {
  const numbered = joints.map(joint => {
    const [, series, whole, part] = /^(\D*)(\d+)(?:-(\d+))?/.exec(joint.existing ?? '') ?? []
    return { joint, series, number: whole ? Number(whole) + Number(part ?? 0) / 1000 : undefined }
  })
  const counted = numbered.filter(({ number }) => number !== undefined)
  const isOneCount = new Set(counted.map(({ number }) => number)).size === counted.length
  const largest = Map.groupBy(counted, ({ series }) => series)
    .values()
    .reduce((a, b) => (b.length > a.length ? b : a), [] as typeof counted)
  const leading = new Set(isOneCount ? counted : largest)
  const counts = numbered.flatMap((one, at) => (leading.has(one) ? { at, number: one.number! } : []))
  const keys = new Map(
    numbered.map((one, at) => {
      if (leading.has(one)) return [one.joint, one.number!]
      const next = counts.findIndex(count => count.at > at)
      const behind = next < 0 ? counts.length : next
      const [first, before, after, last] = [-2, -1, 0, 1].map(step => counts[behind + step]?.number)
      // Here the pipe may have been walked against the numbers. Farther apart, they are those of a branch.
      const [higher = 0, lower = 0] = [first, before, after, last].filter(number => number !== undefined)
      const step = 0.000001 * (at + 1)
      if (higher <= lower || higher - lower > 4) return [one.joint, (before ?? -Infinity) + step]
      const isBetween = before === undefined || (after !== undefined && after < before)
      return [one.joint, (isBetween ? after! : before - 1) + 0.1 - step]
    }),
  )
  return joints.toSorted((a, b) => keys.get(a)! - keys.get(b)! || 0)
}
