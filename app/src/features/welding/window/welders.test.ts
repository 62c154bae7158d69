/*
 * Drives the welder and WPS screens as a user would, by keys, clicks and named actions, and then
 * compares the texts on the page and the records that `saved` returns. Each test opens an app of
 * its own on a small database, and `await using` closes it when the test ends, so no test depends
 * on another. Within a test the order does matter: later steps work on what earlier ones have
 * stored.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openApp, type TestApp } from '../../../base/desktop/testing/open-app.ts'
import { database, qualified, weld, welder, wps } from '../testing/records.ts'

/**
 * Selects the old text first, so that typing replaces it; typing alone would add to it.
 */
async function fill({ page }: TestApp, selector: string, text: string): Promise<void> {
  await page.$eval(selector, field => (field as HTMLInputElement).select())
  await page.keyboard.type(text)
}

test('the editor keeps what it does not show of a qualification', async () => {
  const papers = { doc: 'wpq/d101.pdf', docName: 'd101.pdf', wps: 'WPS-1', source: 'WPQ log.xlsx', builderId: 'b1' }
  // The dialog has no field for the status, and none for what `papers` holds, so both show whether
  // unseen values survive a save.
  const before = { ...welder('D101', qualified('SMAW'), qualified('GTAW', papers)), status: 'Retraining' }
  await using app = await openApp({ data: database({ welders: [before, welder('D102')], wps: [] }) })
  const { page } = app
  await app.act('go', { v: 'welders' })
  await page.click('#welders tbody tr')
  // Lower case on purpose: it must still clash with the stored D102.
  await fill(app, '[name=stamp]', 'd102')
  await app.act('save-record')
  assert.deepEqual(await app.texts('#modal .field-error'), ['That stamp already exists'])
  await fill(app, '[name=stamp]', ' d110 ')
  // The first match is the SMAW row, which leaves the GTAW row with its papers in first place.
  await page.click('#modal [data-act=remove-grid-row]')
  // Two rows are added but only the last is filled in. The blank one must not be stored, and `tig`
  // must come out as GTAW.
  await page.click('[data-act=add-grid-row]')
  await page.click('[data-act=add-grid-row]')
  await page.type('#modal tr:last-child [data-k=process]', 'tig')
  await page.click('[data-act=save-record]')
  const { stamp, status, quals } = (await app.saved()).welders[0]!
  assert.deepEqual([stamp, status, quals.map(({ process }) => process)], ['D110', 'Retraining', ['GTAW', 'GTAW']])
  const { doc, docName, wps, source, builderId } = quals[0]!
  assert.deepEqual({ doc, docName, wps, source, builderId }, papers)

  // The link lies in a row that itself opens the editor on a click.
  await page.click('[data-act=open-doc]')
  assert.deepEqual(await app.texts('#modal[open]'), [], 'opening the paper does not open the editor')
  // The id is still D101, though the stamp is now D110.
  await app.act('edit-welder', { id: 'D101' })
  await page.click('[data-act=delete-record]')
  await page.click('[data-act=undo]')
  assert.deepEqual((await app.saved()).welders[0]!.quals, quals)
})

test('a new test that is typed over the first one leaves the welds of its time to that', async () => {
  const tested = (stamp: string) => welder(stamp, qualified('GTAW', { qualDate: '2026-01-05' }))
  const made = (stamp: string) => weld(`W-${stamp}`, { welders: stamp, weldDate: '2026-02-01' })
  // Both welders have the same past: a test in January and a weld in February. Only the answer to
  // the question will tell them apart.
  const data = database({ welders: [tested('D101'), tested('D102')], welds: [made('D101'), made('D102')] })
  await using app = await openApp({ data })
  for (const [stamp, answer] of [
    ['D101', 'yes'],
    ['D102', 'no'],
  ]) {
    await app.act('edit-welder', { id: stamp! })
    await app.page.locator('#modal [data-k=qualDate]').fill('2026-06-01')
    await app.act('save-record')
    // The save waits for this answer, so the message that follows can only come after it.
    await app.page.locator(`.question [value=${answer}]`).click()
    await app.hears('Welder saved')
  }
  const { welders } = await app.saved()
  assert.deepEqual(
    welders.map(({ quals }) => quals[0]!.earlierDates),
    [['2026-01-05'], undefined],
  )
  // D102 is left with the June test alone, so the February weld now precedes it. For D101 the
  // January day still covers the weld.
  const accused = (await app.texts('.flag')).filter(text => text.includes('before welder'))
  assert.deepEqual([accused.length, accused[0]?.includes('D102')], [1, true])
})

test('a suspended welder is not current, and a new test renews an old one in its process', async () => {
  const today = new Date().toISOString().slice(0, 10)
  const [old, renewed] = [qualified('GTAW', { qualDate: '2020-01-01' }), qualified('GTAW', { qualDate: today })]
  // The test is of today, so nothing but the status can keep this welder from being current.
  const suspended = { ...welder('D102', renewed), status: 'Suspended' }
  const welders = [welder('D101', old, renewed), suspended]
  await using app = await openApp({ data: database({ welders }) })
  await app.act('go', { v: 'welders' })
  // Three rows: both of D101, where the test of 2020 counts as current through the newer one, and
  // the one of D102.
  assert.deepEqual(await app.texts('tr[data-act=edit-welder] .tag'), ['current', 'current', 'suspended'])
})

