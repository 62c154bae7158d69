// What is known of the instruments that records name. The equipment register tells it.
import type { Day } from '../../../base/kernel/common/records.ts'
import { extendable } from '../../../base/page/extendable.ts'
import type { Choice } from '../../../base/page/fields.ts'

/** Those in service, by their number. */
export const instruments = extendable((): readonly Choice[] => [])

/** The number of the one that a report names, by that number or its serial number; empty when it names none. */
export const instrumentIn = extendable((_report: string): string => '')

/** Why an instrument should not have been used that day; nothing when it was calibrated, or nobody knows it. */
export const calibrationProblem = extendable((_number: string, _day: Day): string | undefined => undefined)
