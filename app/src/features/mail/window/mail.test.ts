/*
 * Runs the app with small databases, drops emails on it and checks where they end up, what the
 * user is told and what is saved. eml() and ncr() make the input, and each test opens an app of
 * its own, so none depends on another. The tests cover finding the right thread, asking where an
 * email belongs, writing and answering, and the rights of a role. The checks mostly wait for a
 * message or an element before they read the saved data, since the work goes on after a drop or a
 * click.
 */
import assert from 'node:assert/strict'
import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import PostalMime from 'postal-mime'
import { closeWindow, openApp } from '../../../base/desktop/testing/open-app.ts'
import type { Database } from '../../../base/kernel/common/records.ts'
import { drop } from '../../intake/testing/papers.ts'
import { newNcr } from '../../ncrs/common/ncrs.ts'
import { twoMembers } from '../../sharing/testing/two-members.ts'
import { database } from '../../welding/testing/records.ts'

/**
 * Every email comes from Ann on 4 May 2026, which is the day that later checks expect. `headers`
 * takes further header lines, and the empty line behind them ends the head.
 */
const eml = (subject: string, text: string, headers = '') =>
  `From: Ann Lee <ann@client.example>\nSubject: ${subject}\nDate: Mon, 4 May 2026 10:12:00 +0000\n${headers}\n\n${text}`

/**
 * The due day is far off, so no report falls due during a test. `more` is spread last and can
 * override any field before it.
 */
const ncr = (id: string, ref: string, more = {}) =>
  newNcr({ id, projectId: 'p', ref, title: `Crack ${id}`, date: '2026-05-01', due: '2099-01-01', ...more })

test('dropped e-mails find the thread of the record that they name', async () => {
  const ncrs = [ncr('a', 'NCR-001', { status: 'Awaiting client' }), ncr('b', 'NCR-002', { status: 'Awaiting client' })]
  await using app = await openApp({ data: { ...database({}), ncrs } })
  const { page } = app
  // Markup in the text of an email must show as plain words; the last check of this test compares
  // it letter by letter.
  const own = '<img src=x onerror=alert(1)> accepted'
  // "NCR 1" has to find NCR-001, and the number in the quoted lines must not count. d.eml is a.eml
  // without the quote and is skipped as loaded, c.eml holds no email, b.eml names no record and is
  // asked about, and the automatic reply joins NCR-002.
  await drop(app, {
    'a.eml': eml('RE: NCR 1', `${own}\n\n> about NCR-002\n> please`),
    'b.eml': eml('[EXT] AW: a new crack', 'See weld 7.', 'Message-ID: <2@client.example>'),
    'c.eml': '%PDF',
    'd.eml': eml('RE: NCR 1', own),
    'away.eml': eml('Automatic reply: NCR-002', 'I am back on Monday.'),
  })
  await app.hears('2 emails added to their threads · 1 email already loaded — skipped')
  assert.deepEqual(await app.texts('#failures span'), ["Couldn't read c.eml (it holds no e-mail)"])
  assert.match(
    (await app.texts('#modal .dialog-body'))[0]!,
    /a new crack.*No RFI, NCR, ITP or client item number was found/,
  )

  // Closed without an answer it waits: the user finds it again, and dropped again it is asked for again.
  await page.keyboard.press('Escape')
  await app.act('go', { v: 'mail' })
  // An email that is on no record yet holds up the closing of the window with a question; Escape
  // keeps the window open.
  closeWindow(page)
  await (await page.waitForSelector('.question ::-p-text(1 email is on no record yet)'))!.press('Escape')
  await page.click('#main ::-p-text(Choose the record of 1 email)')
  await page.waitForSelector('#whereForm')
  await page.keyboard.press('Escape')
  // The same Message-ID as before, yet not reported as loaded, because the email was never put on
  // a record.
  await drop(app, { 'b.eml': eml('[EXT] AW: a new crack', 'See weld 7.', 'Message-ID: <2@client.example>') })
  await (await page.waitForSelector('#modal ::-p-text(New NCR)'))!.click()
  await app.hears('NCR-003 created from the email')
  const { ncrs: stored, mail } = await app.saved()
  // NCR-001 got the day of the reply, ten characters long. NCR-002 got nothing but an automatic
  // reply, and putOn() does not tell the record about those.
  assert.deepEqual([stored[0]!.clientReplied?.length, stored[1]!.clientReplied], [10, undefined])
  assert.deepEqual(
    [stored[2]!.title, stored[2]!.description, stored[2]!.raisedBy],
    ['a new crack', 'See weld 7.', 'Ann Lee <ann@client.example>'],
  )
  assert.deepEqual(
    mail.map(({ recKey }) => recKey),
    ['ncr:a', 'ncr:b', `ncr:${stored[2]!.id}`],
  )

  await app.act('go', { v: 'mail' })
  // NCR-001 and the new NCR-003 need a reply. NCR-002 with its automatic reply counts under All
  // alone.
  assert.deepEqual(await app.texts('.chip'), ['Reply needed 2', 'Waiting on client 0', 'All 3'])
  await page.click('#threads tbody tr ::-p-text(NCR-001)')
  await page.waitForSelector('.mail')
  // The quoted lines are not part of this text, and the image tag stands there as it was written.
  assert.deepEqual(await app.texts('.mail > .mail-text'), [own])
})

