/*
 * Runs the traveler code on records made in memory and compares what comes out as short strings,
 * so a failed case shows both texts side by side. Most tests are tables: a row holds the input and
 * the expected "state: text" or "severity: message", and a loop feeds the rows through
 * travelersOf. The small builders at the top fill in the fields that a case does not care about.
 * From there, results are checked at three depths: the steps of one traveler, the spools that
 * spoolsOfLog finds in the log, and the flags that spoolFlags draws from finished travelers.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import type { CoatingReportRecord } from '../../coatings/common/records.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { exam, project, weld } from '../../welding/testing/records.ts'
import { BLANK_SPOOL, spoolsOfLog } from './new-spools.ts'
import type { SignedStep, SpoolRecord } from './records.ts'
import { spoolFlags } from './spool-checks.ts'
import type { StageKey } from './stages.ts'
import { travelersOf } from './travelers.ts'

/**
 * The spool number doubles as the id, and the given fields come last, so a case can replace any
 * default.
 */
const spool = (spoolNo: string, fields: Partial<SpoolRecord> = {}): SpoolRecord => ({
  ...BLANK_SPOOL,
  id: spoolNo,
  projectId: 'p',
  created: '2026-05-01',
  spoolNo,
  ...fields,
})

/**
 * A plain sign-off. An N/A mark is made of it by passing done: undefined along with na: true.
 */
const signed = (fields: Partial<SignedStep> = {}): SignedStep => ({
  done: true,
  date: '2026-05-02',
  by: 'QC',
  note: '',
  ...fields,
})

const on = (spool: string, weldNo: string, fields: Partial<WeldRecord> = {}) => weld(weldNo, { spool, ...fields })

/**
 * Spread beneath the fields of a case, which therefore replace a whole group such as holiday,
 * never a single value inside it.
 */
const BLANK_REPORT = {
  ambient: [],
  coats: [],
  profile: { min: '', max: '', readings: [] },
  holiday: { voltage: '', result: '', count: '' },
}

/**
 * P-No. 4 asks for PWHT on the weld itself. P-No. 8 asks for PMI on 10 percent, so one such weld
 * without a PMI exam owes nothing, while a rejected PMI still counts as bad.
 */
const HEAT = {
  heatRules: [
    { pNos: '4', pwht: true },
    { pNos: '8', pmi: true, pmiPct: '10' },
  ],
}

test('the weld log tells five of the steps', () => {
  // A row is the step, the fields of its welds, and the outcome. The weld rows show how field
  // welds count: beside a shop weld they are left out, so one welded shop weld and two open field
  // welds give 1/1, but a spool with nothing except FW-1 and FW-2 counts both and gives 1/2.
  const cases: [StageKey, Partial<WeldRecord>[], string][] = [
    ['fitup', [], 'todo: no welds on this spool in the weld log'],
    ['fitup', [{ weldDate: '' }, { weldDate: '', fitUp: 'Accept' }, {}], 'partial: 2/3 fit up'],
    ['fitup', [{ fitUp: 'Reject' }, {}], 'bad: 1 fit-up rejected'],
    ['weld', [{}, {}], 'done: 2/2 welded'],
    ['weld', [{}, { weldNo: 'FW-2', weldDate: '' }, { notes: 'Field fit weld', weldDate: '' }], 'done: 1/1 welded'],
    ['weld', [{ weldNo: 'FW-1' }, { weldNo: 'FW-2', weldDate: '' }], 'partial: 1/2 welded'],
    ['vt', [{ visual: 'Reject' }, { visual: 'Reject' }], 'bad: 2 welds failed visual'],
    ['nde', [{}, { ndeExcluded: true, ndeSelected: true }], 'na: no NDE required'],
    ['nde', [{ ndeSelected: true }, { exams: [exam('PT', 'Accept')] }], 'partial: 1/2 NDE accepted'],
    ['nde', [{ ndeSelected: true, ndeResult: 'Repaired - Accept' }], 'done: 1/1 NDE accepted'],
    ['nde', [{ exams: [exam('PT', 'Repaired - Accept'), exam('MT', 'Accept')] }], 'done: 1/1 NDE accepted'],
    ['nde', [{ ndeSelected: true, ndeResult: 'Reject' }], 'bad: 1 NDE reject open'],
    ['nde', [{ exams: [exam('PT', 'Reject', { report: 'PT-1' })] }], 'bad: 1 NDE reject open'],
    ['nde', [{ exams: [exam('PT', 'Reject', { report: 'PT-1' }), exam('PT', 'Accept')] }], 'done: 1/1 NDE accepted'],
    // All welds of the line class are examined, though nobody has selected them yet.
    ['nde', [{ lineClass: 'F1' }], 'todo: 0/1 NDE accepted'],
    ['pwht', [{}], 'na: no PWHT/HT/PMI required'],
    ['pwht', [{ pNo: '4' }, { pNo: '4', exams: [exam('PWHT', 'Accept')] }], 'partial: 1/2 PWHT/HT/PMI done'],
    ['pwht', [{ pNo: '8' }], 'na: no PWHT/HT/PMI required'],
    ['pwht', [{ pNo: '8' }, { pNo: '8', exams: [exam('PMI', 'Reject')] }], 'bad: 1 reject (hardness or PMI)'],
  ]
  // Full examination of class F1 is what turns its unselected weld into 0/1 rather than "no NDE
  // required".
  const settings = { ...HEAT, lineClasses: [{ lineClass: 'F1', pct: 100 }] }
  for (const [step, fields, expected] of cases) {
    // The log says " sp-01 " and the spool "SP-01", so these rows also depend on the match
    // ignoring case and outer spaces.
    const welds = fields.map((one, at) => on(' sp-01 ', String(at + 1), one))
    const [traveler] = travelersOf([spool('SP-01')], welds, [], project(settings))
    const { state, text } = traveler!.steps.find(({ stage }) => stage.k === step)!
    assert.equal(`${state}: ${text}`, expected)
  }
})

