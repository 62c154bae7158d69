/*
 * Feeds small NDE reports, most written inline and some taken from fixtures, to parseNDEReport and
 * compares the welds, results and heading values that come back. Most tests go through read, which
 * lays the text out with printed, parses it against a log of known welds and folds the rows into a
 * record from weld id to result. An empty result means that the weld was found but left undecided,
 * while a missing key means that it got no row. Passing [] as the layout tests the reading of text
 * alone. Tests that need several rows of one weld, a method for each row or a given order of day
 * and month call parseNDEReport themselves.
 */
import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { printed } from '../testing/printed-page.ts'
import type { KnownWeld } from './known-welds.ts'
import { parseNDEReport } from './report.ts'

/**
 * The path starts from the folder of this test, not from the working directory, so the tests can
 * be started from anywhere. The name goes without ".txt". A fixture that does not exist makes
 * readFileSync throw, which fails the test that asked for it.
 */
const paper = (name: string) => readFileSync(join(import.meta.dirname, '../fixtures/nde', `${name}.txt`), 'utf8')

/** Welds of a project as "DRAWING/NUMBER", which also is their id. */
const log = (...ids: string[]): KnownWeld[] =>
  ids.map(id => ({ id, drawing: id.split('/')[0], weldNo: id.split('/')[1] }))

/** The text as the host gives it: wide gaps tell that cells are apart, but no longer where they stood. */
const withoutLayout = (text: string) => text.replace(/ {2,}/g, '   ')

/**
 * The default layout is taken where the argument is left out. An empty array is a value of its
 * own, so read(text, known, []) parses without positions and does not fall back to printed(text).
 */
function read(text: string, known: KnownWeld[], layout = printed(text)) {
  // The order of day and month is not passed on here, so a date such as 04/03/2026 is read by the
  // parser's own rule. A test that has to set the order calls parseNDEReport with a fourth
  // argument.
  const report = parseNDEReport(text, known, layout)
  // One entry for each weld id: where a weld has rows for two methods, the later row replaces the
  // earlier one, so such tests must look at report.rows themselves. The ids hold a slash or
  // letters and are never plain integers, so the record keeps the order of the rows. The many
  // checks of Object.values(rows) depend on that.
  const rows = Object.fromEntries(report.rows.map(row => [row.weldId, row.result]))
  const unmatched = report.unmatched.map(row => row.token)
  // The spread has to come first, so that the folded rows and the bare tokens take the place of
  // the parser's own lists. Whatever else the report holds passes through as it is.
  return { ...report, rows, unmatched }
}

test('a reject in any view rejects the weld, also when the table goes on over the page', () => {
  const text = paper('rt-views-over-two-pages')
  // Everything but the four names taken out lands in header, and the strict comparison below
  // covers it as a whole. A field added to the parsed report therefore fails this test until it is
  // listed here, too. The log gives W-14 no drawing, which makes its id "/W-14".
  const { found, empty, rows, unmatched, ...header } = read(text, log('LOM-ISO-101/W-12', 'LOM-ISO-101/W-13', '/W-14'))
  assert.deepEqual(header, {
    method: 'RT',
    reportNo: 'HIS-RT-0417',
    revision: '0',
    date: '2026-04-08',
    technician: 'Oskar Lind',
    level: 'II',
    procedure: 'HIS-RT-P02',
    client: 'Northmoor Energy',
    otherDrawing: '',
    unread: 0,
    format: 'table',
  })
  // W-13 must come out as a reject although the table breaks over two pages, and W-14 as a
  // repaired weld that was accepted. W-901 is not in the log, so it may appear among the unmatched
  // tokens alone.
  assert.deepEqual(rows, { 'LOM-ISO-101/W-12': 'Accept', 'LOM-ISO-101/W-13': 'Reject', '/W-14': 'Repaired - Accept' })
  assert.deepEqual(unmatched, ['W-901'])
  assert.deepEqual(found, { method: true, reportNo: true, date: true, technician: true, rows: true })
  assert.equal(empty, false)
})

test('marks in accept and reject columns, under the drawing that heads them', () => {
  // Weld 12 is in the log under two drawings, so its number does not tell which is meant. Both
  // have to get a row, and 13 and 14 have to land on ISO-102, where the log has them.
  const { rows } = read(paper('pt-marks-in-two-columns'), log('ISO-101/12', 'ISO-102/12', 'ISO-102/13', 'ISO-102/14'))
  assert.deepEqual(rows, {
    'ISO-102/12': 'Accept',
    'ISO-102/13': 'Reject',
    'ISO-102/14': 'Accept',
    'ISO-101/12': 'Accept',
  })
})

test('welds of steelwork are told apart by the mark of their piece, not by the line of the report', () => {
  // Both rows are about a weld "2", so the piece mark alone tells B102/2 from C7/2. The first
  // column counts 1 and 2 as well and must not be read as a weld number. B101/2 is in the log and
  // may get no row.
  const text = `Report of UT of Welds   Report no. UT-2
Line   Piece Mark   Weld No   Indication rating   Evaluation
1      B102         2         +5                  Accept
2      C7           2         -5                  Reject`
  const { rows } = read(text, log('B101/2', 'B102/2', 'C7/2'))
  assert.deepEqual(rows, { 'B102/2': 'Accept', 'C7/2': 'Reject' })
  // A count of welds names none of them.
  const counted = `Magnetic Particle Report   Report no. MT-2
Piece    Qty Welds   Accept   Reject
B101     2           X
C7       2                    X`
  // Read as a weld number, the quantity 2 would accept B101/2 and reject C7/2. Rows without a
  // result are allowed here, hence the filter: what counts is that no result is put on a weld.
  assert.deepEqual(Object.values(read(counted, log('B101/1', 'B101/2', 'C7/1', 'C7/2')).rows).filter(Boolean), [])
})

test('columns in another order, weld numbers without their letters', () => {
  // The log has "W-" and "FW-" before its numbers, and the ids that come back carry those
  // prefixes, whatever the paper leaves out. The four figures differ, so each can stand for one
  // weld of the log.
  const known = log('/W-4020', '/W-4021', '/W-4022', '/FW-4023')
  const { rows } = read(paper('ut-columns-in-another-order'), known)
  assert.deepEqual(rows, { '/W-4020': 'Accept', '/W-4021': 'Reject', '/W-4022': 'Reject', '/FW-4023': 'Accept' })
})

test('with and without the page layout: item numbers are no welds, and a row may name several', () => {
  // Each entry holds a fixture, the log and the expected record. HP-ISO-0045/4 is in the log but
  // not in the expected record, so an item number 4 that was taken for a weld would show up as a
  // key too many.
  const papers: [string, KnownWeld[], Record<string, string>][] = [
    [
      'rt-joints-as-plain-numbers',
      log('HP-ISO-0044/12', 'HP-ISO-0044/13', 'HP-ISO-0045/12', 'HP-ISO-0045/14', 'HP-ISO-0045/4'),
      {
        'HP-ISO-0044/12': 'Reject',
        'HP-ISO-0044/13': 'Accept',
        'HP-ISO-0045/12': 'Accept',
        'HP-ISO-0045/14': 'Repaired - Accept',
      },
    ],
    [
      'mt-several-joints-on-a-row',
      log('/W-1', '/W-2', '/W-3', '/W-4', '/W-5', '/W-6', '/W-7', '/W-8'),
      {
        ...{ '/W-1': 'Accept', '/W-2': 'Accept', '/W-3': 'Accept', '/W-4': 'Accept', '/W-5': 'Reject' },
        ...{ '/W-6': 'Accept', '/W-7': 'Reject', '/W-8': 'Repaired - Accept' },
      },
    ],
  ]
  // Each paper is read twice, with positions and then with its gaps cut to three blanks and no
  // layout. The results have to be the same, so neither way of reading may lean on something that
  // the other cannot know.
  for (const [name, known, expected] of papers) {
    assert.deepEqual(read(paper(name), known).rows, expected, name)
    assert.deepEqual(read(withoutLayout(paper(name)), known, []).rows, expected, `${name} without layout`)
  }
})

test('of a row that has lost a blank cell the weld is known by the log', () => {
  // In the second row the drawing is missing and the rest has moved one place to the left: "13" is
  // now second, where the drawing belongs, and 6" third, where the joint belongs. That the log has
  // a weld 13 on drawing A settles it. A/3 may get no row.
  const known = log('A/12', 'A/13', 'A/3')
  const text = `
Item   Drawing   Joint   Size   Result
1      A         12      6"     Accept
2      13   6"   Reject`
  // The empty layout matters here: with positions a blank cell could be seen as a gap, while the
  // plain text has nothing left to show where it was.
  assert.deepEqual(read(text, known, []).rows, { 'A/12': 'Accept', 'A/13': 'Reject' })
})

test('the ticked choice rejects the weld of the sheet, a comment no other one', () => {
  // Two traps are set. FW5 is in the log and is named in the comment, but the sheet is about FW6.
  // And the report has a second day, 19/03/2026, besides the day of the test. As 19 can be no
  // month, the day comes first, which makes 05/03/2026 the 5th of March.
  const text = `
Liquid Penetrant Examination   Report No.: PT-26-018   Date of test: 05/03/2026
Drawing No.: R-47-1   Weld No.: FW6                    Report date: 19/03/2026
Comments: Replaces FW5, which was cut out.
Results:   Accept [ ]   Reject [X]   Info [ ]`
  const known = log('R-47-1/FW5', 'R-47-1/FW6')
  for (const layout of [printed(text), []]) {
    const { rows, date } = read(text, known, layout)
    assert.deepEqual(rows, { 'R-47-1/FW6': 'Reject' })
    assert.equal(date, '2026-03-05')
  }
})

test('values far to the left of their centred labels, and a remark between the rows', () => {
  // A character is taken as five units wide, so "Accept" at 352 ends at 382.
  const cell = (s: string, x0: number) => ({ s, x0, x1: x0 + 5 * s.length })
  // No value overlaps its label. "Accept" reaches from 352 to 382, while "Result" begins at 415,
  // and "300" ends at 207, while "Length" begins at 250. The values stand 58, 58 and 63 units to
  // the left of their labels, so what tells their columns is the almost even shift. The long
  // remark crosses several columns and must neither join them nor end the table.
  const lines = [
    [cell('Weld', 90), cell('Length', 250), cell('Result', 415)],
    [cell('W-1', 32), cell('300', 192), cell('Accept', 352)],
    [cell('Remark: scanned from one side only, because of the flange behind it', 32)],
    [cell('W-2', 32), cell('300', 192), cell('Reject', 352)],
  ].map(cells => ({ text: cells.map(({ s }) => s).join('   '), cells }))
  // The layout is handed over as built above, because printed(text) would derive other positions
  // from the joined text, where three blanks part the cells.
  const { rows } = read(lines.map(line => line.text).join('\n'), log('/W-1', '/W-2'), [{ page: 1, lines }])
  assert.deepEqual(rows, { '/W-1': 'Accept', '/W-2': 'Reject' })
})

test('whatever is no sure accept leaves the weld undecided, and in sight', () => {
  const text = `
RADIOGRAPHIC REPORT
Joint No.   Film   Observation   Result
J-04        A      NSD           ACC
            B      LOP 20 mm     REP
J-05        A      NSD           Complies
            B      Root LOF      Rejectable
J-06        A      Low density   Reshoot
            B      NSD           ACC
J-07        A      Fogged        Retake
J-08        A      NSD           ACC
            B      NSD           See RT-31
J-09        A      NSD
J-07        A RS   NSD           ACC`
  // One bad film rejects J-04 and J-05. J-06 stays open, as its film A has to be shot again and no
  // later row shows that. J-07 is settled by its retake "A RS", although other welds stand between
  // the two rows. "See RT-31" sends the reader elsewhere, and J-09 has no result at all, so both
  // stay undecided.
  const { rows } = read(text, log('/J-04', '/J-05', '/J-06', '/J-07', '/J-08', '/J-09'))
  assert.deepEqual(rows, {
    ...{ '/J-04': 'Reject', '/J-05': 'Reject', '/J-06': '', '/J-07': 'Accept', '/J-08': '', '/J-09': '' },
  })
})

test('a film to be shot again leaves the weld open, and the alloy that was found decides a PMI report', () => {
  // In the first table the accepted view 12-0 does not answer for 0-12, which has "RS", so W-1
  // stays open. In the second the codes 1 and 2 mean something through the line below the table
  // alone. In the third "No match" has to reject although it contains the word that accepts.
  const cases: [string, Record<string, string>][] = [
    ['View   Disp.\nW-1   0-12   RS\nW-1   12-0   ACC\nW-2   0-12   ACC', { '/W-1': '', '/W-2': 'Accept' }],
    ['Code   Result\nW-1   00   1\nW-2   04   2\n\n1 = Accepted, 2 = Rejected', { '/W-1': 'Accept', '/W-2': 'Reject' }],
    ['Alloy   Status\nW-1   316L   Match\nW-2   304L   No match', { '/W-1': 'Accept', '/W-2': 'Reject' }],
  ]
  // Each gap of three blanks becomes ten, which sets the columns far apart before the text is laid
  // out. The table itself is the message of the assertion, so a failure names its case.
  for (const [table, results] of cases)
    assert.deepEqual(read(`Weld   ${table}`.replace(/ {3}/g, '          '), log('/W-1', '/W-2')).rows, results, table)
})

test('a report on a drawing that the project does not have says so', () => {
  // Heading, weld of the log, and the drawing that should be reported as foreign. "3001 Sh. 2"
  // shares its number with P-3001-A1 and so is not foreign. A log without drawings gives nothing
  // to compare with, so BP-14-MS is not reported. ISO 17640-B is a standard, not an isometric.
  const cases: [string, string, string][] = [
    ['Drawing No: BP-14-001', 'ISO-3001/W-14', 'BP-14-001'],
    ['Drawing No: ISO-3001', 'ISO-3001/W-14', ''],
    ['Isometric: 3001 Sh. 2', 'P-3001-A1/W-14', ''],
    ['Drawing No: BP-14-MS', '/W-14', ''],
    ['Evaluated to ISO 17640-B', 'ISO-3001/W-14', ''],
  ]
  for (const [heading, weld, other] of cases) {
    const report = read(`UT REPORT\n${heading}\n\nWeld No   Size   Result\n14        4      Accept`, log(weld))
    assert.equal(report.otherDrawing, other, heading)
  }
})

test('a weld on a drawing that the log lacks is not the one of the same number elsewhere', () => {
  const table = (...rows: string[]) => ['RT REPORT\n', 'Weld No   Drawing   Result', ...rows].join('\n')
  // W-02 is in the log, but on ISO-9, while the row names P-1001. To put the reject on ISO-9/W-02
  // would mark a weld that was never examined, so the number has to come back as unmatched.
  const both = read(table('W-01      ISO-1     Accept', 'W-02      P-1001    Reject'), log('ISO-1/W-01', 'ISO-9/W-02'))
  assert.deepEqual([both.rows, both.unmatched], [{ 'ISO-1/W-01': 'Accept' }, ['W-02']])
  // Some other drawing of the log has a number in common with it.
  const alone = read(table('W-02      P-1001    Reject'), log('1001-P-204/W-7', 'ISO-9/W-02'))
  // P-1001 and 1001-P-204 both contain 1001. That is too little to call them the same drawing, so
  // the reject must not reach ISO-9/W-02 and no weld gets a row.
  assert.deepEqual([alone.rows, alone.unmatched], [{}, ['W-02']])
})

test('a drawing or weld number that scanning misread is the one that the project knows', () => {
  // The misread characters are those that look alike: "1SO" for ISO, "150" for ISO, and the letter
  // O for the zero in FW-10. W-1 and W-2 are in the log under both drawings, so the drawing has to
  // be recovered before the weld can be told.
  const text =
    'RT REPORT\n\nWeld No   Drawing   Result\nW-1       1SO-23    Accept\nW-2       150-24    Reject\nFW-1O     ISO-24    Reject'
  const known = log('ISO-23/W-1', 'ISO-24/W-1', 'ISO-23/W-2', 'ISO-24/W-2', 'ISO-24/FW-10')
  // The page is marked as scanned by ocr, set on a copy of each page that printed made. The text
  // is passed on with its errors.
  const layout = printed(text).map(page => ({ ...page, ocr: true }))
  const { rows, otherDrawing } = read(text, known, layout)
  assert.deepEqual(
    [rows, otherDrawing],
    [{ 'ISO-23/W-1': 'Accept', 'ISO-24/W-2': 'Reject', 'ISO-24/FW-10': 'Reject' }, ''],
  )
})

test('a number beside the middle of its films belongs to all of them', () => {
  // The number of each joint stands on the second of its three films, so the film above it has to
  // be counted to the joint below and not to the one before. The two arguments are those first
  // films, and they alone differ between the cases.
  const films = (first: string, second: string) => `
Joint No.   Film    Observation   Result
            ${first}
J-04        B-C     NSD           Accept
            C-A     NSD           Accept
            ${second}
J-05        B-C     NSD           Accept
            C-A     NSD           Accept`
  const known = log('/J-04', '/J-05')
  const cases: [string, string, Record<string, string>][] = [
    ['A-B     NSD           Accept', 'A-B     Crack         Reject', { '/J-04': 'Accept', '/J-05': 'Reject' }],
    // Films with numbers of their own: each weld reaches as far below its number as above it.
    ['41      Crack         Reject', '44      NSD           Accept', { '/J-04': 'Reject', '/J-05': 'Accept' }],
  ]
  for (const [first, second, expected] of cases) assert.deepEqual(read(films(first, second), known).rows, expected)
  // With film 47 there are seven rows for two numbers. J-05 then has one film above it and two
  // below, so the even split no longer works out, and the crack on film 44 may belong to either
  // joint.
  const uneven = `${films('41      NSD           Accept', '44      Crack         Reject')}
            47      NSD           Accept`
  // Both joints stay undecided, since a guess could accept the one that has the crack.
  assert.deepEqual(read(uneven, known).rows, { '/J-04': '', '/J-05': '' })
})

