/*
 * These tests feed short made-up reports into weld records and check which result stands, what
 * moves to the history and what the visual inspection and the heat treatment become. The helpers
 * turn a line of text into an examination, an entry back into text, and a list into all its
 * orders. Since applyNdeResult writes into the record it is given, each sequence starts from a
 * fresh weld or a clone, and the papers of a sequence must be applied one after the other to the
 * same record.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { heatStatus } from '../../heat-treatment/common/heat-treatment.ts'
import { judge } from '../../heat-treatment/common/judged-results.ts'
import type { ExamEntry, WeldRecord } from '../../welding/common/records.ts'
import { exam, project, weld } from '../../welding/testing/records.ts'
import { applyNdeResult, applyTicked, effectOf } from './nde-results.ts'

/** "RT-44 rev 1 Reject 06-02" */
function paper(text: string): ExamEntry {
  // "RT-44 rev 1 Reject 06-02" splits into RT-44, 1, Reject and 06-02. A text that doesn't match
  // throws nothing: it yields an entry with empty report and result, so a typing error in a case
  // shows up only as a failed comparison.
  const [, report = '', revision, result = '', date] =
    /^(\S+)(?: rev (\S+))? ?(Accept|Reject|Repaired - Accept)(?: (\S+))?$/.exec(text) ?? []
  // Only the prefixes PT and HT give their own method, so "X7/3" counts as RT. A paper without a
  // revision and one of revision 0 get the same doc name, and two copies of one issue share
  // theirs, which effectOf compares.
  return exam(/^[PH]T/.exec(report)?.[0] ?? 'RT', result as ExamEntry['result'], {
    ...{ report, date: date ? `2026-${date}` : '', doc: `${report} ${revision ?? 0}.pdf` },
    ...(revision && { revision }),
  })
}

/**
 * Method and date are left out, so the cases compare only report, revision and result. Revision
 * "0" is a non-empty string and is therefore kept as "rev 0".
 */
const told = ({ result, report, revision }: ExamEntry) =>
  [report, revision && `rev ${revision}`, result].filter(Boolean).join(' ')

/**
 * Puts each item first in turn and orders the rest recursively: three papers give 6 orders, four
 * give 24. Equal items are not merged, and toSpliced leaves the list itself untouched.
 */
function orders<Item>(items: readonly Item[]): Item[][] {
  if (items.length < 2) return [[...items]]
  return items.flatMap((item, at) => orders(items.toSpliced(at, 1)).map(others => [item, ...others]))
}

test('where the rules ask for RT/UT, a report by either is of the lot, and one by another method is not', () => {
  const settings = { lineClasses: [{ lineClass: 'B2', method: 'RT or UT', pct: 10 }] }
  const selected = weld(1, { ndeSelected: true, ndeMethod: 'RT/UT', ndeTier: 0 })
  // Answers the lot's method, its result and the number of examinations beside it. The clone keeps
  // one call's results out of the next.
  const taken = (...found: ExamEntry[]) => {
    const record = structuredClone(selected)
    for (const one of found) applyNdeResult(project(settings), record, one)
    return [record.ndeMethod, record.ndeResult, record.exams?.length ?? 0]
  }
  const shot = exam('RT', 'Reject', { report: 'RT-1', date: '2026-05-02' })
  assert.deepEqual(taken(shot), ['RT', 'Reject', 0])
  // The weld says RT after the first report, yet lotMethod goes back to the rule's "RT/UT", so the
  // UT accept answers the RT reject instead of becoming an examination of its own.
  assert.deepEqual(taken(shot, exam('UT', 'Accept', { report: 'UT-1', date: '2026-05-09' })), [
    ...['UT', 'Repaired - Accept'],
    0,
  ])
  assert.deepEqual(taken(exam('PT', 'Accept', { report: 'PT-1' })), ['RT/UT', undefined, 1])

  // A log without a column for the method takes the last one for that of RT-1.
  const record = structuredClone(selected)
  const tested = exam('UT', 'Accept', { report: 'UT-1', date: '2026-05-09' })
  // The third entry repeats RT-1 under the wrong method. It has to be recognised in the history,
  // or RT-1 would be listed there twice.
  for (const one of [shot, tested, { ...shot, method: 'UT' }]) applyNdeResult(project(settings), record, one)
  assert.deepEqual([record.ndeReport, record.ndeHistory?.map(({ report }) => report)], ['UT-1', ['RT-1']])
})

