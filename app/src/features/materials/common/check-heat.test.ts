/*
 * Checks how a heat's chemistry and strength are judged against the limits of its steel. The first
 * test covers `specificationOf`, which turns a certificate's wording into a key; the others hand
 * such wording to `checkHeat` and compare the issues it reports. Values go in as text, as they are
 * printed or typed, so units, decimal commas and "<" signs are part of what is tested.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { specificationOf } from '../../../trade/material-limits.ts'
import { checkHeat } from './check-heat.ts'

test('the specification is known however a certificate writes it', () => {
  // Pairs of wording and expected key; `undefined` means that no specification may be found. Where
  // two steels are named, as in "A106 Gr B / API 5L X52", the first one counts.
  const written: [string, string | undefined][] = [
    ['ASTM A106 Gr. B', 'A106-B'],
    ['A106 Gr C', 'A106-C'],
    ['A312 TP304L/316L', 'A312-304L'],
    ['TP304H', 'A312-304'],
    ['A403 WP316L', 'A312-316L'],
    // Flanges are of Class 2.
    ['A182 F11', 'A182-F11 Cl 2'],
    ['SA-234 GR WP11 CLASS 1', 'A234-WP11 Cl 1'],
    ['A213 T91', 'A335-P91'],
    ['SA-350 LF2 CL.1', 'A350-LF2'],
    ['A333-6', 'A333-6'],
    ['SA-516 GR 70N', 'A516-70'],
    ['A234 WPB', 'A234-WPB'],
    ['A105N', 'A105'],
    ['API 5L X52 PSL2', '5L-X52'],
    ['API 5L Gr B', '5L-B'],
    ['5L GR.B', '5L-B'],
    ['API5LX52', '5L-X52'],
    ['A234-WPB-S', 'A234-WPB'],
    ['SS 316L', 'A312-316L'],
    ['A106 Gr B / API 5L X52', 'A106-B'],
    ['A790/A790M UNS S31803/S32205', 'A790-S31803'],
    ['ASTM A815 UNS S32205 WP-S', 'A790-S32205'],
    ['A182 F60', 'A790-S32205'],
    ['A694 F60', undefined],
    ['A516 Gr 70 clad with S31803', 'A516-70'],
    ['SA-790 (UNS S32750)', 'A790-S32750'],
    ['A479 S32750', 'A182-F53'],
    ['A182 F55', 'A790-S32760'],
    ['Inconel', undefined],
    ['', undefined],
  ]
  for (const [text, key] of written) assert.equal(specificationOf(text)?.key, key, text)
})

test('good steel passes and bad steel does not, each by its own specification', () => {
  // `wrong` lists each value and the limit it broke; empty means a pass. Limits can depend on
  // other values: A106 Gr B allows 1.06% Mn when carbon is not given, but 1.18% at 0.28% C, which
  // is 0.06 more for each 0.01 below 0.3. For X60M, Pcm is 0.08 + (1.6 + 1.9) / 20 = 0.255.
  const heats: [spec: string, chem: Record<string, string>, ys: string, ts: string, wrong: string][] = [
    // The commonest pipe of all: little carbon, more manganese.
    ['SA-106 Gr B', { C: '0.18', Mn: '1.20' }, '45', '72', ''],
    ['SA-106 Gr B', { C: '0.28', Mn: '1.20' }, '45', '72', 'Mn 1.2% … 1.18%'],
    ['A106 Gr B', { Mn: '1.20' }, '', '', 'Mn 1.2% … 1.06%'],
    ['A105N', { C: '0.19', Mn: '1.66' }, '40', '74', 'Mn 1.66% … 1.65%'],
    ['A333 Gr 6', { C: '0.18', Mn: '1.36', P: '0.03' }, '', '', 'Mn 1.36% … 1.35%, P 0.03% … 0.025%'],
    ['A182 F11 Cl 2', { C: '0.17', P: '0.03' }, '41', '71', ''],
    ['A106 Gr B', {}, '240', '415', ''],
    ['A106 Gr B', {}, '239', '60', 'Yield 34.7 ksi … 34.8 ksi'],
    ['A106 Gr B', {}, '34.8', '60', 'Yield 34.8 ksi … 35 ksi'],
    ['A182 F11', {}, '32', '62', 'Yield 32 ksi … 40 ksi, Tensile 62 ksi … 70 ksi'],
    ['A234 WP11 CL1', { C: '0.08' }, '32', '62', ''],
    ['A335 P91', { V: '0.01', Nb: '0.07' }, '', '', 'V 0.01% … 0.18%'],
    ['A182 F316/F316L', { C: '0.032', Ni: '14.5' }, '', '', 'C 0.032% … 0.03%'],
    ['A790 S32205', { C: '0.018', Cr: '22.4', Ni: '5.7', Mo: '3.1' }, '520', '655', ''],
    ['A790 S32750', { Cr: '22.4', Ni: '6.9' }, '560', '790', 'Cr 22.4% … 24%, Tensile 114.6 ksi … 116 ksi'],
    ['API 5L X60M PSL2', { C: '0.08', Mn: '1.55' }, '81', '90', ''],
    ['API 5L X60M PSL2', { C: '0.08', Mn: '1.6', Cr: '1.9' }, '', '', 'Carbon equivalent (Pcm) 0.255 … 0.25'],
    ['API 5L PSL2 X52N', { C: '0.23', Mn: '1.1' }, '78', '', 'Yield 78 ksi … 76.9 ksi'],
    ['X52 PSL1', { C: '0.27', Mn: '1.2', S: '0.025' }, '80', '90', ''],
  ]
  for (const [spec, chem, ys, ts, wrong] of heats) {
    const { issues, specName } = checkHeat({ spec, chem, ys, ts })
    // Shortens "Mn 1.2% is above the … maximum of 1.18%" to "Mn 1.2% … 1.18%", so the table does
    // not pin the direction or the name; the last test does.
    const said = issues.map(issue => issue.replace(/ is (?:above|below) the .* of /, ' … ')).join(', ')
    assert.equal(said, wrong, `${spec} as ${specName}`)
  }
})

test('what a certificate prints in MPa is judged by the metric limit, until somebody types another value', () => {
  const issues = (ys: string, mpa?: number) => checkHeat({ spec: 'A106 Gr B', ys, mpa: { ys: mpa } }).issues.length
  // 240 MPa passes although its 34.8 ksi is under 35, and 239 fails. Without the MPa value 34.8 is
  // judged in ksi and fails; so does 34.9, which no longer matches the 240 beside it.
  assert.deepEqual([issues('34.8', 240), issues('34.7', 239), issues('34.8'), issues('34.9', 240)], [0, 1, 1, 1])
})

test('values out of their limits are told with the limit', () => {
  const issues = (spec: string, chem: Record<string, string>, ys = '', ts = '') =>
    checkHeat({ spec, chem, ys, ts }).issues
  // The comma in "0,95" is read as a decimal point, and a tensile strength of 415 is taken as MPa,
  // so neither is reported.
  assert.deepEqual(issues('A106 Gr B', { C: '0.32', Mn: '0,95' }, '30', '415'), [
    'C 0.32% is above the ASTM A106 Gr B pipe maximum of 0.3%',
    'Yield 30 ksi is below the ASTM A106 Gr B pipe minimum of 35 ksi',
  ])
  // Carbon exactly at its maximum passes, and "<0.005" raises no issue.
  assert.deepEqual(issues('A106 Gr B', { C: '0.30', S: '<0.005' }, '34.8'), [
    'Yield 34.8 ksi is below the ASTM A106 Gr B pipe minimum of 35 ksi',
  ])
  // Neither element is reported by itself; together they give 0.20 + 1.40 / 6 = 0.433.
  assert.deepEqual(issues('API 5L X52', { C: '0.20', Mn: '1.40' }), [
    'Carbon equivalent (IIW) 0.433 is above the API 5L X52 PSL2 maximum of 0.43',
  ])
  // `checked: 0` tells a heat that could not be judged from one that passed, as both have no
  // issues.
  assert.deepEqual(checkHeat({ spec: 'unknown', chem: { C: '9' } }), { spec: '', specName: '', issues: [], checked: 0 })
})
