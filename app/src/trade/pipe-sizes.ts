// Pipe sizes as people type them: NPS, DN, or an outside diameter in inches or millimetres.
// The checks compare outside diameters in inches; NPS is a number, 1.5 for NPS 1-1/2.
import type { WeldRecord } from '../features/welding/common/records.ts'

export type SizeUnit = 'nps' | 'od' | 'odmm'

export const UNITS: readonly (readonly [SizeUnit, string])[] = [
  ['nps', 'NPS'],
  ['od', 'OD (in)'],
  ['odmm', 'OD (mm)'],
]

/** NPS and outside diameter in inches, ASME B36.10M and B36.19M. From NPS 14 up the two are equal. */
export const OD: ReadonlyMap<number, number> = new Map([
  [0.125, 0.405],
  [0.25, 0.54],
  [0.375, 0.675],
  [0.5, 0.84],
  [0.75, 1.05],
  [1, 1.315],
  [1.25, 1.66],
  [1.5, 1.9],
  [2, 2.375],
  [2.5, 2.875],
  [3, 3.5],
  [3.5, 4],
  [4, 4.5],
  [5, 5.563],
  [6, 6.625],
  [8, 8.625],
  [10, 10.75],
  [12, 12.75],
])

/** Metric nominal size and NPS. */
// biome-ignore format: pairs, many to a line
const DN = new Map([
  [6, 0.125], [8, 0.25], [10, 0.375], [15, 0.5], [20, 0.75], [25, 1], [32, 1.25], [40, 1.5], [50, 2], [65, 2.5],
  [80, 3], [90, 3.5], [100, 4], [125, 5], [150, 6], [200, 8], [250, 10], [300, 12], [350, 14], [400, 16], [450, 18],
  [500, 20], [550, 22], [600, 24], [650, 26], [700, 28], [750, 30], [800, 32], [850, 34], [900, 36], [1000, 40],
  [1050, 42], [1200, 48],
])

const NPS_TEXT = new Map([
  [0.125, '1/8'],
  [0.25, '1/4'],
  [0.375, '3/8'],
  [0.5, '1/2'],
  [0.75, '3/4'],
  [1.25, '1-1/4'],
  [1.5, '1-1/2'],
  [2.5, '2-1/2'],
  [3.5, '3-1/2'],
])

const MM_PER_INCH = 25.4

/** What a record says about its size: the NPS as typed, or an outside diameter that is no standard NPS. */
export type Sized = Pick<WeldRecord, 'size' | 'od'>

interface PipeSize {
  nps?: number
  /** Inches. */
  od?: number
}

/** A size as typed in the unit that the user picked; a unit written beside the number wins. */
export function read(typed: string | undefined, unit: SizeUnit = 'nps'): PipeSize {
  const text = (typed ?? '').trim()
  if (/\bDN\s*\d/i.test(text)) {
    const nps = npsOfDn(text)
    return { nps, od: odOf(nps) }
  }
  const number = numOf(text)
  if (number === undefined) return {}
  const meant = writtenUnit(text) ?? unit
  if (meant === 'nps') return { nps: number, od: odOf(number) }
  const od = meant === 'odmm' ? number / MM_PER_INCH : number
  return { nps: npsOf(od), od: round(od, 4) }
}

function writtenUnit(text: string): SizeUnit | undefined {
  if (/\bNPS\b/i.test(text)) return 'nps'
  if (/mm\b/i.test(text)) return 'odmm'
  if (/\bO\.?D\b/i.test(text)) return 'od'
  return undefined
}

/** The NPS that a text such as "DN 50" names. */
export function npsOfDn(text: string): number | undefined {
  return DN.get(Number(/\bDN\s*(\d+)/i.exec(text)?.[1]))
}

// A mixed number (2-3/8 or 2 3/8), a fraction, or a decimal number.
const NUMBER = /(?:(\d+)(?:\s+|\s*-\s*))?(\d+)\s*\/\s*([1-9]\d*)|\d+(?:\.\d+)?|\.\d+/

