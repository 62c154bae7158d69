// What the checks find on the welders of a weld: their qualification and its continuity.
// The code accepts no weld of an unqualified welder, so every finding is critical.
import type { Check } from './checks.ts'
import type { ContinuityStatus } from './continuity.ts'
import { coversDiameter, exceedsThickness, type WelderRange, type WeldSize } from './qualified-ranges.ts'
import type { WelderRecord, WeldRecord } from './records.ts'
import { diameterText, no, type WeldCase } from './weld-checks.ts'

export const STAMP_CHECKS: Check<WeldCase>[] = [
  {
    basis: 'ASME IX, QW-301.3: a welder marks his work with his stamp',
    severity: 'critical',
    category: 'Welder',
    when: ({ stamps }) => !stamps.length,
    message: ({ weld }) => `Weld ${no(weld)} has no welder stamp`,
  },
]

/** One welder of the weld; without a record when the register does not hold him. */
export interface WelderCase {
  weld: WeldRecord
  stamp: string
  welder?: WelderRecord
}

export const WELDER_CHECKS: Check<WelderCase>[] = [
  {
    basis: 'ASME B31.3, 328.2: welds are made by qualified welders',
    severity: 'critical',
    category: 'Welder',
    when: ({ welder }) => !welder,
    message: ({ weld, stamp }) => `Weld ${no(weld)}: welder ${stamp} is not in the welder register`,
  },
]

/** One welder of the weld and one process of its WPS; without a range when he has no test in it. */
export interface ProcessCase extends WeldSize {
  weld: WeldRecord
  stamp: string
  process: string
  range?: WelderRange
}

export const PROCESS_CHECKS: Check<ProcessCase>[] = [
  {
    basis: 'ASME IX, QW-351: a welder is qualified for each process that he uses',
    severity: 'critical',
    category: 'Welder',
    when: ({ range }) => !range,
    message: ({ weld, stamp, process }) => `Weld ${no(weld)}: welder ${stamp} is not qualified for ${process}`,
  },
  {
    basis: 'ASME B31.3, 328.2: qualified before he welds; a requalification does not unmake the first test',
    severity: 'critical',
    category: 'Welder',
    when: ({ weld, range }) => range?.firstTest && weld.weldDate! < range.firstTest,
    message: ({ weld, stamp, process, range }) =>
      `Weld ${no(weld)} was made ${weld.weldDate}, before welder ${stamp} qualified for ${process} on ${range?.firstTest}`,
  },
  {
    basis: 'ASME IX, QW-452.1(b): thickness of weld metal qualified',
    severity: 'critical',
    category: 'Welder',
    when: subject => exceedsThickness(subject.range, subject),
    message: ({ weld, stamp, process, thickness, range }) =>
      `Weld ${no(weld)}: ${thickness}" exceeds welder ${stamp}'s ${process} qualified thickness ${range?.row.maxThk}"`,
  },
  {
    basis: 'ASME IX, QW-452.3: diameters qualified',
    severity: 'critical',
    category: 'Welder',
    when: subject => !coversDiameter(subject.range, subject),
    message: ({ weld, stamp, process, od, range }) =>
      `Weld ${no(weld)}: ${diameterText(weld, od)} is outside welder ${stamp}'s ${process} qualified diameter (${range?.row.diaQual})`,
  },
]

/** Each qualification that had lapsed when the weld was made. */
export interface LapseCase {
  weld: WeldRecord
  stamp: string
  status: ContinuityStatus
  months: number
}

export const LAPSE_CHECKS: Check<LapseCase>[] = [
  {
    basis: 'ASME IX, QW-322: a process not used for six months must be requalified',
    severity: 'critical',
    category: 'Welder',
    when: ({ status }) => status.lapsedOn,
    message: ({ weld, stamp, status: { process, lapsedOn }, months }) =>
      `Weld ${no(weld)}: ${stamp} ${process} continuity lapsed ${lapsedOn} (no ${process} activity for over ${months} months)`,
    group: ({ stamp, status }) => `cont|${stamp}|${status.process}`,
    groupMsg: ({ stamp, status: { process, lapsedOn } }) =>
      `Welder ${stamp} ${process} continuity lapsed ${lapsedOn} — {n} weld(s) made after the lapse; requalify before more ${process} welding`,
  },
]
