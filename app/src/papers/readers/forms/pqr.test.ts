/*
 * Runs parsePQR on whole papers from the fixtures folder and on short texts written in the tests,
 * and compares what it read with plain strings. Most checks go through `holds`, which looks only
 * at the fields a case names, so one line of text can test one rule. Tension and bend rows are
 * compared by themselves, often cut down to a few of their values. Expected measures are in
 * inches, pounds, ksi and °F whatever units the text has, so many of the odd decimals are
 * conversions. The tests share no state and can run in any order.
 */
import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { test } from 'node:test'
import { type PqrFormResult, parsePQR } from './pqr.ts'

/**
 * The path starts from this module's own folder, so the tests find their papers from whatever
 * directory they are run.
 */
const paper = (name: string) => parsePQR(readFileSync(`${import.meta.dirname}/../fixtures/pqr/${name}.txt`, 'utf8'))

/**
 * Laying `wanted` over a copy of the form changes nothing when each named field already has that
 * value; any difference makes the two sides unequal. Fields left out of `wanted` are not checked.
 * The overlay is one level deep, so a nested object such as `coupon` must be given whole.
 */
function holds(form: PqrFormResult, wanted: Partial<PqrFormResult>) {
  assert.deepEqual({ ...form, ...wanted }, form)
}

/**
 * Remarks are dropped here, so a test of remarks must compare `form.bends` itself. The trim keeps
 * a bend with no result from ending in a space.
 */
const bends = (form: PqrFormResult) => form.bends.map(bend => `${bend.type} ${bend.result}`.trim())

test('positions by their European names', () => {
  // Neither name has the digit and letter of 6G, so only the ISO pattern in positionOf can find
  // them.
  assert.equal(parsePQR('WPQR No.   118\nWelding position   PH').position, 'PH')
  assert.equal(parsePQR('WPQR No.   118\nWelding position   H-L045').position, 'H-L045')
})

test('the ASME form', () => {
  const form = paper('asme-qw-483')
  holds(form, {
    number: 'PQR-011',
    date: '2018-06-01',
    wpsPrelim: 'WPS-1-1-BA-03',
    code: 'asme',
    company: 'Harrow Piping Ltd',
    processes: [
      { process: 'GTAW', type: 'Manual', filler: 'ER70S-2', fNo: '6', size: '3/32"', deposit: '0.14' },
      { process: 'SMAW', type: 'Manual', filler: 'E7018', fNo: '4', size: '1/8"', deposit: '0.292' },
    ],
    base1: { spec: 'SA-106 B', p: '1', g: '1' },
    base2: { spec: 'SA-106 B', p: '1', g: '1' },
    coupon: { form: 'pipe', od: '6.625', thk: '0.432' },
    position: '6G',
    progression: 'Uphill',
    preheat: '60',
    interpass: '350',
    pwht: 'None',
    welder: 'K207',
    lab: 'Fenwick & Dale',
    labReport: 'LT-2041',
    result: 'Accepted',
  })
  // The strengths are in ksi and the loads in pounds: 23900 lb over 0.323 square inches is about
  // 74,000 psi, written as 74.
  assert.deepEqual(form.tension, [
    { width: '0.75', thk: '0.43', area: '0.323', load: '23900', uts: '74', breakIn: 'Base metal' },
    { width: '0.751', thk: '0.428', area: '0.321', load: '23820', uts: '74.2', breakIn: 'Weld' },
  ])
  assert.deepEqual(bends(form), Array(4).fill('Side Accept'))
  // Each of the twelve marks must be set. For `pwht` this means that the paper states "None"
  // itself, since the same word filled in for a silent paper leaves the mark false.
  assert.deepEqual(Object.values(form.found), Array(12).fill(true))
})

test('a laboratory record in metric units, with a rejected bend', () => {
  // The expected values are converted: 482 °F is 250 °C, and 50 °F is 10 °C.
  const form = paper('metric-laboratory')
  holds(form, {
    number: 'FS-P-31',
    date: '2019-03-14',
    base2: { spec: 'SA-240 TP304', p: '8', g: '1' },
    coupon: { form: 'plate', od: '', thk: '0.5' },
    preheat: '50',
    interpass: '482',
    labReport: 'NP-19-0877',
    result: 'Rejected',
  })
  // 22480.9 lb is 100 kN and 72.519 ksi is 500 MPa. The area stays empty instead of being worked
  // out from width and thickness.
  assert.deepEqual(form.tension[0], {
    width: '0.75',
    thk: '0.5',
    area: '',
    load: '22480.9',
    uts: '72.519',
    breakIn: 'Weld',
  })
  // One rejected bend is enough for the "Rejected" expected above, though the other was accepted.
  assert.deepEqual(bends(form), ['Face Accept', 'Root Reject'])
})

