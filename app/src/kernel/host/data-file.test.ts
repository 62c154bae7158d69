/*
 * Runs the load and save handlers against real files in a fresh temporary folder for each store.
 * The tests follow the data file and its ".bak" through ordinary saves, damage to one or both, and
 * saves that cannot be written. Damage is written past the handlers, straight to the disk, so a
 * handler learns of it only by loading.
 */
import assert from 'node:assert/strict'
import { existsSync, mkdirSync, mkdtempSync, readFileSync, symlinkSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import test from 'node:test'
import type { Database } from '../../database.ts'
import { dataFileHandlers } from './data-file.ts'
import type { Host } from './host.ts'

const state = (name: string) => ({ version: 1, projects: [{ id: 'p', name }], welds: [] }) as unknown as Database

function store() {
  // The folder itself is missing at first, so the first save has to make it.
  const folder = join(mkdtempSync(join(tmpdir(), 'store-')), 'not made yet')
  const log: unknown[] = []
  const handlers = dataFileHandlers({ folder, log: line => void log.push(line) } as Host)
  return {
    log,
    file: join(folder, 'qc-data.json'),
    load: handlers['db:load'],
    save: handlers['db:save'],
    damage(ending: string, content = '{"projects":[') {
      mkdirSync(folder, { recursive: true })
      writeFileSync(join(folder, `qc-data.json${ending}`), content)
    },
  }
}

test('what was saved is loaded again, and the state before stands beside it', async () => {
  const { file, load, save } = store()
  assert.equal(await load(), null)
  for (const name of ['first', 'second', 'Ü — ½″']) await save(state(name))
  assert.deepEqual(await load(), state('Ü — ½″'))
  assert.equal(readFileSync(`${file}.bak`, 'utf8'), JSON.stringify(state('second'), null, 1))
  assert.ok(!existsSync(`${file}.tmp`))
})

test('a damaged data file is read from its copy, which the next save leaves alone', async () => {
  // The first two and the last are not valid JSON, the last because of its byte order mark. `null`
  // and `[]` do parse, but hold no database.
  for (const damage of ['{"projects":[', '\0\0\0\0', 'null', '[]', '\uFEFF{}']) {
    const { damage: damageFile, file, load, log, save } = store()
    await save(state('kept'))
    await save(state('lost'))
    damageFile('', damage)
    assert.deepEqual(await load(), state('kept'), damage)
    assert.equal(log.length, 1)
    // This save must skip the copying, or the damaged file would replace "kept". It also ends the
    // damaged state, so the save after it copies "next" as usual.
    await save(state('next'))
    assert.equal(JSON.parse(readFileSync(`${file}.bak`, 'utf8')).projects[0].name, 'kept')
    await save(state('last'))
    assert.equal(JSON.parse(readFileSync(`${file}.bak`, 'utf8')).projects[0].name, 'next')
  }
})

test('without any readable copy loading fails and touches nothing', () => {
  const { damage, file, load } = store()
  damage('')
  // The handler throws at once instead of answering a rejected promise, so `assert.throws` is
  // enough.
  assert.throws(load, /JSON/)
  damage('.bak', 'x')
  assert.throws(load, /JSON/)
  assert.equal(readFileSync(file, 'utf8'), '{"projects":[')
  assert.equal(readFileSync(`${file}.bak`, 'utf8'), 'x')
})

test('a save that cannot be written names the file and the way out, and leaves both copies whole', async () => {
  const { file, load, save } = store()
  await save(state('first'))
  await save(state('second'))
  // Neither stops at being root: a disk without room, and a folder where the new file would go.
  if (process.platform === 'linux') symlinkSync('/dev/full', `${file}.tmp`)
  if (process.platform === 'linux')
    assert.throws(() => save(state('third')), /qc-data\.json: the disk is full. Free some space/)
  // On Linux this works only if the failed save has removed the link, since a folder cannot be
  // made where the name is taken.
  mkdirSync(`${file}.tmp`)
  assert.throws(() => save(state('third')), /qc-data\.json: /)
  assert.deepEqual(await load(), state('second'))
  // The copy is renewed before the new file is written, so a failed save may have moved it on to
  // "second". Only its being whole is checked.
  assert.ok(JSON.parse(readFileSync(`${file}.bak`, 'utf8')).projects)
})
