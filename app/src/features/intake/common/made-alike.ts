// How a weld was made tells which one a log means, whatever its number is.
import { remember } from '../../../base/kernel/common/remember.ts'
import { stampKey, weldersOf } from '../../../trade/typed-values.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { isReject, openRejects } from '../../welding/common/results.ts'
import { numberOnDrawing, plainName } from '../../welding/common/weld-identity.ts'

/** What a log, or the record, says of a weld. */
export interface Told<Of = unknown> {
  of: Of
  /** On its drawing. */
  number: string
  isMade: boolean
  /** The day, the welders and the size first. Empty where nothing is said. */
  facts: readonly string[]
}

export function toldOf<Of extends Partial<WeldRecord>>(of: Of): Told<Of> {
  const { weldDate = '', welders = '', size, heat1, heat2, ndeReport } = of
  return {
    of,
    number: numberOnDrawing(of),
    isMade: Boolean(weldDate || welders),
    facts: [weldDate, inStamps(welders), ...[size, heat1, heat2, ndeReport].map(plain)],
  }
}

/** The same few stand in thousands of welds. */
const inStamps = remember((welders: string) => weldersOf(welders).map(stampKey).join('/'))
export const plain = remember(plainName)

/** How many facts are the same, and how many others. */
export function compared({ facts }: Told, other: Told): [same: number, others: number] {
  let [same, others] = [0, 0]
  for (const [at, fact] of facts.entries()) {
    const fellow = other.facts[at]
    if (!fact || !fellow) continue
    if (isAlike(fact, fellow)) same++
    else others++
  }
  return [same, others]
}

/** Of several welders one may have been added. */
const isAlike = (one: string, other: string): boolean =>
  one === other ||
  ((one.includes('/') || other.includes('/')) && one.split('/').some(part => other.split('/').includes(part)))

/** Welded on another day of other pipe or by others, or with hardly anything the same: more than a typing error. */
export function isAnotherWeld(row: Told | undefined, weld: Told<WeldRecord>): boolean {
  if (!row?.isMade || !weld.isMade) return false
  const [isOfOtherDay, , isOfOtherSize] = weld.facts.map((fact, at) => fact && row.facts[at] && fact !== row.facts[at])
  const isRejected = weld.of.visual === 'Reject' || isReject(weld.of) || openRejects(weld.of).length > 0
  // Others may have made it anew, in the same place.
  if (isRejected && !isOfOtherSize) return false
  const [same, others] = compared(row, weld)
  return others > 1 && (Boolean(isOfOtherDay) || others > same)
}
