/*
 * Drives the equipment register through the real window and then checks both what is shown and
 * what was saved. The first test goes from an expired instrument through a bad calibration to an
 * NCR and on to a weld. The second adds and edits instruments and watches how register dates and
 * history move together. The last has two members calibrate the same instrument at once. Each step
 * waits for the window it needs, since dialogs follow one another.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openApp, type TestApp } from '../../../base/desktop/testing/open-app.ts'
import { addDays, today } from '../../../base/kernel/common/days.ts'
import { twoMembers } from '../../sharing/testing/two-members.ts'
import { database, exam, weld } from '../../welding/testing/records.ts'
import { calibrated, instrument } from '../testing/records.ts'

/**
 * Whether an instrument is overdue depends on the real day, so fixed dates would change the
 * outcome with time.
 */
const ago = (days: number): string => addDays(today(), -days)

const closed = ({ page }: TestApp) => page.waitForFunction(() => !document.querySelector('#modal[open]'))

test('an instrument found out of tolerance leads to all that it measured, and to an NCR', async () => {
  // The exams name the instrument in lower case while the register has HT-1, so finding its uses
  // must not depend on case.
  const hardness = (days: number) => exam('HT', 'Accept', { equip: 'ht-1', date: ago(days), report: `HT-${days}` })
  // The calibration ran from 400 to 35 days ago. HT-500 came before it, HT-200 within it, and
  // HT-20 after it had expired.
  const welds = [weld('W-1', { exams: [hardness(500)] }), weld('W-2', { exams: [hardness(200), hardness(20)] })]
  const calHistory = [calibrated(ago(400), ago(35))]
  const tester = { type: 'Hardness tester', calDate: ago(400), calDue: ago(35), calHistory }
  await using app = await openApp({ data: { ...database({ welds }), equipment: [instrument('HT-1', tester)] } })
  const { page } = app
  // Of the three exams, HT-20 is the one made after the due date.
  await page.waitForSelector(`.flag ::-p-text(used HT-1, whose calibration had expired on ${ago(35)})`)
  await app.act('go', { v: 'equipment' })
  assert.deepEqual(await app.texts('#main .problem, #main tbody .tag'), ['1 item out of calibration.', 'overdue'])

  await page.click('#main [data-act=calibrate]')
  // The form starts with today's date, so it has to be emptied to reach the error.
  await page.$eval('#modal [name=date]', field => Object.assign(field, { value: '' }))
  await page.click('[data-act=save-fields]')
  assert.deepEqual(await app.texts('.field-error'), ['Give the calibration date'])
  await page.$eval('#modal [name=date]', (field, value) => Object.assign(field, { value }), today())
  await page.select('#modal [name=asFound]', 'Out of tolerance')
  // A double click must not record the calibration twice; the history length checked below would
  // then be 3.
  await page.click('[data-act=save-fields]', { count: 2 })
  await page.waitForSelector('.question')
  // The review opens only after the question about the certificate is answered.
  await page.click('.question [value=no]')
  await page.waitForSelector('#modal ::-p-text(records to review)')
  // HT-500 is absent because it was made before the last good calibration, 400 days ago.
  assert.deepEqual(await app.texts('#modal tbody td:nth-child(3)'), ['Weld W-2 · HT-20', 'Weld W-2 · HT-200'])

  await page.click('[data-act=oot-ncr]')
  await page.waitForSelector('#modal [name=title]')
  await page.click('[data-act=save-record]')
  await closed(app)
  const { equipment, ncrs } = await app.saved()
  assert.equal(ncrs[0]?.title, 'Hardness tester HT-1 found out of tolerance')
  assert.match(ncrs[0].description, /HT Weld W-2 · HT-20 \(.*\); HT Weld W-2 · HT-200/)
  assert.equal(equipment[0]?.calHistory.length, 2)
  // HT-200 is counted although the instrument was within its due date then: a bad finding reaches
  // back to the last good calibration, not to the expiry.
  assert.deepEqual(equipment[0].oot, { found: today(), since: ago(400), count: 2 })

  // From the instrument to a weld that it measured.
  await page.click('#main tbody tr')
  // The instrument's own window lists its uses without regard to the doubtful period, so HT-500
  // can be opened here.
  await page.click('#modal ::-p-text(Weld W-1 · HT-500)')
  await page.waitForSelector('#drawer ::-p-text(Weld W-1)')
})

