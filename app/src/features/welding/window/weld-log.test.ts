/*
 * Works the weld log in a running app, as a user would. A test opens its own app on welds built
 * for it, drives it by named actions or by real clicks and keys, then reads back the table, the
 * message or the saved records. Searching and scrolling draw later than the key or the scroll that
 * causes them, so those tests wait for a sign in the page before they compare. An app is held with
 * `await using`, which closes it when the test ends, even after a failed assertion.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openApp, type TestApp } from '../../../base/desktop/testing/open-app.ts'
import type { WeldRecord } from '../common/records.ts'
import { database, exam, weld, welds } from '../testing/records.ts'

/**
 * The caller owns the app that comes back and has to hold it with `await using`.
 */
const openLog = async (records: WeldRecord[]): Promise<TestApp> => {
  const app = await openApp({ data: database({ welds: records }) })
  await app.act('go', { v: 'welds' })
  return app
}

/**
 * The weld number stands in the third column, after the tick box and the flags. Rows come in the
 * order drawn, and only those drawn so far.
 */
const listed = (app: TestApp): Promise<string[]> => app.texts('#weldTable tbody td:nth-child(3)')

const picked = (app: TestApp): Promise<string[]> => app.texts('#weldTable tr.picked td:nth-child(3)')

/**
 * The clicks go one after the other, because the weld picked last decides where a Shift range
 * begins. A click on a picked weld takes it out again.
 */
async function pick({ page }: TestApp, ...ids: string[]): Promise<void> {
  for (const id of ids) await page.click(`[data-pick="${id}"]`)
}

// The welds are handed over out of order, one with a small letter, so that the order in the table
// can only come from sorting.
test('search and filters find welds in natural order', async () => {
  await using app = await openLog([
    weld('W-2', { hold: true }),
    weld('w-10', { exams: [exam('PT', 'Reject')], ndeReport: 'RT-88' }),
    weld('W-1', { ndeExcluded: true }),
    weld('W-3', {
      ndeSelected: true,
      ndeResult: 'Repaired - Accept',
      ndeHistory: [{ method: 'RT', result: 'Reject', report: 'RT-880', date: '' }],
      wps: 'none',
    }),
  ])
  // Digits count as a number and case does not matter: compared letter by letter without regard to
  // case, w-10 would come before W-2.
  assert.deepEqual(await listed(app), ['W-1', 'W-2', 'W-3', 'w-10'])
  // W-3 counts among the rejects although its present result is an accept, since a reject stands
  // in its history. That of w-10 stands in a further exam.
  for (const [filter, found] of Object.entries({
    flagged: ['W-3', 'w-10'],
    nde: ['W-3'],
    excl: ['W-1'],
    reject: ['W-3', 'w-10'],
    hold: ['W-2'],
    all: ['W-1', 'W-2', 'W-3', 'w-10'],
  })) {
    await app.act('wfilter', { v: filter })
    // The filter's name is the message, so that a failure tells which round of the loop it was.
    assert.deepEqual(await listed(app), found, filter)
  }

  await app.page.keyboard.press('/')
  // RT-88 is the report of w-10 itself. W-3 is found by RT-880 in its history, which contains the
  // text that was typed.
  await app.page.keyboard.type('rt-88')
  await app.page.waitForFunction(() => document.querySelectorAll('#weldTable tbody tr').length === 2)
  assert.deepEqual(await listed(app), ['W-3', 'w-10'])
  await app.page.keyboard.type('?')
  await app.page.waitForSelector('#weldTable ::-p-text(No welds match.)')
  // A search redraws the table alone. Were the whole screen replaced, the box could lose its focus
  // or the text typed so far.
  const inUse = await app.page.evaluate(() => {
    const { id, value } = document.activeElement as HTMLInputElement
    return [id, value]
  })
  assert.deepEqual(inUse, ['weldSearch', 'rt-88?'])
  // The drawing and the number on it.
  await app.press('Control', 'a')
  // No single field holds this text, so the search falls back on words: "iso 1" and "3" must each
  // begin a word somewhere in the weld's fields.
  await app.page.keyboard.type('iso-1 3')
  await app.page.waitForFunction(() => document.querySelectorAll('#weldTable tbody tr[data-id]').length === 1)
  assert.deepEqual(await listed(app), ['W-3'])
})