test('which result stands when reports disagree, in whatever order and however often they come', () => {
  const cases: [papers: string[], stands: string, history?: string[]][] = [
    [['RT-44 Reject 06-02', 'RT-60 Accept 06-09'], 'RT-60 Repaired - Accept', ['RT-44 Reject']],
    // One day: the numbers tell. So they do where a log leaves out the days.
    [['RT-44 Reject 06-02', 'RT-45 Accept 06-02'], 'RT-45 Repaired - Accept', ['RT-44 Reject']],
    [['RT-44 Reject', 'RT-60 Accept 06-09'], 'RT-60 Repaired - Accept', ['RT-44 Reject']],
    [['RT-44 Accept 06-02', 'RT-60 Reject 06-09'], 'RT-60 Reject', ['RT-44 Accept']],
    [
      ['RT-44 Reject 06-02', 'RT-60 Reject 06-09', 'RT-70 Accept 06-12'],
      'RT-70 Repaired - Accept',
      ['RT-44 Reject', 'RT-60 Reject'],
    ],
    [
      ['RT-44 Reject 06-02', 'RT-60 Accept 06-09', 'RT-70 Accept 06-12'],
      'RT-70 Repaired - Accept',
      ['RT-44 Reject', 'RT-60 Repaired - Accept'],
    ],
    // Nothing tells which came first: the reject stands, until a report speaks of the repair.
    [['RT-44 Reject', 'X7/3 Accept 06-09'], 'RT-44 Reject', ['X7/3 Accept']],
    [['RT-44 Reject', 'X7/3 Repaired - Accept 06-09'], 'X7/3 Repaired - Accept', ['RT-44 Reject']],
    // One report tells of both.
    [['RT-44 Reject 06-02', 'RT-44 Repaired - Accept 06-02'], 'RT-44 Repaired - Accept', ['RT-44 Reject']],
    // A later revision holds, an earlier one is only filed.
    [['RT-44 Accept 06-02', 'RT-44 rev 1 Reject 06-02'], 'RT-44 rev 1 Reject', ['RT-44 Accept']],
    [['RT-44 rev 0 Reject 06-02', 'RT-44 rev 1 Accept 06-02'], 'RT-44 rev 1 Accept', ['RT-44 rev 0 Reject']],
    [
      ['RT-44 Reject 06-02', 'RT-44 rev 1 Accept 06-02', 'RT-60 Accept 06-09'],
      'RT-60 Accept',
      ['RT-44 Reject', 'RT-44 rev 1 Accept'],
    ],
    // One paper, of which one copy was read wrongly.
    [['RT-44 Reject 06-02', 'RT-44 Accept 06-02'], 'RT-44 Reject'],
  ]
  // Two papers make nine runs: 2 orders, 6 with the first paper repeated, and one with the whole
  // list filed twice.
  for (const [papers, stands, history = []] of cases)
    for (const order of [...orders(papers), ...orders([...papers, papers[0]!]), [...papers, ...papers]]) {
      const record: WeldRecord = weld(1)
      for (const text of order) applyNdeResult(project(), record, paper(text))
      const { ndeResult = '', ndeReport = '', ndeRevision } = record
      // The lot's result lies in separate fields of the weld, so it is put back into an entry
      // before told can write it. The revision may be undefined, because setLotResult writes only
      // what differs.
      const now = told({ ...exam('RT', ndeResult), report: ndeReport, revision: ndeRevision ?? '' })
      assert.deepEqual([now, (record.ndeHistory ?? []).map(told)], [stands, history], order.join(', '))
    }
})

test('why a result on record stays, and when the user has the last word', () => {
  const after = (...papers: string[]) => {
    const record: WeldRecord = weld(1)
    for (const text of papers) applyNdeResult(project(), record, paper(text))
    return record
  }
  // Without a reason the found result is expected to stand.
  const cases: [onRecord: string, found: string, reason?: string][] = [
    ['RT-44 Reject 06-02', 'RT-60 Accept 06-09'],
    ['RT-44 Reject 06-02', 'RT-44 Accept 06-02', 'rejected'],
    ['RT-44 rev 1 Reject 06-02', 'RT-44 Accept 06-02', 'revised'],
    ['RT-60 Reject 06-09', 'RT-44 Accept 06-02', 'later'],
    ['RT-44 Reject', 'X7/3 Accept 06-09', 'unsure'],
    // Treated and tested again, without a repair.
    ['HT-1 Reject 06-02', 'HT-5 Accept 06-09'],
  ]
  for (const [onRecord, found, reason] of cases)
    assert.equal(effectOf(project(), after(onRecord), paper(found)).stays, reason, `${onRecord}, ${found}`)

  // A reject that was on record is corrected; of two copies in one upload it holds.
  const exams = ['RT-44 Reject 06-02', 'RT-44 Accept 06-02'].map(paper)
  const [known, fresh] = [after('RT-44 Reject 06-02'), weld(1)]
  // The reject was on record before the upload, so the ticked accept counts as a correction. For
  // the fresh weld below, applyTicked decides on corrections before it applies anything: neither
  // copy contradicts the record then, and the reject holds.
  applyTicked(project(), [{ weld: known, exam: exams[1]! }])
  applyTicked(
    project(),
    exams.map(exam => ({ weld: fresh, exam })),
  )
  assert.deepEqual([known.ndeResult, fresh.ndeResult], ['Accept', 'Reject'])
})

