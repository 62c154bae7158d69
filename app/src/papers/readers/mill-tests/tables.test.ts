/*
 * Feeds small printed tables of mill test values to `readTables` and checks the heats that come
 * back: their analysis in per cent, their strengths in ksi and the notes about what could not be
 * read. Most samples are plain text, turned into lines by `heatsOf`, so the spaces in them are the
 * only sign of which column a value is in. Three tests on places give cells with left and right
 * edges instead. The tests share the samples `HEADER`, `ROW` and `PLAIN` and no changing state, so
 * their order does not matter.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import type { LayoutLine } from '../document.ts'
import { tableLine } from './row-places.ts'
import { readTables } from './tables.ts'

/**
 * The lines carry no cells, only text. Adding or taking away a space in a sample can therefore
 * move a value to another column and change what its test proves.
 */
const heatsOf = (text: string, ocr = false) => [
  ...readTables(
    text.split('\n').map(line => tableLine({ text: line })),
    { ocr },
  ).values(),
]

/**
 * The words start at the same characters in both lines: C and .18 at 11, Mn and .87 at 18, P and
 * .010 at 25. Marks put under this header in the cases below are set by the same count.
 */
const HEADER = 'Heat No.   C      Mn     P      S      Si'
const ROW = '5H2207     .18    .87    .010   .004   .22'
const PLAIN = { C: 0.18, Mn: 0.87, P: 0.01, S: 0.004, Si: 0.22 }

test('the scale of an analysis', () => {
  // In "for groups" the marks stand under the middle of their elements: C to Mn has its middle at
  // character 15.5 and x100 at 15, P to S at 29 and x1000 at 28.5. So 18 and 87 are divided by
  // 100, 10 and 4 by 1000, 22 by 100. In "P alone" the mark begins right under P with elements on
  // both sides, so .18 must stay as it is. "<1" in hundredths gives 0.01, and 85 ppm is 0.0085 %.
  const cases: [name: string, lines: string[], chem: object][] = [
    ['plain', [HEADER, ROW], PLAIN],
    ['no mark', ['Order 4102 of 10-2-2024, bar 150 x 100, max 100', HEADER, ROW], PLAIN],
    ['% x 100', ['(% x 100)', HEADER, '5H2207     18     87     1      <1     22'], { ...PLAIN, S: 0.01 }],
    ['× 10⁻²', ['% × 10⁻²', HEADER, '5H2207     18     87     1      0.4    22'], PLAIN],
    ['* 1000', ['Analysis * 1000', HEADER, '5H2207     180    870    10     4      220'], PLAIN],
    ['mark under the elements', [HEADER, '             (% x 100)', '5H2207     18     87     1      0.4    22'], PLAIN],
    ['two marks', [HEADER, '           x100          x1000', '5H2207     18     .87    10     .004   .22'], PLAIN],
    [
      'for groups',
      [HEADER, '             x100         x1000       x100', '5H2207     18     87     10     4      22'],
      PLAIN,
    ],
    [
      '10-3 under each',
      [HEADER, '           10-2   10-2   10-3   10-3   10-2', '5H2207     18     87     10     4      22'],
      PLAIN,
    ],
    [
      'powers without their minus',
      [HEADER, '           2      2      3      3      2', '5H2207     18     87     10     4      22'],
      PLAIN,
    ],
    [
      'x10 2 under each',
      [HEADER, '           X10 2  X10 2  X10 3  X10 3  X10 2', '5H2207     18     87     10     4      22'],
      PLAIN,
    ],
    [
      'in the title',
      ['Analysis (C, Si, Mn: %x100; P, S: %x1000)', HEADER, '5H2207     18     87     10     4      22'],
      PLAIN,
    ],
    ['P alone', [HEADER, '                         x1000', '5H2207     .18    .87    10     .004   .22'], PLAIN],
    ['ppm', [`${HEADER}     N (ppm)`, `${ROW}    85`], { ...PLAIN, N: 0.0085 }],
  ]
  for (const [name, lines, chem] of cases) {
    const [heat] = heatsOf(lines.join('\n'))
    // The empty list of notes matters as much as the values: a scale that is printed must be read
    // without leaving a doubt for the reader.
    assert.deepEqual([heat?.heat, heat?.chem, heat?.notes], ['5H2207', chem, []], name)
  }
})

