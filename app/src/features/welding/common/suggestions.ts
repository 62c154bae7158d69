// While a weld is entered: the WPSs that cover it, and who is qualified and current for its WPS.
import { validDate } from '../../../base/kernel/common/days.ts'
import type { Day, Project } from '../../../base/kernel/common/records.ts'
import { atOnce, inParts, type Steps } from '../../../base/kernel/common/steps.ts'
import { nameKey, plainOrder } from '../../../base/kernel/common/text.ts'
import { wallBeside, withInchMark } from '../../../trade/lengths.ts'
import { odOfRec } from '../../../trade/pipe-sizes.ts'
import { procsOf } from '../../../trade/processes.ts'
import { stampKey, stamps, wallOf } from '../../../trade/typed-values.ts'
import { type ContinuityClock, continuityInSteps, continuityMonths } from './continuity.ts'
import {
  coversDiameter,
  coversPNo,
  coversThickness,
  isLimited,
  type WeldSize,
  type WpsRange,
  welderRanges,
  wpsRange,
} from './qualified-ranges.ts'
import { bestQualified, limitsOf, teamTests, wallLimit } from './qualified-welders.ts'
import type { WelderRecord, WeldingRecords, WeldRecord } from './records.ts'
import { wpsByNumber, wpsNamed } from './registers.ts'
import { isSuspended, suspendedSince } from './suspension.ts'

interface SuggestedWps {
  number: string
  process: string
  /** Welds of the project made under it in the same line class, and in any. */
  used: number
  usedAll: number
}

interface SuggestedWelder {
  stamp: string
  name: string
  ok: boolean
  /** What speaks against him. */
  why: string
  /** His latest weld on the project. */
  last: Day
}

export interface Suggestions {
  /** Best first. */
  wps: SuggestedWps[]
  welders: SuggestedWelder[]
  /** The WPS that the welders were judged for. */
  forWps: string
}

/**
 * Both entry points share this tuple, so they take the same arguments. `asOf` is the day on which
 * continuity is judged, and it stands in for the weld date while none is entered.
 */
type Asked = [db: WeldingRecords & { projects: Project[] }, projectId: string, weld: Partial<WeldRecord>, asOf: Day]

export const suggest = (...asked: Asked): Suggestions => atOnce(suggestInSteps(...asked))

/**
 * The fitting WPSs come first, because a weld that names none is judged by the best of them.
 * Welders are then measured against that one WPS. The pauses of the look back and of the
 * continuity clock are passed on to the caller, while `suggest` runs the same steps in one go.
 */
export function* suggestInSteps(...[db, projectId, weld, asOf]: Asked): Steps<Suggestions> {
  const size: WeldSize = { thickness: wallOf(weld.thk), od: odOfRec(weld) }
  // Where `isLimited` says no, the size is withheld as an empty object. The same rule is applied
  // to the WPS here and to the welders' tests below.
  const limitedBy = (wps: WpsRange): WeldSize => (isLimited(weld, wps) ? size : {})
  const fits = (wps: WpsRange) =>
    coversPNo(wps, weld.pNo) && coversThickness(wps, limitedBy(wps)) && coversDiameter(wps, limitedBy(wps))
  // The keys must have the form that `nameKey` gives, since the use counts and the choice of the
  // WPS look numbers up by it.
  const register = new Map([...wpsByNumber(db.wps)].map(([number, row]) => [number, wpsRange(row)]))

  const { uses, lastWelds } = yield* lookBack(db.welds, projectId, weld)
  // Use in the same line class weighs first: 3 such welds of 3 go before 2 of 40. Use in any class
  // only breaks a tie, and the number comes last.
  const fitting = [...register]
    .filter(([, wps]) => fits(wps))
    .map(([number, { row }]) => ({ number: row.number, process: row.process, ...(uses.get(number) ?? UNUSED) }))
    .sort((a, b) => b.used - a.used || b.usedAll - a.usedAll || a.number.localeCompare(b.number))

  // A WPS that the weld names is taken even if it does not fit. Only when the name leads to no row
  // does the first fitting one replace it.
  const chosen = register.get(nameKey(wpsNamed(db.wps)(weld.wps)?.number)) ?? register.get(nameKey(fitting[0]?.number))
  if (!chosen) return { wps: fitting, welders: [], forWps: '' }

  const months = continuityMonths(db.projects.find(({ id }) => id === projectId))
  const clock = yield* continuityInSteps(db, months, asOf)
  const problemsOf = welderJudge(clock, chosen, limitedBy(chosen), asOf)
  // Nobody is dropped for a problem: he moves below those without one and keeps his reasons.
  // Within each group the latest weld comes first, and the stamp settles ties.
  const welders = db.welders
    .map(welder => {
      // A weld may be entered days after it was made.
      const isOff = isSuspended(welder) && suspendedSince(welder) <= (weld.weldDate || asOf)
      // A weld made on the 3rd is not held against a welder suspended on the 10th. An empty log
      // gives '' as the start, which sorts before any day, so he counts as off.
      const problems = [...(isOff ? ['suspended'] : []), ...problemsOf(welder)]
      const last = lastWelds.get(stampKey(welder.stamp)) ?? ''
      return { stamp: welder.stamp, name: welder.name, ok: !problems.length, why: problems.join(', '), last }
    })
    .sort((a, b) => Number(b.ok) - Number(a.ok) || plainOrder(b.last, a.last) || a.stamp.localeCompare(b.stamp))
  return { wps: fitting, welders, forWps: chosen.row.number }
}

