/*
 * Runs the app on made-up logs and compares what the dialogs show and say with the records that
 * are saved in the end. The usual path is to open an app on a small database, drop files, wait for
 * the review, save it and read app.saved(). The waits matter: the review opens some time after the
 * drop, and a later one replaces it without a new page. Tests open apps of their own, so no
 * records pass from one test to the next.
 */
import assert from 'node:assert/strict'
import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { utils, write } from '@e965/xlsx'
import { openApp, type TestApp } from '../../../base/desktop/testing/open-app.ts'
import { twoMembers } from '../../sharing/testing/two-members.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { database, weld, wps } from '../../welding/testing/records.ts'
import { drop, printed, tableOf } from '../testing/papers.ts'

/**
 * Sheets come into the book in the order of the object's keys, so the order in which a test writes
 * them is the order in the file.
 */
const workbook = (sheets: Record<string, string[][]>): Uint8Array => {
  const book = utils.book_new()
  // The cells are strings, so dates such as 2026-06-01 reach the reader as text and not as Excel's
  // day numbers.
  for (const [name, rows] of Object.entries(sheets)) utils.book_append_sheet(book, utils.aoa_to_sheet(rows), name)
  return new Uint8Array(write(book, { type: 'buffer', bookType: 'xlsx' }))
}

test('dropped logs are imported one after the other, each with one step back', async () => {
  await using app = await openApp({
    data: database({ welds: [weld('W-1', { heat1: 'K1' })] }, { lineClasses: [{ lineClass: 'B2' }] }),
  })
  // The cover has no table, and the headings of the second sheet stand below a title row. W-1 is
  // on record with heat K1 while its heat cell here is blank; W-2 is not on record. That makes the
  // 1 new and 1 changed expected below.
  const log = workbook({
    Cover: [['Northmoor Energy'], ['Weld log']],
    Welds: [
      ['Weld log of unit 7'],
      ['Cap Welder', 'JT #', 'ISO No', 'Root Welder', 'Heat No', 'Size', 'Date Welded', 'RT Result'],
      ['D102', 'W-1', 'ISO-1', 'D101', '', '4', '2026-06-01', 'Acc'],
      ['D102', 'W-2', 'ISO-1', 'D101', 'K2', '6', '2026-06-02', 'Rej'],
    ],
  })
  // The same day twice: the first row is added, and the second counts as already recorded.
  const continuity = 'Welder stamp;Process;Date used;Job\nD101;GTAW;04.06.2026;J-7\nD101;GTAW;04.06.2026;J-7\n'
  await drop(app, { 'log.xlsx': log, 'continuity.csv': continuity })
  await app.page.waitForSelector('#review')
  assert.deepEqual(await app.texts('#dialogTitle, #main h1'), ['Import / export', 'Upload weld log: log.xlsx'])
  assert.match((await app.texts('dialog')).join(), /Rows found: 2 1 new, 1 changed.*Stamps from Cap Welder are added/)
  await app.act('review-save')
  assert.equal(await app.said(), 'Weld log: 1 added, 1 updated Undo')
  const [first, second] = (await app.saved()).welds
  // The blank cell has emptied K1. The stamps are joined with the root welder first, although the
  // column of the cap welder stands before it in the sheet.
  assert.deepEqual([first?.heat1, first?.welders, first?.ndeResult], ['', 'D101/D102', 'Accept'])
  assert.deepEqual([second?.weldNo, second?.weldDate, second?.ndeResult], ['W-2', '2026-06-02', 'Reject'])

  // Waits for the title and not for #review, which would match the dialog of the weld log just as
  // well.
  await app.page.waitForFunction(() => document.querySelector('#dialogTitle')?.textContent?.includes('continuity'))
  await app.act('review-save')
  assert.equal(await app.said(), 'Continuity log: 1 added, 1 already recorded Undo')
  // One undo takes back the continuity log alone; the two welds of the import before it are still
  // there.
  await app.act('undo')
  assert.deepEqual((await app.saved()).continuity, [])
  assert.equal((await app.saved()).welds.length, 2)
})

