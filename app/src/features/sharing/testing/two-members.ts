// For tests: two windows that share their data through one folder.
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { openApp, type TestApp } from '../../../base/desktop/testing/open-app.ts'
import type { Database } from '../../../base/kernel/common/records.ts'

/** Ann shares her data, and Bob joins her. */
export async function twoMembers(
  data: Partial<Database>,
  work: (ann: TestApp, bob: TestApp) => Promise<void>,
): Promise<void> {
  const shared = mkdtempSync(join(tmpdir(), 'tolvex-shared-'))
  try {
    await using ann = await openApp({ data, dialogs: { folder: shared } })
    await ann.act('go', { v: 'sharing' })
    await ann.page.type('#createTeam [name=name]', 'Ann')
    await ann.act('team-create')
    await ann.page.waitForSelector('#main ::-p-text(Recent changes)')
    await using bob = await openApp({ dialogs: { folder: shared } })
    await bob.act('go', { v: 'sharing' })
    await bob.page.type('#joinTeam [name=name]', 'Bob')
    await bob.act('team-join')
    await bob.page.waitForSelector('#main ::-p-text(Boiler house)')
    await work(ann, bob)
  } finally {
    rmSync(shared, { recursive: true, force: true })
  }
}
