// The heats of a weld, each of which leads to its mill test report.
import { addTo } from '../../../base/kernel/common/groups.ts'
import { nameKey } from '../../../base/kernel/common/text.ts'
import type { MaterialRecord, WeldRecord } from '../../welding/common/records.ts'

/** Of pipe and fitting; a field may hold several. "N/A" is none. */
export const heatsOf = ({ heat1, heat2 }: Pick<WeldRecord, 'heat1' | 'heat2'>): string[] =>
  nameKey(`${heat1 ?? ''} ${heat2 ?? ''}`)
    .replaceAll('N/A', ' ')
    .split(/[,;/\s]+/)
    .filter(heat => /[\p{L}\p{N}]/u.test(heat))

/** Each weld once under every heat that it has. */
export function weldsByHeat(welds: readonly WeldRecord[]): Map<string, WeldRecord[]> {
  const found = new Map<string, WeldRecord[]>()
  for (const weld of welds) for (const heat of new Set(heatsOf(weld))) addTo(found, heat, weld)
  return found
}

/** A delivery alone brings in its heats: their reports may still be on the way. */
export const withReport = (materials: readonly MaterialRecord[]): MaterialRecord[] =>
  materials.filter(({ receivingId, doc, certNo, chem }) => !receivingId || doc || certNo || chem)

/** Those of the heats that have no report yet. */
export function unreported(heats: Iterable<string>, materials: readonly MaterialRecord[]): string[] {
  const known = new Set(withReport(materials).map(({ heat }) => nameKey(heat)))
  return [...heats].filter(heat => !known.has(heat)).sort()
}
