/*
 * Feeds short texts to readList as one certificate: each text is cut at its line ends, every line
 * becomes a table line, and the results are compared exactly. One test looks at the analysis and
 * its scale, the other at strengths in ksi and the elongation in per cent.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { readList } from './lists.ts'
import { tableLine } from './row-places.ts'

const read = (text: string, ocr = false) =>
  readList(
    text.split('\n').map(line => tableLine({ text: line })),
    { ocr },
  )

test('an analysis printed as a list', () => {
  // The last two cases hold too few elements: two are no analysis, and MN in capitals alone on its
  // line does not count, which leaves only C and P.
  const cases: [string, object][] = [
    ['C 0.021\nMn: 0.87 %\nP = 0,010\nCb <0.005', { C: 0.021, Mn: 0.87, P: 0.01, Nb: 0.005 }],
    ['C .19  Mn .87  P .010  S .004', { C: 0.19, Mn: 0.87, P: 0.01, S: 0.004 }],
    ['C 0.03\nMn 1.5\nCr 18\nPlate 150 x 100', { C: 0.03, Mn: 1.5, Cr: 18 }],
    ['Values x 100\nC 3\nMn 150\nCr 18', { C: 0.03, Mn: 1.5, Cr: 0.18 }],
    ['Max: C .30  Mn 1.06  P .035\nC .19  Mn .87  P .010', { C: 0.19, Mn: 0.87, P: 0.01 }],
    ['C 0.021\nMn 0.87', {}],
    ['C 0.021\nMN 0.87\nP 0.010', {}],
  ]
  for (const [text, chem] of cases) assert.deepEqual(read(text).chem, chem, text)
  assert.deepEqual(read('C 18\nMn 0.87\nP 0.010', true).notes, ['C read as 18 on the scan, taken as 0.18'])
  assert.deepEqual(read('C 18\nMn 87\nCr 5').chem, {}, 'whole numbers without a scale')
})

test('strengths printed as a list', () => {
  const cases: [string, number?, number?, number?][] = [
    ['YS 52 ksi   TS 79 ksi   Elong 31 %', 52, 79, 31],
    ['Yield 0.2% 52 ksi   Tensile 79 ksi', 52, 79],
    ['Yield strength (MPa): 355   Tensile strength (MPa): 510', 51.5, 74],
    ['Yield strength Rp0.2 (MPa)   355\nTensile strength   86,200 psi', 51.5, 86.2],
    ['Zugfestigkeit 510 N/mm²\nStreckgrenze 355 N/mm²\nDehnung 31,5 %', 51.5, 74, 31.5],
    ['Required yield strength 35 ksi\nYield strength (min. 35 ksi) 52 ksi', 52],
    ['Yield 52 / yield point', 52],
    ['Elongation in 2 in   31 %', undefined, undefined, 31],
    ['Yield to clause 5.2'],
    ['Y.S.: 305 MPa   T.S.: 468 MPa   EL.: 34%   HB: 138', 44.2, 67.9, 34],
    ['Tensile test at 23 °C, specimen 12.7 mm'],
  ]
  // A case may stop early: the values it leaves out are undefined, so "Yield to clause 5.2"
  // demands that no strength and no elongation be found.
  for (const [text, ...expected] of cases) {
    const { ys, ts, elong } = read(text)
    assert.deepEqual([ys?.ksi, ts?.ksi, elong], [expected[0], expected[1], expected[2]], text)
  }
})
