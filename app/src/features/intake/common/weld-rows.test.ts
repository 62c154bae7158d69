/*
 * Feeds weld log rows, as plain objects, to applyWeldRows and headings to guessColumns, and
 * compares the outcome with what a maintainer may rely on: which weld a row belongs to, which
 * value wins and which column feeds which field. The import runs in steps, which atOnce drives to
 * the end, and it changes both the array of welds and the records in it. A second import therefore
 * gets the welds of the first, cloned where the earlier state is compared afterwards. Summaries
 * count added, updated and skipped rows; the records themselves show what was kept, moved to the
 * notes or left as it was.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { atOnce } from '../../../base/kernel/common/steps.ts'
import { guessColumns } from '../../../papers/readers/sheets/import-columns.ts'
import { CONTINUITY_LOG, WELD_LOG, WPQ_LOG, WPS_REGISTER } from '../../../papers/readers/sheets/import-fields.ts'
import { weldName } from '../../welding/common/named-weld.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { exam, project, weld } from '../../welding/testing/records.ts'
import { registeredName } from './registered-names.ts'
import { applyWeldRows, type ImportedRow } from './weld-rows.ts'

/**
 * A project with two line classes on record. Drawings and line numbers further down contain A1 and
 * B2, while S3B and A1A are in none of these entries and must still be recognised.
 */
const classes = { lineClasses: [{ lineClass: 'A1' }, { lineClass: 'B2' }] }

/**
 * The array is copied, so welds that an import adds do not show up in the caller's list; the
 * records in it are shared, and the import writes into them. Whoever needs the state before it
 * passes clones. The ids count from new1 again in each call, which makes two equal runs
 * comparable.
 */
function apply(rows: ImportedRow[], ...known: ReturnType<typeof weld>[]) {
  let id = 0
  const welds = [...known]
  const { summary } = atOnce(applyWeldRows(rows, { project: project(classes), welds, newId: () => `new${++id}` }))
  return { summary: summary(() => true), welds }
}

test('the same weld is known however its drawing is written, and another never taken for it', () => {
  const drawings = ['ISO-1-12', 'iso 1 12', 'ISO_1-12', 'ISO-11-2', 'ISO1-12']
  const { summary, welds } = apply(drawings.map(drawing => ({ weldNo: '12', drawing })))
  // ISO-1-12 and ISO-11-2 are added. The other three spellings differ from the first only in case
  // and separators, so they update it, and the record takes the last spelling, ISO1-12. Dropping
  // the separators altogether would be fine here, but joining digits across them must not make
  // 1-12 equal to 11-2.
  assert.equal(summary, 'Weld log: 2 added, 3 updated')
  assert.deepEqual(
    welds.map(({ drawing }) => drawing),
    ['ISO1-12', 'ISO-11-2'],
  )
  // A log without drawings means the only weld of its number.
  assert.equal(apply([{ weldNo: 'W1' }], weld('W-1')).summary, 'Weld log: 0 added, 1 updated')
  // Without a number there is nothing to match or to name a new weld by, so the row is counted as
  // skipped and not as added.
  assert.equal(apply([{ weldNo: '' }]).summary, 'Weld log: 0 added, 0 updated, 1 skipped')
})

test('a log that calls W-04 what the isometric calls 4 adds no second weld', () => {
  const onIso = (weldNo: string) => ({ weldNo, drawing: 'ISO-1' })
  // A function, because an import writes into the record: each of the three cases needs a weld 4
  // that no earlier case has touched.
  const four = () => weld('4', { drawing: 'ISO-1' })
  const summary = (...rows: string[]) => apply(rows.map(onIso), four()).summary
  assert.equal(summary('W-04'), 'Weld log: 0 added, 1 updated')
  // The F is part of the name. W-04 loses its prefix and its zero and becomes 4, but FW-4 may
  // stand beside a 4 on the same isometric and is added.
  assert.equal(summary('FW-4'), 'Weld log: 1 added, 0 updated')
  // Once the log itself lists both 4 and W-4, they cannot be one weld: the exact name updates the
  // known one, and the other is added.
  assert.equal(summary('4', 'W-4'), 'Weld log: 1 added, 1 updated')
})

test('where each sheet counts its welds from 1, the sheet tells them apart', () => {
  const on = (sheet: string, ...numbers: string[]) => numbers.map(weldNo => ({ weldNo, drawing: 'ISO-1', sheet }))
  // Numbers 1 and 2 return on the second sheet, which is what makes the sheet part of the
  // identity. "2 of 2" has to come out as sheet 2, and "Sht 01" below as sheet 1, or the next
  // import would add the same welds again.
  const first = apply([...on('1', '1', '2'), ...on('2 of 2', '1', '2')])
  assert.equal(first.summary, 'Weld log: 4 added, 0 updated')
  assert.equal(apply([...on('Sht 01', '1'), ...on('2', '1')], ...first.welds).summary, 'Weld log: 0 added, 2 updated')
  assert.equal(apply(on('3', '1', '2'), ...first.welds).summary, 'Weld log: 2 added, 0 updated')
  // Where the numbers go on over the sheets, a weld may move to another.
  const goingOn = apply([...on('1', '1', '2'), ...on('2', '3')]).welds
  // Numbers 1, 2 and 3 occur once each over both sheets, so the number alone is enough: weld 2,
  // formerly on sheet 1, is found and moved to sheet 2 instead of being added there.
  assert.equal(apply(on('2', '2', '3'), ...goingOn).summary, 'Weld log: 0 added, 2 updated')
  assert.equal(apply(on('1', '1'), weld('1', { drawing: 'ISO-1' })).summary, 'Weld log: 0 added, 1 updated')
})

test('where a shop counts the welds of each spool from 1, none takes the place of another', () => {
  const on = (spool: string, ...numbers: string[]) => numbers.map(weldNo => ({ weldNo, drawing: 'ISO-1', spool }))
  const log = [...on('SP-1', '1', '2', '3'), ...on('SP-2', '1', '2')]
  const { summary, welds } = apply(log)
  // Spool SP-2 starts again at 1, so its 1 and 2 are other welds than those of SP-1: five rows
  // give five welds. Matching by drawing and number alone would give three, with two of them
  // overwritten.
  assert.equal(summary, 'Weld log: 5 added, 0 updated')
  // The number and drawing fit two welds here, so the name shown to the user has to include the
  // spool.
  assert.deepEqual(weldName(welds[3]!), '1 (ISO-1 / SP-2)')
  assert.equal(apply(log, ...welds).summary, 'Weld log: 0 added, 5 updated')
  // The log of a week tells of one spool alone.
  assert.equal(apply(on('SP-2', '1', '3'), ...welds).summary, 'Weld log: 1 added, 1 updated')
  // A weld between two spools stands under both.
  const goingOn = [...on('SP-1', '1', '2', '3'), ...on('SP-2', '3', '4', '5')]
  // Six rows but five welds: number 3 stands under both spools, and since the numbering runs on to
  // 5, the second 3 is the same weld and counts as an update. Compare the log above, where 1 and 2
  // begin anew.
  assert.equal(apply(goingOn).summary, 'Weld log: 5 added, 1 updated')
})

test('a weld keeps the revision that it was checked against last, whatever an older log says', () => {
  // Imports a single row with the given revision over a weld with the given fields and returns the
  // record, so that each case shows one pair of revision in the log and revision on record.
  const after = (isoRev: string, known: Partial<WeldRecord>) =>
    apply([{ weldNo: '1', drawing: 'ISO-1', isoRev }], weld('1', known)).welds[0]!
  // With no weld date there is nothing yet that was checked against a drawing, so such a weld may
  // follow the log to a later revision, from 1 to 2, though not back from 1 to 0.
  const unmade = { isoRev: '1', weldDate: '' }
  assert.deepEqual(
    [after('0', {}), after('2', unmade), after('0', unmade)].map(({ isoRev }) => isoRev),
    ['0', '2', '1'],
  )
  // Nobody has checked it against the new one because the log names that.
  const { isoRev, isoRevInLog } = after('2', { isoRev: '1' })
  // For a weld that is made, the two are kept apart: isoRev stays at 1, the revision it was
  // checked against, and the 2 of the log goes to isoRevInLog, where the difference remains
  // visible.
  assert.deepEqual([isoRev, isoRevInLog], ['1', '2'])
  // An as-built shows what was made.
  const asBuilt = after('AB', { isoRev: '1' })
  // AB is no later revision in this sense. It neither replaces the 1 nor is it noted as a
  // difference, but where no revision is on record it is taken.
  assert.deepEqual([asBuilt.isoRev, asBuilt.isoRevInLog, after('AB', {}).isoRev], ['1', undefined, 'AB'])
  // A bare "Rev" belongs to whatever stands to its left. After "Sht" it is the revision of the
  // drawing; after "WPS" it is that of the procedure and must not feed isoRev.
  const columns = (...headings: string[]) => guessColumns(WELD_LOG, ['Weld No', 'Iso No', ...headings]).isoRev
  assert.deepEqual(
    [columns('Sht', 'Rev', 'WPS'), columns('WPS', 'Rev'), columns('WPS Rev'), columns('Iso Rev.')],
    ['Rev', undefined, undefined, 'Iso Rev.'],
  )
})

