/*
 * Checks parseNCR from printed text to finished reading, on fixture files and on short texts
 * written out in the tests. Most cases go through one helper that compares just the fields a case
 * names; a few tests call the parser directly to look at the whole reading, at its "found" flags
 * or at the "empty" flag. One case starts from workbook cells and passes through classify and
 * asPages first. The tests share no changing state, so they can run in any order.
 */
import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { classify } from '../kinds/document-kind.ts'
import { asPages } from '../sheets/as-pages.ts'
import { type NcrReading, parseNCR } from './ncr.ts'

/**
 * The path starts from this module's own folder, so the tests do not depend on the directory they
 * are started in.
 */
const fixture = (name: string) => readFileSync(join(import.meta.dirname, '../fixtures/ncr', name), 'utf8')

/** Each text with some of the values that it must give. */
function reads(cases: [text: string, expected: Partial<NcrReading>][], options?: Parameters<typeof parseNCR>[1]) {
  // The first case that fails ends the loop, so later cases of the same list stay untested until
  // it passes.
  for (const [text, expected] of cases) {
    const reading = parseNCR(text, options)
    // A field that a case does not name is not compared: a wrong value there passes unnoticed.
    const names = Object.keys(expected) as (keyof NcrReading)[]
    // Picking by name also creates keys for missing fields, so an expected "weldId: undefined"
    // holds whether the reading lacks the field or has it undefined. The text serves as the
    // message, to show which case broke.
    assert.deepEqual(Object.fromEntries(names.map(name => [name, reading[name]])), expected, text)
  }
}

test('a form with boxes: the decision counts, not the proposal, and only what is ticked', () => {
  // With "found" taken out, the rest is compared in full, so a field added to the reading has to
  // be added here too.
  const { found, ...reading } = parseNCR(fixture('form-with-boxes.txt'))
  // The location joins drawing and spool with " / " and keeps "Rev 2"; weldOf drops the revision
  // just for looking up known welds.
  assert.deepEqual(reading, {
    ref: 'BW-NCR-014',
    date: '2026-03-14',
    title: "Weld No. W-12 shows incomplete penetration approx. 22 mm long at 3 o'clock",
    weldNo: 'W12',
    location: 'ABC-ISO-101 Rev 2 / SP-03',
    requirement: 'ASME B31.3 table 341.3.2, no incomplete penetration in normal fluid service',
    description:
      "Weld No. W-12 shows incomplete penetration approx. 22 mm long\nat 3 o'clock. Film RT-0311, view B.\nW-13 beside it was not yet examined.",
    raisedBy: 'J. Okafor',
    cause: 'Root gap closed up after tacking.',
    disposition: 'Repair',
    dispositionNote: 'per WPS-014\nExcavate from outside, PT the groove, RT the whole weld again.',
    action: 'Four bridge tacks on every 6" joint.\nToolbox talk on fit-up, 16 March.',
    clientApproval: 'Approved',
    due: '2026-03-28',
    status: 'Open',
    closedDate: '',
    empty: false,
  })
  // A set of one "true" means that no flag is false: a single field not found would add a second
  // member.
  assert.deepEqual(new Set(Object.values(found)), new Set([true]))
})

test('forms of other companies: ruled cells, a Word table read line by line, a scanned grid', () => {
  // The Word form shows that status and approval are read apart: the report is "Awaiting client"
  // while the client approval stays empty.
  reads([
    [
      fixture('ruled-cells.txt'),
      {
        ref: 'NCR-9',
        date: '2026-03-12',
        title: 'Wrong gasket at flange FL-07',
        location: 'Pipe rack 3',
        description: 'Spiral wound gasket found with\ninner ring missing. Line was not yet tested.',
        disposition: 'Reject / replace',
        status: 'Closed',
        closedDate: '2026-03-20',
      },
    ],
    [
      fixture('word-form.txt'),
      {
        ref: 'NCR-2026-031',
        date: '2026-03-03',
        title: 'Field weld made by a welder without the position 6G',
        weldNo: 'FW-7',
        location: 'LOM-ISO-204',
        disposition: 'Use as is',
        dispositionNote: "subject to 100% RT and the client's consent",
        clientApproval: '',
        status: 'Awaiting client',
      },
    ],
    [
      fixture('scanned-grid.txt'),
      { ref: 'HF-207', date: '2026-03-14', raisedBy: 'R. Varga', weldNo: 'W-31', disposition: 'Rework' },
    ],
  ])
})

