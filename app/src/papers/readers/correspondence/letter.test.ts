/*
 * Gives parseLetter whole documents, read from fixtures or written in place, and compares parts of
 * the reading with what a person would take from the page. Most of the texts are short and hold
 * just the lines that decide one rule, so a changed blank, line break or full stop can change what
 * a test proves. Values pass through several stages, from the kind over the labelled form to the
 * fallbacks for text without labels, and a test often covers more than one of them. The tests
 * share small helpers but no state, so their order does not matter.
 */
import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { printed } from '../testing/printed-page.ts'
import { type LetterReading, parseLetter } from './letter.ts'

/**
 * The path starts from the folder of this module, so the tests can be run from any working
 * directory.
 */
const fixture = (name: string) => readFileSync(join(import.meta.dirname, '../fixtures/letter', name), 'utf8')

/** Some of a reading's values, to compare with those expected. */
const some = (reading: LetterReading, expected: Partial<LetterReading>) =>
  Object.fromEntries(Object.keys(expected).map(name => [name, reading[name as keyof LetterReading]]))

/**
 * The ids count from weld-0 in each call, so the results of two calls in one list would share ids.
 * All these welds lie on one drawing.
 */
const welds = (...numbers: string[]) =>
  numbers.map((weldNo, index) => ({ id: `weld-${index}`, weldNo, drawing: 'ABC-ISO-101' }))

// The extra weld 7 lies on ABC-ISO-10, which is also how ABC-ISO-101 begins. A plain search for
// the drawing number would find both, but only the longer one is expected.
test('a letter that quotes older ones: its own number and date, the people from address and signature', () => {
  const knownWelds = [
    ...welds('2', '3', '12', '13', '14', '31', 'W-21'),
    { id: 'x', weldNo: '7', drawing: 'ABC-ISO-10' },
  ]
  // Lists are compared by position. The ends of "12 through 14" come where they are written, and
  // 13, which only the range implies, comes last.
  const expected: Partial<LetterReading> = {
    kind: 'Letter',
    ref: 'BW-L-21-044',
    yourRef: '',
    subject: 'Rejected welds on ABC-ISO-101',
    date: '2026-03-14',
    from: 'J. Okafor, Brightwater Piping Ltd.',
    to: 'Redwood Refining Company, Attn: Ms. T. Lindqvist, Project Engineer',
    cc: 'M. Ruiz',
    refs: ['L-20-011', 'NCR-014', 'RFI-031'],
    welds: ['12', '14', 'W-21', '13'],
    drawings: ['ABC-ISO-101'],
  }
  const letter = parseLetter(fixture('letter-quoting-older-ones.txt'), { knownWelds })
  assert.deepEqual(some(letter, expected), expected)
  // The s flag lets the dots run over line breaks, and without an m flag the $ is the end of the
  // whole body, so closing and signature must be gone.
  assert.match(letter.body, /We have cut out welds 12 through 14.*attached procedure\.$/s)
})

// The records are looked for in the subject, then the body, then the whole text, which gives the
// order TR-003, NCR-021, RFI-031. The last is in neither subject nor body and comes from the
// history. An e-mail gets no number of its own, though its subject names a transmittal.
test('a printed e-mail: the newest message speaks, the history below still names records', () => {
  const expected: Partial<LetterReading> = {
    kind: 'Email',
    ref: '',
    subject: 'RE: Transmittal TR-003, pipe supports',
    date: '2026-07-28',
    from: 'Jane Roe <jane.roe@redwood.example>',
    refs: ['TR-003', 'NCR-021', 'RFI-031'],
    body: 'Hello John,\nthe supports on ABC-ISO-102 are accepted. Please close NCR-021.\nThanks,\nJane Roe\nRedwood Refining Company',
  }
  assert.deepEqual(some(parseLetter(fixture('printed-email.txt')), expected), expected)
})

// For an RFI or TQ the body is put together from the question and the response, with "Response:"
// written before the latter.
test('an RFI form: its number is not the form’s, its text is question and response', () => {
  const expected: Partial<LetterReading> = {
    kind: 'RFI',
    ref: 'RFI-014',
    subject: 'RE: support spacing on line 4"-P-2107-A1A',
    date: '2026-07-29',
    from: 'J. Okafor',
    to: 'Redwood Refining',
    replyBy: '2026-08-05',
    body: 'Drawing ABC-ISO-101 shows supports 6 m apart, specification 4.2 allows 5 m.\nWhich one holds?\n\nResponse: 5 m. Drawing will be revised.',
  }
  assert.deepEqual(some(parseLetter(fixture('rfi-form.txt')), expected), expected)
})

