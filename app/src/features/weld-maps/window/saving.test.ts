/*
 * Runs the builder with one sheet of two joints and compares the project file on the disk with
 * what was done in the window. The first test covers the save after a confirmation and the one
 * that closing forces; the second makes saving fail, then lets it recover.
 */
import assert from 'node:assert/strict'
import { mkdirSync, readdirSync, readFileSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import test from 'node:test'
import { closeWindow, hears } from '../../../base/desktop/testing/open-app.ts'
import type { WeldMapProject } from '../common/records.ts'
import { openBuilder } from '../testing/open-builder.ts'
import { drawing, joint } from '../testing/weld-map-project.ts'

/**
 * A size that is not sure gives the confirmation something to act on.
 */
const unsure = joint('a', { sizeSure: false, sizeNote: 'at a reducer' })
const oneSheet = { drawings: [drawing('ISO-1', [unsure, joint('b')], { analysedAt: '2026-01-01T00:00:00.000Z' })] }

test('a confirmed joint is on the disk, however the window ends', async () => {
  await using builder = await openBuilder({ project: oneSheet })
  const { page, app, folder } = builder
  // Reads the file anew at each call, from the first folder in the builder's folder.
  const stored = (): WeldMapProject =>
    JSON.parse(readFileSync(join(folder, readdirSync(folder)[0]!, 'project.json'), 'utf8'))
  await page.keyboard.press('n')
  await page.keyboard.press('c')
  await page.waitForSelector('#saveState ::-p-text(Saved)')
  assert.equal(stored().drawings[0]!.joints[0]!.sizeConfirmed, true)

  // No wait follows the typing, so closing has to take the entry from its field and save it.
  await page.keyboard.press('ArrowDown')
  await page.locator('#inspector [name=spool]').fill('SP-9')
  // Listens before the window is told to close, or the event could be missed.
  const closed = new Promise(resolve => page.once('close', resolve))
  closeWindow(page)
  await closed
  assert.equal(stored().drawings[0]!.joints[1]!.spool, 'SP-9')
  assert.deepEqual(app.errors, [])
})

test('a project that cannot be saved stays open until its folder is back', async () => {
  await using builder = await openBuilder({ project: oneSheet })
  const { page, folder } = builder
  // A folder under this name makes the save fail.
  const inTheWay = join(folder, readdirSync(folder)[0]!, 'project.json.tmp')
  mkdirSync(inTheWay)
  await page.keyboard.press('n')
  await page.keyboard.press('c')
  await page.waitForSelector('#failures ::-p-text(Could not save)')
  await page.locator('[data-act=home]').click()
  await hears(page, 'stays open')
  await page.waitForSelector('#crumbs ::-p-text(Unit 5)')
  // Nothing is pressed after this: the repeated attempt has to save by itself.
  rmSync(inTheWay, { recursive: true })
  await page.waitForSelector('#saveState ::-p-text(Saved)')
  await page.locator('[data-act=home]').click()
  await page.waitForSelector('.home ::-p-text(2 joints)')
})
