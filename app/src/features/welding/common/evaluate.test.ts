/*
 * Runs the QC check over small made-up registers and logs and compares what it finds. `check`
 * fills a database with the records of one test and evaluates project 'p', and `told` writes a
 * finding as "severity category: message", so that one comparison holds severity, wording and
 * order together. Two tables state how a weld departs from a sound one and the full list of
 * findings that must follow; the helpers in testing/records fill in the other fields. The later
 * tests build whole logs, because duplicates, lapses, lots and repair rates come about between
 * welds and not within one.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import type { QcFlag } from '../../../base/kernel/common/records.ts'
import { atOnce } from '../../../base/kernel/common/steps.ts'
import { database, exam, project, qualified, weld, welder, welds, wps } from '../testing/records.ts'
import { evaluate, evaluateInSteps, summary } from './evaluate.ts'
import { openNde } from './open-nde.ts'
import type {
  ExamEntry,
  JointRuleRow,
  QualificationRow,
  WelderRecord,
  WeldingRecords,
  WeldingSettings,
  WeldRecord,
} from './records.ts'
import { seededRandom } from './seeded-random.ts'

/** No random sample is due, so that a test sees its own findings alone. */
const check = (records: Partial<WeldingRecords>, settings: WeldingSettings = {}): QcFlag[] =>
  evaluate(database(records, { defaultPct: 0, ...settings }), 'p')

/**
 * Keeps the order of the findings but drops weld id, stamp and group, so the tests about those
 * read the flags themselves.
 */
const told = (flags: QcFlag[]) => flags.map(({ severity, category, message }) => `${severity} ${category}: ${message}`)

// Weld 2 lacks its date, its WPS and its welders at once. Without a valid date the check of a weld
// ends after the log checks, so the other two blanks raise nothing yet. In the table below the
// same blanks on a dated weld are findings.
test('a sound weld raises nothing, and one that is not welded yet is judged by its entry alone', () => {
  assert.deepEqual(check({ welds: [weld(1), weld(2, { weldDate: '', wps: '', welders: '' })] }), [])
})

/**
 * Goes into every row of the table but shows in the Olet row alone: an Olet counts as BR, and with
 * this rule a BR weld selected for RT is at odds with the required MT.
 */
const branchByMt: JointRuleRow = { jointType: 'BR', lineClass: '', action: 'method', method: 'MT', pct: '', reason: '' }

/**
 * A row gives its name, the fields in which weld 7 differs, and all findings in order. An empty
 * list matters as much as a full one: it holds the check to silence. For example 7/8" is 0.875",
 * above the 0.75" of both welder and WPS, so two findings follow, the critical one first. Against
 * limits written in millimetres the wall is converted: 0.8 × 25.4 = 20.32 mm, over both 16 mm and
 * 19 mm.
 */
