/*
 * Opens the app on two projects and one weld, saves another weld by keyboard, then hides the
 * checklist and brings it back. All steps share one page, so their order counts: the reload proves
 * something only after the hiding.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openApp } from '../../../base/desktop/testing/open-app.ts'
import { database, project, weld } from '../../welding/testing/records.ts'

test('the checklist ticks itself off from real projects, and can be hidden', async () => {
  const data = {
    ...database({ welds: [weld('1')], welders: [] }),
    projects: [
      { ...project({ lineClasses: [{ lineClass: 'B2' }] }), name: 'Demo 2' },
      { ...project(), id: 'q', name: 'Demolition of unit 5' },
    ],
  }
  await using app = await openApp({ data })
  const { page } = app
  const done = () => app.texts('.step.done b')
  assert.deepEqual(await done(), ['Practice on the demo project', 'Load your WPSs'])
  await page.select('#projectSel', 'q')
  await app.act('add-weld')
  await page.keyboard.type('W-1')
  await app.act('save-weld')
  assert.deepEqual((await done()).at(-1), 'Import your weld log')

  await page.click('[data-act=gs-hide]')
  assert.equal(await page.$('.checklist'), null)
  await app.saved()
  await page.reload()
  await page.waitForSelector('#projectSel option')
  // Still gone after the reload, so the choice outlives the page's own memory.
  assert.equal(await page.$('.checklist'), null)
  await app.act('go', { v: 'data' })
  // Showing it again also goes to the dashboard, where the heading is looked for next.
  await page.click('[data-act=gs-show]')
  assert.deepEqual(await app.texts('.checklist h2'), ['Getting started'])
})
