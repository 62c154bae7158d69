// Who of a weld's welders is qualified for it. Where the WPS has several processes, one qualified welder for each
// is enough, as one may make the root and another fill it; and of a welder's tests in a process the one that
// covers the weld is enough.
import type { Day } from '../../../base/kernel/common/records.ts'
import { r3 } from '../../../trade/typed-values.ts'
import {
  coversDiameter,
  coversFNo,
  coversThickness,
  fNosOf,
  type WelderRange,
  type WeldSize,
  type WpsRange,
} from './qualified-ranges.ts'

export interface Welding extends WeldSize {
  /** Empty while the weld is still planned. */
  weldDate?: Day
}

export interface TeamMember {
  stamp: string
  /** His tests in a process. */
  testsIn: (process: string) => WelderRange[]
}

/** Those who may have shared the processes of a WPS. With one process, or a test in none, a welder stands alone. */
export function teamsOf(members: TeamMember[], { processes }: WpsRange): TeamMember[][] {
  const isTested = ({ testsIn }: TeamMember) => processes.some(process => testsIn(process).length > 0)
  const together = processes.length > 1 ? members.filter(isTested) : []
  const alone = members.filter(member => !together.includes(member)).map(member => [member])
  return together.length > 0 ? [together, ...alone] : alone
}

/** What can speak for a team in one process of a WPS. */
interface TeamTests {
  nobody: Qualified
  tests: Qualified[]
}

export const teamTests = (team: TeamMember[], wps: WpsRange): TeamTests[] =>
  wps.processes.map(process => {
    const used = fNosOf(wps, process)
    const tests = team.flatMap(({ stamp, testsIn }) => testsIn(process).map(test => ({ process, stamp, test })))
    const untested = used.filter(fNo => !tests.some(({ test }) => coversFNo(test, fNo)))
    // A thin test with stainless electrodes says nothing of carbon steel ones, nor they of it.
    const alike = tests.filter(({ test }) => used.some(fNo => coversFNo(test, fNo)))
    return { nobody: { process }, tests: (alike.length > 0 ? alike : tests).map(test => ({ ...test, untested })) }
  })

/** The qualifications that had lapsed by the day of the weld. */
type Lapsed = { stamp: string; status: { process: string } }[]

/** A welder with a test in one process; without them when nobody has one. */
export interface Qualified {
  process: string
  stamp?: string
  test?: WelderRange
  /** F-Nos of the WPS that no test of the team in this process covers. */
  untested?: string[]
}

/** Those who cover the weld best, one for each process. */
export const bestQualified = (inProcesses: TeamTests[], welding: Welding, lapsed: Lapsed = []): Qualified[] =>
  inProcesses.map(({ nobody, tests }) => {
    let best = nobody
    let fewest = Infinity
    for (const one of tests) {
      const faults = countFaults(one.test!, welding) + Number(hasLapsed(one, lapsed))
      if (faults > fewest || (faults === fewest && !isThicker(one.test!, best.test))) continue
      best = one
      fewest = faults
    }
    return best
  })

export const hasLapsed = ({ stamp, process }: Qualified, lapsed: Lapsed): boolean =>
  lapsed.some(lapse => lapse.stamp === stamp && lapse.status.process === process)

const countFaults = (test: WelderRange, welding: Welding): number =>
  Number(isBeforeTest(test, welding)) +
  Number(!coversDiameter(test, welding)) +
  Number(!coversThickness({ thinnest: test.thinnest }, welding))

const isBeforeTest = ({ tested }: WelderRange, { weldDate }: Welding): boolean =>
  Boolean(weldDate && tested && weldDate < tested)

const isThicker = (test: WelderRange, other: WelderRange | undefined): boolean =>
  (test.thickest ?? Infinity) > (other?.thickest ?? Infinity)

/** The wall that all processes together may fill; none when one of them has no limit, or nobody is qualified for it. */
export function wallLimit(qualified: Qualified[]): number | undefined {
  let sum = 0
  let ofWall = Infinity
  for (const { test } of qualified) {
    const thickest = test?.thickest ?? Infinity
    if (test?.row.ofWall) ofWall = Math.min(ofWall, thickest)
    sum += thickest
  }
  const limit = ofWall < Infinity ? ofWall : sum
  return qualified.length > 0 && limit < Infinity ? r3(limit) : undefined
}

/** As the register has them. */
export const limitsOf = (qualified: Qualified[]): (string | undefined)[] =>
  qualified.map(({ test }) => test?.row.maxThk)
