/*
 * Adds a project in a running app, closes the window before the delayed save is due, and reads the
 * data file to see that the change arrived.
 */
import assert from 'node:assert/strict'
import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import test from 'node:test'
import { openApp, type TestApp } from './testing/open-app.ts'

async function addProject(app: TestApp, name: string): Promise<void> {
  await app.act('new-project')
  await app.page.locator('#projectName').fill(name)
  await app.page.keyboard.press('Enter')
}

test('closing the window right after a change writes it first', async () => {
  await using app = await openApp()
  await addProject(app, 'Unit 5')
  const file = join(app.folder, 'qc-data.json')
  assert.ok(!existsSync(file), 'the quiet moment before a save is not over yet')
  // Listened for before the closing starts, so that the event cannot be missed.
  const closed = new Promise(resolve => app.page.once('close', resolve))
  // Without runBeforeUnload the page would close at once, and its `beforeunload` would never run.
  await app.page.close({ runBeforeUnload: true })
  await closed
  const names = JSON.parse(readFileSync(file, 'utf8')).projects.map((project: { name: string }) => project.name)
  assert.deepEqual(names, ['First project', 'Unit 5'])
})
