// Reads pipe size, schedule and wall from a description: in inches, as NPS or DN, or in millimetres.
import { MM_PER_INCH } from '../../../trade/lengths.ts'
import { npsOfDn, OD } from '../../../trade/nominal-sizes.ts'
import { fmtNps } from '../../../trade/pipe-sizes.ts'
import { fold } from '../cell-kinds.ts'
import { round } from './values.ts'

export interface PrintedSize {
  /** Nominal pipe size: "6", "1-1/2", or "4 x 2" of a reducer. */
  size: string
  schedule: string
  /** Inches. */
  wall: string
}

export function sizeOf(description: unknown): PrintedSize {
  const text = fold(description)
    .toUpperCase()
    .replace(/(?<=\d),(?=\d)/g, '.')
    .replace(/[“”″]/g, '"')
  const read =
    inWords(text) ??
    inInches(text) ??
    inBareInches(text) ??
    asNps(text) ??
    withInchMark(text) ??
    asDn(text) ??
    beforeSchedule(text)
  const metric = inMillimetres(text)
  return {
    size: (read?.size || metric?.size || '').replace(/(?<![\d.])0+(?=\d)/g, ''),
    schedule: scheduleIn(text),
    wall: read?.wall || metric?.wall || '',
  }
}

/**
 * A bare 6 or 1-1/2 under "Size" or "NPS" is a nominal size; under "OD" or in millimetres it is none, and neither is
 * 50, which is a DN.
 */
export function sizeCell(cell: string, header: string): string {
  const [size] = /^(?:\d{1,2}(?:[ -]\d\/\d)?|\d\/\d)(?=$| ?sch)/i.exec(cell) ?? []
  const isNominal = size !== undefined && /^(?:size|nps)\b(?!.*mm)/i.test(header)
  const isOther = /^\d+$/.test(size ?? '') && !STANDARD_ODS.some(([nps]) => nps === Number(size))
  return isNominal && !isOther ? `NPS ${cell}` : cell
}

type Found = { size: string; wall?: string } | undefined

const scheduleIn = (text: string): string =>
  /\b(?:SCH(?:EDULE)?|CED(?:ULA)?)\.? ?:? ?(\d{1,3}S?|STD|XXS|XS)\b/.exec(text)?.[1] ??
  /\b(?:STD|XXS|XS)\b(?! ?(?!(?:45|90|180)\b)\d)/.exec(text)?.[0] ??
  ''

const FRACTION = String.raw`\d/\d`
const NOMINAL = String.raw`(?:${FRACTION}|\d{1,2}(?:[ -]${FRACTION})?)`
const INCH = String.raw`(?:"|''|INCH(?:ES)?\b|IN(?![A-WYZ]))`
const WALL = String.raw`\d?\.\d{2,3}`

/** "6.625 IN OD X 0.280 IN WT" */
function inWords(text: string): Found {
  const [, od, wall] = WORDS.exec(text) ?? []
  return od ? { size: npsFromOd(Number(od)), wall } : undefined
}
const WORDS = new RegExp(
  String.raw`(?<![\d.])(\d{1,2}(?:\.\d{1,3})?) ?${INCH}? ?O\.?D\.? ?[X×] ?(${WALL}) ?${INCH}? ?(?:W\.?T|WALL)`,
)

/** "8.625 IN X 0.322 IN" */
function inInches(text: string): Found {
  const [, od, wall] = INCHES.exec(text) ?? []
  const size = npsFromOd(Number(od))
  return size ? { size, wall } : undefined
}
const INCHES = new RegExp(String.raw`(?<![\d.])(\d{1,2}\.\d{2,3}) ?${INCH} ?[X×] ?(0?\.\d{2,3}) ?${INCH}`)

/** "4.500 x .237": without a unit only the exact diameter of a pipe tells. */
function inBareInches(text: string): Found {
  const [, od, wall] = /(?<![\d.])(\d{1,2}\.\d{3}) ?[X×] ?(0?\.\d{3})(?![\d.])/.exec(text) ?? []
  const pipe = STANDARD_ODS.find(([, standard]) => Math.abs(standard - Number(od)) < 0.006)
  return pipe && { size: fmtNps(pipe[0]), wall }
}

/** "NPS 1 1/2", 'NPS 8 x 0.322" WT' */
function asNps(text: string): Found {
  const [, size, wall] = NPS.exec(text) ?? []
  return size ? { size: size.replace(' ', '-'), wall } : undefined
}
const NPS = new RegExp(String.raw`NPS ?(${NOMINAL})(?!/|\.?\d)(?: ?[X×] ?(${WALL}) ?${INCH})?`)

/** '2"', "4 IN X 2 IN"; an outside diameter, a wall or a gauge length, 15" OD, 0.28" WT or % IN 2", is none. */
function withInchMark(text: string): Found {
  const [, first = '', second] = INCH_MARK.exec(text) ?? []
  if (!first) return undefined
  return { size: withSecond(first, HAS_LENGTH.test(text) ? undefined : second) }
}
/** "1 1/2" and "1" of a reducer are 1-1/2 x 1. */
const withSecond = (first: string, second: string | undefined): string =>
  [first, second].flatMap(size => size?.replace(' ', '-') ?? []).join(' x ')

