// What support corrected in the data that a ticket was sent with, for a team that has worked on since.
import { diff, diffRecord, type Patch, type Rec, type State } from '../../../base/kernel/common/changes.ts'

/** Who is on the team is no matter of the data. */
const LEFT_ALONE = ['$', 'members']

/** The corrections of records that nobody has changed meanwhile, and how many others there are. */
export function corrections(sent: State, fixed: State, now: State): { changes: Patch[]; overtaken: number } {
  const all = diff(sent, fixed).filter(({ c }) => !LEFT_ALONE.includes(c))
  const changes = all.filter(({ c, id, add }) => {
    const present = find(now, c, id)
    if (add) return !present
    return present !== undefined && !diffRecord(c, find(sent, c, id), present)
  })
  return { changes, overtaken: all.length - changes.length }
}

const find = (state: State, list: string, id: string): Rec | undefined =>
  ((state[list] ?? []) as Rec[]).find(record => record.id === id)
