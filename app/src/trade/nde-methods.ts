// The examinations that a weld can be given.
import { nameKey } from '../base/kernel/common/text.ts'

/** Of the lot examination. */
export const NDE_METHODS = ['RT', 'UT', 'PAUT', 'MT', 'PT', 'VT', 'PMI', 'HT'] as const

const IN_WORDS: readonly [(typeof NDE_METHODS)[number], RegExp][] = [
  ['RT', /^X[- ]?RAY|RADIOGRA|^R(?:Ö|OE)NTGEN|^DURCHSTRAHL|^GAMMA|^[CD]R$|^RT\b/],
  ['PAUT', /^PHASED|^UT[- ]?PA\b|^PA[- ]?UT\b/],
  ['UT', /^ULTRA|^TOFD|^A?UT\b/],
  ['MT', /^MAG|^MP[IT]?$|^MT\b/],
  ['PT', /PENETR|^DYE|EINDRING|^[DL]P[IT]?$|^PT\b/],
  ['VT', /^VISUAL|^VT\b/],
]

/**
 * As the project rules have it typed: "rt", "100% RT" and "Röntgen" are RT, "RT or UT" is RT/UT, or their welds would make a lot of
 * their own.
 */
export function methodTyped(text = ''): string {
  const named = nameKey(text)
    .replace(/\d+ ?% ?/g, '')
    .split(/\s*[/,;+&]\s*|\s+(?:AND\/OR|OR|AND)\s+/)
    .map(typed => NDE_METHODS.find(method => method === typed) ?? IN_WORDS.find(([, words]) => words.test(typed))?.[0])
  return named.every(Boolean) ? [...new Set(named)].join('/') : text.trim()
}

/** Client specifications ask for "RT/UT": an examination by either counts, and phased array is ultrasonic. */
export const isMethodOf = (rule: string, method: string): boolean =>
  rule === method || rule.split('/').some(one => one === method || (one === 'UT' && method === 'PAUT'))

/** Of "MT/PT" the one that suits the weld: 316L, duplex and nickel alloys are not magnetic. */
export const surfaceMethod = (rule: string, pNo = ''): string =>
  rule === 'MT/PT' || rule === 'PT/MT' ? (NOT_MAGNETIC.test(pNo) ? 'PT' : 'MT') : rule

const NOT_MAGNETIC = /(?<!\d)(?:8(?!\d)|10H|[2-6]\d)/i

/** Of an additional examination. */
export const EXAM_METHODS = ['PT', 'MT', 'UT', 'PAUT', 'RT', 'PMI', 'HT', 'PWHT', 'VT', 'Other'] as const
