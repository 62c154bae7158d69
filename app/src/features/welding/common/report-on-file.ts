// A report is often about several welds. Whoever types its number gets the copy and the day that others have from it.
import { filled } from '../../../base/kernel/common/filled.ts'
import { nameKey } from '../../../base/kernel/common/text.ts'
import type { WeldRecord } from './records.ts'

/** `typed` are the changed fields alone: a day among them holds. */
export function reportOnFile(
  weld: WeldRecord,
  typed: Partial<WeldRecord>,
  welds: readonly WeldRecord[],
): Partial<WeldRecord> {
  const number = nameKey(typed.ndeReport)
  const method = typed.ndeMethod ?? weld.ndeMethod
  const other = welds.find(
    one => one !== weld && one.ndeDoc && number && one.ndeMethod === method && nameKey(one.ndeReport) === number,
  )
  if (!other) return {}
  const { ndeDoc, ndeDocName, ndeTech, ndeRevision, ndeDate } = other
  return filled({ ndeDoc, ndeDocName, ndeTech, ndeRevision, ndeDate: typed.ndeDate ?? ndeDate })
}
