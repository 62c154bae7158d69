/*
 * Opens the app on a prepared database and reads the dashboard as a user would see it. One test
 * follows the list of findings through its chips, its batches and the jump to a register; the
 * other moves the page's clock and expects the findings to follow. Each test has its own app,
 * which "await using" closes at the end.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openApp } from '../../../base/desktop/testing/open-app.ts'
import { inDays } from '../../../base/kernel/common/days.ts'
import { database, weld, welds } from '../testing/records.ts'

test('a weld log that is there before the registers gives a line for each that is missing', async () => {
  // Welds 0 and 1 have no WPS, 2 to 399 name 398 different ones and the last 50 share WPS-7. That
  // makes 1 + 398 + 1 = 400 high lines, exactly two batches of 200, so one click on "Show more"
  // must remove the button.
  const wpsOf = (at: number) => (at < 2 ? '' : at < 400 ? `OLD-${at}` : 'WPS-7')
  const log = welds(450).map((weld, at) => ({ ...weld, wps: wpsOf(at), welders: 'D7' }))
  await using app = await openApp({ data: database({ welds: log, welders: [], wps: [] }) })
  const { page } = app
  const lines = () => app.texts('.findings .flag')
  assert.equal((await lines())[0], 'criticalWelderWelder D7 is not in the welder register — 450 welds carry the stamp')
  assert.equal((await lines()).length, 200)
  await page.click('[data-act=sev][data-v=high]')
  assert.equal((await lines())[0], 'highWPS2 welds have no WPS recorded')
  await page.click('[data-act=more-flags]')
  assert.equal((await lines()).at(-1), 'highWPSWPS WPS-7 is not in the WPS register — 50 welds name it')
  assert.equal(await page.$('[data-act=more-flags]'), null)
  await page.click('.findings .flag:last-child')
  assert.deepEqual(await app.texts('#main h1'), ['WPS register'])
})

test('a window that stays open shows the findings of the next day', async () => {
  const ahead = weld('W-1', { weldDate: inDays(2) })
  await using app = await openApp({ data: database({ welds: [ahead] }) })
  await app.page.waitForSelector('.flag ::-p-text(is after today)')
  await app.page.evaluate(() => {
    const threeDaysLater = Date.now() + 3 * 86_400_000
    Object.assign(window, {
      Date: class extends Date {
        /**
         * Only a Date made without an argument moves ahead; one made from a given time stays as it
         * is, so stored days keep their meaning.
         */
        constructor(time: number | string = threeDaysLater) {
          super(time)
        }
      },
    })
    window.dispatchEvent(new Event('focus'))
  })
  await app.page.waitForFunction(() => !document.querySelector('.findings')?.textContent?.includes('is after today'))
})
