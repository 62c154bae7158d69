// How mills print the same thing: each layout with the values that a careful clerk would enter.
import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { readWord } from '../../documents/host/word-document.ts'
import { word } from '../../documents/testing/word.ts'
import type { Analysis } from './chemistry.ts'
import { readMTR } from './report.ts'

/**
 * The tuple holds a heat's number, its analysis in percent, then yield and tensile strength in ksi
 * and elongation in percent. The last three are left out where the certificate prints none, and
 * strengths printed in MPa or psi are written here already converted: 371 MPa is 371 / 6.895 =
 * 53.8.
 */
type Heat = [heat: string, chem: Analysis, ys?: number, ts?: number, elong?: number]

/**
 * Flattens the heats of all certificates found in the text into one list, in reading order. A case
 * therefore does not show whether two heats came from one certificate or from two, and fields
 * outside the tuple, such as notes or chemProduct, need a test of their own.
 */
const heatsOf = (text: string) =>
  readMTR({ text }).flatMap(({ heats }) => heats.map(({ heat, chem, ys, ts, elong }) => [heat, chem, ys, ts, elong]))

/**
 * A value that was not read comes back as an empty string, not as undefined, and the strict
 * deepEqual tells the two apart. The defaults fill the omitted places to match, so leaving out a
 * strength asserts that none was reported.
 */
const expected = (heats: Heat[]) =>
  heats.map(([heat, chem, ys = '', ts = '', elong = '']) => [heat, chem, ys, ts, elong])

// Each key of the cases is also the name of a fixture file, so renaming one means renaming the
// other. The order of the heats matters in the comparison, the order of the elements within an
// analysis does not.
test('whole certificates of many countries', () => {
  const cases: Record<string, Heat[]> = {
    'plates-told-by-item': [
      ['7K2107', { C: 0.16, Si: 0.28, Mn: 1.12, P: 0.012, S: 0.003, Cu: 0.02, Ni: 0.01 }, 53.8, 76.3, 28],
      ['7K2108', { C: 0.17, Si: 0.27, Mn: 1.1, P: 0.009, S: 0.002, Cu: 0.01, Ni: 0.02 }, 52.9, 75.4, 29],
    ],
    'european-field-codes': [
      [
        '812345',
        { C: 0.14, Si: 0.21, Mn: 0.98, P: 0.012, S: 0.003, Cr: 0.05, Ni: 0.06, Mo: 0.02, Cu: 0.11 },
        46.1,
        67.7,
        31.5,
      ],
    ],
    'two-rows-of-elements': [
      [
        'A12345',
        {
          ...{ C: 0.18, Mn: 0.87, P: 0.01, S: 0.004, Si: 0.22, Cu: 0.2 },
          ...{ Ni: 0.05, Cr: 0.04, Mo: 0.01, V: 0.002, Al: 0.025, Nb: 0.001 },
        },
        52,
        75,
      ],
    ],
    'flanges-with-codes-and-heats': [
      ['M5518', { C: 0.2, Mn: 0.98, P: 0.008, S: 0.006, Si: 0.22 }, 44.1, 74.8, 31.2],
      ['M6120', { C: 0.21, Mn: 1.01, P: 0.01, S: 0.007, Si: 0.23 }, 45.6, 76.2, 30],
    ],
    'a-table-for-each-heat': [
      ['X1001', { C: 0.18, Mn: 0.87, P: 0.01, S: 0.004 }, 52, 75.5],
      ['X1002', { C: 0.17, Mn: 0.91, P: 0.012, S: 0.005 }, 51, 74],
    ],
    'chinese-and-english': [
      [
        '23B0517',
        { C: 0.018, Si: 0.44, Mn: 1.35, P: 0.025, S: 0.004, Cr: 16.54, Ni: 10.04, Mo: 2.06, N: 0.042 },
        42.1,
        85.6,
        52,
      ],
    ],
    'italian-list': [
      [
        'K7721',
        { C: 0.19, Si: 0.25, Mn: 0.98, P: 0.014, S: 0.006, Cr: 0.08, Mo: 0.02, Ni: 0.05, Cu: 0.13, V: 0.003 },
        42.5,
        74.1,
        31.2,
      ],
    ],
    'line-pipe-with-sums': [
      ['A7T21', { C: 0.08, Mn: 1.55, P: 0.009, S: 0.001, Si: 0.25, Nb: 0.045, V: 0.004, Ti: 0.012 }, 71.1, 84.1, 38],
    ],
    'values-below-their-labels': [
      ['231187', { C: 0.12, Mn: 0.71, P: 0.013, S: 0.007, Si: 0.02, Al: 0.035 }, 50.8, 62.4, 30],
    ],
  }
  for (const [name, heats] of Object.entries(cases)) {
    // The path starts from the folder of this test, so the suite can be run from any working
    // directory.
    const text = readFileSync(join(import.meta.dirname, '../fixtures/mill-test', `${name}.txt`), 'utf8')
    // The name goes along as the message, because all certificates share one test and a failure
    // would otherwise not say which of them broke.
    assert.deepEqual(heatsOf(text), expected(heats), name)
  }
})

