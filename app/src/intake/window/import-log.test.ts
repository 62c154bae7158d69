/*
 * Drops logs on the opened app and compares what the dialog foretells with what is then saved. The
 * tests cover two files in a row with an undo, units given in headings, weld numbers that repeat,
 * and the app's own export read back. Each drop is followed by a wait for the dialog, because
 * `import-go` does nothing until an import is pending.
 */
import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { utils, write } from '@e965/xlsx'
import { openApp } from '../../desktop/testing/open-app.ts'
import { database, weld } from '../../welding/testing/records.ts'
import { drop } from '../testing/papers.ts'

/**
 * Each inner array is one row from the top of the sheet, so title rows can be placed above the
 * header.
 */
const workbook = (sheets: Record<string, string[][]>): Uint8Array => {
  const book = utils.book_new()
  for (const [name, rows] of Object.entries(sheets)) utils.book_append_sheet(book, utils.aoa_to_sheet(rows), name)
  return new Uint8Array(write(book, { type: 'buffer', bookType: 'xlsx' }))
}

test('dropped logs are imported one after the other, each with one step back', async () => {
  await using app = await openApp({
    data: database({ welds: [weld('W-1', { heat1: 'K1' })] }, { lineClasses: [{ lineClass: 'B2' }] }),
  })
  // The cover sheet and the title row are there to be passed over: the import must settle on the
  // second sheet and on its second row as header.
  const log = workbook({
    Cover: [['Northmoor Energy'], ['Weld log']],
    Welds: [
      ['Weld log of unit 7'],
      ['Cap Welder', 'JT #', 'ISO No', 'Root Welder', 'Heat No', 'Size', 'Date Welded', 'RT Result'],
      ['D102', 'W-1', 'ISO-1', 'D101', '', '4', '2026-06-01', 'Acc'],
      ['D102', 'W-2', 'ISO-1', 'D101', 'K2', '6', '2026-06-02', 'Rej'],
    ],
  })
  // The same line twice: one is added, the other is reported as already recorded.
  const continuity = 'Welder stamp;Process;Date used;Job\nD101;GTAW;04.06.2026;J-7\nD101;GTAW;04.06.2026;J-7\n'
  await drop(app, { 'log.xlsx': log, 'continuity.csv': continuity })
  await app.page.waitForSelector('#importForm')
  assert.deepEqual(await app.texts('#dialogTitle'), ['Upload weld log: log.xlsx'])
  assert.match(
    (await app.texts('dialog')).join(),
    /Rows found: 2 · 1 of them is in the log now.*Stamps from Cap Welder are added/,
  )
  await app.act('import-go')
  assert.equal(await app.said(), 'Weld log: 1 added, 1 updated Undo')
  const [first, second] = (await app.saved()).welds
  // The blank heat cell wipes out K1, since a matched column replaces what stands there. The cap
  // welder's stamp follows the root welder's, although its column comes first.
  assert.deepEqual([first?.heat1, first?.welders, first?.ndeResult], ['', 'D101/D102', 'Accept'])
  assert.deepEqual([second?.weldNo, second?.weldDate, second?.ndeResult], ['W-2', '2026-06-02', 'Reject'])

  // Both dialogs contain `#importForm`, so only the title shows that the second one has opened.
  await app.page.waitForFunction(() => document.querySelector('#dialogTitle')?.textContent?.includes('continuity'))
  await app.act('import-go')
  assert.equal(await app.said(), 'Continuity log: 1 added, 1 already recorded Undo')
  // Undo takes back the continuity rows alone; the two welds of the first import stay.
  await app.act('undo')
  assert.deepEqual((await app.saved()).continuity, [])
  assert.equal((await app.saved()).welds.length, 2)
})

test('a heading tells the unit of its cells, and welds that repeat are told beforehand', async () => {
  await using app = await openApp({ data: database({}) })
  await drop(app, { 'log.csv': 'Weld no.;ISO No;DN;Wall thickness (mm)\nW-9;ISO-1;50;5.54\n' })
  await app.page.waitForSelector('#importForm')
  await app.act('import-go')
  const { welds } = await app.saved()
  // DN 50 is stored as size 2, and 5.54 mm / 25.4 gives 0.218 in.
  assert.deepEqual([welds[0]?.size, welds[0]?.thk], ['2', '0.218'])

  // Without a column for drawings, the second weld 1 counts as a repeat of the first.
  await drop(app, { 'sheets.csv': 'Weld no.;Welder;Date\n1;D101;2026-06-01\n1;D102;2026-06-02\n' })
  await app.page.waitForSelector('#importForm')
  assert.match(
    (await app.texts('dialog')).join(),
    /Rows found: 2 · 1 row repeats a weld .* Match the column of the drawings/,
  )
})

test('the weld log that the app exports comes back without a change', async () => {
  await using app = await openApp({ dialogs: { save: 'log.xlsx' } })
  await app.act('demo')
  const before = (await app.saved()).welds
  await app.act('export-log')
  // The file is read back only after the toast has reported the export as done.
  await app.page.waitForFunction(() => document.querySelector('#toast')?.getAttribute('data-said') === 'Exported')
  await drop(app, { 'log.xlsx': readFileSync(join(app.folder, 'log.xlsx')) })
  await app.page.waitForSelector('#importForm')
  await app.act('import-go')
  assert.equal(await app.said(), `Weld log: 0 added, ${before.length} updated Undo`)
  // Blank values are dropped on both sides, so a field that is missing equals one that is empty.
  const filled = (welds: object[]) =>
    welds.map(weld => Object.fromEntries(Object.entries(weld).filter(([, value]) => value)))
  assert.deepEqual(filled((await app.saved()).welds), filled(before))
})
