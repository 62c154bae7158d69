// Whether a requirement is about the pressure test: "Hold for 30 minutes" under "4 TESTING" is.
import type { SpecRequirement } from '../records.ts'

export const PRESSURE_TEST = /(?:pressure|leak|strength) test|hydro(?!gen|carbon)|hydraulic/i

/** "Examine after a dwell time of 10 minutes" may stand under "TESTING" as well. */
export const isOfOtherWork = (text: string): boolean =>
  /dwell|penetrant|magnetic|radiograph|ultrason|\b(?:[RUMPV]T|ND[ET]|PWHT)\b|hardness|fit-?up|heat[ -]treat|preheat|\d\s?°/i.test(
    text,
  ) && !/pressure|hydro(?!gen|carbon)|water/i.test(text)

export const standsUnderPressureTest = ({ title = '', section }: Pick<SpecRequirement, 'title' | 'section'>): boolean =>
  [title, section].some(
    heading => PRESSURE_TEST.test(heading) || /^(?:[\d.]+ )?(?:[^/]+ \/ )?test(?:s|ing)?$/i.test(heading),
  )
