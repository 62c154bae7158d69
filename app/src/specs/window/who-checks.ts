// Whose name a check stands under.
import { myName } from '../../quality/window/user.ts'
import { approver } from './quality-plan.ts'

export const whoChecks = (): string => myName() || approver()
