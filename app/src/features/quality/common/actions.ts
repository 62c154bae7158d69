// The rules of improvement actions: when one is closed, overdue, or found without effect.
import { validDate } from '../../../base/kernel/common/days.ts'
import type { Day } from '../../../base/kernel/common/records.ts'
import type { ActionRecord } from './records.ts'

export const FINDING_TYPES = ['Major NC', 'Minor NC', 'Observation', 'Opportunity for improvement']

/** What an action holds that nobody has written into yet. */
export const BLANK_ACTION = {
  sourceRef: '',
  findingType: '',
  requirement: '',
  rootCause: '',
  action: '',
  status: 'Open',
  closedDate: '',
  effective: '',
  evidence: '',
} as const

export const isClosed = ({ status }: Pick<ActionRecord, 'status'>): boolean =>
  status === 'Closed' || status === 'Verified'

export const isOverdue = (action: Pick<ActionRecord, 'status' | 'due'>, day: Day): boolean =>
  !isClosed(action) && validDate(action.due) && action.due < day

/** What follows from what was typed; true when an action without effect was opened again. */
export function settleAction(values: Pick<ActionRecord, 'status' | 'closedDate' | 'effective'>, day: Day): boolean {
  if (!isClosed(values)) return false
  if (!validDate(values.closedDate)) values.closedDate = day
  if (values.status === 'Verified') values.effective ||= 'Yes'
  if (values.effective !== 'No') return false
  Object.assign(values, { status: 'Open', closedDate: '' })
  return true
}
