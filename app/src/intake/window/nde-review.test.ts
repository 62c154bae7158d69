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
  assert.match((await app.said()) ?? '', /^NDE: 3 weld results applied — 1 reject: progressive examination/)

  const [first, second, third] = (await app.saved()).welds
  assert.deepEqual([first?.ndeResult, first?.ndeReport, first?.ndeTech], ['Accept', 'RT-101', 'Ann Moss'])
  assert.deepEqual(first?.ndeHistory, [{ method: 'RT', result: 'Reject', report: 'RT-90', date: '2026-05-20' }])
  assert.match(first?.ndeDoc ?? '', /^inbox\/\w+-rt\.pdf$/)
  assert.equal(second?.ndeResult, 'Reject')
  assert.deepEqual([third?.ndeResult, third?.exams?.[0]?.method, third?.exams?.[0]?.report], [undefined, 'PT', 'PT-7'])
})
