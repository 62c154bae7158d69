// Forms whose lines tell more than how their texts stand: each shows another way in which offices draw them.
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { drawn } from '../testing/drawn-page.ts'
import type { KnownWeld } from './known-welds.ts'
import { parseNDEReport } from './report.ts'

/**
 * Ids are written as "drawing weld" with one blank between. The whole string stays the id, so the
 * keys that a test expects begin with exactly what it put in here.
 */
const log = (...ids: string[]): KnownWeld[] =>
  ids.map(id => {
    // 'ISO-101 W-1' gives drawing 'ISO-101' and weldNo 'W-1'. A third part would be dropped
    // silently, so welds with a sheet are built by hand in the tests that need them.
    const [drawing, weldNo] = id.split(' ')
    return { id, drawing, weldNo }
  })

/**
 * Runs a drawn form through the parser and boils its rows down to one object, so that a test sees
 * missing and surplus rows as well as wrong results. In the forms "<" carries on the cell to its
 * left and "^" the cell above. Two rows with the same weld and method would fall together here,
 * and the later one would win.
 */
function resultsIn(form: string, known: KnownWeld[]): Record<string, string> {
  const layout = drawn(form)
  // The parser gets the same page twice, as plain text and as layout. The text is taken from the
  // first page alone, so a form has to fit on one.
  const text = layout[0]!.lines.map(line => line.text).join('\n')
  const { rows } = parseNDEReport(text, known, layout)
  // An empty method is filtered out before joining, so the key is then the bare id, without a
  // blank at its end: 'ISO-101 W-1', but 'PR-0114 1 VT' where the report has several methods.
  return Object.fromEntries(
    rows.map(({ weldId, method, result }) => [[weldId, method].filter(Boolean).join(' '), result]),
  )
}

test('a form made in a spreadsheet is one grid, with a letterhead above the table and a box beside it', () => {
  // The box at the right shares its grid rows with the films: "R | reject" is in the row of W-1's
  // first film and says nothing about it. What rejects W-1 is the x under Rej beside film 1-2,
  // though films 0-1 and 2-0 are both accepted.
  const form = `HARLOW NDT | < | < | RADIOGRAPHIC REPORT | < | < | < | No. 114
Client | Northmoor | < | Drawing | ISO-101 | < | Order | 7741
Weld No. | Film | Density | Finding | Result | < | Code | Meaning
^ | ^ | ^ | ^ | Acc | Rej | A | accept
W-1 | 0-1 | 2.4 | - | x | | R | reject
^ | 1-2 | 2.5 | slag 12 mm | | x | P | porosity
^ | 2-0 | 2.4 | - | x | | S | slag
W-2 | 0-1 | 2.6 | - | x | |  |
^ | 1-2 | 2.5 | - | x | |  |
Examined by | < | J. Roe | < | Client | < | < | <`
  // The log also has a W-1 on ISO-102. The letterhead names ISO-101, so that weld must get no row.
  assert.deepEqual(resultsIn(form, log('ISO-101 W-1', 'ISO-101 W-2', 'ISO-102 W-1')), {
    'ISO-101 W-1': 'Reject',
    'ISO-101 W-2': 'Accept',
  })
})

test('two halves of a table have rows of other heights', () => {
  // The welds of the two halves start in different rows. Where W-2 begins at the left, the right
  // half is still at W-4's second film, so the R in that line rejects W-4 and leaves W-2 accepted.
  const form = `RADIOGRAPHIC REPORT   Drawing ISO-101

Weld | Film | Defect | Result | Weld | Film | Defect | Result
W-1 | 0-1 | - | A | W-3 R1 | 1-2 | - | A
^ | 1-2 | - | A | W-4 | 0-1 | - | A
W-2 | 0-1 | - | A | ^ | 1-2 | LF | R
^ | 1-2 | PO | A | W-5 | 0-1 | - | A

A = accept   R = reject`
  // "W-3 R1" is the logged W-3 after a repair, hence 'Repaired - Accept' and not a weld of its
  // own.
  assert.deepEqual(resultsIn(form, log('ISO-101 W-1', 'ISO-101 W-2', 'ISO-101 W-3', 'ISO-101 W-4', 'ISO-101 W-5')), {
    'ISO-101 W-1': 'Accept',
    'ISO-101 W-2': 'Accept',
    'ISO-101 W-3': 'Repaired - Accept',
    'ISO-101 W-4': 'Reject',
    'ISO-101 W-5': 'Accept',
  })
})

test('a result that stands once beside all films is that of their weld, also where another weld has the same one', () => {
  // Each disposition spans two films. The REJ of ISO-101 W-1 is printed beside its first film,
  // which shows nothing, while the slag is in the second.
  const form = `RADIOGRAPHIC REPORT

Drawing | Weld | Station | Density | Type | Disposition
ISO-101 | W-1 | 0-12 | 2.9 | - | REJ
^ | ^ | 12-24 | 2.8 | slag | ^
ISO-101 | W-2 | 0-12 | 2.7 | - | ACC
^ | ^ | 12-24 | 2.9 | - | ^
ISO-102 | W-1 | 0-12 | 2.5 | LOF | REJ
^ | ^ | 12-24 | 2.6 | - | ^`
  // W-1 occurs on two drawings with the same REJ, and W-2 stands between them. Merging by weld
  // number, or by equal results, would lose a row or reject W-2.
  assert.deepEqual(resultsIn(form, log('ISO-101 W-1', 'ISO-101 W-2', 'ISO-102 W-1')), {
    'ISO-101 W-1': 'Reject',
    'ISO-101 W-2': 'Accept',
    'ISO-102 W-1': 'Reject',
  })
})