/** A nipple of 1" X 3" is three inches long; a swaged one has two sizes. */
const HAS_LENGTH = /\b(?:STUDS?|BOLTS?|LG|LONG|(?<!SWAGED? |RED\w* )NIPPLES?)\b/
const DECIMAL = String.raw`[1-9]\d?\.\d{1,2}|0\.(?:50?|75)`
const INCH_MARK = new RegExp(
  String.raw`(?:^|(?<!\bIN|[X×]|\d['’])[ (])(?!0 ?")(${NOMINAL}|${DECIMAL}) ?${INCH}(?! ?(?:O\.?D|W\.?T|WALL|THK)\b)(?: ?[X×] ?(${NOMINAL}) ?${INCH})?`,
)

/** "6 STD 90 LR ELL", "6X4 SCH 40 CONC RED" */
function beforeSchedule(text: string): Found {
  const [, first = '', second] = BEFORE_SCHEDULE.exec(text) ?? []
  return first ? { size: withSecond(first, second) } : undefined
}
const BEFORE_SCHEDULE = new RegExp(
  String.raw`(?:^|[ ;])(${NOMINAL})(?: ?[X×] ?(${NOMINAL}))? (?:STD|XX?S|XH|SCH(?:EDULE)?\.? ?\d{1,3}S?)\b(?!\.?\d)`,
)

/** "DN 100", "DN 100 X 50"; "DN 500 X 10.0" gives a wall, not a second size. */
function asDn(text: string): Found {
  const [, first, second, wall] = DN.exec(text) ?? []
  const size = nominalOfDn(first)
  const reduced = nominalOfDn(second)
  return size ? { size: reduced ? `${size} x ${reduced}` : size, wall: wall && wallFromMm(Number(wall)) } : undefined
}
const DN = /DN ?(\d{2,3})(?!\d)(?: ?[X×] ?(?:(\d{2,3})(?!\d|\.\d| ?MM)|(\d{1,2}\.\d{1,2})(?![\d.])))?/
const nominalOfDn = (dn: string | undefined) => fmtNps(npsOfDn(Number(dn)))

/** "114.3 x 6.02 MM". A second number under 1 is a wall in inches: 12.75 x 0.50. */
function inMillimetres(text: string): Found {
  const [, od, wall] = LABELLED_MM.exec(text) ?? MILLIMETRES.exec(text) ?? []
  if (Number(wall) < 1 || !(Number(od) > 9)) return undefined
  const size = npsFromMm(Number(od))
  return size ? { size, wall: wallFromMm(Number(wall)) } : undefined
}
const MILLIMETRES =
  /(?<![\d.])(\d{2,4}(?:\.\d{1,2})?) ?(?:MM)? ?(?:O\.?D\.?)? ?[X×*] ?(\d{1,2}\.\d{1,2}) ?(?:MM)?(?![\d.])/

/** "OD 355.6 mm, WT 9.53 mm" */
const LABELLED_MM = /\bO\.?D\.?:? ?(\d{2,4}(?:\.\d{1,2})?) ?MM\b.{0,4}\bW\.?T\.?:? ?(\d{1,2}(?:\.\d{1,2})?) ?MM/

/** A wall in inches as pipe tables print it: .237. */
export const wallFromMm = (mm: number): string => String(round(mm / MM_PER_INCH, 3)).replace(/^0(?=\.)/, '')

/** Outside diameters of European and Japanese pipes that differ from the American ones, in millimetres. */
// biome-ignore format: pairs, many to a line
const OTHER_ODS: [nps: number, mm: number][] = [
  [0.5, 21.7], [0.75, 27.2], [1, 34], [1.25, 42.7], [1.5, 48.6], [2, 60.5], [2.5, 76.1], [5, 139.7], [6, 165.2],
  [8, 216.3], [10, 267.4], [12, 318.5],
]

/** The nominal size of an outside diameter as printed: 114.3 or 114; two numbers such as 100 x 5.0 are no pipe. */
function npsFromMm(mm: number): string {
  const standard = [...STANDARD_ODS.map(([nps, od]) => [nps, od * MM_PER_INCH] as const), ...OTHER_ODS]
  return fmtNps(standard.find(([, od]) => Math.abs(od - mm) < Math.max(0.31, od / 1000))?.[0])
}

const STANDARD_ODS = [...OD, ...[14, 16, 18, 20, 24, 30, 36].map((nps): [number, number] => [nps, nps])]

/** The nominal size of an outside diameter in inches; empty when no standard pipe is that thick. */
function npsFromOd(od: number): string {
  const distance = ([, standard]: [number, number]) => Math.abs(standard - od)
  const nearest = STANDARD_ODS.reduce((best, next) => (distance(next) < distance(best) ? next : best))
  // Small pipes differ by less: 1.00 is NPS 1 or a tube, not the 1.05 of NPS 3/4.
  const tolerance = od < 1.5 ? 0.03 : Math.max(0.06, od * 0.02)
  return distance(nearest) < tolerance ? fmtNps(nearest[0]) : ''
}
