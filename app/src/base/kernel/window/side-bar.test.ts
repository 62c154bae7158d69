/*
 * Drives the app in a browser page: each test clicks in the window, then reads the side bar or the
 * theme back from the page. Both reload on the way, so what they compare afterwards has to come
 * from what the app remembered.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openApp, type TestApp } from '../../desktop/testing/open-app.ts'

async function restart({ page }: TestApp): Promise<void> {
  await page.reload()
  // A redraw fills in the project options, so once one exists the first screen has been drawn.
  await page.waitForSelector('#projectSel option')
}

test('pins and folded sections stay, but never hide the screen shown', async () => {
  await using app = await openApp()
  const { page } = app
  const listed = () => app.texts('#nav button:not(.nav-pin)')
  const all = await listed()
  await page.click('.nav-row [data-v=lots]', { button: 'right' })
  assert.equal(await app.said(), 'Pinned to the top of the sidebar')
  await page.click('[data-act=nav-fold]')
  await restart(app)
  const others = all.slice(all.indexOf('Field QC'))
  assert.deepEqual(await listed(), ['Dashboard', 'NDE lots', 'Welding QC', ...others])
  // The screen belongs to the folded section: opening it unfolds that section, and its button then
  // stands there twice, as a pin and in its own place.
  await page.click('#nav [data-v=lots]')
  assert.deepEqual(await listed(), ['Dashboard', 'NDE lots', ...all.slice(1)])
  assert.equal((await page.$$('[aria-current=page]')).length, 2)
  await page.click('.nav-pin[aria-pressed=true]')
  assert.deepEqual([await listed(), await app.texts('#main h1')], [all, ['NDE lots']])
})

test('the theme follows the computer until the user picks one', async () => {
  await using app = await openApp({ dark: true })
  const { page } = app
  const theme = () => page.evaluate(() => document.documentElement.dataset.theme)
  const computer = async (value: string) => {
    await page.emulateMediaFeatures([{ name: 'prefers-color-scheme', value }])
    // The page is told before it is drawn the next time.
    await page.evaluate(() => new Promise(drawn => requestAnimationFrame(() => requestAnimationFrame(drawn))))
  }
  assert.equal(await theme(), 'dark')
  await computer('light')
  assert.equal(await theme(), 'light')
  await page.click('#themeBtn')
  // Ends on light, the opposite of the pick, so a theme that still followed the computer would
  // fail.
  await computer('dark')
  await computer('light')
  await restart(app)
  assert.equal(await theme(), 'dark')
})