const oneWeld: [string, Partial<WeldRecord>, string[]][] = [
  ['on hold', { hold: true, notes: 'awaiting iso', weldDate: '' }, ['info Hold: Weld 7 is on HOLD: awaiting iso']],
  ['no WPS', { wps: ' ' }, ['high WPS: Weld 7 has no WPS recorded']],
  ['unknown WPS', { wps: 'WPS-9' }, ['high WPS: Weld 7: WPS WPS-9 is not in the WPS register']],
  [
    'too thick',
    { thk: '7/8"' },
    [
      `critical Welder: Weld 7: 0.875" exceeds welder D101's GTAW qualified thickness 0.75"`,
      'high WPS: Weld 7: thickness 0.875" is outside WPS WPS-1 range "–0.75"',
    ],
  ],
  ['a schedule that was not looked up is no thickness', { thk: 'sch 80' }, []],
  [
    'over limits in millimetres',
    { wps: 'metric', welders: 'M1', thk: '0.8' },
    [
      "critical Welder: Weld 7: 20.32 mm exceeds welder M1's GTAW qualified thickness 16 mm",
      'high WPS: Weld 7: thickness 20.32 mm is outside WPS metric range 1.6 mm–19 mm',
    ],
  ],
  ['material', { pNo: '8A' }, ['high WPS: Weld 7: material P-No 8A is not covered by WPS WPS-1 (P-No 1, 8)']],
  [
    'too small',
    { size: '1/2' },
    [
      `critical Welder: Weld 7: 0.84" OD (NPS 1/2) is outside welder D101's GTAW qualified diameter (1.0 min)`,
      'high WPS: Weld 7: 0.84" OD (NPS 1/2) is outside the diameter WPS WPS-1 qualifies (1 in. OD and over)',
    ],
  ],
  ['a fillet weld is covered by any groove test', { jointType: 'Fillet', thk: '2', size: '1/2' }, []],
  [
    'but not under API 1104',
    { jointType: 'FW', thk: '0.8', wps: 'sleeve' },
    [
      `critical Welder: Weld 7: 0.8" exceeds welder D101's GTAW qualified thickness 0.75"`,
      'high WPS: Weld 7: thickness 0.8" is outside WPS sleeve range 0.0625"–0.75"',
    ],
  ],
  ['a WPS that names its steels', { wps: 'steels' }, []],
  ['or their group', { wps: 'group' }, []],
  ['a reducing size has no one diameter', { size: '1/2x1/4' }, []],
  ['no stamp', { welders: '' }, ['critical Welder: Weld 7 has no welder stamp']],
  [
    'one of two welders unknown',
    { welders: 'D101/d199' },
    ['critical Welder: Weld 7: welder D199 is not in the welder register'],
  ],
  [
    'before the test',
    { weldDate: '2026-01-11' },
    ['critical Welder: Weld 7 was made 2026-01-11, before welder D101 qualified for GTAW on 2026-01-12'],
  ],
  [
    'examined before it was made',
    { weldDate: '', ndeSelected: true, ndeResult: 'Accept' },
    ['high Weld log: Weld 7 was examined but has no weld date, so that nothing else of it is checked'],
  ],
  ['visual reject', { visual: 'Reject' }, ['high Visual: Weld 7 failed visual inspection — needs repair or NCR']],
  [
    'excluded but selected',
    { ndeExcluded: true, ndeSelected: true },
    [
      'info NDE: Weld 7 is excluded from NDE (Excluded on the weld record) but is still selected — clear the selection or the exclusion',
      'info NDE: Weld 7 is excluded from NDE with no reason recorded',
    ],
  ],
  [
    'selected for another method than its joint type requires',
    { ndeSelected: true, ndeMethod: 'RT', jointType: 'Olet' },
    [
      'medium NDE: Weld 7 (BR) is selected for RT, but the project requires MT for this joint type',
      'info NDE: Weld 7 selected for RT, result pending',
    ],
  ],
  [
    'rejected and repaired',
    { ndeSelected: true, ndeMethod: 'RT', ndeTier: 3, ndeResult: 'Repaired - Accept' },
    ['high Repair rate: Welder D101: repair rate 100.0% (1 of 1 examined) is above the 5% limit'],
  ],
  [
    'other examinations',
    { exams: [exam('PT', 'Reject', { report: 'PT-4' }), exam('PMI', ''), exam('MT', 'Accept')] },
    ['high NDE: Weld 7 rejected by PT (report PT-4) — repair and re-examine', 'info NDE: Weld 7: PMI result pending'],
  ],
]

// A test for each row, so that a failure names its row and the rows after it still run.
for (const [name, fields, expected] of oneWeld) {
  test(`a weld is flagged: ${name}`, () => {
    // WPS-1 and wps-1 differ only in case and in their P-Nos. The material row expects "P-No 1, 8"
    // in its message, so the second entry must neither replace the first nor add its 5A. The blank
    // minimum of WPS-1 is why its range is told as "–0.75"", open at the lower end.
    const register = [
      wps('WPS-1', { pNos: '1, 8', thkMin: '', diaQual: '1 in. OD and over' }),
      wps('wps-1', { pNos: '5A' }),
      wps('metric', { thkMin: '1.6 mm', thkMax: '19 mm' }),
      wps('sleeve', { code: 'API 1104' }),
      wps('steels', { pNos: 'A572 Gr 50 to A36' }),
      wps('group', { pNos: 'D1.1 Group II' }),
    ]
    // D101 keeps the limits of the helper, 0.75" and 1.0 min, which the messages quote; M1 has his
    // in millimetres, to go with the WPS named metric.
    const welders = [welder('D101', qualified('GTAW')), welder('M1', qualified('GTAW', { maxThk: '16 mm' }))]
    // The joint rule is spread over the settings of `check` and does not replace them, so the
    // random share stays at 0 here too.
    const flags = check({ welds: [weld(7, fields)], wps: register, welders }, { jointRules: [branchByMt] })
    assert.deepEqual(told(flags), expected)
  })
}