test('the kind comes from the heading, not from what a letter answers', () => {
  // In the third case "Request for Information" counts although it is a subject, because the full
  // phrase is looked for in the uncut lines. In the fourth the line with "Response to" is left out
  // altogether. In the fifth "Re: RFI-014" is cut from the title and "transmittal" stands below
  // the greeting. The last is an e-mail because that is tested before any title.
  const cases: [string, LetterReading['kind']][] = [
    ['Request for\nInformation', 'RFI'],
    ['TECHNICAL QUERY 7', 'TQ'],
    ['Our Ref: L-21-044\nSubject: Request for Information on supports', 'RFI'],
    ['Our Ref: L-21-044\nSubject: Response to Request for Information RFI-014', 'Letter'],
    ['Our Ref: L-21-044\nRe: RFI-014\nDear Sir,\nyour transmittal arrived.', 'Letter'],
    ['From: J. Roe <j@roe.example>\nSubject: TRANSMITTAL TR-003\nRef: TR-003', 'Email'],
  ]
  // The text serves as the message, so a failure shows which case it was.
  for (const [text, kind] of cases) assert.equal(parseLetter(text).kind, kind, text)
})

// "Attn:" is written only behind a company; a person alone stands without it. A greeting such as
// "Dear Sir" names nobody, so the addressee stays empty.
test('the addressee: a label, an address below the date, or only a person', () => {
  const cases: [string, string][] = [
    ['To,\nThe Project Manager\nRedwood Refining\nSubject: Films', 'The Project Manager'],
    ['12 March 2026\nOur Ref: L-7\n\nRedwood Refining\nAttn. M. Ruiz\nRe: Films', 'Redwood Refining, Attn: M. Ruiz'],
    ['12 March 2026\nAttn M. Ruiz\nDear Ms. Ruiz,\nthe films are ready.', 'M. Ruiz'],
    ['12 March 2026\nDear Sir,\nthe films are ready.', ''],
  ]
  for (const [text, to] of cases) assert.equal(parseLetter(text).to, to, text)
  // Three blanks part the two labels on one line, and the dash before "Attn" must not end up in
  // the company's name.
  const rfi = 'REQUEST FOR INFORMATION\nTo:   Kimball Engineering – Attn: Ruth Valdez   From:   K. Orr'
  assert.equal(parseLetter(rfi).to, 'Kimball Engineering, Attn: Ruth Valdez')
})

// "Welds" is not taken as the subject: it follows the greeting without a blank line between, and
// it is not in capitals. One of the two has to hold for a line below the greeting.
test('a British letter: two addresses above the day, the second is the addressee’s', () => {
  const { to, from, subject } = parseLetter(
    'Glen Arrow Ltd\nDufftown\nAB55 4XY\nTayside Pipes Ltd\nDundee\nDD2 3QB\n19 March 2026\nDear Mr Lee\nWelds\nThey are fine.\nYours sincerely\nFiona Grant',
  )
  assert.deepEqual([to, from, subject], ['Tayside Pipes Ltd', 'Fiona Grant, Glen Arrow Ltd', ''])
})

// Here an address follows the date, so both addresses above it belong to the sender. In the
// British letter nothing stands between date and greeting, and the second address above is the
// addressee's.
test('an office’s second address in the letterhead is not the addressee’s', () => {
  const { to } = parseLetter(
    'Meridian Engineers\n12 Main Street\nHouston, TX 77002\nDallas Office\nDallas, TX 75201\nMarch 4, 2026\nRedwood Refining\nBaytown, TX 77520\nSubject: Weld 12\nDear Mr. Doe:\nIt was cut out.\nSincerely,\nJane Roe',
  )
  assert.equal(to, 'Redwood Refining')
})

// "Thank you," closes the first note, but in the second a line with a result follows the name.
// Cutting at the thanks would lose it, so the body runs on to the end.
test('a short note to a colleague ends with thanks', () => {
  const { body } = parseLetter(
    'October 14, 2026\nHalloran Mechanical\nRe: Welder W-31\nPete,\nplease send him home.\nThank you,\nDale Broussard\nSupervisor',
  )
  assert.equal(body, 'Pete,\nplease send him home.')
  const withResults = parseLetter('March 4, 2026\nRe: Welds\nPete,\nsee below.\nThank you,\nDale\nWeld 12 rejected')
  assert.match(withResults.body, /Weld 12 rejected$/)
})