test('ticks under a merged heading, welds that carry their drawing, rows that begin with a line', () => {
  // "Interpretation" stands over "Accept" and "Reject", which have a line of their own. W-3 is
  // ticked as rejected on 0-4 and as accepted on 4-8, and one rejected part rejects the weld. The
  // words "porosity OK" in the remark must not undo that.
  const merged = `
                          Interpretation
Date      Weld No.   Area                      Remarks
                          Accept     Reject
3/18/26   W-3        0-4             X         IF 1/2 in
3/18/26   W-3        4-8  X                    porosity OK
3/18/26   W-4        0-4  X`
  assert.deepEqual(read(merged, log('/W-3', '/W-4')).rows, { '/W-3': 'Reject', '/W-4': 'Accept' })
  // The heading names ISO-007, but a row may overrule it. "ISO-009 drain" moves the second W-1 to
  // the other drawing, and in the third row the drawing is part of the joint number: FH-ISO-009-W2
  // is W-2 on OFS-FH-ISO-009.
  const byItem = `
Drawing OFS-FH-ISO-007
Item            Joint No.       Defect   Accept   Reject
ISO-007 drain   W-1             Nil      X
ISO-009 drain   W-1             Crack             X
Vent            FH-ISO-009-W2   Nil      X`
  const known = log('OFS-FH-ISO-007/W-1', 'OFS-FH-ISO-009/W-1', 'OFS-FH-ISO-009/W-2')
  assert.deepEqual(Object.values(read(byItem, known).rows), ['Accept', 'Reject', 'Accept'])
})

test('what is read below the table, or under other headings, accepts no weld by mistake', () => {
  // Each case has a word or a figure that looks like a result but judges something else: the
  // quality of a film, a surface, the question whether a repair is needed, or one item of a
  // checklist. Where the weld itself has no decision the result must stay empty. A later result
  // takes the place of an earlier one, so "Reject" followed by "Accept" gives "Repaired - Accept".
  const cases: [string, string, Record<string, string>][] = [
    // The next page has no header, and its columns stand elsewhere.
    [
      `Joint   View    Density   OK (Y/N)   Code\nW-1     0-6     2.4       Y\nW-2     0-6     2.4       Y\n\f\n
RT-3381   Page 2 of 2\n        6-0                 2.5                       N           IP`,
      'a page that goes on',
      { '/W-1': 'Accept', '/W-2': '' },
    ],
    [
      'Weld    Size    Result\nW-1     4       Accept\nW-2     4       Accept *\n\n* W-2 rejected until the inside was examined.',
      'a note',
      { '/W-1': 'Accept', '/W-2': '' },
    ],
    [
      'Drawing   Weld No.   Films acc.   Films rej.\nISO-1     W-1        3            0\nTotal     2          3            1',
      'a sum',
      { '/W-1': 'Accept' },
    ],
    [
      'Weld    Film quality   Defect           Length\nW-1     Accepted       Lack of fusion   45\nW-2     Accepted       None',
      'a film that is fine',
      { '/W-1': '', '/W-2': '' },
    ],
    [
      'Weld    Repair (Y/N)   Remarks\nW-1     N\nW-2     Y              porosity',
      'a question',
      { '/W-1': '', '/W-2': 'Reject' },
    ],
    [
      'Weld    Initial result   Final result\nW-1     Accept           Accept\nW-2     Reject           Accept',
      'two results',
      { '/W-1': 'Accept', '/W-2': 'Repaired - Accept' },
    ],
    [
      'Soudure   Qualité film   Défaut      Décision\nW-1       conforme       fissure\nW-2       conforme       fissure     refusé',
      'a film that is fine, under headings in French',
      { '/W-1': '', '/W-2': 'Reject' },
    ],
    [
      'Prüfbericht\nNaht    Oberfläche   Befund\nW-1     i.O.         keiner\nW-2     i.O.         Riss 4 mm',
      'a surface that is fine, in German',
      { '/W-1': '', '/W-2': '' },
    ],
    [
      'Weld    Undercut   Misalignment   Overall\nW-1     OK         OK             OK\nW-2     Yes        OK',
      'a checklist',
      { '/W-1': 'Accept', '/W-2': '' },
    ],
    [
      'Weld    Undercut   Misalignment   Whole\nW-1     OK         OK             OK\nW-2     Yes        OK',
      'a checklist whose last column may be anything',
      { '/W-1': '', '/W-2': '' },
    ],
    [
      'Weld    Sector   Code\nW-1     0-1      1\nW-2     0-1      2\n\nCodes: 1 = acceptable, 2 = repair',
      'codes',
      { '/W-1': 'Accept', '/W-2': 'Reject' },
    ],
    [
      'Weld    Original result   New result\nW-1     Rejected          Accepted\nW-2     Rejected          Rejected',
      'a repair',
      { '/W-1': 'Repaired - Accept', '/W-2': 'Reject' },
    ],
  ]
  // The log also has a weld "2", which is there to be hit by mistake: the sum "Total 2" or a stray
  // figure taken for a weld would add the key "/2" and fail the comparison.
  const known = log('/W-1', '/W-2', '/2')
  for (const [text, what, results] of cases) assert.deepEqual(read(`RT REPORT\n\n${text}`, known).rows, results, what)
})

test('a pipeline report has the station beside the joint or before its number, and a technique is nobody', () => {
  // The station stands in a column of its own and in two rows once more before the joint number.
  // The source line has "Tech.: SWSI", which is how the film was shot, and must not be taken for
  // the name of the technician.
  const text = `
RADIOGRAPHIC EXAMINATION REPORT
Source: X-Ray Crawler     Tech.: SWSI

KP        Joint No.            Observation   Result
12+350    J-0412               NSD           ACC
12+362    KP12+362 J-0413      ESI 45-62     REP
12+374    KP12+374 J-0414 R1   NSD           ACC
12+386    J-0415 RW            NSD           ACC

Interpreted by: R. Krishnan, ASNT Level II`
  // Here the station is part of the weld number in the log, "KP12+350 J-0412", so column and cell
  // have to be put together to find the weld in the first and last rows.
  const joints = ['/KP12+350 J-0412', '/KP12+362 J-0413', '/KP12+374 J-0414', '/KP12+386 J-0415']
  const known = log(...joints, '/KP12+386 J-0415 RW')
  // J-0415 is in the log twice, with and without "RW". The row says "RW", so the new weld gets the
  // accept, and the old one gets no row at all.
  const { rows, technician } = read(text, known)
  assert.deepEqual(rows, {
    '/KP12+350 J-0412': 'Accept',
    '/KP12+362 J-0413': 'Reject',
    '/KP12+374 J-0414': 'Repaired - Accept',
    // Cut out, and welded anew.
    '/KP12+386 J-0415 RW': 'Accept',
  })
  assert.equal(technician, 'R. Krishnan')
  // The same weld is written the other way round, with the station behind the joint and "@"
  // between them. The expected method is UT, although the title has "AUT".
  const automated = `
AUT DAILY REPORT     No. 0099     15.11.2026
Weld Number             Result
J-0412 @ KP12+350       ACCEPTABLE`
  const daily = read(automated, known)
  assert.deepEqual([daily.method, daily.rows], ['UT', { '/KP12+350 J-0412': 'Accept' }])
})

test('what stands below the results rejects no weld', () => {
  // Below the last row stand "Accepted by", "Rejected by" and a sum that counts one reject. Any of
  // them, read as a further view of X-78, would change its result. This is checked with and
  // without positions, as the reading of the text alone cannot see where the table ends by its
  // columns.
  const text = `
Weld ID   Station   Discontinuity    Length   Disposition
X-78      0-12      None                      Accept
X-78      12-24     None                      Accept
Film reader: S. Amadi   Level II   Accepted by: ____   Rejected by: ____
Total: 2            Accepted: 1               Rejected: 1`
  assert.deepEqual(read(text, log('/X-78')).rows, { '/X-78': 'Accept' })
  assert.deepEqual(read(withoutLayout(text), log('/X-78'), []).rows, { '/X-78': 'Accept' })
})

test('without the page layout a tick tells nothing where a cell is blank, and accepts no weld', () => {
  // With positions each X falls under "Acc" or "Rej". Without them a lone X could belong to either
  // column, so view B of W-1 and the row of W-2 become undecided. W-3 stays accepted because "N/A"
  // fills the other column and nothing is missing from its row.
  const text = `
Weld   Drawing   View   Acc   Rej
W-1    ISO-1     A      X     N/A
                 B            X
W-2    ISO-1     A            X
W-3    ISO-1     A      X     N/A`
  const known = log('ISO-1/W-1', 'ISO-1/W-2', 'ISO-1/W-3')
  assert.deepEqual(read(text, known).rows, { 'ISO-1/W-1': 'Reject', 'ISO-1/W-2': 'Reject', 'ISO-1/W-3': 'Accept' })
  assert.deepEqual(read(withoutLayout(text), known, []).rows, {
    ...{ 'ISO-1/W-1': '', 'ISO-1/W-2': '', 'ISO-1/W-3': 'Accept' },
  })
})

test('a page may go on with a rejected view, without repeating the header', () => {
  // The form feed starts a second page with a title line but no column headings. Its first row has
  // no weld number, so film 2 with the slag belongs to J-05, the last weld of the page before.
  // Dropping that row would leave J-05 accepted by film 1 alone.
  const text = `
Weld     Drawing   Film   Defect     Status
J-04     ISO-1     1                 Accepted
J-05     ISO-1     1                 Accepted
\f
RADIOGRAPHIC REPORT   No. RT-867   Date: 04/08/2026
                   2      Slag       Not acceptable
J-06     ISO-1     1                 Accepted`
  const known = log('ISO-1/J-04', 'ISO-1/J-05', 'ISO-1/J-06')
  const expected = { 'ISO-1/J-04': 'Accept', 'ISO-1/J-05': 'Reject', 'ISO-1/J-06': 'Accept' }
  assert.deepEqual(read(text, known).rows, expected)
  assert.deepEqual(read(withoutLayout(text), known, []).rows, expected)
})

test('blocks of a table side by side', () => {
  const known = log('/FW-1', '/FW-2', '/FW-5', '/FW-6')
  // The headings repeat within one line, so each line holds two welds. If a line were read as one
  // row, FW-2 and FW-6 would share the reject that belongs to FW-6 alone.
  const text = `
Weld No   Size   Result    Weld No   Size   Result
FW-1      3      ACC       FW-5      3      ACC
FW-2      3      ACC       FW-6      3      REJ`
  const expected = { '/FW-1': 'Accept', '/FW-2': 'Accept', '/FW-5': 'Accept', '/FW-6': 'Reject' }
  assert.deepEqual(read(text, known).rows, expected)
  assert.deepEqual(read(withoutLayout(text), known, []).rows, expected)
})

test('a report on one drawing, with choices that were printed to be struck out', () => {
  // FW-3 and SW-5 are in the log on both drawings. The expected record has them on BR-ISO-17
  // alone, so the drawing of the report has to settle which is meant.
  const known = log('BR-ISO-16/FW-3', 'BR-ISO-17/FW-3', 'BR-ISO-17/FW-4', 'BR-ISO-16/SW-5', 'BR-ISO-17/SW-5')
  const { rows, reportNo, date } = read(paper('vt-choices-to-strike-out'), known)
  assert.deepEqual(rows, { 'BR-ISO-17/FW-3': 'Accept', 'BR-ISO-17/FW-4': 'Reject', 'BR-ISO-17/SW-5': 'Accept' })
  assert.deepEqual([reportNo, date], ['TQS-VT-088', '2026-03-14'])
})

test('running text: each weld takes what stands between it and the next', () => {
  const numbers = ['W-12', 'W-13', 'W-14', 'W-15', 'W-16']
  const known = log(...numbers.map(number => `ISO-101/${number}`), 'ISO-102/W-12')
  // W-12 is in the log on two drawings and is expected twice, once for each. The text therefore
  // has to be followed from drawing to drawing, as the number does not tell them apart.
  const report = read(paper('mt-running-text'), known)
  assert.deepEqual(report.rows, {
    'ISO-101/W-12': 'Accept',
    'ISO-101/W-13': 'Reject',
    'ISO-101/W-14': 'Repaired - Accept',
    'ISO-101/W-15': 'Reject',
    'ISO-101/W-16': 'Accept',
    'ISO-102/W-12': 'Accept',
  })
  // Headings stand over the values, so nothing stands behind the labels.
  assert.deepEqual([report.reportNo, report.date], ['MT-553', '2026-03-05'])
})

test('welds listed in prose', () => {
  const known = log('ISO-1A/W-1', 'ISO-1A/W-2', 'ISO-1A/W-3', 'ISO-1A/7')
  // The keys leave out the drawing, which is added below. Weld 7 is in the log to catch figures
  // that are no welds: in "All 7 welds accepted" and "Page 7 of 7" it must get no row, but in
  // "Weld No. 7: rejected" it must. Of "1   7   Accept" nobody can tell which figure is the weld.
  // A line without a weld, "B   Porosity   Rej", speaks of the weld above it.
  const cases: [string, Record<string, string>][] = [
    ['Accepted: W-1, W-2. Rejected: W-3.', { 'W-1': 'Accept', 'W-2': 'Accept', 'W-3': 'Reject' }],
    ['W-1, W-2 and W-3 rejected', { 'W-1': 'Reject', 'W-2': 'Reject', 'W-3': 'Reject' }],
    ['W-1 Reject\nW-1-R1 Accept\nW-1 Accept', { 'W-1': 'Repaired - Accept' }],
    ['All welds except W-2 are acceptable', { 'W-2': '' }],
    ['None of the welds W-1, W-2 was accepted', { 'W-1': '', 'W-2': '' }],
    ["W-1 is acceptable subject to grinding, W-2 isn't acceptable", { 'W-1': '', 'W-2': 'Reject' }],
    ['All 7 welds accepted\nPage 7 of 7 OK', {}],
    ['7   6"  SCH 40   NRI\nWeld No. 7: rejected', { '7': 'Reject' }],
    ['1   7   Accept', {}],
    ['W-1   NRI\nB   Porosity   Rej', { 'W-1': 'Reject' }],
    // Undercut and porosity are fine, and who knows which column is ticked.
    ['W-1   ok   ok   none   V', { 'W-1': '' }],
    ['W-1   NRI\nReviewed by   J. Roe   Rejected films are reshot', { 'W-1': 'Accept' }],
  ]
  for (const [text, results] of cases) {
    const expected = Object.fromEntries(Object.entries(results).map(([weldNo, result]) => [`ISO-1A/${weldNo}`, result]))
    // Running text has no columns, so the layout is left empty.
    assert.deepEqual(read(text, known, []).rows, expected, text)
  }
})

test('a scan gives what can be read, and nothing for the rest', () => {
  // What cannot be read of the heading comes back as an empty string, not as undefined and not as
  // a guess. The welds are still judged.
  const report = read(paper('rt-scanned'), log('ISO-101/W-12', 'ISO-101/W-13'))
  assert.deepEqual(report.rows, { 'ISO-101/W-12': 'Reject', 'ISO-101/W-13': 'Accept' })
  assert.deepEqual([report.reportNo, report.date, report.technician, report.client], ['', '', '', ''])
  // With null for a text, and neither log nor layout, the parser must not throw. It gives a report
  // that is marked as empty and has none of its values found.
  const blank = parseNDEReport(null)
  assert.equal(blank.empty, true)
  assert.ok(Object.values(blank.found).every(mark => !mark))
})

test('tables: an item column is no weld column, a repeated drawing no heading, "W 13" one number', () => {
  const known = log('ISO-10/W-1', 'ISO-101/W-1', 'ISO-101/W-13')
  // ISO-10 is the beginning of ISO-101 and also has a W-1, so drawings have to be compared whole.
  // The second row has no weld number and goes on with W-1, which its porosity rejects although
  // the first row accepts it. W-2 is not in the log and ends up among the unmatched.
  const text = `
Item  Weld No  Drawing  Remarks       Result
1     W-1      ISO-101                Accept
2              ISO-101  Porosity      Reject
3     W 13     ISO-101                Accept
4     W-2      ISO-101                Reject
`
  const report = read(text, known)
  assert.deepEqual(report.rows, { 'ISO-101/W-1': 'Reject', 'ISO-101/W-13': 'Accept' })
  assert.deepEqual(report.unmatched, ['W-2'])
})

