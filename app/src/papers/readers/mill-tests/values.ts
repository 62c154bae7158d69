// Numbers, heat numbers and strengths as mills print them: 0,17 and .18 and <0.005; 51,200 psi and 355 MPa.
import { MPA_PER_KSI } from '../../../trade/typed-values.ts'
import { fold } from '../cell-kinds.ts'
import type { MtrHeat } from './certificate.ts'

/** None when the text holds no number, or more than one. `thousands`: commas may group them, as in 51,200. */
export function numOf(text: unknown, thousands = false): number | undefined {
  const printed = digitsOf(text)
  if (!printed) return undefined
  const isGrouped = thousands && /^\d{1,3}(?:,\d{3})+(?:\.\d+)?$/.test(printed)
  const isDecimalComma = !isGrouped && /^\d*,\d+$/.test(printed)
  const number = Number(isDecimalComma ? printed.replace(',', '.') : printed.replaceAll(',', ''))
  return Number.isFinite(number) ? number : undefined
}

/** The digits of the one number in a text, with their points, commas and hyphens. */
export function digitsOf(text: unknown): string {
  const words = fold(text)
    .replace(/(?<=\/(?:mm|in))2/gi, '')
    .split(' ')
    .map(unscanned)
    .join(' ')
  if (SEVERAL_NUMBERS.test(words)) return ''
  return (/-?[.,]?\d.*/.exec(words)?.[0] ?? '').replace(/[^\d.,-]/g, '').replace(/(?<![.,])[.,]+$/, '')
}

const SEVERAL_NUMBERS = /\d[.,-]*[^\d.,-]\D*\d/

/** Scans take O for 0 and l for 1: without those letters 0.O12 would be ten times as much. */
const unscanned = (word: string): string =>
  /^[<≤]?[\dOolI.,]+%?$/.test(word) && /\d/.test(word) ? word.replace(/o/gi, '0').replace(/[lI]/g, '1') : word

/** Whether a word can be a heat number: 5H2207, X42 or 812345, but no spec, size, measurement or date. */
export function isHeatLike(text: unknown): boolean {
  const word = fold(text).toUpperCase()
  return /^(?=.*\d)[A-Z\d][A-Z\d/.-]{1,18}[A-Z\d]$/.test(word) && !OTHER_NUMBERS.some(other => other.test(word))
}

const OTHER_NUMBERS = [
  /^\d*[.,]\d+(?:[-/]\d*[.,]\d+)?$/, // 0.021, and the range 0.29-1.06
  /^(?:19|20)\d\d[-/.]\d/,
  /^\d{1,2}[-/.]\d{1,2}[-/.]\d{2,4}$/,
  /^(?:SCH|NPS|DN|PSL|API|ASTM|ASME|EN|ISO|PO|SA)\d/,
  /^A\d{2,3}N?$/,
  /^N\/MM2$/,
  /^CL(?:150|300|600|900|1500|2500)$/,
  /^([A-DZ])\d\d-\1\d\d$/, // C71-C92: the fields of a European certificate
]

export type StrengthUnit = 'ksi' | 'psi' | '100 psi' | 'mpa' | 'kgf' | ''

export const unitOf = (text: string): StrengthUnit => UNITS.find(([name]) => name.test(text))?.[1] ?? ''

const UNITS: [RegExp, StrengthUnit][] = [
  [/ksi/i, 'ksi'],
  [/psi ?[x×*] ?100(?!0)/i, '100 psi'],
  [/psi|lbs?\/in/i, 'psi'],
  [/mpa|n\/mm/i, 'mpa'],
  [/kgf?\/mm/i, 'kgf'],
]

/** Divides a strength to give ksi. */
const PER_KSI: Record<StrengthUnit, number> = {
  ksi: 1,
  psi: 1000,
  '100 psi': 10,
  mpa: MPA_PER_KSI,
  kgf: 0.70307,
  '': 1,
}

export interface Strength {
  ksi: number
  /** Where it is printed so. */
  mpa?: number
}

/** In ksi with one decimal. Without a unit its size tells: pipe steel yields at 52 ksi, 355 MPa or 52,000 psi. */
export function strengthOf(text: unknown, unit: StrengthUnit = ''): Strength | undefined {
  const printed = numOf(text, true)
  if (printed === undefined || printed <= 0) return undefined
  const own = unit || (printed >= 1000 ? 'psi' : printed > 200 ? 'mpa' : 'ksi')
  const ksi = round(printed / PER_KSI[own], 1)
  return own === 'mpa' ? { ksi, mpa: printed } : { ksi }
}

export const mechKsi = (text: unknown, unit?: StrengthUnit): number | undefined => strengthOf(text, unit)?.ksi

/** As a heat has them. */
export function strengthsOf(ys?: Strength, ts?: Strength): Pick<MtrHeat, 'ys' | 'ts' | 'mpa'> {
  const mpa = { ...(ys?.mpa && { ys: ys.mpa }), ...(ts?.mpa && { ts: ts.mpa }) }
  return { ys: ys?.ksi ?? '', ts: ts?.ksi ?? '', ...(Object.keys(mpa).length > 0 && { mpa }) }
}

/**
 * The strength among the numbers in one place, in ksi. A yield column also holds "0.2 %", or the same
 * strength in a second unit: the last number that can be the strength of steel counts.
 */
export const strengthIn = (numbers: { text: string; unit: StrengthUnit }[]): Strength | undefined =>
  numbers
    .map(({ text, unit }) => strengthOf(text, unit))
    .findLast(found => found && found.ksi >= 10 && found.ksi <= 300)

/** Halves go up; 35.05 is one, though the machine keeps it a little lower. */
export function round(value: number, decimals: number): number {
  const scale = 10 ** decimals
  return Math.round(Number((value * scale).toPrecision(12))) / scale
}
