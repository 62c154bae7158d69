// What was welded for a procedure qualification: the two base metals and the test coupon.

import { inches, inchesOf, lengthsIn, lengthText } from '../../../trade/lengths.ts'
import { odOf } from '../../../trade/nominal-sizes.ts'
import { type Form, isLabelled, placesOf, rowsOf, valueFor, type Wording } from './fields.ts'
import { withUnit } from './lines.ts'
import { materialsIn, withoutMaterials } from './material-spec.ts'
import { greatestThickness, thicknessRange } from './thickness.ts'

export interface BaseMetalRead {
  /** With its grade: "SA-106 Gr B". */
  spec?: string
  /** P-number. */
  p?: string
  /** Group number. */
  g?: string
}

export interface CouponRead {
  /** Empty when the record does not tell. */
  form: 'pipe' | 'plate' | ''
  /** Outside diameter in inches; empty for a plate. */
  od: string
  /** Inches. */
  thk: string
}

export function baseMetals(form: Form, lines: string[]): [BaseMetalRead, BaseMetalRead] {
  const one = numbered(lines, '1|one|A')
  const two = numbered(lines, '2|two|B')
  if (!one.spec) {
    const [first, second] = specifications(form)
    if (first) one.spec = first
    if (second) two.spec ??= second
  }
  const weldedTo = materialsIn(valueFor(form, [['welded']], value => materialsIn(value).length > 0))[0]
  if (weldedTo) two.spec ??= weldedTo
  const [first, second] = pNumbers(form)
  Object.assign(one, first)
  Object.assign(two, second)
  if (one.spec) two.spec ??= one.spec
  // Another metal, or a P-number that could not be read, is not to be taken for the first one's.
  if (one.p && !two.p && !second && two.spec === one.spec) Object.assign(two, { p: one.p, g: one.g })
  return [one, two]
}

/** "Base metal 2: SA-240 TP304 (P-8 Gr 1)" */
function numbered(lines: string[], number: string): BaseMetalRead {
  const label = new RegExp(String.raw`\b(?:base metal|material) (?:${number})\b\s*:?\s*((?:(?!\s{3}).)+)`, 'i')
  const value = lines.map(line => label.exec(line)?.[1]).find(Boolean) ?? ''
  const [spec] = materialsIn(value)
  return { ...(spec && { spec }), ...pNumber(withoutMaterials(value)) }
}

const SPECIFICATION: readonly Wording[] = [
  ['spec', 'material base metal type grade uns no pipe'],
  ['pipe grade', 'type'],
]
const BASE_METAL: readonly Wording[] = [['base metal'], ['base material'], ['material', 'type grade']]
const GRADE: readonly Wording[] = [['type grade', 'uns no'], ['grade']]