test('German reports, also with their English beside it', () => {
  // "nicht erfüllt" contains "erfüllt", so the negative has to be looked for first. Weld 2 has one
  // film of each kind and is rejected by the first, whatever the second says.
  const radiographs = `Prüfbericht Durchstrahlungsprüfung nach DIN EN ISO 17636-1
Bericht-Nr.:   RT-2026-0005      Prüfdatum:   14.12.2026
Isometrie:     ISO-001           Bewertung nach:   DIN EN ISO 10675-1, Zulässigkeitsgrenze 1
Naht-Nr.   Film   Schweißer   Befund           Bewertung
1          0-1    K7          ohne Befund      erfüllt
2          0-1    K7          401 Bindefehler  nicht erfüllt
2          1-2    K7          ohne Befund      erfüllt
Prüfer: Jörg Schäfer, RT Stufe 2`
  // reportHeading reads the heading in German and in translation. It prefers the technician of the
  // original, as a name should not pass through a dictionary, and takes the translated report
  // number only where the original text contains it.
  const { rows, method, reportNo, date, technician } = read(radiographs, log('ISO-001/1', 'ISO-001/2'))
  assert.deepEqual(rows, { 'ISO-001/1': 'Accept', 'ISO-001/2': 'Reject' })
  assert.deepEqual([method, reportNo, date, technician], ['RT', 'RT-2026-0005', '2026-12-14', 'Jörg Schäfer'])

  // Its results are understood as they stand.
  const visual = read(
    `Prüfprotokoll Sichtprüfung
Protokoll-Nr.   VT-003   Datum der Prüfung   16.12.2026
Naht   Schweißer   Ergebnis
W-01   K7          i.O.
W-05   K7          n.i.O.`,
    log('/W-01', '/W-05'),
  )
  assert.deepEqual(visual.rows, { '/W-01': 'Accept', '/W-05': 'Reject' })
  assert.deepEqual([visual.method, visual.reportNo, visual.date], ['VT', 'VT-003', '2026-12-16'])

  // "e" and "ne" mean nothing until the legend explains them, and again one is contained in the
  // other. The headings give each label in both languages within one cell.
  const dye = `Eindringprüfung – Prüfbericht / Penetrant Test Report
Bericht-Nr. / Report No.   PT-021      Datum / Date   16.12.2026
Naht-Nr. / Weld No.   Anzeigen / Indications   Ergebnis / Result
S-002                 keine / none             e
S-003                 lineare Anzeige 4 mm     ne
Legende: e = erfüllt, ne = nicht erfüllt`
  const bilingual = read(dye, log('/S-002', '/S-003'))
  assert.deepEqual(bilingual.rows, { '/S-002': 'Accept', '/S-003': 'Reject' })
  assert.deepEqual([bilingual.method, bilingual.reportNo, bilingual.date], ['PT', 'PT-021', '2026-12-16'])
})

test('the revision is that of the report, not of its form, procedure or drawing', () => {
  // reportRevision looks at the last document named before "Rev". In "Form QC-017 Rev 3" that is
  // the form, so the 3 is passed over. "Supersedes RT-44 Rev 0" is of the report but names the one
  // replaced, so the next in order, "1", is given. In "Rev. 2 replaces Rev. 1" the first match has
  // no such word before it and is returned at once. The headings are keys, so the same one written
  // twice would drop a case.
  const cases = {
    ...{ 'Report No: RT-44 Rev 1': '1', 'Report No: RT-44\nRevision: B': 'B', 'Report No: RT-44 Issue 2': '2' },
    ...{ 'Form QC-017 Rev 3\nReport No: RT-44': '', 'Report No: RT-44\nDrawing: ISO-1 Rev 2': '' },
    ...{ 'Report No: RT-44\nSupersedes RT-44 Rev 0': '1', 'Report No: RT-44\nRev. 2 replaces Rev. 1': '2' },
  }
  for (const [heading, revision] of Object.entries(cases))
    assert.equal(parseNDEReport(`RADIOGRAPHIC REPORT\n${heading}`).revision, revision, heading)
})

test('what is said below a mere list of welds is their result', () => {
  const known = log('/W-11', '/W-12', '/W-14')
  // The table has no column for a result, so whatever decides these welds must come from the text
  // that is put below it.
  const list =
    'VISUAL INSPECTION REPORT   No. VT-4\nWeld No    Size    Welder\nW-11       6       K207\nW-12       6       K207\nW-14       6       K208\n'
  // The results are in the order W-11, W-12, W-14. A sentence about all welds holds for those that
  // it does not except. An exception without a number, "except one", leaves all three open, since
  // it may be any of them. The full stop in "B31.3" does not end the sentence, and "the other
  // welds" leaves out W-12, which was named just before.
  const cases: [string, string[]][] = [
    ['W-12 rejected, W-11 and W-14 accepted.', ['Accept', 'Reject', 'Accept']],
    ['Weld W-12 shows undercut and is rejected.\nWeld W-11 is acceptable.', ['Accept', 'Reject', '']],
    ['Remarks: W-12 was found acceptable', ['', 'Accept', '']],
    ['All welds accepted except W-12, which was rejected.', ['Accept', 'Reject', 'Accept']],
    ['All welds were found acceptable except for W-11\nand W-12, not examined yet.', ['', '', 'Accept']],
    ['All welds accepted except one.', ['', '', '']],
    ['The welds are acceptable to ASME B31.3.', ['Accept', 'Accept', 'Accept']],
    ['W-12 crack.\nNo relevant indications were found on the other welds.', ['Accept', '', 'Accept']],
  ]
  for (const [below, results] of cases) assert.deepEqual(Object.values(read(list + below, known).rows), results, below)
})

test('a sheet of one weld tells its result among the observations', () => {
  // The lines given are put below a heading that names the one weld, and the result of that weld
  // is returned. Were it not found, this would be undefined and so equal to none of the expected
  // strings.
  const result = (...observations: string[]) =>
    read(
      `VISUAL WELD INSPECTION REPORT   No. VT-4\nWeld No.: W-12      Welder: K207\n${observations.join('\n')}`,
      log('/W-12'),
    ).rows['/W-12']
  assert.equal(result('Observations', "Not acceptable, undercut at 3 o'clock"), 'Reject')
  assert.equal(result('Observations: Not acceptable. Undercut.'), 'Reject')
  assert.equal(result('Remarks:', 'Weld is acceptable'), 'Accept')
  // What is acceptable here is the preparation of the surface, not the weld, so the weld stays
  // undecided.
  assert.equal(result('Remarks: surface preparation acceptable'), '')
})

test('a remark that counts the repairs leaves the accept of the repaired weld sure', () => {
  // The weld is written W-14-R1, so an accept gives "Repaired - Accept". The remark alone changes
  // from case to case, and the result beside it where a second argument is given.
  const result = (remark: string, said = 'Accept') =>
    read(
      `RADIOGRAPHIC REPORT\nWeld No      Size    Result    Remarks\nW-14-R1      6       ${said}    ${remark}`,
      log('/W-14'),
    ).rows['/W-14']
  // In repairs.ts "Repair 1", "1st repair" and "After repair" match MADE and not ASKED. "Repair"
  // alone matches neither, so it asks for nothing and cannot take the accept away. Beside "Reject"
  // none of them may turn the result.
  for (const remark of ['Repair', 'Repair 1', '1st repair', 'After repair']) {
    assert.equal(result(remark), 'Repaired - Accept', remark)
    assert.equal(result(remark, 'Reject'), 'Reject', remark)
  }
  // All three match ASKED: two by "required", the third by the colon behind "Repair". "2nd repair
  // required" matches MADE as well, but tellsOfMadeRepair gives way to ASKED, because a repair
  // that is still wanted contradicts the accept.
  for (const remark of ['Repair required', '2nd repair required', 'Repair: porosity'])
    assert.equal(result(remark), '', remark)
})

test('a legend and signatures close below the last row say nothing of its weld', () => {
  // The line "ESI elongated slag, P porosity" is indented like a further film of W-2 and names
  // defects, but it is the legend. The signatures below it also have three cells to a line.
  // Neither may take the accept from W-2, which has a P of 2 mm and was accepted with it.
  const text = `RT REPORT RT-26
Weld    Rep.   Film     Defect           Evaluation
W-1     R1     20-40    -                Accepted
W-2            0-100    P 2 mm           Accepted
        ESI elongated slag, P porosity
Film interpreter        Contractor       Company
M. Moss                 J. Roe`
  assert.deepEqual(read(text, log('/W-1', '/W-2')).rows, { '/W-1': 'Repaired - Accept', '/W-2': 'Accept' })
})

test('what was seen accepts the welds of its row where it says so', () => {
  // "W-1 ÷ W-2" is a range as some offices write it, so each finding is about both welds, and both
  // have to get the same result.
  const result = (findings: string) =>
    read(
      `MPI REPORT MT-3\nDrawing   Weld No.    Findings\nD-1       W-1 ÷ W-2   ${findings}`,
      log('D-1/W-1', 'D-1/W-2'),
    ).rows
  assert.deepEqual(result('No defects detected – acceptable'), { 'D-1/W-1': 'Accept', 'D-1/W-2': 'Accept' })
  assert.deepEqual(result('No defects detected'), { 'D-1/W-1': 'Accept', 'D-1/W-2': 'Accept' })
  // An indication without a judgement is no reject, because it may lie within the limits. It is no
  // accept either, so the welds stay open.
  assert.deepEqual(result('Linear indication, 2 mm'), { 'D-1/W-1': '', 'D-1/W-2': '' })
})

test('reports of other offices: Yes and No under Acceptance, a weld to be ground and tested again', () => {
  // Results, number and day are joined into one string, so that one comparison covers them. A weld
  // left undecided would show as an extra blank at its place.
  const results = (text: string) => {
    const { rows, reportNo, date } = read(text, log('/W-1', '/W-2'))
    return [...Object.values(rows), reportNo, date].join(' ')
  }
  const acceptance = `RADIOGRAPHY REPORT RT-8    Date: 14 Mar 2026
Weld No.   Film   Observation                    Acceptance
W-1        A      No defect                      Yes
W-2        A      Lack of penetration            No`
  assert.equal(results(acceptance), 'Accept Reject RT-8 2026-03-14')
  // The title has no word "report" before the number. belowTitle cuts the top lines at wide gaps,
  // which makes "No: MT-31" a cell of its own that begins with its label. "Unsatisfactory"
  // contains the word that accepts, and the work asked for behind it does not make the reject
  // uncertain.
  const remarks = `MAGNETIC PARTICLE EXAMINATION    No: MT-31     14 March 2026
Weld No.   Indication   Evaluation
W-1        None         Satisfactory
W-2        Linear       Unsatisfactory, grind and re-test`
  assert.equal(results(remarks), 'Accept Reject MT-31 2026-03-14')
})

test('each sentence speaks of its own welds', () => {
  // Both sentences stand on one line, so the line cannot be judged as a whole: W-1 and W-3 belong
  // to the first and W-2 to the second. The number is found because the label "report" in
  // report-number.ts may be followed by a short bracket, here "(REPAIR)", before its value.
  const { rows, reportNo } = read(
    `RADIOGRAPHIC EXAMINATION REPORT (REPAIR)    RT-31R1
No relevant indications were found in welds W-1 and W-3. Weld W-2 does not meet the acceptance criteria.`,
    log('/W-1', '/W-2', '/W-3'),
  )
  assert.deepEqual([rows, reportNo], [{ '/W-1': 'Accept', '/W-3': 'Accept', '/W-2': 'Reject' }, 'RT-31R1'])
})

test('a sheet with columns for several methods gives each its own result', () => {
  // The same facts in three kinds of heading: one column for each method, two columns to tick
  // under each, and a report number beside each result. For W-1 nothing was done under RT, shown
  // by a dash or a blank, and that must give no row rather than an undecided one.
  const cases = [
    'Weld    VT      PT      RT\nW-1     Acc     Rej     -\nW-2     Acc     Acc     Acc',
    `                     VT              PT              RT
Weld    Welder   Acc.    Rej.    Acc.    Rej.    Acc.    Rej.
W-1     K207     X                       X
W-2     K207     X               X               X`,
    `            Visual             Penetrant             Radiography
Weld    Report   Result      Report   Result        Report   Result
W-1     VT-1     Acc         PT-3     Rej
W-2     VT-1     Acc         PT-3     Acc           RT-8     Acc`,
  ]
  for (const table of cases) {
    const text = `WELD INSPECTION REPORT   No. V-4\nDrawing: ISO-1\n${table}\nInspector: Ann Moss`
    // The rows are taken straight from the parser, since read would keep one method for each weld.
    // ISO-2/W-1 is in the log so that the drawing of the heading has to be used.
    const { rows } = parseNDEReport(text, log('ISO-1/W-1', 'ISO-1/W-2', 'ISO-2/W-1'), printed(text))
    assert.deepEqual(
      rows.map(({ weldId, method, result }) => `${weldId} ${method} ${result}`),
      [
        'ISO-1/W-1 VT Accept',
        'ISO-1/W-1 PT Reject',
        'ISO-1/W-2 VT Accept',
        'ISO-1/W-2 PT Accept',
        'ISO-1/W-2 RT Accept',
      ],
      table,
    )
  }
})

test('blocks side by side may have columns for several methods, and a spool beside the first of its welds', () => {
  // The log here also gives the spool, and the drawing is made from its last character: SP-2 is on
  // ISO-2. The numbers 1 and 2 are on both spools, so a weld can be told by number and spool
  // together, not by the number alone.
  const known = ['1', '2'].flatMap(weldNo =>
    ['SP-1', 'SP-2'].map(spool => ({ id: `${spool}/${weldNo}`, weldNo, spool, drawing: `ISO-${spool.at(-1)}` })),
  )
  // In the second line the spool is blank in both blocks. Each block has to take it from its own
  // column, SP-1 on the left and SP-2 on the right, or the welds numbered 2 would be mixed up.
  const text = `SHOP INSPECTION RECORD - VISUAL & LIQUID PENETRANT   No. 2231
Spool    Weld    Type    VT    PT    Spool    Weld    Type    VT    PT
SP-1     1       BW      A     A     SP-2     1       BW      A     R
         2       BW      A     A              2       SW      A     A
A = Acceptable   R = Reject`
  assert.deepEqual(
    parseNDEReport(text, known, printed(text)).rows.map(
      ({ weldId, method, result }) => `${weldId} ${method} ${result}`,
    ),
    [
      ...['SP-1/1 VT Accept', 'SP-1/1 PT Accept', 'SP-1/2 VT Accept', 'SP-1/2 PT Accept'],
      ...['SP-2/1 VT Accept', 'SP-2/1 PT Reject', 'SP-2/2 VT Accept', 'SP-2/2 PT Accept'],
    ],
  )
})

test('a look at the weld before its test is no visual examination, unless it rejects', () => {
  const text = `MAGNETIC PARTICLE INSPECTION REPORT   No. MT-633
Weld    Visual    MPI extent    MPI status
W1      Satis.    100%          Acceptable
W2      Reject    100%          Acceptable`
  // The satisfactory look at W1 gives no row of its own, while the reject of W2 does, as it must
  // not get lost behind the accepted magnetic test. W2 thus has two rows with opposite results,
  // which a record by weld id could not hold.
  assert.deepEqual(
    parseNDEReport(text, log('/W1', '/W2'), printed(text)).rows.map(({ weldId, method, result }) => [
      ...[weldId, method, result],
    ]),
    [
      ['/W1', 'MT', 'Accept'],
      ['/W2', 'VT', 'Reject'],
      ['/W2', 'MT', 'Accept'],
    ],
  )
})

test('days in a table of several methods are written as elsewhere in the report', () => {
  const text = `NDE SUMMARY No. S-4   Date: 17/03/2026
Weld No   Drawing   RT Date      RT Result   PT Date      PT Result
W-1       ISO-1     05/03/2026   Acc         04/03/2026   Rej`
  const dates = (text: string, isDayFirst?: boolean) =>
    parseNDEReport(text, log('ISO-1/W-1'), printed(text), isDayFirst).rows.map(({ date }) => date)
  // The 17 in the heading can be no month, so the whole report writes the day first, and
  // 05/03/2026 in the table is the 5th of March.
  assert.deepEqual(dates(text), ['2026-03-05', '2026-03-04'])
  // replace changes the first "17/" to "07/", after which every date of the text can be read both
  // ways. Now the order has to come from the argument.
  assert.deepEqual(dates(text.replace('17/', '07/'), true), ['2026-03-05', '2026-03-04'])
})

test('a film that is shot again rejects no weld, and the legend below the table says nothing of the last one', () => {
  // W-1 has film 1-0 twice, rejected for a light leak and then fine as "1-0 RS", so the weld is
  // accepted. The fogged film of W-2 has no second shot, and the weld stays open. W-3 has a crack,
  // which is a reject of the weld itself even though its remark also speaks of a reshoot. "R =
  // Rejected" follows W-4 but is the legend.
  const text = `RADIOGRAPHIC REPORT RT-4
Weld No.   Film      Defects     Accept   Reject   Remarks
W-1        0-1                   X
           1-0                            X        RS - light leak
           1-0 RS                X
W-2        0-1                            X        Reshoot, film fogged
W-3        0-1       Crack                X        Reshoot after repair
W-4        0-1                   X
RS = Reshoot   R = Rejected`
  assert.deepEqual(read(text, log('/W-1', '/W-2', '/W-3', '/W-4')).rows, {
    '/W-1': 'Accept',
    '/W-2': '',
    '/W-3': 'Reject',
    '/W-4': 'Accept',
  })
})