test('the log of a pipeline tells its tie-ins and crossings, which are all examined', () => {
  // The joint type and the weld number are searched together, so "Road Crossing" in the one and
  // "TIE-IN 3" in the other both count. The flags are set to true or not at all, hence undefined
  // and not false for the mainline joint.
  const row = (weldNo: string, jointType: string) => ({ weldNo, drawing: 'AS-4', jointType })
  const { welds } = apply([row('J-1', 'Mainline'), row('J-2', 'Road Crossing'), row('TIE-IN 3', 'BW')])
  assert.deepEqual(
    welds.map(({ crossing, tieIn }) => [crossing, tieIn]),
    [
      [undefined, undefined],
      [true, undefined],
      [undefined, true],
    ],
  )
})

test('a joint that a revision deleted comes back with no later log', () => {
  const row = (weldNo: string, x_deleted: string, weldDate = '') => ({ weldNo, drawing: 'ISO-1', x_deleted, weldDate })
  const log = [row('1', ''), row('2', 'yes'), row('3', 'yes', '2026-05-01')]
  const { summary, welds } = apply(log)
  // Joint 2 is deleted and has no weld date, so it is skipped. Joint 3 is deleted as well, but it
  // was welded on 2026-05-01, and a weld that was made stays on record.
  assert.equal(summary, 'Weld log: 2 added, 0 updated, 1 skipped')
  // The skipped row is skipped again, so a later copy of the log does not bring joint 2 back.
  assert.equal(apply(log, ...welds).summary, 'Weld log: 0 added, 2 updated, 1 skipped')
})

test('a column of shop and field welds is kept in the notes, beside what stands there', () => {
  const columns = guessColumns(WELD_LOG, ['JOINT NO.', 'S/F', 'ISO'])
  assert.equal(columns.x_place, 'S/F')
  const row = (weldNo: string, x_place: string) => ({ weldNo, drawing: 'ISO-1', x_place })
  const rows = [row('1', 'F'), row('2', 'S'), row('3', 'FFW'), row('FW-4', 'Field'), row('5', '')]
  // The rows have no notes of their own, so the place is added to the notes on record, if there
  // are any, and does not replace them.
  const notes = (...known: WeldRecord[]) => apply(rows, ...known).welds.map(({ notes = '' }) => notes)
  // A shop weld gets no note, since only field welds are marked. FW-4 gets none either: its number
  // says already that it is a field weld.
  assert.deepEqual(notes(), ['Field weld', '', 'Field fit weld', '', ''])
  const on = (weldNo: string, notes: string) => weld(weldNo, { drawing: 'ISO-1', notes })
  const known = [on('1', 'Line 6"-FW-1001; windy'), on('2', 'Field weld; windy'), on('3', 'Field fit weld; windy')]
  // The FW in the line number 6"-FW-1001 is no mark of a field weld, so the first still gets one.
  // The second is now a shop weld and loses its mark but keeps "windy". The third has its mark
  // already and gets no second one.
  assert.deepEqual(notes(...known).slice(0, 3), [
    'Line 6"-FW-1001; windy; Field weld',
    'windy',
    'Field fit weld; windy',
  ])
})

test('a weld between two steels has both of them and their P-Numbers, from a column for each side', () => {
  const columns = guessColumns(WELD_LOG, ['Weld', 'Material 1', 'Material 2', 'Heat No. 1', 'Heat No. 2', 'Filler Lot'])
  assert.deepEqual(
    [columns.material, columns.x_material2, columns.fillerLots],
    ['Material 1', 'Material 2', 'Filler Lot'],
  )
  // Joins a fixed A335 P91 on one side to the given steel on the other and returns what is kept as
  // material and P-Number.
  const joined = (x_material2: string) => {
    const [{ material, pNo } = {}] = apply([{ weldNo: '1', material: 'A335 P91', x_material2 }]).welds
    return [material, pNo]
  }
  // The two are joined only when both steels are recognised and their P-Numbers differ: 15E and 5A
  // here. A234 WP91 is 15E as well and "see BOM" has no P-Number, so in those cases the first
  // material stands alone.
  assert.deepEqual(joined('A335 P22'), ['A335 P91 / A335 P22', '15E/5A'])
  assert.deepEqual(joined('A234 WP91'), ['A335 P91', '15E'])
  assert.deepEqual(joined('see BOM'), ['A335 P91', '15E'])
})

test('a joint of a pipeline keeps the station in its name where another log has it in a column', () => {
  // The number on record contains the station, KP12+350, which the log has in a column of its own.
  // The two together identify the joint, and the fuller name on record is kept while the heat is
  // taken from the row.
  const joint = weld('KP12+350 J-0412', { drawing: 'AS-4' })
  const { summary, welds } = apply([{ weldNo: 'J-0412', drawing: 'AS-4', station: '12+350', heat1: 'H7' }], joint)
  assert.equal(summary, 'Weld log: 0 added, 1 updated')
  assert.deepEqual([welds[0]?.weldNo, welds[0]?.heat1], ['KP12+350 J-0412', 'H7'])
})

test('where a P-No may as well be a group of ISO 15608, the steel tells', () => {
  const kept = (pNo: string, material: string) =>
    apply([{ weldNo: '1', drawing: 'ISO-1', pNo, material }])
      .welds.map(weld => weld.pNo)
      .join()
  // Only a cell of the form digit, dot, digit is open to doubt. Then the steel decides if its
  // P-Number is known: 1.2 with 16Mo3 becomes 3, but with no material it stays 1.2. A plain 1 is
  // kept even where the steel would say 3.
  const cases = [
    ['1.2', '16Mo3', '3'],
    ['1.2', 'A106 Gr B', '1'],
    ['4.1', 'A335 P11', '4'],
    ['5.1', '13CrMo4-5', '4'],
    ['1.2', '', '1.2'],
    // What somebody wrote plainly holds.
    ['1', '16Mo3', '1'],
  ] as const
  for (const [pNo, material, expected] of cases) assert.equal(kept(pNo, material), expected, `${pNo} ${material}`)
})

test('hardness numbers are a test that the project rules judge, and a wall stands behind its diameter', () => {
  // The rule applies to P-No 4, which no row states: it follows from the material 13CrMo4-5.
  // Without that step the limit of 250 would not reach the reading of 290.
  const heatRules = [{ pNos: '4', ht: true, htMax: '250', htScale: 'HV' }]
  // The second length is the wall: 8.8 mm divided by 25.4 is 0.346 in. The first one, 114.3 mm, is
  // the outside diameter and must not end up as the thickness.
  const row = { drawing: 'ISO-1', material: '13CrMo4-5', thk: '114,3 mm x 8,8 mm' }
  const welds: WeldRecord[] = []
  // Readings count from 15 up to below 1000. So 12/05 is no hardness because of the 12, and 1024
  // is too high; neither gives an examination. "OK" is a result without readings. 290 HV is first
  // read as a test that was made, and becomes a reject through the limit of 250.
  const rows = ['185, 192 HV', '290 HV', '12/05', 'OK', '1024'].map((x_HT, at) => ({ ...row, weldNo: `${at}`, x_HT }))
  atOnce(applyWeldRows(rows, { project: project({ heatRules }), welds, newId: () => 'new' }))
  assert.deepEqual(
    welds.map(({ thk, exams = [] }) => [thk, ...exams.flatMap(({ result, readings }) => [result, readings])]),
    [
      ['0.346', 'Accept', '185, 192 HV'],
      ['0.346', 'Reject', '290 HV'],
      ['0.346'],
      ['0.346', 'Accept', undefined],
      ['0.346'],
    ],
  )
})