// The log has a WPS column and a material, enough to be matched with the register and to write
// A106-B over the P-Nos of WPS-1.
test('a weld log that is chosen as the register of procedures changes none of them', async () => {
  await using app = await openApp({
    data: database({ wps: [wps('WPS-1', { pNos: '1' })] }),
    dialogs: { open: ['log.csv'] },
  })
  const log = 'ISO No;Weld No;Material;WPS;Welder;Date Welded\nISO-1;1;A106-B;WPS-1;D101;2026-06-01\n'
  // The file has to be in the app's folder before the upload is started, under the name that the
  // open dialog was told to answer.
  writeFileSync(join(app.folder, 'log.csv'), log)
  await app.act('wpslog-upload')
  await app.page.waitForSelector('#review ::-p-text(looks like a weld log, not a WPS register)')
  // Saves in spite of the warning, since the record has to hold even if the user does not heed it.
  await app.act('review-save')
  assert.equal((await app.saved()).wps[0]!.pNos, '1')
})

test('what is said while the next review stands open can be closed, and taken back', async () => {
  await using app = await openApp({ data: database({}) })
  const { page } = app
  const welds = 'Weld no.;ISO No;Welder;Date\nW-1;ISO-1;D101;2026-06-01\n'
  const continuity = 'Welder stamp;Process;Date used;Job\nD101;GTAW;04.06.2026;J-7\n'
  // The PDF is nothing but a header, so it cannot be read and leaves a message in #failures, while
  // the two logs still get their reviews.
  await drop(app, { 'log.csv': welds, 'cut.pdf': '%PDF-1.7', 'continuity.csv': continuity })
  await page.waitForSelector('#review')
  await app.act('review-save')
  await page.waitForFunction(() => document.querySelector('#dialogTitle')?.textContent?.includes('continuity'))
  await page.locator('#failures button').click()
  await page.waitForFunction(() => !document.querySelector('#failures p'))
  // Undoes the weld log while the review of the continuity log is open. That review has to survive
  // it, which the save at the end shows.
  await page.locator('#toast button').click()
  await app.hears('Restored')
  assert.deepEqual((await app.saved()).welds, [])
  await app.act('review-save')
  assert.equal((await app.saved()).continuity.length, 1)
})