// The stamp's date, March 19, stands above the letter's own and must not win. Below the closing
// the company comes before the person, yet the reading puts the person first.
test('a letter with the stamp of its addressee, signed by the company first', () => {
  const text = `BRACKEN MECHANICAL INC.
                    RECEIVED
                    MAR 19 2026
March 17, 2026
Mr. H. Aldous
RE: Test package TP-07
Respectfully,
BRACKEN MECHANICAL INC.
S. Whitlow
QC Manager`
  const { date, from, to } = parseLetter(text)
  assert.deepEqual([date, from, to], ['2026-03-17', 'S. Whitlow, BRACKEN MECHANICAL INC.', 'Mr. H. Aldous'])
})

// "RE: FW:" is cut out before the labels are read, so the label yields only "films". wholeSubject
// then finds that word in the message and puts the prefixes before it back.
test('the purpose is the one that was ticked, and a subject keeps its RE', () => {
  const { purpose, subject } = parseLetter('Purpose: ☐ Information  ☒ For approval\nSubject:\tRE: FW: films')
  assert.deepEqual([purpose, subject], ['For approval', 'RE: FW: films'])
})

// The known welds include numbers that the texts use for something else: 7, 29 and 3 in a date and
// a count of copies, 8 as a percentage and in "RFI 08", 2 as the number of a paragraph. "W10 to
// W300" is not filled in, though W11 and W12 are known. "w-11-R1" is returned in the known
// spelling, W11.
test('only what names a weld counts as one', () => {
  const known = welds('1', '2', '3', '7', '8', '29', 'W10', 'W11', 'W12')
  const cases: [string, string[]][] = [
    ['Dated 07-29-2026, 3 copies', []],
    ['Welds 1 to 3 were repaired on 07-29-2026, RT 8 % more', ['1', '3', '2']],
    ['2. Weld 7 is closed, see RFI 08', ['7']],
    ['W10 through W12', ['W10', 'W12', 'W11']],
    ['W10 to W300', ['W10']],
    ['w-11-R1 accepted', ['W11']],
  ]
  for (const [text, expected] of cases) assert.deepEqual(parseLetter(text, { knownWelds: known }).welds, expected, text)
})

// Null is read as an empty text. The key welds is absent here, which means that nobody looked; an
// empty list means that none was found.
test('a blank page is empty, and without known welds none are looked for', () => {
  const { found, empty, ...values } = parseLetter(null)
  assert.deepEqual([new Set(Object.values(found)), empty, 'welds' in values], [new Set([false]), true, false])
})

// The blank line above "Gentlemen:" is dropped first, so the last blank left is the one above
// "Unit 1". The two lines below it are joined as the subject. They are not mistaken for the
// address, because "Document Control Desk" already stands between the date and them.
test('a letter without labels: its number by the date, its subject above the greeting', () => {
  const letter = parseLetter(`BRANDT RIVER POWER STATION
July 14, 2011
RA-11-052
Document Control Desk
Washington, DC 20555

Unit 1
Relief Request RR-4-12

Gentlemen:
We request relief for the welds of the enclosure.
Very truly yours,
Thomas P. Keller                    ______________
Vice President
TPK/rm`)
  const { ref, subject, from, to, body } = letter
  assert.deepEqual([ref, subject], ['RA-11-052', 'Unit 1 Relief Request RR-4-12'])
  assert.deepEqual([from, to], ['Thomas P. Keller, BRANDT RIVER POWER STATION', 'Document Control Desk'])
  assert.match(body, /enclosure\.$/)
})

// REF has no wording for a bare "No.", so even the last head depends on the number's place beside
// the date.
test('the number may stand beside the date', () => {
  const heads = ['April 30, 2025   CD-84', 'CD-84          April 30, 2025', '30.04.2025 CD-84']
  for (const head of [...heads, `April 30, 2025${' '.repeat(40)}No. CD-84`]) {
    const { ref, date, to } = parseLetter(
      `HARTWELL PIPING\n\n${head}\n\nNorthmoor Energy\nHouston\n\nSubject: Welds\n\nDear Ann,\nall is well.\n\nSincerely,\nJane Moss`,
    )
    assert.deepEqual([ref, date, to], ['CD-84', '2025-04-30', 'Northmoor Energy'], head)
  }
})

