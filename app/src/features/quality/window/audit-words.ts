// An entry of the audit trail in words.
import { localTime } from '../../../base/kernel/common/days.ts'
import { remember } from '../../../base/kernel/common/remember.ts'
import { EXT, type ListKey } from '../../../base/kernel/window/registry.ts'
import { AUDIT_COLLS } from '../common/audited.ts'
import { INSIDE } from '../common/field-changes.ts'
import { capital, fieldInWords } from '../common/field-names.ts'
import type { AuditEntry } from '../common/records.ts'

/** "Settings · line classes · B2 · percent", and what a form shows as its form calls it. */
export const placeInWords = remember((coll: string) =>
  remember((place: string) => {
    const [field = '', ...inside] = place.split(INSIDE)
    const label = EXT.lists[coll as ListKey]?.labels?.().find(({ k }) => k === field)?.label
    // What a form explains in brackets is for whoever fills it in.
    return [label?.replace(/ \([^)]{12,}\)$/, '') ?? capital(fieldInWords(field)), ...inside.map(fieldInWords)].join(
      INSIDE,
    )
  }),
)

export const kindOf = ({ coll }: AuditEntry): string => (coll === '*' ? 'Several' : (AUDIT_COLLS[coll]?.name ?? coll))

/** As a row of a workbook or table. */
export const auditRow = (entry: AuditEntry) => ({
  When: localTime(entry.at),
  Who: entry.by,
  Record: kindOf(entry),
  Item: entry.label,
  Action: entry.action,
  Changes: (entry.changes ?? [])
    .map(([place, before, after]) => `${placeInWords(entry.coll)(place)}: ${before} -> ${after}`)
    .join('; '),
})
