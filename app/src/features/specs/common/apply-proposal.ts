// Makes one proposed change in the project.

import { isUnset, lineClassRow, sameJointRule } from './nde-proposals.ts'
import { withPlanBlock } from './plan-block.ts'
import type { ProjectToSetUp } from './project-setup.ts'
import type { Change } from './proposal.ts'

/**
 * Writes into the given project itself. The missing plan, targets and lists are created before the
 * switch, because the cases push and assign without checking.
 */
export function applyProposal(project: ProjectToSetUp, change: Change): void {
  const { settings } = project
  project.plan ??= {}
  const { plan } = project
  plan.targets ??= {}
  plan.roleReqs ??= []
  settings.lineClasses ??= []
  switch (change.kind) {
    case 'codes':
      plan.codes = [plan.codes?.trim() ?? '', ...change.data].filter(Boolean).join('\n')
      break
    case 'nde-new':
    case 'nde': {
      // The class name stays out of the rule, so an existing row "w1" keeps its spelling when the
      // change says "W1".
      const { lineClass, ...rule } = change.data
      const row = lineClassRow(project, lineClass)
      // That of a class from the weld log asks for what is given here.
      const source = { description: 'From client spec' }
      // Arguments are evaluated before the assignment, so isUnset still sees the row without its
      // new percentage. Where it is false, nothing is merged and the old description stays.
      if (row) Object.assign(row, rule, isUnset(row) && source)
      else settings.lineClasses.push({ ...change.data, ...source })
      break
    }
    case 'nde-joint': {
      settings.jointRules ??= []
      const { jointType, lineClass } = change.data
      const at = settings.jointRules.findIndex(sameJointRule(jointType, lineClass))
      // With no match, at is -1 and the splice starts at the end, where it removes nothing and
      // appends.
      settings.jointRules.splice(at < 0 ? settings.jointRules.length : at, 1, { ...change.data })
      break
    }
    case 'continuity':
      settings.continuityMonths = change.data
      break
    case 'repair':
      settings.repairAlertPct = change.data
      plan.targets.repairRate = change.data
      // The alert on the last welds of each welder.
      if (settings.perf) settings.perf.alertPct = change.data
      break
    case 'findingDays':
      plan.targets.findingCloseDays = change.data
      break
    case 'cert':
      plan.roleReqs.push({ ...change.data })
      break
    case 'plan':
      plan[change.key] = withPlanBlock(plan[change.key] ?? '', change.data)
  }
}
