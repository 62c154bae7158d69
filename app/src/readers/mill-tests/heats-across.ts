// Parts a list that prints several heats side by side, "Heat No.  A22817  A22818", into one list for each heat.
import type { LayoutLine } from '../document.ts'
import { cellsOf, colFor, type LayoutColumn } from '../layout-tables.ts'
import { startsWithLimit } from './limits.ts'
import { isHeatLike } from './values.ts'

const HEADING = /^(?:heat|cast|melt|schmelzen?|chargen?)(?: ?(?:no|number|code|nr|#))?[.:]*$/i

/** For each heat the lines below its number, with their labels; empty when the certificate has no such list. */
export function heatsAcross(lines: readonly LayoutLine[]): Map<string, LayoutLine[]> {
  const lists = new Map<string, LayoutLine[]>()
  let heats: LayoutColumn[] = []
  for (const line of lines) {
    const [label, ...values] = cellsOf(line)
    if (!label) continue
    if (HEADING.test(label.s)) {
      const areHeats = values.length > 1 && values.every(({ s }) => isHeatLike(s) || startsWithLimit(s))
      heats = areHeats ? values.map(({ s, x0, x1 }) => ({ label: s.toUpperCase(), x0, x1 })) : []
    }
    heats.forEach((heat, at) => {
      const own = values.filter(cell => colFor(heats, cell) === at)
      const text = [label, ...own].map(cell => cell.s).join('   ')
      if (own.length && isHeatLike(heat.label)) lists.set(heat.label, [...(lists.get(heat.label) ?? []), { text }])
    })
  }
  return lists
}