test('a search that comes while the last one still builds up its list leaves none of its welds', async () => {
  // Every fourth weld is on LINE-78, 30 of the 120. "line-7" finds them all, as LINE-78 contains
  // it, and one more key narrows them to 30.
  const records = welds(120).map((one, at) => ({ ...one, drawing: at % 4 ? 'LINE-7' : 'LINE-78' }))
  await using app = await openLog(records)
  const { page } = app
  // Takes a range, because a list that is being built up cannot be caught at an exact number of
  // rows.
  const rows = (from: number, to: number) =>
    page.waitForFunction(
      (from, to) => {
        const { length } = document.querySelectorAll('#weldTable tbody tr[data-id]')
        return from <= length && length <= to
      },
      {},
      from,
      to,
    )
  // As on a busy computer.
  await page.evaluate(() => {
    // Each timeout takes 100 ms longer, which stretches the building of the list enough for the
    // next key to fall into it.
    const start = window.setTimeout
    const slowly = (work: () => void, time = 0, ...given: []) => start(work, time + 100, ...given)
    Object.assign(window, { setTimeout: slowly })
  })
  await page.type('#weldSearch', 'line-7')
  // Between 5 and 20 rows means that the first search has begun to draw its 120 welds and is far
  // from done.
  await rows(5, 20)
  await page.type('#weldSearch', '8')
  // The line below the table gives the final count, which may be there before the rows are, so the
  // rows are waited for as well.
  await page.waitForSelector('#weldsMore ::-p-text(30 welds)')
  await rows(30, 30)
  // Expected are the LINE-78 welds in the order of the records. A row left over from the first
  // search would be one of LINE-7.
  assert.deepEqual(
    await listed(app),
    records.flatMap(({ drawing, weldNo }) => (drawing === 'LINE-78' ? weldNo : [])),
  )
})

// With batches of 300 rows, 750 welds are drawn in three goes: 300, 600 and 750.
test('a long log is drawn as far as the user scrolls, and selected whole', async () => {
  await using app = await openLog(welds(750))
  const { page } = app
  const more = () => app.texts('#weldsMore')
  // Waits for a cell and not just for the row, so that the weld at the end is known to be filled
  // in.
  const scrollToEnd = async (last: string) => {
    await page.$eval('#weldTable', box => box.scrollTo(0, box.scrollHeight))
    await page.waitForSelector(`#weld-${last} td`)
  }
  assert.deepEqual(await more(), ['Showing 300 of 750 welds Show more'])
  await page.click('#pickAll')
  // The box in the heading takes the whole list, including the 450 welds that have no row yet.
  assert.deepEqual(await app.texts('[role=toolbar] b'), ['750 welds selected'])
  await scrollToEnd('300')
  await scrollToEnd('600')
  await scrollToEnd('750')
  assert.deepEqual(await more(), ['750 welds'])
  // No weld has been reached so far, so the first arrow key goes to the first row, and the table
  // scrolls from its end back to the top.
  await page.keyboard.press('ArrowDown')
  await page.waitForFunction(() => document.querySelector('#weldTable')?.scrollTop === 0)
  await page.waitForSelector('tr.at ::-p-text(ISO-1)')
  // Choosing the filter that is already on still starts again with one batch, at the top.
  await app.act('wfilter', { v: 'all' })
  assert.deepEqual(await more(), ['Showing 300 of 750 welds Show more'])
  assert.equal(await page.$eval('#weldTable', box => box.scrollTop), 0)
})

