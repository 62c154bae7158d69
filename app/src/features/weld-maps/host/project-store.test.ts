/*
 * Tests the project store against real folders, with a new temporary root for each test. The tests
 * change projects through the store and then write to the same files behind its back, as another
 * program or a broken disk would. What the store lists, loads and saves afterwards shows whether
 * it noticed the change, kept foreign proposals and fell back to the copy of the last state.
 */
import assert from 'node:assert/strict'
import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { basename, join } from 'node:path'
import { test } from 'node:test'
import type { WeldMapAiDraft, WeldMapProject } from '../common/records.ts'
import { drawing, joint, project } from '../testing/weld-map-project.ts'
import { projectStore } from './project-store.ts'

/**
 * `fileOf` and `read` go round the store, so it learns of what they touch only from the file
 * itself.
 */
function storeIn(root = mkdtempSync(join(tmpdir(), 'projects-'))) {
  const fileOf = (id: string) => join(root, id, 'project.json')
  const read = (id: string): WeldMapProject => JSON.parse(readFileSync(fileOf(id), 'utf8'))
  return { root, store: projectStore(root), fileOf, read }
}

const draft = (id: string, status: WeldMapAiDraft['status'] = 'pending'): WeldMapAiDraft => ({ id, status })

test('projects are listed with what they hold, the latest first, and damaged folders are left out', () => {
  const { root, store, fileOf } = storeIn()
  assert.deepEqual(store.list(), [])
  const first = store.create('  ')
  // The deleted joint does not count, nor do those of the excluded sheet, though the sheet itself
  // does: 2 drawings and 1 joint.
  const joints = [joint('a'), joint('b', { deleted: true })]
  const drawings = [drawing('1', joints), drawing('2', joints, { excluded: true })]
  store.save({ ...first, drawings, settings: { ...first.settings, client: 'ACME' }, aiDrafts: [draft('x')] })
  // The early date puts this project last, whatever the clock says.
  writeFileSync(fileOf(first.id), JSON.stringify({ ...store.load(first.id), updated: '2026-01-01T00:00:00.000Z' }))
  store.create('Unit 5')
  // The first file is no JSON, the second has no drawings, and neither has a copy to fall back on.
  for (const [name, content] of Object.entries({ empty: '', other: '{"id":"other"}' })) {
    mkdirSync(join(root, name))
    writeFileSync(join(root, name, 'project.json'), content)
  }
  assert.deepEqual(
    store.list().map(({ name, client, drawings, joints, drafts }) => [name, client, drawings, joints, drafts]),
    [
      ['Unit 5', '', 0, 0, 0],
      ['New project', 'ACME', 2, 1, 1],
    ],
  )
})

test('a save keeps what another program has added to the file since', () => {
  const { store, fileOf, read } = storeIn()
  const opened = store.create('Unit 5')
  store.save({ ...opened, aiDrafts: [draft('a')] })
  writeFileSync(fileOf(opened.id), JSON.stringify({ ...read(opened.id), aiDrafts: [draft('a'), draft('b')] }))
  // `b` is in the file alone, so it is added and answered. `a` is in both, and the project's own
  // status wins.
  const added = store.save({ ...opened, name: 'Unit 6', aiDrafts: [draft('a', 'approved')] })
  assert.deepEqual(added, [draft('b')])
  assert.deepEqual(read(opened.id).aiDrafts, [draft('a', 'approved'), draft('b')])
  assert.equal(read(opened.id).name, 'Unit 6')
})

test('a damaged project opens as it was before its last save, which no later save makes worse', () => {
  const { store, fileOf } = storeIn()
  const opened = store.create('Unit 5')
  store.save({ ...opened, name: 'Unit 6' })
  store.save({ ...opened, name: 'Unit 7' })
  // By now the file held Unit 7 and the copy beside it Unit 6.
  writeFileSync(fileOf(opened.id), '{"id":')
  assert.equal(store.list()[0]!.name, 'Unit 6')
  assert.equal(store.load(opened.id).name, 'Unit 6')
  // The damaged file is overwritten but not copied first, so the copy still holds Unit 6 when the
  // new file is damaged in turn.
  store.save({ ...opened, name: 'Unit 8' })
  writeFileSync(fileOf(opened.id), '\0\0')
  assert.equal(store.load(opened.id).name, 'Unit 6')

  // With the copy gone too there is nothing to load, yet a save creates the folder anew.
  rmSync(join(fileOf(opened.id), '..'), { recursive: true })
  assert.throws(() => store.load(opened.id))
  store.save(opened)
  assert.equal(store.load(opened.id).name, 'Unit 5')
})

test('a copy has drawings of its own, and no id leads out of the folder', () => {
  const { root, store } = storeIn()
  const source = store.create('Unit 5')
  const isos = store.isoDir(source.id)
  mkdirSync(isos, { recursive: true })
  writeFileSync(join(isos, 'iso.pdf'), 'sheet')
  // As it was stored on another computer.
  store.save({
    ...source,
    drawings: [drawing('1', [], { file: 'C:\\Users\\Ann\\isos\\iso.pdf' })],
    aiDrafts: [draft('a')],
  })
  // The stored path leads nowhere here, so the drawing is found by its file name in the project's
  // own folder. Once the source is removed, only a file in the copy's folder can still be read.
  const copy = store.duplicate(source.id)
  assert.equal(copy.name, 'Unit 5 (copy)')
  assert.deepEqual(copy.aiDrafts, [])
  store.remove(source.id)
  assert.equal(readFileSync(copy.drawings[0]!.file, 'utf8'), 'sheet')
  assert.deepEqual(
    store.list().map(({ id }) => id),
    [copy.id],
  )
  // Nothing remains of these ids once other characters are dropped, and an empty name would mean
  // the root itself.
  for (const id of ['', '..', '../..', '/']) assert.throws(() => store.remove(id))
  assert.ok(existsSync(join(root, copy.id)))
  assert.equal(basename(store.isoDir('../a b')), 'isos')
  assert.throws(() => store.save({ ...project([]), id: '..' }))
})
