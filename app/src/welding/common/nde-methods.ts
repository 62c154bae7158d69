// The examinations that a weld can be given.
import { nameKey } from '../../kernel/common/text.ts'

/** Of the lot examination. */
export const NDE_METHODS = ['RT', 'UT', 'PAUT', 'MT', 'PT', 'VT', 'PMI', 'HT'] as const

/** As the project rules have it typed: "rt" is RT, or its welds would make a lot of their own. */
export const methodTyped = (text = ''): string => NDE_METHODS.find(method => method === nameKey(text)) ?? text.trim()

/** Of an additional examination. */
export const EXAM_METHODS = ['PT', 'MT', 'UT', 'PAUT', 'RT', 'PMI', 'HT', 'PWHT', 'VT', 'Other'] as const