test('headings in two languages and a column of defects by their standard lose no reject', () => {
  // The codes 4021 and 2011 name the kind of defect by the standard. Weld 13 has one and is
  // accepted all the same, so a code there must not reject. The headings take two lines, one in
  // each language, and "NA" means not acceptable here, not "not applicable".
  const text = `PROTOKÓŁ BADANIA / RADIOGRAPHIC TEST REPORT
Rysunek / Drawing: IZO-1
Lp.    Nr spoiny    Nr filmu    Niezgodności wg ISO 6520-1     Ocena
No.    Weld No.     Film No.    Imperfections to ISO 6520-1    Evaluation
1      12           1           -                              A
2      12           2           4021                           NA
3      13           1           2011                           A
A - akceptowana / acceptable; NA - nieakceptowana / not acceptable
Badanie wykonał / Tested by: J. Wrona       Zatwierdził / Approved by: T. Lis`
  assert.deepEqual(read(text, log('IZO-1/12', 'IZO-1/13', 'IZO-2/12', 'IZO-2/13')).rows, {
    'IZO-1/12': 'Reject',
    'IZO-1/13': 'Accept',
  })
})

test('a page that goes on in other widths is read like the one before', () => {
  // The second weld of each page is the rejected one, so a page that was skipped or shifted by a
  // row would show in the results.
  const rows = (from: number, gap: string) =>
    [0, 1, 2].map(at => [from + at, `W-${from + at}`, 'K207', '4"', at === 1 ? 'Rejected' : 'Accepted'].join(gap))
  // The first page parts its cells by seven blanks and the second by twelve, and the second has no
  // column headings. Its columns thus stand elsewhere and have to be matched with those of the
  // first page by their order or contents, not by position.
  const pages = [
    ['VISUAL EXAMINATION REPORT VT-9', 'Item     Weld No.     Welder     Size     Status', ...rows(10, '       ')],
    ['VISUAL EXAMINATION REPORT VT-9', 'Date: 6 March 2026', ...rows(13, '            ')],
  ]
  const text = pages.map(page => page.join('\n')).join('\f')
  const known = log(...Array.from({ length: 6 }, (_, at) => `/W-${at + 10}`))
  const results = ['Accept', 'Reject', 'Accept']
  assert.deepEqual(Object.values(read(text, known).rows), [...results, ...results])
})

test('a scan tells of rows that lost their weld, and a reject there is put on no other one', () => {
  // With places given, every line of the page is marked with the same unread positions. Without
  // them the key is left out altogether, which is not the same as an empty list, as the cases
  // below show.
  const scanned = (rows: string, places?: number[]) => {
    const text = `VISUAL INSPECTION REPORT VT-4\n${rows}`
    const layout = printed(text).map(page => ({
      ...page,
      ocr: true,
      lines: page.lines.map(line => ({ ...line, ...(places && { unread: places }) })),
    }))
    const { unread, rows: found } = read(text, log('/W-11', '/W-12', '/W-13', '/W-14'), layout)
    // The results are joined by commas, so an undecided first weld shows as a comma at the start:
    // ",Accept,Accept".
    return [unread, Object.values(found).join()]
  }
  const head = 'Item   Weld No.   Welder   Size   Result'
  // Item 2 has a reject but no weld number. It may be a weld that the scan has lost or a further
  // line of W-11. W-12 is in the log but gets no row.
  const lost = `${head}
1      W-11       K207     4      Accept
2                 K207     4      Reject
3      W-13       K208     4      Accept
4      W-14       K208     4      Accept`
  assert.deepEqual(scanned(lost), [1, ',Accept,Accept'])
  // Something stands in the column of welds, or nothing: then the row tells more of the weld above it.
  assert.deepEqual(scanned(lost, [45]), [1, ',Accept,Accept'])
  // An empty list says that nothing unreadable stands on the line. The blank is then a real one,
  // the row goes on with W-11, and its reject counts there.
  assert.deepEqual(scanned(lost, []), [0, 'Reject,Accept,Accept'])
  // The item numbers go from 2 to 4, which fits the one row reported as unread. The bare 5 and 6
  // are printed lines of the form that were never filled in and add none to the count.
  assert.deepEqual(
    scanned(`${head}
1      W-11       K207     4      Accept
2      W-12       K207     4      Accept
4      W-14       K208     4      Accept
5
6
Inspector: Ann Moss          Level II`),
    [1, 'Accept,Accept,Accept'],
  )
  // Films below their weld, and a legend.
  assert.deepEqual(
    scanned(`Weld No.   Film   Density   Result
W-11       A-B    2.4       Accept
           B-A    2.5       Accept
W-12       A-B    2.4       Accept
           B-A    2.5       Reject
P = Porosity      LF = Lack of fusion`),
    [0, 'Accept,Reject'],
  )
})

test('welds that are listed apart as accepted and for repair have the result of their list', () => {
  // Neither table has a column for the result. The heading above each list gives it, and it ends
  // where the next heading begins, so W-3 must not take over "ACCEPTED". The codes in the last
  // line are a legend and reject nothing.
  const text = `WEEKLY RADIOGRAPHIC REPORT RT-W11
A. ACCEPTED JOINTS
JOINT NO    SIZE    WELDER    FILMS
W-1         8"      SM-02     3
W-2         8"      SM-02     3
B. JOINTS FOR REPAIR
JOINT NO    SIZE    WELDER    FILMS    DEFECT
W-3         8"      SM-02     3        LOF 18 mm
P Porosity          LOF Lack of fusion`
  assert.deepEqual(Object.values(read(text, log('/W-1', '/W-2', '/W-3')).rows), ['Accept', 'Accept', 'Reject'])
})

test('a report in Spanish is read like others', () => {
  const text = `INFORME DE INSPECCIÓN POR PARTÍCULAS MAGNÉTICAS
Informe N°: PM-31      Fecha: 04/03/2026      Inspector: Luis Cano, Nivel II
Junta    Soldador    Indicaciones    Aceptado    Rechazado
W-1      S12         No              X
W-2      S12         Fisura 8 mm                 X`
  // The last argument puts the day first. Without it 04/03/2026 could also be the 3rd of April, as
  // nothing else in the text settles the order.
  const { rows, method, reportNo, date, technician } = parseNDEReport(text, log('/W-1', '/W-2'), printed(text), true)
  assert.deepEqual([method, reportNo, date, technician], ['MT', 'PM-31', '2026-03-04', 'Luis Cano'])
  assert.deepEqual(
    rows.map(({ result }) => result),
    ['Accept', 'Reject'],
  )
})

test('films across the page, and the result before a repair, are no results of the weld', () => {
  // The slashes stand under the sections of the film and mean that nothing was seen there, so they
  // are no ticks. The weld is judged by the X further right: under "Rej." for W-12, and under "RS"
  // for W-13, which has to be shot again and stays open.
  const films = `RADIOGRAPHIC REPORT RT-63
No.    Weld No.    Welder    0-1    1-2    2-3    3-0    Acc.    Rej.    RS
1      W-11        DX4       /      /      /      /      X
2      W-12        DX4       /      IP     /      /              X
3      W-13        DX7       /      /      FM     /                      X`
  assert.deepEqual(Object.values(read(films, log('/W-11', '/W-12', '/W-13')).rows), ['Accept', 'Reject', ''])
  // "REJ" under "Previous Result" is why there was a repair, not what came of it. Counted as a
  // result it would reject W-11, which passed after R1.
  const repairs = `RADIOGRAPHIC REPORT RT-64
Weld No.    Previous Report    Previous Result    Repair No.    Result
W-11        RT-9               REJ                R1            ACC
W-12        RT-9               REJ                R1            REJ`
  assert.deepEqual(Object.values(read(repairs, log('/W-11', '/W-12')).rows), ['Repaired - Accept', 'Reject'])
})

test('a sentence names a weld with its number in two parts', () => {
  // "7-1" must not be taken for a range, for weld 7, or for two welds. In the second sentence "not
  // acceptable" has to be read whole.
  const text = 'PENETRANT TEST REPORT PT-4\nWeld 7-1: no indications, acceptable.\nWeld 7-2: crack, not acceptable.'
  assert.deepEqual(read(text, log('/7-1', '/7-2')).rows, { '/7-1': 'Accept', '/7-2': 'Reject' })
})

test('a note below the table answers the result that refers to it, and speaks of no weld elsewhere', () => {
  const text = `VISUAL INSPECTION REPORT VT-12
Weld No.    Welder    Result
S-81        K207      Accepted
S-82        K207      See note 1
S-83        K208      See note 2
S-84        K208      See note 3
Note 1: S-82 rejected, undersize over 60 mm.
Note 2: S-83 accepted after removal of arc strike.
Grind S-85 before painting.`
  // S-84 refers to a note that does not exist, so it stays undecided. S-85 is named in an
  // instruction on painting and not in the table, so it gets no row, although the log has it.
  assert.deepEqual(read(text, log('/S-81', '/S-82', '/S-83', '/S-84', '/S-85')).rows, {
    '/S-81': 'Accept',
    '/S-82': 'Reject',
    '/S-83': 'Accept',
    '/S-84': '',
  })
})

test('a number stands behind its label in two languages, or on a ticket', () => {
  const number = (text: string) => parseNDEReport(text).reportNo
  // OTHER_NAME cuts the second name of the label, from the slash to the wide gap, so that the
  // number follows "Report No" directly. Otherwise the foreign words would stand where the value
  // is looked for.
  assert.equal(number('RT REPORT\nReport No / Số báo cáo   VT-RT-0719   Date / Ngày   11/04/2026'), 'VT-RT-0719')
  // "Ticket #" is known to ofTicket, the last entry of ON_TOP, so it has a say only where none of
  // the surer places gives a number.
  assert.equal(number('Radiographic Report   Ticket # 448120   Date 01/29/2026'), '448120')
  assert.equal(parseNDEReport('PENETRANT REPORT\nTechnician ID: 4471').technician, '')
})

test('a weld whose number ends the number of its drawing is a weld', () => {
  const text =
    'RT REPORT No. R-4\nDrawing: CH-30-BV-2\nWeld   Film   Result\nBV-1   3      Accept\nBV-2   3      Reject'
  // The drawing CH-30-BV-2 ends like the weld BV-2. Taking every "BV-2" for a piece of the drawing
  // would lose the second weld and its reject.
  const { rows } = read(text, log('CH-30-BV-2/BV-1', 'CH-30-BV-2/BV-2'))
  assert.deepEqual(rows, { 'CH-30-BV-2/BV-1': 'Accept', 'CH-30-BV-2/BV-2': 'Reject' })
})

test('the column of results names the method where the title does not', () => {
  // RT and PT in the table are tests still to be done, and "V-4" in the title names no method.
  // readHeading asks the title first, then the heading of the results, and searches the whole text
  // only after both.
  const text = `INSPECTION REPORT No. V-4
Weld No.   NDE Required   VT Result
W-1        RT             Accept
W-2        PT             Reject`
  assert.equal(read(text, log('/W-1', '/W-2')).method, 'VT')
})

test('a number that begins like its label is whole', () => {
  // The label pattern takes "No" or "Nr" but refuses it before a hyphen. Without that "NR" would
  // be read as a label, and the number would come out as "RT-0052".
  assert.equal(parseNDEReport('RADIOGRAPHIC REPORT\nReport\nNR-RT-0052   Rev.   0\nNo.').reportNo, 'NR-RT-0052')
  // The number stands above the title and has no label. byMethod accepts it because it contains
  // the method, UT, and a run of three digits.
  assert.equal(parseNDEReport('Skeena Services   UT-24-0331\nUltrasonic Examination Report').reportNo, 'UT-24-0331')
  // belowTitle allows one short word and a slash before the label, so "Nr / No.:" is passed over
  // as a whole.
  assert.equal(parseNDEReport('RADIOGRAPHIC REPORT\nNr / No.: 118/RT/2026').reportNo, '118/RT/2026')
})

test('a sheet whose drawing stands below its weld is about the weld of that drawing', () => {
  const sheet = (weld: string, drawing: string, result: string) =>
    `ULTRASONIC REPORT\nClient   Kestrel   Weld ID   ${weld}\nDrawing   ${drawing}   Thickness   19.1 mm\nFinal result: ${result}`
  // The log has W-7 on three drawings, and in each sheet the drawing comes after the weld. The
  // form feed ends the first sheet. Each result has to stay with the drawing of its own page, and
  // KO-103 gets no row.
  const text = `${sheet('W-7', 'KO-101', 'Accept')}\f${sheet('W-7', 'KO-102', 'Reject')}`
  const { rows } = read(text, log('KO-101/W-7', 'KO-102/W-7', 'KO-103/W-7'), [])
  assert.deepEqual(rows, { 'KO-101/W-7': 'Accept', 'KO-102/W-7': 'Reject' })
})

test('a sentence that goes on in the next line rejects its weld', () => {
  // The line breaks between "was found" and "rejectable". Read line by line, W4 would share the
  // "acceptable" of its line and be accepted by mistake.
  const text = [
    'MAGNETIC PARTICLE REPORT',
    'Welds W1, W2 and W3 were found acceptable with no indications. Weld W4 was found',
    'rejectable due to a linear indication at the toe.',
  ].join('\n')
  assert.deepEqual(read(text, log('/W1', '/W2', '/W3', '/W4'), []).rows, {
    '/W1': 'Accept',
    '/W2': 'Accept',
    '/W3': 'Accept',
    '/W4': 'Reject',
  })
})

test('a line with a weld and its result is no heading', () => {
  // All four lines are built alike, so the first must not be used up as a heading for the others.
  // Weld 101 would be missing then.
  const text = 'Weld 101   Accepted\nWeld 102   Accepted\nWeld 103   Rejected - crack\nWeld 104   Accepted'
  const { rows } = read(text, log('/101', '/102', '/103', '/104'), [])
  assert.deepEqual(rows, { '/101': 'Accept', '/102': 'Accept', '/103': 'Reject', '/104': 'Accept' })
})

test('letters that the report explains are results under Remarks, and a weld number may have a blank', () => {
  // The figures under "Observation" are numbers of defects from the list below: 1 is porosity, and
  // that joint is accepted with it. The letters under "Remarks" decide. "B3-NW TF" is one number
  // with a blank in it, and the empty list of unmatched tokens checks that no part of it was split
  // off.
  const text = [
    'Joint No.    Segment   Density   Observation   Remarks',
    'B3-NW TF     A-B       2.2       1             A',
    'B3-NW BF     A-B       2.2       5             R',
    '1. Porosity 2. Slag 3. Undercut 4. LOF 5. LOP   A - Acceptable, R - Repair',
  ].join('\n')
  const { rows, unmatched } = read(text, log('/B3-NW TF', '/B3-NW BF'))
  assert.deepEqual(rows, { '/B3-NW TF': 'Accept', '/B3-NW BF': 'Reject' })
  assert.deepEqual(unmatched, [])
})

test('what a sheet says of its one weld, as different offices print it', () => {
  // A choice counts if its box is ticked, so "Yes   No" with no mark tells nothing. "No" can also
  // begin a number, as in "No. 12", or a finding, as in "No rejectable indications". An accept on
  // a condition, for another test only, or with a test still to follow leaves the weld undecided.
  const cases: [said: string, result: string][] = [
    ['Disposition: ☒ Accept ☐ Reject   Signature: _______', 'Accept'],
    ['Results: [ ] Acceptable [X] Rejectable Date: ____', 'Reject'],
    ['Weld accepted: ☒ Yes ☐ No', 'Accept'],
    ['Acceptable? No, crack 12 mm', 'Reject'],
    // Printed for the pen.
    ['Acceptable: Yes   No', ''],
    ['Accepted: No. 12', ''],
    ['Examination results: No rejectable indications', 'Accept'],
    ['This weld is acceptable per ASME B31.3.', 'Accept'],
    ['The weld is acceptable per ASME B31.3 after repair.', ''],
    ['Weld is acceptable for radiography.', ''],
    ['Weld passed visual, RT to follow', ''],
    ['The weld does not meet the acceptance criteria.', 'Reject'],
  ]
  for (const [said, result] of cases)
    assert.deepEqual(read(`ULTRASONIC REPORT\nWeld No.: W-7\n${said}`, log('/W-7'), []).rows, { '/W-7': result }, said)
})

test('a checklist names the welds that it covers, a mere count names none', () => {
  const sheet = (welds: string) =>
    read(`VISUAL REPORT\n${welds}   Examiner: P. Lund\nResult: Accept`, log('/1', '/2', '/3'), [])
  assert.deepEqual(sheet('Welds Examined: 1 thru 3').rows, { '/1': 'Accept', '/2': 'Accept', '/3': 'Accept' })
  // The 3 is in the log as a weld, but here it tells how many were examined, so no weld may get a
  // row, not even undecided.
  assert.deepEqual(sheet('Welds Examined: 3').rows, {})
})

test('seams with a letter, and a result that stands for a cut', () => {
  // The letter A is a seam, a part of the film numbers and a result, depending on its column. "C"
  // is explained as cut out, and a weld that was cut out counts as rejected.
  const text = `Seam   Film    Result
A      A0-A1   A
B      B0-B1   C
A = Accept, C = Cut out`
  assert.deepEqual(read(text, log('/A', '/B')).rows, { '/A': 'Accept', '/B': 'Reject' })
})

test('a plus is a tick, and a remark that begins with its result is one', () => {
  const ticks = read(
    'Weld No   Film   Accept   Repair\nS-1       1      +\nS-2       1               +',
    log('/S-1', '/S-2'),
  )
  assert.deepEqual(ticks.rows, { '/S-1': 'Accept', '/S-2': 'Reject' })
  const remarks = `Weld No.   Film Nos.   Remarks
W-1        1, 2, 3     Acceptable, minor porosity
W-2        1, 2, 3     Acceptable, film 2 to be reshot
W-3        1, 2, 3     Film 2: lack of fusion, to be repaired`
  const { rows } = read(remarks, log('/W-1', '/W-2', '/W-3'))
  // W-2 begins with "Acceptable" but still needs a film, which takes the accept away without
  // rejecting the weld. ASKED in repairs.ts matches such a remark by "to be". For W-3 a defect is
  // named, so the same words mean a reject.
  assert.deepEqual(rows, { '/W-1': 'Accept', '/W-2': '', '/W-3': 'Reject' })
})

