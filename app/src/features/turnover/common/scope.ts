// What a turnover book covers: the whole project, one test pack, one system or some drawings.
import { nameKey, plainOrder } from '../../../base/kernel/common/text.ts'
import type { FlangeJointRecord } from '../../flange-joints/common/records.ts'
import { isNamedIn } from '../../ncrs/common/ncr-welds.ts'
import type { TestPackRecord } from '../../test-packs/common/records.ts'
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
  /** The only system that it covers. */
  system?: string
  /** By drawing and number. */
  welds: readonly WeldRecord[]
  /** As keys. */
  drawings: ReadonlySet<string>
  packs: readonly TestPackRecord[]
  joints: readonly FlangeJointRecord[]
}

interface ScopeRecords {
  /** By their numbers. */
  welds: readonly WeldRecord[]
  testPacks: readonly TestPackRecord[]
  joints: readonly FlangeJointRecord[]
  weldsOfPack: (pack: TestPackRecord) => readonly WeldRecord[]
}

/** All of the open project. Until a pack or a system is picked, the book is that of the project. */
export function toScope(choice: ScopeChoice, records: ScopeRecords): TurnoverScope {
  const { label, isIn, pack: chosen, system } = chosenWelds(choice, records)
  const isWhole = !isIn
  const welds = records.welds.filter(isIn ?? (() => true)).sort((a, b) => plainOrder(a.drawing ?? '', b.drawing ?? ''))
  const ids = new Set(welds.map(({ id }) => id))
  const drawings = new Set(welds.map(({ drawing }) => nameKey(drawing)).filter(Boolean))
  const packs = records.testPacks.filter(
    pack =>
      pack === chosen ||
      // A line without welds is tested as well.
      (isWhole && (pack.testDate || pack.status === 'Accepted')) ||
      records.weldsOfPack(pack).some(({ id }) => ids.has(id)),
  )
  const packIds = new Set(packs.map(({ id }) => id))
  const joints = records.joints.filter(
    ({ packId = '', drawing }) => isWhole || packIds.has(packId) || drawings.has(nameKey(drawing)),
  )
  return { label, isWhole, system, welds, drawings, packs, joints }
}

/** Without `isIn` all are. */
function chosenWelds(
  { scope, pack: packId, system, drawings }: ScopeChoice,
  { testPacks, weldsOfPack }: ScopeRecords,
): { label: string; isIn?: (weld: WeldRecord) => boolean; pack?: TestPackRecord; system?: string } {
  const pack = scope === 'pack' ? testPacks.find(({ id }) => id === packId) : undefined
  if (pack) {
    const own = new Set(weldsOfPack(pack))
    return { label: `Test pack ${pack.number}`, isIn: weld => own.has(weld), pack }
  }
  if (scope === 'system' && system) return { label: `System: ${system}`, isIn: weld => weld.system === system, system }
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

/** Whether a place, as people write it, is on one of the scope's drawings. */
export function isPlaceIn({ isWhole, drawings }: TurnoverScope, place: string): boolean {
  const key = nameKey(place)
  return isWhole || drawings.has(key) || [...drawings].some(drawing => key.includes(drawing) && isNamedIn(key, drawing))
}