// Columns must be told by their headings alone: units may stand on the line of "Heat No." or below
// it, strengths may come before the analysis, one heading may be stacked over four lines, and the
// heat may be the last column. A lot "18-1" beside the heat and a reduction of area under "Z" must
// not end up in the tuple.
test('a heading on several lines, in any order', () => {
  const cases: [string, Heat][] = [
    [
      `           C       Mn     P       S       Si      YS    UTS   EL%
Heat No.   %       %      %       %       %       MPa   MPa
7K2107     0.135   0.60   0.007   0.017   0.129   371   469   41`,
      ['7K2107', { C: 0.135, Mn: 0.6, P: 0.007, S: 0.017, Si: 0.129 }, 53.8, 68, 41],
    ],
    [
      `           YP      TS      EL
Heat No.   (MPa)   (MPa)   (%)   C       Si      Mn
7K2107     405     580     25    0.160   0.374   1.433`,
      ['7K2107', { C: 0.16, Si: 0.374, Mn: 1.433 }, 58.7, 84.1, 25],
    ],
    [
      `C   Mn   P   S   YS   UTS
Heat No.   %   %   %   %   MPa   MPa
7K2107   0.135   0.60   0.007   0.017   371   469`,
      ['7K2107', { C: 0.135, Mn: 0.6, P: 0.007, S: 0.017 }, 53.8, 68],
    ],
    [
      `           YIELD
           STRENGTH    ULTIMATE    ELONGATION
HEAT       0.2%        TENSILE     2 INCHES
NUMBER     KSI         KSI         PERCENT
7K2107     52.4        77.9        38.5`,
      ['7K2107', {}, 52.4, 77.9, 38.5],
    ],
    [
      `Colada     Límite elástico (MPa)     Resistencia a tracción (MPa)     Alargamiento (%)
7K2107     382                       528                              29`,
      ['7K2107', {}, 55.4, 76.6, 29],
    ],
    [
      `Tensile   LE/YS (MPa)   LR/TS (MPa)   Along./Elong. (%)   Heat
Result    382           528           29                  7K2107`,
      ['7K2107', {}, 55.4, 76.6, 29],
    ],
    [
      `HEAT     LOT    YIELD (PSI)   TENSILE (PSI)   ELONG %
7K2107   18-1   52,400        77,900          38.5`,
      ['7K2107', {}, 52.4, 77.9, 38.5],
    ],
    [
      `Heat     ReH(Y.S)   Rm/MPa   A     Z
         MPa                 %     %
7K2107   382        528      29    61`,
      ['7K2107', {}, 55.4, 76.6, 29],
    ],
  ]
  // The whole text serves as the message, since these cases have no names.
  for (const [text, heat] of cases) assert.deepEqual(heatsOf(text), expected([heat]), text)
})

