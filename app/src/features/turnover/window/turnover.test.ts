/*
 * Runs the turnover screen in the real app, with real PDFs in its folder, and checks the result in
 * what is shown, in the saved data and in the finished book. The first test is one long session in
 * which the steps build on each other: the scope is chosen, the sections are arranged, a custom
 * one is added, a build is cancelled, another is finished and the package is signed. Its steps
 * can't be reordered freely, since later checks count on the names, files and scope set before.
 * The second test builds a book of many test packs and reads its outline.
 */
import assert from 'node:assert/strict'
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { PDFDocument } from '@cantoo/pdf-lib'
import { openApp, type TestApp } from '../../../base/desktop/testing/open-app.ts'
import { outlineOf } from '../../../base/reports/testing/outline.ts'
import { addSigner, sign } from '../../quality/testing/signer.ts'
import { database, weld } from '../../welding/testing/records.ts'

/**
 * Needed after a dialog is left, because the next click is meant for the page behind it.
 */
const closed = ({ page }: TestApp) => page.waitForFunction(() => !document.querySelector('#modal[open]'))

/**
 * Makes the bytes of a PDF with that many blank pages, so that the build has something real to
 * merge.
 */
const paper = async (pages: number) => {
  const document = await PDFDocument.create()
  for (let page = 0; page < pages; page++) document.addPage()
  return document.save()
}

