// A scan gives SS-9 as 55-9 and K1O for K10. What the project has under the same heading tells which it is, and else the
// rest of the column.
import { ofProject } from '../../../base/kernel/common/groups.ts'
import type { Project } from '../../../base/kernel/common/records.ts'
import { remember } from '../../../base/kernel/common/remember.ts'
import { knownNames, usualNames } from '../../../papers/readers/scan-errors.ts'
import { stamps } from '../../../trade/typed-values.ts'
import type { MaterialRecord, WelderRecord, WeldRecord, WpsRecord } from '../../welding/common/records.ts'
import type { ImportedRow } from './weld-rows.ts'

interface OnRecord {
  project: Project
  welds: readonly WeldRecord[]
  welders: readonly WelderRecord[]
  wps: readonly WpsRecord[]
  materials?: readonly MaterialRecord[]
  drawings?: readonly { projectId: string; number: string }[]
}

/** The rows of a scanned log or register, each name as it is on record where it looks like one of these alone. */
export function withKnownNames(rows: readonly ImportedRow[], onRecord: OnRecord): ImportedRow[] {
  const mended = Object.entries(namesOnRecord(onRecord)).map(([key, known]) => {
    const written = rows.flatMap(row => row[key] || [])
    return { key, mend: mender(known, written) }
  })
  const usualNumber = usualNames(rows.flatMap(({ weldNo }) => weldNo || []))
  const onDrawing = Map.groupBy(ofProject(onRecord.welds, onRecord.project.id), ({ drawing }) => drawing)
  const numbersOn = remember((drawing: string | undefined) =>
    knownNames(onDrawing.get(drawing)?.map(({ weldNo }) => weldNo) ?? []),
  )
  return rows.map(written => {
    const row = { ...written }
    for (const { key, mend } of mended)
      if (row[key]) row[key] = key === 'welders' ? row[key].replace(STAMP, mend) : mend(row[key])
    // S1 of one drawing may be the 51 of another.
    if (row.weldNo) row.weldNo = numbersOn(row.drawing)(usualNumber(row.weldNo))
    return row
  })
}

/** Several stand in one cell. */
const STAMP = /[A-Z\d]+(?:[-_.][A-Z\d]+)*/gi

function mender(known: readonly string[], written: readonly string[]): (name: string) => string {
  const [asKnown, asUsual] = [knownNames(known), usualNames([...known, ...written])]
  const isKnown = new Set(known)
  return name => (isKnown.has(asKnown(name)) ? asKnown(name) : asUsual(name))
}

function namesOnRecord({ project, welders, wps, materials = [], drawings = [], ...all }: OnRecord) {
  const welds = ofProject(all.welds, project.id)
  const of = (...keys: ('drawing' | 'spool' | 'heat1' | 'heat2' | 'wps')[]): string[] => [
    ...new Set(welds.flatMap(weld => keys.flatMap(key => weld[key] || []))),
  ]
  const heats = [...of('heat1', 'heat2'), ...ofProject(materials, project.id).flatMap(({ heat }) => heat || [])]
  const procedures = [...of('wps'), ...wps.map(({ number }) => number)]
  return {
    drawing: [...of('drawing'), ...ofProject(drawings, project.id).map(({ number }) => number)],
    spool: of('spool'),
    heat1: heats,
    heat2: heats,
    wps: procedures,
    number: procedures,
    welders: [...new Set(welds.flatMap(stamps)), ...welders.map(({ stamp }) => stamp)],
    stamp: welders.map(({ stamp }) => stamp),
  }
}