test('a title beside the names of the columns tells the product analysis from that of the heat', () => {
  // The left title is filled up to 20 characters and the row is indented by 20, so the values stay
  // under their names whether there is a title at the left or not.
  const table = (left: string, right: string, carbon: string) =>
    `${left.padEnd(20)}Heat No.   C      Mn     P      ${right}\n${' '.repeat(20)}5H2207     ${carbon}   .87    .010`
  for (const [heat, product] of [
    [table('HEAT ANALYSIS', '', '.18'), table('PRODUCT ANALYSIS', '', '.17')],
    [table('', 'Ladle analysis', '.18'), table('', 'Check analysis', '.17')],
  ]) {
    // With the product table first, a reader that took the first table for the heat analysis would
    // swap 0.18 and 0.17.
    for (const text of [`${heat}\n${product}`, `${product}\n${heat}`]) {
      const [read] = heatsOf(text)
      assert.deepEqual([read?.chem.C, read?.chemProduct.C], [0.18, 0.17], text)
    }
  }
})

test('a heat whose number and strengths are merged over its two analyses keeps both', () => {
  // The line "Heat" stands above the number it belongs to. The second one comes after the lines of
  // KP2207 and must still go to KP2211, not to the heat last seen.
  const heats = heatsOf(`
Heat No.   Analysis   C      Mn     P       S       Y.S. MPa   T.S. MPa
           Heat       0.18   0.87   0.012   0.004
KP2207                                              312        478
           Product    0.17   0.88   0.011   0.004
           Heat       0.19   0.91   0.011   0.003
KP2211                                              305        469
           Product    0.18   0.92   0.010   0.003`)
  // The strengths are printed in MPa: 312 × 0.14504 is 45.25, given as 45.3 ksi.
  assert.deepEqual(
    heats.map(({ heat, chem, chemProduct, ys }) => [heat, chem.C, chemProduct.C, ys?.ksi]),
    [
      ['KP2207', 0.18, 0.17, 45.3],
      ['KP2211', 0.19, 0.18, 44.2],
    ],
  )
})

test('the N of a unit is no nitrogen', () => {
  const [heat] = heatsOf(`
HEAT      C       Mn       Yield       Tensile
NUMBER    %       %        N / mm2     N / mm2
2600456   0,19    0,55     570         645`)
  // N/mm² is the same as MPa, so 570 becomes 82.7 ksi. An N in `chem` would mean that a piece of
  // the unit was taken for a column name.
  assert.deepEqual([heat?.chem, heat?.ys?.ksi, heat?.ts?.ksi], [{ C: 0.19, Mn: 0.55 }, 82.7, 93.5])
})

test('a size and a schedule in columns of their own', () => {
  const items = (row: string) => heatsOf(`Heat No.   Size   Schedule   C      Mn     P      S\n${row}`)[0]?.items
  // The two columns are joined into one item. NPS goes before the 4 but not before the 50, which
  // stays as printed.
  assert.deepEqual(items('5H2207     4      40         .18    .87    .010   .004'), ['NPS 4 SCH 40'])
  assert.deepEqual(items('5H2207     50     10S        .18    .87    .010   .004'), ['50 SCH 10S'])
})

test('no scale is guessed where marks do not tell for which columns they are', () => {
  // Two marks for four elements, in no clear place: 18, 10 and 4 are left out, while .87 is kept
  // without a known scale.
  const [heat] = heatsOf('Heat   C   Mn   P   S\n% x 100   % x 1000\n5H2207   18   .87   10   4')
  assert.deepEqual(heat!.chem, { Mn: 0.87 })
  assert.match(heat!.notes.join(), /No scale could be told for C, P, S/)
  // Here the mark is in a sentence that names its elements. P and S are divided by 1000, but 0.17
  // must not become 0.00017.
  const [plain] = heatsOf('P and S in % x 1000\nHeat     C      P      S\n5H2207   0.17   10     4')
  assert.deepEqual(plain!.chem, { C: 0.17, P: 0.01, S: 0.004 })
})

