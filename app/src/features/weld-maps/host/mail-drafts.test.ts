/*
 * Drives the mail handlers through real files in a temporary folder, with a desktop that merely
 * records what it is told to open. The one test first saves preferences in two steps and then
 * writes two drafts, one whose folder is missing and one whose folder exists. It fails if
 * `WM_NO_OPEN` is set, because then nothing is opened.
 */
import assert from 'node:assert/strict'
import { mkdtempSync, readFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import test from 'node:test'
import type { Desktop } from '../../../base/desktop/desktop.ts'
import { mailHandlers } from './mail-drafts.ts'

test('an unsent e-mail lies beside its package, and opens in the mail program', async () => {
  // This inner folder does not exist yet, so the handlers have to cope with its absence and create
  // it.
  const folder = join(mkdtempSync(join(tmpdir(), 'mail-')), 'Tolvex Weld Map')
  const opened: string[] = []
  const desktop = { open: (target: string) => void opened.push(target) } as Desktop
  const handlers = mailHandlers({ folder, desktop })
  assert.deepEqual(await handlers['wm:prefs:get'](), {})
  await handlers['wm:prefs:set']({ reviewLink: 'https://survey.example' })
  assert.deepEqual(await handlers['wm:prefs:set']({ signature: 'Jo' }), {
    reviewLink: 'https://survey.example',
    signature: 'Jo',
  })

  const letter = {
    to: 'a@client.example\r\nBcc: b@other.example',
    subject: 'How did we do? — Unit 5',
    body: 'Grüße\nJo',
  }
  const { eml } = await handlers['wm:mail:draft']({ ...letter, folder: join(folder, 'gone') })
  assert.equal(eml, join(folder, 'mail', 'How did we do_ _ Unit 5.eml'))
  assert.deepEqual(opened, [eml])
  const lines = readFileSync(eml, 'utf8').split('\r\n')
  // The line break within the address has become a space, so `Bcc:` stays part of the `To` line
  // and does not start a header of its own.
  assert.equal(lines[0], 'To: a@client.example Bcc: b@other.example')
  assert.equal(lines[1], `Subject: =?utf-8?B?${Buffer.from(letter.subject).toString('base64')}?=`)
  // Six headers and a blank line come first, hence the body begins at index 7.
  assert.equal(Buffer.from(lines.slice(7).join(''), 'base64').toString(), letter.body)
  const beside = mkdtempSync(join(tmpdir(), 'package-'))
  assert.equal(
    (await handlers['wm:mail:draft']({ ...letter, subject: 'Hi', folder: beside })).eml,
    join(beside, 'Hi.eml'),
  )
})
