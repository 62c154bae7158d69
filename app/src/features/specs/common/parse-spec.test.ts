/*
 * Pins what parseSpec reads out of the plain text of a piping specification, from clause numbers
 * and sentences to NDE extents, exemptions and single values such as a test pressure factor. The
 * tests pass in short texts, with runs of spaces between table cells and a form feed between
 * pages, and compare a reduced form of the result with literals. Small helpers do that reduction,
 * so an expectation says nothing of the fields that its helper drops. No parsed state is shared:
 * each text goes through parseSpec anew.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { parseSpec } from './parse-spec.ts'
import type { KeyValues, SingleValue } from './records.ts'
import { singleValue } from './single-value-fields.ts'

/** "6.1 All welds …": clause and text of every requirement. */
const asked = (text: string) => parseSpec(text).reqs.map(req => `${req.clause} ${req.text}`.trim())

/**
 * "10% RT butt A1" stands for 10% RT of butt welds in line class A1. Empty joints or classes drop
 * out, so "100% RT" is limited to neither. The percentage is made text before the filter; as a
 * bare number, the 0 of "0% RT W1" would be dropped. Service, clause and the random flag are not
 * shown, so these rows do not check them.
 */
const extents = (text: string) =>
  parseSpec(text).values.nde.map(({ pct, method, joints, lineClass }) =>
    [`${pct}%`, method, joints, lineClass].filter(Boolean).join(' '),
  )

// A sentence takes the clause number that stands above it, and a clause of several sentences
// yields several requirements with the same number. Sentences that ask for nothing are left out:
// of "Each weld is made by hand. Welds shall be clean." the second alone stays.
test('headings, clauses, lists and running text are told apart', () => {
  // Each pair holds a document and the "clause text" strings expected from it, in document order;
  // an empty list means that nothing in it is a requirement. A lead that ends in a colon swallows
  // its list, joined by semicolons, while "E. Welds shall be clean." followed by "1." gives a
  // clause E.1 of its own. A table row becomes "heading: cell" parts joined by " · ", where a "-"
  // cell is left out and an H or W of the owner is spelled out as a hold or witness point.
  const texts: [string, string[]][] = [
    // Broken lines and pages become one sentence again, a factor at the start of a line is no clause.
    ['5.1 Welds shall be non-\ndestructively examined.', ['5.1 Welds shall be non-destructively examined.']],
    [
      '5.1 The hydrotest shall be at\n1.5 times the design pressure.',
      ['5.1 The hydrotest shall be at 1.5 times the design pressure.'],
    ],
    ['5.1 Welds shall be visually\n\f\nexamined.\n5.2 A', ['5.1 Welds shall be visually examined.']],
    [
      '5.1 Weld as given in clause\n5.4 Welds there shall pass.',
      ['5.1 Weld as given in clause 5.4 Welds there shall pass.'],
    ],
    [
      '5.1 Welds shall be clean.\n5.2 48 hours notice shall be given.',
      ['5.1 Welds shall be clean.', '5.2 48 hours notice shall be given.'],
    ],
    // The number or the title can stand alone on its line.
    ['7.3\nExamination\nEach butt weld shall be clean.', ['7.3 Each butt weld shall be clean.']],
    [
      '7.3 Weld repair\nCracks shall be removed.\n\nWelders shall be qualified.',
      ['7.3 Cracks shall be removed.', '7.3 Welders shall be qualified.'],
    ],
    // Without numbered clauses the letters are cited.
    [
      'E. Welds shall be clean.\n1. Cracks must be removed.\nF. Welders must be qualified.',
      ['E Welds shall be clean.', 'E.1 Cracks must be removed.', 'F Welders must be qualified.'],
    ],
    [
      '(d) Welds shall be clean.\n(1) Cracks must be removed.\n(e) Welders must be qualified.',
      ['(d) Welds shall be clean.', '(d)(1) Cracks must be removed.', '(e) Welders must be qualified.'],
    ],
    ['Q1. WELDS. Welds shall be clean.\nQ2. NDE. RT is required.', ['Q1 Welds shall be clean.', 'Q2 RT is required.']],
    [
      '5.1 Preheat shall not be used for:\ni. butt welds;\nii. socket welds.',
      ['5.1 Preheat shall not be used for: butt welds; socket welds'],
    ],
    [
      '5 WELDING\n5.1 Preheat to:\n1. Butt Welds\n2. Socket Welds\n5.2 Welds shall cool.',
      ['5.1 Preheat to: Butt Welds; Socket Welds', '5.2 Welds shall cool.'],
    ],
    // Guide specifications are cited by article, letter and figure.
    [
      '1.01 SUMMARY\nA. Welds shall be clean.\n1.02 NOTICES\nA. Notify the Engineer.\n1.03 WORK\nB. Weld as follows:\n1. Butt welds must be dry.',
      ['1.01.A Welds shall be clean.', '1.02.A Notify the Engineer.', '1.03.B.1 Butt welds must be dry.'],
    ],
    // Lines are short where the text is set in two columns.
    [
      '5.1 The inspector shall be an AWS\nQC1 Certified Welding\nInspector and shall sign\neach of the welding reports.',
      ['5.1 The inspector shall be an AWS QC1 Certified Welding Inspector and shall sign each of the welding reports.'],
    ],
    // A list belongs to its lead; items with a percentage are requirements of their own.
    [
      '6.1 The Contractor shall submit:\n- WPS and PQR;\n- welder lists.',
      ['6.1 The Contractor shall submit: WPS and PQR; welder lists'],
    ],
    [
      '§ 19.24 Welds.\n(a) Welds must be tested:\n(1) by a procedure; and\n(2) by a person.\n(b) No welder may work alone.',
      ['19.24(a) Welds must be tested: by a procedure; and; by a person', '19.24(b) No welder may work alone.'],
    ],
    [
      '5.1 Procedures shall be submitted thirty\n(30) days before welding.',
      ['5.1 Procedures shall be submitted thirty (30) days before welding.'],
    ],
    // Word sets items off from their marks; a letter in brackets can belong to the sentence.
    [
      '5.1 Submit:\n-   examination reports\n-   leak test records',
      ['5.1 Submit: examination reports; leak test records'],
    ],
    [
      '5.1 Points shall be shown as hold (H), witness\n(W), or review (R).',
      ['5.1 Points shall be shown as hold (H), witness (W), or review (R).'],
    ],
    ['5.1 Preheat to 220 deg. C shall be kept.', ['5.1 Preheat to 220 deg. C shall be kept.']],
    // "3. Hydrotest" in a list is no section.
    [
      'HOLD POINTS\nDo not go on without a release for:\n1. Backfill of welds\n2. Tie-ins\n3. Hydrotest\n4. Final tie-ins',
      ['Do not go on without a release for: Backfill of welds; Tie-ins; Hydrotest; Final tie-ins'],
    ],
    // Sections need no capitals, and one that is left out breaks nothing.
    [
      '1 Scope\n1.1 Weld well.\n2 Weld repair\nCracks shall be removed.\n5 Test\n5.1 Welds shall pass.',
      ['1.1 Weld well.', '2 Cracks shall be removed.', '5.1 Welds shall pass.'],
    ],
    ['Section 4 – Weld Tests\nWelds shall pass.', ['4 Welds shall pass.']],
    // A title block is no table of requirements.
    ['Title   Welding and NDE\nRevision   2\n1 Weld Tests\nWelds shall be clean.', ['1 Welds shall be clean.']],
    // What follows the last clause does not belong to it.
    [
      '5.1 Welds shall be clean.\nAppendix A – Weld Reports\nReports shall show each weld.',
      ['5.1 Welds shall be clean.', 'Reports shall show each weld.'],
    ],
    // The rows of a table, with the headings that belong to their columns, and the notes below.
    [
      `5.1 NDE shall be as follows.
Class   Extent   Extent
Class   RT of butt welds   MT
A1   5%   -
C3   20%   10% a)
a) Of each welder's welds.`,
      [
        '5.1 NDE shall be as follows.',
        '5.1 Class: A1 · Extent RT of butt welds: 5%',
        '5.1 Class: C3 · Extent RT of butt welds: 20% · Extent MT: 10% a)',
        "5.1 a) Of each welder's welds.",
      ],
    ],
    [
      '5.1 Points\nActivity   Fabricator   Owner\nHydrotest   H   H\nFit-up   H   W',
      [
        '5.1 Activity: Hydrotest · Fabricator: H · Owner: H (hold point)',
        '5.1 Activity: Fit-up · Fabricator: H · Owner: W (witness point)',
      ],
    ],
    // A table of sentences, and clauses that are set as a table.
    [
      '5.1 General\nNo.   Requirement   Reference\n1   Welds shall be made by qualified welders. Each of them shall carry his certificate.   ASME IX\n2   Dry electrodes   -',
      [
        '5.1 Welds shall be made by qualified welders.',
        '5.1 Each of them shall carry his certificate.',
        '5.1 No.: 2 · Requirement: Dry electrodes',
      ],
    ],
    [
      '5.1   Welds shall be made by welders who are qualified to ASME Section IX.   Yes\n5.2   Welds shall be clean.   Yes',
      ['5.1 Welds shall be made by welders who are qualified to ASME Section IX.', '5.2 Welds shall be clean.'],
    ],
    // Owners that never write "shall".
    ['5.1 Each weld is examined by a third party.', ['5.1 Each weld is examined by a third party.']],
    ['5.1 Each weld is made by hand. Welds shall be clean.', ['5.1 Welds shall be clean.']],
    [
      '- Dye check of sockets: 100 %.\n- Interpass temperature 150 °C.\n- ASME Section V\n- Work in two shifts.',
      ['Dye check of sockets: 100 %.', 'Interpass temperature 150 °C.'],
    ],
    // The purpose of each clause stands before its number.
    [
      '[R] 8.1. Welds shall be clean.\n[S] 8.2. [*] Welds shall be dry.',
      ['8.1 Welds shall be clean.', '8.2 [*] Welds shall be dry.'],
    ],
    // Orders without "shall", and what is no order.
    [
      '5.1 Notify the Engineer of each weld. Do not weld in rain. Before welding, clean the joint.',
      ['5.1 Notify the Engineer of each weld.', '5.1 Do not weld in rain.', '5.1 Before welding, clean the joint.'],
    ],
    [
      '5.1 Welders to be qualified. The welds to be examined are marked. Welds shall be clean.',
      ['5.1 Welders to be qualified.', '5.1 Welds shall be clean.'],
    ],
    ['5.1 Hardness: max. 248 HV10.', ['5.1 Hardness: max. 248 HV10.']],
    ['5.1 The limits are 200 HB for welds.', ['5.1 The limits are 200 HB for welds.']],
    [
      '3 References\n3.1 Standards\nDocument   Title\nASME Section V   Nondestructive Examination\nAWS QC1   Welding Inspectors',
      [],
    ],
    ['5.1 Test pressure is 20 bar. Weld metal is ductile. Welders work in two shifts.', []],
    ['5.1 Welding procedures ........ 12\n5.2 Weld metal test shall pass ........ 13', []],
    [
      '2 TERMS AND DEFINITIONS\n2.1 A weld shall mean a joint.\n3 WELDING\n3.1 Welds shall be clean.',
      ['3.1 Welds shall be clean.'],
    ],
  ]
  // The document is the message of the assertion, because a bare difference of lists would not
  // tell which row failed. The first failure throws, so the rows after it are not checked in that
  // run.
  for (const [text, expected] of texts) assert.deepEqual(asked(text), expected, text)
})

