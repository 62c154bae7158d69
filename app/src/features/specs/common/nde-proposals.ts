// The NDE rules that a specification proposes, for line classes and for types of joints.
import { nameKey } from '../../../base/kernel/common/text.ts'
import { isMethodOf, methodTyped } from '../../../trade/nde-methods.ts'
import { percent } from '../../../trade/typed-values.ts'
import { jointCode, lineRule } from '../../welding/common/nde-rules.ts'
import type { JointRuleRow, LineClassRow } from '../../welding/common/records.ts'
import { isEither, isOfAllWelds, jointExtents, lineClassExtents } from './applicable-extents.ts'
import type { ProjectToSetUp } from './project-setup.ts'
import { type Proposal, propose, type ReadSpec } from './proposal.ts'
import type { KeyValues, NdeExtent } from './records.ts'
import { specTag } from './spec-tag.ts'

/**
 * Names match by nameKey rather than letter for letter. Without a list of line classes, or without
 * a match, the result is undefined, which lineClassRules takes as a class to add.
 */
export const lineClassRow = ({ settings }: ProjectToSetUp, lineClass: string) =>
  settings.lineClasses?.find(row => nameKey(row.lineClass) === nameKey(lineClass))

/** The weld log brought it in, and nobody has said yet how its welds are examined. */
export const isUnset = ({ auto, pct }: LineClassRow): boolean => auto === true && percent(pct) === undefined

/** What holds for the line class now: its own percentage, or the project's. */
export function effectivePct(project: ProjectToSetUp, lineClass: string): { pct: number; isDefault: boolean } {
  // A row whose percentage cannot be read counts as default too, so isDefault does not mean that
  // the row is missing.
  const isDefault = percent(lineClassRow(project, lineClass)?.pct) === undefined
  return { pct: lineRule(project, lineClass).pct, isDefault }
}

/** Those of B31.3 with a minimum of their own. "High pressure steam" need not be of its high pressure service. */
const FLUID_SERVICES = ['Category D', 'Category M', 'Severe cyclic']

/**
 * A service matches when its key contains that of a listed name, and the first match in the list
 * wins. One that contains none gives undefined.
 */
export const fluidService = ({ service }: Pick<NdeExtent, 'service'>): string | undefined =>
  FLUID_SERVICES.find(name => nameKey(service).includes(nameKey(name)))

/**
 * indexOf compares by identity, so the extent has to be the very object that stands in nde. A copy
 * with equal fields would give "nde:-1", a key that leads to no entry.
 */
const sourceOf = (nde: readonly NdeExtent[], extent: NdeExtent): Pick<Proposal, 'clause' | 'text' | 'value'> => {
  const { clause, text } = extent
  return { clause, text, value: `nde:${nde.indexOf(extent)}` }
}

export function lineClassRules({ nde }: KeyValues, project: ProjectToSetUp): Proposal[] {
  return lineClassExtents(nde).flatMap(extent => {
    const { lineClass, pct, method: methods } = extent
    const source = sourceOf(nde, extent)
    // Where the specification leaves a choice, as in "MT/PT", the first method, MT, is what gets
    // proposed.
    const method = methods.split('/')[0]!
    const to = `${pct}% ${method}`
    const data = { lineClass, pct, method }
    const row = lineClassRow(project, lineClass)
    // A class that is missing and one that still waits for its percentage are both offered as new.
    // The fluid service goes into the rule here, but not into a change of an existing rule below.
    if (!row || isUnset(row)) {
      const label = `Add NDE rule for line class ${lineClass}`
      const from = 'not set (uses project default)'
      const known = fluidService(extent)
      const rule = known ? { ...data, service: known } : data
      const shown = { label, from, to: known ? `${to} (${known})` : to, ...source }
      return propose({ kind: 'nde-new', key: lineClass, data: rule }, shown)
    }
    // Whoever chose "RT/UT" or PAUT where the specification leaves the choice has chosen.
    const isAllowed = methodTyped(row.method)
      .split('/')
      .every(one => isMethodOf(methods, one))
    // With 10% RT/UT asked, a row of 10% UT needs no proposal. A row of 10% MT does, since the
    // method has to fit as well as the figure.
    const isSet = percent(row.pct) === pct && isAllowed
    if (isSet) return []
    const shown = {
      label: `Change NDE rule for line class ${lineClass}`,
      from: `${percent(row.pct) ?? ''}% ${row.method ?? ''}`,
    }
    // The percentage that holds now can be the project's own. If that is 5 and the specification
    // asks for 10, the change is marked as a conflict; from 20 down to 10 it is proposed without
    // the mark.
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
/**
 * A rule without a percentage reads "line% PT"; the text "0" is not empty and stays "0% PT".
 */
const ruleText = ({ pct, method }: JointRuleRow): string => `${pct || 'line'}% ${method}`

export function jointMethods(spec: ReadSpec, { settings }: ProjectToSetUp): Proposal[] {
  return jointExtents(spec.values.nde).flatMap(({ key, extent }) => {
    const [jointType = '', lineClass = ''] = key.split('|')
    // A choice that isEither accepts is kept whole. Of others the first method is set, and the
    // proposal then adds "(set as …)".
    const method = isEither(extent.method) ? extent.method : extent.method.split('/')[0]!
    const rule = settings.jointRules?.find(sameJointRule(jointType, lineClass))
    // A missing percentage counts as 0 here, so it equals an extent of 0 and no proposal follows.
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

/** "100% PT of socket welds. Socket welds shall not require radiography.": they are examined all the same. */
export function jointExemptions(spec: ReadSpec, { settings }: ProjectToSetUp): Proposal[] {
  const { nde, ndeExcl } = spec.values
  // Keys hold joint and class together: an extent for "SW|A1" does not stop an exemption for
  // "SW|", nor the other way round.
  const examined = new Set(jointExtents(nde).map(({ key }) => key))
  const applicable = ndeExcl.filter(
    exemption =>
      !examined.has(`${exemption.jointType}|${exemption.lineClass}`) &&
      (exemption.lineClass || isOfAllWelds(exemption)),
  )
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

/**
 * A joint code that a specification can yield needs its name here, or the labels above would read
 * "undefined".
 */
const JOINT_NAMES: Readonly<Record<string, string>> = {
  SW: 'socket welds',
  FW: 'fillet welds',
  BR: 'branch connection welds',
  SEAL: 'seal welds',
  ATT: 'support attachment welds',
}