test('an e-mail whose subject names another record does not join the thread that is open', async () => {
  const ncrs = [ncr('a', 'NCR-001'), ncr('b', 'NCR-002')]
  await using app = await openApp({ data: { ...database({}), ncrs } })
  await app.act('go', { v: 'ncrs' })
  await app.act('ncr-edit', { id: 'a' })
  await app.page.waitForSelector('[data-thread]')
  // With NCR-001 open, an email that names nothing joins it, and one that names NCR-002 goes there
  // instead. IR-001 is a number without a record here, so c.eml must be asked about rather than
  // land on the open thread.
  await drop(app, {
    'a.eml': eml('Photos', 'As promised.'),
    'b.eml': eml('RE: NCR-002', 'Accepted.'),
    'c.eml': eml('RE: Inspection request IR-001', 'We will attend.'),
  })
  await app.hears('2 emails added to their threads')
  assert.deepEqual(
    (await app.saved()).mail.map(({ subject, recKey }) => [subject, recKey]),
    [
      ['Photos', 'ncr:a'],
      ['RE: NCR-002', 'ncr:b'],
    ],
  )
  // The question waits behind the open NCR and appears once that is closed.
  await app.page.keyboard.press('Escape')
  await app.page.waitForSelector('#whereForm')
})

test('an answer finds the project that asked, also from another one with an NCR of the same number', async () => {
  const data = database({})
  data.projects.push({ ...data.projects[0]!, id: 'q', name: 'V-2204 Vessel' })
  // The email that project q sent earlier. Its subject is what lets the answer find q although
  // project p has an NCR-001 as well.
  const asked = {
    ...{ id: 'm', projectId: 'q', recKey: 'ncr:b', dir: 'out' as const, date: '2026-05-04T10:12:00.000Z' },
    ...{
      added: '2026-05-04',
      from: '',
      to: '',
      cc: '',
      subject: '[NCR-001] Crack',
      text: '',
      attachments: [],
      file: '',
    },
  }
  const ncrs = [ncr('a', 'NCR-001'), ncr('b', 'NCR-001', { projectId: 'q' })]
  await using app = await openApp({ data: { ...data, ncrs, mail: [asked] } })
  // The first answers the subject that q sent. The second has just the number and goes to project
  // p, and the third names the job of q in its subject.
  await drop(app, {
    'a.eml': eml('RE: [NCR-001] Crack', 'Accepted.'),
    'b.eml': eml('NCR-001', 'Any news?'),
    'c.eml': eml('NCR-001, job V-2204', 'Any news?'),
  })
  await app.hears('3 emails added to their threads')
  const { mail } = await app.saved()
  // The first email is the one that was there from the start.
  assert.deepEqual(
    mail.slice(1).map(({ recKey, projectId }) => [recKey, projectId]),
    [
      ['ncr:b', 'q'],
      ['ncr:a', 'p'],
      ['ncr:b', 'q'],
    ],
  )
})

test('a message is moved, turned and removed without being lost', async () => {
  const text = 'Accepted.'
  // The message is stored as incoming although a colleague wrote it, which is what the turning
  // further down puts right.
  const mail = [
    {
      id: 'm',
      projectId: 'p',
      recKey: 'ncr:a',
      dir: 'in' as const,
      date: '2026-05-04T10:12:00.000Z',
      added: '2026-05-04',
    },
  ].map(one => ({
    from: 'QC <qc@firm.example>',
    to: '',
    cc: '',
    subject: 'NCR',
    text,
    attachments: [],
    file: '',
    ...one,
  }))
  await using app = await openApp({ data: { ...database({}), ncrs: [ncr('a', 'NCR-001'), ncr('b', 'NCR-002')], mail } })
  const { page } = app
  const threads = async () => (await app.saved()).mail.map(({ recKey, dir }) => [recKey, dir])
  await app.act('mail-go', { id: 'ncr:a' })
  // Skipping must leave the message on its thread, and the second round moves it. The check behind
  // the loop would show a message that was lost or doubled.
  for (const leave of ['[data-act=mail-ask-skip]', '[data-act=mail-ask-ok]']) {
    await app.act('mail-move', { id: 'm' })
    await page.click(leave)
  }
  assert.deepEqual(await threads(), [['ncr:b', 'in']])
  // Once this message counts as ours, so does its sender: the next email from the same address, in
  // capitals this time, is filed as outgoing without a click.
  await app.act('mail-flip', { id: 'm' })
  await drop(app, { 'own.eml': eml('NCR-002', 'x').replace('ann@client', 'QC@firm') })
  await app.hears('added to its thread')
  assert.deepEqual(await threads(), [
    ['ncr:b', 'out'],
    ['ncr:b', 'out'],
  ])
  await app.act('mail-del', { id: 'm' })
  assert.equal((await threads()).length, 1)
  // Undo brings the removed message back, so there are two again.
  await app.act('undo')
  assert.equal((await threads()).length, 2)
})