test('a table whose first column names the fields', () => {
  // Three blanks part the cells, and one row may hold two pairs, as number and date do here. The
  // last row has no status label, yet "Verified and closed" with its date has to close the report.
  const text = `NONCONFORMITY REPORT
Report no.   BC-NCR-12   Date   06.05.2026
Nonconformity   Flange FL-2 was bolted without its gasket.
Disposition   Rework: new gasket
Verified and closed   08.05.2026   O. Berg`
  reads([
    [text, { description: 'Flange FL-2 was bolted without its gasket.', status: 'Closed', closedDate: '2026-05-08' }],
  ])
})

test('the number is neither the form’s own nor what stands beside it', () => {
  // Traps around the number: "QC-12" is the form's, "Cr: 2.25" a chromium content, "NCR-009"
  // another report, and a lone 12/03/2026 a date, which leaves the number empty. "NCR 014 Rev 1"
  // gives NCR014: the blank is closed up and the revision dropped.
  reads([
    ['NON-CONFORMANCE REPORT   NCR Number PIP-118', { ref: 'PIP-118' }],
    ['NONCONFORMANCE REPORT\nCR No. 25-118', { ref: '25-118' }],
    ['NONCONFORMANCE REPORT\nNo. 14\nCr: 2.25   Mo: 1.0', { ref: '14' }],
    ['NCR No: NCR-014   PAGE 1 OF 2', { ref: 'NCR-014' }],
    ['NCR No: NCR 014 Rev 1', { ref: 'NCR014' }],
    ['NCR No.   NCR-014   Date   12.03.2026', { ref: 'NCR-014', date: '2026-03-12' }],
    ['NONCONFORMANCE REPORT\nForm QC-12\nNCR No: NCR-014', { ref: 'NCR-014' }],
    ['NONCONFORMANCE REPORT\nForm QC-12\nNo. NCR-014', { ref: 'NCR-014' }],
    ['NONCONFORMANCE REPORT\n2026-017\nSee also NCR-009', { ref: '2026-017' }],
    ['NONCONFORMANCE REPORT NCR-021', { ref: 'NCR-021' }],
    ['NON CONFORMITY REPORT Nº 2026/09\nas NCR 2025/31 before', { ref: '2026/09' }],
    ['NONCONFORMANCE REPORT\nForm QC-12\n12/03/2026', { ref: '', date: '2026-12-03' }],
  ])
})

test('the day it was raised is not the day to close it by', () => {
  // With slashes the month comes first, so 12/03/2026 is 3 December; 13/03/2026 can only be 13
  // March, as there is no month 13. Dates with dots put the day first. A date without a label
  // counts as the day raised, ahead of the one beside an approval.
  reads([
    ['NCR No: 7   Date: 12/03/2026', { date: '2026-12-03' }],
    ['NCR No: 7   Date: 13/03/2026', { date: '2026-03-13' }],
    ['Date: 05.11.2011\nDate Raised: 12.03.2026', { date: '2026-03-12' }],
    ['NCR No: 7\n12.03.2026\nApproved by: M. Ruiz   Date: 17.03.2026', { date: '2026-03-12' }],
    ['NCR No: 7\nDue Date: 28.03.2026\n12.03.2026', { date: '2026-03-12', due: '2026-03-28' }],
    [
      'Date: 12/28/2026\nDisposition: Repair\nResponse required by: 01/04/2027',
      { due: '2027-01-04', dispositionNote: '' },
    ],
  ])
})