test('records with a column for each weld and a group of lines for each method', () => {
  // Here the table is turned: a weld is a column, and its drawing, spool and number stand above
  // one another. Each method has three lines, of which only "A / R" holds a result; the report
  // numbers and dates must not be read as one.
  const form = `NDE SUMMARY

Drawing | < | PR-0114 Sh 1 | < | < | PR-0115 Sh 1 | <
Spool | < | 1A | < | 1B | 1A | <
Weld | < | 1 | 2 | 3 | 1 | 2
Welder ID | < | C61 | C61 | C40 | C77 | C77
VT | Rpt | V-88 | V-88 | V-88 | V-93 | V-93
^ | Date | 09-13 | 09-13 | 09-13 | 09-16 | 09-16
^ | A / R | A | A | A | A | A
RT | Rpt | 7712 | 7712 | / | 7733 | 7733
^ | Date | 09-15 | 09-15 | / | 09-20 | 09-20
^ | A / R | A | R | / | A | A
Notes | < | | slag, to repair | olet | |

A = acceptable   R = rejected`
  // Weld 1 exists on three logged drawings. PR-0116 is not on the form, so its weld 1 must not
  // appear.
  const known = log('PR-0114 1', 'PR-0114 2', 'PR-0114 3', 'PR-0115 1', 'PR-0115 2', 'PR-0116 1')
  // Five welds and two methods give nine rows, not ten, since the slashes under weld 3 say that it
  // had no RT. The R of weld 2 belongs to its RT and leaves its VT accepted.
  assert.deepEqual(resultsIn(form, known), {
    'PR-0114 1 VT': 'Accept',
    'PR-0114 1 RT': 'Accept',
    'PR-0114 2 VT': 'Accept',
    'PR-0114 2 RT': 'Reject',
    'PR-0114 3 VT': 'Accept',
    'PR-0115 1 VT': 'Accept',
    'PR-0115 1 RT': 'Accept',
    'PR-0115 2 VT': 'Accept',
    'PR-0115 2 RT': 'Accept',
  })
})

test('headings on several levels, beside a box whose lines are of other heights', () => {
  // The UT "Indication" has a third heading level, "dB", while its neighbours reach down through
  // that row. The box at the right goes on beside the welds, and its "Rejected | 2" is a count and
  // no verdict on W01.
  const form = `Client | < | < | Vessel works | < | Order | < | 2138 | < | < | Date | < | 22-02-2021
WELD DATA | < | < | MAGNETIC MT | < | < | ULTRASONIC UT | < | < | Remarks | | EQUIPMENT | <
Drawing | Weld | Welder | Indication | Acc. | Rej. | Indication | Acc. | Rej. | ^ | | Yoke | J 22
^ | ^ | ^ | ^ | ^ | ^ | dB | ^ | ^ | ^ | | Ink | F 7
0071 | W21 | 31 | | ✓ | | | ✓ | | | | UT set | Echon
^ | ^ | ^ | ^ | ^ | ^ | ^ | ^ | ^ | ^ | | Probes | 4 MHz
0071 | W22 | 31 | | ✓ | | +7 | | ✓ | lack of fusion | | COUNT | <
0071 | W23 | 18 | lin | | ✓ | n/a | < | < | crack at toe | | Welds MT | 4
0072 | W01 | 27 | | ✓ | | | ✓ | | | | Rejected | 2`
  // The form prints 0071 and W21 where the log has VO-0071 and W-21, so both parts have to be
  // matched in a shorter spelling. W23 has "n/a" across all three UT columns and therefore gets an
  // MT row alone.
  assert.deepEqual(resultsIn(form, log('VO-0071 W-21', 'VO-0071 W-22', 'VO-0071 W-23', 'VO-0072 W-01')), {
    'VO-0071 W-21 MT': 'Accept',
    'VO-0071 W-21 UT': 'Accept',
    'VO-0071 W-22 MT': 'Accept',
    'VO-0071 W-22 UT': 'Reject',
    'VO-0071 W-23 MT': 'Reject',
    'VO-0072 W-01 MT': 'Accept',
    'VO-0072 W-01 UT': 'Accept',
  })
})

test('small tables and boxes of single welds', () => {
  // Weld and drawing stand in a line above the headings of each small table, the drawing together
  // with a pipe size. W-1 comes twice, and only the drawing tells the rejected one on ISO-101 from
  // the accepted one on ISO-102.
  const films = `RADIOGRAPHIC REPORT

W-1 | ISO-101 DN200 | < | <
Film | Density | Interpretation | A/R
0-1 | 2.6 | NDD | A
1-2 | 2.6 | crack, 25 mm | R

W-2 R1 | ISO-101 DN200 | < | <
Film | Density | Interpretation | A/R
1-2 | 2.7 | NDD | A

W-1 | ISO-102 DN80 | < | <
Film | Density | Interpretation | A/R
0-1 | 2.5 | NDD | A
1-2 | 2.4 | NDD | A`
  assert.deepEqual(resultsIn(films, log('ISO-101 W-1', 'ISO-101 W-2', 'ISO-102 W-1')), {
    'ISO-101 W-1': 'Reject',
    'ISO-101 W-2': 'Repaired - Accept',
    'ISO-102 W-1': 'Accept',
  })
  // Both answers are printed in every box, so the words alone decide nothing; the ticked square
  // does. W-3 contains "Approved" twice and is still rejected, as its tick is before "Not
  // approved".
  const choices = `Penetrant test record   ISO-101

Weld | W-1 collar
Indications | One pore 1 mm
Result | ☒ Approved ☐ Not approved

Weld | W-2 branch
Indications | Crater crack, ground out, welded and tested again
Result | ☒ Approved after repair ☐ Not approved

Weld | W-3 branch
Indications | Crack 8 mm
Result | ☐ Approved ☒ Not approved`
  assert.deepEqual(resultsIn(choices, log('ISO-101 W-1', 'ISO-101 W-2', 'ISO-101 W-3')), {
    'ISO-101 W-1': 'Accept',
    'ISO-101 W-2': 'Repaired - Accept',
    'ISO-101 W-3': 'Reject',
  })
})

