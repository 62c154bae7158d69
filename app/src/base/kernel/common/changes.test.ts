/*
 * Takes states through `diff` and `apply` and expects exact patches, then the same data again. The
 * first test goes there and back between `base` and `now`; the second hands `apply` patches
 * written by hand.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { apply, clone, diff, type State } from './changes.ts'

const base: State = {
  currentProjectId: 'p',
  welds: [
    { id: 'a', no: '1', exams: [{ method: 'RT' }], old: null, _at: 1 },
    { id: 'b', no: '2' },
    { id: 'c', no: '3' },
  ],
  teamRoles: { shop: ['spools'] },
  gone: 5,
}

test('changes are told record by record and field by field, and lead from one state to the other', () => {
  const now = {
    currentProjectId: 'q',
    welds: [
      { id: 'c', no: '3' },
      { id: 'a', no: '1', exams: [{ method: 'UT' }], empty: null, _at: 2 },
      { id: 'd', no: '4' },
    ],
    teamRoles: { shop: [] },
    punch: [],
    tags: ['x'],
  }
  const changes = diff(base, now)
  // Changed and new records come in the order of `now`, deleted ones after them. The moved c,
  // `_at`, `empty: null`, the empty `punch` and `currentProjectId` leave no patch.
  assert.deepEqual(changes, [
    { c: 'welds', id: 'a', set: { exams: [{ method: 'UT' }] }, unset: ['old'] },
    { c: 'welds', id: 'd', set: { no: '4' }, add: true },
    { c: 'welds', id: 'b', del: true },
    { c: '$', id: 'teamRoles', set: { v: { shop: [] } } },
    { c: '$', id: 'gone', set: { v: null } },
    { c: '$', id: 'tags', set: { v: ['x'] } },
  ])
  const state = clone(base)
  apply(state, changes)
  // `diff` ignores order: the state now holds a, c, d where `now` has c, a, d.
  assert.deepEqual(diff(state, now), [])
  // Three welds, `teamRoles` and `gone`.
  assert.deepEqual(diff(undefined, base).length, 5)
})

test('a record that was deleted and added again is there once', () => {
  const state: State = { welds: [{ id: 'a', no: '1' }] }
  // `apply` filters deleted records out at the end by object, not by id, so the second a survives.
  apply(state, [
    { c: 'welds', id: 'a', del: true },
    { c: 'welds', id: 'a', set: { no: '2' }, add: true },
    { c: 'punch', id: 'x', set: { text: 'an edit of what is not there' } },
  ])
  assert.deepEqual(state, { welds: [{ id: 'a', no: '2' }], punch: [{ id: 'x', text: 'an edit of what is not there' }] })
})