/** From fields such as "Material Spec.   SA-516   Type or Grade   70", or "SA-106 Gr B to SA-240 TP304". */
function specifications(form: Form): string[] {
  const isMetal = (value: string) => !/^(?:SFA|AWS|A?5\.\d|n\/?a|-+$)/i.test(value) && /[a-z].*\d|\d{3}/i.test(value)
  const value =
    valueFor(form, SPECIFICATION, isMetal) || valueFor(form, BASE_METAL, text => materialsIn(text).length > 0)
  const grade = valueFor(form, GRADE, text => !/^(?:to|and|welded|P[- ]?No)\b/i.test(text))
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

/** Of "P-No. 3 Group No. 1 to P-No. 8 Group No. 1"; the second is empty when it cannot be read. */
function pNumbers(form: Form): BaseMetalRead[] {
  const found = form.fields.flatMap((field, at) => {
    if (!isLabelled(field.words, [['p-no', 'base metal material group']])) return []
    const next = form.fields[at + 1]
    const group = next && isLabelled(next.words, [['group', 'no']]) ? ` Gr ${next.values[0] ?? ''}` : ''
    const [value = ''] = placesOf(form, at)[0] ?? []
    const metals = value && `P${withoutMaterials(value)}${group}`.split(/\bto\b/i)
    // "P No. / Gr. No.   1 / 2 to 1 / 2"
    return metals ? metals.map(part => part.trim().replace(/(?<=\d) ?\/ ?(?=\d$)/, ' Gr ')) : []
  })
  // "8 to", with the second number behind a label of its own.
  const parts = found.filter((part, at) => part || at === found.length - 1)
  return parts.slice(0, 2).map(part => pNumber(part) ?? pNumber(`P${part}`) ?? {})
}

const SIZE = String.raw`(\d[\d./ -]{0,10}(?:mm|in\.?|["”″])?)`
const OD_BY_WALL = new RegExp(String.raw`(?<![\d./])${SIZE}\s*(?:O\.?D\.?)?\s*[x×]\s*${SIZE}`, 'i')
/** "Pipe 6.625" OD" */
const OD_ALONE = new RegExp(String.raw`(?<![\d./])${SIZE}\s*O\.?D\b`, 'i')
const THICKNESS: readonly Wording[] = [
  ['thk coupon', 'test'],
  ['wall thk', 'pipe'],
]
const DIAMETER: readonly Wording[] = [
  ['dia coupon', 'test outside'],
  ['outside dia', 'pipe od'],
  ['pipe od', 'outside'],
  ['coupon od', 'test pipe outside dia'],
  ['pipe dia', 'outside'],
]

const COUPON: readonly Wording[] = [['coupon', 'test'], ['pipe size']]

/** The range that the test qualifies for may stand above what was welded: "3 to 16", "≥ 57.15". */
const isOne = (value: string): boolean => /\d/.test(value) && !thicknessRange(value) && !/^[≥≤<>]/.test(value)

/** "Pipe   323.9 mm OD x 9.5 mm WT" */
const pipeIn = ({ lines }: Form): string =>
  lines
    .flatMap(cells => cells.map(({ text }) => text))
    .find(text => /\d.{0,8}O\.?D\.? ?[x×] ?\d.{0,8}W\.?T\b/i.test(text)) ?? ''

export function couponOf(form: Form): CouponRead {
  const coupon = valueFor(form, COUPON, Boolean) || pipeIn(form)
  const [, od = '', wall = ''] = (/plate/i.test(coupon) ? null : OD_BY_WALL.exec(coupon)) ?? []
  // A tension test has a column "Thickness"; only the coupon's stands beside its label.
  const isOfMetals = (line: number) => /^base (?:metal|material)s?\b/i.test(form.lines[line]![0]!.text)
  const beside = rowsOf(form, [['thk', 'base metal material plate']]).find(
    ({ field, cells }) =>
      /^[\d.]/.test(cells[0]!) && isOne(cells[0]!) && (field.values.length > 0 || isOfMetals(field.line)),
  )
  const thickness = valueFor(form, THICKNESS, isOne) || wall || beside?.cells[0] || ''
  const alone = rowsOf(form, [['dia']]).find(({ field }) => field.values.length > 0)
  const written = valueFor(form, DIAMETER, value => isOne(value) || !/\d/.test(value)) || alone?.cells[0] || ''
  const isPlate = /^plate\b/i.test(coupon) || (!/\d/.test(written + od) && /plate/i.test(coupon + written))
  const diameter = OD_ALONE.exec(coupon)?.[1] ?? (/\d/.test(written) ? written : withUnit(od, wall))
  const isPipe = diameter !== '' || /pipe|tube|NPS/i.test(coupon)
  return {
    form: isPlate ? 'plate' : isPipe ? 'pipe' : '',
    od: isPlate ? '' : outsideDiameter(diameter, coupon),
    thk: greatestThickness(thickness),
  }
}

/** '6" NPS (6.625")' names both. */
function besideNominal(text: string): string {
  const lengths = lengthsIn(text.replace(/[()]/g, ' ; '))
  const standard = lengths.flatMap(({ number }) => odOf(number) ?? [])
  const isOutside = (length: number) => standard.some(od => Math.abs(od - length) < 0.01 && !Number.isInteger(od))
  const outside = lengths.filter(({ unit }) => unit === 'in' || unit === 'mm').map(length => inchesOf(length)!)
  return String(outside.find(isOutside) ?? '')
}

/** NPS 6 is 6.625 in. across, which may stand beside it; and a bare 168 is millimetres. */
function outsideDiameter(diameter: string, coupon: string): string {
  const isNominal = /NPS|nominal|\bDN\b/i.test(diameter + coupon)
  const isBare = !/mm|in|["”″]/i.test(diameter) && (inches(diameter) ?? 0) > 24
  if (isNominal) return besideNominal(`${diameter} ${coupon}`)
  return isBare ? '' : lengthText(diameter)
}