test('the disposition is the one that was chosen', () => {
  // An empty disposition with a note means that a choice was made which is none of the known ones:
  // the ticked "Return to supplier" is kept as a note.
  const note = (disposition: NcrReading['disposition'], dispositionNote: string) => ({ disposition, dispositionNote })
  // Options printed side by side without a mark decide nothing, and neither does a negated or
  // rejected one: "Use as is - rejected by client; repair" gives Repair. An engineering, approved
  // or review board decision outranks a recommendation. "Repalr" stands for a scan with one letter
  // misread.
  reads([
    ['Disposition: [X] Repair   [ ] Use as is', note('Repair', '')],
    ['Disposition: [ ] Repair   [ ] Use as is', note('', '')],
    ['Disposition: Use as is ( )  Repair (x)  Rework ( )', note('Repair', '')],
    ['Disposition:\n☐ Use as is\n☒ Return to supplier\n☐ Repair', note('', 'Return to supplier')],
    ['Disposition: Use as is / Repair / Rework / Reject', { disposition: '' }],
    ['Disposition: Use as is - per engineering', note('Use as is', 'per engineering')],
    ['Disposition: Do not use as is. Scrap 2 x elbow', { disposition: 'Reject / replace' }],
    ['Disposition: Re-work per the repair procedure', { disposition: 'Rework' }],
    ['Disposition: (✓) Accept as is   ( ) Repair   ( ) Scrap', { disposition: 'Use as is' }],
    ['Disposition: Accept under concession', { disposition: 'Use as is' }],
    ['Recommended Disposition: Use as is\nEngineering Disposition: Repair', { disposition: 'Repair' }],
    ['Proposed Disposition: Use as is\nMRB Disposition: Scrap', { disposition: 'Reject / replace' }],
    ['Recommended Disposition: Use as is\nApproved Disposition: Repair', { disposition: 'Repair' }],
    ['DEFECT: Nozzle is low.\nDISP: REWORK', { disposition: 'Rework', description: 'Nozzle is low.' }],
    ['Disposition Use as is\nBasis See memo 14.', { disposition: 'Use as is' }],
    ['Material Review Board Disposition\nRework: skim cut the face.', { disposition: 'Rework' }],
    ['DISPOSITION (circle one) Use-as-is Repair Scrap RTV\nCut it out.', { disposition: '' }],
    ['Disposition repair was turned down by the client.', { disposition: '' }],
    ['Disposition: Use as is - rejected by client; repair', { disposition: 'Repair' }],
    ['Disposition: Use as is not accepted.', { disposition: '' }],
    ['Disposition: x Rework', note('Rework', '')],
    ['Proposed Disposition (by contractor):\n(X) Repalr   ( ) Use as is', { disposition: 'Repair' }],
  ])
})

test('status and approval: a negated word and an empty box state nothing', () => {
  // A report counts as open when nothing is stated, so the status alone cannot show whether the
  // form said so; "named" holds the flag that can.
  const status = (status: NcrReading['status'], named: boolean) => ({ status, named })
  // "Incomplete" is open and named, since it is a wording of its own and "complete" inside it does
  // not start a word. "N/A" has no three letters in a row and states nothing.
  const statuses: [string, ReturnType<typeof status>][] = [
    ['Closed', status('Closed', true)],
    ['Incomplete', status('Open', true)],
    ['To be closed by 28 March', status('Open', true)],
    ['Open, repair complete', status('Open', true)],
    ['[X] Open [ ] Closed', status('Open', true)],
    ['[ ] Open   [X] Closed', status('Closed', true)],
    ['[ ] Open\n[X] Closed', status('Closed', true)],
    ['[ ] Open   [ ] Closed', status('Open', false)],
    ['Open / Closed', status('Open', false)],
    ['N/A', status('Open', false)],
    ['\nClosed on: 20.03.2026', status('Closed', true)],
  ]
  for (const [written, expected] of statuses) {
    // The last case starts with a line break, which leaves the status label empty, so the "Closed
    // on" line below has to supply the status.
    const reading = parseNCR(`NCR No: 7\nStatus: ${written}`)
    assert.deepEqual({ status: reading.status, named: reading.found.status }, expected, written)
  }
  // Without any status line the flag must stay false as well.
  assert.equal(parseNCR('NCR No: 7').found.status, false)

  // "N/A" is an answer here, "Not required", though as a status it states nothing. A refusal in
  // negated words, such as "Not accepted", gives an empty value and not "Rejected".
  const approvals: [string, NcrReading['clientApproval']][] = [
    ['Not required', 'Not required'],
    ['N/A', 'Not required'],
    ['pending', 'Requested'],
    ['Approved with comments', 'Approved'],
    ['Not accepted', ''],
    ['Client does not concur', ''],
    ['Approved / Rejected / Not required', ''],
    ['[ ] Approved  [X] Rejected', 'Rejected'],
  ]
  for (const [written, expected] of approvals) {
    // The text has no report number: the approval must be readable without one.
    assert.equal(parseNCR(`Client Approval: ${written}`).clientApproval, expected, written)
  }
})