test('whole numbers without a mark are left to the reviewer: they can mean any steel', () => {
  const cases = [
    'Heat    C    Mn   Cr   Ni   Cu\nB71204  18   87   5    6    12',
    'Heat    C     Mn     Cr     Ni     Mo\nB71204  180   1350   1654   1004   206',
  ]
  for (const text of cases) {
    const [heat] = heatsOf(text)
    assert.deepEqual([heat!.heat, heat!.chem], ['B71204', {}])
    assert.match(heat!.notes.join(), /No scale could be told for C, Mn/)
  }
  // The same caution holds for scanned text, the only sample read with `ocr` on: 18 and 135 must
  // not be taken for numbers that lost their decimal point.
  const [scanned] = heatsOf('Heat    C    Mn    P    S\nB71204  18   135   12   4', true)
  assert.deepEqual(scanned!.chem, {}, 'no points are lost where phosphorus is 12')
  // Hundredths would make the phosphorus 0.12 and the sulphur 0.01. The second looks possible by
  // itself, yet both are left out, and C and Mn still follow the mark.
  const [amidHundredths] = heatsOf('(% x 100)\nHeat    C    Mn   P    S\nB71204  18   87   12   1')
  assert.deepEqual(amidHundredths!.chem, { C: 0.18, Mn: 0.87 }, 'sulphur stands in thousandths, as phosphorus does')
})

test('limits belong to no heat and end no table', () => {
  // The "Max." line stands between two heats: if it ended the table, 5H2208 would be lost. The row
  // of 5H2207 has no Cr, so a limit of .40 that slipped into a heat would show there.
  const heats = heatsOf(
    [
      'Heat No.   C      Mn          P      S      Si     Cr',
      'Required   .30    0.29-1.06   .035   .035   .10    .40',
      'A106 GR B max     .30         1.06   .035   .035   .40',
      'API 5L X52 .24    1.40        .025   .015   .45    .50',
      '5H2207     .18    .87         .010   .004   .22',
      'Max.       .30    1.06        .035   .035   .40    .40',
      '5H2208     .17    .88         .011   .003   .21    .05',
      'A106 GR.B  .30    1.06        .035   .035   .40    .40',
      'Grenzwerte .30    1.06        .035   .035   .40    .40',
    ].join('\n'),
  )
  assert.deepEqual(
    heats.map(({ heat, chem }) => [heat, chem.Cr]),
    [
      ['5H2207', undefined],
      ['5H2208', 0.05],
    ],
  )
})

test('a normalized heat has its results, though "norm" is also a limit', () => {
  // If "Norm." made this row a limit, the heat would have no analysis.
  const [heat] = heatsOf('Heat No.   Cond.   C     Mn     P\n5H2207     Norm.   .18   1.05   .012')
  assert.deepEqual(heat?.chem, { C: 0.18, Mn: 1.05, P: 0.012 })
})

test('limits in columns of their own are no results', () => {
  // The limit stands before the actual value in the first sample and after it in the second, so
  // only the words min, max and act can tell them apart, not the order.
  const cases = [
    'Heat No.   YS min ksi   YS actual ksi   C max   C      Mn     P\n5H2207     35           52              .30     .18    .87    .010',
    'Heat No.   Yield (ksi)       C      Mn     P\n           Act.     Min.\n5H2207     52       35       .18    .87    .010',
  ]
  for (const text of cases) {
    const [heat] = heatsOf(text)
    assert.deepEqual([heat?.ys?.ksi, heat?.chem], [52, { C: 0.18, Mn: 0.87, P: 0.01 }], text)
  }
})