test('letters of a joint type, a cleaned surface and the state of a procedure accept no weld', () => {
  // The legend explains "A" as acceptable, yet the column decides what is judged. Under "Type" the
  // letter is a kind of joint, and under "Cleaning" it is the state of the surface, so the weld
  // stays open.
  const explained = (column: string) =>
    read(`Weld No.   ${column}   Film\nW-1        A          1\nA = Acceptable, R = Reject`, log('/W-1')).rows
  assert.deepEqual([explained('Type'), explained('Cleaning')], [{ '/W-1': '' }, { '/W-1': '' }])
  const { rows } = read(
    'Weld No.   WPS Status   Result\nW-1        Accepted     Reject\nW-2        Accepted     -',
    log('/W-1', '/W-2'),
  )
  // "Accepted" under "WPS Status" is about the welding procedure. It may neither outvote the
  // reject of W-1 nor stand in for the missing result of W-2.
  assert.deepEqual(rows, { '/W-1': 'Reject', '/W-2': '' })
})

test('"Acceptable: No relevant indications" speaks for a weld, and a ticked "Reject" against it', () => {
  // The log entry is written out by hand and has an empty drawing. If no row is found, the
  // optional chaining gives undefined and the comparison fails rather than throwing.
  const resultOf = (line: string) =>
    parseNDEReport(`MT REPORT\nReport No: 7\nWeld No: W-1\n${line}`, [{ id: 'W-1', weldNo: 'W-1', drawing: '' }])
      .rows[0]?.result
  assert.equal(resultOf('Acceptable: No relevant indications found'), 'Accept')
  assert.equal(resultOf('Acceptable: No'), 'Reject')
  // The box stands before "Reject" alone, and "Accept" behind it has none. The ticked word counts,
  // not the last or the positive one.
  assert.equal(resultOf('Result: ☒ Reject   Accept'), 'Reject')
})

test('results as other offices write them: other languages, counted ranges, a drawing beside the weld', () => {
  // Each entry has a table, the weld numbers of the log, and the results in the order of the rows,
  // joined by blanks. A method is put before a result where the row has one. An undecided weld
  // adds an empty string: ' Reject' means that the first weld is open and the second rejected.
  const cases: [table: string, known: string[], results: string][] = [
    [
      `Pos.   Giunto   Saldatore   Indicazioni   Esito
1      S1       B7          Nessuna       C
2      S2       B7          4 mm          NC
Legenda: C = conforme   NC = non conforme`,
      ['S1', 'S2'],
      'Accept Reject',
    ],
    [
      `Lp.   Nr złącza   Spawacz   VT Ocena   PT Ocena
1     S-1         KW        P          N
2     S-2         KW        P          P
P – pozytywna, N – negatywna`,
      ['S-1', 'S-2'],
      'VT Accept PT Reject VT Accept PT Accept',
    ],
    [
      `Weld Nos.   Type     Welder   Acceptable   Comments
7, 8        Fillet   M2       Yes
9           Fillet   M2       No           Undersize
11-13       Fillet   M5       Yes`,
      ['7', '8', '9', '11', '12', '13'],
      'Accept Accept Reject Accept Accept Accept',
    ],
    [
      `Identification       Qty   Acc.   Rej.   Remarks
ISO 4-2207 WELD 1A   1     1      0
ISO 4-2207 WELD 2A   1     0      1      Crater crack`,
      ['1A', '2A'],
      'Accept Reject',
    ],
    [
      `Weld     Before welding   After welding    Remarks
HO-1     Satisfactory     Satisfactory
HO-2     Satisfactory     Unsatisfactory   Undercut`,
      ['HO-1', 'HO-2'],
      'Accept Reject',
    ],
    [
      `Weld     Welder   Acc   Rej   Remarks
ML-1R    K2       X           Repair shot
ML-2     K2             X     Cut out`,
      ['ML-1', 'ML-2'],
      'Repaired - Accept Reject',
    ],
    [
      `Joint     Film   Status    Defect   Interpretation
FJ-9      2-3    Reshoot   Nil      Acceptable
FJ-11R1   0-1    Repair    Nil      Acceptable
FJ-12R1   1-2    Repair    LF 15    Repair`,
      ['FJ-9', 'FJ-11', 'FJ-12'],
      'Accept Repaired - Accept Reject',
    ],
    [
      `Joint     Film   Status    Defect   Interpretation
FJ-9      2-3    Reshoot   -        Low density
FJ-12     1-2    Repair    -        LF 15 mm`,
      ['FJ-9', 'FJ-12'],
      ' Reject',
    ],
    [
      `Weld no.   Indications   Meets acceptance criteria
40-1       None          Yes
40-2       Linear 3 mm   No`,
      ['40-1', '40-2'],
      'Accept Reject',
    ],
    [
      `Weld     View   Accept   Reject   Comments
BF-4     0      X
         60                       Reshoot - no IQI
BF-5     0      X`,
      ['BF-4', 'BF-5'],
      ' Accept',
    ],
    [
      `Weld #   NDE Method   Accept   Reject
1        VT           X
1        MT                    X
2        VT           X`,
      ['1', '2'],
      'VT Accept MT Reject VT Accept',
    ],
    [
      `Joint No.   Size   Indication   Result
07-1        50A    None         ○
07-2        50A    Linear       ×
○ : Accept  × : Reject`,
      ['07-1', '07-2'],
      'Accept Reject',
    ],
    [
      'Welds 1 through 3: no indications observed, accepted.\nWeld 4: crater crack. Rejected.',
      ['1', '2', '3', '4'],
      'Accept Accept Accept Reject',
    ],
    [
      `№ стыка   Сварщик   Дефекты   Заключение
21        К7        -         годен
22        К7        Da12      не годен`,
      ['21', '22'],
      'Accept Reject',
    ],
    [
      `Weld No.   Welder   Undercut   Conclusion
F004       B7       ACC        ACC
Subcontractor   Contractor   Owner / Third Party`,
      ['F004'],
      'Accept',
    ],
    [
      `N° Soldadura   Soldador   Cumple   No cumple
SD-1           S8         X
SD-2           S8                  X`,
      ['SD-1', 'SD-2'],
      'Accept Reject',
    ],
    [
      `Joint No.   Size   Segment   Result
                  ISO NO. 4-2207 SHEET 1
J1          4"     0-10      OK
J2          4"     0-10      REPAIR`,
      ['J1', 'J2'],
      'Accept Reject',
    ],
    [
      'Cracks were found in LS-4 (1-1/4 inch) and LS-11 (3/8 inch); both welds are rejected.',
      ['LS-4', 'LS-11'],
      'Reject Reject',
    ],
    [
      `Item   Joint No.            Length   Result
1      HB14-1 ~ HB14-3      12.5     ACC.
2      HB14-4               2.4      REJ.`,
      ['HB14-1', 'HB14-2', 'HB14-3', 'HB14-4'],
      'Accept Accept Accept Reject',
    ],
    [
      'Welds inspected: PL-1, PL-2, PL-3\nWelds accepted: PL-1, PL-3\nWelds rejected: PL-2 – crack 10 mm',
      ['PL-1', 'PL-2', 'PL-3'],
      'Accept Reject Accept',
    ],
    [
      `Weld No.   PM-1   HAZ-1   WM    HAZ-2   PM-2   Limit   Acceptance
71-1       142    178     190   181     144    200     Yes
71-2       145    183     214   186     141    200     No`,
      ['71-1', '71-2'],
      'Accept Reject',
    ],
    [
      `Weld / Part Number   Interval   Accept   Reject
ISO 4-2207 W1        0-1        X
ISO 4-2207 W2        0-1                 X`,
      ['W1', 'W2'],
      'Accept Reject',
    ],
    [
      `Weld     Findings
77-1A    No reportable indications were detected. The weld is acceptable.
77-1B    One planar indication, 40 mm long. The weld is not acceptable.`,
      ['77-1A', '77-1B'],
      'Accept Reject',
    ],
    [
      `Weld          VS2-A    VS2-B        VS2-C
Indications   None     Linear 5 mm  None
Result        Accept   Reject       Accept`,
      ['VS2-A', 'VS2-B', 'VS2-C'],
      'Accept Reject Accept',
    ],
    [
      `Weld No.   Type of Shot   Interpretation Result   Acc / Rej
12         New            NSI                     Acc
14         New            Gas pore < 2 mm         Acc
15         New            Lack of fusion          Rej`,
      ['12', '14', '15'],
      'Accept Accept Reject',
    ],
    [
      `Weld   Code   Action
66-1   0      None
66-2   3      Repair
Codes: 0 = Accept, no defect; 3 = Reject`,
      ['66-1', '66-2'],
      'Accept Reject',
    ],
    [
      `Weld No.   Method   Result   Remark
           VT       Accept
1
           MT       Reject   Crack
           VT       Reject   Undercut
2
           MT       Accept`,
      ['1', '2'],
      'VT Accept MT Reject VT Reject MT Accept',
    ],
    [
      `Weld No.   T-16
Method   Procedure   Result   Examiner
VT       VT-1        Accept   K. Ross
PT       PT-2        Reject   K. Ross`,
      ['T-16'],
      'VT Accept PT Reject',
    ],
    [
      'Weld numbers inspected: 310-1, 310-2, 310-3\nAll welds were accepted per ASME B31.1, except 310-3, which must be repaired.',
      ['310-1', '310-2', '310-3'],
      'Accept Accept Reject',
    ],
    ['Weld   Observation   Result\n201-2  Porosity      Accepted (client to confirm)', ['201-2'], ''],
    [
      `Weld No.   Method   Result   Remark
Q-1        VT       Accept
           MT       Reject   Crack
           MT       Accept   Other side
Q-2        VT       Accept`,
      ['Q-1', 'Q-2'],
      'VT Accept MT Reject VT Accept',
    ],
    [
      `Weld No.   NDE Required   VT Result
Q-3        RT             Accept
Q-4        PT             Reject`,
      ['Q-3', 'Q-4'],
      'Accept Reject',
    ],
    ['Welds inspected: PL-1, PL-2\nAll welds were rejected except PL-2.', ['PL-1', 'PL-2'], ' '],
    [
      `Weld     Result   Remarks
TF-1     Accept   Second film to follow
TF-2     Accept   PT to follow
TF-3     Accept   Rejected by client`,
      ['TF-1', 'TF-2', 'TF-3'],
      ' Accept ',
    ],
    ['LS-1 (rejected), LS-2 and LS-3 were accepted.', ['LS-1', 'LS-2', 'LS-3'], 'Reject Accept Accept'],
    [
      'Welds inspected: PL-1, PL-2, PL-3\nWelds accepted: PL-1 (after repair), PL-2\nWelds rejected: PL-3',
      ['PL-1', 'PL-2', 'PL-3'],
      'Accept Accept Reject',
    ],
    ['Fillet welds 3 to 6 mm thick were accepted.\nWeld 3: crater crack. Rejected.', ['3', '4', '5', '6'], 'Reject'],
    // The figures count the welds, and name none of them.
    [
      `Weld(s)      Qty   Accept   Reject   Comments
1, 2, 3, 4   4     4        0        None
5, 6, 7      3     2        1        Undercut`,
      ['1', '2', '3', '4', '5', '6', '7'],
      'Accept Accept Accept Accept   ',
    ],
    [
      `Weld   Dia.    Result   Remarks
26     1 1/2   Fail     Pinhole at stop
27     1 1/2   Pass
26     1 1/2   Pass     Re-test after blending out`,
      ['26', '27'],
      'Repaired - Accept Accept',
    ],
    [
      `Nr złącza   Spawacz   Odcinek   Niezgodności   Wynik
S1         SP14      A-B        brak           P
                      B-A       4011           N
S2         SP14      A-B        brak           P
                      B-A       brak           P
P – wynik pozytywny   N – wynik negatywny (do naprawy)`,
      ['S1', 'S2'],
      'Reject Accept',
    ],
    [
      `Hitsi   Filmi   Vika            Tulos
H1      1       Filmivika       U
H1      2                       1
H1      1 U     Uusintakuvaus   1
1 = hyväksytty / accepted   2 = korjataan   U = uusintakuvaus / re-exposure`,
      ['H1'],
      'Accept',
    ],
    [
      `Soldadura   Diámetro   Socavado   Sobremonta   Resultado
C9 a C11    6"         No         OK           Aprobadas`,
      ['C9', 'C10', 'C11'],
      'Accept Accept Accept',
    ],
    [
      `Weld Ident   Film   Defects                                 Result
7            0-10   4021 (incomplete root penetration)      NA
8            0-10   None                                    A`,
      ['7', '8'],
      'Reject Accept',
    ],
    // A note on what the table tells already, and the day's sum.
    [
      `Weld No.   Film   Accept   Repair   Defect
11         0-50            X        IP
12         0-50   X
11 R-1     10-20  X                 Repair of 9-16
Weld 11 repaired and re-radiographed on the same day.`,
      ['11', '12'],
      'Repaired - Accept Accept',
    ],
    [
      `Weld ID   Welder   Film 1   Film 2   Remarks
B2        BK       A        A P
B3        BK       A        R LF     10 1/2
A - Accept   R - Reject   P - Porosity   LF - Lack of fusion`,
      ['B2', 'B3'],
      'Accept Reject',
    ],
    [
      `Las   Film   Fout               Besluit
L8    A      Geen indicaties    Aanvaard
L9    A      Gasholte           Afgekeurd`,
      ['L8', 'L9'],
      'Accept Reject',
    ],
    // A note of several sentences: the film of W4 is still to come, and W3 was repaired.
    [
      `Weld   Rep   Film   Accept   Reject
W3     R1    0-20   X
W4           0-20   X
W4           20-0
W5           0-20   X
Notes: W3 was rejected in report 11 (lack of fusion). W4 film 20-0 light struck, to be reshot tomorrow.`,
      ['3', '4', '5'],
      'Repaired - Accept  Accept',
    ],
    [
      `Weld Ident   Film   Acc/Rej
SP02 W7      A-B    ACC
SP02 W8      A-B    REJ`,
      ['7', '8'],
      'Accept Reject',
    ],
    // The fit-up accepts no weld.
    [
      `Weld ID   Fit-up Gap OK   Final Visual Sat   Final Visual Unsat   Comments
FW1       X               X
FW2       X                                                       Not welded out yet
FW3       X                                  X                    Undercut`,
      ['FW1', 'FW2', 'FW3'],
      'Accept  Reject',
    ],
    // Codes under "Fault" are no ticks, and the drawing's service is no "NG".
    [
      `Las   Film   Fout   Res.   Opmerking
L1    A             OK
L2    A      Aa     OK     0,6 mm
L3    A      D      NOK    22 mm
L4R   A             OK     repair of L4 on NG-1200-A`,
      ['L1', 'L2', 'L3', 'L4'],
      'Accept Accept Reject Repaired - Accept',
    ],
    // Slashes for ticks, none under "REP", and what the crew wrote below.
    [
      `JOINT        FILM              DEFECT              ACC   REP   RS
F1           1                 -                   /
F2           1                 POR                 /
Rope: yes    Camera lock: yes  Time in: 5:30p`,
      ['F1', 'F2'],
      'Accept Accept',
    ],
    ['Welds today   New   Accepted   To repair\n12            11    11         1', ['12'], ''],
    [
      'Soldaduras ensayadas\nS14 y S15 (soldador M.V.), 100 %\nResultado\nSin indicaciones registrables. Soldaduras ACEPTADAS.',
      ['S14', 'S15'],
      'Accept Accept',
    ],
  ]
  for (const [table, welds, expected] of cases) {
    // Every table gets the same heading, whose title names no method, and the drawing under which
    // the log has the welds. So a method in the expected string has to come from the table itself.
    const text = `INSPECTION REPORT No. V-4\nDrawing: 4-2207\n${table}`
    const { rows } = parseNDEReport(text, log(...welds.map(weld => `4-2207/${weld}`)), printed(text))
    // Empty methods and results are filtered out before joining, which is why rows without a
    // method show the bare result. The outer join still puts a blank for each weld, so a missing
    // row and an undecided one differ in most cases by that blank.
    assert.equal(
      rows.map(({ method, result }) => [method, result].filter(Boolean).join(' ')).join(' '),
      expected,
      table,
    )
  }
})

test('the heading of a report and its further tables are drawn apart from the results', () => {
  const text = `PT REPORT No. TN/0719/26
Customer          Hensley Offshore   Date of Test   7th April 2026
Welds Inspected                Extent   Results
PS118-1, PS118-2, PS118-4      100%     No recordable indications
PS118-3                        100%     Linear indication 12 mm. REJECTED
Stencil   Welds Shot   Accepted   Rejected
TR-2      2            1          1`
  // One entry for each line of the text: the title is in no table, the customer in the first, the
  // welds in the second, and the tally by stencil in the third. A line added to the text needs an
  // entry here as well.
  const tables = [undefined, 1, 2, 2, 2, 3, 3]
  const layout = printed(text).map(page => ({
    ...page,
    lines: page.lines.map((line, at) => ({ ...line, table: tables[at] })),
  }))
  const known = log(...[1, 2, 3, 4].map(number => `PS-118/PS118-${number}`))
  const { rows, unmatched } = read(text, known, layout)
  assert.deepEqual(Object.values(rows), ['Accept', 'Accept', 'Accept', 'Reject'])
  // "TR-2" stands under a stencil and "2  1  1" are counts. That nothing is unmatched shows that
  // the third table was not read as a list of welds.
  assert.deepEqual(unmatched, [])
})

