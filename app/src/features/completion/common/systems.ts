// How far each system of a project is from mechanical completion and from its handover. The checks stand in a table,
// in their order; each names the records that are open.
import { percentOf } from '../../../base/kernel/common/percent.ts'
import type { Database, Project } from '../../../base/kernel/common/records.ts'
import type { Steps } from '../../../base/kernel/common/steps.ts'
import { nameKey, plainOrder } from '../../../base/kernel/common/text.ts'
import { type FlangeJointRecord, isJointDone } from '../../flange-joints/common/records.ts'
import { openTreatment } from '../../heat-treatment/common/open-treatment.ts'
import { ncrsAbout } from '../../ncrs/common/ncr-welds.ts'
import type { NcrRecord } from '../../ncrs/common/ncrs.ts'
import { weldsOfPacks } from '../../test-packs/common/pack-welds.ts'
import { isOpenPunch, type PunchRecord, type TestPackRecord } from '../../test-packs/common/records.ts'
import { isUnfinished } from '../../welding/common/cut-out.ts'
import { weldName } from '../../welding/common/named-weld.ts'
import { type OpenNde, openNde } from '../../welding/common/open-nde.ts'
import type { WeldRecord } from '../../welding/common/records.ts'

/** All of one project. */
export interface SystemRecords extends Pick<Database, 'welds' | 'testPacks' | 'punch' | 'joints' | 'ncrs'> {
  project: Project
}

type NamingSystems = Record<'welds' | 'testPacks' | 'systemsMc', readonly { system?: string }[]>

/** All that welds, test packs and completion records name. */
export const systemsOf = (records: NamingSystems): string[] =>
  [...new Set([...records.welds, ...records.testPacks, ...records.systemsMc].map(({ system }) => system ?? ''))]
    .filter(Boolean)
    .sort(plainOrder)

export interface SystemCheck {
  k: keyof typeof CHECKS
  label: string
  /** Heading of its column. */
  short: string
  open: readonly OpenRecord[]
  /** How many the check covers; absent where that cannot be told. */
  total?: number
  /** Open items keep the certificate of mechanical completion from being signed, and not only that of the handover. */
  mc: boolean
}

interface OpenRecord {
  id: string
  name: string
  /** The action that opens its record. */
  opens: string
}

/** What belongs to one system. */
interface SystemCase {
  welds: readonly WeldRecord[]
  packs: readonly TestPackRecord[]
  joints: () => readonly FlangeJointRecord[]
  ncrs: () => readonly NcrRecord[]
  punch: () => readonly PunchRecord[]
  nde: OpenNde
  openTreatment: (weld: WeldRecord) => readonly string[]
}

interface Check {
  label: string
  short: string
  mc?: false
  find: (system: SystemCase) => Pick<SystemCheck, 'open' | 'total'>
}

/** What is open of the items that a check covers. */
const within = <Item extends { id: string }>(
  items: readonly Item[],
  isOpen: (item: Item) => boolean,
  opens: string,
  name: (item: Item) => string | undefined,
) => ({
  open: items.filter(isOpen).map(item => ({ id: item.id, name: name(item) || '(no number)', opens })),
  total: items.length,
})

const weldsWithin = (welds: readonly WeldRecord[], isOpen: (weld: WeldRecord) => boolean) =>
  within(welds, isOpen, 'open-weld', weldName)

const punchOf = (category: PunchRecord['category'], punch: readonly PunchRecord[]) =>
  within(
    punch.filter(item => item.category === category),
    isOpenPunch,
    'punch-edit',
    ({ number, description }) => number || description,
  )

const CHECKS = {
  welds: {
    label: 'Welds complete and visually accepted',
    short: 'Welds',
    find: ({ welds }) => weldsWithin(welds, isUnfinished),
  },
  nde: {
    label: 'NDE results in and accepted',
    short: 'NDE',
    find: ({ welds, nde }) => weldsWithin(welds.filter(nde.isNeeded), nde.isOpen),
  },
  heat: {
    label: 'PWHT / hardness / PMI done',
    short: 'PWHT',
    find: ({ welds, openTreatment }) => ({
      open: weldsWithin(welds, weld => openTreatment(weld).length > 0).open,
    }),
  },
  packs: {
    label: 'Test packs accepted',
    short: 'Test',
    find: ({ packs }) =>
      within(
        packs,
        ({ status }) => status !== 'Accepted',
        'tp-open',
        ({ number }) => number,
      ),
  },
  joints: {
    label: 'Flange joints verified / reinstated',
    short: 'Flange',
    find: ({ joints }) =>
      within(
        joints(),
        joint => !isJointDone(joint),
        'joints-edit',
        ({ tag }) => tag,
      ),
  },
  ncr: {
    label: 'NCRs closed',
    short: 'NCRs',
    find: ({ ncrs }) =>
      within(
        ncrs(),
        ({ status }) => status !== 'Closed',
        'ncr-edit',
        ({ ref, title }) => ref || title,
      ),
  },
  punchA: { label: 'A punch closed', short: 'A punch', find: ({ punch }) => punchOf('A', punch()) },
  punchB: { label: 'B punch closed', short: 'B punch', mc: false, find: ({ punch }) => punchOf('B', punch()) },
} satisfies Record<string, Check>

