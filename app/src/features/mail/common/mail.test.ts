/*
 * Tests how messages are tied to records, how subjects are cleaned and built, how the new part of
 * a reply is cut out, and how automatic replies and double messages are told. The longer lists
 * pass the text or the name of the case as the assertion's message, so a failure says which one
 * broke.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { addressIn, isAutoReply, isSameMail, quoted, waitingOn } from './messages.ts'
import { newPart } from './new-part.ts'
import { bareSubject, outSubject, recordFinder, refPattern } from './references.ts'

test('a record is found by its number, however people write it', () => {
  // Gives undefined when refPattern makes no pattern. The checks against false are strict, so a
  // missing pattern fails them and can't pass for "not found".
  const found = (ref: string, text: string, word = 'NCR') => refPattern({ ref, word })?.test(text)
  // Case, leading zeros and the sign between word and number may differ, and a letter may follow,
  // as in NCR-03A.
  for (const text of [
    'NCR 3',
    'NCR#003',
    'ncr_03',
    'NCR3',
    '(NCR-003)',
    'NCR-0003',
    'NCR-03A',
    'NCR No. 003',
    'NCR Nr. 3',
  ])
    assert.ok(found('NCR-003', text), text)
  for (const text of ['NCR n° 3', 'NCR.003', 'NCR–003', 'NCR no: 3']) assert.ok(found('NCR-003', text), text)
  // A further digit, a letter before the word, another number or the bare 3 must not match.
  for (const text of ['NCR-0031', 'XNCR-003', 'NCR-030', '3']) assert.equal(found('NCR-003', text), false, text)
  // Zeros are dropped in the last group also when a word stands between.
  assert.ok(found('ITP-DEMO-001', 'ITP DEMO 1'))
  // Without a letter or digit there is nothing to search for.
  assert.equal(refPattern({ ref: ' - ' }), undefined)

  // A number alone stands in every other mail.
  assert.equal(found('7', 'Meeting on 7 July'), false)
  // A record numbered just 7 is found when brackets enclose the number or its word stands before
  // it.
  for (const text of ['[7] weld repair', 'NCR No. 7', 'ncr-007']) assert.ok(found('7', text), text)
  // "weld 7" doesn't name the record, so [7] is added although the subject has a 7 in it.
  assert.equal(outSubject({ ref: '7', word: 'NCR' }, 'Re: weld 7', true), 'RE: [7] weld 7')
})

test('the subject names the record before the text does, and the longest number wins', () => {
  // The "-" has no usable number, and the finder must work in spite of it.
  const owners = ['001', 'NCR-002', 'RFI-004', 'ITP-ABCD-001', '-'].map(ref => ({ ref }))
  const find = recordFinder(owners)
  const named = (...texts: string[]) => find(texts).map(({ ref }) => ref)
  // The texts are searched in order and the first that names a record decides, so the NCR in the
  // second is not returned.
  assert.deepEqual(named('RE: RFI 4', 'see NCR-002'), ['RFI-004'])
  // Two records named in one text both come back, the longer number first.
  assert.deepEqual(named('Approval', 'ITP-ABCD-001 and [001]'), ['ITP-ABCD-001', '001'])
  assert.deepEqual(named('Approval', 'no number', 'older: NCR-2'), ['NCR-002'])
  assert.deepEqual(named('Approval'), [])
})

test('subjects lose what mail programs and companies put before them, and get the number back', () => {
  // Marks such as [EXTERNAL] and reply prefixes go in whatever order they are stacked, but
  // brackets that hold a record's number stay. "Repair" begins with Re and is kept, as no colon
  // follows.
  for (const [subject, bare] of [
    ['[EXTERNAL] AW: WG: crack at weld 7', 'crack at weld 7'],
    ['RE: Fw: cracked weld 7', 'cracked weld 7'],
    ['答复: [EXT] Re[2]: 焊缝', '焊缝'],
    ['Repair of weld 7', 'Repair of weld 7'],
    ['RE: [NCR-004] weld', '[NCR-004] weld'],
  ] as const)
    assert.equal(bareSubject(subject), bare)
  const ncr = { ref: 'NCR-004' }
  // Stacked prefixes shrink to one RE:, and the number goes right behind it.
  assert.equal(outSubject(ncr, 'Re: RE: weld 12 repair', true), 'RE: [NCR-004] weld 12 repair')
  // "NCR 4" already names NCR-004, so no second number is added.
  assert.equal(outSubject(ncr, 'RE: NCR 4 - repair', true), 'RE: NCR 4 - repair')
  // An empty subject leaves the number alone, and without a record nothing at all.
  assert.equal(outSubject(ncr, '', false), '[NCR-004]')
  assert.equal(outSubject(undefined, '', false), '')
})

/**
 * Each entry holds a whole message and the part that newPart must leave of it. Where a quote mark,
 * a line or a head doesn't really begin an older mail, the text comes back unchanged, and so does
 * a message that is nothing but history, so that it never shows up empty.
 */