test('strengths in the unit of their header', () => {
  // In "PSI (MPA)" the figure outside the brackets counts: 52,000 psi is 52 ksi, whereas 358 MPa
  // would give 51.9. The last header names no unit, so each value is judged by itself: 355 is read
  // as MPa and 52,100 as psi.
  const cases: [string, string, [number?, number?, number?]][] = [
    ['Heat     YIELD STRENGTH PSI    TENSILE STRENGTH PSI', '5H2207   52,000                74,100', [52, 74.1]],
    ['Heat No.   YS (MPa)    UTS (ksi)    Elong %', '5H2207     355         79.5         31 %', [51.5, 79.5, 31]],
    ['Heat     YIELD PSI (MPA)   TENSILE PSI (MPA)', '5H2207   52,000 (358)      74,000 (510)', [52, 74]],
    ['Heat     YIELD       TENSILE\n         STRENGTH (MPa)', '5H2207   195         480', [28.3, 69.6]],
    ['Heat     YS kgf/mm²    TS kgf/mm²', '5H2207   36.5          52.1', [51.9, 74.1]],
    ['Heat     Yield     Tensile', '5H2207   355       52,100', [51.5, 52.1]],
  ]
  for (const [header, row, [ys, ts, elong]] of cases) {
    const [heat] = heatsOf(`${header}\n${row}`)
    assert.deepEqual([heat?.ys?.ksi, heat?.ts?.ksi, heat?.elong], [ys, ts, elong], header)
  }
})

test('a header of two lines, HEAT over NO.', () => {
  const [heat, other] = heatsOf(
    'HEAT       CHEMICAL ANALYSIS\nNO.        C      Mn     P      S\n5H2207     .18    .87    .010   .004',
  )
  assert.deepEqual([heat?.heat, heat?.chem, other], ['5H2207', { C: 0.18, Mn: 0.87, P: 0.01, S: 0.004 }, undefined])
})

test('which values belong to the heat analysis', () => {
  // P1 stands in a row without a heat number, which belongs to the heat above. The empty object
  // asks nothing of the values in the row marked L.
  const cases: [string, object, object][] = [
    [
      `${HEADER}\n${ROW}\n\nProduct analysis\n${HEADER}\n5H2207     .19    .88    .011   .005   .23`,
      PLAIN,
      { C: 0.19 },
    ],
    [
      `Heat No.   Test   C      Mn     P\n5H2207     L      .18    .87    .010\n           P1     .19    .88    .011`,
      {},
      { C: 0.19 },
    ],
  ]
  for (const [text, chem, product] of cases) {
    const [heat, ...others] = heatsOf(text)
    assert.equal(others.length, 0, text)
    // Laying the expected values over those read changes nothing only if they were there already,
    // so further values are allowed.
    assert.deepEqual({ ...heat!.chem, ...chem }, heat!.chem, text)
    assert.deepEqual({ ...heat!.chemProduct, ...product }, heat!.chemProduct, text)
  }
})

test('neither field codes nor a second unit become heats or values', () => {
  // B07 stands under Heat and could pass for a heat number. The second YS, 358 MPa, would give
  // 51.9 in place of 52.
  const [heat, ...others] = heatsOf(
    [
      'Heat       YS       TS       HV10     YS       TS',
      '           ksi      ksi               MPa      MPa',
      'B07        C11      C12      C30      C11      C12',
      '5H2207     52       75       188      358      517',
    ].join('\n'),
  )
  assert.deepEqual([heat!.heat, heat!.ys?.ksi, heat!.ts?.ksi, heat!.hardness, others], ['5H2207', 52, 75, '188', []])
})

test('sentences about heats are no tables', () => {
  const texts = [
    'Material melt practice: electric furnace, fully killed\nWe certify to EN 10204-3.1 of 2024 5 6 7',
    'Heat treatment: normalized   Material A105\n900 C  30 min  4500012345',
    'Heat No.: 5H2207   Grade: B\n812345   12   PIPE',
  ]
  for (const text of texts) assert.deepEqual(heatsOf(text), [], text)
})

