/*
 * Builds one draft in memory, checks its raw headers and line breaks, then has PostalMime read it
 * back, so that both the written form and its meaning are covered. File names are tried apart from
 * it.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import PostalMime from 'postal-mime'
import { buildEml, mailName } from './eml.ts'

test('a draft is an unsent e-mail that mail programs read as it was written', async () => {
  const body = 'Hello,\n\nfür Sie — 10 °C.\n'
  const files = [{ name: 'ITP Rev 0.pdf', bytes: Buffer.alloc(100, 7) }]
  // The line break before "Bcc:" must become a space, or the recipient's text would start a header
  // of its own.
  const text = buildEml('ann@client.example\r\nBcc: all@client.example', '', 'Approval — ITP', body, files)
  assert.match(
    text,
    /^To: ann@client\.example Bcc: all@client\.example\r\nSubject: =\?utf-8\?B\?[\w+/=]+\?=\r\nX-Unsent: 1\r\n/,
  )
  assert.ok(text.split('\r\n').every(line => line.length < 200 && !line.includes('\n')))

  const { subject, text: read, attachments } = await PostalMime.parse(text)
  assert.deepEqual([subject, read?.trim()], ['Approval — ITP', body.trim()])
  assert.deepEqual(
    attachments.map(({ filename, mimeType, content }) => [filename, mimeType, (content as ArrayBuffer).byteLength]),
    [['ITP Rev 0.pdf', 'application/pdf', 100]],
  )
  assert.equal(mailName('Spool 12 – photo.jpg'), 'Spool 12 _ photo.jpg')
  assert.equal(mailName('Prüfbericht Šiauliai.pdf'), 'Prufbericht Siauliai.pdf')
  // The extension takes 5 of the 20 characters, so 15 letters stay.
  assert.equal(mailName(`${'a'.repeat(200)}.docx`, 20), `${'a'.repeat(15)}.docx`)
})
