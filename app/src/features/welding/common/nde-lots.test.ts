/*
 * Builds lots from small lists of welds and compares their labels, keys, contents and sample
 * sizes. Most cases pass through two helpers that share one WPS register: one builds the lots
 * under given settings, the other turns each lot into its label and weld count. The order of the
 * expected labels matters, since lots come in the order in which each first receives a weld.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { project, weld, welds, wps } from '../testing/records.ts'
import { buildLots, lotLabel, requiredCount } from './nde-lots.ts'
import type { LotDimension, WeldingSettings, WeldRecord } from './records.ts'

/**
 * The empty process puts WPS-2 in the same lot as a WPS that is not registered at all.
 */
const registers = { wps: [wps('WPS-1', { process: 'GTAW/SMAW' }), wps('WPS-2', { process: '' })] }

const lots = (settings: WeldingSettings, list: WeldRecord[]) => buildLots(project(settings), list, registers)

const labels = (lotBy: LotDimension[] | undefined, ...list: WeldRecord[]) =>
  lots({ lotBy }, list).map(lot => `${lotLabel(lot)}: ${lot.welds.length}`)

test('welds fall into one lot for each line class and welder, or as the project groups them', () => {
  const two = weld(1, { welders: 'D101/d102' })
  const one = weld(2, { lineClass: 'b2', wps: 'wps-1 ' })
  const unregistered = weld(3, { lineClass: '', welders: '', wps: 'WPS-9' })
  const noWps = weld(4, { lineClass: '', welders: '', wps: '' })
  const all = [two, one, unregistered, noWps]

  // Four welds fill five places, because the first counts for both D101 and D102.
  assert.deepEqual(labels(undefined, ...all), [
    'Line class B2, welder D101 (RT): 2',
    'Line class B2, welder D102 (RT): 1',
    'Line class —, welder — (RT): 2',
  ])
  assert.deepEqual(labels(['wps'], ...all), ['WPS WPS-1 (RT): 2', 'WPS WPS-9 (RT): 1', 'WPS — (RT): 1'])
  assert.deepEqual(labels(['process'], ...all, weld(5, { wps: 'WPS-2' })), [
    'GTAW/SMAW (RT): 2',
    'process unknown (WPS not in register) (RT): 2',
    'no WPS (RT): 1',
  ])
  assert.deepEqual(labels([], ...all), ['Project (RT): 4'])
  assert.deepEqual(labels(['spool' as LotDimension], ...all), ['Project (RT): 4'])
  // A setting that is no list falls back to line class and welder, whereas a list with only
  // unknown names groups by nothing. The label keeps the first weld's spelling, b2; only the key
  // is in capitals.
  assert.deepEqual(labels('welder' as unknown as LotDimension[], one), ['Line class b2, welder D101 (RT): 1'])
  assert.equal(lots({}, all)[0]?.key, 'B2|D101|||RT')
})

test('a welder named twice, for root and cap, counts once', () => {
  assert.deepEqual(labels(undefined, weld(1, { welders: 'D101 / d101' })), ['Line class B2, welder D101 (RT): 1'])
})

test('only complete welds that need NDE are in a lot', () => {
  const list = [
    weld(1, { weldDate: '' }),
    weld(2, { visual: 'Reject' }),
    weld(3, { ndeExcluded: true }),
    weld(4, { visual: '' }),
  ]
  assert.deepEqual(lots({}, list)[0]?.welds, [list[3]])
})

test('the strictest percentage among its welds holds for the whole lot', () => {
  const branches = { jointType: 'BR', lineClass: '', action: 'method', method: '', pct: '20', reason: '' } as const
  const [lot] = lots({ jointRules: [branches] }, [...welds(10), weld(11, { jointType: 'Olet' })])
  assert.deepEqual(lot?.rule, { method: 'RT', pct: 20 })
  assert.equal(lotLabel(lot!), 'Line class B2 BR, welder D101 (RT)')
  // 20% of 11 welds is 2.2, so 3 are needed.
  assert.equal(requiredCount(lot!), 3)

  const byMT = ['SW', 'BR'].map(jointType => ({ ...branches, jointType, method: 'MT' }))
  const small = [weld(1, { jointType: 'SW' }), weld(2, { jointType: 'Sockolet' })]
  assert.deepEqual(lots({ lotBy: [], jointRules: byMT }, small).map(lotLabel), ['SW joints (MT)'], 'its first weld')
})

test('the sample is rounded up to whole welds, exactly', () => {
  // In floating point 750 × 4.4 / 100 comes out slightly above 33, and rounding up without
  // trimming it first would ask for 34.
  const counts = [
    [20, 5, 1],
    [21, 5, 2],
    [7, 10, 1],
    [750, 4.4, 33],
    [40, 0, 0],
    [3, 100, 3],
  ] as const
  for (const [count, pct, needed] of counts) {
    assert.equal(requiredCount({ welds: welds(count), rule: { method: 'RT', pct } }), needed, `${pct}% of ${count}`)
  }
})
