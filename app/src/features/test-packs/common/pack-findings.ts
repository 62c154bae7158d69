// What the checks find on test packs and the punch list.
import { validDate } from '../../../base/kernel/common/days.ts'
import type { Day, QcFlag } from '../../../base/kernel/common/records.ts'
import type { Steps } from '../../../base/kernel/common/steps.ts'
import { inSentence, inShort, listed, plural } from '../../../base/kernel/common/text.ts'
import { psigText } from '../../../trade/pressures.ts'
import type { TestRequirement } from '../../../trade/test-pressures.ts'
import { calibrationOn } from '../../instruments/common/calibration.ts'
import type { EquipmentRecord } from '../../instruments/common/records.ts'
import { weldName } from '../../welding/common/named-weld.ts'
import type { PackReadiness, ReadinessCheck } from './readiness.ts'
import { isOpenPunch, type PunchRecord, type TestPackRecord } from './records.ts'
import { changedSinceTest, pressureProblem } from './test-result.ts'

/** What is worked out of each pack. */
interface PackFacts {
  requirement: (pack: TestPackRecord) => TestRequirement | undefined
  readiness: (pack: TestPackRecord) => PackReadiness
  instrument: (name: string) => EquipmentRecord | undefined
}

/**
 * A bare yield comes before the packs at 0, 20, 40 and so on, so 45 packs give the caller three
 * places to pause.
 */
const PACKS_AT_ONCE = 20

/**
 * The flags follow the order of the packs and come as the return value, so the caller has to run
 * the steps to their end to get them.
 */
export function* packFlags(packs: readonly TestPackRecord[], facts: PackFacts, today: Day): Steps<QcFlag[]> {
  const flags: QcFlag[] = []
  for (const [at, pack] of packs.entries()) {
    if (at % PACKS_AT_ONCE === 0) yield
    for (const [severity, message] of findings(pack, facts, today))
      flags.push({ severity, category: 'Test pack', message, view: 'testpacks', opens: ['tp-open', pack.id] })
  }
  return flags
}

type Found = [severity: QcFlag['severity'], message: string]

function* findings(
  pack: TestPackRecord,
  { requirement, readiness, instrument }: PackFacts,
  today: Day,
): Generator<Found> {
  // Empty text in place of a missing type or date lets the messages leave it out: with neither, a
  // failure reads "Test pack TP-001 failed its test".
  const { number, result, status, type = '', testDate = '', testPressure } = pack
  const name = `Test pack ${number}`
  if (result === 'Pass') {
    const required = requirement(pack)
    const problem = pressureProblem(pack, required)
    if (problem) yield ['high', `${name} passed at ${psigText(testPressure)}, ${problem} (${required?.ref})`]
  }
  if (result === 'Fail')
    yield [
      'high',
      `${name} failed its ${[type.toLowerCase(), 'test'].filter(Boolean).join(' ')}${testDate && ` on ${testDate}`}`,
    ]
  // Only a passed test is checked for later work on its welds, and only then is readiness asked
  // for them here.
  const changed = result === 'Pass' ? changedSinceTest(pack, readiness(pack).welds) : []
  if (changed.length > 0)
    yield [
      'high',
      `${name} is to be tested again — welded or repaired since ${testDate}: ${inShort(changed.map(weldName))}`,
    ]
  yield* unready(pack, readiness)
  // The gauges of an accepted pack are no longer looked at, while the findings above still reach
  // it, so this return has to stand after them.
  if (status === 'Accepted') return
  for (const gauge of listed(pack.gauges)) {
    // A valid test date counts here even if the test failed, unlike in gaugeStatus, which then
    // judges by today. Without such a date, today counts here too.
    const { ok, text } = calibrationOn(instrument(gauge), validDate(testDate) ? testDate : today)
    if (!ok) yield ['high', `${name}: gauge ${gauge} — ${text}`]
  }
}

/** Gauges have a finding of their own. */
function* unready(pack: TestPackRecord, readiness: PackFacts['readiness']): Generator<Found> {
  const { number, result, status, testDate, releasedSig } = pack
  // A function, so that this generator asks for the readiness only when one of the two conditions
  // below is met.
  const open = () => readiness(pack).checks.filter(({ key, ok }) => !ok && key !== 'gauges')
  const labels = (checks: readonly ReadinessCheck[]) => checks.map(({ label }) => inSentence(label)).join(', ')
  // Who released it made sure.
  if (result === 'Pass' && !releasedSig && (status === 'Tested' || testDate)) {
    const checks = open()
    if (checks.some(({ waived }) => !waived))
      yield ['medium', `Test pack ${number} was tested before it was ready: ${labels(checks)}`]
  }
  // A weld may be rejected since, or a colleague's reject may arrive late.
  if (status === 'Released' && !result) {
    // Waived checks drop out, so a released pack whose failures are all waived gives no finding.
    const checks = open().filter(({ waived }) => !waived)
    if (checks.length > 0)
      yield ['high', `Test pack ${number} is released for its test, but not ready: ${labels(checks)}`]
  }
}

/**
 * Eight late items give the count of eight, six numbers and an ellipsis; exactly six give no
 * ellipsis.
 */
const MOST_NAMED = 6

/** One finding for all items past their due date. */
export function punchFlags(punch: readonly PunchRecord[], today: Day): QcFlag[] {
  // Days are compared as text, which works for the form 2026-06-01; validDate goes first and drops
  // missing or malformed ones. An item due today is not late yet.
  const late = punch.filter(item => isOpenPunch(item) && validDate(item.due) && item.due! < today)
  if (late.length === 0) return []
  const names = late.slice(0, MOST_NAMED).map(({ number }) => number)
  const message = `${plural(late.length, 'punch item')} past due: ${names.join(', ')}${late.length > MOST_NAMED ? '…' : ''}`
  return [{ severity: 'medium', category: 'Punch', message, view: 'testpacks' }]
}