test('closed is what was closed: on its date, by a signature, in a column of its own', () => {
  // The date may be empty, because a form can say "Closed" without telling when. "as const" keeps
  // the status a literal type instead of a plain string.
  const closed = (closedDate: string) => ({ status: 'Closed', closedDate }) as const
  const open = { status: 'Open', closedDate: '' } as const
  // Many cases differ from a neighbour in one detail. "Closure verified: L. Roe 19/01/2026" closes
  // the report; with nothing behind the label it stays open, and the approval date before it must
  // not be borrowed. In the signature table the third date belongs to "Closed by"; when it is
  // missing, the second must not move over.
  reads([
    ['NCR No.: 7   Date: 3 May 2026   Status: Closed', { date: '2026-05-03', ...closed('') }],
    ['Originator: L. Roe   Date: 12-Jan-26\nClosed by: L. Roe   Date: 19-Jan-26', closed('2026-01-19')],
    ['CLOSE-OUT\nName: L. Roe\nSignature:\nDate: 19.01.2026', closed('2026-01-19')],
    ['NCR closed:   Signature:   Date:\nApproved by: L. Roe   Date: 19.01.2026', open],
    ['CLOSED 22 JUN 2026\nNCR No.: 7', closed('2026-06-22')],
    ['Status: Zamknięty 12.06.2026', closed('2026-06-12')],
    ['Closure date (target): 18-May-2026   Signature:', { due: '2026-05-18', ...open }],
    ['To be closed by: 18-May-2026', { due: '2026-05-18', ...open }],
    ['Planned close-out date:   20-Mar-2026   Actual close-out date:', { due: '2026-03-20', ...open }],
    ['Closure / Chiusura   Date 19/01/2026 Signature L. Roe', { due: '', ...closed('2026-01-19') }],
    ['Disposition approved: M. Ruiz 18/01/2026   Closure verified: L. Roe 19/01/2026', closed('2026-01-19')],
    ['Disposition approved: M. Ruiz 18/01/2026   Closure verified:', open],
    ['Closure   Date 19/01/2026 Signature refused', open],
    ['Date raised: 21/08/2026\nClosed on: 03/09/2026', closed('2026-09-03')],
    ['   Prepared   Verified   Closed by\nDate   1.2.2026   2.2.2026   5.2.2026', closed('2026-02-05')],
    ['   Prepared   Verified   Closed by\nDate   1.2.2026   2.2.2026', open],
  ])
})

test('a text ends at the next label, known or not, and not at a colon of its own', () => {
  // Colons inside a sentence ("Root is open: 35 mm") and a line that begins like a label ("Weld
  // No. 12 is next to it.") remain text. The heading "PART B" and the unlisted label "Lessons
  // learned:" do end the text before them.
  const text = `1. Description of Non-conformance (Beschreibung)
Root is open: 35 mm at the tie-in.
Weld No. 12 is next to it.
2. Specified requirement:
Class A3N
PART B - DISPOSITION
(X) Rework   ( ) Repair
Root cause   Travel too fast: amps above the WPS
Lessons learned:
Ask first.`
  // The second case has labels in two languages with a slash between; the value starts behind the
  // wide gap.
  reads([
    [
      text,
      {
        description: 'Root is open: 35 mm at the tie-in.\nWeld No. 12 is next to it.',
        requirement: 'Class A3N',
        disposition: 'Rework',
        cause: 'Travel too fast: amps above the WPS',
      },
    ],
    [
      'Opis / Description   Zły drut\nDecyzja / Disposition   Use as is',
      { description: 'Zły drut', disposition: 'Use as is' },
    ],
  ])
})