test('boiler tubes have an upper and a lower weld, in two groups or in a column of their own', () => {
  // Makes six ids, T41U and T41L up to T43L. The letter is part of the logged weld number, though
  // no form below prints the two together.
  const known = log(...[41, 42, 43].flatMap(tube => [`WW-114 T${tube}U`, `WW-114 T${tube}L`]))
  // Both layouts state the same facts, so one set of results serves for both. The lower weld of
  // tube 42 is the only reject, which shows at once if upper and lower are mixed up.
  const expected = {
    'WW-114 T41U': 'Accept',
    'WW-114 T41L': 'Accept',
    'WW-114 T42U': 'Accept',
    'WW-114 T42L': 'Reject',
    'WW-114 T43U': 'Accept',
    'WW-114 T43L': 'Accept',
  }
  // Here the U or L comes from the group heading: in the row of tube 42 the OK is under UPPER WELD
  // and becomes T42U, the REJ is under LOWER WELD and becomes T42L.
  const groups = `RADIOGRAPHIC REPORT   Dwg. WW-114

Tube No. | UPPER WELD | < | < | LOWER WELD | < | <
^ | Welder | Shot 1 | Result | Welder | Shot 1 | Result
41 | K31 | ok | OK | K31 | ok | OK
42 | K31 | ok | OK | K44 | LP | REJ
43 | K44 | ok | OK | K44 | ok | OK`
  // The letter has a column of its own here, and each tube number comes twice. 42 and L together
  // make T42L.
  const letters = `RADIOGRAPHIC REPORT   Dwg. WW-114

Tube | Weld U/L | Welder | View | Result
41 | U | K31 | 1-2 | ACC
41 | L | K31 | 1-2 | ACC
42 | U | K31 | 1-2 | ACC
42 | L | K44 | 1-2 | REJ
43 | U | K44 | 1-2 | ACC
43 | L | K44 | 1-2 | ACC`
  for (const form of [groups, letters]) assert.deepEqual(resultsIn(form, known), expected)
})

test('a letter stands for a drawing that the letterhead lists, and a blank one for that of the row above', () => {
  // The list of letters shares its lines with other entries, such as "Order | 4471". A and B are
  // the same drawing and differ in the sheet alone, so a letter has to carry its sheet too: B with
  // W-1 is 'ISO-0117 2 W-1'.
  const form = `RADIOGRAPHIC REPORT

Order | 4471 | A | ISO-0117 | Sheet 1
Code | B31.3 | B | ISO-0117 | Sheet 2
Source | Ir-192 | C | ISO-0121 | Sheet 1

Dwg | Weld | Film | Result
A | W-1 | 0-1 | ACC
 | W-2 | 0-1 | ACC
B | W-1 | 0-1 | REJ
C | W-2 | 0-1 | ACC`
  // These ids have three parts, and the helper above would take the sheet for the weld number.
  const known = ['ISO-0117 1 W-1', 'ISO-0117 1 W-2', 'ISO-0117 2 W-1', 'ISO-0117 2 W-2', 'ISO-0121 1 W-2'].map(id => {
    const [drawing, sheet, weldNo] = id.split(' ')
    return { id, drawing, sheet, weldNo } as KnownWeld
  })
  // The blank before W-2 stands for A, thus sheet 1. Sheet 2 has a logged W-2 as well, and its
  // absence here proves that the blank was not taken for B.
  assert.deepEqual(resultsIn(form, known), {
    'ISO-0117 1 W-1': 'Accept',
    'ISO-0117 1 W-2': 'Accept',
    'ISO-0117 2 W-1': 'Reject',
    'ISO-0121 1 W-2': 'Accept',
  })
})

test('a weld that waits, or fails what another column asks, is not accepted', () => {
  // W-3 is accepted in one column and not tight in the other. W-4 is on hold and has neither box
  // ticked.
  const form = `VISUAL AND LEAK TEST   ISO-101

Weld | Findings | Result | Tight
W-1 | none | Accept | ☒ Yes ☐ No
W-2 | none | Accept | ☒ Yes ☐ No
W-3 | none | Accept | ☐ Yes ☒ No
W-4 | none | On hold | ☐ Yes ☐ No
W-5 | none | Accept | ☒ Yes ☐ No`
  const results = resultsIn(form, log('ISO-101 W-1', 'ISO-101 W-2', 'ISO-101 W-3', 'ISO-101 W-4', 'ISO-101 W-5'))
  // Compares only which welds are accepted. What W-3 and W-4 get instead is left open, as long as
  // it is not 'Accept'.
  assert.deepEqual(
    Object.entries(results).flatMap(([weld, result]) => (result === 'Accept' ? [weld] : [])),
    ['ISO-101 W-1', 'ISO-101 W-2', 'ISO-101 W-5'],
  )
})

test('a list of indications tells by its items which drawings its welds are on', () => {
  // The second table has no drawing column. Its item 1 leads back to ISO-101 and its item 3 to
  // ISO-102; by number alone, W1 could be on any of three drawings.
  const form = `ULTRASONIC REPORT   Report No. UT-12

Item | Drawing | Weld | Thk | Acc | Rej
1 | ISO-101 | W1 | 12.7 | x |
2 | ISO-102 | W1 | 12.7 | x |
3 | ISO-102 | W4 | 12.7 | | x
4 | ISO-103 | W2 | 12.7 | x |

Item | Weld | Length | Depth | Type | Evaluation
1 | W1 | 6 | 8.5 | slag | Acc
3 | W4 | 38 | 11.9 | fusion | Rej`
  // On ISO-103 are welds with the same numbers.
  assert.deepEqual(
    resultsIn(form, log('ISO-101 W1', 'ISO-102 W1', 'ISO-102 W4', 'ISO-103 W2', 'ISO-103 W1', 'ISO-103 W4')),
    {
      'ISO-101 W1': 'Accept',
      'ISO-102 W1': 'Accept',
      'ISO-102 W4': 'Reject',
      'ISO-103 W2': 'Accept',
    },
  )
})

test('a cell with a drawing, its sheet and a weld names that weld alone', () => {
  // 'PG-20016-02 / F03' has to come apart into drawing PG-20016, sheet 02 and weld F03.
  const form = `PHASED ARRAY REPORT   Report No. PA-8

No | Isometric / Weld ID | Length | Type | Evaluation
1 | PG-20016-01 / S08 | 31 | LOF | Reject
2 | PG-20016-02 / F03 | 9 | slag | Accept
3 | PG-20016-02 / F04 | - | - | Accept`
  // S08 is logged on both sheets but reported on sheet 01 alone. F01 and F02 are on the sheets
  // that the form names, yet not in its rows, so a match on the drawing only would add them
  // wrongly.
  assert.deepEqual(
    resultsIn(form, [
      ...['S08', 'F01'].map(weldNo => ({ id: `1 ${weldNo}`, drawing: 'PG-20016', sheet: '01', weldNo })),
      ...['F02', 'F03', 'F04', 'S08'].map(weldNo => ({ id: `2 ${weldNo}`, drawing: 'PG-20016', sheet: '02', weldNo })),
    ]),
    { '1 S08': 'Reject', '2 F03': 'Accept', '2 F04': 'Accept' },
  )
})