test('an e-mail to the client waits in the mail program, with the report and the files', async () => {
  // The file picker returns both names, but the test writes photo.jpg alone, so gone.jpg cannot be
  // read.
  await using app = await openApp({
    data: { ...database({}), ncrs: [ncr('a', 'NCR-001')] },
    dialogs: { open: ['photo.jpg', 'gone.jpg'] },
  })
  const { page } = app
  writeFileSync(join(app.folder, 'photo.jpg'), 'a photo')
  await app.act('mail-go', { id: 'ncr:a' })
  // What was typed into the NCR is saved first, and goes along.
  await page.type('#recordForm [name=description]', 'Crack of 20 mm.')
  await app.act('mail-new', { key: 'ncr:a' })
  await page.waitForSelector('#mailForm')
  // Neither the thread, the record nor the client log knows an address, so To is empty and nothing
  // may be sent.
  await page.click('[data-act=mail-send]')
  assert.deepEqual(await app.texts('.field-error'), ['Enter the client email address'])
  await page.type('[name=to]', 'ann@client.example')
  await page.click('[data-act=mail-attach]')
  await page.waitForSelector('#modal ::-p-text(gone.jpg)')
  // The second call must not make a second draft; the one saved email and the one opened file
  // below prove it.
  await app.act('mail-send')
  await app.act('mail-send')
  await page.waitForSelector('#recordForm')
  assert.deepEqual(await app.texts('#failures span'), ['Not attached, as they could not be read: gone.jpg'])
  const { ncrs, mail } = await app.saved()
  // The draft alone moves the NCR on: logDraft() calls the `sent` hook of its kind, which sets the
  // status and the day.
  assert.deepEqual([ncrs[0]!.status, ncrs[0]!.sentToClient?.length, mail.length], ['Awaiting client', 10, 1])
  assert.equal(app.opened.length, 1)
  const draft = await PostalMime.parse(readFileSync(app.opened[0]!))
  assert.equal(draft.subject, '[NCR-001] Nonconformance report — Crack a — Boiler house')
  // The description was typed just before mail-new, so finding it here shows that the record was
  // saved before the letter was made.
  assert.match(draft.text!, /NCR-001\.\n\nCrack of 20 mm\.\n\nProposed disposition: to be agreed\./)
  // The picked file comes first and the report of the NCR, as a PDF, behind it. The unreadable
  // file is left out and the draft is still made.
  assert.deepEqual(
    draft.attachments.map(({ filename }) => filename),
    ['photo.jpg', 'NCR-001.pdf'],
  )
})

test('the question where an e-mail belongs waits until an open review is done', async () => {
  await using app = await openApp({ data: { ...database({}), ncrs: [ncr('a', 'NCR-001')] } })
  const { page } = app
  // A certificate opens a review, which must not be replaced by what the next drop wants to ask.
  await drop(app, { 'rosa.txt': 'This is to certify that Rosa Lind\nis a Certified Welding Inspector' })
  await page.waitForSelector('#review')
  // The first email has a thread and is filed at once behind the review. The second has none, and
  // its question has to wait until Escape closes the review.
  await drop(app, { 'a.eml': eml('RE: NCR 1', 'Accepted.'), 'b.eml': eml('Lunch', 'Today?') })
  await app.hears('email added to its thread')
  assert.ok(await page.$('#review'))
  await page.keyboard.press('Escape')
  await page.waitForSelector('#whereForm')
})

