// What a turnover book covers: the whole project, one test pack, one system or some drawings.
import { byName, NUMCMP, nameKey } from '../../../base/kernel/common/text.ts'
import { stampKey, stamps } from '../../../trade/typed-values.ts'
import type { SystemCompletionRecord } from '../../completion/common/records.ts'
import { systemsOf, weldsBySystem } from '../../completion/common/systems.ts'
import type { FlangeJointRecord } from '../../flange-joints/common/records.ts'
import { heatsOf } from '../../materials/common/weld-heats.ts'
import { isNamedIn } from '../../ncrs/common/ncr-welds.ts'
import type { PunchRecord, TestPackRecord } from '../../test-packs/common/records.ts'
import { byDrawing } from '../../welding/common/named-weld.ts'
import type { WeldRecord } from '../../welding/common/records.ts'

export const SCOPES = [
  ['project', 'Whole project'],
  ['pack', 'One test pack'],
  ['system', 'One system'],
  ['drawings', 'Listed drawings'],
] as const

export interface ScopeChoice {
  scope: (typeof SCOPES)[number][0]
  /** The id of a test pack. */
  pack: string
  system: string
  /** As typed, parted by commas, semicolons or line breaks. */
  drawings: string
}

export interface TurnoverScope {
  label: string
  /** All registers of the project go into the book, and not only what belongs to its welds. */
  isWhole: boolean
  /** Those of its welds and test packs. */
  systems: readonly string[]
  /** By drawing and number. */
  welds: readonly WeldRecord[]
  /** As keys. */
  drawings: ReadonlySet<string>
  packs: readonly TestPackRecord[]
  joints: readonly FlangeJointRecord[]
  /** What the welds name, each once: heats and stamps as keys, procedures as they are written. */
  heats: readonly string[]
  stamps: readonly string[]
  wps: readonly string[]
}

interface ScopeRecords {
  /** By their numbers. */
  welds: readonly WeldRecord[]
  testPacks: readonly TestPackRecord[]
  joints: readonly FlangeJointRecord[]
  systemsMc: readonly SystemCompletionRecord[]
  weldsOfPack: (pack: TestPackRecord) => readonly WeldRecord[]
}

/** All of the open project. Until a pack or a system is picked, the book is that of the project. */
export function toScope(choice: ScopeChoice, records: ScopeRecords): TurnoverScope {
  const { label, isIn, pack: chosen, system } = chosenWelds(choice, records)
  const isWhole = !isIn
  const welds = byDrawing(records.welds.filter(isIn ?? (() => true)))
  const ids = new Set(welds.map(({ id }) => id))
  const drawings = new Set([...new Set(welds.map(({ drawing }) => drawing))].map(nameKey).filter(Boolean))
  const packs = byName(records.testPacks, ({ number }) => number).filter(
    pack =>
      pack === chosen ||
      // A line without welds is tested as well.
      (system && pack.system === system) ||
      (isWhole && (pack.testDate || pack.status === 'Accepted')) ||
      records.weldsOfPack(pack).some(({ id }) => ids.has(id)),
  )
  const packIds = new Set(packs.map(({ id }) => id))
  const joints = byName(records.joints, ({ tag }) => tag).filter(
    ({ packId = '', drawing }) => isWhole || packIds.has(packId) || drawings.has(nameKey(drawing)),
  )
  const named = {
    heats: distinct([...texts(welds, 'heat1'), ...texts(welds, 'heat2')].flatMap(heat1 => heatsOf({ heat1 }))),
    stamps: distinct(texts(welds, 'welders').flatMap(welders => stamps({ welders }).map(stampKey))),
    wps: distinct(texts(welds, 'wps')),
  }
  const systems = system ? [system] : systemsOf(isWhole ? records : { welds, testPacks: packs, systemsMc: [] })
  return { label, isWhole, systems, welds, drawings, packs, joints, ...named }
}

const distinct = (names: readonly string[]): string[] => [...new Set(names)].filter(Boolean).sort(NUMCMP)

/** Thousands of welds share theirs. */
const texts = (welds: readonly WeldRecord[], field: 'heat1' | 'heat2' | 'welders' | 'wps'): string[] =>
  [...new Set(welds.map(weld => weld[field]))].flatMap(text => text ?? [])

/** Without `isIn` all are. */
function chosenWelds(
  { scope, pack: packId, system, drawings }: ScopeChoice,
  records: ScopeRecords,
): { label: string; isIn?: (weld: WeldRecord) => boolean; pack?: TestPackRecord; system?: string } {
  const { welds, testPacks, weldsOfPack } = records
  const pack = scope === 'pack' ? testPacks.find(({ id }) => id === packId) : undefined
  if (pack) {
    const own = new Set(weldsOfPack(pack))
    return { label: `Test pack ${pack.number}`, isIn: weld => own.has(weld), pack }
  }
  // The choice may be left from another project.
  if (scope === 'system' && system && systemsOf(records).includes(system)) {
    const own = weldsBySystem(welds, testPacks).get(system)
    return { label: `System: ${system}`, isIn: weld => own?.has(weld) === true, system }
  }
  if (scope === 'drawings') {
    const names = drawings
      .split(/[,;\n]/)
      .map(name => name.trim())
      .filter(Boolean)
    const keys = new Set(names.map(nameKey))
    return { label: `Drawings: ${names.join(', ')}`, isIn: ({ drawing }) => keys.has(nameKey(drawing)) }
  }
  return { label: 'Whole project' }
}

/** In the order of their numbers. One that names no test pack and no system may be about any. */
export function punchIn(
  { isWhole, packs, systems }: Pick<TurnoverScope, 'isWhole' | 'packs' | 'systems'>,
  punch: readonly PunchRecord[],
  testPacks: readonly TestPackRecord[],
): PunchRecord[] {
  const own = new Set(packs.map(({ id }) => id))
  const all = new Set(testPacks.map(({ id }) => id))
  const isIn = ({ packId = '', system }: PunchRecord) =>
    own.has(packId) || (!all.has(packId) && (!system || systems.includes(system)))
  return byName(punch, ({ number }) => number).filter(item => isWhole || isIn(item))
}

/** Whether a place, as people write it, is on one of the scope's drawings. */
export function isPlaceIn({ isWhole, drawings }: TurnoverScope, place: string): boolean {
  const key = nameKey(place)
  return isWhole || drawings.has(key) || [...drawings].some(drawing => key.includes(drawing) && isNamedIn(key, drawing))
}
