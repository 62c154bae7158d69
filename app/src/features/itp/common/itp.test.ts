/*
 * Runs short specification texts, and one fixture file, through parseSpec and generate, then
 * checks the rows by activity id. Later tests take the generated rows on through the client's
 * returned workbook and through moving rows and sections. Most expected values come from the
 * template and the rules for codes and wording together, so a change to a template activity can
 * break tests that seem to be about something else. The tests share no changing state, as each
 * builds its own plan.
 */
import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { parseSpec } from '../../specs/common/parse-spec.ts'
import { project } from '../../welding/testing/records.ts'
import { generate, type ItpBasis } from './generate.ts'
import { mergeClient, pointOf } from './merge-client.ts'
import type { ItpRow } from './records.ts'
import { dropRow, moveRow, moveSection, newSectionName, sectionSteps, sectionsOf } from './sections.ts'

/**
 * Gives a lookup by activity id, which yields undefined if the plan has no such row. The basis is
 * spread last, so a test can replace the project or even the specification.
 */
const draft = (text: string, basis: Partial<ItpBasis> = {}) => {
  const rows = generate({ spec: parseSpec(text), project: project(), ...basis })
  return (id: string) => rows.find(row => row.id === id)
}

test('without specification and codes the plan holds what every plan needs', () => {
  const rows = generate({ project: project() })
  const always = 'qp wps wpq ndeq mtr fitup weldctl weldid vt rt prog prt hydro ncr final turn'
  // Comparing one joined string checks the order of the activities as well as their presence.
  assert.equal(rows.map(row => row.id).join(' '), always)
  assert.ok(rows.every(row => row.source === 'standard' && row.activity && row.record && row.criteria))
  // The steps run from 1 to 16 without a gap, although every row starts out with step 0.
  assert.deepEqual(
    rows.map(row => row.step),
    Array.from({ length: 16 }, (_, index) => index + 1),
  )
})

test('steelwork holds no pressure: its plan has no pressure test', () => {
  // Looks for any row of the Testing phase, whatever its source.
  const tested = (governing: string[], industry = '') =>
    generate({ project: { ...project(), industry }, governing }).some(row => row.phase === 'Testing')
  // The last two cases show that governing codes beat the industry "d11", and that piping beats
  // steelwork when a project has both.
  const cases: [governing: string[], industry: string, tested: boolean][] = [
    [['aws-d1.1'], '', false],
    [[], 'd11', false],
    [['aws-d1.1', 'asme-b31.3'], 'd11', true],
    [['asme-section-viii-div-1'], 'd11', true],
  ]
  for (const [governing, industry, wanted] of cases)
    assert.equal(tested(governing, industry), wanted, `${governing} ${industry}`)
})

test('the specification sets clauses, points, notices, criteria and extents', () => {
  const text = readFileSync(join(import.meta.dirname, '../../specs/fixtures/operator-numbered-clauses.txt'), 'utf8')
  // The governing code is there to show that the specification's own values lead even when a code
  // applies too.
  const row = draft(text, { governing: ['asme-b31.3'] })
  assert.equal(row('vt')?.specRef, '7.1.3, 7.3.1, 7.3.4')
  // The notice carries the clause it was read from, so a reader can look it up.
  assert.deepEqual([row('wps')?.client, row('hydro')?.client, row('hydro')?.notice], ['H', 'H', '72 hours (§9.3)'])
  assert.equal(
    row('hydro')?.criteria,
    'Test pressure ≥ 1.5 × design pressure (client spec §9.2); hold ≥ 30 minutes (client spec §9.2); no leaks at any joint',
  )
  // Extents by line class come first, then the rule for classes that the table leaves out.
  assert.match(
    row('rt')!.extent,
    /^A1 \(Normal\): 5%; .*D4 \(Normal\): 100%; 10% RT, for line classes not listed in Table 3 \(§7\.3\.2\)/,
  )
  assert.match(row('hard')!.criteria, /^Hardness not to exceed 200 HB or 225 HB, .*\(§5\.1\.2, 6\.3\)$/)
  // The contents of the dossier name WPS and NDE, but belong to the turnover alone.
  assert.equal(row('turn')?.specRef, '12.1, 12.2')
  // WPS is named in clause 12, yet the turnover owns that clause.
  assert.doesNotMatch(row('wps')!.specRef, /12/)
})

