// The systems of the open project, each with its checks and its certificates.
import type { QcFlag } from '../../../base/kernel/common/records.ts'
import { atOnce, type Steps } from '../../../base/kernel/common/steps.ts'
import { db, mine, proj } from '../../../base/kernel/window/database.ts'
import { allFlags, memoData } from '../../../base/kernel/window/flags.ts'
import { weldsOfPacks } from '../../test-packs/common/pack-welds.ts'
import { buildLots, type NdeLot } from '../../welding/common/nde-lots.ts'
import { selectedShare } from '../../welding/common/nde-selection.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { pWelds } from '../../welding/window/weld-list.ts'
import type { SystemCompletionRecord } from '../common/records.ts'
import { type SystemCheck, systemStatus, systemsOf, weldsBySystem } from '../common/systems.ts'

export const mcSystems = (): string[] =>
  systemsOf({ welds: pWelds(), testPacks: mine('testPacks'), systemsMc: mine('systemsMc') })

/** Its eight checks as the records are now. */
export const mcStatus = (system: string): SystemCheck[] => atOnce(mcStatusInSteps(system))

export function* mcStatusInSteps(system: string): Steps<SystemCheck[]> {
  const known = memoData('systems', () => ({ statusOf: openProjectStatus(), found: new Map<string, SystemCheck[]>() }))
  const checks = known.found.get(system) ?? (yield* known.statusOf(system))
  known.found.set(system, checks)
  return checks
}

const openProjectStatus = () =>
  systemStatus({
    ...{ project: proj(), welds: pWelds(), testPacks: mine('testPacks') },
    ...{ punch: mine('punch'), joints: mine('joints'), ncrs: mine('ncrs') },
  })

/** Welds of the system that no test pack holds; none where the project keeps its pressure tests elsewhere. */
export function untestedWelds(system: string): readonly WeldRecord[] {
  const packs = mine('testPacks')
  if (packs.length === 0) return []
  const held = new Set(packs.flatMap(weldsOfPacks(pWelds())))
  return [...(weldsBySystem(pWelds(), packs).get(system) ?? [])].filter(weld => !held.has(weld))
}

/** Random lots that lack examinations, and have welds of the system: these may still be chosen for one. */
export function lackingLots(system: string): readonly NdeLot[] {
  const own = weldsBySystem(pWelds(), mine('testPacks')).get(system)
  const isLacking = (lot: NdeLot) => lot.rule.pct < 100 && selectedShare(lot) < 100
  return buildLots(proj(), pWelds(), db).filter(lot => lot.welds.some(weld => own?.has(weld)) && isLacking(lot))
}

/** Findings that speak against welds of the system, such as a welder who was not qualified for them. */
export function criticalFindings(system: string): readonly QcFlag[] {
  const own = new Set([...(weldsBySystem(pWelds(), mine('testPacks')).get(system) ?? [])].map(({ id }) => id))
  return allFlags().filter(({ severity, weldId = '' }) => severity === 'critical' && own.has(weldId))
}

/** None until something is recorded. Where two members of a team have begun one, that with the certificate counts. */
export function completionOf(system: string): SystemCompletionRecord | undefined {
  const own = mine('systemsMc').filter(record => record.system === system)
  return own.find(({ mc }) => mc) ?? own[0]
}

export const completionById = (id: string): SystemCompletionRecord | undefined =>
  db.systemsMc.find(record => record.id === id)
