/*
 * Runs the real page with 30,000 welds and edits their line class twice: the first edit is
 * cancelled midway and must leave the saved data untouched, the second goes through and is then
 * undone. The browser's scheduling answer is replaced to steer how often the work pauses.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openApp } from '../../../base/desktop/testing/open-app.ts'
import { database, welds } from '../testing/records.ts'

test('a whole log is edited in one step, which can be cancelled and taken back', async () => {
  // More than a function can take as its arguments.
  const log = welds(30_000).map(weld => ({ ...weld, lineClass: 'A1' }))
  await using app = await openApp({ data: database({ welds: log }, { lineClasses: [{ lineClass: 'A1' }] }) })
  const { page } = app
  // Reads the saved data, not the screen. One value left in the set proves that no weld differs
  // from the rest.
  const lineClasses = async () => [...new Set((await app.saved()).welds.map(({ lineClass }) => lineClass))]
  const edit = async (lineClass: string) => {
    // A click on a ticked box would clear the selection, so it is clicked only when unticked.
    if (!(await page.$eval('#pickAll', box => (box as HTMLInputElement).checked))) await page.click('#pickAll')
    await app.act('sel-edit')
    await page.locator('#bulkForm [name=lineClass]').fill(lineClass)
    await app.act('bulk-go')
  }
  await app.act('go', { v: 'welds' })
  // As on a computer that takes a while for each step.
  await page.evaluate(() => {
    const isInputPending = () => {
      for (const end = performance.now() + 5; performance.now() < end; );
      return true
    }
    // Configurable, because the second half of the test defines the property again.
    Object.defineProperty(navigator, 'scheduling', { value: { isInputPending }, configurable: true })
    const cancel = document.getElementById('cancelWork')!
    // Once: on a busy machine the others take so long that they can be cancelled, too.
    new MutationObserver((_, watching) => {
      // Attribute changes while the button is still hidden do not count; the first one that shows
      // it leads to the click.
      if (cancel.hidden) return
      watching.disconnect()
      cancel.click()
    }).observe(cancel, { attributes: true })
  })
  await edit('B2')
  await app.hears('Cancelled: nothing was changed')
  assert.deepEqual(await lineClasses(), ['A1'])

  await page.evaluate(() =>
    Object.defineProperty(navigator, 'scheduling', { value: { isInputPending: () => false }, configurable: true }),
  )
  await edit('B2')
  await app.hears('30,000 welds updated')
  assert.deepEqual(await lineClasses(), ['B2'])
  assert.equal((await app.saved()).auditLog.at(-1)?.label, '30,000 welds changed, 1 project changed')
  await app.act('undo')
  await app.hears('Restored')
  assert.deepEqual(await lineClasses(), ['A1'])
})