test('a spool is where its first open step is, and has left once it is loaded out', () => {
  const welds = [on('SP-1', '1')]
  const at = (fields: Partial<SpoolRecord>, settings = {}) => {
    // The default runs only if no traveler comes back, and then fails as an assertion instead of a
    // destructuring error.
    const [{ now, complete, steps, isShipped } = assert.fail()] = travelersOf(
      [spool('SP-1', fields)],
      welds,
      [],
      project(settings),
    )
    return `${now?.k} ${complete}/${steps.length}${isShipped ? ' shipped' : ''}`
  }
  // The five steps told by the log plus the signed one make 6 of 13. Signing a late step does not
  // move the spool on, since its place is the first open step.
  assert.equal(at({ st_ready: signed() }), 'cut 6/13')
  const cut = { st_cut: signed() }
  // A step switched off leaves the list altogether: 12 remain, and the spool waits at qc where it
  // would otherwise wait at test.
  assert.equal(at(cut, { spoolSteps: { test: false } }), 'qc 6/12')
  assert.equal(at(cut), 'test 6/13')
  // An N/A mark counts as complete like a sign-off: 5 + 2 = 7. The spool has left although cut is
  // still open, because only the last step decides that.
  assert.equal(at({ st_ship: signed(), st_blast: signed({ done: undefined, na: true }) }), 'cut 7/13 shipped')
})

test('a coating report tells of the spools that it names, and a repaired coat is in order again', () => {
  // The item is free text, and the spool numbers have to be read out of it.
  const report = (ref: string, item: string, result = '', fields = {}) =>
    ({
      ref,
      item,
      result,
      location: '',
      date: '2026-05-01',
      ...BLANK_REPORT,
      ...fields,
    }) as unknown as CoatingReportRecord
  // The overall result stays blank here, so the failed holiday test alone must make the report
  // bad.
  const failed = { holiday: { voltage: '', result: 'Fail', count: '2' } }
  // SP-10 and XSP-1 must not pass for SP-1, while "SP-0 to 2" includes it as a range. Where two
  // reports name the spool, the later one decides: Reject then Accept is clear, Accept then Reject
  // is bad.
  const cases: [CoatingReportRecord[], string][] = [
    [[report('CR-1', 'Spool SP-10', '', failed), report('CR-2', 'XSP-1')], 'todo: '],
    [[report('CR-1', 'sp-1, SP-2')], 'partial: CR-1 clear — sign to release'],
    [[report('CR-1', 'spools SP-0 to 2')], 'partial: CR-1 clear — sign to release'],
    [[report('CR-1', 'SP-2 to SP-12, XSP-0 thru 3')], 'todo: '],
    [[report('CR-1', 'Spool (SP-1)', '', failed)], 'bad: CR-1: Holiday test failed (2 holidays)'],
    [[report('CR-1', 'SP-1', 'Reject')], 'bad: CR-1: Reject'],
    [[report('CR-1', 'SP-1', 'Reject'), report('CR-2', 'SP-1', 'Accept')], 'partial: CR-2 clear — sign to release'],
    [
      [report('CR-1', 'SP-1, SP-2', 'Reject'), report('CR-2', 'SP-1', 'Accept')],
      'partial: CR-2 clear — sign to release',
    ],
    [[report('CR-1', 'SP-1', 'Accept'), report('CR-2', 'SP-1, SP-2', 'Reject')], 'bad: CR-2: Reject'],
  ]
  for (const [reports, expected] of cases) {
    const [traveler] = travelersOf([spool('SP-1')], [], reports, project())
    const { state, text } = traveler!.steps.find(({ stage }) => stage.k === 'coatInsp')!
    assert.equal(`${state}: ${text}`, expected)
  }
})

