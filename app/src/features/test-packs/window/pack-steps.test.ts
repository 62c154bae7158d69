/*
 * Drives the test pack screens as a user would, clicking and typing in a running app, and checks
 * both what the screen says and what was saved. Each test builds its own records, opens the app on
 * them and goes to the pack through the shared helpers. Signing needs a signer, so tests that sign
 * call addSigner before their first signature. Saving and signing finish some time after the
 * click, so the helpers wait for the dialog to close before the saved records are read.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openApp, type TestApp } from '../../../base/desktop/testing/open-app.ts'
import { addSigner, sign } from '../../quality/testing/signer.ts'
import { twoMembers } from '../../sharing/testing/two-members.ts'
import { database, weld } from '../../welding/testing/records.ts'
import type { TestPackRecord } from '../common/records.ts'

/**
 * Later spreads win, so a test names just the fields it cares about. With a design pressure of 150
 * under this code and type, the minimum comes to 1.5 × 150 = 225 psig, the figure the tests below
 * count on.
 */
const pack = (fields: Partial<TestPackRecord> = {}): TestPackRecord => ({
  ...{ id: 'tp', projectId: 'p', number: 'TP-001', system: 'Steam', drawings: 'ISO-1', status: 'Planned' },
  ...{ code: 'B31.3', type: 'Hydrostatic', design: '150', walkdown: 'Required' },
  ...fields,
})

/**
 * Clicks the first row of the list, so the pack meant must be the first or the only one. Waiting
 * for the steps makes sure that the buttons clicked next are there.
 */
const openPack = async (app: TestApp) => {
  await app.act('go', { v: 'testpacks' })
  await app.page.click('#testPacks tbody tr')
  await app.page.waitForSelector('.pack-steps')
}

/**
 * A dialog that refuses its input stays open, so this wait runs out and the test fails there
 * instead of reading records that were never saved.
 */
const closed = ({ page }: TestApp) => page.waitForFunction(() => !document.querySelector('#modal[open]'))

/**
 * Reads the saved records afresh on each call. A pack fetched before a step doesn't show what the
 * step changed.
 */
const stored = async (app: TestApp): Promise<TestPackRecord> => (await app.saved()).testPacks[0]!

/**
 * Fills the named fields and leaves the others as the form shows them. Filling replaces what was
 * there, so 180 psig can later be corrected to 225 without clearing the field first.
 */
const record = async (app: TestApp, values: Record<string, string>) => {
  await app.page.click('.screen-head [data-act=tp-edit]')
  for (const [name, value] of Object.entries(values)) await app.page.locator(`#recordForm [name=${name}]`).fill(value)
  await app.page.click('[data-act=save-record]')
  await closed(app)
}

