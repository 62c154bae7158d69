/*
 * Runs isOtherAlloy over pairs of found and specified names, first those that must pass as
 * compatible and then those that must be told apart; the order within a pair matters.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { isOtherAlloy } from './alloys.ts'

test('one alloy has many names, and only another one is told', () => {
  const same = [
    ['SS-316', 'A312 TP316L'],
    ['1.4404', '316L'],
    ['ER308L', '304L'],
    ['1-1/4Cr-1/2Mo', 'A335 P11'],
    ['13CrMo4-5', '1.7335'],
    ['2205', 'Duplex 2205 (S31803)'],
    ['316L', 'A106 Gr B / A312 TP316L'],
    // Richer than asked for, a filler between two steels, and what nobody knows.
    ...[
      ['316L', '304L'],
      ['309L', '304L'],
      ['Inconel 625', 'Alloy 825'],
      ['confirmed', '316L'],
      ['304L', ''],
    ],
  ]
  for (const [found, specified] of same) assert.equal(isOtherAlloy(found, specified), false, `${found}, ${specified}`)
  // Here 304L found for 316L is told, while the reverse pair above is accepted because 316 may
  // stand for 304.
  const others = [
    ['304L', '316L'],
    ['1.4301', '1.4404'],
    ['304', 'A312 TP321'],
    ['Carbon steel', 'A335 P5'],
    ['2.25Cr-1Mo', 'A335 P11'],
    ['304', 'S31803'],
  ]
  for (const [found, specified] of others) assert.equal(isOtherAlloy(found, specified), true, `${found}, ${specified}`)
})