test('of two reports in one file each is about the welds of its drawing', () => {
  const report = (drawing: string, second: string) => `RT REPORT No. RT-71
Isometric   ${drawing}
Weld   Film   Result
1      A      Accept
2      A      ${second}`
  const text = `${report('BLK-HO-101', 'Reject')}\f${report('BLK-HO-102', 'Accept')}`
  const on = (drawing: string) => [`${drawing}/1`, `${drawing}/2`]
  const both = read(text, log(...on('BLK-HO-101'), ...on('BLK-HO-102')))
  assert.deepEqual(both.rows, {
    'BLK-HO-101/1': 'Accept',
    'BLK-HO-101/2': 'Reject',
    'BLK-HO-102/1': 'Accept',
    'BLK-HO-102/2': 'Accept',
  })
  // With the second drawing missing from the log, the welds of the second report must not fall
  // back on the first. Its accept of weld 2 would otherwise touch the reject of BLK-HO-101/2. They
  // are listed as unmatched instead.
  const first = read(text, log(...on('BLK-HO-101')))
  assert.deepEqual(first.rows, { 'BLK-HO-101/1': 'Accept', 'BLK-HO-101/2': 'Reject' })
  assert.deepEqual(first.unmatched, ['1', '2'])
})

test('a ticked method, details beside a result, and a film that is still to come', () => {
  const text = `WELD EXAMINATION REPORT No. 26-114
Drawing: ISO-1   Method: [ ] VT [X] PT [ ] UT
Weld ID   Result Details           Complies
W-1       Minor slag, below level   Yes
W-2       Linear, 9 mm              No
W-3       None                      Yes
Note: second film of W-3 to follow.`
  // The method is the one with the X, not the first that is printed. W-3 complies in the table,
  // but the note expects a second film, so its accept is taken back.
  const { method, rows } = read(text, log('ISO-1/W-1', 'ISO-1/W-2', 'ISO-1/W-3'))
  assert.equal(method, 'PT')
  assert.deepEqual(rows, { 'ISO-1/W-1': 'Accept', 'ISO-1/W-2': 'Reject', 'ISO-1/W-3': '' })
})

test('results as a list under each, ticked with a slash, and beside the probes of an ultrasonic test', () => {
  const [accepted, rejected] = ['ISO-1/1', 'ISO-1/2'] as const
  const expected = { [accepted]: 'Accept', [rejected]: 'Reject' }
  // Three ways to say the same. In the first, welds 4 and 5 are listed too, but the log lacks
  // them, so they get no row. In the second, a slash in the column is a tick. In the third, the
  // marks under 45°, 60° and 70° belong to the probes, and "Overall" decides.
  for (const table of [
    `
Drawing   Accepted welds   Rejected welds   Reason
ISO-1     1, 4             2, 5             Undercut`,
    `
Joint No.   Defect   Accept   Repair
1           -        /
2           IP                /`,
    `
Seam   45°   60°   70°   Overall
1      ✓     ✓     ✓     Accept
2      ✓     ✗     ✓     Reject`,
  ])
    assert.deepEqual(read(`WELD TEST REPORT\nDrawing: ISO-1${table}`, log(accepted, rejected)).rows, expected, table)
})

test('a list behind each result, a sum below the table, and what was seen beside a yes or no', () => {
  const known = log('ISO-1/14', 'ISO-1/15', 'ISO-1/16')
  // Weld 16 has an undercut or a rounded indication and is accepted all the same, so the finding
  // must not overrule the judgement beside it. In the second form "1 No. weld rejected" counts the
  // rejects of the day and does not speak of a weld 1 or of the last row.
  for (const results of [
    `
Welds inspected: 14, 15, 16
Accepted: 14, 16
Rejected: 15 (undersize fillet)`,
    `
Weld Ref   Defects found   Accept / Reject
14         NRI             Accept
15         Toe crack       Reject
16         Undercut        Accept
1 No. weld rejected, to be repaired and re-inspected.`,
    `
Weld ID   Results                               Comply
14        No relevant indications               Yes
15        Cluster porosity, largest 2.5 mm      No
16        Single rounded indication of 0.8 mm   Yes`,
  ]) {
    const { rows } = read(`WELD TEST REPORT\nDrawing: ISO-1${results}`, known)
    assert.deepEqual(Object.values(rows), ['Accept', 'Reject', 'Accept'], results)
  }
})

test('a checklist of one weld, some of which does not apply, and whose component has a number, too', () => {
  const text = `VISUAL EXAMINATION RECORD
Component: PCV-12 Bypass   Weld No.: FW-6   Drawing: PCV-12
Attribute    Sat   Unsat   N/A   Comments
Undercut     ✓
Overlap                    ✓
Cracks       ✓
Examination Result: ☒ Accept ☐ Reject`
  // PCV-12 is the component and the drawing at once, and must not be reported as a weld that the
  // log lacks. The tick under "N/A" neither accepts nor rejects: the box at the foot decides.
  const { rows, unmatched } = read(text, log('PCV-12/FW-6'))
  assert.deepEqual([rows, unmatched], [{ 'PCV-12/FW-6': 'Accept' }, []])
})

test('a drawing alone on its line heads the rows below, and a remark on the repaired area rejects nothing', () => {
  // Weld 4 appears under both drawings, so a line with nothing but a drawing has to change the
  // drawing for the rows after it. Otherwise the last row would be counted to HC-2204-01 and
  // HC-2207-02/4 would be missing.
  const text = `RADIOGRAPHIC TEST REPORT
Weld #    Film   Acc   Rej   Remarks
ISO HC-2204-01
4         A      X
9         A            X     LOF
17 R1     A      X           Repair 120 - 170 mm only
ISO HC-2207-02
4         A      X`
  const ids = ['HC-2204-01/4', 'HC-2204-01/9', 'HC-2204-01/17', 'HC-2207-02/4']
  const { rows } = read(text, log(...ids))
  // The keys are compared as a list, so this also checks that the rows come in the order of the
  // paper.
  assert.deepEqual(Object.keys(rows), ids)
  assert.deepEqual(Object.values(rows), ['Accept', 'Reject', 'Repaired - Accept', 'Accept'])
})

test('a drawing is named as a whole, or by its common part in the heading and its end beside the weld', () => {
  const ids = ['8-PG-1042-A1-SH1/W-2', '8-PG-1042-A1-SH1/W-5', '8-PG-1042-A1-SH2/W-5', '8-PG-1042-A1-SH2/W-9']
  // The third id, W-5 on SH2, is the rejected one. W-5 on SH1 is accepted, so a mistaken sheet
  // swaps or merges the two and shows at once.
  const expected = Object.fromEntries(ids.map((id, at) => [id, at === 2 ? 'Reject' : 'Accept']))
  for (const text of [
    `Iso Dwg No.: 8"-PG-1042-A1-SH1 & SH2
Sheet   Joint No.   Welder   Result
1       W-2         S14      Accept
1       W-5         S14      Accept
2       W-5         S20      Reject
2       W-9         S20      Accept`,
    `Drawing: 8"-PG-1042-A1
Sheet   Joint No.   Welder   Result
SH1     W-2         S14      Accept
        W-5         S14      Accept
SH2     W-5         S20      Reject
        W-9         S20      Accept`,
    `Job: 25-019
Spool                Weld numbers   Welder   Result
8"-PG-1042-A1-SH1    W-2            S14      Accept
                     W-5            S14      Accept
8"-PG-1042-A1-SH2    W-5            S20      Reject
                     W-9            S20      Accept`,
  ])
    assert.deepEqual(read(`RADIOGRAPHIC TEST REPORT\n${text}`, log(...ids)).rows, expected, text)
  const untold = `RADIOGRAPHIC TEST REPORT
Drawing: 8"-PG-1042-A1-SH1, SH2
Joint No.   Welder   Result
W-5         S14      Accept
W-9         S20      Accept`
  // Two sheets are named, but no row says which one it is on. W-9 is in the log on SH2 alone and
  // can be placed. W-5 is on both, so it is given back as unmatched rather than put on one by
  // chance.
  const { rows, unmatched } = read(untold, log(...ids))
  assert.deepEqual([rows, unmatched], [{ '8-PG-1042-A1-SH2/W-9': 'Accept' }, ['W-5']])
})

test('a report has its number beside its title, whatever stands before it', () => {
  // GA-0144 and US-0316 show a rule of numberLabelled: a "Doc. No." beside the title is the number
  // of the report only where the text has no "Report No." of its own. "SWT 4471" and "RX 22 /
  // 1458" have blanks inside and must come out whole.
  for (const [number, text] of [
    ['SIT/MPI/177/25', 'Sohar Inspection   MAGNETIC PARTICLE INSPECTION REPORT   Ref: SIT/MPI/177/25'],
    ['SWT 4471', 'DYE PENETRANT INSPECTION CERTIFICATE\nCertificate No   SWT 4471   Date   27th March 2025'],
    ['0764/25', 'Adria Controlli   RADIOGRAPHIC EXAMINATION CERTIFICATE   N. 0764/25'],
    ['NF-PA-2025-044', 'Phased Array UT Report\nNorthfork NDE   NF-PA-2025-044'],
    ['VT-1187-03', 'Kestrel Piping   VISUAL WELD INSPECTION   VT-1187-03'],
    ['PX 44817', 'HARROW CREEK X-RAY LTD.   PX 44817\nREPORT'],
    ['GA-0144', 'PAUT REPORT   Doc. No.: GA/F-05 Rev 2\nReport No.   Date\nGA-0144      20/03/2025'],
    ['SBI / NC174 / RT / 061', 'REPORT NO :   SBI / NC174 / RT / 061'],
    ['SITS / PT / 0229 / 25-26', 'REPORT NO : SITS / PT / 0229 / 25-26   DATE : 09-02-2026'],
    ['RX 22 / 1458', 'CONTRÔLES   PV N° : RX 22 / 1458\nPROCÈS-VERBAL DE CONTRÔLE RADIOGRAPHIQUE'],
    ['0218', 'Sl. No. 0218   RADIOGRAPHIC TEST REPORT   Date: 28.01.2025'],
    ['MT-25-0093', 'MT REPORT   MT-25-0093\nComments\nVT: own report VT-25-0071.'],
    ['US-0316', 'PWHT REPORT   Doc. No.: US-0316 Rev 2\nJoint No.   Chart No.\nSW-03      0316-A'],
  ] as const)
    assert.equal(parseNDEReport(text).reportNo, number)
})

test('a legend below the last weld rejects nothing, nor does a repair that is fine', () => {
  // "Repair OK" belongs to W114R, which is ticked under "Acc.", and confirms the repair instead of
  // asking for one. The last line lists "P" and "C/O" with their meanings, right below that weld,
  // and must not count as its defects.
  const text = `RADIOGRAPHIC REPORT
Weld No.   Acc.   Rep.   Density   Discontinuities
W118       ✓             2.4
W121              ✓      2.6       ESI 38
W114R      ✓             2.4       Repair OK
IP – inadequate penetration   P – porosity   C/O – cut out`
  const expected = { 'PKL-04/W118': 'Accept', 'PKL-04/W121': 'Reject', 'PKL-04/W114': 'Repaired - Accept' }
  assert.deepEqual(read(text, log('PKL-04/W118', 'PKL-04/W121', 'PKL-04/W114')).rows, expected)
})

test('a certificate of heat treatment accepts the welds that it lists', () => {
  // The first paper gives no result in its table: the sentence of the certificate speaks for the
  // welds above it. In the second the labels stand on the left and the values beside them, so weld
  // and result are on different lines of the same table.
  for (const text of [
    `POST WELD HEAT TREATMENT CERTIFICATE
Weld No.   Soak Temp.     Soak Time
W5         698 - 712 °C   1 h 30
We certify that the above welds have been heat treated in accordance with the procedure and that the results are satisfactory.`,
    `HEAT TREATMENT REPORT
Item              Details
Welds treated     W5
Hold temperature  705 °C
Result            Complies with specification`,
  ])
    assert.deepEqual(read(text, log('MS-10/W5')).rows, { 'MS-10/W5': 'Accept' }, text)
})

test('who signs below the last row says nothing of its weld, and a weld may be called like the end of a drawing', () => {
  const text = `RADIOGRAPHIC TEST REPORT
Drawing: NS3-PW-0208
Joint No    Film   Defect   Result
PW-08-01    1      -        Acc
PW-08-02    1      LP       Rej
PW-08-03    1      -        Acc
            2      -        Acc
NDT Subcontractor           Contractor QC   Client / TPI`
  // Drawing PA-TK-08-02 is there as a trap: it ends in the same figures as the weld PW-08-02, and
  // the welds themselves resemble the end of NS3-PW-0208. Neither likeness may make the parser
  // take a weld for a drawing.
  const known = log('NS3-PW-0208/PW-08-01', 'NS3-PW-0208/PW-08-02', 'NS3-PW-0208/PW-08-03', 'PA-TK-08-02/V-31')
  assert.deepEqual(Object.values(read(text, known).rows), ['Accept', 'Reject', 'Accept'])
})

test('a checklist with its welds side by side, and results that a sentence gives for all of a list', () => {
  const known = log('ISO-1/FW-9', 'ISO-1/FW-10', 'ISO-1/FW-11')
  // The welds head the columns here, so each result has to be read downwards. "None" under a weld
  // says that no crack was seen, and the last line gives the result.
  const checklist = `VISUAL WELD INSPECTION CHECKLIST   Iso: ISO-1
Check          FW-9     FW-10    FW-11
Cracks         None     None     None
FINAL RESULT   ACCEPT   REJECT   ACCEPT`
  assert.deepEqual(Object.values(read(checklist, known).rows), ['Accept', 'Reject', 'Accept'])
  const sentences = (result: string) => `MAGNETIC PARTICLE REPORT   Drawing: ISO-1
Inspected welds FW-9, FW-10 and FW-11 on the coil, 100%.
${result}`
  assert.deepEqual(Object.values(read(sentences('No relevant indications were found.'), known).rows), [
    ...['Accept', 'Accept', 'Accept'],
  ])
  const { rows } = read(sentences('Result: Two welds were acceptable.'), known)
  // Three welds are listed and two of them accepted, without saying which. The test asks merely
  // that none is accepted, and leaves open whether they come back undecided or not at all.
  assert.ok(!Object.values(rows).includes('Accept'), 'nobody can tell which two')
})

test('columns that no heading tells are known by what stands in them', () => {
  const known = log('ISO-1/P20', 'ISO-1/P21', 'ISO-1/P22', 'ISO-1/P23')
  // The headings mislead or say little: "Penetration" holds welds, "Location" and "Remark" follow,
  // and "Match" holds the alloy that was found rather than a yes or no. In the last table two
  // headings speak of results, and the one with plain accepts and rejects has to win over the
  // description.
  const cases: [table: string, ...results: string[]][] = [
    [
      `Penetration   Location   Remark
P20, P21      Fr 44      ACCEPTED
P22           Fr 47      REJECTED
P23           Fr 48      ACCEPTED`,
      ...['Accept', 'Accept', 'Reject', 'Accept'],
    ],
    [
      `Weld   Cr %    Match   Result
P20    5.12    5Cr     PASS
P21    5.08    9Cr     FAIL`,
      ...['Accept', 'Reject'],
    ],
    [
      `Joint No.   Repair   Finding     Remark
P20         R1       NSD         ACCEPTED
P21         R1       LOP 30 mm   REPAIR`,
      ...['Repaired - Accept', 'Reject'],
    ],
    // What was seen, beside the decision
    [
      `Weld   Result of examination   Result
P20    nothing of note         Accept
P21    crack at toe            Reject`,
      ...['Accept', 'Reject'],
    ],
  ]
  for (const [table, ...results] of cases)
    assert.deepEqual(Object.values(read(`NDE REPORT\nDrawing: ISO-1\n${table}`, known).rows), results, table)
})

test('"Positive" accepts where it stands beside welds in which nothing was found', () => {
  const table = (first: string, second: string) => `ULTRASONIC TEST REPORT\nDrawing: ISO-1
Joint   Indications   Result
S-14    none          ${first}
S-15    H0 - 4 dB     ${second}`
  // S-14 had no indications and so must be the good one, whichever word stands beside it. This
  // fixes the meaning of both words for the report, and S-15 gets the opposite. The two calls swap
  // the words and expect the same results.
  const known = log('ISO-1/S-14', 'ISO-1/S-15')
  assert.deepEqual(Object.values(read(table('Positive', 'Negative'), known).rows), ['Accept', 'Reject'])
  assert.deepEqual(Object.values(read(table('Negative', 'Positive'), known).rows), ['Accept', 'Reject'])
})

test('notes on an earlier reject or on the repair leave the accept of the repaired weld sure', () => {
  const report = (note: string) => `RADIOGRAPHIC REPORT\nDrawing: ISO-1
Weld     Size   Result   Remarks
W-6 R1   6"     Accept
W-7      6"     Accept
${note}`
  const known = log('ISO-1/W-6', 'ISO-1/W-7')
  // W-6 is already marked as repaired, so an earlier reject or the mention of its first repair
  // tells nothing new against it.
  for (const note of ['Note: W-6 was rejected in report RT-61.', 'Remarks: W-6 1st repair of report RT-61.'])
    assert.deepEqual(Object.values(read(report(note), known).rows), ['Repaired - Accept', 'Accept'], note)
  // W-7 was not repaired, so a note of a reject contradicts its accept. The result is left open,
  // as the paper does not settle which of the two holds.
  assert.equal(read(report('Note: W-7 was rejected by the client.'), known).rows['ISO-1/W-7'], '')
})

