/*
 * Runs the selection on small made-up lots and checks which welds it picks, in which tier and for
 * which reject. Most tests go through one helper that wraps the welds in a database and hands back
 * the picks; the share of a lot already selected is computed directly from a lot. Fields for the
 * first welds of a log are given by position, so the first set belongs to weld 1.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { database, weld, welds } from '../testing/records.ts'
import { autoSelect, type NdePick, selectedShare } from './nde-selection.ts'
import type { WeldingSettings, WeldRecord } from './records.ts'
import { seededRandom } from './seeded-random.ts'

/**
 * The default generator is made anew for each call, so the picks of one test do not depend on
 * those before it.
 */
const select = (
  list: WeldRecord[],
  settings: WeldingSettings = { defaultPct: 5 },
  random = seededRandom(7),
): NdePick[] => autoSelect(database({ welds: list }, settings), 'p', random)

/** The log with these fields on its first welds. */
const log = (count: number, ...first: Partial<WeldRecord>[]) =>
  welds(count).map((record, index) => ({ ...record, ...first[index] }))

const accepted = { ndeSelected: true, ndeResult: 'Accept' } as const
/**
 * With no tier it belongs to the random sample, so it fills a place there and also calls for two
 * more welds.
 */
const rejected = { ndeSelected: true, ndeResult: 'Reject' } as const
const tiers = (picks: NdePick[]) => picks.map(pick => pick.ndeTier)

test('the random sample is filled up; progressive examinations do not count toward it', () => {
  assert.deepEqual(tiers(select(log(20))), [0])
  assert.deepEqual(tiers(select(log(20, accepted))), [])
  assert.deepEqual(tiers(select(log(20, { ...accepted, ndeTier: 1 }))), [0])
  // 10% of 41 is 4.1, and a part of a weld counts as a whole one: five picks.
  assert.deepEqual(tiers(select(log(41), { defaultPct: '10%' })), [0, 0, 0, 0, 0])
})

test('a reject calls for the two welds nearest to it in time, less those it has', () => {
  // Counted from weld 1, weld 3 is 2 days away, weld 4 is 3, weld 5 is 41 and weld 2 is 70, so 3
  // and 4 are the nearest.
  const days = ['2026-05-10', '2026-03-01', '2026-05-12', '2026-05-07', '2026-06-20']
  const list = (...first: Partial<WeldRecord>[]) =>
    log(5, ...first).map((record, index) => ({ ...record, weldDate: days[index]! }))
  const needed = (...first: Partial<WeldRecord>[]) =>
    select(list(...first)).map(({ weldId, ndeTier, progressiveOf, ndeMethod }) => [
      weldId,
      ndeTier,
      progressiveOf,
      ndeMethod,
    ])

  assert.deepEqual(needed(rejected), [
    ['3', 1, '1', 'RT'],
    ['4', 1, '1', 'RT'],
  ])
  assert.deepEqual(needed(rejected, { ...accepted, ndeTier: 1, progressiveOf: '1' }), [['3', 1, '1', 'RT']])
  // Without a named reject, a tier 1 weld answers a tier 0 reject that still lacks one.
  assert.deepEqual(needed(rejected, { ...accepted, ndeTier: 1 }), [['3', 1, '1', 'RT']], 'one was chosen by hand')
  // A weld whose selection was cleared answers nothing, unless it was examined before.
  const cleared = { ndeSelected: false, ndeTier: 1, progressiveOf: '1' } as const
  assert.equal(needed(rejected, cleared).length, 2)
  assert.equal(needed(rejected, { ...cleared, ndeResult: 'Accept' }).length, 1)
  // The sample is short as well once the reject belongs to the first progressive tier.
  assert.deepEqual(needed({ ...rejected, ndeTier: 1 }).slice(0, 2), [
    ['3', 2, '1', 'RT'],
    ['4', 2, '1', 'RT'],
  ])
})

test('a reject in the second tier selects the whole lot but what is on hold', () => {
  // Of six welds the reject is selected already and the second is on hold, which leaves four.
  const picks = select(log(6, { ...rejected, ndeTier: 2 }, { hold: true }))
  assert.deepEqual(tiers(picks), [3, 3, 3, 3])
  assert.ok(!picks.some(pick => pick.weldId === '2'))
})

test('a lot has all that it needs once no weld is left for it', () => {
  const share = (pct: number, ...first: Partial<WeldRecord>[]) =>
    selectedShare({ welds: log(4, ...first), rule: { method: 'RT', pct } })
  const progressive = { ndeSelected: true, ndeTier: 1 } as const
  // At 0 per cent nothing is needed, which counts as complete. At 50 per cent two of four are
  // needed; the progressive weld does not raise the share.
  assert.deepEqual([share(0), share(50, accepted), share(50, accepted, progressive)], [100, 50, 50])
  assert.equal(share(100, accepted, accepted, accepted, progressive), 100)
  // What a reject calls for counts too: two progressive examinations beside a sample of one.
  const followUp = { ...progressive, progressiveOf: '1' }
  // The sample of one plus two follow-ups makes three needed: one of them selected is 33 per cent,
  // two are 67.
  assert.deepEqual([share(25, rejected), share(25, rejected, followUp)].map(Math.round), [33, 67])
  // Complete although the fourth weld is unselected, as nothing calls for it.
  assert.equal(share(25, rejected, followUp, followUp), 100)
})

test('a reject by two welders is followed up in both their lots, and no weld is picked twice', () => {
  const shared = { ...rejected, welders: 'D101/D102' }
  const list = [weld('r', shared), ...welds(3), ...[4, 5, 6].map(no => weld(no, { welders: 'D102' }))]
  // The two lots share the reject alone, so picks made in one cannot answer it in the other, and
  // each takes two.
  const picks = select(list)
  assert.deepEqual(tiers(picks), [1, 1, 1, 1])
  assert.equal(new Set(picks.map(pick => pick.weldId)).size, 4)
  // Where they weld all joints together, two answer it for both.
  const crew = [{ ...rejected }, {}, {}, {}, {}].map((fields, no) => weld(no, { ...fields, welders: 'D101/D102' }))
  // Here the picks for the first lot are also in the second and are counted there as answers to
  // the same reject.
  assert.deepEqual(tiers(select(crew)), [1, 1])
})

test('the same numbers give the same picks: 0 moves the first weld to the end, nearly 1 keeps the order', () => {
  // At 100 per cent all four are picked, so the result shows the whole shuffled order. With 0 each
  // step swaps with the first place: 1234, 4231, 3241, 2341.
  const order = (number: number) => select(log(4), { defaultPct: 100 }, () => number).map(pick => pick.weldId)
  assert.deepEqual(order(0), ['2', '3', '4', '1'])
  assert.deepEqual(order(0.999), ['1', '2', '3', '4'])
})
