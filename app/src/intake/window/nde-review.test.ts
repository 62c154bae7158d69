/*
 * Drives the opened app from dropped PDFs to saved welds and compares what the user reads on the
 * way with what is stored at the end. Each test fills the database with welds, prints reports that
 * name them by number, drops these and waits for the review dialog before touching it. The saved
 * records are read only after the message about the applied results has been checked.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openApp } from '../../desktop/testing/open-app.ts'
import { database, weld } from '../../welding/testing/records.ts'
import { drop, ndeReport, printed } from '../testing/papers.ts'

test('dropped NDE reports are checked against the weld log and applied, an old reject stays on record', async () => {
  const welds = [
    weld('W-1', { ndeSelected: true, ndeMethod: 'RT', ndeResult: 'Reject', ndeReport: 'RT-90', ndeDate: '2026-05-20' }),
    weld('W-2', { ndeSelected: true, ndeMethod: 'RT' }),
    weld('W-3'),
  ]
  await using app = await openApp({ data: database({ welds }) })
  const rt = printed(
    ndeReport({}, [
      ['W-1', 'ISO-1', 'D101', 'Accept'],
      ['W-2', 'ISO-1', 'D101', 'Reject'],
      ['W-9', 'ISO-1', 'D101', 'Accept'],
    ]),
  )
  const pt = printed(ndeReport({ method: 'Liquid Penetrant', number: 'PT-7' }, [['W-3', 'ISO-1', 'D101', 'Accept']]))
  // Two readable reports and two files that fail in different ways: one is a bare PDF header, the
  // other is of a kind that is not recognised. They must not keep the reports from being reviewed.
  await drop(app, { 'rt.pdf': await rt, 'pt.pdf': await pt, 'cut.pdf': '%PDF-1.7', 'photo.heic': 'x' })
  await app.page.waitForSelector('#review')
  assert.deepEqual(await app.texts('.review-head b'), ['RT RT-101', 'PT PT-7'])
  assert.match(
    (await app.texts('#review')).join(),
    /was Reject · RT-90.*pending.*so not applied: W-9.*adds PT to the weld/,
  )
  assert.deepEqual(await app.texts('#failures p'), [
    "Couldn't read cut.pdf (it is damaged or no PDF: ask for it again)",
    "Couldn't tell what photo.heic is — use the upload buttons for it.",
  ])
  await app.act('review-save')
  // W-1, W-2 and W-3 make the three; W-9 is not in the log and does not count. The one reject is
  // W-2.
  assert.match((await app.said()) ?? '', /^NDE: 3 weld results applied — 1 reject: progressive examination/)

  const [first, second, third] = (await app.saved()).welds
  assert.deepEqual([first?.ndeResult, first?.ndeReport, first?.ndeTech], ['Accept', 'RT-101', 'Ann Moss'])
  assert.deepEqual(first?.ndeHistory, [{ method: 'RT', result: 'Reject', report: 'RT-90', date: '2026-05-20' }])
  assert.match(first?.ndeDoc ?? '', /^inbox\/\w+-rt\.pdf$/)
  assert.equal(second?.ndeResult, 'Reject')
  // W-3 was not selected for NDE, so its PT goes into the added exams and its main result stays
  // empty.
  assert.deepEqual([third?.ndeResult, third?.exams?.[0]?.method, third?.exams?.[0]?.report], [undefined, 'PT', 'PT-7'])
})

test('a hundred results are checked with the keyboard alone', async () => {
  // Position 60 is W-61, the only row without a result, hence 99 to apply.
  const rows = Array.from({ length: 100 }, (_, at) => [`W-${at + 1}`, 'ISO-1', 'D101', at === 60 ? '' : 'Accept'])
  await using app = await openApp({ data: database({ welds: rows.map(([weldNo = '']) => weld(weldNo)) }) })
  const { keyboard } = app.page
  await drop(app, { 'rt.pdf': await printed(ndeReport({}, rows)) })
  await app.page.waitForSelector('#review')
  assert.deepEqual(await app.texts('dialog .main-action'), ['Apply 99 results'])
  // From the first field past the header to the rows, then down to the one without a result.
  const inUse = () => app.page.evaluate(() => document.activeElement?.closest('tr')?.textContent?.match(/W-\d+/)?.[0])
  while ((await inUse()) !== 'W-1') await keyboard.press('Tab')
  // Unticks W-1, which leaves 98; the Tab then moves on to the field in which the arrows change
  // rows.
  await keyboard.press('Space')
  await keyboard.press('Tab')
  for (let at = 1; at <= 60; at++) await keyboard.press('ArrowDown')
  assert.equal(await inUse(), 'W-61')
  // The letter chooses Reject for W-61, so the count returns from 98 to 99.
  await keyboard.press('r')
  assert.deepEqual(await app.texts('dialog .main-action'), ['Apply 99 results'])
  await keyboard.down('Control')
  await keyboard.press('Enter')
  await keyboard.up('Control')
  assert.match((await app.said()) ?? '', /^NDE: 99 weld results applied — 1 reject/)
  const { welds } = await app.saved()
  assert.deepEqual([welds[0]?.ndeResult, welds[1]?.ndeResult, welds[60]?.ndeResult], [undefined, 'Accept', 'Reject'])
})
