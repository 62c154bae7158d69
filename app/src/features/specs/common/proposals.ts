// Compares a client's specification with the project and lists the changes that would set the project up to it.
import { nameKey } from '../../../base/kernel/common/text.ts'
import { percent } from '../../../trade/typed-values.ts'
import { eitherOf } from '../../quality/common/competence.ts'
import type { QualityPlan } from '../../quality/common/records.ts'
import { continuityMonths } from '../../welding/common/continuity.ts'
import { jointExemptions, jointMethods, lineClassRules } from './nde-proposals.ts'
import { hasBlockOf, planBlock } from './plan-block.ts'
import type { ProjectToSetUp } from './project-setup.ts'
import { type Proposal, propose, type ReadSpec } from './proposal.ts'
import type { KeyValues, SingleValue, ValueKey } from './records.ts'
import { specKey, specTag } from './spec-tag.ts'
import { PLAN_SECTION, type PlanSectionKey } from './text/categories.ts'
import { inOneSpelling } from './values/codes-named.ts'

/**
 * The result keeps the order of these spreads. Codes, limits, certificates and plan sections each
 * add nothing where the plan or the settings already hold what the specification asks.
 */
export function proposals(spec: ReadSpec, project: ProjectToSetUp): Proposal[] {
  // A project without a plan is compared as if its plan were blank: codes and certificates count
  // as missing, and targets fall back to their usual numbers.
  const plan = project.plan ?? {}
  return [
    ...newCodes(spec.values, plan),
    ...lineClassRules(spec.values, project),
    ...jointMethods(spec, project),
    ...jointExemptions(spec, project),
    ...limits(spec.values, project, plan),
    ...certificates(spec.values, plan),
    ...planSections(spec, plan),
  ]
}

function newCodes({ codes }: KeyValues, { codes: planned = '' }: QualityPlan): Proposal[] {
  const text = inOneSpelling(planned)
  // The plan's codes are free text, so each key is searched for as a whole name. The match is
  // case-sensitive, which is why the text is brought to one spelling first.
  const data = codes.filter(({ key }) => !named(key).test(text))
  if (!data[0]) return []
  // Codes that share a text add it once, while the label counts codes: three codes, two of them
  // with one text, read "Add 3" above two lines.
  const texts = Array.from(new Set(data.map(code => code.text)))
  const label = `Add ${data.length} referenced code(s) and standard(s) to the quality plan`
  return [propose({ kind: 'codes', data: texts }, { label, from: '', to: texts.join('\n'), clause: data[0].clause })]
}

/** With any marks in between, but whole: "ASME Section I" is not named by "ASME Section IX", nor B31.1 by B31.12. */
const named = (key: string): RegExp =>
  new RegExp(
    `(?<![A-Z\\d])${Array.from(key, sign => (sign === '.' ? '\\.' : sign)).join('[^A-Z\\d.\\n]*')}(?![A-Z\\d]|\\.\\d)`,
  )

/** The plan's target as a number; blank, it is the one that every new plan begins with. */
const target = ({ targets }: QualityPlan, key: string, usual: number): number =>
  String(targets?.[key] ?? '').trim() === '' ? usual : Number(targets![key])

function limits(values: KeyValues, { settings }: ProjectToSetUp, plan: QualityPlan): Proposal[] {
  const found: Proposal[] = []
  const { continuityMonths: months, repairLimit, findingCloseDays: days } = values
  const source = (value: SingleValue) => {
    // Quotes the wording of the clause that counts; where that clause speaks more than once, its
    // last entry. Without `said` the text stays undefined.
    const clause = values.at[value]
    return { value, clause, text: values.said?.[value]?.findLast(said => said.clause === clause)?.text }
  }
  const current = continuityMonths({ settings })
  if (months && current !== months) {
    const label = 'Change welder continuity period'
    const shown = { label, from: `${current} months`, to: `${months} months`, ...source('continuity') }
    // Only a shortening is marked as a conflict: going from 6 months to 3, the project allows more
    // than the client does. From 3 to 6 the change is proposed without the mark.
    found.push(propose({ kind: 'continuity', data: months }, { ...shown, ...(current > months && { conflict: true }) }))
  }
  const alert = percent(settings.repairAlertPct)
  // One limit sets both the alert and the KPI target, so a difference in either is enough. With a
  // limit of 5, an alert of 5 and a blank target, nothing is proposed. The check against undefined
  // lets a limit of 0% count.
  if (repairLimit !== undefined && (alert !== repairLimit || target(plan, 'repairRate', 5) !== repairLimit)) {
    const label = 'Set welder repair-rate limit and KPI target'
    found.push(
      propose(
        { kind: 'repair', data: repairLimit },
        { label, from: alert === undefined ? 'not set' : `${alert}%`, to: `${repairLimit}%`, ...source('repair') },
      ),
    )
  }
  // Blank counts as 30, so a specification that asks for 30 days proposes nothing to a plan
  // without this target.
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
    // The place is that in the full list, not among the missing ones: if the first of three
    // certificates is already required, the second is still "certs:1". `indexOf` compares by
    // identity, so `missingCertificates` must return the same objects, not copies.
    const value: ValueKey = `certs:${values.certs.indexOf(certification)}`
    return propose(
      { kind: 'cert', key: `${role}|${cert}`, data: { role, cert } },
      { label: `Require ${cert} for ${role}`, from: '', to: `${role}: ${cert}`, clause, text, value },
    )
  })

function planSections(spec: ReadSpec, plan: QualityPlan): Proposal[] {
  // The key leaves out the revision and the tag includes it, so a block from Rev 1 can still be
  // recognised when Rev 2 is compared.
  const [tag, key] = [specTag(spec), specKey(spec)]
  return Array.from(
    Map.groupBy(spec.reqs, req => PLAN_SECTION[req.cat]),
    ([section, reqs]) => {
      // Here `section` is the requirement's own heading, which hides the plan section of the outer
      // scope; it stands in where the clause is empty.
      const lines = reqs.map(({ clause, section, text }) => `[${clause || section}] ${text}`)
      const data = { section, lines, tag, key }
      const text = plan[section] ?? ''
      // Only an identical block counts as done; one changed line or another revision brings the
      // proposal back. The empty list disappears in `flat()`.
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

const PLAN_SECTION_LABELS: Readonly<Record<PlanSectionKey, string>> = {
  strategy: '4. Quality strategy',
  organization: '5. Organization and responsibilities',
  inspection: '6. Inspection and test',
  documents: '7. Document control and records',
  nonconformance: '8. Nonconformance',
}
