// NCRs that were read from documents: one whose number is known completes or updates that NCR, any other is new.
import { validDate } from '../../../base/kernel/common/days.ts'
import { ofProject } from '../../../base/kernel/common/groups.ts'
import type { Day } from '../../../base/kernel/common/records.ts'
import { nextRef } from '../../../base/kernel/common/references.ts'
import { nameKey } from '../../../base/kernel/common/text.ts'
import { type NcrRecord, newNcr } from './ncrs.ts'

/** As the reviewer left it; a value that is not known is empty. */
export type ReadNcr = Omit<Partial<NcrRecord>, 'status'> & { status: NcrRecord['status'] | ''; isReopened?: boolean }

interface ReadNcrs {
  projectId: string
  today: Day
  newId: () => string
  /** The day to close an NCR that names none. */
  dueFrom: (date: Day) => Day
}

/** Changes the list. What a form leaves open never empties, reopens or moves an NCR that is stored. */
export function takeReadNcrs(
  read: readonly ReadNcr[],
  ncrs: NcrRecord[],
  { projectId, today, newId, dueFrom }: ReadNcrs,
): { added: NcrRecord[]; updated: NcrRecord[] } {
  const added: NcrRecord[] = []
  const updated: NcrRecord[] = []
  for (const { ref = '', isReopened = false, ...values } of read) {
    const own = ofProject(ncrs, projectId)
    const known = ref.trim() ? own.find(ncr => nameKey(ncr.ref) === nameKey(ref)) : undefined
    const days = ['date', 'due', 'closedDate'] as const
    const given = Object.fromEntries(
      Object.entries(values).filter(([key, value]) => value && (!days.includes(key as never) || validDate(value))),
    ) as Partial<NcrRecord>
    if (given.status !== 'Closed') delete given.closedDate
    if (known) {
      // An older copy may come later: only one that says so opens a closed NCR again.
      if (known.status === 'Closed' ? !isReopened : given.status === 'Open') delete given.status
      Object.assign(known, given)
      if (known.status !== 'Closed') known.closedDate = ''
      if (known.status === 'Closed' && !validDate(known.closedDate)) known.closedDate = today
      if (!added.includes(known) && !updated.includes(known)) updated.push(known)
      continue
    }
    const { date = today, status = 'Open' } = given
    const ncr = newNcr({
      id: newId(),
      projectId,
      ref: ref.trim() || nextRef('NCR', own),
      due: dueFrom(date),
      closedDate: status === 'Closed' ? today : '',
      ...given,
      date,
    })
    ncrs.push(ncr)
    added.push(ncr)
  }
  return { added, updated }
}
