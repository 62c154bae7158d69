// Texts that name a joint: field weld tags, weld numbers, HOLD notes and notes of where the pipe goes on.
import type { Box, Point, TextRun } from '../../documents/common/drawn-page.ts'
import {
  boxAround,
  centreOf,
  distance,
  distanceToBox,
  lengthOf,
  nearBox,
  segDist,
  sidesOf,
} from '../../documents/common/geometry.ts'
import type { Leaders } from './leaders.ts'
import type { Pipe } from './pipe.ts'
import type { Patterns } from './profile.ts'
import type { DetectedJoint } from './records.ts'

export interface Sheet {
  runs: TextRun[]
  joints: DetectedJoint[]
  pipe: Pipe
  leaders: Leaders
  patterns: Patterns
  warnings: string[]
}

interface Traced {
  joint: DetectedJoint
  /** The lower, the surer. */
  score: number
}

/** The joint to which a text's leader leads, or beside which it stands without one. */
function jointFor({ joints, leaders }: Sheet, run: TextRun, box?: Box): Traced | undefined {
  const tips = leaders.tipsOf(run, box)
  const around = box ?? leaders.labelBox(run)
  const led = joints.flatMap((joint): Traced[] => {
    const place = joint.at ?? joint.pt
    const r = joint.at ? 0 : joint.r
    const ends = tips.map(tip => distance(tip, place)).filter(apart => apart < r + REACH)
    if (ends.length) return [{ joint, score: Math.min(...ends) }]
    // Seen from the joint, a line may lead to the text that seems to have none.
    const leads = leaders
      .linesFrom(place, r + 4)
      .some(line => lengthOf(line) > 10 && nearBox(leaders.follow(line), around, 1.5 * run.size))
    return leads ? [{ joint, score: REACH }] : []
  })
  const beside = (): Traced[] =>
    joints
      .map(joint => ({ joint, score: REACH + distanceToBox(joint.at ?? joint.pt, around) }))
      .filter(({ score }) => score < REACH + 2 * run.size)
  const found = led.length ? led : beside()
  return found.reduce<Traced | undefined>((a, b) => (a && a.score <= b.score ? a : b), undefined)
}

/** Leaders end at the edge of a joint's mark, or a little off it. */
const REACH = 12

/** A label can also point at a weld that is not drawn: that makes a joint where its leader meets the pipe. */
function landing({ joints, leaders, pipe }: Sheet, { run, box }: WeldLabel): DetectedJoint | undefined {
  const ends = leaders.tipsOf(run, box).map(end => ({ end, d: Math.min(...pipe.segs.map(seg => segDist(end, seg).d)) }))
  const nearest = ends.reduce<(typeof ends)[0] | undefined>((a, b) => (a && a.d <= b.d ? a : b), undefined)
  if (!nearest || nearest.d >= 25) return
  const known = joints.find(({ pt }) => distance(pt, nearest.end) < 4)
  if (known) return known
  const joint: DetectedJoint = { pt: nearest.end, r: 4, source: 'label', kind: 'Shop', size: null, sizeSure: false }
  joints.push(joint)
  return joint
}

/** A tag whose leader ends right on the pipe, away from every mark, names a weld that is not drawn. */
function unmarked(sheet: Sheet, run: TextRun): Traced | undefined {
  const { joints, pipe, leaders } = sheet
  const [tip] = leaders.tipsOf(run)
  // The line may be that of a dimension, and the tag stand beside its weld.
  const text = sidesOf(run)
  if (joints.some(({ at, pt }) => distanceToBox(at ?? pt, text) < 2 * run.size)) return
  if (!tip || !pipe.segs.some(line => segDist(tip, line).d < 1.5)) return
  if (joints.some(({ at, pt, r }) => distance(at ?? pt, tip) < (at ? 0 : r) + 6)) return
  const joint: DetectedJoint = { pt: tip, r: 4, source: 'label', kind: 'Shop', size: null, sizeSure: false }
  joints.push(joint)
  return { joint, score: 0 }
}

/** FW-3, FFW-1, or the bare FW. */
export function readTags(sheet: Sheet): void {
  const { runs, joints, patterns, warnings } = sheet
  const traced: (Traced & { text: string })[] = []
  for (const run of runs) {
    const text = run.str.trim()
    if (!patterns.ffwPattern.test(text) && !patterns.fwPattern.test(text)) continue
    const numbered = joints.find(({ existing }) => existing === text)
    const found = numbered ? { joint: numbered, score: 0 } : (unmarked(sheet, run) ?? jointFor(sheet, run))
    if (found) traced.push({ ...found, text })
    else if (/\d/.test(text)) warnings.push(`Tag ${text} could not be traced to a joint`)
  }
  for (const { joint, text } of traced.sort((a, b) => a.score - b.score)) {
    if (joint.tag) warnings.push(`Tags ${joint.tag} and ${text} both point at the same joint — check`)
    else Object.assign(joint, { tag: text, kind: patterns.ffwPattern.test(text) ? 'FFW' : 'FW' })
  }
}

interface WeldLabel {
  run: TextRun
  prefix: string
  number: string
  box: Box
}

