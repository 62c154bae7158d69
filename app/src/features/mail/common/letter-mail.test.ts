/*
 * Sends two letters through parseLetter and asMail and checks the messages that come out. The
 * transmittal is read from a fixture together with its printed layout; the other is a few lines of
 * text without a stored file or a date of its own.
 */
import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { parseLetter } from '../../../papers/readers/correspondence/letter.ts'
import { printed } from '../../../papers/readers/testing/printed-page.ts'
import { asMail } from './letter-mail.ts'

test('a transmittal becomes a message that lists its documents', () => {
  const text = readFileSync(
    join(import.meta.dirname, '../../../papers/readers/fixtures/letter/transmittal.txt'),
    'utf8',
  )
  const mail = asMail(parseLetter(text, { layout: printed(text) }), {
    file: 'TR-003.pdf',
    stored: 'inbox/a1-TR-003.pdf',
  })
  // Compared strictly and as a whole, so a field added to the message must be added here too.
  assert.deepEqual(mail, {
    ok: true,
    source: 'TR-003.pdf',
    date: '2026-07-29T12:00:00',
    from: 'P. Sandoval',
    to: 'Redwood Refining',
    cc: '',
    subject: 'Transmittal TR-003 — For approval',
    text: `Please return one signed copy.

Documents:
- ABC-ISO-101 Rev 2 — Cooling water, unit 4
- ABC-ISO-102 Rev 0 — Cooling water, unit 5`,
    attachments: [],
    file: 'inbox/a1-TR-003.pdf',
    messageId: 'doc:inbox/a1-TR-003.pdf',
    docKind: 'Transmittal',
    docRef: 'TR-003',
  })
  // This subject lacks the letter's number, so it is put behind in brackets. The transmittal's
  // already holds TR-003 and stays as it is.
  const numbered = parseLetter('Our Ref: LTR-0042\nYour ref: JR/7\nSubject: Pipe supports\nReply by: 5 August 2026')
  const { subject, text: message, date } = asMail(numbered, { file: 'letter.txt' })
  assert.deepEqual([subject, date], ['Pipe supports [LTR-0042]', ''])
  assert.equal(message, 'Reply by: 5 August 2026\n\nReply by 2026-08-05\nYour ref: JR/7')
})
