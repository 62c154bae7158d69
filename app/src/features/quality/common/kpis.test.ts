/*
 * Checks the quality figures, the certifications of the team, the weekly repair trend and the
 * flags for late or missing things against one fixed day. `data` builds a project with empty
 * collections, and each test adds just the records that it is about. Many cases sit right on a
 * limit, such as a due day or the last day of a certificate, because that is where the counting
 * rules differ.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { percentOf } from '../../../base/kernel/common/percent.ts'
import { atOnce } from '../../../base/kernel/common/steps.ts'
import { database, project, weld } from '../../welding/testing/records.ts'
import { competence, isHeldBy } from './competence.ts'
import { kpis, type QualityData, resultsInWords } from './kpis.ts'
import { qualityFlags } from './quality-flags.ts'
import type { ActionRecord, AuditRecord, ClientItemRecord, QualityProjectRecords, StaffRecord } from './records.ts'
import { repairTrend } from './repair-trend.ts'

/**
 * A Wednesday; its week runs from 11 to 17 May.
 */
const DAY = '2026-05-13'

/**
 * `projects` comes after the given records, so there is one project in each case; its own fields
 * are changed through `own`.
 */
const data = (records: Partial<QualityData> = {}, own: QualityProjectRecords = {}): QualityData =>
  ({
    ...database({ welds: [], welders: [], wps: [] }),
    actions: [],
    audits: [],
    client: [],
    reviews: [],
    staff: [],
    ...records,
    projects: [{ ...project(), ...own }],
  }) as unknown as QualityData

/**
 * The name serves as the id too, so a team entry can point to a person by name.
 */
const person = (name: string, role: string, ...certs: StaffRecord['certs']): StaffRecord =>
  ({ id: name, name, role, certs }) as StaffRecord

/**
 * By default open, owned and due on `DAY` itself, so a test sets only what makes the action late
 * or incomplete.
 */
const action = (fields: Partial<ActionRecord>): ActionRecord =>
  ({
    projectId: 'p',
    ref: 'CA-001',
    status: 'Open',
    findingType: '',
    description: 'x',
    owner: 'Ann',
    due: DAY,
    ...fields,
  }) as ActionRecord

test('each figure counts what it says, and nothing gives no figure', () => {
  const value = (given: QualityData, key: string) => {
    const found = atOnce(kpis(given, 'p', DAY, [])).find(kpi => kpi.key === key)!
    return [found.value, found.status, found.detail]
  }
  // With no records a figure has no value, which is not the same as 0: an empty project is neither
  // good nor bad.
  assert.ok(atOnce(kpis(data(), 'p', DAY, [])).every(kpi => kpi.value === undefined && kpi.status === 'na'))
  const examined = { ndeSelected: true, ndeDate: '2026-05-01' } as const
  const welds = [
    weld('1', { ...examined, ndeResult: 'Accept' }),
    weld('2', { ...examined, ndeResult: 'Repaired - Accept' }),
    weld('3', { ...examined, ndeResult: 'Accept' }),
  ]
  // "Repaired - Accept" counts as rejected, since the weld failed at first: 1 of 3 is 33.3.
  assert.deepEqual(value(data({ welds }), 'repairRate'), [33.3, 'bad', '1 of 3 examined welds rejected'])
  const actions = [
    action({ status: 'Closed', closedDate: '2026-05-01', raised: '2026-04-01', due: '2026-05-01', auditId: 'a' }),
    action({ status: 'Verified', closedDate: '2026-05-02', raised: '2026-05-01', due: '2026-05-01', auditId: 'a' }),
    action({ status: 'Closed', closedDate: '2026-01-01', raised: '2026-05-01', due: '', auditId: 'a' }),
    action({ due: '2026-05-12' }),
    action({ due: DAY }),
  ]
  // Three actions count: one closed on its due day, one closed a day late, one open and overdue
  // since yesterday. One of them was on time, so 33.3. The action without a due day and the one
  // due today are left out.
  assert.deepEqual(value(data({ actions }), 'actionsOnTime').slice(0, 2), [33.3, 'bad'])
  // 30 days and 1 day average 15.5, rounded to 16. The action closed before it was raised is left
  // out, as a negative time would spoil the average.
  assert.deepEqual(value(data({ actions }), 'findingCloseDays').slice(0, 2), [16, 'good'])
  const audits = [{ status: 'Completed' }, { status: 'Planned', planned: DAY }, { status: 'Cancelled' }]
  const own = audits.map(audit => ({ ...audit, projectId: 'p' })) as AuditRecord[]
  // The audit planned for today is already due, and the cancelled one is not counted. The target
  // is typed text, and meeting it exactly is good.
  assert.deepEqual(
    value(data({ audits: own }, { plan: { targets: { auditsOnSchedule: '50' } } }), 'auditsOnSchedule'),
    [50, 'good', '1 of 2 due audits completed'],
  )
  // 99.97 is not rounded up: 100 must mean that nothing is lacking.
  assert.deepEqual([percentOf(2999, 3000), percentOf(3000, 3000)], [99.9, 100])
  assert.equal(
    resultsInWords(atOnce(kpis(data({ welds, actions }), 'p', DAY, []))),
    '3 of 8 on target; off target: Weld repair rate 33.3% (target ≤ 5%); Actions closed on time 33.3% (target ≥ 90%); ' +
      'no data: Average days to answer client items, Team certifications current, Audits completed when due',
  )
})

