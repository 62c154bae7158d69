// The rules of the client interface log: when an item is late, and how items are numbered.
import { validDate } from '../../../base/kernel/common/days.ts'
import type { Day } from '../../../base/kernel/common/records.ts'
import { nextRef } from '../../../base/kernel/common/references.ts'
import type { ClientItemRecord } from './records.ts'

export const isLateAnswer = ({ status, responded, due }: ClientItemRecord, day: Day): boolean =>
  status !== 'Closed' && !validDate(responded) && validDate(due) && due < day

export const isComplaint = ({ type }: Pick<ClientItemRecord, 'type'>): boolean => /complaint/i.test(type)

/** Who raised an item that does not say so. */
export const originOf = ({ origin, type }: Pick<ClientItemRecord, 'origin' | 'type'>): 'Client' | 'Us' =>
  origin || (/submittal|witness/i.test(type) ? 'Us' : 'Client')

const isRfi = ({ ref }: { ref: string }): boolean => /^rfi/i.test(ref)

/** RFIs have numbers of their own. */
export const nextClientRef = (items: readonly ClientItemRecord[], kind: 'CI' | 'RFI'): string =>
  nextRef(
    kind,
    items.filter(item => isRfi(item) === (kind === 'RFI')),
  )

/** An answered item is closed; a meeting is not over with its first answer. */
export function settleItem(values: Pick<ClientItemRecord, 'responded' | 'status' | 'type'>): void {
  if (validDate(values.responded) && !/meeting/i.test(values.type)) values.status = 'Closed'
}
