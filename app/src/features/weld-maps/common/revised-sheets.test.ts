/*
 * Feeds pairs of sheets through sheetsTwice and keepNewest and checks which sheet remains and what
 * its joints carry over. The sheets at the top are shared by both tests, which vary them by
 * spreading into new objects.
 */
import assert from 'node:assert/strict'
import test from 'node:test'
import { drawing, joint } from '../testing/weld-map-project.ts'
import type { WeldMapDrawing } from './records.ts'
import { keepNewest, sheetsTwice } from './revised-sheets.ts'

const analysedAt = '2026-01-01T00:00:00.000Z'
const bom = [{ mark: '1', size: '2', sizeNum: 2, desc: 'ELBOW', qty: '1', pipe: false }]

const first = drawing(
  'one',
  [
    joint('a', { weldNoOverride: 'W-100', status: 'Welded', spool: 'SP-9', hold: true, holdNote: '1' }),
    joint('b', { pt: [300, 100], deleted: true }),
    joint('c', { pt: [500, 100], size: 3 }),
    joint('by hand', { pt: [700, 100], manual: true }),
    joint('gone', { pt: [900, 100] }),
  ],
  { number: 'ISO-7', analysedAt, bom, bomSpool: { 1: 'SP-9', 2: 'SP-9' }, system: 'Steam' },
)
/**
 * Against the first sheet, x, y and z lie on a, b and c, while "new" has no counterpart and
 * nothing lies where "gone" and "by hand" were.
 */
const again = drawing(
  'two',
  [
    joint('x', { pt: [101, 100] }),
    joint('new', { pt: [200, 100] }),
    joint('y', { pt: [300, 100] }),
    joint('z', { pt: [500, 100] }),
  ],
  { number: 'ISO 7', rev: '1', sheetLabel: '1/1', analysedAt, bom, file: 'rev1.pdf' },
)
const other = drawing('other', [joint('o')], { analysedAt })

/**
 * The pairs are found once, before keepNewest puts a new list into the project.
 */
function kept(...drawings: WeldMapDrawing[]): WeldMapDrawing[] {
  const project = { drawings }
  for (const pair of sheetsTwice(project)) keepNewest(project, pair)
  return project.drawings
}

test('a later revision takes the place of its sheet, with what was entered there', () => {
  const [sheet, next, ...none] = kept(first, other, again)
  assert.deepEqual([next, none], [other, []])
  const { id, number, rev, file, system, bomSpool, joints } = sheet!
  assert.deepEqual([id, number, rev, file, system, bomSpool], ['one', 'ISO-7', '1', 'rev1.pdf', 'Steam', { 1: 'SP-9' }])
  assert.deepEqual(
    joints.map(({ id, deleted }) => (deleted ? `${id} deleted` : id)),
    ['a', 'new', 'b deleted', 'c', 'by hand'],
  )
  const [known, , , smaller] = joints
  // The hold is gone because the old one had a note, which marks it as coming from the drawing,
  // and the new sheet has none.
  assert.deepEqual(
    [known!.weldNoOverride, known!.status, known!.spool, known!.hold],
    ['W-100', 'Welded', 'SP-9', false],
  )
  assert.deepEqual([smaller!.size, smaller!.sizeSure, smaller!.sizeNote], [2, false, '3" before this revision'])
})

test('only what is the same sheet counts, and an older revision changes nothing', () => {
  assert.deepEqual(kept({ ...first, rev: '2' }, again), [{ ...first, rev: '2' }])
  // Neither revision is earlier here, so the places decide: three of the four joints match, and
  // half would do.
  assert.equal(kept(first, { ...again, rev: '0' }).length, 1, 'the same file again')
  const elsewhere = again.joints.map(one => ({ ...one, pt: [one.pt[0], 600] as [number, number] }))
  const apart = { ...again, rev: '0', joints: elsewhere }
  // These stay apart, in turn, for joints in other places, another sheet label, being excluded,
  // and not being analysed.
  for (const sheet of [
    apart,
    { ...again, sheetLabel: '2 of 2' },
    { ...again, excluded: true },
    { ...again, analysedAt: '' },
  ])
    assert.equal(kept(first, sheet).length, 2)
  // A scan without joints takes over all five, the deleted one too, with places scaled to its
  // doubled width: 100 becomes 200.
  const [scan] = kept(first, { ...again, joints: [], vector: false, width: 2382 })
  assert.deepEqual(
    scan!.joints.map(({ pt }) => pt[0]),
    [200, 600, 1000, 1400, 1800],
  )
})
