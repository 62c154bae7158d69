/*
 * Checks the rules on plain data, without a folder or files: which changes `blocked` refuses to a
 * role, whom `roleOf` makes manager when a team has none, and the line that `describe` writes for
 * a change.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import type { Patch } from '../../../base/kernel/common/changes.ts'
import type { Role } from '../../../base/kernel/common/roles.ts'
import type { TeamRoles } from './records.ts'
import { blocked, describe, roleOf } from './rights.ts'

test('a member may change what belongs to their role, the audit trail and their own name', () => {
  // Serves both as the fields that a change sets and as the hold point before the change;
  // `requestId` ties it to a request.
  const before = { requestId: 'r' }
  // Lists set for a role replace its defaults entirely: an inspector with only `welds` loses
  // `ovens`, which is judged by the right to `ovenLogs`. For a hold point, `before` outweighs
  // `set`, so nobody gains access by writing a `requestId` into one that had none.
  const cases: [change: Patch & { before?: Record<string, unknown> }, role: Role, may: boolean, custom?: TeamRoles][] =
    [
      [{ c: 'welds', id: 'a', set: {} }, 'inspector', true],
      [{ c: 'projects', id: 'a', set: {} }, 'inspector', false],
      [{ c: 'projects', id: 'a', set: {} }, 'manager', true],
      [{ c: 'welds', id: 'a', del: true }, 'viewer', false],
      [{ c: 'auditLog', id: 'a', set: {}, add: true }, 'viewer', true],
      [{ c: 'auditLog', id: 'a', del: true }, 'viewer', true],
      [{ c: 'signatures', id: 'a', set: {}, add: true }, 'viewer', true],
      [{ c: 'signatures', id: 'a', del: true }, 'inspector', false],
      [{ c: 'welds', id: 'a', set: {} }, 'nde', false, { nde: ['photos'] }],
      [{ c: '$', id: 'teamRoles', set: { v: {} } }, 'inspector', false],
      [{ c: 'members', id: 'me', set: { name: 'Ann' } }, 'viewer', true],
      [{ c: 'members', id: 'me', set: { role: 'manager' } }, 'inspector', false],
      [{ c: 'members', id: 'other', set: { name: 'Ann' } }, 'inspector', false],
      [{ c: 'ovens', id: 'a', add: true }, 'inspector', true],
      [{ c: 'sourceInsp', id: 'a', add: true }, 'doccontrol', true],
      [{ c: 'ovens', id: 'a', add: true }, 'inspector', false, { inspector: ['welds'] }],
      // A request is closed with its hold point.
      [{ c: 'holds', id: 'a', add: true, set: before }, 'nde', true],
      [{ c: 'holds', id: 'a', set: { status: 'Released' }, before }, 'doccontrol', true],
      [{ c: 'holds', id: 'a', set: { status: 'Released' }, before: {} }, 'nde', false],
      [{ c: 'holds', id: 'a', set: before, before: {} }, 'nde', false],
      [{ c: 'holds', id: 'a', add: true, set: before }, 'shop', false],
      [{ c: 'signers', id: 's', set: { fails: 2 } }, 'inspector', true],
      [{ c: 'signers', id: 's', set: { fails: 0, pinHash: '' } }, 'inspector', false],
    ]
  for (const [change, role, may, custom] of cases) {
    // `blocked` returns the refused changes, so an empty answer means that the role may make this
    // one.
    assert.equal(blocked([change], role, 'me', custom).length === 0, may, `${role}: ${JSON.stringify(change)}`)
  }
})

test('a team whose managers have put each other down has one, who can set roles', () => {
  const member = (id: string, role: Role, joined = '2026-05-01') => ({ id, name: id, role, joined })
  const roles = (...members: ReturnType<typeof member>[]) => members.map(({ id }) => roleOf(id, members))
  const [ann, bob, client] = [
    member('ann', 'inspector'),
    member('bob', 'inspector'),
    member('c', 'client', '2026-04-01'),
  ]
  // The client joined first, but readers sort behind the others. Ann and Bob joined on the same
  // day, so the id decides, whatever the order of the list.
  assert.deepEqual(roles(client, bob, ann), ['client', 'inspector', 'manager'])
  assert.deepEqual(roles(ann, member('cleo', 'manager')), ['inspector', 'manager'])
  // Somebody who is not in the list can only read, even where the team lacks a manager.
  assert.equal(roleOf('removed', [ann]), 'viewer')
})

test('a change is told in one line, with its fields when they are few', () => {
  const weld = { weldNo: '12', drawing: 'ISO-001' }
  const of = (fields: string[]) => ({ c: 'welds', id: 'a', fields })
  // A weld has none of the naming fields that `recordName` tries first, so number and drawing name
  // it. Fields that start with an underscore are not told.
  assert.equal(
    describe(of(['visual', 'visualDate', '_at']), weld),
    'Weld log: 12 (ISO-001) edited (visual, visualDate)',
  )
  // Up to four fields are listed; with five the line leaves them out.
  assert.equal(describe(of(['a', 'b', 'c', 'd', 'e']), weld), 'Weld log: 12 (ISO-001) edited')
  assert.equal(describe({ ...of([]), del: true, gone: '12' }), 'Weld log: 12 deleted')
  const ncr = { ref: 'NCR-002', weldNo: '12' }
  // `ref` comes before the weld number, as an NCR carries both.
  assert.equal(describe({ c: 'ncrs', id: 'n', fields: [], add: true }, ncr), 'NCRs: NCR-002 added')
  assert.equal(describe({ ...of([]), add: true }), 'Weld log: record added')
  assert.equal(describe({ c: '$', id: 'teamRoles', fields: ['v'] }), 'Team edit rights changed')
})