test("a specification's own table of inspection points holds for its activities, with their notices", () => {
  // Clause 9.1 gives general notice periods, and the last column gives one of its own for fit-up,
  // so both sources meet in one plan.
  const row = draft(`9 INSPECTION
9.1 Give 24 hours notice of witness points and 48 hours notice of hold points.
Table 4 Inspection points
Activity                     Contractor   Owner   Third party   Notice
WPS review                   H            R       R             -
Fit-up inspection            H            W       -             12 h
Hydrostatic test             H            H       W             -
Final inspection             H            W       W             -`)
  // An empty third-party point leaves two spaces in a row, as in the expected value for fit-up.
  const points = (id: string) => {
    const { qc, client, tpi, notice } = row(id)!
    return [qc, client, tpi, notice].join(' ').trim()
  }
  // A review is neither hold nor witness, so no notice is filled in.
  assert.equal(points('wps'), 'H R R')
  // The 12 hours of the table win over the general 24 hours for witness points.
  assert.equal(points('fitup'), 'H W  12 hours (§9.1)')
  // A dash in the table gives no notice, so the general rule steps in: 48 hours for the client's H
  // here, 24 for the W of the final inspection.
  assert.equal(points('hydro'), 'H H W 48 hours (§9.1)')
  assert.equal(points('final'), 'H W W 24 hours (§9.1)')
})

test('inspection points as other owners mark them', () => {
  // Writes contractor, client and third party as three letters, with a dash for none, so "IHR"
  // reads I, H, R.
  const points = (text: string, id: string) => {
    const { qc, client, tpi } = draft(`7 INSPECTION\n${text}`)(id)!
    return [qc, client, tpi].map(point => point || '-').join('')
  }
  // The third party stands before the owner here, so columns must be told by heading and not by
  // position. P becomes I, and the owner's A becomes H.
  const india = `Sr. No.   Stage   Check   Contractor   TPIA   Owner
1   WPS review   100%   P   R   A
2   Joint fit-up   100%   P   RW   -`
  assert.equal(points(india, 'wps'), 'IHR')
  // "RW" counts as W, and the owner's dash stays blank because the WPS row shows that the table
  // does give client points.
  assert.equal(points(india, 'fitup'), 'I-W')
  // The leading column of step numbers must not be taken for the activity.
  const steps =
    'Step   Inspection   Fabricator   Purchaser   Notice\n1   WPS review   R   H   -\n2   Hydrostatic test   H   H   5 days'
  assert.equal(points(steps, 'hydro'), 'HH-')
  // There is no contractor column, so the first letter stays the one that the activity has without
  // a table.
  const words =
    'Activity   Owner Point   Advance Notice\nWelder qualification   Witness   3 days\nHydrostatic test   Hold   5 days'
  assert.deepEqual([points(words, 'wpq'), points(words, 'hydro')], ['RW-', 'IH-'])
  // Here the point is the heading of the column that holds the X, not the content of a cell.
  const ticks = 'Inspection   Hold   Witness   Review\nHydrostatic test   X   -   -\nWelder qualification   -   X   -'
  assert.equal(points(ticks, 'hydro'), 'IH-')
  assert.equal(points(ticks, 'wpq'), 'RW-')
  // The same kind of ticks with the activity in the last column, so its place must not be assumed.
  const ticksFirst = 'Hold   Witness   Inspection\nX   -   Hydrostatic test\n-   X   Fit-up'
  assert.equal(points(ticksFirst, 'fitup'), 'SW-')
})

test('where the clauses on the pressure test differ, the plan gives them all', () => {
  // One clause with two factors: both must show up, each with its clause, instead of one silently
  // replacing the other.
  const text = '5.1 New lines shall be hydrotested at 1.5 times and old ones at 1.1 times the design pressure.'
  assert.match(
    draft(text)('hydro')!.criteria,
    /^Test pressure ≥ 1\.5 × .*differ: 1\.5 × design pressure \(§5\.1\), 1\.1 × design pressure \(§5\.1\)/,
  )
})