test('a new instrument gets its due date and its first calibration, and no number twice', async () => {
  // Has dates in the register but an empty history, which matters in the last step of this test.
  const imported = instrument('PG-1', { calDate: '2025-01-10', calDue: '2026-01-10' })
  await using app = await openApp({ data: { ...database({}), equipment: [imported] } })
  const { page } = app
  await app.act('go', { v: 'equipment' })
  await page.click('#main [data-act=equipment-new]')
  await page.click('[data-act=save-record]')
  assert.deepEqual(await app.texts('.field-error'), ['Give the equipment an ID or tag number'])
  // Differs from the registered PG-1 in case alone and must still be refused.
  await page.type('#modal [name=number]', 'pg-1')
  await page.click('[data-act=save-record]')
  assert.deepEqual(await app.texts('.field-error'), ['pg-1 is in the register already'])
  // Typing adds to what the field holds, making it pg-12, a free number.
  await page.type('#modal [name=number]', '2')
  await page.$eval('#modal [name=calDate]', field => Object.assign(field, { value: '2026-02-10' }))
  await page.click('[data-act=save-record]')
  await closed(app)
  const added = (await app.saved()).equipment[1]
  // No interval was typed here, so the twelve months come from what the form starts with.
  assert.equal(added?.calDue, '2027-02-10')
  assert.deepEqual(
    added.calHistory.map(({ date, due }) => [date, due]),
    [['2026-02-10', '2027-02-10']],
  )

  // With another date the due date follows, unless it was typed as well.
  const retype = async (day: string, id = added.id) => {
    await page.click(`#equipment-register-${id}`)
    await page.$eval(
      '#modal [name=calDate]',
      (field, value) => {
        Object.assign(field, { value })
        // Setting the value from a script raises no input event, so it is sent by hand for the
        // form to notice the new date.
        field.dispatchEvent(new Event('input', { bubbles: true }))
      },
      day,
    )
    await page.click('[data-act=save-record]')
    await closed(app)
    return (await app.saved()).equipment.find(item => item.id === id)!
  }
  // One month later is taken as a correction of the same calibration: the due date follows, and
  // the next check shows no separate history entry for 2026-03-10.
  assert.equal((await retype('2026-03-10')).calDue, '2027-03-10')
  // Next year's calibration, typed over the last one, which holds for what was measured since.
  assert.deepEqual(
    (await retype('2027-03-02')).calHistory.map(({ date, due }) => [date, due]),
    [
      ['2026-02-10', '2027-02-10'],
      ['2027-03-02', '2028-03-02'],
    ],
  )
  // The imported dates were in no history yet. They must be entered before the new ones replace
  // them, or nothing would show that the instrument was calibrated during 2025.
  assert.deepEqual(
    (await retype('2026-01-08', imported.id)).calHistory.map(({ date, due }) => [date, due]),
    [
      ['2025-01-10', '2026-01-10'],
      ['2026-01-08', '2027-01-08'],
    ],
  )
})

test('a colleague’s calibration that comes in while another is typed stays', () =>
  twoMembers({ ...database({}), equipment: [instrument('PG-1')] }, async (ann, bob) => {
    // Both forms are open before either is saved, so Bob's was filled from a register without
    // Ann's calibration.
    for (const app of [ann, bob]) {
      await app.act('go', { v: 'equipment' })
      await app.page.click('#main [data-act=calibrate]')
    }
    const save = async ({ page }: TestApp, certificate: string) => {
      await page.type('#modal [name=certNo]', certificate)
      await page.click('[data-act=save-fields]')
      await page.waitForSelector('.question')
      await page.click('.question [value=no]')
    }
    await save(ann, 'C-1')
    // Ann's calibration has to reach Bob while his form is still open; saving earlier would not
    // test the case.
    await bob.page.waitForSelector('#main .tag.good')
    await save(bob, 'C-2')
    await bob.page.click('#main tbody tr')
    // Both entries bear the same day, and the later recorded one is listed first.
    assert.deepEqual(await bob.texts('#modal tbody td:nth-child(3)'), ['C-2', 'C-1'])
  }))
