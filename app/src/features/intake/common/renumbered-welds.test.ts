/*
 * Each test writes its weld logs as short strings, runs them one after another through
 * applyWeldRows on one shared array of records, and checks which number each record ends up with.
 * A radiograph report labelled with the weld's first number serves as a tag, so a record can still
 * be told after renumbering. Alongside that, the tests count the welds put to the user as unsure.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { atOnce } from '../../../base/kernel/common/steps.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { project } from '../../welding/testing/records.ts'
import { applyWeldRows } from './weld-rows.ts'

/** "3 B2 05-02 H1": number, welder, day and heat. A weld that nobody has made yet has its number alone. */
const rowsOf = (log: string) =>
  log.split(', ').map(weld => {
    const [weldNo = '', welders = '', day = '', heat1 = ''] = weld.split(' ')
    // A weld not made yet, such as "2", keeps an empty date; without the guard it would be
    // "2026-".
    return { weldNo, drawing: 'ISO-1', size: '4', welders, weldDate: day && `2026-${day}`, heat1 }
  })

function take(log: string, welds: WeldRecord[], others = {}) {
  const rows = rowsOf(log).map(row => ({ ...row, ...others }))
  return atOnce(applyWeldRows(rows, { project: project(), welds, newId: () => `id${welds.length}` }))
}

/** Where the radiographs are that were taken after the first log, named by the numbers of then, once more logs are in. */
function radiographs(...[first = '', ...later]: string[]) {
  const welds: WeldRecord[] = []
  // The array is filled in place, so later logs meet these same records, and their reports are set
  // only after this call.
  take(first, welds)
  // The sheet is known from the drawing.
  for (const weld of welds) Object.assign(weld, { sheet: '2', ndeReport: weld.weldDate && `RT-${weld.weldNo}` })
  // Logs are applied in order, each on what the one before left; only the last one's count of
  // unsure welds is returned.
  const asked = later.map(log => [...(take(log, welds).unsure ?? [])].length).at(-1)
  // Welds that later logs add have no report and drop out. A former number ends in a bracket that
  // may hold today's date, so it is replaced by a fixed word.
  const found = welds
    .filter(({ ndeReport }) => ndeReport)
    .map(({ weldNo, ndeReport }) => `${weldNo!.replace(/\(.+\)/, '(former)')} ${ndeReport}`)
  return [found.join(', '), asked]
}

/**
 * Neighbours share a welder, a day or a heat, so no single fact tells all four apart.
 */
const MADE = '1 A1 05-01 H1, 2 B2 05-02 H1, 3 A1 05-02 H2, 4 C3 05-04 H2'
const AS_BEFORE = '1 RT-1, 2 RT-2, 3 RT-3, 4 RT-4'

test('a radiograph stays with its weld where the next log counts anew, and nothing but the log tells so', () => {
  // Number 2 is now a weld without facts, so the old 2, 3 and 4 must be found again as 3, 4 and 5.
  const anew = '1 A1 05-01 H1, 2, 3 B2 05-02 H1, 4 A1 05-02 H2, 5 C3 05-04 H2'
  const moved = '1 RT-1, 3 RT-2, 4 RT-3, 5 RT-4'
  const cases: Record<string, [logs: string[], found: string]> = {
    'one more before the second': [[anew], moved],
    'that is made already': [[anew.replace('2,', '2 C3 05-08 H3,')], moved],
    'and the log before it comes once more': [[anew, MADE], moved],
    'from the other end': [
      ['1 C3 05-04 H2, 2 A1 05-02 H2, 3 B2 05-02 H1, 4 A1 05-01 H1'],
      '4 RT-1, 3 RT-2, 2 RT-3, 1 RT-4',
    ],
    'or an older one': [[anew, '1 A1 05-01 H1, 2 B2 05-02 H1, 3, 4'], moved],
    'and the next week brings more': [[anew, `${anew}, 6 B2 05-12 H3`], moved],
  }
  for (const [name, [logs, found]] of Object.entries(cases))
    assert.deepEqual(radiographs(MADE, ...logs), [found, 0], name)
})

test('a log that is corrected counts nothing anew, and is not questioned', () => {
  // Each log changes one kind of fact and leaves the numbers, so the other facts still match the
  // record.
  const corrected: Record<string, string> = {
    'a welder': MADE.replace('2 B2', '2 C3'),
    'a welder of all his welds': MADE.replaceAll('A1', 'A11'),
    'a day': MADE.replace('2 B2 05-02', '2 B2 04-29'),
    'all days': MADE.replaceAll(/05-0(\d)/g, (_, day) => `05-0${Number(day) + 1}`),
    heats: MADE.replaceAll('H1', 'H7'),
    'two welders that were mixed up': MADE.replace('2 B2', '2 A1').replace('3 A1', '3 B2'),
  }
  for (const [name, log] of Object.entries(corrected)) assert.deepEqual(radiographs(MADE, log), [AS_BEFORE, 0], name)
  // With a row for each pass.
  const passes = '1 A1 05-01 H1, 1 B2 05-09 H1'
  assert.deepEqual(radiographs(passes, passes), ['1 RT-1', 0])
})

test('where a log tells of another weld by a number, and not what became of the first, the user is asked', () => {
  // Row 3 differs from weld 3 in welder, day and heat, and no row shows the old weld 3 under
  // another number.
  assert.deepEqual(radiographs(MADE, '3 C3 05-11 H5, 5 B2 05-12 H5'), [AS_BEFORE, 1])
  // A week's log has welds of before once more, as they were examined, and that of the next week the last one.
  const week = '3 B2 05-02 H1, 4 A1 05-02 H2, 6 B2 05-12 H5'
  // Old weld 3 takes number 4, while old weld 4 is not in this log and so waits under a former
  // number until the next log names it 5.
  assert.deepEqual(radiographs(MADE, week), ['1 RT-1, 3 RT-2, 4 RT-3, 4 (former) RT-4', 0])
  assert.deepEqual(radiographs(MADE, week, '5 C3 05-04 H2, 7 B2 05-19 H5'), ['1 RT-1, 3 RT-2, 4 RT-3, 5 RT-4', 0])
})

test('a reject is not answered by a weld of another size, which has its number now', () => {
  const questioned = (size: string) => {
    const welds: WeldRecord[] = []
    take('4 C3 05-04 H2', welds, { ndeResult: 'Rej', ndeDate: '2026-05-05' })
    const { unsure } = take('4 B2 05-20 H5', welds, { ndeResult: 'Acc', ndeDate: '2026-05-21', size })
    return [unsure?.size, welds.length]
  }
  // With the same size the later weld becomes a second record and nothing is asked; with size 10
  // the single record stays and is questioned.
  assert.deepEqual(
    [questioned('4'), questioned('10')],
    [
      [0, 2],
      [1, 1],
    ],
  )
})