// "Size O.D. x Wall" is four words over the single value "4.500 x .237". Counted as more than one
// column it would push 52,400 away from the yield. The 2800 of the hydrostatic test also has to
// stay out of the strengths.
test('a heading of several names over one column, and one that is missing, shift no value', () => {
  const text = `Heat     Size O.D. x Wall   Yield PSI   Tensile PSI   Elong %   Hydro PSI
L30418   4.500 x .237       52,400      77,900        38.5      2800`
  assert.deepEqual(heatsOf(text), expected([['L30418', {}, 52.4, 77.9, 38.5]]))
})

// Guards against values taken from the wrong place: a stray "7.97" or "K" left of the carbon, a
// row tested at 300 °C before the one at 20 °C, required values beside the results, and a row
// "Max" above the row "Value".
test('what stands beside a value, above it or in a row of limits is not taken for it', () => {
  // Shared by the cases that print the same three elements, so that they differ only in what
  // disturbs the reading.
  const chem = { C: 0.169, Si: 0.199, Mn: 1.38 }
  // Two cases need more than one step. Where the second table names no heat, plate T51190 leads
  // from its strengths back to 7K2107. Where a row of exponents stands under the elements, each
  // figure is scaled by its own power of ten: carbon 180 with -4 gives 0.018, chromium 1654 with
  // -2 gives 16.54.
  const cases: [string, Heat][] = [
    ['HEAT NO.                 C       Si      Mn\n7K2107             7.97  0.169   0.199   1.38', ['7K2107', chem]],
    ['HEAT NO.                 C       Si      Mn\n7K2107                K  0.169   0.199   1.38', ['7K2107', chem]],
    [
      `NO.   PLATE NO.   HEAT NO.   C       Si      Mn
1     T51190      7K2107     0.169   0.199   1.38
NO.   PLATE NO.   ReH        Rm      A%
1     T51190      382        528     29.5`,
      ['7K2107', chem, 55.4, 76.6, 29.5],
    ],
    [
      `Heat     Temp. °C   Rp0.2 MPa   Rm MPa   A5 %
7K2107   300        211
7K2107   20         382         528      29.5`,
      ['7K2107', {}, 55.4, 76.6, 29.5],
    ],
    [
      `Heat Number: 7K2107
Plate No.   ReH (MPa)   Rm (MPa)   A5 (%)   Required
1           382         528        29.5     ≥345 / 490–630 / ≥22
Impact test, Charpy V at -40 °C
Plate No.   Sample      Values              Mean
1           10x10       142   155   138     145`,
      ['7K2107', {}, 55.4, 76.6, 29.5],
    ],
    [
      `Heat Number: 7K2107
        C       Mn     Si      Yield   Tensile
Max     0.300   2.00   1.00    Mpa     Mpa
Value   0.169   1.38   0.199   292     588`,
      ['7K2107', chem, 42.4, 85.3],
    ],
    [
      `HEAT NO.   C     Si    Mn     P     S    Cr     Ni
           -4    -3    -3     -4    -4   -2     -2
7K2107     180   440   1350   250   40   1654   1004`,
      ['7K2107', { C: 0.018, Si: 0.44, Mn: 1.35, P: 0.025, S: 0.004, Cr: 16.54, Ni: 10.04 }],
    ],
  ]
  for (const [text, heat] of cases) assert.deepEqual(heatsOf(text), expected([heat]), text)
})

// The analysis of the heat wins over that of the product, so carbon is 0.17 and not 0.18.
// Phosphorus stays 0.031 although the standard row allows 0.025, because reading does not correct
// a result. Of the two elongations the one on 50 mm is taken, 31 and not 24.
test('analyses named under "Item", and an elongation on two lengths', () => {
  const text = `Heat No.: D23051
Item               C      Mn     P      S
Standard           ≤0.30  ≤1.06  ≤0.025 ≤0.025
Heat analysis      0.17   1.02   0.031  0.006
Product analysis   0.18   1.03   0.030  0.007
ReH N/mm²   Rm N/mm²   A 200 mm %   A 50 mm %
352         531        24           31`
  assert.deepEqual(heatsOf(text), expected([['D23051', { C: 0.17, Mn: 1.02, P: 0.031, S: 0.006 }, 51.1, 77, 31]]))
})

