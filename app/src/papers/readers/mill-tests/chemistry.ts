// Turns a printed analysis into weight per cent. A misplaced decimal point would pass the wrong steel:
// a value that no steel can have is scaled, doubted in a note, or left out.
import { fold } from '../cell-kinds.ts'
import { digitsOf, numOf, round } from './values.ts'

/** Highest believable value in weight per cent, in the order in which the elements are listed. */
const EL_MAX = {
  C: 1.2,
  Mn: 3,
  P: 0.2,
  S: 0.2,
  Si: 3,
  Cr: 30,
  Ni: 40,
  Mo: 8,
  Cu: 2,
  V: 1,
  Nb: 1.2,
  Ti: 1,
  Al: 2,
  N: 0.6,
  B: 0.05,
  W: 5,
  Co: 5,
  Sn: 0.2,
  Ca: 0.05,
  Zr: 0.5,
  As: 0.1,
  Sb: 0.1,
  Pb: 0.1,
}

export type ElementSymbol = keyof typeof EL_MAX
/** CE is the carbon equivalent, Pcm the one for low-carbon steel. */
export type AnalysisKey = ElementSymbol | 'CE' | 'Pcm'
/** Weight per cent. */
export type Analysis = Partial<Record<AnalysisKey, number>>

export const ELS = Object.keys(EL_MAX) as ElementSymbol[]

const HIGHEST: Record<AnalysisKey, number> = { ...EL_MAX, CE: 1.2, Pcm: 1 }

/** Niobium is columbium in older American papers. */
export const EL_ALIAS: Record<string, ElementSymbol> = { CB: 'Nb', COL: 'Co' }

/** Weight per cent that a steel can have at most. */
export const highestOf = (key: AnalysisKey): number => HIGHEST[key]

export const isElement = (key: string): key is ElementSymbol => Object.hasOwn(EL_MAX, key)
export const isAnalysisKey = (key: string): key is AnalysisKey => Object.hasOwn(HIGHEST, key)

/** How the certificate at hand was read and printed. */
export interface ReadContext {
  ocr: boolean
  /** It prints 0.18, not .18: on a scan, 018 then lost its point after the first zero. */
  leadingZeros?: boolean
  /** It has more of the alloys than any steel. */
  isNickelAlloy?: boolean
}

interface ChemValue {
  value: number
  /** For the reviewer; empty when the value stands as printed. */
  note: string
}

/** `scale` is what the printed values are multiplied by: 1, 100, 1000, or 10,000 for ppm. */
export function chemValue(
  key: AnalysisKey,
  printed: unknown,
  scale = 1,
  context: ReadContext = { ocr: false },
): ChemValue | undefined {
  const text = fold(printed)
  const digits = digitsOf(text).replace(/^-|-$/g, '')
  const number = numOf(digits)
  if (number === undefined) return undefined
  const highest = context.isNickelAlloy && isElement(key) ? 10 * highestOf(key) : highestOf(key)

  const isBelow = /^[<≤]/.test(text)
  // Even in a scaled table a detection limit, "<0.005", and a carbon equivalent, "0.42", can stand unscaled.
  const isUnscaled = (isBelow || !isElement(key)) && !isWhole(digits) && number <= highest
  if (isUnscaled) return { value: number, note: '' }

  if (context.ocr && !isBelow && isWhole(digits) && lostItsPoint(digits, number / scale, scale, highest)) {
    const value = Number(context.leadingZeros && /^0\d/.test(digits) ? `0.${digits.slice(1)}` : `0.${digits}`)
    return value > highest
      ? undefined
      : { value: round(value, 4), note: `${key} read as ${digits} on the scan, taken as ${value}` }
  }
  const divisor = [scale, 100, 1000].find(by => by >= scale && number / by <= highest)
  if (!divisor) return undefined
  const value = isBelow ? number / divisor : round(number / divisor, 4)
  return {
    value,
    note: divisor === scale ? '' : `${key} printed as ${digits}, taken as ${value} — check the certificate`,
  }
}

const lostItsPoint = (digits: string, percent: number, scale: number, highest: number) =>
  percent > highest || (scale === 1 && percent > 0 && /^0\d/.test(digits))

/** Also as a detection limit: "<5". */
export const isWhole = (printed: string): boolean => /^[<≤]? ?\d+$/.test(printed)