/** What speaks against a welder, for each process of the WPS. */
function welderJudge(
  clock: ContinuityClock,
  wps: WpsRange,
  size: WeldSize,
  asOf: Day,
): (welder: WelderRecord) => string[] {
  // A requalification in another row makes up for a lapse.
  const isLapsed = (welder: WelderRecord, process: string) =>
    welder.quals.filter(row => procsOf(row).includes(process)).every(row => clock(welder, row, asOf).lapsedOn)

  return welder => {
    // A team of one, so that no partner's test fills in for a process that he lacks.
    const alone = [{ stamp: welder.stamp, testsIn: (process: string) => welderRanges(welder, process) }]
    const qualified = bestQualified(teamTests(alone, wps), size)
    // The greatest wall is judged once for all processes together, the least wall and the diameter
    // for each test.
    const limit = wallLimit(qualified)
    // Each pair holds a condition and its text, and the filter at the end keeps the truthy ones; 0
    // untested F-Nos is thus no problem. The lapse is asked only beside a test, because `every` on
    // an empty list would be true.
    const problems: [unknown, string][] = [
      ...qualified.flatMap(({ process, test, untested = [] }): [unknown, string][] =>
        test
          ? [
              [untested.length, `${process} not with F-No ${untested.join(', ')}`],
              [!coversDiameter(test, size), `${process} diameter ${test.row.diaQual}`],
              [!coversThickness({ thinnest: test.thinnest }, size), `${process} from ${withInchMark(test.row.minThk)}`],
              [isLapsed(welder, process), `${process} continuity lapsed`],
            ]
          : [[true, `not qualified ${process}`]],
      ),
      [
        !coversThickness({ thickest: limit }, size),
        `${wps.processes.join('/')} max ${wallBeside(limit, ...limitsOf(qualified))}`,
      ],
    ]
    return problems.filter(([found]) => found).map(([, text]) => text)
  }
}

/**
 * Shared by all lookups, so it must not be changed in place: each count is stored as a new object.
 */
const UNUSED = { used: 0, usedAll: 0 }

interface Experience {
  /** By WPS number. */
  uses: Map<string, typeof UNUSED>
  /** By welder. */
  lastWelds: Map<string, Day>
}

/** What the project's other welds tell. A weld without a line class counts them all as of its own. */
function* lookBack(welds: WeldRecord[], projectId: string, weld: Partial<WeldRecord>): Steps<Experience> {
  const uses: Experience['uses'] = new Map()
  const lastWelds: Experience['lastWelds'] = new Map()
  const wanted = nameKey(weld.lineClass)
  for (const part of inParts(welds)) {
    yield
    for (const other of part) {
      // A saved weld that is edited again must not count as experience for itself.
      if (other.projectId !== projectId || other.id === weld.id) continue
      const number = nameKey(other.wps)
      const { used, usedAll } = uses.get(number) ?? UNUSED
      const isSame = !wanted || nameKey(other.lineClass) === wanted
      uses.set(number, { used: used + (isSame ? 1 : 0), usedAll: usedAll + 1 })

      const { weldDate = '' } = other
      // Days are compared as text, so an invalid one could outrank real dates. The use is counted
      // before this, and an undated weld still speaks for its WPS.
      if (!validDate(weldDate)) continue
      for (const stamp of stamps(other)) if (weldDate > (lastWelds.get(stamp) ?? '')) lastWelds.set(stamp, weldDate)
    }
  }
  return { uses, lastWelds }
}
