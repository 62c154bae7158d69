/*
 * Drives a running app with mouse and keyboard to check how clicks become actions: failures are
 * shown and logged, a double click acts on nothing that its first click brought up, and selecting
 * text opens no row. Each test has its own app, which `await using` disposes of at the end.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { setTimeout } from 'node:timers/promises'
import { database, weld } from '../../features/welding/testing/records.ts'
import { openApp } from '../desktop/testing/open-app.ts'

test('an action that fails says so, and is logged', async () => {
  await using app = await openApp()
  app.shown.push = () => {
    throw new Error('No file manager is there.')
  }
  await app.act('reveal')
  await app.hears('That did not work: No file manager is there.')
  // The support log hears of it a moment later.
  while (app.errors.length === 0) await setTimeout(20)
  assert.match(app.errors.splice(0).join(), /No file manager is there/)
})

test('who double-clicks types into what the first click opened', async () => {
  await using app = await openApp()
  const { page } = app
  await app.act('go', { v: 'welders' })
  // The second press falls in another layer than the first, the dialog, so its default is
  // prevented and the new field keeps the keyboard.
  await page.click('.nothing-yet [data-act=add-welder]', { count: 2 })
  await page.keyboard.type('D7')
  assert.equal(await page.$eval('#modal [name=stamp]', field => (field as HTMLInputElement).value), 'D7')
})

test('a double click that asks a question does not answer it', async () => {
  await using app = await openApp()
  await app.act('go', { v: 'templates' })
  await app.page.click('[data-act=ind-apply]', { count: 2 })
  // The question ignored the second click, so its button is still there to be pressed.
  await app.page.click('.question [value=yes]')
  assert.match((await app.said()) ?? '', /^Template applied/)
})

test('a double click removes one row, not the next one as well', async () => {
  await using app = await openApp()
  await app.act('go', { v: 'plan' })
  const roles = () => app.page.$$eval('[data-input=role-req][data-k=role]', found => found.length)
  const before = await roles()
  await app.page.click('[data-act=rr-del]', { count: 2 })
  // From three rows two must remain, even with the next row's button now under the mouse.
  assert.equal(await roles(), before - 1)
})

test('a text can be selected in a row, which a click opens', async () => {
  await using app = await openApp({ data: database({ welds: [weld('W-1', { drawing: 'LOM-ISO-001' })] }) })
  const { page } = app
  await app.act('go', { v: 'welds' })
  const { x, y, width } = (await (await page.waitForSelector('tbody .c-dwg'))!.boundingBox())!
  await page.mouse.move(x + 6, y + 12)
  await page.mouse.down()
  await page.mouse.move(x + width - 6, y + 12)
  await page.mouse.up()
  assert.match(await page.evaluate(() => String(getSelection())), /ISO/)
  // The drag ends in a click as well, but the selection has changed since the mouse went down, so
  // the row stays shut.
  assert.equal(await page.$('#weldForm'), null)
  await page.click('tbody .c-dwg')
  await page.waitForSelector('#weldForm')
})
