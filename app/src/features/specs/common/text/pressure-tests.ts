// Whether a requirement is about the pressure test: "Hold for 30 minutes" under "4 TESTING" is.
import type { SpecRequirement } from '../records.ts'

export const PRESSURE_TEST = /(?:pressure|leak|strength) test|hydro(?!gen|carbon)|hydraulic/i

export const standsUnderPressureTest = ({ title = '', section }: Pick<SpecRequirement, 'title' | 'section'>): boolean =>
  [title, section].some(
    heading => PRESSURE_TEST.test(heading) || /^(?:[\d.]+ )?(?:[^/]+ \/ )?test(?:s|ing)?$/i.test(heading),
  )
