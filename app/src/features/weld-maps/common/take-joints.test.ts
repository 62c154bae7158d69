/*
 * Pins what a weld log holds after the joints of a map are sent to it, and what the user is told.
 * Joints go through numbering and hand-off rows into takeJoints, which changes the log's array in
 * place. Passing the same array to a second send therefore plays a later hand-off to a log that
 * already has the welds. Messages are checked along with the welds, since they are where skipped
 * or doubtful joints show up.
 */
import assert from 'node:assert/strict'
import test from 'node:test'
import type { WeldRecord } from '../../welding/common/records.ts'
import { project as withRules } from '../../welding/testing/records.ts'
import { drawing, joint, project } from '../testing/weld-map-project.ts'
import { countShared, handOffRows, type NumberKind, renumberedSince } from './hand-off.ts'
import { logRowOf } from './own-weld-log.ts'
import type { WeldMapJoint } from './records.ts'
import { takeJoints } from './take-joints.ts'
import { numbered } from './weld-numbers.ts'

const lineClasses = [{ lineClass: 'A1' }, { lineClass: 'B2' }]

/**
 * The sentAs map goes by joint id and holds the number a joint was last sent by. Without it no
 * weld is renumbered, as followNumbers skips such rows.
 */
function send(
  joints: WeldMapJoint[],
  welds: WeldRecord[] = [],
  numberBy: NumberKind = 'weldNo',
  line = '',
  sentAs: Record<string, string> = {},
) {
  const package_ = project([drawing('ISO-1', joints, { line })])
  const rows = handOffRows(numbered(package_), numberBy, package_.drawings).map(row => {
    return { ...row, sentAs: sentAs[row.id] }
  })
  let id = 0
  const log = { project: withRules({ lineClasses }), welds, newId: () => `new${++id}` }
  return { ...takeJoints({ to: 'p', from: 'Area 7', numberBy, rows }, log), welds, rows }
}

/**
 * The drawing is written unlike the map's ISO-1 on purpose: matching has to see through case and
 * hyphen.
 */
const known = (facts: Partial<WeldRecord>): WeldRecord => ({ id: 'known', projectId: 'p', drawing: 'iso 1', ...facts })

test('joints become welds with all that the map says of them, once', () => {
  const joints = [
    joint('a', { size: 1.5, kind: 'FW', tag: 'FW-1', spool: 'SP-001' }),
    joint('b', { kind: 'FFW', hold: true, holdNote: 'no support yet', notes: 'steep' }),
  ]
  const { welds, said } = send(joints, [], 'weldNo', '6"-FW-1001-B2')
  assert.equal(said, 'Weld log: 2 added, 0 updated')
  const [field, fit] = welds
  const { weldNo, size, spool, lineClass, notes, wmProject, source } = field!
  assert.deepEqual([weldNo, size, spool, lineClass, wmProject], ['W-001', '1-1/2', 'SP-001', 'B2', 'Area 7'])
  assert.equal(source, 'Weld Map builder')
  assert.equal(notes, 'Field weld; Line 6"-FW-1001-B2; Client ID ISO-1-01')
  assert.equal(fit!.hold, true)
  // The hold is already in the row's notes, so notesOf adds no second HOLD. There is no Tolvex
  // number either, because the weld was sent by it.
  assert.equal(fit!.notes, 'steep; HOLD (no support yet); Field fit weld; Line 6"-FW-1001-B2; Client ID ISO-1-02')

  // What the check reads back of them.
  const back = welds.map(logRowOf)
  assert.deepEqual(
    back.map(({ shopField, line, status }) => [shopField, line, status]),
    [
      ['Field', '6"-FW-1001-B2', ''],
      ['Field fit', '6"-FW-1001-B2', 'HOLD'],
    ],
  )
  assert.match(send(joints, welds, 'weldNo', '6"-FW-1001-B2').said, /^All 2 joints are already in the weld log/)
  assert.equal(welds.length, 2)
})