// "Charge" heads the heats on other certificates, but heatHeading answers an empty heading when
// "de" follows it in the same cell. Otherwise 520, a strength, could pass for a heat with 0
// carbon. The expected analysis has no P or S, which proves that nothing of the first table leaks
// into the second.
test('a French breaking load is no heat', () => {
  const text = `Charge de rupture    C      Mn     P      S
520                  0      0.60   0.03   0.03
COULEE     C       Mn      Si
7K2107     0.169   1.38    0.2`
  assert.deepEqual(heatsOf(text), expected([['7K2107', { C: 0.169, Mn: 1.38, Si: 0.2 }]]))
})

// Covers the way from a Word file through readWord into readMTR, where columns come from table
// cells and not from blanks between words.
test('a certificate written in Word, with one heading over several columns', () => {
  // The text goes into the XML as it is, so a cell here must not contain "&" or "<". The span says
  // how many columns of the grid the cell covers.
  const cell = (text: string, columns = 1) =>
    `<w:tc><w:tcPr><w:gridSpan w:val="${columns}"/></w:tcPr><w:p><w:r><w:t>${text}</w:t></w:r></w:p></w:tc>`
  const row = (...cells: string[]) => `<w:tr>${cells.join('')}</w:tr>`
  const table = (...rows: string[]) => `<w:tbl>${rows.join('')}</w:tbl>`
  const texts = (...all: string[]) => row(...all.map(text => cell(text)))
  // The first heading row covers 1 + 3 + 2 columns, the same six that the rows below fill one by
  // one. Its empty cell under "Heat No." keeps C, Si and Mn beneath the heading of the
  // composition; without it each name would move one column to the left.
  const document = `<w:p><w:r><w:t>HARTWELL STEEL LIMITED</w:t></w:r></w:p>
    ${table(texts('Certificate No.', '482113', 'Date', '2023-08-13'), texts('Customer PO', 'PO-77120', 'Material', 'ASTM A106 Gr.B'))}
    ${table(
      row(cell('Heat No.'), cell('Chemical composition (%)', 3), cell('Tensile test', 2)),
      texts('', 'C', 'Si', 'Mn', 'Yield (MPa)', 'Tensile (MPa)'),
      texts('7K2107', '0.169', '0.199', '1.38', '371', '526'),
    )}`
  const [certificate] = readMTR(readWord(word({ 'word/document.xml': document })))
  const { manufacturer, certNo, date, poNo, spec, heats } = certificate!
  // The head of the certificate is a table too, with two labels and two values in each row. The
  // grade is expected in its normal form, "A106 Gr B" for the printed "ASTM A106 Gr.B".
  assert.deepEqual(
    [manufacturer, certNo, date, poNo, spec],
    ['HARTWELL STEEL LIMITED', '482113', '2023-08-13', 'PO-77120', 'A106 Gr B'],
  )
  const [heat] = heats
  // 371 MPa gives the 53.8 ksi. The tensile strength is printed in the table but not checked here.
  assert.deepEqual([heat!.heat, heat!.chem, heat!.ys], ['7K2107', { C: 0.169, Si: 0.199, Mn: 1.38 }, 53.8])
})

// Both rows carry the heat K7781, so its number alone cannot tell a result from a requirement; the
// word behind it must. Taking the first row would give a yield of 720 MPa in place of 798, which
// is 115.7 ksi.
test('what the standard asks, beside the number of the heat, is no result', () => {
  const text = `
Heat No.                  C             Mn            Si            S            P
K7781      Specified      0.37-0.49     0.65-1.10     0.15-0.35     0.040 max    0.035 max
K7781      Observed       0.41          0.84          0.26          0.012        0.018
Heat No.                  Yield MPa     Tensile MPa   Elongation %
K7781      Specified      720 min       860 min       16 min
K7781      Observed       798           921           19`
  assert.deepEqual(
    heatsOf(text),
    expected([['K7781', { C: 0.41, Mn: 0.84, Si: 0.26, S: 0.012, P: 0.018 }, 115.7, 133.6, 19]]),
  )
})