// "Butt welds   10%" and "Butt welds   100%" differ in a figure alone, just as "Page 1 of 2" and
// "Page 2 of 2" do. Comparing lines without their digits would therefore drop table rows together
// with the page footers, and the extent of each class with them.
test('what runs through the pages goes, requirements that differ in figures alone stay', () => {
  // The two kinds of running line are both here: a header that is the same on each page, and a
  // footer whose figure changes.
  const page = (number: number, text: string) => `ACME PIPING\n${text}\nPage ${number} of 2`
  // The form feed stands on a line of its own and is what splits the text into pages.
  const text = [
    page(1, '5.1 RT shall be 10% in line class A1.\nButt welds   10%'),
    page(2, '6.1 RT shall be 100% in line class A2.\nButt welds   100%'),
  ].join('\n\f\n')
  const { reqs, sections, pages } = parseSpec(text)
  // Pages count from 1. The comparison covers the whole list, so it also shows that neither
  // running lines nor the two "Butt welds" rows make a requirement of their own.
  assert.deepEqual(
    reqs.map(({ clause, page }) => [clause, page]),
    [
      ['5.1', 1],
      ['6.1', 2],
    ],
  )
  assert.equal(pages, 2)
  // Sections keep the text of the body. A header that slipped through would show up here even if
  // it never became a requirement.
  assert.doesNotMatch(sections.map(section => section.text).join(), /ACME|Page/)
})

// The heading "Weld Tests" comes back on the next page with another number, exactly as a running
// line would. Were it removed as one, the clauses below it would lose their section.
test('a section keeps its number where another of the same name stands on the next page', () => {
  // The number goes into the heading, the clause and the footer, so all three change from page to
  // page in the same way. "Rev 2" stands both at the head and at the foot, which leaves the
  // heading and its clause as the text between running lines.
  const page = (section: number) =>
    `ACME PIPING\nRev 2\nXY-9\n${section} Weld Tests\n${section}.1 Welds shall be clean.\nACME\nRev 2\nPage ${section}`
  const { reqs } = parseSpec([page(4), page(7)].join('\n\f\n'))
  // The section is the number and the title together. With the title alone, the two requirements
  // could not be told apart.
  assert.deepEqual(
    reqs.map(({ section }) => section),
    ['4 Weld Tests', '7 Weld Tests'],
  )
})

// Two lines repeat at the top of all three pages, but they are not alike: the first is a page
// header, the second holds the column headings. A row such as "B2   20%   -" names no method
// itself, so it can be read only with the headings above it.
test('the headings of a table that fills several pages stay above its rows', () => {
  // The headings sit directly below the page header, where a repeated line most resembles one.
  const page = (number: number, rows: string) =>
    `ACME PIPING   Rev 2   XY-9\nClass   Butt welds RT   MT\n${rows}\nPage ${number}`
  // The rows differ in class and percentage, so each result can be traced back to its page: A1 to
  // the first, B2 to the second, C3 to the third.
  const { values } = parseSpec(
    [page(1, 'A1   10%   -'), page(2, 'B2   20%   -'), page(3, 'C3   100%   -')].join('\n\f\n'),
  )
  // One extent for each page proves that the headings reached every row. The "-" in the MT column
  // gives no entry, or there would be six.
  assert.deepEqual(
    values.nde.map(({ lineClass, pct }) => [lineClass, pct]),
    [
      ['A1', 10],
      ['B2', 20],
      ['C3', 100],
    ],
  )
})

