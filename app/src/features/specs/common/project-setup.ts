// What a specification can set up in a project: the project's rules and its quality plan.
import type { Project } from '../../../base/kernel/common/records.ts'

export type ProjectToSetUp = Pick<Project, 'settings' | 'plan'>
