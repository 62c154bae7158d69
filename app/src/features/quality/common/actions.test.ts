/*
 * Checks the two rules of improvement actions against a fixed day: what settleAction fills in or
 * undoes, and from when isOverdue counts.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { isOverdue, settleAction } from './actions.ts'
import type { ActionRecord } from './records.ts'

const DAY = '2026-05-10'
type Typed = Pick<ActionRecord, 'status' | 'closedDate' | 'effective'>

test('closing dates an action, verifying it says that it works, and one without effect opens again', () => {
  // A missing closing date is filled in, while one already typed stays. "No" reopens only a closed
  // action; on an open one it changes nothing and gives false.
  const cases: [typed: Typed, stored: Typed, reopened: boolean][] = [
    [{ status: 'Closed', closedDate: '', effective: '' }, { status: 'Closed', closedDate: DAY, effective: '' }, false],
    [
      { status: 'Verified', closedDate: '2026-05-01', effective: '' },
      { status: 'Verified', closedDate: '2026-05-01', effective: 'Yes' },
      false,
    ],
    [{ status: 'Closed', closedDate: DAY, effective: 'No' }, { status: 'Open', closedDate: '', effective: 'No' }, true],
    [{ status: 'Open', closedDate: '', effective: 'No' }, { status: 'Open', closedDate: '', effective: 'No' }, false],
  ]
  for (const [typed, stored, reopened] of cases) {
    // settleAction writes into the object it is given, so it gets a copy and the table of cases
    // stays as written.
    const values = { ...typed }
    assert.equal(settleAction(values, DAY), reopened)
    assert.deepEqual(values, stored)
  }
})

test('an open action is overdue from the day after it was due', () => {
  // Due on the day itself is not late, and "soon" is no date, so it cannot be overdue.
  for (const [status, due, overdue] of [
    ['Open', '2026-05-09', true],
    ['Open', DAY, false],
    ['Open', 'soon', false],
    ['Closed', '2026-01-01', false],
  ] as const) {
    assert.equal(isOverdue({ status, due }, DAY), overdue, `${status} ${due}`)
  }
})
