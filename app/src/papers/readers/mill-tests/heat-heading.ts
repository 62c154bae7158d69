// Finds the words that head the heats: "Heat No.", "Colada", "Schmelze / Heat".
import { namesAbroad } from '../../../trade/languages/in-english.ts'
import type { LayoutToken } from './cell-words.ts'
import { keyOf } from './column-names.ts'
import { isHeatLike, unitOf } from './values.ts'

export const HEAT_NAMES = `heat|cast|melt|${namesAbroad('heat')}`
const HEAT_WORD = new RegExp(String.raw`(?<!\p{L})(?:${HEAT_NAMES})(?:n[or])?(?!\p{L})|炉号|溶番|鋼番`, 'iu')
/** Heats only with "No." behind them. */
const HEAT_IN_SHORT = /^(?:ht|h|ladle|furnace)\.?$/i
const AFTER_HEAT = /^(?:no\.?|number|num\.?|#|code|n°|nr\.?|id|\/)[:.]*$/i
/** "Schmelze / Heat B07" */
const FIELD_CODE = /^[A-DZ]\d\d$/
/** "Heat treatment", "Melt practice", "Heat analysis", and the French "Charge de rupture". */
const OTHER_HEAT = /^(?:treat|practi[cs]e|analysis|chem|condition|de\b|input|affected|resist)/i

/** The words that head the column of heats; none in "Heat treatment" and "Heat No.: 5H2207". */
export function heatHeading(tokens: LayoutToken[]): LayoutToken[] {
  // "Heat analysis" may stand before "Heat No.".
  const isTitle = (at: number) => tokens[at + 1]?.cell === tokens[at]!.cell && /^analysis/i.test(tokens[at + 1]!.s)
  const places = tokens.flatMap(({ s }, index) => {
    const isHeat = HEAT_WORD.test(s) || (HEAT_IN_SHORT.test(s) && /^(?:no|#)/i.test(tokens[index + 1]?.s ?? ''))
    return isHeat && !isTitle(index) ? index : []
  })
  // Beside "Heat No." a "Heat code" is the maker's mark, and the "Mill heat" that of the bar he forged.
  const own = places.filter(place => !/^(?:mill|raw|steel)$/i.test(tokens[place - 1]?.s ?? ''))
  const at = own.find(place => !/^code/i.test(tokens[place + 1]?.s ?? '')) ?? own[0] ?? places[0]
  if (at === undefined) return []
  // "Colada / Heat No."
  const isMore = ({ s, cell }: LayoutToken) =>
    AFTER_HEAT.test(s) || (cell === tokens[at]!.cell && (HEAT_WORD.test(s) || /^\/?lot[:.]*$/i.test(s)))
  const length = tokens.slice(at + 1).findIndex(token => !isMore(token))
  const heading = tokens.slice(at, length < 0 ? undefined : at + 1 + length)
  const { s: next = '', cell } = tokens[at + heading.length] ?? {}
  const isOther =
    (cell === heading.at(-1)?.cell && OTHER_HEAT.test(next)) ||
    (isHeatLike(next) && !keyOf(next) && !unitOf(next) && !FIELD_CODE.test(next))
  return isOther ? [] : heading
}