test('Shift selects a range, and the box in the heading what the filter leaves', async () => {
  // Only welds 1 and 2 are on hold, so that the hold filter can later hide a part of the
  // selection.
  await using app = await openLog(welds(9, {}).map((one, at) => ({ ...one, hold: at < 2 })))
  const { page } = app
  await pick(app, '3')
  await page.keyboard.down('Shift')
  await pick(app, '6')
  assert.deepEqual(await picked(app), ['3', '4', '5', '6'])
  // A range may run upwards too, and adds to what is picked already.
  await pick(app, '1')
  assert.deepEqual(await picked(app), ['1', '2', '3', '4', '5', '6'])
  await page.keyboard.up('Shift')
  assert.equal(await page.$('.drawer:not([hidden])'), null, 'ticking opens no weld')

  await app.act('wfilter', { v: 'hold' })
  // Picked are 1 to 6, and the filter shows 1 and 2: the other four stay selected out of sight.
  assert.deepEqual(await app.texts('[role=toolbar] .muted'), ['4 hidden by the current filter'])
  // Nothing matches this text, so all six picked welds are hidden.
  await page.type('#weldSearch', 'none')
  await page.waitForSelector('#weldTable .empty')
  assert.deepEqual(
    await app.texts('[role=toolbar] .muted'),
    ['6 hidden by the current filter'],
    'after a search as well',
  )
  await page.$eval('#weldSearch', box => (box as HTMLInputElement).select())
  await page.keyboard.press('Delete')
  await page.waitForSelector('#weldTable tbody tr')
  // Both welds in the list are picked, so the box is ticked and this click clears them. The four
  // that are hidden stay picked.
  await page.click('#pickAll')
  await app.act('wfilter', { v: 'all' })
  assert.deepEqual(await picked(app), ['3', '4', '5', '6'])
  // The last one picked is not on the screen: the range does not start from it.
  await pick(app, '9')
  await app.act('wfilter', { v: 'hold' })
  await page.keyboard.down('Shift')
  await pick(app, '2')
  await page.keyboard.up('Shift')
  await app.act('wfilter', { v: 'all' })
  // Weld 2 alone was added. A range from 9 would have taken in 7 and 8 as well.
  assert.deepEqual(await picked(app), ['2', '3', '4', '5', '6', '9'])
})

test('the rows stay under the mouse when a weld opens, so that a second click finds the same one', async () => {
  await using app = await openApp({ data: database({ welds: welds(30) }), size: { width: 1400, height: 900 } })
  const { page } = app
  await app.act('go', { v: 'welds' })
  // With a weld picked, the selection bar is in the toolbar before the row is clicked, so the rows
  // are tested below it.
  await pick(app, '2')
  // Both clicks land on the same spot. If opening the weld moved the rows, the second would open a
  // neighbour and the title would differ.
  await page.click('#weldTable tbody tr:nth-child(9) td:nth-child(3)', { count: 2 })
  assert.deepEqual(await app.texts('.drawer h2'), ['Weld 9'])
})

test('awaited results lead to their welds, and N begins the first weld of an empty log', async () => {
  const selected = { ndeSelected: true, ndeMethod: 'RT' }
  await using app = await openLog([weld('1', selected), weld('2', selected), weld('3')])
  await app.act('go', { v: 'dashboard' })
  const { page } = app
  await (await page.waitForSelector('.flag ::-p-text(2 welds selected for NDE are awaiting results)'))!.click()
  assert.deepEqual(await listed(app), ['1', '2'])
  // The flag led to its two welds alone. Weld 3 has no row to click until the filter is back to
  // all.
  await app.act('wfilter', { v: 'all' })
  await pick(app, '1', '2', '3')
  await app.act('del-selected')
  // With no weld left, the card for an empty log takes the place of the table and its toolbar.
  assert.deepEqual(await app.texts('.nothing-yet h2'), ['No welds in Boiler house yet'])
  await page.keyboard.press('n')
  assert.deepEqual(await app.texts('.drawer h2'), ['New weld'])
})

