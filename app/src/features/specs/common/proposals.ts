// Compares a client's specification with the project and lists the changes that would set the project up to it.
import { nameKey } from '../../../base/kernel/common/text.ts'
import { percent } from '../../../trade/typed-values.ts'
import { eitherOf } from '../../quality/common/competence.ts'
import type { QualityPlan } from '../../quality/common/records.ts'
import { continuityMonths } from '../../welding/common/continuity.ts'
import { jointCode, lineRule } from '../../welding/common/nde-rules.ts'
import type { JointRuleRow, LineClassRow } from '../../welding/common/records.ts'
import { isEither, isOfAllWelds, jointExtents, lineClassExtents } from './applicable-extents.ts'
import { hasBlockOf, type PlanLines, planBlock } from './plan-block.ts'
import type { ProjectToSetUp } from './project-setup.ts'
import type { KeyValues, NdeExtent, SingleValue, SpecMeta, SpecRequirement, ValueKey } from './records.ts'
import { PLAN_SECTION, type PlanSectionKey } from './text/categories.ts'
import { inOneSpelling } from './values/codes-named.ts'

export interface ReadSpec {
  file: string
  meta: Pick<SpecMeta, 'docNo' | 'rev'>
  values: KeyValues
  reqs: readonly Pick<SpecRequirement, 'text' | 'clause' | 'section' | 'cat'>[]
}

interface LineClassRule {
  lineClass: string
  pct: number
  method: string
  service?: string
}

/** What a change writes, by its kind. */
export type Change =
  | { kind: 'codes'; data: string[] }
  | { kind: 'nde-new' | 'nde'; key: string; data: LineClassRule }
  | { kind: 'nde-joint'; key: string; data: JointRuleRow }
  | { kind: 'continuity' | 'repair' | 'findingDays'; data: number }
  | { kind: 'cert'; key: string; data: { role: string; cert: string } }
  | { kind: 'plan'; key: PlanSectionKey; data: PlanLines & { section: PlanSectionKey } }

export type Proposal = Change & {
  /** The kind and its key: "nde:A1", "codes:". */
  id: string
  checked: boolean
  label: string
  from: string
  to: string
  clause?: string
  /** The words of that clause. */
  text?: string
  /** What it was read from, for a person to correct. */
  value?: ValueKey
  /** The project is less strict than the specification. */
  conflict?: boolean
  /** Raised to the code's minimum, it would change nothing. */
  noop?: boolean
}

export const specKey = ({ meta, file }: Pick<ReadSpec, 'meta' | 'file'>): string => meta.docNo || file

/** "ABC-PIP-SP-001 Rev 2" */
export const specTag = (spec: Pick<ReadSpec, 'meta' | 'file'>): string =>
  spec.meta.rev ? `${specKey(spec)} Rev ${spec.meta.rev}` : specKey(spec)

const PLAN_SECTION_LABELS: Readonly<Record<PlanSectionKey, string>> = {
  strategy: '4. Quality strategy',
  organization: '5. Organization and responsibilities',
  inspection: '6. Inspection and test',
  documents: '7. Document control and records',
  nonconformance: '8. Nonconformance',
}

const JOINT_NAMES: Readonly<Record<string, string>> = {
  SW: 'socket welds',
  FW: 'fillet welds',
  BR: 'branch connection welds',
  SEAL: 'seal welds',
  ATT: 'support attachment welds',
}

export function proposals(spec: ReadSpec, project: ProjectToSetUp): Proposal[] {
  const plan = project.plan ?? {}
  const ofJoints = jointMethods(spec, project)
  return [
    ...newCodes(spec.values, plan),
    ...lineClassRules(spec.values, project),
    ...ofJoints,
    // A method for the same joints wins over their exemption.
    ...jointExemptions(spec, project).filter(({ id }) => !ofJoints.some(other => other.id === id)),
    ...limits(spec.values, project, plan),
    ...certificates(spec.values, plan),
    ...planSections(spec, plan),
  ]
}

type Shown = Pick<Proposal, 'label' | 'from' | 'to' | 'clause' | 'text' | 'value' | 'conflict'>

const propose = (change: Change, shown: Shown): Proposal => ({
  id: `${change.kind}:${'key' in change ? change.key : ''}`,
  checked: true,
  ...change,
  ...shown,
})

function newCodes({ codes }: KeyValues, { codes: planned = '' }: QualityPlan): Proposal[] {
  const text = inOneSpelling(planned)
  const data = codes.filter(({ key }) => !named(key).test(text))
  if (!data[0]) return []
  const texts = Array.from(new Set(data.map(code => code.text)))
  const label = `Add ${data.length} referenced code(s) and standard(s) to the quality plan`
  return [propose({ kind: 'codes', data: texts }, { label, from: '', to: texts.join('\n'), clause: data[0].clause })]
}

