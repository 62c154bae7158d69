// Pipe sizes as drawings write them: in inches, or DN in millimetres.
import { isOnlyDn, OD } from '../../../trade/nominal-sizes.ts'
import { nps } from '../../../trade/pipe-walls.ts'

/** 6, 1.5, 1 1/2, 1-1/2, 1.1/2, 11/2, 3/4, 1½. */
export const SIZE = String.raw`(?:\d{1,2}[\s.-]*)?\d/\d{1,2}|\d{0,2}\s?[¼½¾⅛⅜⅝⅞]|\d+(?:\.\d+)?`

/** Behind a size. */
const NOMINAL = String.raw`(?:NP[DS]|N\.?[BS]\.?|MM)`

/** One size, or two for what joins them: 8 X 4. */
export const SIZE_CELL = new RegExp(
  String.raw`^(?:DN\s*)?(${SIZE})\s*["”″]?(?:\s*[X×]\s*(?:DN\s*)?(?:${SIZE})\s*["”″]?)?\s*${NOMINAL}?$`,
  'i',
)

/** The first size of a text in inches: 1.5 for 1-1/2", 4 for DN100 and 100NPD. */
export const inchesOf = (text: string): number | undefined => nps(text) || undefined

/** The same, where it is a size in which pipe is made. A length or a misread number is none. */
export function pipeSize(text: string): number | undefined {
  const size = inchesOf(text)
  return size && isPipeSize(size) ? size : undefined
}

/** From NPS 14 up in even inches. */
export const isPipeSize = (size: number): boolean => (size < 14 ? OD.has(size) : size <= 72 && size % 2 === 0)

/** An office that writes inches somewhere on the sheet. */
const INCHES = /\d\s*["”″]|\((?:INS?|INCH(?:ES)?)\.?\)|(?<![\d/])[1357]\/(?:2|4|8|16)(?![\d/])/i

/** Whether sizes without a unit are DN, on a sheet with these texts. 20 and 40 may be either. */
export function areMetric(sizes: string[], texts: { str: string }[]): boolean {
  const numbers = sizes.map(size => Number(/^\d+\b/.exec(size)?.[0]))
  const canBe = numbers.length > 0 && numbers.every(size => size >= 15)
  return numbers.some(isOnlyDn) || (canBe && !texts.some(({ str }) => INCHES.test(str)))
}