// With a blank line or a greeting below, every line before it belongs to the subject. Without one,
// only lines that begin with a small letter do, so "welders" is added and "As discussed, …" is
// not. The indent before "list" does no harm, since the lines are trimmed before wide gaps are
// looked for.
test('a subject goes on to a blank line, the greeting or a capital letter', () => {
  const subject = 'Calibration records of the furnace and list of the approved welders'
  for (const text of [
    `${subject.replace(' welders', '\nwelders')}\n\nAs discussed, …`,
    `${subject.replace(' welders', '\nwelders')}\nAs discussed, …`,
    `${subject.replace(' list', '\n   list')}\nDear Sir,\nas discussed, …`,
    `${subject}\nAs discussed, …`,
  ]) {
    assert.equal(parseLetter(`Subject: ${text}`).subject, subject, text)
  }
})

test('numbers of transmittals', () => {
  // Only for a transmittal does "To Hanjin Piping" get a colon put in before the labels are read.
  const plain = parseLetter('Transmittal T-92\nDate 2026.01.20\nTo Hanjin Piping\nFrom Sapphire Ethylene')
  assert.deepEqual([plain.to, plain.from, plain.date], ['Hanjin Piping', 'Sapphire Ethylene', '2026-01-20'])
  // Numbers stay text, so 000417 keeps its zeros. "Reply to transmittal 13" names another
  // document, and its line is passed over. Nothing in these texts tells the order of day and
  // month, and 3/4/2021 is read as March 4.
  const cases: [string, string, string][] = [
    ['DOCUMENT TRANSMITTAL\nFrom: Records   Date/Time: 03/21/22 10:15   Trans No.: 000417', '000417', '2022-03-21'],
    ['LETTER OF TRANSMITTAL\nDATE: June 9, 2023\nRE: Transmittal 2023-114', '2023-114', '2023-06-09'],
    ['TRANSMITTAL NO. 14\nDate: 3/4/2021', '14', '2021-03-04'],
    [
      'DOCUMENT TRANSMITTAL   Transmittal No.\nHE-T-0118\nDate: 3/4/2021\nNo.   Document No.   Rev.\n1   ISO-1   C',
      'HE-T-0118',
      '2021-03-04',
    ],
    ['SUBMITTAL RETURN\nSubmittal No.   15105-004   Returned   3/4/2021', '15105-004', '2021-03-04'],
    ['TRANSMITTAL\n3/4/2021\nReply to transmittal 13', '', '2021-03-04'],
  ]
  for (const [text, ref, date] of cases) {
    const letter = parseLetter(text)
    assert.deepEqual([letter.ref, letter.date], [ref, date], text)
  }
})

test('a reply that is asked for in the text, and a subject right above the next heading', () => {
  // The day must follow the asking verb directly. "Kindly confirm by 28 March 2026" asks for a
  // reply, while "Please confirm that the pump will be there by" gives the day of something else.
  const replyBy = (text: string) => parseLetter(`12 March 2026\nDear Sir,\n${text}\nYours faithfully,\nA. Roe`).replyBy
  assert.equal(replyBy('Kindly confirm by 28 March 2026 that a second inspector will come.'), '2026-03-28')
  assert.equal(replyBy('Please confirm that the pump will be there by 28 March 2026.'), '')
  assert.equal(replyBy('Response required by 28 March 2026.'), '2026-03-28')
  // "Query" is made up of label words alone, so it counts as a heading and ends the subject that
  // began beside "Title".
  const query = `TECHNICAL QUERY\nTitle   Gasket of HX-02\nQuery\n${'Which gasket is right? '.repeat(6)}`
  assert.equal(parseLetter(query).subject, 'Gasket of HX-02')
})

// RR-4-12 in the second subject is not the letter's own number, so ref stays empty.
test('letters of other offices', () => {
  const letters: Record<string, Partial<LetterReading>> = {
    'company-signs-first': {
      ref: '',
      date: '2008-11-20',
      to: 'Crestline National Laboratory, Attn: Ms. Paula Reyes',
      from: 'William T. Harrow, P.E., Harrow & Dale Engineers',
      subject: 'Review of Welding Procedure Specifications Boiler House, Package 4',
    },
    'subject-of-two-lines': {
      date: '2016-02-09',
      ref: '',
      to: 'Mr. Thomas P. Keller',
      subject: 'BRANDT RIVER NUCLEAR STATION, UNIT 1 - RELIEF REQUEST RR-4-12, WELD EXAMINATION (CAC NO. MF7711)',
      from: 'Helen Moss, Chief, UNITED PLANT SAFETY COMMISSION',
    },
  }
  for (const [name, expected] of Object.entries(letters)) {
    assert.deepEqual(some(parseLetter(fixture(`${name}.txt`)), expected), expected, name)
  }
})