test('a method that few welds needed has its own column, whatever letters stand under shop and field', () => {
  // F under S/F means field and must not be taken for a failure: J3 and J5 keep their accepted VT.
  // PT has just one real result, J4's; its other cells say NR.
  const form = `COMBINED NDE REPORT   Report No. 219   Drawing ISO-101

Joint | S/F | Size | VT | < | PT | < | RT | <
^ | ^ | ^ | Obsn. | Result | Obsn. | Result | Obsn. | Result
J1 | S | 6 | - | A | - | NR | NSI | A
J2 | S | 6 | - | A | - | NR | LOP | R
J3 | F | 6 | - | A | - | NR | - | P
J4 | S | 1 | - | A | NRI | A | - | NR
J5 | F | 6 | - | A | - | NR | NSI | A

A = acceptable   R = repair   P = pending   NR = not required`
  // A missing row and an empty result are different things. NR gives no row at all, as for the PT
  // of J1, whereas P keeps the row with '', because the RT of J3 was begun and is still open.
  assert.deepEqual(resultsIn(form, log('ISO-101 J1', 'ISO-101 J2', 'ISO-101 J3', 'ISO-101 J4', 'ISO-101 J5')), {
    'ISO-101 J1 VT': 'Accept',
    'ISO-101 J1 RT': 'Accept',
    'ISO-101 J2 VT': 'Accept',
    'ISO-101 J2 RT': 'Reject',
    'ISO-101 J3 VT': 'Accept',
    'ISO-101 J3 RT': '',
    'ISO-101 J4 VT': 'Accept',
    'ISO-101 J4 PT': 'Accept',
    'ISO-101 J5 VT': 'Accept',
    'ISO-101 J5 RT': 'Accept',
  })
})

test('an analyzer names welds among pipes and elbows', () => {
  // The log holds welds only, and so must the result. The flange above W-3 fails on the same
  // drawing, and its "Fail" must not reach that weld.
  const form = `POSITIVE MATERIAL IDENTIFICATION REPORT   Report No. 4

Rdg | Iso | Component | Size | Cr % | Ni % | Mo % | Alloy | Pass / Fail
1 | 877-01 | Pipe | 6 | 16.8 | 10.1 | 2.1 | 316 | Pass
2 | 877-01 | Weld W-1 | 6 | 18.4 | 11.9 | 2.3 | 316 | Pass
3 | 877-01 | Elbow | 6 | 16.7 | 10.2 | 2.0 | 316 | Pass
4 | 877-01 | Weld W-2 | 6 | 19.6 | 9.9 | 0.2 | 308 | Fail
5 | 877-02 | Flange | 6 | 16.6 | 10.1 | 2.0 | 316 | Fail
6 | 877-02 | Weld W-3 | 6 | 18.5 | 11.8 | 2.3 | 316 | Pass`
  assert.deepEqual(resultsIn(form, log('QW-877-01 W-1', 'QW-877-01 W-2', 'QW-877-02 W-3')), {
    'QW-877-01 W-1': 'Accept',
    'QW-877-01 W-2': 'Reject',
    'QW-877-02 W-3': 'Accept',
  })
})

test('a remark beside all indications of a weld leaves its reject standing, and a test after the repair ends it', () => {
  // "Repair #2" reaches over all three indications of FJ6 and could pass for a finished repair.
  // The second indication is still REJ, so the weld stays rejected although the other two are ACC.
  const indications = `PHASED ARRAY REPORT   Report No. 31   Drawing ISO-101

No | Weld | Ind. | Length | Type | Evaluation | Remarks
1 | FJ5 | - | - | - | ACC |
2 | FJ6 | 1 | 5 | SL | ACC | Repair #2 X 735–765
^ | ^ | 2 | 23 | LF | REJ | ^
^ | ^ | 3 | 4 | PO | ACC | ^`
  assert.deepEqual(resultsIn(indications, log('ISO-101 FJ5', 'ISO-101 FJ6')), {
    'ISO-101 FJ5': 'Accept',
    'ISO-101 FJ6': 'Reject',
  })
  // The later test counts where there is one: W3 goes from F to P and is repaired, W5 from F to F
  // and stays rejected. W1 has no second test, and its first P stands.
  const tests = `PENETRANT REPORT   Report No. 32   Drawing ISO-101

Weld | Type | Initial test | < | After repair 1 | < | Details
^ | ^ | P/F | Date | P/F | Date | ^
W1 | BW | P | 19/8 | | |
W3 | FW | F | 19/8 | P | 21/8 | pores
W5 | BR | F | 19/8 | F | 23/8 | crack still visible

P = pass   F = fail`
  assert.deepEqual(resultsIn(tests, log('ISO-101 W1', 'ISO-101 W3', 'ISO-101 W5')), {
    'ISO-101 W1': 'Accept',
    'ISO-101 W3': 'Repaired - Accept',
    'ISO-101 W5': 'Reject',
  })
})

test('two checklists stand beside each other, each with a column for every weld', () => {
  // Each half has its own drawing in a title across its four columns, and "Weld" occurs twice in
  // one line. The headings of the right half must not be read as a further weld of the left.
  const form = `COMPUTED RADIOGRAPHY REPORT   Report No. 146

ISO: LP-0612-A | < | < | < | ISO: LP-0612-B | < | < | <
Weld | W101 | W102 | W103 | Weld | W107 | W108 | W109
Welder | C7 | C7 | C15 | Welder | C21 | C21 | C21
Indications | - | POR | - | Indications | - | LF | -
Result | ACC | ACC | ACC | Result | ACC | REJ | ACC`
  const first = ['W101', 'W102', 'W103'].map(weld => `LP-0612-A ${weld}`)
  const second = ['W107', 'W108', 'W109'].map(weld => `LP-0612-B ${weld}`)
  // Only the values are compared, so their order matters: the three welds of LP-0612-A come first,
  // and the fifth value is that of W108. W102 has a finding but is accepted all the same.
  assert.deepEqual(Object.values(resultsIn(form, log(...first, ...second))), [
    'Accept',
    'Accept',
    'Accept',
    'Accept',
    'Reject',
    'Accept',
  ])
})

