/*
 * Sends two joints from the builder to a main window that holds two projects, and checks the
 * questions asked on the way, the counts in the answer and the welds that are stored. The steps
 * build on each other: the first send fills one project, the second the other, then Undo and an
 * inserted joint show how later sends treat numbers already sent.
 */
import assert from 'node:assert/strict'
import test from 'node:test'
import { hears } from '../../../base/desktop/testing/open-app.ts'
import { project as qcProject, weld } from '../../welding/testing/records.ts'
import { openBuilder } from '../testing/open-builder.ts'
import { drawing, joint } from '../testing/weld-map-project.ts'

test('joints go into the weld log that is open, and the user hears when it is another one', async () => {
  // Only the first joint has a number on the drawing, which is why the choice of epcId below asks
  // about one joint.
  const sheet = drawing('ISO-1', [joint('a', { tag: 'FW-1' }), joint('b', { pt: [300, 100] })], {
    analysedAt: '2026-01-01T00:00:00.000Z',
  })
  const other = { ...qcProject(), id: 'other', name: 'Tank farm' }
  // The log starts with W-001 and no sheet, so the first send updates that weld and adds W-002.
  await using builder = await openBuilder({
    project: { drawings: [sheet] },
    data: { projects: [qcProject(), other], currentProjectId: 'p', welds: [weld('W-001', { sheet: '' })] },
  })
  const { page, app } = builder
  // Waits for the toast as well as the text on the tab.
  const answered = async (text: string) => {
    await hears(page, 'Sent to the Tolvex ZOD weld log')
    await page.waitForSelector(`::-p-text(${text})`)
  }
  await page.locator('.tabs ::-p-text(Export)').click()
  await page.waitForSelector('::-p-text(Boiler house)')
  await page.locator('[data-input=number-by]').fill('epcId')
  await page.locator('[data-act=send-joints]').click()
  await page.waitForSelector('.question ::-p-text(1 joint has no weld number on the drawing)')
  await page.keyboard.press('Escape')
  await page.locator('[data-input=number-by]').fill('weldNo')
  await page.locator('[data-act=send-joints]').click()
  await answered('Weld log: 1 added, 1 updated')

  // The builder still shows the first project when this one is opened, hence the question by name.
  await app.page.select('#projectSel', 'other')
  await page.locator('[data-act=send-joints]').click()
  await page.waitForSelector('.question ::-p-text(Tank farm)')
  await page.keyboard.press('Enter')
  await answered('Weld log: 2 added, 0 updated')

  // The weld that was there before keeps its blank wmProject; just the added ones carry the
  // builder's project.
  const { welds } = await app.saved()
  assert.deepEqual(
    welds.map(({ projectId, weldNo, sheet, wmProject }) => [projectId, weldNo, sheet, wmProject]),
    [
      ['p', 'W-001', '1 of 1', undefined],
      ['p', 'W-002', '1 of 1', 'Unit 5'],
      ['other', 'W-001', '1 of 1', 'Unit 5'],
      ['other', 'W-002', '1 of 1', 'Unit 5'],
    ],
  )
  assert.equal((await builder.saved()).lastQmsSend?.to, 'Tank farm')
  // Takes back the whole second send: four welds become two.
  await app.act('undo')
  assert.equal((await app.saved()).welds.length, 2)

  // A joint is added before another that the log knows already.
  await page.locator('[data-act=send-joints]').click()
  await answered('Weld log: 2 added, 0 updated')
  await page.locator('.tabs ::-p-text(Drawings)').click()
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('Insert')
  await page.locator('.tabs ::-p-text(Export)').click()
  await page.locator('[data-act=send-joints]').click()
  // The new joint comes second and moves the next one from W-002 to W-003. Enter keeps the old
  // numbers, so W-002 stays with its joint and the new one gets W-003.
  await page.waitForSelector('.question ::-p-text(W-002 → W-003)')
  await page.keyboard.press('Enter')
  await answered('Weld log: 1 added, 0 updated')
  assert.deepEqual(
    (await builder.saved()).drawings[0]!.joints.map(({ weldNoOverride }) => weldNoOverride),
    [undefined, 'W-003', 'W-002'],
  )
})
