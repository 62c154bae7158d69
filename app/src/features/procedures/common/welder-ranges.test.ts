/*
 * Checks what a welder's test qualifies, how coupon results are judged and which typed values are
 * questioned. The records start from the common templates, through `wpq` here or
 * `pqrFromTemplate`, and a test replaces just the fields it is about. The expected numbers
 * therefore depend on the coupons and deposits in the templates: a change there shows up here.
 * Texts are compared word for word, since the wording and the order of problems are part of the
 * result.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { diaRange } from '../../../trade/diameter-range.ts'
import { missingPqrResults, missingResults, tensionOk, wbPqrResult, wpqProblems } from './coupon-tests.ts'
import type { WpqRecord } from './records.ts'
import { blankProc, pqrFromTemplate, type TemplateKey, wpqFromTemplate } from './templates.ts'
import { typingErrors } from './typing-errors.ts'
import { welderRanges } from './welder-ranges.ts'

/**
 * `fields` comes last and replaces whole properties: passing `processes` drops the template's rows
 * instead of merging with them.
 */
const wpq = (template: TemplateKey, fields: Partial<WpqRecord> = {}): WpqRecord => ({
  id: 'wpq',
  number: 'WPQ-001',
  ...wpqFromTemplate(template),
  ...fields,
})

test('what is welded over an open root has backing', () => {
  // Each limit is twice the deposit: 0.125 gives 0.25 and 0.307 gives 0.614. The GTAW row comes
  // first and is the root, so the SMAW above it counts as welded with backing.
  const [root, fill] = welderRanges(wpq('cs-pipe'))
  assert.equal(root?.backing, 'With or without backing')
  assert.equal(fill?.backing, 'With backing only (QW-402.4)')
  assert.equal(fill?.f.text, 'F-No 1, 2, 3, 4 with backing')
  assert.deepEqual([root?.thickness?.max, fill?.thickness?.max], [0.25, 0.614])
})

test('deposits count for each process and F-No', () => {
  // The two E7018 rows merge to 0.3 + 0.2 = 0.5 in. in three layers, which makes that range
  // unlimited; neither row would do so alone. The coupon of 0.432 in. plus 1/8 still holds them.
  // E309L-16 has another F-No and stays apart with 2 × 0.1.
  const rows = [
    { ...blankProc('SMAW'), filler: 'E309L-16', deposit: '0.1', layers: '1' },
    { ...blankProc('SMAW'), filler: 'E7018', deposit: '0.3', layers: '2' },
    { ...blankProc('SMAW'), filler: 'E7018', deposit: '0.2', layers: '1' },
  ]
  const ranges = welderRanges(wpq('cs-pipe', { processes: rows }))
  assert.deepEqual(
    ranges.map(({ f, thickness }) => [f.list, thickness?.text]),
    [
      [['5'], 'Up to 0.2"'],
      [['1', '2', '3', '4'], 'Unlimited'],
    ],
  )
})

test('API 1104 walls are numbers, whatever the screen says', () => {
  const [range] = welderRanges(wpq('pipeline-smaw'))
  assert.deepEqual([range?.thickness?.min, range?.thickness?.max], [0.188, 0.75])
  assert.equal(range?.f.text, 'Filler group 1')
})

const diameters: [text: string, min: number, max: number][] = [
  ['Plate, and pipe over 24" OD only — smaller pipe needs a pipe test (QW-461.9)', 24, Infinity],
  ['Plate; pipe 24" OD and over, with backing, backgouging or both', 24, Infinity],
  ['2.25" OD and over — confirm the clause variant for your edition', 2.25, Infinity],
  ['3/4" to 4" OD', 0.75, 4],
  ['Under 2.375" OD', 0, 2.375],
  ['2.375" to 12.750" OD', 2.375, 12.75],
  ['Over 12.750" OD', 12.75, Infinity],
  ['Up to 6.625" OD', 0, 6.625],
]

test('the weld log understands every diameter that a test qualifies', () => {
  for (const [text, min, max] of diameters) {
    const range = diaRange(text)
    assert.deepEqual([range?.min, range?.max], [min, max], text)
  }
  // This text has numbers and even an OD in it but states no limit, so it must give undefined and
  // not a range around 8.625.
  const open = 'Check D1.1 Table 6.2 / 10.2 for a 8.625" OD test'
  assert.equal(diaRange(open), undefined)
})

