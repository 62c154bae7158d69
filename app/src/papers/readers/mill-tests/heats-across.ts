// Parts a list that prints several heats side by side, "Heat No.  A22817  A22818", into one list for each heat.
import { isUnit } from '../cell-kinds.ts'
import { HEAT_NAMES } from './heat-heading.ts'
import { startsWithLimit } from './limits.ts'
import { placesUnder, type TableLine, tableLine } from './row-places.ts'
import { isHeatLike } from './values.ts'

const NAME = `(?:${HEAT_NAMES})(?: ?(?:no|number|code|nr|#))?[.:]*`
const HEADING = new RegExp(String.raw`^${NAME}(?: ?\/ ?${NAME})?$`, 'i')

/** "Property   Spec.   TH881   TH902" */
const OTHER_HEADING = /^(?:propert(?:y|ies)|elements?|tests?|characteristics?|parameters?)[.:]*$/i

export function headsHeats({ cells: [label, ...values] }: TableLine): boolean {
  const heats = values.filter(({ s }) => isHeatLike(s)).length
  const areHeats = values.length > 1 && values.every(({ s }) => isHeatLike(s) || startsWithLimit(s))
  return areHeats && (HEADING.test(label!.s) || (OTHER_HEADING.test(label!.s) && heats > 1))
}

/** For each heat the lines below its number, with their labels; empty when the certificate has no such list. */
export function heatsAcross(lines: readonly TableLine[]): Map<string, TableLine[]> {
  const lists = new Map<string, TableLine[]>()
  let head: TableLine | undefined
  for (const row of lines) {
    const [label] = row.cells
    if (!label) continue
    if (headsHeats(row)) head = row
    else if (HEADING.test(label.s)) head = undefined
    if (!head || row === head) continue
    const places = placesUnder(head, row)
    head.cells.forEach(({ s }, at) => {
      if (!isHeatLike(s)) return
      const heat = s.toUpperCase()
      const own = row.cells.filter(({ s }, cell) => cell > 0 && (places?.[cell] === at || isUnit(s)))
      const line = tableLine({ text: [label, ...own].map(cell => cell.s).join('   ') })
      lists.set(heat, [...(lists.get(heat) ?? []), ...(own.some(({ s }) => !isUnit(s)) ? [line] : [])])
    })
  }
  return lists
}