test('a bulk edit changes the fields that are filled in, and can be undone', async () => {
  // A case without `changed` is one that is refused. Sizes and walls may be typed in millimetres
  // with a decimal comma: 88,9 / 25.4 is 3.5 in, the outside diameter of NPS 3, and 7,62 / 25.4 is
  // 0.300 in. A new size empties `od`.
  const cases: [typed: Record<string, string>, said: string, changed?: Partial<WeldRecord>][] = [
    [{}, 'Nothing to change — fill in at least one field'],
    [{ thk: 'STD' }, 'Give a size too, so the schedule can be turned into a wall thickness'],
    [{ thk: 'XXS' }, 'Give a size too, so the schedule can be turned into a wall thickness'],
    [{ thk: 'STD', size: '10' }, '2 welds updated Undo', { thk: '0.365', size: '10', od: '' }],
    [{ thk: 'XXS', size: '2' }, '2 welds updated Undo', { thk: '0.436', size: '2', od: '' }],
    // No such wall is listed: each weld keeps its own.
    [{ thk: 'sch 5000', size: '2' }, '2 welds updated Undo', { size: '2', od: '' }],
    [{ size: '88,9 x 7,62' }, '2 welds updated Undo', { thk: '0.300', size: '3', od: '' }],
    [{ thk: '6,02 mm' }, '2 welds updated Undo', { thk: '0.237' }],
    [{ hold: 'off', visual: 'Clear' }, '2 welds updated Undo', { hold: false, visual: '' }],
    [{ welders: 'd102', heat1: 'K207' }, '2 welds updated Undo', { welders: 'd102', heat1: 'K207' }],
  ]
  // The size of weld 2 lacks its unit.
  const before = [weld('1', { hold: true }), weld('2', { thk: '0.5', size: '150' }), weld('3')]
  await using app = await openLog(before)
  // The cases share one app, so each that changes something is undone before the next begins.
  for (const [typed, said, changed] of cases) {
    await pick(app, '1', '2')
    await app.act('sel-edit')
    for (const [name, value] of Object.entries(typed)) {
      const field = `#bulkForm [name="${name}"]`
      // These two fields are lists to choose from, where typing would not set a value by its text.
      if (name === 'hold' || name === 'visual') await app.page.select(field, value)
      else await app.page.type(field, value)
    }
    await app.act('bulk-go')
    assert.equal(await app.said(), said)
    if (changed) {
      const [one, two, three] = before as [WeldRecord, WeldRecord, WeldRecord]
      // Both picked welds get the changes and keep their other fields; weld 3, which was not
      // picked, stays as it was.
      assert.deepEqual((await app.saved()).welds, [{ ...one, ...changed }, { ...two, ...changed }, three])
      await app.act('undo')
      assert.deepEqual((await app.saved()).welds, before)
    }
    await app.act('close-modal')
    // What was not applied is asked about.
    if (!changed && said.startsWith('Give')) await app.page.click('.question [value=drop]')
    // Picking is a toggle: without this, the next round's clicks would take welds 1 and 2 out of
    // the selection.
    await app.act('sel-none')
  }
})

test('selected welds are left out of NDE and put back', async () => {
  // Both welds are selected for NDE, but only the second has a result, which decides what
  // excluding does to it.
  const selected = { ndeSelected: true, ndeTier: 1 } as const
  await using app = await openLog([weld('1', selected), weld('2', { ...selected, ndeResult: 'Accept' }), weld('3')])
  await pick(app, '1', '2')
  await app.act('sel-excl')
  // The spaces around the reason are dropped when it is saved.
  await app.page.keyboard.type(' vents ')
  await app.act('save-fields')
  const after = (await app.saved()).welds.map(one => [one.ndeExcludeReason, one.ndeSelected, one.ndeTier])
  // Weld 1 had no result and loses its selection and tier. Weld 2 has been examined and keeps both
  // beside the reason. Weld 3 was not picked.
  assert.deepEqual(after, [
    ['vents', false, 0],
    ['vents', true, 1],
    [undefined, undefined, undefined],
  ])
  assert.equal(await app.said(), '2 welds excluded from NDE Undo')
  // Weld 3 was never excluded, so the first round counts weld 1 alone, and the second finds
  // nothing left to put back.
  for (const said of ['1 weld back in NDE Undo', 'None of the selected welds were excluded']) {
    await pick(app, '1', '3')
    await app.act('sel-incl')
    assert.equal(await app.said(), said)
  }
})

