/*
 * Drives the opened app through its plan screen: keys typed into the date field must reach the
 * screen's heading, and a date broken off halfway must leave the saved project as it was.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openApp } from '../desktop/testing/open-app.ts'

test('a day is typed in one go', async () => {
  await using app = await openApp()
  const { page } = app
  await app.act('go', { v: 'plan' })
  await page.type('[data-input=plan][data-k=approvedBy]', 'Ann')
  await page.focus('[data-input=plan][data-k=approvedDate]')
  await page.keyboard.type('2026-12-30')
  await page.keyboard.press('Tab')
  const approved = async () => (await app.saved()).projects[0]?.plan?.approvedDate
  assert.match((await app.texts('.screen-head p')).join(), /approved by Ann on 2026-12-30$/)
  await page.focus('[data-input=plan][data-k=approvedDate]')
  // Takes one part out of the date, so the field no longer holds a whole day.
  await page.keyboard.press('Backspace')
  assert.equal(await approved(), '2026-12-30', 'half a day changes nothing')
})