test('the row of a repair tells how the weld ended, wherever it stands', () => {
  const rejected = { weldNo: 'W-12', drawing: 'ISO-1', welders: 'D101', weldDate: '2026-05-03', ndeResult: 'Rej' }
  // Same weld with the suffix R1, another welder and a later day. The rows are imported in both
  // orders below, because the outcome must not depend on where the repair stands in the log.
  const repair = { ...rejected, weldNo: 'W-12 R1', welders: 'D102', weldDate: '2026-05-05', ndeResult: 'Acc' }
  for (const rows of [
    [rejected, repair],
    [repair, rejected],
  ]) {
    const { summary, welds } = apply(rows)
    assert.equal(summary, 'Weld log: 1 added, 0 updated')
    const [{ weldNo, welders, weldDate, ndeResult, notes } = weld('')] = welds
    // The weld keeps its own number, welder and day; those of the repair go into the notes. The
    // reject followed by an accept becomes "Repaired - Accept". Taking over the repair's row as it
    // is would lose who made the weld first.
    assert.deepEqual(
      [weldNo, welders, weldDate, ndeResult, notes],
      ['W-12', 'D101', '2026-05-03', 'Repaired - Accept', 'Repair W-12 R1: D102, 2026-05-05'],
    )
    // The note about the repair must not be added twice. The clone is needed because the import
    // writes into the records, and a comparison with themselves would prove nothing.
    assert.deepEqual(apply(rows, ...structuredClone(welds)).welds, welds)
  }
  // With no W-12 on record or in the log there is nothing to attach the repair to, so the row
  // becomes a weld under its full name and is not dropped.
  assert.equal(apply([repair]).welds[0]?.weldNo, 'W-12 R1', 'of a weld that nobody knows')
  // The next log may know nothing of repairs, or correct who made them.
  const { welds } = apply([rejected, repair])
  // Starts from a clone of the repaired weld each time, so that the notes of one case do not carry
  // over into the next.
  const notesAfter = (...rows: ImportedRow[]) => apply(rows, ...structuredClone(welds)).welds[0]?.notes
  assert.equal(notesAfter({ ...rejected, notes: '' }), 'Repair W-12 R1: D102, 2026-05-05')
  assert.equal(notesAfter({ ...rejected, notes: 'Night' }), 'Night; Repair W-12 R1: D102, 2026-05-05')
  const corrected = { ...repair, welders: 'D103' }
  // The line about W-12 R1 is replaced, not joined by a second one: the number of the repair
  // identifies it, and D103 takes the place of D102.
  assert.equal(notesAfter({ ...rejected, notes: '' }, corrected), 'Repair W-12 R1: D103, 2026-05-05')
  // Some offices write the same number once more.
  const again = apply([rejected, { ...repair, weldNo: 'W-12' }]).welds[0]
  // Without the suffix, the later day and the accept after a reject mark the second row as the
  // repair. The day of the weld therefore stays 2026-05-03.
  assert.deepEqual([again?.ndeResult, again?.weldDate], ['Repaired - Accept', '2026-05-03'])
  // Others copy the weld's row, with examinations that were made before its repair.
  const pt = { x_PT: 'Acc', x_PT_report: 'PT-7', x_PT_date: '2026-05-04' }
  const [copied] = apply([
    { ...rejected, ...pt },
    { ...repair, ...pt },
  ]).welds
  // Both rows name the same PT-7 of the same day, so it is one examination and remains a plain
  // Accept. Only the result of the lot's examination tells of the repair.
  assert.deepEqual([copied?.ndeResult, copied?.exams?.[0]?.result], ['Repaired - Accept', 'Accept'])
  // The hardness of the new metal is no correction of the test before.
  const treated = { x_PWHT_report: 'C-1', x_PWHT_date: '2026-05-04', x_HT: '210 HB', x_HT_date: '2026-05-04' }
  // The second heat treatment has a report and a day of its own, and the second hardness test has
  // other readings and no day. Both have to be kept beside the first ones.
  const [retested] = apply([
    { ...rejected, ...treated },
    { ...repair, ...treated, x_PWHT_report: 'C-9', x_PWHT_date: '2026-05-06', x_HT: '225 HB', x_HT_date: '' },
  ]).welds
  // Hardness tests have no report here, so their readings tell them apart. The list is sorted
  // because the order of the examinations is not what is checked.
  assert.deepEqual(
    retested?.exams
      ?.map(({ method, result, report, readings }) => [method, result, report || readings].join(' '))
      .sort(),
    ['HT Accept 210 HB', 'HT Accept 225 HB', 'PWHT Accept C-1', 'PWHT Accept C-9'],
  )
  // Others have a row for each examination, of which one is that of the lot.
  const listed = ['VT Accept', 'RT Reject', 'RT Accept', 'PT Accept'].map((text, at) => {
    const [ndeMethod = '', ndeResult = ''] = text.split(' ')
    // The report number contains the position in the list, from 0 to 3, which shows below exactly
    // which row each kept examination came from.
    return { weldNo: '1', drawing: 'ISO-1', ndeMethod, ndeResult, ndeReport: `${ndeMethod}-${at}` }
  })
  const [one] = apply(listed).welds
  // RT-1 was rejected and RT-2 accepted, which gives a repaired weld under the later report. VT
  // and PT go to the additional examinations and do not overwrite the lot's, although the PT
  // stands last.
  assert.deepEqual([one?.ndeMethod, one?.ndeResult, one?.ndeReport], ['RT', 'Repaired - Accept', 'RT-2'])
  assert.deepEqual(
    one?.exams?.map(({ report }) => report),
    ['PT-3', 'VT-0'],
  )
  // One column has the report of whichever method.
  const shot = apply([
    { weldNo: '1', x_RT: 'Acc', ndeReport: 'D-2' },
    { weldNo: '2', x_PT: 'Acc', ndeReport: 'D-3' },
    { weldNo: '3', x_PT: 'Acc', ndeReport: 'RT 12' },
  ]).welds
  // A shared report column belongs to the method that has a result in the row: D-2 stays with the
  // lot's RT, while D-3 moves to the PT of the second weld.
  assert.deepEqual([shot[0]?.ndeReport, shot[1]?.exams?.[0]?.report], ['D-2', 'D-3'])
  // "RT 12" names its method itself, so it stays in the lot's field although the row has a result
  // for PT alone, and that PT is left without a report.
  assert.deepEqual([shot[2]?.ndeReport, shot[2]?.exams?.[0]?.report], ['RT 12', ''])
})

test('a weld that is made anew after a cut-out is another one, and its accept ends the reject before it', () => {
  const first = { weldNo: 'J-12', drawing: 'AS-4', welders: 'D101', weldDate: '2026-05-03' }
  const cutOut = { ...first, ndeResult: 'Cut out', notes: 'Crack' }
  const remade = { ...first, welders: 'D102', wps: 'WPS-TI', weldDate: '2026-05-05', ndeResult: 'Acc' }
  // RW, C1 and CO-1 each mark a weld that replaces the one cut out. Unlike R1 in a repair, they
  // lead to a second record.
  for (const weldNo of ['J-12 RW', 'J-12C1', 'J-12/CO-1']) {
    const rows = [cutOut, { ...remade, weldNo }]
    const { welds } = apply(rows)
    // The cut-out weld keeps its welder and does not take the new procedure; its note names the
    // successor. Its reject is ended by the accept of the new weld, so the joint does not stay
    // open for ever.
    assert.deepEqual(
      welds.map(({ weldNo, welders, wps, ndeResult, notes }) => [weldNo, welders, wps, ndeResult, notes]),
      [
        ['J-12', 'D101', undefined, 'Repaired - Accept', `Crack; Cut out and welded anew as ${weldNo}`],
        [weldNo, 'D102', 'WPS-TI', 'Accept', undefined],
      ],
    )
    assert.deepEqual(apply(rows, ...structuredClone(welds)).welds, welds)
    // Until the new one is accepted, the joint is open.
    const waiting = apply([cutOut, { ...remade, weldNo, ndeResult: '' }]).welds
    // "Cut out" counts as a reject. While the new weld has no result, nothing ends it; the import
    // after this one brings the accept and closes both.
    assert.equal(waiting[0]?.ndeResult, 'Reject')
    assert.deepEqual(
      apply(rows, ...waiting).welds.map(({ ndeResult }) => ndeResult),
      ['Repaired - Accept', 'Accept'],
    )
    // With an accept on the first weld there is no reject to end, so it stays a plain Accept and
    // is not turned into a repaired one.
    assert.equal(apply([{ ...cutOut, ndeResult: 'Acc' }, rows[1]!]).welds[0]?.ndeResult, 'Accept')
  }
})