test('an API 1104 coupon test report', () => {
  const form = paper('api-1104-coupon')
  holds(form, {
    number: 'PL-Q-07',
    code: 'api1104',
    coupon: { form: 'pipe', od: '12.75', thk: '0.375' },
    welder: 'OK9',
    result: 'Accepted',
  })
  // The pipe grade keeps its "API 5L" prefix, which alone does not make the code api1104: codeOf
  // wants the number 1104 behind API.
  assert.equal(form.base1.spec, 'API 5L X52')
  assert.deepEqual(bends(form), ['Root Accept', 'Root Accept', 'Face Accept', 'Face Accept'])
})

test('papers of other offices', () => {
  // Empty strings are expectations too: `blank` must yield nothing from its printed labels, and
  // `aws-tests` no WPS number and no laboratory report.
  const papers: Record<string, Partial<PqrFormResult>> = {
    'heading-on-three-lines': {
      number: 'HW-PQR-001',
      date: '2012-05-14',
      wpsPrelim: 'HW-CS-WPS-001',
      company: 'Hartwell Mechanical Contractors',
      coupon: { form: 'plate', od: '', thk: '0.5' },
      position: '3G',
      progression: 'Uphill',
      preheat: '70',
      interpass: '400',
      pwht: 'None',
      welder: 'W-12',
      lab: 'Calder Testing Laboratory',
      labReport: 'CT-1204',
      result: 'Accepted',
    },
    'european-laboratory': {
      number: 'N-Q-07',
      date: '2015-11-12',
      wpsPrelim: 'N-P-07',
      position: '6G',
      preheat: '68',
      interpass: '302',
      coupon: { form: 'pipe', od: '4.5', thk: '0.2362' },
      lab: 'Nordhavn Prøvelab AS',
      labReport: 'NP-15-0877',
      result: 'Accepted',
    },
    blank: {
      number: '',
      date: '',
      position: '',
      progression: '',
      preheat: '',
      lab: '',
      labReport: '',
      result: '',
      welder: '',
      company: '',
    },
    'aws-tests': {
      number: 'PQ-44',
      date: '2016-02-03',
      wpsPrelim: '',
      position: '3G',
      progression: 'Uphill',
      preheat: '70',
      company: 'Hollis Structures',
      result: 'Accepted',
      labReport: '',
    },
  }
  for (const [name, wanted] of Object.entries(papers)) holds(paper(name), wanted)
  // Area and place of the break are left out, so a wrong value there would not fail these checks.
  const tension = (name: string) =>
    paper(name).tension.map(({ width, thk, load, uts }) => [width, thk, load, uts].join(' '))
  // 95 kN gives 21356.855 lb and 475 MPa gives 68.893 ksi; a width of 20 mm gives 0.787 in.
  assert.deepEqual(tension('european-laboratory'), ['0.787 0.394 21356.855 68.893', '0.791 0.394 21581.664 69.183'])
  assert.deepEqual(tension('heading-on-three-lines'), ['0.75 0.498 27300 73.1', '0.751 0.497 27450 73.5'])
  // An unfilled form must give no rows at all, not rows of empty strings, because `found` goes by
  // the length of the lists.
  assert.deepEqual([tension('blank'), paper('blank').processes, paper('blank').coupon.form], [[], [], ''])
  assert.deepEqual(bends(paper('aws-tests')), Array(4).fill('Side Accept'))
  // The last argument is the message shown on failure: numbers given for beads must not become
  // tension specimens.
  assert.deepEqual(tension('api-1104-coupon'), [], 'bead numbers')
})

