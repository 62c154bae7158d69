// A WPS is revised while projects go on: each weld is held against the revision that it was made to.
import { today } from '../../../base/kernel/common/days.ts'
import { isEarlier } from '../../../base/kernel/common/revisions.ts'
import type { WeldRecord, WpsRecord, WpsRevision } from './records.ts'
import { revisionOf, withRevision } from './registers.ts'

/** What a WPS remembers when its next revision takes its place. */
export function replacedBy(
  { earlier = [], id: _, ...before }: WpsRecord,
  revision: string | undefined,
  until = today(),
): Pick<WpsRecord, 'earlier'> {
  return isEarlier(before.revision, revision) ? { earlier: [...earlier, { ...before, until }] } : {}
}

/** The revision that the weld names, or that was in force on its day. */
export function revisionFor(wps: WpsRecord, weld: Pick<WeldRecord, 'wps' | 'weldDate'>): WpsRevision {
  const { earlier } = wps
  if (!earlier) return wps
  const { revision } = withRevision(weld.wps)
  if (revision) return earlier.find(one => revisionOf(one) === revision) ?? wps
  return earlier.find(({ until }) => weld.weldDate && weld.weldDate < until) ?? wps
}
