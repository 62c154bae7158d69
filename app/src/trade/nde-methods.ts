// The examinations that a weld can be given.
import { nameKey } from '../base/kernel/common/text.ts'

/** Of the lot examination. */
export const NDE_METHODS = ['RT', 'UT', 'PAUT', 'MT', 'PT', 'VT', 'PMI', 'HT'] as const

const IN_WORDS: readonly [(typeof NDE_METHODS)[number], RegExp][] = [
  ['RT', /^X[- ]?RAY|^RADIOGRAPH/],
  ['UT', /^ULTRASON/],
  ['MT', /^MAG/],
  ['PT', /PENETRANT|^DYE/],
  ['VT', /^VISUAL/],
]

/** As the project rules have it typed: "rt" and "x-ray" are RT, or their welds would make a lot of their own. */
export function methodTyped(text = ''): string {
  const typed = nameKey(text)
  const known = NDE_METHODS.find(method => method === typed)
  return known ?? IN_WORDS.find(([, words]) => words.test(typed))?.[0] ?? text.trim()
}

/** Of an additional examination. */
export const EXAM_METHODS = ['PT', 'MT', 'UT', 'PAUT', 'RT', 'PMI', 'HT', 'PWHT', 'VT', 'Other'] as const
