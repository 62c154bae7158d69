/*
 * Checks how the user's unsaved changes and arriving records are reconciled, and how ids are
 * repaired. The first test runs in order on one shared `db`: `installChanges` must come before
 * `replaceDb`, so that the loaded data become the baseline `takeChanges` compares with. Each later
 * step builds on the records left before it.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { database, weld } from '../../../features/welding/testing/records.ts'
import type { Database } from '../common/records.ts'
import { installChanges, takeChanges, takeIn } from './changes.ts'
import { db, replaceDb } from './database.ts'

test("a colleague's news leave what this user changed meanwhile, and are no changes of theirs", () => {
  installChanges()
  replaceDb(database({ welds: [weld('1'), weld('2')] }) as Database, 'team')
  db.welds[0]!.notes = 'Mine'
  db.welds.pop()
  const own = takeChanges()
  assert.deepEqual(
    own.map(({ id, set, del }) => [id, set, del]),
    [
      ['1', { notes: 'Mine' }, undefined],
      ['2', undefined, true],
    ],
  )
  const theirs = ['1', '2', '3'].map((id): [string, string, object] => [
    'welds',
    id,
    weld(id, { notes: 'Theirs', size: '6' }),
  ])
  // Weld 1 keeps its own `notes` but takes size 6, weld 2 stays deleted, weld 3 is added.
  takeIn(theirs as Parameters<typeof takeIn>[0], { teamRoles: { nde: ['welds'] } }, own)
  assert.deepEqual(
    db.welds.map(({ id, notes, size }) => [id, notes, size]),
    [
      ['1', 'Mine', '6'],
      ['3', 'Theirs', '6'],
    ],
  )
  // Arrivals move the baseline along, so nothing is left to report.
  assert.deepEqual([db.teamRoles, takeChanges()], [{ nde: ['welds'] }, []])

  // Deleted and brought back by a colleague, before the own change is saved.
  db.welds[0]!.notes = 'Mine again'
  const unsaved = takeChanges()
  const [first] = theirs as Parameters<typeof takeIn>[0]
  takeIn([['welds', '1', null]], {}, unsaved)
  takeIn([first!], {}, unsaved)
  assert.equal(db.welds.find(({ id }) => id === '1')?.notes, 'Mine again')

  // The open project goes, so `completeProjects` opens the first one left.
  const [open] = db.projects
  takeIn(
    [
      ['projects', 'q', { ...open, id: 'q' }],
      ['projects', open!.id, null],
    ],
    {},
    [],
  )
  assert.equal(db.currentProjectId, 'q')
})

test('records of a backup that lack an id, or have the one of another, can be told apart from then on', () => {
  // The first `a` keeps its id; the other two records get new ones.
  const projects = [{ id: 'a' }, { id: 'a' }, {}].map(id => ({ ...id, name: 'Tank farm' }))
  replaceDb({ ...database({}), projects } as Database, 'restore')
  assert.equal(new Set(db.projects.map(({ id }) => id).filter(Boolean)).size, 3)
})