test('a small shop asks in plain words', () => {
  // The labels are whole questions. The last line, "joint.", is also a label word for the weld,
  // but here it just ends the answer and has to stay in it.
  const text = `WHAT IS WRONG?\nFW-9 is cracked.\nWHAT SHOULD IT BE?\nNo cracks.\nWHY DID IT HAPPEN?\nNo preheat.
HOW WILL WE KEEP IT FROM HAPPENING AGAIN?\nA hold tag at each
joint.`
  const expected = { description: 'FW-9 is cracked.', requirement: 'No cracks.', cause: 'No preheat.' }
  // The answer about prevention lands in "action", with its line break kept.
  reads([[text, { ...expected, action: 'A hold tag at each\njoint.' }]])
})

test('forms in other languages, and those set in the cells of a workbook', () => {
  // "Junta", "Descrição" and "Situação" are not among the spellings in NCR_WORDS, so this case
  // covers labels that need translating first.
  reads([
    [
      'RELATÓRIO DE NÃO CONFORMIDADE\nNº: RNC-57   Data: 27.03.2026   Junta: J-118\nDescrição: Sem gás\nSituação: Fechado',
      { ref: 'RNC-57', date: '2026-03-27', weldNo: 'J-118', description: 'Sem gás', status: 'Closed' },
    ],
  ])
  const chinese =
    '编号 No.   E-NCR-26\n焊口号 Joint No.   BW-07\n处理意见 Disposition   □让步接收 Use as is ■返修 Repair'
  // A filled square counts as a tick and a hollow one does not, though both stand before a Chinese
  // wording that precedes the English one.
  reads([[chinese, { ref: 'E-NCR-26', weldNo: 'BW-07', disposition: 'Repair' }]])
  // Where such words stand, the day comes before the month.
  const vietnamese =
    'Date/Ngày lập: 05-08-2026\nJoint No./Mối hàn: J-12\n1. Description/Mô tả: No preheat.\n2. Root cause/Nguyên nhân: No gas.'
  reads([[vietnamese, { date: '2026-08-05', weldNo: 'J-12', description: 'No preheat.', cause: 'No gas.' }]])
  // Rows of cells as a workbook holds them; the empty third cell parts two pairs of label and
  // value in one row.
  const aoa = [['NON CONFORMANCE REPORT'], ['NCR #', 'B-19', '', 'Weld', '22'], ['Closed (date)', '2026-04-24']]
  const sheets = [{ name: 'NCR', aoa }]
  // The text is empty and the file name says nothing of the kind, so the sheets have to be enough
  // to tell it.
  assert.equal(classify('', 'b19.xlsx', sheets), 'ncr')
  const { ref, weldNo, closedDate } = parseNCR(asPages({ file: 'b19.xlsx', sheets }).text)
  assert.deepEqual([ref, weldNo, closedDate], ['B-19', '22', '2026-04-24'])
})

test('the weld is one of the project’s only when number and drawing leave no doubt', () => {
  // W-0012 exists on two drawings and W-13 on one, so a number by itself settles the second and
  // not the first.
  const knownWelds = [
    { id: 'a', weldNo: 'W-0012', drawing: 'ABC-ISO-101' },
    { id: 'b', weldNo: 'W-0012', drawing: 'ABC-ISO-102' },
    { id: 'c', weldNo: 'W-13', drawing: 'ABC-ISO-101' },
  ]
  const w12 = { weldNo: 'W-0012', weldId: 'b', location: 'ABC-ISO-102' }
  // "W12" without a drawing, or with the unknown ABC-ISO-103, gets no id and stays as written. W13
  // is unique, so it takes the log's spelling and lends its drawing as the location, while the
  // unknown W14 is kept. "Weld 100% RT" names no weld, because a percentage is no number of one.
  reads(
    [
      ['Weld No: w0012\nDrawing: abc-iso-102', { ...w12, location: 'abc-iso-102' }],
      ['Location / Item: Weld W12, ABC-ISO-102', w12],
      ['Weld No: W12\nDrawing: ABC-ISO-103', { weldNo: 'W12', weldId: undefined, location: 'ABC-ISO-103' }],
      ['Weld No: W12', { weldNo: 'W12', weldId: undefined, location: '' }],
      ['Weld No: W13, W14', { weldNo: 'W-13, W14', weldId: 'c', location: 'ABC-ISO-101' }],
      ['Location: Weld 100% RT missing, pipe rack 3', { weldNo: '', location: 'Weld 100% RT missing, pipe rack 3' }],
    ],
    { knownWelds },
  )
})

