/*
 * Drives the palette in the opened app by keyboard and reads what it lists and where it leads. One
 * app serves all the steps, so the order counts: the drawer opened by the first Enter must still
 * be there after the palette was closed with Escape.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { database, project, weld, welder } from '../../../features/welding/testing/records.ts'
import { openApp } from '../../desktop/testing/open-app.ts'

test('a few letters lead to any screen, action, record or project', async () => {
  const data = {
    ...database({
      welds: [weld('7', { drawing: 'ISO-101' }), weld('1010'), weld('101'), weld('8', { welders: 'D101' })],
      welders: [welder('D101')],
    }),
    projects: [project(), { ...project(), id: 'q', name: 'Line 101' }],
  }
  await using app = await openApp({ data })
  const { page } = app
  const find = async (text: string): Promise<string[]> => {
    // The shortcut toggles, so an open palette would be closed by it instead of starting afresh.
    if (await page.$('#palette')) await page.keyboard.press('Escape')
    await app.press('Control', 'k')
    await page.keyboard.type(text)
    return app.texts('.palette-group, .palette-entry > span')
  }
  // Without a text there are screens and actions, but no records or projects.
  assert.deepEqual((await find('')).slice(0, 3), ['Go to', 'Dashboard', 'Weld log'])
  assert.deepEqual(await find('d10'), ['Welders', 'D101', 'Welds', '7', '1010', '101', '8'])
  // Welds with the text in their number precede 7, found by its drawing, and 8, found by its
  // welder.
  assert.deepEqual(await find('101'), [
    'Welds',
    '1010',
    '101',
    '7',
    '8',
    'Welders',
    'D101',
    'Switch project',
    'Line 101',
  ])
  // From the first entry up wraps to the last, and down wraps back.
  await page.keyboard.press('ArrowUp')
  assert.deepEqual(await app.texts('[aria-selected=true] > span'), ['Line 101'])
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('Enter')
  assert.deepEqual(await app.texts('.drawer h2'), ['Weld 1010'])

  await find('nothing at all')
  assert.deepEqual(await app.texts('#cmdList'), [
    'Nothing matches “nothing at all”. Try a weld number, welder stamp or WPS.',
  ])
  // With no entry to run, Enter leaves the palette open for Escape to close.
  await page.keyboard.press('Enter')
  await page.keyboard.press('Escape')
  assert.deepEqual(await app.texts('.drawer h2'), ['Weld 1010'], 'Escape closes the palette alone')

  // Without the mouse: the next Tab leads into the screen that was opened.
  await find('test packs')
  await page.keyboard.press('Enter')
  await page.keyboard.press('Tab')
  assert.equal(await page.evaluate(() => document.activeElement?.closest('main')?.id), 'main')

  await app.act('go', { v: 'dashboard' })
  await find('add weld')
  await page.keyboard.press('Enter')
  assert.deepEqual([...(await app.texts('#main h1')), ...(await app.texts('.drawer h2'))], ['Weld log', 'New weld'])
})
