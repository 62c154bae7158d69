/*
 * Drives the whole application through one round with the client: a plan is built and issued, an
 * answer with a marked-up workbook is dropped in, and the workbook is opened from the thread. Each
 * step needs the one before, as the answer is matched to a plan that must already have been sent.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { utils, write } from '@e965/xlsx'
import { openApp } from '../../../base/desktop/testing/open-app.ts'
import { drop } from '../../intake/testing/papers.ts'
import { database } from '../../welding/testing/records.ts'

test('the plan that was sent and the client’s answer stand on its thread, whose workbook is merged from there', async () => {
  await using app = await openApp({ data: database({}) })
  const { page } = app
  await app.act('go', { v: 'itp' })
  await app.act('itp-build')
  await app.act('itp-issue')
  await page.type('[name=to]', 'ann@client.example')
  await page.click('[data-act=save-fields]')
  await app.hears('Email draft opened')

  const book = utils.book_new()
  // Only the row to change is sent back. Its ID names the activity, so the empty Activity does not
  // matter: the dialog still shows the plan's own wording.
  utils.book_append_sheet(book, utils.json_to_sheet([{ ID: 'vt', Activity: '', Client: 'H' }]), 'ITP')
  // The empty string ends the headers; the encoded workbook follows it.
  const answer = [
    'From: Ann Lee <ann@client.example>',
    'Subject: RE: For approval: ITP-BOIL-001 Rev 0',
    'Content-Type: application/vnd.ms-excel; name="ITP – markup.xlsx"',
    'Content-Disposition: attachment',
    'Content-Transfer-Encoding: base64',
    '',
    Buffer.from(write(book, { type: 'buffer', bookType: 'xlsx' })).toString('base64'),
  ]
  await drop(app, { 'answer.eml': answer.join('\n') })
  await app.hears('1 email added to its thread')
  // Two entries: the draft logged at issue and the client's answer.
  await page.click('[data-act=itp-tab] ::-p-text(Correspondence (2))')
  assert.deepEqual(await app.texts('.mail .tag'), ['Draft created', 'From client'])
  await page.click('[data-act=mail-markup]')
  await page.waitForSelector('[data-act=itp-markup-ok]')
  // The dash in the attachment's name has become an underscore here.
  assert.deepEqual(await app.texts('#modal h2'), ['Client markup: ITP _ markup.xlsx'])
  assert.deepEqual(await app.texts('#modal tbody tr'), ['Visual examination of completed welds S → H—'])
})
