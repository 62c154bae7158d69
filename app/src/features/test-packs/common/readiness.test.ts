/*
 * Runs the readiness checks of a test pack on small made-up projects and compares which checks
 * fail, and often their exact wording. The default pack and records pass every check, so whatever
 * fails in a test comes from the fields that the test replaces. Those go through judge, which
 * builds the records and judges one pack on a fixed day; open then keeps only the failures that no
 * waiver covers, keyed by check. The later tests turn to time: what a passed test leaves behind
 * it, and what a waiver covers.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import type { DrawingRecord } from '../../drawings/common/records.ts'
import { instrument } from '../../instruments/testing/records.ts'
import { newNcr } from '../../ncrs/common/ncrs.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { exam, project, weld } from '../../welding/testing/records.ts'
import type { ReadinessRecords } from './pack-records.ts'
import { readinessOfPacks } from './readiness.ts'
import type { PackWaiver, PunchRecord, TestPackRecord } from './records.ts'

/**
 * Fixed, so that results do not change with the calendar. The checks use it only for gauges, and
 * only while the pack has no test day that counts.
 */
const TODAY = '2026-06-01'

/** Walked down, on ISO-1. */
const pack = (fields: Partial<TestPackRecord> = {}): TestPackRecord => ({
  ...{ id: 'tp', projectId: 'p', number: 'TP-001', drawings: 'ISO-1', walkdownSig: 'sig', walkdownDate: '2026-05-30' },
  ...fields,
})

const records = (fields: Partial<ReadinessRecords> = {}): ReadinessRecords => ({
  project: project({ defaultPct: 5 }),
  ...{ welds: [weld(1)], ncrs: [], punch: [], drawings: [], equipment: [] },
  ...fields,
})

/**
 * The first argument replaces whole lists of records, the second single fields of the pack. Each
 * call indexes its records anew, so nothing worked out for one case reaches the next.
 */
const judge = (given: Partial<ReadinessRecords>, fields: Partial<TestPackRecord> = {}) =>
  readinessOfPacks(records(given))(pack(fields), TODAY)

/** What fails and is not waived, by its key. */
const open = (...given: Parameters<typeof judge>): Record<string, string> =>
  Object.fromEntries(
    judge(...given)
      .checks.filter(({ ok, waived }) => !ok && !waived)
      .map(({ key, detail }) => [key, detail]),
  )

const ncr = (weldNo: string, location = '', fields = {}) =>
  newNcr({ id: weldNo + location, projectId: 'p', ref: 'NCR-1', weldNo, location, ...fields })

/**
 * As it stands it holds up the default pack: category A, open, and tied to it by packId. In
 * category B or C it would hold up nothing.
 */
const punch = (fields: Partial<PunchRecord> = {}): PunchRecord => ({
  ...{ id: 'pl', projectId: 'p', number: 'PL-001', category: 'A', packId: 'tp', status: 'Open', raised: '2026-05-20' },
  ...fields,
})

const drawing = (fields: Partial<DrawingRecord> = {}): DrawingRecord => ({
  ...{ id: 'd', projectId: 'p', number: 'ISO-1', type: 'Isometric', rev: '2', revDate: '', status: 'IFC', title: '' },
  ...{ notes: '', history: [], doc: '' },
  ...fields,
})

/**
 * For the cases that bring no settings; those of a case replace these whole and are not added to
 * them.
 */
const ready = { defaultPct: 5 }