const NEW_PARTS: Record<string, [text: string, own: string]> = {
  'an answer below the quoted lines': [
    'On 3 May 2026 10:12, QC wrote:\n> Do you accept the repair\n> of weld 7?\n\nYes, with PT after it.',
    'Yes, with PT after it.',
  ],
  'answers between them': ['Hello,\n\n> one\n> two\n\nYes.\n\n> three\n> four\n\nNo.', 'Hello,\n\nYes.\n\nNo.'],
  'a single quoted line stays with its answer': ['> Accepted?\nYes.', '> Accepted?\nYes.'],
  'a warning with a line below it': [
    'This e-mail comes from outside the company.\n_____\nRepair accepted.',
    'This e-mail comes from outside the company.\n_____\nRepair accepted.',
  ],
  'the line above an older mail': [
    'Accepted.\n\n________________\nFrom: QC <qc@firm.example>\nSent: Monday\nTo: Ann',
    'Accepted.',
  ],
  'a German head': [
    'Angenommen.\r\n\r\nVon: QC <qc@firm.example>\r\nGesendet: Montag, 4. Mai 2026 10:12\r\nAn: Ann\r\nBetreff: NCR-014',
    'Angenommen.',
  ],
  'the head of GMX': ['Ja.\n\nGesendet: Montag, 4. Mai 2026\nVon: QC\nAn: Ann\nBetreff: NCR-014\n\nAngenommen?', 'Ja.'],
  'a French head': ['Accepté.\n\nDe : QC\nEnvoyé : lundi 4 mai 2026\nÀ : Ann\nObjet : NCR-014', 'Accepté.'],
  'a separator': ['Oui.\n\n----- Mail original -----\nDe: "QC"\nÀ: "Ann"', 'Oui.'],
  'a long attribution on two lines': [
    'Yes.\n\nOn Mon, 4 May 2026 at 10:12, QC of the Contractor <\nqc@firm.example> wrote:\n\n> Accepted?\n',
    'Yes.',
  ],
  'an attribution in Chinese': ['同意。\n\nQC 于2026年5月4日周一 10:12写道：\n> 可以吗？\n> 谢谢', '同意。'],
  'an attribution above text without marks': ['Yes.\n\nOn 4 May 2026, QC wrote:\n\nAccepted?', 'Yes.'],
  'forwarded without a word': [
    '---------- Forwarded message ---------\nFrom: Ann <ann@client.example>\nSubject: NCR-014\n\nDear QC, we accept.\n\nFrom: QC\nTo: Ann\n\nAccepted?',
    'Dear QC, we accept.',
  ],
  'forwarded by Thunderbird': [
    '-------- Weitergeleitete Nachricht --------\nBetreff: \tNCR-014\nDatum: \tMon, 4 May 2026\nVon: \tAnn\nAn: \tQC\n\nAccepted.',
    'Accepted.',
  ],
  'forwarded by an iPhone': [
    'Begin forwarded message:\n\nFrom: Ann\nDate: 4 May 2026\nTo: QC\n\nAccepted.',
    'Accepted.',
  ],
  'a phone’s signature': ['Go ahead.\n\nSent from my phone\n\n> a\n> b', 'Go ahead.'],
  'text that only begins like a head': ['From: someone\nwith regards', 'From: someone\nwith regards'],
  'nothing but history': [
    'On 3 May 2026, QC wrote:\n> Accepted?\n> Thanks',
    'On 3 May 2026, QC wrote:\n> Accepted?\n> Thanks',
  ],
}

