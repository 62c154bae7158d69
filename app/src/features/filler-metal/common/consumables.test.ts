/*
 * Pins the rules for filler metal: which classes are low hydrogen, whether a lot suits its WPS,
 * when electrodes were out too long and when an oven is outside its range. Small helpers build
 * records with only the fields a rule reads, and each test makes its own checker, so none depends
 * on another. Expected texts are compared whole or by their ending, so rewording a message breaks
 * tests here. The flag generator is run to its end with atOnce.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { timeOfDay } from '../../../base/kernel/common/days.ts'
import { atOnce } from '../../../base/kernel/common/steps.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { weld, wps } from '../../welding/testing/records.ts'
import { CONSUMABLE_DEFAULTS, consumableFlags } from './electrode-control.ts'
import { isLowHyd, lotChecker, lotMissing } from './filler-metal.ts'
import type { FillerLotRecord, OvenReadingRecord, OvenRecord, RodIssueRecord } from './records.ts'

/**
 * The default certificate number keeps the certificate problem out of tests about other things;
 * the cast allows the remaining fields to be left out.
 */
const lot = (number: string, cls: string, fields: Partial<FillerLotRecord> = {}) =>
  ({ id: number, lot: number, cls, certNo: 'C-1', ...fields }) as FillerLotRecord

test('low-hydrogen classes are told from all others', () => {
  // The lower-case e7048 needs the class to be folded to upper case first, and the two E71T
  // classes pass only by their -H8 and -H4 endings.
  const low = 'E7015 E7016 E7018 e7048 E7018-1 E8018-B2 E8016-C1 E10018-M E11016 E7018M E71T-1C-H8 E70T-5C-H4'
  const other = 'E6010 E6013 E7010-P1 E7014 E7024 E309L-16 ER70S-6 E71T-1C E71T-8'
  assert.deepEqual(
    low.split(' ').filter(cls => !isLowHyd(cls)),
    [],
  )
  assert.deepEqual(['', ...other.split(' ')].filter(isLowHyd), [])
  // Only a B with two digits after it counts as basic. RB 12 has that too, but the R before the B
  // rules it out.
  const european = ['E 42 5 B 42 H5', 'E 46 6 Mn1Ni B 32 H5', 'E 42 0 RR 12', 'E 38 2 RB 12', 'E 42 2 C 25']
  assert.deepEqual(european.filter(isLowHyd), european.slice(0, 2))
})

test('a lot has to suit the WPS, be in date and have its certificate', () => {
  const consumables = [
    lot('L1', 'E7018-1 H4R'),
    lot('L2', 'E6010', { expires: '2026-05-01' }),
    lot('L3', '', { certNo: '' }),
  ]
  // The earlier revision called for E6010 until 2026-04-15, the present one for E7018, so the weld
  // date decides which of the two applies.
  const before = { ...wps('WPS-4', { fillers: 'E6010' }), until: '2026-04-15' }
  const revised = wps('WPS-4', { fillers: 'E7018', earlier: [before] })
  // This procedure is in no WPS register, only among the written documents, and its lower-case
  // number must still match a weld that names WPS-2.
  const written = { number: 'wps-2', processes: [{ process: 'SMAW', filler: 'e7018-1' }] }
  const problemsOf = lotChecker({
    consumables,
    wps: [wps('WPS-1', { fillers: 'ER70S-2 / E7018' }), wps('WPS-3', { fillers: 'ERNiCrMo-3, ERTi-2' }), revised],
    wpsdocs: [written],
  })
  const told = (fillerLots: string, fields: Partial<WeldRecord> = {}) =>
    problemsOf(weld(1, { fillerLots, ...fields })).map(({ text, isGrave }) => `${isGrave ? '!' : ''}${text}`)
  assert.deepEqual(told('l1 ,; '), [])
  // Problems follow the order of the lots. L3 has no class, so it cannot be called unsuitable and
  // only its certificate is reported.
  assert.deepEqual(told('L2, L9; L3'), [
    '!Lot L2 is E6010; WPS WPS-1 calls for ER70S-2 / E7018',
    'Lot L9 is not in the lot register',
    'Lot L3 has no certificate on file',
  ])
  // WPS-7 is unknown and calls for nothing, which leaves the expiry alone. The comparison is
  // strict: a weld on 2026-05-01 itself would pass.
  assert.deepEqual(told('L2', { wps: 'WPS-7', weldDate: '2026-05-02' }), [
    '!Lot L2 expired 2026-05-01, before the weld on 2026-05-02',
  ])
  assert.match(told('L2', { wps: 'WPS-2' }).join(), /calls for E7018-1$/)
  const toCellulose = { wps: 'WPS-4', weldDate: '2026-04-01' }
  assert.deepEqual(told('L2', toCellulose), [], 'as its WPS was then')
  assert.match(told('L2', { wps: 'WPS-4' }).join(), /calls for E7018$/)
  assert.match(told('L2', { wps: 'WPS-3' }).join(), /calls for ERNiCrMo-3 \/ ERTi-2$/)
})