test('where each drawing counts its spools anew, SP-1 is another spool on each', () => {
  // Six welds, with both numbers repeated on all three drawings.
  const anew = ['ISO-1', 'ISO-2', 'ISO-3'].flatMap(drawing => [
    on('SP-1', `${drawing}-1`, { drawing }),
    on('SP-2', `${drawing}-2`, { drawing }),
  ])
  // The spool already there is written in lower case, yet it takes SP-1 of ISO-2 off the list and
  // leaves five of six.
  const found = spoolsOfLog(anew, [spool('sp-1', { drawing: 'iso-2' })])
  assert.deepEqual(
    found.map(({ spoolNo, drawing }) => `${drawing} ${spoolNo}`),
    ['ISO-1 SP-1', 'ISO-1 SP-2', 'ISO-2 SP-2', 'ISO-3 SP-1', 'ISO-3 SP-2'],
  )
  const [traveler] = travelersOf([spool('SP-1', { drawing: 'ISO-3' })], anew, [], project())
  assert.deepEqual(
    traveler!.welds.map(({ weldNo }) => weldNo),
    ['ISO-3-1'],
  )
  assert.equal(traveler!.name, 'SP-1 (ISO-3)')

  // One that goes on over two sheets stays one.
  const through = [
    on('SP-1', '1'),
    on('sp-1', '2', { drawing: 'ISO-2' }),
    on('SP-2', '3'),
    on('SP-3', '4'),
    on('', '5'),
  ]
  // The two spellings of SP-1 on different drawings give one spool, and the weld without a spool
  // number gives none.
  assert.deepEqual(
    spoolsOfLog(through, []).map(({ spoolNo }) => spoolNo),
    ['SP-1', 'SP-2', 'SP-3'],
  )
})

test('spools on hold, late, or gone too early are found, and no sound one', () => {
  // SP-1 has an open field weld, which must not count against its QC release. The open weld on
  // SP-2 is an ordinary one and does count.
  const welds = [on('SP-1', '1'), on('SP-1', 'FW-2', { weldDate: '' }), on('SP-2', '3', { weldDate: '' })]
  // A need-by date equal to today is not late yet; the day before is. Once loaded out, a spool is
  // no longer reported as late, only for the steps left open.
  const cases: [SpoolRecord, string[]][] = [
    [spool('SP-1', { st_qc: signed() }), []],
    [spool('SP-1', { needBy: '2026-06-01' }), []],
    [
      spool('SP-1', { hold: { on: true }, needBy: '2026-05-31' }),
      [
        'high: on hold: no reason given',
        'medium: is past its need-by date (2026-05-31) — next step: Material issued & cut',
      ],
    ],
    [
      spool('SP-1', { needBy: '2026-05-31', st_cut: signed(), st_ship: signed(), st_ready: signed() }),
      ['high: was loaded out with steps still open: QC rel., Blast, Coat, Coat insp.'],
    ],
    [spool('SP-2', { st_qc: signed() }), ['medium: is QC released but 1 weld on it is unwelded, rejected or on hold']],
    [spool('SP-2', { st_qc: signed({ waived: true }) }), []],
  ]
  for (const [one, expected] of cases) {
    // The test step is switched off, so it is missing from the open steps in the messages. The
    // date passed last stands for today.
    const found = spoolFlags(
      travelersOf([one], welds, [], { ...project(), settings: { spoolSteps: { test: false } } }),
      '2026-06-01',
    )
    assert.deepEqual(
      found.map(({ severity, message }) => `${severity}: ${message.replace(`Spool ${one.spoolNo} `, '')}`),
      expected,
    )
  }
})
