// The names of the months in all languages, as dates have them: "14 marca 2026", "12-ene-2026".
import { inPlainLetters } from './dictionary.ts'
import { LANGUAGES } from './languages.ts'

const ENGLISH =
  'january jan, february feb, march mar, april apr, may, june jun, july jul, august aug, september sept sep, october oct, november nov, december dec'

const ALL = LANGUAGES.flatMap(({ months }) => months ?? [])

const NUMBERS = new Map(
  [ENGLISH, ...ALL].flatMap(months =>
    months.split(', ').flatMap((names, at) => names.split(' ').map(name => [inPlainLetters(name), at + 1] as const)),
  ),
)

/** 1 to 12; nothing for other words. */
export const monthNamed = (word: string): number | undefined => NUMBERS.get(inPlainLetters(word))

const namesOf = (isLong: boolean): string =>
  ALL.flatMap(months =>
    months
      .split(', ')
      .flatMap(names => names.split(' ').filter((name, at) => (at === 0 || name.length > 3) === isLong)),
  )
    // "12 AOUT 2024"
    .flatMap(name => [...new Set([name, inPlainLetters(name)])])
    .sort((one, other) => other.length - one.length)
    .join('|')

export const LONG_MONTHS = namesOf(true)
/** Words of other meanings are among them. */
export const SHORT_MONTHS = namesOf(false)