// Welds meet when drawing and number agree after case is set aside, and the later one in the list
// gets the finding, worded with its own spelling: iso-1, not ISO-1. An empty and an undefined
// drawing count as the same one.
test('the second weld of one number on one drawing is the duplicate', () => {
  const flags = check({
    welds: [
      weld('a12', { id: 'first' }),
      weld('A12', { id: 'second', drawing: 'iso-1' }),
      weld('A12', { id: 'third', drawing: 'ISO-2' }),
      weld('9', { id: 'fourth', drawing: '' }),
      weld('9', { id: 'fifth', drawing: undefined }),
      // Each sheet may count its welds from 1.
      weld('1', { id: 'sixth', sheet: '1' }),
      weld('1', { id: 'seventh', sheet: '2 of 2' }),
      weld('1', { id: 'eighth', sheet: '02' }),
    ],
  })
  // The third weld is free of findings because ISO-2 is another drawing. The sheet "02" is read as
  // 2, so the eighth weld repeats the seventh, on "2 of 2", and not the sixth on sheet 1.
  assert.deepEqual(
    flags.map(({ weldId, message }) => [weldId, message]),
    [
      ['second', 'Duplicate weld number A12 on drawing iso-1'],
      ['fifth', 'Duplicate weld number 9 on drawing (none)'],
      ['eighth', 'Duplicate weld number 1 on drawing ISO-1'],
    ],
  )
})

test('a welder is qualified for each process of the WPS, from his first test on', () => {
  // A lone welder has to hold both processes, as there is nobody else who could have welded the
  // second one.
  const register = [wps('WPS-1', { process: 'GTAW/SMAW' })]
  const onlyGtaw = check({ welds: [weld(7)], wps: register })
  assert.deepEqual(told(onlyGtaw), ['critical Welder: Weld 7: welder D101 is not qualified for SMAW'])

  // The later test stands first on purpose. The weld was made before 2026-05-10, so it must be
  // judged by the older test further down the list; taking the first row would report a weld made
  // before its welder qualified.
  const retested = welder('D101', qualified('GTAW', { qualDate: '2026-05-10' }), qualified('GTAW'))
  assert.deepEqual(check({ welds: [weld(7)], welders: [retested] }), [])
})

/**
 * The maximum of 2" lies at or above each wall in the table, so that thickness findings come from
 * the welders and not from the WPS. "1 to 8" qualifies a pair: it covers a weld of 8/1, but not
 * P-No 8 joined to itself.
 */
const COMBINED = wps('WPS-1', { process: 'GTAW/SMAW', thkMax: '2', fNo: '6, 4', pNos: 'P1, P-No. 5A, 1 to 8' })
/**
 * 0.25" here and 0.6" for SMAW add up to 0.85", which lies between the walls of 0.8" and 0.9" in
 * the rows. Neither limit alone would pass 0.8".
 */
const gtaw = (fields: Partial<QualificationRow> = {}) => qualified('GTAW', { maxThk: '0.25', ...fields })
const smaw = (fields: Partial<QualificationRow> = {}) => qualified('SMAW', { maxThk: '0.6', ...fields })

/**
 * Rows are a name, the team, the changed fields and the messages. In the row with the late test,
 * SMAW of 2026-06-01 has no say, which leaves 0.25 + 0.1 = 0.35" against a wall of 0.8". In the
 * row with F-No 5, the unlimited test falls away because the WPS uses 6 and 4, so the 1–4 test
 * counts and the limit is 0.25 + 0.6 = 0.85". Where a welder has two tests in a process, the one
 * that suits the weld is taken.
 */
