// Post-weld heat treatment, hardness tests and positive material identification (PMI): which welds
// need them by the project's heat rules, and where each weld stands. A weld that matches several
// rules needs everything that any of them asks.
import { addDays, validDate } from '../../../base/kernel/common/days.ts'
import type { Day } from '../../../base/kernel/common/records.ts'
import { remember } from '../../../base/kernel/common/remember.ts'
import { nameKey } from '../../../base/kernel/common/text.ts'
import { inScale, readings } from '../../../trade/hardness.ts'
import { pairOf, plainPNos } from '../../../trade/p-numbers.ts'
import { specsIn } from '../../../trade/steel-names.ts'
import { isNamed } from '../../../trade/steels.ts'
import { codeList, num, wallOf } from '../../../trade/typed-values.ts'
import { isCutOut } from '../../welding/common/cut-out.ts'
import { isAccepted, repaired } from '../../welding/common/examinations.ts'
import type { WithSettings } from '../../welding/common/nde-rules.ts'
import type { HeatRuleRow, WeldRecord } from '../../welding/common/records.ts'
import { lotResult, openRejects, standing } from '../../welding/common/results.ts'

export interface HeatRequirement {
  pwht?: { temp: string; hold: string; rule: string }
  /** Without `max` there is no limit; P91 may be too soft as well. `pct` of the welds are tested, as with PMI. */
  ht?: { min?: number; max?: number; scale: string; rule: string; pct: number }
  pmi?: { pct: number; rule: string }
  /** Every rule that matches. */
  rules: HeatRuleRow[]
}

/** Not required; required and not accepted yet; accepted; rejected, or over the hardness limit. */
export type HeatState = 'na' | 'due' | 'done' | 'reject'

export interface HeatStatus {
  req: HeatRequirement
  pwht: HeatState
  ht: HeatState
  pmi: HeatState
}

type RuledWeld = Pick<WeldRecord, 'thk' | 'pNo' | 'lineClass' | 'material'>
type TreatedWeld = Partial<WeldRecord>

/** For a whole weld log: the welds of one material, line class and wall share their requirement. */
export function heatReqs(project: WithSettings): (weld: RuledWeld) => HeatRequirement {
  const reqs = remember((pNo: string | undefined) =>
    remember((material: string | undefined) =>
      remember((lineClass: string | undefined) =>
        remember((thk: string | undefined) => heatReq(project, { pNo, material, lineClass, thk })),
      ),
    ),
  )
  return weld => reqs(weld.pNo)(weld.material)(weld.lineClass)(weld.thk)
}

export function heatReq(project: WithSettings, weld: RuledWeld): HeatRequirement {
  const rules = (project?.settings?.heatRules ?? []).filter(rule => rule && !rule.off && matches(rule, weld))
  return { pwht: treatment(rules), ht: hardness(rules, weld), pmi: highestPmi(rules), rules }
}

/** A weld without a P-No or a thickness matches only rules that ask for none. */
function matches(rule: HeatRuleRow, weld: RuledWeld): boolean {
  const lineClasses = codeList(rule.lineClass)
  const over = wallOf(rule.thkOver)
  return (
    coversMetals(rule, weld) &&
    (!lineClasses.length || lineClasses.includes(nameKey(weld.lineClass))) &&
    (over === undefined || (wallOf(weld.thk) ?? -Infinity) > over)
  )
}

/** Some rules hold only for certain steels of a P-No: "A533, A302 Gr B". */
export function metalsOf({ pNos: listed = '' }: HeatRuleRow): { steels: string[]; pNos: string[] } {
  const entries = Map.groupBy(listed.split(/[,;]/), entry => specsIn(entry).length > 0)
  return { steels: specsIn(entries.get(true)?.join()), pNos: codeList(plainPNos(entries.get(false)?.join())) }
}

function coversMetals(rule: HeatRuleRow, { pNo, material }: RuledWeld): boolean {
  const { steels, pNos } = metalsOf(rule)
  const isListed = (name: string) => steels.some(steel => isNamed(steel, name) || name.startsWith(`${steel} `))
  return (
    (!pNos.length && !steels.length) || pairOf(pNo).some(one => pNos.includes(one)) || specsIn(material).some(isListed)
  )
}

function treatment(rules: HeatRuleRow[]): HeatRequirement['pwht'] {
  const rule = rules.find(rule => rule.pwht)
  return rule && { temp: rule.pwhtTemp ?? '', hold: rule.pwhtHold ?? '', rule: rule.label ?? '' }
}

type HardnessLimit = NonNullable<HeatRequirement['ht']>

const inVickers = ({ max = Infinity, scale }: HardnessLimit) => inScale(max, scale, 'HV') ?? max

/** P91 on one side of a weld may be harder than P22 on the other, and no reading tells its side. */
function hardness(rules: HeatRuleRow[], weld: RuledWeld): HeatRequirement['ht'] {
  const sides = pairOf(weld.pNo).flatMap(
    pNo => strictestHardness(rules.filter(rule => matches(rule, { ...weld, pNo }))) ?? [],
  )
  const [harder] = sides.sort((a, b) => inVickers(b) - inVickers(a))
  const isAlike = sides.length === 2 && sides.every(({ min }) => min === harder?.min)
  return harder && { ...harder, ...(!isAlike && { min: undefined }), pct: Math.max(...sides.map(({ pct }) => pct)) }
}

