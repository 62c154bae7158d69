/*
 * Drives the opened app through three reviews started by one drop of papers: WPS forms, then WPQ
 * forms, then certificates. Each stage waits for the next dialog title, since a review opens only
 * once the one before it is saved. Two refusals are provoked on purpose, by emptying a number and
 * by adding a process nobody knows, and the saved data is compared at the end.
 */
import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { openApp } from '../../desktop/testing/open-app.ts'
import { database } from '../../welding/testing/records.ts'
import { drop } from '../testing/papers.ts'

const paper = (path: string): string => readFileSync(join(import.meta.dirname, '../../readers/fixtures', path), 'utf8')

test('forms and certificates are reviewed group after group, and refused while they lack what matters', async () => {
  const staff = [
    { id: 's', name: 'rosa lind', role: 'QC Lead', company: '', email: '', phone: '', certs: [{ type: 'CWI' }] },
  ]
  await using app = await openApp({ data: { ...database({}), staff } })
  const { page } = app
  const next = (title: string) =>
    page.waitForFunction(text => document.querySelector('#dialogTitle')?.textContent?.includes(text), {}, title)
  await drop(app, {
    'wps.txt': paper('wps/asme-qw-482.txt'),
    'wpq.txt': paper('wpq/asme-qw-484a.txt'),
    'cwi.txt':
      'American Welding Society\nThis is to certify that Rosa Lind\nis a Certified Welding Inspector\nCertificate No: 2203114\nExpires: 2028-04-01',
  })
  await next('Review WPS forms (1)')
  const number = page.locator('#review [data-k=number]')
  // Three clicks select the whole text, so that a single Backspace empties the field.
  await number.click({ count: 3 })
  await page.keyboard.press('Backspace')
  await app.act('review-save')
  assert.equal(await app.said(), '1 form still needs a WPS number')
  await number.fill('WPS-77')
  await app.act('review-save')
  assert.equal(await app.said(), 'WPS: 1 added, 0 updated Undo')

  await next('Review WPQ forms (1)')
  // A row that names no known process would be lost without a word.
  await app.act('review-add-row', { i: '0' })
  // No field is clicked first: the typing relies on the added row having taken the focus.
  await page.keyboard.type('Brazing')
  await app.act('review-save')
  assert.equal(await app.said(), '1 form still needs a welder stamp and process')
  // Unticking the row takes it out of the check, so the process read from the form can be saved
  // alone.
  await page.locator('#review tbody tr:last-child [type=checkbox]').click()
  await app.act('review-save')
  assert.match((await app.said()) ?? '', /^WPQ: 1 new welder, \d qualifications? added, 0 updated/)

  await next('Review certificates (1)')
  assert.deepEqual(await app.texts('.review .tag'), ['adds to rosa lind'])
  await app.act('review-save')
  assert.equal(await app.said(), 'Certificates: 1 certificate saved Undo')

  const saved = await app.saved()
  assert.match(saved.wps.find(row => row.number === 'WPS-77')?.doc ?? '', /^inbox\/\w+-wps\.txt$/)
  // The paper's number joins the CWI certificate that was there without one: still one person with
  // one certificate.
  assert.deepEqual(
    [saved.staff.length, saved.staff[0]?.certs.length, saved.staff[0]?.certs[0]?.number],
    [1, 1, '2203114'],
  )
  assert.deepEqual(
    saved.projects[0]?.team?.map(({ staffId, role }) => [staffId, role]),
    [['s', 'QC Lead']],
  )
})
