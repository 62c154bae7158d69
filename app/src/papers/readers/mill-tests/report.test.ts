/*
 * Runs readMTR over whole certificates, from fixture files or from text written in the test, and
 * compares what comes out: the header, the heats, their analyses and strengths, and the notes.
 * Strengths are expected in ksi and elements in per cent, whatever unit or scale was printed.
 * Several tests guard against values that land in the wrong place, such as a limit read as a
 * result or the size of one heat given to another.
 */
import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { printed } from '../testing/printed-page.ts'
import { readMTR } from './report.ts'

/**
 * The path starts from this test's own directory, so the tests can be run from any working
 * directory.
 */
const fixture = (name: string) =>
  readFileSync(join(import.meta.dirname, '../fixtures/mill-test', `${name}.txt`), 'utf8')

test('a pipe certificate: heat and product analysis beside their limits, strengths in psi', () => {
  const [certificate, ...others] = readMTR({ text: fixture('pipe-heat-and-product') })
  // The heats are taken out so that the rest can be compared as a whole: a header field that is
  // added, lost or renamed fails the test.
  const { heats, ...header } = certificate!
  assert.equal(others.length, 0)
  assert.deepEqual(header, {
    pages: [1],
    ocr: false,
    manufacturer: 'NORDHAVEL TUBULAR CORP.',
    certNo: 'NT-24-0881',
    date: '2024-03-05',
    poNo: '4500012345',
    specs: ['A106 Gr B', 'API 5L X42 PSL1'],
    spec: 'A106 Gr B / API 5L X42 PSL1',
    form: 'Pipe',
    size: '6',
    schedule: '',
    wall: '0.280',
    found: { manufacturer: true, certNo: true, poNo: true, spec: true, heats: true, chem: true, mech: true },
  })
  const [first, second] = heats
  assert.deepEqual(
    [first!.heat, first!.ys, first!.ts, first!.elong, first!.hardness, first!.ce],
    ['5H2207', 52.3, 74.1, 38, '82', 0.35],
  )
  // These elements are expected alike in both analyses, while C, Mn, P and Si differ. A mix-up of
  // the two rows therefore shows in those four.
  const traces = { Cr: 0.05, Ni: 0.04, Mo: 0.01, Cu: 0.08, V: 0.002, Nb: 0.005 }
  assert.deepEqual(first!.chem, { C: 0.18, Mn: 0.87, P: 0.01, S: 0.004, Si: 0.22, ...traces })
  assert.deepEqual(first!.chemProduct, { C: 0.19, Mn: 0.88, P: 0.011, S: 0.004, Si: 0.23, ...traces, CE: 0.36 })
  // The second heat has no product analysis. It must stay undefined and not borrow that of the
  // first.
  assert.deepEqual([second!.heat, second!.ys, second!.chem.C, second!.chemProduct], ['5H2311', 51.2, 0.17, undefined])
})

test('a German certificate: each element in its own scale, decimal commas, N/mm², two proof strengths', () => {
  const [certificate] = readMTR({ text: fixture('german-zeugnis-in-hundredths') })
  const { manufacturer, certNo, poNo, date, spec, form, size, wall, heats } = certificate!
  assert.deepEqual([manufacturer, certNo, poNo], ['Rohrwerk Seltenbach GmbH', '2024-11873', 'HA-77120'])
  assert.deepEqual([date, spec, form, size, wall], ['2024-03-05', 'P265GH', 'Pipe', '4', '.237'])
  assert.deepEqual(
    heats.map(heat => [heat.heat, heat.ys, heat.ts, heat.elong]),
    [
      ['812345', 46.1, 67.7, 31.5],
      ['812346', 44.8, 66, 33],
    ],
  )
  // The scale belongs to the element, not to the table: a printed 12 means 0.12 in hundredths but
  // 0.012 in thousandths. One scale for the whole row would put some of these values wrong by a
  // factor of ten.
  const { C, Si, Mn, P, S, Cr, Ni, Mo, Cu } = heats[0]!.chem
  assert.deepEqual([C, Si, Mn, P, S, Cr, Ni, Mo, Cu], [0.14, 0.21, 0.98, 0.012, 0.003, 0.05, 0.06, 0.02, 0.11])
})

