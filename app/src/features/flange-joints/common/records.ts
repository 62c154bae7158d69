// A bolted flange joint: its gasket and bolts, who tightened it with what, and whether it was opened for a test.
// Numbers typed into forms stay text.
import type { Day } from '../../../base/kernel/common/records.ts'
import { type Bolting, torqueFor } from '../../../trade/bolts.ts'

export interface FlangeJointRecords {
  joints: FlangeJointRecord[]
}

export const JOINT_STATUS = ['Assembled', 'Tightened', 'Verified', 'Broken for test', 'Reinstated', 'Final'] as const

export type JointStatus = (typeof JOINT_STATUS)[number]

export interface FlangeJointRecord extends Bolting {
  id: string
  projectId: string
  tag: string
  drawing?: string
  /** The test pack that it belongs to. */
  packId?: string
  /** NPS */
  size?: string
  /** Pressure class. */
  rating?: string
  gasket?: string
  boltSpec?: string
  boltQty?: string
  lube?: string
  /** ft·lb; empty: worked out from the bolting. */
  torque?: string
  method?: string
  /** By the number in the equipment register. */
  tool?: string
  pattern?: string
  /** Absent: assembled. */
  status?: JointStatus
  assembler?: string
  /** When it was tightened. */
  date?: Day
  verifiedBy?: string
  verifiedDate?: Day
  reinstated?: Day
  notes?: string
  /** Before it was tightened anew, oldest first. */
  earlierTightenings?: Tightening[]
}

/** What is recorded of one tightening. */
export const TIGHTENING = ['date', 'assembler', 'tool', 'method', 'torque', 'verifiedBy', 'verifiedDate'] as const

/** An earlier one has the torque of its day, also where that was worked out. */
export type Tightening = Pick<FlangeJointRecord, (typeof TIGHTENING)[number]>

export const statusOf = ({ status }: FlangeJointRecord): JointStatus => status || 'Assembled'

/** Verified, and not opened since. */
export const isJointDone = (joint: FlangeJointRecord): boolean =>
  ['Verified', 'Reinstated', 'Final'].includes(statusOf(joint))

/** In ft·lb, as typed or as worked out; empty without either. A tensioner pulls the bolts, and turns no nut. */
export const targetTorque = (joint: Bolting & Pick<FlangeJointRecord, 'torque' | 'method'>): string =>
  joint.torque || (joint.method === 'Hydraulic tensioner' ? '' : String(torqueFor(joint) ?? ''))

/** With its unit: "332 ft·lb", or "450 Nm" as it was typed. */
export function torqueText(joint: Parameters<typeof targetTorque>[0]): string {
  const torque = targetTorque(joint)
  return /^[\d.,\s–-]+$/.test(torque) ? `${torque} ft·lb` : torque
}
