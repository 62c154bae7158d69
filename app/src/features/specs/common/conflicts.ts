// Where the project's rules are less strict than a client's specification.
import type { Severity } from '../../../base/kernel/common/records.ts'
import { continuityMonths } from '../../welding/common/continuity.ts'
import { repairLimit } from '../../welding/common/lot-checks.ts'
import { lineClassExtents } from './applicable-extents.ts'
import { effectivePct } from './nde-proposals.ts'
import type { ProjectToSetUp } from './project-setup.ts'
import type { ReadSpec } from './proposal.ts'
import { missingCertificates } from './proposals.ts'
import { specKey } from './spec-tag.ts'

/**
 * Holds the project's settings against one client specification and returns a message for each
 * point where the project is looser. Extents of NDE by line class come first, then welder
 * continuity, the repair rate and certificates absent from the plan. An empty list means that none
 * of these checks found a difference.
 */
interface Conflict {
  severity: Severity
  message: string
}

export function conflicts(spec: ReadSpec, project: ProjectToSetUp): Conflict[] {
  const { values } = spec
  const { plan = {} } = project
  const tag = specKey(spec)
  const found: Conflict[] = []
  for (const { lineClass, pct, method, clause } of lineClassExtents(values.nde)) {
    const now = effectivePct(project, lineClass)
    const isNow = `${now.pct}%${now.isDefault ? ' (project default)' : ''}`
    const message = `NDE for line class ${lineClass} is ${isNow} but client spec ${tag} §${clause} requires ${pct}% ${method}`
    // Equal percentages are no conflict: 10% against 10% passes, 5% against 10% is reported.
    if (now.pct < pct) found.push({ severity: 'high', message })
  }
  const { continuityMonths: months, repairLimit: allowed } = values
  const current = continuityMonths(project)
  // A longer interval is the looser one, so 6 months against a specified 3 is reported. A
  // specification that names no months is skipped.
  if (months && current > months) {
    const message = `Welder continuity is set to ${current} months but client spec ${tag} requires requalification after ${months} months`
    found.push({ severity: 'high', message })
  }
  const limit = repairLimit(project)
  // Compared with undefined because a specified limit of 0% is a real one and must be checked.
  if (allowed !== undefined && limit > allowed) {
    const message = `Repair-rate alert is ${limit}% but client spec ${tag} sets ${allowed}%`
    found.push({ severity: 'medium', message })
  }
  for (const { role, cert } of missingCertificates(values, plan)) {
    const message = `Client spec ${tag} requires ${cert} for ${role}; it is not in the plan's competence requirements`
    found.push({ severity: 'medium', message })
  }
  return found
}
