// Weld numbers on the sheet: in circles, boxes, diamonds or capsules, with a leader to the weld or upon the pipe itself,
// or bare, beside their dots or with a leader to them.

import type { Box, DrawnPage, DrawnPath, Point, TextRun } from '../../documents/common/drawn-page.ts'
import { centreOf, direction, distance, lengthOf, nearBox, segDist, sidesOf } from '../../documents/common/geometry.ts'
import type { BillOfMaterials } from './bill-of-materials.ts'
import type { Ring } from './ink.ts'
import { isFrame, type Leaders } from './leaders.ts'
import { nearestPairs } from './nearest-pairs.ts'
import type { Pipe } from './pipe.ts'
import type { Patterns } from './profile.ts'
import type { JointKind } from './records.ts'
import { isLevel } from './text-places.ts'

export interface WeldNumber {
  text: string
  /** Of its frame. */
  centre: Point
  radius: number
  shape: string
  /** Where its leader ends, or where it stands on the pipe. */
  tip: Point
  isOnPipe: boolean
  /** Where a leader ends that begins at the frame, though it stands on the pipe. */
  led?: Point | undefined
  /** As far as the number tells: F12, SW-3, or an F below it. */
  kind?: JointKind
}

interface Sheet {
  page: DrawnPage
  rings: Ring[]
  pipe: Pipe
  leaders: Leaders
  bom: BillOfMaterials
  patterns: Patterns
}

/** Frames that look alike number one kind of thing: welds, materials, supports or cut pieces. */
export function weldNumbersOn(sheet: Sheet): WeldNumber[] {
  const frames = framesOn(sheet)
  const isWelds = isOfWelds(sheet, frames)
  const ofWelds = (numbers: WeldNumber[], [look, ...further]: ((number: WeldNumber) => unknown)[]): WeldNumber[][] =>
    look
      ? [...Map.groupBy(numbers, look).values()].flatMap(alike =>
          isWelds(alike) ? [settled(alike)] : ofWelds(alike, further),
        )
      : []
  const families = ofWelds(
    frames.flatMap(frame => numberIn(frame, sheet) ?? []),
    [({ shape }) => shape, ({ radius }) => Math.round(radius), ({ text }) => /^\D/.test(text)],
  )
  // Beside W-1 and W-2, plain numbers are those of materials or of cut pieces.
  const areLettered = families.flat().filter(({ text }) => /^S?W/i.test(text)).length > 1
  const ofWeldsAlone = areLettered ? families.map(family => family.filter(({ text }) => /^\D/.test(text))) : families
  // A number that comes again in a smaller family is something else.
  const known = new Set<string>()
  const numbers = ofWeldsAlone
    .sort((a, b) => b.length - a.length)
    .flatMap(family => {
      const own = family.filter(({ text }) => !known.has(text))
      for (const { text } of own) known.add(text)
      return own
    })
  // Few of the materials' numbers may point at welds by chance.
  return !areLettered && numbers.length < 0.5 * sheet.pipe.dots.length ? bareNumbers(sheet) : numbers
}

/** Without frames, numbers are those of welds only where nearly every dot has its own beside it. */
function bareNumbers({ page: { runs }, pipe, leaders, bom, patterns }: Sheet): WeldNumber[] {
  // Dimensions are written along the axes of the drawing, which are not level.
  const free = runs.filter(isLevel).flatMap(run => {
    const [text, centre] = [run.str.trim(), centreOf(sidesOf(run))]
    if (!patterns.bubblePattern.test(text) || (bom.region && nearBox(centre, bom.region, 0))) return []
    const isBare = leaders.labelBox(run).every((side, at) => side === sidesOf(run)[at])
    const kind = kindIn(text)
    const tips = isBare ? leaders.tipsOf(run) : []
    return isBare ? { text, centre, radius: run.size, shape: '', isOnPipe: false, tips, ...(kind && { kind }) } : []
  })
  const places = pipe.dots.map(({ box }) => centreOf(box))
  const numbers = nearestPairs(free, places, ({ centre, radius, tips }, place) => {
    if (tips.some(tip => distance(tip, place) < 6)) return 0
    const apart = distance(centre, place)
    return apart < 3 * radius ? apart : undefined
  }).map(([{ tips, ...number }, tip]): WeldNumber => ({ ...number, tip }))
  const texts = new Set(numbers.map(({ text }) => text))
  return texts.size > 0.8 * places.length && texts.size > 2 ? numbers : []
}

/** Where most numbers have leaders, one stands on the pipe by chance. */
const settled = (numbers: WeldNumber[]): WeldNumber[] =>
  numbers.filter(({ isOnPipe }) => isOnPipe).length > 0.5 * numbers.length
    ? numbers
    : numbers.map(number => ({ ...number, tip: number.led ?? number.tip }))

interface Frame extends Ring {
  shape: string
  box: Box
  texts: TextRun[]
}