test('a shop weld on a feed water line is no field weld', () => {
  const { welds } = send([joint('a')], [], 'weldNo', '6"-FW-1001')
  // The FW of the line stands in the weld's notes too, and must not be read back as a field weld.
  assert.equal(logRowOf(welds[0]!, 0).shopField, '')
  assert.equal(logRowOf(known({ notes: 'Line up again' }), 0).line, '')
})

test('what the team has entered stays, and only blanks are filled in', () => {
  const entered = known({ weldNo: 'w001', size: '3', notes: 'checked', lineClass: 'A1', weldDate: '2026-05-01' })
  const { welds, said } = send([joint('a', { hold: true, spool: 'SP-1' }), joint('b')], [entered])
  assert.equal(said, 'Weld log: 1 added, 1 updated')
  const { weldNo, drawing, size, notes, lineClass, hold, spool, wmProject } = welds[0]!
  assert.deepEqual([weldNo, drawing, size, notes, lineClass], ['w001', 'iso 1', '3', 'checked', 'A1'])
  // A hold is filled in only together with blank notes; here they say "checked", so it stays off.
  // The map's name is given to added welds only.
  assert.deepEqual([spool, hold, wmProject], ['SP-1', undefined, undefined])
})

test('numbers from the drawing are known as the log writes them, running numbers only as they are', () => {
  // Built afresh for each send, which would otherwise find the changes of the one before.
  const log = () => [known({ weldNo: 'W-04' }), known({ id: 'other', weldNo: '1' })]
  const drawn = send([joint('a', { tag: '4' })], log(), 'epcId')
  assert.deepEqual(
    drawn.welds.map(({ weldNo }) => weldNo),
    ['W-04', '1'],
  )
  const { welds: same } = send([joint('a', { tag: '4' })], log())
  // The tag 4 finds W-04 although the map sends W-001; the log keeps its number and the map's goes
  // into the notes.
  assert.deepEqual([same.length, same[0]!.notes], [2, 'Tolvex no. W-001; Client ID ISO-1-01'])
  // W-001 of the map is not the drawing's weld 1, unless the log calls it so.
  const { welds, said } = send([joint('a')], log())
  assert.equal(welds.length, 3)
  assert.match(said, /1 added.* · the log had welds by other numbers on ISO-1: see that none is there twice$/)
  const counted = [known({ weldNo: 'FW-1' }), known({ id: 'second', weldNo: '2' })]
  // FW-1 is found by its tag, but W-002 is not taken for the log's 2, so it is added with a
  // warning.
  assert.match(send([joint('a', { tag: 'FW-1' }), joint('b')], counted).said, /1 added.* ISO-1: see that none/)
})

test('joints that would become one weld are counted, and those without a number get the map’s own', () => {
  const joints = [joint('a', { tag: 'FW-1' }), joint('b', { tag: 'fw 1' }), joint('c')]
  const { rows, welds } = send(joints, [], 'epcId')
  assert.equal(countShared(rows), 2)
  // The first two tags are one number in different spelling, so they make one weld.
  assert.deepEqual(
    welds.map(({ weldNo }) => weldNo),
    ['fw 1', 'W-003'],
  )
  assert.throws(() => send([]), /No joints to send/)
})

test('joints that the log knows by another number are told', () => {
  const { rows } = send([joint('new'), joint('a'), joint('b', { weldNoOverride: 'W-002' })])
  // Joint a moved from W-001 to W-002 behind the new one; b kept its number, and the new one was
  // never sent.
  assert.deepEqual(renumberedSince(rows, { a: 'W-001', b: 'W-002' }), ['W-001 → W-002'])
})