test('the reject of a weld that others made anew under its old number stays with those who made it first', () => {
  const first = { weldNo: '12', drawing: 'AS-4', welders: 'D101', weldDate: '2026-05-03', heat1: 'H1' }
  const rejected = { ...first, ndeResult: 'Rej', ndeReport: 'RT-5', ndeDate: '2026-05-04' }
  // Three things together make this another weld and not a correction: another welder, a day well
  // after the reject of 2026-05-04, and no result yet. The number is the same, so it alone cannot
  // tell them apart.
  const remade = { ...first, welders: 'D102', weldDate: '2026-05-20', ndeResult: '', ndeReport: '', ndeDate: '' }
  const accepted = { ...remade, ndeResult: 'Acc', ndeReport: 'RT-9', ndeDate: '2026-05-22' }
  const told = (welds: readonly WeldRecord[]) =>
    welds.map(({ weldNo, welders, ndeResult, heat1 }) => [weldNo, welders, ndeResult, heat1])
  // The older weld gives up the number to the new one and is named after the day on which that was
  // made, so both can stand on the same drawing.
  const before = '12 (before 2026-05-20)'

  const { summary, welds: waiting } = apply([remade], ...apply([rejected]).welds)
  assert.equal(summary, 'Weld log: 1 added, 0 updated')
  assert.deepEqual(told(waiting), [
    [before, 'D101', 'Reject', 'H1'],
    ['12', 'D102', undefined, 'H1'],
  ])
  // The accept of the new weld ends the reject of the old one, as after a cut-out. D101 still
  // stands beside the weld that was rejected.
  const ended = [
    [before, 'D101', 'Repaired - Accept', 'H1'],
    ['12', 'D102', 'Accept', 'H1'],
  ]
  const after = apply([accepted], ...waiting).welds
  assert.deepEqual(told(after), ended)
  // Neither the new log, nor the old one, nor a log with both rows may undo the split: the old row
  // has to find its weld under its changed name and must not bring the reject back.
  for (const again of [[accepted], [rejected], [rejected, accepted]])
    assert.deepEqual(told(apply(again, ...structuredClone(after)).welds), ended)
  // Here the accept comes before anybody tells of the new welder, so it is first booked on the
  // weld of D101. The row with D102 and the later day then has to separate the two and leave RT-9
  // with the right one.
  const reported = apply(
    [{ ...rejected, ndeResult: 'Acc', ndeReport: 'RT-9', ndeDate: '2026-05-22' }],
    ...apply([rejected]).welds,
  )
  const { weldNo, drawing, welders, weldDate } = remade
  assert.deepEqual(
    told(apply([{ weldNo, drawing, welders, weldDate }], ...reported.welds).welds),
    ended,
    'report first',
  )
  // "Repaired" in the cell decides against a second weld, whatever the welder and the day suggest.
  // One record stays, with D102 and the day in its notes.
  const repaired = apply([{ ...accepted, ndeResult: 'Repaired, OK' }], ...apply([rejected]).welds).welds
  assert.deepEqual(told(repaired), [['12', 'D101', 'Repaired - Accept', 'H1']])
  assert.equal(repaired[0]?.notes, 'Repair 12: D102, 2026-05-20')
  // Who corrects the day and the stamp of a weld has made no other one, nor has he who made it before the reject.
  for (const corrected of [
    { ...rejected, welders: 'D102', weldDate: '2026-05-05' },
    { ...accepted, welders: 'D102', weldDate: '2026-05-04' },
    { ...accepted, welders: 'D101' },
  ])
    assert.equal(apply([corrected], ...apply([rejected]).welds).welds.length, 1)
})

test('welders and procedures get the names of the registers', () => {
  // T-14 and T14 are alike once the hyphen is ignored, and Jo Li is the name of three welders, so
  // neither can be resolved. T-11 and Pete Miller, who is T-2, are unambiguous.
  const registers = {
    welders: ['T-11', 'T-14', 'T14', 'T-2'].map(stamp => ({ stamp, name: stamp === 'T-2' ? 'Pete Miller' : 'Jo Li' })),
    wps: [{ number: 'GT-SM-11' }],
  }
  const read = (welders: string, wps: string) => {
    const welds: ReturnType<typeof weld>[] = []
    atOnce(
      applyWeldRows([{ weldNo: '1', welders, wps }], {
        project: project(classes),
        welds,
        newId: () => 'w',
        ...registers,
      }),
    )
    return [welds[0]?.welders, welds[0]?.wps]
  }
  // T11 and t-11 are the same stamp and appear once. The separator becomes a plain slash, and the
  // spelling is that of the register.
  assert.deepEqual(read('T11 / t-11, T-2', 'gt sm 11'), ['T-11/T-2', 'GT-SM-11'])
  assert.deepEqual(read('T11 / pete miller', ''), ['T-11/T-2', ''])
  // Leading zeros do not count, so T011 is T-11 and T02 is T-2, as a log that pads its numbers
  // would write them.
  assert.deepEqual(read('T011 / T02', ''), ['T-11/T-2', ''])
  // Of two alike nobody can tell which is meant, and a name of the register stays.
  assert.deepEqual(read('Jo Li', ''), ['JOLI', ''])
  // "T 14" fits two stamps and keeps its own spelling without the space. T-9 is in no register,
  // and a stamp that is unknown is kept, not dropped.
  assert.deepEqual(read('T 14/T-9', 'gt-sm-11'), ['T14/T-9', 'gt-sm-11'])
  assert.deepEqual(read('D101 D102', ''), ['D101/D102', ''])
  // The words in brackets say what each one welded and are no part of the stamp; "and" separates
  // like a slash.
  assert.deepEqual(read('T11 (root) and D102 (cap)', ''), ['T-11/D102', ''])
})