test('a note takes back the reject that has its mark, and no other one', () => {
  // S3 and S4 have the same REP and differ in the mark. Note 1 accepts the joint, note 2 asks for
  // a repair, and S2 has no mark, so neither note may touch it.
  const form = `RADIOGRAPHIC REPORT   Report No. 35   Drawing ISO-101

Weld | Film | Finding | Result
S1 | A-B | - | ACC
S2 | A-B | 14 mm slag | REP
S3 | A-B | 8 mm | REP (1)
S4 | A-B | 20 mm | REP (2)

(1) The line is a scratch on the film. Second film viewed with the client, no indication. The joint is accepted.
(2) Excavate from the cap side. To be shot again after repair.`
  assert.deepEqual(resultsIn(form, log('ISO-101 S1', 'ISO-101 S2', 'ISO-101 S3', 'ISO-101 S4')), {
    'ISO-101 S1': 'Accept',
    'ISO-101 S2': 'Reject',
    'ISO-101 S3': 'Accept',
    'ISO-101 S4': 'Reject',
  })
})

test('marks of repetition in several columns part no table, and one surface method stands in each row', () => {
  // The marks repeat cell by cell. In the row of J-4 only the drawing is repeated, and in the row
  // below it the joint too, so both of its segments belong to P-1103 J-4. One needs a repair,
  // which rejects the weld in spite of the accepted one after it.
  const films = `RADIOGRAPHIC REPORT   Report No. 40

Sr. | Line / Isometric | Joint No. | Size | Welder | Segment | Observation | Result
1 | P-1103 (1/2) | J-1 | 8 x 8.18 | SW-9 | 0-23 | NSD | Acceptable
 | -do- | -do- | -do- | -do- | 23-46 | NSD | Acceptable
2 | -do- | J-4 | 8 x 8.18 | SW-9 | 0-23 | LOP 11 mm | Repair
 | -do- | -do- | -do- | -do- | 23-46 | NSD | Acceptable
3 | HC-1215 (1/1) | J-3 | 4 x 8.56 | SW-2 | 0-23 | NSD | Acceptable
 | -do- | -do- | -do- | -do- | 23-46 | NSD | Acceptable`
  // The log writes J1 where the form has J-1, and "(1/2)" behind the line number is no part of the
  // logged drawing. J1 and J4 of HC-1215 are not reported and must stay out.
  assert.deepEqual(resultsIn(films, log('P-1103 J1', 'P-1103 J4', 'HC-1215 J1', 'HC-1215 J3', 'HC-1215 J4')), {
    'P-1103 J1': 'Accept',
    'P-1103 J4': 'Reject',
    'HC-1215 J3': 'Accept',
  })
  // The PT/MT column names the method row by row, so W1 gets a PT row and W3 an MT row from the
  // same result column. "NDE req'd" tells what is asked for and not what was done; hence no RT
  // row.
  const combined = `COMBINED NDE REPORT   Report No. 41   Drawing ISO-101

Weld | NDE req'd | Visual | < | Surface NDE | < | <
^ | ^ | VT date | VT result | PT/MT | Date | Result
W1 | RT | 9/18 | A | PT | 9/18 | A
W2 | RT | 9/18 | A | PT | 9/18 | R
W3 | MT | 9/18 | A | MT | 9/19 | A`
  assert.deepEqual(resultsIn(combined, log('ISO-101 W1', 'ISO-101 W2', 'ISO-101 W3')), {
    'ISO-101 W1 VT': 'Accept',
    'ISO-101 W1 PT': 'Accept',
    'ISO-101 W2 VT': 'Accept',
    'ISO-101 W2 PT': 'Reject',
    'ISO-101 W3 VT': 'Accept',
    'ISO-101 W3 MT': 'Accept',
  })
})

test('boxes of single welds share their borders, and a choice of the stage is none of the result', () => {
  // Each box holds two traps: a ticked "FINAL" in the cell beside the result, and the word
  // "ACCEPTABLE" among the indications. Both are the same in all three boxes, so only the SAT and
  // UNSAT squares can tell them apart.
  const box = (weld: string, result: string) => `JOINT NO. | SIZE | JOINT TYPE
${weld} | 6 IN | BUTT
WELDER | STAGE | RESULT
4418 | [ ] ROOT [X] FINAL | ${result}
INDICATIONS | < | <
1 ROUNDED 1/32, ACCEPTABLE | < | <`
  // No empty line parts the boxes, so the heading "JOINT NO." has to be recognized as the start of
  // a new one.
  const form = `LIQUID PENETRANT RECORD   ISO-101

${box('J-31', '[X] SAT [ ] UNSAT')}
${box('J-35', '[ ] SAT [X] UNSAT')}
${box('J-36', '[ ] SAT [ ] UNSAT')}`
  // J-36 has neither square ticked: it is reported without a result, whereas J-40 is not on the
  // form and has no row.
  assert.deepEqual(resultsIn(form, log('ISO-101 J-31', 'ISO-101 J-35', 'ISO-101 J-36', 'ISO-101 J-40')), {
    'ISO-101 J-31': 'Accept',
    'ISO-101 J-35': 'Reject',
    'ISO-101 J-36': '',
  })
})

test('films below a weld that is repeated with a mark keep its reject', () => {
  // Weld and drawing share a cell, and "--do--" repeats both. The second film of J-1 is rejected
  // and the third accepted, so the last row read must not overrule the one before.
  const form = `RADIOGRAPHIC REPORT

Line / Joint | Film | Density | Acc | Rej | Remarks
ISO-101 / J-1 | 0-1 | 2.4 | x | |
--do-- | 1-2 | 2.5 | | x | slag 14 mm
--do-- | 2-0 | 2.4 | x | |
ISO-101 / J-2 | 0-1 | 2.6 | x | |
--do-- | 1-0 | 2.6 | x | |`
  assert.deepEqual(resultsIn(form, log('ISO-101 J-1', 'ISO-101 J-2', 'ISO-102 J-1')), {
    'ISO-101 J-1': 'Reject',
    'ISO-101 J-2': 'Accept',
  })
})