/** The lowest limit holds, whatever its scale, and any limit before none; and the highest share. */
function strictestHardness(rules: HeatRuleRow[]): HardnessLimit | undefined {
  const asked = rules.filter(rule => rule.ht)
  const pct = Math.max(...asked.map(rule => share(rule.htPct)))
  const limits = asked.map(rule => ({
    ...hardnessLimits(rule),
    scale: rule.htScale || 'HB',
    rule: rule.label ?? '',
    pct,
  }))
  const [strictest] = limits.sort((a, b) => inVickers(a) - inVickers(b))
  const min = limits.find(limit => limit.min !== undefined && limit.scale === strictest?.scale)?.min
  return strictest && { ...strictest, ...(min !== undefined && { min }) }
}

/** "225", or "190–250" as rules for P91 have it. */
function hardnessLimits({ htMax, htScale }: HeatRuleRow): Pick<HardnessLimit, 'min' | 'max'> {
  const limits = readings(htMax, htScale || 'HB').flatMap(limit => limit ?? [])
  if (limits.length === 0) return { max: undefined }
  const isRange = /\d\s*(?:H[BV]\w*\s*)?(?:[-–—]|to)\s*\d/i.test(htMax ?? '')
  return { max: Math.max(...limits), ...(isRange && { min: Math.min(...limits) }) }
}

function highestPmi(rules: HeatRuleRow[]): HeatRequirement['pmi'] {
  const shares = rules.filter(rule => rule.pmi).map(rule => ({ pct: share(rule.pmiPct), rule: rule.label ?? '' }))
  return shares.sort((a, b) => b.pct - a.pct)[0]
}

const share = (typed: string | undefined): number => Math.abs(num(typed) ?? 100)

export function heatStatus(project: WithSettings, weld: TreatedWeld, req = heatReq(project, weld)): HeatStatus {
  if (isCutOut(weld)) return { req, pwht: 'na', ht: 'na', pmi: 'na' }
  const isOutside = hardReading(weld, req) > 0 || softReading(weld, req) > 0
  return {
    req,
    pwht: req.pwht ? recorded(weld, 'PWHT') : 'na',
    ht: !req.ht ? 'na' : isOutside ? 'reject' : recorded(weld, 'HT'),
    pmi: req.pmi ? recorded(weld, 'PMI') : 'na',
  }
}

function recorded(weld: TreatedWeld, method: string): HeatState {
  if (openRejects(weld).some(exam => exam.method === method)) return 'reject'
  const accepted = examsBy(weld, method).filter(isAccepted)
  const since = accepted.length === 0 || method === 'PMI' ? '' : newSince(weld)
  return accepted.some(({ date }) => !date || date >= since) ? 'done' : 'due'
}

export const isTreated = (weld: TreatedWeld): boolean => isCutOut(weld) || recorded(weld, 'PWHT') === 'done'

/** The day of the reject that it followed: new weld metal is treated, and tested for its hardness, again. */
export function lastRepair(weld: TreatedWeld): Day {
  const { ndeHistory = [], exams = [] } = weld
  const ofWeld = [...ndeHistory, lotResult(weld), ...exams].filter(({ method }) => !OWN_METHODS.includes(method))
  const days = repaired(ofWeld).flatMap(({ date }) => (validDate(date) ? date : []))
  return days.sort().at(-1) ?? ''
}

/** A night's work may be logged under either day. */
function newSince(weld: TreatedWeld): Day {
  const { weldDate = '' } = weld
  return [lastRepair(weld), validDate(weldDate) ? addDays(weldDate, -1) : ''].sort().at(-1)!
}

/** What they reject is treated again or replaced. */
const OWN_METHODS = ['PWHT', 'HT', 'PMI']

export function examsBy(weld: TreatedWeld, method: string) {
  return (weld.exams ?? []).filter(exam => exam.method === method)
}

const readingsOf = (weld: TreatedWeld, scale?: string): number[] =>
  hardnessTests(weld).flatMap(exam => readings(exam.readings, scale ?? 'HB').map(value => value ?? 0))

/** The highest that is over the limit; 0 where none is. */
export const hardReading = (weld: TreatedWeld, { ht }: HeatRequirement): number =>
  Math.max(0, ...readingsOf(weld, ht?.scale).filter(value => value > (ht?.max ?? Infinity)))

/** The lowest that is under the limit; 0 where none is. */
export function softReading(weld: TreatedWeld, { ht }: HeatRequirement): number {
  const soft = ht?.min === undefined ? [] : readingsOf(weld, ht.scale).filter(value => value > 0 && value < ht.min!)
  return soft.length > 0 ? Math.min(...soft) : 0
}

/** What was noted of a test in a scale that cannot be held against the limit's. */
export function unreadableHardness(weld: TreatedWeld, scale = 'HB'): string | undefined {
  return hardnessTests(weld).find(exam => readings(exam.readings, scale).includes(undefined))?.readings
}

/** Those before an accepted repair no longer count. */
const hardnessTests = (weld: TreatedWeld) =>
  standing(examsBy(weld, 'HT')).filter(exam => exam.result !== 'Repaired - Accept')
