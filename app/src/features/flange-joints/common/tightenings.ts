// A joint is tightened again after a leak, or hot. Each time stays on record, and the newest counts.
import { validDate } from '../../../base/kernel/common/days.ts'
import type { Day } from '../../../base/kernel/common/records.ts'
import { plainOrder } from '../../../base/kernel/common/text.ts'
import {
  type FlangeJointRecord,
  isJointDone,
  TIGHTENING,
  type Tightening,
  targetTorque,
  torqueText,
} from './records.ts'

type Typed = Partial<FlangeJointRecord>

/** The day on which a joint is on record as tightened, where another one is typed over it. */
export const dayTypedOver = ({ date: was }: FlangeJointRecord, { date }: Typed): Day | undefined =>
  validDate(was) && validDate(date) && date !== was ? was : undefined

/** What to store when another tightening was typed over the one on record. It may be the older one. */
export function withBoth(joint: FlangeJointRecord, typed: Typed): Typed {
  // Whoever verified one has not seen the other.
  const other = { ...joint, ...(!typed.verifiedDate && { verifiedBy: '', verifiedDate: '' }), ...typed }
  const isNewest = other.date! > joint.date!
  const [newest, earlier] = isNewest ? [other, joint] : [joint, other]
  const rows = [...(other.earlierTightenings ?? []), { ...tighteningOf(earlier), torque: targetTorque(earlier) }]
  const isToBeVerified = isNewest && isJointDone(other) && !typed.status && !other.verifiedDate
  return {
    ...tighteningOf(newest),
    ...(isToBeVerified && { status: 'Tightened' }),
    earlierTightenings: rows.sort((a, b) => plainOrder(a.date ?? '', b.date ?? '')),
  }
}

const tighteningOf = (joint: FlangeJointRecord): Tightening =>
  Object.fromEntries(TIGHTENING.map(field => [field, joint[field] ?? '']))

/** "2026-05-01 · 332 ft·lb · TW-1 · J. Lee" */
export const tighteningText = (tightening: Tightening): string =>
  [tightening.date, torqueText(tightening), tightening.tool, tightening.assembler].filter(Boolean).join(' · ')
