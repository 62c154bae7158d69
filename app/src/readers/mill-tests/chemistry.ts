// Turns a printed analysis into weight per cent. A misplaced decimal point would pass the wrong steel:
// a value that no steel can have is scaled, doubted in a note, or left out.
import { fold } from '../cell-kinds.ts'
import { numOf, round } from './values.ts'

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

export const isElement = (key: string): key is ElementSymbol => Object.hasOwn(EL_MAX, key)

/** How the certificate at hand was read and printed. */
export interface ReadContext {
  ocr: boolean
  /** It prints 0.18, not .18: on a scan, 018 then lost its point after the first zero. */
  leadingZeros?: boolean
}

export interface ChemValue {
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
  const digits = text.replace(/[^\d.,]/g, '')
  const number = numOf(digits)
  if (number === undefined) return undefined
  const highest = HIGHEST[key] ?? 1

  const isBelow = /^[<≤]/.test(text)
  // Laboratories write a detection limit in plain per cent even in a scaled table: "<0.005".
  if (isBelow && !isWhole(digits) && number <= highest) return { value: number, note: '' }

  if (context.ocr && !isBelow && isWhole(digits) && lostItsPoint(digits, number / scale, scale, highest)) {
    const value = Number(context.leadingZeros && /^0\d/.test(digits) ? `0.${digits.slice(1)}` : `0.${digits}`)
    return value > highest
      ? undefined
      : { value: round(value, 4), note: `${key} read as ${digits} on the scan, taken as ${value}` }
  }
  const value = [scale, 100, 1000]
    .filter(by => by >= scale)
    .map(by => number / by)
    .find(percent => percent <= highest)
  return value === undefined ? undefined : { value: isBelow ? value : round(value, 4), note: '' }
}

const lostItsPoint = (digits: string, percent: number, scale: number, highest: number) =>
  percent > highest || (scale === 1 && percent > 0 && /^0\d/.test(digits))

/** Also as a detection limit: "<5". */
export const isWhole = (printed: string): boolean => /^[<≤]? ?\d+$/.test(printed)

/**
 * A table in whole numbers that does not say so: carbon is in every steel and never reaches 2 %,
 * so 18 means hundredths and 180 thousandths. Chromium 5 beside it is then no 5 %.
 */
export function impliedScale(carbon: string | undefined): number {
  if (!isWhole(carbon ?? '')) return 1
  const number = Number(carbon)
  return number === 0 || number > 1200 ? 1 : number <= 120 ? 100 : 1000
}

export const impliedScaleNote = (scale: number): string =>
  `The analysis is in whole numbers without a scale, taken as % x ${scale} — check the certificate`

export interface ScaleMark {
  scale: number
  /** "% x 100" is a caption, "x 100" may belong to one column. */
  isCaption: boolean
  index: number
  length: number
}

/**
 * "(% x 100)", "×1000", "% x 10-3", "ppm". An order 4102, a date 10-2-2024, a size 150 x 100
 * and "max 100" are none.
 */
export const scaleMarks = (text: string): ScaleMark[] =>
  Array.from(text.matchAll(SIZE_OR_MARK))
    .filter(found => found.groups?.size === undefined)
    .map(({ 0: mark, index, groups }) => ({
      scale: groups?.thousand ? 1000 : groups?.hundred ? 100 : 10_000,
      isCaption: mark.includes('%'),
      index,
      length: mark.length,
    }))

const SIZE = String.raw`(?<size>(?<![\d.,])\d[\d.,]* ?(?:mm|cm|m|in|inch|ft|["”″'%])?\.? ?[x×*%] ?\d+)`
const TIMES = '(?:%? ?(?:(?<![a-z])x|[×*])|%) ?'
const THOUSAND = String.raw`(?<thousand>1000|10 ?\^? ?[-−⁻] ?[3³]|10\^?[3³])`
const HUNDRED = String.raw`(?<hundred>100|10 ?\^? ?[-−⁻] ?[2²]|10\^?[2²])`
const ENDS = String.raw`(?![\w²³]|[.,/-]\d| ?mm\b)`
const SIZE_OR_MARK = new RegExp(`${SIZE}|${TIMES}(?:${THOUSAND}|${HUNDRED})${ENDS}|\\bppm\\b`, 'gi')

/** The scale that a text gives for a whole table; gases in ppm stand in columns of their own. */
export function scaleOf(text: string): number {
  const scales = scaleMarks(fold(text)).map(mark => mark.scale)
  return scales.includes(1000) ? 1000 : scales.includes(100) ? 100 : 1
}
