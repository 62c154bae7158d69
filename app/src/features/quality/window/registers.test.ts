/*
 * Runs the app in a page, types and clicks as a user would, and compares what was saved with what
 * the forms should have led to. Each test opens an app of its own on a fresh database, so the
 * numbers of new records begin at 001 and no test builds on another. Commands go in through
 * app.act, typing goes through the page, and app.saved gives the stored records to check. With
 * "await using" the app is closed when the test ends, also after a failed assertion.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openApp } from '../../../base/desktop/testing/open-app.ts'
import { today } from '../../../base/kernel/common/days.ts'
import { database } from '../../welding/testing/records.ts'

test('an audit keeps what was typed while a finding is added, and takes its findings along', async () => {
  await using app = await openApp({ data: database({}) })
  const { page } = app
  await app.act('go', { v: 'audits' })
  await app.act('audits-new')
  await page.type('#modal [name=scope]', 'Welding control')
  await page.keyboard.press('Enter')
  await page.click('#audits-register tbody tr')
  await page.type('#modal [name=auditee]', 'Spool shop')
  // Nothing is saved between typing the auditee and this click, so the name has to survive the
  // step to the finding's form.
  await page.click('#modal [data-act=finding-edit]')
  await page.type('#modal [name=description]', 'Oven records incomplete')
  await app.act('save-record')
  // Once the number shows in the dialog the finding has been stored, and the saved data can be
  // read.
  await page.waitForSelector('#modal ::-p-text(AF-001)')
  const { audits, actions } = await app.saved()
  assert.deepEqual([audits[0]!.ref, audits[0]!.auditee], ['AUD-001', 'Spool shop'])
  assert.deepEqual([actions[0]!.auditId, actions[0]!.sourceRef], [audits[0]!.id, 'AUD-001'])
  // This acts on the audit, whose dialog is open again. Its finding has to go with it, and a
  // single undo has to bring both back.
  await app.act('delete-record')
  assert.equal((await app.saved()).actions.length, 0)
  await app.act('undo')
  const after = await app.saved()
  assert.deepEqual([after.audits.length, after.actions.length], [1, 1])
})

test('an RFI gets a number of its own, an answer closes it, and a complaint raises an action', async () => {
  await using app = await openApp({ data: database({}) })
  const { page } = app
  await app.act('go', { v: 'client' })
  await app.act('client-rfi')
  await app.act('save-record')
  assert.deepEqual(await app.texts('.field-error'), ['Subject is required'])
  await page.type('#modal [name=subject]', 'Bevel angle')
  await app.act('save-record')
  // With its answer an item is closed, also when somebody opens it again.
  await page.click('#client-register tbody tr')
  // An answer dated before its item is questioned, not refused. Escape leads back to the form,
  // where the date is put right.
  await page.locator('#modal [name=responded]').fill('2026-05-02')
  await app.act('save-record')
  await page.waitForSelector('.question ::-p-text(Answered on 2026-05-02, before its date)')
  await page.keyboard.press('Escape')
  await page.locator('#modal [name=responded]').fill(today())
  await app.act('save-record')
  await page.click('#client-register tbody tr')
  // Choosing Open again has no lasting effect on an item that has an answer: the list below still
  // expects RFI-001 as Closed.
  await page.select('#modal [name=status]', 'Open')
  await app.act('save-record')
  await app.act('client-new')
  await page.select('#modal [name=type]', 'Complaint')
  await page.type('#modal [name=subject]', 'Dust')
  await app.act('save-record')
  await page.click('#client-register [data-act=client-ca]')
  await app.act('save-record')
  // The button goes away once the complaint has its action, which shows that the save is through.
  await page.waitForFunction(() => !document.querySelector('#client-register [data-act=client-ca]'))
  const { client, actions } = await app.saved()
  assert.deepEqual(
    client.map(({ ref, origin, status }) => [ref, origin, status]),
    [
      ['RFI-001', 'Us', 'Closed'],
      ['CI-001', 'Client', 'Open'],
    ],
  )
  assert.equal(actions[0]!.description, 'Client complaint: Dust')
})

test('a management review keeps the figures of its day and raises an action for each line', async () => {
  await using app = await openApp({ data: database({}) })
  const { page } = app
  await app.act('go', { v: 'kpis' })
  await app.act('review-new')
  for (const [name, day] of Object.entries({ date: '2026-03-01', periodTo: '2025-12-01' }))
    await page.locator(`#modal [name=${name}]`).fill(day)
  // The line with only a bar and blanks must give no action. The last line has no owner or due
  // date, so its owner stays empty and it falls due 30 days after the review: 2026-03-01 becomes
  // 2026-03-31.
  await page.type('#modal [name=newActions]', 'Repair ovens | Lee | 7/15/2026\n | \nTrain fitters')
  await app.act('save-record')
  await page.waitForSelector('.question ::-p-text(The period ends on 2025-12-01, before it begins)')
  await page.click('.question [value=yes]')
  await page.waitForSelector('#reviews ::-p-text(MR-001)')
  const { reviews, actions } = await app.saved()
  assert.deepEqual(
    actions.map(({ ref, description, owner, due, raised }) => [ref, description, owner, due, raised]),
    [
      ['CA-001', 'Repair ovens', 'Lee', '2026-07-15', '2026-03-01'],
      ['CA-002', 'Train fitters', '', '2026-03-31', '2026-03-01'],
    ],
  )
  assert.deepEqual(reviews[0]!.actionRefs, ['CA-001', 'CA-002'])
  assert.equal(reviews[0]!.snapshot.kpis.length, 8)
  // The figures were taken before the review raised its two actions, so none of them is counted.
  assert.equal(reviews[0]!.snapshot.counts.openActions, 0)
})

test('the demo shows what is late and what is due soon, and takes its people along', async () => {
  await using app = await openApp({ data: database({}) })
  await app.act('demo')
  await app.page.waitForSelector('.flag')
  // With one flag to a line and the m option, ^ ties each severity to the finding in the same
  // flag.
  const flags = (await app.texts('.flag')).join('\n')
  for (const finding of [
    /^critical.*Achterberg's CWI expired/m,
    /^critical.*AF-002 is 15 days overdue/m,
    /^critical.*CI-002 .* has no response/m,
    /^high.*AUD-002 .* is not completed/m,
    /^medium.*Ravndal's CWI expires .* \(21 days\)/m,
    /^medium.*Actions closed on time is 66.7%/m,
  ])
    assert.match(flags, finding)
  assert.doesNotMatch(flags, /quality plan|AF-001|CA-001|management review/i)
  assert.equal((await app.saved()).staff.length, 5)
  await app.act('del-project')
  await app.page.keyboard.type('demo - powerhouse piping')
  await app.page.keyboard.press('Enter')
  const { staff, qcManuals, ncrs } = await app.saved()
  assert.deepEqual([staff, qcManuals, ncrs], [[], [], []])
})