const teams: [name: string, team: WelderRecord[], fields: Partial<WeldRecord>, found: string[]][] = [
  ['each process adds its deposit', [welder('D1', gtaw(), smaw())], { thk: '0.8' }, []],
  [
    'and together they have a limit',
    [welder('D1', gtaw(), smaw())],
    { thk: '0.9' },
    [`Weld 7: 0.9" exceeds welder D1's GTAW/SMAW qualified thickness 0.85"`],
  ],
  ['one process without a limit lifts it', [welder('D1', gtaw(), smaw({ maxThk: '' }))], { thk: '2' }, []],
  ['one welder makes the root, another fills', [welder('D1', gtaw()), welder('D2', smaw())], {}, []],
  [
    'who is tested in none of them may do neither',
    [welder('D1', gtaw(), smaw()), welder('D2', qualified('FCAW'))],
    {},
    ['Weld 7: welder D2 is not qualified for GTAW', 'Weld 7: welder D2 is not qualified for SMAW'],
  ],
  [
    'nobody may fill',
    [welder('D1', gtaw()), welder('D2', gtaw())],
    {},
    ['Weld 7: none of its welders (D1, D2) is qualified for SMAW'],
  ],
  [
    'of two tests the one that covers the weld is enough',
    [welder('D1', gtaw({ diaQual: '6 in. and over' }), gtaw(), smaw({ maxThk: '0.1' }), smaw())],
    { thk: '0.8' },
    [],
  ],
  [
    'a test that comes after the weld does not help it',
    [welder('D1', gtaw(), smaw({ maxThk: '0.1' }), smaw({ qualDate: '2026-06-01' }))],
    { thk: '0.8' },
    [`Weld 7: 0.8" exceeds welder D1's GTAW/SMAW qualified thickness 0.35"`],
  ],
  [
    'a test with stainless electrodes says nothing of carbon steel ones',
    [welder('D1', gtaw({ fNo: '6' }), smaw({ fNo: '5', maxThk: '' }), smaw({ fNo: '1–4' }))],
    { thk: '0.9' },
    [`Weld 7: 0.9" exceeds welder D1's GTAW/SMAW qualified thickness 0.85"`],
  ],
  [
    'a wall thinner than the test qualifies',
    [welder('D1', gtaw(), smaw({ minThk: '0.751', maxThk: '' }))],
    {},
    [`Weld 7: 0.237" is thinner than welder D1's SMAW test qualifies (from 0.751")`],
  ],
  ['two metals as the WPS pairs them', [welder('D1', gtaw(), smaw())], { pNo: '8/1' }, []],
  ['a higher P-No with a lower one', [welder('D1', gtaw(), smaw())], { pNo: '5A to 4' }, []],
  [
    'two metals of which the WPS knows only one',
    [welder('D1', gtaw(), smaw())],
    { pNo: '8' },
    ['Weld 7: material P-No 8 is not covered by WPS WPS-1 (P-No P1, P-No. 5A, 1 to 8)'],
  ],
]

for (const [name, team, fields, found] of teams) {
  test(`a weld by several processes: ${name}`, () => {
    // The stamps are taken from the team, joined by slashes as on a weld record; the row's own
    // fields come last and could override them.
    const by = { welders: team.map(({ stamp }) => stamp).join('/'), ...fields }
    const flags = check({ welds: [weld(7, by)], wps: [COMBINED], welders: team })
    assert.deepEqual(
      flags.map(({ message }) => message),
      found,
    )
  })
}

// The WPS of the helper has GTAW alone, so there is no second process that a teammate could have
// taken over. D2, tested in SMAW only, is therefore a finding here, while the same pair passes
// under COMBINED.
test('every welder of a weld by one process is qualified for it, and current', () => {
  // D3 tested on 2025-01-12 and last welded on 2025-02-01, with weld 1. Six months on is
  // 2025-08-01, and weld 7 was made after that.
  const team = [welder('D1', gtaw()), welder('D2', smaw()), welder('D3', gtaw({ qualDate: '2025-01-12' }))]
  const welds = [weld(1, { welders: 'D3', weldDate: '2025-02-01' }), weld(7, { welders: 'D1/D2/D3' })]
  assert.deepEqual(
    check({ welds, welders: team }).map(({ message }) => message),
    [
      'Weld 7: welder D2 is not qualified for GTAW',
      'Weld 7: D3 GTAW continuity lapsed 2025-08-01 (no GTAW activity for over 6 months)',
    ],
  )
})

test('a test covers the filler groups of ISO 9606 that its own one stands for', () => {
  // Group of the WPS, group of the test, and whether the one is covered. With several groups in
  // the WPS, one match is enough: "FM1, FM5" passes with FM1. Where one side has an FM group and
  // the other a plain number, or the test has no entry, the two are not compared and nothing is
  // raised.
  const cases: [ofWps: string, tested: string, isCovered: boolean][] = [
    ['FM5', 'FM1', false],
    ['FM5', 'FM 6', true],
    ['FM2', 'FM1', true],
    ['FM4', 'FM3', false],
    ['FM1, FM5', 'FM1', true],
    ['FM5', '6', true],
    ['6', 'FM1', true],
    ['FM5', '', true],
  ]
  for (const [ofWps, tested, isCovered] of cases) {
    const [procedures, team] = [[wps('WPS-1', { fNo: ofWps })], [welder('D101', gtaw({ fNo: tested }))]]
    const found = check({ welds: [weld(7)], wps: procedures, welders: team }).map(({ message }) => message)
    // Written for FM5 and adapted by `replace` to the group of the case, since the message quotes
    // the WPS entry as it stands.
    const missing = "Weld 7: F-No FM5 of WPS WPS-1 is not covered by welder D101's GTAW test"
    // The third argument names the case, because all of them run inside one test and the loop
    // stops at the first failure.
    assert.deepEqual(found, isCovered ? [] : [missing.replace('FM5', ofWps)], `${ofWps} by ${tested}`)
  }
})

