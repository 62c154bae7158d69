/*
 * Runs the app against a small local service and drives its pages as a user would. The helpers
 * build on each other: a letter must be sent first, because the corrected data are made from what
 * it uploaded, and only then can the fix be applied. Results are checked in three places: on the
 * page, in the files of the app's folder and in what the service received. Waits on texts and
 * elements stand between the steps, since saving, sharing and sending go on after a click.
 */
import assert from 'node:assert/strict'
import { readFileSync, writeFileSync } from 'node:fs'
import { readdir } from 'node:fs/promises'
import { join } from 'node:path'
import { test } from 'node:test'
import { openApp, type TestApp } from '../../../base/desktop/testing/open-app.ts'
import { twoMembers } from '../../sharing/testing/two-members.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { database, weld } from '../../welding/testing/records.ts'
import { offerOf, type SmallService, smallService, TEST_KEY, zipOf } from '../testing/small-service.ts'

const WELDS = database({ welds: [weld('1'), weld('2'), weld('3')] })

/**
 * The first sending, with an empty form, must be refused. The box for including data is left
 * ticked, so the second one also uploads the database that offerFix needs.
 */
async function writeToSupport(app: TestApp): Promise<void> {
  await app.act('go', { v: 'help' })
  await app.act('hp-send')
  await app.page.waitForSelector('.field-error ::-p-text(Enter your name and email)')
  await app.page.type('#helpForm [name=name]', 'Ann Lee')
  await app.page.type('#helpForm [name=email]', 'ann@hartwell.example')
  await app.page.type('#helpForm [name=description]', 'Weld 2 shows the wrong size')
  await app.act('hp-send')
  await app.hears('your reference is T-100')
}

/** Support answers with corrected data: those that it got, with other welds. */
async function offerFix(app: TestApp, service: SmallService, correct: (welds: WeldRecord[]) => WeldRecord[]) {
  // Fails unless a letter with data was sent before.
  const data = JSON.parse(service.uploaded!.toString())
  service.files.fix = Buffer.from(JSON.stringify({ ...data, welds: correct(data.welds) }))
  const message = { id: 'm1', author: 'support', createdAt: '2026-12-30T10:00:00Z', body: 'Corrected.', fixUrl: 'fix' }
  service.tickets = [
    { ref: 'T-100', status: 'open', createdAt: '2026-12-30T09:00:00Z', description: 'Wrong size', messages: [message] },
  ]
  // The answer to a check carries the tickets too, so the new message arrives at once.
  await app.act('upd-check')
  await app.page.waitForSelector('[data-act=hp-fix]')
}

/**
 * Does not wait for the outcome; each caller waits for the one it expects.
 */
async function applyFix(app: TestApp): Promise<void> {
  await app.page.locator('[data-act=hp-fix]').click()
  await app.page.locator('.question [value=yes]').click()
}

test('a user writes to support, and takes over the corrected data', async () => {
  // Both are released when the test ends, in reverse order: the app closes before its service.
  await using service = await smallService()
  await using app = await openApp({ data: WELDS })
  await writeToSupport(app)
  const [ticket] = service.got['app/ticket'] ?? []
  assert.equal(ticket?.dataBytes, service.uploaded?.length)
  // The project that was open is left out by written before the data go.
  assert.ok(!service.uploaded?.includes('currentProjectId'))
  assert.deepEqual(
    service.got['app/ticket_event']?.map(({ kind }) => kind),
    ['data_uploaded'],
  )

  await offerFix(app, service, welds => welds.map(one => ({ ...one, size: '6' })))
  await app.page.type('#reply-T-100 [name=body]', 'Thank you')
  await app.act('hp-reply', { ref: 'T-100' })
  // The box empties once the reply is through, which is the sign that the service can be asked
  // about it.
  await app.page.waitForFunction(() => !document.querySelector<HTMLTextAreaElement>('#reply-T-100 textarea')?.value)
  assert.equal(service.got['app/ticket_event']?.at(-1)?.body, 'Thank you')

  await applyFix(app)
  await app.hears('Fix applied')
  assert.deepEqual(
    (await app.saved()).welds.map(({ size }) => size),
    ['6', '6', '6'],
  )
  // Before the fix replaces the data a copy is put aside in the folder, and it must still hold the
  // old size 4.
  const copies = (await readdir(app.folder)).filter(name => name.includes('.before-fix-T-100-'))
  assert.equal(JSON.parse(readFileSync(join(app.folder, copies[0]!), 'utf8')).welds[0].size, '4')
  // The fix button stays disabled until its work is over, and the service hears of the fix as part
  // of that work.
  await app.page.waitForFunction(() => !document.querySelector('[disabled]'))
  assert.equal(service.got['app/ticket_event']?.at(-1)?.kind, 'fix_applied')
})

