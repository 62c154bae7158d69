// Heats whose mill test report is missing or out of specification, and welds whose P-No. is not that of their heats.
import type { QcFlag } from '../../../base/kernel/common/records.ts'
import { inParts, type Steps } from '../../../base/kernel/common/steps.ts'
import { nameKey } from '../../../base/kernel/common/text.ts'
import { specificationOf } from '../../../trade/material-limits.ts'
import { pairOf } from '../../../trade/p-numbers.ts'
import { pNoOf } from '../../../trade/steels.ts'
import type { MaterialRecord, WeldRecord } from '../../welding/common/records.ts'
import { checkHeat } from './check-heat.ts'
import { heatsOf } from './weld-heats.ts'

/** Only once reports are kept: then a heat without one is worth a look. */
export function* unreportedHeats(materials: readonly MaterialRecord[], welds: readonly WeldRecord[]): Steps<QcFlag[]> {
  const flags: QcFlag[] = []
  if (materials.length === 0) return flags
  const known = new Set(materials.map(({ heat }) => nameKey(heat)))
  for (const part of inParts(welds)) {
    yield
    for (const weld of part) {
      const { id: weldId, weldNo } = weld
      for (const heat of heatsOf(weld)) {
        if (known.has(heat)) continue
        flags.push({
          severity: 'info',
          category: 'Material',
          message: `Weld ${weldNo}: heat ${heat} has no mill test report in the material register`,
          weldId,
          weldNo,
          view: 'materials',
          group: 'heat-nomtr',
          groupMsg: '{n} weld heat number(s) have no MTR in the material register',
        })
      }
    }
  }
  return flags
}

export function* heatFindings(materials: readonly MaterialRecord[], welds: readonly WeldRecord[]): Steps<QcFlag[]> {
  const flags = materials.flatMap((material): QcFlag[] => {
    const { issues } = checkHeat(material)
    const message = `Heat ${material.heat} (${material.spec}): ${issues.join('; ')}`
    return issues.length > 0 ? [{ severity: 'high', category: 'Material', message, view: 'materials' }] : []
  })
  if (materials.length === 0) return flags
  const specifications = new Map(materials.map(({ heat, spec }) => [nameKey(heat), specificationOf(spec)]))
  for (const part of inParts(welds)) {
    yield
    for (const weld of part) {
      const { id: weldId, weldNo, pNo } = weld
      if (!pNo) continue
      for (const heat of heatsOf(weld)) {
        const { name = '' } = specifications.get(heat) ?? {}
        const ofHeat = pNoOf(name)
        // A weld between two metals records both.
        if (!ofHeat || pairOf(pNo).includes(ofHeat)) continue
        const message = `Weld ${weldNo}: heat ${heat} is ${name} (P-No ${ofHeat}) but the weld records P-No ${pNo}`
        flags.push({ severity: 'high', category: 'Material', message, weldId, weldNo })
      }
    }
  }
  return flags
}