test('a joint that the log counted when it read the drawing itself is known by its place', () => {
  // The place is a share of the sheet: joint b at x 300 gets 0.2519, three times the 0.084 here.
  const counted = known({ weldNo: '1', isoPlace: [0.084, 0.1188], sheet: '1' })
  const joints = [joint('a'), joint('b', { pt: [300, 100] })]
  const { welds, said } = send(joints, [counted])
  assert.equal(said, 'Weld log: 1 added, 1 updated')
  assert.deepEqual(
    welds.map(({ weldNo, isoPlace }) => [weldNo, isoPlace]),
    [
      ['1', [0.084, 0.1188]],
      ['W-002', [0.2519, 0.1188]],
    ],
  )
  assert.match(welds[0]!.notes!, /Tolvex no. W-001/)
  assert.match(send(joints, welds).said, /^All 2 joints are already/)
})

test('joints that are sent by the numbers of the map, then by those of the drawing, are there once', () => {
  const joints = [joint('a', { tag: 'FW-1' }), joint('b', { tag: 'FW-2', pt: [300, 100] })]
  const { welds } = send(joints)
  assert.match(send(joints, welds, 'epcId').said, /^All 2 joints are already/)
  // Swapping the joints swaps their running numbers, yet each still finds its own weld.
  assert.match(send([joints[1]!, joints[0]!], welds).said, /^All 2 joints are already/, 'renumbered')
})

test('a joint that is added between others takes no number of theirs away', () => {
  const first = joint('a')
  const second = joint('b', { pt: [300, 100] })
  const { welds } = send([first, second])
  const { said, changed } = send([first, joint('new', { pt: [200, 100] }), second], welds)
  // The new joint now counts as W-002, which belongs to the weld of the second joint, so it is
  // held back.
  assert.match(said, /^All 2 joints .* · not sent, since the log has another weld of that number: W-002 on ISO-1$/)
  assert.deepEqual([changed, welds.length], [[], 2])
})

test('welds get new numbers where the user wants it, all at once, and none that another weld has', () => {
  const [first, second, third] = [joint('a'), joint('b', { pt: [300, 100] }), joint('c', { pt: [500, 100] })]
  const { welds } = send([first, second])
  const numbers = () => welds.map(({ weldNo }) => weldNo)
  const sentAs = { a: 'W-001', b: 'W-002' }
  const { said } = send([joint('new', { pt: [200, 100] }), first, second], welds, 'weldNo', '', sentAs)
  assert.match(said, /^Weld log: 1 added, 0 updated · 2 welds renumbered in the weld log/)
  // W-001 becomes W-002 while W-002 becomes W-003, which works only because both move together.
  // That frees W-001 for the new joint, added last.
  assert.deepEqual(numbers(), ['W-002', 'W-003', 'W-001'])
  welds.push(known({ id: 'other', drawing: 'ISO-1', sheet: '1', weldNo: 'W-009' }))
  const again = [joint('a', { weldNoOverride: 'W-009' }), { ...second, weldNoOverride: 'W-010' }, third]
  send(again, welds, 'weldNo', '', { a: 'W-002', b: 'W-003' })
  // W-009 belongs to a weld that does not move, so the first weld keeps W-002; W-010 is free. The
  // slice leaves out the weld added for the third joint.
  assert.deepEqual(numbers().slice(0, 4), ['W-002', 'W-010', 'W-001', 'W-009'])
  assert.deepEqual(
    welds[1]?.formerNumbers?.map(({ weldNo }) => weldNo),
    ['W-002', 'W-003'],
  )
  // Two joints with one number: it stays the number of one weld.
  const shared = [first, second].map(one => ({ ...one, weldNoOverride: 'W-020' }))
  assert.equal(countShared(send(shared, welds, 'weldNo', '', { a: 'W-002', b: 'W-010' }).rows), 2)
  // Only the first joint's weld becomes W-020; the second keeps W-010, though both joints are
  // counted as sharing.
  assert.deepEqual(numbers().slice(0, 5), ['W-020', 'W-010', 'W-001', 'W-009', 'W-003'])
})