test('each table of a report is about the method of its section', () => {
  // The title names no method; the numbered lines above the tables do. W-9 appears in both tables
  // and fails in hardness only, so its two results must not be merged.
  const form = `TEST REPORT   ISO-101

1. Hardness to ASTM A1038, probe 3081. Weld metal 190 - 270 HV.

Weld | Position | HAZ | Weld metal | HAZ | Result
W-5 | 12 h | 221 | 238 | 224 | Complies
W-9 | 6 h | 281 | 312 | 277 | Does not comply

2. Magnetic particle test, AC yoke, procedure 03. Acceptance class 1.

Weld | Extent | Indications | Result
W-5 | 100 % | Nil | Complies
W-9 | 100 % | Nil | Complies`
  // "Does not comply" shares its verb with "Complies", and the negation has to win for W-9.
  assert.deepEqual(resultsIn(form, log('ISO-101 W-5', 'ISO-101 W-9')), {
    'ISO-101 W-5 HT': 'Accept',
    'ISO-101 W-9 HT': 'Reject',
    'ISO-101 W-5 MT': 'Accept',
    'ISO-101 W-9 MT': 'Accept',
  })
})

test('a leak test and the one after the repair, in the words of several countries', () => {
  // Each entry holds the heading, the word for tight, the word for leaking and the heading of the
  // second test. The words contain one another: "undicht" has "dicht" in it, and "No leak" has
  // "leak", so finding a word inside the cell is not enough.
  const answers = [
    ['Leak / No leak', 'No leak', 'LEAK', 'Re-test after repair'],
    ['Dicht / undicht', 'dicht', 'undicht', 'Nach Reparatur'],
    ['Tæt / Utæt', 'Tæt', 'Utæt', 'Omprøvning efter udbedring'],
  ]
  for (const [heading, tight, leaks, again] of answers) {
    const form = `REINFORCEMENT PAD LEAK TEST   ISO-101

Weld No. | Size | 1. test | < | ${again} | < | Remarks
^ | ^ | Date | ${heading} | Date | ${heading} | ^
1 | 4" | 9/3 | ${tight} | | |
2 | 4" | 9/3 | ${leaks} | 9/4 | ${tight} | pinhole
3 | 4" | 9/3 | ${leaks} | | | at 6 h
4 | 4" | 9/3 | ${tight} | | | Dwg. ISO-102`
    // Weld 3 leaked and has no second test, so it stays rejected. The remark on weld 4 names
    // another drawing, which moves it from ISO-101 to ISO-102. The heading goes along as message
    // to show which language failed.
    assert.deepEqual(
      resultsIn(form, log('ISO-101 1', 'ISO-101 2', 'ISO-101 3', 'ISO-101 4', 'ISO-102 4')),
      { 'ISO-101 1': 'Accept', 'ISO-101 2': 'Repaired - Accept', 'ISO-101 3': 'Reject', 'ISO-102 4': 'Accept' },
      heading,
    )
  }
})

test('each film has its defect and, behind a slash, its result', () => {
  // The part before the slash is the finding: P/A is an accepted defect, IF/R a rejected one. The
  // comment 7/8" has a slash too, and is a size.
  const form = `RADIOGRAPHIC REPORT   ISO-101
NI no indication   /A acceptable   /R rejectable   RS re-shoot

Weld ID | Image location | < | < | Comment
^ | 0–1 | 1–2 | 2–0 | ^
F01 | NI/A | NI/A | P/A |
F02 | NI/A | IF/R | P/A | 7/8"
F03 | NI/A | NI/A | RS | plate scratch`
  // F03 has two accepted films and one to be shot again. That is neither accepted nor rejected, so
  // its result is empty.
  assert.deepEqual(resultsIn(form, log('ISO-101 F01', 'ISO-101 F02', 'ISO-101 F03')), {
    'ISO-101 F01': 'Accept',
    'ISO-101 F02': 'Reject',
    'ISO-101 F03': '',
  })
})

test('two columns tell what was tested and what came of it', () => {
  const form = `MAGNETIC PARTICLE TEST REPORT   Dwgs SP3-2P-3012 and SP3-ST-3040

ITEMS TESTED | RESULT
Line 3012 - butt welds 21, 22 & 27 | ACCEPTABLE
Line 3012 - butt weld 25 | ACCEPTABLE AFTER REPAIR
Line 3040 - branch weld 9 (DN150 set-on) | NOT ACCEPTABLE`
  // Welds 9 and 21 are logged on both drawings, so a number that is put on the wrong line would
  // show up as a surplus row.
  const known = log(...[21, 22, 25, 27, 9].map(weld => `SP3-2P-3012 ${weld}`), 'SP3-ST-3040 9', 'SP3-ST-3040 21')
  assert.deepEqual(resultsIn(form, known), {
    'SP3-2P-3012 21': 'Accept',
    'SP3-2P-3012 22': 'Accept',
    'SP3-2P-3012 27': 'Accept',
    'SP3-2P-3012 25': 'Repaired - Accept',
    'SP3-ST-3040 9': 'Reject',
  })
})

test('what a person at one of two tables may take for the other: sheets, stamps, and a Czech "no"', () => {
  // The sheet, "Arkusz: 2", stands on a line of its own. N is a negative result by the legend, so
  // S2 is rejected.
  const sheets = `PROTOKÓŁ Z BADAŃ WIZUALNYCH   Nr rysunku: RP-104
Arkusz: 2

Nr spoiny | Wymiar | Ocena
S1 | 114,3 x 6,3 | P
S2 | 114,3 x 6,3 | N

P – wynik pozytywny, N – wynik negatywny`
  // S1 and S2 are logged on both sheets, and the number before the blank in the id is the sheet.
  // Only sheet 2 may turn up in the results.
  const known = ['1', '2'].flatMap(sheet =>
    ['S1', 'S2'].map((weldNo): KnownWeld => ({ id: `${sheet} ${weldNo}`, drawing: 'RP-104', sheet, weldNo })),
  )
  assert.deepEqual(resultsIn(sheets, known), { '2 S1': 'Accept', '2 S2': 'Reject' })
  // "ne" answers whether there were indications to record, so here "no" is good news. The sentence
  // below the table confirms that welds 1 and 2 comply.
  const noneSeen = `PROTOKOL O ZKOUŠCE ULTRAZVUKEM   Výkres ISO-101

Svar č. | Rozměr | Rozsah | Registr. indikace
1 | 273 x 14,2 | 100 % | ne
2 | 273 x 14,2 | 100 % | ne

Svary č. 1 a 2 vyhovují.`
  assert.deepEqual(resultsIn(noneSeen, log('ISO-101 1', 'ISO-101 2')), { 'ISO-101 1': 'Accept', 'ISO-101 2': 'Accept' })
})

