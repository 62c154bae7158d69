// E-mails that were read join the thread of the record that they name. Those that name none, or several alike,
// wait for the user to say where they belong.
import { untilTaken } from '../../intake/window/take-files.ts'
import { plural } from '../../kernel/common/text.ts'
import { db, proj } from '../../kernel/window/database.ts'
import { commit } from '../../kernel/window/screen.ts'
import { showFailure, toast } from '../../page/toast.ts'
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

/** With a `key` all of them join that thread. */
export function takeMails(entries: readonly Entry[], key?: string): void {
  const failed = entries.filter(entry => !entry.ok)
  if (failed.length > 0)
    showFailure(`Couldn't read ${failed.map(({ source, error }) => `${source} (${error})`).join(', ')}`)

  const find = recordFinder(key ? [] : owners())
  let filed = 0
  let known = 0
  for (const entry of entries) {
    if (!entry.ok) continue
    const earlier = [...db.mail, ...waiting.map(({ mail }) => mail)]
    if (earlier.some(mail => isSameMail(mail, entry))) {
      known++
      continue
    }
    const named = key ? [key] : namedBy(entry, find)
    if (named.length === 1) {
      fileMail(entry, named[0]!)
      filed++
    } else waiting.push({ mail: entry, named })
  }
  if (filed > 0) commit()
  if (filed > 0 && key) showLatest(key)
  const said = [
    filed > 0 && plural(filed, 'email added to its thread', 'emails added to their threads'),
    known > 0 && `${plural(known, 'email')} already loaded — skipped`,
  ]
  if (filed + known > 0) toast(said.filter(Boolean).join(' · '))
  void askForOthers()
}

/** The NCR that a letter names may have been dropped with it, and be in its review still. */
async function askForOthers(): Promise<void> {
  await untilTaken()
  const find = recordFinder(owners())
  const named = waiting.flatMap(entry => {
    const [key, other] = namedBy(entry.mail, find)
    return key && !other ? [{ entry, key }] : []
  })
  for (const { entry, key } of named) {
    waiting.splice(waiting.indexOf(entry), 1)
    fileMail(entry.mail, key)
  }
  if (named.length > 0) {
    commit()
    toast(plural(named.length, 'email added to its thread', 'emails added to their threads'))
  }
  askWhere()
}

/**
 * Keys of the threads. Each project has its NCR-001: an answer to what we wrote belongs to that one, any other e-mail to
 * that of the open project. One with a longer number than all others is meant.
 */
function namedBy({ subject, text }: Message, find: (texts: readonly string[]) => Owner[]): string[] {
  const hits = find([subject, newPart(text), text])
  const answered = hits.filter(({ key }) => hasWritten(key, bareSubject(subject)))
  const own = hits.filter(({ record }) => record.projectId === proj().id)
  const found = answered.length === 1 ? answered : own.length > 0 ? own : hits
  const [first, second] = found
  return (first && second && first.ref.length > second.ref.length ? [first] : found).map(({ key }) => key)
}
