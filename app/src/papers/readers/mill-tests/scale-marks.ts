// Finds what says that an analysis is printed multiplied: "(% x 100)", "×1000", "% x 10-3", "ppm".
import { fold } from '../cell-kinds.ts'

export interface ScaleMark {
  scale: number
  /** "% x 100" is a caption, "x 100" may belong to one column. */
  isCaption: boolean
  index: number
  length: number
}

/**
 * "(% x 100)", "×1000", "% x 10-3", "X10 2", "ppm". An order 4102, a date 10-2-2024, a size 150 x 100
 * and "max 100" are none.
 */
export function scaleMarks(text: string): ScaleMark[] {
  const marks = Array.from(text.matchAll(SIZE_OR_MARK)).filter(found => found.groups?.size === undefined)
  if (!marks.length || BARE_POWERS.test(text) || BARE_FACTORS.test(text)) return powersOfTen(text)
  return marks.map(({ 0: mark, index, groups }) => ({
    scale: groups?.thousand ? 1000 : groups?.hundred ? 100 : 10_000,
    isCaption: mark.includes('%'),
    index,
    length: mark.length,
  }))
}

/** A line of them under the elements needs no "x": "10-2  10-2  10-3", "-2  -2  -3" or "1/100  1/1000". */
function powersOfTen(text: string): ScaleMark[] {
  const signs = BARE_FACTORS.test(text) ? BARE_FACTOR : BARE_POWERS.test(text) ? BARE_POWER : POWER
  const powers = Array.from(text.matchAll(signs))
  // One alone can be anything.
  return powers.length < FEWEST_POWERS
    ? []
    : powers.map(({ 0: mark, index, groups }) => ({
        scale: groups?.zeros ? Number(`1${groups.zeros}`) : 10 ** Number(groups?.power?.replace(/[³²]/, fromRaised)),
        isCaption: false,
        index,
        length: mark.length,
      }))
}
const POWER = /(?<!\S)(?:(?:10)?\^?[-−⁻](?<power>[1-5³²])|1\/1(?<zeros>0{1,4}))(?!\S)/g
const FEWEST_POWERS = 3
/** "×  1000  100  100  1000" */
const BARE_FACTORS = /^[x×*%] (?:10{1,4}(?: |$)){3,}$/i
const BARE_FACTOR = /(?<!\S)1(?<zeros>0{1,4})(?!\S)(?<power>(?!))?/g
/** "2  2  2  3" without the minus, also behind "x10"; counted columns would not repeat a number. */
const BARE_POWERS = /^(?:%? ?[x×*]? ?10 )?[23](?: [23]){2,}$/i
const BARE_POWER = /(?<!\S)(?<power>[23])(?!\S)(?<zeros>(?!))?/g
const fromRaised = (sign: string) => (sign === '³' ? '3' : '2')

const SIZE = String.raw`(?<size>(?<![\d.,]|mm)\d[\d.,]* ?(?:mm|cm|m|in|inch|ft|["”″'%])?\.? ?[x×*%] ?\d+)`
/** Also "Six100", but not "max 100". */
const TIMES = '(?:%? ?(?:(?<![a-z])x|(?<=(?<![a-z])(?!ma)[a-z]{1,2})x(?=10)|[×*])|%) ?'
const THOUSAND = String.raw`(?<thousand>1000|10 ?\^? ?[-−⁻] ?[3³]|10\^?[3³]|10 3)`
const HUNDRED = String.raw`(?<hundred>100|10 ?\^? ?[-−⁻] ?[2²]|10\^?[2²]|10 2)`
const ENDS = String.raw`(?![\w²³]|[.,/-]\d| ?mm\b)`
const SIZE_OR_MARK = new RegExp(`${SIZE}|${TIMES}(?:1/)?(?:10000|${THOUSAND}|${HUNDRED})${ENDS}|\\bppm\\b`, 'gi')

/** The scale that a text gives for a whole table; gases in ppm stand in columns of their own. */
export function scaleOf(text: string): number {
  const scales = scaleMarks(fold(text)).map(mark => mark.scale)
  return scales.includes(1000) ? 1000 : scales.includes(100) ? 100 : 1
}