test('the answer that rejects a weld may stand where another form accepts one', () => {
  const known = log('ISO-101 W-1', 'ISO-101 W-2', 'ISO-101 W-3')
  // All three forms reject W-2 alone, each by a sign that means the opposite or nothing elsewhere:
  // a reviewer's REPAIR beside an ACC, a Y under "Leak Y/N", an X under "No".
  const forms: [string, string][] = [
    [
      'another party asks for a repair',
      `Weld No. | Segment | Observation | Result | Review by TPIA
W-1 | A-B | NSD | ACC | ACC
W-2 | A-B | SLAG | ACC | REPAIR
W-3 | A-B | NSD | ACC | ACC`,
    ],
    [
      'a leak is no acceptance',
      `Weld | Joint type | Leak Y/N | Comment
W-1 | Butt | N |
W-2 | Socket | Y | Pinhole
W-3 | Butt | N |`,
    ],
    [
      'a tick under "No"',
      `Weld No. | Size | Acceptable | <
^ | ^ | Yes | No
W-1 | DN 25 | X |
W-2 | DN 50 | | X
W-3 | DN 25 | X |`,
    ],
  ]
  // The forms get a common title, which supplies the drawing but no method. Each is checked under
  // its own message, so a failure names the case.
  for (const [what, form] of forms)
    assert.deepEqual(
      resultsIn(`TEST REPORT   ISO-101\n\n${form}`, known),
      { 'ISO-101 W-1': 'Accept', 'ISO-101 W-2': 'Reject', 'ISO-101 W-3': 'Accept' },
      what,
    )
})

test('items count the parts that an analyzer tested, and number no weld', () => {
  // Items and joints run apart: item 2 is J1 and item 5 is J4. Read as weld numbers, the items
  // would reject J-05 instead of J-04 and report J-03, which was never tested.
  const form = `PMI REPORT   ISO-101

ITEM | COMPONENT TESTED | HEAT NO. | GRADE FOUND | STATUS
1 | Pipe 3" S40S | H71442 | 316 | OK
2 | Weld J1 | AD-17 | 316 | OK
3 | Elbow 90 3" | K0938 | 316 | OK
4 | Weld J2 | AD-17 | 316 | OK
5 | Weld J4 | AD-22 | 308 | NOT OK`
  assert.deepEqual(resultsIn(form, log(...[1, 2, 3, 4, 5].map(weld => `ISO-101 J-0${weld}`))), {
    'ISO-101 J-01': 'Accept',
    'ISO-101 J-02': 'Accept',
    'ISO-101 J-04': 'Reject',
  })
})

test('an arrow repeats the drawing above it, so that a reject stays on its own', () => {
  // An arrow stands for the nearest drawing above: the first for KF-BW-012, the second for
  // KF-BW-013. Weld 5 is on both, and only the one that was cut out may be rejected.
  const form = `VISUAL REPORT

ISO | Weld | Welder | Cap | Root | OK | Note
KF-BW-012 | 1 | JC | ✓ | ✓ | ✓ |
↓ | 5 | PW | ✓ | ✗ | ✗ | Cut out
KF-BW-013 | 1 | JC | ✓ | ✓ | ✓ |
↓ | 5 | PW | ✓ | ✓ | ✓ |`
  const known = log('KF-BW-012 1', 'KF-BW-012 5', 'KF-BW-013 1', 'KF-BW-013 5')
  assert.deepEqual(resultsIn(form, known), {
    'KF-BW-012 1': 'Accept',
    'KF-BW-012 5': 'Reject',
    'KF-BW-013 1': 'Accept',
    'KF-BW-013 5': 'Accept',
  })
})

test('a second test after the repair takes back what the first one found', () => {
  // W-2 leaked first and was tight later, hence repaired. W-3 has no tick in the second test,
  // which is no answer, so the leak of the first one stands.
  const form = `LEAK TEST REPORT   Drawing ISO-101

Weld | First test | < | Re-test after repair | <
^ | No leak | Leak | No leak | Leak
W-1 | ☒ | ☐ | ☐ | ☐
W-2 | ☐ | ☒ | ☒ | ☐
W-3 | ☐ | ☒ | ☐ | ☐`
  assert.deepEqual(resultsIn(form, log('ISO-101 W-1', 'ISO-101 W-2', 'ISO-101 W-3')), {
    'ISO-101 W-1': 'Accept',
    'ISO-101 W-2': 'Repaired - Accept',
    'ISO-101 W-3': 'Reject',
  })
})

test('what is ticked under "Stage", a part of the pipe and a remark on another weld reject none', () => {
  // R1 and R2 are parts of the pipe here and no repair marks, as W-1 and W-3 show. A tick under
  // Repair does count: with the one under Acc it makes W-2 'Repaired - Accept'. W-9 is only
  // mentioned in a remark and gets no row.
  const form = `MAGNETIC PARTICLE REPORT   Drawing ISO-101

Part | Weld | Stage | < | < | Result | < | Remarks
^ | ^ | Root | Final | Repair | Acc | Rej | ^
R1 | W-1 | | x | | x | |
R1 | W-2 | | | x | x | |
R2 | W-3 | | x | | x | | W-9 not welded yet
R2 | W-4 | | x | | | x | toe crack`
  const known = log('ISO-101 W-1', 'ISO-101 W-2', 'ISO-101 W-3', 'ISO-101 W-4', 'ISO-101 W-9')
  assert.deepEqual(resultsIn(form, known), {
    'ISO-101 W-1': 'Accept',
    'ISO-101 W-2': 'Repaired - Accept',
    'ISO-101 W-3': 'Accept',
    'ISO-101 W-4': 'Reject',
  })
})

test('a result may be left to the list of indications below the table', () => {
  // RI says that something was recorded, not whether it is acceptable. The second table settles
  // it: "Acceptable" for W-2, "Not acceptable" for W-3. NRI has no entry there and is accepted by
  // itself.
  const listed = `ULTRASONIC REPORT   Drawing ISO-101

Weld | Welder | Result | Remarks
W-1 | A7 | NRI |
W-2 | A7 | RI | see 1 below
W-3 | A9 | RI | see 2 below

No. | Weld | Length | Depth | Type | Assessment
1 | W-2 | 9 | 7 | slag | Acceptable
2 | W-3 | 35 | 12 | lack of fusion | Not acceptable

NRI = no recordable indication   RI = recordable indication`
  const known = log('ISO-101 W-1', 'ISO-101 W-2', 'ISO-101 W-3')
  const expected = { 'ISO-101 W-1': 'Accept', 'ISO-101 W-2': 'Accept', 'ISO-101 W-3': 'Reject' }
  assert.deepEqual(resultsIn(listed, known), expected)
})

