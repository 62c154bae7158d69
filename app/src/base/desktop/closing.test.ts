/*
 * Drives whole apps through their pages and checks that closing or crashing a window loses no
 * work. Each test opens an app of its own, changes something, and then closes the window or
 * crashes its page. The proof is the data file on disk or what the page shows afterwards.
 */
import assert from 'node:assert/strict'
import { existsSync, mkdirSync, readFileSync, rmdirSync } from 'node:fs'
import { join } from 'node:path'
import test from 'node:test'
import { setTimeout } from 'node:timers/promises'
import { closeWindow, openApp, type TestApp } from './testing/open-app.ts'

/**
 * Returns after pressing Enter without waiting for the save, which the tests rely on to close too
 * early.
 */
async function addProject(app: TestApp, name: string): Promise<void> {
  await app.act('new-project')
  await app.page.locator('#modal [name=name]').fill(name)
  await app.page.keyboard.press('Enter')
}

test('closing the window right after a change writes it first', async () => {
  await using app = await openApp()
  // The quiet moment before a save is never over.
  await app.page.evaluate(() => Object.assign(window, { setTimeout: () => 0 }))
  await addProject(app, 'Unit 5')
  const file = join(app.folder, 'qc-data.json')
  // Shows that nothing was written before the closing, so what is read below comes from
  // `save-now`.
  assert.ok(!existsSync(file))
  // Listens before the closing starts, or the event could pass unheard.
  const closed = new Promise(resolve => app.page.once('close', resolve))
  closeWindow(app.page)
  await closed
  const names = JSON.parse(readFileSync(file, 'utf8')).projects.map((project: { name: string }) => project.name)
  assert.deepEqual(names, ['First project', 'Unit 5'])
})

test('changes that cannot be written bring the window back, and the user decides', async () => {
  await using app = await openApp()
  await addProject(app, 'Unit 5')
  await app.saved()
  // The new file cannot take its place.
  mkdirSync(join(app.folder, 'qc-data.json.tmp'))
  await addProject(app, 'Unit 6')
  closeWindow(app.page)
  await app.page.locator('::-p-text(Keep it open)').click()
  // With the obstacle gone the pending change can be written: the first project, Unit 5 and Unit 6
  // make three.
  rmdirSync(join(app.folder, 'qc-data.json.tmp'))
  assert.equal((await app.saved()).projects.length, 3)
})

test('a window whose page has crashed names the data file and opens again', async () => {
  await using app = await openApp()
  await addProject(app, 'Unit 5')
  await app.saved()
  const driver = await app.page.createCDPSession()
  // Not awaited, since a crashed page may never answer. The loop below waits for the host to load
  // the `stopped` page instead.
  void driver.send('Page.crash').catch(() => {})
  while (!app.page.url().endsWith('stopped')) await setTimeout(20)
  const said = await app.page.waitForSelector('p ::-p-text(qc-data.json)')
  assert.equal(await said?.evaluate(part => part.textContent), join(app.folder, 'qc-data.json'))
  await app.page.locator('a').click()
  await app.page.waitForSelector('#projectSel option ::-p-text(Unit 5)')
  // `splice(0)` takes the expected error out of the list as well as reading it.
  assert.match(app.errors.splice(0).join(), /^renderer gone: /)
})

test('what was typed into a form and not saved brings the window back, too', async () => {
  await using app = await openApp()
  await app.act('go', { v: 'welds' })
  await app.act('add-weld')
  await app.page.keyboard.type('W-7')
  const closed = new Promise(resolve => app.page.once('close', resolve))
  closeWindow(app.page)
  // The typed text is only a draft, so `has-drafts` stops the closing although `save-now`
  // succeeded. Choosing to save then lets it finish.
  await app.page.locator('.question [value=save]').click()
  await closed
  assert.match(readFileSync(join(app.folder, 'qc-data.json'), 'utf8'), /"weldNo": "W-7"/)
})