test('cells become what the weld log keeps', () => {
  const read = (row: ImportedRow) => apply([{ weldNo: '1', drawing: 'D', ...row }]).welds[0]
  // A row and the fields it should lead to; other fields are not compared, and undefined means
  // that nothing may be set. Example: in "88,9 x 7,62" the first number is 3.5 in, the outside
  // diameter of NPS 3, and the second is 7.62 / 25.4 = 0.300. "Sch 40" becomes 0.154 for size 2,
  // but stays as written without a size.
  const cells: [ImportedRow, object][] = [
    [{ size: '2', thk: 'Sch 40' }, { thk: '0.154' }],
    [{ size: '4', thk: '6.02 mm' }, { thk: '0.237' }],
    [{ thk: 'Sch 40' }, { thk: 'Sch 40' }],
    [{ weldDate: '12/13/2026 12:00:00 AM' }, { weldDate: '2026-12-13' }],
    [{ thk: '3/8' }, { thk: '0.375' }],
    [{ size: 'DN 50' }, { size: '2', od: '' }],
    [{ size: '0.75' }, { size: '3/4', od: '' }],
    [{ size: '4" Sch 40' }, { size: '4', od: '', thk: '0.237' }],
    [{ size: '2" x S80' }, { size: '2', od: '', thk: '0.218' }],
    [{ size: '2" XS' }, { size: '2', od: '', thk: '0.218' }],
    [{ size: '1 1/2"' }, { size: '1 1/2', od: '' }],
    [{ size: '88,9 x 7,62' }, { size: '3', od: '', thk: '0.300' }],
    [{ od: '114.3' }, { size: '4', od: '' }],
    [{ od: '9.1 in' }, { od: '9.1' }],
    [{ welders: 'd101 / D102, d101' }, { welders: 'D101/D102' }],
    [{ visual: 'Passed' }, { visual: 'Accept' }],
    [{ visual: 'n/a' }, { visual: '' }],
    // Not required
    [{ x_PWHT_report: 'N/R', x_PMI: 'N/R' }, { exams: undefined }],
    // For an examination a tick may mean no more than that it is wanted.
    [
      { fitUp: '✓', x_PT: '✓' },
      { fitUp: 'Accept', exams: [{ method: 'PT', result: '', report: '', date: '' }] },
    ],
    [{ ndeMethod: 'repair' }, { ndeMethod: 'RT', ndeResult: 'Reject', ndeSelected: true }],
    [{ ndeMethod: 'UT ok' }, { ndeMethod: 'UT', ndeResult: 'Accept', ndeSelected: true }],
    [
      { fitUp: 'OK', fitUpDate: '12/1/26' },
      { fitUp: 'Accept', fitUpDate: '2026-12-01' },
    ],
    [{ ndeResult: 'Unacceptable' }, { ndeResult: 'Reject', ndeSelected: true, ndeMethod: 'RT' }],
    [{ ndeMethod: 'Radiography' }, { ndeMethod: 'RT' }],
    [{ ndeResult: 'Rejected - repair' }, { ndeResult: 'Reject' }],
    [{ ndeResult: 'repaired, acc.' }, { ndeResult: 'Repaired - Accept' }],
    [{ drawing: '8-CW-2210-A1' }, { lineClass: 'A1' }],
    [{ x_line: '16"-PW-5166-B2-IH' }, { lineClass: 'B2' }],
    // Of classes that the project does not know yet
    [{ x_line: '16"-PW-5166-S3B-IH' }, { lineClass: 'S3B' }],
    [{ x_line: '6"-CWS-1201-H' }, { lineClass: undefined }],
    ...['On HOLD', 'Hold until drawing is released'].map((notes): [ImportedRow, object] => [{ notes }, { hold: true }]),
    ...['Hold point released by client', 'HOLD lifted 2/6', 'Hold time 2 h', 'Threshold'].map(
      (notes): [ImportedRow, object] => [{ notes }, { hold: undefined }],
    ),
    [{ hold: 'HOLD' }, { hold: true }],
    [{ hold: 'No' }, { hold: undefined }],
    [
      { x_exams: 'PT Accept PT 101; MT pending' },
      {
        exams: [
          { method: 'MT', result: '', report: '', date: '' },
          { method: 'PT', result: 'Accept', report: 'PT 101', date: '' },
        ],
      },
    ],
    [{ ndeExcluded: 'n/a' }, { ndeExcluded: true }],
    [{ x_PT: 'yes' }, { exams: [{ method: 'PT', result: '', report: '', date: '' }] }],
    [{ x_PT: 'no' }, {}],
    [
      { x_RT: 'x', x_UT: 'acc', x_UT_report: 'UT-4' },
      { exams: [{ method: 'UT', result: 'Accept', report: 'UT-4', date: '' }] },
    ],
  ]
  for (const [row, expected] of cells) {
    const found = read(row) as unknown as Record<string, unknown>
    // Picks the expected keys out of the record, so that ids and defaults do not matter. The row
    // goes along as the message, since the cases have no names.
    assert.deepEqual(
      Object.fromEntries(Object.keys(expected).map(key => [key, found[key]])),
      expected,
      JSON.stringify(row),
    )
  }
  // The case above expects an empty object and so compares no key at all. That "no" creates no
  // examination has to be checked on its own.
  assert.equal(read({ x_PT: 'no' })?.exams, undefined)
})

test('the lines of the first log tell its classes, also where the class stands within the number', () => {
  // The project knows A1 and B2 but not A1A. In the first line the class stands before the last
  // number, in the second at the end. The single H of the third is no class, and guessing one
  // would apply the wrong rules to the weld.
  const lines = ['1P-6-HC-A1A-9010', '3"-PW-7869-A1A', '6"-CWS-1201-H']
  const { welds } = apply(lines.map((x_line, at) => ({ weldNo: `W-${at + 1}`, x_line })))
  assert.deepEqual(
    welds.map(({ lineClass }) => lineClass),
    ['A1A', 'A1A', undefined],
  )
})

test('an import overwrites with blank cells, but neither a line class nor the memory of a reject', () => {
  const rejected = weld('W-1', {
    ndeMethod: 'RT',
    ndeResult: 'Reject',
    ndeReport: 'RT-9',
    ndeDate: '2026-05-20',
    ndeDoc: 'inbox/rt-9.pdf',
    lineClass: 'C3',
    heat1: 'K1',
  })
  const row = { weldNo: 'W-1', drawing: 'ISO-1', heat1: '', lineClass: '', ndeResult: 'Acc', ndeReport: 'RT-10' }
  const [updated] = apply([row], rejected).welds
  // The blank heat overwrites K1, but the blank line class leaves C3. An accept under another
  // report after a reject means a repair, not a correction.
  assert.deepEqual([updated?.heat1, updated?.lineClass, updated?.ndeResult], ['', 'C3', 'Repaired - Accept'])
  // The rejected examination moves to the history with its report, day and document, because the
  // fields of the lot's examination now belong to RT-10.
  assert.deepEqual(updated?.ndeHistory, [
    { method: 'RT', result: 'Reject', report: 'RT-9', date: '2026-05-20', doc: 'inbox/rt-9.pdf' },
  ])
  assert.deepEqual([updated?.ndeDate, updated?.ndeDoc], ['', ''], 'RT-10 has a day and a copy of its own')
})

test('a weld that waits for its examination keeps the method that was selected for it', () => {
  const selected = weld('1', { ndeSelected: true, ndeMethod: 'MT' })
  // A copy goes into each import, so that the PT written by one case is not found on record by the
  // other. The blank cell keeps MT, while a method that is named replaces it.
  const after = (row: ImportedRow) =>
    apply([{ weldNo: '1', ndeResult: '', ...row }], { ...selected }).welds[0]!.ndeMethod
  assert.deepEqual([after({ ndeMethod: '' }), after({ ndeMethod: 'PT' })], ['MT', 'PT'])
})

test('a log with a column for each method says nothing against the examination in lieu', () => {
  const lineClasses = [{ lineClass: 'B2', method: 'RT/UT', pct: 100 }]
  const known = weld('1', {
    drawing: 'ISO-1',
    ndeSelected: true,
    ndeMethod: 'PAUT',
    ndeResult: 'Accept',
    ndeReport: 'U-1',
  })
  const welds = [structuredClone(known)]
  const row = { weldNo: '1', drawing: 'ISO-1', x_method: 'RT', ndeResult: '', x_PAUT: 'Accept', x_PAUT_report: 'U-1' }
  // The second pass runs on the result of the first, so it also shows that a repeated import is
  // stable. Even where the log has the last word, its blank RT result must not erase the PAUT made
  // in its place.
  for (const isLastWord of [false, true]) {
    const log = { project: project({ lineClasses }), welds, newId: () => 'new', isLastWord }
    assert.equal(atOnce(applyWeldRows([row], log)).stays, 0)
    // The PAUT column is recognised as the lot's own examination U-1. Booking it as an additional
    // one would list the same report twice.
    assert.deepEqual([welds[0]?.ndeMethod, welds[0]?.ndeResult, welds[0]?.exams], ['PAUT', 'Accept', []])
  }
  // Both were made, and PAUT was an additional one when its report came.
  const both = {
    ndeMethod: 'RT',
    ndeReport: 'R-1',
    ndeDate: '2026-05-01',
    exams: [exam('PAUT', 'Accept', { report: 'U-1' })],
  }
  const list = [{ ...known, ...both }]
  const rows = [{ ...row, x_PAUT_date: '2026-05-06' }]
  atOnce(applyWeldRows(rows, { project: project({ lineClasses }), welds: list, newId: () => 'new' }))
  const [told] = list
  // The PAUT has its day now, 2026-05-06, which is after the RT of 2026-05-01. It therefore moves
  // from the additional examinations to the lot's own, and R-1 goes to the history.
  assert.deepEqual([told?.ndeReport, told?.exams, told?.ndeHistory?.map(({ report }) => report)], ['U-1', [], ['R-1']])
})