test('a weld has no lot to record where its procedure melts the pipe alone', () => {
  // Only an explicit "none" excuses a weld. A blank filler or an unknown WPS proves nothing, so
  // the lot still counts as unrecorded.
  const fillers = { A: 'none (autogenous)', B: 'ER316L', C: '' }
  const lacksLot = lotMissing(Object.entries(fillers).map(([number, filler]) => wps(number, { fillers: filler })))
  const open = ['A', 'B', 'C', 'not in the register'].filter(wps => lacksLot({ wps }))
  assert.deepEqual(open, ['B', 'C', 'not in the register'])
  assert.equal(lacksLot({ wps: 'B', fillerLots: 'L1' }), false)
})

test('classes are told as labels, certificates and procedures write them, and one in common is enough', () => {
  // The lot has a certificate and no expiry, so an unsuitable class is the only problem that can
  // turn up.
  const suits = (cls: string, fillers: string) =>
    lotChecker({ consumables: [lot('L', cls)], wps: [wps('WPS-1', { fillers })], wpsdocs: [] })(
      weld(1, { fillerLots: 'L' }),
    ).length === 0
  // The last two pairs pass because one side names no class, and without a class nothing can be
  // held against the lot.
  const right: [lot: string, wps: string][] = [
    ['ER308/ER308L', 'ER308L'],
    ['ER316/316L', 'ER316L'],
    ['E7018 H4R', 'E7018'],
    ['SFA 5.1 E7018', 'E7018'],
    ['E7018-1', 'AWS A5.1/A5.1M E7018'],
    ['E71T-1C/M-JH8', 'E71T-1M'],
    ['E71T-1C', 'E71T-1'],
    ['E7018', 'ER70S-2 root, E7018 fill'],
    ['E316L', 'E316L-16'],
    ['ER70S-6', 'ER70S-X'],
    ['ER90S-B9', 'ER90S-B91'],
    ['EM12K', 'F7A2-EM12K'],
    ['E 42 5 B 42 H5', 'E7018'],
    ['E4918-1', 'E7018-1'],
    ['Basic electrode', 'E7018'],
    ['E6010', 'see PQR'],
  ]
  for (const [cls, called] of right) assert.ok(suits(cls, called), `${cls} for ${called}`)
  // Suitability runs one way: E7018-1 serves where E7018 is called for, but not the reverse. E70XX
  // leaves the covering open yet still rules out E6010.
  const wrong: [lot: string, wps: string][] = [
    ['E6010', 'E7018'],
    ['E7018', 'E7018-1'],
    ['ER308/ER308L', 'ER316L'],
    ['E71T-1C-JH8', 'E71T-1M'],
    ['E8018-B2', 'E8018-B2L'],
    ['E6010', 'E70XX'],
  ]
  for (const [cls, called] of wrong) assert.ok(!suits(cls, called), `${cls} for ${called}`)
})

