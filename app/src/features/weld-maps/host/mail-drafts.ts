// Writes an unsent e-mail as a file that the user's mail program opens, and keeps what the next one begins with.
import { existsSync, mkdirSync } from 'node:fs'
import { join } from 'node:path'
import type { Handlers } from '../../../base/desktop/common/bridge.ts'
import { asJson, readJson, writeWhole } from '../../../base/kernel/host/files.ts'
import { base64, encoded, oneLine } from '../../mail/host/eml.ts'
import type { BuilderChannels, BuilderPrefs, Letter } from '../common/channels.ts'
import type { BuilderHost } from './builder.ts'

type MailChannels = Pick<BuilderChannels, 'wm:prefs:get' | 'wm:prefs:set' | 'wm:mail:draft'>

export function mailHandlers({
  folder: own,
  desktop,
}: Pick<BuilderHost, 'folder' | 'desktop'>): Handlers<MailChannels> {
  const file = join(own, 'prefs.json')

  function prefs(): BuilderPrefs {
    try {
      // `Object` turns a stored `null` into an empty object, so the spread in `wm:prefs:set` and
      // the callers get an object. A file that cannot be read or parsed ends in the `catch` and
      // counts as no preferences.
      return Object(readJson(file)) as BuilderPrefs
    } catch {
      return {}
    }
  }

  return {
    'wm:prefs:get': prefs,
    'wm:prefs:set'(change) {
      // Merges the top level only: a preference that `change` does not name keeps its value.
      const next = { ...prefs(), ...change }
      mkdirSync(own, { recursive: true })
      writeWhole(file, asJson(next))
      return next
    },
    'wm:mail:draft'(letter) {
      // A package folder that has since been moved or deleted is not created again; the draft then
      // goes to `mail` in the builder's own folder.
      const folder = letter.folder && existsSync(letter.folder) ? letter.folder : join(own, 'mail')
      mkdirSync(folder, { recursive: true })
      // A run of other signs becomes one underscore, letters with accents included, since `\w`
      // knows ASCII only. Two letters with the same subject and folder get the same file name.
      const eml = join(folder, `${letter.subject.replace(/[^\w.\- ()]+/g, '_').slice(0, 80)}.eml`)
      writeWhole(eml, draftOf(letter))
      if (!process.env.WM_NO_OPEN) desktop.open(eml)
      return { eml }
    },
  }
}

/**
 * The first empty entry is the blank line that ends the headers, and the last one closes the body
 * with a line break. `X-Unsent` asks the mail program to open the file as a draft to be sent.
 */
const draftOf = ({ to, subject, body }: Letter): string =>
  [
    `To: ${oneLine(to)}`,
    `Subject: ${encoded(subject)}`,
    'X-Unsent: 1',
    'MIME-Version: 1.0',
    'Content-Type: text/plain; charset=utf-8',
    'Content-Transfer-Encoding: base64',
    '',
    ...base64(Buffer.from(body)),
    '',
  ].join('\r\n')
