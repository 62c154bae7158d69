/*
 * Runs the app in a browser page, drops files on it and checks what becomes of them until they are
 * stored. Each test starts from a small database of its own, drops certificate texts or a printed
 * report, and works the review with clicks and keys. It then compares what was saved or is shown.
 * The waits between the steps matter, because reading a file and opening its review go on in the
 * background.
 */
import assert from 'node:assert/strict'
import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { closeWindow, openApp } from '../../../base/desktop/testing/open-app.ts'
import { twoMembers } from '../../sharing/testing/two-members.ts'
import { database, weld } from '../../welding/testing/records.ts'
import { drop, ndeReport, printed } from '../testing/papers.ts'

/**
 * The text gives a name and a number but no level, so Rosa's level is typed in the first test and
 * Jon's is stored as an empty string.
 */
const card = (name: string, number: number): string =>
  `American Welding Society\nThis is to certify that ${name}\nis a Certified Welding Inspector\nCertificate No: ${number}`

test('reviews wait for each other, and no way out loses or saves anything unseen', async () => {
  await using app = await openApp({ data: database({ welds: [weld('W-1')] }) })
  const { page } = app
  // The function runs inside the page, where variables of the test do not exist, so the title is
  // passed to it as an argument.
  const opened = (title: string) =>
    page.waitForFunction(text => document.querySelector('#dialogTitle')?.textContent?.startsWith(text), {}, title)
  const report = await printed(ndeReport({}, [['W-1', 'ISO-1', 'D101', 'Accept']]))
  // One drop of two kinds gives two reviews, certificates before NDE results. Jon's card, dropped
  // later, comes third.
  await drop(app, { 'rosa.txt': card('Rosa Lind', 2203114), 'rt.pdf': report })
  await opened('Review certificates (1)')
  await app.hears('Found')
  // What comes meanwhile stands behind what came before.
  await drop(app, { 'jon.txt': card('Jon Marsh', 2203115) })
  await app.hears('Found 1 cert')

  const level = page.locator('#review [data-k=level]')
  await level.fill('Senior')
  // With a typed value, Escape asks first, and "stay" must leave both the dialog and the value as
  // they were.
  await page.keyboard.press('Escape')
  await page.click('.question [value=stay]')
  assert.equal(await page.$eval('#review [data-k=level]', field => (field as HTMLInputElement).value), 'Senior')
  // The next review opens under the mouse: the second click is not meant for it.
  await page.click('[data-act=review-save]', { count: 2, delay: 30 })
  await opened('Review NDE results (1 file)')
  // The report itself stands beside what was read from it, unless it is hidden.
  await page.waitForFunction(() => Number(document.querySelector<HTMLCanvasElement>('#paper canvas')?.width) > 500)
  await page.click('[data-act=paper]')
  assert.equal(await page.$('#paper'), null)
  await page.click('[data-act=paper]')
  await page.waitForSelector('#paper canvas')
  // Nothing was typed into this review, so Escape leaves it without a question, and Jon's opens
  // next.
  await page.keyboard.press('Escape')
  await opened('Review certificates (1)')
  await page.locator('#review [data-k=number]').fill('77')
  await page.keyboard.press('Escape')
  // Saving from the question stores what was typed as well: 77 takes the place of the 2203115 that
  // was read.
  await page.click('.question [value=save]')

  const { staff, welds } = await app.saved()
  assert.deepEqual(
    staff.map(({ name, certs }) => [name, certs[0]?.level, certs[0]?.number]),
    [
      ['Rosa Lind', 'Senior', '2203114'],
      ['Jon Marsh', '', '77'],
    ],
  )
  // The report says Accept for W-1, but its review was left with Escape. A result here would mean
  // that the double click or the Escape had saved it.
  assert.equal(welds[0]?.ndeResult, undefined)
  assert.equal(await page.$eval('#modal', dialog => (dialog as HTMLDialogElement).open), false)
})

