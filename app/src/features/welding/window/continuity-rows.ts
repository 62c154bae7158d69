// Where each of a welder's qualifications stands today.
import { daysBetween, today, validDate } from '../../../base/kernel/common/days.ts'
import { db, proj } from '../../../base/kernel/window/database.ts'
import { memoData } from '../../../base/kernel/window/flags.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { procsOf } from '../../../trade/processes.ts'
import { continuityClock, continuityMonths } from '../common/continuity.ts'
import type { QualificationRow, WelderRecord } from '../common/records.ts'
import { isSuspended } from '../common/suspension.ts'

export interface ContinuityRow extends QualificationRow {
  /** Latest use of the process, or the day up to which its continuity was verified. */
  last: string
  due: string
  /** Days until the process must be used again; -1 when lapsed, none without a test date. */
  left?: number
  unknown: boolean
  /** The first recorded use, when the clock had to be started there. */
  assumed: string
  /** Whatever his tests say, he welds nothing now. */
  suspended: boolean
}

export const SOON_DAYS = 30

export function continuityRows(welder: WelderRecord): ContinuityRow[] {
  const clock = memoData('continuity clock', () => continuityClock(db, continuityMonths(proj()), today()))
  return welder.quals.map(qual => {
    const test = newestTest(welder, qual)
    const { lastActivity, lapsedOn, due, unknown, assumed } = clock(welder, test, today())
    return {
      ...qual,
      last: [lastActivity, qual.contDate ?? ''].filter(validDate).sort().at(-1) ?? '',
      due: lapsedOn || due,
      left: unknown ? undefined : lapsedOn ? -1 : daysBetween(today(), due),
      unknown,
      assumed: test === qual ? assumed : '',
      suspended: isSuspended(welder),
    }
  })
}

/** A new test in a process renews all that the welder was qualified for in it (ASME IX, QW-322.2). */
function newestTest({ quals }: WelderRecord, qual: QualificationRow): QualificationRow {
  const [process = ''] = procsOf(qual)
  const tests = quals.filter(other => procsOf(other).includes(process) && validDate(other.qualDate))
  const newest = (one: QualificationRow, other: QualificationRow) => (other.qualDate! > one.qualDate! ? other : one)
  return validDate(qual.qualDate) ? tests.reduce(newest, qual) : qual
}

export function statusTag({ left, suspended }: ContinuityRow): Html {
  if (suspended) return html`<span class="tag bad">suspended</span>`
  if (left === undefined) return html`<span class="tag">no test date</span>`
  if (left < 0) return html`<span class="tag bad">lapsed</span>`
  if (left <= SOON_DAYS) return html`<span class="tag warn">${left} days</span>`
  return html`<span class="tag good">current</span>`
}