/** With any marks in between, but whole: "ASME Section I" is not named by "ASME Section IX", nor B31.1 by B31.12. */
const named = (key: string): RegExp =>
  new RegExp(
    `(?<![A-Z\\d])${Array.from(key, sign => (sign === '.' ? '\\.' : sign)).join('[^A-Z\\d.\\n]*')}(?![A-Z\\d]|\\.\\d)`,
  )

export const lineClassRow = ({ settings }: ProjectToSetUp, lineClass: string) =>
  settings.lineClasses?.find(row => nameKey(row.lineClass) === nameKey(lineClass))

/** The weld log brought it in, and nobody has said yet how its welds are examined. */
export const isUnset = ({ auto, pct }: LineClassRow): boolean => auto === true && percent(pct) === undefined

/** What holds for the line class now: its own percentage, or the project's. */
export function effectivePct(project: ProjectToSetUp, lineClass: string): { pct: number; isDefault: boolean } {
  const isDefault = percent(lineClassRow(project, lineClass)?.pct) === undefined
  return { pct: lineRule(project, lineClass).pct, isDefault }
}

/** Those of B31.3 with a minimum of their own. "High pressure steam" need not be of its high pressure service. */
const FLUID_SERVICES = ['Category D', 'Category M', 'Severe cyclic']

export const fluidService = ({ service }: Pick<NdeExtent, 'service'>): string | undefined =>
  FLUID_SERVICES.find(name => nameKey(service).includes(nameKey(name)))

const sourceOf = (nde: readonly NdeExtent[], extent: NdeExtent): Pick<Proposal, 'clause' | 'text' | 'value'> => {
  const { clause, text } = extent
  return { clause, text, value: `nde:${nde.indexOf(extent)}` }
}

function lineClassRules({ nde }: KeyValues, project: ProjectToSetUp): Proposal[] {
  return lineClassExtents(nde).flatMap(extent => {
    const { lineClass, pct, method: methods } = extent
    const source = sourceOf(nde, extent)
    const method = methods.split('/')[0]!
    const to = `${pct}% ${method}`
    const data = { lineClass, pct, method }
    const row = lineClassRow(project, lineClass)
    if (!row || isUnset(row)) {
      const label = `Add NDE rule for line class ${lineClass}`
      const from = 'not set (uses project default)'
      const known = fluidService(extent)
      const rule = known ? { ...data, service: known } : data
      const shown = { label, from, to: known ? `${to} (${known})` : to, ...source }
      return propose({ kind: 'nde-new', key: lineClass, data: rule }, shown)
    }
    const isSet = percent(row.pct) === pct && nameKey(row.method) === method
    if (isSet) return []
    const shown = {
      label: `Change NDE rule for line class ${lineClass}`,
      from: `${percent(row.pct) ?? ''}% ${row.method ?? ''}`,
    }
    const isLess = effectivePct(project, lineClass).pct < pct
    return propose(
      { kind: 'nde', key: lineClass, data },
      { ...shown, to, ...source, ...(isLess && { conflict: true }) },
    )
  })
}

/** The rule of the project for these joints in this line class, or in every one. */
export const sameJointRule =
  (jointType: string, lineClass: string) =>
  (rule: JointRuleRow): boolean =>
    jointCode(rule.jointType) === jointType && nameKey(rule.lineClass) === nameKey(lineClass)

const inClass = (lineClass: string): string => (lineClass ? ` in line class ${lineClass}` : '')
const ruleText = ({ pct, method }: JointRuleRow): string => `${pct || 'line'}% ${method}`

function jointMethods(spec: ReadSpec, { settings }: ProjectToSetUp): Proposal[] {
  return jointExtents(spec.values.nde).flatMap(({ key, extent }) => {
    const [jointType = '', lineClass = ''] = key.split('|')
    const method = isEither(extent.method) ? extent.method : extent.method.split('/')[0]!
    const rule = settings.jointRules?.find(sameJointRule(jointType, lineClass))
    if (rule?.action === 'method' && rule.method === method && (percent(rule.pct) ?? 0) === extent.pct) return []
    const reason = `Client spec ${specTag(spec)} §${extent.clause}`
    const data: JointRuleRow = { jointType, lineClass, action: 'method', method, pct: String(extent.pct), reason }
    return propose(
      { kind: 'nde-joint', key, data },
      {
        label: `NDE for ${JOINT_NAMES[jointType]}${inClass(lineClass)}`,
        from: !rule ? 'line class rule' : rule.action === 'exclude' ? 'excluded' : ruleText(rule),
        to: `${extent.pct}% ${extent.method}${extent.method === method ? '' : ` (set as ${method})`}`,
        ...sourceOf(spec.values.nde, extent),
      },
    )
  })
}