test('of several limits of hardness none gets lost', () => {
  // The two limits apply to different cases, 200 HB to wet H2S and 225 HB after PWHT, so taking
  // either alone would misstate the other.
  const text = `2.2 Wet H2S service shall be limited to a weld hardness of 200 HBW.
3.2 Hardness after PWHT shall not exceed 225 HBW. Each weld shall be tested.`
  assert.equal(
    draft(text)('hard')!.criteria,
    'Hardness not to exceed 200 HB or 225 HB, as the specification says for each (§2.2, 3.2)',
  )
})

test('what an appendix on painting says of repairs is about the paint', () => {
  const row = draft(`5 WELDING\n5.1 Weld repairs shall be examined again.
APPENDIX B PAINTING\nB.1 Damaged paint shall be repaired.\nB.2 Repair areas shall be blast cleaned to SSPC-SP 10.`)
  // "Repair areas" would fit the cues for weld repairs; the appendix is of another trade, so B.2
  // goes to the coating activity alone.
  assert.deepEqual([row('prog')?.specRef, row('surf')?.specRef], ['5.1', 'B.2'])
})

test('words that mean something else call for no activity and no hold point', () => {
  // Each case gives the text, the activity id and the fields that matter; undefined means that the
  // activity must not be in the plan at all.
  const cases: [string, string, Partial<ItpRow> | undefined][] = [
    ['5.1 Flux-coated electrodes shall be kept dry.', 'dft', undefined],
    ['5.1 Weld surface preparation shall suit radiography.', 'surf', undefined],
    ['5.1 Welding procedures approved by the agency shall be used.', 'wps', { client: 'R' }],
    ['5.1 WPSs and PQRs shall be submitted for approval.', 'wps', { client: 'H' }],
    ['5.1 Leak tests\nHold point: do not backfill before the Engineer has left.', 'hydro', { client: 'H' }],
    ['5.1 The Owner shall witness: fit-up (W), hydrotest (H).', 'hydro', { client: 'H' }],
    ['5.1 Minimum hold (H) and witness (W) points: fit-up (W), final documentation (H).', 'turn', { client: 'H' }],
    ["5.1 Points\nThe Owner's H points:\n- Pressure test", 'hydro', { client: 'H' }],
    [
      '5.1 Notify the Engineer 10 days before welding and 3 days before each pressure test.',
      'hydro',
      { notice: '3 days (§5.1)' },
    ],
    ['5 TESTING\n5.1 Pressure test\nTest at 150 psi for 1 hour.', 'hydro', { specRef: '5.1' }],
    ['5.1 Notify the Owner 3 days before the pressure test.', 'hydro', { specRef: '5.1', notice: '3 days (§5.1)' }],
    [
      '5.1 Weld repairs shall be examined.\n6 CONCRETE\n6.1 Repair honeycombs. They shall be inspected.',
      'prog',
      { specRef: '5.1' },
    ],
    // The client's inspector is no certificate to review.
    ["5.1 The Owner's inspector shall be notified before the hydrotest and shall witness it.", 'insp', undefined],
    ['5.1 The approval of a welder expires after 6 months without welding.', 'wpq', { client: 'R' }],
    ['5.1 Welders shall be tested in the presence of the Owner.', 'wpq', { client: 'W' }],
    // Whom the client sends is for the people of the plan to say.
    ['5.1 Hydrotests shall be witnessed by the Authorized Inspector.', 'hydro', { client: 'W', tpi: '' }],
    [
      '5.1 Hardness shall be tested on ten percent of the welds, with 3 readings each; none shall exceed 200 HB.',
      'hard',
      { extent: '10% of the welds, with 3 readings each' },
    ],
    ['5.1 PWHT charts shall be reviewed by the Owner. This is a hold point.', 'pwht', { client: 'H' }],
    ['5.1 Hold points are: first fit-up of clad pipe, hydrostatic test.', 'hydro', { client: 'H' }],
    [
      '5.1 The contractor plans these inspections:\n- Fit-up of tie-ins (W)\n- Pressure test (H)',
      'fitup',
      { client: 'W' },
    ],
    // A plural is no surveillance point.
    ['5.1 The contractor shall submit welding procedure(s) for approval.', 'wps', { client: 'H' }],
    ['5.1 Notify 2 days before: first fit-up (witness), hydrostatic test (hold).', 'hydro', { client: 'H' }],
    ['5.1 The ITP shall list hold, witness and review points.', 'qp', { client: 'H' }],
    [
      '6.2 Butt welds of flammable gas lines shall receive 100% RT.',
      'rt',
      { extent: '100% RT, flammable gas lines (§6.2)' },
    ],
    [
      '5.1 Nonconformances shall be reported within 2 working days. Each NCR must be closed within 30 days.',
      'ncr',
      { criteria: 'NCRs raised, dispositioned, closed with evidence; reported to the client within 2 working days' },
    ],
    [
      '6.1 The turnover package shall be submitted within 30 days of mechanical completion.\n6.2 NDE reports shall be handed over within 5 days.',
      'turn',
      { specRef: '6.1', criteria: 'Complete per spec §6.1; submitted within 30 days of mechanical completion' },
    ],
    ['5.1 Welders and welding operators shall be qualified.', 'wpq', { specRef: '5.1' }],
    ['5.1 Each joint shall be punched with the welder symbol.', 'final', { specRef: '' }],
    ['6.2 The Contractor shall hand over the welder qualification records.', 'wpq', { specRef: '' }],
    ['6.2 PMI shall be done on alloys above 1.25% chromium.', 'pmi', { extent: '' }],
  ]
  for (const [text, id, expected] of cases) {
    const row = draft(text)(id)
    // Picks just the expected fields from the row, so a case need not spell out the rest. A
    // missing row gives undefined and fails against expected fields.
    const some =
      expected && row && Object.fromEntries(Object.keys(expected).map(key => [key, row[key as keyof ItpRow]]))
    assert.deepEqual(some, expected, text)
    // Needed on its own: with nothing expected, the comparison above has undefined on both sides
    // and would pass even if the row existed.
    if (!expected) assert.equal(row, undefined, text)
  }
  // No clause here speaks of PWHT, so the row owes its place to the governing code, and the
  // comment tells the reader so.
  const row = draft('5.1 Weld well.', { governing: ['asme-b31.3'] })('pwht')
  assert.deepEqual([row?.source, row?.comments], ['code', 'Client spec silent — governing code minimum applies'])
})

