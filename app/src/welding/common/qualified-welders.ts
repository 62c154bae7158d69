// Who of a weld's welders is qualified for it. One qualified welder for each process of the WPS is enough,
// as one may make the root and another fill it; and of a welder's tests in a process the one that covers
// the weld is enough.
import type { Day } from '../../kernel/common/records.ts'
import {
  coversDiameter,
  coversFNo,
  coversThickness,
  type WelderRange,
  type WeldSize,
  type WpsRange,
} from './qualified-ranges.ts'
import { r3 } from './typed-values.ts'

export interface Welding extends WeldSize {
  /** Empty while the weld is still planned. */
  weldDate?: Day
  wps: WpsRange
}

export interface TeamMember {
  stamp: string
  /** His tests in a process. */
  testsIn: (process: string) => WelderRange[]
}

/** The qualifications that had lapsed by the day of the weld. */
type Lapsed = { stamp: string; status: { process: string } }[]

/** The welder and the test that cover the weld best in one process; without a test when nobody has one. */
export interface Qualified {
  process: string
  stamp?: string
  test?: WelderRange
  isLapsed?: boolean
}

export function bestQualified(team: TeamMember[], welding: Welding, lapsed: Lapsed = []): Qualified[] {
  return welding.wps.processes.map(process => {
    let best: Qualified = { process }
    let fewest = Infinity
    for (const { stamp, testsIn } of team) {
      const isLapsed = lapsed.some(lapse => lapse.stamp === stamp && lapse.status.process === process)
      for (const test of suiting(testsIn(process), welding.wps)) {
        const faults = countFaults(test, welding) + Number(isLapsed)
        if (faults > fewest || (faults === fewest && !isThicker(test, best.test))) continue
        best = { process, stamp, test, isLapsed }
        fewest = faults
      }
    }
    return best
  })
}

/** A thin test with stainless electrodes says nothing of carbon steel ones, nor they of it. */
function suiting(tests: WelderRange[], wps: WpsRange): WelderRange[] {
  const alike = tests.filter(test => coversFNo(test, wps))
  return alike.length > 0 ? alike : tests
}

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
  const walls = qualified.flatMap(({ test }) => (test?.row.ofWall ? (test.thickest ?? Infinity) : []))
  if (walls.length > 0) return Math.min(...walls)
  let sum = 0
  for (const { test } of qualified) {
    if (test?.thickest === undefined) return undefined
    sum += test.thickest
  }
  return qualified.length > 0 ? r3(sum) : undefined
}
