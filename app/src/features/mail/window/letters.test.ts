/*
 * Drops text papers on a running app and checks which client items, emails and answers are saved.
 * The fixtures come in through paper() and drop(), hears() waits for the message that the user
 * gets, and saved() reads the stored data. It is one long test on one database: every step builds
 * on the items and emails that the steps before it left, so their order matters.
 */
import assert from 'node:assert/strict'
import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { openApp } from '../../../base/desktop/testing/open-app.ts'
import { drop } from '../../intake/testing/papers.ts'
import { database } from '../../welding/testing/records.ts'

const paper = (name: string) =>
  readFileSync(join(import.meta.dirname, '../../../papers/readers/fixtures', name), 'utf8')

test('a dropped RFI form opens its item, a letter about it joins the thread, and NCRs are reviewed', async () => {
  await using app = await openApp({ data: database({}) })
  const { page } = app
  const rfi = paper('letter/rfi-form.txt')
  const letter =
    'Redwood Refining\n\n30 July 2026\n\nSubject: Your RFI-014\n\nDear Sir,\n\nwe confirm 5 m.\n\nYours faithfully,\nJane Roe'
  // The RFI comes a second time with its answer.
  const asked = rfi.slice(0, rfi.indexOf('5 m. Drawing'))
  // The letter is dropped first but sorted behind the forms: asked.txt opens RFI-014, rfi.txt
  // closes it with the answer, and the letter then finds the item.
  await drop(app, { 'a letter.txt': letter, 'asked.txt': asked, 'rfi.txt': rfi })
  await app.hears('3 emails added to their threads')
  // An answer that the item already holds changes nothing. The email keeps its plain subject and
  // so counts as the same message as the question.
  await drop(app, { 'again.txt': rfi })
  await app.hears('1 email already loaded')
  // Months later the client takes his answer back, and somebody finds a copy of the former one.
  await drop(app, { 'changed.txt': rfi.replace('5 m. Drawing will be revised', '6 m hold') })
  await app.hears('1 email added to its thread')
  await page.waitForSelector('#failures ::-p-text(RFI-014 has another answer now)')
  // The former answer is in the response already, so the old copy does not push the newer one
  // down.
  await drop(app, { 'found.txt': rfi })
  await app.hears('1 email already loaded')
  const { client, mail } = await app.saved()
  // The group in the pattern keeps "Answer until" as a part of its own, so the split gives three
  // parts: the new answer, these words and the former answer. The day is matched but not compared.
  const [now, until, before] = client[0]!.response.split(/\n\n(Answer until) \S+: /)
  assert.deepEqual(
    client.map(({ ref, type, due, status }) => [ref, type, due, status]),
    [['RFI-014', 'RFI', '2026-08-05', 'Closed']],
  )
  assert.deepEqual([now, until, before], ['6 m hold.', 'Answer until', '5 m. Drawing will be revised.'])
  assert.deepEqual(
    mail.map(({ recKey, subject }) => [recKey, subject]),
    [
      [`client:${client[0]!.id}`, 'RE: support spacing on line 4"-P-2107-A1A [RFI-014]'],
      [`client:${client[0]!.id}`, 'Answered: RE: support spacing on line 4"-P-2107-A1A [RFI-014]'],
      [`client:${client[0]!.id}`, 'Your RFI-014'],
      [`client:${client[0]!.id}`, 'Answer 2: RE: support spacing on line 4"-P-2107-A1A [RFI-014]'],
    ],
  )

  // What names an NCR of the same folder waits for its review, and asks nothing.
  await drop(app, {
    'ncr.txt': paper('ncr/word-form.txt'),
    'reply.eml': 'From: ann@client.example\nSubject: RE: NCR-2026-031\n\nWe look into it.',
  })
  // The reply names an NCR that does not exist until the review is saved, and it joins the thread
  // right after that.
  await page.waitForSelector('#review')
  await page.click('[data-act=review-save]')
  await app.hears('1 email added to its thread')
  const [ncr] = (await app.saved()).ncrs
  assert.equal((await app.saved()).mail.at(-1)?.recKey, `ncr:${ncr!.id}`)
  assert.deepEqual([ncr!.docName, ncr!.status], ['ncr.txt', 'Awaiting client'])

  // Chosen for a record, papers that name no other way to it join its thread, too.
  writeFileSync(join(app.folder, 'approval.txt'), 'Redwood Refining\n\n3 March 2026\n\nDear Sir,\n\nwe accept it.')
  // Neither the subject "Yes" nor the text names a record; the key given to mail-add is what leads
  // it to the NCR.
  writeFileSync(join(app.folder, 'approval.eml'), 'From: ann@client.example\nSubject: Yes\n\nAccepted.')
  app.dialogs.open = ['approval.txt', 'approval.eml']
  await app.act('mail-add', { key: `ncr:${ncr!.id}` })
  await page.waitForFunction(() => document.querySelector('#ncr-register')?.textContent.includes('Reply needed'))
  await app.act('mail-go', { id: `ncr:${ncr!.id}` })
  // The reply from before and the two approvals make three.
  await page.waitForSelector('.thread ::-p-text(3 emails)')
})