test('deleting more than five welds asks for the word, and Undo brings them back', async () => {
  await using app = await openLog(welds(12))
  const { page } = app
  // Five welds are the most that go without a question.
  await pick(app, '1', '2', '3', '4', '5')
  await app.act('open-weld', { id: '5' })
  await app.act('del-selected')
  assert.equal(await app.said(), '5 welds deleted Undo')
  // The open weld was among those deleted, so its drawer has to close.
  assert.equal(await page.$('.drawer:not([hidden])'), null)

  await pick(app, '6', '7', '8', '9', '10', '11')
  await app.act('del-selected')
  await page.keyboard.type('delet')
  await page.keyboard.press('Enter')
  // The word is not complete, so Enter deletes nothing: 12 less the first five leaves 7.
  assert.equal((await listed(app)).length, 7)
  // This completes the word; the space after it does no harm.
  await page.keyboard.type('e ')
  await page.keyboard.press('Enter')
  assert.deepEqual(await listed(app), ['12'])
  // The keys press the button that is in sight; later they take back nothing.
  await app.press('Control', 'z')
  assert.equal((await listed(app)).length, 7)
  assert.equal(await app.said(), 'Restored')
  await app.press('Control', 'z')
  await app.act('undo')
  // The six are back from the first undo. The five deleted earlier stay gone, whatever is pressed
  // after that.
  assert.equal((await app.saved()).welds.length, 7)
})

test('results are typed from weld to weld, each in the same field', async () => {
  await using app = await openLog(welds(3))
  const { page } = app
  const results = async () => (await app.saved()).welds.map(weld => weld.ndeResult)
  await page.click('#weldTable tbody tr')
  await page.focus('#weldForm [name=ndeResult]')
  // In a list of choices, a letter picks the entry that begins with it. After the third weld there
  // is no next one, and the move stays where it is.
  for (const letter of ['R', 'A', 'R'] as const) {
    await page.keyboard.press(letter)
    await app.press('Control', 'Enter')
    await app.press('Control', 'ArrowDown')
  }
  assert.deepEqual(await results(), ['Reject', 'Accept', 'Reject'])
  // Without Ctrl the arrow changes the choice in the field, here from Reject to Accept, which
  // leaves weld 3 unsaved.
  await page.keyboard.press('ArrowUp')
  await app.press('Control', 'ArrowUp')
  await page.click('.question [value=stay]')
  assert.deepEqual(await app.texts('.drawer h2'), ['Weld 3'], 'what is not saved is asked about')
  // Answering the question took the focus away from the field.
  await page.focus('#weldForm [name=ndeResult]')
  await app.press('Control', 'Enter')
  assert.deepEqual(await results(), ['Reject', 'Accept', 'Accept'])
  await page.keyboard.press('R')
  await app.press('Control', 'ArrowUp')
  await page.click('.question [value=save]')
  await page.waitForSelector('.drawer h2 ::-p-text(Weld 2)')
  // No field is focused by the test here: the move itself must have put the focus into the same
  // field of weld 2.
  await page.keyboard.press('R')
  await app.press('Control', 'Enter')
  assert.deepEqual(await results(), ['Reject', 'Reject', 'Reject'], 'saved on the way, the next is typed at once')
})