test('a number between its rows takes as many of those above as below it', () => {
  const known = log('ISO-1/W-7', 'ISO-1/W-8', 'ISO-1/W-9')
  // W-8 stands on a line of its own between two rows without a number. One belongs to it from
  // above and one from below, so the reject at 1120 is that of W-8. Counted to W-7, as the row
  // below that number, it would reject a good weld.
  const report = `PAUT REPORT\nDrawing: ISO-1
Weld     Ind.   Start   Type    Result
W-7      1      412     SLAG    ACC
         1      1120    LOF     REJ
W-8
         2      1502    POR     ACC
W-9      NRI                    ACC`
  assert.deepEqual(Object.values(read(report, known).rows), ['Accept', 'Reject', 'Accept'])
})

test('a program may print each weld with its own result below it', () => {
  const known = log('CH-1/CH-1-1', 'CH-1/CH-1-2')
  // There is no table: a weld number opens a block, and the status comes two lines later. The
  // figures in "2 items", "Level 1" and the 12-inch size must not be taken for welds.
  const report = `Visual Weld Inspection\n2 items inspected
CH-1-1   Level 1, grid C4\n12" groove weld\nStatus: Pass
CH-1-2   Level 1, grid C4\n12" groove weld\nStatus: Fail`
  assert.deepEqual(Object.values(read(report, known).rows), ['Accept', 'Reject'])
})

test('a note on a weld of one sheet says nothing of its namesake on another', () => {
  const known = log('FG-610-SH01/FW-2', 'FG-610-SH02/FW-2')
  const report = `MT REPORT\nLine No.: FG-610
Sheet   Joint No.   Finding   Evaluation
SH01    FW-2        none      ACC
SH02    FW-2        linear    REJ
Remarks: FW-2 on SH02 rejected, to be ground and tested again.`
  // Both sheets have an FW-2. The remark names SH02, so it agrees with the row that is rejected
  // already and must leave the accept on SH01 alone.
  assert.deepEqual(Object.values(read(report, known).rows), ['Accept', 'Reject'])
})

test('where several columns say nothing but results, each must accept the weld', () => {
  const known = log('C-1/M-1', 'C-1/M-2')
  // The two fillets are parts of one joint and neither column is the final one. M-2 passes outside
  // and fails inside, so taking the first column alone would accept it.
  const report = `MT REPORT\nDrawing: C-1
Joint   External fillet   Internal fillet   Remarks
M-1     Accept            Accept
M-2     Accept            Reject`
  assert.deepEqual(Object.values(read(report, known).rows), ['Accept', 'Reject'])
})

test('names of those who sign are no view of the last weld', () => {
  const known = log('ISO-1/W-7', 'ISO-1/W-8')
  const lines = [
    'MT REPORT   Drawing: ISO-1',
    'Weld       Finding     Result',
    'W-7        none        A',
    'W-8        none        A',
    'Ann Moss   CSWIP 3.1   Jo Ruiz',
  ]
  // The lines are 14 units apart, but the last one lies 24 below W-8, from 658 to 634. It has
  // three cells like a row of the table, so this wider step is what sets the signatures apart. The
  // lines carry no cells here, just their text and height.
  const layout = [{ page: 1, lines: lines.map((text, at) => ({ text, y: 700 - 14 * at - (at === 4 ? 10 : 0) })) }]
  const { rows } = parseNDEReport(lines.join('\n'), known, layout)
  assert.deepEqual(
    rows.map(({ result }) => result),
    ['Accept', 'Accept'],
  )
})

test('where a report names a drawing alone, the one of its sheets that has all the welds is meant', () => {
  const known = log('P-1022-01/1', 'P-1022-01/2', 'P-1022-02/1', 'P-1022-02/7')
  const on = (drawing: string, second: string) =>
    read(
      `RT REPORT   Report No. RT-7\nDrawing: ${drawing}\nWeld   Size   Result\n1      2"     Acc\n${second}      2"     Acc`,
      known,
    ).rows
  // P-1022 has two sheets in the log, and weld 1 is on both. Weld 7 is on the second alone, so
  // that is the one sheet that holds every weld of the report, and weld 1 goes there, too.
  assert.deepEqual(on('P-1022', '7'), { 'P-1022-02/1': 'Accept', 'P-1022-02/7': 'Accept' })
  // Two sheets are named, and weld 1 is on both.
  assert.deepEqual(on('P-1022 sheet 1 and 2', '7'), { 'P-1022-02/7': 'Accept' })
})

test('no weld is accepted that a film or a column leaves open or rejects', () => {
  // The rule behind these cases is that a weld needs every film and every judging column to be
  // fine. One reject rejects it, also in a repair. A result that is pending, held or replaced by a
  // dash leaves it open. Columns such as "Prep" and "Cleaning" judge no weld.
  const cases: [table: string, results: string[]][] = [
    ['Weld     Film   Result\nW-1 R1   0-9    Rej\nW-1 R1   9-18   Acc\nW-2      0-9    Acc', ['Reject', 'Accept']],
    [
      `Weld   Prep   Cleaning   State      Notes
W-1    OK     OK         Accepted
W-2    OK     OK         Rejected   grind and fill
W-3    OK     OK         Pending`,
      ['Accept', 'Reject', ''],
    ],
    [
      `Weld   Visual result   Film result
W-1    Acc             Hold for client review
W-2    Acc             Acc`,
      ['', 'Accept'],
    ],
    [
      `Weld   Film   Interpretation   Result   Notes
W-1    0-1    NSD              Acc
       1-2    NSD              Acc
       2-0    Stained          -        once more
W-2    0-1    NSD              Acc
       1-2    NSD              Acc
       2-0    NSD              Acc`,
      ['', 'Accept'],
    ],
  ]
  for (const [table, results] of cases)
    assert.deepEqual(Object.values(read(table, log('/W-1', '/W-2', '/W-3')).rows), results, table)
})

test('a weld stays on the drawing of the heading, however the row writes it', () => {
  const known = log('HP-14001-01/W-1', 'HP-14001-02/W-1', 'HP-14001-01/W-2', 'HP-14001-02/W-2', 'HP-14001-02/W-3')
  const on = (drawing: string, table: string) =>
    Object.keys(read(`PAUT REPORT   Report No. UT-7\nDrawing: ${drawing}\n${table}`, known).rows)
  // The data file is no sheet 2.
  const files = `Weld   Data file   Result\nW-1    HP_001      Acc\nW-2    HP_002      Acc`
  // "HP_002" ends in the figures of the second sheet, and W-2 is in the log there as well. The
  // heading says sheet 01, and the name of a data file must not move the weld away from it.
  assert.deepEqual(on('HP-14001-01', files), ['HP-14001-01/W-1', 'HP-14001-01/W-2'])
  const byLine = `Weld       Result\n14001-W1   Acc\n14001-W3   Acc`
  // "14001-W1" repeats the number of the line without the sheet. W-1 is on both sheets, so the
  // heading has to add that it is 02.
  assert.deepEqual(on('HP-14001-02', byLine), ['HP-14001-02/W-1', 'HP-14001-02/W-3'])
})

test('what was seen on each film rejects no weld that is ticked as fine', () => {
  // "Aa" stands for something seen on film B of W-1, yet the mark is under "OK". "F" on film A of
  // W-2 goes with a mark under "Repair". The marks decide, not the codes.
  const text = `RT REPORT   Report No. RT-8
Weld   Film A defect   Film B defect   OK   Repair
W-1    -               Aa              ●
W-2    F               -                    ●`
  // "fout" is followed by two blanks to be as long as "defect", so that the marks stay below their
  // headings when the text is laid out.
  const dutch = text.replaceAll('defect', 'fout  ').replace('Repair', 'Rep.')
  for (const report of [text, dutch])
    assert.deepEqual(read(report, log('/W-1', '/W-2')).rows, { '/W-1': 'Accept', '/W-2': 'Reject' }, report)
})

test('a number under "Iso sheet" is a sheet, and a class behind the line no part of its name', () => {
  const known = log('P-45021-H1/J-1', 'P-45021-H2/J-1', 'AB-CWS-3104-SH-01/J-1')
  const rowsOf = (text: string) => Object.keys(read(`RT REPORT   Report No. RT-9\n${text}`, known).rows)
  // The line number has the pipe size before it and a class, "D2A", behind it, neither of which is
  // in the log. What remains, P-45021, fits two sheets, and the 2 in the first column picks H2.
  assert.deepEqual(rowsOf('Line: 10"-P-45021-D2A\nIso sheet   Joint   Result\n2           J-1     Acc'), [
    'P-45021-H2/J-1',
  ])
  // This one has no sheet column, and the log writes more on both ends: AB-CWS-3104-SH-01. The
  // shared middle, CWS-3104, is enough because no other drawing of the log has it.
  assert.deepEqual(rowsOf('Line No.          Joint   Result\n6"-CWS-3104-B2A   J-1     Acc'), ['AB-CWS-3104-SH-01/J-1'])
})

test('a crack that was ground out and tested again in the same report leaves an accepted repair', () => {
  const text = `MT REPORT   Report No. MT-9
Weld   Indications                                       Complies
W-1    Nil                                               Yes
W-2    Toe crack. Repaired by grinding, retested clear   Yes, after repair
W-3    Toe crack                                         No`
  // W-2 tells of its crack and of the repair in one cell. "Repaired" and "after repair" match MADE
  // in repairs.ts, and nothing in either cell matches ASKED, so the repair is done and the accept
  // stands. For W-3 the crack has no such sequel.
  const rows = read(text, log('/W-1', '/W-2', '/W-3')).rows
  assert.deepEqual(Object.values(rows), ['Accept', 'Repaired - Accept', 'Reject'])
})

test('beside counted items the welds are found whatever their heading, and never taken for the items', () => {
  const known = log('P-1/1', 'P-1/2', 'P-1/3', 'P-1/8', 'P-1/9', 'P-1/12')
  // The heading over the welds is a word in another language. The first column counts 1, 2, 3, and
  // the log has welds of just these numbers, so taking the items for the welds would give three
  // wrong matches instead of none.
  const text = `UT REPORT   Report No. UT-9\nDrawing: P-1
Item No.   Tunnus         Result
1          8              Acc
2          9              Rej
3          12             Acc`
  assert.deepEqual(read(text, known).rows, { 'P-1/8': 'Accept', 'P-1/9': 'Reject', 'P-1/12': 'Accept' })
})

/** `rowsOf`: which rows of the drawn table the cells of a line take. */
const drawnLines = (rows: string[][], rowsOf: (at: number) => [number, number]) =>
  rows.map((texts, at) => {
    const cells = texts.flatMap((s, column) => {
      // The grid tells which columns and rows of the drawn table a cell covers. Both ends are
      // included, so [1, 3] is a cell merged over three rows. Here each cell has one column, while
      // the caller decides on the rows.
      const grid = { table: 1, columns: [column, column] as [number, number], rows: rowsOf(at) }
      // A blank text gives no cell at all, as on a real page, where empty boxes hold nothing to
      // read. The column stays known through x0: 90 units for each, beginning at 40.
      return s ? [{ s, x0: 40 + 90 * column, x1: 40 + 90 * column + 4 * s.length, grid }] : []
    })
    // The height falls by 15 for each line, so the first one stands on top.
    return { text: texts.filter(Boolean).join('   '), cells, y: 700 - 15 * at, table: 1 }
  })

test('a stamp over blank rows rejects no weld, and a remark is about the weld in whose drawn row it stands', () => {
  const rows = [
    ['No.', 'Weld', 'Acc.', 'Rep.', 'Cut', 'Remarks'],
    ['1', 'W-1', '√', '', '', 'within code'],
    // Its text stands a little higher than the number of its weld.
    ['', '', '', '', '', 'Crack in root. Cut out'],
    ['2', 'W-2', '', '', '√', 'and reweld'],
    ['3', 'W-3', '√', '', '', ''],
    ['4', '', '', 'Sadeem Technical', 'Dec 2025', ''],
    ['5', '', '', 'Received', '', ''],
  ]
  const lines = drawnLines(rows, at => (at > 2 ? [at - 1, at - 1] : [at, at]))
  const text = lines.map(line => line.text).join('\n')
  const found = read(text, log('/W-1', '/W-2', '/W-3'), [{ page: 1, lines }])
  // The words of the stamp fall under "Rep." and "Cut" in rows that have an item number but no
  // weld. Taken for ticks, they would reject W-3 above them.
  assert.deepEqual(found.rows, { '/W-1': 'Accept', '/W-2': 'Reject', '/W-3': 'Accept' })
})

test('a result in a cell that was merged over several welds holds for each that has none of its own', () => {
  // This read hides the one at the top of the file within this test. It takes the text of the
  // merged cell and gives the bare results in the order of the welds.
  const read = (result: string) => {
    const rows = [
      ['No.', 'Weld', 'Size', 'Result'],
      ['1', 'W-1', '4"', ''],
      ['2', 'W-2', '4"', 'Rejected'],
      ['', '', '', result],
      ['3', 'W-3', '2"', ''],
    ]
    // The fourth line is the merged cell over rows 1 to 3, and W-3 comes after it in row 3. By
    // height alone the result would seem to stand between W-2 and W-3 and tell nothing of W-1.
    const lines = drawnLines(rows, at => (at === 3 ? [1, 3] : at === 4 ? [3, 3] : [at, at]))
    const text = lines.map(line => line.text).join('\n')
    const report = parseNDEReport(text, log('/W-1', '/W-2', '/W-3'), [{ page: 1, lines }])
    return report.rows.map(row => row.result)
  }
  assert.deepEqual(read('Accepted'), ['Accept', 'Reject', 'Accept'])
  // "One repair" does not say which weld it means, so it settles neither W-1 nor W-3. W-2 keeps
  // the reject of its own cell in both calls.
  assert.deepEqual(read('One repair'), ['', 'Reject', ''])
})

test('a letter that the legend explains is a result under any heading, and a dated repair is that of its weld', () => {
  const text = `RT REPORT   Report No. RT-9
Weld      Film   Bed.   Notes
W-1       A B    G
W-2       A B    U      Root open
W-2 R1    A B    G      after repair of 31.05.
G = accepted   U = rejected`
  // "Bed." is no heading that tells of results, but the legend explains G and U as such. W-2 was
  // rejected and then accepted as R1. The note behind it says that the repair was done on a day,
  // so it asks for nothing more.
  assert.deepEqual(read(text, log('/W-1', '/W-2')).rows, { '/W-1': 'Accept', '/W-2': 'Repaired - Accept' })
  // Nor is a stamp one.
  const stamps = text.replace('Bed. ', 'Stamp')
  // "Stamp" is as long as the text that it replaces, so the columns do not move. A letter under it
  // is the mark of a person, and the legend must not turn it into a result.
  assert.equal(read(stamps, log('/W-1', '/W-2')).rows['/W-1'], '')
})

test('names of pictures below a note on an accepted weld leave it accepted', () => {
  // The comment on weld 7 tells of limited coverage but does not judge. The names of the pictures
  // contain "W6" and stand right below the comment, and they may neither add to it nor count as a
  // row.
  const text = `PAUT REPORT   Report No. UT-9
Weld   Length   Disposition
6      44.0     Reject
7      44.0     Accept

Comments: Coverage at weld 7 limited by elbow.
MS101_1_W6_90   MS101_1_W6_270`
  assert.deepEqual(read(text, log('/6', '/7')).rows, { '/6': 'Reject', '/7': 'Accept' })
})

test('what is said of one film accepts no other one, and a root that is not tested leaves the weld as it is', () => {
  // "NSD" under "Result A - B" is about one film. For W-2 it stands beside a rejected film, and
  // the final column says "REP". For W-1 the "P" seen on the second film is within what the final
  // result accepts.
  const films = `RT REPORT   Report No. RT-10
Weld   Result A - B   Result B - C   Final Result   Remarks
W-1    NSD            P              ACC
W-2    NSD            LOP 22 mm      REP            Repair at 19 - 22 cm`
  assert.deepEqual(read(films, log('/W-1', '/W-2')).rows, { '/W-1': 'Accept', '/W-2': 'Reject' })
  // "NA" under the root means that this stage was not tested, so it may not hold back the accept
  // of W-2. For W-3 the final result rejects in any case.
  const stages = `PT REPORT   Report No. PT-10
Weld   Root Result   Final Result   Remarks
W-1    OK            OK
W-2    NA            OK
W-3    NA            Rej`
  assert.deepEqual(Object.values(read(stages, log('/W-1', '/W-2', '/W-3')).rows), ['Accept', 'Accept', 'Reject'])
})

