// Groups welds into the lots from which random NDE is drawn, one lot for each line class and
// welder unless the project says otherwise. A lot never mixes methods.
import { remember } from '../../../base/kernel/common/remember.ts'
import { nameKey } from '../../../base/kernel/common/text.ts'
import { procsOf } from '../../../trade/processes.ts'
import { weldersOf } from '../../../trade/typed-values.ts'
import { type NdeRule, ndeRules, type WithSettings } from './nde-rules.ts'
import type { LotDimension, WeldingRecords, WeldRecord } from './records.ts'
import { wpsNamed } from './registers.ts'
import { isComplete, isReject } from './results.ts'

export const LOT_DIMS: readonly (readonly [LotDimension, string])[] = [
  ['lineClass', 'Line class'],
  ['welder', 'Welder'],
  ['wps', 'WPS'],
  ['process', 'Welding process'],
]

type IncludedRule = Extract<NdeRule, { excluded: false }>

/** What a weld has none of. */
const NONE = '—'
/** The weld names a WPS whose process nobody knows. */
const UNKNOWN = '?'

/** The four dimensions are empty where the project does not group by them. */
export interface NdeLot {
  key: string
  by: LotDimension[]
  lineClass: string
  stamp: string
  wps: string
  process: string
  method: string
  /** Of the first weld that a joint-type rule brought here. */
  jointType: string
  welds: WeldRecord[]
  /** The percentage is the highest among the lot's welds. */
  rule: { method: string; pct: number }
}

/** The lots in the order in which each first receives a weld. A weld by two welders counts in both their lots. */
export function buildLots(
  project: WithSettings,
  welds: readonly WeldRecord[],
  registers: Pick<WeldingRecords, 'wps'>,
): NdeLot[] {
  const lots = startLots(project, registers)
  welds.forEach(lots.add)
  return lots.all()
}

/** The same weld by weld, for who goes through the welds anyway. */
export function startLots(
  project: WithSettings,
  registers: Pick<WeldingRecords, 'wps'>,
): { add: (weld: WeldRecord) => void; all: () => NdeLot[] } {
  const by = lotBy(project)
  const ruleOf = ndeRules(project)
  const wpsOf = wpsNamed(registers.wps)
  const lots = new Map<string, NdeLot>()

  /** Of thousands of welds few differ in what decides their lots. */
  const lotsOf = remember((rule: IncludedRule) =>
    remember((lineClass: string | undefined) =>
      remember((wps: string | undefined) =>
        remember((welders: string | undefined) => {
          const stamps = by.includes('welder') ? orNone(weldersOf(welders)) : ['']
          return stamps.map(stamp => lotFor(rule, { lineClass, wps }, stamp))
        }),
      ),
    ),
  )

  function lotFor(rule: IncludedRule, weld: Pick<WeldRecord, 'lineClass' | 'wps'>, stamp: string): NdeLot {
    const { method, pct, jointType = '' } = rule
    const registered = wpsOf(weld.wps)
    const number = nameKey(registered?.number ?? weld.wps)
    const lineClass = by.includes('lineClass') ? String(weld.lineClass ?? '').trim() || NONE : ''
    const wps = by.includes('wps') ? number || NONE : ''
    const process = by.includes('process') ? processOf(number, registered) : ''
    const key = [lineClass.toUpperCase(), stamp, wps, process, method].join('|')
    let lot = lots.get(key)
    if (!lot) {
      lot = { key, by, lineClass, stamp, wps, process, method, jointType: '', welds: [], rule: { method, pct: 0 } }
      lots.set(key, lot)
    }
    if (pct > lot.rule.pct) lot.rule.pct = pct
    lot.jointType ||= jointType
    return lot
  }

  const isByWps = by.includes('wps') || by.includes('process')
  const add = (weld: WeldRecord) => {
    if (!isComplete(weld)) return
    const rule = ruleOf(isReject(weld) ? { ...weld, ndeExcluded: false } : weld)
    if (rule.excluded) return
    const found = lotsOf(rule)(weld.lineClass)(isByWps ? weld.wps : undefined)(weld.welders)
    for (const lot of found) lot.welds.push(weld)
  }
  return { add, all: () => [...lots.values()] }
}

/** How many of the lot's welds its random sample needs: 2 of 21 at 5%. */
export function requiredCount(lot: Pick<NdeLot, 'welds' | 'rule'>): number {
  return shareOf(lot.welds.length, lot.rule.pct)
}

/** A percentage of welds, rounded up to whole ones. */
export function shareOf(count: number, pct: number): number {
  const share = (count * pct) / 100
  // 4.4% of 750 is 33, though the computer makes it a trace more.
  return Math.ceil(Number(share.toFixed(6)))
}

/** An empty list is a choice too: one lot for each method. */
export function lotBy(project: WithSettings): LotDimension[] {
  const chosen: unknown = project?.settings?.lotBy
  if (!Array.isArray(chosen)) return ['lineClass', 'welder']
  return chosen.filter(dimension => LOT_DIMS.some(([key]) => key === dimension))
}

/** "Line class B2, welder D101 (RT)" */
export function lotLabel(lot: Omit<NdeLot, 'welds' | 'rule' | 'key'>): string {
  const words: Record<LotDimension, string> = {
    lineClass: `Line class ${lot.lineClass}${lot.jointType && ` ${lot.jointType}`}`,
    wps: `WPS ${lot.wps}`,
    process: { [UNKNOWN]: 'process unknown (WPS not in register)', [NONE]: 'no WPS' }[lot.process] ?? lot.process,
    welder: `welder ${lot.stamp}`,
  }
  const order: LotDimension[] = ['lineClass', 'wps', 'process', 'welder']
  const parts = order.filter(dimension => lot.by.includes(dimension)).map(dimension => words[dimension])
  if (lot.jointType && !lot.by.includes('lineClass')) parts.unshift(`${lot.jointType} joints`)
  return `${parts.join(', ') || 'Project'} (${lot.method})`
}

const orNone = (list: string[]) => (list.length ? list : [NONE])

function processOf(wpsNumber: string, wps: { process: string } | undefined): string {
  return wpsNumber ? procsOf(wps).join('/') || UNKNOWN : NONE
}
