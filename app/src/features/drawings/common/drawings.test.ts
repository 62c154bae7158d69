/*
 * Checks the rules for drawings and their revisions on plain records, without opening the app. Two
 * small builders make a drawing and a weld that stands on it, and each test feeds these to the
 * functions that compare, collect, raise or flag. raiseRevisions and supersede change the record
 * they are given, so within a test the order of the calls is part of the case, and later
 * assertions build on earlier ones.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { atOnce } from '../../../base/kernel/common/steps.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { weld } from '../../welding/testing/records.ts'
import {
  blankDrawing,
  drawingFlags,
  drawingsOfLog,
  isOnOldRev,
  normDwg,
  raiseRevisions,
  revisionsOf,
  supersede,
} from './drawings.ts'
import type { DrawingRecord } from './records.ts'

/**
 * The id equals the number, which is why flag groups below end in '|1'. blankDrawing makes a new
 * history array on each call, so records do not share one. Given fields come last and win.
 */
const drawing = (number: string, rev: string, fields: Partial<DrawingRecord> = {}): DrawingRecord => ({
  id: number,
  projectId: 'p',
  ...blankDrawing(number),
  rev,
  ...fields,
})

const on = (number: string, isoRev = '', fields: Partial<WeldRecord> = {}) =>
  weld(`${number} ${isoRev}`, { drawing: number, isoRev, ...fields })

test('letters come before numbers, and revisions of another kind have no order', () => {
  const isOld = (rev: string, current: string) => isOnOldRev(on('1', rev), drawing('1', current))
  // The first argument is the weld's revision, the second the drawing's. '2' against '10' shows
  // that numbers are not compared as text. P1 and P2 are old against each other in both
  // directions: without a known order, any difference asks for a check.
  assert.deepEqual([isOld('B', '0'), isOld('2', '10'), isOld('P1', 'P2'), isOld('P2', 'P1')], [true, true, true, true])
  assert.deepEqual([isOld('0', 'B'), isOld('10', '2'), isOld('p1', 'P1'), isOld('', '2')], [false, false, false, false])
  assert.equal(normDwg('ISO 1001.A'), normDwg('iso1001_a'))
})

test('the weld log names each missing drawing once, at its latest revision', () => {
  // ISO_1 and iso-1 are one drawing: the first spelling and title stay, while revision and file
  // follow the later '3'. The blank number is dropped, and KNOWN is already registered as 'known'.
  const log = [
    on('ISO_1', '1', { system: 'Lube oil', isoDoc: '1.pdf' }),
    on('iso-1', '3', { isoDoc: '3.pdf' }),
    on('ISO-2'),
    on(''),
    on('KNOWN'),
  ]
  const found = drawingsOfLog(log, [drawing('known', '0')]).map(({ number, rev, title, doc }) =>
    [number, rev, title, doc].join(' ').trim(),
  )
  assert.deepEqual(found, ['ISO_1 3 Lube oil 3.pdf', 'ISO-2'])
})

test('an uploaded isometric raises its drawing, but never to a revision that was taken back', () => {
  // Answers the number of changed drawings, the revision reached and the history, in one text.
  const raised = (record: DrawingRecord, ...revs: string[]) => {
    const changed = raiseRevisions(
      revs.map(rev => on(record.number, rev, { isoDoc: `iso/${rev}.pdf` })),
      [record],
      '2026-06-01',
    )
    return `${changed.length} ${record.rev} ${record.history.map(({ rev, superseded }) => `${rev} until ${superseded}`)}`
  }
  // A drawing without a revision takes the first one that comes, and nothing goes into the
  // history.
  assert.equal(raised(drawing('1', ''), '2'), '1 2 ')
  // 2 replaces 1, the 1 that follows is passed over, and 3 replaces 2, so the history holds 1 and
  // 2.
  assert.equal(raised(drawing('1', '1'), '2', '1', '3'), '1 3 1 until 2026-06-01,2 until 2026-06-01')
  assert.equal(raised(drawing('1', '3'), '2', 'B'), '0 3 ')
  assert.equal(raised(drawing('1', 'P1'), 'P2', 'P1', '7'), '1 P2 P1 until 2026-06-01')
  // 8 would follow 2, but it is listed as misread and is skipped before any comparison.
  assert.equal(raised(drawing('1', '2', { misread: ['8'] }), '8'), '0 2 ')
})