test('a pack is walked down, released, fails, is repaired and released again, and accepted', async () => {
  // Weld 2 is on hold and the walkdown is required but not done, which gives the first release
  // exactly two reasons to be refused.
  const data = { ...database({ welds: [weld(1), weld(2, { hold: true })] }), testPacks: [pack()] }
  await using app = await openApp({ data })
  const { page } = app
  await addSigner(app)
  await openPack(app)

  await page.click('[data-act=tp-release]')
  // Both open checks come in one message, so the user needn't try again to learn of the second.
  assert.match((await app.said())!, /^Clear or waive first: No welds on hold; Line walkdown done and signed$/)
  await page.click('[data-act=tp-walkdown]')
  await sign(app)
  await closed(app)

  await page.click('[data-act=tp-waive][data-k=holds]')
  await page.click('[data-act=save-fields]')
  // A waiver without a reason is refused in the dialog, before any signature is asked for.
  assert.deepEqual(await app.texts('#modal .field-error'), ['Give the reason'])
  await page.type('#modal [name=reason]', 'RFI-031')
  await page.click('[data-act=save-fields]')
  await sign(app)
  await closed(app)
  // The waiver names the weld it was given for, not the check as a whole.
  assert.deepEqual((await stored(app)).waivers!.holds!.covers, ['2'])

  await page.click('[data-act=tp-release]')
  await sign(app)
  await closed(app)
  assert.equal((await stored(app)).status, 'Released')

  await record(app, { testDate: '2026-05-02', testPressure: '230', holdMin: '4', result: 'Fail' })
  const failed = await stored(app)
  // Recording a failure takes the release away as well, so the next test needs a release of its
  // own.
  assert.deepEqual([failed.status, failed.releasedSig], ['Failed', undefined])
  // The walkdown and the waiver outlast the new start: the second release goes straight to its
  // signature without either being asked for again.
  await page.click('[data-act=tp-again]')
  await page.click('[data-act=tp-release]')
  await sign(app)
  await closed(app)
  const again = await stored(app)
  // The test date is blank again, while the hold of 4 minutes has moved to the earlier tests.
  assert.deepEqual([again.status, again.testDate, again.earlierTests?.[0]?.holdMin], ['Released', '', '4'])

  // Too low and too short: who accepts it all the same is asked.
  await record(app, { testDate: '2026-05-03', testPressure: '180 psig', holdMin: '5', result: 'Pass' })
  // 180 psig is under the minimum of 225 and 5 minutes are under 10, so each shortfall gets its
  // own line before the question.
  await page.click('[data-act=tp-accept]')
  assert.deepEqual(await app.texts('.question p'), [
    'The pressure held (180 psig) is below the 225 psig minimum.',
    'It was held for 5 minutes instead of 10.',
    'Accept anyway?',
  ])
  // Answering no leaves the pack unsigned. Once the values are put right, accepting goes straight
  // to the signature with no question in between.
  await page.click('.question [value=no]')
  await record(app, { testPressure: '225', holdMin: '10' })
  await page.click('[data-act=tp-accept]')
  await sign(app)
  await closed(app)
  const { signatures, testPacks } = await app.saved()
  // The five are the walkdown, the waiver, two releases and the acceptance; the attempt that was
  // declined added none.
  assert.deepEqual([testPacks[0]!.status, signatures.length], ['Accepted', 5])
  // Test results were typed in after the walkdown was signed, yet that signature holds, because
  // results lie outside the scope of the ordinary pack signatures.
  assert.deepEqual(await app.texts('.signature.stale'), [])
})

test('a pack whose weld was repaired years after its accepted test is tested again, and keeps both tests', async () => {
  const accepted = { testDate: '2024-05-03', testPressure: '225', result: 'Pass', status: 'Accepted' } as const
  const old = pack({ ...accepted, acceptedDate: '2024-05-04', acceptedSig: 'manual', gauges: 'PG-1' })
  // Weld 1 was made a month before the test of 2024-05-03, weld 2 nearly two years after it. It is
  // weld 2 that calls for another test.
  const welds = [weld(1, { weldDate: '2024-04-02' }), weld(2, { weldDate: '2026-03-09' })]
  await using app = await openApp({ data: { ...database({ welds }), testPacks: [old] } })
  await openPack(app)
  await app.page.click('[data-act=tp-again]')
  await record(app, { testDate: '2026-03-12', testPressure: '230', result: 'Pass', gauges: 'PG-2' })
  const { status, acceptedSig, earlierTests } = await stored(app)
  // A recorded pass leads to Tested, and the old acceptance doesn't carry over to the new test.
  assert.deepEqual([status, acceptedSig, earlierTests?.[0]?.testDate], ['Tested', undefined, '2024-05-03'])
  // The accepted test had no hold time recorded, so its line holds the date and the pressure
  // alone.
  assert.deepEqual(await app.texts('.pack-test tr:last-child td'), ['Passed before', '2024-05-03 · 225 psig'])
  // The new test is dated three days after weld 2 was made, so no weld is newer than the test and
  // the step is no longer offered.
  assert.deepEqual(await app.texts('[data-act=tp-again]'), [])
})