test('a film that was shot again under its own number settles what the first one left open', () => {
  const text = `RT REPORT   Report No. RT-11
Film      Weld   Result
0863-07   W-1    Retake
0863-07N  W-1    Accept
0863-08   W-2    Retake
0863-09   W-2    Accept`
  // 0863-07N is film 0863-07 with a letter added, so it answers the retake. 0863-09 is a film of
  // its own, and the retake of 0863-08 is still missing, which leaves W-2 open although its last
  // row accepts.
  assert.deepEqual(read(text, log('/W-1', '/W-2')).rows, { '/W-1': 'Accept', '/W-2': '' })
  const ticked = `RT REPORT   Report No. RT-14
Weld   View      Acc   Rej   Slag   Artifact   Comments
W-1    0-7       X
       7-14                         X          light leak, film no good, reshot
       7-14 RS   X
W-2    0-7             X     X`
  // The mark of W-1 on 7-14 is under "Artifact", a fault of the film, and "7-14 RS" replaces it.
  // W-2 is ticked under both "Rej" and "Slag", a defect of the weld, so it is rejected.
  assert.deepEqual(read(ticked, log('/W-1', '/W-2')).rows, { '/W-1': 'Accept', '/W-2': 'Reject' })
})

test('a mark of repetition stands for the last drawing above it, also below a high row', () => {
  const known = log('P-101/W-1', 'P-101/W-2', 'P-102/W-1', 'P-102/W-2')
  // The mark is filled up to seven characters so that the columns stay in line for each of the
  // three. The row above it has no drawing, so the mark has to look further up, to P-101.
  // P-102/W-2 is in the log and would be hit if it looked down instead.
  for (const mark of ['-do-', '〃', 'idem']) {
    const text = `RT REPORT   Report No. RT-12
Drawing   Weld   Film   Result
P-101     W-1    0-1    Acc
                 1-0    Acc
${mark.padEnd(7)}   W-2    0-1    Rej
P-102     W-1    0-1    Acc`
    assert.deepEqual(read(text, known).rows, { 'P-101/W-1': 'Accept', 'P-101/W-2': 'Reject', 'P-102/W-1': 'Accept' })
  }
})

test('several welds in one cell, as offices of many countries join them', () => {
  const known = log(...['J1', 'J2', 'J3', 'J7'].map(weld => `ISO-0033/${weld}`))
  // The words for "and" differ, and the last cases hold figures that are no welds: the drawing and
  // the 8-inch size in the third, and the count "1 of 2" in the fourth.
  const cases: [cell: string, welds: string[]][] = [
    ['J2 y J3', ['J2', 'J3']],
    ['J2, J3 und J7', ['J2', 'J3', 'J7']],
    ['ISO-0033, 8" butt welds J2, J3 & J7', ['J2', 'J3', 'J7']],
    ['J2 root weld 1 of 2', ['J2']],
  ]
  for (const [cell, welds] of cases) {
    // "Welds" and forty blanks make 45 characters, and the cell is filled up to 45 as well, so
    // "Acc" stands exactly below "Result" however long the list is.
    const text = `MT REPORT   Report No. MT-12\nDrawing: ISO-0033\nWelds${' '.repeat(40)}Result\n${cell.padEnd(45)}Acc`
    assert.deepEqual(
      Object.keys(read(text, known).rows),
      welds.map(weld => `ISO-0033/${weld}`),
      cell,
    )
  }
})

test('the number and the day of a report, beside those of its form and of other reports', () => {
  // "Report no." is a surer label than "Record No" in LABELS, so a search of the whole text would
  // find VT-0311. numberLabelled therefore looks at the first twelve lines before the rest. The
  // twelve repeated rows push the last sentence out of that range, and LP-057 is found first.
  const text = `Form QC-31   Version: 04
Visual Works Ltd.   PT RECORD   Date: 15/02/2023
Record No: LP-057   Date: 14/05/2025
Weld   Result
W-1    Acc
${'       Acc\n'.repeat(12)}Visual inspection of the welds on report no. VT-0311`
  // The text has two days with the same label. The one on the line of the record number is wanted,
  // not the earlier one beside the version of the form.
  const { reportNo, date } = parseNDEReport(text, log('/W-1'), printed(text), true)
  assert.deepEqual([reportNo, date], ['LP-057', '2025-05-14'])
})

test('a drawing that wraps in its cell is whole, and each film of a merged weld is about it', () => {
  // The drawing of the first weld is split over two lines, with the weld number on a line between
  // them. W-1 occurs on both drawings, so half a drawing number would not tell which is meant.
  const rows = [
    ['No.', 'Line', 'Weld', 'Film', 'Result'],
    ['', 'RX2-51-', '', '', ''],
    ['1', '', 'W-1', 'A', 'Acc'],
    ['', '2"-CI-5107', '', '', ''],
    ['', '', '', 'A', 'Acc'],
    ['2', 'RX2-51-CI-5108', 'W-1', '', ''],
    ['', '', '', 'B', 'Rej'],
  ]
  const lines = drawnLines(rows, at =>
    at === 0 ? [0, 0] : at < 4 ? [1, 1] : at === 4 ? [2, 2] : at === 5 ? [2, 3] : [3, 3],
  )
  const text = lines.map(line => line.text).join('\n')
  const found = read(text, log('RX2-51-CI-5107/W-1', 'RX2-51-CI-5108/W-1'), [{ page: 1, lines }])
  assert.deepEqual(found.rows, { 'RX2-51-CI-5107/W-1': 'Accept', 'RX2-51-CI-5108/W-1': 'Reject' })
})

test('two tables beside each other, each below its drawing', () => {
  const text = `PT REPORT   Report No. PT-13
Isométrico: AGT-2204 hoja 1             Isométrico: AGT-2204 hoja 2
Junta   Sold.    Acep.   Rech.          Junta   Sold.    Acep.   Rech.
J-01    SR-08    X                      J-01    SR-15            X
J-02    SR-08    X                      J-02    SR-15    X`
  // J-01 is accepted on sheet 1 and rejected on sheet 2. Each half needs the drawing that stands
  // above it: with one drawing for the whole line the two results would fall on the same weld.
  assert.deepEqual(read(text, log(...['H1/J-01', 'H1/J-02', 'H2/J-01', 'H2/J-02'].map(id => `AGT-2204-${id}`))).rows, {
    'AGT-2204-H1/J-01': 'Accept',
    'AGT-2204-H1/J-02': 'Accept',
    'AGT-2204-H2/J-01': 'Reject',
    'AGT-2204-H2/J-02': 'Accept',
  })
  const below = `NORTH X-RAY LTD.                        REPORT NO.
104 Mill Road   Licence on file         SR 30862
WELD NO.   ACC.   REJ.   REMARKS
W-1        X             Repair of our report 30855`
  // Two numbers follow the word "report". The right one stands below its label at the top, while
  // 30855 follows directly but is that of the earlier report named in a remark.
  assert.equal(parseNDEReport(below, log('/W-1'), printed(below)).reportNo, 'SR 30862')
})

test('"N.E." rejects nothing where the legend says that it was not asked for', () => {
  // Both joints have "N.E." for the root. It has to be passed over there, so that the verdict in
  // the last column, A or R, is what remains for each.
  const table = `Junta   Raiz   Acab.   Laudo
J-1     N.E.   A       A
J-2     N.E.   R       R`
  const report = (legend: string) =>
    read(`LIQUID PENETRANT REPORT   Report No. PT-9\n${table}\n${legend}`, log('/J-1', '/J-2')).rows
  assert.deepEqual(report('A - Aprovado   R - Reprovado   N.E. - Não exigido'), { '/J-1': 'Accept', '/J-2': 'Reject' })
})

test('the films of a weld may stand behind its number', () => {
  // The heading and the names of the films vary, but the log has the weld without its film.
  // S09R1-AB has to be taken apart into weld S9, written with a leading zero, the repair R1 and
  // the film. Both headings are ten characters long, so the columns stay where they are.
  const under = (heading: string, films: readonly [string, string]) =>
    read(
      `RT REPORT   Report No. RT-9
${heading}   Acc.   Rej.   Remarks
S10-${films[0]}     X
S10-${films[1]}            X      Crack
S11-${films[0]}     X
S09R1-${films[0]}   X             film after repair`,
      log('/S9', '/S10', '/S11'),
    ).rows
  const expected = { '/S10': 'Reject', '/S11': 'Accept', '/S9': 'Repaired - Accept' }
  // With letters behind it, "S10-AB" can hardly be a weld number. The second call uses plain
  // figures, "S10-1", which look like one, and there the log and the heading have to tell.
  assert.deepEqual(under('Weld No.  ', ['AB', 'BC']), expected)
  assert.deepEqual(under('Weld-film ', ['1', '2']), expected)
})

test('beside the column that judges each weld the others only tell what was seen', () => {
  // In the first table the slag of W-2 is accepted in the last column, while the words "Not
  // tested" of W-3 leave it open. A tick under "C/O" rejects like one under "REP". A tick under
  // "Film artifact" has to be answered by a second shot: W-1 has one, W-2 does not.
  const cases: [table: string, results: string[]][] = [
    [
      `Weld   Results                          Accept / Reject
W-1    No recordable indications        Accept
W-2    Slag, 14 mm long at 11 mm depth  Accept
W-3    Not tested, pipe hot`,
      ['Accept', 'Accept', ''],
    ],
    [
      'Weld   Evaluation type   Evaluation disp.\nW-1    Slag              Acc\nW-2    LOF               Rej',
      ['Accept', 'Reject'],
    ],
    ['Weld   ACC   REP   C/O\nW-1    ✓\nW-2          ✓\nW-3                ✓', ['Accept', 'Reject', 'Reject']],
    [
      `Weld   Film     Film artifact   Accept   Reject   Remarks
W-1    0-7      x                                 Scratch, reshot
       0-7 RS                   x
       7-0                      x
W-2    0-7      x                                 Scratch, reshot
       7-0                      x`,
      ['Accept', ''],
    ],
  ]
  for (const [table, results] of cases)
    assert.deepEqual(
      Object.values(read(`UT REPORT   Report No. UT-9\n${table}`, log('/W-1', '/W-2', '/W-3')).rows),
      results,
      table,
    )
})

test('a weld that is fine is not rejected by what stands around it, nor a rejected one accepted', () => {
  // What surrounds the table may decide where the table does not, as for joints 1 and 2 of the
  // first case, but it must not be put on the wrong weld. "Accepted   2   Rejected   1" is a sum,
  // although 2 and 1 are welds of the log. "R" means released in one case and has to follow the
  // legend, not the habit.
  const cases: [text: string, results: Record<string, string>][] = [
    // The text judges what the table has seen.
    [
      `Joint   Film A-B          Film B-C
1       clear             clear
2       slag line 34 mm   clear
3       clear             fogged
Joint 1 meets the standard and is accepted. Joint 2 does not; the slag is to be removed.
No opinion is given on joint 3 until film B-C has been taken again.`,
      { '/1': 'Accept', '/2': 'Reject', '/3': '' },
    ],
    [
      'Weld   Result\n1      Accept\n2      Accept\n3      Reject\nAccepted   2   Rejected   1',
      { '/1': 'Accept', '/2': 'Accept', '/3': 'Reject' },
    ],
    // Neither is a row with a count in its remark.
    [
      `S/N   Weld   Inch   ACC   REJ   Remarks
1     1      8      ✓
2     2 R1   8      ✓           repair of report 0614
3     3      8            ✓     repair`,
      { '/1': 'Accept', '/2': 'Repaired - Accept', '/3': 'Reject' },
    ],
    [
      `Weld   Cleaned   Status
1      ✓         R
2      ✓         H
3      ✓         R
Status: R = Released, visually acceptable.   H = Held, not acceptable, weld repair needed.`,
      { '/1': 'Accept', '/2': 'Reject', '/3': 'Accept' },
    ],
    [
      `Welds examined: 1, 2 and 3 (nozzle reinforcing pads, all of them inside and outside)
Results: A linear indication of 8 mm was found in weld 2. This weld is rejected and must be repaired. All other welds
examined were free of relevant indications and are acceptable.`,
      { '/1': 'Accept', '/2': 'Reject', '/3': 'Accept' },
    ],
    [
      `Weld   Welders        Fit-up   Root Pass   Final Visual
       Root   Cap
1      R1     C5      Acc      Acc         Acc
2      R2     C5      Acc      Acc         Rej
3      R1     C5      Acc      Acc         Acc`,
      { '/1': 'Accept', '/2': 'Reject', '/3': 'Accept' },
    ],
  ]
  for (const [text, results] of cases)
    assert.deepEqual(read(`NDE REPORT   Report No. RT-12\n${text}`, log('/1', '/2', '/3')).rows, results, text)
})

test('reports of other offices, each with who examined and when', () => {
  // Each entry holds the fixture, then who examined and the day as one string, then the results.
  // Where the string ends in a blank, no day is expected to be found.
  const papers: [string, string, Record<string, string>][] = [
    [
      'rt-joints-merged-over-films',
      'S. Kulkarni 2026-04-13',
      // The retake of J-13 is still to come.
      { 'LINE-8001/J-11': 'Accept', 'LINE-8001/J-12': 'Reject', 'LINE-8001/J-13': '' },
    ],
    [
      'rt-defects-and-results-ticked',
      'Marcus Bell 2026-03-18',
      {
        ...{ '6-HC-1021/FW-01': 'Accept', '6-HC-1021/FW-02': 'Reject' },
        ...{ '6-HC-1021/SW-03': 'Accept', '6-HC-1021/SW-04': 'Accept' },
      },
    ],
    ['ut-form-of-one-weld', 'Cora Simms 2026-03-09', { 'COL-7/W4': 'Reject' }],
    ['vt-checklist-of-one-weld', 'Paul Denham ', { 'B-31/14': 'Reject' }],
    [
      'rt-letters-explained-below',
      'Jürgen Brandt 2026-03-12',
      { 'N-12/N1': 'Accept', 'N-12/N2': 'Accept', 'N-12/N3': 'Reject' },
    ],
  ]
  for (const [name, examined, expected] of papers) {
    // The log is made from the keys of the expected results, so these papers are read against a
    // project that has exactly these welds.
    const { rows, technician, date } = read(paper(name), log(...Object.keys(expected)))
    assert.deepEqual(rows, expected, name)
    assert.equal(`${technician} ${date}`, examined, name)
  }
})

test('what is said of one weld of a row, and what of all others', () => {
  // The first row names four joints, and its last cell judges them apart: J2 by name and the rest
  // as "all other joints". The reject must stay with J2, and the closing accept must not reach
  // back to it.
  const text = `MT RECORD   Report No. MT-94
Drg. No.   Joints     Qty   Observation & result
ISO-107    J1 to J4   4     J2: linear indication 6 mm, NOT ACCEPTABLE, to be repaired. All other joints accepted.
ISO-108    J1 & J2    2     No relevant indication. Accepted.`
  assert.deepEqual(
    read(text, log('ISO-107/J1', 'ISO-107/J2', 'ISO-107/J3', 'ISO-107/J4', 'ISO-108/J1', 'ISO-108/J2')).rows,
    {
      'ISO-107/J1': 'Accept',
      'ISO-107/J2': 'Reject',
      'ISO-107/J3': 'Accept',
      'ISO-107/J4': 'Accept',
      'ISO-108/J1': 'Accept',
      'ISO-108/J2': 'Accept',
    },
  )
})

test('below each drawing the welds of a checklist are numbered anew', () => {
  // The drawings head groups of columns, three for the first and two for the second, and the
  // numbers start at 1 again below each. The start of a group, not the number, tells to which
  // drawing a column belongs.
  const text = `VISUAL INSPECTION SHEET   Report No. VT-76
Drawing           ISO-204               ISO-205
Joint No.         1      2      3       1      2
Undercut          ✓      X      ✓       ✓      ✓
RESULT            A      R      A       A      A
A = Accepted   R = Rejected`
  assert.deepEqual(read(text, log('ISO-204/1', 'ISO-204/2', 'ISO-204/3', 'ISO-205/1', 'ISO-205/2')).rows, {
    'ISO-204/1': 'Accept',
    'ISO-204/2': 'Reject',
    'ISO-204/3': 'Accept',
    'ISO-205/1': 'Accept',
    'ISO-205/2': 'Accept',
  })
})

test('a small form for each weld, below each other, and welds that are still to come', () => {
  const text = `ULTRASONIC EXAMINATION RECORD   Record No. UT-174
Weld / Isometric   RH2-045-11 / RH-ISO-2-045 sh 1
Data               -
Disposition        ☒ Accept   ☐ Reject   ☐ Further evaluation
Weld / Isometric   RH2-045-12 / RH-ISO-2-045 sh 1
Data               lack of fusion, 31 mm
Disposition        ☐ Accept   ☒ Reject   ☐ Further evaluation`
  const known = log('RH-ISO-2-045/RH2-045-11', 'RH-ISO-2-045/RH2-045-12', 'RH-ISO-2-045/RH2-045-13')
  // Each form repeats its labels, and "Weld / Isometric" opens a new one. The third choice,
  // "Further evaluation", is printed but not ticked. RH2-045-13 is in the log without a form and
  // gets no row.
  assert.deepEqual(Object.values(read(text, known).rows), ['Accept', 'Reject'])
  const listed = `ULTRASONIC REPORT   Report No. UT-175   Drawing CDU-1024
Weld   Length   Evaluation
5      -        Acceptable
6      3 mm     Acceptable
Two welds meet the acceptance criteria. Welds 9 and 10 will be examined when the scaffold is in place.`
  const { rows } = read(listed, log('CDU-1024/5', 'CDU-1024/6', 'CDU-1024/9', 'CDU-1024/10'))
  // Weld 9 is named as still to be examined, after a sentence that accepts two welds. It may be
  // missing or undecided, hence the fallback to an empty string, but it must not share that
  // accept.
  assert.deepEqual([rows['CDU-1024/5'], rows['CDU-1024/9'] ?? ''], ['Accept', ''])
})