// None of these heads has both "From:" and "Subject:", which letterKind asks for. They count as
// e-mails only because withMailHead runs before it.
test('an e-mail as a browser prints it, as programs without colons do, and German ones', () => {
  const heads = [
    'Oakhurst Mail   J. Roe <j@roe.example>\nTest pack TP-14\n2 messages\nRuth Ibarra <ruth@ibarra.example>   Thu, Mar 12, 2026 at 8:41 AM\nTo: J. Roe <j@roe.example>',
    'Test pack TP-14\nFrom   Ruth Ibarra <ruth@ibarra.example>\nDate   Thu 3/12/2026 8:41 AM\nTo   J. Roe <j@roe.example>',
  ]
  heads.push(
    'Von:   Ruth Ibarra <ruth@ibarra.example>\nGesendet:   Donnerstag, 12. März 2026 08:41\nAn:   J. Roe <j@roe.example>\nBetreff:   Test pack TP-14',
  )
  for (const head of heads) {
    const { kind, subject, from, to, date } = parseLetter(`${head}\nThe chart is missing.\nRegards,\nRuth`)
    assert.deepEqual(
      [kind, subject, from, to, date],
      ['Email', 'Test pack TP-14', 'Ruth Ibarra <ruth@ibarra.example>', 'J. Roe <j@roe.example>', '2026-03-12'],
    )
  }
})

test('a German letter: the address above a row of references, the subject below it', () => {
  const expected: Partial<LetterReading> = {
    ref: 'RL/mk-2201',
    yourRef: 'SD-17',
    date: '2026-05-12',
    to: 'Selkirk Design Ltd., Attn: Mr. Tom Ashby',
    subject: 'Line 4410: certificates',
    body: 'please find them enclosed.',
  }
  const letter = parseLetter(`Rohrbau Lindner KG

Selkirk Design Ltd.
Mr. Tom Ashby
Aberdeen

Your reference   Our reference   Extension   Date
SD-17   RL/mk-2201   -114   12.05.2026

Line 4410: certificates

Dear Mr. Ashby,

please find them enclosed.

Kind regards
Martina Kessler`)
  assert.deepEqual(some(letter, expected), expected)
})

// The cells on the right share their lines with the address and must not get into the addressee.
test('a German letter with its references beside the address', () => {
  const { to, subject } = parseLetter(`Rheinau GmbH

Selkirk Design Ltd.   Our reference: TE-118
Mr. Tom Ashby   Date: 12.05.2026

Inspection of line 4410

Dear Mr. Ashby,

weld 14 has no stamp.

Kind regards
Anke Kessler`)
  assert.deepEqual([to, subject], ['Selkirk Design Ltd., Attn: Mr. Tom Ashby', 'Inspection of line 4410'])
})

// The line "Question from Will Tanaka at 08:12 on Jun 9, 2026" is cut down to "Question:" before
// the form is read. Otherwise the name and the time would run into the question.
test('the RFI of a construction program: who asked stands above the question', () => {
  const { from, to, question } = parseLetter(`RFI #0093
Received From   Ball in Court
Will Tanaka   Priya Nair
Question from Will Tanaka at 08:12 on Jun 9, 2026
Which flange is right?
Official Response`)
  assert.deepEqual([from, to, question], ['Will Tanaka', 'Priya Nair', 'Which flange is right?'])
})

test('a title, a person and a subject on forms of other offices', () => {
  const query =
    'TECHNICAL QUERY TQ-7\nFrom (Company / Name)   Lindner KG / M. Kessler   To (Company / Name)   Selkirk / T. Ashby'
  assert.deepEqual([parseLetter(query).from, parseLetter(query).to], ['Lindner KG / M. Kessler', 'Selkirk / T. Ashby'])
  // "You are to move the line to the east." ends like a sentence, so the lines below the label are
  // no longer taken up to the next label, and the subject stays "Steam line".
  const instruction = parseLetter(
    'SITE INSTRUCTION   SI No.: 0064\nTo: Tayside Pipes   From: F. Grant\nSubject: Steam line\nYou are to move the line to the east.\nSigned: F. Grant',
  )
  assert.deepEqual([instruction.ref, instruction.subject], ['0064', 'Steam line'])
  assert.equal(parseLetter('SITE QUERY SQ-14\nDate: 04/03/2026\nQuery:\nWhich gasket?').ref, 'SQ-14')
  // The title has no number of its own here, so a line that holds nothing but "No." and a number
  // is taken, even above the title.
  assert.equal(parseLetter('No. 0118\nDecember 5, 2026\nTRANSMITTAL\nTo: Summit').ref, '0118')
})

