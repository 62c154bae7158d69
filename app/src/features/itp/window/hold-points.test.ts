/*
 * Runs the app against a drafted and applied plan and checks how its hold and witness points get
 * closed, by the register or by an inspection request. The first test records two notifications,
 * then releases one and waives the other. The second closes requests with different results and
 * breaks off at the signature to see what is already stored. Both rely on the plan having a client
 * hold in row "qp" and a client witness point in row "hydro".
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openApp, type TestApp } from '../../../base/desktop/testing/open-app.ts'
import { addSigner, sign } from '../../quality/testing/signer.ts'
import { database } from '../../welding/testing/records.ts'

/** The project's ITP, applied: its pressure test is witnessed by the client, its ITP submittal a hold. */
async function start(): Promise<TestApp> {
  const app = await openApp({ data: database({}) })
  await app.act('go', { v: 'itp' })
  await app.act('itp-build')
  await app.act('itp-apply')
  // The plan is still a draft, so applying it first asks for confirmation.
  await app.page.click('.question [value=yes]')
  return app
}

/**
 * Saves once without a location to see the form refuse, then records the notification.
 */
async function notify(app: TestApp, row: string): Promise<void> {
  await app.act('hold-new', { row })
  await app.page.click('[data-act=save-fields]')
  assert.deepEqual(await app.texts('.field-error'), ['Say which system or location'])
  await app.page.type('[name=location]', 'System 7')
  await app.page.click('[data-act=save-fields]')
}

test('a hold point is released, and a witness point waived, by signature alone', async () => {
  await using app = await start()
  const { page } = app
  const holds = async () =>
    (await app.saved()).holds.map(({ rowId, status, releasedBy }) => [rowId, status, releasedBy])
  await notify(app, 'qp')
  await notify(app, 'hydro')
  // Both points are open, yet only the witness point in "hydro" offers the button.
  assert.equal((await page.$$('[data-act=hold-waive]')).length, 1, 'a hold cannot be waived')

  // With no signer registered the dialog can only say so, and the point stays open.
  await page.click('[data-act=hold-release]')
  assert.match((await app.texts('#modal'))[0]!, /No one can sign yet/)
  await app.act('close-modal')
  await addSigner(app)
  await page.click('[data-act=hold-release]')
  // A PIN that is not the signer's must give an error and leave both points as notified.
  await sign(app, '1234')
  await page.waitForSelector('.field-error')
  await app.act('close-modal')
  assert.equal(await page.$('.question'), null, 'a PIN is nothing to save')
  assert.deepEqual(await holds(), [
    ['qp', 'Notified', undefined],
    ['hydro', 'Notified', undefined],
  ])
  await page.click('[data-act=hold-release]')
  await sign(app)
  // The released point loses its button, which leaves the one of "hydro". Waiting for this keeps
  // the next click from landing on an old screen.
  await page.waitForFunction(() => document.querySelectorAll('[data-act=hold-release]').length === 1)
  await page.click('[data-act=hold-waive]')
  await sign(app)
  await page.waitForFunction(() => !document.querySelector('[data-act=hold-release]'))
  // A release records name and role, a waiver the name alone.
  assert.deepEqual(await holds(), [
    ['qp', 'Released', 'Ann Lee, QC Manager'],
    ['hydro', 'Waived', 'Ann Lee'],
  ])
  assert.match((await app.texts('.signature')).join(), /^✓ Hold point released.*✓ Witness point waived/)
  // Signing also changes the hold itself, and that change must not make its signature count as
  // outdated.
  assert.deepEqual(await app.texts('.stale'), [])
})

test('a request is not closed past its signature, and a missed hold is not waived', async () => {
  await using app = await start()
  const { page } = app
  await addSigner(app)
  await app.act('go', { v: 'requests' })
  // Creates a request for a plan row, enters a result and stops at the PIN prompt. The caller
  // decides whether to sign or to break off.
  const request = async (row: string, result: string) => {
    await app.act('req-new')
    await page.select('[name=rowId]', row)
    // Choosing the row must fill in the activity at once, before anything is saved.
    assert.notEqual(await page.$eval('[name=activity]', field => (field as HTMLInputElement).value), '')
    // The client would be asked to come at it, and no notice could be worked out.
    await page.type('[name=time]', '25:99')
    await page.click('[data-act=save-record]')
    assert.deepEqual(await app.texts('.field-error'), ['Write the time as 14:30'])
    // Three clicks select the whole text, so that the next input replaces it.
    await page.click('[name=time]', { count: 3 })
    await page.type('[name=time]', '930')
    await page.click('[data-act=save-record]')
    const { id, point, activity, time } = (await app.saved()).requests.at(-1)!
    assert.ok(activity)
    // "930" has been completed to "09:30".
    assert.equal(time, '09:30')
    await app.act('req-done', { id })
    await page.select('[name=result]', result)
    await page.click('[data-act=save-fields]')
    await page.waitForSelector('[name=pin]')
    return { id, point }
  }
  // Gives the request's status and that of the hold tied to it, the latter undefined if there is
  // none.
  const state = async (id: string) => {
    const { requests, holds } = await app.saved()
    return [requests.find(one => one.id === id)?.status, holds.find(({ requestId }) => requestId === id)?.status]
  }

  const { id, point } = await request('hydro', 'Accepted')
  assert.equal(point, 'Client W')
  await app.act('close-modal')
  // Breaking off leaves the request open, but its hold has been recorded as notified.
  assert.deepEqual(await state(id), ['Requested', 'Notified'])
  await app.act('req-done', { id })
  await page.click('[data-act=save-fields]')
  await page.waitForSelector('[name=pin]')
  await sign(app)
  await page.waitForFunction(() => !document.querySelector('#modal[open]'))
  assert.deepEqual(await state(id), ['Done', 'Released'])
  // The second attempt used the hold left by the first and did not add another.
  assert.equal((await app.saved()).holds.length, 1)

  const missed = await request('qp', 'Not attended')
  assert.equal(missed.point, 'Client H')
  await app.act('close-modal')
  // A missed hold point postpones the request even without a signature, and no hold is recorded
  // for it.
  assert.deepEqual(await state(missed.id), ['Postponed', undefined])
  // The client is asked to come again.
  await page.click(`[data-act=req-send][data-id="${missed.id}"]`)
  await page.click('.question [value=yes]')
  await page.waitForSelector(`[data-act=req-confirm][data-id="${missed.id}"]`)
  // Sending it again reopens the same request.
  assert.deepEqual(await state(missed.id), ['Requested', undefined])
})
