import assert from 'node:assert/strict'
import { mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { test } from 'node:test'
import { outlookMessage } from '../testing/outlook-message.ts'
import { keptAttachments } from './kept-attachments.ts'
import { storeEmail } from './store-email.ts'
import { filesInWinmail } from './winmail.ts'

async function stored(name: string, content: string | Uint8Array) {
  const documents = mkdtempSync(join(tmpdir(), 'tolvex-mail-'))
  try {
    const file = join(documents, 'given')
    writeFileSync(file, content)
    return {
      ...(await storeEmail(documents, file, name)),
      written: readdirSync(join(documents, 'mail'), { recursive: true }),
    }
  } finally {
    rmSync(documents, { recursive: true, force: true })
  }
}

const eml = (lines: string[]) => lines.join('\r\n')
const base64 = (bytes: Uint8Array | string) => Buffer.from(bytes).toString('base64')

test('an e-mail is filed with the attachments that count', async () => {
  const part = (headers: string[], content: string) => [
    '--b',
    ...headers,
    'Content-Transfer-Encoding: base64',
    '',
    content,
  ]
  const picture = base64(Buffer.alloc(20_000, 1))
  const mail = await stored(
    'answer.eml',
    eml([
      'From: "Ann Lee" <Ann@client.example>',
      'To: QC <qc@firm.example>, team: a@x.example, b@x.example;',
      'Subject: =?iso-8859-1?Q?Schwei=DFnaht_7?=',
      'Date: Mon, 4 May 2026 10:12:00 +0200',
      'Message-ID: <1@client.example>',
      'Content-Type: multipart/related; boundary=b',
      '',
      ...part(
        ['Content-Type: text/html; charset=windows-1252'],
        base64(
          Buffer.from(
            '<p>Go\xa0ahead&hellip;</p><img src="cid:logo"><img src="http://x.example/spy.gif"><blockquote>On 3 May:<br>Accepted?</blockquote>',
            'latin1',
          ),
        ),
      ),
      ...part(['Content-Type: image/png; name=pasted.png', 'Content-ID: <logo>'], picture),
      ...part(
        ['Content-Type: image/jpeg; name=weld7.jpg', 'Content-ID: <f_k1>', 'Content-Disposition: inline'],
        picture,
      ),
      ...part(['Content-Type: image/png; name=icon.png', 'Content-Disposition: attachment'], base64('small')),
      ...part(['Content-Type: text/html; name=ATT00001.htm', 'Content-Disposition: attachment'], base64('rest')),
      ...part(['Content-Type: text/calendar', 'Content-Disposition: attachment'], base64('BEGIN')),
      ...part(['Content-Type: application/pdf; name="../../=?utf-8?Q?Weld_map_=E2=80=93_rev_B.pdf?="'], base64('map')),
      '--b--',
    ]),
  )
  assert.deepEqual(
    [mail.subject, mail.from, mail.to, mail.date, mail.text],
    [
      'Schweißnaht 7',
      'Ann Lee <Ann@client.example>',
      'QC <qc@firm.example>; a@x.example; b@x.example',
      '2026-05-04T08:12:00.000Z',
      'Go ahead…\n\n> On 3 May:\n> Accepted?',
    ],
  )
  assert.deepEqual(
    mail.attachments.map(({ name }) => name),
    ['weld7.jpg', 'attachment.ics', '../../Weld map – rev B.pdf'],
  )
  assert.match(mail.file, /^mail\/2026-05\/\w+-Schweissnaht 7\.eml$/)
  assert.match(mail.attachments[2]!.stored, /^mail\/2026-05\/\w+-2-[.]{2}_[.]{2}_Weld map _ rev B\.pdf$/)
  assert.equal(mail.written.length, 5)
})

test('Outlook’s messages are read, with what it hides in them', async () => {
  const photo = new Uint8Array(20_000)
  const signed = eml([
    'Content-Type: multipart/signed; boundary=s',
    '',
    '--s',
    'Content-Type: application/pdf; name=W-7.pdf',
    '',
    'a map',
    '--s',
    'Content-Type: application/pkcs7-signature; name=smime.p7s',
    '',
    'x',
    '--s--',
  ])
  const mail = await stored(
    'Saved.eml',
    outlookMessage({
      properties: {
        '0037': 'RE: NCR-014',
        '0C1A': 'QC',
        '0C1F': '/O=FIRM/CN=QC',
        '1000': 'We accept.\r\n',
        '007D': 'Received: here\r\nFrom: "QC"\r\n <qc@firm.example>\r\nMessage-ID: <7@firm.example>\r\n',
        '0039': new Date('2026-05-04T08:12:00Z'),
      },
      recipients: [
        { '0C15': 1, '3001': 'Ann Lee', '39FE': 'ann@client.example' },
        { '0C15': 2, '3001': 'Bo', '3003': '/O=FIRM/CN=BO' },
      ],
      attachments: [
        { properties: { '3707': 'weld7.jpg', '370E': 'image/jpeg', '3712': 'f_k1', '3701': photo } },
        { properties: { '3707': 'pasted.jpg', '370E': 'image/jpeg', '3712': 'f_k2', '7FFE': true, '3701': photo } },
        {
          properties: { '3001': 'Approval NCR-014' },
          mail: { properties: { '0037': 'Approval NCR-014', '1000': 'Approved.' } },
        },
        { properties: { '3707': 'smime.p7m', '370E': 'multipart/signed', '3701': Buffer.from(signed) } },
      ],
    }),
  )
  assert.deepEqual(
    [mail.subject, mail.from, mail.to, mail.cc, mail.date, mail.messageId, mail.text],
    [
      'RE: NCR-014',
      'QC <qc@firm.example>',
      'Ann Lee <ann@client.example>',
      'Bo',
      '2026-05-04T08:12:00.000Z',
      '<7@firm.example>',
      'We accept.',
    ],
  )
  assert.deepEqual(
    mail.attachments.map(({ name }) => name),
    ['weld7.jpg', 'Approval NCR-014.msg', 'W-7.pdf'],
  )
  assert.match(mail.file, /\.msg$/)

  // "Шов 7" as a Russian Outlook of 2002 wrote it.
  const old = outlookMessage({ isOld: true, properties: { '0037': '\xd8\xee\xe2 7', '3FF1': 1049 } })
  assert.equal((await stored('old.msg', old)).subject, 'Шов 7')
})

test('a file that is no e-mail is refused, and an encrypted one says so', async () => {
  await assert.rejects(stored('plan.eml', '%PDF-1.7 …'), /holds no e-mail/)
  await assert.rejects(stored('answer.msg', 'From: a@x.example\n\nHello'), /it is damaged/)
  const whole = outlookMessage({ properties: { '0037': 'x'.repeat(9000) } })
  await assert.rejects(stored('cut.msg', whole.subarray(0, 3000)), /it is damaged/)
  const locked = await stored(
    'locked.eml',
    'From: a@x.example\nContent-Type: application/pkcs7-mime; name=smime.p7m\n\nx',
  )
  assert.match(locked.text, /^This e-mail is encrypted/)
  assert.equal(
    (await stored('bare.eml', 'From: a@x.example\n\nHello')).date.slice(0, 10),
    new Date().toISOString().slice(0, 10),
  )
})

test('files packed in winmail.dat come out', () => {
  const record = (kind: number, data: string) => {
    const head = Buffer.alloc(9)
    head.writeUInt8(2, 0)
    head.writeUInt32LE(kind, 1)
    head.writeUInt32LE(data.length, 5)
    return [head, Buffer.from(data), Buffer.alloc(2)]
  }
  const packed = Buffer.concat([
    Buffer.from('789f3e220100', 'hex'),
    ...record(0x69002, 'x'),
    ...record(0x18010, 'weld 7.pdf\0'),
    ...record(0x6800f, 'a map'),
  ])
  const winmail = { name: 'winmail.dat', type: 'application/ms-tnef', inline: false, bytes: packed }
  assert.deepEqual(
    keptAttachments([winmail]).map(({ name, bytes }) => [name, Buffer.from(bytes).toString()]),
    [['weld 7.pdf', 'a map']],
  )
  assert.deepEqual(filesInWinmail(packed.subarray(0, 40)).length, 0, 'cut off')
})
