/*
 * Follows tests from the record of a coupon to the flags of the weld log. A welder's test is filed
 * with `withTest`, a WPS is filled from its PQR and entered with `registerRow`, and `evaluate`
 * then judges a single weld against these entries. The limits are thus checked through the text
 * that the register holds, so a limit written in a form that `evaluate` reads differently fails
 * here. Other tests go the opposite way and compare filed entries with test records that were
 * changed or deleted since.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { upsertQual } from '../../intake/common/register-entries.ts'
import { evaluate } from '../../welding/common/evaluate.ts'
import type { WeldRecord, WpsRecord } from '../../welding/common/records.ts'
import { database, qualified, weld, welder, wps } from '../../welding/testing/records.ts'
import { missingLimit, registerRow, withTest } from './filing.ts'
import type { PqrRecord, WpqRecord, WpsDocRecord } from './records.ts'
import { welderFlags, wpsFlags } from './register-checks.ts'
import { blankProc, pqrFromTemplate, type TemplateKey, wpqFromTemplate } from './templates.ts'
import { wbFillFromPqr } from './wps-from-pqr.ts'

/**
 * The given fields come last and replace those of the template whole: a new coupon keeps nothing
 * of the template's coupon.
 */
const wpq = (template: TemplateKey, fields: Partial<WpqRecord> = {}): WpqRecord => ({
  id: 'wpq',
  number: 'WPQ-001',
  date: '2026-01-12',
  ...wpqFromTemplate(template),
  ...fields,
})

/** What the weld log says of a weld that its welder made after this test alone. */
function flagged(tested: WpqRecord, fields: Partial<WeldRecord>): string {
  // The WPS names the same processes as the test, such as GTAW/SMAW. Its own limits are left blank
  // below, so that what is said comes from the welder's side.
  const process = tested.processes.map(row => row.process).join('/')
  const data = database(
    {
      welds: [weld(1, fields)],
      welders: [welder('D101', ...withTest([], tested))],
      wps: [wps('WPS-1', { process, thkMin: '', thkMax: '', diaQual: '' })],
    },
    { defaultPct: 0 },
  )
  return evaluate(data, 'p')
    .map(({ message }) => message)
    .join('\n')
}

/**
 * `as const` keeps the form a literal, which the type of a coupon asks for, instead of any string.
 */
const onPlate = { coupon: { form: 'plate' as const, thk: '0.375' }, position: '3G' }
const onPipe = (od: string, thk: string) => ({ coupon: { form: 'pipe' as const, od, thk }, position: '6G' })
/**
 * Replaces all process rows of the template by one. The deposit is typed as text, such as 1/2.
 */
const smaw = (filler: string, deposit: string, layers = '') => ({
  processes: [{ ...blankProc('SMAW'), filler, deposit, layers }],
})
/**
 * Two rows without a deposit of their own: the limits must then come from the wall of the coupon.
 */
const rootAndFill = { processes: [blankProc('GTAW'), blankProc('SMAW')] }
const pipeline = (od: string, thk = '0.375') => ({ coupon: { form: 'pipe' as const, od, thk } })

/**
 * An empty pattern expects no message at all. The `size` of a weld is nominal, the `od` of a
 * coupon is measured: size 2 is 2.375" and size 12 is 12.75", but size 14 is 14". That is why a
 * 16" pipeline coupon covers size 14 and not size 12. Three layers of 1/2" have no upper limit and
 * pass 2", while two layers stop at 1". On 2.375 × 0.218 pipe the maximum is 2 × 0.218 = 0.436.
 */
