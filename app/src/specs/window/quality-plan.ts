// What the screens of specifications and codes use of the project's quality plan.
import { proj } from '../../kernel/window/database.ts'
import type { ProjectToSetUp } from '../common/project-setup.ts'

export const toSetUp = (): ProjectToSetUp => proj()

export const approver = (): string => toSetUp().plan?.approvedBy ?? ''