test('the book is arranged, built, cancelled and signed off', async () => {
  // Each weld has its purpose. The first two share one isometric, which must count once; the first
  // also names a report that is not written to the folder; the third lacks its visual result and
  // is the "1 weld of 3" that the completeness check finds.
  const welds = [
    weld(1, { isoDoc: 'iso/1.pdf', ndeResult: 'Accept', ndeDoc: 'nde/gone.pdf' }),
    weld(2, { isoDoc: 'iso/1.pdf' }),
    weld(3, { system: 'Steam', drawing: 'ISO-3', visual: '' }),
  ]
  await using app = await openApp({ data: database({ welds }), size: { width: 1400, height: 1600 } })
  const { page, folder } = app
  mkdirSync(join(folder, 'documents/iso'), { recursive: true })
  writeFileSync(join(folder, 'documents/iso/1.pdf'), await paper(2))
  // Lies outside the documents folder, as a file does that the user has yet to pick.
  writeFileSync(join(folder, 'As built.1.pdf'), await paper(3))
  await app.act('go', { v: 'turnover' })
  const row = (key: string) => `[id="section-${key}"]`
  assert.match((await app.texts(row('isos'))).join(), /1 filed document/)

  // The figure leads to the welds that lack something.
  await page.click('[data-act=to-missing]')
  await page.waitForSelector('#weldTable')
  assert.match(
    (await app.texts('.screen-head p')).join(),
    /^Missing: Welds complete and visually accepted — Whole project · 1 weld of 3$/,
  )
  await app.act('go', { v: 'turnover' })

  await page.select('[data-k=scope]', 'drawings')
  // Typed in small letters on purpose: the drawing of the third weld is ISO-3.
  await (await page.waitForSelector('[data-k=drawings]'))!.type('iso-3')
  await page.waitForSelector('h2 ::-p-text(Completeness — Drawings: iso-3)')
  // The delayed redraw must leave the focus in the field, or the user could not type on.
  assert.equal(await page.evaluate(() => (document.activeElement as HTMLElement).dataset.k), 'drawings')
  // The title of the book and the 3 welds of the signature, checked further down, need the whole
  // project.
  await page.select('[data-k=scope]', 'project')
  await page.waitForSelector('h2 ::-p-text(Completeness — Whole project)')

  await page.locator(`${row('weldlog')} [data-input=to-name]`).fill('Weld history')
  await page.click(`${row('isos')} [data-act=to-move][data-v="-1"]`)
  await page.click(`${row('wps')} [type=checkbox]`)
  await page.click('[data-act=to-cadd]')
  // Saving without a title must fail and leave the dialog open, since the title is then typed into
  // the same one.
  await page.click('[data-act=save-fields]')
  assert.deepEqual(await app.texts('#modal .field-error'), ['Give the section a title'])
  await page.type('#modal [name=title]', 'As-builts')
  await page.click('[data-act=save-fields]')
  await closed(app)

  await page.click('[data-act=to-cfiles]')
  await page.type('#modal textarea', 'As handed over')
  // Set before the click that asks for a file, so that the answer is ready.
  app.dialogs.open = ['As built.1.pdf']
  await page.click('[data-act=to-cdoc-add]')
  await page.locator('#modal [data-input=to-doc-title]').fill('As built, rev 2')
  // Leaving with Escape must not lose the note and the document title, which the saved data is
  // checked for next.
  await page.keyboard.press('Escape')
  await closed(app)
  const { turnover } = (await app.saved()).projects[0]!.settings
  // Moved up once, the isometrics stand before the weld log. The cover is not part of the saved
  // order.
  assert.deepEqual(turnover?.order.slice(0, 2), ['isos', 'weldlog'])
  assert.deepEqual(turnover?.names, { weldlog: 'Weld history' })
  assert.deepEqual(
    turnover?.custom.map(({ note, docs }) => [note, docs.map(({ title }) => title)]),
    [['As handed over', ['As built, rev 2']]],
  )

  app.dialogs.save = 'book.pdf'
  // The book is small: whoever looks for the button first comes too late on a busy machine.
  const cancelled = page.evaluate(async () => {
    const button = document.getElementById('cancelWork')!
    // Looks again and again from inside the page, giving way between two looks so that the build
    // can get on and show the button.
    while (button.hidden) await new Promise(resolve => setTimeout(resolve))
    button.click()
  })
  await page.click('[data-act=to-build]')
  await cancelled
  await page.waitForFunction(() => document.getElementById('working')?.textContent === '')
  // A cancelled build must leave no file behind.
  assert.equal(existsSync(join(folder, 'book.pdf')), false)

  // The window learns of the end a moment after that.
  do await page.click('[data-act=to-build]')
  while ((await app.said()) === 'The last book is still being built')
  await app.hears('Turnover package saved')
  await page.waitForSelector('.left-out')
  // A missing paper doesn't stop the book: it is named here, and the isometric that does exist is
  // not.
  assert.deepEqual(await app.texts('.left-out li'), ['NDE (ISO-1) — file not found in the documents folder'])
  await page.click('[data-act=close-modal]')
  const book = await PDFDocument.load(readFileSync(join(folder, 'book.pdf')))
  assert.equal(book.getTitle(), 'Boiler house — turnover package (Whole project)')
  assert.equal(app.opened.at(-1), join(folder, 'book.pdf'))

  await addSigner(app)
  await page.click('[data-act=to-sign]')
  await sign(app)
  await page.waitForSelector('[data-act=to-sign] ::-p-text(sign again)')
  const [signature] = (await app.saved()).signatures
  assert.deepEqual([signature?.extra?.scope, signature?.extra?.welds], ['Whole project', 3])
})

test('a book with more test packs than it has parts holds all of them', async () => {
  // Each pack makes a part with its own bookmark.
  const testPacks = Array.from({ length: 70 }, (_, at) => ({
    ...{ id: `tp${at}`, projectId: 'p', number: `TP-${at}`, status: 'Accepted' as const },
  }))
  await using app = await openApp({ data: { ...database({ welds: [weld(1)] }), testPacks } })
  app.dialogs.save = 'book.pdf'
  await app.act('go', { v: 'turnover' })
  await app.act('to-build')
  await app.hears('Turnover package saved')
  const outline = outlineOf(await PDFDocument.load(readFileSync(join(app.folder, 'book.pdf'))))
  const { docs } = outline.find(({ title }) => title === 'Pressure test packages')!
  // The last title also checks the order: sorted as plain text, TP-9 would come last.
  assert.deepEqual([docs.length, docs[69]?.title], [70, 'Pressure test TP-69'])
  // As many different pages as packs means that no two bookmarks lead to the same page.
  assert.equal(new Set(docs.map(({ page }) => page)).size, 70)
})
