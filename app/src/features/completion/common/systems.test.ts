/*
 * Tests systemStatus, and the functions that read its checks, on small projects made by hand. A
 * test gives ofSteam only the lists it is about; the others stay empty, the steps are run to their
 * end, and the checks of the system "Steam" come back. told shortens them to one text per check,
 * such as "0/1: TP-1", and leaves out those that cover nothing, so that a missing key means "not
 * concerned". The last test feeds such checks to completionFlags.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { atOnce } from '../../../base/kernel/common/steps.ts'
import { newNcr } from '../../ncrs/common/ncrs.ts'
import type { ExamEntry } from '../../welding/common/records.ts'
import { project, weld } from '../../welding/testing/records.ts'
import { completionFlags } from './completion-findings.ts'
import { blocking, doneText, percentDone, type SystemCheck, type SystemRecords, systemStatus } from './systems.ts'

/**
 * By default an examination that was asked for and has no result yet. The given fields come last
 * and win.
 */
const exam = (fields: Partial<ExamEntry>): ExamEntry => ({ method: 'PT', result: '', report: '', date: '', ...fields })

/**
 * The given lists are spread after the empty ones and replace them; in the other order every test
 * would see an empty project.
 */
const ofSteam = (records: Partial<SystemRecords>): SystemCheck[] =>
  atOnce(
    systemStatus({
      ...{ project: project(), welds: [], testPacks: [], punch: [], joints: [], ncrs: [] },
      ...records,
    })('Steam'),
  )

/** "2/3: W-2, W-3" of each check that covers anything. */
const told = (checks: readonly SystemCheck[]) =>
  Object.fromEntries(
    checks
      .filter(({ open, total }) => open.length > 0 || total)
      .map(check => [check.k, `${doneText(check)}: ${check.open.map(({ name }) => name).join(', ')}`]),
  )

/**
 * The drawing is blank so that no pack, joint or NCR reaches the weld through it, unless a test
 * sets one.
 */
const steam = (number: string, fields = {}) => weld(number, { system: 'Steam', drawing: '', ...fields })

test('a weld is open until it is accepted by every method', () => {
  const selected = { ndeSelected: true, ndeMethod: 'RT' }
  // The first eight welds belong to the system. The last does not, because "steam" and "Steam" are
  // different names here.
  const welds = [
    steam('sound', { ...selected, ndeResult: 'Accept' }),
    steam('repaired', { ...selected, ndeResult: 'Repaired - Accept' }),
    steam('awaited', selected),
    steam('not selected, rejected', { ndeResult: 'Reject' }),
    steam('PT rejected', { exams: [exam({ result: 'Reject' })] }),
    steam('PT repaired', {
      exams: [exam({ result: 'Reject', date: '2026-05-01' }), exam({ result: 'Accept', date: '2026-05-09' })],
    }),
    steam('PWHT awaited', { exams: [exam({ method: 'PWHT' })] }),
    steam('not welded', { weldDate: '' }),
    weld('of another system', { system: 'steam', visual: '' }),
  ]
  const checks = ofSteam({ welds })
  // Five welds need NDE and three of them are open: the comma in "not selected, rejected" is part
  // of one name.
  assert.deepEqual(told(checks), {
    welds: '7/8: not welded',
    nde: '2/5: awaited, not selected, rejected, PT rejected',
  })
  // Only checks with a total count: 7 of 8 welds and 2 of 5 examinations make 9 of 13, or 69
  // percent.
  assert.equal(percentDone(checks), 69)
})

test('where all welds are examined, one that nobody selected is open as well', () => {
  const checks = ofSteam({
    project: project({ defaultPct: 100 }),
    welds: [steam('forgotten'), steam('on hold', { ndeExcluded: true })],
  })
  // The weld on hold is not needed at all, so it is missing from the total as well as from the
  // open ones.
  assert.equal(told(checks).nde, '0/1: forgotten')
})

test('welds of a log without systems belong to the system of their test pack', () => {
  // The rejected visual makes each weld unfinished, so that whichever belongs to the system shows
  // up by name.
  const on = (drawing: string, system = '') => weld(drawing, { drawing, system, visual: 'Reject' })
  const pack = { id: 'tp', projectId: 'p', number: 'TP-1', system: 'Steam', drawings: 'ISO-1, ISO-2' }
  const welds = [on('ISO-1'), on('ISO-2', 'Water'), on('ISO-3')]
  // ISO-2 is on a drawing of the pack, but a system that the weld names itself comes first. ISO-3
  // is in no pack and stays without a system.
  assert.equal(told(ofSteam({ welds, testPacks: [pack] })).welds, '0/1: ISO-1 (ISO-1)')
})

