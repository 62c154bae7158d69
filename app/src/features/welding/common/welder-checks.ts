// What the checks find on the welders of a weld: their qualification and its continuity.
// The code accepts no weld of an unqualified welder, so every finding is critical.

import { wallBeside, withInchMark } from '../../../trade/lengths.ts'
import { r3 } from '../../../trade/typed-values.ts'
import type { Check } from './checks.ts'
import type { ContinuityStatus } from './continuity.ts'
import { coversDiameter, coversFlat, coversThickness, type WeldSize } from './qualified-ranges.ts'
import { limitsOf, type Qualified, type TeamMember, wallLimit } from './qualified-welders.ts'
import type { WelderRecord, WeldRecord } from './records.ts'
import { diameterText, no, type WeldCase } from './weld-checks.ts'

/**
 * Holds as data the rules on who made a weld: whether it has a stamp, whether the register knows
 * the welder, whether his test covers process, filler, date, wall and diameter, and whether his
 * continuity had lapsed. Each table works on its own kind of case, from the weld as a whole down
 * to one process or one lapsed qualification. In a check, a truthy answer of `when` is a finding,
 * `message` words a single one, and `group` with `groupMsg` gives findings of the same key one
 * shared sentence. The `{n}` in those sentences is plain text, not a template value, and holds the
 * place of their number.
 */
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
interface WelderCase {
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
    // Keyed by the stamp alone: 40 welds with the same unknown stamp share one key, whatever their
    // drawings.
    group: ({ stamp }) => `welder|${stamp}`,
    groupMsg: ({ stamp }) => `Welder ${stamp} is not in the welder register — {n} weld(s) carry the stamp`,
    groupLeads: { groupTo: { view: 'welders' } },
  },
]

/** A limit in the registers that cannot be read. `of` is a welder's test or a WPS: "Welder D101 GTAW". */
export const LIMIT_CHECKS: Check<{ of: string; limit: string }>[] = [
  {
    basis: 'Every weld would pass it',
    severity: 'high',
    category: 'Registers',
    // The limit's own text is the answer, so a blank limit is no finding.
    when: ({ limit }) => limit,
    message: ({ of, limit }) => `${of}: “${limit}” is not understood as a limit, and no weld is held against it`,
  },
]

/** One process of the weld's WPS, and who of its welders is qualified best for it. */
interface ProcessCase extends WeldSize {
  weld: WeldRecord
  /** Those of its welders who are in the register. */
  team: TeamMember[]
  /**
   * The stamp, process and test that the checks below read. No `test` means that nobody in the
   * team is qualified for the process; `untested` may be absent and then counts as an empty list.
   */
  qualified: Qualified
}

export const PROCESS_CHECKS: Check<ProcessCase>[] = [
  {
    basis: 'ASME IX, QW-351: a welder is qualified for each process that he uses',
    severity: 'critical',
    category: 'Welder',
    when: ({ qualified }) => !qualified.test,
    message: ({ weld, team, qualified: { process } }) =>
      team.length > 1
        ? `Weld ${no(weld)}: none of its welders (${stampsOf(team)}) is qualified for ${process}`
        : `Weld ${no(weld)}: welder ${team[0]?.stamp} is not qualified for ${process}`,
    // The process is part of the key, so a welder who lacks two processes gets two sentences.
    group: ({ team, qualified: { process } }) => `unqualified|${stampsOf(team)}|${process}`,
    groupMsg: ({ team, qualified: { process } }) =>
      team.length > 1
        ? `None of the welders ${stampsOf(team)} is qualified for ${process} — {n} weld(s) carry their stamps`
        : `Welder ${stampsOf(team)} is not qualified for ${process} — {n} weld(s) carry the stamp`,
    groupLeads: { groupTo: { view: 'welders' } },
  },
  {
    basis: 'ASME IX, QW-433: a welder is qualified for the fillers of his test, by F-No',
    severity: 'critical',
    category: 'Welder',
    when: ({ qualified: { untested = [] } }) => untested.length > 0,
    message: subject => `Weld ${no(subject.weld)}: ${untestedFiller(subject)}`,
    // The sentence is its own key: welds fall together only where F-Nos, WPS, process and stamps
    // all agree, which is just what the shared sentence claims.
    group: subject => `f-no|${untestedFiller(subject)}`,
    groupMsg: subject => `${untestedFiller(subject)} — {n} weld(s)`,
  },
  {
    basis: 'ASME B31.3, 328.2: qualified before he welds; a requalification does not unmake the first test',
    severity: 'critical',
    category: 'Welder',
    // Dates are compared as text, which works because year, month and day stand in that order.
    // With a first test on 2026-01-12, a weld of 2026-01-11 is found and one of the 12th is not.
    // Without a first test there is nothing to compare and no finding.
    when: ({ weld, qualified: { test } }) => test?.firstTest && weld.weldDate! < test.firstTest,
    message: ({ weld, qualified: { stamp, process, test } }) =>
      `Weld ${no(weld)} was made ${weld.weldDate}, before welder ${stamp} qualified for ${process} on ${test?.firstTest}`,
  },
  {
    basis: 'API 1104, 6.2.2 and AWS D1.1, Table 6.11: a test qualifies no thinner walls',
    severity: 'critical',
    category: 'Welder',
    // Hands over the lower limit only. The upper one cannot be judged for one process, because the
    // processes fill the wall together; WALL_CHECKS does that.
    when: ({ thickness, qualified: { test } }) => !coversThickness({ thinnest: test?.thinnest }, { thickness }),
    message: ({ weld, thickness, qualified: { stamp, process, test } }) =>
      `Weld ${no(weld)}: ${wallBeside(thickness, test?.row.minThk)} is thinner than welder ${stamp}'s ${process} test qualifies (from ${withInchMark(test?.row.minThk)})`,
    // The limit is in the key because the shared sentence quotes it; tests with different minimums
    // must not be merged.
    group: ({ qualified: { stamp, process, test } }) => `thin|${stamp}|${process}|${test?.row.minThk}`,
    groupMsg: ({ qualified: { stamp, process, test } }) =>
      `{n} weld(s) are thinner than welder ${stamp}'s ${process} test qualifies (from ${withInchMark(test?.row.minThk)})`,
    groupLeads: { groupTo: { view: 'welders' } },
  },
  {
    basis: 'ASME IX, QW-452.3: diameters qualified',
    severity: 'critical',
    category: 'Welder',
    // This check and the next share their first condition and split on `coversFlat`, so one case
    // can meet only one of them: critical when the test does not cover the pipe even flat, info
    // when it does.
    when: ({ od, qualified: { test } }) => !coversDiameter(test, { od }) && !coversFlat(test, { od }),
    message: ({ weld, od, qualified: { stamp, process, test } }) =>
      `Weld ${no(weld)}: ${diameterText(weld, od)} is outside welder ${stamp}'s ${process} qualified diameter (${test?.row.diaQual})`,
  },
  {
    basis: 'ASME IX, QW-461.9: a test on plate covers smaller pipe only flat. The weld log does not say how it lay',
    severity: 'info',
    category: 'Welder',
    when: ({ od, qualified: { test } }) => !coversDiameter(test, { od }) && coversFlat(test, { od }),
    message: ({ weld, od, qualified: { stamp, process } }) =>
      `Weld ${no(weld)}: welder ${stamp}'s ${process} test on plate covers ${diameterText(weld, od)} only where the pipe was rolled`,
    // No diameter in the key or the shared sentence, so welds of different sizes fall together
    // here.
    group: ({ qualified: { stamp, process } }) => `rolled|${stamp}|${process}`,
    groupMsg: ({ qualified: { stamp, process } }) =>
      `Welder ${stamp}'s ${process} test on plate covers {n} weld(s) only where the pipe was rolled`,
  },
]