test('a tension test passes, fails or is not known', () => {
  // 57.5 is less than 5% under 60, which passes for a break in the base metal, but not under 'd11'
  // or for a break in the weld. Without a strength or a minimum the answer is undefined, which
  // must not be mistaken for a failure.
  const cases: [Parameters<typeof tensionOk>, boolean | undefined][] = [
    [[57.5, 60, 'Base metal'], true],
    [[57.5, 60, 'Base metal', 'd11'], false],
    [[57.5, 60, 'Weld'], false],
    [[60, 60], true],
    [[60, undefined], undefined],
    [[undefined, 60], undefined],
  ]
  for (const [given, passed] of cases) assert.equal(tensionOk(...given), passed, String(given))
})

test('results that stand against a test', () => {
  // The blank first specimen counts as missing, not as failed. The second gives 15,000 / (0.75 ×
  // 0.4) = 50,000 psi, or 50 ksi. Problem texts count specimens from 1, field paths from 0.
  const tested = {
    id: 'pqr',
    number: 'PQR-001',
    ...pqrFromTemplate('cs-pipe'),
    tension: [
      { width: '', load: '' },
      { width: '0.75', thk: '0.4', load: '15,000', breakIn: 'Weld' },
      // A report that gives the strength alone.
      { width: '0.75', load: '', uts: '58.2', breakIn: 'HAZ' },
    ],
    bends: [
      { type: 'Face', result: 'Accept' as const },
      { type: 'Root', result: 'Reject' as const },
    ],
  }
  assert.deepEqual(wbPqrResult(tested), [
    { text: 'Tension 2: 50 ksi is below the 60 ksi minimum.', field: 'tension.1.load' },
    { text: 'Tension 3: 58.2 ksi is below the 60 ksi minimum.', field: 'tension.2.load' },
    { text: 'A bend test was rejected.', field: 'bends.1.result' },
  ])
  assert.deepEqual(missingPqrResults(tested), ['The result of the tension tests is still missing.'])
  const shortCircuit = { ...blankProc('GMAW'), transfer: 'Short circuit' }
  const shot = wpq('cs-pipe', { processes: [shortCircuit], method: 'Radiography', ndeResult: 'Reject' })
  assert.deepEqual(
    wpqProblems(shot).map(({ field }) => field),
    ['method', 'ndeResult'],
  )
  const untested = wpq('cs-pipe', { bends: [{ type: 'Face', result: 'Accept' }, { type: 'Root' }] })
  const stillMissing = [
    'The result of the visual examination is still missing.',
    'The result of the bend tests is still missing.',
  ]
  assert.deepEqual(missingResults(untested), stillMissing)
  // A rejected radiograph is still a result, so nothing is missing once the visual examination is
  // entered.
  assert.deepEqual(missingResults({ ...shot, visual: 'Accept' }), [])
})

test('a test in metric units is read with them, and told where they are missing', () => {
  // The comma is a decimal sign here and the space in '92 000 N' separates thousands. 460 MPa is
  // 66.7 ksi. The second specimen has 92,000 N on 25.1 × 8.2 mm, about 447 MPa, and falls below
  // it; the first reaches about 510 MPa.
  const tested = {
    ...{ id: 'pqr', number: 'PQR-001', ...pqrFromTemplate('cs-pipe') },
    base1: { uts: '460' },
    base2: { uts: '460 MPa' },
    tension: [
      { width: '25,1 mm', thk: '8,2 mm', load: '105 kN' },
      { width: '25,1 mm', thk: '8,2 mm', load: '92 000 N' },
      { uts: '470' },
    ],
  }
  assert.deepEqual(
    wbPqrResult(tested).map(({ text }) => text),
    ['Tension 2: 64.84 ksi is below the 66.7 ksi minimum.'],
  )
  // Empty `processes` keep the template's deposits from adding problems of their own.
  const slips = (od: string, thk: string) => typingErrors(wpq('cs-pipe', { coupon: { od, thk }, processes: [] }))
  assert.deepEqual(
    slips('219,1', '8,2').map(({ field }) => field),
    ['coupon.od', 'coupon.thk'],
  )
  assert.deepEqual(slips('219,1 mm', '8,2'), [
    { text: '“8,2” counts as inches: write millimetres as “8,2 mm”.', field: 'coupon.thk' },
  ])
  assert.deepEqual(slips('219,1 mm', '8,2 mm'), [])
  assert.deepEqual(slips('48', '1.5'), [])
})

test('a deposit that was left from the template qualifies no more than the coupon holds', () => {
  const thickest = (coupon: WpqRecord['coupon']) =>
    welderRanges(wpq('cs-plate-fcaw', { coupon })).map(({ thickness }) => thickness?.max)
  // The template's 1 in. deposit is cut to the 10 mm (0.394 in.) of the coupon, and twice that is
  // 0.787. Uncut, it would give the unlimited range of the next case.
  assert.deepEqual(thickest({ form: 'plate', thk: '10 mm' }), [0.787])
  assert.deepEqual(thickest({ form: 'plate', thk: '1' }), [Infinity])
})
