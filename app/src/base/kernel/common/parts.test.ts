/*
 * Checks how edits to one record are split into places such as `rows/2`, and how they are joined
 * with what others did. `partsThatDiffer` makes the places, `put` carries them out, `setLater`
 * gathers those not yet sent, and `withOwn` lays them over a colleague's record. Several tests
 * feed the output of one function into the next, so a change in the form of a place shows up in
 * more than one of them.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { partsThatDiffer, put, setLater, withOwn } from './parts.ts'

const row = (id: string, text: string) => ({ id, text })
const before = { title: 'A', rows: [row('1', 'a'), row('2', 'b')], plan: { scope: 'x', codes: 'y' }, tags: ['p'] }

test('of rows and named values only the parts that changed are set', () => {
  // `tags` holds plain texts without ids, so it is set whole. A place is split at its first slash
  // only: `plan/a/b` means the value `a/b` of `plan`.
  const cases: [Record<string, unknown>, Record<string, unknown>][] = [
    [
      { title: 'B', tags: ['q'] },
      { title: 'B', tags: ['q'] },
    ],
    [{ rows: [row('1', 'a'), row('2', 'c')] }, { 'rows/2': row('2', 'c') }],
    [{ plan: { scope: 'x', codes: 'z', 'a/b': 1 } }, { 'plan/codes': 'z', 'plan/a/b': 1 }],
    // Moved, new and missing ones concern the field as a whole.
    [{ rows: [row('2', 'b'), row('1', 'a')] }, { rows: [row('2', 'b'), row('1', 'a')] }],
    [{ plan: { scope: 'x' } }, { plan: { scope: 'x' } }],
  ]
  for (const [set, parts] of cases) {
    assert.deepEqual(partsThatDiffer(set, before), parts)
    const record = structuredClone(before) as Record<string, unknown>
    for (const [place, value] of Object.entries(parts)) put(record, place, value)
    // The parts must lead to the same record as setting the whole fields would.
    assert.deepEqual(record, { ...before, ...set })
  }
  const record: Record<string, unknown> = { rows: [row('1', 'a')] }
  put(record, 'rows/2', row('2', 'c'))
  assert.deepEqual(record, { rows: [row('1', 'a')] }, 'a row that a colleague deleted stays deleted')
})

test('rows that several people add stay, each once', () => {
  // These rows have no id, and the slash in the note must survive inside the place, which carries
  // the row as JSON.
  const photo = (stored: string) => ({ stored, note: 'a/b' })
  const [one, two, three] = [photo('1'), photo('2'), photo('3')]
  const added = (row: object, was?: object[]) =>
    partsThatDiffer({ photos: [...(was ?? []), row] }, was && { photos: was })
  const weld: Record<string, unknown> = {}
  // The list grows to one, two, three; when two arrives again, it moves to the end instead of
  // doubling: one, three, two.
  for (const change of [added(one), added(two), added(three, [one]), added(two)])
    for (const [place, value] of Object.entries(change)) put(weld, place, value)
  assert.deepEqual(weld, { photos: [one, three, two] })
  assert.deepEqual(withOwn({ photos: [one] }, { photos: [two] }, Object.keys(added(two))), { photos: [one, two] })

  const plan: Record<string, unknown> = { rows: [row('1', 'a')] }
  const changes = { ...partsThatDiffer({ rows: [row('1', 'a'), row('2', 'b')] }, plan), 'rows/2': row('2', 'c') }
  // Sent twice on purpose. In the second round the added row 2 is found by its id, so the stored
  // version with c stays and no second row appears.
  for (const [place, value] of [...Object.entries(changes), ...Object.entries(changes)]) put(plan, place, value)
  assert.deepEqual(plan, { rows: [row('1', 'a'), row('2', 'c')] })

  const unsent = added(one)
  setLater(unsent, added(two, [one]))
  // Two added rows are two places side by side. Setting the whole list afterwards drops both,
  // since it already says what the field holds.
  assert.equal(Object.keys(unsent).length, 2)
  setLater(unsent, { photos: [two] })
  assert.deepEqual(unsent, { photos: [two] })
})

test('a list keeps what others did to it since it was known', () => {
  // In the first case b was replaced by c here while a colleague added d: both stay. Equal texts
  // count one by one, and a row changed on both sides keeps the own version.
  const cases: [was: unknown[], made: unknown[], now: unknown[], both: unknown[]][] = [
    [
      ['a', 'b'],
      ['a', 'c'],
      ['a', 'b', 'd'],
      ['a', 'c', 'd'],
    ],
    [['a', 'b'], ['a', 'b', 'c'], ['b'], ['b', 'c']],
    [
      ['a', 'a'],
      ['a', 'a', 'b'],
      ['a', 'a', 'reject'],
      ['a', 'a', 'b', 'reject'],
    ],
    [
      ['a', 'a'],
      ['a', 'b'],
      ['a', 'a', 'a'],
      ['a', 'b', 'a'],
    ],
    [
      [row('1', 'a'), row('2', 'b'), row('3', 'c')],
      [row('2', 'mine'), row('3', 'c')],
      [row('1', 'a'), row('2', 'theirs'), row('3', 'theirs')],
      [row('2', 'mine'), row('3', 'theirs')],
    ],
  ]
  for (const [was, made, now, both] of cases) {
    const record = { list: now }
    // Without `was`, `put` would take the made list as it is and lose the colleague's entries.
    put(record, 'list', made, was)
    assert.deepEqual(record.list, both)
    assert.deepEqual(withOwn({ list: now }, { list: made }, ['list'], { list: was }), { list: both })
  }
})

test('later changes of a record join the earlier ones', () => {
  const set: Record<string, unknown> = { 'rows/1': row('1', 'b'), plan: { scope: 'x' } }
  // `rows` itself is not in the set, only `rows/1`, so `rows/2` goes beside it. `plan` is there
  // whole, so `codes` is written into it.
  setLater(set, { 'rows/2': row('2', 'c'), 'plan/codes': 'z' })
  assert.deepEqual(set, { 'rows/1': row('1', 'b'), 'rows/2': row('2', 'c'), plan: { scope: 'x', codes: 'z' } })
  setLater(set, { rows: [row('2', 'd')] })
  assert.deepEqual(set, { plan: { scope: 'x', codes: 'z' }, rows: [row('2', 'd')] })
})

test('what a colleague changed comes in around the own changes', () => {
  const mine = { title: 'Mine', rows: [row('1', 'mine'), row('2', 'b')] }
  const theirs = { title: 'Theirs', rows: [row('1', 'a'), row('2', 'theirs')] }
  // Only the places named as own are taken from `mine`. Its row 2 is merely an older copy, so the
  // colleague's stays.
  assert.deepEqual(withOwn(theirs, mine, ['title', 'rows/1']), {
    title: 'Mine',
    rows: [row('1', 'mine'), row('2', 'theirs')],
  })
})
