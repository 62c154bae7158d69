// The joints as a sheet marks them: by dots, by their numbers, or by both.
import type { TextRun } from '../../documents/common/drawn-page.ts'
import { centreOf, distance, distanceToBox, lengthOf } from '../../documents/common/geometry.ts'
import type { Spot } from './ink.ts'
import type { Leaders } from './leaders.ts'
import type { Symbols } from './legend.ts'
import { nearestPairs } from './nearest-pairs.ts'
import type { DetectedJoint, Detection, DetectionProfile, JointKind } from './records.ts'
import type { WeldNumber } from './weld-numbers-on-sheet.ts'

export function markedJoints(
  wanted: DetectionProfile['mode'],
  dots: Spot[],
  numbers: WeldNumber[],
  symbols: Symbols,
  isRecognized = false,
): { mode: Detection['mode']; joints: DetectedJoint[] } {
  const mode = modeOf(wanted, dots, numbers)
  return { mode, joints: mode === 'dots' ? dotted(dots, numbers, symbols, isRecognized) : numbers.map(numbered) }
}

/** Where some numbers name field welds, the others are those of shop welds, whatever their symbols. */
export function tellKinds(
  joints: DetectedJoint[],
  numbers: WeldNumber[],
  isField: (joint: DetectedJoint) => boolean,
): void {
  const tellsKind = numbers.some(({ kind }) => kind && kind !== 'Shop')
  for (const joint of joints) {
    const number = numbers.find(({ text }) => text === joint.existing)
    if (number && tellsKind) joint.kind = number.kind ?? 'Shop'
    else if (isField(joint)) joint.kind = 'FW'
  }
}

/** What the tags of some field welds tell of the symbols of all. */
export function tellKindsByTags(
  joints: DetectedJoint[],
  dots: Spot[],
  isField: (joint: DetectedJoint) => boolean,
): void {
  if (dots.length && dots.every(({ isCross }) => isCross) && joints.some(({ tag }) => tag))
    for (const joint of joints) if (!joint.tag) joint.kind = 'Shop'
  // Where tags or symbols mark solid dots, the open ones are socket welds.
  const dotOf = ({ pt }: DetectedJoint) => dots.find(({ box }) => distance(centreOf(box), pt) < 0.01)
  const isSolid = (dot?: Spot) => dot && !dot.isOpen && !dot.isCross
  if (joints.some(joint => (joint.tag || isField(joint)) && isSolid(dotOf(joint))))
    for (const joint of joints) if (!joint.tag && dotOf(joint)?.isOpen && !isField(joint)) joint.kind = 'Shop'
}

/**
 * Leaders may end in dots. Where some lead to W-1 and W-2, or where every dot ends a leader, a dot whose leader comes
 * from something else than the number of a weld is none.
 */
export function withoutLeaderDots(joints: DetectedJoint[], runs: TextRun[], leaders: Leaders): DetectedJoint[] {
  const lettered = runs.flatMap(({ str }) => /^(S?W[-\s]?)(\d.*)$/i.exec(str.trim()) ?? [])
  const leadersOf = ({ pt, r }: DetectedJoint) => leaders.linesFrom(pt, 0.5 * r).filter(line => lengthOf(line) > 5 * r)
  const numbered = joints.filter(({ existing }) => existing)
  const areLettered = numbered.filter(({ existing }) => lettered.includes(existing!)).length > 1
  // Of few dots without a number, the number was not found.
  const areMixed = numbered.length > 2 && numbered.length < 0.8 * joints.length
  const areAllLed = areMixed && joints.filter(joint => leadersOf(joint).length).length > 0.9 * joints.length
  if (!areLettered && !areAllLed) return joints
  /** Where no text was read at the leader's end, it may be the number of a weld. */
  const isOfOther = (joint: DetectedJoint) =>
    leadersOf(joint)
      .map(leaders.follow)
      .some(end => runs.some(run => distanceToBox(end, leaders.labelBox(run)) < run.size))
  const others = new Set(joints.filter(joint => !joint.existing && !joint.tag && isOfOther(joint)))
  // Where most numbers of materials point at the bare pipe, one points at a weld by chance.
  const endsBare = (run: TextRun) => {
    const tips = /^\d{1,2}$/.test(run.str.trim()) ? leaders.tipsOf(run) : []
    return tips.length > 0 && tips.every(tip => joints.every(({ pt, r }) => distance(pt, tip) > r + 2))
  }
  return runs.filter(endsBare).length > others.size ? joints : joints.filter(joint => !others.has(joint))
}

