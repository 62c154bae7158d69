// What of a joint can be corrected, and what each entry becomes: in its panel, or in what another program proposes.
import type { JointKind } from '../../../papers/isometrics/common/records.ts'
import { nominalSize } from '../../../trade/pipe-sizes.ts'
import type { WeldMapJoint, WeldMapStatus } from './records.ts'

export const KINDS: readonly (readonly [JointKind, string])[] = [
  ['Shop', 'Shop'],
  ['FW', 'Field weld (FW)'],
  ['FFW', 'Field fit (FFW)'],
]
export const STATES: readonly WeldMapStatus[] = ['Open', 'Fused', 'Welded', 'Accepted', 'Rejected', 'Cut out']

/** By the joint's own names. An entry that is no value of its field changes nothing. */
const TAKEN: Readonly<Record<string, (text: string, isTicked: boolean) => Partial<WeldMapJoint>>> = {
  weldNoOverride: text => ({ weldNoOverride: text }),
  clientIdOverride: text => ({ clientIdOverride: text }),
  kind: text => (KINDS.some(([kind]) => kind === text) ? { kind: text as JointKind } : {}),
  tag: text => ({ tag: text }),
  size: sizeOf,
  status: text => (STATES.some(state => state === text) ? { status: text as WeldMapStatus } : {}),
  spool: text => ({ spool: text, spoolManual: text !== '' }),
  spoolBreak: (_, isTicked) => ({ spoolBreak: isTicked }),
  hold: (_, isTicked) => (isTicked ? { hold: true } : { hold: false, holdNote: '' }),
  tieIn: text => ({ tieIn: text }),
  notes: text => ({ notes: text }),
}

/** 1 1/2, 1.5 and DN40 are one size. */
function sizeOf(text: string): Partial<WeldMapJoint> {
  const size = nominalSize(text)
  return size === undefined && text ? {} : { size: size || null, sizeConfirmed: true }
}

export const takenValue = (field: string, text: string, isTicked = false): Partial<WeldMapJoint> =>
  Object.hasOwn(TAKEN, field) ? TAKEN[field]!(text, isTicked) : {}

/** Of what another program wrote, no more than the panel would take. */
export const proposedValues = (change: Readonly<Record<string, unknown>> = {}): Partial<WeldMapJoint> =>
  Object.assign(
    {},
    ...Object.entries(change).map(([field, value]) => takenValue(field, String(value ?? '').trim(), value === true)),
  )
