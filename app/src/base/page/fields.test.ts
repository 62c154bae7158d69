/*
 * Types into date and number fields as a user would and compares what the app then has saved.
 * However a value is written, it must be stored in one form, and a day that is incomplete or out
 * of range must leave the stored one alone.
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
  await page.keyboard.press('Backspace')
  assert.equal(await approved(), '2026-12-30', 'half a day changes nothing')
})

test('days and numbers are typed as people write them', async () => {
  await using app = await openApp()
  const { page } = app
  await app.act('go', { v: 'plan' })
  const day = '[data-input=plan][data-k=approvedDate]'
  const typed = {
    '30.12.2026': '2026-12-30',
    '12/30/2026': '2026-12-30',
    '03/12/2026': '2026-03-12',
    '30122026': '2026-12-30',
    '5,11,26': '2026-11-05',
    '2026-02-03': '2026-02-03',
  }
  // The key made only of digits comes first here, as JavaScript orders such keys; the last is
  // still 2026-02-03, which the check after the loop counts on.
  for (const [text, kept] of Object.entries(typed)) {
    await page.focus(day)
    await page.keyboard.type(text)
    await page.keyboard.press('Tab')
    await app.act('go', { v: 'plan' })
    assert.equal((await app.saved()).projects[0]?.plan?.approvedDate, kept, text)
  }
  await page.focus(day)
  await page.keyboard.type('31.02.2026')
  await page.keyboard.press('Tab')
  // The field's last day is in 2199, so this one is invalid, its input handler doesn't run and the
  // loop's last day stays.
  assert.equal((await app.saved()).projects[0]?.plan?.approvedDate, '2026-02-03', 'a day of the year 3102 is none')

  await app.act('go', { v: 'settings' })
  // Three clicks select the old number, so that typing replaces it.
  await page.click('[data-set=repairAlertPct]', { count: 3 })
  await page.keyboard.type('2,5')
  assert.equal((await app.saved()).projects[0]?.settings.repairAlertPct, 2.5)
})