test('the log and its welds are worked from the keyboard', async () => {
  await using app = await openLog(welds(4))
  const { page } = app
  const keys = async (...names: Parameters<typeof page.keyboard.press>[0][]) => {
    for (const name of names) await page.keyboard.press(name)
  }
  // Gives an empty list when no drawer is open.
  const title = () => app.texts('.drawer:not([hidden]) h2')
  // An open menu has the arrows first.
  const inUse = () => page.evaluate(() => document.activeElement?.textContent.trim())
  await page.focus('[data-menu=weldMore]')
  await keys('Enter', 'ArrowDown', 'ArrowDown')
  assert.equal(await inUse(), 'Auto-select NDE')
  await keys('Escape')
  assert.equal(await inUse(), 'More')
  // The arrows in the menu have not moved the log: these two reach welds 1 and 2. Enter must open
  // the row and not the menu, whose button had the focus.
  await keys('ArrowDown', 'ArrowDown', 'Enter')
  assert.deepEqual(await title(), ['Weld 2'])
  await keys('ArrowDown')
  assert.deepEqual(await title(), ['Weld 3'])
  await page.click('#weldTable tbody tr:first-child td:nth-child(3)')
  await keys('ArrowDown')
  assert.deepEqual(await title(), ['Weld 2'], 'from the weld that was clicked')
  await keys('ArrowDown')
  // Tab goes on into the open weld; there, keys are text.
  for (
    let stops = 0;
    (await page.evaluate(() => (document.activeElement as HTMLInputElement).name)) !== 'ndeReport';
    stops++
  ) {
    // A form that is never reached fails here after 20 stops; otherwise the loop would not end.
    assert.ok(stops < 20, 'the form is reached')
    await keys('Tab')
  }
  // Outside a field, each of these characters is a shortcut.
  await page.keyboard.type('nj?/')
  await keys('Tab', 'Escape')
  await page.click('.question [value=drop]')
  assert.deepEqual(await title(), [])
  // Weld 3 is still the one reached, so Enter opens it again. The list of shortcuts then lies on
  // top and takes the Escape.
  await keys('Enter', '?', 'Escape')
  assert.deepEqual(await title(), ['Weld 3'], 'Escape closes only what is on top')
  await keys('/')
  await page.keyboard.type('2')
  // Leaves the search, not the weld.
  await keys('Escape')
  assert.deepEqual(
    [...(await title()), await page.$eval('#weldSearch', box => (box as HTMLInputElement).value)],
    ['Weld 3', '2'],
  )
  await keys('Escape', '?')
  assert.deepEqual(await app.texts('#modal h2'), ['Keyboard shortcuts'])
  // While the dialog is open, N must not begin a new weld behind it.
  await keys('n', 'Escape')
  assert.deepEqual(await title(), [])
})

test('hidden columns and the unit of sizes stay as this computer has them', async () => {
  await using app = await openLog([weld('1', { heat1: 'K207' }), weld('2', { size: '', od: '2.5' })])
  const { page } = app
  // A hidden column keeps its cells in the table, so visibility is asked for, not whether the cell
  // exists.
  const heats = () => page.$eval('td.c-heats', cell => cell.checkVisibility())
  await app.act('wl-cols')
  await page.click('[data-column=c-heats]')
  await app.act('close-modal')
  await page.select('.toolbar [data-size-unit]', 'odmm')
  assert.equal(await heats(), false)
  await page.reload()
  // After the reload, actions have to wait until the app has started, which the filled list of
  // projects shows.
  await page.waitForSelector('#projectSel option')
  await app.act('go', { v: 'welds' })
  assert.equal(await heats(), false)
  // Weld 2 has only its outside diameter: 2.5 in x 25.4 is 63.5 mm. For weld 1 it comes from the
  // size: 4.5 in x 25.4 is 114.3 mm.
  assert.deepEqual(await app.texts('#weldTable :is(thead, tbody) .c-size'), ['OD (mm)', '114.3', '63.5'])
  await app.act('wl-cols')
  await page.click('[data-act=wl-cols-all]')
  assert.equal(await heats(), true)
})