test('what the log leaves blank, or cannot know, stays until the user says otherwise', () => {
  const examined = () =>
    weld('1', {
      ...{ od: '1.75', size: '', visual: 'Reject', visualDate: '2026-05-02' },
      ...{ ndeMethod: 'RT', ndeSelected: true, ndeResult: 'Reject', ndeReport: 'RT-9', ndeDate: '2026-05-20' },
    })
  // Joins the fields with single spaces, so a run of spaces in an expected text stands for blank
  // fields. The last figure, stays, counts the welds on which something of the log was not taken
  // over.
  const after = (row: ImportedRow, isLastWord = false) => {
    const [known, newId] = [examined(), () => 'new']
    const rows = [{ weldNo: '1', drawing: 'ISO-1', ...row }]
    const { stays } = atOnce(applyWeldRows(rows, { project: project(classes), welds: [known], newId, isLastWord }))
    const { od, visual, ndeResult, ndeReport, ndeDate } = known
    return [od, visual, ndeResult, ndeReport, ndeDate, stays].join(' ')
  }
  const before = '1.75 Reject Reject RT-9 2026-05-20'
  const blank = { visual: '', ndeMethod: '', ndeResult: '', ndeReport: '', ndeDate: '' }
  // "see iso" is no length, so the diameter on record stays. Such a cell says nothing, and the
  // weld is not counted as held back.
  assert.equal(after({ od: 'see iso', notes: 'x' }), `${before} 0`)
  assert.equal(after(blank), `${before} 1`)
  // With the last word, the blank cells do count: visual, result, report and day are gone. The
  // diameter stays because the row has no cell for it.
  assert.equal(after(blank, true), '1.75     0')
  // Last week's log may say so, and nothing tells that a later report does.
  assert.equal(after({ ndeResult: 'Acc', visual: 'OK' }), `${before} 1`)
  // An accept without a report ends the reject as a repair. RT-9 and its day told of the reject,
  // so they may not stand beside the accept and are blanked.
  assert.equal(after({ ndeResult: 'Acc' }, true), '1.75 Reject Repaired - Accept   0')
  // "RT 9" is the report on record, so its result was corrected and nothing was repaired: a plain
  // Accept, and the day of the report stays.
  assert.equal(after({ ndeResult: 'Acc', ndeReport: 'RT 9' }, true), '1.75 Reject Accept RT 9 2026-05-20 0')
  // A new report number proves that this is a later examination, so the accept is taken even
  // without the last word. For the visual inspection below, a later day does the same.
  assert.equal(after({ ndeResult: 'Acc', ndeReport: 'RT-12' }), '1.75 Reject Repaired - Accept RT-12  0')
  assert.equal(after({ visual: 'OK', visualDate: '2026-05-04' }), '1.75 Accept Reject RT-9 2026-05-20 0')
  const log = [{ weldNo: '1', drawing: 'ISO-1', visual: 'OK' }]
  const { unread } = atOnce(applyWeldRows(log, { project: project(classes), welds: [examined()], newId: () => 'new' }))
  assert.deepEqual([...unread!.values()], [{}], 'what does not count is understood all the same')
  const welds: WeldRecord[] = []
  const take = (row: ImportedRow) => atOnce(applyWeldRows([row], { project: project(), welds, newId: () => 'new' }))
  // 53 mm matches no standard pipe, so the diameter is kept in place of a nominal size. The empty
  // object says that no cell of the row was left uninterpreted.
  assert.deepEqual([...take({ weldNo: '2', size: '53 x 1,5' }).unread!.values()], [{}], 'a tube has no nominal size')
  take({ weldNo: '2', size: '', od: '2.087' })
  // 53 / 25.4 is 2.0866. The exported log rounds that to 2.087, and reading it back must not
  // replace the finer value on record.
  assert.equal(welds[0]?.od, '2.0866', 'as the exported log has it')
})

test("last week's log takes nothing from a weld that was made since, or that has its size from the drawing", () => {
  // The first row is there for its day: the newest day in the log, 2026-05-01, tells how far it
  // reaches. The second row is blank and might clear what weld 2 has.
  const log = [
    { weldNo: '1', drawing: 'ISO-1', weldDate: '2026-05-01', heat1: 'K1', size: '' },
    { weldNo: '2', drawing: 'ISO-1', weldDate: '', heat1: '', size: '' },
  ]
  const after = (fields: Partial<WeldRecord>) => {
    const { weldDate, heat1, size } = apply(log, weld('2', { heat1: 'K2', ...fields })).welds[0]!
    return [weldDate, heat1, size].join()
  }
  // Welded five days after the last day the log knows of, so its blanks mean "not yet known" and
  // nothing is cleared.
  assert.equal(after({ weldDate: '2026-05-06' }), '2026-05-06,K2,4')
  assert.equal(after({ visual: '' }), ',,')
  // The size was read from a drawing that is on record, and a blank in the log is no argument
  // against it. The day and the heat have no such backing and are cleared.
  assert.equal(after({ visual: '', isoDoc: 'inbox/iso.pdf' }), ',,4')
  // It was reported late, and inspected since.
  assert.equal(after({ visual: 'Accept' }), '2026-05-01,,')
})

test('a log that is imported again changes nothing', () => {
  const onIso = { drawing: 'ISO-1' }
  const logs: ImportedRow[][] = [
    // The lot's own examination stands in a column of its method.
    [{ weldNo: '1', ...onIso, x_RT: 'acc', x_RT_report: 'RT-1', x_RT_date: '2026-05-05' }],
    [
      { weldNo: '1', ...onIso, ndeResult: 'rej', ndeReport: 'RT-1', x_RT_date: '2026-05-05' },
      { weldNo: '1', ...onIso, ndeResult: 'acc', ndeReport: 'RT-2', x_RT_date: '2026-05-09' },
    ],
    [{ weldNo: 'W-01', drawing: 'iso 1', notes: 'hold', visual: 'n/a', size: 'DN 80', thk: 'Sch 40' }],
  ]
  // Each log is imported twice, and the second time must leave the records as they are, including
  // history and examinations. In the second log two rows of one weld, a reject and an accept, have
  // to fold into the same record again.
  for (const rows of logs) {
    const once = apply(rows, weld('1')).welds
    assert.deepEqual(apply(rows, ...structuredClone(once)).welds, once)
    assert.equal(once.length, 1)
  }
  const [rejected] = apply(
    [{ weldNo: '1', ...onIso, x_RT: 'rej', x_RT_report: 'RT-1' }],
    ...apply(logs[0]!).welds,
  ).welds
  // The same report RT-1 now says reject, so the result is corrected. The row has no day, and the
  // one on record is kept, since the report is the same. The column for RT feeds the lot's fields
  // and leaves the additional examinations empty.
  assert.deepEqual([rejected?.ndeResult, rejected?.ndeDate, rejected?.exams], ['Reject', '2026-05-05', []])
})

test('one column for PT and MT: the report or the metal tells which it was', () => {
  // Returns the method and result that one shared column leads to, for a given metal and an
  // optional report number.
  const examined = (material: string, report = '') =>
    apply([{ weldNo: 'W-1', material, 'x_PT/MT': 'REJ', 'x_PT/MT_report': report }]).welds[0]?.exams?.map(
      ({ method, result }) => `${method} ${result}`,
    )
  assert.deepEqual(examined('A106 B'), ['MT Reject'])
  // The report has precedence over the metal: carbon steel alone would give MT, but PT-19 names
  // the method. Without a report, TP316L gives PT, because austenitic stainless steel is not
  // magnetic enough for MT.
  assert.deepEqual(examined('A106 B', 'PT-19'), ['PT Reject'])
  assert.deepEqual(examined('A312 TP316L'), ['PT Reject'])
})

test('the next log may write a wall and a welder in another way', () => {
  const known = weld('W-1', { drawing: 'ISO-1', thk: '0.432', welders: 'LM-7/RV-2' })
  const { welds } = apply([{ weldNo: 'W-1', drawing: 'ISO-1', thk: '.432', welders: 'LM7 / RV2' }], { ...known })
  // .432 and 0.432 are the same wall, and LM7 / RV2 the same welders as LM-7/RV-2. The spelling on
  // record wins, so the weld does not look changed after each import.
  assert.deepEqual([welds[0]?.thk, welds[0]?.welders], [known.thk, known.welders])
  const wpsOf = registeredName(['HW-12', 'HW-14', 'HW-14 Rev. 2'])
  // A revision that the register does not list falls back to the plain number: HW-12 R4 becomes
  // HW-12. HW-14 Rev. 2 has an entry of its own and is kept. In HW-R5 the R5 is not taken off, as
  // nothing in the register would match.
  assert.deepEqual(['HW-12 Rev. 1', 'HW-12 R4', 'HW-14 Rev. 2', 'HW-R5'].map(wpsOf), [
    ...['HW-12', 'HW-12', 'HW-14 Rev. 2', 'HW-R5'],
  ])
})

