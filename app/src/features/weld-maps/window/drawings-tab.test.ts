/*
 * Drives the builder's window with one drawn sheet added twice, and follows an edit from the page
 * to what is saved. The first copy is edited, while the second stays untouched and shows that
 * nothing spills over.
 */
import assert from 'node:assert/strict'
import test from 'node:test'
import { hears } from '../../../base/desktop/testing/open-app.ts'
import { drawnSheet } from '../../../papers/isometrics/testing/drawn-sheet.ts'
import { HOUSE_STYLES } from '../../../papers/isometrics/testing/house-styles.ts'
import { openBuilder } from '../testing/open-builder.ts'

const style = HOUSE_STYLES.find(({ name }) => name === 'plain')!

test('joints are found, corrected, undone and saved', async () => {
  const { bytes, joints } = await drawnSheet(style, 2)
  await using builder = await openBuilder({ size: { width: 1400, height: 900 } })
  const { page, app } = builder
  await builder.addIsometrics([bytes, bytes])
  const numbers = () => page.$$eval('.joint-list b', lines => lines.map(line => line.textContent))
  assert.equal((await numbers()).length, joints.length)

  // A number is typed, and another joint pressed before the field is left.
  await page.keyboard.press('ArrowDown')
  await page.locator('#inspector [name=weldNoOverride]').fill('W-100')
  // The click has two things to do: take over the number still in the field, and select the second
  // joint. The redraw in between must not swallow it.
  await page.locator('.markers g:nth-child(2) .joint').click()
  await page.waitForSelector('.joint-list button:nth-of-type(2)[aria-current=true]')
  assert.deepEqual((await numbers()).slice(0, 2), ['W-100', 'W-002'])
  await page.keyboard.press('Delete')
  await hears(page, 'Joint deleted')
  assert.equal((await numbers()).length, joints.length - 1)
  await page.keyboard.down('Control')
  await page.keyboard.press('z')
  await page.keyboard.up('Control')
  await hears(page, 'Undone')
  assert.equal((await numbers()).length, joints.length)

  const [sheet, other] = (await builder.saved()).drawings
  // The undo took back the deletion and no more, so the number typed before it is still there.
  assert.equal(sheet!.joints[0]!.weldNoOverride, 'W-100')
  assert.ok(sheet!.joints.every(({ deleted }) => !deleted))
  assert.equal(other!.joints.length, joints.length)
  assert.deepEqual(app.errors, [])
})