function framesOn({ page: { paths, runs }, rings }: Sheet): Frame[] {
  const round = rings
    .filter(({ radius }) => radius > 4 && radius < 30)
    .map(ring => ({ ...ring, shape: 'circle', box: grown([...ring.centre, ...ring.centre], 0.8 * ring.radius) }))
  const isRound = ({ centre, radius }: Ring) =>
    round.some(ring => distance(ring.centre, centre) < 1 && Math.abs(ring.radius - radius) < 2)
  const others = paths
    .filter(path => isFrame(path))
    .map(path => ({ ...around(path), shape: shapeOf(path) }))
    .filter(frame => frame.shape && !isRound(frame))
  return [...round, ...others].flatMap(frame => {
    const texts = runs
      .filter(run => distance(centreOf(sidesOf(run)), frame.centre) < frame.radius && run.size < 2 * frame.radius)
      .sort((a, b) => a.y0 - b.y0)
    return texts.length ? { ...frame, texts } : []
  })
}

const around = ({ bbox }: DrawnPath): Ring & { box: Box } => ({
  centre: centreOf(bbox),
  radius: Math.min(bbox[2] - bbox[0], bbox[3] - bbox[1]) / 2,
  box: bbox,
})

const grown = ([x0, y0, x1, y1]: Box, by: number): Box => [x0 - by, y0 - by, x1 + by, y1 + by]

/** Boxes and diamonds have four corners, but only one of them level sides. Triangles hold revisions. */
function shapeOf({ segs, curves }: DrawnPath): string {
  const sides = segs.filter(line => lengthOf(line) > 0.5)
  if (curves || sides.length > 8) return 'capsule'
  const isLevel = sides.some(line => Math.abs(direction(...line)[1]) < 0.01)
  return sides.length < 4 ? '' : `${sides.length} corners${isLevel ? ', level' : ''}`
}

/** Instruments stand in circles too, but with letters over their number. */
function numberIn(
  { centre, radius, shape, box, texts }: Frame,
  { pipe, leaders, patterns }: Sheet,
): WeldNumber | undefined {
  const [first, ...below] = texts as [TextRun, ...TextRun[]]
  const text = first.str.trim()
  if (!patterns.bubblePattern.test(text)) return
  const kind = [text, ...below.map(({ str }) => str.trim())].map(kindIn).find(Boolean)
  const number = { text, centre, radius, shape, ...(kind && { kind }) }
  const isOnPipe = pipe.segs.some(line => segDist(centre, line).d < 0.1 * radius)
  const tips = leaders
    .linesFrom(centre, distance(centre, [box[0], box[1]]) + 3)
    .filter(([from, to]) => distance(from, centre) > radius - 3 && distance(to, centre) > distance(from, centre) + 2)
    .filter(([from, to]) => nearBox(from, box, 3) && !nearBox(to, box, 3))
    .map(line => ({ start: line[0], tip: leaders.follow(line) }))
    .map(({ start, tip }) => ({ start, tip, d: Math.min(...pipe.segs.map(seg => segDist(tip, seg).d)) }))
    .filter(({ d }) => d < 10)
  // Where frames overlap, its own leader starts right on it.
  const offFrame = ({ start: [x, y] }: { start: Point }) =>
    Math.min(Math.abs(distance([x, y], centre) - radius), ...box.map((side, at) => Math.abs((at % 2 ? y : x) - side)))
  const led = tips.sort((a, b) => a.d + 5 * offFrame(a) - b.d - 5 * offFrame(b))[0]?.tip
  const tip = isOnPipe ? centre : led
  return tip && { ...number, tip, isOnPipe, led }
}

function kindIn(text: string): JointKind | undefined {
  if (/^F\.?F\.?W/i.test(text)) return 'FFW'
  if (/^F\.?W?(?![A-Z])/i.test(text)) return 'FW'
  return /^SW?(?![A-Z])/i.test(text) ? 'Shop' : undefined
}

/** Each weld has a number of its own. Those of the bill of materials repeat, or are all in its list. */
function isOfWelds({ page: { runs }, pipe, bom }: Sheet, frames: Frame[]): (numbers: WeldNumber[]) => boolean {
  const look = (shape: string, radius: number, text: string) => `${shape} ${Math.round(radius)} ${text}`
  const alike = Map.groupBy(frames, ({ shape, radius, texts }) => look(shape, radius, texts[0]!.str.trim()))
  const isRepeated = ({ shape, radius, text }: WeldNumber) => (alike.get(look(shape, radius, text))?.length ?? 0) > 1
  const marks = new Set(bom.items.map(({ mark }) => mark))
  const places = pipe.dots.map(({ box }) => centreOf(box))
  return numbers => {
    const onDots = numbers.filter(({ tip }) => places.some(place => distance(place, tip) < 6))
    // Two lines on one sheet may both begin at 1.
    if (onDots.length > 0.9 * numbers.length && numbers.length > 0.8 * places.length && places.length > 3) return true
    const texts = new Set(numbers.map(({ text }) => text))
    if (texts.size < 0.9 * numbers.length || numbers.filter(isRepeated).length > 0.2 * numbers.length) return false
    if (numbers.filter(({ isOnPipe }) => isOnPipe).length > 0.5 * numbers.length) return true
    if (onDots.length > 0.7 * numbers.length) return true
    if (![...texts].every(text => marks.has(text))) return true
    const elsewhere = runs.filter(run => {
      const centre = centreOf(sidesOf(run))
      const isOwn = frames.some(
        ({ shape, centre: own, radius }) => shape === numbers[0]!.shape && distance(own, centre) < radius,
      )
      return marks.has(run.str.trim()) && !isOwn && !(bom.region && nearBox(centre, bom.region, 0))
    })
    return new Set(elsewhere.map(({ str }) => str.trim())).size > 0.5 * marks.size
  }
}
