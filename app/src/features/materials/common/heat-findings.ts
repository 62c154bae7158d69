// Heats whose mill test report is missing or out of specification, and welds whose P-No. is not that of their heats.
import type { QcFlag } from '../../../base/kernel/common/records.ts'
import { remember } from '../../../base/kernel/common/remember.ts'
import { inParts, type Steps } from '../../../base/kernel/common/steps.ts'
import { nameKey } from '../../../base/kernel/common/text.ts'
import { specificationOf } from '../../../trade/material-limits.ts'
import { pairOf } from '../../../trade/p-numbers.ts'
import { pNoOf } from '../../../trade/steels.ts'
import type { MaterialRecord, WeldRecord } from '../../welding/common/records.ts'
import { checkHeat } from './check-heat.ts'
import { heatsOf, withReport } from './weld-heats.ts'

/** Only once reports are kept: then a heat without one is worth a look. */
export function* unreportedHeats(materials: readonly MaterialRecord[], welds: readonly WeldRecord[]): Steps<QcFlag[]> {
  const flags: QcFlag[] = []
  const known = new Set(withReport(materials).map(({ heat }) => nameKey(heat)))
  if (known.size === 0) return flags
  const missing = new Set<string>()
  for (const part of inParts(welds)) {
    yield
    for (const weld of part) {
      const { id: weldId, weldNo } = weld
      for (const heat of heatsOf(weld)) {
        if (known.has(heat)) continue
        missing.add(heat)
        flags.push({
          severity: 'info',
          category: 'Material',
          message: `Weld ${weldNo}: heat ${heat} has no mill test report in the material register`,
          weldId,
          weldNo,
          view: 'materials',
          group: 'heat-nomtr',
        })
      }
    }
  }
  // One heat is on many welds.
  const groupMsg = `${missing.size.toLocaleString('en')} weld heat number(s) have no MTR in the material register`
  return flags.map(flag => ({ ...flag, groupMsg }))
}

export function* heatFindings(materials: readonly MaterialRecord[], welds: readonly WeldRecord[]): Steps<QcFlag[]> {
  // Of a heat that was recorded twice for one specification the later record holds.
  const current = new Map(materials.map(one => [`${nameKey(one.heat)} ${specificationOf(one.spec)?.name}`, one]))
  const flags = [...current.values()].flatMap((material): QcFlag[] => {
    const { issues } = checkHeat(material)
    const message = `Heat ${material.heat} (${material.spec}): ${issues.join('; ')}`
    const about = { category: 'Material', view: 'materials', opens: ['mat-values', material.id] } as const
    return issues.length > 0 ? [{ ...about, severity: 'high', message }] : []
  })
  if (materials.length === 0) return flags
  // Two mills may give one number to two metals.
  const byHeat = Map.groupBy(current.values(), ({ heat }) => nameKey(heat))
  const metalsOf = remember((heat: string) =>
    (byHeat.get(heat) ?? []).flatMap(({ spec }) => {
      const { name = '' } = specificationOf(spec) ?? {}
      const metal = pNoOf(name)
      return metal ? [{ name, metal }] : []
    }),
  )
  for (const part of inParts(welds)) {
    yield
    for (const weld of part) {
      const { id: weldId, weldNo, pNo } = weld
      if (!pNo) continue
      for (const heat of heatsOf(weld)) {
        const metals = metalsOf(heat)
        const last = metals.at(-1)
        // A weld between two metals records both.
        if (!last || metals.some(({ metal }) => pairOf(pNo).includes(metal))) continue
        const message = `Weld ${weldNo}: heat ${heat} is ${last.name} (P-No ${last.metal}) but the weld records P-No ${pNo}`
        flags.push({ severity: 'high', category: 'Material', message, weldId, weldNo })
      }
    }
  }
  return flags
}