test('a transmittal whose list has copies and bare numbers', () => {
  const text = `LETTER OF TRANSMITTAL
COPIES   DATE        NO.       DESCRIPTION
1        6/30/2026   WM-4-01   Weld map
1        6/30/2026   WM-4-02   Weld list
THESE ARE TRANSMITTED as checked below: ☒ For approval ☐ For use`
  // The list is read from the layout alone, the purpose from the text, so both are made from the
  // same string. The number of copies must not pass for a document number.
  const { documents, purpose } = parseLetter(text, { layout: printed(text) })
  assert.deepEqual(
    documents.map(({ docNo, title }) => [docNo, title]),
    [
      ['WM-4-01', 'Weld map'],
      ['WM-4-02', 'Weld list'],
    ],
  )
  assert.equal(purpose, 'For approval')
})

// "Under review." and "TBD" are refused as values, so whoever asked is still seen to be waiting.
test('an answer that is still to come is none', () => {
  for (const [written, response] of [
    ['Under review.', ''],
    ['TBD', ''],
    ['Cut it out.', 'Cut it out.'],
  ])
    assert.equal(parseLetter(`RFI No. 12\nQuestion:\nMay it stay?\nResponse:\n${written}`).response, response)
})

// The first subject has a blank line on both sides and no full stop. "Thank you for the
// certificates." stands in the same place, but its full stop makes it a sentence of the letter.
test('a British letter has its subject below the greeting', () => {
  const letter = (subject: string) =>
    parseLetter(
      `15 May 2026\n\nLindner KG\nDuisburg\n\nDear Martina\n\n${subject}\n\nThey are fine.\n\nKind regards\nTom`,
    )
  assert.equal(letter('Line 4410 – Certificates').subject, 'Line 4410 – Certificates')
  assert.equal(letter('Thank you for the certificates.').subject, '')
})

test('the lines of a PDF tell by their distance where the subject ends', () => {
  // y falls towards the foot of the page. The steps are 13, 26, 13 and 13, so the wide one after
  // "on ABC-ISO-101" marks the end of the subject.
  const line = (text: string, y: number) => ({ text, y, h: 11 })
  const lines = [
    line('Subject: Rejected welds', 700),
    line('on ABC-ISO-101', 687),
    line('Dates of repair', 661),
    line('The welds are cut out.', 648),
    line('See RFI-014.', 635),
  ]
  const text = lines.map(line => line.text).join('\n')
  assert.equal(parseLetter(text, { layout: [{ page: 1, lines }] }).subject, 'Rejected welds on ABC-ISO-101')
})

// Each label has a day beside it. "Reply requested by" gives the day an answer is due, while the
// date in the row of "Answered by" is the day it came. Without a response the latter would stay
// empty.
test('who answered, and when, is not until when an answer is asked', () => {
  const form =
    'RFI Number: 31\nReply requested by: July 9, 2026\nQuestion: May we?\nAnswer: Yes.\nAnswered by: A. Roe   Date: July 6, 2026'
  const { replyBy, response, responded } = parseLetter(form)
  assert.deepEqual([replyBy, response, responded], ['2026-07-09', 'Yes.', '2026-07-06'])
})

test('the answer of a query is what was ticked or written, not what the form offers', () => {
  // "Replied by:" stands right below the answer and must end it.
  const answer = (reply: string) =>
    parseLetter(`TECHNICAL QUERY TQ-7\nQuery: Which one?\nReply: ${reply}\nReplied by:   Date:`).response
  assert.equal(answer('[ ] Agreed   [ ] Not agreed'), '')
  // What was ticked comes first, then what was written, each on its own line; the box left open is
  // dropped.
  assert.equal(answer('[X] Agreed   [ ] Not agreed\nUse Sch 160.'), 'Agreed\nUse Sch 160.')
})
