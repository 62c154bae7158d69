// Pipe sizes as people type them: NPS, DN, or an outside diameter in inches or millimetres.
// The checks compare outside diameters in inches; NPS is a number, 1.5 for NPS 1-1/2.
import { inches, inchesOf, type Length, lengthsIn, MM_PER_INCH } from './lengths.ts'
import { npsOf, npsOfDn, odOf } from './nominal-sizes.ts'

export type SizeUnit = 'nps' | 'od' | 'odmm'

export const UNITS: readonly (readonly [SizeUnit, string])[] = [
  ['nps', 'NPS'],
  ['od', 'OD (in)'],
  ['odmm', 'OD (mm)'],
]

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

/** What a record says about its size: the NPS as typed, or an outside diameter that is no standard NPS. */
export interface Sized {
  size?: string
  od?: string
}

interface PipeSize {
  nps?: number
  /** Inches. */
  od?: number
}

/** W14x90, HEB 200, PL 1/2: steelwork names its beams and plates where piping has a size. */
const PROFILE = /^\s*(?:WT?|M?C|HP|HSS|[SR]HS|PL(?:ATE)?|FL|L|HE[ABM]?|IP[EN]|UP[EN]|U[BC])[ -]*\d/i

const firstLength = (size: string | undefined): Length | undefined =>
  PROFILE.test(size ?? '') ? undefined : lengthsIn(size)[0]

/** A size as typed in the unit that the user picked; a unit written beside the number wins. */
export function read(typed: string | undefined, unit: SizeUnit = 'nps'): PipeSize {
  const length = firstLength(typed)
  return length ? pipeOf(length, unit) : {}
}

export function pipeOf(length: Length, unit: SizeUnit = 'nps'): PipeSize {
  const meant = unitOf(length) ?? unit
  if (meant === 'nps') {
    const nps = nominalOf(length)
    return { nps, od: odOf(nps) }
  }
  const od = inchesOf({ ...length, unit: meant === 'odmm' ? 'mm' : 'in' })
  return { nps: npsOf(od), od }
}

/** An inch mark alone says nothing: 2" is NPS 2, and 2.375" an outside diameter. */
function unitOf({ unit, isOutside }: Length): SizeUnit | undefined {
  if (unit === 'NPS' || unit === 'DN') return 'nps'
  return unit === 'mm' ? 'odmm' : isOutside ? 'od' : undefined
}

const nominalOf = ({ unit, number }: Length): number | undefined => (unit === 'DN' ? npsOfDn(number) : number)

/** The NPS that a size names first: 6 for "6x4", 2 for "DN 50", "50 NB" and "60.3 mm". */
export const nominalSize = (size: string | undefined): number | undefined => read(size).nps

/** The first number of a size, in whatever unit. */
export const numOf = (size: string | undefined): number | undefined => firstLength(size)?.number

export function npsOfRec(record: Sized): number | undefined {
  return nominalSize(record.size) ?? npsOf(inches(record.od))
}

/** A reducing size such as 6x4 has no single outside diameter. */
export function odOfRec(record: Sized): number | undefined {
  return inches(record.od) ?? (isReducing(record.size) ? undefined : read(record.size).od)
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

/** For papers: an olet "4 x 1" is no joint of 4 in., and must not become one where its list is read again. */
export const showWhole = (record: Sized): string =>
  isReducing(record.size) ? String(record.size).trim() : show(record)

const MARKS: Record<SizeUnit, string> = { nps: '″', od: '″ OD', odmm: ' mm OD' }

/** With its unit: 4″, 4.5″ OD, 114.3 mm OD. */
export function sizeText(record: Sized, unit: SizeUnit = 'nps'): string {
  const size = unit === 'nps' ? showWhole(record) : show(record, unit)
  return /\d$/.test(size) && !/x/i.test(size) ? size + MARKS[unit] : size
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

function round(value: number, decimals: number): number {
  const scale = 10 ** decimals
  return Math.round(value * scale) / scale
}
