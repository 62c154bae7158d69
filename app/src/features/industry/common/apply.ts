/*
 * Merges a template into a project in place: lists keep their own rows and gain the missing ones,
 * while single values are overwritten. An unknown key changes nothing.
 */
import type { Project } from '../../../base/kernel/common/records.ts'
import type { LineClassRow } from '../../welding/common/records.ts'
import { INDUSTRY } from './templates.ts'

/** Adds the rules that the project lacks, and sets the few values that a template is there to set. */
export function applyIndustry(project: Project, key: string): void {
  const template = INDUSTRY[key]
  if (!template) return
  const { settings } = project
  Object.assign(settings, template.rules)

  // Compared in capitals, so a project's "normal" at 20% keeps out the template's "NORMAL" at 5%.
  const name = ({ lineClass }: LineClassRow) => lineClass.toUpperCase()
  settings.lineClasses = withMissing(settings.lineClasses, template.lineClasses, name)
  settings.heatRules = withMissing(settings.heatRules, template.heatRules, ({ label }) => label)

  const { mode = 'warn', rules = [] } = settings.signAuth ?? {}
  const signing = template.signing.map(([kind, cert]) => ({ kind, cert }))
  settings.signAuth = { mode, rules: withMissing(rules, signing, ({ kind, cert }) => `${kind}|${cert}`) }

  // Pipeline settings that the template does not name survive.
  if (template.pipeline) settings.pipeline = { ...settings.pipeline, ...template.pipeline }
  if (template.testCode) settings.testCode = template.testCode
  project.industry = key
}

function withMissing<Row extends object>(
  own: readonly Row[] = [],
  offered: readonly Row[],
  name: (row: Row) => string | undefined,
): Row[] {
  // Own rows come first and stay the same objects; added rows are copies, so later edits do not
  // reach the template.
  const present = new Set(own.map(name))
  return [...own, ...offered.filter(row => !present.has(name(row))).map(row => ({ ...row }))]
}
