/*
 * Drives the running app through its screens and checks what is drawn, saved and printed for
 * spools made from a small weld log. Each test opens its own app, or a pair of members sharing the
 * data, on that same log, and most of them begin by creating the spools and opening the first.
 * From there they follow sign-off, hold, loadout and undo, edits by two people at once, and the
 * codes on screen and paper. The steps within a test build on each other, so waits for a closed
 * dialog or a drawn element must stay between them.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openApp, type TestApp } from '../../../base/desktop/testing/open-app.ts'
import { codeOnScreen, codesInPdf } from '../../../base/desktop/testing/qr-codes.ts'
import { addSigner, sign } from '../../quality/testing/signer.ts'
import { twoMembers } from '../../sharing/testing/two-members.ts'
import { database, weld } from '../../welding/testing/records.ts'

/**
 * Three welds but two spools: SP-1 and sp-1 differ only in case and count as one. The tests rely
 * on this number.
 */
const LOG = database({
  welds: [
    weld('1', { spool: 'SP-1', drawing: 'ISO-1' }),
    weld('2', { spool: 'sp-1', drawing: 'ISO-1' }),
    weld('3', { spool: 'SP-2', drawing: 'ISO-1', visual: '' }),
  ],
})

/**
 * An open dialog would take the next click or key, so the tests wait for this after confirming
 * one.
 */
const closed = ({ page }: TestApp) => page.waitForFunction(() => !document.querySelector('#modal[open]'))

const stepButton = ({ page }: TestApp, action: string, step: string) =>
  page.click(`.spool-steps [data-act=${action}][data-k=${step}]`)

/**
 * Works only while the project has no spools, since it clicks the button of the empty list. The
 * first row is SP-1.
 */
async function openFirst(app: TestApp): Promise<void> {
  await app.act('go', { v: 'spools' })
  await app.page.click('.nothing-yet [data-act=sp-fromlog]')
  await (await app.page.waitForSelector('#spools tbody tr'))!.click()
  await app.page.waitForSelector('.spool-steps')
}

test('on a window as small as a phone all buttons of a spool are in sight', async () => {
  await using app = await openApp({ data: LOG, size: { width: 390, height: 844 } })
  await openFirst(app)
  await app.drawn()
  // Collects the labels of buttons that reach past the right edge, so that a failure names them.
  const outside = await app.page.$$eval(':is(.screen-head, .spool-steps) button', buttons =>
    buttons.filter(button => button.getBoundingClientRect().right > innerWidth).map(({ textContent }) => textContent),
  )
  assert.deepEqual(outside, [])
})

test('a spool goes from the weld log to the truck, signed by name where nobody has a PIN', async () => {
  await using app = await openApp({ data: LOG })
  const { page } = app
  await openFirst(app)
  assert.match((await app.said()) ?? '', /^Added 2 spools from the weld log/)

  await stepButton(app, 'sp-sign', 'cut')
  await page.keyboard.type('from rack 4')
  await app.press('Enter')
  await closed(app)
  // Signing moves the focus on to a step that is still to be signed, here qc.
  await page.waitForSelector('[data-act=sp-sign][data-k=qc]:focus')
  await stepButton(app, 'sp-na', 'blast')
  await app.press('Enter')
  await closed(app)

  // Whoever signs a step of a held spool is asked first.
  await app.act('sp-hold', { id: (await app.saved()).spools[0]!.id })
  // Confirming without a reason keeps the dialog open with its error, so the reason can be typed
  // straight after.
  await app.press('Enter')
  assert.deepEqual(await app.texts('#modal .field-error'), ['Enter a reason'])
  await page.keyboard.type('missing MTR')
  await app.press('Enter')
  await closed(app)
  await app.act('go', { v: 'dashboard' })
  await page.locator('#main ::-p-text(Spool SP-1 on hold: missing MTR)').click()
  await page.waitForSelector('.spool-steps')
  // Two hurdles come in turn: first the question about the hold, then the sign-off dialog with its
  // note on open steps. Blast is missing from that note because it was marked N/A above.
  await stepButton(app, 'sp-sign', 'ship')
  assert.match((await app.texts('.question p'))[0]!, /SP-1 is on hold \(missing MTR\)\. Sign off "Loaded out" anyway\?/)
  await page.click('.question [value=yes]')
  await page.waitForSelector('#modal[open]')
  assert.match((await app.texts('#modal .note'))[0]!, /^Earlier steps still open: QC rel\., Coat, Coat insp\., Ready\./)
  await page.keyboard.type('T-77')
  await app.press('Enter')
  await closed(app)

  const [first = assert.fail()] = (await app.saved()).spools
  // Nobody typed "Ships bare": it is what confirming the N/A dialog for blast left as its note.
  // The shipped date must equal the date of the loadout signature.
  assert.deepEqual(
    [first.spoolNo, first.st_cut?.note, first.st_cut?.by, first.st_blast?.note, first.st_ship?.truck, first.shipped],
    ['SP-1', 'from rack 4', 'unnamed user', 'Ships bare', 'T-77', first.st_ship?.date],
  )
  await app.act('sp-back')
  // The search finds the truck's ticket too, and lower case matches T-77.
  await page.type('#main [type=search]', 't-77')
  await page.waitForFunction(() => document.querySelectorAll('#spools tbody tr').length === 1)
  await app.act('sp-open', { id: first.id })
  await stepButton(app, 'sp-undo', 'ship')
  await page.click('.question [value=yes]')
  await page.waitForSelector('[data-act=sp-sign][data-k=ship]')
  const [again = assert.fail()] = (await app.saved()).spools
  // Undoing the loadout has to clear the shipped date along with the signature, or the spool would
  // still count as shipped.
  assert.deepEqual([again.shipped, again.st_ship], [undefined, undefined])
})

