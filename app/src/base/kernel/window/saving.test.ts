/*
 * Runs the real app on a temporary folder and checks what saving leaves on the disk and tells the
 * user. The tests disturb the files from outside, by blocking, cutting short, leaving out or
 * overwriting them, and then read the page or the saved data. Waiting goes by conditions, since
 * saves run on timers.
 */
import assert from 'node:assert/strict'
import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmdirSync,
  rmSync,
  writeFileSync,
} from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { test } from 'node:test'
import { setTimeout } from 'node:timers/promises'
import { database, welds } from '../../../features/welding/testing/records.ts'
import { openApp, type TestApp } from '../../desktop/testing/open-app.ts'

/** Ends when it holds, or fails with the test's own time. */
async function until(holds: () => boolean): Promise<void> {
  while (!holds()) await setTimeout(50)
}

test('whoever types without a pause is saved all the same, and a full disk is tried again', async () => {
  await using app = await openApp()
  const file = join(app.folder, 'qc-data.json')
  await app.act('go', { v: 'wps' })
  await app.act('add-wps')
  await app.page.focus('[data-wps="number"]')
  // A letter about every 120 ms never leaves the 250 ms of quiet that a save waits for. Only the
  // 2500 ms limit lets the file appear and ends the loop.
  while (!existsSync(file)) await app.page.keyboard.type('x', { delay: 120 })
  await app.saved()

  // The new file cannot take its place.
  mkdirSync(`${file}.tmp`)
  await app.page.keyboard.type('last')
  await app.page.waitForSelector('#saveState.fail')
  rmdirSync(`${file}.tmp`)
  // Nothing is typed any more, so this relies on the new attempt 5000 ms after the failure.
  await until(() => readFileSync(file, 'utf8').includes('last'))
})

/** The app on a folder with these files, until `use` is done. */
async function startedOn(files: Record<string, string>, use: (app: TestApp) => Promise<void>): Promise<void> {
  const folder = mkdtempSync(join(tmpdir(), 'tolvex-'))
  for (const [name, content] of Object.entries(files)) writeFileSync(join(folder, name), content)
  // The block closes the app at its end, before the folder under it is removed.
  {
    await using app = await openApp({ folder })
    await use(app)
  }
  rmSync(folder, { recursive: true })
}

const sound = JSON.stringify(database({ welds: welds(3) }))

// Without its last 40 characters the JSON no longer parses, while the copy beside it is whole.
test('a damaged data file is named, with the state shown in its place', () =>
  startedOn({ 'qc-data.json': sound.slice(0, -40), 'qc-data.json.bak': sound }, async app => {
    await app.page.waitForSelector('#failures ::-p-text(was damaged. You see the state of)')
    assert.equal((await app.saved()).welds.length, 3)
  }))

test('when the data file is gone, its copy is offered', () =>
  startedOn({ 'qc-data.json.bak': sound }, async app => {
    await app.page.locator('.question ::-p-text(Open the copy)').click()
    assert.equal((await app.saved()).welds.length, 3)
  }))

test('another computer that saves the same data is noticed, and both states stay', () =>
  startedOn({ 'qc-data.json': sound }, async app => {
    const { page, folder } = app
    const file = join(folder, 'qc-data.json')
    // Writes the file behind the app's back, then makes a change, so that the app's own save meets
    // the foreign state and asks.
    const changeBoth = async (others: number) => {
      writeFileSync(file, JSON.stringify(database({ welds: welds(others) })))
      await app.act('add-wps')
      await page.waitForSelector('.question')
    }
    await app.act('go', { v: 'wps' })
    await changeBoth(7)
    await page.click('.question [value=yes]')
    await page.waitForFunction(() => document.querySelectorAll('[data-wps=number]').length === 1)
    assert.equal((await app.saved()).welds.length, 7)

    await changeBoth(9)
    await page.click('.question [value=no]')
    await until(() => JSON.parse(readFileSync(file, 'utf8')).wps.length === 2)
    // After "no" the window's 7 welds stand, not the 9 from outside.
    assert.equal((await app.saved()).welds.length, 7)
    assert.equal(readdirSync(folder).filter(name => /^qc-data-(replaced|other-computer)-/.test(name)).length, 2)
  }))
