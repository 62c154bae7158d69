/*
 * Builds a former and a present data folder side by side under a temporary root, runs the
 * migration and reads what arrived. The former folder is found by its fixed name next to the
 * present one, so both need the same parent. Paths in the tests start with the folder's name,
 * while `read` takes them from within the present folder.
 */
import assert from 'node:assert/strict'
import { existsSync, mkdirSync, mkdtempSync, readFileSync, symlinkSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import test from 'node:test'
import { migrateFromOldName } from './former-folder.ts'

/** Content of both folders by path, such as "Quorvane/qc-data.json". */
function folders(files: Record<string, string>) {
  const root = mkdtempSync(join(tmpdir(), 'former-'))
  for (const [path, content] of Object.entries(files)) {
    mkdirSync(dirname(join(root, path)), { recursive: true })
    writeFileSync(join(root, path), content)
  }
  const now = join(root, 'Tolvex ZOD')
  return {
    root,
    migrate: () => migrateFromOldName(now),
    read: (path: string) => readFileSync(join(now, path), 'utf8'),
    now,
  }
}

test('the first start brings data, copy and documents over', () => {
  const { migrate, read } = folders({
    'Quorvane/qc-data.json': 'data',
    'Quorvane/qc-data.json.bak': 'older',
    'Quorvane/documents/mtr/a.pdf': 'heat',
  })
  migrate()
  assert.deepEqual(['qc-data.json', 'qc-data.json.bak', 'documents/mtr/a.pdf'].map(read), ['data', 'older', 'heat'])
})

test('data that is there already is never replaced, and a copy alone is no data', () => {
  const there = folders({ 'Quorvane/qc-data.json': 'former', 'Tolvex ZOD/qc-data.json': 'mine' })
  there.migrate()
  assert.equal(there.read('qc-data.json'), 'mine')
  // The former data file decides whether there is anything to bring over. Without it the migration
  // returns before it creates the new folder.
  const copyAlone = folders({ 'Quorvane/qc-data.json.bak': 'former' })
  copyAlone.migrate()
  assert.ok(!existsSync(copyAlone.now))
})

test('a document that cannot be copied is named, and keeps nothing else back', t => {
  const said = t.mock.method(console, 'error', () => {})
  const { root, migrate, read } = folders({ 'Quorvane/qc-data.json': 'data', 'Quorvane/documents/z.pdf': 'z' })
  // A folder stands where a.pdf should go, so that copy must fail, and b.pdf is a link to nothing.
  // The data file and z.pdf still have to arrive.
  mkdirSync(join(root, 'Tolvex ZOD/documents/a.pdf'), { recursive: true })
  writeFileSync(join(root, 'Quorvane/documents/a.pdf'), 'a')
  symlinkSync('/nowhere/at/all', join(root, 'Quorvane/documents/b.pdf'))
  migrate()
  assert.deepEqual(['qc-data.json', 'documents/z.pdf'].map(read), ['data', 'z'])
  // The migration itself does not throw, so the error output is where the failure shows.
  assert.match(String(said.mock.calls[0]?.arguments[0]), /^Could not copy data from Quorvane: .*a\.pdf/)
})