test('a pack is ready only when nothing of its welds is open', () => {
  // The expected record is compared in full, so each case also shows that no other check fails. A
  // missing visual, for one, opens "welds" and leaves "nde" alone.
  const cases: [what: string, fields: Partial<WeldRecord>, expected: Record<string, string>, settings?: object][] = [
    ['sound', {}, {}],
    ['not welded', { weldDate: '' }, { welds: '1 not welded or no visual accept: 1 (ISO-1)' }],
    ['visual pending', { visual: '' }, { welds: '1 not welded or no visual accept: 1 (ISO-1)' }],
    ['selected, no result', { ndeSelected: true }, { nde: '1 awaiting or rejected NDE: 1 (ISO-1)' }],
    ['repaired', { ndeSelected: true, ndeResult: 'Repaired - Accept' }, {}],
    ['rejected, selected by nobody', { ndeResult: 'Reject' }, { nde: '1 awaiting or rejected NDE: 1 (ISO-1)' }],
    ['all are examined', {}, { nde: '1 awaiting or rejected NDE: 1 (ISO-1)' }, { defaultPct: 100 }],
    ['all are examined, this one too', { ndeResult: 'Accept' }, {}, { defaultPct: '100%' }],
    ['all but the excluded', { ndeExcluded: true }, {}, { defaultPct: 100 }],
    ['PT rejected', { exams: [exam('PT', 'Reject')] }, { nde: '1 awaiting or rejected NDE: 1 (ISO-1)' }],
    ['PT repaired and accepted', { exams: [exam('PT', 'Repaired - Accept')] }, {}],
    ['PT rejected, accepted later', { exams: [exam('PT', 'Reject'), exam('PT', 'Accept')] }, {}],
    ['on hold', { hold: true }, { holds: '1 on hold: 1 (ISO-1)' }],
    ['PWHT due', {}, { heat: '1 still due: 1 (ISO-1) PWHT' }, { heatRules: [{ pwht: true }] }],
    ['PWHT done', { exams: [exam('PWHT', 'Accept')] }, {}, { heatRules: [{ pwht: true }] }],
    ['cut out', { visual: 'Reject', notes: 'Cut out and welded anew as 1 RW' }, {}, { heatRules: [{ pwht: true }] }],
  ]
  for (const [what, fields, expected, settings = ready] of cases)
    assert.deepEqual(open({ welds: [weld(1, fields)], project: project(settings) }), expected, what)
  // This field of the pack switches on a check of its own, apart from "heat", which applies where
  // the project's rules ask for treatment or tests.
  assert.deepEqual(Object.keys(open({}, { pwht: 'Yes' })), ['pwht'])
})

test('a pack holds the welds of its drawings and those put into it, but none taken out', () => {
  // Weld 1 matches ISO-1 despite case and spaces, and weld 2 is on it but gets taken out by its
  // id. Weld 3 is on another drawing and belongs through testPack; 4 and 5 have no tie to the
  // pack. That leaves 1 and 3.
  const welds = [
    weld(1, { drawing: ' iso-1 ' }),
    weld(2),
    weld(3, { drawing: 'ISO-2', testPack: 'tp' }),
    weld(4, { drawing: 'ISO-2' }),
    weld(5, { drawing: '' }),
  ]
  const { welds: own, excluded } = judge({ welds }, { excludeWelds: ['2'] })
  assert.deepEqual([own.map(({ id }) => id), excluded], [['1', '3'], 1])
  // Without welds the "listed" check does not apply, so the pack gets one plain sentence and no
  // count.
  assert.deepEqual(open({ welds: [] }, { drawings: '' }), { welds: 'no welds in this pack yet' })
  // Misspelt, a drawing would leave its welds out unseen.
  assert.deepEqual(open({}, { drawings: 'ISO-1; ISO-02' }), { listed: '1 without welds in the log: ISO-02' })
})

test('PMI or hardness tests of a share of the welds hold a pack up only while the sample is short', () => {
  const rules = (pct: string) =>
    project({ defaultPct: 5, heatRules: [{ pmi: true, pmiPct: pct, ht: true, htMax: '200', htPct: pct }] })
  const exams = [exam('PMI', 'Accept'), exam('HT', 'Accept')]
  // Only weld 0 has its tests. One of ten meets a share of 10 percent; 20 percent asks for two,
  // and then all nine untested welds count as due. The detail names eight of them, hence the
  // ellipsis at the end of the pattern.
  const welds = Array.from({ length: 10 }, (_, at) => weld(at, at ? {} : { exams }))
  assert.deepEqual(open({ welds, project: rules('10') }), {})
  assert.match(open({ welds, project: rules('20') }).heat ?? '', /^9 still due: 1 \(ISO-1\) HT\/PMI.*…$/)
})

test('an NCR holds up the welds that it is about', () => {
  // Two welds share the number 4, but only the one on ISO-1 is in the pack, so the location has to
  // tell which is meant. NCRs without a weld number are matched by pack number or drawing, and
  // ISO-10 must not pass for ISO-1.
  const welds = [weld(4), { ...weld(4, { drawing: 'ISO-2' }), id: 'other' }]
  for (const [found, isOpen] of [
    [ncr('4'), true],
    [ncr('4', 'ISO-1 / S3'), true],
    [ncr('4', 'ISO-2 / S3'), false],
    [ncr('3, 4'), true],
    [ncr('4', '', { status: 'Closed' }), false],
    [ncr('', 'TP-001'), true],
    [ncr('', 'Elbow on ISO-1'), true],
    [ncr('', 'ISO-10'), false],
  ] as const)
    assert.equal('ncr' in open({ welds, ncrs: [found] }), isOpen, `${found.weldNo} ${found.location}`)
})