test('a column that speaks of other work feeds nothing by itself', () => {
  const welds = ['Weld No', 'Hydro Result', 'Planned Date', 'Inspector', 'Flange Class', 'Film size', 'NCR Report No']
  // Each of the other headings holds a word that fits a field, such as Result, Date, Class or
  // size, but speaks of other work. Feeding from them would, for example, book a hydrotest as the
  // result of the NDE.
  assert.deepEqual(guessColumns(WELD_LOG, welds), { weldNo: 'Weld No' })
  const others = ['Punch Date', 'Reinstatement date', 'Torque Result', 'Support Type', 'Hold point', 'Inspection date']
  assert.deepEqual(guessColumns(WELD_LOG, others), {})
  const meant = { weldDate: 'Date of Weld', jointType: 'Type of joint', size: 'Size (in)', ndeResult: 'NDT Result' }
  // The object serves as both input and expectation: its values are the headings, and guessing
  // must give each one back under its own key. The tests of other languages below work the same
  // way.
  assert.deepEqual(guessColumns(WELD_LOG, Object.values(meant)), meant)
  const short = { weldNo: 'JT NO', drawing: 'Izometryk', sheet: 'SH.', spool: 'SPL', size: 'INCH', x_place: 'FW/SW' }
  assert.deepEqual(guessColumns(WELD_LOG, Object.values(short)), short)
  const tests = ['Stamp', 'Process', 'Expiry Date', 'Valid until']
  assert.deepEqual(guessColumns(WPQ_LOG, tests), { stamp: 'Stamp', process: 'Process' })
  const uses = ['Stamp', 'Process', 'Due date', 'Last welded']
  // Two headings could be a date. "Due date" lies ahead and says nothing about when the welder
  // last used the process, so "Last welded" has to be chosen.
  assert.deepEqual(guessColumns(CONTINUITY_LOG, uses), { stamp: 'Stamp', process: 'Process', date: 'Last welded' })
})

test('the columns of logs in other languages are found, also under merged headings', () => {
  // Where a heading spans several columns, its text precedes that of each: "Rohr Werkstoff" is the
  // material under "Rohr". The group must neither hide the second word nor win over it, and RT and
  // PT in brackets decide between the lot's fields and those of an additional method.
  const headings = {
    weldNo: 'Naht-Nr.',
    drawing: 'Isometrie-Nr.',
    sheet: 'Blatt',
    lineClass: 'Rohr Rohrklasse',
    od: 'Rohr Außendurchmesser [mm]',
    thk: 'Rohr Wanddicke [mm]',
    material: 'Rohr Werkstoff',
    heat1: 'Schmelze Rohr',
    heat2: 'Schmelze Formstück',
    jointType: 'Nahtart',
    wps: 'Schweißen WPS',
    welders: 'Schweißen Schweißer',
    weldDate: 'Schweißen Datum',
    visual: 'Sichtprüfung (VT) Ergebnis',
    ndeResult: 'Durchstrahlungsprüfung (RT) Ergebnis',
    ndeReport: 'Durchstrahlungsprüfung (RT) Bericht-Nr.',
    x_RT_date: 'Durchstrahlungsprüfung (RT) Datum',
    x_PT: 'Eindringprüfung (PT) Ergebnis',
    x_PT_report: 'Eindringprüfung (PT) Bericht-Nr.',
    notes: 'Bemerkungen',
  }
  assert.deepEqual(guessColumns(WELD_LOG, Object.values(headings)), headings)
  const spanish = {
    weldNo: 'No. Soldadura',
    drawing: 'Isométrico',
    size: 'Diámetro',
    thk: 'Espesor',
    welders: 'Soldador',
    weldDate: 'Fecha de soldadura',
    visual: 'Inspección visual',
    ndeReport: 'Reporte',
  }
  assert.deepEqual(guessColumns(WELD_LOG, Object.values(spanish)), spanish)
  const norwegian = {
    ...{ weldNo: 'Sveis nr.', drawing: 'Isometri', sheet: 'Ark', x_place: 'Verksted/Felt', lineClass: 'Rørklasse' },
    ...{ jointType: 'Sveisetype', thk: 'Godstykk.', welders: 'Sveiser', weldDate: 'Dato', notes: 'Kommentar' },
  }
  assert.deepEqual(guessColumns(WELD_LOG, Object.values(norwegian)), norwegian)
  const french = { weldNo: 'N° soudure', thk: 'Epaisseur', wps: 'DMOS', welders: 'Soudeur', weldDate: 'Date soudage' }
  assert.deepEqual(guessColumns(WELD_LOG, Object.values(french)), french)
  const register = {
    number: 'WPS-Nr.',
    process: 'Schweißprozess',
    thkMin: 'Dicke min [mm]',
    thkMax: 'Dicke max [mm]',
    diaQual: 'Rohrdurchmesser',
    pqr: 'WPQR-Nr.',
  }
  assert.deepEqual(guessColumns(WPS_REGISTER, Object.values(register)), register)
  const plain = { weldNo: 'Weld #', welders: 'Welded by', weldDate: 'Date welded', x_RT: 'Xray' }
  assert.deepEqual(guessColumns(WELD_LOG, Object.values(plain)), plain)
  // "X-Ray #" asks for a number and so is the report, whereas "Xray" alone, in the object before,
  // holds the result of that method.
  const short = { weldNo: 'Jt. No.', wps: 'WPS Used', weldDate: 'Completed', ndeMethod: 'NDT', ndeReport: 'X-Ray #' }
  assert.deepEqual(guessColumns(WELD_LOG, Object.values(short)), short)
  const limits = { number: 'WPS Ref', pNos: 'P-No. / Gr. No.', thkMin: 'T min', thkMax: 'T max', diaQual: 'Dia' }
  assert.deepEqual(guessColumns(WPS_REGISTER, Object.values(limits)), limits)
  const tests = { stamp: 'Stencil', name: 'Welder', maxThk: 'Thk (mm)', diaQual: 'Dia' }
  assert.deepEqual(guessColumns(WPQ_LOG, Object.values(tests)), tests)
  const steelwork = { weldNo: 'Weld No', spool: 'Piece Mark', material: 'Base Metal', thk: 'Plate Thk' }
  // "Fillet Size" and "Weld Size" describe the weld and not the pipe, so size stays unset. In the
  // next log, "Weld Size" is the only size there is and is accepted for it.
  assert.deepEqual(guessColumns(WELD_LOG, [...Object.values(steelwork), 'Fillet Size', 'Weld Size']), steelwork)
  assert.deepEqual(guessColumns(WELD_LOG, ['Weld No', 'Weld Size']), { weldNo: 'Weld No', size: 'Weld Size' })
  assert.equal(
    guessColumns(WPQ_LOG, ['Diameter Qualified', 'Qualified']).qualDate,
    'Qualified',
    'as the app exports it',
  )
})

test('a visual examination in a row of its own is the visual inspection of the weld', () => {
  const row = (ndeMethod: string, ndeResult: string) => ({ weldNo: '1', drawing: 'ISO-1', ndeMethod, ndeResult })
  const [seen] = apply([row('VT', 'ACC'), row('RT', 'REJ')]).welds
  // The VT goes to the visual inspection and leaves the lot's fields to the RT. Read as the lot's
  // examination, its accept followed by the reject would mix two different methods.
  assert.deepEqual([seen?.visual, seen?.ndeMethod, seen?.ndeResult], ['Accept', 'RT', 'Reject'])
})

test('the next revision of a drawing brings the same welds, also where its cell names the revision', () => {
  const row = (drawing: string) => ({ weldNo: '1', drawing })
  const { welds } = apply([row('KI-22 Sht 1 Rev 3'), row('KI-22, Sht 2, Rev. A')])
  // Sheet and revision are taken out of the drawing cell, with or without commas. If the revision
  // remained in the name, Rev 4 would add weld 1 a second time.
  assert.deepEqual(
    welds.map(({ drawing, sheet }) => `${drawing} ${sheet}`),
    ['KI-22 1', 'KI-22 2'],
  )
  assert.equal(apply([row('KI-22 Sht 1 Rev 4')], ...welds).summary, 'Weld log: 0 added, 1 updated')
  // On record since an earlier import.
  assert.equal(apply([row('B-7 Rev 1')], weld('1', { drawing: 'B-7 Rev 1' })).summary, 'Weld log: 0 added, 1 updated')
})

