// What stands on the lines of letters and forms: texts, cells and dates.
import type { Day } from '../../../base/kernel/common/records.ts'
import { fold } from '../cell-kinds.ts'
import { dateLike, toISO } from '../dates.ts'

/** Each line with single blanks, blank lines left out. */
export const clean = (value = ''): string => value.split('\n').map(fold).filter(Boolean).join('\n')

/** The value up to a wide gap: what follows stands in the next cell. */
export const firstCell = (value = ''): string => fold(value.split(/\s{3}|\t/, 1)[0])

/** The first date in a value, also with a short year: "14-Mar-26". */
export const dateIn = (value = ''): Day => toISO(dateLike(value).replace(/(?<=[a-z]-)(?=\d\d$)/i, '20'))

export const isDated = (text: string): boolean => dateIn(text) !== ''