test('a weld log that names a later revision raises its drawing, whose welds are then to be checked', () => {
  const made = on('1', '1', { isoDoc: 'iso/1.pdf', isoRevInLog: '2' })
  const record = drawing('1', '1', { doc: 'iso/1.pdf' })
  // revisionsOf gives two sources: revision 1 with its file, which changes nothing, and revision 2
  // from the log without a file. The drawing therefore moves to 2 with an empty doc, and the old
  // file goes into the history.
  raiseRevisions(revisionsOf(made), [record], '2026-06-01')
  assert.deepEqual([record.rev, record.doc, record.history[0]?.doc], ['2', '', 'iso/1.pdf'])
  assert.equal(isOnOldRev(made, record), true)
  // Same revision, but now with a file: it fills the empty doc and supersedes nothing.
  raiseRevisions([on('1', '2', { isoDoc: 'iso/2.pdf' })], [record], '2026-06-02')
  assert.equal(record.doc, 'iso/2.pdf')
})

test('an as-built asks for no check of the welds that it shows, but of those that an earlier revision changed', () => {
  const record = drawing('1', '2')
  const isOld = (...revs: string[]) => revs.map(rev => isOnOldRev(on('1', rev), record))
  // supersede keeps '2' as builtTo, so welds are held against 2 and not against AB: revision 1 is
  // old, 2 and AB are in order.
  raiseRevisions([on('1', 'AB')], [record], '2026-06-01')
  assert.deepEqual([record.rev, record.status, record.history.length], ['AB', 'As-built', 1])
  assert.deepEqual(isOld('1', '2', 'AB'), [true, false, false])
  // AB1 counts as an as-built by its revision although the status says IFC, so builtTo stays at 2.
  supersede(record, { rev: 'AB1', revDate: '', status: 'IFC' }, '2026-07-01', '')
  assert.deepEqual(isOld('1', '2', 'AB', 'AB1'), [true, false, false, false])
  // The unit is changed years later, and its old welds still name the as-built.
  supersede(record, { rev: '3', revDate: '', status: 'IFC' }, '2028-01-01', '')
  // Revision 3 cleared builtTo, so welds are measured against 3 again. AB1 is already in the
  // history and cannot come back as a new as-built.
  raiseRevisions([on('1', 'AB1')], [record], '2028-01-02')
  assert.deepEqual([record.rev, ...isOld('2', 'AB', '3')], ['3', true, true, false])
  assert.equal(isOnOldRev(on('1', '2'), drawing('1', 'As-Built')), false)
})

test('welds are flagged for the state of their drawing', () => {
  // drawingFlags works in steps, and atOnce runs them through. Welds from the builder have a weld
  // date, so the hold flag appears once that is blanked. The Void flag carries no group, hence
  // 'undefined'.
  const told = (record: DrawingRecord | undefined, one: WeldRecord) =>
    atOnce(drawingFlags([one], record ? [record] : [])).map(({ severity, group }) => `${severity} ${group}`)
  assert.deepEqual(told(undefined, on('1')), [])
  assert.deepEqual(told(drawing('1', '0'), on('2')), ['info dwg-missing'])
  assert.deepEqual(told(drawing('1', '2'), on('1', '1')), ['medium dwg-old|1'])
  const hold = drawing('1', '', { status: 'Hold' })
  assert.deepEqual(told(hold, on('1')), [])
  assert.deepEqual(told(hold, on('1', '', { weldDate: '' })), ['info dwg-hold|1'])
  assert.deepEqual(told(drawing('1', '', { status: 'Void' }), on('1')), ['medium undefined'])
})
