/*
 * Checks how the difference between two versions of a record is told: which places are named, in
 * what order, and how values are worded and cut. Most cases go through `changes`, which puts a
 * value into a record with one field; the rest call `fieldChanges` directly, where several fields
 * or the names of ids matter. Each change is a place with its old and new text.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { fieldChanges } from './field-changes.ts'
import { fieldInWords } from './field-names.ts'

/**
 * Wraps both values in the field `value` and takes that name off each place again, so a change of
 * the whole value has the place ''.
 */
const changes = (before: unknown, after: unknown) =>
  fieldChanges({ id: 'r', value: before }, { id: 'r', value: after }).map(([place, ...texts]) => [
    place.replace(/^value( · )?/, ''),
    ...texts,
  ])

test('each change within a long value is told by the names that people use', () => {
  const classes = ['A1', 'B2', 'C1'].map(lineClass => ({ lineClass, method: 'RT', pct: 5, service: 'Normal' }))
  const [a1, b2, c1] = classes
  const settings = { defaultPct: 5, lineClasses: classes }
  const value = (lineClasses: unknown, defaultPct = 5) => ({ defaultPct, lineClasses })
  // The rows have no ids, so those that changed are paired in order: B2 with B2, C1 with C1.
  // `lineClass` names them, being the first text in which all rows differ.
  assert.deepEqual(changes(settings, value([a1, { ...b2, method: 'UT' }, { ...c1, pct: 20 }], 10)), [
    ['defaultPct', '5', '10'],
    ['lineClasses · B2 · method', 'RT', 'UT'],
    ['lineClasses · C1 · pct', '5', '20'],
  ])
  // A blank field that was not there before is no change, though the row itself is no longer the
  // same.
  assert.deepEqual(changes(settings, value([a1, { ...b2, description: '' }, c1])), [])
  assert.deepEqual(changes(settings, value([a1, c1])), [
    ['lineClasses · B2', 'line class B2, method RT, percent 5, service Normal', ''],
  ])
  // No single row differs when they only change places, so the field is told as a whole.
  assert.deepEqual(
    changes(settings, value([b2, a1, c1])).map(([place]) => place),
    ['lineClasses'],
  )

  const rows = ['Fit-up', 'Visual'].map((activity, at) => ({ id: `r${at}`, phase: 'Welding', activity, client: 'W' }))
  const [, visual] = rows
  // The ids pair the rows here. By position, the removed Fit-up would be taken for the changed
  // Visual. `phase` is alike in both rows and so cannot name them.
  assert.deepEqual(changes(rows, [{ ...visual, client: 'H' }]), [
    ['Fit-up', 'phase Welding, activity Fit-up, client W', ''],
    ['Visual · client', 'W', 'H'],
  ])
  // Without a text that tells the rows apart, the name is the position, counted from 1.
  assert.deepEqual(changes([{ id: 'a' }, { id: 'b' }], [{ id: 'a' }, { id: 'b', width: '19' }]), [
    ['2 · width', '', '19'],
  ])
})

test('the fields of a record come before what changed within them', () => {
  const rows = [{ id: 'a', activity: 'Fit-up' }]
  const before = { id: 'i', rows, status: 'draft' }
  const after = { id: 'i', rows: [{ ...rows[0], client: 'H' }], status: 'approved' }
  // `rows` stands before `status` in the record, yet comes after it in the result, because its
  // change lies inside the field.
  assert.deepEqual(
    fieldChanges(before, after).map(([place]) => place),
    ['status', 'rows · Fit-up · client'],
  )
})

test('a short value is told whole, and of a long text what differs', () => {
  assert.deepEqual(changes({ mode: 'warn', rules: [] }, { mode: 'block', rules: [] }), [
    ['', 'mode warn', 'mode block'],
  ])
  for (const nothing of ['', null, []]) assert.deepEqual(changes(nothing, undefined), [])
  // 87 characters and the ellipsis make up 88, within the limit of 90.
  assert.deepEqual(changes('Old', 'n'.repeat(100)), [['', 'Old', `${'n'.repeat(87)}…`]])
  const started = 'The welder was retested after the first three repairs of May.'
  // The first 61 characters are alike, but the longer text has only 87, so neither loses its
  // beginning.
  assert.deepEqual(changes(started, `${started} He passed on 3 June 2026.`), [
    ['', started, `${started} He passed on 3 June 2026.`],
  ])
})

test('lists are told in words, and records that they name as people call them', () => {
  const history = [{ method: 'RT', result: 'Reject', report: 'RT-1001', doc: '' }]
  assert.deepEqual(changes(undefined, history), [['', '', 'method RT, result Reject, report RT-1001']])
  assert.deepEqual(changes(false, true), [['', 'no', 'yes']])
  const named = fieldChanges({ id: 'r' }, { id: 'r', sigIds: ['sig-1'] }, id => (id === 'sig-1' ? 'Ann: Closed' : id))
  assert.deepEqual(named, [['sigIds', '', 'Ann: Closed']])
  // `ndeHistory` is replaced as a whole, `calDue` word by word. "B2" and "Fit-up" do not have the
  // form of a field name and stay.
  assert.deepEqual(['fillerLots', 'ndeHistory', 'calDue', 'wpsNo', 'pct', 'B2', 'Fit-up'].map(fieldInWords), [
    'filler lots',
    'earlier NDE results',
    'calibration due',
    'WPS no.',
    'percent',
    'B2',
    'Fit-up',
  ])
})

test('nobody reads of PINs, nor of what the team folder notes on a record', () => {
  const signer = { id: 's', name: 'Ann Lee', salt: 'a', pinHash: 'b', _at: 1 }
  // Of the six fields that differ, only `role` may show: the hash and the salt are secret, and
  // names with a leading underscore are skipped.
  const changed = { ...signer, role: 'QC Manager', salt: 'c', pinHash: 'd', _at: 2, _by: 'Bob' }
  assert.deepEqual(fieldChanges(signer, changed), [['role', '', 'QC Manager']])
})
