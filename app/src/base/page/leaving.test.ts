/*
 * Opens weld 1 in the running app, types into its notes and tries to leave in six ways, answering
 * the question that comes up. Each way is taken twice: "stay" must bring the form back with its
 * text, then "save" must store it. After the loop, an emptied weld number shows that a refused
 * save keeps the user on the screen, and that "drop" leaves without storing.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { database, weld } from '../../features/welding/testing/records.ts'
import { openApp } from '../desktop/testing/open-app.ts'

test('whatever the way out, typed changes are saved, dropped or kept in the form, as the user says', async () => {
  const data = { ...database({ welds: [weld('1'), weld('2')] }) }
  data.projects.push({ ...data.projects[0]!, id: 'q', name: 'North Yard' })
  await using app = await openApp({ data })
  const { page } = app
  const notes = async () => (await app.saved()).welds[0]!.notes
  const ways: [way: string, leave: () => Promise<unknown>][] = [
    ['Escape', () => page.keyboard.press('Escape')],
    ['Close', () => app.act('close')],
    ['another weld', () => app.act('open-weld', { id: '2' })],
    ['a new weld', () => app.act('add-weld')],
    ['another screen', () => app.act('go', { v: 'wps' })],
    ['another project', () => page.select('#projectSel', 'q')],
  ]
  for (const [way, leave] of ways) {
    // The way before may have ended in another project or on another screen, so each round walks
    // back to weld 1.
    await page.select('#projectSel', 'p')
    await app.act('go', { v: 'welds' })
    await app.act('open-weld', { id: '1' })
    // With the old notes selected, typing replaces them: in the second round "Close" takes the
    // place of the saved "Escape", so each round has a change to ask about.
    await page.$eval('#weldForm [name=notes]', field => (field as HTMLTextAreaElement).select())
    await page.keyboard.type(way)
    await leave()
    await page.click('.question [value=stay]')
    assert.deepEqual(await app.texts('.drawer:not([hidden]) h2'), ['Weld 1'], `${way}: back in the form`)
    assert.equal(await page.evaluate(() => (document.activeElement as HTMLTextAreaElement).value), way)
    await leave()
    await page.click('.question [value=save]')
    // A drawer that closed passes as well as one that now shows another weld, since a missing
    // heading gives undefined.
    await page.waitForFunction(
      () => !document.querySelector('.drawer:not([hidden]) h2')?.textContent?.includes('Weld 1'),
    )
    assert.equal(await notes(), way)
  }

  await page.select('#projectSel', 'p')
  await app.act('go', { v: 'welds' })
  await app.act('open-weld', { id: '1' })
  await page.click('.form-section summary')
  await page.$eval('#weldForm [name=weldNo]', field => (field as HTMLInputElement).select())
  await page.keyboard.press('Backspace')
  await app.act('go', { v: 'wps' })
  await page.click('.question [value=save]')
  await page.waitForFunction(() => !document.querySelector('.question'))
  assert.deepEqual(await app.texts('#main h1'), ['Weld log'], 'what cannot be saved is not left')
  await app.act('go', { v: 'wps' })
  await page.click('.question [value=drop]')
  assert.deepEqual(await app.texts('#main h1'), ['WPS register'])
  assert.equal((await app.saved()).welds[0]!.weldNo, '1')
})