test('a person holds a certification until its last day, the latest of several counts', () => {
  const team = ['a', 'b', 'c', 'd'].map(staffId => ({ staffId, role: '', from: '', to: '' }))
  const staff = [
    person('a', 'qc manager', { type: 'cwi', expires: DAY }, { type: 'CWI', expires: '2026-01-01' }),
    person('b', 'QC Inspector', { type: 'CWI', expires: '2026-05-12' }),
    person('c', 'Coatings inspector', { type: 'NACE AMPP CIP' }),
    person('d', 'NDE Technician'),
  ]
  // The later of two certificates counts for a, whose last day is today. That of b ended
  // yesterday, c has one without an end, and d has none. Role and certificate type match whatever
  // their capitals.
  const rows = competence({ ...project(), team }, staff, DAY)
  assert.deepEqual(
    rows.map(({ name, status }) => [name, status]),
    [
      ['a', 'expiring'],
      ['b', 'expired'],
      ['c', 'current'],
      ['d', 'missing'],
    ],
  )
  const roleReqs = [{ role: 'QC Manager', cert: '' }]
  // A requirement with a blank certificate asks for nothing, and roles without a requirement give
  // no row.
  assert.deepEqual(competence({ ...project(), team, plan: { roleReqs } }, staff, DAY), [])
  const who = [person('a', 'QC Manager', { type: 'CWI', expires: '2026-01-31' })]
  const until = (to: string) => {
    const left = [{ staffId: 'a', role: '', from: '', to }]
    return competence({ ...project(), team: left }, who, DAY).map(({ status }) => status)
  }
  // For somebody who has left the team, the last day there decides and not today: a certificate
  // that ended on 31 January was current for one who left that day, but expired for one who left
  // the day after.
  assert.deepEqual(['', '2026-01-31', '2026-02-01'].map(until), [['expired'], ['current'], ['expired']])
  // Either of the two named certificates is enough. The second check below covers a certificate
  // that was itself typed with the whole text.
  const either = { roleReqs: [{ role: 'QC Manager', cert: 'CSWIP 3.1 or CWI' }] }
  const statuses = (held: StaffRecord[]) =>
    competence({ ...project(), team, plan: either }, held, DAY).map(({ status }) => status)
  assert.deepEqual(statuses(staff), ['expiring'])
  assert.deepEqual(statuses([person('a', 'QC Manager', { type: 'CSWIP 3.1 or CWI' })]), ['current'])
})

test('whoever may examine welds holds an NDE level, by whatever scheme', () => {
  // The level may stand in the type or in its own field, as a digit or in Roman numerals. Level 1
  // or no level is too little, and a level 2 under a scheme that is not for NDE does not count.
  const cases: [type: string, level: string, isHeld: boolean][] = [
    ['ISO 9712 RT', '2', true],
    ['EN ISO 9712:2012 UT3', '', true],
    ['SNT-TC-1A', 'Level II', true],
    ['ndt-level ii', '', true],
    ['NDE Level III', '', true],
    ['ISO 9712 VT', '1', false],
    ['SNT-TC-1A', '', false],
    ['CSWIP 3.1', '2', false],
  ]
  for (const [type, level, isHeld] of cases)
    assert.equal(isHeldBy('NDE Level II', { type, level }), isHeld, `${type} ${level}`)
  // When the requirement names a method, the same level in another method does not meet it.
  assert.equal(isHeldBy('RT Level II', { type: 'UT Level II' }), false)
})

test('results fall into the week of their day, from Monday to Sunday', () => {
  const on = (ndeDate: string, ndeResult: 'Accept' | 'Reject') =>
    weld(ndeDate, { ndeSelected: true, ndeDate, ndeResult })
  const welds = [
    on('2026-05-11', 'Reject'),
    on('2026-05-17', 'Accept'),
    on('2026-05-18', 'Accept'),
    on('2026-05-10', 'Accept'),
  ]
  // The Sunday, 17 May, belongs to the current week although it lies after `DAY`; Monday the 18th
  // is outside. Sunday the 10th still falls in the week before.
  assert.deepEqual(repairTrend(welds, DAY, 2), [
    { week: '2026-05-04', examined: 1, rejects: 0, rate: 0 },
    { week: '2026-05-11', examined: 2, rejects: 1, rate: 50 },
  ])
  // Its repair leaves a reject in the week that it was reported in.
  const repaired = weld('R', {
    ...{ ndeSelected: true, ndeDate: '2026-05-12', ndeResult: 'Repaired - Accept' },
    ndeHistory: [{ method: 'RT', result: 'Reject', report: 'RT-1', date: '2026-05-09' }],
  })
  // The reject is taken from the history, dated 9 May, and the accepted repair of 12 May adds none
  // to its own week.
  assert.deepEqual(
    repairTrend([repaired], DAY, 2).map(({ rejects }) => rejects),
    [1, 0],
  )
})

test('what is late or missing is found, with its weight', () => {
  const client = [
    { projectId: 'p', ref: 'CI-001', type: 'Complaint', subject: 'Dust', status: 'Open', due: '2026-05-12' },
  ]
  const given = data(
    {
      actions: [action({ due: '2026-05-03', findingType: 'Major NC' }), action({ ref: 'CA-002', owner: '', due: '' })],
      client: client as ClientItemRecord[],
    },
    { plan: { approvedBy: 'Ann', approvedDate: DAY } },
  )
  // The plan is given as approved, so no flag about its approval gets among the expected ones.
  const found = qualityFlags(given, { ...given.projects[0]!, created: '2026-05-01' }, DAY, [])
  // Compared in the order in which the flags are given, which is not by weight: a medium one comes
  // first. From 3 to 13 May makes 10 days, and the action without a due day is flagged for its
  // owner alone.
  assert.deepEqual(
    found.map(({ severity, message }) => `${severity}: ${message}`),
    [
      'medium: No QA/QC team members are assigned to this project',
      'critical: CA-001 is 10 days overdue: x',
      'medium: CA-002 has no owner: x',
      'critical: Client complaint CI-001 "Dust" was due 2026-05-12 and has no response',
    ],
  )
})