test('a report names all its welds, as each of them waits for it', () => {
  // Further numbers are taken from running text only after a plural: "Welds FW-12, FW-13 and
  // FW-14" gives three, "Weld 12, 3 arc strikes" one. In "Welds 4 and 5 mm" the unit rules out the
  // 5.
  reads([
    ['Weld(s): 4, 5', { weldNo: '4, 5' }],
    ['Description:\nWeld 3-W5 was made to the wrong procedure.', { weldNo: '3-W5' }],
    ['Description:\nWelds 117-04 and 117-05 are of a wrong filler.', { weldNo: '117-04, 117-05' }],
    ['Weld No.: FW-12 and FW-13', { weldNo: 'FW-12, FW-13' }],
    ['Description:\nWelds FW-12, FW-13 and FW-14 have no fit-up record.', { weldNo: 'FW-12, FW-13, FW-14' }],
    ['Description:\nWelds 4 and 5 mm of pipe beside it are cracked.', { weldNo: '4' }],
    ['Description:\nWeld 12, 3 arc strikes on the pipe.', { weldNo: '12' }],
  ])
})

test('a numbered heading with nothing below takes no text of the next', () => {
  // "ROOT CAUSE" is followed at once by the next heading, so its value must be empty and not "4.
  // PROPOSED DISPOSITION".
  const text = '3. ROOT CAUSE\n4. PROPOSED DISPOSITION\n☐ Use as is ☒ Repair ☐ Reject\n100% RT of both welds.'
  reads([[text, { cause: '', disposition: 'Repair' }]])
  // The same with letters for numbers; "J-08" also begins with a capital letter but is text and no
  // heading.
  const lettered = 'A. DETAILS\nJ-08 was cut out.\nB. ROOT CAUSE\nC. DISPOSITION\n☐ Use as is ☒ Reject\nNew pup piece.'
  reads([[lettered, { description: 'J-08 was cut out.', cause: '', disposition: 'Reject / replace' }]])
})

test('a Word table whose labels stand one below the other, over as many values', () => {
  // Three labels stand in a row before their three values, so they pair by position: the third
  // label, "Originator", takes the third value, "Ann Roe".
  const { ref, date, raisedBy, description } = parseNCR(
    'Nonconformance Report\nNCR Number\nDate\nOriginator\nNCR-31\n03/14/2026\nAnn Roe\nDescription of Condition\nSpool SP-11 came without papers.',
  )
  assert.deepEqual([ref, date, raisedBy], ['NCR-31', '2026-03-14', 'Ann Roe'])
  // The label after the stack takes the line below it as usual.
  assert.equal(description, 'Spool SP-11 came without papers.')
})

test('the labels of a blank form are no description', () => {
  // Four labels and no values: the line below a label is the next label here, and must not be read
  // as its text.
  const { description, title } = parseNCR(
    'NONCONFORMANCE REPORT\nDescription of Nonconformance:\nProbable cause of nonconformance:\nImmediate action taken:\nDisposition:',
  )
  // The title is checked as well, since in the form with boxes it repeats the opening sentence of
  // the description; a label mistaken for text could show up in both.
  assert.deepEqual([description, title], ['', ''])
})

test('a blank page is empty', () => {
  // Blank text, a form feed, null and undefined all have to give a reading instead of throwing.
  for (const text of ['', ' \n\f\n', null, undefined]) {
    const { found, empty, status } = parseNCR(text)
    // The status is "Open" even for a blank page, while its flag is false like the others.
    assert.deepEqual([new Set(Object.values(found)), empty, status], [new Set([false]), true, 'Open'])
  }
})

test('a signature beside the planned date closes no report', () => {
  // In a "CLOSE-OUT" block a signature with a date closes the report. Here the label names a
  // target, so the signature's 12 May is no closing date.
  const { status, due } = parseNCR(
    'NONCONFORMANCE REPORT\nNCR No.: 12\nTarget closure date: 15.06.2026\nSignature: A. Moss   Date: 12.05.2026',
  )
  assert.deepEqual([status, due], ['Open', '2026-06-15'])
})