test('in a team a fix corrects what it is about, and leaves what others did since', async () => {
  await using service = await smallService()
  await twoMembers(WELDS, async (ann, bob) => {
    await writeToSupport(ann)
    // Bob changes weld 1 and adds weld 4 after Ann's data were uploaded, so the corrected copy
    // knows nothing of either.
    await bob.act('go', { v: 'welds' })
    await bob.act('open-weld', { id: '1' })
    await bob.page.type('#weldForm [name=notes]', 'By Bob')
    await bob.act('save-weld')
    await bob.act('add-weld')
    await bob.page.type('#weldForm [name=weldNo]', '4')
    await bob.act('save-weld')
    await ann.act('go', { v: 'welds' })
    // Four rows show that Bob's work has reached Ann before the fix is offered.
    await ann.page.waitForFunction(() => document.querySelectorAll('#weldTable tbody tr').length === 4)
    await ann.act('go', { v: 'help' })
    // The fix holds three corrections: size 6 for welds 1 and 2, and weld 3 removed.
    await offerFix(ann, service, welds => welds.slice(0, 2).map(one => ({ ...one, size: '6' })))
    await applyFix(ann)
    // The one left out is weld 1, which Bob has changed since the upload.
    await ann.page.waitForSelector('#failures ::-p-text(1 correction of T-100 left out)')
    await ann.act('go', { v: 'welds' })
    // Weld 3 went with the fix; weld 4 stays, although the corrected data lack it.
    assert.deepEqual(await ann.texts('#weldTable tbody b'), ['1', '2', '4'])
    const shown = async (id: string, name: string) => {
      await ann.act('open-weld', { id })
      return ann.page.$eval(`#weldForm [name=${name}]`, field => (field as HTMLInputElement).value)
    }
    assert.equal(await shown('1', 'notes'), 'By Bob')
    assert.equal(await shown('1', 'size'), '4', 'he may have corrected it himself')
    assert.equal(await shown('2', 'size'), '6')
  })
})

test('a support file is shown and corrected in memory alone', async () => {
  await using app = await openApp({ data: WELDS })
  // One weld against three of the user's own, so a count tells whose data are meant.
  const theirs = database({ welds: [weld('X-1')] })
  writeFileSync(join(app.folder, 'customer.json'), JSON.stringify(theirs))
  app.dialogs.open = ['customer.json']
  await app.act('go', { v: 'help' })
  await app.act('sf-open')
  await app.page.waitForSelector('#main ::-p-text(Support file open)')
  await app.act('go', { v: 'welds' })
  await app.act('open-weld', { id: 'X-1' })
  await app.page.type('#weldForm [name=notes]', 'Corrected')
  await app.act('save-weld')
  await app.page.waitForSelector('#saveState ::-p-text(Support file — not saved)')
  // The weld was saved in the window, yet the file on disk still has the user's three.
  assert.equal((await app.saved()).welds.length, 3, 'the own data stay as they are')

  await app.act('go', { v: 'sharing' })
  await app.page.type('#createTeam [name=name]', 'Ann')
  await app.act('team-create')
  // Sharing is refused too, or the customer's data could end up in a team folder.
  await app.page.waitForSelector('#failures ::-p-text(A support file is open)')

  app.dialogs.save = 'corrected.json'
  await app.act('sf-save')
  await app.hears('Corrected file saved')
  assert.equal(JSON.parse(readFileSync(join(app.folder, 'corrected.json'), 'utf8')).welds[0].notes, 'Corrected')
  await app.act('sf-close')
  // Closing asks even though the corrections have just been saved.
  await app.page.locator('.question [value=yes]').click()
  await app.page.waitForFunction(() => !document.querySelector('#main')?.textContent.includes('Support file open'))
  await app.act('go', { v: 'welds' })
  assert.equal((await app.texts('#weldTable tbody tr')).length, 3)
})

test('an update that is ready shows on every screen, and is installed once all is saved', async () => {
  await using service = await smallService()
  const zip = zipOf()
  Object.assign(service, { update: offerOf(zip), files: { 'download/9.0.0.zip': zip } })
  await using app = await openApp({ data: WELDS, releaseKey: TEST_KEY })
  await app.act('go', { v: 'help' })
  await app.act('upd-check')
  await app.page.waitForSelector('.nav-item .news')
  await app.act('go', { v: 'welds' })
  await app.act('open-weld', { id: '1' })
  // Left unsaved on purpose: the installation has to ask first, and the answer is to save.
  await app.page.type('#weldForm [name=notes]', 'Typed last')
  await app.page.locator('.window-bar [data-act=upd-install]').click()
  await app.page.locator('.question [value=save]').click()
  await app.hears('Installing the update')
  // The list is kept in the test's own process, not in the page, so it is polled here every 50 ms.
  while (!app.opened.includes('quit')) await new Promise(resolve => setTimeout(resolve, 50))
  // Read only after the app has asked to quit, so this proves that the saving came before the end.
  assert.equal(JSON.parse(readFileSync(join(app.folder, 'qc-data.json'), 'utf8')).welds[0].notes, 'Typed last')
  assert.match(app.opened[0]!, /Setup 9\.0\.0\.exe \/S --updated --force-run$/)
})