// The order of cats carries meaning: the first is the subject that the requirement is filed under,
// the others are further subjects that it touches.
test('a requirement is filed under the subject of its section, or else the most specific one', () => {
  // The title becomes section 5 and the sentence clause 5.1. The sentence can bring further lines
  // along, which the last two cases use to put titles and clauses below 5.1.
  const filed = (title: string, sentence: string) => parseSpec(`5 ${title}\n5.1 ${sentence}`).reqs.map(req => req.cats)
  const radiography = 'Radiography of 10% of welds shall be done.'
  // The sentence speaks of radiography and of welds, so both subjects are found; the section title
  // decides which comes first. The next case has the same sentence under "Examination" and turns
  // the order round.
  assert.deepEqual(filed('Welding', radiography), [['Welding', 'NDE']])
  assert.deepEqual(filed('Examination', radiography), [['NDE', 'Welding']])
  // Nothing in this sentence points to a subject, so the section's own is all that it gets.
  assert.deepEqual(filed('Welding', 'Work shall start on time.'), [['Welding']])
  // An empty outer list means that no requirement was kept at all; one that was kept without a
  // subject would read [[]]. Neither the title nor the sentence gives a subject here.
  assert.deepEqual(filed('General', 'Work shall start on time.'), [])
  // "General" is no subject, so the sentence has to supply one. The joint that it mentions does
  // not add Welding.
  assert.deepEqual(filed('General', 'A visual check of each joint shall be made.'), [['NDE']])
  // Two subjects can come from the sentence alone, and their order is fixed here as well.
  assert.deepEqual(filed('General', 'The QMS shall be certified.'), [['Personnel', 'Quality system']])
  // The title of a clause holds for those below it.
  assert.deepEqual(filed('Welding', 'Radiography\n5.1.1 Screens shall be of lead.'), [['NDE']])
  // The sentence on water has no subject of its own and takes it from "5.01.00 HYDROTEST",
  // although 5.01.01 does not begin with 5.01.00. That nearer title also goes before "Piping" and
  // "General" further up.
  assert.deepEqual(filed('Piping', 'General\n5.01.00 HYDROTEST\n5.01.01 Water shall be clean.'), [['Pressure testing']])
})

// The head of a document has no fixed form: the number can follow a label, stand in a table of
// revisions, lead the title or come back in the page header. A document that is merely referred to
// must not lend its number, as "See KSS-W-010." shows.
test('number, revision and title, also from the header of each page', () => {
  // Each row is the text, then the expected number, revision and title, with an empty string for
  // what cannot be found. Revisions stay text, so "03" keeps its zero. In a table of revisions the
  // last row counts, C1 after A, while "Rev. 4   Replaces Rev. 3" gives 4. Punctuation after a
  // number is dropped, and so are page counts beside a title.
  const heads: [string, string, string, string][] = [
    [
      'Document No.: ABC-PIP-SP-001.\nRev. 2\nSpecification for Welding',
      'ABC-PIP-SP-001',
      '2',
      'Specification for Welding',
    ],
    ['Document No. Revision Date\nSPECIFICATION FOR PIPING', '', '', 'SPECIFICATION FOR PIPING'],
    ['Doc. No.   Rev.   Date\nW-1104   B1   2026-02-01\nWELDING OF PIPING', 'W-1104', 'B1', 'WELDING OF PIPING'],
    [
      'PIPING WORKS\nIssued for Review\nRevisions\nCAS-3000-JP-EG-SPE-005',
      'CAS-3000-JP-EG-SPE-005',
      '',
      'PIPING WORKS',
    ],
    [
      'SECTION 33 11 13\nWELDED STEEL PIPE\nRev   Date   Description\nA   2024-11-02   For review\nC1   2025-03-01   For bid',
      '33 11 13',
      'C1',
      'WELDED STEEL PIPE',
    ],
    [
      'Engineering Standard\n4PW-215: Welding of Metallic Piping\nOwner of document   Fabrication\n4PW-215 Rev. 7',
      '4PW-215',
      '7',
      'Welding of Metallic Piping',
    ],
    ['Technical requirement TR-21\nWelding of pipes\nRev. 03', 'TR-21', '03', 'Welding of pipes'],
    ['CONSTRUCTION SPECIFICATION CS-14\nWELDING OF GAS PIPES', 'CS-14', '', 'WELDING OF GAS PIPES'],
    ['GS-114 Rev 5\nWELDING OF GAS PIPES', 'GS-114', '5', 'WELDING OF GAS PIPES'],
    ['XY-78 Rev 2 · Pipe welding · Page 1 of 6\nWelding of Process Pipes', 'XY-78', '2', 'Welding of Process Pipes'],
    ['KSS-W-011\nWELDING OF PIPES\nSee KSS-W-010.\nKSS-W-011', 'KSS-W-011', '', 'WELDING OF PIPES'],
    ['Works Standard WN 40-11\nPiping – Testing\nSee Standard EN 13480', 'WN 40-11', '', 'Piping – Testing'],
    ['WELDING OF PIPES\nRev. 4   Replaces Rev. 3\nSee Specification MW-14 for coating', '', '4', 'WELDING OF PIPES'],
    ['SOUTH PIPING SPECIFICATION Rev.: 2\nPIPING SPECIFICATION', '', '2', 'PIPING SPECIFICATION'],
    ['Specification MW-S-318 Welded Steel Pipes\nRevision A', 'MW-S-318', 'A', 'Welded Steel Pipes'],
    ['RIVER COMPANY STANDARD FOR PIPING WELDS Page 1 of 2\nSPEC v2.1', '', '2.1', 'STANDARD FOR PIPING WELDS'],
    ['Document ID: XY-QA-77   Version 1.2\nTitle: Quality of Welds   Page 1', 'XY-QA-77', '1.2', 'Quality of Welds'],
  ]
  for (const [text, docNo, rev, title] of heads) {
    // The date is set aside because the rows do not state one. What is left is compared as a
    // whole, so a new field in meta would fail here until the expectation names it.
    const { date: _, ...meta } = parseSpec(text).meta
    assert.deepEqual(meta, { docNo, rev, title }, text)
  }
  // The same head on three pages is what a running line looks like. It may go from the body, but
  // the number, revision and title must still be read from it.
  const page = 'Doc No XY-77 Rev 3\nPIPE WELDING'
  // Nothing is set aside here, which also fixes that a missing date is an empty string rather than
  // undefined.
  assert.deepEqual(parseSpec([page, page, page].join('\n\f\n')).meta, {
    docNo: 'XY-77',
    rev: '3',
    title: 'PIPE WELDING',
    date: '',
  })
})

