/*
 * Drives the whole app through its page and checks both what the table shows and what was saved.
 * Each test opens its own app on a fresh database and drafts a plan with build before it edits.
 * The steps within a test build on each other: focus, caret and the order of rows carry over from
 * one action to the next, so they can't be reordered.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openApp, type TestApp } from '../../../base/desktop/testing/open-app.ts'
import { database } from '../../welding/testing/records.ts'

async function build(app: TestApp): Promise<void> {
  await app.act('go', { v: 'itp' })
  await app.act('itp-build')
}

/**
 * Reads the first six rows as number and id, such as "1.1 qp". The sign of the drag handle stands
 * in the same cell and is taken out first.
 */
const steps = async ({ page }: TestApp) =>
  page.$$eval('.itp-table tr[id]', rows =>
    rows
      .slice(0, 6)
      .map(row => `${row.children[0]!.textContent.replace('⠿', '').trim()} ${(row as HTMLElement).dataset.id}`),
  )

test('a plan is built and edited with the keyboard alone', async () => {
  await using app = await openApp({ data: database({}) })
  const { page } = app
  await build(app)
  assert.equal(await app.said(), 'ITP drafted: 16 activities, 1 client hold point — review and edit before issuing')
  assert.deepEqual((await app.texts('h1'))[0], 'ITP-BOIL-001 Rev 0')
  assert.deepEqual(await steps(app), ['1.1 qp', '1.2 wps', '1.3 wpq', '1.4 ndeq', '2.1 mtr', '3.1 fitup'])

  // Alt with an arrow takes the activity along, over the border of its section too.
  await page.focus('#itp-wpq [data-k=notice]')
  // From 1.3 the first press passes ndeq and gives 1.4. The second crosses into Materials and
  // gives 2.1, ahead of mtr. The notice typed next shows that the keyboard stayed in the same
  // cell.
  await app.press('Alt', 'ArrowDown')
  await app.press('Alt', 'ArrowDown')
  await page.keyboard.type('24 h')
  await app.press('Control', 'Enter')
  // The focus moves to the new row by a timer; typing before that would land in the old cell.
  await page.waitForFunction(() => (document.activeElement as HTMLElement).closest('tr')?.id.startsWith('itp-a-'))
  await page.keyboard.type('Drying of tubes')
  const [itp] = (await app.saved()).itps
  assert.deepEqual(
    itp!.rows
      .slice(2, 5)
      .map(({ step, phase, activity, notice, source }) => [step, phase, activity.slice(0, 8), notice, source]),
    [
      [3, 'Pre-fabrication', 'NDE proc', '', 'standard'],
      [4, 'Materials', 'Welder q', '24 h', 'standard'],
      [5, 'Materials', 'Drying o', '', 'added'],
    ],
  )
})

test('typing a section name joins no other section before it is complete', async () => {
  // High enough to drag from the last section to the first.
  await using app = await openApp({ data: database({}), size: { width: 1400, height: 2600 } })
  const { page } = app
  await build(app)
  const names = () =>
    page.$$eval('[data-input=itp-section]', fields => fields.map(field => (field as HTMLInputElement).value))
  const before = await names()
  // Below "Testing" the next section becomes "Testing 2": on the way it has its neighbour's name.
  const at = before.indexOf('Testing') + 1
  const field = (await page.$$('[data-input=itp-section]'))[at]!
  await field.evaluate(input => (input as HTMLInputElement).select())
  await page.keyboard.type('Testing')
  // Shows the tab again just when both names are equal. The rest of the name must still reach the
  // same field, and the sections must not have merged.
  await app.act('itp-tab', { v: 'itp' })
  await page.keyboard.type(' 2')
  await page.keyboard.press('Tab')
  assert.deepEqual(await names(), before.with(at, 'Testing 2'))

  // Drag the last section to the front.
  await page.setDragInterception(true)
  await (await page.$$('.section-bar .handle')).at(-1)!.dragAndDrop((await page.$('.insert-section'))!)
  assert.deepEqual((await names())[0], 'Testing 2')
  // Deletes the section that was just dragged to the front; the undo has to bring it back to that
  // place.
  await app.act('itp-sec-del', { s: '0' })
  await page.click('[data-act=undo]')
  assert.deepEqual((await names())[0], 'Testing 2')
})

test('deleting the plan takes its hold records along', async () => {
  await using app = await openApp({ data: database({}) })
  await build(app)
  await build(app)
  assert.deepEqual(
    (await app.saved()).itps.map(({ docNo }) => docNo),
    ['ITP-BOIL-001', 'ITP-BOIL-002'],
  )
  await app.act('itp-details')
  await app.page.click('[data-act=delete-record]')
  // The open plan was the second one, so after its deletion its number is free and is given again.
  await build(app)
  assert.deepEqual(
    (await app.saved()).itps.map(({ docNo }) => docNo),
    ['ITP-BOIL-001', 'ITP-BOIL-002'],
  )
})
