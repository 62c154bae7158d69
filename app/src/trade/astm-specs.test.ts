/*
 * Runs texts as they stand in material lists through specsIn and compares the whole array, so
 * order, spelling and the absence of repeats are all checked. The first table holds what must be
 * found, the second what must be left out; the text itself is the assertion message, so a failure
 * names its row.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { specsIn } from './astm-specs.ts'

test('material specifications in one form, however they are written', () => {
  // "A516-70" first passes for an edition year; the grade is then found by trying again from the
  // number itself.
  const cases: [string, string[]][] = [
    ['SA-106 GR.B and ASTM A312 TP 316L; SA106 Grade B', ['A106 Gr B', 'A312 TP316L']],
    ['ASTM A106/A106M-19a GR.B', ['A106 Gr B']],
    ['ASTM A106 / ASME SA106 GR B', ['A106 Gr B']],
    ['A53 Type E, Gr B', ['A53 Gr B']],
    ['A312 GR TP316, A312 TYPE 304/304L', ['A312 TP316', 'A312 TP304/304L']],
    ['A234 GR WPB  A105N', ['A234 WPB', 'A105N']],
    ['A335 P11, A335-P91 and SA-335 GR P22', ['A335 P11', 'A335 P91', 'A335 P22']],
    ['A182 F11; A234 WP22; A516-70; A333-6', ['A182 F11', 'A234 WP22', 'A516 Gr 70', 'A333 Gr 6']],
    ['ASTM A106/A53 GR.B, A36/A572-50', ['A106 Gr B', 'A53 Gr B', 'A36', 'A572 Gr 50']],
    ['A403 WP316/316L-S, A217 CA15', ['A403 WP316/316L', 'A217 Gr CA15']],
    ['ASTM A516-17 GR 70, A106-19', ['A516 Gr 70', 'A106']],
  ]
  for (const [text, specs] of cases) assert.deepEqual(specsIn(text), specs, text)
})

test('ratings, measures, line numbers and test standards are no materials', () => {
  // "A106 C 0.18" keeps A106 but drops C, because a decimal follows it.
  const cases: [string, string[]][] = [
    ['FLANGE A105 CL 150', ['A105']],
    ['A105 TYPE OF FACING: RF', ['A105']],
    ['a 150 lb flange on A 45 DEG bevel, A 10', []],
    ['3"-A-1001-B2', []],
    ['Heat A24B7', []],
    ['PIPE A333 6 IN, ELBOW A106 8" SCH 40, A106 C 0.18', ['A333', 'A106']],
    ['Tested to ASTM A370, pickled to A380, in A 2021', []],
  ]
  for (const [text, specs] of cases) assert.deepEqual(specsIn(text), specs, text)
})