test('closing the window asks while dropped files wait for their review', async () => {
  await using app = await openApp({ data: database({}) })
  const { page } = app
  await drop(app, { 'rosa.txt': card('Rosa Lind', 2203114) })
  // Listens before the window is asked to close, so that the event cannot be missed.
  const closed = new Promise(resolve => page.once('close', resolve))
  closeWindow(page)
  const question = await page.waitForSelector('.question')
  assert.match(await question!.evaluate(({ textContent }) => textContent), /1 dropped file is not reviewed yet/)
  // The review that opens meanwhile does not cover the question.
  await page.waitForSelector('#review')
  await page.click('.question [value=no]')
  await page.keyboard.press('Escape')
  await page.waitForFunction(() => !document.querySelector('#review'))
  // With the review gone nothing is waiting any more, so this time the window has to close without
  // an answer from the test.
  closeWindow(page)
  await closed
})

test('a report is for the project on which it was dropped, wherever the user has gone meanwhile', async () => {
  // Both projects have a W-1, so the number alone cannot tell which weld is meant. The first one
  // belongs to the project that is open during the drop.
  const data = database({ welds: [weld('W-1'), weld('W-1', { id: 'other', projectId: 'q' })] })
  data.projects.push({ ...data.projects[0]!, id: 'q', name: 'North Yard' })
  await using app = await openApp({ data })
  await drop(app, { 'rt.pdf': await printed(ndeReport({}, [['W-1', 'ISO-1', 'D101', 'Reject']])) })
  await app.page.select('#projectSel', 'q')
  await app.page.waitForSelector('#review')
  await app.act('review-save')
  assert.deepEqual(
    (await app.saved()).welds.map(({ ndeResult }) => ndeResult),
    ['Reject', undefined],
  )
})

test('a review shows what a colleague changes meanwhile, and applies nothing to a weld that is gone', async () => {
  const report = await printed(
    ndeReport({}, [
      ['W-1', 'ISO-1', 'D101', 'Accept'],
      ['W-2', 'ISO-1', 'D101', 'Accept'],
    ]),
  )
  await twoMembers(database({ welds: [weld('W-1'), weld('W-2')] }), async (ann, bob) => {
    await drop(ann, { 'rt.pdf': report })
    await ann.page.waitForSelector('#review')
    // The field already holds "Ann Moss", and the typing goes in front of it. Both parts must
    // outlast the redraw that Bob's deletion causes.
    const field = await ann.page.waitForSelector('#review [data-k=technician]')
    await field!.type('PCN ')
    await bob.act('go', { v: 'welds' })
    await bob.act('open-weld', { id: 'W-2' })
    await bob.act('del-weld')
    await ann.page.waitForSelector('#review ::-p-text(deleted meanwhile)')
    assert.equal(await field!.evaluate(input => (input as HTMLInputElement).value), 'PCN Ann Moss')
    await ann.act('review-save')
    // The report has two rows, but W-2 is gone, so only the result of W-1 counts.
    assert.equal(await ann.said(), 'NDE: 1 weld result applied Undo')
    await bob.page.waitForSelector('#weldTable ::-p-text(RT-101)')
  })
})

test('a dropped folder is read with all that lies in it, but not what the system keeps there', async () => {
  await using app = await openApp({ data: database({}) })
  const folder = join(app.folder, 'from site')
  mkdirSync(join(folder, 'QC', 'cards'), { recursive: true })
  writeFileSync(join(folder, 'rosa.txt'), card('Rosa Lind', 2203114))
  writeFileSync(join(folder, 'QC', 'cards', 'jon.txt'), card('Jon Marsh', 2203115))
  writeFileSync(join(folder, 'QC', 'Thumbs.db'), 'x')
  // The browser's own protocol takes paths on disk, which lets the test drop a real folder with
  // its subfolders.
  const browser = await app.page.createCDPSession()
  const data = { items: [], files: [folder], dragOperationsMask: 1 }
  for (const type of ['dragEnter', 'dragOver', 'drop'] as const)
    await browser.send('Input.dispatchDragEvent', { type, x: 500, y: 400, data })
  await app.page.waitForSelector('#review')
  // Sorted, so that the order in which the folder is read does not matter.
  assert.deepEqual((await app.texts('.review-head b')).toSorted(), ['Jon Marsh · CWI', 'Rosa Lind · CWI'])
  // Thumbs.db has to be passed over silently, not listed as a file that failed.
  assert.deepEqual(await app.texts('#failures p'), [])
})
