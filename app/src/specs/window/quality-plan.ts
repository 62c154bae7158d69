// Who signs for the quality of the open project.
import { proj } from '../../kernel/window/database.ts'

/** The project's QC manager, who approved its quality plan. */
export const approver = (): string => proj().plan?.approvedBy ?? ''