// The finding is raised on all three welds with the same group key, which names the WPS. The group
// text leaves {n} open, so the three can be told as one line with their number.
test('a WPS without a process leaves its welders unchecked, and its welds say so', () => {
  const flags = check({ welds: welds(3), wps: [wps('WPS-1', { process: '' })] })
  assert.deepEqual(
    flags.map(({ weldId, group, groupMsg }) => [weldId, group, groupMsg]),
    ['1', '2', '3'].map(id => [
      id,
      'wps-process|WPS-1',
      'WPS WPS-1 has no process: the welders of {n} welds are not checked',
    ]),
  )
})

test('a limit that nobody understands is told once, of the welders and WPSs that the project names', () => {
  // Neither text can be read as a limit. D9 has the same two entries as D101, but no weld names
  // him, so he must not appear in the findings.
  const unread = { diaQual: 'as per code', maxThk: '2T' }
  const welders = [welder('D101', qualified('GTAW', unread)), welder('D9', qualified('GTAW', unread))]
  // Two welds name D101 and WPS-1, and still a limit is told once. The "n/a" of the WPS raises
  // nothing, unlike "see QW-451" beside it.
  const flags = check({ welds: welds(2), welders, wps: [wps('WPS-1', { diaQual: 'n/a', thkMax: 'see QW-451' })] })
  assert.deepEqual(told(flags), [
    'high Registers: Welder D101 GTAW: “2T” is not understood as a limit, and no weld is held against it',
    'high Registers: Welder D101 GTAW: “as per code” is not understood as a limit, and no weld is held against it',
    'high Registers: WPS WPS-1: “see QW-451” is not understood as a limit, and no weld is held against it',
  ])
})

test('a WPS is found by the revision that the weld names, and another one is told', () => {
  // Takes the weld's spelling first and then the whole register, so that a case may hold one
  // revision or several.
  const named = (written: string, ...register: ReturnType<typeof wps>[]) =>
    told(check({ welds: [weld(7, { wps: written })], wps: register }))
  const second = wps('WPS-1', { revision: '02' })
  // Case, hyphen or space, and the way a revision is written make no difference, and the "02" of
  // the register equals 2.
  for (const written of ['WPS-1', 'wps 1', 'WPS-1 Rev 2', 'WPS-1 (Rev. 02)', 'WPS-1 R2', 'WPS-1/Revision No. 2'])
    assert.deepEqual(named(written, second), [], written)
  const against = 'of WPS WPS-1, and is checked against revision 2'
  // A revision newer than the register's is graded medium, an older one info; in both cases the
  // weld is still checked, against revision 2.
  assert.deepEqual(named('WPS-1 Rev 3', second), [`medium WPS: Weld 7 names revision 3 ${against}`])
  assert.deepEqual(named('WPS-1 Rev 1', second), [`info WPS: Weld 7 names revision 1 ${against}`])
  // Both revisions are in the register, and the first would fail the weld: its maximum is 0.1" and
  // the wall 0.237". Silence shows that revision 2, the one named, was used.
  assert.deepEqual(named('WPS-1 Rev 2', wps('WPS-1', { revision: '1', thkMax: '0.1' }), second), [])
  // Stripped of their hyphens the two numbers would be the same. The place of the separator
  // between digits has to count, or the weld would be checked against a foreign WPS.
  assert.deepEqual(named('WPS-11-2', wps('WPS-1-12')), ['high WPS: Weld 7: WPS WPS-11-2 is not in the WPS register'])
})