function jointExemptions(spec: ReadSpec, { settings }: ProjectToSetUp): Proposal[] {
  const applicable = spec.values.ndeExcl.filter(exemption => exemption.lineClass || isOfAllWelds(exemption))
  return applicable.flatMap(({ jointType, lineClass, visualOnly, clause, text }) => {
    const rule = settings.jointRules?.find(sameJointRule(jointType, lineClass))
    if (rule?.action === 'exclude') return []
    const reason = `Client spec ${specTag(spec)} §${clause}${visualOnly ? ' — visual only' : ''}`
    const data: JointRuleRow = { jointType, lineClass, action: 'exclude', method: '', pct: '', reason }
    return propose(
      { kind: 'nde-joint', key: `${jointType}|${lineClass}`, data },
      {
        label: `Exclude ${JOINT_NAMES[jointType]} from NDE lots${inClass(lineClass)}`,
        from: rule ? ruleText(rule) : 'counted in NDE lots',
        to: visualOnly ? 'excluded (visual only)' : 'excluded',
        clause,
        text,
      },
    )
  })
}

/** The plan's target as a number; blank, it is the one that every new plan begins with. */
const target = ({ targets }: QualityPlan, key: string, usual: number): number =>
  String(targets?.[key] ?? '').trim() === '' ? usual : Number(targets![key])

function limits(values: KeyValues, { settings }: ProjectToSetUp, plan: QualityPlan): Proposal[] {
  const found: Proposal[] = []
  const { continuityMonths: months, repairLimit, findingCloseDays: days } = values
  const source = (value: SingleValue) => {
    const clause = values.at[value]
    return { value, clause, text: values.said?.[value]?.findLast(said => said.clause === clause)?.text }
  }
  const current = continuityMonths({ settings })
  if (months && current !== months) {
    const label = 'Change welder continuity period'
    const shown = { label, from: `${current} months`, to: `${months} months`, ...source('continuity') }
    found.push(propose({ kind: 'continuity', data: months }, { ...shown, ...(current > months && { conflict: true }) }))
  }
  const alert = percent(settings.repairAlertPct)
  if (repairLimit !== undefined && (alert !== repairLimit || target(plan, 'repairRate', 5) !== repairLimit)) {
    const label = 'Set welder repair-rate limit and KPI target'
    found.push(
      propose(
        { kind: 'repair', data: repairLimit },
        { label, from: alert === undefined ? 'not set' : `${alert}%`, to: `${repairLimit}%`, ...source('repair') },
      ),
    )
  }
  const closing = target(plan, 'findingCloseDays', 30)
  if (days && closing !== days) {
    const label = 'Set audit finding close-out target'
    const shown = { label, from: `${closing} days`, to: `${days} days`, ...source('findings') }
    found.push(propose({ kind: 'findingDays', data: days }, shown))
  }
  return found
}

/** A plan that asks for one of "CWI or CSWIP 3.1" asks for enough. */
export const missingCertificates = ({ certs }: KeyValues, { roleReqs = [] }: QualityPlan): KeyValues['certs'] =>
  certs.filter(
    ({ role, cert }) =>
      !roleReqs.some(
        row => nameKey(row.role) === nameKey(role) && eitherOf(cert).map(nameKey).includes(nameKey(row.cert)),
      ),
  )

const certificates = (values: KeyValues, plan: QualityPlan): Proposal[] =>
  missingCertificates(values, plan).map(certification => {
    const { role, cert, clause, text } = certification
    const value: ValueKey = `certs:${values.certs.indexOf(certification)}`
    return propose(
      { kind: 'cert', key: `${role}|${cert}`, data: { role, cert } },
      { label: `Require ${cert} for ${role}`, from: '', to: `${role}: ${cert}`, clause, text, value },
    )
  })

function planSections(spec: ReadSpec, plan: QualityPlan): Proposal[] {
  const [tag, key] = [specTag(spec), specKey(spec)]
  return Array.from(
    Map.groupBy(spec.reqs, req => PLAN_SECTION[req.cat]),
    ([section, reqs]) => {
      const lines = reqs.map(({ clause, section, text }) => `[${clause || section}] ${text}`)
      const data = { section, lines, tag, key }
      const text = plan[section] ?? ''
      if (text.includes(planBlock(data))) return []
      return propose(
        { kind: 'plan', key: section, data },
        {
          label: `Add ${reqs.length} spec requirement(s) to plan section ${PLAN_SECTION_LABELS[section]}`,
          from: hasBlockOf(text, key) ? 'earlier revision of this spec' : '',
          to: `Client specification ${tag} requirements (${reqs.length})`,
        },
      )
    },
  ).flat()
}