test('several certificates in one file; one heat delivered in two sizes', () => {
  const certificates = readMTR({ text: fixture('two-certificates') })
  assert.deepEqual(
    certificates.map(({ certNo, pages, spec, form }) => [certNo, pages, spec, form]),
    [
      ['EF-5501', [1, 2], 'A105N', 'Flange'],
      ['EF-5502', [3], 'A234 WPB', 'Fitting'],
    ],
  )
  // Both items belong to one heat, so it appears once: the differing sizes are joined with a
  // comma, the descriptions with a semicolon, and the schedule they share is given once.
  const [heat] = certificates[1]!.heats
  assert.deepEqual(
    [heat!.size, heat!.schedule, heat!.description],
    ['4, 6', '40', 'ELBOW 4" SCH 40 ASTM A234 WPB ; TEE 6" SCH 40 ASTM A234 WPB'],
  )
  assert.deepEqual(heat!.chem, { C: 0.18, Mn: 0.87, P: 0.02, S: 0.01, Si: 0.22 })
})

test('which page begins a new certificate', () => {
  const numbered = (no: string) => `Certificate No.: ${no}`
  // The same number again, or a page with neither title nor number, continues the certificate. A
  // new number begins another, and so does a title without a number. A blank page between two
  // pages of C-1 does not split it, and a text without any sign of a certificate yields none.
  const cases: [string[], number[][]][] = [
    [[`MILL TEST REPORT\n${numbered('C-1')}`, `MILL TEST REPORT\n${numbered('C-1')}`], [[1, 2]]],
    [
      [numbered('C-1'), numbered('C-2')],
      [[1], [2]],
    ],
    [[numbered('C-1'), 'Heat No.: 5H2207'], [[1, 2]]],
    [
      [numbered('C-1'), 'MILL TEST REPORT\nHeat No.: 5H2207'],
      [[1], [2]],
    ],
    [[numbered('C-1'), '', numbered('C-1')], [[1, 3]]],
    [['Visual inspection satisfactory'], []],
  ]
  for (const [pages, expected] of cases) {
    // The form feed is what divides the text into pages.
    const certificates = readMTR({ text: pages.join('\n\f\n') })
    assert.deepEqual(
      certificates.map(certificate => certificate.pages),
      expected,
      pages.join(' | '),
    )
  }
})

test('results printed as a list, with their limits and the 0.2 % offset', () => {
  const [certificate] = readMTR({ text: fixture('fitting-as-a-list') })
  const [heat] = certificate!.heats
  // The 0.2 of the offset must not be taken for the yield, which is 41.3.
  assert.deepEqual(
    [heat!.heat, heat!.spec, heat!.size, heat!.schedule, heat!.ys, heat!.ts, heat!.elong],
    ['7T4410', 'A403 WP316L', '2', '10S', 41.3, 86.2, 52],
  )
  assert.deepEqual(heat!.chem, {
    ...{ C: 0.021, Mn: 1.43, P: 0.028, S: 0.002, Si: 0.41 },
    ...{ Cr: 17.1, Ni: 11.2, Mo: 2.08, N: 0.05 },
  })
})

test('results in a column of their own beside what the standard asks for', () => {
  const [certificate] = readMTR({ text: fixture('results-beside-limits') })
  const [heat] = certificate!.heats
  assert.deepEqual([heat!.ys, heat!.ts, heat!.elong], [38.9, 81.4, 54])
  assert.deepEqual(heat!.chem, { C: 0.019, Si: 0.41, Mn: 1.21, P: 0.029, S: 0.003, Cr: 16.9, Ni: 10.8, Mo: 2.11 })
})

