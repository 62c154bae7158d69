// A weld that was cut out and made anew stays on record with its reject, but nothing more is asked of it.
import { validDate } from '../../../base/kernel/common/days.ts'
import type { WeldRecord } from './records.ts'

export const CUT_OUT = 'Cut out and welded anew as '

/** Of the weld's notes, as far as it is no longer in place: "Cut out and welded anew as FW-9C1". */
export const whereItWent = ({ notes = '' }: Pick<WeldRecord, 'notes'>): string =>
  notes.includes(CUT_OUT) ? (notes.split('; ').findLast(note => note.startsWith(CUT_OUT)) ?? '') : ''

export const isCutOut = (weld: Pick<WeldRecord, 'notes'>): boolean => whereItWent(weld) !== ''

/** Whether it is still to be welded, or to pass its visual inspection. */
export const isUnfinished = (weld: Pick<WeldRecord, 'weldDate' | 'visual' | 'notes'>): boolean =>
  (!validDate(weld.weldDate) || weld.visual !== 'Accept') && !isCutOut(weld)

export const hasFailedVisual = (weld: Pick<WeldRecord, 'visual' | 'notes'>): boolean =>
  weld.visual === 'Reject' && !isCutOut(weld)