test('drawings on hold and welds on an older revision hold a pack up once drawings are registered', () => {
  // Gives the detail of the drawings check alone, or undefined where it passes or does not apply.
  const issue = (welds: WeldRecord[], fields: Partial<DrawingRecord>) =>
    open({ welds, drawings: [drawing(fields)] }).drawings
  assert.equal(issue([weld(1, { isoRev: '2' })], { number: 'iso.1' }), undefined)
  assert.equal(issue([weld(1, { isoRev: '1' })], {}), '1 drawing issue: ISO-1: 1 weld on rev ≠ 2')
  assert.equal(issue([weld(1)], { status: 'Hold' }), '1 drawing issue: ISO-1 Hold')
  // The register has to hold some drawing, here ISO-9, or the check would not apply at all.
  assert.equal(issue([weld(1)], { number: 'ISO-9' }), '1 drawing issue: ISO-1 not in register')
})

test('what comes after a passed test makes it no worse, but a failed one is judged anew', () => {
  // Everything here dates from after the test of 2026-05-15: the NCR and the new revision from the
  // 25th, the punch item from the 20th, when the calibration also runs out.
  const later = {
    welds: [weld(1, { isoRev: '1' })],
    ncrs: [ncr('1', '', { date: '2026-05-25' })],
    punch: [punch()],
    drawings: [drawing({ revDate: '2026-05-25' })],
    equipment: [instrument('PG-1', { calDue: '2026-05-20' })],
  }
  const tested = { testDate: '2026-05-15', gauges: 'PG-1' }
  assert.deepEqual(open(later, { ...tested, result: 'Pass' }), {})
  const all = ['ncr', 'punch', 'gauges', 'drawings']
  // A failed test gives no test day, so nothing counts as later and the gauge is judged on TODAY.
  // The keys come in the order of PACK_CHECKS.
  assert.deepEqual(Object.keys(open(later, { ...tested, result: 'Fail', status: 'Failed' })), all)
  assert.deepEqual(Object.keys(open(later, { gauges: 'PG-1' })), all)
  assert.equal(open({}, { gauges: 'PG-7' }).gauges, '1 gauge problem: PG-7 not in the equipment register')
  // The calibration is still good until 2027, so only the status can fail the gauge. After a
  // passed test that status no longer counts.
  const aside = { equipment: [instrument('PG-1', { calDue: '2027-01-01', status: 'Quarantined' })] }
  assert.equal(open(aside, { gauges: 'PG-1' }).gauges, '1 gauge problem: PG-1 is quarantined')
  assert.equal(open(aside, { ...tested, result: 'Pass' }).gauges, undefined)
})

test('a waiver covers what was open when it was given', () => {
  const waiver = (fields: Partial<PackWaiver>): PackWaiver => ({ reason: '', by: '', date: '2026-05-22', ...fields })
  // The punch waiver goes by the day an item was raised: the 20th is covered, the 23rd is not. The
  // NDE waiver goes by key, which is "1" while weld 1 awaits its result and "1 rejected" after a
  // reject.
  const waived = { waivers: { punch: waiver({}), nde: waiver({ covers: ['1'] }) } }
  const pending = weld(1, { ndeSelected: true })
  assert.equal(judge({ welds: [pending], punch: [punch()] }, waived).ready, true)
  assert.deepEqual(Object.keys(open({ punch: [punch(), punch({ id: 'b', raised: '2026-05-23' })] }, waived)), ['punch'])
  // One item that is not covered, here weld 2, undoes the waiver for the whole check.
  assert.deepEqual(Object.keys(open({ welds: [pending, weld(2, { ndeSelected: true })] }, waived)), ['nde'])
  // It was awaited then, and has come in as a reject.
  assert.deepEqual(Object.keys(open({ welds: [weld(1, { ndeResult: 'Reject' })] }, waived)), ['nde'])
})