test('a signature covers its own step, and keeps a colleague’s change that came meanwhile', async () => {
  await twoMembers(LOG, async (ann, bob) => {
    await addSigner(ann)
    await openFirst(ann)
    await stepButton(ann, 'sp-sign', 'qc')
    await ann.press('Enter')
    await ann.page.waitForSelector('[name=pin]')

    // Bob's edit happens while Ann's PIN dialog is open. She signs only after his location has
    // reached her page, so a signature that wrote back an older copy of the spool would lose Bay
    // 9.
    await bob.act('go', { v: 'spools' })
    await (await bob.page.waitForSelector('#spools tbody tr'))!.click()
    await bob.page.click('.screen-head [data-act=sp-edit]')
    await bob.page.type('#modal [name=location]', 'Bay 9')
    await bob.press('Enter')
    await ann.page.waitForSelector('.spool-detail ::-p-text(Bay 9)')

    await sign(ann)
    await closed(ann)
    const row = '.spool-steps tr:has([data-k=qc])'
    await bob.page.waitForSelector(`${row} .good`)
    assert.match((await bob.texts(row))[0]!, /Ann Lee/)
    assert.deepEqual(await bob.texts('.spool-detail dd'), ['Bay 9'])

    // Another step leaves the signature alone; a new number does not.
    await stepButton(bob, 'sp-na', 'coat')
    await bob.press('Enter')
    await closed(bob)
    assert.deepEqual(await bob.texts('.signature .bad'), [])
    await bob.page.click('.screen-head [data-act=sp-edit]')
    // The A is added to the number, which is part of what was signed, so the signature must now
    // show as no longer matching.
    await bob.page.type('#modal [name=spoolNo]', 'A')
    await bob.press('Enter')
    await bob.page.waitForSelector('.signature .bad')
  })
})

test('two who take the spools from the weld log at once have each of them once', async () => {
  await twoMembers(LOG, async (ann, bob) => {
    const both = [ann, bob]
    await Promise.all(both.map(one => one.act('go', { v: 'spools' })))
    await Promise.all(both.map(one => one.act('sp-fromlog')))
    await (await ann.page.waitForSelector('#spools tbody tr'))!.click()
    await ann.page.click('.screen-head [data-act=sp-edit]')
    await ann.page.type('#modal [name=location]', 'Bay 9')
    await ann.press('Enter')
    // What Ann added before has come by then, too.
    await bob.page.waitForSelector('#spools ::-p-text(Bay 9)')
    // Had both members' spools been kept side by side, the list would show four rows.
    assert.deepEqual(await bob.texts('#spools tbody b'), ['SP-1', 'SP-2'])
  })
})

test('travelers print on sheets of their own, and their codes are read back, also from a dark screen', async () => {
  await using app = await openApp({ data: LOG, dialogs: { save: 'travelers.pdf' }, dark: true })
  await openFirst(app)
  const link = (spool: string) => `https://field.tolvex.example/#sp=ISO-1~${spool}`
  assert.equal((await codeOnScreen(app, '.spool-detail aside'))?.text, link('SP-1'))
  await app.act('sp-back')
  await app.act('sp-pdf-all')
  await app.hears('2 travelers saved')
  const pages = await codesInPdf(app, 'travelers.pdf', [[0, 0, 8.5, 2]])
  assert.deepEqual(
    pages.map(codes => codes.map(({ text }) => text)),
    [[link('SP-1')], [link('SP-2')]],
  )
  // The expected places, in inches, follow from the page's style: a margin of 0.45 and a code 1.05
  // wide on paper 8.5 wide put its left edge at 8.5 − 0.45 − 1.05 = 7.
  for (const [{ x, y, width } = assert.fail()] of pages)
    for (const [inches, place] of [
      [x, 7],
      [y, 0.45],
      [width, 1.05],
    ] as const)
      assert.ok(Math.abs(inches - place) < 0.02)
})
