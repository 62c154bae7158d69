/*
 * Drives the whole app in a browser page and checks that the form of an open weld neither loses
 * what the user typed nor overwrites what changed elsewhere. Each test opens its own app on a
 * small database, acts through named actions or real key presses, and then compares the form with
 * the saved record. The form and the record are read separately, because they differ until a save.
 * `await using` closes the app at the end of a test, also when an assertion fails.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openApp, type TestApp } from '../../desktop/testing/open-app.ts'
import type { WeldRecord } from '../common/records.ts'
import { database, exam, weld } from '../testing/records.ts'

/**
 * The weld log has to be on screen first, so the order of the two actions matters.
 */
async function openWeld(app: TestApp, id: string): Promise<void> {
  await app.act('go', { v: 'welds' })
  await app.act('open-weld', { id })
}

const field = (name: string): string => `#weldForm [name="${name}"]`

/** Replaces a field's text with the keyboard, as a user does. */
async function type({ page }: TestApp, name: string, text: string): Promise<void> {
  // Selecting the old text makes the first key press replace it; otherwise the new text would be
  // added to it.
  await page.$eval(field(name), input => (input as HTMLInputElement).select())
  await page.keyboard.type(text)
}

const shown = (app: TestApp, ...names: string[]): Promise<string[]> =>
  Promise.all(names.map(name => app.page.$eval(field(name), input => (input as HTMLInputElement).value)))

/**
 * Reads the saved data, not the form, so it shows what a save really wrote.
 */
const stored = async (app: TestApp, id: string): Promise<WeldRecord> =>
  (await app.saved()).welds.find(found => found.id === id)!

test('a redraw takes nothing from who is typing', async () => {
  await using app = await openApp({ data: database({ welds: [weld('W-1'), weld('W-2')] }) })
  const { page } = app
  await openWeld(app, 'W-1')
  await page.select(field('visual'), 'Reject')
  await page.click(field('hold'))
  await type(app, 'notes', 'undercut at 6 o’clock')
  // Part of the text is selected because a redraw that wrote the value again would lose the
  // selection even if the text stayed the same.
  await page.$eval(field('notes'), notes => (notes as HTMLTextAreaElement).setSelectionRange(3, 8))
  const state = () =>
    page.evaluate(() => {
      const { name, value, selectionStart, selectionEnd } = document.activeElement as HTMLTextAreaElement
      const { scrollTop } = document.querySelector('.drawer-body')!
      const form = document.querySelector<HTMLFormElement>('#weldForm')!
      const others = ['visual', 'hold'].map(key => form.elements.namedItem(key) as HTMLInputElement)
      return {
        name,
        value,
        selectionStart,
        selectionEnd,
        scrollTop,
        visual: others[0]?.value,
        hold: others[1]?.checked,
      }
    })
  const before = await state()
  // Makes sure that there is something to lose: a drawer at scroll position 0 or an unticked box
  // would pass the comparisons below even after a reset.
  assert.ok(before.scrollTop > 0 && before.hold && before.visual === 'Reject' && before.name === 'notes')

  // Each action redraws the screen for another reason while the form holds unsaved input. The
  // cause is passed as the assertion's message, so a failure names the action.
  for (const [cause, v] of [
    ['wfilter', 'flagged'],
    ['autoselect'],
    ['add-jr', 'BW|exclude'],
    ['theme'],
    ['wfilter', 'all'],
  ]) {
    await app.act(cause!, { v: v ?? '' })
    assert.deepEqual(await state(), before, cause)
  }
  // This is a real click, which may move the focus, so only the text of the notes is compared.
  await page.click('[data-pick="W-2"]')
  assert.deepEqual(await shown(app, 'notes'), [before.value])
})

test('saving stores the form in the terms of the weld log, and shows what it stored', async () => {
  const settings = { lineClasses: [{ lineClass: 'A1' }] }
  const welds = [weld('W-1', { lineClass: '', ndeMethod: 'UT/PAUT', isoRev: '2' })]
  await using app = await openApp({ data: database({ welds }, settings) })
  await openWeld(app, 'W-1')
  await type(app, 'drawing', '8-CW-2210-A1')
  await type(app, 'thk', 'sch 80')
  await type(app, 'size', ' 60.3 mm ')
  // Ctrl+Enter is the keyboard's way to save.
  await app.page.keyboard.down('Control')
  await app.page.keyboard.press('Enter')
  await app.page.keyboard.up('Control')
  // The form must show the stored terms after the save: 60.3 mm becomes nominal size 2, schedule
  // 80 at that size becomes a wall of 0.218, and the line class A1 comes from the end of the
  // drawing number.
  assert.deepEqual(await shown(app, 'size', 'thk', 'lineClass', 'ndeMethod'), ['2', '0.218', 'A1', 'UT/PAUT'])
  const { size, od, thk, lineClass, ndeMethod, isoRev } = await stored(app, 'W-1')
  assert.deepEqual([size, od, thk, lineClass, ndeMethod, isoRev], ['2', '', '0.218', 'A1', 'UT/PAUT', '2'])
})

test('a size that nobody touched survives another unit and a save', async () => {
  // One weld has only an outside diameter and the other a size of 7. Merely showing them in
  // millimetres must not turn into an edit when the form is saved.
  const welds = [weld('tube', { size: '', od: '0.25' }), weld('odd', { size: '7' })]
  await using app = await openApp({ data: database({ welds }) })
  for (const { id, size, od } of welds) {
    await openWeld(app, id)
    await app.page.select('#weldForm [data-size-unit]', 'odmm')
    await app.act('save-weld')
    const after = await stored(app, id)
    assert.deepEqual([after.size, after.od], [size, od ?? ''])
  }
  await openWeld(app, 'odd')
  await type(app, 'size', '60.3')
  // 60.3 mm divided by 25.4 is about 2.374, yet 2.375 is expected: the text is recognised as a
  // pipe size and shown with that pipe's own diameter.
  await app.page.select('#weldForm [data-size-unit]', 'od')
  assert.deepEqual(await shown(app, 'size'), ['2.375'])
})

test('what reaches an open weld from elsewhere survives its save', async () => {
  const radiograph = exam('RT', 'Accept', { report: 'RT-7' })
  await using app = await openApp({ data: database({ welds: [weld('W-1', { exams: [radiograph] })] }) })
  const { page } = app
  await openWeld(app, 'W-1')
  await type(app, 'notes', 'mine')
  // The field that the bulk edit will change has the focus but no typed text, so it must take the
  // new value, while the edited notes must stay.
  await page.focus(field('material'))

  await page.click('#pickAll')
  await app.act('sel-edit')
  await page.type('#bulkForm [name="material"]', 'A333 Gr 6')
  await app.act('bulk-go')
  assert.deepEqual(await shown(app, 'material', 'notes'), ['A333 Gr 6', 'mine'])

  // The saved record has to lose the radiograph before the undo below can bring it back.
  await app.act('ex-del', { i: '0' })
  await app.act('save-weld')
  assert.deepEqual((await stored(app, 'W-1')).exams, [])
  // Undo brings the radiograph back into the record while the user adds a PT.
  await app.act('ex-add', { v: 'PT' })
  await app.act('undo')
  await app.act('save-weld')
  // Both examinations survive: the one added in the form comes first, followed by the one that the
  // undo returned to the record.
  assert.deepEqual((await stored(app, 'W-1')).exams, [exam('PT', ''), radiograph])
})