// Several cases fix how far a reader may go. A single base metal counts for both sides of the
// joint, and the P11 of "SA-335 P11" is part of the spec, not a P-number. "NPS 6" leaves `od`
// empty, since a nominal size is not the outside diameter. 168.3 mm becomes 6.626 with three
// decimals, 7.11 mm becomes 0.2799 with four.
test('single lines', () => {
  // A base metal written as `{ spec }` alone expects the keys `p` and `g` to be absent, while `g:
  // ''` expects the key with an empty value; the strict comparison tells these apart.
  const cases: [string, Partial<PqrFormResult>][] = [
    ['Coupon record PQR-17/B', { number: 'PQR-17/B' }],
    ['Base metal 1: SA-106 Gr B (P-No. 1 Gr 1)', { base2: { spec: 'SA-106 Gr B', p: '1', g: '1' } }],
    ['Base metal 1: SA-335 P11', { base1: { spec: 'SA-335 P11' } }],
    ['Base metal 1: SA-106 Gr B (P-No. 1)\nBase metal 2: SA-240 TP304', { base2: { spec: 'SA-240 TP304' } }],
    [
      'Material Spec.: SA-516   Type/Grade: Gr 70\nP-No. 3 to P-No. 11',
      { base1: { spec: 'SA-516 Gr 70', p: '3', g: '' }, base2: { spec: 'SA-516 Gr 70', p: '11', g: '' } },
    ],
    ['Base metal: SA-106 Gr B to SA-240 TP304', { base2: { spec: 'SA-240 TP304' } }],
    ['Specification: SA-106 to SA-106', { base1: { spec: 'SA-106' } }],
    ['Coupon: 6 in. OD x 0.432 in.', { coupon: { form: 'pipe', od: '6', thk: '0.432' } }],
    ['Coupon: 168.3 x 7.11 mm', { coupon: { form: 'pipe', od: '6.626', thk: '0.2799' } }],
    ['Coupon: NPS 6 x 0.432 in.', { coupon: { form: 'pipe', od: '', thk: '0.432' } }],
    ['Coupon: plate 12 x 6 x 0.5 in.', { coupon: { form: 'plate', od: '', thk: '' } }],
    ['Position of Groove: 6g', { position: '' }],
    ['Filler ER70S-6F-No. 6', { position: '' }],
    ['Vertical progression:   Up   Down', { progression: '' }],
    ['Vertical progression:   Up   X   Down', { progression: 'Uphill' }],
    ['Progression (uphill or downhill): Downhill', { progression: 'Downhill' }],
    ['Preheat / Interpass: 50 / 500 F', { preheat: '50', interpass: '500' }],
    ['Preheat: 50 °F / 10 °C', { preheat: '50', interpass: '' }],
    ['Side bend   No open discontinuities', { result: 'Accepted' }],
    ['Type and Figure   Side bend   Accepted', { bends: [], result: '' }],
    ['Face bend 1\nAcceptable\nRoot bend 1\nRejected', { result: 'Rejected' }],
    ['Face QW-462.3(a)   Satisfactory\nSide 2   Rejected', { result: 'Rejected' }],
    ['Root   180°   not acceptable', { bends: [{ type: 'Root', result: 'Reject', remarks: '' }] }],
    ['Face bend   Accepted\nRoot bend   Accept / Reject', { result: '' }],
    ['Result: Acceptable', { result: 'Accepted' }],
    ['Position   3G   Vertical progression   Up', { position: '3G', progression: 'Uphill' }],
    [
      "Manufacturer's pWPS No.: TF-33   Parent material   S355J2+N, group 1.2",
      { wpsPrelim: 'TF-33', base1: { spec: 'S355J2+N' } },
    ],
    [
      'Pipe grade API 5L X60   Process SMAW Preheat 150°F Direction Downhill',
      { base1: { spec: 'API 5L X60' }, preheat: '150' },
    ],
    ['Result: not acceptable', { result: 'Rejected' }],
    ['Side bend   cannot be accepted', { result: 'Rejected' }],
    ['Result: Pass / Fail', { result: '' }],
    ['Side bend   Accept ☐   Reject ☒', { result: 'Rejected' }],
    ['Side bend   ☒ Accept   ☐ Reject', { result: 'Accepted' }],
    ['Side bend   Non-acceptable', { result: 'Rejected' }],
    ['Result   Pass No.   Process', { result: '' }],
  ]
  // Each text is parsed by itself, so no case can lean on a label or a result from another.
  for (const [text, wanted] of cases) holds(parsePQR(text), wanted)
  // Empty text still gives "None" for the heat treatment; only `found.pwht` shows that nothing was
  // read.
  const blank = parsePQR('')
  assert.deepEqual([blank.pwht, blank.found.pwht, blank.empty], ['None', false, true])
})