// Visual examination makes no extent of its own: a table with nothing but "VT 100%" gives an empty
// list. Where the table has an RT column and a class is left to VT alone, the class gets "0% RT",
// since zero is a statement about that class and silence is not.
test('the extent of examination: each percentage of welds with its own method, joints and line class', () => {
  // Several line classes give an entry each, whereas joints that share a percentage, or methods to
  // choose from, stay in one: "B2 and C3" makes two extents, "butt, branch" and "MT/PT" one.
  // Shares in words become percentages: one weld in twenty is 1/20, so 5%, "1 of every 10" is 10%
  // and "fully" is 100%. Rows with an empty list matter as much as the others, because percentages
  // of repairs, wall thickness, films or alloys must not turn into examinations of welds.
  const texts: [string, string[]][] = [
    ['10% random radiography of butt welds in line class a1 shall be performed.', ['10% RT butt A1']],
    ['Radiography shall cover ten percent of the butt welds.', ['10% RT butt']],
    ['Butt welds shall receive 10% RT and socket welds 100% PT.', ['10% RT butt', '100% PT socket']],
    ['RT shall be 10% of butt and branch welds and 100% of tie-ins.', ['10% RT butt, branch', '100% RT']],
    ['RT shall be 10% in line classes B2 and C3.', ['10% RT B2', '10% RT C3']],
    ['Girth welds must be nondestructively tested, at least 15 per cent.', ['15% NDE butt']],
    // What stands above the percentages says of what they are.
    ['4.1 Minimum radiography shall be as follows.\n4.1.1 Gas lines: 10%.\n4.1.2 Utilities: 5%.', ['10% RT', '5% RT']],
    [
      '4.1 Percentage of examination for butt welds (RT)\na. Normal service: 5%\nb. Toxic service: 100%',
      ['5% RT butt', '100% RT butt'],
    ],
    [
      'Class   Butt welds   Butt welds   Socket welds\n-   RT   MT   MT\nA1   10%   -   20%',
      ['10% RT butt A1', '20% MT socket A1'],
    ],
    ['Welds that cannot be radiographed shall be examined 100% by PT.', ['100% PT']],
    ['All butt welds shall be radiographed.', ['100% RT butt']],
    ['Pipe class   RT ratio\nB1 ~ B3   10%', ['10% RT B1', '10% RT B2', '10% RT B3']],
    // Who has a line class examined visually alone wants no radiographs of it.
    [
      'Line class   Service   VT   RT   PT\nA1   Gas   100%   10%   -\nW1   Water   100%   -   -',
      ['10% RT A1', '0% RT W1'],
    ],
    [
      'Line class   Butt welds   Socket welds\nA1   5% RT   Visual\nW1   Visual   Visual',
      ['5% RT butt A1', '0% RT W1'],
    ],
    ['Line class   VT\nA1   100%', []],
    ['Line class   Joint   RT\nA1   Socket   -', []],
    // A line across the table stands above all rows that follow.
    [
      'Class   RT %   MT %\nHydrocarbon service\nA1   10   -\nA2   20   10\nUtility service\nU1   5   -',
      ['10% RT A1', '20% RT A2', '10% MT A2', '5% RT U1'],
    ],
    // Classes below each other in a cell, signs of footnotes, crosses and ticked boxes.
    ['Class   RT\nA1A A3B   10%\nD1A   100%¹', ['10% RT A1A', '10% RT A3B', '100% RT D1A']],
    [
      '2.1 The extent of radiography is marked below:\nLine class   5%   10%   100%\nA1   -   X   -\nB2   -   -   X',
      ['10% RT A1', '100% RT B2'],
    ],
    ['2. Radiography of butt welds: ☐ 5% ☒ 10% ☐ 100%. Welds shall be clean.', ['10% RT butt']],
    // A sheet for each class.
    [
      'PIPING CLASS A1B\nMaterial   ASTM A106 Gr. B\nRadiography of butt welds   10%\nSocket welds   PT 5%\nPIPING CLASS D2H\nRadiography of butt welds   100%',
      ['10% RT butt A1B', '5% PT socket A1B', '100% RT butt D2H'],
    ],
    ['Class   NDE\nA1   VT 100%, RT 10%, HT 5%', ['10% RT A1']],
    ['Item   Requirement   Remarks\nRadiography   10% of butt welds   Random', ['10% RT butt']],
    // Limits, permissions and examinations of other things are no extents.
    ['Welders who need repairs in more than 4% of their radiographed welds shall stop.', []],
    ['The inspector may ask for more radiographs of up to 20% of the welds, which shall be made.', []],
    ['UT may replace 100% of the radiography if the Company shall agree.', []],
    ['3 WELDER QUALIFICATION\n3.1 Each welder shall make a weld, which is tested 100% by RT.', []],
    [
      'The following welds shall be radiographed:\n(1) tie-ins, 100%;\n(2) other butt welds, 10%.',
      ['100% RT', '10% RT butt'],
    ],
    [
      'Line class   Joint   RT   MT\nA1   Butt   10%   -\nB2   Socket   -   100%',
      ['10% RT butt A1', '100% MT socket B2'],
    ],
    [
      'Service / Line class   Butt welds   Notes\nCooling water (1CS9W, 3CS9W)   5% RT   (1)(2)',
      ['5% RT butt 1CS9W', '5% RT butt 3CS9W'],
    ],
    // Of the row above stands what its first cell says.
    [
      'Piping   Type of weld   NDE\nHigh energy   Butt   RT 100%\nBranch   MT or PT 10%',
      ['100% RT butt', '10% MT/PT branch'],
    ],
    // The line classes can stand over the columns, with nothing but their codes; a cell can hold a whole sentence.
    [
      'Examination   A1A   B2K   P91\nRT of butt welds   5%   10%   100%',
      ['5% RT butt A1A', '10% RT butt B2K', '100% RT butt'],
    ],
    [
      'No.   Requirement   Reference\n1   RT: 10 % of butt welds in classes A1 and A2, 100 % in class S1.   -\n2   PT: 10 % of sockets   B31.3',
      ['10% RT butt A1', '10% RT butt A2', '100% RT S1', '10% PT socket'],
    ],
    ['Line class   Butt welds\nD4   100% RT + 10% MT', ['100% RT butt D4', '10% MT butt D4']],
    // A group is no percentage.
    [
      'NDT group   Type of connection   Visual   Volumetric   Surface\n2   Butt weld   100   10   5\n3   Branch weld   100   -   100',
      ['10% RT/UT butt', '5% MT/PT butt', '100% MT/PT branch'],
    ],
    [
      'B. Percentage of butt welds to be X-rayed:\n   Gas piping   100%\n   Process piping   20%\nC. Socket welds: 25% PT.',
      ['100% RT butt', '20% RT butt', '25% PT socket'],
    ],
    // Two lines of headings, and cells that stand for the rows below them.
    [
      'Inspection   Joint   VT   Volumetric testing\nclass   (%)   (%)\n1   Butt   100   0\n2   Butt   100   10\nSocket   100   5',
      ['10% RT/UT butt', '5% RT/UT socket'],
    ],
    [
      'Service   Butt welds RT (%)   Branch welds MT (%)\nSteam   20   -\nSour   100   100',
      ['20% RT butt', '100% RT butt', '100% MT branch'],
    ],
    // Beside joint and method the line classes stand over the columns; a serial number limits nothing.
    [
      'Joint   Method   A1, A2   L3 (cold)\nButt weld   RT   5%   100%',
      ['5% RT butt A1', '5% RT butt A2', '100% RT butt L3'],
    ],
    ['Pipe Spec   Girth welds RT %\n1CS1   5\n3SS7   100', ['5% RT butt 1CS1', '100% RT butt 3SS7']],
    ['Toxic service: 10% PT of socket welds, air service: 100% visual, no radiography.', ['10% PT socket']],
    ['Grade   Butt joint RT (%)\nI   100\nII   ≥20', ['100% RT butt', '20% RT butt']],
    ['Trade   Test   Extent\nStructural steel   UT   25%\nPiping   RT of butt welds   10%', ['10% RT butt']],
    // The other language stands beside it.
    ['Ensayar con líquidos penetrantes 10% de las soldaduras.\nExamine 10% of welds by PT.', ['10% PT']],
    [
      'Table 1\nClass   Butt weld   Butt weld   Socket weld\nClass   RT   UT   MT\nA1   10%   -   5%',
      ['10% RT butt A1', '5% MT socket A1'],
    ],
    [
      'NDE Code   Butt Welds   Branch Welds\n1   5% RT   Visual\n2   10% RT   5% MT',
      ['5% RT butt', '10% RT butt', '5% MT branch'],
    ],
    // A row that leaves out its class is of the one above.
    [
      'S. No.   Class   Weld   Method   Extent\n1   A1, A2   Butt   Radiography   10%\n-   -   Socket   DP / MP   20%',
      ['10% RT butt A1', '10% RT butt A2', '20% MT/PT socket A1', '20% MT/PT socket A2'],
    ],
    ['5 INSULATED LINES\nRT shall be 10%.\n6 PAINTING OF PIPING\nTest 5% of the welds by PT.', ['10% RT']],
    [
      'Piping class A1 and A2: RT 10% of butt welds; PT 20% of socket welds.',
      ['10% RT butt A1', '10% RT butt A2', '20% PT socket A1', '20% PT socket A2'],
    ],
    ['Butt welds shall be examined 10% by RT in NDT class 2 and 100% in NDT class 3.', ['10% RT butt', '100% RT butt']],
    [
      '5.1 The extent of radiography of butt welds shall be as follows:\nLine class   Extent   Ferrite %   PMI\nA1   10%   3%   -\nB2   20%   5%   100%',
      ['10% RT butt A1', '20% RT butt B2'],
    ],
    // A blank cell of a method asks for nothing, and a heading can name a trade beside the piping's.
    ['RT %   MT %   Joint\n100%   -   Butt weld\n-   20%   Fillet weld', ['100% RT butt', '20% MT fillet']],
    ['5 FIELD COATING AND NDE\n5.1 Girth welds shall be 100% RT.', ['100% RT butt']],
    ['Hydrogen: 100% of butt welds, and 20% of socket welds by MT or PT.', ['20% MT/PT socket']],
    // Those of steelwork are none of the piping's.
    ['5 WELDS\nRT shall be 10%.\nAppendix A Structural steel\nWelds shall be examined by 100% UT.', ['10% RT']],
    ['STRUCTURAL WELDING\n5 STRUCTURAL STEEL\nWelds shall be examined by 100% UT.', ['100% UT']],
    ['RT shall be 10% where the line class specification is silent.', ['10% RT']],
    ['For piping class 3CS1, 100% of butt welds shall be X-rayed.', ['100% RT butt 3CS1']],
    ['Line class B: 100% RT of butt welds; 10% MT of fillet welds.', ['100% RT butt B', '10% MT fillet B']],
    // Plain figures below a method, with the headings at the foot of the page before.
    [
      'Table 3 - Extent of NDT\nPipe class   Visual   Girth welds RT   Branch welds MT\n\f\nHD16   100   100   25\nND06   100   5   0',
      ['100% RT butt HD16', '25% MT branch HD16', '5% RT butt ND06'],
    ],
    ['RT of 5% in line classes A1, B1 and 10% in line class C1 is required.', ['5% RT A1', '5% RT B1', '10% RT C1']],
    ['Line class A1: radiography 10%; line class C1: full.', ['10% RT A1', '100% RT C1']],
    [
      'Pipe class   Type of weld   RT   MT   Remarks\nA1   BW   10%   -   Note 1\nA1   SW/FW   -   20%',
      ['10% RT butt A1', '20% MT socket, fillet A1'],
    ],
    // The line classes can stand over the columns.
    ['Line class   150#   CS300\nRT   5%   10%\nMT   -   20%', ['5% RT 150#', '10% RT CS300', '20% MT CS300']],
    ['Examination   Class A1   Class B2\nRadiography (butt)   10%   20%', ['10% RT butt A1', '20% RT butt B2']],
    // Without a percentage, and with one that is written twice.
    ['Fully radiograph all butt welds.', ['100% RT butt']],
    ['One weld in twenty shall be examined by UT.', ['5% UT']],
    ['RT shall be 0% in line class D1 and 10% in line class A1.', ['0% RT D1', '10% RT A1']],
    ['Radiography is required on 1 of every 10 welds.', ['10% RT']],
    ['At least ten percent (10%) of welds shall receive RT, 100% VT.', ['10% RT']],
    ['Minimum examination is as follows:\na. Air service: 5% RT. Socket welds are exempt from NDE.', ['5% RT']],
    ['All welds shall be visually examined (100%) before any other nondestructive examination.', []],
    ['Con\u00ADtractor shall do non\u2011destructive examination of 5\u202f% of \ufb01llet welds.', ['5% NDE fillet']],
    // A reject raises the percentage; that is not the extent that a lot starts with.
    ['If more than 5% of the welds in line class A1 fail, RT shall be raised to 100%.', []],
    ['When a weld in line class B7 fails, 100% radiography is required.', []],
    ['RT shall be 10%, increased to 100% after two rejects.', ['10% RT']],
    ['Butt welds shall be examined by 100% UT in lieu of radiography.', ['100% UT butt']],
    ['5% of socket welds shall be radiographed on the request of the Engineer.', []],
    ['For piping with an RT ratio of less than 100%, the welds for RT shall be selected by the Owner.', []],
    ['Not less than 10% of welds shall be radiographed.', ['10% RT']],
    ['RT may be waived for 5% of the closure welds.', []],
    ['For 100% RT classes, all film of butt welds shall be reviewed.', []],
    // Percentages of something else.
    ['Undercut shall not exceed 10% of the wall on the radiograph.', []],
    ['Welds on pipe with a hoop stress of 20 percent or more of SMYS must be radiographed.', []],
    ['Hardness testing of 10% of welds is required.', []],
    ['PMI of alloys above 1.25% chromium shall follow radiography.', []],
    ['The Owner shall review 10% of the radiographs.', []],
    ['Castings and welder test coupons shall be 100% radiographed.', []],
    ['Where 100% radiography is impracticable, UT shall be used.', []],
  ]
  // Extents are compared in order as well as in content: those of a table come row by row, and
  // within a row from left to right.
  for (const [text, expected] of texts) assert.deepEqual(extents(text), expected, text)
})

