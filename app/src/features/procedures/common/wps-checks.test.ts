/*
 * Checks that a WPS is held to what supports it: its PQRs, a standard WPS or the prequalified
 * limits of D1.1. Most records come about in two steps: `pqr` builds a test from a template, and
 * `wpsFrom` writes a WPS from that test and then overrides single fields. Since an unchanged WPS
 * has to pass, a problem that appears can be traced to the override. `said` reduces the answer of
 * `checkWps` to its texts, so wording, order and number of the problems are all compared.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { preapprovedWps } from './new-papers.ts'
import type { PqrRecord, WpsDocRecord } from './records.ts'
import { blankProc, pqrFromTemplate, type TemplateKey, WB_TEMPLATES } from './templates.ts'
import { typingErrors } from './typing-errors.ts'
import { checkWps } from './wps-checks.ts'
import { wbFillFromPqr } from './wps-from-pqr.ts'

/**
 * The template supplies a complete record; `fields` replaces whole properties of it, so a new
 * `processes` list does not merge with the old one.
 */
const pqr = (template: TemplateKey, fields: Partial<PqrRecord> = {}): PqrRecord => ({
  id: 'pqr',
  number: 'PQR-001',
  ...pqrFromTemplate(template),
  ...fields,
})

/**
 * `wbFillFromPqr` writes into the object it is given, which is why a bare WPS is made first. The
 * overrides are applied after it; the other way round, the values of the PQR could replace them.
 */
const wpsFrom = (tested: PqrRecord, fields: Partial<WpsDocRecord> = {}): WpsDocRecord => {
  const wps: WpsDocRecord = { id: 'wps', number: 'WPS-001', processes: [] }
  wbFillFromPqr(wps, tested)
  return { ...wps, ...fields }
}

/**
 * Without PQRs the list is empty, which is how the tests ask about a WPS that has no test to lean
 * on.
 */
const said = (wps: WpsDocRecord, ...pqrs: PqrRecord[]) => checkWps(wps, pqrs).map(({ text }) => text)

/** One process that filled a coupon of this thickness. */
const filled = (process: string, filler: string, thk: string, fields: Partial<PqrRecord> = {}): PqrRecord =>
  pqr('cs-pipe', {
    coupon: { form: 'pipe', od: '6.625', thk },
    processes: [{ ...blankProc(process), filler, deposit: thk }],
    ...fields,
  })

test('a WPS written from any common procedure passes its own check', () => {
  // Runs over the keys of the table, so a template added later is tested without a change here.
  // The key is the assertion message and names the template that failed.
  for (const key of Object.keys(WB_TEMPLATES) as TemplateKey[]) {
    const tested = pqr(key)
    assert.deepEqual(said(wpsFrom(tested), tested), [], key)
  }
})

test('a WPS without a test of its own says what is still to be entered', () => {
  const start = { id: 'wps', number: 'WPS-001', date: '2026-05-01', company: '' }
  // Returns the fields, not the texts. The standard WPS gets the four checks that an empty `swps`
  // fails and then 'thkMin', the first blank range. 'swps.demoId' is absent because it is asked
  // for only after an accepted demonstration.
  const open = (basis: 'swps' | 'prequalified') => checkWps(preapprovedWps(start, basis), []).map(({ field }) => field)
  assert.deepEqual(open('prequalified'), ['prequal.joint'])
  assert.deepEqual(open('swps'), ['swps.designation', 'swps.listed', 'swps.accepted', 'swps.demoResult', 'thkMin'])
})

test('each process keeps the deposit of its own row', () => {
  // Both rows are SMAW, so a lookup by process alone would give them the same deposit. Matched row
  // by row, 0.125 doubles to 0.25 and 0.3 to 0.6.
  const rows = [
    { ...blankProc('SMAW'), filler: 'E6010', deposit: '0.125' },
    { ...blankProc('SMAW'), filler: 'E7018', deposit: '0.3' },
  ]
  const wps = wpsFrom(pqr('cs-pipe', { processes: rows }))
  assert.deepEqual(
    wps.processes.map(({ deposit }) => deposit),
    ['0.25', '0.6'],
  )
})

test('limits are compared as they are printed, and an unlimited thickness is above any', () => {
  // The coupon of 0.432 in. supports up to 0.864 in. The lower limit is printed as 0.188, so 3/16
  // (0.1875) has to pass although it is a little less than the printed number, while 0.187 does
  // not.
  const tested = pqr('cs-pipe')
  assert.deepEqual(said(wpsFrom(tested, { thkMin: '3/16' }), tested), [])
  assert.deepEqual(said(wpsFrom(tested, { thkMin: '0.187', thkMax: 'Unlimited' }), tested), [
    'Minimum thickness 0.187" is below what the PQR supports (0.188").',
    'Maximum thickness Unlimited is above what the PQR supports (0.864").',
  ])
  assert.deepEqual(said(wpsFrom(tested, { thkMax: '' }), tested), ['Enter the maximum thickness, or "Unlimited".'])
})