test('a test pack that names no system has to be accepted for those of its welds', () => {
  const pack = { id: 'tp', projectId: 'p', number: 'TP-1', drawings: 'ISO-1', status: 'Planned' } as const
  const welds = [weld('1', { drawing: 'ISO-1', system: 'Steam' }), weld('2', { drawing: 'ISO-2', system: 'Steam' })]
  assert.equal(told(ofSteam({ welds, testPacks: [pack] })).packs, '0/1: TP-1')
  // No weld is on ISO-3, so the pack reaches no system and told has no entry for it.
  assert.equal(told(ofSteam({ welds, testPacks: [{ ...pack, drawings: 'ISO-3' }] })).packs, undefined)
})

test('a share of PMI that is examined leaves no weld open', () => {
  // Ten percent of the ten alloy welds below is one weld, so a single accepted examination is
  // enough.
  const sampled = project({ heatRules: [{ label: 'Alloy', pNos: '5A', pmi: true, pmiPct: '10' }] })
  // Array.from passes a value and an index; only the index matters, and only the weld at 0 gets
  // the examination.
  const alloy = (done: boolean) => (_: unknown, at: number) =>
    steam(`W-${at}`, { pNo: '5A', exams: done && at === 0 ? [exam({ method: 'PMI', result: 'Accept' })] : [] })
  const open = (done: boolean) =>
    ofSteam({ project: sampled, welds: Array.from({ length: 10 }, alloy(done)) }).find(({ k }) => k === 'heat')!.open
  assert.equal(open(false).length, 10)
  assert.equal(open(true).length, 0)
})

test('joints, punch items and NCRs belong to a system by its packs, its drawings or its welds', () => {
  const of = { projectId: 'p' }
  const checks = ofSteam({
    welds: [steam('1', { drawing: 'ISO-1' }), steam('2')],
    testPacks: [
      { ...of, id: 'a', number: 'TP-1', system: 'Steam', status: 'Accepted' },
      { ...of, id: 'b', number: 'TP-2', system: 'Water' },
    ],
    joints: [
      { ...of, id: '1', tag: 'by pack', packId: 'a' },
      { ...of, id: '2', tag: 'by drawing', drawing: 'iso-1 ' },
      { ...of, id: '3', tag: 'without a drawing' },
    ],
    punch: [
      { ...of, id: '1', number: 'by pack', packId: 'a', system: 'Steam', category: 'A' },
      { ...of, id: '2', number: 'by system', system: 'Steam', category: 'B' },
      { ...of, id: '3', number: 'of water', packId: 'b', category: 'A' },
    ],
    ncrs: [
      newNcr({ ...of, id: '1', ref: 'NCR-1', weldNo: '1', status: 'Closed' }),
      newNcr({ ...of, id: '2', ref: 'NCR-2', location: 'ISO-1, support 4' }),
      newNcr({ ...of, id: '3', ref: 'NCR-3', location: 'ISO-10' }),
    ],
  })
  // "iso-1 " matches ISO-1 in spite of case and space, while ISO-10 does not. The weld without a
  // drawing does not draw in the joint without one, and the punch item that matches by pack and by
  // system counts once.
  assert.deepEqual(told(checks), {
    welds: '2/2: ',
    packs: '1/1: ',
    joints: '0/2: by pack, by drawing',
    ncr: '1/2: NCR-2',
    punchA: '0/1: by pack',
    punchB: '0/1: by system',
  })
  // Joints, NCRs and A punch keep both certificates back; the B punch is added for the handover
  // only.
  assert.deepEqual([blocking(checks, 'mc').length, blocking(checks, 'ho').length], [3, 4])
})

test('a certified system that has open items again is found, unless they were accepted', () => {
  const checks = ofSteam({ welds: [steam('1', { ndeSelected: true }), steam('2', { visual: '' })] })
  // Pauses once before it answers, as the real steps do, so completionFlags has to pass the pause
  // on to reach the checks.
  function* statusOf() {
    yield
    return checks
  }
  const found = (exceptions: string[]) => {
    const mc = { date: '2026-05-01', by: 'Ann Lee', exceptions, to: '' }
    return atOnce(completionFlags([{ id: '1', projectId: 'p', system: 'Steam', mc }], () => statusOf()))
  }
  assert.deepEqual(
    found([]).map(({ message }) => message),
    [
      'System Steam has an MC certificate (2026-05-01) but now shows open items: welds complete and visually accepted (1), NDE results in and accepted (1)',
    ],
  )
  // Any accepted exception silences the flag; its text is not compared with what is open.
  assert.deepEqual(found(['RT by Smith NDT']), [])
})
