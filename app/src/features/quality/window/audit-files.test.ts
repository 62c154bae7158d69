/*
 * Opens the app with a full audit log, adds a signer as the one change that tips it over, and
 * follows the oldest entries into a CSV file. It first waits for the saved log to shrink, because
 * filing runs in the background, and only then reads the folder.
 */
import assert from 'node:assert/strict'
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { openApp } from '../../../base/desktop/testing/open-app.ts'
import { database } from '../../welding/testing/records.ts'
import type { AuditEntry } from '../common/records.ts'
import { addSigner } from '../testing/signer.ts'

// 26,000 entries are still within the limit; the signer makes 26,001. Cutting to 25,000 files
// 1,001 of them, W-0 to W-1000, so the log now begins with W-1001.
test('what the audit trail has no room for is filed with the documents', async () => {
  // Entries lie a minute apart; `Date.UTC` carries minutes beyond 59 into hours and days.
  const entry = (at: number): AuditEntry => ({
    id: `e${at}`,
    at: new Date(Date.UTC(2024, 0, 1, 12, at)).toISOString(),
    ...{ by: 'Ann "QC" Lee', coll: 'welds', recId: '1', label: `W-${at}`, action: 'changed', projectId: 'p' },
    changes: [['visual', '', 'Accept']],
  })
  const auditLog = Array.from({ length: 26_000 }, (_, at) => entry(at))
  await using app = await openApp({ data: { ...database({}), auditLog } })
  await addSigner(app)
  let kept = auditLog
  while (kept.length !== 25_000) kept = (await app.saved()).auditLog
  assert.deepEqual([kept[0]!.label, kept.at(-1)!.label], ['W-1001', 'Ann Lee'])

  const folder = join(app.folder, 'documents/audit-trail')
  const [file = ''] = readdirSync(folder)
  // Either day is accepted, as file names use local time.
  assert.match(file, /-Audit trail 2024-01-0[12] to 2024-01-0[12]\.csv$/)
  const [headings, first, ...others] = readFileSync(join(folder, file), 'utf8').split('\r\n')
  assert.equal(headings, '\uFEFFProject,When,Who,Record,Item,Action,Changes')
  assert.match(first!, /^Boiler house,2024-01-0[12] \d\d:00,"Ann ""QC"" Lee",Weld,W-0,changed,Visual.*: {2}-> Accept$/)
  assert.equal(others.length, 1000)
})
