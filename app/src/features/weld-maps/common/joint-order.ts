// The order of the joints on a sheet, by which they are numbered. Deleted ones keep their places in it.
import type { Point } from '../../../papers/documents/common/drawn-page.ts'
import { distance } from '../../../papers/documents/common/geometry.ts'
import type { WeldMapDrawing, WeldMapJoint } from './records.ts'

const isLive = ({ deleted }: WeldMapJoint): boolean => !deleted

/** Of those at the same distance the earlier one. */
function nearest(joints: readonly WeldMapJoint[], pt: Point): WeldMapJoint | undefined {
  const away = new Map(joints.map(joint => [joint, distance(joint.pt, pt)]))
  return joints.reduce<WeldMapJoint | undefined>((a, b) => (a && away.get(a)! <= away.get(b)! ? a : b), undefined)
}

/** Puts a joint that somebody has placed after its neighbour, so that it gets the next number. */
export function insertJoint(joints: WeldMapJoint[], joint: WeldMapJoint): void {
  const neighbour = nearest(joints.filter(isLive), joint.pt)
  joints.splice(neighbour ? joints.indexOf(neighbour) + 1 : joints.length, 0, joint)
}

/** Of the nearest joint that has one, or the only size on the sheet. */
export function guessSize({ joints, sizes = [] }: WeldMapDrawing, pt: Point): number | null {
  const sized = joints.filter(joint => isLive(joint) && joint.size)
  return nearest(sized, pt)?.size ?? (sized.length === 0 && sizes.length === 1 ? sizes[0]! : null)
}

/** Moves a joint past its next neighbour that counts: earlier (-1) or later (1). False at the end of the sheet. */
export function moveInOrder(joints: WeldMapJoint[], id: string, step: -1 | 1): boolean {
  const from = joints.findIndex(joint => joint.id === id)
  let to = from + step
  while (joints[to]?.deleted) to += step
  if (from < 0 || !joints[to]) return false
  joints.splice(to, 0, ...joints.splice(from, 1))
  return true
}
