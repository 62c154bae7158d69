/*
 * Drives the whole app through its page to check two tabs of the documents screen, links and
 * transmittals. Each test opens an app with a small database of its own, fills in the form in the
 * dialog, first with input that must be refused, and then looks at what reached the outside: the
 * address that was opened, or the CSV file on disk. As the app is held by "await using", it is
 * closed at the end of a test, even when an assertion fails.
 */
import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { openApp } from '../../../base/desktop/testing/open-app.ts'
import { today } from '../../../base/kernel/common/days.ts'
import { database, exam, weld } from '../../welding/testing/records.ts'

test('a link opens in the browser, and is kept only with a whole address', async () => {
  await using app = await openApp({ data: database({}) })
  const { page } = app
  await app.act('go', { v: 'docs' })
  await page.click('.nothing-yet .main-action')
  await page.type('#modal [name=title]', 'Drawings')
  // One address has the wrong scheme, the other a space in its path. Each is refused with the same
  // message, and the dialog stays open for the next try.
  for (const address of ['http://docs.example.com/a', 'https://docs.example.com/a b']) {
    await page.locator('#modal [name=url]').fill(address)
    await page.click('[data-act=save-record]')
    assert.deepEqual(await app.texts('.field-error'), ['Give a title and a full https:// address'], address)
  }
  // The scheme may be typed in capitals; the address that is opened has it in small letters.
  await page.locator('#modal [name=url]').fill('HTTPS://docs.example.com/a')
  await page.click('[data-act=save-record]')
  await page.click('[data-act=link-open]')
  await app.saved()
  assert.deepEqual(app.opened, ['https://docs.example.com/a'])
})

test('a transmittal lists each report once, and stays as it was sent', async () => {
  // The comma and the quotes in the drawing's name make the CSV prove its quoting.
  const report = { ndeMethod: 'RT', ndeResult: 'Accept', ndeReport: 'RT-1', drawing: 'ISO-1, "A"' } as const
  // Both welds carry RT-1, which must give one line, and the second adds PT-7.
  const welds = [weld('W-1', report), weld('W-2', { ...report, exams: [exam('PT', 'Accept', { report: 'PT-7' })] })]
  await using app = await openApp({ data: database({ welds }), dialogs: { save: null } })
  const { page } = app
  await app.act('go', { v: 'docs' })
  await app.act('docs-tab', { v: 'transmittals' })
  await page.click('.nothing-yet .main-action')
  await page.type('#modal [name=to]', 'Client')
  await page.click('[data-act=save-record]')
  assert.deepEqual(await app.texts('.field-error'), ['Tick what to include'])
  await page.click('#modal [value=nde]')
  await page.click('[data-act=save-record]')
  await page.waitForSelector('#transmittalList')

  // The file was not saved when it was made.
  app.dialogs.save = 'TR-001.csv'
  await page.click('[data-act=tr-csv]')
  await app.hears('Transmittal saved')
  const sent = (await app.saved()).transmittals[0]
  assert.equal(sent?.number, 'TR-001')
  const line = (...cells: string[]) => ['TR-001', today(), 'Client', 'For approval', ...cells].join(',')
  assert.deepEqual(readFileSync(join(app.folder, 'TR-001.csv'), 'utf8').split('\r\n'), [
    'Transmittal,Date,To,Purpose,Item,Document No,Title,Revision,Type',
    line('1', 'RT-1', '"RT report — ISO-1, ""A"""', '0', 'NDE reports'),
    line('2', 'PT-7', '"PT report — ISO-1, ""A"""', '0', 'NDE reports'),
  ])
})
