// A project's papers in any order, doubled, and again a year later: what is on record is what the papers say.
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { atOnce } from '../../../base/kernel/common/steps.ts'
import { repaired } from '../../welding/common/examinations.ts'
import type { ExamEntry, WeldRecord } from '../../welding/common/records.ts'
import { lotResult, standingExams } from '../../welding/common/results.ts'
import { seededRandom } from '../../welding/common/seeded-random.ts'
import { project, weld } from '../../welding/testing/records.ts'
import { applyNdeResult, isCorrection } from './nde-results.ts'
import { applyWeldRows } from './weld-rows.ts'

interface Report {
  method: string
  number: string
  revision: '0' | '1'
  /** Of June. */
  day: number
  /**
   * By weld number, as in WELDS. A weld without an entry was not examined in this report.
   */
  results: Record<string, 'Accept' | 'Reject'>
}

/**
 * Enters one paper by changing the log in place, so the same paper can be played again at any
 * moment.
 */
type Paper = (log: WeldRecord[]) => void

const WELDS = ['1', '2', '3']
const dateOf = (day: number) => `2026-06-${String(day).padStart(2, '0')}`

/** Of each report the latest revision counts. */
const examinationsOf = (weldNo: string, method: string, reports: readonly Report[]): Report[] =>
  reports
    .filter(report => report.method === method && report.results[weldNo])
    .filter(({ number, revision }) => !reports.some(other => other.number === number && other.revision > revision))

/** The last examination tells how the weld is now, and whoever was rejected before has been repaired. */
function truth(...of: Parameters<typeof examinationsOf>) {
  // Works out the expected outcome from the reports alone. With RT-44 "Reject" on day 2 and RT-45
  // "Accept" on day 5, the weld stands at RT-45 "Repaired - Accept" and the rejects are "RT-44 rev
  // 0.pdf".
  const [weldNo] = of
  const valid = examinationsOf(...of)
  const rejects = valid.filter(({ results }) => results[weldNo] === 'Reject').map(fileOf)
  // The last in the array is the latest, because the test makes its reports in order of day and
  // the filters keep that order. Of the two on day 9 the one made later counts.
  const last = valid.at(-1)
  const isRepaired = last?.results[weldNo] === 'Accept' && rejects.length > 0
  return { now: last && [last.number, isRepaired ? 'Repaired - Accept' : last.results[weldNo]], rejects }
}

/**
 * The counterpart of truth, read from the weld. Rejects are gathered from the history, the lot
 * result and the examinations, and sorted because the papers came in any order; the report numbers
 * 44 to 48 sort as text just as truth lists them.
 */
function onRecord(weld: WeldRecord, method: string) {
  const isOwn = (exam: ExamEntry) => exam.method === method
  const last = standingExams(weld).filter(isOwn).at(-1)
  const all = [...(weld.ndeHistory ?? []), lotResult(weld), ...(weld.exams ?? [])].filter(isOwn)
  const rejects = repaired(all).map(({ doc }) => doc)
  return { now: last && [last.report, last.result], rejects: rejects.sort() }
}

const fileOf = ({ number, revision }: Report) => `${number} rev ${revision}.pdf`

const reportPaper =
  (report: Report): Paper =>
  log => {
    const { method, number, revision, day, results } = report
    for (const known of log) {
      const result = results[known.id]
      if (!result) continue
      const found = { method, result, report: number, revision, date: dateOf(day), doc: fileOf(report) }
      // The review leaves it to the user.
      if (!isCorrection(known, found)) applyNdeResult(project(), known, found)
    }
  }

/** The contractor's log as it was that day. He knows only radiographs, calls weld 1 W-01, and some cells are late. */
const logPaper = (reports: readonly Report[], day: number, isLate: () => boolean): Paper => {
  // The rows are made once, when the paper is made, so playing it twice enters the same cells. The
  // log of day 6 knows the reports of days 2 and 5, that of day 13 also both of day 9.
  const rows = WELDS.map(weldNo => {
    const until = reports.filter(report => report.day <= day)
    const known = isLate() ? undefined : examinationsOf(weldNo, 'RT', until).at(-1)
    // Spelled otherwise than in the reports: "RT-44" becomes "rt 44" and "Accept" becomes
    // "Accepted". Both have to be matched for the test to pass.
    return {
      ...{ weldNo: `W-0${weldNo}`, drawing: 'iso 1', ndeResult: known ? `${known.results[weldNo]}ed` : '' },
      ...{ ndeReport: known?.number.toLowerCase().replace('-', ' ') ?? '', ndeDate: known ? dateOf(known.day) : '' },
    }
  })
  // Any weld added under the fixed id would show in the count of welds that the test checks.
  return log => void atOnce(applyWeldRows(rows, { project: project(), welds: log, newId: () => 'invented' }))
}

// All chance comes from the seed, so a failing case can be repeated from the seed in its message.
test('papers in any order and however often leave the same results, and every reject with its report', () => {
  for (let seed = 1; seed <= 400; seed++) {
    const random = seededRandom(seed * 7919)
    const oneOf = (count: number) => random() < 1 / count
    const examined = (): Report['results'] =>
      Object.fromEntries(WELDS.flatMap(no => (oneOf(3) ? [] : [[no, oneOf(2) ? 'Accept' : 'Reject'] as const])))
    const reports = [2, 5, 9, 9, 16].flatMap((day, at): Report[] => {
      const method = oneOf(4) ? 'PT' : 'RT'
      const first: Report = { method, number: `${method}-${44 + at}`, revision: '0', day, results: examined() }
      // About one report in three is revised. The revision keeps every weld of the first issue,
      // and may turn its result or add a weld, so it can stand in for the first entirely.
      return oneOf(3) ? [first, { ...first, revision: '1', results: { ...first.results, ...examined() } }] : [first]
    })
    const papers = [...reports.map(reportPaper), ...[6, 13, 20].map(day => logPaper(reports, day, () => oneOf(3)))]
    // Each paper draws its place once, before sorting. Drawing inside the comparison would give it
    // answers that contradict each other.
    const shuffled = (all: readonly Paper[]) => all.map(paper => ({ paper, at: random() })).sort((a, b) => a.at - b.at)
    const log = WELDS.map(no => weld(no))
    // The second round goes on with the log the first one left, so it shows that entering
    // everything again changes nothing. In each round about a third of the papers come twice.
    for (const when of ['at once', 'a year later']) {
      for (const { paper } of shuffled([...papers, ...papers.filter(() => oneOf(3))])) paper(log)
      assert.equal(log.length, WELDS.length, 'no weld is invented')
      for (const record of log)
        for (const method of ['RT', 'PT'])
          assert.deepEqual(
            onRecord(record, method),
            truth(record.id, method, reports),
            `seed ${seed}, weld ${record.id}, ${method}, ${when}`,
          )
    }
  }
})
