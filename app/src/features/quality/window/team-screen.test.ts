/*
 * Checks in the running app that a team member's last day can be set, and that a day before the
 * first one is questioned.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openApp } from '../../../base/desktop/testing/open-app.ts'
import { database, project } from '../../welding/testing/records.ts'

test('somebody who leaves the project gets his last day', async () => {
  const lee = { id: 's1', name: 'Ann Lee', role: 'QC Inspector', company: '', email: '', phone: '', certs: [] }
  // Stored without an id on purpose; saving the edit adds one, equal to the staffId, as the last
  // assertion expects.
  const team = [{ staffId: 's1', role: 'NDE Technician', from: '2026-01-05', to: '' }]
  await using app = await openApp({ data: { ...database({}), projects: [{ ...project(), team }], staff: [lee] } })
  const { page } = app
  await app.act('go', { v: 'team' })
  await page.click('[data-act=team-edit]')
  await page.locator('[name=to]').fill('2025-05-29')
  await page.click('[data-act=save-fields]')
  assert.deepEqual(await app.texts('.question p'), ['The last day stands before the first. Save anyway?'])
  // Answering no saves nothing and leaves the dialog open, so the date can be corrected in place.
  await page.click('.question [value=no]')
  await page.locator('[name=to]').fill('2026-05-29')
  await page.click('[data-act=save-fields]')
  await page.waitForFunction(() => !document.querySelector('#modal[open]'))
  assert.deepEqual((await app.saved()).projects[0]!.team, [{ ...team[0], id: 's1', to: '2026-05-29' }])
})