test('whoever accepts a test is told of its gauges, of which nothing speaks afterwards', async () => {
  // Pressure and hold just meet the minimum of 225 psig and 10 minutes, which leaves the unknown
  // gauge as the one thing to ask about.
  const tested = {
    testDate: '2026-05-03',
    testPressure: '225',
    holdMin: '10',
    result: 'Pass',
    status: 'Tested',
  } as const
  const data = { ...database({ welds: [weld(1)] }), testPacks: [pack({ ...tested, gauges: 'PG-9' })] }
  await using app = await openApp({ data })
  await openPack(app)
  await app.page.click('[data-act=tp-accept]')
  assert.deepEqual(await app.texts('.question p'), [
    '1 gauge problem: PG-9 not in the equipment register.',
    'Accept anyway?',
  ])
  // No signer was added, as the question comes before the signature and a no ends the step there.
  await app.page.click('.question [value=no]')
  assert.equal((await stored(app)).status, 'Tested')
})

test('a weld that a colleague puts on hold while the PIN is typed keeps the pack from being released', async () => {
  // Without a walkdown to do, the pack is ready at first, and the hold set by the colleague is all
  // that can stop it.
  const data = { ...database({ welds: [weld(1)] }), testPacks: [pack({ walkdown: 'Not required' })] }
  await twoMembers(data, async (ann, bob) => {
    await addSigner(ann)
    await openPack(ann)
    await ann.page.click('[data-act=tp-release]')
    // The sign form must be open before the other member acts; otherwise the first check of the
    // release would refuse it and the later one would go untested.
    await ann.page.waitForSelector('#signForm')
    await bob.act('open-weld', { id: '1' })
    await bob.page.click('#weldForm [name=hold]')
    await bob.page.click('[data-act=save-weld]')
    // Nothing is clicked on this side. The form closes by itself once the pack is no longer ready.
    await closed(ann)
    assert.equal(await ann.said(), 'Clear or waive first: No welds on hold')
    assert.equal((await ann.saved()).testPacks[0]!.releasedSig, undefined)
  })
})

test('welds are taken out of a pack, put back and added, and its signatures stay good', async () => {
  // The pack lists ISO-1, which brings welds 1 and 2. Weld 3 on ISO-2 has to be added by hand.
  const welds = [weld(1), weld(2), weld(3, { drawing: 'ISO-2' })]
  const data = { ...database({ welds }), testPacks: [pack()] }
  await using app = await openApp({ data })
  const { page } = app
  await addSigner(app)
  await openPack(app)
  await page.click('[data-act=tp-walkdown]')
  await sign(app)
  await closed(app)

  await page.click('[data-act=tp-rmweld][data-w="1"]')
  // The excluded welds are part of what was signed, so taking one out makes the walkdown signature
  // stale.
  await page.waitForSelector('.signature.stale')
  assert.deepEqual((await stored(app)).excludeWelds, ['1'])
  await page.click('[data-act=tp-restore]')
  // Good again only because restoring removes the list itself; an empty list left behind would
  // still differ from what was signed.
  await page.waitForFunction(() => !document.querySelector('.signature.stale'))

  await page.click('[data-act=tp-addwelds]')
  // Typed in small letters on purpose: the search has to find ISO-2 all the same.
  await page.type('#modal [type=search]', 'iso-2')
  await page.click('[data-act=tp-open-drawing]')
  await page.click('.offer-welds input')
  await page.click('[data-act=tp-addwelds-go]')
  await closed(app)
  assert.equal((await app.saved()).welds[2]!.testPack, 'tp')
  assert.deepEqual(await app.texts('#packWelds tbody td:first-child'), ['1', '2', '3'])
})