test('a continuity entry counts once, and keeps the qualification current', async () => {
  const today = new Date().toISOString().slice(0, 10)
  const lapsed = welder('D101', qualified('GTAW', { qualDate: '2020-01-01' }), qualified('SMAW', { qualDate: '' }))
  await using app = await openApp({ data: database({ welders: [lapsed] }) })
  await app.act('go', { v: 'welders' })
  const status = () => app.texts('tr[data-act=edit-welder] .tag')
  assert.deepEqual(await status(), ['lapsed', 'no test date'])
  // Returns the error of the dialog, or what the app said once the entry was stored.
  const add = async (stamp: string, process: string): Promise<string | undefined> => {
    await app.act('add-cont')
    await fill(app, '[name=stamp]', stamp)
    await fill(app, '[name=process]', process)
    await app.page.keyboard.press('Enter')
    // The dialog either shows an error or closes; waiting for just one of them would hang on the
    // other.
    await app.page.waitForFunction(
      () => document.querySelector('#modal .field-error') || !document.querySelector('#modal[open]'),
    )
    const [error] = await app.texts('#modal .field-error')
    if (!error) return app.said()
    // A refused dialog still holds typed text, so closing it raises a question. It has to be
    // answered before the next entry can be added.
    await app.act('close-modal')
    await app.page.click('.question [value=drop]')
    return error
  }
  // All fields are filled, but brazing is not taken for a process and so counts as missing.
  assert.equal(await add('D900', 'brazing'), 'Stamp, process and date are required')
  assert.equal(await add('d900', 'tig'), 'Entry added')
  // The entry before was stored as D900 and GTAW, so this is the same one in other letters.
  assert.equal(await add('D900', 'GTAW'), 'That entry already exists')
  // The GTAW half exists already and is skipped, which leaves two entries in the log and not
  // three.
  assert.equal(await add('D900', 'GTAW/SMAW'), 'Entry added')
  assert.deepEqual(await app.texts('#continuity td:nth-child(2)'), ['D900 not in register', 'D900 not in register'])
  const { continuity } = await app.saved()
  assert.deepEqual(
    continuity.map(({ stamp, process, date }) => [stamp, process, date]),
    [
      ['D900', 'GTAW', today],
      ['D900', 'SMAW', today],
    ],
  )
  await app.page.click('#continuity tbody tr')
  await app.page.locator('[name=ref]').fill('Job 12')
  await app.page.keyboard.press('Enter')
  assert.deepEqual(
    [await app.said(), (await app.saved()).continuity.map(({ ref }) => ref)],
    ['Entry saved', ['Job 12', '']],
  )
})

test('the first WPS of a number holds, and cells are stored as they are typed', async () => {
  await using app = await openApp({ data: database({ welds: [weld('1', { pNo: '8' })] }) })
  const { page } = app
  await app.act('go', { v: 'wps' })
  await app.act('add-wps')
  await page.type('tr:last-child [data-wps=number]', ' wps-1 ')
  await page.type('tr:last-child [data-wps=pNos]', '8')
  // The added WPS is the second, as the database already comes with one. Its number loses the
  // spaces but keeps its lower case.
  const { number, basis } = (await app.saved()).wps[1]!
  assert.deepEqual([number, basis], ['wps-1', undefined])
  const flagged = async () => {
    await app.act('go', { v: 'dashboard' })
    return (await app.texts('.flag')).some(text => /P-No/.test(text))
  }
  // The second WPS allows P-No 8, but the first one of that number decides, so the weld is
  // flagged.
  assert.equal(await flagged(), true)
  await app.act('go', { v: 'wps' })
  // Clicks the first match, the older WPS. The typed one then takes over, and the flag goes.
  await page.click('[data-act=del-wps]')
  assert.equal(await flagged(), false)
})

test('a revision that is typed into the register leaves the one before to the welds of its time', async () => {
  await using app = await openApp({ data: database({ wps: [wps('WPS-1', { revision: '0' })] }) })
  const { page } = app
  await app.act('go', { v: 'wps' })
  await fill(app, '[data-wps=revision]', '1')
  // Typed after the revision, so 0.5 belongs to revision 1, while revision 0 keeps its 0.75.
  await fill(app, '[data-wps=thkMax]', '0.5')
  const [row] = (await app.saved()).wps
  assert.deepEqual([row!.revision, row!.thkMax], ['1', '0.5'])
  assert.deepEqual(
    row!.earlier?.map(({ revision, thkMax }) => [revision, thkMax]),
    [['0', '0.75']],
  )
  await page.click('[data-act=edit-wps]')
  await page.locator('#modal [name=revision]').fill('2')
  await page.click('[data-act=save-record]')
  await app.hears('WPS saved')
  // Going from 1 to 2 in the dialog must add to the earlier revisions as the register does.
  assert.equal((await app.saved()).wps[0]!.earlier?.length, 2)
})

test('clearing the welders takes their continuity log along, for every project', async () => {
  const entry = { id: 'c', stamp: 'D101', process: 'GTAW', date: '2026-01-01', ref: '', source: '' }
  await using app = await openApp({ data: database({ continuity: [entry], wps: [] }) })
  await app.act('clear-register', { v: 'wps' })
  assert.equal(await app.said(), 'The WPS register is already empty')
  // A filled register is cleared only after the word DELETE is typed, unlike the empty one above,
  // which just says so.
  await app.act('clear-register', { v: 'welders' })
  await app.page.keyboard.type('DELETE')
  await app.page.keyboard.press('Enter')
  assert.equal(await app.said(), '1 welder deleted Undo')
  const { welders: left, continuity } = await app.saved()
  assert.deepEqual([left, continuity], [[], []])
})