// The -10 °C belongs to the column of the impact test alone. Read as the temperature of the whole
// row, it could cause the strengths to be passed over, as the row at 300 °C is in an earlier test.
test('an impact test at some temperature does not make the tensile test a hot one', () => {
  const text = `
Heat No.   Yield MPa   Tensile MPa   A5 %   KV2 -10 °C [J]
614882     332         468           31     88`
  assert.deepEqual(heatsOf(text), expected([['614882', {}, 48.2, 67.9, 31]]))
})

// The second pair of lines names no heat, so its four elements go to the heat above, B4W118. "CB"
// is the older symbol of niobium and is reported as Nb.
test('elements that had no room beside the others', () => {
  const text = `
HEAT       C      MN     P      S
B4W118    .17    .81    .012   .006
           V      CB     AL     N
          .003   .001   .031   .006`
  const chem = { C: 0.17, Mn: 0.81, P: 0.012, S: 0.006, V: 0.003, Nb: 0.001, Al: 0.031, N: 0.006 }
  assert.deepEqual(heatsOf(text), expected([['B4W118', chem]]))
})

// "CHARGE NO." stands below "Schmelze" and is a second heading, not a heat. The units on that same
// line still count: 288 N/mm² becomes 41.8 ksi.
test('headings in one language below those in another', () => {
  const text = `
Erzeugnis     Schmelze      C      Si     Mn     ReH      Rm
DESCRIPTION   CHARGE NO.                         N/mm²    N/mm²
ELBOW 6"      6D1182        0.15   0.22   0.71   288      451`
  assert.deepEqual(heatsOf(text), expected([['6D1182', { C: 0.15, Si: 0.22, Mn: 0.71 }, 41.8, 65.4]]))
})

// In heatHeading the "Heat" behind "Mill" is dropped from the candidates, which leaves "Heat Code"
// although a code normally gives way to a number. The analysis below is listed under KF08, so
// choosing 7F00812 would part the heat from its chemistry.
test('forgings are known by the code of their maker, not by the heat of the bar', () => {
  const text = `
Item Description            Heat Code   Mill Heat
1" 3000# THD 90 Elbow       KF08        7F00812
Heat Code   C     Mn    P      S
KF08        .21   .97   .009   .012`
  assert.deepEqual(heatsOf(text), expected([['KF08', { C: 0.21, Mn: 0.97, P: 0.009, S: 0.012 }]]))
})

// The first column is headed "ELEMENT", so only the second table shows that 4P2207 and 4P2211 are
// heats. The row of factors divides what stands below it: carbon 15 / 1000 = 0.015, silicon 52 /
// 100 = 0.52. The row of maxima must not become a heat.
test('an analysis under "Element" belongs to the heats that a later table names', () => {
  const text = `
ELEMENT     C      Si     Mn     P      S
×           1000   100    100    1000   1000
SPEC. MAX   35     100    200    45     30
4P2207      15     52     118    31     1
4P2211      14     49     121    29     1
HEAT No.    0.2% P.S. MPa   T.S. MPa   EL. %
4P2207      271             562        56
4P2211      265             556        58`
  assert.deepEqual(
    heatsOf(text),
    expected([
      ['4P2207', { C: 0.015, Si: 0.52, Mn: 1.18, P: 0.031, S: 0.001 }, 39.3, 81.5, 56],
      ['4P2211', { C: 0.014, Si: 0.49, Mn: 1.21, P: 0.029, S: 0.001 }, 38.4, 80.6, 58],
    ]),
  )
})

// σs is read as the yield, σb as the tensile strength and δ as the elongation. The 68 under ψ, the
// reduction of area, has no place in the tuple and must not replace the 54.
test('strengths by their Greek letters', () => {
  const text = `
Heat No.   σs (MPa)   σb (MPa)   δ (%)   ψ (%)
D25-0811   248        541        54      68`
  assert.deepEqual(heatsOf(text), expected([['D25-0811', {}, 36, 78.5, 54]]))
})

