// Which activities of a plan stop the work, and how far each time that it reached one has come.
import type { Day } from '../../../base/kernel/common/records.ts'
import type { HoldRecord, ItpRow } from './records.ts'

const pointsOf = ({ qc, client, tpi }: ItpRow): string => qc + client + tpi

export const isHoldRow = (row: ItpRow): boolean => /[HW]/.test(pointsOf(row))

export const holdsWork = (row: ItpRow): boolean => pointsOf(row).includes('H')

/** The work may go on without a party that was told and did not come; never past a hold. */
export const isWaivable = (row: ItpRow): boolean => !holdsWork(row) && (row.client === 'W' || row.tpi === 'W')

/** Planned for a day that has passed, and still not released. */
export const isLate = ({ status, planned }: HoldRecord, today: Day): boolean =>
  status === 'Notified' && planned !== '' && planned < today
