/*
 * Drives the joint screens in a real page, from adding a batch to a test pack that no longer waits
 * for it. The steps build on each other: three joints are added, the second is tightened with an
 * expired tool and then tightened anew, and at the end all are verified. After the main steps the
 * readiness of the pack is read again, to see which joints still hold it up.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openApp, type TestApp } from '../../../base/desktop/testing/open-app.ts'
import { instrument } from '../../instruments/testing/records.ts'
import { database, weld } from '../../welding/testing/records.ts'

/**
 * Saving goes on after the click, so the test waits for the dialog to close before it reads the
 * result.
 */
const closed = ({ page }: TestApp) => page.waitForFunction(() => !document.querySelector('#modal[open]'))

test('joints are added by a range, tightened with a tool in calibration, and hold up their test pack until then', async () => {
  // The calibration ends on 2026-04-30, one day before the first tightening entered below.
  const data = {
    ...database({ welds: [weld(1)] }),
    testPacks: [{ id: 'tp', projectId: 'p', number: 'TP-001', drawings: 'ISO-1' }],
    equipment: [instrument('TW-1', { calDue: '2026-04-30' })],
  }
  await using app = await openApp({ data })
  const { page } = app
  await app.act('go', { v: 'joints' })
  await page.click('[data-act=joint-bulk]')
  await page.type('[name=tags]', 'FJ-1..FJ-99999999')
  await page.select('[name=packId]', 'tp')
  await page.type('[name=boltDia]', '3/4')
  await page.click('[data-act=save-fields]')
  assert.deepEqual(await app.texts('#modal .field-error'), ['That range is too long'])
  // The end of the range may leave out the prefix.
  await page.locator('[name=tags]').fill('FJ-001..003')
  await page.click('[data-act=save-fields]')
  await closed(app)
  assert.equal(await app.said(), '3 joints added Undo')
  // With K 0.17, a 0.75 in bolt, 50,000 psi and a stress area of about 0.3345 in², the torque is
  // 0.17 × 0.75 × 16,725 ÷ 12, or about 178.
  assert.match((await app.texts('#joints-register tbody tr')).join(), /FJ-003.*178 ft·lb/)

  // Gives the line on flange joints only while it is marked bad, and undefined once nothing is
  // open.
  const open = async () => {
    await app.act('tp-open', { id: 'tp' })
    const found = await app.texts('.check-line:has(.bad)')
    return found.find(text => text.includes('Flange joints'))
  }
  assert.match((await open()) ?? '', /3 not tightened: FJ-001, FJ-002, FJ-003/)
  // One click leads to the record.
  await page.click('.check-line ::-p-text(FJ-002)')
  await page.select('#recordForm [name=status]', 'Tightened')
  await page.type('#recordForm [name=tool]', 'TW-1')
  await page.locator('#recordForm [name=date]').fill('2026-05-01')
  await page.click('[data-act=save-record]')
  assert.deepEqual(await app.texts('.question p'), ['TW-1 calibration expired 2026-04-30. Save anyway?'])
  await page.click('.question [value=yes]')
  await closed(app)
  assert.match((await open()) ?? '', /2 not tightened: FJ-001, FJ-003/)

  // After a leak it is tightened anew, with another tool.
  await app.act('joints-edit', { id: (await app.saved()).joints[1]!.id })
  await page.locator('#recordForm [name=date]').fill('2026-05-20')
  await page.locator('#recordForm [name=tool]').fill('TW-2')
  await page.click('[data-act=save-record]')
  await page.waitForSelector('.question')
  // Leaving the question unanswered must save nothing and put the error on the date; saving again
  // asks again.
  await page.keyboard.press('Escape')
  assert.deepEqual(await app.texts('#modal .field-error'), ['Tightened on 2026-05-01, too?'])
  await page.click('[data-act=save-record]')
  await page.click('.question [value=again]')
  await closed(app)
  const { date, tool, earlierTightenings } = (await app.saved()).joints[1]!
  assert.deepEqual([date, tool], ['2026-05-20', 'TW-2'])
  // The torque was never typed, yet the earlier record holds it as worked out.
  assert.deepEqual(
    earlierTightenings!.map(one => [one.date, one.tool, one.torque]),
    [['2026-05-01', 'TW-1', '178']],
  )

  await app.act('go', { v: 'joints' })
  // First without any ticks, which must change nothing.
  await app.act('joint-status', { v: 'Verified' })
  assert.equal(await app.said(), 'Tick joints first')
  await page.click('[data-act=joints-tick-all]')
  await page.click('[data-act=joint-status][data-v=Verified]')
  const { joints } = await app.saved()
  assert.deepEqual(new Set(joints.map(({ status }) => status)), new Set(['Verified']))
  assert.equal(await open(), undefined)
})