test('a weld may name several WPSs, which hold together', () => {
  // The number S/2 has a slash of its own, which must not be taken for the slash between two WPSs.
  const register = [wps('WPS-1', { thkMax: '0.5' }), wps('S/2', { process: 'SMAW', pNos: '1, 8', thkMin: '0.188' })]
  const named = (written: string, fields: Partial<WeldRecord> = {}) =>
    told(
      check({
        welds: [weld(7, { wps: written, ...fields })],
        wps: register,
        welders: [welder('D101', gtaw(), smaw())],
      }),
    )
  for (const written of ['WPS-1 / S/2', 'WPS-1, S/2', 'WPS-1 (root) + S/2 (fill)']) assert.deepEqual(named(written), [])
  // 0.6" is over the 0.5" of WPS-1 but within the 0.75" of S/2: the greater maximum holds for the
  // two together.
  assert.deepEqual(named('WPS-1 + S/2', { thk: '0.6' }), [], 'the root of a thicker wall')
  // The lower end is the stricter minimum, 0.188", so 0.154" is too thin. Of the P-Nos only those
  // common to both remain: S/2 has 8, WPS-1 has not, which leaves P-No 1.
  assert.deepEqual(named('WPS-1 + S/2', { thk: '0.154', pNo: '8' }), [
    'high WPS: Weld 7: thickness 0.154" is outside WPS WPS-1 / S/2 range 0.188"–0.75"',
    'high WPS: Weld 7: material P-No 8 is not covered by WPS WPS-1 / S/2 (P-No 1)',
  ])
  // One unknown number makes the whole entry unknown, and the message quotes it as written.
  assert.match(named('WPS-1 + WPS-9').join(), /WPS-1 \+ WPS-9 is not in the WPS register/)
})

// D1 last welded on 2025-02-01, so both his processes have lapsed by weld 7. Alone he is told for
// both. Beside D2, who is current in SMAW, that process may have been welded by D2, and only GTAW
// is left.
test('a lapse counts only where no other welder of the weld is current', () => {
  const old = { qualDate: '2025-01-12' }
  const team = [welder('D1', gtaw(old), smaw(old)), welder('D2', smaw())]
  const lapsed = (welders: string) => {
    const log = [weld(1, { welders: 'D1', weldDate: '2025-02-01' }), weld(7, { welders })]
    return check({ welds: log, wps: [COMBINED], welders: team }).map(({ group }) => group)
  }
  assert.deepEqual(lapsed('D1'), ['cont|D1|GTAW', 'cont|D1|SMAW'])
  assert.deepEqual(lapsed('D1/D2'), ['cont|D1|GTAW'])
})

test('welds after a lapse are one group for each welder and process', () => {
  const flags = check({
    welds: [
      weld(1, { weldDate: '2026-02-01' }),
      weld(2, { weldDate: '2026-09-15' }),
      weld(3, { weldDate: '2026-09-16' }),
    ],
  })
  // Compared as a whole object, since the grouping needs more than the text: `message` speaks of
  // this one weld, `groupMsg` of all that share the key. Weld 1 on 2026-02-01 sets the lapse at
  // 2026-08-01.
  assert.deepEqual(flags[0], {
    severity: 'critical',
    category: 'Welder',
    message: 'Weld 2: D101 GTAW continuity lapsed 2026-08-01 (no GTAW activity for over 6 months)',
    weldId: '2',
    weldNo: '2',
    stamp: 'D101',
    group: 'cont|D101|GTAW',
    groupMsg:
      'Welder D101 GTAW continuity lapsed 2026-08-01 — {n} weld(s) made after the lapse; requalify before more GTAW welding',
    spansWelds: true,
  })
  // Weld 3 is the second finding. Weld 2, a day before it, does not renew the qualification,
  // having been made after the lapse itself.
  assert.equal(flags.length, 2)
})

test('a weld date after today is a typing error', () => {
  // The day is handed in here. Left out, it defaults to LAST_DAY, which is why other tests may use
  // dates well ahead without this finding. No lapse is told beside the date, though it lies
  // decades after the other weld.
  const db = database({ welds: [weld(1, { weldDate: '2062-05-01' }), weld(2)] }, { defaultPct: 0 })
  const told = evaluate(db, 'p', '2026-05-01').map(({ message }) => message)
  assert.deepEqual(told, ['Weld 1: weld date 2062-05-01 is after today'])
})