// An exemption takes joints out of the NDE lots once it is proposed and applied, so the parser is
// held to plain wording. A doubtful sentence gives nothing, which leaves the joints counted.
test('joints are exempt from NDE only without a condition, a limit or another examination', () => {
  // Each exemption is reduced to its joint code, its line class and whether a visual examination
  // remains. An empty line class means that the sentence named none.
  const exempt = (text: string) =>
    parseSpec(text).values.ndeExcl.map(({ jointType, lineClass, visualOnly }) => [jointType, lineClass, visualOnly])
  // The flag is false because the sentence does not mention visual examination, not because it
  // rules it out.
  assert.deepEqual(exempt('Socket welds shall not require radiography.'), [['SW', '', false]])
  // The joint can stand after the exemption as well as before it.
  assert.deepEqual(exempt('Radiography is not required for socket welds.'), [['SW', '', false]])
  // "Other than visual inspection" keeps the visual examination, so the flag turns true.
  // jointExemptions shows that as "excluded (visual only)".
  assert.deepEqual(exempt('Seal welds do not require NDE other than visual inspection.'), [['SEAL', '', true]])
  // The line class and the visual remainder can both come from the end of the sentence, the latter
  // even from within brackets.
  assert.deepEqual(exempt('Attachment welds shall be exempt from NDE in line class B2 (visual inspection only).'), [
    ['ATT', 'B2', true],
  ])
  // The first sentence counts; the rest stays under examination.
  const later = 'Socket welds in line class A1 shall be exempt from NDE. Socket welds shall not require radiography.'
  // One entry for A1 is expected. A second one with an empty class would widen the exemption to
  // socket welds everywhere.
  assert.deepEqual(exempt(later), [['SW', 'A1', false]])
  // Each text comes close to an exemption but lacks something: one is limited by pipe size, others
  // by a service, one denies the exemption, and in one it is preheat that is not required. Wording
  // counts too: "need not be radiographed" gives nothing, although "shall not require radiography"
  // does. The last text grants its exemption under an item for one material and service, which
  // must not spread to the rest.
  for (const text of [
    'Where radiography is not required, socket welds shall be examined by MT or PT.',
    'Fillet welds on pipe under 2 inches need not be radiographed; all others shall be.',
    'Socket welds in utility services shall be exempt from radiography.',
    'Socket welds in steam service shall be exempt from radiography.',
    'Socket welds shall not be exempt from examination.',
    'Fillet welds shall be made under cover; preheat is not required.',
    'Socket welds need not be radiographed.',
    'Minimum examination is as follows:\na. Stainless steel in air service: 5% RT. Socket welds are exempt from NDE.',
  ])
    assert.deepEqual(exempt(text), [], text)
})