test('a reply shows what is new in it', () => {
  for (const [name, [text, own]] of Object.entries(NEW_PARTS)) assert.equal(newPart(text), own, name)
  // 2 MB of lines that could each begin something. Other programs do not count.
  const before = process.cpuUsage()
  // 24 characters repeated 80,000 times make 400,000 lines. A search that ran on to the end from
  // each possible beginning would take time that grows with the square of the length.
  newPart('_____\n\nFrom: a\n> b\nOn x\n'.repeat(80_000))
  // Given the earlier reading, cpuUsage returns the difference in microseconds, so the limit is
  // three seconds of computing.
  assert.ok(process.cpuUsage(before).user < 3_000_000)
})

test('an automatic reply is told from an answer', () => {
  // The phrase opens the subject and is followed by a colon or by nothing more.
  const away = [
    'Automatic reply: NCR-001',
    'Out of Office AutoReply: Repair',
    'Réponse automatique : NCR',
    'Automatic reply',
  ]
  for (const subject of away) assert.ok(isAutoReply(subject), subject)
  for (const subject of ['RE: Automatic reply: NCR-001', 'Automatic welding of line 7', 'NCR-001: out of office hours'])
    assert.ok(!isAutoReply(subject, 'auto-generated'), subject)
  // Here the second argument decides, whatever the subject says, and a remark may follow the word.
  assert.ok(isAutoReply('NCR-001', 'auto-replied (vacation)'))
})

test('addresses, copies, and who owes the next message', () => {
  // The address in angle brackets wins over the one shown as a name, and comes back in small
  // letters.
  assert.equal(addressIn("'Ann@Client.example' <ANN@client.example>"), 'ann@client.example')
  assert.equal(addressIn("'ann@client.example'"), 'ann@client.example')
  // A directory name without an @ is no address, so the result is empty.
  assert.equal(addressIn('QC </O=FIRM/CN=QC>'), '')

  const mail = { subject: 'NCR', from: 'Ann', date: '2024-05-01T10:15:40.000Z', messageId: '' }
  // Without message ids, subject, sender and the minute decide: 10:15:40 and 10:15:02 are one
  // mail, while 10:16:02 is another although just 22 seconds later.
  assert.ok(isSameMail(mail, { ...mail, from: 'ANN', date: '2024-05-01T10:15:02.000Z' }))
  assert.ok(!isSameMail(mail, { ...mail, date: '2024-05-01T10:16:02.000Z' }))
  // Two different ids settle it even when all the rest is equal.
  assert.ok(!isSameMail({ ...mail, messageId: '<1>' }, { ...mail, messageId: '<2>' }))

  assert.deepEqual(waitingOn([]), { who: '', since: '' })
  const thread = [
    { dir: 'in', date: '2026-05-04T10:00' },
    { dir: 'out', date: '2026-05-03T10:00' },
  ] as const
  // The latest message came in, so the next one is ours to write; since keeps the day and drops
  // the time.
  assert.deepEqual(waitingOn(thread), { who: 'us', since: '2026-05-04' })
  // The pattern ends after the Sent line, so just the head is checked: the time is cut to the
  // minute and has a space in place of the T.
  assert.match(
    quoted({ ...mail, text: 'a\n'.repeat(300) }),
    /^\n\n-----Original Message-----\nFrom: Ann\nSent: 2024-05-01 10:15\n/,
  )
})