test('hardness and ferrite, or two sections of one report, are examinations of their own', () => {
  // Ferrite has no code of its own in the results and comes out as 'Other'. The columns 1, 2 and 3
  // are readings and no welds. W-2 passes the first examination and fails the second, so the two
  // must stay apart.
  const form = `HARDNESS AND FERRITE REPORT   Drawing ISO-101

1. Hardness

Weld | Base | HAZ | Weld metal | Result
W-1 | 251 | 274 | 268 | OK
W-2 | 248 | 269 | 271 | OK

2. Ferrite

Weld | 1 | 2 | 3 | Mean | Result
W-1 | 44 | 46 | 43 | 44 | OK
W-2 | 27 | 26 | 29 | 27 | Not OK`
  assert.deepEqual(resultsIn(form, log('ISO-101 W-1', 'ISO-101 W-2')), {
    'ISO-101 W-1 HT': 'Accept',
    'ISO-101 W-2 HT': 'Accept',
    'ISO-101 W-1 Other': 'Accept',
    'ISO-101 W-2 Other': 'Reject',
  })
})

test('beside each other, columns are called after their methods in whatever language', () => {
  // Each entry has its headings in the same order, visual, magnetic, radiographic, so the rows
  // below them can stay the same for all four.
  for (const names of ['Visivo | Magnetico | RX', 'EV | PM | RX', 'Sicht | MP | Röntgen', 'Wizual. | MT | RT']) {
    const form = `NDE SUMMARY   Drawing ISO-101

Weld | Welder | ${names}
W-1 | A7 | Acc | Rej | Acc
W-2 | A9 | Acc | Acc | Rej
W-3 | A9 | Acc | Acc | Acc`
    const results = resultsIn(form, log('ISO-101 W-1', 'ISO-101 W-2', 'ISO-101 W-3'))
    // Three welds by three methods make nine keys. Fewer would mean that a heading was not
    // recognized or that two were taken for one method.
    assert.equal(Object.keys(results).length, 9, names)
    // The two rejects are in different columns, which shows that the second was read as MT and the
    // third as RT.
    assert.deepEqual([results['ISO-101 W-1 MT'], results['ISO-101 W-2 RT']], ['Reject', 'Reject'], names)
  }
})

test('in a combined list hardness is told from heat treatment, and a repair is of the method that asked for it', () => {
  // PWHT holds chart numbers and gives no result, though its name ends in the letters of the
  // hardness column. "To be repaired" beside W-2 goes with its RT; the VT stays accepted, and the
  // dashes under HT give no row.
  const form = `COMBINED NDE LIST   Drawing ISO-101

Weld | VT | < | RT | < | PWHT | HT | < | Remark
^ | Date | Res. | Rep. No. | Res. | Chart | HB max | Res. | ^
W-1 | 08/02 | ACC | RT-71 | ACC | H-21 | 187 | ACC |
W-2 | 08/02 | ACC | RT-71 | REJ | - | - | - | LF, to be repaired
W-3 | 08/02 | ACC | RT-80 | ACC | H-21 | 231 | REJ | above the limit`
  assert.deepEqual(resultsIn(form, log('ISO-101 W-1', 'ISO-101 W-2', 'ISO-101 W-3')), {
    'ISO-101 W-1 VT': 'Accept',
    'ISO-101 W-1 RT': 'Accept',
    'ISO-101 W-1 HT': 'Accept',
    'ISO-101 W-2 VT': 'Accept',
    'ISO-101 W-2 RT': 'Reject',
    'ISO-101 W-3 VT': 'Accept',
    'ISO-101 W-3 RT': 'Accept',
    'ISO-101 W-3 HT': 'Reject',
  })
})

test('where few welds were examined a second time, "no" rejects them in two languages, too', () => {
  // Three of five PT cells are empty, and the two that are filled answer in both languages at
  // once. "nein / non" has to count as one "no".
  const form = `SICHT- UND EINDRINGPRÜFUNG   Drawing ISO-101

Naht Nr. | Schweisser | VT erfüllt / satisfait | PT erfüllt / satisfait
W-1 | OR 3 | ja / oui |
W-2 | OR 3 | ja / oui |
W-3 | OR 3 | ja / oui |
W-4 | OR 8 | ja / oui | nein / non
W-5 | OR 8 | ja / oui | ja / oui`
  const known = log('ISO-101 W-1', 'ISO-101 W-2', 'ISO-101 W-3', 'ISO-101 W-4', 'ISO-101 W-5')
  const results = resultsIn(form, known)
  assert.deepEqual([results['ISO-101 W-4 VT'], results['ISO-101 W-4 PT']], ['Accept', 'Reject'])
  // An empty PT cell means that the weld was not examined, so the row itself must be missing; a
  // row with an empty result would fail here.
  assert.equal(results['ISO-101 W-1 PT'], undefined)
})

test('a letter that the report explains as a repair marks one, and elsewhere none', () => {
  // Draws the same table with another legend each time and returns the result of "W-1 T1" alone,
  // so any difference comes from the legend.
  const resultWith = (legend: string) =>
    resultsIn(
      `VISUAL REPORT   Drawing ISO-101

Weld | Welder | Defect | Result
W-1 T1 | IL-6 | - | Accept
W-2 | IL-6 | - | Accept

${legend}`,
      log('ISO-101 W-1', 'ISO-101 W-2'),
    )['ISO-101 W-1']
  // The legend explains T1 in two languages as the state after the first repair, so the Accept
  // becomes a repaired one.
  assert.equal(resultWith('T1, T2 = 1., 2. tamir sonrası / after 1st, 2nd repair'), 'Repaired - Accept')
  // This legend speaks of a repair as well, but for R1. T1 is a tracer joint here and must not
  // borrow the meaning of its neighbour.
  assert.equal(resultWith('T1, T2: tracer joint R1: 1st repair'), 'Accept')
})
