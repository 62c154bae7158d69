// Which welds belong to which spool: those that carry its number. Some offices count the spools of each isometric
// anew, so that SP-1 is another spool on every drawing; there the drawing has to agree as well.
import { nameKey } from '../../../base/kernel/common/text.ts'
import { normDwg } from '../../drawings/common/drawings.ts'
import { madeWhere } from '../../welding/common/made-where.ts'
import type { WeldRecord } from '../../welding/common/records.ts'

/** Names a spool in the weld log, or in the register of spools. */
interface Named {
  drawing: string
  spoolNo: string
}

/** By its key, which is empty where no spool is named. */
type SpoolKey = (named: Named) => string

const spoolOf = ({ drawing = '', spool = '' }: Pick<WeldRecord, 'drawing' | 'spool'>): Named => ({
  drawing,
  spoolNo: spool,
})

export function spoolKeys(welds: readonly WeldRecord[], isOnDrawing = countsOnEachDrawing(welds)): SpoolKey {
  if (!isOnDrawing) return ({ spoolNo }) => nameKey(spoolNo)
  return ({ drawing, spoolNo }) => nameKey(spoolNo) && `${normDwg(drawing)} ${nameKey(spoolNo)}`
}

/** A spool may go on over two sheets; when most numbers stand on several drawings, they are other spools there. */
export function countsOnEachDrawing(welds: readonly WeldRecord[]): boolean {
  const drawings = new Map<string, Set<string>>()
  for (const { spool, drawing } of welds) {
    const key = nameKey(spool)
    if (!key || !drawing) continue
    const known = drawings.get(key)
    if (known) known.add(drawing)
    else drawings.set(key, new Set([drawing]))
  }
  const repeated = [...drawings.values()].filter(({ size }) => size > 1).length
  return repeated > 1 && repeated > drawings.size / 2
}

/** By the spool's key, in the order of the weld log. */
export function weldsBySpool(welds: readonly WeldRecord[], keyOf: SpoolKey): Map<string, WeldRecord[]> {
  const groups = Map.groupBy(welds, weld => keyOf(spoolOf(weld)))
  groups.delete('')
  return groups
}

/** A weld map gives each field weld to a spool, but it is made on site, after the spool has left. */
export function shopWelds(welds: readonly WeldRecord[]): readonly WeldRecord[] {
  const shop = welds.filter(weld => !madeWhere(weld))
  return shop.length > 0 ? shop : welds
}

/** The distinct drawings of a spool's welds. */
export const drawingsOf = (welds: readonly WeldRecord[]): string =>
  [...new Set(welds.map(({ drawing }) => drawing).filter(Boolean))].join(', ')