test('an RFI is raised from an e-mail, answered on its thread, and closed with the answer', async () => {
  await using app = await openApp({ data: database({}) })
  const { page } = app
  // Neither subject names a record, so both emails have to be asked about.
  await drop(app, { 'first.eml': eml('Lunch', 'Today?'), 'q.eml': eml('Support spacing', 'Which spacing holds?') })
  await page.waitForSelector('#whereForm')
  // After two clicks on skip there is still a question open, and the RFI made from it gets the
  // subject "Support spacing", as the reply below shows.
  await page.click('[data-act=mail-ask-skip]', { count: 2 })
  await (await page.waitForSelector('#modal ::-p-text(New RFI from this email)'))!.click()
  await app.hears('RFI-001 created from the email')
  const { id } = (await app.saved()).client[0]!
  await app.act('mail-go', { id: `client:${id}` })
  await page.click('[data-act=mail-reply]')
  await page.waitForSelector('#mailForm')
  const value = (name: string) => page.$eval(`#mailForm [name=${name}]`, field => (field as HTMLInputElement).value)
  // The address comes from the last incoming email, and the subject gains the number in brackets,
  // by which the next answer finds its way back.
  assert.deepEqual([await value('to'), await value('subject')], ['ann@client.example', 'RE: [RFI-001] Support spacing'])
  // setRangeText() fires no input event, so the test sends one itself, as typing would. Position 0
  // puts the words above the greeting.
  await page.$eval('#mailForm [name=body]', field => {
    const area = field as HTMLTextAreaElement
    area.setRangeText('5 m, see the specification.\n', 0, 0)
    area.dispatchEvent(new Event('input', { bubbles: true }))
  })
  await page.click('[data-act=mail-send]')
  // The client raised this RFI, so an outgoing email is the answer, and the button says that we
  // have answered.
  await (await page.waitForSelector('#modal ::-p-text(We have answered — close)'))!.click()
  await app.hears('RFI-001 closed')
  const [item] = (await app.saved()).client
  // Our own words get no "Client: " in front, and the quoted question is cut off. The greeting and
  // the signature stay, the latter without a name as none is set.
  assert.deepEqual(
    [item!.status, item!.origin, item!.responded.length, item!.response],
    ['Closed', 'Client', 10, '5 m, see the specification.\nHello,\n\nRegards,'],
  )
  assert.deepEqual(await app.texts('#client-register tbody td b'), ['RFI-001'])
})

test('an RFI that was answered takes a later answer over, and keeps the former one', async () => {
  const rfi = {
    id: 'r',
    projectId: 'p',
    ref: 'RFI-001',
    type: 'RFI',
    origin: 'Us',
    subject: 'Spacing',
    status: 'Closed',
  }
  // Answered in March and closed. The email dropped below is from 4 May, later than that, so the
  // closed item offers the button again.
  const client = [{ ...rfi, response: 'Client: 5 m', responded: '2026-03-02' }]
  await using app = await openApp({ data: { ...database({}), client } as Partial<Database> })
  await drop(app, { 'again.eml': eml('RE: RFI-001', 'Make it 6 m.') })
  await app.hears('1 email added to its thread')
  await app.act('mail-go', { id: 'client:r' })
  await app.page.locator('#modal ::-p-text(Take the latest email as the answer)').click()
  await app.hears('RFI-001 closed')
  const [item] = (await app.saved()).client
  // The new answer stands on top and the former one below it, with the day on which it stopped
  // being valid.
  assert.equal(item!.response, 'Client: Make it 6 m.\n\nAnswer until 2026-05-04: Client: 5 m')
  // The day is that of the email and not the day on which the button was pressed.
  assert.equal(item!.responded, '2026-05-04')
})

test('who may file e-mails and not change NCRs keeps the e-mail', async () => {
  const ncrs = [ncr('a', 'NCR-001', { status: 'Awaiting client' })]
  // Both members work on the same data, each in an app of their own: what Bob files has to reach
  // Ann.
  await twoMembers({ ...database({}), ncrs }, async (ann, bob) => {
    await ann.act('go', { v: 'sharing' })
    await (await ann.page.waitForSelector('[aria-label="Role of Bob"]'))!.select('doccontrol')
    // He has his new role once the screens that it does not need are gone.
    await bob.page.waitForFunction(() => !document.querySelector('#nav [data-v=ncr]'))
    await bob.act('go', { v: 'mail' })
    // NCR-001 is waiting for the client, so this answer would normally be noted on the NCR. Bob's
    // role may not change it, and putOn() then leaves the record alone and keeps the email.
    await drop(bob, { 'answer.eml': eml('RE: NCR-001', 'Accepted.') })
    await ann.act('go', { v: 'mail' })
    await ann.page.waitForSelector('#threads ::-p-text(NCR-001)')
    // No failure may show up on Bob's side, as one would if the app had tried a change that his
    // role does not allow.
    assert.deepEqual(await bob.texts('#failures span'), [])
  })
})