test("the client's markup changes points, adds rows, and says which rows it could not place", () => {
  const points = {
    Hold: 'H',
    'Hold / witness': 'H',
    'Client hold': 'H',
    witness: 'W',
    '-': '',
    'N/A': '',
    'Not required': '',
    None: '',
  }
  // "Hold / witness" gives the first letter that fits, H. "Not required" has to be refused before
  // letters are sought, or its second word would make it R.
  for (const [written, point] of Object.entries(points)) assert.equal(pointOf(written), point, written)

  const rows = generate({ project: project() })
  // The cases in turn: a hold with untidy headings, an empty cell that changes nothing, a dash
  // that clears the point, a new activity, an unknown ID, and a blank line that counts as nothing.
  const returned = [
    { ID: 'vt', Activity: 'Visual', ' client ': 'Hold', 'Client Comments ': 'All joints' },
    { ID: 'rt', Client: '' },
    { ID: 'hydro', Client: '-' },
    { ID: '', Activity: 'Factory visit', Client: '' },
    { ID: '17', Activity: 'Flange facing check', Client: 'H' },
    { ID: '', Activity: '' },
  ]
  const merged = mergeClient(rows, returned, () => 'c-new')
  const { changed, added, ignored, missing } = merged
  assert.deepEqual({ changed, added, ignored }, { changed: 2, added: 1, ignored: 1 })
  // The client's file lacks all but three of the activities.
  assert.deepEqual([missing.length, missing[0]], [rows.length - 3, 'Project quality plan and ITP submittal'])
  const changedRows = merged.rows
    .filter(row => row.clientChanged)
    .map(row => [row.id, row.client, row.clientComments, row.phase])
  // The new row asked for no point and still gets H, the default for what a client adds. Its
  // comment is an empty string, while hydro never had one and stays undefined.
  assert.deepEqual(changedRows, [
    ['vt', 'H', 'All joints', 'Fabrication'],
    ['hydro', '', undefined, 'Testing'],
    ['c-new', 'H', '', 'Client added'],
  ])
  // The merge works on copies, so the plan passed in must carry no marks.
  assert.ok(rows.every(row => !row.clientChanged))
  // An added row has no ID in the client's file; the second reading knows it by activity and
  // section.
  assert.equal(mergeClient(merged.rows, returned, () => 'c-twice').added, 0, 'the same file again')
})