test('a revision that numbers the welds of its drawing anew moves no result to another weld', () => {
  // An empty weldDate or ndeReport passes through && as an empty text, so a weld that was not made
  // has no visual result, and one without a report has no NDE result.
  const row = (weldNo: string, welders: string, weldDate: string, ndeReport = ''): ImportedRow => ({
    ...{ weldNo, drawing: 'ISO-1', isoRev: '0', size: '6', heat1: 'H1', welders, weldDate, visual: weldDate && 'Acc' },
    ...{ ndeResult: ndeReport && 'Acc', ndeReport, notes: '' },
  })
  const first = [
    row('1', 'A1', '2026-05-01', 'RT-1'),
    row('2', 'B2', '2026-05-02', 'RT-2'),
    row('3', 'A1', '2026-05-03'),
    row('4', '', ''),
  ]
  const { welds } = apply(first)
  // Reduces each weld to one line, trimmed and sorted, because the order of the records and their
  // ids are not what matters here.
  const told = (welds: readonly WeldRecord[]) =>
    welds
      .map(({ weldNo, welders, visual, ndeReport, notes }) =>
        [weldNo, welders, visual, ndeReport, notes].join(' ').trim(),
      )
      .sort()
  // Another weld comes before the second.
  const revised = [
    ...[row('1', 'A1', '2026-05-01', 'RT-1'), row('2', '', ''), row('3', 'B2', '2026-05-02', 'RT-2')],
    ...[row('4', 'A1', '2026-05-03'), row('5', '', '')],
  ].map(row => ({ ...row, isoRev: '1' }))
  // The new weld 2 pushes the old 2 to 3 and the old 3 to 4. Welder, day and report show which is
  // which: B2 with RT-2 has to appear under 3. Matching by number alone would hand RT-2 to a weld
  // that nobody has made.
  const after = apply(revised, ...structuredClone(welds)).welds
  assert.deepEqual(told(after), [
    '1 A1 Accept RT-1',
    '2',
    '3 B2 Accept RT-2 2 up to Rev. 0',
    '4 A1 Accept  3 up to Rev. 0',
    '5',
  ])
  const formerly = after.map(({ formerNumbers = [] }) => formerNumbers.map(({ weldNo }) => weldNo).join())
  // In the order of the records: the old 2, 3 and 4 remember their former numbers, also the old 4,
  // which was not made and so has no note. The first kept its number, and the last is the new weld
  // 2.
  assert.deepEqual(formerly, ['', '2', '3', '4', ''])
  assert.deepEqual(apply(revised, ...structuredClone(after)).welds, after, 'the same log once more')
  // The log of revision 0 still uses the old numbers. The former numbers lead its rows to the
  // right welds, so it does not push them back.
  assert.deepEqual(apply(first, ...structuredClone(after)).welds, after, 'and the one before it')
  const checked = welds.map(weld => ({ ...weld, isoRev: '1', isoRevChecked: '0→1 2026-06-01' }))
  assert.deepEqual(told(apply(revised, ...checked).welds), told(after), 'after they were checked against it')
  // Weld 5 is on record from the new drawing before the log arrives. It must be reused for the
  // number that moves up and not be added twice.
  const fifth = weld('5', { drawing: 'ISO-1', isoRev: '1', weldDate: '', visual: '' })
  assert.deepEqual(told(apply(revised, ...structuredClone(welds), fifth).welds), told(after), 'after the drawing')
  const [of1, of2] = [first, revised].map((rows, at) => rows.map(row => ({ ...row, isoRev: `C${at + 1}` })))
  assert.match(told(apply(of2!, ...apply(of1!).welds).welds).join(), /3 B2 Accept RT-2 2 up to Rev. C1/)
  // The log of a week names only what was made in it, by the same welder on the same pipe.
  const [twin] = [row('1', 'A1', '2026-05-01', 'RT-1')]
  const week = { ...twin!, weldNo: '2', isoRev: '1', ndeResult: '', ndeReport: '' }
  // Same welder, day and heat, but the log does not mention weld 1 at all. That is too little to
  // conclude that 1 became 2, so weld 2 is added and the first keeps its number and RT-1.
  assert.deepEqual(told(apply([week], ...apply([twin!]).welds).welds), ['1 A1 Accept RT-1', '2 A1 Accept'])
  // The first was welded on the day on which he had fitted up the second.
  const begun = [
    { ...row('1', 'A1', ''), fitUpDate: '2026-05-04' },
    { ...row('2', 'A1', ''), fitUpDate: '2026-05-05' },
  ]
  const welded = [row('1', 'A1', '2026-05-05'), row('2', '', '')].map(row => ({ ...row, isoRev: '1' }))
  // The day of the new row 1 equals the fit-up day of the old weld 2, which could suggest a move.
  // A weld date and a fit-up date are different events, so both keep their numbers.
  assert.deepEqual(told(apply(welded, ...apply(begun).welds).welds), ['1 A1 Accept', '2'])
  // A weld that nobody had begun was left out.
  const [one, , three] = [row('1', 'A1', '2026-05-01'), row('2', '', ''), row('3', 'B2', '2026-05-02', 'RT-2')]
  const without = [one!, { ...three!, weldNo: '2' }].map(row => ({ ...row, isoRev: '1' }))
  assert.deepEqual(told(apply(without, ...apply([one!, row('2', '', ''), three!]).welds).welds), [
    '1 A1 Accept',
    '2 (up to Rev. 0)',
    '2 B2 Accept RT-2 3 up to Rev. 0',
  ])
  // The week's log tells of another weld 2 alone.
  const other = { ...row('2', 'C3', '2026-06-09'), isoRev: '1', heat1: 'H9' }
  // The new weld 2 has another welder, day and heat. The old one has no new number in the log, so
  // it is set aside as "2 (up to Rev. 0)" with its report, and the name is free for the new one.
  assert.deepEqual(told(apply([other], ...structuredClone(welds)).welds).slice(1, 3), [
    '2 (up to Rev. 0) B2 Accept RT-2 2 up to Rev. 0',
    '2 C3 Accept',
  ])
  // The later revision has no second weld any more.
  const shorter = [row('1', 'A1', '2026-05-01', 'RT-1'), row('2', 'A1', '2026-05-03')]
  // The old 3 becomes 2, and the old 2 is no longer in the log. It was made and examined, so it is
  // set aside under its old number and not deleted. Weld 4 is not mentioned and stays.
  assert.deepEqual(
    told(
      apply(
        shorter.map(row => ({ ...row, isoRev: '1' })),
        ...structuredClone(welds),
      ).welds,
    ),
    ['1 A1 Accept RT-1', '2 (up to Rev. 0) B2 Accept RT-2 2 up to Rev. 0', '2 A1 Accept  3 up to Rev. 0', '4'],
  )
})

test('a log that has an accepted weld made after its film is asked whether that is another one', () => {
  const film = (ndeReport: string, ndeDate: string) => ({
    ndeMethod: 'RT',
    ndeResult: 'Accept' as const,
    ndeReport,
    ndeDate,
  })
  // True when the import reports a weld it is unsure about. The film on record is X-1 of
  // 2026-05-03, and each case varies the day of the weld and the report that the row brings.
  const isAsked = (row: ImportedRow, method = 'RT') => {
    const known = weld('12', { drawing: 'ISO-1', ...film('X-1', '2026-05-03'), ndeMethod: method })
    const log = [{ weldNo: '12', drawing: 'ISO-1', welders: 'D101', ...row }]
    return atOnce(applyWeldRows(log, { project: project(classes), welds: [known], newId: () => '' })).unsure!.size > 0
  }
  // Welded 17 days after its accepted film, the weld cannot be the one on that film. It may be a
  // new weld or a wrong day, so the user is asked. A new report X-9, as in the next case, does not
  // settle it either.
  assert.equal(isAsked({ weldDate: '2026-05-20' }), true)
  assert.equal(isAsked({ weldDate: '2026-05-20', ...film('X-9', '2026-05-21') }), true)
  // The film is the same: a slip, as any day before it.
  assert.equal(isAsked({ weldDate: '2026-05-20', ...film('X-1', '2026-05-03') }), false)
  // A day before the film is the normal order and at most a correction, so there is nothing to
  // ask.
  assert.equal(isAsked({ weldDate: '2026-05-02' }), false)
  // A root is examined before the cap is welded, though not months before.
  assert.deepEqual(
    [isAsked({ weldDate: '2026-05-06' }, 'PT'), isAsked({ weldDate: '2026-09-06' }, 'PT')],
    [false, true],
  )
})
