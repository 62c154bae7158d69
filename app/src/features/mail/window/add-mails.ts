// Brings in e-mails and letters: dropped on the window, straight out of the mail program too, or chosen.

import { askHost } from '../../../base/kernel/window/host.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { GONE } from '../../../base/page/bridge.ts'
import { keepFile } from '../../../base/page/files.ts'
import { takeOwnFiles } from '../../intake/window/drop.ts'
import { readFiles } from '../../intake/window/read-files.ts'
import {
  DROPPED_KIND,
  LARGEST_EMAIL,
  type MailFile,
  MOST_AT_ONCE,
  type ReadEntry,
  TOO_LARGE,
} from '../common/channels.ts'
import { takeLetters } from './letters.ts'
import { type Entry, takeMails } from './take-mails.ts'
import { openThread } from './thread-block.ts'

const isMail = ({ name, type }: Pick<File, 'name' | 'type'>): boolean =>
  /\.(?:msg|eml)$/i.test(name) || /ms-outlook|message\/rfc822/i.test(type)

/** Takes the e-mails among dropped files, and answers the others. An open thread gets those that name no other. */
function withoutMails(files: readonly File[]): readonly File[] {
  const mails = files.filter(isMail)
  if (mails.length > 0) void takeDropped(mails, openThread())
  return files.filter(file => !isMail(file))
}

async function takeDropped(files: readonly File[], key?: string): Promise<void> {
  const kept: MailFile[] = []
  const failed: Entry[] = []
  for (const file of files) {
    const source = file.name || 'email.msg'
    const fail = (error: string) => failed.push({ ok: false, source, error })
    if (file.size > LARGEST_EMAIL) fail(TOO_LARGE)
    else
      await keepFile(DROPPED_KIND, file, source).then(
        stored => kept.push({ name: source, stored }),
        // Some mail programs hand over what nobody can read; else the host says what is wrong, such as a full disk.
        ({ message }: Error) => fail(message === GONE ? 'save it as a .msg file and add it instead' : message),
      )
  }
  takeMails([...failed, ...(await readMails(kept))], key, true)
}

/** The host reads so many at a time. */
async function readMails(files: readonly MailFile[]): Promise<ReadEntry[]> {
  const read: ReadEntry[] = []
  for (let at = 0; at < files.length; at += MOST_AT_ONCE)
    read.push(...(await askHost('mail:read', files.slice(at, at + MOST_AT_ONCE))))
  return read
}

async function choose(key?: string): Promise<void> {
  const chosen = await askHost('mail:pick')
  const mails = chosen.filter(file => 'path' in file)
  if (mails.length > 0) takeMails(await readMails(mails), key)
  const letters = chosen.flatMap(file => ('stored' in file ? { file: file.name, stored: file.stored } : []))
  if (letters.length > 0) takeLetters(await readFiles(letters), key)
}

export function installAddMails(): void {
  EXT.actions['mail-add'] = ({ dataset }) => choose(dataset.key)
  takeOwnFiles.extend(next => files => next(withoutMails(files)))
}
