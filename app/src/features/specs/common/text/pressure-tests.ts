// Whether a requirement is about the pressure test: "Hold for 30 minutes" under "4 TESTING" is.
import type { SpecRequirement } from '../records.ts'

export const PRESSURE_TEST =
  /(?:pressure|leak|strength|stress) test|hydro(?!gen|carbon)|hydraulic|times the \w+ pressure/i

/** "Examine after a dwell time of 10 minutes" may stand under "TESTING" as well. */
export const isOfOtherWork = (text: string): boolean =>
  /dwell|penetrant|magnetic|radiograph|ultrason|\b(?:[RUMPV]T|ND[ET]|PWHT)\b|hardness|fit-?up|heat[ -]treat|preheat|flush|purg|particle|moisture|vacuum|evacuat|soak|\d\s?°/i.test(
    text,
  ) && !/pressure|hydro(?!gen|carbon)|water/i.test(text)

export const standsUnderPressureTest = ({ title = '', section }: Pick<SpecRequirement, 'title' | 'section'>): boolean =>
  [title, section].some(
    heading => PRESSURE_TEST.test(heading) || /^(?:[\d.]+ )?(?:[^/]+ \/ )?test(?:s|ing)?$/i.test(heading),
  )

const AIR =
  'pneumatic|\\bgas test|nitrogen|\\bN2\\b|helium|(?:with|by|using) (?:compressed )?air|\\bair[ -]?(?:tight\\w* )?test'
const WATER = 'hydro(?!gen|carbon)|hydraulic|water'
export const TEST_MEDIUM = new RegExp(`${AIR}|${WATER}`, 'i')

/** A pneumatic test has a lower factor. Of several tests the one that was named last is meant. */
export const isPneumatic = (text: string): boolean => PNEUMATIC.test(text)
const PNEUMATIC = new RegExp(`(?:${AIR})(?!.*(?:${WATER}))`, 'i')
