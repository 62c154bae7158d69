// Who sits at this computer: the name under which changes are logged, and which goes into "by" fields.
import { proj } from '../../../base/kernel/window/database.ts'
import { extendable } from '../../../base/page/extendable.ts'
import { remembered } from '../../../base/page/remembered.ts'

const typed = remembered('tolvex-user', '')

/** The name that the team knows this user by, where data are shared. */
export const teamName = extendable((): string | undefined => undefined)

export const myName = (): string => teamName() ?? typed.get()

export const setMyName = (name: string): void => typed.set(name.trim())

/** Who signs for the quality of the open project: its QC manager, who approved the quality plan. */
export const approver = (): string => proj().plan?.approvedBy ?? ''

/** Whose name a check stands under. */
export const whoChecks = (): string => myName() || approver()