test('a table leaves the joints of a line class to visual examination', () => {
  // Cells are set apart here by padding of varying width, so the columns must be found from runs
  // of spaces, not from a fixed number of them. One heading covers two joints, "Socket and Branch
  // Welds", and each cell below it speaks for both.
  const { nde, ndeExcl } = parseSpec(`4.1 Extent of examination shall be as follows:
Piping Class   Service              Butt Welds   Socket and Branch Welds   Remarks
A1A            Hydrocarbon          5% RT        Visual                    -
B1A            Steam                10% RT       Visual                    -
B3S            Wet H2S              100% RT      100% MT                   Seal welds are exempt from NDE`).values
  // A "Visual" cell under the shared heading yields two exemptions, SW and BR, with the visual
  // flag set. B3S asks for 100% MT of the same joints and so exempts neither. What it does exempt
  // comes from its remark on seal welds, which says nothing of visual examination and leaves the
  // flag false.
  assert.deepEqual(
    ndeExcl.map(({ jointType, lineClass, visualOnly }) => [jointType, lineClass, visualOnly]),
    [
      ['SW', 'A1A', true],
      ['BR', 'A1A', true],
      ['SW', 'B1A', true],
      ['BR', 'B1A', true],
      ['SEAL', 'B3S', false],
    ],
  )
  // The four extents are RT of butt welds for the three classes, and the MT of B3S, which stays
  // one entry for both of its joints.
  assert.equal(nde.length, 4)
})

// In the first two rows both values stand in one sentence, and the earlier one counts, which is
// also the greater. In the other two they stand in different clauses, and the value of 8.2 counts
// over that of 8.1.
test('where clauses differ, the last one counts, and all that they say is kept', () => {
  // A row holds the text, the name of the value, all values found in document order, and the one
  // that counts. Holding times are in minutes, so 8 hours are 480 and 2 hours 120. Continuity is
  // in months.
  const texts: [string, SingleValue, number[], counts: number][] = [
    [
      'Process lines shall be hydrotested at 1.5 times and slurry lines at 1.25 times the design pressure.',
      'hydro',
      [1.5, 1.25],
      1.5,
    ],
    ['The test pressure shall be held for 8 hours in pipelines and for 2 hours in stations.', 'hold', [480, 120], 480],
    // However plainly each says it; a heat treatment's holding time is none.
    [
      'The hydrostatic test pressure shall be held for 30 minutes.\n8.2 The pressure shall be held for 10 minutes before the inspection.\n9 PWHT\n9.1 The holding time shall be 1 hour.',
      'hold',
      [30, 10],
      10,
    ],
    [
      'Welder continuity ends after 6 months.\n8.2 Welders who have not welded for three months shall be requalified.',
      'continuity',
      [6, 3],
      3,
    ],
  ]
  for (const [text, at, expected, counts] of texts) {
    // Clause number 8.1 goes in front of the first line, which is why further clauses within the
    // texts go on with 8.2.
    const { values } = parseSpec(`8.1 ${text}`)
    // Both values have to be kept, since a person who checks them is shown that the clauses
    // differ. In the row with a heat treatment the list ends after 30 and 10; the hour of clause
    // 9.1 would appear as 60.
    assert.deepEqual(
      values.said![at]!.map(({ value }) => value),
      expected,
    )
    // singleValue picks from the same values what the rest of the program works with, so the list
    // and the choice are checked on one parse.
    assert.equal(singleValue(values, at), counts, text)
  }
  // Said twice, said in a part on other work, or said of another test, it is sure all the same.
  const sure = [
    '4 PUMPS\n4.1 Casings shall be hydrotested at 2 times the design pressure.',
    '5 PIPING\n5.1 Hydrostatic test: 1.5 x DP. Pneumatic test: 1.1 x DP.',
    '5.2 Piping shall be hydrotested at 1.5 times the design pressure.',
  ]
  // The factor 2 belongs to pump casings and 1.1 to the pneumatic test, so neither competes with
  // 1.5, which two clauses give alike. No holding time is stated, and the object has no key for
  // it.
  assert.deepEqual(parseSpec(sure.join('\n')).values.hydro, { factor: 1.5 })
})

