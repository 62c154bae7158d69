// Sheets that are in a package twice: a later revision came, or the same file again. Their welds would be there twice.
import { isEarlier } from '../../../base/kernel/common/revisions.ts'
import { sheetKey } from '../../../trade/weld-key.ts'
import { inSamePlace } from '../../intake/common/welds-in-place.ts'
import { weldIdentity } from '../../welding/common/weld-identity.ts'
import { insertJoint } from './joint-order.ts'
import type { WeldMapDrawing, WeldMapJoint, WeldMapProject } from './records.ts'

/** The sheet that was there first, and the one that came after it. */
export type SheetTwice = [first: WeldMapDrawing, again: WeldMapDrawing]

export function sheetsTwice({ drawings }: Pick<WeldMapProject, 'drawings'>): SheetTwice[] {
  const here = drawings.filter(({ excluded, vector, analysedAt }) => !excluded && (analysedAt || !vector))
  const named = Map.groupBy(
    here,
    ({ number, sheetLabel }) => `${weldIdentity({ drawing: number })} ${sheetKey(sheetLabel)}`,
  )
  return [...named.values()].flatMap(([first, ...others]) => {
    const again = others.find(other => isSameSheet(first!, other))
    return again ? [[first!, again]] : []
  })
}

/** Two sheets may go by one number because it was misread. */
function isSameSheet(one: WeldMapDrawing, other: WeldMapDrawing): boolean {
  if (isEarlier(one.rev, other.rev) || isEarlier(other.rev, one.rev)) return true
  const least = Math.min(one.joints.length, other.joints.length)
  return least > 0 && 2 * inTheirPlaces(one.joints, other).size >= least
}

/** One sheet in place of two: the later revision, with all that was entered on the first. */
export function keepNewest(project: Pick<WeldMapProject, 'drawings'>, [first, again]: SheetTwice): void {
  const kept = isEarlier(again.rev, first.rev) ? first : revised(first, again)
  project.drawings = project.drawings.flatMap(sheet => (sheet === first ? kept : sheet === again ? [] : sheet))
}

function revised(first: WeldMapDrawing, again: WeldMapDrawing): WeldMapDrawing {
  const { id, number, sheetLabel, line, system, material, spools, bomSpool, cutSpool } = first
  return {
    ...again,
    ...{ id, number, sheetLabel, spools, joints: revisedJoints(first, again) },
    ...{ line: line || again.line, system: system || again.system, material: material || again.material },
    // Another revision may have numbered its material anew.
    bomSpool: stillThere(bomSpool, first.bom, again.bom, ({ mark, size, desc }) => [mark, size, desc]),
    cutSpool: stillThere(cutSpool, first.cuts, again.cuts, ({ piece, size, length }) => [piece, size, length]),
  }
}

function revisedJoints(first: WeldMapDrawing, again: WeldMapDrawing): WeldMapJoint[] {
  const [wider, higher] = [again.width / first.width, again.height / first.height]
  const before = first.joints.map((joint): WeldMapJoint => {
    return { ...joint, pt: [joint.pt[0] * wider, joint.pt[1] * higher] }
  })
  // Nobody has placed the joints of a scan yet.
  if (again.joints.length === 0) return before
  const known = inTheirPlaces(before, again)
  const joints = again.joints.map(joint => (known.has(joint) ? entered(known.get(joint)!, joint) : joint))
  const found = new Set(known.values())
  for (const joint of before) if (joint.manual && !joint.deleted && !found.has(joint)) insertJoint(joints, joint)
  return joints
}

/** For joints of a sheet those that were in their places before, deleted ones too. */
function inTheirPlaces(
  before: readonly WeldMapJoint[],
  { joints, width, height }: WeldMapDrawing,
): Map<WeldMapJoint, WeldMapJoint> {
  const placed = (joint: WeldMapJoint) => ({
    joint,
    isoPlace: [joint.pt[0] / width, joint.pt[1] / height] as [number, number],
  })
  const found = inSamePlace(joints.map(placed), before.map(placed))
  return new Map([...found].map(([now, then]) => [now.joint, then.joint]))
}

/** The drawing tells place, size and kind, a person all else. A HOLD that the drawing had goes with it. */
function entered(before: WeldMapJoint, now: WeldMapJoint): WeldMapJoint {
  const { pt, kind, tag, size, sizeSure, holdNote, tieIn, existing, source } = now
  const hold = now.hold || (before.hold && !before.holdNote)
  const joint = {
    ...before,
    pt,
    kind,
    tag: tag || before.tag,
    hold,
    holdNote,
    tieIn: tieIn || before.tieIn,
    existing,
    source,
  }
  if (size === before.size || !size || (before.sizeConfirmed && !sizeSure)) return joint
  const sizeNote = before.size ? `${before.size}" before this revision` : now.sizeNote
  return { ...joint, size, sizeSure: sizeSure && !before.size, sizeNote, sizeConfirmed: false }
}

function stillThere<Item>(
  assigned: Record<string, string> = {},
  before: Item[] = [],
  now: Item[] = [],
  factsOf: (item: Item) => [name: string, ...string[]],
): Record<string, string> {
  const known = new Set(before.map(item => factsOf(item).join('|')))
  const same = now.map(factsOf).filter(facts => known.has(facts.join('|')) && facts[0] in assigned)
  return Object.fromEntries(same.map(([name]) => [name, assigned[name]!]))
}
