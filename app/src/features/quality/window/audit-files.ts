// The audit trail has its newest entries at hand. Older ones are filed with the documents, as tables that Excel opens:
// an auditor may ask for a record years later.
import { localDay } from '../../../base/kernel/common/days.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { persist } from '../../../base/kernel/window/saving.ts'
import { keepFile } from '../../../base/page/files.ts'
import { csvOf } from '../../../base/reports/common/csv.ts'
import { inOrderOfTime } from '../common/audited.ts'
import type { AuditEntry } from '../common/records.ts'
import { auditRow } from './audit-words.ts'

export const MOST_KEPT = 25_000
/** To cut the log, all data are compared: it is done once in so many entries. */
const SPARE = 1000

let isFiling = false

/** What cannot be filed, as the disk is full or the team's folder away, stays until the next change. */
export async function fileOldest(): Promise<void> {
  if (isFiling || db.auditLog.length <= MOST_KEPT + SPARE) return
  isFiling = true
  try {
    const oldest = inOrderOfTime(db.auditLog).slice(0, -MOST_KEPT)
    await keepFile('audit-trail', new Blob([tableOf(oldest)]), nameOf(oldest))
    const filed = new Set(oldest.map(({ id }) => id))
    db.auditLog = db.auditLog.filter(({ id }) => !filed.has(id))
    persist()
  } catch {
  } finally {
    isFiling = false
  }
}

function nameOf(entries: readonly AuditEntry[]): string {
  const [first, last] = [entries[0]!, entries.at(-1)!].map(({ at }) => localDay(new Date(at)))
  return `Audit trail ${first} to ${last}.csv`
}

/** With a mark in front, without which Excel spoils every letter that English lacks. */
function tableOf(entries: readonly AuditEntry[]): string {
  const projects = new Map(db.projects.map(({ id, name }) => [id, name]))
  const rows = entries.map(entry => ({ Project: projects.get(entry.projectId) ?? '', ...auditRow(entry) }))
  return `\uFEFF${csvOf([Object.keys(rows[0]!), ...rows.map(row => Object.values(row))])}`
}
