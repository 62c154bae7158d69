// What was welded for a procedure qualification: the two base metals and the test coupon.
import { after, lineOf, withUnit } from './lines.ts'
import { materialsIn, withoutMaterials } from './material-spec.ts'
import { greatestThickness } from './thickness.ts'
import { lengthText, parseLength } from './values.ts'

export interface BaseMetalRead {
  /** With its grade: "SA-106 Gr B". */
  spec?: string
  /** P-number. */
  p?: string
  /** Group number. */
  g?: string
}

export interface CouponRead {
  form: 'pipe' | 'plate'
  /** Outside diameter in inches; empty for a plate. */
  od: string
  /** Inches. */
  thk: string
}

export function baseMetals(lines: string[]): [BaseMetalRead, BaseMetalRead] {
  const one = baseMetal(after(lines, /base metal (?:1|one|A)|material 1/))
  const two = baseMetal(after(lines, /base metal (?:2|two|B)|material 2|welded to/))
  if (!one.spec) {
    const [first, second] = specifications(lines)
    if (first) one.spec = first
    if (second) two.spec ??= second
  }
  const [first, second] = pNumbers(lines)
  Object.assign(one, first)
  Object.assign(two, second)
  const ownLine = lineOf(lines, /^(?!.*(?:metal|material) ?[2B]\b).*P[- ]?No/i)
  if (!one.p) Object.assign(one, pNumber(withoutMaterials(ownLine)))
  if (one.spec) two.spec ??= one.spec
  // Another metal, or a P-number that could not be read, is not to be taken for the first one's.
  if (one.p && !two.p && !second && two.spec === one.spec) Object.assign(two, { p: one.p, g: one.g })
  return [one, two]
}

function baseMetal(value: string): BaseMetalRead {
  const [spec] = materialsIn(value)
  return { ...(spec && { spec }), ...pNumber(withoutMaterials(value)) }
}

/** From lines such as "Material Spec.   SA-516   Type or Grade   70", or "SA-106 Gr B to SA-240 TP304". */
function specifications(lines: string[]): string[] {
  const isMetal = (value: string) => !/^(?:SFA|AWS|A?5\.\d|n\/?a|-+$)/i.test(value)
  const value =
    after(
      lines,
      /material spec(?:\.|ification)?|pipe type and grade|base metal spec(?:ification)?|specification/,
      isMetal,
    ) || after(lines, /base metals?/, value => materialsIn(value).length > 0)
  const isGrade = (value: string) => !/^(?:to|and|welded|P[- ]?No)\b/i.test(value)
  const grade = after(lines, /type ?\/ ?grade(?: ,? or UNS number)?|type or grade(?: ,? or UNS number)?|grade/, isGrade)
  const [first = value, ...others] = materialsIn(value)
  const [ownGrade = ''] = grade.split(/\s+to\s+/i)
  const hasGrade = !first || !ownGrade || first.endsWith(` ${ownGrade.split(' ').at(-1)}`)
  return [hasGrade ? first : `${first} ${ownGrade}`, ...others]
}

const P_NUMBER =
  /(?<!\w|[a-z]-)P[- ]?(?:No\.?)?\s*[:-]?\s*(\d{1,2}[a-z]?)(?![\w.])(?:[^a-z0-9]{0,6}(?:Group|Grp|Gr)\.?\s*(?:No\.?)?\s*[:-]?\s*(\d))?/i

function pNumber(text: string): BaseMetalRead | undefined {
  const found = P_NUMBER.exec(text)
  return found ? { p: found[1]!.toUpperCase(), g: found[2] ?? '' } : undefined
}

/** Of the line "P-No. 3 Group No. 1 to P-No. 8 Group No. 1"; the second is empty when it cannot be read. */
function pNumbers(lines: string[]): [BaseMetalRead?, BaseMetalRead?] {
  const line = lines.map(withoutMaterials).find(line => /(?<![a-z])P[- ]?No\.?\s*[:-]?\s*\d.*\bto\b/i.test(line))
  const [from = '', to = ''] = line?.split(/\bto\b/i) ?? []
  return line ? [pNumber(from), pNumber(to) ?? pNumber(`P${to.trim()}`) ?? {}] : []
}

const SIZE = String.raw`(\d[\d./ -]{0,10}(?:mm|in\.?|["”″])?)`
const OD_BY_WALL = new RegExp(String.raw`(?<![\d./])${SIZE}\s*(?:O\.?D\.?)?\s*[x×]\s*${SIZE}`, 'i')

export function couponOf(lines: string[]): CouponRead {
  const coupon = after(lines, /(?:test )?coupon/)
  const [, od = '', wall = ''] = (/plate/i.test(coupon) ? null : OD_BY_WALL.exec(coupon)) ?? []
  const thickness =
    after(lines, /thickness of test coupon|(?:test )?coupon thickness|thickness \(T\)|wall thickness/) || wall
  const diameter =
    after(lines, /diameter of test coupon|coupon (?:outside )?diameter|outside diameter|pipe O\.? D\.?/) ||
    withUnit(od, wall)
  const isPlate = !diameter && /plate/i.test(coupon || lineOf(lines, /coupon/i))
  return {
    form: isPlate ? 'plate' : 'pipe',
    od: isPlate ? '' : outsideDiameter(diameter, coupon),
    thk: greatestThickness(thickness),
  }
}

/** NPS 6 is 6.625 in. across, and a bare 168 is millimetres. */
function outsideDiameter(diameter: string, coupon: string): string {
  const isNominal = /NPS|nominal|\bDN\b/i.test(diameter + coupon)
  const isBare = !/mm|in|["”″]/i.test(diameter) && Number(parseLength(diameter)) > 24
  return isNominal || isBare ? '' : lengthText(diameter)
}
