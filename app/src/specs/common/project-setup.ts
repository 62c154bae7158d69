// What a specification can set up in a project: the project's rules and its quality plan.
import type { ProjectSettings } from '../../database.ts'
import type { PlanSectionKey } from './text/categories.ts'

export interface PlanToSetUp extends Partial<Record<PlanSectionKey | 'codes', string>> {
  targets?: Record<string, string | number | undefined>
  roleReqs?: { role: string; cert: string }[]
  /** The project's QC manager. */
  approvedBy?: string
}

export interface ProjectToSetUp {
  settings: ProjectSettings
  plan?: PlanToSetUp
}
