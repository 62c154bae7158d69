// What the readiness of test packs is judged by, in the form in which its checks ask for it. All packs of a project
// share it, and each part is made when the first check needs it.
import { addTo } from '../../../base/kernel/common/groups.ts'
import type { Project } from '../../../base/kernel/common/records.ts'
import { listed, nameKey } from '../../../base/kernel/common/text.ts'
import { drawingFinder } from '../../drawings/common/drawings.ts'
import type { DrawingRecord } from '../../drawings/common/records.ts'
import { openTreatment } from '../../heat-treatment/common/open-treatment.ts'
import { instrumentFinder } from '../../instruments/common/calibration.ts'
import type { EquipmentRecord } from '../../instruments/common/records.ts'
import { asWords, weldsOfNcrs } from '../../ncrs/common/ncr-welds.ts'
import type { NcrRecord } from '../../ncrs/common/ncrs.ts'
import { openNde } from '../../welding/common/open-nde.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import type { PunchRecord, TestPackRecord } from './records.ts'

/** The records of the packs' project; the equipment register belongs to the company. */
export interface ReadinessRecords {
  project: Project
  welds: readonly WeldRecord[]
  ncrs: readonly NcrRecord[]
  punch: readonly PunchRecord[]
  drawings: readonly DrawingRecord[]
  equipment: readonly EquipmentRecord[]
}

export type IndexedRecords = ReturnType<typeof indexed>

export function indexed({ project, welds: all, ncrs, punch, drawings, equipment }: ReadinessRecords) {
  const treatment = openTreatment(project, all)
  const openNcrs = once(() => {
    const open = ncrs.filter(({ status }) => !/closed/i.test(status))
    const about = weldsOfNcrs(open, all)
    const byWeld = new Map<string, NcrRecord[]>()
    for (const [ncr, welds] of about) for (const { id } of welds) addTo(byWeld, id, ncr)
    const elsewhere = open.filter(ncr => about.get(ncr)?.length === 0)
    return { open, byWeld, elsewhere: elsewhere.map(ncr => ({ ncr, location: asWords(ncr.location) })) }
  })
  const punchByPack = once(() => Map.groupBy(punch, ({ packId }) => packId))
  const logged = once(() => new Set([...new Set(all.map(({ drawing }) => drawing))].map(nameKey)))
  return {
    nde: openNde(project),
    needsHeat: treatment.isNeeded,
    heatDue: treatment.open,
    /** Those on the welds, on the pack itself, and those that name one of its drawings and no weld. */
    ncrsOf({ number, drawings }: TestPackRecord, own: readonly WeldRecord[]): NcrRecord[] {
      const { open, byWeld, elsewhere } = openNcrs()
      if (open.length === 0) return []
      const found = new Set(own.flatMap(({ id }) => byWeld.get(id) ?? []))
      const places = [number, ...listed(drawings)].filter(Boolean).map(asWords)
      for (const { ncr, location } of elsewhere) if (places.some(place => location.includes(place))) found.add(ncr)
      return open.filter(ncr => found.has(ncr))
    },
    punchOf: ({ id }: TestPackRecord): readonly PunchRecord[] => punchByPack().get(id) ?? [],
    isInLog: (drawing: string): boolean => logged().has(nameKey(drawing)),
    hasDrawings: drawings.length > 0,
    drawing: drawingFinder(drawings),
    instrument: instrumentFinder(equipment),
  }
}

function once<Value>(make: () => Value): () => Value {
  let made: { value: Value } | undefined
  return () => {
    made ??= { value: make() }
    return made.value
  }
}