test('what was accepted before a weld was made says nothing of it', () => {
  // An accepted RT on the day given, with further examinations listed beside it; an empty day
  // stands for an acceptance without a date.
  const accepted = (ndeDate: string, ...exams: ExamEntry[]): Partial<WeldRecord> => ({
    ...{ ndeSelected: true, ndeMethod: 'RT', ndeResult: 'Accept', ndeDate, exams },
  })
  const found = (fields: Partial<WeldRecord>) =>
    told(check({ welds: [weld(1, { weldDate: '2026-05-10', ...fields })] }, { defaultPct: 0 }))
  // The acceptance is twelve days older than the weld. In the list of sound cases below, one of
  // 2026-05-09, the day before the weld, passes.
  assert.deepEqual(found(accepted('2026-04-28')), [
    'medium NDE: Weld 1 was accepted by RT on 2026-04-28, before it was welded on 2026-05-10',
  ])
  assert.match(found(accepted('', exam('PWHT', 'Accept', { date: '2026-05-02' }))).join(), /by PWHT on 2026-05-02/)
  // PMI and PT may come before the weld date without a finding, while PWHT above may not. An early
  // RT does no harm either once a later one, here of 2026-05-12, was accepted.
  for (const sound of [
    accepted('2026-05-09'),
    accepted('', exam('PMI', 'Accept', { date: '2026-03-02' }), exam('PT', 'Accept', { date: '2026-05-02' })),
    accepted('2026-05-12', exam('RT', 'Accept', { date: '2026-04-28' })),
  ])
    assert.deepEqual(found(sound), [])
  // An acceptance that is too old leaves the weld open for NDE, as if it had not been examined.
  // One without a date cannot be shown to be too old and closes it.
  const isOpen = (ndeDate: string) =>
    openNde(project()).isOpen(weld(1, { weldDate: '2026-05-10', ...accepted(ndeDate) }))
  assert.deepEqual(['2026-04-28', '2026-05-12', ''].map(isOpen), [true, false, false])
})

test('a lot that lacks its random sample, or what its rejects call for, is flagged', () => {
  const lot = 'Line class B2, welder D101 (RT)'
  const selected = { ndeSelected: true, ndeMethod: 'RT', ndeResult: 'Accept' } as const
  const rejected = { ...selected, ndeResult: 'Repaired - Accept' } as const
  // A lot of 21 welds, of which the first few take the given fields; past the end of `first` the
  // spread adds nothing. 5% of 21 is 1.05, rounded up to 2 random examinations.
  const log = (...first: Partial<WeldRecord>[]) => welds(21).map((weld, index) => ({ ...weld, ...first[index] }))
  // A rate cannot rise above 100%, so that alert limit keeps repair findings out of these lists.
  const found = (list: WeldRecord[], defaultPct = 5) =>
    told(check({ welds: list }, { defaultPct, repairAlertPct: 100 })).map(line => line.replace(lot, 'lot'))

  // Two welds are selected, but the one of tier 1 is a progressive examination and does not count
  // towards the random sample: 1 of 2.
  assert.deepEqual(found(log(selected, { ...selected, ndeTier: 1 })), [
    'medium NDE %: lot: 1 of 2 required RT examinations selected (5% of 21 welds)',
  ])
  // A reject calls for two more examinations. Weld 3 names weld 2 in `progressiveOf` and is one of
  // them, so one is left. The random sample is complete with welds 1 and 2.
  assert.deepEqual(found(log(selected, rejected, { ...selected, ndeTier: 1, progressiveOf: '2' })), [
    'high Progressive NDE: lot: reject on weld 2 needs 1 more progressive examination(s) (tier 1)',
  ])
  // A reject keeps its consequences, whatever became of its selection.
  for (const undone of [{ ndeSelected: false }, { ndeExcluded: true, ndeExcludeReason: 'RFI-7' }])
    assert.deepEqual(found(log(selected, { ...rejected, ...undone })), [
      'high Progressive NDE: lot: reject on weld 2 needs 2 more progressive examination(s) (tier 1)',
    ])
  // Nothing is asked that the lot cannot give.
  const small = (...list: Partial<WeldRecord>[]) => found(list.map((fields, at) => weld(at + 1, fields)))
  // Both welds are examined already, so the two that the reject calls for cannot be had and are
  // not asked.
  assert.deepEqual(small(rejected, selected), [])
  // The third weld is the one that is left, so one is asked for and not two.
  assert.deepEqual(small(rejected, selected, {}), [
    'high Progressive NDE: lot: reject on weld 1 needs 1 more progressive examination(s) (tier 1)',
  ])
  // Examined whole, the lot has no random sample that could be short.
  assert.deepEqual(found(log({ ...rejected, ndeTier: 2 })), [
    'critical Progressive NDE: lot: a second-tier progressive reject requires 100% examination of the lot — 20 weld(s) not yet selected',
  ])
  // A reject calls for nothing more where all are examined anyway, such as those welded yesterday.
  assert.deepEqual(found(log(selected, rejected, { ...rejected, ndeTier: 2 }), 100), [
    'medium NDE %: lot: 3 of 21 required RT examinations selected (100% of 21 welds)',
  ])
})

