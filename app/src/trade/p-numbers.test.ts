/*
 * Holds three readings of the same notation against each other. pNosOfMetals gives the entries of
 * a procedure's list, pairOf the two sides of one weld, and pNosInField the text that a register
 * keeps. They share the clean-up of P-No words and groups, but treat group 1.2 and steel names
 * differently.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { pairOf, pNosInField, pNosOfMetals } from './p-numbers.ts'

test('a WPS register names P-Numbers, metals or their groups; what cannot be read limits nothing', () => {
  // A slash within one string is a pair, separate strings are separate entries: "1, 5A to 4" gives
  // 1 and 5A/4.
  const cases: [written: string, pNos: string[]][] = [
    ['1, 5A to 4', ['1', '5A/4']],
    ['P-No. 1 Gr. 1 to P-No. 8 Gr. 1', ['1/8']],
    ['P-No 1 Group 2 & P4', ['1', '4']],
    // Group numbers are no P-Numbers.
    ['P-No. 1 Group No. 1', ['1']],
    ['P-No. 1 Gr. 1/2', ['1']],
    ['P-No. 8, Gr. 1', ['8']],
    ['P1 - P1', ['1', '1']],
    ['P1+P8', ['1', '8']],
    ['P-Nos. 1 Gr. 1 and 2, 8 Gr. 1', ['1', '8']],
    ['1 (Gr. 1, 2, 3)', ['1']],
    ['P-No. 1 Gr. 1, 8 Gr. 1', ['1', '8']],
    ['A36 to A572 Gr 50', ['1/1']],
    ['API 5L X52, A106 Gr B', ['1', '1']],
    ['Carbon steel', ['1']],
    // Groups of ISO 15608: 1.2 has 16Mo3, too.
    ['1.1, 1.2', ['1', '1', '3']],
    ['5.1', ['4']],
    ['1.1 / 8.1', ['1/8']],
  ]
  for (const [written, pNos] of cases) assert.deepEqual(pNosOfMetals(written), pNos, written)
  for (const unread of ['', 'All', '3.1', 'D1.1 Group II', 'A709 Gr 50', 'SMYS over 42 and under 65 ksi'])
    assert.deepEqual(pNosOfMetals(unread), [], unread)
})

test('a weld joins two metals, in whatever way its log writes them', () => {
  // A single entry stands for both sides. The key 1.2 becomes the text "1.2" and gives 1/1, for
  // pairOf does not add the P-No 3 that pNosOfMetals adds.
  const cases = { 8: '8/8', '1+8': '1/8', 'P1 to P8': '1/8', '1-1': '1/1', 1.2: '1/1' }
  for (const [written, pair] of Object.entries(cases)) assert.equal(pairOf(written).join('/'), pair, written)
})

test('a register that is imported keeps P-Numbers without their groups, and steels by their names', () => {
  const cells: [written: string, kept: string][] = [
    ['P-No. 8 Gr. 1', '8'],
    ['P-1', '1'],
    ['P-No. 1 Gr. 1 to P-No. 8 Gr. 1', '1/8'],
    ['P1-P8', '1, 8'],
    ['P1 to P1 (clad N06625)', '1'],
    ['1.1; 1.2', '1.1; 1.2'],
    ['1.1; 8.1', '1, 8'],
    ['8.1', '8'],
    ['3.1', '3.1'],
    ['A36 to A572 Gr 50', 'A36 to A572 Gr 50'],
  ]
  for (const [written, kept] of cells) assert.equal(pNosInField(written), kept, written)
})
