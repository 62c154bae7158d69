/*
 * Drives the whole app through drops of text papers and checks what the review shows, what it
 * refuses and what ends up in the saved data. Each test opens an app of its own with its own
 * records, so none depends on another. Within a test the steps build on each other: a review has
 * to be saved before the dialog of the next group opens. The expected values come from the
 * fixtures, so a change to those papers can break the assertions here.
 */
import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { openApp } from '../../../base/desktop/testing/open-app.ts'
import { database } from '../../welding/testing/records.ts'
import { drop } from '../testing/papers.ts'

/**
 * The path is resolved from the folder of this test, so it does not matter where the run was
 * started.
 */
const paper = (path: string): string =>
  readFileSync(join(import.meta.dirname, '../../../papers/readers/fixtures', path), 'utf8')

test('forms and certificates are reviewed group after group, and refused while they lack what matters', async () => {
  // She is on record in lower case and with an expired date of the same certificate, so that the
  // paper has to update her entry and not add a second person.
  const staff = [
    {
      id: 's',
      name: 'rosa lind',
      role: 'QC Lead',
      company: '',
      email: '',
      phone: '',
      certs: [{ type: 'CWI', expires: '2025-04-01' }],
    },
  ]
  await using app = await openApp({ data: { ...database({}), staff } })
  const { page } = app
  // Waiting for the title is needed because the next dialog opens only some time after the save of
  // the one before.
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
  // Three clicks select the whole number and Backspace empties it by real key presses, as a user
  // would do it.
  await number.click({ count: 3 })
  await page.keyboard.press('Backspace')
  await app.act('review-save')
  assert.equal(await app.said(), '1 form still needs a WPS number')
  await number.fill('WPS-77')
  await app.act('review-save')
  // The text of the message includes the label of its Undo button.
  assert.equal(await app.said(), 'WPS: 1 added, 0 updated Undo')

  await next('Review WPQ forms (1)')
  // A row that names no known process would be lost without a word.
  await app.act('review-add-row', { i: '0' })
  // Nothing is clicked before typing, so this also checks that the new row has the focus in its
  // process field.
  await page.keyboard.type('Brazing')
  await app.act('review-save')
  assert.equal(await app.said(), '1 form still needs a welder stamp and process')
  // Once unticked, the row with the unknown process no longer counts, and the same form can be
  // saved.
  await page.locator('#review tbody tr:last-child [type=checkbox]').click()
  await app.act('review-save')
  assert.match((await app.said()) ?? '', /^WPQ: 1 new welder, \d qualifications? added, 0 updated/)

  await next('Review certificates (1)')
  // The first text shows that the person was matched despite the different case, the second the
  // date that will be replaced.
  assert.deepEqual(await app.texts('.review :is(.tag, small)'), ['adds to rosa lind', 'was 2025-04-01'])
  await app.act('review-save')
  assert.equal(await app.said(), 'Certificates: 1 certificate saved Undo')

  const saved = await app.saved()
  assert.match(saved.wps.find(row => row.number === 'WPS-77')?.doc ?? '', /^inbox\/\w+-wps\.txt$/)
  // One person with one certificate: the number was added to the entry that was there.
  assert.deepEqual(
    [saved.staff.length, saved.staff[0]?.certs.length, saved.staff[0]?.certs[0]?.number],
    [1, 1, '2203114'],
  )
  assert.deepEqual(
    saved.projects[0]?.team?.map(({ staffId, role }) => [staffId, role]),
    [['s', 'QC Lead']],
  )
})

