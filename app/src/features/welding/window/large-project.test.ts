// On a large project, checks and saves pause for whoever types. Nothing may come out of it half done.
import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { openApp } from '../../../base/desktop/testing/open-app.ts'
import { database, welds } from '../testing/records.ts'

const pause = (time: number): Promise<void> => new Promise(resolve => setTimeout(resolve, time))

test('saved states are whole, and flags follow the last change, however often the work is interrupted', async () => {
  const log = welds(5000)
  const last = log.at(-1)!.id
  await using app = await openApp({ data: database({ welds: log }) })
  const { page, folder } = app
  await app.act('open-weld', { id: last })
  // As if keys were pressed all the time: the work pauses after each of its steps.
  await page.evaluate(() => Object.defineProperty(navigator, 'scheduling', { value: { isInputPending: () => true } }))
  const change = async (name: string, text: string) => {
    await page.$eval(
      `#weldForm [name="${name}"]`,
      (field, value) => {
        Object.assign(field, { value })
        // As typing does: a redraw on the way to the button then leaves the text alone.
        field.dispatchEvent(new Event('input', { bubbles: true }))
      },
      text,
    )
    await app.act('save-weld')
  }

  for (const delay of [280, 320, 360]) {
    await change('lineClass', `A${delay}`)
    await pause(delay)
    // This one comes while the one before is being written.
    const wanted = `B${delay}`
    await change('lineClass', wanted)
    for (let saved = ''; saved !== wanted; await pause(20)) {
      // A new line class stands at both ends of the file: in the project's rules, and on the last weld.
      const { projects, welds } = JSON.parse(readFileSync(join(folder, 'qc-data.json'), 'utf8'))
      saved = welds.at(-1).lineClass
      const rules = (projects[0].settings.lineClasses ?? []).map((rule: { lineClass: string }) => rule.lineClass)
      assert.ok(saved === 'B2' || rules.includes(saved), `${saved} is missing in the rules`)
    }
  }

  for (const wps of ['WPS-7', 'WPS-1', 'WPS-8']) await change('wps', wps)
  await page.waitForSelector('.drawer .flag ::-p-text(WPS-8)')
  assert.deepEqual(await app.texts('.drawer .flag ::-p-text(WPS-7)'), [])
  assert.equal((await app.saved()).welds.at(-1)?.wps, 'WPS-8')
})