const welds: [template: TemplateKey, tested: Partial<WpqRecord>, weld: Partial<WeldRecord>, wrong: RegExp | ''][] = [
  ['cs-pipe', {}, { size: '6', thk: '0.864' }, ''],
  ['cs-pipe', {}, { size: '6', thk: '0.865' }, /exceeds welder/],
  ['cs-pipe', {}, { size: '2.5', thk: '0.276' }, ''],
  ['cs-pipe', {}, { size: '2', thk: '0.218' }, /outside .* diameter/],
  ['cs-pipe', smaw('E7018', '1/2', '3'), { size: '24', thk: '2' }, ''],
  ['cs-pipe', smaw('E7018', '1/2', '2'), { size: '24', thk: '2' }, /exceeds welder/],
  // Plate qualifies pipe over 24 in., which 24 in. is not.
  ['cs-pipe', onPlate, { size: '26', thk: '0.375' }, ''],
  ['cs-pipe', onPlate, { size: '24', thk: '0.375' }, /only where the pipe was rolled/],
  ['cs-pipe', onPlate, { size: '2', thk: '0.218' }, /outside .* diameter/],
  ['cs-pipe', onPipe('2.875', '0.276'), { size: '1', thk: '0.179' }, ''],
  ['cs-plate-fcaw', onPipe('2.375', '0.218'), { size: '2', thk: '0.436' }, ''],
  ['cs-plate-fcaw', onPipe('4.5', '0.337'), { size: '24', thk: '0.375' }, /outside .* diameter/],
  ['cs-plate-fcaw', onPipe('8.625', '0.322'), { size: '4', thk: '0.75' }, ''],
  ['cs-plate-fcaw', onPipe('8.625', '0.322'), { size: '4', thk: '0.8' }, /exceeds welder/],
  ['pipeline-smaw', pipeline('16'), { size: '14', thk: '0.75' }, ''],
  ['pipeline-smaw', pipeline('16'), { size: '12', thk: '0.375' }, /outside .* diameter/],
  ['pipeline-smaw', pipeline('16'), { size: '14', thk: '0.187' }, /thinner/],
  ['pipeline-smaw', pipeline('16'), { size: '14', thk: '0.812' }, /exceeds welder/],
  ['pipeline-smaw', { ...pipeline('16'), ...rootAndFill }, { size: '14', thk: '0.75' }, ''],
  ['pipeline-smaw', { ...pipeline('16'), ...rootAndFill }, { size: '14', thk: '0.812' }, /exceeds welder/],
  ['pipeline-smaw', pipeline('1.9', '0.145'), { size: '1.5', thk: '0.145' }, ''],
  ['pipeline-smaw', pipeline('1.9', '0.145'), { size: '2', thk: '0.154' }, /outside .* diameter/],
]

test('the weld log flags a weld outside the test of its welder, and none inside', () => {
  for (const [template, tested, welded, wrong] of welds) {
    const said = flagged(wpq(template, tested), welded)
    const about = `${template} ${JSON.stringify(tested)} ${JSON.stringify(welded)}`
    // A weld outside must be flagged for the right reason; other messages beside it are allowed. A
    // weld inside must raise none.
    if (wrong) assert.match(said, wrong, about)
    else assert.equal(said, '', about)
  }
})

/**
 * E7018 covers F-No 3 and 4, E6010 no more than 3, so the latter fails as soon as the WPS names a
 * 4. Two tested fillers add up. Without an F-No on the WPS there is nothing to compare.
 */
const fillers: [tested: string[], fNosOfWps: string, wrong: string][] = [
  [['E7018'], '4', ''],
  [['E7018'], '3, 4', ''],
  [['E6010'], '4', "F-No 4 of WPS WPS-1 is not covered by welder D101's SMAW test"],
  [['E6010'], '3, 4', "F-No 4 of WPS WPS-1 is not covered by welder D101's SMAW test"],
  [['E6010', 'E7018'], '3, 4', ''],
  [['E316L-16'], '4', "F-No 4 of WPS WPS-1 is not covered by welder D101's SMAW test"],
  // The 6 is that of another process.
  [['E7018'], '6, 4', ''],
  [['ENiCrFe-3'], '4', ''],
  [['E6010'], '', ''],
]