test('PQRs of one process and heat treatment add up; others speak for themselves', () => {
  // The 0.25 in. coupon supports up to 0.5 in. and the 1 in. coupon up to 2 in. Together they
  // cover 0.063 to 2 without a break, though neither does so alone.
  const [thin, thick] = [filled('GTAW', 'ER70S-2', '0.25'), filled('GTAW', 'ER70S-2', '1')]
  const wide = wpsFrom(thin, { thkMin: '0.063', thkMax: '2' })
  assert.deepEqual(said(wide, thin, thick), [])
  // A heat-treated coupon does not add to one that was not treated, so the limit falls back to the
  // 0.5 in. of the thin coupon.
  const treated = filled('GTAW', 'ER70S-2', '1', { pwht: '1150°F, 1 h' })
  assert.deepEqual(said(wide, thin, treated), ['Maximum thickness 2" is above what the PQR supports (0.5").'])
  const ofRange = wpsFrom(treated, { pwht: '1100–1200°F, 1 h per inch' })
  assert.deepEqual(said(ofRange, treated), [], 'a range of the same kind')
  const others = wpsFrom(thin, { pwht: 'normalized', thkMax: '0.5' })
  assert.deepEqual(said(others, thin), ['PWHT differs from the PQR — an essential variable (QW-407.1).'])

  // With impact tests the ranges can leave a gap.
  const tough = { toughness: true }
  // The 0.2 in. coupon reaches 0.4 in., and the range of the 1 in. coupon begins above that. What
  // is covered from 0.1 upwards therefore ends at 0.4, although the second PQR does reach 2 in.
  const gap = [filled('GTAW', 'ER70S-2', '0.2', tough), filled('GTAW', 'ER70S-2', '1', tough)]
  assert.deepEqual(said(wpsFrom(thin, { thkMin: '0.1', thkMax: '2' }), ...gap), [
    'Maximum thickness 2" is above what the PQR supports (0.4").',
  ])
})

test('a root process of a 1/2 in. coupon may lie under a fill that allows thicker metal', () => {
  // The fill on 1.25 in. supports 2.5 in., the maximum of this WPS. The root on a full 1/2 in.
  // does not hold it down, but one on 0.375 in. does, to 2 × 0.375 = 0.75.
  const [root, fill] = [filled('GTAW', 'ER70S-2', '0.5'), filled('SMAW', 'E7018', '1.25')]
  const wps = wpsFrom(fill, { thkMax: '2.5', processes: [...wpsFrom(root).processes, ...wpsFrom(fill).processes] })
  assert.deepEqual(said(wps, root, fill), [])
  const thin = filled('GTAW', 'ER70S-2', '0.375')
  const tooThin = wpsFrom(fill, { thkMax: '2.5', processes: [...wpsFrom(thin).processes, ...wpsFrom(fill).processes] })
  assert.deepEqual(said(tooThin, thin, fill), ['Maximum thickness 2.5" is above what the PQR supports (0.75").'])
  const thick = filled('SMAW', 'E7018', '1.5')
  // The WPS has no coupon, so `typingErrors` compares its maximum with 8 in. The comparison is
  // strict, so a limit of exactly 8 is not taken for millimetres.
  assert.deepEqual(typingErrors(wpsFrom(thick)), [], "the program's own 8 in.")
})