test('heats side by side, each with its own column of results', () => {
  // The "%" stands under A22817 and pushes the elongations to the right: 27 begins at column 22,
  // although that heat's other values begin at column 15. The test demands 27 and 28 all the same,
  // and the figures under "Max.", 60 and 22, must go to neither heat.
  const text = `Heat No.       A22817    A22818    Max.
C              0.19      0.20      0.35
Mn             0.98      1.01      1.05
P              0.011     0.012     0.035
Yield (ksi)    43.1      44.0      60
Elongation     %      27        28        22`
  const [certificate] = readMTR({ text })
  assert.deepEqual(
    certificate!.heats.map(({ heat, chem, ys, elong }) => [heat, chem, ys, elong]),
    [
      ['A22817', { C: 0.19, Mn: 0.98, P: 0.011 }, 43.1, 27],
      ['A22818', { C: 0.2, Mn: 1.01, P: 0.012 }, 44, 28],
    ],
  )
})

test('a flange has the code of its maker, and an analysis of its heat beside that of the product', () => {
  // Two numbers could name the heat; the maker's code 7GK is expected, not the mill's 5120887. For
  // carbon, 0.35 is the limit and 0.21 the product's, so 0.20 is the one to take.
  const text = `CERTIFIED MATERIAL TEST REPORT   Heat Code: 7GK
Mill heat number: 5120887
Element      Requirement   Heat analysis   Product analysis
Carbon       0.35 max      0.20            0.21
Manganese    1.05 max      0.98            0.97
Phosphorus   0.035 max     0.010           0.011`
  const [certificate] = readMTR({ text })
  assert.deepEqual(
    certificate!.heats.map(({ heat, chem }) => [heat, chem]),
    [['7GK', { C: 0.2, Mn: 0.98, P: 0.01 }]],
  )
})

test('one heat named in the header, its tables without a heat column', () => {
  const [certificate] = readMTR({ text: fixture('one-heat-min-max-actual') })
  const [heat, ...others] = certificate!.heats
  assert.deepEqual(others, [])
  // The heat is compared as text, since its leading zeros would be lost in a number.
  assert.deepEqual([heat!.heat, heat!.ys, heat!.ts, heat!.elong], ['00071234', 51.5, 74, 31])
  assert.deepEqual(heat!.chem, { C: 0.18, Si: 0.22, Mn: 0.87, P: 0.01, S: 0.004 })
})

test('a scan: lost decimal points and far analyses are put before the reviewer', () => {
  const text = fixture('plate-scanned')
  const [scanned] = readMTR({ text, ocr: true })
  // The list is compared in full and in order. Si can be put right, but Mn gets no guess: the
  // reviewer is asked to enter it.
  assert.deepEqual(scanned!.heats[0]!.notes, [
    'Si read as 028 on the scan, taken as 0.28',
    'No scale could be told for Mn — enter from the certificate',
    'Nb 0.021 (heat) and 0.062 (product) differ a lot — check the scan',
  ])
  assert.equal(scanned!.heats[0]!.chem.V, undefined, 'the column headed by a misread V is nobody else’s')
  // The same text, not marked as a scan, may have notes, but none that speaks of a scan.
  const [printed] = readMTR({ text })
  assert.ok(printed!.heats[0]!.notes.every(note => !note.includes('scan')))
})

// A PDF of more than 30 pages comes without its layout: its text keeps the order of the cells, not their places.
test('text that lost the places of its cells gives the same values', () => {
  const names = ['pipe-heat-and-product', 'german-zeugnis-in-hundredths', 'plate-scanned', 'results-beside-limits']
  for (const name of names) {
    const text = fixture(name)
    // Gaps between cells shrink or grow to three spaces and indents go. The cells can still be
    // told apart, but no longer stand under their headings.
    const runTogether = text.replace(/(?<=\S) {2,}/g, '   ').replace(/^ +/gm, '')
    assert.deepEqual(readMTR({ text: runTogether, ocr: true }), readMTR({ text, ocr: true }), name)
  }
})

test('filler metal is certified by its lots, pipe is not', () => {
  // If no certificate were read, this would return undefined, which is not equal to the empty list
  // expected for pipe. So the pipe certificate must be recognised and only its lot refused as a
  // heat.
  const heatsOf = (product: string) =>
    readMTR({
      layout: printed(`CERTIFICATE OF TEST  No. C-4\n${product}
Lot No.    Diameter   C       Mn      Si      P       S
3F118K     3/32       0.06    1.25    0.45    0.012   0.009`),
    })[0]?.heats.map(({ heat }) => heat)
  assert.deepEqual(heatsOf('E7018-1 H4R   AWS A5.1'), ['3F118K'])
  assert.deepEqual(heatsOf('Seamless pipe   ASTM A106 GR B'), [])
})