test('a welder is qualified for the fillers of his test', () => {
  for (const [tested, fNo, wrong] of fillers) {
    // One SMAW row for each filler, as if both were used in the same coupon.
    const processes = tested.map(filler => ({ ...blankProc('SMAW'), filler, deposit: '0.25' }))
    const test = wpq('cs-pipe', { processes })
    // The limits of thickness and diameter are blank so that F-numbers alone can raise a message.
    const register = [wps('WPS-1', { process: 'SMAW', fNo, thkMin: '', thkMax: '', diaQual: '' })]
    const welders = [welder('D101', ...withTest([], test))]
    const data = database({ welds: [weld(1, { thk: '0.28' })], welders, wps: register }, { defaultPct: 0 })
    const said = evaluate(data, 'p').map(({ message }) => message.replace('Weld 1: ', ''))
    // Compares the whole text, so a second message or one repeated for another process row would
    // fail, too.
    assert.equal(said.join(), wrong, `${tested}, WPS with F-No ${fNo}`)
  }
})

test('a test is filed only with what limits it', () => {
  // The result names the first thing that is lacking, and undefined means that the test can be
  // filed.
  const missing = (template: TemplateKey, fields: Partial<WpqRecord>) => missingLimit(wpq(template, fields))
  assert.equal(missing('cs-pipe', {}), undefined)
  // A schedule is no thickness by itself, so this deposit counts as missing although something was
  // typed.
  assert.equal(missing('cs-pipe', smaw('E7018', 'sch 80')), 'deposit thickness')
  assert.equal(missing('cs-pipe', { coupon: { form: 'pipe', thk: '0.432' } }), 'outside diameter')
  assert.equal(missing('pipeline-smaw', { coupon: { form: 'pipe', od: '16' } }), 'thickness')
})

test('a filed test that is deleted, rejected or corrected is a finding on its welder', () => {
  const tested = wpq('cs-pipe', { result: 'Accepted' })
  const welders = [welder('D101', ...withTest([], tested))]
  // Keeps what follows the last comma of a message. The list has one entry for each message, so a
  // finding repeated for several filed rows would show.
  const said = (...tests: WpqRecord[]) => welderFlags(welders, tests).map(({ message }) => message.split(', ').at(-1))
  assert.deepEqual(said(tested), [])
  // A change that has no bearing on what is qualified raises nothing.
  assert.deepEqual(said({ ...tested, examiner: 'K. Holm' }), [])
  assert.deepEqual(said(), ['was deleted'])
  assert.deepEqual(said({ ...tested, result: 'Rejected' }), ['is no longer accepted'])
  const less = ['qualifies less than his record says — update it from the test']
  // The record was filed from the test as it was; a lesser position or an earlier date now
  // supports less than it claims.
  assert.deepEqual(said({ ...tested, position: '2G' }), less)
  assert.deepEqual(said({ ...tested, date: '2025-01-12' }), less)
  // A later test on paper took its place.
  const later = { process: 'GTAW', wpqNo: 'B-7', qualDate: '2027-03-01', maxThk: '0.5', fNo: '6' }
  // Works on a clone, because `upsertQual` changes the welders it is given and the originals are
  // needed again below.
  const given = { wps: [], welders: structuredClone(welders), newId: () => 'x' }
  upsertQual({ stamp: 'D101' }, later, given)
  assert.deepEqual(welderFlags(given.welders, [tested]), [])
  // Narrowed by hand.
  for (const row of welders[0]!.quals) Object.assign(row, { positions: 'Flat', diaQual: '6 to 12 NPS' })
  // A record that claims less than its test supports is fine. This must come last, as the loop
  // above changes the shared welder in place.
  assert.deepEqual(said(tested), [])
})

