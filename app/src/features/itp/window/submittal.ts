// The client log's item that follows an issued plan until the client has answered.
import { today } from '../../../base/kernel/common/days.ts'
import { db, mine, proj } from '../../../base/kernel/window/database.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { nextClientRef } from '../../quality/common/client-items.ts'
import type { ClientItemRecord } from '../../quality/common/records.ts'
import type { ItpRecord } from '../common/records.ts'

/**
 * Pushes the new item into the client list and hands the same object back. It starts Open with an
 * empty answer, and its itpId is what closeSubmittals later finds it by.
 */
export function logSubmittal({ id, docNo, rev }: ItpRecord, to: string, due: string): ClientItemRecord {
  const item: ClientItemRecord = {
    id: uid(),
    projectId: proj().id,
    ref: nextClientRef(mine('client'), 'CI'),
    type: 'Submittal',
    origin: 'Us',
    subject: `${docNo} Rev ${rev} ITP for approval`,
    from: to,
    date: today(),
    details: 'Issued from the ITP screen',
    due,
    responded: '',
    response: '',
    status: 'Open',
    itpId: id,
  }
  db.client.push(item)
  return item
}

/** Also those of earlier revisions that the client never answered. */
export function closeSubmittals({ id }: ItpRecord, responded: string, response: string): ClientItemRecord[] {
  // Matches by the plan's id and not by revision. Items already Closed are passed over, so they
  // keep the answer that they got earlier; with none open, nothing changes and the list comes back
  // empty.
  const open = db.client.filter(({ itpId, status }) => itpId === id && status !== 'Closed')
  for (const item of open) Object.assign(item, { responded, response, status: 'Closed' })
  return open
}
