// Whose name a check stands under.
import { approver } from './quality-plan.ts'

export const whoChecks = (): string => approver()