test('heats of several sizes take none from each other', () => {
  // Here size and heat share a line, which ties them together: 1" goes to 44H1182 and 2" to
  // 44H1190.
  const block = (size: string, heat: string) =>
    `${size} SCH 80 pipe   ASTM A106 GR B   HEAT: ${heat}\nC     MN    P      S\n.22   .91   .013   .009\n`
  const sizesOf = (text: string) =>
    readMTR({ text }).flatMap(({ heats }) => heats.map(({ heat, size }) => [heat, size]))
  assert.deepEqual(sizesOf(`Mill test report\n${block('1"', '44H1182')}${block('2"', '44H1190')}`), [
    ['44H1182', '1'],
    ['44H1190', '2'],
  ])
  // Now the sizes stand apart from the heats and nothing says which belongs to which, so both stay
  // empty instead of being guessed.
  const apart = `Mill test report\nSize 1" and 3/4"\nSize 2"\nHeat No.   C     Mn    P\n44H1182    .22   .91   .013\n44H1190    .21   .92   .012`
  assert.deepEqual(sizesOf(apart), [
    ['44H1182', ''],
    ['44H1190', ''],
  ])
})

test('a list of several heats side by side, below the table of their items', () => {
  const text = `Test certificate
Item   Description            Heat code
1      4" Sch 40 elbow        TH881
2      6" Sch 40 equal tee    TH902
Property      Spec.       TH881    TH902
C %           0.30 max    0.17     0.16
Mn %          0.29-1.06   0.79     0.77
P %           0.050 max   0.012    0.013
Yield MPa     240 min     309      302
Tensile MPa   415-585     466      459`
  // The sizes come from the table of items and the results from the list below, joined by the heat
  // code. At about 6.895 MPa to the ksi, 309 MPa gives 44.8 and 302 gives 43.8; the 240 under
  // "Spec." is a limit.
  assert.deepEqual(
    readMTR({ text }).flatMap(({ heats }) => heats.map(({ heat, size, chem, ys }) => [heat, size, chem, ys])),
    [
      ['TH881', '4', { C: 0.17, Mn: 0.79, P: 0.012 }, 44.8],
      ['TH902', '6', { C: 0.16, Mn: 0.77, P: 0.013 }, 43.8],
    ],
  )
})

test('a remark below the table is no further item of the last heat', () => {
  // The remark begins with the word HEAT and stands right below the row. Read as another item, it
  // would be joined to the description of the elbow.
  const text = `Mill test certificate
Description   Heat No.   C      Mn     P
6" elbow      44H1182    0.18   0.87   0.014
HEAT TREATMENT : NORMALIZED AT 910 °C`
  assert.deepEqual(
    readMTR({ text }).flatMap(({ heats }) => heats.map(({ description }) => description)),
    ['6" elbow'],
  )
})

test('the layer of a clad pipe is not judged as the pipe', () => {
  const specsOf = (layer: string) =>
    readMTR({
      text: `MILL TEST CERTIFICATE
Specification: API 5L X65 PSL2, clad
Heat No   C      Mn     P       S
CL1       0.08   1.50   0.012   0.002
${layer}
Heat No   C      Mn     Cr      Ni
N77       0.02   0.30   21.5    61.0`,
    })[0]?.heats.map(({ heat, spec }) => `${heat} ${spec}`)
  assert.deepEqual(specsOf('Clad layer: UNS N06625, heat N77'), ['CL1 API 5L X65 PSL2', 'N77 UNS N06625'])
  // With no material named for the layer, the spec of N77 stays empty, hence the space at the end
  // of 'N77 '. It must not inherit API 5L X65 from the pipe.
  assert.deepEqual(specsOf('CLADDING'), ['CL1 API 5L X65 PSL2', 'N77 '])
})
