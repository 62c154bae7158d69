/*
 * Drives the opened app as a user would: papers are made, dropped on the window, corrected in the
 * review dialog and mostly applied, and the saved welds are compared with what the papers say. A
 * test opens its own app with its own database, so nothing carries over between tests, but within
 * one test a saved report does influence the next drop. The steps depend on order: the dialog has
 * to be there before its texts are read, and a typed value has to be left or redrawn before its
 * effect is looked at.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openApp } from '../../../base/desktop/testing/open-app.ts'
import { word } from '../../../papers/documents/testing/word.ts'
import { instrument } from '../../instruments/testing/records.ts'
import { database, weld } from '../../welding/testing/records.ts'
import { drop, ndeReport, printed, tableOf } from '../testing/papers.ts'

test('dropped NDE reports are checked against the weld log and applied, an old reject stays on record', async () => {
  const welds = [
    weld('W-1', { ndeSelected: true, ndeMethod: 'RT', ndeResult: 'Reject', ndeReport: 'RT-90', ndeDate: '2026-05-20' }),
    weld('W-2', { ndeSelected: true, ndeMethod: 'RT' }),
    weld('W-3'),
  ]
  await using app = await openApp({ data: database({ welds }), size: { width: 1300, height: 450 } })
  // Both prints are started here without waiting and awaited only at the drop, so they can run
  // side by side.
  const rt = printed(
    ndeReport({}, [
      ['W-1', 'ISO-1', 'D101', 'Accept'],
      ['W-2', 'ISO-1', 'D101', 'Reject'],
      ['W-9', 'ISO-1', 'D101', 'Accept'],
    ]),
  )
  const pt = printed(ndeReport({ method: 'Liquid Penetrant', number: 'PT-7' }, [['W-3', 'ISO-1', 'D101', 'Accept']]))
  // Two readable reports go together with a PDF that ends after its first line and a kind that is
  // not taken. The bad ones have to be named among the failures without holding up the review of
  // the others.
  await drop(app, { 'rt.pdf': await rt, 'pt.pdf': await pt, 'cut.pdf': '%PDF-1.7', 'photo.heic': 'x' })
  await app.page.waitForSelector('#review')
  assert.deepEqual(await app.texts('.review-head b'), ['RT RT-101', 'PT PT-7'])
  // The page beside the values is that of the card in sight.
  await app.page.$eval('dialog .dialog-body', body => body.scrollTo(0, body.scrollHeight))
  // The resource timings list what the page has loaded. A dropped file is stored under a name with
  // a prefix, hence the match on the ending.
  await app.page.waitForFunction(() =>
    performance.getEntriesByType('resource').some(({ name }) => name.endsWith('-pt.pdf')),
  )
  // The parts have to appear in this order: the old reject of W-1, the W-9 that the log lacks,
  // then the penetrant test of W-3, which had no such examination.
  assert.match(
    (await app.texts('#review')).join(),
    /was Reject · RT-90.*pending.*so not applied: W-9.*adds PT to the weld/,
  )
  assert.deepEqual(await app.texts('#failures p'), [
    "Couldn't read cut.pdf (it is damaged or no PDF: ask for it again)",
    "Couldn't tell what photo.heic is — use the upload buttons for it. They take PDF, Word (docx), Excel and text files.",
  ])
  await app.act('review-save')
  // W-1, W-2 and W-3 make the 3 results, with W-2 as the reject; W-9 has no weld to go to.
  assert.match((await app.said()) ?? '', /^NDE: 3 weld results applied — 1 reject: progressive examination/)

  const [first, second, third] = (await app.saved()).welds
  // An accept that follows a reject is kept as a repair, and the reject with its own report and
  // date moves into the history below.
  assert.deepEqual([first?.ndeResult, first?.ndeReport, first?.ndeTech], ['Repaired - Accept', 'RT-101', 'Ann Moss'])
  assert.deepEqual(first?.ndeHistory, [{ method: 'RT', result: 'Reject', report: 'RT-90', date: '2026-05-20' }])
  assert.match(first?.ndeDoc ?? '', /^inbox\/\w+-rt\.pdf$/)
  assert.equal(second?.ndeResult, 'Reject')
  // The penetrant result goes into `exams` and leaves the weld's `ndeResult` unset.
  assert.deepEqual([third?.ndeResult, third?.exams?.[0]?.method, third?.exams?.[0]?.report], [undefined, 'PT', 'PT-7'])
})

test('a weld that was not read from the report is added by hand', async () => {
  const data = database({ welds: [weld('W-1'), weld('W-2')] })
  // A second project whose name begins like the file name below, so that the report seems to
  // belong elsewhere. This is a warning only: the results can still be applied.
  data.projects.push({ ...data.projects[0]!, id: 'q', name: '26-002 Brewery' })
  await using app = await openApp({ data })
  await drop(app, { '26-002 rt.pdf': await printed(ndeReport({}, [['W-1', 'ISO-1', 'D101', 'Accept']])) })
  await app.page.waitForSelector('#review')
  assert.match((await app.texts('#review .problem')).join(), /names “26-002 Brewery”/)
  // The next line types without choosing a field, so the new row has to take the focus in its weld
  // number.
  await app.act('review-add-row', { i: '0' })
  await app.page.keyboard.type('w-2')
  // Choosing a result also ticks the row; without that the save would pass it over.
  await app.page.select('#review tbody tr:last-child [data-k=result]', 'Reject')
  await app.act('review-save')
  assert.deepEqual(
    (await app.saved()).welds.map(({ ndeResult }) => ndeResult),
    ['Accept', 'Reject'],
  )
})

test('a reject whose weld is not in the log is named, and the weld added beside it is on the same drawing', async () => {
  // FW-1 exists on two drawings, so the number alone does not tell the weld. The report's other
  // matched weld, 2, has to settle it.
  const welds = [weld('2'), weld('FW-1'), weld('FW-1', { id: 'other', drawing: 'ISO-2' })]
  await using app = await openApp({ data: database({ welds }) })
  const rows = ['2 Accept', '9 Reject']
    .map(row => row.split(' '))
    .map(([no, result]) => [no!, 'ISO-1', 'D101', result!])
  const report = { 'rt.pdf': await printed(ndeReport({}, rows)) }
  await drop(app, report)
  await app.page.waitForSelector('#review ::-p-text(Rejected: 9.)')
  // Saving applies weld 2 and then tells of the reject of 9, for which there is no weld.
  await app.act('review-save')
  await app.hears('RT-101 rejects 9, which the weld log does not have.')
  // Back to the state before the save, so that the same report can be dropped once more and
  // handled in the other way.
  await app.act('undo')
  await app.hears('Restored')
  await drop(app, report)
  await app.page.waitForSelector('#review')
  await app.act('review-add-row', { i: '0' })
  await app.page.keyboard.type('fw-1')
  await app.page.select('#review tbody tr:last-child [data-k=result]', 'Reject')
  await app.drawn()
  // Once a reject is entered by hand, the one of 9 counts as dealt with and its line disappears.
  assert.doesNotMatch((await app.texts('#review')).join(), /Rejected: 9/)
  await app.act('review-save')
  // The last weld is the FW-1 of ISO-2, which has to stay without a result.
  assert.deepEqual(
    (await app.saved()).welds.map(({ ndeResult = '' }) => ndeResult),
    ['Accept', 'Reject', ''],
  )
})

test('where a report does not tell the drawing of its welds, the user names it once', async () => {
  // The same two numbers on three drawings; the drawing in the id shows later which weld was
  // written to.
  const on = (drawing: string) => ['W-1', 'W-2'].map(no => weld(no, { id: `${drawing}-${no}`, drawing }))
  await using app = await openApp({ data: database({ welds: [...on('ISO-31'), ...on('ISO-32'), ...on('ISO-33')] }) })
  const rows = tableOf([
    ['Weld No', 'Welder', 'Result'],
    ['W-1', 'D101', 'Accept'],
    ['W-2', 'D101', 'Reject'],
  ])
  // Neither this heading nor the table names a drawing, so both numbers fit three welds and
  // nothing may be applied yet.
  const heading = '<h2>Radiographic Examination Report</h2><p>Report No: RT-7</p><p>Date: 2026-06-02</p>'
  await drop(app, { 'rt.pdf': await printed(`${heading}${rows}`) })
  await app.page.waitForSelector('#review')
  assert.match((await app.texts('#review')).join(), /nothing tells which are meant, so not applied: W-1, W-2/)
  // Leaving the field with Tab hands over the value, and the review has to be drawn again before
  // its text is read.
  const name = async (drawing: string) => {
    await app.page.locator('#review [data-k=drawing]').fill(drawing)
    await app.page.keyboard.press('Tab')
    await app.drawn()
  }
  await name('ISO-31')
  assert.match((await app.texts('#review tbody')).join(), /ISO-31.*ISO-31/s)
  // An unknown drawing brings a message, and the user can still name another one after it.
  await name('ISO-99')
  assert.match((await app.texts('#review')).join(), /has none of these welds/)
  // Small letters and a space instead of the hyphen still find ISO-32.
  await name('iso 32')
  await app.act('review-save')
  const { welds } = await app.saved()
  // Only welds of ISO-32 have results: naming ISO-31 before has left nothing behind.
  assert.deepEqual(
    welds.flatMap(({ id, ndeResult }) => (ndeResult ? `${id} ${ndeResult}` : [])),
    ['ISO-32-W-1 Accept', 'ISO-32-W-2 Reject'],
  )
})

test('a reject that was not read is told with its line, and added from there', async () => {
  await using app = await openApp({ data: database({ welds: [weld('W-1'), weld('W-2')] }) })
  const heading = '<h2>Penetrant Examination Report</h2><p>Report No: PT-7</p><p>Date: 2026-06-02</p>'
  // The joint is given as a sketch and not as a number, so no row can be made of the reject, but
  // its line is still found in the text.
  await drop(app, {
    'pt.pdf': await printed(`${heading}<p>Joint: see sketch</p><p>Result: Rejected, crack of 4 mm</p>`),
  })
  await app.page.waitForSelector('#review')
  assert.match((await app.texts('.overlooked')).join(), /rejects that were not read.*Result: Rejected, crack of 4 mm/)
  // The button adds a row that waits for its weld number. When the number is given, the note has
  // to go, as the reject is then accounted for.
  await app.page.click('.overlooked button')
  await app.page.keyboard.type('w-2')
  await app.page.keyboard.press('Tab')
  await app.page.waitForSelector('.overlooked', { hidden: true })
  await app.act('review-save')
  assert.deepEqual(
    (await app.saved()).welds.map(({ exams }) => exams?.map(({ method, result }) => `${method} ${result}`)),
    [undefined, ['PT Reject']],
  )
})

test('reports count in the order of the examinations, not of their files', async () => {
  await using app = await openApp({ data: database({ welds: [weld('W-1'), weld('W-2')] }) })
  const report = (number: string, date: string, ...rows: [string, string][]) =>
    printed(
      ndeReport(
        { number, date },
        rows.map(([weldNo, result]) => [weldNo, 'ISO-1', 'D101', result]),
      ),
    )
  // Returns what the table said before the save, since the review closes with it.
  const take = async (files: Record<string, Uint8Array>) => {
    await drop(app, files)
    await app.page.waitForSelector('#review')
    const seen = (await app.texts('#review td')).join()
    await app.act('review-save')
    return seen
  }
  // The file that comes first by name holds the later examination. In order of days W-1 goes from
  // reject to accept, a repair, and W-2 from accept to reject.
  const seen = await take({
    'a.pdf': await report('RT-12', '2026-06-09', ['W-1', 'Accept'], ['W-2', 'Reject']),
    'b.pdf': await report('RT-9', '2026-06-02', ['W-1', 'Reject'], ['W-2', 'Accept']),
  })
  assert.match(seen, /two results/)
  // A report of 30 May arrives after one of 9 June was saved. Its accept is older than the reject
  // of W-2 and must not replace it.
  assert.match(
    await take({ 'late.pdf': await report('RT-4', '2026-05-30', ['W-2', 'Accept']) }),
    /Reject of RT-12 stays/,
  )
  const { welds } = await app.saved()
  // The history goes by the day of examination as well: RT-4 of 30 May stands before RT-9 of 2
  // June, though it was saved later.
  assert.deepEqual(
    welds.map(({ ndeResult, ndeReport, ndeHistory }) => [ndeResult, ndeReport, ndeHistory?.map(old => old.report)]),
    [
      ['Repaired - Accept', 'RT-12', ['RT-9']],
      ['Reject', 'RT-12', ['RT-4', 'RT-9']],
    ],
  )
})

test('05/03 is of March where other papers or the welds tell so, and doubtful where nothing does', async () => {
  // W-1 was welded before both 5 March and 3 May, so it cannot tell which is meant. W-2 was welded
  // on 20 April, between the two, and rules out March.
  const welds = [weld('W-1', { weldDate: '2026-02-10' }), weld('W-2', { weldDate: '2026-04-20' })]
  await using app = await openApp({ data: database({ welds }) })
  let weldNo = 'W-1'
  // Takes `weldNo` at the time of the call, so setting it anew changes the reports made
  // afterwards.
  const report = (date: string) => printed(ndeReport({ date }, [[weldNo, 'ISO-1', 'D101', 'Accept']]))
  // Gives the date and the label of the first card, then leaves with Escape. Nothing is saved, so
  // one reading cannot help the next.
  const read = async (...dates: string[]) => {
    await drop(
      app,
      Object.fromEntries(await Promise.all(dates.map(async (date, at) => [`${at}.pdf`, await report(date)]))),
    )
    await app.page.waitForSelector('#review')
    const field = 'label:has([data-i="0"][data-k="date"])'
    const seen = [await app.page.$eval(`${field} input`, input => input.value), ...(await app.texts(`${field} span`))]
    await app.page.keyboard.press('Escape')
    await app.page.waitForSelector('#review', { hidden: true })
    return seen
  }
  // 25 can be no month, so the second file is day first and the first one is read alike: 5 March,
  // without a doubt in the label.
  assert.deepEqual(await read('05/03/2026', '25/03/2026'), ['2026-03-05', 'Exam date'])
  // With nothing to go by, the month is taken first and the label asks.
  assert.deepEqual(await read('05/03/2026'), ['2026-05-03', 'Exam date · day or month first?'])
  // Nothing is examined before it is welded.
  weldNo = 'W-2'
  // Month first would give 5 March, before W-2 was welded, so 3 May is certain and the label asks
  // nothing.
  assert.deepEqual(await read('03/05/2026'), ['2026-05-03', 'Exam date'])
  // So it is in a log of films, where each has a day of its own.
  await drop(app, { 'films.csv': 'Radiographic test log;;;\nDate;Weld No;Film;Result\n03/05/2026;W-2;1-2;Accept\n' })
  await app.page.waitForSelector('#review tbody tr')
  assert.match((await app.texts('#review tbody tr')).join(), /W-2.*2026-05-03/)
  await app.page.keyboard.press('Escape')
  await app.page.waitForSelector('#review', { hidden: true })
  weldNo = 'W-1'
  // This report is applied, not just looked at: its 25/03 stays in the weld log as evidence for
  // later drops.
  await drop(app, { 'earlier.pdf': await report('25/03/2026') })
  await app.page.waitForSelector('#review')
  await app.act('review-save')
  // The same paper that was doubtful above is now read day first, with no other file beside it.
  assert.deepEqual(await read('05/03/2026'), ['2026-03-05', 'Exam date'])
})

test('a hundred results are checked with the keyboard alone', async () => {
  // Index 60 is W-61, the one row without a result, which leaves 99 of the 100 to apply.
  const rows = Array.from({ length: 100 }, (_, at) => [`W-${at + 1}`, 'ISO-1', 'D101', at === 60 ? '' : 'Accept'])
  await using app = await openApp({ data: database({ welds: rows.map(([weldNo = '']) => weld(weldNo)) }) })
  const { keyboard } = app.page
  await drop(app, { 'rt.pdf': await printed(ndeReport({}, rows)) })
  await app.page.waitForSelector('#review')
  assert.deepEqual(await app.texts('dialog .main-action'), ['Apply 99 results'])
  // From the first field past the header to the rows, then down to the one without a result.
  const inUse = () => app.page.evaluate(() => document.activeElement?.closest('tr')?.textContent?.match(/W-\d+/)?.[0])
  // The number of fields before the table does not matter: Tab is pressed until the focus is in
  // the row of W-1.
  while ((await inUse()) !== 'W-1') await keyboard.press('Tab')
  // Space unticks W-1, which takes the count from 99 to 98. The Tab after it moves on to the next
  // field of the row, from where the arrow keys go down.
  await keyboard.press('Space')
  await keyboard.press('Tab')
  for (let at = 1; at <= 60; at++) await keyboard.press('ArrowDown')
  assert.equal(await inUse(), 'W-61')
  // The key r gives a reject and ticks the row, so the count is 98 + 1 = 99 again.
  await keyboard.press('r')
  assert.deepEqual(await app.texts('dialog .main-action'), ['Apply 99 results'])
  await app.press('Control', 'Enter')
  assert.match((await app.said()) ?? '', /^NDE: 99 weld results applied — 1 reject/)
  const { welds } = await app.saved()
  // W-1 was unticked and has nothing, W-2 has what the report says, and W-61 has what was typed.
  assert.deepEqual([welds[0]?.ndeResult, welds[1]?.ndeResult, welds[60]?.ndeResult], [undefined, 'Accept', 'Reject'])
})

test('a log that names its method in the title, and a Word report, say which examination they are about', async () => {
  // All three have an accepted radiograph already, which results of other methods must leave
  // alone.
  const welds = ['W-1', 'W-2', 'W-3'].map(weldNo =>
    weld(weldNo, { ndeSelected: true, ndeMethod: 'RT', ndeResult: 'Accept' }),
  )
  await using app = await openApp({ data: database({ welds }) })
  // W-2 has a reading but no result, and no limit is set in this project that could decide it.
  const hardness = [
    'Hardness test report HT-014;;;',
    'Date: 2026-06-03;;;',
    'Weld No;Drawing;Reading;Result',
    'W-1;ISO-1;187;Acc',
    'W-2;ISO-1;291;',
  ]
  const cell = (text: string) => `<w:tc><w:p><w:r><w:t>${text}</w:t></w:r></w:p></w:tc>`
  const row = (...cells: string[]) => `<w:tr>${cells.map(cell).join('')}</w:tr>`
  // The report number stands in the page header, a separate part of a Word document, and the
  // method in the body, so both parts have to be read.
  const report = word({
    'word/header1.xml': '<w:p><w:r><w:t>Report No: MT-55</w:t></w:r></w:p>',
    'word/document.xml': `<w:p><w:r><w:t>Magnetic Particle Examination Report</w:t></w:r></w:p>
      <w:tbl>${row('Weld No', 'Drawing', 'Result')}${row('W-3', 'ISO-1', 'Rejected')}</w:tbl>`,
  })
  await drop(app, { 'hardness.csv': `${hardness.join('\n')}\n`, 'mt.docx': report })
  await app.page.waitForSelector('#review')
  assert.deepEqual(await app.texts('.review-head b'), ['HT HT-014', 'MT MT-55'])
  // The weld without a result waits for somebody to look at the report.
  assert.deepEqual(await app.texts('dialog .main-action'), ['Apply 2 results'])
  await app.act('review-save')
  const saved = (await app.saved()).welds
  // `ndeResult` stays Accept for all three; the hardness and magnetic results stand beside it in
  // `exams`.
  assert.deepEqual(
    saved.map(({ ndeResult, exams }) => [
      ndeResult,
      exams?.map(({ method, result, report }) => [method, result, report]),
    ]),
    [
      ['Accept', [['HT', 'Accept', 'HT-014']]],
      ['Accept', undefined],
      ['Accept', [['MT', 'Reject', 'MT-55']]],
    ],
  )
})

test('a weld that is too hard is rejected, though its report accepts it, until a misread number is corrected', async () => {
  // The limit that overrules the report: a hardness above 200 HB is a reject.
  const settings = { heatRules: [{ ht: true, htMax: '200', htScale: 'HB' }] }
  const data = database({ welds: [weld('W-1'), weld('W-2')] })
  // The report gives the serial number only; the review has to find HT-03 by it and see that its
  // calibration has run out.
  const equipment = [instrument('HT-03', { serial: 'TB-4471', calDue: '2026-01-31' })]
  await using app = await openApp({ data: { ...data, equipment, projects: [{ ...data.projects[0]!, settings }] } })
  // One value over the limit is enough: W-1 has 190 and 206. The 788 of W-2 stands for a misread
  // number that is put right below.
  const rows = [
    ['Weld No', 'Drawing', 'HAZ HB', 'Weld HB', 'Result'],
    ['W-1', 'ISO-1', '190', '206', 'Acc'],
    ['W-2', 'ISO-1', '184', '788', 'Acc'],
  ]
  await drop(app, {
    'ht.pdf': await printed(
      `<style>td { border: 1px solid; padding: 4px }</style><h2>Hardness Test Report</h2><p>Report No: HT-9</p><p>Tester S/N: TB-4471</p>${tableOf(rows)}`,
    ),
  })
  await app.page.waitForSelector('#review')
  const results = () => app.page.$$eval('#review select', all => all.map(({ value }) => value))
  assert.deepEqual(await results(), ['Reject', 'Reject'])
  assert.match((await app.texts('#review td')).join(), /206 over 200 HB.*788 over 200 HB/)
  assert.match(
    (await app.texts('#review')).join(),
    /HT-03 calibration expired 2026-01-31.*numbers say otherwise: W-1, W-2/,
  )
  // Both numbers are now under 200, so the reject falls away and the accept of the report holds
  // again.
  await app.page.locator('#review tbody tr:last-child [data-k=readings]').fill('184, 188 HB')
  await app.page.keyboard.press('Tab')
  await app.page.waitForFunction(
    () => document.querySelector<HTMLSelectElement>('#review tr:last-child select')?.value === 'Accept',
  )
  // The limit is no matter of choice.
  await app.page.select('#review tbody tr:first-child select', 'Accept')
  // The accept chosen for W-1 does not last, because its 206 is still over 200.
  assert.deepEqual(await results(), ['Reject', 'Accept'])
  await app.act('review-save')
  const { welds } = await app.saved()
  // The exam keeps the corrected readings with their scale, and the name of the instrument instead
  // of its serial number.
  assert.deepEqual(
    welds.map(({ exams }) => exams?.map(({ result, readings, equip }) => `${result} ${readings} ${equip}`)),
    [['Reject 190, 206 HB HT-03'], ['Accept 184, 188 HB HT-03']],
  )
})

test('a log whose rows name their methods shows the instrument, and that it was out of calibration on one of the days', async () => {
  const equipment = [instrument('HT-03', { serial: 'TB-4471', calDue: '2026-01-31' })]
  await using app = await openApp({ data: { ...database({ welds: [weld('W-1'), weld('W-2')] }), equipment } })
  // Method, day and report stand in the rows, and the tester alone above them. Calibration ended
  // on 31 January: the test of 20 January is in time, that of 3 February is not, and one such day
  // has to bring the warning.
  const log = [
    'Tester S/N: TB-4471;;;;;',
    'Weld No;Drawing;Method;Date;Report;Result',
    'W-1;ISO-1;HT;2026-01-20;HT-1;Acc',
    'W-2;ISO-1;HT;2026-02-03;HT-2;Acc',
  ]
  await drop(app, { 'log.csv': `${log.join('\n')}\n` })
  await app.page.waitForSelector('#review [data-k=equip]')
  assert.match((await app.texts('#review')).join(), /HT-03 calibration expired 2026-01-31/)
})

test('a report of one weld that is set in the cells of a workbook is read like a printed one', async () => {
  await using app = await openApp({ data: database({ welds: [weld('W-1'), weld('W-2')] }) })
  // Each label has its value in the cell beside it, with no header row over a list of results, so
  // the reading as a printed form has to win over the one as a log.
  const form = ['PENETRANT EXAMINATION REPORT;', 'Report No;PT-12', 'Drawing;ISO-1', 'Weld No;W-2', 'Result;Rejected']
  await drop(app, { 'pt-12.csv': `${form.join('\n')}\n` })
  await app.page.waitForSelector('#review tbody tr')
  assert.deepEqual(await app.texts('.review-head b'), ['PT PT-12'])
  assert.match((await app.texts('#review tbody tr')).join(), /W-2/)
  assert.deepEqual(await app.page.$$eval('#review select', all => all.map(({ value }) => value)), ['Reject'])
})