/** Weld numbers that are on the drawing already: W-12, or FW over 12. */
export function readWeldLabels(sheet: Sheet): void {
  const { runs, warnings } = sheet
  const traced: (Traced & { label: WeldLabel })[] = []
  const framed = new Set(sheet.joints.map(({ existing }) => existing))
  for (const run of runs) {
    const label = framed.has(run.str.trim()) ? undefined : weldLabel(run, sheet)
    if (!label) continue
    const landed = () => {
      const joint = landing(sheet, label)
      return joint && { joint, score: 0 }
    }
    const found = jointFor(sheet, run, label.box) ?? landed()
    if (found) traced.push({ ...found, label })
    else warnings.push(`Weld label ${label.prefix} ${label.number} could not be traced to a joint`)
  }
  for (const { joint, label } of traced.sort((a, b) => a.score - b.score)) {
    const own = joint.existing ? landing(sheet, label) : joint
    if (own && !own.existing) number(own, label)
    else warnings.push(`Weld labels ${joint.existing} and ${label.number} both point at the same joint — check`)
  }
}

function weldLabel(run: TextRun, { runs, leaders, patterns }: Sheet): WeldLabel | undefined {
  const text = run.str.trim()
  const [, prefix, number] = patterns.weldLabelOneLine.exec(text) ?? []
  if (prefix && number) return { run, prefix: prefix.toUpperCase(), number, box: leaders.labelBox(run) }
  if (!patterns.weldLabelPrefix.test(text)) return
  const below = runs
    .filter(other => patterns.weldLabelNumber.test(other.str.trim()) && Math.abs(other.x0 - run.x0) < 8)
    .filter(other => other.y0 >= run.y0 + 2 && other.y0 < run.y1 + 8)
    .sort((a, b) => a.y0 - b.y0)[0]
  if (!below) return
  const box = boxAround([leaders.labelBox(run), leaders.labelBox(below)])
  return { run, prefix: text.toUpperCase(), number: below.str.trim(), box }
}

function number(joint: DetectedJoint, label: WeldLabel): void {
  joint.existing = label.number
  if (/^F\.?F\.?W/.test(label.prefix)) joint.kind = 'FFW'
  else if (/^F\.?W/.test(label.prefix) && joint.kind !== 'FFW') joint.kind = 'FW'
}

export function readHolds(sheet: Sheet): void {
  const { runs, joints, patterns } = sheet
  for (const run of runs.filter(({ str }) => patterns.holdPattern.test(str.trim()))) {
    const traced = jointFor(sheet, run)?.joint
    if (traced) traced.hold = true
    else {
      const nearest = nearestTo(centreOf(sidesOf(run)), joints, 160)
      if (nearest) Object.assign(nearest, { hold: true, holdNote: 'nearest joint to a HOLD note — check' })
    }
  }
}

function nearestTo(point: Point, joints: DetectedJoint[], reach: number): DetectedJoint | undefined {
  const apart = ({ at, pt }: DetectedJoint) => distance(at ?? pt, point)
  const nearest = joints.reduce<DetectedJoint | undefined>((a, b) => (a && apart(a) <= apart(b) ? a : b), undefined)
  return nearest && apart(nearest) < reach ? nearest : undefined
}

const TIE_IN = /^CONN(?:ECT)?\b\.?\s*TO\b\s*/i

/** "CONN. TO" names the drawing, the nozzle or the existing line at an end of the pipe. */
export function readTieIns(sheet: Sheet, ends: Point[]): void {
  for (const run of sheet.runs) {
    const text = run.str.trim()
    if (!TIE_IN.test(text)) continue
    const block = blockUnder(run, sheet.runs)
    const end = pipeEnd(run, boxAround(block.map(sidesOf)), ends, sheet.leaders)
    const fields = sheet.joints.filter(({ kind }) => kind === 'FW')
    const joint = end && (nearestTo(end, sheet.joints, 30) ?? nearestTo(end, fields, 150))
    if (!joint) continue
    joint.tieIn = text.replace(TIE_IN, '') || block[1]?.str.trim() || ''
    // Pipe that joins an existing line is cut to length on site, also where its tag is the bare "FW".
    if (joint.kind === 'FW' && /^[FW.]+$/i.test(joint.tag ?? '') && block.some(({ str }) => /\bEXIST/i.test(str)))
      joint.kind = 'FFW'
  }
}

/** A note and its further lines. */
function blockUnder(run: TextRun, runs: TextRun[]): TextRun[] {
  const block = [run]
  const under = runs.filter(other => other !== run && Math.abs(other.x0 - run.x0) < 30 && other.y0 >= run.y0)
  for (const line of under.sort((a, b) => a.y0 - b.y0)) {
    if (line.y0 > Math.max(...block.map(({ y1 }) => y1)) + 8) break
    block.push(line)
  }
  return block
}

function pipeEnd(run: TextRun, box: Box, ends: Point[], leaders: Leaders): Point | undefined {
  const tips = leaders.tipsOf(run, box)
  const apart = (end: Point) =>
    tips.length ? Math.min(...tips.map(tip => distance(tip, end))) : distanceToBox(end, box)
  const nearest = ends.reduce<Point | undefined>((a, b) => (a && apart(a) <= apart(b) ? a : b), undefined)
  return nearest && apart(nearest) < (tips.length ? 90 : 120) ? nearest : undefined
}
