/*
 * Numbers small packages built in memory and checks the rows that come out. The cases cover what
 * uses up a number, how templates are filled, and where a row takes a value that its joint does
 * not give. Settings and sheets are passed in only where a case needs them, and the project helper
 * supplies the rest.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { drawing, joint, project } from '../testing/weld-map-project.ts'
import { numbered } from './weld-numbers.ts'

// The deleted joint and the excluded sheet use up no number. An override does: T-7 stands in the
// place of W-002, so the next weld is W-003.
test('numbers run on across the sheets, and client numbers begin again on each', () => {
  const rows = numbered(
    project([
      drawing('ISO-1', [joint('a'), joint('b', { deleted: true }), joint('c', { weldNoOverride: 'T-7' }), joint('d')]),
      drawing('ISO-2', [joint('e')], { excluded: true }),
      drawing('ISO-3', [joint('f'), joint('g', { clientIdOverride: 'own' })]),
    ]),
  )
  assert.deepEqual(
    rows.map(({ id, weldNo, clientId, label2 }) => [id, weldNo, clientId, label2]),
    [
      ['a', 'W-001', 'ISO-1-01', 'J-01'],
      ['c', 'T-7', 'ISO-1-02', 'J-02'],
      ['d', 'W-003', 'ISO-1-03', 'J-03'],
      ['f', 'W-004', 'ISO-3-01', 'J-01'],
      ['g', 'W-005', 'own', 'J-02'],
    ],
  )
})

test('templates take the short drawing number and the sheet, and keep tokens that nobody knows', () => {
  // Stripping "PRJ-" leaves 9 and 8. The first sheet has its own number, 7, which goes before its
  // label; the second takes the 2 from "2 of 4". {n3} begins again on each sheet while {seq} runs
  // on to 2.
  const settings = { clientTemplate: '{short}/{sheet}/{n3}{nobody}', shortStrip: 'PRJ-', mapLine2: '{client} {seq}' }
  const [typed, read] = numbered(
    project(
      [
        drawing('PRJ-9', [joint('a')], { sheetNo: '7', sheetLabel: '2 of 4' }),
        drawing('PRJ-8', [joint('b')], { sheetLabel: '2 of 4' }),
      ],
      settings,
    ),
  )
  assert.equal(typed!.clientId, '9/7/001{nobody}')
  assert.equal(read!.label2, '8/2/001{nobody} 2')
})

test('a branch is on the line of its sheet, unless that names several', () => {
  // Size 1 has no entry of its own in either case, so the line can only come from the other
  // entries.
  const lineOfBranch = (lineBySize: Record<string, string>) =>
    numbered(project([drawing('ISO-1', [joint('a', { size: 1 })], { lineBySize })]))[0]!.line
  assert.deepEqual([lineOfBranch({ 6: '6"-A' }), lineOfBranch({ 6: '6"-A', 2: '2"-B' })], ['6"-A', ''])
})

test('a row says what somebody has to look at, and takes what a joint does not name from its sheet and project', () => {
  const sheet = drawing(
    'ISO-1',
    [
      joint('a', { kind: 'FFW', hold: true, holdNote: 'support', tieIn: 'ISO-2', notes: 'steep', status: 'Welded' }),
      joint('b', { size: 1, sizeSure: false, sizeNote: 'reducer' }),
      joint('c', { size: 1, sizeSure: false, sizeNote: 'reducer', sizeConfirmed: true, tag: 'FW-3', ai: true }),
    ],
    { line: '9"-X', lineBySize: { 2: '2"-A' }, material: 'A106' },
  )
  // The sheet's A106 goes before the project's A312, and Steam is taken from the project because
  // the sheet names no system. HOLD hides the status Welded. Confirming the size removes its note
  // from the third joint, which still has to be checked because AI assist placed it.
  const rows = numbered(project([sheet], { material: 'A312', system: 'Steam' }))
  assert.deepEqual(
    rows.map(({ shopField, status, line, material, system, notes, check }) =>
      [shopField, status, line, material, system, notes, check].join(' | '),
    ),
    [
      'Field fit | HOLD | 2"-A | A106 | Steam | steep; Tie-in to ISO-2; HOLD (support); Field fit weld | true',
      'Shop | Open | 9"-X | A106 | Steam | Size: reducer | true',
      'Shop | Open | 9"-X | A106 | Steam | Placed by AI assist — confirm | true',
    ],
  )
})