test('a PQR on another metal, filler or transfer lends none of its thickness', () => {
  // The thin coupon supports 0.5 in. and each thick one would support 2 in. if it counted. The
  // expected problem thus shows that the thick PQR was left out, and an empty list that it was let
  // in.
  const thin = filled('SMAW', 'E7018', '0.25')
  const problem = ['Maximum thickness 2" is above what the PQR supports (0.5").']
  const thick = (fields: Partial<PqrRecord>, filler = 'E7018') => filled('SMAW', filler, '1', fields)
  const wide = wpsFrom(thin, { thkMax: '2' })
  assert.deepEqual(said(wide, thin, thick({}, 'E6010')), problem)
  assert.deepEqual(said(wide, thin, thick({ base1: { p: '8' }, base2: { p: '8' } })), problem)
  assert.deepEqual(said(wide, thin, thick({}, 'E7018-A1')), [], 'A-No 2 counts as 1')

  const spray = { ...blankProc('GMAW'), filler: 'ER70S-6', deposit: '0.5', transfer: 'Spray' }
  const sprayed = pqr('cs-pipe', { processes: [spray] })
  const short = wpsFrom(sprayed, { processes: [{ ...spray, transfer: 'Short circuit' }] })
  // The list is joined to one string so that a single anchored pattern covers it. An empty list
  // gives an empty string and fails the match.
  assert.match(said(short, sprayed).join(), /^GMAW transfer by short circuit differs from the PQR \(.*\(QW-409\.2\)\.$/)
  // The same process and filler appear twice, told apart by transfer alone. The short-circuit
  // deposit supports 1.1 × 0.125 = 0.1375, printed as 0.138; the 0.5 in. of spray beside it must
  // not lend its larger limit.
  const both = pqr('cs-pipe', { processes: [{ ...spray, transfer: 'Short circuit', deposit: '0.125' }, spray] })
  const [root, fill] = wpsFrom(both).processes
  assert.deepEqual(said(wpsFrom(both, { processes: [{ ...root!, deposit: '0.3' }, fill!] }), both), [
    'GMAW deposit 0.3" is more than the PQR supports (0.138").',
  ])
})

test('impact tests qualify their own group of metals, and uphill welding only on a coupon welded uphill', () => {
  // With impact tests, a coupon welded in 1G leaves vertical uphill out of the positions, although
  // the template's progression still says 'Uphill'. The template's own 6G position gives 'All'.
  const flat = pqr('cs-pipe', { toughness: true, position: '1G' })
  assert.equal(wpsFrom(flat).positions, 'All but vertical uphill')
  assert.deepEqual(said(wpsFrom(flat), flat), [])
  assert.match(said(wpsFrom(flat, { positions: 'All' }), flat).join(), /^Positions “All” go beyond/)
  assert.equal(wpsFrom(pqr('cs-pipe', { toughness: true })).positions, 'All')

  // The P-No is the same as in the PQR and just the group differs. That is enough for a problem
  // because `flat` was impact tested.
  const forging = { spec: 'A105', p: '1', g: '2' }
  assert.deepEqual(said(wpsFrom(flat, { base2: forging }), flat), [
    'P-No 1 Gr 1 to P-No 1 Gr 2 is not covered by the impact tests of the selected PQRs (QW-403.5).',
  ])
})

/**
 * Each row changes one WPS in one respect. The template also picks the code: 'cs-pipe' and
 * 'ss-pipe' are ASME, 'cs-plate-fcaw' is D1.1 and 'pipeline-smaw' is API 1104. A change replaces a
 * whole property, so `base2: { spec }` also drops the P-No that came from the PQR. The F-No row
 * switches to ASME because under API 1104 the fillers are compared by group, as the filler group
 * row shows.
 */
const differing: [what: string, template: TemplateKey, change: Partial<WpsDocRecord>, problem: RegExp][] = [
  ['material', 'cs-pipe', { base1: { p: '8' }, base2: { p: '8' } }, /^P-No 8 to P-No 8 is not covered/],
  ['one metal', 'cs-pipe', { base2: { spec: 'A588 Gr A' } }, /^P-No 1 to A588 GR A is not covered/],
  ['preheat', 'cs-pipe', { preheat: '20' }, /^Minimum preheat 20°F is below what the PQR supports \(32°F\)/],
  ['no preheat', 'pipeline-smaw', { preheat: '' }, /^Enter the minimum preheat: the PQR supports 50°F/],
  ['process', 'ss-pipe', { processes: [blankProc('SAW')] }, /^SAW is not qualified/],
  [
    'F-No',
    'pipeline-smaw',
    { code: 'asme', processes: [{ ...blankProc('SMAW'), filler: 'E7018' }] },
    /^SMAW filler F-No 4 differs from the PQR \(F-No 3\)/,
  ],
  [
    'deposit',
    'ss-pipe',
    { processes: [{ ...blankProc('GTAW'), filler: 'ER316L', deposit: '0.5' }] },
    /^GTAW deposit 0.5" is more than the PQR supports \(0.474"\)/,
  ],
  [
    'filler group',
    'pipeline-smaw',
    { processes: [{ ...blankProc('SMAW'), filler: 'E8010-P1' }] },
    /^SMAW filler Group 2 differs from the PQR \(Group 1\)/,
  ],
  ['strength', 'pipeline-smaw', { base1: { smys: '65' }, base2: { smys: '65' } }, /^The base metal \(SMYS 65 ksi/],
  [
    'a stronger metal on one side',
    'pipeline-smaw',
    { base2: { smys: '70' } },
    /^The base metal \(SMYS 70 ksi — this grade only\) differs/,
  ],
  [
    'a filler without an F-No',
    'cs-pipe',
    { processes: [{ ...blankProc('GTAW'), filler: 'ERNiCr-3' }] },
    /^Enter the F-No of/,
  ],
  [
    'a filler without an A-No',
    'cs-pipe',
    { processes: [{ ...blankProc('GTAW'), filler: 'ER80S-B6', fNo: '6' }] },
    /^Compare the A-No of ER80S-B6 with the PQR/,
  ],
  ['steel group', 'cs-plate-fcaw', { base2: { spec: 'A572 Gr 65' } }, /^A572 Gr 50 to A572 Gr 65 is not covered/],
  ['no metal', 'cs-pipe', { base2: {} }, /^Enter both base metals/],
  ['no minimum', 'cs-pipe', { thkMin: '' }, /^Enter the minimum thickness/],
  ['position', 'cs-plate-fcaw', { positions: 'All' }, /^Positions “All” go beyond .* \(Vertical — D1.1 Table 6.1\)/],
  ['rolled pipe', 'pipeline-smaw', { positions: 'Rolled' }, /^Positions “Rolled” go beyond .* \(Fixed — API/],
  ['direction', 'pipeline-smaw', { progression: 'Uphill' }, /^Direction of welding differs/],
]

for (const [what, template, change, problem] of differing) {
  test(`a WPS leaves its PQR: ${what}`, () => {
    const tested = pqr(template)
    const problems = said(wpsFrom(tested, change), tested)
    // Exactly one problem is allowed, so a change that also trips an unrelated check fails here.
    // The joined texts show which problems came up.
    assert.equal(problems.length, 1, problems.join('\n'))
    assert.match(problems[0]!, problem)
  })
}

test('how a WPS is qualified counts only under its own code', () => {
  // The template is API 1104, so the 'swps' basis is ignored: the WPS is asked for a PQR and not
  // for a designation or a demonstration weld.
  const wps = wpsFrom(pqr('pipeline-smaw'), { basis: 'swps' })
  assert.deepEqual(said(wps), ['No supporting PQR selected.'])
})

/**
 * A prequalified WPS in A572 Gr 50 that passes as it stands. The tests give it no PQR, so the
 * problems come from the D1.1 limits alone. Passing `prequal: {}` removes the joint, since the
 * property is replaced whole.
 */
const structural = (fields: Partial<WpsDocRecord>): WpsDocRecord =>
  wpsFrom(pqr('cs-plate-fcaw'), { basis: 'prequalified', prequal: { joint: 'B-U2a' }, thkMax: '1', ...fields })

/**
 * Made to be spread into the overrides: it swaps the FCAW row for one SMAW row with the given
 * filler.
 */
const smaw = (filler: string) => ({ processes: [{ ...blankProc('SMAW'), filler }] })

test('a prequalified WPS keeps within the limits of D1.1', () => {
  assert.deepEqual(said(structural({})), [])
  // Four faults at once, to show that one problem does not hide the next. E6010 accounts for two
  // of them: it is too weak for the steel and not low hydrogen.
  assert.deepEqual(said(structural({ prequal: {}, progression: 'Downhill', ...smaw('E6010') })), [
    'SMAW filler E6010 is under-matching for Group II steel (Table 5.4 matching filler: E70XX low hydrogen, ER70S-X, E7XT-X, F7XX-EXXX).',
    'SMAW on Group II steel needs a low-hydrogen electrode (Table 5.4).',
    'Vertical downhill progression is not prequalified (D1.1 Clause 5) — use uphill or qualify by test.',
    'Name the prequalified joint detail (Figure 5.1 / 5.2 designation, for example B-U2a or TC-U4a).',
  ])
  // The group of A36 depends on the thickness. Up to 0.75 in. E6010 is accepted, but at the 1 in.
  // that `structural` sets by default the same steel counts as Group II and the filler is
  // under-matching.
  const mild = { base1: { spec: 'A36' }, base2: { spec: 'A36' }, ...smaw('E6010') }
  assert.deepEqual(said(structural({ ...mild, thkMax: '0.75' })), [])
  assert.match(said(structural(mild))[0]!, /under-matching for Group II/)
  // An unlimited maximum is judged as the thickest preheat step, over 2-1/2 in., which asks for
  // 225°F. The template's 50°F is enough for 1 in.
  assert.deepEqual(said(structural({ thkMax: 'Unlimited' })), [
    'Minimum preheat 50°F is below Table 5.8 (225°F for over 2-1/2", Category B).',
  ])
})