test('values whose own headings say nothing move none of the others', () => {
  // Builds a line with measured cells, as a page with a layout gives them. Cells are parted by
  // exactly three blanks, and each needs two numbers, its left and right edge; a missing pair
  // leaves the edges undefined.
  const line = (text: string, ...places: number[]) => {
    const cells = text.split('   ').map((s, at) => ({ s, x0: places[2 * at]!, x1: places[2 * at + 1]! }))
    return { text, cells }
  }
  const lines = [
    line(
      'COLADA   C   Mn   P   S   Si   ENSAYO I (PSI)   ENSAYO II (PSI)   % ELONG.   DOBLEZ   ENSAYO III (PSI)',
      ...[35, 64, 79, 84, 100, 110, 128, 133, 156, 161, 181, 187, 206, 263, 283, 351, 370, 413, 427, 455, 475, 555],
    ),
    line(
      '5L1187   0.18   0.72   0.013   0.008   0.05   48,200   68,900   34   OK   1,290',
      ...[37, 61, 75, 89, 98, 112, 122, 139, 150, 167, 178, 191, 223, 245, 306, 328, 387, 395, 436, 447, 506, 524],
    ),
  ]
  // Passing a layout in place of text makes the horizontal places count. The value 0.18 spans 75
  // to 89 around its heading "C" at 79 to 84. The "ENSAYO" columns do not say which strength they
  // hold, so only the analysis is asserted.
  const [certificate] = readMTR({ layout: [{ page: 1, lines }] })
  assert.deepEqual(certificate!.heats[0]!.chem, { C: 0.18, Mn: 0.72, P: 0.013, S: 0.008, Si: 0.05 })
})

// One factor stands for a group of columns and is printed once, near the middle of the group. Thus
// ×100 holds for C, Si and Mn, ×1000 for P and S, and the last ×100 for Cu, Ni and Cr: 111 gives
// 1.11, 12 gives 0.012 and 2 gives 0.02.
test('scales of groups behind the units of the strengths', () => {
  const text = `
CHARGE    Y.P.     T.S.     EL.    C      Si     Mn     P      S      Cu     Ni     Cr
          N/mm²    N/mm²    %             ×100          ×1000                ×100
5K2281    358      532      28     20     22     111    12     3      1      1      2`
  const chem = { C: 0.2, Si: 0.22, Mn: 1.11, P: 0.012, S: 0.003, Cu: 0.01, Ni: 0.01, Cr: 0.02 }
  assert.deepEqual(heatsOf(text), expected([['5K2281', chem, 51.9, 77.2, 28]]))
})

// Limits on what is plausible must leave room for 61.2 nickel and 8.9 molybdenum. The joint column
// "Nb+Ta" is reported under Nb.
test('a nickel alloy has more of its alloys than any steel', () => {
  const text = `
Heat No.   C      Mn     Si     Cr     Mo     Nb+Ta   Ni
NX8812     0.02   0.11   0.14   21.7   8.9    3.55    61.2`
  const chem = { C: 0.02, Mn: 0.11, Si: 0.14, Cr: 21.7, Mo: 8.9, Nb: 3.55, Ni: 61.2 }
  assert.deepEqual(heatsOf(text), expected([['NX8812', chem]]))
})

// Each element heads two columns, and the second line decides which analysis a value joins. This
// reads the heat directly because the tuple has no place for chemProduct.
test('analyses of the heat and of its product side by side', () => {
  const text = `
Heat No.   C %            Mn %           S %
           Ladle  Prod.   Ladle  Prod.   Ladle  Prod.
KB5512     0.14   0.15    1.02   1.03    0.004  0.005`
  const [heat] = readMTR({ text })[0]!.heats
  assert.deepEqual(
    [heat!.chem, heat!.chemProduct],
    [
      { C: 0.14, Mn: 1.02, S: 0.004 },
      { C: 0.15, Mn: 1.03, S: 0.005 },
    ],
  )
})