test('a weld that seems to be another one by now is left alone until the user tells what it is', async () => {
  // Weld 1 comes back from the log with the same heat, while weld 2 differs in welder, heat and
  // day. So only weld 2 is in doubt, and it has a report on record that could be lost.
  const made = { heat1: 'H1', heat2: 'F1' }
  const data = database({ welds: [weld('1', made), weld('2', { ...made, ndeReport: 'RT-2' })] }, {})
  await using app = await openApp({ data })
  const log = 'Weld no.;ISO No;Welder;Heat No;Weld date\n1;ISO-1;D101;H1;2026-05-01\n2;ISO-1;D104;H9;2026-06-11\n'
  const { page } = app
  await drop(app, { 'week 24.csv': log })
  await page.waitForSelector('#review .register')
  assert.match((await app.texts('#review .problem')).join(), /^Is weld 2 \(ISO-1\) still the same one\?/)
  // Saved without an answer: the doubtful line is left out, and the records stay as they were down
  // to the last field.
  await app.act('review-save')
  await app.hears('nothing changed')
  assert.deepEqual((await app.saved()).welds, data.welds)

  // The values are those of the choices on the card: 'false' for the same weld, corrected, and
  // 'true' for another one.
  const answer = (value: string) => page.select('#review [data-input="import-other-welds"]', value)
  await drop(app, { 'week 24.csv': log })
  // A doubtful line starts without its tick. Answering that it is the same weld sets the tick,
  // which is what the next wait looks for.
  await page.waitForSelector('#review tbody input:not(:checked)')
  await answer('false')
  await page.waitForSelector('#review tbody input:checked')
  await answer('true')
  await page.waitForFunction(() => !document.querySelector('#review .problem'))
  await app.act('review-save')
  await app.hears('Weld log: 1 added')
  const [, former, other] = (await app.saved()).welds
  // To keep both, the weld on record gives up its number and becomes "2 (until …". It keeps report
  // RT-2, and the weld from the log takes the number 2.
  assert.match(former?.weldNo ?? '', /^2 \(until /)
  assert.deepEqual([former?.ndeReport, other?.weldNo, other?.weldDate], ['RT-2', '2', '2026-06-11'])
})

test('every value that an import replaces is seen before, and a row can be left out', async () => {
  const stored = [
    weld('W-1', { ndeSelected: true, ndeMethod: 'RT', ndeResult: 'Accept' }),
    weld('W-2', { heat1: 'K1' }),
    weld('W-3'),
  ]
  const data = database({ welds: stored }, { lineClasses: [{ lineClass: 'B2' }] })
  // The dropped file has 26-002 in its name, like this second project, while the import goes into
  // the first. That is what brings up the warning.
  data.projects.push({ ...data.projects[0]!, id: 'q', name: '26-002 Brewery' })
  await using app = await openApp({ data })
  // W-3 brings nothing new, W-2 has another welder, no heat and a date that is none, and W-1 turns
  // an accepted result into a reject.
  const log = `Weld no.;ISO No;Welder;Heat No;Weld date;NDE result
W-3;ISO-1;D101;;2026-05-01;
W-2;ISO-1;D102;;soon;
W-1;ISO-1;D101;;2026-05-01;Rejected
`
  const rows = () => app.texts('#review .register tbody tr')
  await drop(app, { '26-002 log.csv': log })
  await app.page.waitForSelector('#review .register')
  assert.deepEqual(await app.texts('#review .problem'), [
    'This file names “26-002 Brewery”, and goes into “Boiler house”.',
  ])
  // A line stands in each group that fits it: W-2 is counted under welder, heat, not understood
  // and emptied. "All" counts it once, so with W-1 it comes to 2.
  assert.deepEqual(await app.texts('#review .chip'), [
    'All 2',
    'NDE result 1',
    'Welder stamp(s) 1',
    'Heat no. 1 (pipe) 1',
    'Not understood 1',
    'Emptied 1',
  ])
  // W-1 is last in the file and first here, since a replaced NDE result is the first thing to be
  // watched.
  const [result, welder] = await rows()
  assert.match(result!, /^W-1ISO-1Reject was Accept/)
  assert.match(welder!, /D102 was D101blank was K1soon/)

  // A column that was matched wrongly is seen, and corrected.
  await app.page.select('#review [data-k="heat1"]', 'Welder')
  // With heats read from the welder column, W-3 would change as well and appears among the lines.
  assert.match((await rows()).join(), /W-3ISO-1.*D101/)
  // The empty value is the "skip" choice. Without a column for heats, K1 is no longer about to be
  // emptied.
  await app.page.select('#review [data-k="heat1"]', '')
  assert.doesNotMatch((await rows()).join(), /K1/)
  // Goes down to the second line, W-2, and takes its tick away with the space bar. Control and
  // Enter then save.
  await app.page.focus('#review .register')
  for (const key of ['ArrowDown', 'ArrowDown', 'Space'] as const) await app.press(key)
  await app.press('Control', 'Enter')
  assert.equal(await app.said(), 'Weld log: 0 added, 2 updated, 1 skipped Undo')
  const { welds } = await app.saved()
  // W-2 equals the stored record in full, so a line without its tick writes none of its fields.
  assert.deepEqual([welds[0]?.ndeResult, welds[1]], ['Reject', stored[1]])

  // The row of W-2 now repeats what is on record, and W-1 has had its reject since the import
  // before, so no line differs.
  await drop(app, { 'log.csv': log.replace('W-2;ISO-1;D102;;soon', 'W-2;ISO-1;D101;K1;2026-05-01') })
  await app.page.waitForFunction(() => document.querySelector('#review')?.textContent.includes('nothing changes'))
  // The heat column is in this file too. It stays on skip because the choice made for the last log
  // with these headings is kept.
  const heat = await app.page.$eval('#review [data-k="heat1"]', field => (field as HTMLSelectElement).value)
  assert.equal(heat, '', 'matched as the last time')
  await app.press('Control', 'Enter')
  assert.equal(await app.said(), 'Weld log: 0 added, 3 already there · nothing changed')
  assert.deepEqual((await app.saved()).welds, welds)
})

test('a heading tells the unit of its cells, and welds that repeat are told beforehand', async () => {
  await using app = await openApp({ data: database({}) })
  await drop(app, {
    // The second date shows that the first is of March.
    'log.csv':
      'Weld no.;ISO No;DN;Wall thickness (mm);Date\nW-9;ISO-1;50;5.54;05/03/2026\nW-8;ISO-1;50;5.54;25/03/2026\n',
  })
  await app.page.waitForSelector('#review')
  await app.act('review-save')
  const { welds } = await app.saved()
  // DN 50 is NPS 2, and 5.54 mm / 25.4 = 0.218 in.
  assert.deepEqual([welds[0]?.size, welds[0]?.thk, welds[0]?.weldDate], ['2', '0.218', '2026-03-05'])

  // The comma in 12,5 is a decimal one, as semicolons part the cells. 12.5 mm / 25.4 = 0.4921 in,
  // and 141 is the ISO 4063 number for GTAW. The diameter is kept as written, with the unit from
  // its heading.
  await drop(app, {
    'wpq.csv': 'Stamp;Process;Thickness qualified (mm);Diameter qualified (mm)\nD7;141;12,5;≥ 25\n',
  })
  await app.page.waitForSelector('#review')
  await app.act('review-save')
  const [test] = (await app.saved()).welders.at(-1)!.quals
  assert.deepEqual([test?.process, test?.maxThk, test?.diaQual], ['GTAW', '0.4921', '≥ 25 mm'])

  // Without a column for drawings both rows are weld 1, so the second repeats the first and the
  // card suggests matching such a column.
  await drop(app, { 'sheets.csv': 'Weld no.;Welder;Date\n1;D101;2026-06-01\n1;D102;2026-06-02\n' })
  await app.page.waitForSelector('#review')
  assert.match(
    (await app.texts('dialog')).join(),
    /Rows found: 2 .* 1 row repeats a weld .* Match the column of the drawings/,
  )
})

test('a log comes before the reports that were dropped with it, which then find its welds', async () => {
  await using app = await openApp({ data: database({}) })
  // The report comes first both by name and in the drop. Were it read first, its weld W-9 would
  // not be on record yet.
  await drop(app, {
    'a report.txt': 'MT REPORT\nReport No: MT-1\n\nWeld No   Drawing   Result\nW-9       ISO-1     Accept\n',
    'the log.csv': 'Weld no.;ISO No;Welder;Date\nW-9;ISO-1;D101;2026-06-01\n',
  })
  await app.page.waitForSelector('#dialogTitle ::-p-text(Upload weld log)')
  // As if keys were pressed all the time: the upload pauses after each of its steps.
  await app.page.evaluate(() =>
    Object.defineProperty(navigator, 'scheduling', { value: { isInputPending: () => true } }),
  )
  await app.act('review-save')
  await app.page.waitForSelector('#dialogTitle ::-p-text(Review NDE results)')
  // The match proves that the log was stored in full before the report looked for its welds, even
  // with a pause after each step.
  assert.match((await app.texts('#review')).join(), /1 weld matched/)
})

test('the weld log that the app exports comes back without a change', async () => {
  await using app = await openApp({ dialogs: { save: 'log.xlsx' } })
  await app.act('demo')
  const before = (await app.saved()).welds
  await app.act('export-log')
  await app.hears('Exported')
  await drop(app, { 'log.xlsx': readFileSync(join(app.folder, 'log.xlsx')) })
  await app.page.waitForSelector('#review')
  await app.act('review-save')
  // Each weld of the demo counts as already there, so no field lost or altered its value on the
  // way through the workbook.
  assert.equal(await app.said(), `Weld log: 0 added, ${before.length} already there · nothing changed`)
  assert.deepEqual((await app.saved()).welds, before)

  // Into another project, too, but for what the workbook has no column for.
  const { settings } = (await app.saved()).projects.find(({ id }) => id === before[0]!.projectId)!
  // Starts with the same project settings but no welds, so whatever it ends up with came out of
  // the workbook.
  await using other = await openApp({ data: database({}, settings) })
  await drop(other, { 'log.xlsx': readFileSync(join(app.folder, 'log.xlsx')) })
  await other.page.waitForSelector('#review')
  await other.act('review-save')
  // Leaves out the ids, which are made anew, and the two fields without a column. Empty values go
  // as well, including empty lists, whose String() is '', so a missing field equals a blank one.
  // Sorting by number makes the order of the rows irrelevant.
  const written = (welds: WeldRecord[]) =>
    welds
      .map(({ id, projectId, progressiveOf, fillerLots, ...weld }) =>
        Object.fromEntries(Object.entries(weld).filter(([, value]) => value && String(value) !== '')),
      )
      .sort((a, b) => String(a.weldNo).localeCompare(String(b.weldNo)))
  assert.deepEqual(written((await other.saved()).welds), written(before))
})

test('a log that is printed over several pages is one log', async () => {
  await using app = await openApp({ data: database({}) })
  // Enough rows to run over several printed pages, which gives the PDF one table per page.
  const rows = Array.from({ length: 80 }, (_, at) => [`W-${at + 1}`, 'ISO-1', 'D101', '2026-06-01'])
  const table = tableOf([['Weld No', 'Drawing No', 'Welder', 'Weld Date'], ...rows])
  await drop(app, { 'log.pdf': await printed(`<style>td { padding: 4px 14px }</style><h2>Weld Log</h2>${table}`) })
  await app.page.waitForSelector('#review .register')
  assert.match((await app.texts('#review')).join(), /^Rows found: 80 80 new/)
  // The three tables are offered as a single choice, and the count of 80 above shows that the rows
  // of all of them are in it.
  assert.equal((await app.texts('[data-input="import-sheet"] option'))[0], 'Page 1 table 1 and 2 more like it')
})

test('the import asks whether SW and FW are places or joint types, where a log does not tell', async () => {
  await using app = await openApp({ data: database({}) })
  // The empty last entry ends the file with a line break. Joint types that are not set are read as
  // '', so both ways of having none look alike below.
  const log = (...rows: string[]) => ({ 'log.csv': ['Weld no.;ISO No;Type;Size;Date', ...rows, ''].join('\n') })
  const types = async () => (await app.saved()).welds.map(({ jointType = '' }) => jointType)
  await drop(app, log('1;ISO-1;SW;2;2026-06-01', '2;ISO-1;FW;2;2026-06-01'))
  await app.page.waitForSelector('#review .register')
  await app.act('review-save')
  // Nothing is stored while the question is open: the save answers with a request to choose, and
  // the card stays for the selection that follows.
  assert.match((await app.said()) ?? '', /^Choose what SW and FW stand for/)
  await app.page.select('#review [data-k=x_types]', 'joint')
  await app.act('review-save')
  assert.deepEqual(await types(), ['SW', 'FW'])

  // A fillet on NPS 8 beside butt welds is likely, and still asked.
  await drop(app, log('3;ISO-1;BW;8;2026-06-01', '4;ISO-1;FW;8;2026-06-01'))
  await app.page.waitForSelector('#review [data-k=x_types]')
  await app.page.select('#review [data-k=x_types]', 'place')
  await app.act('review-save')
  // The first two keep the joint types they were given. Read as a place, FW on weld 4 says nothing
  // about its joint and leaves the type empty, while BW is not touched by the choice.
  assert.deepEqual(await types(), ['SW', 'FW', 'BW', ''])
})

test('the sheets of a log that are named after their isometrics keep their welds apart', async () => {
  await using app = await openApp({ data: database({}) })
  const sheet = (stamp: string) => [
    ['Weld No', 'Weld Type', 'Size', 'Welder', 'Weld Date'],
    // Shop and field welds: no sockets are that large.
    ['1', 'SW', '8', stamp, '2026-06-01'],
    ['2', 'FW', '8', stamp, '2026-06-01'],
  ]
  await drop(app, { 'by-iso.xlsx': workbook({ 'CW-101-01': sheet('D101'), 'CW-102-01': sheet('D102') }) })
  await app.page.waitForSelector('#review .register')
  await app.act('review-save')
  // Both sheets number their welds 1 and 2, and only the drawing taken from the sheet name keeps
  // the four apart. Each text ends in a blank because no joint type was stored.
  assert.deepEqual(
    (await app.saved()).welds.map(({ drawing, weldNo, welders, jointType = '' }) =>
      [drawing, weldNo, welders, jointType].join(' '),
    ),
    ['CW-101-01 1 D101 ', 'CW-101-01 2 D101 ', 'CW-102-01 1 D102 ', 'CW-102-01 2 D102 '],
  )
})

test('a workbook with a sheet for each spool of an isometric brings the welds of all', async () => {
  await using app = await openApp({ data: database({}) })
  // The isometric is named above the table, so here the sheet name becomes the spool.
  const traveler = (stamp: string) => [
    ['ISO No.', 'ISO-31'],
    ['Weld', 'Size', 'Welder', 'Date'],
    ...['1', '2'].map(number => [number, '4', stamp, '2026-06-01']),
  ]
  await drop(app, { 'travelers.xlsx': workbook({ 'SP-101': traveler('T1'), 'SP-102': traveler('T2') }) })
  await app.page.waitForSelector('#review .register')
  await app.act('review-save')
  // Drawing and weld number are the same in both sheets. Without the spool, the welds of SP-102
  // would count as those of SP-101 and replace them.
  assert.deepEqual(
    (await app.saved()).welds.map(({ drawing, spool, weldNo, welders }) => [drawing, spool, weldNo, welders].join(' ')),
    ['ISO-31 SP-101 1 T1', 'ISO-31 SP-101 2 T1', 'ISO-31 SP-102 1 T2', 'ISO-31 SP-102 2 T2'],
  )
})

test('a log that two import at once brings each of its welds once', async () => {
  const log = (...numbers: string[]) => ({
    'log.csv': ['Weld no.,ISO No,Size,Weld date', ...numbers.map(one => `${one},ISO-1,6,2026-06-01`)].join('\n'),
  })
  await twoMembers(database({}), async (ann, bob) => {
    const both = [ann, bob]
    const importLog = async (app: TestApp, ...numbers: string[]) => {
      await drop(app, log(...numbers))
      await app.page.waitForSelector('#review .register')
    }
    // Both reviews are open before either is saved, so each app takes welds 1 and 2 for new ones.
    for (const app of both) await importLog(app, '1', '2')
    await Promise.all(both.map(app => app.act('review-save')))
    await ann.page.waitForSelector('#weldTable tbody tr')
    // W-77 serves as a marker: once Bob sees it, he also has what Ann sent earlier.
    await importLog(ann, 'W-77')
    await ann.act('review-save')
    // What Ann imported before has come by then, too.
    await bob.page.waitForSelector('#weldTable ::-p-text(W-77)')
    // Welds 1, 2 and W-77. Had each member added welds of his own, there would be five rows.
    assert.equal((await bob.texts('#weldTable tbody tr')).length, 3)
  })
})
