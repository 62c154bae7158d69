/*
 * Pins down how typed text becomes the stored fields of a weld, and when a missing unit is pointed
 * out. Most cases stand in tables of input and expected result, run by one loop per test. Nearly
 * every loop passes the input as the assertion message, so a failing row names itself. The
 * functions are called directly with plain values, and no state passes from one case to another,
 * so rows can be added in any order.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import type { SizeUnit } from '../../../trade/pipe-sizes.ts'
import {
  limitDoubt,
  lineClassFromRef,
  MOST_OF_WELDER,
  pNoFor,
  sizeFields,
  thicknessTyped,
  withoutUnit,
} from './weld-entry.ts'

test('a typed size becomes a standard NPS, or an outside diameter when it is none', () => {
  // The unit is the one picked beside the field, and a unit in the text overrules it: 2" under
  // odmm is still NPS 2. At most one of the two results is filled. 53x1.5 is read as a tube, 53 /
  // 25.4 = 2.0866, whereas 18 and 1.5 are both pipe sizes and stay as typed.
  const cases: [typed: string, unit: SizeUnit, size: string, od: string][] = [
    ['2', 'nps', '2', ''],
    ['1 1/2" ', 'nps', '1 1/2', ''],
    ['60.3 mm', 'nps', '2', ''],
    ['DN 50', 'nps', '2', ''],
    ['50 NB', 'nps', '2', ''],
    ['2" NB', 'nps', '2', ''],
    ['NPS 2', 'nps', '2', ''],
    ['150X50NPD', 'nps', '6x2', ''],
    ['2.5 OD', 'nps', '', '2.5'],
    ['2.375', 'od', '2', ''],
    ['2.5', 'od', '', '2.5'],
    ['60.3', 'odmm', '2', ''],
    ['6 x 4 NPS', 'od', '6 x 4', ''],
    ['two', 'od', 'two', ''],
    ['HEB 200', 'odmm', 'HEB 200', ''],
    ['120"', 'nps', '', '120'],
    ['96 in', 'odmm', '', '96'],
    ['  ', 'nps', '', ''],
    ['60,3', 'nps', '2', ''],
    ['33,7', 'nps', '1', ''],
    ['10.75', 'nps', '10.75', ''],
    ['88,9 x 7,62', 'nps', '3', ''],
    ['12 x 1,5 mm', 'nps', '', '0.4724'],
    ['6x1', 'nps', '6x1', ''],
    ['DN 100 x 80', 'nps', '4x3', ''],
    ['DN 100/50', 'nps', '4x2', ''],
    ['88,9/60,3', 'nps', '3x2', ''],
    ['DN 80 / 88,9', 'nps', '3', ''],
    ['PN16 DN50', 'nps', '2', ''],
    ['OD 48.3', 'nps', '1-1/2', ''],
    ['OD 2.5', 'nps', '', '2.5'],
    ['da 110 x 10', 'nps', '', '4.3307'],
    ['53x1.5 DIN 11850', 'nps', '', '2.0866'],
    ['1.1/2', 'nps', '1.1/2', ''],
    ['114,3 x 88,9 mm', 'odmm', '4x3', ''],
    ['114.3 x 88.9', 'nps', '4x3', ''],
    ['4" x 3"', 'od', '4 x 3', ''],
    ['Ø 60.3', 'nps', '2', ''],
    ['159x6', 'nps', '', '6.2598'],
    ['29 x 1,5', 'nps', '', '1.1417'],
    ['19x1.5', 'nps', '', '0.748'],
    ['12.7x1.65', 'nps', '', '0.5'],
    ['DN 25 (29x1,5)', 'nps', '', '1.1417'],
    ['104 x 2 / 53 x 1,5', 'nps', '', '4.0945'],
    ['18x1.5', 'nps', '18x1.5', ''],
    ['24x0.688', 'nps', '24x0.688', ''],
    ['8" x 1,5"', 'nps', '8 x 1,5', ''],
    ['76,1', 'nps', '', '2.9961'],
    ['18.625', 'nps', '18.625', ''],
    ['20.25', 'nps', '20.25', ''],
    ['80x50', 'nps', '80x50', ''],
    ['4 in. sch 40', 'nps', '4', ''],
    ['2"', 'odmm', '2', ''],
    ['2.375"', 'odmm', '2', ''],
  ]
  for (const [typed, unit, size, od] of cases)
    assert.deepEqual(sizeFields(typed, unit), { size, od }, `${typed} (${unit})`)
})

test('a schedule becomes its nominal wall, and stays as typed where there is none', () => {
  // A schedule needs a size that has such a wall, else the text is kept. 8x6 takes the wall of its
  // first end. Millimetres need no size: 6.02 / 25.4 gives 0.237.
  const cases: [thickness: string, size: string, stored: string][] = [
    ['sch 80', '2', '0.218'],
    ['XS', '2', '0.218'],
    ['XXS', '4', '0.674'],
    ['std', '8x6', '0.322'],
    ['sch 80', '', 'sch 80'],
    ['sch 80', '5', 'sch 80'],
    ['0.3', '2', '0.3'],
    ['40S', '4', '0.237'],
    ['XXH', '4', '0.674'],
    ['6.02 mm', '4', '0.237'],
    ['6,02mm', '', '0.237'],
  ]
  for (const [thickness, size, stored] of cases)
    assert.equal(thicknessTyped(thickness, size), stored, `${thickness} on ${size}`)
})

test('a metric size or wall without its unit is told, where no pipe has it in inches', () => {
  // A wall is told once it reaches half the outside diameter: 7.62 is far above 1.75 on NPS 3, but
  // 2.344 is well below 12 on NPS 24. The size is judged first, so 80 with 5,6 names the size.
  // Without a size there is no diameter to compare with.
  const cases: [size: string, thk: string, told: string | undefined][] = [
    ['3', '7,62', 'thk'],
    ['1/2', '2.77', 'thk'],
    ['24', '2.344', undefined],
    ['8', 'sch 40', undefined],
    ['100', '', 'size'],
    ['88,9', '', 'size'],
    ['25', '0.2', 'size'],
    ['80', '5,6', 'size'],
    ['57', '3', 'size'],
    ['36', '', undefined],
    ['', '7,62', undefined],
    ['UB 305x165x40', '0.5', undefined],
  ]
  // Only the field is compared, so the wording of the advice can change freely.
  for (const [size, thk, told] of cases) assert.equal(withoutUnit({ size, thk })?.[0], told, `${size} ${thk}`)
  // As a pipe, 1/4 has an outside diameter of 0.54, and a wall of 0.5 would be told.
  assert.equal(withoutUnit({ size: '1/4', thk: '0.5', jointType: 'Fillet' }), undefined, 'the leg of a fillet on plate')
})

test('a limit that holds back no weld lacks its unit', () => {
  assert.match(limitDoubt('3-12,6'), /^3-12,6 inches thick/)
  // The same kind of range is judged by the lower bound for welders: 8 is not above the default of
  // 8, but it is above 2.
  assert.match(limitDoubt('3-8', MOST_OF_WELDER), /^3-8 inches thick/)
  // Some of these exceed 2 inches, yet a written unit settles the matter whatever the number.
  for (const limit of ['≥ 5 mm', '60 mm', '2.5 in', '3"']) assert.equal(limitDoubt(limit, MOST_OF_WELDER), '', limit)
  assert.equal(limitDoubt('16'), '16 inches thick? Write millimetres as "16 mm"')
  // The bare 8 marks the edge: only a number above the bound is doubted.
  for (const limit of ['16 mm', '0,75', '8', 'Unlimited', '', undefined]) assert.equal(limitDoubt(limit), '', limit)
})

test('a line class is found in a drawing number only as a whole part of it', () => {
  // Only the settings are given, as nothing else of the project is read. The blank row must be
  // passed over, and a1 comes back as A1 because names are compared and returned in the form of
  // `nameKey`.
  const project = { settings: { lineClasses: [{ lineClass: '' }, { lineClass: 'a1' }] } } as Parameters<
    typeof lineClassFromRef
  >[0]
  assert.equal(lineClassFromRef(project, '8-CW-2210-A1'), 'A1')
  assert.equal(lineClassFromRef(project, '8-CW-2210-A10'), '')
})

test('the P-Number goes with the material, until somebody enters another', () => {
  // Materials for which no P-Number is known give an empty text and not a guess.
  const metals: [material: string, pNo: string][] = [
    ['A106-B', '1'],
    ['SA-106 GR.B', '1'],
    ['A234 WPB', '1'],
    ['CS', '1'],
    ['A335-P11', '4'],
    ['A335P22', '5A'],
    ['A234 WP5', '5B'],
    ['A335 P91', '15E'],
    ['P265GH', '1'],
    ['S355J2H', '1'],
    ['1.0425', '1'],
    ['16Mo3', '3'],
    ['13CrMo4-5', '4'],
    ['15HM', '4'],
    ['St 35.8 I', '1'],
    ['10CrMo9-10', '5A'],
    ['X10CrMoVNb9-1', '15E'],
    ['1.4404', '8'],
    ['1.4539', '45'],
    ['1.4410', '10H'],
    ['X2CrNiMo17-12-2', '8'],
    ['1.4462', '10H'],
    ['A312 TP304L', '8'],
    ['A182 F316', '8'],
    ['A182 F6a', '6'],
    ['A335 P1', '3'],
    ['A106 B, P1', '1'],
    ['A790 S31803', '10H'],
    ['A182 F55', '10H'],
    ['A333 Gr.6', '1'],
    ['A333 GR.3', '9B'],
    ['A420 WPL8', '11A'],
    ['A312 TP904L', '45'],
    ['A992', '1'],
    ['SA-516 Gr. 70', '1'],
    ['SA-210 A1', '1'],
    ['SA-209 T1a', '3'],
    ['SA-387 Gr 11 Cl 2', '4'],
    ['SA-213 T22', '5A'],
    ['SA387-91-2', '15E'],
    ['SA-387 Gr 2', '3'],
    ['SA-240 304L', '8'],
    ['A709 Gr 36', ''],
    ['Inconel', ''],
  ]
  for (const [material, pNo] of metals) assert.equal(pNoFor(material, {}), pNo, material)
  // The old 1 is just what A106-B gives, so it counts as derived and follows the new material.
  assert.equal(pNoFor('A335-P11', { material: 'A106-B', pNo: '1' }), '4')
  // 4/8 is not what the old material gives, so it was entered by hand and is kept.
  assert.equal(pNoFor('A335-P11', { material: 'A335-P11', pNo: '4/8' }), '4/8')
})