/** Numbers mark the welds only where hardly any dots do. */
function modeOf(wanted: DetectionProfile['mode'], dots: Spot[], numbers: WeldNumber[]): Detection['mode'] {
  if (wanted !== 'auto') return wanted
  const apart = numbers.filter(({ tip }) => dots.every(({ box }) => distance(centreOf(box), tip) > 12))
  return apart.length > 0.5 * numbers.length && numbers.length > dots.length ? 'bubbles' : 'dots'
}

const shop = { kind: 'Shop', size: null, sizeSure: false } as const

function dotted(dots: Spot[], numbers: WeldNumber[], symbols: Symbols, isRecognized: boolean): DetectedJoint[] {
  const kindOf = kindsByLook(dots, symbols)
  const found = dots.map((dot): DetectedJoint => {
    const [x0, y0, x1, y1] = dot.box
    return { pt: centreOf(dot.box), r: Math.max(x1 - x0, y1 - y0) / 2, source: 'dot', ...shop, kind: kindOf(dot) }
  })
  // Leaders end on their dots, or a little off them.
  const others = assign(numbers, found, ({ r }) => r + 4)
  const known = found.filter(({ existing }) => existing).length
  if (known < 0.7 * Math.max(numbers.length, 5)) return found
  // These are the numbers of the welds. Those that are left belong to dots that are left, if there are any.
  const left = assign(others, found, () => 20)
  if (found.every(({ existing }) => existing)) {
    const isApart = ({ tip }: WeldNumber) => found.every(({ pt }) => distance(pt, tip) > 20)
    return [...found, ...left.filter(isApart).map(numbered)]
  }
  // An open circle that alone has no number is part of a valve, unless the number could not be read.
  const isWhole = !isRecognized && !left.length && known > 0.8 * found.length && numbers.every(({ shape }) => shape)
  return found.filter(({ existing }, at) => existing || !dots[at]!.isOpen || !isWhole)
}

/** Gives each joint without a number the one that ends nearest to it. Answers the numbers that are left. */
function assign(numbers: WeldNumber[], joints: DetectedJoint[], reach: (joint: DetectedJoint) => number): WeldNumber[] {
  const free = joints.filter(({ existing }) => !existing)
  const pairs = nearestPairs(numbers, free, ({ tip }, joint) => {
    const apart = distance(joint.pt, tip)
    return apart < reach(joint) ? apart : undefined
  })
  for (const [{ text }, joint] of pairs) joint.existing = text
  const assigned = new Set(pairs.map(([number]) => number))
  return numbers.filter(number => !assigned.has(number))
}

function kindsByLook(dots: Spot[], symbols: Symbols): (dot: Spot) => JointKind {
  const hasSolid = dots.some(({ isOpen, isCross }) => !isOpen && !isCross)
  // Where some crosses stand in a circle, those are of field welds and the others of shop welds.
  const hasCircled = dots.some(({ isOpen, isCross }) => isOpen && isCross)
  const uncrossed = dots.filter(({ isCross }) => !isCross)
  // Solid squares beside open circles differ by their shape, not by being open.
  const shapes = [true, false].map(corners => uncrossed.filter(({ hasCorners }) => (hasCorners === true) === corners))
  const tellsShape = shapes.every(alike => alike.length > 0 && alike.every(({ isOpen }) => isOpen === alike[0]!.isOpen))
  const shapeKind = kindsOfShapes(
    uncrossed.filter(({ isOpen }) => tellsShape || !isOpen || !hasSolid),
    symbols,
  )
  return dot => {
    const { isOpen, isCross } = dot
    if (isCross) return isOpen || !hasCircled ? 'FW' : 'Shop'
    return isOpen && hasSolid && !tellsShape ? symbols.open : shapeKind(dot)
  }
}

/** Where welds are circles and squares, the legend tells which are made in the field: else they are the rarer ones. */
function kindsOfShapes(dots: Spot[], { solid, corners }: Symbols): (dot: Spot) => JointKind {
  const squares = dots.filter(({ hasCorners }) => hasCorners).length
  if (!squares || squares === dots.length) return () => solid
  const ofSquares = corners ?? (squares < 0.6 * dots.length ? 'FW' : 'Shop')
  return ({ hasCorners }) => ((hasCorners === true) === (ofSquares === 'FW') ? 'FW' : 'Shop')
}

const numbered = ({ centre, radius, text, tip }: WeldNumber): DetectedJoint => ({
  pt: centre,
  r: radius,
  source: 'bubble',
  at: tip,
  existing: text,
  ...shop,
})