test('packs are made from the weld log, and closing a punch item notes the day', async () => {
  // Two systems share ISO-2, and weld 3 has no drawing to be packed by.
  const welds = [
    weld(1, { system: 'Steam' }),
    weld(2, { system: 'Water', drawing: 'ISO-2' }),
    weld(3, { drawing: '' }),
    weld(4, { system: 'Steam', drawing: 'ISO-2' }),
  ]
  await using app = await openApp({ data: database({ welds }, {}) })
  const { page } = app
  await app.act('go', { v: 'testpacks' })
  await page.click('[data-act=tp-bulk]')
  await page.click('[data-act=save-fields]')
  await page.waitForSelector('#testPacks tbody tr')
  const { testPacks } = await app.saved()
  // Steam takes welds 1 and 4, so it needs both drawings and must exclude weld 2, which ISO-2
  // would bring along. Water takes weld 2 and excludes weld 4 for the same reason.
  assert.deepEqual(
    testPacks.map(({ number, system, drawings, excludeWelds }) => [number, system, drawings, excludeWelds]),
    [
      ['TP-001', 'Steam', 'ISO-1, ISO-2', ['2']],
      ['TP-002', 'Water', 'ISO-2', ['4']],
    ],
  )
  await page.click('#testPacks tbody tr')
  await page.click('[data-act=punch-edit]')
  await page.type('#recordForm [name=description]', 'Support missing')
  await page.select('#recordForm [name=category]', 'A')
  await page.select('#recordForm [name=status]', 'Closed')
  await page.click('[data-act=save-record]')
  await closed(app)
  const [item] = (await app.saved()).punch
  // Ten characters are the length of a day written as 2026-05-02. This proves that a day was noted
  // without tying the test to the day it runs on.
  assert.deepEqual([item?.number, item?.packId, item?.closed?.length], ['PL-001', testPacks[0]!.id, 10])

  // A slip of the keyboard is corrected.
  await record(app, { result: 'Fail' })
  await record(app, { result: 'Pass' })
  assert.equal((await stored(app)).status, 'Tested')

  await app.act('go', { v: 'dashboard' })
  // This pack got its result without ever being released, which is what the flag on the dashboard
  // reports.
  await page.locator('.flag ::-p-text(TP-001 was tested before it was ready)').click()
  await page.waitForSelector('.pack-steps')
  await page.click('.screen-head [data-act=tp-edit]')
  await page.locator('#recordForm [name=drawings]').fill('ISO-1, ')
  // Picking a suggestion replaces the whole text of the field, so each option has to repeat the
  // part already typed.
  const suggested = await page.$$eval('#packDrawings option', options => options.map(({ value }) => value))
  assert.deepEqual(suggested, ['ISO-1, ISO-1', 'ISO-1, ISO-2'])
})

test('the pressure held takes the unit of the design pressure, also where that is put right afterwards', async () => {
  // Neither pressure has a unit yet, and the decimal comma is meant to be there.
  const tested = pack({ design: '10', testPressure: '14,3', holdMin: '30', result: 'Pass', status: 'Tested' })
  const data = { ...database({}), testPacks: [tested] }
  Object.assign(data.projects[0]!, { plan: { codes: 'DIN EN 13480-5:2017' } })
  await using app = await openApp({ data })
  await openPack(app)
  await record(app, { design: '10 bar', code: 'EN 13480' })
  // The pressure follows the design pressure to bar. Read as bar, 14.3 is 1.43 × 10 and meets the
  // minimum for this code, so no warning may show.
  assert.equal((await stored(app)).testPressure, '14,3 bar')
  assert.doesNotMatch((await app.texts('main'))[0]!, /below minimum/)

  await app.act('go', { v: 'testpacks' })
  // Without an id the form opens for a new pack, whose code is taken from the longer name in the
  // project plan.
  await app.act('tp-edit')
  assert.equal(await app.page.$eval('#recordForm [name=code]', code => (code as HTMLSelectElement).value), 'EN 13480')
})