test('the other values that a project can be set up to', () => {
  // The type parameter ties the result to the name, so read('hydro', …) has the type of that
  // field. The text becomes clause 8.1, which the expectations on clauses rely on.
  const read = <Name extends keyof KeyValues>(name: Name, text: string) => parseSpec(`8.1 ${text}`).values[name]
  // "Two (2) hours" states one figure twice and must be read once: 2 × 60 gives 120 minutes.
  const hydro = 'The test pressure shall be 1.5 times the maximum working pressure, held for two (2) hours.'
  assert.deepEqual(read('hydro', hydro), { factor: 1.5, holdMinutes: 120 })
  // A pneumatic test has a factor of its own that must not pass for the hydrotest's. Without a
  // find the field is an empty object, not undefined.
  assert.deepEqual(read('hydro', 'Pneumatic tests shall be at 1.1 times the design pressure.'), {})
  // Nitrogen marks the test as one with gas even where the word "pneumatic" is missing.
  assert.deepEqual(read('hydro', 'Pressure test with nitrogen at 1.1 times design pressure.'), {})
  // The factor and the holding time keep their clauses apart, since they can come from different
  // ones. keyValueRows joins the two and cites 8.1 once.
  assert.deepEqual(read('at', hydro), { hydro: '8.1', hold: '8.1' })
  // The unit is part of each name, so the figures are converted: "annually" is 12 months and "one
  // month" 30 days of turnover. Where 3 days for a test pack and 30 days for the whole job book
  // stand together, the whole book counts. A repair limit can have decimals, as 2.5 shows.
  const single: [string, keyof KeyValues, number][] = [
    ['Welders who have not welded with a process for six (6) months shall be requalified.', 'continuityMonths', 6],
    ["The certificate of each welder's qualification shall be confirmed every six months.", 'continuityMonths', 6],
    ['A welder with more than 5% repairs over any 100 welds will be disqualified.', 'repairLimit', 5],
    ['Welder qualifications expire after 3 months without use of the process.', 'continuityMonths', 3],
    ['Where the repair rate exceeds 2.5% the welder shall be retrained.', 'repairLimit', 2.5],
    ['The maximum weld repair rate shall be 3% per welder.', 'repairLimit', 3],
    ['The maximum reject rate is 3 percent per welder.', 'repairLimit', 3],
    ["If more than 3 % of a welder's radiographed welds are rejected, he shall be retrained.", 'repairLimit', 3],
    ['Records shall be retained for five years.', 'retentionYears', 5],
    ['Store radiographs for ten years.', 'retentionYears', 10],
    ['Gauges shall be calibrated every six months.', 'calibrationMonths', 6],
    ['Measuring equipment shall be calibrated at least annually.', 'calibrationMonths', 12],
    ['Hand over each test pack within 3 days and the whole job book within 30 days.', 'turnoverDays', 30],
    ['Continuity records shall show use of the process in each six-month period.', 'continuityMonths', 6],
    ['Records shall be held for ten years.', 'retentionYears', 10],
    ['If a welder does not weld for 6 months, his certificate is void.', 'continuityMonths', 6],
    ['Gauges shall have been calibrated less than 6 months before the test.', 'calibrationMonths', 6],
    ['The final dossier shall be sent at the latest one month after the test.', 'turnoverDays', 30],
    ['Deliver the data books not later than 30 days after mechanical completion.', 'turnoverDays', 30],
    ['Welder approvals shall be signed every 6 months by the coordinator.', 'continuityMonths', 6],
  ]
  for (const [text, name, value] of single) assert.equal(read(name, text), value, text)
  // Short notes without a verb count as well, and "min." is a minimum in front of a figure but
  // minutes behind it.
  const inShort = 'Hydrotest: Minimum test pressure: 1.5 x design pressure. Duration: minimum 30 min.'
  assert.deepEqual(read('hydro', inShort), { factor: 1.5, holdMinutes: 30 })
  // The comma in "1,43" is a decimal one: reading it as a separator of thousands would give 143.
  // The second sentence says "It", so its 30 minutes must be tied to the test pressure before it.
  const inEurope =
    'The test pressure shall be 1,43 times the maximum allowable pressure PS. It shall be held for 30 minutes.'
  assert.deepEqual(read('hydro', inEurope), { factor: 1.43, holdMinutes: 30 })
  // The symbol PS is enough as the pressure that the factor refers to, without the words around
  // it.
  assert.deepEqual(read('hydro', 'The test pressure shall be 1,43 x PS.'), { factor: 1.43 })
  // A percentage of the design pressure is a factor too: 150 / 100 gives 1.5. The 110% in clause
  // 8.2 is of a test with air and changes nothing.
  const withAir =
    'Hydrostatic test: 150% of design pressure, 2 hours minimum.\n8.2 Air test: 110% of operating pressure.'
  assert.deepEqual(read('hydro', withAir), { factor: 1.5, holdMinutes: 120 })
  // The second sentence does not say what is held. The section title and the sentence before it
  // tie the 30 minutes to the test.
  const underTitle = '4 TEST\nTest at 1.5 times the design pressure. Hold for 30 minutes before inspection.'
  assert.deepEqual(parseSpec(underTitle).values.hydro, { factor: 1.5, holdMinutes: 30 })
  // Each text shares words with a pressure test but is about something else: hydrogen lines, the
  // dwell time of a penetrant, test coupons, the audit of a laboratory. Their hours and minutes
  // must not become a holding time.
  for (const text of [
    'Weld hydrogen lines dry; preheat to 100 °C for 2 hours.',
    'In penetrant testing the dwell time shall be held for 10 minutes before the inspection.',
    'Test coupons shall be heat treated during 2 hours.',
    'The audit of the test laboratory lasts 8 hours.',
  ])
    assert.deepEqual(read('hydro', text), {}, text)
  // Painting and insulation in the title must not keep the parser from reading a section that is
  // about testing as well.
  const besidePaint = '7 TESTING, PAINTING AND INSULATION\nTest at 1.5 times the design pressure.'
  assert.deepEqual(parseSpec(besidePaint).values.hydro, { factor: 1.5 })
  // A rate that has to be reported is not yet a limit that a welder must keep to, so the value
  // stays undefined.
  assert.equal(read('repairLimit', 'Repair rate of any welder exceeding 5% shall be reported.'), undefined)
  // "Held for 3 years" is said of inspectors and their certificates; in the list above, the same
  // verb with records does count as retention.
  assert.equal(read('retentionYears', 'Inspectors shall have held their certificates for 3 years.'), undefined)
  // The 24 months say how long certificates stay on file, not how long a welder may go without
  // using a process.
  const filed = 'Valid welder certificates shall be signed and kept on file for at least 24 months.'
  assert.equal(read('continuityMonths', filed), undefined)
  // A holding time is reported without a factor, so callers must expect either part of hydro to be
  // missing.
  assert.deepEqual(read('hydro', 'The pressure test shall last 30 minutes.'), { holdMinutes: 30 })
  const short = ['The test pressure shall be held 30 minutes.', 'Pressure test with water, test time min. 30 min.']
  for (const text of short) assert.deepEqual(read('hydro', text), { holdMinutes: 30 }, text)
  // "Kept" means the same as "held" once the sentence before has named the test pressure.
  // Elsewhere it can refer to records.
  const kept = 'The test pressure is 1.5 times of design pressure. It shall be kept for 10 minutes.'
  assert.deepEqual(read('hydro', kept), { factor: 1.5, holdMinutes: 10 })
  // Lettered clauses inherit from their title as numbered ones do: D.2 names no test, and "D.
  // Pressure test" supplies it.
  const lettered = 'D. Pressure test\nD.1 Water only.\nD.2 Hold for 30 minutes.'
  assert.deepEqual(parseSpec(lettered).values.hydro, { holdMinutes: 30 })
  // With the 8.1 of the helper in front, "Pressure tests" becomes the title of 8.1, and the clause
  // 8.1.1 below it takes its subject from there.
  assert.deepEqual(read('hydro', 'Pressure tests\n8.1.1 The holding time is at least 30 min.'), { holdMinutes: 30 })
  // "Until all joints are examined" gives no figure. The minimum that follows does, and one hour
  // becomes 60 minutes.
  const atLeast = 'The test pressure shall be held until all joints are examined, and not less than one hour.'
  assert.deepEqual(read('hydro', atLeast), { holdMinutes: 60 })
  // "For at least 4 hours" and "4 hrs" both come to 4 × 60 = 240 minutes, with no word about
  // holding in either sentence.
  const longTests = ['Hydrotest for at least 4 hours.', 'The duration of the hydrotest shall be 4 hrs.']
  for (const text of longTests) assert.deepEqual(read('hydro', text), { holdMinutes: 240 }, text)

  // The clause and the kind of point are dropped here; tests that need the point read the notices
  // directly.
  const notices = (text: string) => read('notices', text).map(notice => [notice.value, notice.unit, notice.for])
  // Hold and witness points share one label, so a sentence that names both yields a single notice.
  assert.deepEqual(notices("48 hours' notice shall be given for hold and witness points."), [
    [48, 'hours', 'Hold and witness points'],
  ])
  // Two periods give two notices with the same label. This helper hides which is for which point,
  // so the swapped order would pass unnoticed if the figures were equal.
  assert.deepEqual(notices('24 hours notice shall be given for witness points and 48 hours for hold points.'), [
    [24, 'hours', 'Hold and witness points'],
    [48, 'hours', 'Hold and witness points'],
  ])
  assert.deepEqual(notices('The Engineer shall be notified at least 48 hours before each hydrotest.'), [
    [48, 'hours', 'Pressure tests'],
  ])
  // Weeks are turned into days, 2 × 7 = 14, while hours stay hours, as the 48 above shows.
  assert.deepEqual(notices("Two weeks' notification of witness points is required."), [
    [14, 'days', 'Hold and witness points'],
  ])
  // The letter alone, in "a W point", is enough to tell a witness point.
  assert.deepEqual(notices('A notice shall be submitted 24 hours before a W point.'), [
    [24, 'hours', 'Hold and witness points'],
  ])
  assert.deepEqual(notices('The Company shall be informed 3 days prior to each hydrotest.'), [
    [3, 'days', 'Pressure tests'],
  ])
  // The point is H or W where each has a period of its own. "In advance" stands at the end of the
  // sentence but holds for both figures.
  const byPoint = parseSpec('Notify of hold points 5 days, of witness points 3 days in advance.').values.notices
  assert.deepEqual(
    byPoint.map(({ value, point }) => [value, point]),
    [
      [5, 'H'],
      [3, 'W'],
    ],
  )
  // "Tests" alone could be tests of many kinds; the section title "Testing" is what makes them
  // pressure tests.
  assert.deepEqual(
    parseSpec('5 Testing\nThe Engineer shall have 2 days notice of tests.').values.notices[0]?.for,
    'Pressure tests',
  )
  // The counterpart of the case above: the same title must not turn a notice before radiography
  // into one for pressure tests. The label falls back to the general "Notification".
  const ofFilms = '5 Testing\nThe Engineer shall be notified 24 hours before radiography.'
  assert.equal(parseSpec(ofFilms).values.notices[0]?.for, 'Notification')
  assert.deepEqual(notices('Our engineer must be told 24 h before each hydrotest.'), [[24, 'hours', 'Pressure tests']])
  // None of these uses the word "notice" or "notify"; a call, a message with an advance and an
  // invitation have to be recognised. "Two" and "2" give the same figure.
  const inOtherWords = [
    'Hydrotest: call the inspector two days ahead.',
    'The date of the hydrotest must be communicated with an advance of at least 2 days.',
    'The hydrotest is witnessed by the surveyor, who is invited 2 days before.',
  ]
  for (const text of inOtherWords) assert.deepEqual(notices(text), [[2, 'days', 'Pressure tests']], text)
  // "Will witness it" is a verb here and no witness point, so the notice stays with the test.
  const attended = parseSpec('5 Hydrotest\nThe Owner shall have 2 days notice of the test and will witness it.').values
  assert.equal(attended.notices[0]?.for, 'Pressure tests')
  // Each figure must go to its own point although the words come in the order point, then period,
  // the reverse of "48 hours for hold points".
  const isPoint = 'Notice for hold points is 3 working days, for witness points 2 working days.'
  assert.deepEqual(
    parseSpec(isPoint).values.notices.map(({ value, point }) => [value, point]),
    [
      [3, 'H'],
      [2, 'W'],
    ],
  )
  // Working days are a unit of their own and are not turned into calendar days. The index leaves
  // the notice for witness points out of this comparison.
  const invited = 'Invite the Owner to hold points 5 working days and to witness points 3 working days in advance.'
  assert.deepEqual(notices(invited)[0], [5, 'working days', 'Hold and witness points'])
  // The row has no sentence at all. What the 72 hours are for comes from its first cell, and that
  // they are a notice from the column heading.
  assert.deepEqual(notices('Notices\nEvent   Advance notice\nHydrotest   72 hours'), [[72, 'hours', 'Pressure tests']])

  // Role and certificate are joined the way keyValueRows shows them; the clause is left out.
  const certs = (text: string) => read('certs', text).map(({ role, cert }) => `${role}: ${cert}`)
  // Where either level will do, the lower one is what must at least be met, so Level II is the
  // requirement.
  assert.deepEqual(certs('NDE personnel shall be certified to Level II or Level III.'), [
    'NDE Technician: NDE Level II',
  ])
  // The sentence names no role. The practice for qualifying NDE personnel that it cites is enough
  // to assign the level to the NDE technician.
  assert.deepEqual(certs('Level III per SNT-TC-1A is required.'), ['NDE Technician: NDE Level III'])
  assert.deepEqual(certs('An AWS Certified Welding Inspector shall be on site as inspector.'), ['QC Inspector: CWI'])
  // Alternatives end up in one certificate text, in the parser's order and not in that of the
  // sentence, where CSWIP 3.1 comes first.
  assert.deepEqual(certs('Inspectors shall hold CSWIP 3.1 or AWS CWI.'), ['QC Inspector: CWI or CSWIP 3.1'])
  // The subject of the sentence decides the role. The word "inspector" at its end belongs to the
  // certificate and must not add a QC Inspector.
  assert.deepEqual(certs('The QC Manager shall be an AWS CWI certified inspector.'), ['QC Manager: CWI'])
  // A semicolon parts two statements with a role each, and "quality manager" is filed under the
  // same name as "QC Manager" above.
  assert.deepEqual(certs('Inspectors shall be CWI certified; the quality manager shall be an SCWI.'), [
    'QC Inspector: CWI',
    'QC Manager: SCWI',
  ])

  // B31.3 is named twice, once with an edition. The bullet has no number and falls under clause
  // 2.1 above it.
  const codes = '2 CODES\n2.1 Work to ASME B31.3-2020.\n- ASME Section IX Welding\n6.4 ASME B31.3 and AWS D1.1 hold.'
  // The key leaves out spaces and the edition, so the mention in 6.4 is the same code as that in
  // 2.1 and adds no entry. The text and clause of the first mention are kept, edition included.
  assert.deepEqual(
    parseSpec(codes).values.codes.map(({ key, text, clause }) => [key, text, clause]),
    [
      ['ASMEB31.3', 'ASME B31.3-2020', '2.1'],
      ['ASMESECTIONIX', 'ASME Section IX Welding', '2.1'],
      ['AWSD1.1', 'AWS D1.1', '6.4'],
    ],
  )
  // Their four figures are no edition.
  const standards =
    'Work to ASME BPVC Sections II and V, ASME IX, API 1104, API 1169, 49 CFR Part 192, EN ISO 5817 and EN ISO 9712:2021.'
  // One phrase can name two codes: "Sections II and V" gives two keys. The 2021 after the colon is
  // an edition and goes, whereas 1104 and 1169 are the standards' own numbers and stay. "EN ISO"
  // is keyed as ISO, and 49 CFR comes last although the text names it earlier, so the order is not
  // that of the sentence.
  assert.deepEqual(
    read('codes', standards).map(({ key }) => key),
    ['ASMESECTIONII', 'ASMESECTIONV', 'ASMESECTIONIX', 'API1104', 'API1169', 'ISO5817', 'ISO9712', '49CFR192'],
  )
})
