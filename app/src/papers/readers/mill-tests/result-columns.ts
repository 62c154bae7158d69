// Keeps the column of results of a list that prints limits beside them: "Element  Min  Max  Actual".
import { headsBoth, namesLimit } from './limits.ts'
import { placesUnder, type TableLine } from './row-places.ts'

const isOfHeat = (heading: string): boolean => /^(?:heat|ladle|cast) analysis$/i.test(heading)
/** An analysis of the product stands beside that of its heat. */
const isOther = (heading: string): boolean => namesLimit(heading) || /^(?:product|check) analysis$/i.test(heading)

/**
 * The cells of a list's lines without what stands under "Min", "Max" or "Specified" beside a column of results:
 * otherwise the strength that the standard asks for could pass as that of the steel.
 */
export function withoutLimitColumns(lines: readonly TableLine[]): string[][] {
  let head: TableLine | undefined
  return lines.map(row => {
    const texts = row.cells.map(cell => cell.s)
    if ((headsBoth(texts) || (texts.some(namesLimit) && texts.some(isOfHeat))) && !/\d/.test(row.text)) head = row
    if (!head || row.cells.length < 2) return texts
    const places = placesUnder(head, row)
    return texts.filter((_, at) => (places ? !isOther(head?.cells[places[at]!]?.s ?? '') : at === 0))
  })
}