// One reject in 20 is 5%, equal to the limit and not above it; two are 10%.
test('a repair rate is flagged only above the limit', () => {
  const examined = (rejects: number, limit: number) => {
    const list = welds(20, { ndeSelected: true, ndeTier: 3 }).map((weld, index) => ({
      ...weld,
      ndeResult: index < rejects ? ('Repaired - Accept' as const) : ('Accept' as const),
    }))
    // The rejects can raise findings of the lot as well, which the filter leaves out.
    return told(check({ welds: list }, { repairAlertPct: limit })).filter(line => line.includes('Repair rate'))
  }
  assert.deepEqual(examined(1, 5), [])
  assert.deepEqual(examined(2, 5), [
    'high Repair rate: Welder D101: repair rate 10.0% (2 of 20 examined) is above the 5% limit',
  ])
  // A limit of 0 does not switch the check off: one reject is above it, none is not.
  assert.equal(examined(1, 0).length, 1)
  assert.equal(examined(0, 0).length, 0)
})

test('findings are those of the project asked for, most severe first and then in the order of the log', () => {
  // Severity comes before the order of the log: weld 4 is critical, 3 high and 1 info. Weld 2 has
  // no WPS either, but belongs to another project.
  const db = database(
    {
      welds: [
        weld(1, { hold: true }),
        weld(2, { projectId: 'other', wps: '' }),
        weld(3, { wps: '' }),
        weld(4, { welders: '' }),
      ],
    },
    { defaultPct: 0 },
  )
  assert.deepEqual(
    evaluate(db, 'p').map(flag => flag.weldNo),
    ['4', '3', '1'],
  )
  // An unknown project gives an empty list and not an error.
  assert.deepEqual(evaluate(db, 'nowhere'), [])
})

// Changes one weld in each of 300 rounds, keeps the set of sound welds from round to round, and
// compares with a check from scratch. The numbers run to 60 for 40 welds, so duplicates come and
// go.
test('passing over welds that were sound finds the same as checking all of them', () => {
  // A fixed seed, so that a failing round comes back on the next run.
  const random = seededRandom(1)
  const pick = <Item>(list: readonly Item[]): Item => list[Math.floor(random() * list.length)]!
  const db = database({ welds: welds(40), welders: ['D101', 'D102'].map(stamp => welder(stamp, qualified('GTAW'))) })
  const sound = new Set<string>()
  let most = 0
  for (let round = 0; round < 300; round++) {
    const changed = pick(db.welds)
    Object.assign(
      changed,
      pick<Partial<WeldRecord>>([
        { weldNo: String(1 + Math.floor(random() * 60)) },
        // A gap of more than six months ends a qualification, until another weld closes the gap.
        { weldDate: pick(['', '2026-03-01', '2026-08-01', '2026-11-01', '2027-04-01']) },
        { welders: pick(['D101', 'D102', 'D101/D102', 'D999']) },
        { thk: pick(['0.237', '0.237', '2']) },
      ]),
    )
    // The duty of the caller: a changed weld leaves the set. Others may stay, even where the
    // change gives them a duplicate number or a lapse, as those are checked again regardless.
    sound.delete(changed.id)
    assert.deepEqual(atOnce(evaluateInSteps(db, 'p', undefined, sound)), evaluate(db, 'p'))
    most = Math.max(most, sound.size)
  }
  // Without this the test would also pass if the set stayed empty and nothing was ever passed
  // over.
  assert.ok(most > 10)
})

test('the summary counts the project', () => {
  const selected = { ndeSelected: true } as const
  // Selected and examined are three each but not the same welds: 1, 2 and 3 are selected, while 1,
  // 2 and 4 have a result. Weld 2 counts as a reject although its repair was accepted, so the rate
  // is 2 of 3.
  const db = database({
    welds: [
      weld(1, { ...selected, ndeResult: 'Accept' }),
      weld(2, { ...selected, ndeResult: 'Repaired - Accept' }),
      weld(3, selected),
      weld(4, { ndeResult: 'Reject', hold: true }),
      weld(5, { weldDate: '', ndeExcluded: true }),
    ],
  })
  const counts = {
    total: 5,
    welded: 4,
    selected: 3,
    examined: 3,
    rejects: 2,
    repairRate: 200 / 3,
    holds: 1,
    ndeExcluded: 1,
  }
  assert.deepEqual(summary(db, 'p'), counts)
  // Nothing is examined there, and the rate has to be 0 and not the NaN of 0 / 0.
  assert.equal(summary(db, 'nowhere').repairRate, 0)
})