test('a value goes under the header it stands beneath; too far from all, it is dropped', () => {
  const line = (...cells: [string, number, number][]): LayoutLine => ({
    text: cells.map(([s]) => s).join('   '),
    cells: cells.map(([s, x0, x1]) => ({ s, x0, x1 })),
  })
  const header = line(['Heat No.', 40, 90], ['C', 150, 156], ['Mn', 200, 212], ['Coil No.', 250, 290], ['S', 320, 326])
  // .87 is centred at 205, near Mn at 206, so C stays empty. 771 belongs to the coil, and .22
  // begins 36 points beyond the right edge of S, so it is dropped.
  const row = line(['5H2207', 42, 84], ['.87', 198, 212], ['771', 262, 280], ['.004', 313, 333], ['.22', 362, 372])
  const [heat] = readTables([header, row].map(tableLine), { ocr: false }).values()
  assert.deepEqual(heat!.chem, { Mn: 0.87, S: 0.004 })
})

test('values beside their headings, all by the same distance, keep their order', () => {
  const columns = ['Heat No.', 'C', 'Mn', 'P', 'S', 'Si']
  const values = ['5H2207', '0.18', '0.87', '0.010', '0.004', '0.22']
  // The columns are 32 points apart, so a shift of 17 is more than half of that: the left edge of
  // 0.18 is then 17 from C but 15 from Mn. Taking the nearest heading would move the values by one
  // column.
  for (const shift of [-17, -11, 0, 11, 17]) {
    const lines = [columns, values].map((row, at) => ({
      text: row.join('   '),
      cells: row.map((s, index) => ({
        s,
        x0: 100 + index * 32 + at * shift,
        x1: 100 + index * 32 + at * shift + 4 * s.length,
      })),
    }))
    const [heat] = readTables(lines.map(tableLine), { ocr: false }).values()
    assert.deepEqual(heat?.chem, PLAIN, `${shift} points to the right`)
  }
})

test('headings at the left of their columns, values at the right, one column empty in the first rows', () => {
  const WIDTH = 64
  const line = (row: string[], isHeading = false) => {
    const cells = row.map((s, at) => {
      // The carbon 0.18 reaches from 174 to 190, which is 42 points from the end of its own
      // heading and 2 from the start of Mn.
      const x0 = isHeading ? at * WIDTH : (at + 1) * WIDTH - 4 * s.length - 2
      return { s, x0, x1: x0 + 4 * s.length }
    })
    // An empty string stands for nothing printed, so it gets no cell. Cu has a value only in the
    // line of limits, and neither that 0.40 nor the silicon may end up as the copper of the heat.
    return tableLine({ text: row.join('   '), cells: cells.filter(cell => cell.s) })
  }
  const rows = [
    line(['Heat No.', 'Pos.', 'C', 'Mn', 'P', 'S', 'Si', 'Cu'], true),
    line(['', 'max', '0.30', '1.06', '0.035', '0.035', '0.40', '0.40']),
    line(['5H2207', 'H', '0.18', '0.87', '0.010', '0.004', '0.22', '']),
  ]
  const [heat] = readTables(rows, { ocr: false }).values()
  assert.deepEqual(heat?.chem, PLAIN)
})

test('a heat number merged over the lines of its analyses stands beside the middle one', () => {
  // The first line comes before the number and must still count as the heat analysis of 5H2207.
  const [heat, ...others] = heatsOf(`HEAT NO.   ANALYSIS   C      MN     P
           HEAT       .18    .87    .010
5H2207     PRODUCT    .19    .88    .011
           PRODUCT    .19    .89    .011`)
  assert.deepEqual([heat?.chem, heat?.chemProduct.C, others], [{ C: 0.18, Mn: 0.87, P: 0.01 }, 0.19, []])
})

test('a row whose place cannot be told keeps its heat, with a note', () => {
  // Four values stand for five elements and the spacing does not show which one is missing: .004
  // could be P or S. No value is kept, not even the .18 that comes first.
  const [heat] = heatsOf('Heat No.   C   Mn   P   S   Si\n5H2207   .18   .87   .004   .22')
  assert.deepEqual([heat!.heat, heat!.chem], ['5H2207', {}])
  assert.match(heat!.notes.join(), /could not be matched/)
})
