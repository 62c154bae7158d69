// Heats whose mill test report is out of specification, and welds whose P-No. is not that of their heats.
import type { QcFlag } from '../../kernel/common/records.ts'
import { nameKey } from '../../kernel/common/text.ts'
import type { MaterialRecord, WeldRecord } from '../../welding/common/records.ts'
import { checkHeat } from './check-heat.ts'
import { specificationOf } from './specifications.ts'
import { heatsOf } from './weld-heats.ts'

/**
 * Goes over the heats first, then the welds, and returns the findings in that order. A weld gives
 * one finding for each of its heats that disagrees.
 */
export function heatFindings(materials: readonly MaterialRecord[], welds: readonly WeldRecord[]): QcFlag[] {
  const outOfSpec = materials.flatMap((material): QcFlag[] => {
    const { issues } = checkHeat(material)
    const message = `Heat ${material.heat} (${material.spec}): ${issues.join('; ')}`
    return issues.length > 0 ? [{ severity: 'high', category: 'Material', message, view: 'materials' }] : []
  })
  // Keyed by nameKey(heat), so what heatsOf() returns must have the same form to be found. Where
  // two records share a key, the later one counts.
  const specifications = new Map(materials.map(({ heat, spec }) => [nameKey(heat), specificationOf(spec)]))
  const otherMetal = welds.flatMap(weld =>
    heatsOf(weld).flatMap((heat): QcFlag[] => {
      const known = specifications.get(heat)
      // Without a known specification or a recorded P-No. there is nothing to compare. Case is
      // ignored on the weld's side: '5b' matches '5B', while '1' against '8' is reported.
      if (!known || !weld.pNo || String(weld.pNo).toUpperCase() === known.pNo) return []
      const message = `Weld ${weld.weldNo}: heat ${heat} is ${known.name} (P-No ${known.pNo}) but the weld records P-No ${weld.pNo}`
      return [{ severity: 'high', category: 'Material', message, weldId: weld.id, weldNo: weld.weldNo }]
    }),
  )
  return [...outOfSpec, ...otherMetal]
}