/** Many logs have no column for the system: such a weld belongs to that of its test pack. */
export function weldsBySystem(
  welds: readonly WeldRecord[],
  packs: readonly TestPackRecord[],
): ReadonlyMap<string, ReadonlySet<WeldRecord>> {
  const named = [...Map.groupBy(welds, ({ system = '' }) => system)]
  const found = new Map(named.map(([system, own]) => [system, new Set(own)]))
  const nameless = found.get('')
  if (!nameless) return found
  const heldBy = weldsOfPacks([...nameless])
  for (const pack of packs) {
    if (!pack.system) continue
    const own = found.get(pack.system) ?? new Set<WeldRecord>()
    for (const weld of heldBy(pack)) own.add(weld)
    found.set(pack.system, own)
  }
  return found
}

/** A pack that was made for a drawing or a line class names no system: it tests those of its welds. */
function packsBySystem(
  welds: readonly WeldRecord[],
  packs: readonly TestPackRecord[],
): ReadonlyMap<string, readonly TestPackRecord[]> {
  const found = Map.groupBy(packs, ({ system = '' }) => system)
  const nameless = found.get('')
  if (!nameless) return found
  const heldBy = weldsOfPacks(welds)
  for (const pack of nameless)
    for (const system of new Set(Array.from(heldBy(pack), weld => weld.system)))
      if (system) found.set(system, [...(found.get(system) ?? []), pack])
  return found
}

/** What all systems share is worked out once. Answers the checks of each, in the order of the table. */
export function systemStatus(records: SystemRecords): (system: string) => Steps<SystemCheck[]> {
  const { project, welds, testPacks } = records
  const weldsOf = weldsBySystem(welds, testPacks)
  const packsOf = packsBySystem(welds, testPacks)
  const { open } = openTreatment(project, welds)
  const nde = openNde(project)
  let ncrsOf: ReturnType<typeof ncrsAbout> | undefined
  return function* (system) {
    const [own, packs] = [[...(weldsOf.get(system) ?? [])], packsOf.get(system) ?? []]
    const packIds = new Set(packs.map(({ id }) => id))
    const drawings = new Set([...new Set(own.map(({ drawing }) => drawing))].map(nameKey).filter(Boolean))
    // Each check looks for its records only when its turn comes.
    const found: SystemCase = {
      ...{ welds: own, packs, nde, openTreatment: open },
      joints: () =>
        records.joints.filter(({ packId, drawing }) => packIds.has(packId ?? '') || drawings.has(nameKey(drawing))),
      ncrs() {
        ncrsOf ??= ncrsAbout(records.ncrs, welds)
        return ncrsOf(
          weld => weldsOf.get(system)?.has(weld) === true,
          [...drawings, ...packs.map(({ number }) => number)],
        )
      },
      punch: () => records.punch.filter(item => packIds.has(item.packId ?? '') || item.system === system),
    }
    const checks: SystemCheck[] = []
    for (const [k, { label, short, mc = true, find }] of Object.entries<Check>(CHECKS)) {
      checks.push({ k: k as SystemCheck['k'], label, short, mc, ...find(found) })
      yield
    }
    return checks
  }
}

/** Of what the checks cover; 0 where they cover nothing, and 100 only once nothing of it is open. */
export function percentDone(checks: readonly SystemCheck[]): number {
  const counted = checks.filter(({ total }) => total)
  const total = counted.reduce((sum, check) => sum + check.total!, 0)
  const done = counted.reduce((sum, check) => sum + doneOf(check)!, 0)
  return percentOf(done, total, 0) ?? 0
}

const doneOf = ({ total, open }: SystemCheck): number | undefined =>
  total === undefined ? undefined : Math.max(0, total - open.length)

/** "5/7"; empty where no total is known. */
export const doneText = (check: SystemCheck): string =>
  check.total === undefined ? '' : `${doneOf(check)!.toLocaleString('en')}/${check.total.toLocaleString('en')}`

/** The checks that keep a certificate from being signed: every open one that of the handover. */
export const blocking = (checks: readonly SystemCheck[], kind: 'mc' | 'ho'): SystemCheck[] =>
  checks.filter(({ open, mc }) => open.length > 0 && (mc || kind === 'ho'))