// The bundle numbers are not heats: each row of strengths belongs to the analysis last printed
// above it. Figures padded with a zero and followed by their unit must still be read, 061200 Psi
// as 61.2 ksi.
test('strengths below the analysis of each heat, by bundle', () => {
  const text = `
Heat No   C      Mn     P      S
C55182    0.200  0.790  0.009  0.004
Bundle No   Yield        Tensile      Eln.2in
M8001182    061200 Psi   074100 Psi   29 %
Heat No   C      Mn     P      S
C55190    0.190  0.780  0.010  0.005
Bundle No   Yield        Tensile      Eln.2in
M8001190    060400 Psi   073300 Psi   30 %`
  assert.deepEqual(
    heatsOf(text),
    expected([
      ['C55182', { C: 0.2, Mn: 0.79, P: 0.009, S: 0.004 }, 61.2, 74.1, 29],
      ['C55190', { C: 0.19, Mn: 0.78, P: 0.01, S: 0.005 }, 60.4, 73.3, 30],
    ]),
  )
})

// The part before the hyphen ties both plates to heat 55187, so no new heats arise. Of several
// tests the first is reported, 411 MPa as 59.6 ksi, and not the 404 of the second plate.
test('plates numbered behind their heat', () => {
  const text = `
Heat       C      Mn     P       S
55187      0.15   1.42   0.010   0.004
Heat-Plate No   ReH MPa   Rm MPa   A5 %
55187-021       411       546      26
55187-022       404       541      27`
  assert.deepEqual(heatsOf(text), expected([['55187', { C: 0.15, Mn: 1.42, P: 0.01, S: 0.004 }, 59.6, 79.2, 26]]))
})

// There is no "No." or colon behind "Heat", so the pattern AT_END in heat-labels.ts is the one
// that fits: it wants the number at the end of the line or before a comma, semicolon or bracket.
// It refuses a bare number of up to four digits, but 5H2207 goes on with a letter.
test('a heat whose number begins with a figure, named above its list', () => {
  const list = 'C   0.20\nMn   0.98\nP   0.010\nYield strength   44.1 ksi\nTensile strength   74.8 ksi'
  assert.deepEqual(
    heatsOf(`Chemical composition %   Heat 5H2207\n${list}`),
    expected([['5H2207', { C: 0.2, Mn: 0.98, P: 0.01 }, 44.1, 74.8]]),
  )
})

test('a second test that fails is told, whether its piece has a number of its own or not', () => {
  const analysis = 'A106 Gr B\nHeat       C      Mn     P\n55187      0.15   1.02   0.010\nHeat No   ReH MPa   Rm MPa'
  // The result is undefined when no certificate or heat was found, so a text that is not read at
  // all fails the checks below instead of passing as a heat without notes.
  const notesOf = (...tests: string[]) => readMTR({ text: [analysis, ...tests].join('\n') })[0]?.heats[0]?.notes
  // The first test passes with 310 MPa, so the note must come from the second: 230 / 6.895 = 33.4
  // ksi. The same failure counts when the heat is repeated without a piece number, and 240 MPa
  // there gives no note.
  assert.match(notesOf('55187-1   310       480', '55187-2   230       470')!.join(), /too weak for .*33\.4 ksi/)
  assert.equal(notesOf('55187     310       480', '55187     230       470')?.length, 1)
  assert.deepEqual(notesOf('55187     310       480', '55187     240       470'), [])
})

// Both texts describe the same heat, so one expectation serves for both. The limits come before
// the results in one and after them in the other, decimals have commas, and "Corrida" first heads
// the heats and then names the row of results. The 42 is a count of pieces.
test('a French and a Portuguese certificate of one heat', () => {
  const texts = [
    `N° de coulée: 2218827
Élément   C       Mn          P        S
Exigé     ≤0,35   0,60-1,05   ≤0,035   ≤0,040
Obtenu    0,20    0,94        0,012    0,009
Essai     Re (MPa)   Rm (MPa)   A (%)
Exigé     ≥250       ≥485       ≥22
Obtenu    312        528        29`,
    `Peças   Corrida
42      2218827
                 C      Mn     P       S
Corrida          0,20   0,94   0,012   0,009
Especif. máx.    0,30   1,06   0,035   0,035
                 LE (MPa)   LR (MPa)   Along. (%)
Resultado        312        528        29
Especif. mín.    240        415        22`,
  ]
  const heat: Heat = ['2218827', { C: 0.2, Mn: 0.94, P: 0.012, S: 0.009 }, 45.3, 76.6, 29]
  for (const text of texts) assert.deepEqual(heatsOf(text), expected([heat]), text)
})

