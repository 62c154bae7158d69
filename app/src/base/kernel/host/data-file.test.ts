/*
 * Drives the handlers of the data file against real files in a temporary folder. Each test saves
 * some states, then damages, deletes or replaces a file behind the handlers' back, and checks both
 * what they answer and what lies on disk. Handlers from one `store()` share their memory of the
 * last known file time and of any damage, so the order of calls within a test matters. Every store
 * has its own folder, and nothing carries over between tests.
 */
import assert from 'node:assert/strict'
import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  symlinkSync,
  utimesSync,
  writeFileSync,
} from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import test from 'node:test'
import type { Database } from '../common/records.ts'
import { dataFileHandlers } from './data-file.ts'
import type { Host } from './host.ts'

const state = (name: string) => ({ version: 1, projects: [{ id: 'p', name }], welds: [] }) as unknown as Database

/** Cut within a letter, as it can arrive. */
function written(data: object) {
  const json = new TextEncoder().encode(JSON.stringify(data))
  // The last byte above 127 ends the last letter outside ASCII, so the cut falls inside that
  // letter: "″" is E2 80 B3, and the second piece begins with B3. With plain ASCII the result is
  // -1, and the two slices merely part the closing brace from the rest.
  const middle = json.findLastIndex(byte => byte > 127)
  return [json.slice(0, middle), json.slice(middle)]
}

function store() {
  // The last folder is left unmade, so that loading must cope without it and the first save must
  // create it.
  const folder = join(mkdtempSync(join(tmpdir(), 'store-')), 'not made yet')
  const log: unknown[] = []
  const handlers = dataFileHandlers({ folder, log: line => void log.push(line) } as Host)
  return {
    log,
    file: join(folder, 'qc-data.json'),
    load: handlers['db:load'],
    ...handlers,
    save: async (db: Database) => handlers['db:save'](written(db)),
    /** The files that were set aside. */
    dated: () => readdirSync(folder).filter(name => name.startsWith('qc-data-')),
    damage(ending: string, content: string | Buffer = '{"projects":[') {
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
  // Three saves leave the second state in the copy. It went in as compact JSON and is stored
  // indented by one space.
  assert.equal(readFileSync(`${file}.bak`, 'utf8'), JSON.stringify(state('second'), null, 1))
  assert.ok(!existsSync(`${file}.tmp`))
})

test('a damaged data file is read from its copy, and stays under another name', async () => {
  // The first two fail to parse. `null` and `[]` are valid JSON, and are refused only because a
  // database must be an object that is not an array.
  for (const damage of ['{"projects":[', '\0\0\0\0', 'null', '[]']) {
    const { damage: damageFile, file, load, log, save, dated, ...handlers } = store()
    await save(state('kept'))
    await save(state('lost'))
    damageFile('', damage)
    assert.deepEqual(await load(), state('kept'), damage)
    assert.equal(log.length, 1)
    const [kept] = dated()
    assert.match(kept!, /^qc-data-damaged-\d{4}-.*\.json$/)
    assert.equal(readFileSync(join(file, '..', kept!), 'utf8'), damage)
    assert.equal((await handlers['db:damaged']())?.kept, kept)
    await save(state('next'))
    // Loading had put the copy back in place of the damaged file, so this save keeps "kept" as the
    // state before, not the damaged text.
    assert.equal(JSON.parse(readFileSync(`${file}.bak`, 'utf8')).projects[0].name, 'kept')
    assert.deepEqual(await load(), state('next'))
    // It is the second load that clears the report of damage; saving leaves it as it is.
    assert.equal(await handlers['db:damaged'](), null)
  }
})

test('a data file that another program has saved again is read, mark or not', async () => {
  const { damage, load } = store()
  // The mark becomes FF FE in UTF-16, which is how that encoding is recognised, and EF BB BF in
  // UTF-8. The decoder drops it in both cases, as JSON.parse would fail on it.
  const text = `\uFEFF${JSON.stringify(state('Łódź'))}`
  for (const encoding of ['utf8', 'utf16le'] as const) {
    damage('', Buffer.from(text, encoding))
    assert.deepEqual(await load(), state('Łódź'))
  }
})

test('when the data file is gone its copy is offered, and no save writes over it', async () => {
  const { dated, file, load, save, ...handlers } = store()
  assert.equal(await handlers['db:copy'](), null)
  await save(state('first'))
  await save(state('second'))
  rmSync(file)
  assert.equal(await load(), null)
  assert.deepEqual((await handlers['db:copy']())?.data, state('first'))
  // The first save finds no data file and moves the copy to a dated name. The second has a data
  // file again and makes a new ".bak", which would have replaced "first" had it still been there.
  for (const name of ['afresh', 'and again']) await save(state(name))
  assert.equal(await handlers['db:copy'](), null)
  const [kept] = dated()
  assert.match(kept!, /^qc-data-copy-/)
  assert.match(readFileSync(join(file, '..', kept!), 'utf8'), /first/)
})

test('what another computer wrote since is not written over before the user says so', async () => {
  const { damage, dated, file, load, save, ...handlers } = store()
  await save(state('ours'))
  await load()
  damage('', JSON.stringify(state('theirs')))
  // Another computer's save is recognised by a file time that differs from the known one. Setting
  // it by hand keeps two quick writes from sharing a time, and gives the date expected below:
  // 1,800,000,000 seconds after 1970.
  utimesSync(file, 1_800_000_000, 1_800_000_000)
  await assert.rejects(save(state('ours, changed')), /Another computer/)
  assert.equal(await handlers['db:other'](), '2027-01-15T08:00:00.000Z')
  // This writes none of our data: it sets their file aside as a dated copy and takes its time as
  // the known one, so that the next save goes through.
  await handlers['db:replace-other']()
  assert.equal(await handlers['db:other'](), null)
  await save(state('ours, changed'))
  assert.match(readFileSync(join(file, '..', dated()[0]!), 'utf8'), /theirs/)
})

test('without any readable copy loading fails and touches nothing', async () => {
  const { damage, file, load } = store()
  damage('')
  await assert.rejects(async () => load(), /JSON/)
  damage('.bak', 'x')
  // Now there is a copy, but it cannot be parsed either. It is read before the damaged file would
  // be renamed, so the failure comes while both are still in place.
  await assert.rejects(async () => load(), /JSON/)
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
    await assert.rejects(save(state('third')), /qc-data\.json: the disk is full. Free some space/)
  // On Linux this also shows that the failed save removed its link, or the name would be taken.
  // Writing to a folder fails before the copy is touched, which is why both files stay whole.
  mkdirSync(`${file}.tmp`)
  await assert.rejects(save(state('third')), /qc-data\.json: /)
  assert.deepEqual(await load(), state('second'))
  assert.ok(JSON.parse(readFileSync(`${file}.bak`, 'utf8')).projects)
})