// The two records and the two tests are chosen so that "was", "stays" and no note at all each
// occur.
test('what the registers say now stands beside each value that a form changes, whatever its number becomes', async () => {
  const old = { process: 'GTAW/SMAW', pNos: '1', thkMin: '0.0625', thkMax: '0.75', pqr: 'PQR-1' }
  const wps = [
    { id: 'a', number: 'WPS-1-1-BA-03', revision: '1', basis: 'SWPS', ...old },
    { id: 'b', number: 'WPS-9', revision: 'C', ...old },
  ]
  // The date on the form lies between these two. It replaces the GTAW test and is kept out for
  // SMAW, where the register has a later one.
  const quals = [
    { process: 'GTAW', qualDate: '2019-02-01', maxThk: '0.2' },
    { process: 'SMAW', qualDate: '2022-02-01', maxThk: '1' },
  ]
  const welders = [{ id: 'k', stamp: 'K 207', name: 'T. Penrose', company: '', quals }]
  await using app = await openApp({ data: { ...database({}), wps, welders } })
  const { page } = app
  const stands = (key: string) => app.texts(`label:has([data-k=${key}]) small`)
  const form = paper('wps/asme-qw-482.txt')
  // Two revisions of one procedure in a single drop, the second made from the first by turning its
  // revision 2 into 3.
  await drop(app, {
    'rev2.txt': form,
    'rev3.txt': form.replaceAll(/Revision No. {3}2|Rev. {3}2/g, text => text.replace('2', '3')),
    'wpq.txt': paper('wpq/asme-qw-484a.txt'),
  })
  await page.waitForSelector('#review')
  // The later of two papers replaces what the first one gave.
  assert.deepEqual(await stands('revision'), ['was 1', 'was 2'])
  // The process is the same on both sides, so nothing stands beside it. The form leaves the basis
  // open, so the one in the register is kept.
  assert.deepEqual([await stands('process'), await stands('basis')], [[], ['stays SWPS', 'stays SWPS']])
  const number = page.locator('#review [data-i="0"][data-k=number]')
  // In lower case, to show that the case does not matter. The first card is now compared with
  // WPS-9 at revision C, and the second no longer has a paper before it, so it goes back to "was
  // 1".
  await number.fill('wps-9')
  assert.deepEqual(await stands('revision'), ['was C', 'was 1'])
  // No record has this number, so the first card loses its note and only that of the second is
  // left.
  await number.fill('WPS-10')
  assert.deepEqual(await stands('revision'), ['was 1'])
  await app.act('review-save')
  // WPS-9 is unchanged although its number stood in the field for a while: the trials for the
  // cards leave the register alone.
  assert.deepEqual(
    (await app.saved()).wps.map(({ number, revision, basis }) => [number, revision, basis]),
    [
      ['WPS-1-1-BA-03', '3', 'SWPS'],
      ['WPS-9', 'C', undefined],
      ['WPS-10', '2', undefined],
    ],
  )

  await page.waitForFunction(() => document.querySelector('#dialogTitle')?.textContent?.includes('WPQ'))
  assert.deepEqual([await stands('name'), await stands('qualDate')], [['stays T. Penrose'], ['was 2019-02-01']])
  assert.deepEqual(await app.texts('#review tbody td:last-child'), ['2019-02-01', '2022-02-01 stays'])
  // The replaced GTAW limit reads "was", the SMAW limit of the later test "stays".
  assert.deepEqual(await app.texts('#review tbody small'), ['was 0.2', 'stays 1'])
  // The next welder who gets a stamp is not qualified by the tests of the one before.
  await page.locator('#review [data-k=name]').fill('Ann Reid')
  await app.act('review-save')
  await app.hears('K 207 is the stamp of T. Penrose, not of Ann Reid')
  // The refused save must leave the tests of the first holder just as they were.
  assert.deepEqual((await app.saved()).welders[0]?.quals, quals)
})

test('of several certificates in one file each has a card of its own, and a failed test is left out', async () => {
  await using app = await openApp({ data: database({ welders: [] }) })
  const failed = 'WELDER TEST RECORD\nWelder   Ray Tobin   Stamp   RT1\nProcess   SMAW\n☐ Qualified ☒ Disqualified'
  // The form feed parts the pages, so a single file holds three forms, with the failed one in the
  // middle.
  await drop(app, { 'all.txt': [paper('wpq/asme-qw-484a.txt'), failed, paper('wpq/boxes.txt')].join('\n\f\n') })
  await app.page.waitForSelector('#review')
  // The tags come in the order of the forms in the file.
  assert.deepEqual(await app.texts('#dialogTitle, #review .review-head .tag'), [
    'Review WPQ forms (3)',
    ...['new welder', 'test not passed', 'new welder'],
  ])
  await app.act('review-save')
  // The failed test was unticked from the start, so RT1 is missing although nobody touched its
  // card.
  assert.deepEqual(
    (await app.saved()).welders.map(({ stamp }) => stamp),
    ['K207', 'AOD'],
  )
})
