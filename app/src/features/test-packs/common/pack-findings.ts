// What the checks find on test packs and the punch list.
import { validDate } from '../../../base/kernel/common/days.ts'
import type { Day, QcFlag } from '../../../base/kernel/common/records.ts'
import type { Steps } from '../../../base/kernel/common/steps.ts'
import { inSentence, listed, plural } from '../../../base/kernel/common/text.ts'
import { psigText } from '../../../trade/pressures.ts'
import type { TestRequirement } from '../../../trade/test-pressures.ts'
import { calibrationOn } from '../../instruments/common/calibration.ts'
import type { EquipmentRecord } from '../../instruments/common/records.ts'
import type { PackReadiness } from './readiness.ts'
import { isOpenPunch, type PunchRecord, type TestPackRecord } from './records.ts'
import { pressureProblem } from './test-result.ts'

/** What is worked out of each pack. */
export interface PackFacts {
  requirement: (pack: TestPackRecord) => TestRequirement | undefined
  readiness: (pack: TestPackRecord) => PackReadiness
  instrument: (name: string) => EquipmentRecord | undefined
}

const PACKS_AT_ONCE = 20

export function* packFlags(packs: readonly TestPackRecord[], facts: PackFacts, today: Day): Steps<QcFlag[]> {
  const flags: QcFlag[] = []
  for (const [at, pack] of packs.entries()) {
    if (at % PACKS_AT_ONCE === 0) yield
    for (const [severity, message] of findings(pack, facts, today))
      flags.push({ severity, category: 'Test pack', message, view: 'testpacks', opens: ['tp-open', pack.id] })
  }
  return flags
}

function* findings(
  pack: TestPackRecord,
  { requirement, readiness, instrument }: PackFacts,
  today: Day,
): Generator<[QcFlag['severity'], message: string]> {
  const { number, result, status, type = '', testDate = '', testPressure, releasedSig } = pack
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
  // Who released it made sure. Gauges have a finding of their own.
  if (result === 'Pass' && !releasedSig && (status === 'Tested' || testDate)) {
    const { checks } = readiness(pack)
    const open = checks.filter(({ key, ok }) => !ok && key !== 'gauges')
    if (open.some(({ waived }) => !waived))
      yield [
        'medium',
        `${name} was tested before it was ready: ${open.map(({ label }) => inSentence(label)).join(', ')}`,
      ]
  }
  if (status === 'Accepted') return
  for (const gauge of listed(pack.gauges)) {
    const { ok, text } = calibrationOn(instrument(gauge), validDate(testDate) ? testDate : today)
    if (!ok) yield ['high', `${name}: gauge ${gauge} — ${text}`]
  }
}

const MOST_NAMED = 6

/** One finding for all items past their due date. */
export function punchFlags(punch: readonly PunchRecord[], today: Day): QcFlag[] {
  const late = punch.filter(item => isOpenPunch(item) && validDate(item.due) && item.due! < today)
  if (late.length === 0) return []
  const names = late.slice(0, MOST_NAMED).map(({ number }) => number)
  const message = `${plural(late.length, 'punch item')} past due: ${names.join(', ')}${late.length > MOST_NAMED ? '…' : ''}`
  return [{ severity: 'medium', category: 'Punch', message, view: 'testpacks' }]
}
