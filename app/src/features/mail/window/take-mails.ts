// E-mails that were read join the thread of the record that they name. Those that name none, or several alike,
// wait for the user to say where they belong.

import { namesProject } from '../../../base/kernel/common/references.ts'
import { plural } from '../../../base/kernel/common/text.ts'
import { db, proj } from '../../../base/kernel/window/database.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { showFailure, toast } from '../../../base/page/toast.ts'
import { untilTaken } from '../../intake/window/take-files.ts'
import type { ReadEntry } from '../common/channels.ts'
import { isSameMail } from '../common/messages.ts'
import { newPart } from '../common/new-part.ts'
import type { Message } from '../common/records.ts'
import { bareSubject, recordFinder } from '../common/references.ts'
import { askWhere, waiting } from './ask-where.ts'
import { fileMail, type Incoming } from './file-mail.ts'
import { showLatest } from './thread-block.ts'
import { hasWritten, type Owner, owners } from './threads.ts'

export type Entry = ({ ok: true } & Incoming) | Extract<ReadEntry, { ok: false }>

/**
 * With a `key` all of them join that thread; `isInView`: it is only the one that is open meanwhile, so that e-mails
 * whose subject names another record go there.
 */
export function takeMails(entries: readonly Entry[], key?: string, isInView = false): void {
  const failed = entries.filter(entry => !entry.ok)
  if (failed.length > 0)
    showFailure(`Couldn't read ${failed.map(({ source, error }) => `${source} (${error})`).join(', ')}`)

  let filed = 0
  let known = 0
  for (const mail of entries) {
    if (!mail.ok) continue
    const earlier = [...db.mail, ...waiting.map(entry => entry.mail)]
    if (earlier.some(one => isSameMail(one, mail))) known++
    else if (key && !(isInView && isOfOther(mail.subject, key))) {
      fileMail(mail, key)
      filed++
    } else waiting.push({ mail, named: [] })
  }
  tell(filed + fileNamed(), known)
  if (filed > 0 && key) showLatest(key)
  void askForOthers()
}

function isOfOther(subject: string, key: string): boolean {
  const named = recordFinder(owners())([subject])
  return !named.some(owner => owner.key === key) && (named.length > 0 || RECORD.test(subject))
}

/** Also one that has no thread, such as an inspection request. */
const RECORD = /(?<![a-z0-9])(?:IR|RFI|TQ|NCR|CI|ITP|CAR|AUD)[ -]*(?:no\b\.? *)?\d+/i

/** The NCR that a letter names may have been dropped with it, and be in its review still. */
async function askForOthers(): Promise<void> {
  await untilTaken()
  tell(fileNamed())
  askWhere()
}

/** Of those that wait, each that names one record joins its thread. */
function fileNamed(): number {
  const find = recordFinder(owners())
  for (const entry of waiting) entry.named = namedBy(entry.mail, find)
  const clear = waiting.filter(({ named }) => named.length === 1)
  for (const entry of clear) {
    waiting.splice(waiting.indexOf(entry), 1)
    fileMail(entry.mail, entry.named[0]!)
  }
  return clear.length
}

function tell(filed: number, known = 0): void {
  if (filed > 0) commit()
  const said = [
    filed > 0 && plural(filed, 'email added to its thread', 'emails added to their threads'),
    known > 0 && `${plural(known, 'email')} already loaded — skipped`,
  ].filter(Boolean)
  if (said.length > 0) toast(said.join(' · '))
}

/**
 * Keys of the threads. Each project has its NCR-001: an answer to what we wrote belongs to that one, an e-mail whose
 * subject names a project to that of this project, any other to that of the open one. One with a longer number than all
 * others is meant.
 */
function namedBy({ subject, text }: Message, find: (texts: readonly string[]) => Owner[]): string[] {
  const hits = find([subject, newPart(text), text])
  const answered = hits.filter(({ key }) => hasWritten(key, bareSubject(subject)))
  const projectOf = ({ record }: Owner) => db.projects.find(({ id }) => id === record.projectId)
  const found = [
    answered.length === 1 ? answered : [],
    hits.filter(hit => namesProject(subject, projectOf(hit)?.name ?? '')),
    hits.filter(({ record }) => record.projectId === proj().id),
    hits,
  ].find(({ length }) => length > 0)
  const [first, second] = found ?? []
  return (first && second && first.ref.length > second.ref.length ? [first] : (found ?? [])).map(({ key }) => key)
}