// The radiograph's report comes first in the table, yet the expected number is that of the tensile
// row, which reportOf looks for by its name.
test('a table of all tests: merged names, and the report of the mechanical ones', () => {
  const form = parsePQR(`PQR No: PQR-2107
Pipe size   6" NPS Sch 80 (168.3 mm OD x 10.97 mm WT)
Run   Process   Filler Class   Interpass °C
1   GTAW   ER2209   28
2   GTAW   ER2209   134
Test   Specimen   Result   Report No.
Radiography   Full length   Acceptable   RT-2107
Transverse tensile   TT1   742 N/mm², broke in parent metal   MT-8890
TT2   748 N/mm², broke in parent metal
Side bend, 4t   SB1   Acceptable   MT-8890
SB2   Acceptable
SB3   Rejected
Welder's Name Luis Aranda Clock No. - Stamp No. SM-19`)
  // The interpass temperature is the higher of the two runs: 134 °C times 1.8 plus 32 is 273 °F.
  // The coupon takes the measured 168.3 mm, not the nominal 6".
  holds(form, { coupon: { form: 'pipe', od: '6.626', thk: '0.4319' }, interpass: '273', labReport: 'MT-8890' })
  // SB3 alone rejects the test. The dash behind "Clock No." is no stamp, so the one behind "Stamp
  // No." is taken.
  holds(form, { welder: 'SM-19', result: 'Rejected' })
  // SB2 and SB3 do not name their bend; they take "Side" from the row that opened the group.
  assert.deepEqual(bends(form), ['Side Accept', 'Side Accept', 'Side Reject'])
  // The strengths stand inside a sentence with their unit: 742 N/mm² is 107.618 ksi.
  assert.deepEqual(
    form.tension.map(({ uts }) => uts),
    ['107.618', '108.488'],
  )
})

test('the specimens of a bend test below its heading', () => {
  const form = parsePQR('Side bend   Result\nSB1   Pass\nSB2   Fail\nWelder: Ann Moss')
  assert.deepEqual(bends(form), ['Side Accept', 'Side Reject'])
  assert.equal(form.result, 'Rejected')
  // A column of remarks must not shift the results; "Crack" itself is not compared, as `bends`
  // leaves remarks out.
  assert.deepEqual(bends(parsePQR('Side bend   Result   Remarks\nSB1   Pass\nSB2   Fail   Crack')), bends(form))
})

// The overall result comes first in each list, then the bends, so a rejection with no rejected
// bend beside it must come from the radiograph.
test('a rejected radiograph rejects the test, and results below several bends are their own', () => {
  const results = (text: string) => [parsePQR(text).result, ...bends(parsePQR(text))]
  assert.deepEqual(results('Radiographic examination   Unacceptable\nSide bend   Acceptable'), [
    'Rejected',
    'Side Accept',
  ])
  // With two bends in one heading, each result belongs to the bend above it: the second column
  // makes the root bend fail, not the face bend.
  assert.deepEqual(results('Face bend   Root bend\nPass   Fail'), ['Rejected', 'Face Accept', 'Root Reject'])
})

test('the range that a test qualifies for is not its coupon', () => {
  const range = 'Parent material thickness (mm):   3 to 16\nOutside pipe diameter (mm):   ≥ 57.15'
  const form = parsePQR(`PQR No. P-1\n${range}\nMaterial   P235GH   Thickness   8 mm\nOutside diameter   114.3 mm`)
  // The coupon's 8 mm and 114.3 mm are taken although the range with its 3, 16 and 57.15 comes
  // first.
  assert.deepEqual([form.coupon.thk, form.coupon.od], ['0.315', '4.5'])
  // With the range alone both stay empty; an end of the range is no substitute for the coupon.
  assert.deepEqual([parsePQR(range).coupon.thk, parsePQR(range).coupon.od], ['', ''])
})

test('a measure below its label, beside another field; an area is no thickness', () => {
  const form = parsePQR(
    'Thickness of Test Coupon:   Shielding: Argon, 40 CFH\n0.500"\nSpecimen   Thickness (in.)   Area (in2)',
  )
  // The cell beside the label belongs to the shielding gas, so the value is taken from the line
  // below.
  assert.equal(form.coupon.thk, '0.5')
  // The heading of a tension table has the same word, but the "in2" beside it must not be read as
  // 2 inches.
  assert.equal(parsePQR('Specimen   Thickness (in.)   Area (in2)').coupon.thk, '')
})