test('times are completed, and what is no time is told from midnight', () => {
  assert.deepEqual(['7:05', '7.05', '705', '1430', '0:00', ''].map(timeOfDay), [
    '07:05',
    '07:05',
    '07:05',
    '14:30',
    '00:00',
    '',
  ])
  // Undefined means unreadable, while an empty entry stays an empty string, so the two can be
  // handled apart.
  assert.deepEqual(['24:00', '7:60', 'noon', '7'].map(timeOfDay), [undefined, undefined, undefined, undefined])
})

test('electrodes that were out too long, and an oven outside its range, are found', () => {
  // Every issue starts at 7:00, so a return at 11:00 is exactly 4.0 h and one at 11:06 is 4.1 h.
  const issue = (retTime: string, disposition: string, fields: Partial<RodIssueRecord> = {}) =>
    ({
      lot: 'L1',
      stamp: 'D101',
      date: '2026-05-01',
      time: '7:00',
      retDate: '2026-05-01',
      retTime,
      disposition,
      ...fields,
    }) as RodIssueRecord
  const reading = (tempF: string, time: string) =>
    ({ ovenId: 'o', date: '2026-05-01', time, tempF }) as OvenReadingRecord
  // With no welds, only exposures and ovens can give messages. The oven has no minimum of its own
  // and takes 250 from the defaults, while its own 350 overrides their 300.
  const told = (issues: RodIssueRecord[], readings: OvenReadingRecord[] = [], settings = {}) =>
    atOnce(
      consumableFlags(
        [],
        {
          consumables: [lot('L1', 'E7018'), lot('L2', 'E6010')],
          wps: [],
          wpsdocs: [],
          ovens: [{ id: 'o', name: 'OV-1', minF: '', maxF: '350' } as OvenRecord],
          readings,
          issues,
        },
        { ...CONSUMABLE_DEFAULTS, ...settings },
      ),
    ).map(({ message }) => message)
  // Exactly 4 h is within the limit, and longer exposure is forgiven once the rods were re-baked
  // or scrapped.
  assert.deepEqual(told([issue('11:00', 'Back to oven'), issue('11:06', 'Re-baked'), issue('11:06', 'Scrapped')]), [])
  // L2 was out 13 h but is not low hydrogen; the other issue has no return date and is not judged
  // yet.
  assert.deepEqual(told([issue('20:00', '', { lot: 'L2' }), issue('', '', { retDate: '' })]), [])
  assert.match(told([issue('11:06', 'Used up')]).join(), /were out 4\.1 h \(limit 4 h\)/)
  assert.deepEqual(told([issue('11:06', 'Used up')], [], { lowHydExposureHrs: '' }), [])
  assert.deepEqual(told([], [reading('249', '8:00'), reading('340', '16:00')]), [])
  // Only the latest reading counts, whatever the order of entry: here 249 at 16:00 is below 250.
  assert.deepEqual(told([], [reading('249', '16:00'), reading('340', '8:00')]), [
    'Rod oven OV-1 read 249 °F on 2026-05-01, outside 250–350 °F',
  ])
  assert.deepEqual(told([], [reading('warm', '16:00')]), [])
  assert.equal(told([], [reading('340', '8:00'), reading('249', '8:00')]).length, 1, 'the last of one minute counts')
})

test('a lot is missed only where a register of lots is kept, and once for all of its welds', () => {
  const welds = [1, 2].map(no => weld(no, { fillerLots: 'L9' }))
  const found = (...consumables: FillerLotRecord[]) => {
    const records = { consumables, wps: [], wpsdocs: [], ovens: [], readings: [], issues: [] }
    return atOnce(consumableFlags(welds, records, CONSUMABLE_DEFAULTS)).map(({ groupMsg }) => groupMsg)
  }
  const missed = 'Lot L9 is not in the lot register ({n} welds)'
  // An empty register reports nothing. Otherwise each weld yields its own flag with the same group
  // text, and {n} is still unfilled at this stage.
  assert.deepEqual([found(), found(lot('L1', 'E7018'))], [[], [missed, missed]])
})