/**
 * Words the filler finding for the message, the key and the shared sentence alike, as in "F-No 6
 * of WPS WPS-1 is not covered by welder D101's GTAW test". A change of wording here changes the
 * grouping too.
 */
function untestedFiller({ weld, team, qualified: { process, untested = [] } }: ProcessCase): string {
  const whose = stampsOf(team)
  const tests = team.length > 1 ? `any ${process} test of its welders (${whose})` : `welder ${whose}'s ${process} test`
  return `F-No ${untested.join(', ')} of WPS ${weld.wps} is not covered by ${tests}`
}

/**
 * Keeps the order of the team, and the group keys above are built from it. Being a constant, it
 * exists only once the module has run this far; the checks above may use it because they call it
 * later, from inside their functions.
 */
const stampsOf = (team: TeamMember[]): string => team.map(({ stamp }) => stamp).join(', ')

/** The whole wall, which the processes fill together. */
interface WallCase extends WeldSize {
  weld: WeldRecord
  qualified: Qualified[]
}

export const WALL_CHECKS: Check<WallCase>[] = [
  {
    basis: 'ASME IX, QW-452.1(b): thickness of weld metal qualified, for each process',
    severity: 'critical',
    category: 'Welder',
    // An unknown thickness counts as 0 and an unknown limit as infinite, so neither leads to a
    // finding. A wall equal to the limit passes: 0.75 against 0.75 is fine, 0.8 is not.
    when: ({ thickness = 0, qualified }) => r3(thickness) > (wallLimit(qualified) ?? Infinity),
    message: ({ weld, thickness, qualified }) => {
      // A welder who made the root with one process and the fill with another is in the list
      // twice, but his stamp is to be named once.
      const stamps = [...new Set(qualified.map(({ stamp }) => stamp))].join('/')
      const processes = qualified.map(({ process }) => process).join('/')
      // Takes the thickness and the limit through the same formatting, beside the limits of the
      // qualifications. The inner `wall` is first the one, then the other.
      const [wall, limit] = [thickness, wallLimit(qualified)].map(wall => wallBeside(wall, ...limitsOf(qualified)))
      return `Weld ${no(weld)}: ${wall} exceeds welder ${stamps}'s ${processes} qualified thickness ${limit}`
    },
  },
]

/** Each qualification that had lapsed when the weld was made. */
interface LapseCase {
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
    // The months come with the case, so the sentence states the period that was applied and not
    // the six months of the basis.
    message: ({ weld, stamp, status: { process, lapsedOn }, months }) =>
      `Weld ${no(weld)}: ${stamp} ${process} continuity lapsed ${lapsedOn} (no ${process} activity for over ${months} months)`,
    group: ({ stamp, status }) => `cont|${stamp}|${status.process}`,
    groupMsg: ({ stamp, status: { process, lapsedOn } }) =>
      `Welder ${stamp} ${process} continuity lapsed ${lapsedOn} — {n} weld(s) made after the lapse; requalify before more ${process} welding`,
    groupLeads: { spansWelds: true },
  },
]