// Here each heat is a column. In heats-across.ts headsHeats accepts the first line because every
// value is a heat or begins a limit, and heatsAcross then gives each heat its own lines. "Min" and
// "Max" must yield neither a heat nor a value: 0,35 is not the carbon of G55190.
test('heats side by side, with the limits beside them', () => {
  const text = `
Colata / Heat               G55182   G55190   Min    Max
C %                         0,19     0,20     -      0,35
Mn %                        0,93     0,95     0,60   1,05
P %                         0,011    0,012    -      0,035
Snervamento / Yield MPa     294      301      250    -`
  assert.deepEqual(
    heatsOf(text),
    expected([
      ['G55182', { C: 0.19, Mn: 0.93, P: 0.011 }, 42.6],
      ['G55190', { C: 0.2, Mn: 0.95, P: 0.012 }, 43.7],
    ]),
  )
})

// The second table knows only test numbers, so the strengths take two steps: 231 MPa belongs to
// test 4411, and the list of items gives 4411 to heat R88127.
test('strengths told by the number of their test, which a French list of items gives for each heat', () => {
  const text = `
Poste   Désignation          Coulée   Essai
1       Bride WN 2" 150 RF   R88127   4411
2       Bride WN 3" 150 RF   R88131   4412
Essai   T°C   Rp0,2 (MPa)   Rm (MPa)   A %
4411    20    231           532        57
4412    20    237           539        56`
  assert.deepEqual(
    heatsOf(text),
    expected([
      ['R88127', {}, 33.5, 77.2, 57],
      ['R88131', {}, 34.4, 78.2, 56],
    ]),
  )
})

test('a heat with a blank in its number, and words that are no elements', () => {
  const text = `
Tavba     Mez kluzu Re [MPa]   Pevnost v tahu Rm [MPa]   Tažnost A [%]
E 44187   296                  428                       33`
  // The blank belongs to the number and is kept, so the heat is neither "E" nor "44187".
  assert.deepEqual(heatsOf(text), expected([['E 44187', {}, 42.9, 62.1, 33]]))
  // A heat named only in running text is still reported, with an empty analysis. The comma ends
  // its number, and the standards EN 1092-1 and EN 10204 are not taken for heats.
  assert.deepEqual(heatsOf('4 Stück Flansche, Schmelze 818827, EN 1092-1\nEN 10204'), expected([['818827', {}]]))
})

// Both pages carry the same certificate number, yet each code governs only the tables below it.
// The two pages differ in carbon and yield, so values that slip from one heat to the other show
// up.
test('two pages of one certificate, each with the code of a heat above its tables', () => {
  const page = (code: string, carbon: string, ys: number) => `MTR NO. 44032   DATE 01/09/2025
HEAT CODE   ${code}
CHEMISTRY
C      MN     P      S
${carbon}    .95    .011   .012
YIELD PSI   TENSILE PSI   ELONG %
${ys}       74900         32`
  assert.deepEqual(
    heatsOf(`${page('EF11', '.20', 45100)}\n${page('EF29', '.21', 46000)}`),
    expected([
      ['EF11', { C: 0.2, Mn: 0.95, P: 0.011, S: 0.012 }, 45.1, 74.9, 32],
      ['EF29', { C: 0.21, Mn: 0.95, P: 0.011, S: 0.012 }, 46, 74.9, 32],
    ]),
  )
})

test('the proof load of a nut is no yield strength', () => {
  const text = `
Heat No.   C      Mn     P       Proof load lbf   Hardness HRC
N55182     .44    .72    .009    80,850           28`
  assert.deepEqual(heatsOf(text), expected([['N55182', { C: 0.44, Mn: 0.72, P: 0.009 }]]))
})
