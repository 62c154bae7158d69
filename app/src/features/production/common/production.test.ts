/*
 * Checks how weld sizes become inches, and how those inches become totals, averages, bars and a
 * finish date. From the third test on, a small weld log goes through `production` for a fixed
 * period, and the result is read directly or handed on to `averages`, `outputBy` or `forecast`.
 * Today is passed in as a fixed day where it matters, so no result depends on the clock. A weld
 * from the helper counts 4 inches unless the test gives it another size.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import type { WeldRecord } from '../../welding/common/records.ts'
import { weld } from '../../welding/testing/records.ts'
import {
  averages,
  forecast,
  outputBy,
  type Period,
  periodDays,
  production,
  welderAverages,
  weldInches,
} from './production.ts'

/**
 * Thirty days, from a Friday to a Saturday. The empty line class and system let every weld
 * through.
 */
const MAY: Period = { from: '2026-05-01', to: '2026-05-30', lineClass: '', system: '' }
const settings = { unit: 'di', split: 'share', basis: 'welded' }
const welded = (weldDate: string, fields: Partial<WeldRecord> = {}) => weld(weldDate, { weldDate, ...fields })

test('a weld counts by its size, around the pipe or across it', () => {
  const inches = (size: string, od = '', jointType = 'BW') =>
    ['di', 'li'].map(unit => Number(weldInches({ size, od, jointType }, unit).toFixed(1)))
  assert.deepEqual(inches('4'), [4, 14.1])
  assert.deepEqual(inches('6x4'), [6, 20.8])
  // An olet counts its smaller size: 3/4 is 0.75, rounded to 0.8, and around the branch π × 1.05
  // gives 3.3.
  assert.deepEqual(inches('6 X 3/4', '', 'Sockolet'), [0.8, 3.3])
  assert.deepEqual(inches('', '1.125'), [1.1, 3.5])
  assert.deepEqual(inches(''), [0, 0])
})

test('periods end today, the whole job with its last weld', () => {
  // The first three are no real days and must drop out before sorting, or the whole job would
  // begin with the empty one.
  const welds = ['2026-13-05', '', '2026-02-30', '2026-03-09', '2026-06-01'].map(day => welded(day))
  const days = (range: Parameters<typeof periodDays>[0], from = '', to = '') =>
    Object.values(periodDays(range, { from, to }, welds, '2026-05-14')).join(' ')
  assert.equal(days('week'), '2026-05-11 2026-05-14')
  assert.equal(days('month'), '2026-05-01 2026-05-14')
  assert.equal(days('7'), '2026-05-08 2026-05-14')
  assert.equal(days('all'), '2026-03-09 2026-06-01')
  assert.equal(days('custom'), '2026-03-09 2026-05-14')
  assert.equal(days('custom', '2026-04-01', '2026-04-30'), '2026-04-01 2026-04-30')
})

test('two welders share the inches of a weld, or both get all of them', () => {
  // The second weld adds to `welds` and `sizeless`, but brings no inches and no welder.
  const log = [welded('2026-05-04', { welders: 'D101/D102' }), welded('2026-05-05', { welders: '', size: '' })]
  const credited = (split: string) =>
    production(log, MAY, { ...settings, split }).welders.map(({ stamp, inches }) => `${stamp} ${inches}`)
  assert.deepEqual(credited('share'), ['D101 2', 'D102 2'])
  assert.deepEqual(credited('full'), ['D101 4', 'D102 4'])
  const { welds, inches, sizeless } = production(log, MAY, settings)
  assert.deepEqual([welds, inches, sizeless], [2, 4, 1])
})

test('averages are taken over days with welding, working days or calendar days', () => {
  // A Monday, the Saturday after it, and a day that the calendar does not have.
  const log = ['2026-05-04', '2026-05-09', '2026-05-32'].map(day => welded(day, { size: '20' }))
  const perDay = (basis: string) => {
    const job = production(log, MAY, { ...settings, basis })
    return [averages(job.inches, job).day, welderAverages(job.welders[0]!, job, basis).day]
  }
  assert.deepEqual(perDay('welded'), [20, 20])
  // Four whole weeks give 20; of the two days left, Friday the 1st counts and Saturday the 2nd
  // does not, hence 21.
  assert.deepEqual(perDay('workdays'), [40 / 21, 40 / 21])
  assert.deepEqual(perDay('calendar'), [40 / 30, 40 / 30])
})

test('bars stand for every day, week or month of the period, the last sixty at most', () => {
  const job = production([welded('2026-05-04'), welded('2026-05-10')], MAY, settings)
  const bars = (...asked: Parameters<typeof outputBy>) => outputBy(...asked).map(([key, inches]) => `${key} ${inches}`)
  assert.deepEqual(bars('week', MAY, job), [
    '2026-04-27 0',
    '2026-05-04 8',
    '2026-05-11 0',
    '2026-05-18 0',
    '2026-05-25 0',
  ])
  // Months are stepped from the first of each, so a period that starts on the 31st skips none.
  assert.deepEqual(bars('month', { from: '2026-03-31', to: '2026-05-01' }, job), [
    '2026-03 0',
    '2026-04 0',
    '2026-05 8',
  ])
  const days = bars('day', { from: '2025-01-01', to: '2026-05-30' }, job)
  assert.deepEqual([days.length, days.at(-1)], [60, '2026-05-30 0'])
})

test('what is left is done at the pace of the period', () => {
  const log = [welded('2026-05-04', { size: '30' }), weld('open', { weldDate: '', size: '8' })]
  const job = production(log, MAY, settings)
  const left = { inches: 8, welds: 1 }
  // 30 inches in 30 calendar days is one a day, so the 8 left take 8 days from 30 May.
  assert.deepEqual(forecast(log, MAY, job, 'di', '2026-05-30'), { ...left, done: '2026-06-07' })
  const idle = production([], MAY, settings)
  // Without output the division gives Infinity, which is beyond the foreseeable limit, so no date
  // is told.
  assert.deepEqual(forecast(log, MAY, idle, 'di', '2026-05-30'), { ...left, done: undefined })
})