test('a visual report fills in the visual inspection of the log, and takes back what it said', () => {
  const vt = (result: ExamEntry['result'], report: string, date: string, fields: Partial<ExamEntry> = {}) =>
    exam('VT', result, { report, date, doc: `${report}${fields.revision ?? ''}.pdf`, ...fields })
  // The weld is selected for RT, so a VT report is filed beside the lot and then reaches the
  // visual inspection through fillVisual. An empty answer means that the inspection is open.
  const after = (before: Partial<WeldRecord>, ...found: ExamEntry[]) => {
    const record = weld(1, { ndeSelected: true, ndeMethod: 'RT', ...before })
    for (const one of found) applyNdeResult(project(), record, one)
    return [record.visual, record.visualDate].filter(Boolean).join(' ')
  }
  const accepted = vt('Accept', 'VT-1', '2026-05-02')
  assert.equal(after({ visual: '' }, accepted), 'Accept 2026-05-02')
  assert.equal(effectOf(project(), weld(1, { visual: '' }), accepted).visual, 'Accept')
  // A visual reject is never written into the inspection: it stands among the examinations, and
  // the inspection stays open.
  assert.equal(after({ visual: '' }, vt('Reject', 'VT-1', '2026-05-02')), '')
  assert.equal(after({ visual: '' }, accepted, vt('Reject', 'VT-1', '2026-05-02', { revision: '1' })), '')
  // An accept without a day compares as an empty string, earlier than any date, so the reject
  // takes it back.
  assert.equal(after({ visual: 'Accept' }, vt('Reject', 'VT-1', '2026-05-02')), '')
  // What the inspector wrote stays, unless the weld was inspected again.
  assert.equal(
    after({ visual: 'Accept', visualDate: '2026-05-04' }, vt('Reject', 'VT-1', '2026-05-02')),
    'Accept 2026-05-04',
  )
  assert.equal(after({ visual: 'Accept', visualDate: '2026-05-01' }, accepted), 'Accept 2026-05-01')
  assert.equal(after({ visual: 'Reject', visualDate: '2026-05-01' }, accepted), 'Accept 2026-05-02')
  // Only an accept later than the dated reject replaces it: 05-02 comes before 05-03, whereas the
  // line above has 05-02 after 05-01.
  assert.equal(after({ visual: 'Reject', visualDate: '2026-05-03' }, accepted), 'Reject 2026-05-03')
})

test('the chart that a log names and the report of the furnace are one heat treatment', () => {
  const chart = exam('PWHT', 'Accept', { report: 'C-7', date: '2026-05-02' })
  const report = exam('PWHT', 'Accept', { report: 'GTS-2407', date: '2026-05-02', doc: 'pwht.pdf' })
  // C-7 and GTS-2407 share a day, and only the latter has a document, so it is the one that
  // remains. C-9 is of another day and stays a treatment of its own in all six orders.
  for (const papers of orders([chart, report, exam('PWHT', 'Accept', { report: 'C-9', date: '2026-05-09' })])) {
    const treated = weld(1)
    for (const paper of papers) applyNdeResult(project({}), treated, paper)
    assert.deepEqual(treated.exams?.map(one => one.report).sort(), ['C-9', 'GTS-2407'])
  }
})

test('a corrected chart takes back the accept that rests on its former soak', () => {
  const rules = project({ heatRules: [{ pwht: true, pwhtTemp: '1100–1200 °F' }] })
  const chart = (temp: string, revision = '') => exam('PWHT', 'Accept', { report: 'HT-7', temp, revision })
  // Once as another reading of the same issue, once as revision 1.
  for (const revision of ['', '1']) {
    const treated = weld(1, { exams: [chart('1150 °F')] })
    const { result } = judge(rules, treated, chart('1050 °F', revision))
    // The judged result is spread last, so it replaces the chart's own "Accept". 1150 °F lies
    // within 1100–1200, 1050 °F is 50 below it, and the former accept must not outlive the soak it
    // rested on.
    applyNdeResult(rules, treated, { ...chart('1050 °F', revision), result })
    assert.equal(heatStatus(rules, treated).pwht, 'reject')
  }
  // Who accepted the weld with this very soak is not asked again.
  assert.equal(judge(rules, weld(1, { exams: [chart('1050 °F')] }), chart('1050 °F')).result, '')
})
