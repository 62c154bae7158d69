// Welders whom the QC manager took off the job.
import type { Day } from '../../../base/kernel/common/records.ts'
import type { WelderRecord } from './records.ts'

export const isSuspended = ({ status }: WelderRecord): boolean => status === 'Suspended'

/** Begins with the first entry of an unbroken run: a note that is added later moves nothing. */
export function suspendedSince({ statusLog = [] }: WelderRecord): Day {
  const before = statusLog.findLastIndex(({ status }) => status !== 'Suspended')
  return (statusLog[before + 1] ?? statusLog.at(-1))?.date ?? ''
}