test('what the client writes over our own text becomes his comment', () => {
  const [row] = generate({ project: project() })
  // Puts a line break into our criteria and treats the file as sent unchanged, unless a case says
  // otherwise.
  const read = (fields: object, isAsSent = true) =>
    mergeClient(
      [{ ...row!, criteria: 'Code\nminimum', extent: '10 %' }],
      [{ ID: row!.id, ...fields }],
      () => 'c',
      isAsSent,
    ).rows[0]!.clientComments
  // Differences in white space alone are no change by the client.
  assert.equal(read({ 'Acceptance criteria': 'Code minimum', Extent: '10 % ' }), undefined)
  // The blank extent counts as struck out because the activity cell is filled, which shows that
  // the client returned our columns. His own comment comes first.
  assert.equal(
    read({
      Activity: row!.activity,
      'Acceptance criteria': 'Severe cyclic',
      Extent: '',
      'Client comments': 'See notes',
    }),
    'See notes; Acceptance criteria: Severe cyclic; Extent: struck out',
  )
  // With the activity blank too, the empty extent proves nothing and is ignored.
  assert.equal(read({ Activity: '', Extent: '' }), undefined)
  assert.equal(read({ Extent: '20 %' }, false), undefined, 'we may have changed it ourselves')
})

test('rows and sections move, and take the name of the section where they land', () => {
  // The first letter of the name doubles as the section, so "b1" starts out in section "b".
  const row = (name: string): ItpRow => ({ ...generate({ project: project() })[0]!, id: name, phase: name[0]! })
  const rows = ['a1', 'a2', 'b1', 'c1', 'c2'].map(row)
  // Adds the section only where a row has left its own: "a2b" is row a2, now in section b.
  const order = (moved: readonly ItpRow[]) =>
    moved.map(({ id, phase }) => (id[0] === phase ? id : `${id}${phase}`)).join(' ')

  assert.deepEqual(sectionSteps(rows), ['1.1', '1.2', '2.1', '3.1', '3.2'])
  // At the edge of a section, one step changes the section and not the place: a2 moved down
  // becomes "a2b", still before b1. Targets count in the order before the move, so a1 dropped at 3
  // lands before c1, and section 0 moved to 1 stays where it is.
  const moves: [ItpRow[], string][] = [
    [moveRow(rows, 0, -1), 'a1 a2 b1 c1 c2'],
    [moveRow(rows, 1, -1), 'a2 a1 b1 c1 c2'],
    [moveRow(rows, 1, 1), 'a1 a2b b1 c1 c2'],
    [moveRow(rows, 2, -1), 'a1 a2 b1a c1 c2'],
    [dropRow(rows, 4, 0), 'c2a a1 a2 b1 c1'],
    [dropRow(rows, 0, 3), 'a2 b1 a1c c1 c2'],
    [moveSection(rows, 2, 0), 'c1 c2 a1 a2 b1'],
    [moveSection(rows, 0, 3), 'b1 c1 c2 a1 a2'],
    [moveSection(rows, 0, 1), 'a1 a2 b1 c1 c2'],
  ]
  for (const [moved, expected] of moves) assert.equal(order(moved), expected)
  assert.equal(sectionsOf([]).length, 0)
  // A name already in use gets a number, so that the new section does not merge with the old one.
  assert.equal(newSectionName([{ ...rows[0]!, phase: 'New section' }]), 'New section 2')
})

test('a hold point of the client that no usual activity is about gets one of its own', () => {
  // Rows made from the client's own hold points are told by the "own" at the start of their id.
  const own = (text: string) =>
    generate({ spec: parseSpec(text), project: project() }).flatMap(({ id, activity, client }) =>
      id.startsWith('own') ? `${client} ${activity}` : [],
    )
  // Fit-up, PWHT and the hydrostatic test belong to usual activities, which leaves one of the
  // four.
  assert.deepEqual(own('9.2 Hold points: first P91 fit-up, PWHT, hydrostatic test, steam blow target acceptance.'), [
    'H Steam blow target acceptance',
  ])
  // What follows "Hold points" here says how they are released or where they are listed, so it
  // must not become an activity.
  assert.deepEqual(
    own('9.2 Hold points are released in writing, by the Owner. Hold points: as listed in Appendix B.'),
    [],
  )
})
