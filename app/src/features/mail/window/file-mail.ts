// Puts an e-mail on the thread of a record, and lets the record know.
import { today } from '../../../base/kernel/common/days.ts'
import { db, proj } from '../../../base/kernel/window/database.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { addressIn } from '../common/messages.ts'
import type { MailRecord, Message } from '../common/records.ts'
import { isOwnAddress } from './own-addresses.ts'
import { mayChange, ownerBy } from './threads.ts'

/** A letter that was read from a document tells its kind and number as well. */
export interface Incoming extends Message {
  docKind?: string
  docRef?: string
}

/** The caller commits. */
export function fileMail(mail: Incoming, key: string): void {
  const { date, from, to, cc, subject, text, attachments, file, messageId = '', isAuto } = mail
  const record: MailRecord = {
    id: uid(),
    projectId: '',
    recKey: '',
    dir: isOwnAddress(addressIn(from)) ? 'out' : 'in',
    date: date || new Date().toISOString(),
    from,
    to,
    cc,
    subject,
    text,
    attachments,
    file,
    messageId,
    added: today(),
    ...(isAuto && { isAuto }),
  }
  db.mail.push(record)
  putOn(record, key)
}

export function putOn(mail: MailRecord, key: string): void {
  const owner = ownerBy(key)
  Object.assign(mail, { recKey: key, projectId: owner?.record.projectId ?? proj().id })
  // A role may file e-mails and still not change the record that they are about.
  if (owner && mail.dir === 'in' && !mail.isAuto && mayChange(owner)) owner.kind.received?.(owner.record)
}
