// A test pack is what is pressurised at once: its drawings, the test, and how far it has come. The punch list holds
// what was found missing or wrong on the way. Numbers typed into forms stay text.
import type { Day } from '../../../base/kernel/common/records.ts'
import type { PressureTest } from '../../../trade/test-pressures.ts'

export interface TestPackRecords {
  testPacks: TestPackRecord[]
  punch: PunchRecord[]
}

export const PACK_STATUS = ['Planned', 'Ready', 'Released', 'Tested', 'Accepted', 'Failed'] as const

export interface TestPackRecord extends PressureTest {
  id: string
  projectId: string
  number: string
  system?: string
  /** With the limits of the test. */
  description?: string
  /** Parted by commas, semicolons or line breaks; the welds on them belong to the pack… */
  drawings?: string
  /** …but for these, taken out by hand. Absent while it would be empty: a signature covers it. */
  excludeWelds?: string[]
  medium?: string
  /** PWHT has to be recorded on every weld before the test. */
  pwht?: 'No' | 'Yes'
  /** Gauges and recorders by their number in the equipment register, parted like the drawings. */
  gauges?: string
  planned?: Day
  walkdown?: 'Required' | 'Not required'
  status?: (typeof PACK_STATUS)[number]

  testDate?: Day
  /** Held, in psig. */
  testPressure?: string
  /** Minutes that it was held. */
  holdMin?: string
  result?: '' | 'Pass' | 'Fail'
  witness?: string
  clientRep?: string
  notes?: string
  /** After which welds of the pack were repaired, oldest first. Older ones lack their gauges. */
  earlierTests?: (TestResult & Pick<TestPackRecord, 'gauges'>)[]

  /** By the key of the readiness check. */
  waivers?: Record<string, PackWaiver>
  /** Each step has the id of its signature, or "manual" where the project asks for none. */
  walkdownSig?: string
  walkdownDate?: Day
  walkdownBy?: string
  releasedSig?: string
  releasedDate?: Day
  releasedBy?: string
  acceptedSig?: string
  acceptedDate?: Day
  sigIds?: string[]
}

export const isAt = ({ status }: Pick<TestPackRecord, 'status'>, ...stages: (typeof PACK_STATUS)[number][]): boolean =>
  stages.some(stage => stage === status)

/** What is recorded of one test. */
export const TEST_RESULT = ['testDate', 'testPressure', 'holdMin', 'result', 'witness', 'clientRep'] as const

export type TestResult = Pick<TestPackRecord, (typeof TEST_RESULT)[number]>

/** A failed test ends the release: what was repaired is checked and released again. */
export const NOT_RELEASED = { releasedSig: undefined, releasedDate: undefined, releasedBy: undefined } as const

export interface PackWaiver {
  reason: string
  by: string
  date: Day
  sigId?: string
  /** What was open then: it covers nothing that came later. */
  covers?: string[]
}

export const PUNCH_CATEGORIES = ['A', 'B', 'C'] as const

export interface PunchRecord {
  id: string
  projectId: string
  number: string
  /** Cleared before the pressure test, before handover, or after it. */
  category?: (typeof PUNCH_CATEGORIES)[number]
  /** The test pack that it belongs to. */
  packId?: string
  description?: string
  /** Drawing or place. */
  location?: string
  discipline?: string
  raisedBy?: string
  raised?: Day
  due?: Day
  /** The company or person who has to act. */
  actionBy?: string
  status?: 'Open' | 'Closed'
  closedBy?: string
  closed?: Day
  /** How many there are; the field app counts them. */
  photos?: number
  /** Where it has no pack to tell it. */
  system?: string
  sigIds?: string[]
}

export const isOpenPunch = ({ status }: PunchRecord): boolean => status !== 'Closed'