/** W14x90, HEB 200, PL 1/2: steelwork names its beams and plates where piping has a size. */
const PROFILE = /^\s*(?:WT?|M?C|HP|HSS|[SR]HS|PL(?:ATE)?|FL|L|HE[ABM]?|IP[EN]|UP[EN]|U[BC])[ -]*\d/i

/** The first number of a size: 1.5 for "1-1/2 in.", 6 for the reducing size "6x4". Converts no unit. */
export function numOf(size: string | undefined): number | undefined {
  if (PROFILE.test(size ?? '')) return undefined
  const text = String(size ?? '')
    .replace(/(?<=\d),(?=\d)/g, '.')
    .replace(/["″”]/g, '')
  const decimal = NUMBER.exec(text)?.[0]
  return fractionOf(text) ?? (decimal === undefined ? undefined : Number(decimal))
}

/** The first number of a text when it is written as a fraction or a mixed number. */
export function fractionOf(text: string): number | undefined {
  const [, whole, numerator, denominator] = NUMBER.exec(spellFractions(text)) ?? []
  return denominator ? Number(whole ?? 0) + Number(numerator) / Number(denominator) : undefined
}

/** "1½" as "1 1/2": otherwise it would read as 1. */
export function spellFractions(text: string): string {
  return text.replace(/[¼½¾⅛⅜⅝⅞]/g, sign => ` ${sign.normalize('NFKD').replace('⁄', '/')}`)
}

export function odOf(nps: number | undefined): number | undefined {
  if (nps === undefined) return undefined
  return OD.get(nps) ?? (nps >= 14 ? nps : undefined)
}

/** The NPS with this outside diameter; none for tubing and odd sizes. */
export function npsOf(od: number | undefined): number | undefined {
  if (od === undefined) return undefined
  for (const [nps, standard] of OD) {
    if (Math.abs(standard - od) <= Math.max(0.02, standard * 0.006)) return nps
  }
  const nearest = Math.round(od)
  return od >= 14 && nearest % 2 === 0 && Math.abs(od - nearest) < 0.02 ? nearest : undefined
}

export function npsOfRec(record: Sized): number | undefined {
  return numOf(record.size) ?? npsOf(numOf(record.od))
}

/** A reducing size such as 6x4 has no single outside diameter. */
export function odOfRec(record: Sized): number | undefined {
  return numOf(record.od) ?? (isReducing(record.size) ? undefined : odOf(numOf(record.size)))
}

export const isReducing = (size: string | undefined): boolean => /[x×]/i.test(String(size ?? ''))

/** A record's size for display in the unit that the user picked. */
export function show(record: Sized | undefined, unit: SizeUnit = 'nps'): string {
  if (!record) return ''
  const size = String(record.size ?? '').trim()
  if (unit !== 'nps') {
    const od = odOfRec(record)
    if (od !== undefined) return fmtOd(od, unit === 'odmm')
    return numOf(size) === undefined || /NPS/i.test(size) ? size : `${size} NPS`
  }
  const nps = npsOfRec(record)
  if (nps !== undefined) return size && !isReducing(size) ? size : fmtNps(nps)
  const od = numOf(record.od)
  return od === undefined ? size : `${fmtOd(od)} OD`
}

export function fmtNps(nps: number | undefined): string {
  if (nps === undefined) return ''
  return NPS_TEXT.get(nps) ?? String(round(nps, 3))
}

/** The number alone, without a unit. */
export function fmtOd(od: number | undefined, mm = false): string {
  if (od === undefined) return ''
  return String(mm ? round(od * MM_PER_INCH, 1) : round(od, 3))
}

export function label(unit: string): string {
  return UNITS.find(([key]) => key === unit)?.[1] ?? 'NPS'
}

export function inchesOfMm(mm: number): number {
  return round(mm / MM_PER_INCH, 4)
}

function round(value: number, decimals: number): number {
  const scale = 10 ** decimals
  return Math.round(value * scale) / scale
}
