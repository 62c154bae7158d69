// Finds the heats that stand behind their label: "Heat No.: 5H2207", "Chemical composition %   Heat 5H2207".
import { fold } from '../cell-kinds.ts'
import { keyOf } from './column-names.ts'
import { HEAT_NAMES } from './heat-heading.ts'
import { labelledValue } from './label-values.ts'
import type { TableLine } from './row-places.ts'
import { isHeatLike } from './values.ts'

/** "HT" is a heat treatment unless a number sign follows. */
const LABEL = new RegExp(
  String.raw`(?<!\p{L})(?:(?:${HEAT_NAMES})(?:\(s\)|s)?[ -]?(?:(?:nos?|number|code|nr)(?!\p{L})\.? ?[:#]?|#|[:#])|ht[ .]{0,2}(?:no(?!\p{L})\.?|#))[ :#]*([a-z\d][a-z\d/-]{2,})(?![.,]?\w)`,
  'giu',
)
/** "Schmelze 818827, 4 Stück" */
const AT_END = new RegExp(
  String.raw`(?<!\p{L})(?:${HEAT_NAMES}) (?!\d{1,4}(?![\w-]))([a-z\d][a-z\d-]{3,})(?=$|[,;)])`,
  'iu',
)

/** "Heat / Batch" over "62141234/02". */
const HEADING = new RegExp(
  String.raw`^(?:\p{L}+ ?\/ ?)?(?:n[°ºr]\.? (?:de )?)?(?:${HEAT_NAMES})(?: ?(?:no\.?|number|#|code|n[r°º]\.?))?(?<batch> ?\/ ?(?:batch|lot|slab))?(?: ?(?:no\.?|number))?[ :]*$`,
  'iu',
)

/** A heat below its label, for a certificate whose tables name none. */
export function heatBelowLabel(rows: readonly TableLine[]): string {
  const label = rows
    .flatMap(row => row.cells)
    .map(cell => HEADING.exec(cell.s))
    .find(found => found)
  const heat = labelledValue(rows, HEADING, text => {
    const [word = ''] = text.split(' ', 1)
    return isHeatLike(word) ? word.toUpperCase() : ''
  })
  return label?.groups?.batch ? heat.split('/', 1)[0]! : heat
}

export function heatsLabelledOn(lines: readonly string[]): string[] {
  const text = lines.map(fold).join('\n')
  const labels = Array.from(text.matchAll(LABEL))
  // A fitting is marked with a code of its own: "Heat code: RK7   Mill heat: 99182".
  const isOfSteel = (label: RegExpExecArray) =>
    /(?:mill|steel|raw material)\s$/i.test(text.slice(Math.max(0, label.index - 14), label.index))
  const own = labels.filter(label => !isOfSteel(label))
  const named = (own.length ? own : labels).map(label => label[1]!)
  return [...named, ...lines.map(line => AT_END.exec(fold(line))?.[1] ?? '')]
    .map(heat => heat.toUpperCase())
    .filter(heat => isHeatLike(heat) && !keyOf(heat))
}