test('a WPS whose PQR is rejected or deleted is a finding, too', () => {
  const pqr: PqrRecord = { id: 'pqr', number: 'PQR-001', ...pqrFromTemplate('cs-pipe'), result: 'Accepted' }
  // The links go by id: the register row names its document in `builderId`, and the document names
  // its PQRs in `pqrIds`. A deleted PQR is noticed because its id stays behind in that list.
  const wpsdocs: WpsDocRecord[] = [{ id: 'doc', number: 'WPS-1', processes: [], pqrIds: ['pqr'] }]
  const said = (...pqrs: PqrRecord[]) =>
    wpsFlags([wps('WPS-1', { builderId: 'doc' })], { wpsdocs, pqrs }).map(({ message }) => message)
  assert.deepEqual(said(pqr), [])
  assert.deepEqual(said({ ...pqr, result: 'Rejected' }), [
    'WPS WPS-1: PQR-001 does not qualify it: the test was rejected',
  ])
  assert.deepEqual(said(), ['WPS WPS-1: a PQR that it rests on was deleted'])
})

/**
 * `wbFillFromPqr` writes into the document. The given fields are laid over it afterwards, so they
 * win over what came from the PQR, and the row is made from the result.
 */
function registered(template: TemplateKey, fields: Partial<WpsDocRecord> = {}): WpsRecord {
  const doc: WpsDocRecord = { id: 'wps', number: 'WPS-1', processes: [] }
  wbFillFromPqr(doc, { id: 'pqr', number: 'PQR-001', ...pqrFromTemplate(template) })
  return { id: 'row', ...registerRow({ ...doc, ...fields }, []) }
}

/**
 * 3/16" is 0.1875 and just inside the minimum that 0.187 misses. At the other end 0.864 still
 * passes and 0.865 does not.
 */
const procedures: [template: TemplateKey, weld: Partial<WeldRecord>, wrong: RegExp | ''][] = [
  ['cs-pipe', { size: '24', thk: '3/16' }, ''],
  ['cs-pipe', { size: '24', thk: '0.187' }, /thickness 0.187" is outside/],
  ['cs-pipe', { size: '24', thk: '0.864' }, ''],
  ['cs-pipe', { size: '24', thk: '0.865' }, /thickness 0.865" is outside/],
  ['cs-pipe', { size: '24', pNo: '1/8' }, /P-No 1\/8 is not covered/],
  ['ss-pipe', { size: '1/2', thk: '0.109', pNo: '8' }, ''],
  ['cs-plate-fcaw', { size: '24', thk: '2' }, ''],
  ['cs-plate-fcaw', { size: '20', thk: '0.5' }, /outside the diameter/],
  ['pipeline-smaw', { size: '12', thk: '0.75' }, ''],
  ['pipeline-smaw', { size: '12', thk: '0.812' }, /thickness 0.812" is outside/],
]

test('the weld log flags a weld outside a WPS from the test coupon, and none inside', () => {
  for (const [template, welded, wrong] of procedures) {
    const row = registered(template)
    // The welder has an open qualification for each process of the WPS, so that a message can come
    // from the WPS alone.
    const welders = [
      welder('D101', ...row.process.split('/').map(process => qualified(process, { maxThk: '', diaQual: 'All' }))),
    ]
    const flags = evaluate(database({ welds: [weld(1, welded)], wps: [row], welders }, { defaultPct: 0 }), 'p')
    const said = flags.map(({ message }) => message).join('\n')
    const about = `${template} ${JSON.stringify(welded)}`
    if (wrong) assert.match(said, wrong, about)
    else assert.equal(said, '', about)
  }
})

test('the register holds the metals that a WPS joins', () => {
  // `base2` replaces the second metal from the PQR, and the row names both sides of the joint
  // instead of one number.
  assert.equal(registered('cs-pipe', { base2: { p: '8' } }).pNos, '1 to 8')
  // Without a P-No it must not count as any.
  const weathering = { spec: 'A588 Gr A' }
  // The specification stands in for the missing number, in capitals.
  assert.equal(registered('cs-plate-fcaw', { base1: weathering, base2: weathering }).pNos, 'A588 GR A')
})
