/*
 * Checks the repair figures of welders, the alert on their latest welds, and the flags made from
 * both. The welds are built backwards from a fixed day, so that each month and each window holds a
 * known number of them. The functions under test work in steps, and atOnce runs them through to
 * their result.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { addDays } from '../../../base/kernel/common/days.ts'
import { atOnce } from '../../../base/kernel/common/steps.ts'
import type { WelderRecord, WeldRecord } from '../../welding/common/records.ts'
import { suspendedSince } from '../../welding/common/suspension.ts'
import { weld, welder, wps } from '../../welding/testing/records.ts'
import { alertLimits, latestWelds, performance, performanceFlags } from './performance.ts'

/**
 * Fixed, so that 20 daily welds fall 15 in June and 5 in May, from the 27th on.
 */
const today = '2026-06-15'

/** One weld a day up to today; the latest `rejects` of them are rejected. */
const examined = (count: number, rejects: number, fields: Partial<WeldRecord> = {}) =>
  Array.from({ length: count }, (_, at) =>
    weld(at, {
      weldDate: addDays(today, -at),
      ndeSelected: true,
      ndeResult: at < rejects ? 'Repaired - Accept' : 'Accept',
      ...fields,
    }),
  )

test('each welder has his figures by month and process', () => {
  // The stamp typed twice in one weld must count once, whatever its case. The old weld lies one
  // day before the two months begin, and the pending one has no result yet.
  const log = [
    ...examined(20, 1, { welders: 'ab / CD, ab' }),
    weld('pending', { ndeSelected: true, weldDate: today }),
    weld('old', { weldDate: '2026-04-30' }),
    weld('other process', { wps: 'WPS-2', weldDate: today }),
  ]
  const register = [wps('WPS-1', { process: 'GTAW/SMAW' }), wps('WPS-2', { process: 'SAW' })]
  const of = (process = '') => atOnce(performance(log, register, { months: 2, process, today }))
  const { months, welders } = of()
  assert.deepEqual(months, ['2026-05', '2026-06'])
  // D101 has the pending weld and the one of the other process: two welds, none examined.
  assert.deepEqual(
    welders.map(({ stamp, welds, examined, rejects }) => [stamp, welds, examined, rejects].join(' ')),
    ['AB 20 20 1', 'CD 20 20 1', 'D101 2 0 0'],
  )
  assert.deepEqual(Object.fromEntries(welders[0]!.months), {
    '2026-06': { examined: 15, rejects: 1 },
    '2026-05': { examined: 5, rejects: 0 },
  })
  assert.deepEqual([...welders[0]!.processes.keys()], ['GTAW/SMAW'])
  assert.deepEqual(
    of('SAW').welders.map(({ stamp }) => stamp),
    ['D101'],
  )
})

test('an alert looks at the latest examined welds', () => {
  const alert = (count: number, rejects: number, settings = {}) => {
    // Twelve months take in even the 40 daily welds.
    const [figures] = atOnce(performance(examined(count, rejects), [], { months: 12, today })).welders
    // The default limits go back in as settings, so each case overrides only what it tests. The
    // action is not read by alertLimits.
    const { rate, isAlert } = latestWelds(figures!, alertLimits({ ...alertLimits(), action: '', ...settings }))
    return `${rate?.toFixed(1)}% ${isAlert ? 'alert' : 'ok'}`
  }
  // Exactly 5% is not above the limit.
  assert.equal(alert(20, 1), '5.0% ok')
  assert.equal(alert(20, 2), '10.0% alert')
  // Four examined welds are fewer than the five an alert needs.
  assert.equal(alert(4, 4), '100.0% ok')
  // The two rejects are the newest welds: 2 of the last 20, not 2 of 40.
  assert.equal(alert(40, 2), '10.0% alert')
  // A word and a zero both fall back to the defaults, 20 and 5.
  assert.equal(alert(40, 2, { window: 'many', alertPct: '0' }), '10.0% alert')
  assert.equal(alert(40, 2, { window: '40' }), '5.0% ok')
})

test('a suspended welder is flagged from his suspension on, and a decision ends the alert', () => {
  // Unless told otherwise the log has 2 rejects in 20 welds, enough for an alert on an active
  // welder.
  const told = (fields: Partial<WelderRecord>, log = examined(20, 2)) => {
    const welders = [{ ...welder('D101'), ...fields }]
    return atOnce(performanceFlags(log, { welders, wps: [] }, undefined, today)).map(({ message }) => message)
  }
  const entry = (date: string, status: string) => ({ date, status, note: '', by: '' })
  // The first suspension was ended in February, and the repeated entry of the 20th doesn't move
  // the start of the second.
  const statusLog = [
    entry('2026-01-01', 'Suspended'),
    entry('2026-02-01', 'Active'),
    entry('2026-06-14', 'Suspended'),
    entry('2026-06-20', 'Suspended'),
  ]
  assert.equal(suspendedSince({ ...welder('D101'), statusLog }), '2026-06-14')
  assert.deepEqual(told({ status: 'Suspended', statusNote: 'porosity', statusLog }), [
    'Weld 0: welder D101 is suspended (porosity)',
    'Weld 1: welder D101 is suspended (porosity)',
  ])
  // Without a status log no start is known, and all 20 welds are flagged.
  assert.equal(told({ status: 'Suspended' }).length, 20)
  assert.match(told({}).join(), /^Welder D101: 10\.0% repairs over the last 20 examined welds \(alert above 5%\)/)
  assert.deepEqual(told({ status: 'Retraining' }), [])
  // A retest is due on its day, not only after it.
  assert.deepEqual(told({ status: 'Retest scheduled', statusUntil: today }), [
    'Welder D101: retest was due 2026-06-15 — record the result',
  ])
  assert.deepEqual(told({ status: 'Retest scheduled', statusUntil: '2026-06-16' }), [])
})