test('the coupon of a pipeline test stands in one cell', () => {
  // Both measures share a cell and are told apart by OD and WT; "Gr. 359" in the same row is no
  // measure of the pipe.
  const { coupon } = parsePQR('PQR No. P-11\nPipe   323.9 mm OD x 9.5 mm WT   Grade   Gr. 359')
  assert.deepEqual([coupon.od, coupon.thk], ['12.752', '0.374'])
})

test('a record in Spanish alone', () => {
  const form = parsePQR(`PQR N°   TI-18   Posición   6G   Progresión   Ascendente
Espesor del cupón   3.91 mm   Diámetro exterior   60.3 mm
Probeta de tracción   Ancho (mm)   Espesor (mm)   Área (mm²)   Carga (N)   Resistencia (MPa)   Rotura
T1   19.0   3.85   73.2   44100   602   Metal base`)
  // progressionOf knows only words with up and down, so "Ascendente" must have become English
  // before it runs.
  holds(form, { number: 'TI-18', progression: 'Uphill', coupon: { form: 'pipe', od: '2.374', thk: '0.1539' } })
  assert.equal(form.tension[0]?.uts, '87.313')
})

test('fillers of two processes', () => {
  // The plus sign pairs by position: the first filler and F-number go to GTAW, the second to SMAW.
  const plus = parsePQR('PQR No. 9\nProcess   GTAW + SMAW\nFiller Metal   ER70S-G + E7018   F No.   6 + 4')
  assert.deepEqual(
    plus.processes.map(({ fNo }) => fNo),
    ['6', '4'],
  )
  // Nothing is trimmed here, so a blank filler, F-number or type shows as a gap in the string.
  const fillers = (text: string) => parsePQR(text).processes.map(read => `${read.filler} F${read.fNo} ${read.type}`)
  const process = 'Welding Process(es):  GTAW / SMAW\n'
  // Values line up with the processes by order, whether columns or a slash part them.
  assert.deepEqual(
    fillers(`${process}AWS Classification   ER70S-6   E7018\nF-No.   6   3\nType(s): Manual / Semi-automatic`),
    ['ER70S-6 F6 Manual', 'E7018 F3 Semi-automatic'],
  )
  // One F-number and one wire for two processes: they are not the electrode's.
  assert.deepEqual(fillers(`${process}F-No.: 6   A-No.: 1\nFiller: ER70S-6`), ['ER70S-6 F ', ' F '])
})

test('tension tables end where the numbers do, and a moved cell is not read', () => {
  // The strengths are in psi here, so 72,800 has to lose its comma and be divided by a thousand.
  const header = 'Specimen   Width (in)   Thickness (in)   Area (sq in)   Load (lb)   UTS (psi)   Failure'
  const row = 'T-1   0.750   0.500   0.375   27,300   72,800   Base metal'
  const tension = (...lines: string[]) => parsePQR([header, ...lines].join('\n')).tension
  // The sentence closes the table; the row after it is not counted, which leaves two.
  assert.equal(tension(row, row, 'Broke outside the weld', row).length, 2)
  // At most eight specimens are read, however long the table runs.
  assert.equal(tension(...Array(12).fill(row)).length, 8)
  // Without its area the row is one cell short, and each later number stands under the wrong
  // heading. The width before the gap is kept; area, load and strength are left blank rather than
  // taken from a neighbour.
  const [moved] = tension('T-1   0.750   0.500   27,300   72,800   Base metal')
  assert.deepEqual([moved?.width, moved?.area, moved?.load, moved?.uts], ['0.75', '', '', ''])
})

test('the ultimate load is none of the strengths', () => {
  const heading = 'Sample   Width (mm)   Thk (mm)   Area (mm2)   UTL (N)   UTS (N/mm2)'
  const [first] = parsePQR(`${heading}\nTS1   19.10   8.45   161.4   81,200   503`).tension
  // 503 N/mm² is 72.954 ksi. UTL differs from UTS by one letter, and its 81,200 N must not be
  // taken for the strength.
  assert.equal(first?.uts, '72.954')
})
