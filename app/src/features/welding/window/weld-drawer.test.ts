/*
 * Drives the weld drawer in a running app by clicks, keys and actions, then compares what the form
 * shows with what was saved. The two can differ rightly, as a form may show another unit, or a
 * blank for a day it cannot display. Every test opens an app with a small database of its own, and
 * `await using` closes it when the test ends, even by a failure. Steps within a test build on each
 * other: the unit picked, the weld open and the records saved carry over to the next step, so
 * their order matters.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openApp, type TestApp } from '../../../base/desktop/testing/open-app.ts'
import type { MaterialRecord, WeldRecord } from '../common/records.ts'
import { database, exam, qualified, weld, welder, wps } from '../testing/records.ts'

/** With every part of its form unfolded. */
async function openWeld(app: TestApp, id: string): Promise<void> {
  await app.act('go', { v: 'welds' })
  await app.act('open-weld', { id })
  await unfold(app)
}

/**
 * Clicks only the headings of closed sections, as a click on an open one would fold it. Fields in
 * a folded section cannot be clicked or typed into.
 */
async function unfold({ page }: TestApp): Promise<void> {
  for (const heading of await page.$$('.form-section:not([open]) summary')) await heading.click()
}

const field = (name: string): string => `#weldForm [name="${name}"]`

/** Replaces a field's text with the keyboard, as a user does. */
async function type({ page }: TestApp, name: string, text: string): Promise<void> {
  // With the old text selected, the first key replaces it; otherwise the new text would be added
  // to the old.
  await page.$eval(field(name), input => (input as HTMLInputElement).select())
  await page.keyboard.type(text)
}

/**
 * Waits for the drawing to finish, as values read earlier could be those from before a save or a
 * change of unit. They come back in the order of the names.
 */
async function shown(app: TestApp, ...names: string[]): Promise<string[]> {
  await app.drawn()
  return Promise.all(names.map(name => app.page.$eval(field(name), input => (input as HTMLInputElement).value)))
}

/**
 * Looks the weld up by its id, not its number, which a test may change.
 */
const stored = async (app: TestApp, id: string): Promise<WeldRecord> =>
  (await app.saved()).welds.find(found => found.id === id)!

test('a redraw takes nothing from who is typing', async () => {
  // The second weld is there for the click at the end, which lands outside the form.
  await using app = await openApp({ data: database({ welds: [weld('W-1'), weld('W-2')] }) })
  const { page } = app
  await openWeld(app, 'W-1')
  await page.select(field('visual'), 'Reject')
  await page.click(field('hold'))
  await type(app, 'notes', 'undercut at 6 o’clock')
  // A selection in the middle of the text: a redraw that replaced the field or set its value again
  // would lose it or move the caret.
  await page.$eval(field('notes'), notes => (notes as HTMLTextAreaElement).setSelectionRange(3, 8))
  const state = () =>
    page.evaluate(async () => {
      // What is above the field can grow; it is then scrolled to where it was.
      await new Promise(drawn => requestAnimationFrame(() => requestAnimationFrame(drawn)))
      // Read from whatever has the focus, so a lost focus shows up as another name.
      const { name, value, selectionStart, selectionEnd } = document.activeElement as HTMLTextAreaElement
      const top = Math.round(document.activeElement!.getBoundingClientRect().top)
      const form = document.querySelector<HTMLFormElement>('#weldForm')!
      const others = ['visual', 'hold'].map(key => form.elements.namedItem(key) as HTMLInputElement)
      return {
        name,
        value,
        selectionStart,
        selectionEnd,
        top,
        visual: others[0]?.value,
        hold: others[1]?.checked,
      }
    })
  // The position is taken out, since it may shift by a pixel or two, while all the rest has to be
  // equal.
  const { top: place, ...before } = await state()
  // Makes sure the form took the input. If it had not, before and after would be equal and prove
  // nothing.
  assert.ok(before.hold && before.visual === 'Reject' && before.name === 'notes')

  // Each of these changes something outside the form while the notes are in use. The last shows
  // all welds again, so that W-2 is there to be picked.
  for (const [cause, v] of [
    ['wfilter', 'flagged'],
    ['autoselect'],
    ['add-jr', 'BW|exclude'],
    ['theme'],
    ['wfilter', 'all'],
  ]) {
    await app.act(cause!, { v: v ?? '' })
    const { top, ...after } = await state()
    assert.deepEqual(after, before, cause)
    assert.ok(Math.abs(top - place) <= 2, `${cause} moves the field by ${top - place}`)
  }
  await page.click('[data-pick="W-2"]')
  assert.deepEqual(await shown(app, 'notes'), [before.value])
})

test('saving stores the form in the terms of the weld log, and shows what it stored', async () => {
  // The line class has to be known to the project: A1 is then found at the end of the drawing
  // number typed below, as the weld has none of its own.
  const settings = { lineClasses: [{ lineClass: 'A1' }] }
  const welds = [weld('W-1', { lineClass: '', ndeMethod: 'UT/PAUT', isoRev: '2' })]
  const welders = [{ ...welder('D101'), name: 'Pete Miller' }]
  await using app = await openApp({ data: database({ welds, welders }, settings) })
  await openWeld(app, 'W-1')
  await type(app, 'drawing', '8-CW-2210-A1')
  // A name in the register turns into its stamp, whatever its capitals; X9 is in no register and
  // stays as typed.
  await type(app, 'welders', 'X9, pete miller')
  // A schedule means a wall only together with a size. It is typed before the size, yet has to be
  // worked out with the new one: Sch 80 is 0.218 for NPS 2, but 0.337 for the NPS 4 that the weld
  // had.
  await type(app, 'thk', 'sch 80')
  // Millimetres typed while the unit is NPS, with blanks around them: 60.3 mm is the outside
  // diameter of NPS 2, so the size is stored as 2 and `od` stays empty.
  await type(app, 'size', ' 60.3 mm ')
  await app.press('Control', 'Enter')
  assert.deepEqual(await shown(app, 'size', 'thk', 'lineClass', 'ndeMethod'), ['2', '0.218', 'A1', 'UT/PAUT'])
  assert.deepEqual(await shown(app, 'welders'), ['X9, D101'])
  const { size, od, thk, lineClass, ndeMethod, isoRev } = await stored(app, 'W-1')
  assert.deepEqual([size, od, thk, lineClass, ndeMethod, isoRev], ['2', '', '0.218', 'A1', 'UT/PAUT', '2'])
})

test('a weld with a result is one of those examined in its lot', async () => {
  await using app = await openApp({ data: database({ welds: [weld('W-1', { ndeMethod: '' })] }) })
  await openWeld(app, 'W-1')
  await app.page.select(field('ndeResult'), 'Reject')
  await app.act('save-weld')
  const { ndeSelected, ndeMethod } = await stored(app, 'W-1')
  assert.deepEqual([ndeSelected, ndeMethod], [true, 'RT'])
  // The result is still there at this second save, so it ticks the box when it is entered and not
  // again at each save.
  await app.page.click(field('ndeSelected'))
  await app.act('save-weld')
  assert.equal((await stored(app, 'W-1')).ndeSelected, false, 'and can be taken out again')
})

test('whoever types the number of a report that is on file gets its copy and its day', async () => {
  // `more` comes last, so a test can replace the number or the day as well.
  const rt = (ndeReport: string, ndeDate: string, more: Partial<WeldRecord>) => ({ ndeReport, ndeDate, ...more })
  const welds = [
    weld('W-1', rt('RT-1', '2026-05-03', { ndeMethod: 'RT', ndeResult: 'Reject', ndeDoc: 'nde/1.pdf' })),
    weld('W-2', rt('RT-2', '2026-05-11', { ndeMethod: 'RT', ndeResult: 'Accept', ndeDoc: 'nde/2.pdf' })),
  ]
  await using app = await openApp({ data: database({ welds }) })
  await openWeld(app, 'W-1')
  await app.page.select(field('ndeResult'), 'Accept')
  // Typed in small letters, and still found as the RT-2 of the other weld.
  await type(app, 'ndeReport', 'rt-2')
  await app.act('save-weld')
  const { ndeDoc, ndeHistory } = await stored(app, 'W-1')
  // The copy of the first report is not lost: it moves into the history when the new one takes its
  // place.
  assert.deepEqual([ndeDoc, ndeHistory?.[0]?.doc], ['nde/2.pdf', 'nde/1.pdf'])
  // The day comes from W-2. An Accept over a Reject is kept as a repair, so the reject still
  // counts.
  assert.deepEqual(await shown(app, 'ndeDate', 'ndeResult'), ['2026-05-11', 'Repaired - Accept'])
  // This time the number alone changes and the result stays, so the copy that the weld has by now
  // is left alone.
  await type(app, 'ndeReport', 'RT-1')
  await app.act('save-weld')
  assert.equal((await stored(app, 'W-1')).ndeDoc, 'nde/2.pdf', 'a number that is corrected keeps its copy')
})

test('who types other welders and a later day over a rejected weld has logged the one in its place', async () => {
  const rejected = { ndeMethod: 'RT', ndeResult: 'Reject', ndeReport: 'RT-5', ndeDate: '2026-05-04' } as const
  const welds = [weld('W-1', { ...rejected, weldNo: '12', welders: 'D101', weldDate: '2026-05-03' })]
  await using app = await openApp({ data: database({ welds }) })
  const told = async () =>
    (await app.saved()).welds.map(({ weldNo, welders, ndeResult = '' }) => [weldNo, welders, ndeResult])
  await openWeld(app, 'W-1')
  await type(app, 'welders', 'D102')
  // Set directly, because the order in which a date field takes its digits depends on the locale.
  // Setting a value tells nobody, so the event follows, and it bubbles to reach listeners further
  // up.
  await app.page.$eval(field('weldDate'), input => {
    Object.assign(input, { value: '2026-05-20' }).dispatchEvent(new Event('input', { bubbles: true }))
  })
  await app.act('save-weld')
  // The rejected weld keeps its welder and result under a number that tells it apart; the new one
  // takes over number 12 and starts without a result.
  assert.deepEqual(await told(), [
    ['12 (before 2026-05-20)', 'D101', 'Reject'],
    ['12', 'D102', ''],
  ])
  await app.drawn()
  // The drawer now shows the new weld, and its sections may be folded again.
  await unfold(app)
  await app.page.select(field('ndeMethod'), 'RT')
  await app.page.select(field('ndeResult'), 'Accept')
  await app.act('save-weld')
  // Accepting the new weld settles the old reject, too: that one becomes a repair, while the new
  // one is a plain Accept.
  assert.deepEqual(await told(), [
    ['12 (before 2026-05-20)', 'D101', 'Repaired - Accept'],
    ['12', 'D102', 'Accept'],
  ])
})

test('who types a new day over a weld that was accepted years before keeps that one with its papers', async () => {
  // Accepted and with a report, so this is about the day alone: nothing was rejected that would
  // call for another weld.
  const accepted = { ndeMethod: 'RT', ndeResult: 'Accept', ndeReport: 'RT-5', ndeDate: '2024-04-12' } as const
  const first = weld('W-1', { ...accepted, weldDate: '2024-04-09', visualDate: '2024-04-09' })
  await using app = await openApp({ data: database({ welds: [first] }) })
  const typeDay = async (value: string) => {
    await openWeld(app, 'W-1')
    // The function runs in the browser and cannot see the test's variables, so the day is handed
    // over as an argument.
    await app.page.$eval(
      field('weldDate'),
      (input, value) => Object.assign(input, { value }).dispatchEvent(new Event('input', { bubbles: true })),
      value,
    )
    await app.act('save-weld')
    // Fields without a value leave only their blank, so three blanks in a row below mean no visual
    // result and no report.
    return (await app.saved()).welds.map(({ weldNo, weldDate, visual, ndeReport, welders, wps }) =>
      [weldNo, weldDate, visual, ndeReport, welders, wps].join(' '),
    )
  }
  // The same day and month in another year, then 04-09 turned into 09-04: both count as
  // corrections, and the weld keeps its papers.
  assert.deepEqual(await typeDay('2025-04-09'), ['W-1 2025-04-09 Accept RT-5 D101 WPS-1'], 'the year was mistyped')
  assert.deepEqual(await typeDay('2025-09-04'), ['W-1 2025-09-04 Accept RT-5 D101 WPS-1'], 'and the month')
  // Neither the year alone nor a swap explains this day, so it is another weld: the old one is set
  // aside with its papers, and the new one keeps only welder and WPS.
  assert.deepEqual(await typeDay('2026-08-11'), [
    'W-1 (before 2026-08-11) 2025-09-04 Accept RT-5 D101 WPS-1',
    'W-1 2026-08-11   D101 WPS-1',
  ])
})

test('the method of a new weld goes with its line class, unless somebody picks another', async () => {
  const settings = {
    lineClasses: [
      { lineClass: 'CJP-T', method: 'UT' },
      { lineClass: 'FILLET', method: 'MT' },
    ],
  }
  // A new weld takes its line class from this one, so it starts under UT and the class typed below
  // has to change that.
  const welds = [weld('1', { lineClass: 'CJP-T' })]
  await using app = await openApp({ data: database({ welds }, settings) })
  await app.act('go', { v: 'welds' })
  // First nobody picks a method and FILLET brings MT; then PT is picked and has to outlast the
  // rule.
  for (const [picked, method] of [
    ['', 'MT'],
    ['PT', 'PT'],
  ] as const) {
    await app.act('add-weld')
    await unfold(app)
    // Picked before the line class is typed, so the rule has its say after the user and still must
    // not win.
    if (picked) await app.page.select(field('ndeMethod'), picked)
    await type(app, 'lineClass', 'FILLET')
    await app.page.click(field('ndeSelected'))
    await app.act('save-weld')
    assert.equal((await app.saved()).welds.at(-1)?.ndeMethod, method)
    // Back to the class whose rule says UT. The weld is stored as selected by now, so neither MT
    // nor PT gives way.
    await type(app, 'lineClass', 'CJP-T')
    await app.act('save-weld')
    assert.equal((await app.saved()).welds.at(-1)?.ndeMethod, method, 'a selected weld keeps its method')
  }
})

test('a size that nobody touched survives another unit and a save', async () => {
  // Sizes whose text in another unit does not lead back to the record: one has only a diameter,
  // and 6x4 would lose its smaller end.
  const welds = [weld('tube', { size: '', od: '0.25' }), weld('odd', { size: '7' }), weld('reducer', { size: '6x4' })]
  await using app = await openApp({ data: database({ welds }) })
  for (const { id, size, od } of welds) {
    await openWeld(app, id)
    await app.page.select('#weldForm [data-size-unit]', 'odmm')
    await app.act('save-weld')
    const after = await stored(app, id)
    assert.deepEqual([after.size, after.od], [size, od])
  }
  // The unit is still millimetres from the loop above. The text being typed is turned as well, and
  // to the listed diameter of NPS 2: 2.375, where 60.3 / 25.4 alone gives 2.374.
  await openWeld(app, 'odd')
  await type(app, 'size', '60.3')
  await app.page.select('#weldForm [data-size-unit]', 'od')
  assert.deepEqual(await shown(app, 'size'), ['2.375'])

  // Of a reducing size the log shows the larger end, the drawer both, so that either can be changed.
  await app.page.select('#weldForm [data-size-unit]', 'nps')
  await openWeld(app, 'reducer')
  // The size typed into the other weld was not saved, so opening this one raises a question first.
  await app.page.click('.question [value=drop]')
  await unfold(app)
  assert.deepEqual(await shown(app, 'size'), ['6x4'])
  await type(app, 'size', '6')
  await app.act('save-weld')
  assert.equal((await stored(app, 'reducer')).size, '6')
})

test('whoever sees pipes in millimetres types and sees walls and their limits in them, too', async () => {
  // WPS-7 is not in the register yet; it is added further down with limits in millimetres, next to
  // WPS-1 with its limits in inches.
  const data = database({ welds: [weld('S1', { size: '3', wps: 'WPS-7' })], wps: [wps('WPS-1')] })
  await using app = await openApp({ data })
  await openWeld(app, 'S1')
  await app.page.select('#weldForm [data-size-unit]', 'odmm')
  // Saved with the wall showing in millimetres. Were that text read back, the record could drift
  // from its 0.237.
  await app.act('save-weld')
  assert.equal((await stored(app, 'S1')).thk, '0.237', 'nobody touched it')
  // A decimal comma is taken, too: 3.2 / 25.4 is 0.12598, which is kept as 0.126 and turns back
  // into 3.2.
  await type(app, 'thk', '3,2')
  await app.page.select('#weldForm [data-size-unit]', 'nps')
  assert.deepEqual(await shown(app, 'thk'), ['0.126'])
  await app.page.select('#weldForm [data-size-unit]', 'odmm')
  await app.act('save-weld')
  assert.equal((await stored(app, 'S1')).thk, '0.126')
  assert.deepEqual(await shown(app, 'size', 'thk'), ['88.9', '3.2'])
  assert.equal((await app.texts('td.c-thk'))[0], '3.2')
  // More than half of the 88.9 mm diameter, so no such pipe exists. The message names the wall in
  // the unit it was typed in.
  await type(app, 'thk', '50')
  await app.act('save-weld')
  assert.deepEqual(await app.texts('.field-error'), ['This pipe cannot have a wall of 50 mm'])
  await type(app, 'thk', '3.2')

  await app.act('go', { v: 'wps' })
  await app.act('add-wps')
  const limits = { number: 'WPS-7', process: '141', thkMin: '1,5', thkMax: '3', diaQual: '≥ 25' }
  // The row just added is the last one of the register.
  for (const [name, text] of Object.entries(limits))
    await app.page.locator(`#wps tr:last-child [data-wps=${name}]`).fill(text)
  const { wps: register } = await app.saved()
  // Limits stay as typed, comma included, and only get their unit. Those of WPS-1 are bare
  // numbers, which means inches, and are not rewritten because this computer shows millimetres.
  assert.deepEqual(
    register.map(({ thkMin, thkMax, diaQual }) => [thkMin, thkMax, diaQual]),
    [
      ['0.0625', '0.75', undefined],
      ['1,5 mm', '3 mm', '≥ 25 mm'],
    ],
  )
  await app.act('go', { v: 'dashboard' })
  // The weld is kept in inches and these limits in millimetres, so they have to be brought to one
  // unit first: 0.126 in is 3.2 mm, above the 3 mm allowed.
  const outside = 'thickness 3.2 mm is outside WPS WPS-7 range 1,5 mm–3 mm'
  assert.ok((await app.texts('.flag')).some(flag => flag.includes(outside)))
})

test('a weld that another program wrote opens, and what its fields cannot show survives a save', async () => {
  // A size that is a number, not a text, and a day in a form that a date field cannot show. The
  // list also holds a null, which must not stop the weld from opening.
  const foreign = { ...weld('W-1', { weldDate: '12/05/2026' }), size: 6, ndeTier: 1 }
  await using app = await openApp({ data: database({ welds: [null, foreign] as never }) })
  await openWeld(app, 'W-1')
  assert.deepEqual(await shown(app, 'size', 'weldDate'), ['6', ''])
  await type(app, 'notes', 'checked')
  await app.act('save-weld')
  const { size, weldDate, notes, ndeTier } = await stored(app, 'W-1')
  // The size comes back as text. The day is kept because nobody changed its empty field, and the
  // tier is still a number, although a form holds only text.
  assert.deepEqual([size, weldDate, notes, ndeTier], ['6', '12/05/2026', 'checked', 1])
  await app.drawn()
  // The browser's remark about the day is expected, and any other fails here. The list is emptied
  // while it is checked.
  for (const remark of app.errors.splice(0)) assert.match(remark, /"12\/05\/2026" does not conform/)
})

test('what reaches an open weld from elsewhere survives its save', async () => {
  const radiograph = exam('RT', 'Accept', { report: 'RT-7' })
  await using app = await openApp({ data: database({ welds: [weld('W-1', { exams: [radiograph] })] }) })
  const { page } = app
  await openWeld(app, 'W-1')
  await type(app, 'notes', 'mine')
  await page.click('#pickAll')
  // The field in use, yet nobody typed into it.
  await page.focus(field('material'))
  await app.act('sel-edit')
  await page.type('#bulkForm [name="material"]', 'A333 Gr 6')
  await app.act('bulk-go')
  // The bulk edit reaches the open form, even the field with the focus, since nothing was typed
  // there; the notes that were typed stay.
  assert.deepEqual(await shown(app, 'material', 'notes'), ['A333 Gr 6', 'mine'])

  await app.act('ex-del', { i: '0' })
  await app.act('save-weld')
  // The form was opened while the weld still had its RT, and its save must not bring that back.
  assert.deepEqual((await stored(app, 'W-1')).exams, [])
  // Undo takes back the bulk edit alone, while the user adds a PT.
  await app.act('ex-add', { v: 'PT' })
  await app.act('undo')
  await app.act('save-weld')
  const { exams, material, notes } = await stored(app, 'W-1')
  // The material is gone again, as before the bulk edit, while the PT added after it and the saved
  // notes stay.
  assert.deepEqual([exams, material, notes], [[exam('PT', '')], undefined, 'mine'])
})

test('welds are entered one after the other from the keyboard', async () => {
  // Things that belong to one weld alone, such as its second heat, results and examinations. Only
  // the first heat may pass to the next weld.
  const last: Partial<WeldRecord> = {
    heat1: 'H1',
    heat2: 'H2',
    visual: 'Accept',
    ndeResult: 'Accept',
    exams: [exam('PT', 'Accept')],
  } as const
  // The last one in the list is the pattern for a new weld, although W-015 has the higher number.
  // As that number is taken, the next is W-016.
  const welds = [weld('W-014', { drawing: 'B' }), weld('W-015'), weld('W-014b', { weldNo: 'W-014', ...last })]
  await using app = await openApp({ data: database({ welds }) })
  const { page } = app
  await app.act('go', { v: 'welds' })
  await page.keyboard.press('n')
  assert.match((await app.texts('.drawer .note')).join(), /^Prefilled from weld W-014 with/)
  await app.act('ex-add', { v: 'MT' })
  await app.act('add-weld')
  await page.click('.question [value=drop]')
  // The MT was added to the weld that was just dropped, and must not turn up in the one that
  // follows.
  assert.equal(await page.$('[data-exam]'), null, 'a new weld has no examinations')
  await app.act('ex-add', { v: 'MT' })
  // The Swedish form of a date is year-month-day, as a date field holds it. It is the page's local
  // day, where an ISO string would give the day in UTC.
  const day = await page.evaluate(() => new Date().toLocaleDateString('sv'))
  for (const number of ['W-016', 'W-017']) {
    assert.deepEqual(await shown(app, 'weldNo', 'heat1', 'heat2', 'weldDate', 'ndeResult'), [number, 'H1', '', day, ''])
    // Typed without a click, so the keys go to whatever has the focus, and the letters must not
    // act as shortcuts. The number is then typed over.
    await page.keyboard.type(`${number}x`)
    await type(app, 'weldNo', number)
    await app.press('Control', 'Enter')
  }
  // The next one is open already, and is given up.
  await page.keyboard.press('Escape')
  assert.equal(await page.$eval('#drawer', drawer => (drawer as HTMLElement).hidden), true)
  // The first three are those the test began with; new welds are added behind them.
  const added = (await app.saved()).welds.slice(3)
  assert.deepEqual(
    added.map(({ weldNo, exams, drawing }) => [weldNo, drawing, exams?.length ?? 0]),
    [
      ['W-016', 'ISO-1', 1],
      ['W-017', 'ISO-1', 0],
    ],
  )
})

test('the form opens where the weld stands, and asks for a reason only after a reject', async () => {
  const welds = [weld('W-1', { weldDate: '' }), weld('W-2', { visual: '' }), weld('W-3')]
  await using app = await openApp({ data: database({ welds }) })
  await app.act('go', { v: 'welds' })
  // Opens the weld without unfolding it, as what is folded is the very thing to check.
  const folded = async (id: string) => {
    await app.act('open-weld', { id })
    return app.texts('.form-section:not([open]) summary')
  }
  // A weld without a day is not made yet, so nothing is folded. W-2 is welded but not looked at:
  // what is done folds into a summary, and the visual stays open.
  assert.deepEqual(await folded('W-1'), [])
  assert.deepEqual(await folded('W-2'), ['Joint ISO-1 · 4 · BW', 'Welding WPS-1 · D101 · 2026-05-01'])
  // The field is in the page all along and only hidden, so this handle serves before and after the
  // choice.
  const reason = await app.page.$(field('visualReason'))
  assert.equal(await reason?.isVisible(), false)
  await app.page.select(field('visual'), 'Reject')
  assert.equal(await reason?.isVisible(), true)
  // Saved, so that no question about unsaved changes stands in the way of W-3.
  await app.act('save-weld')
  assert.equal((await folded('W-3')).at(-1), 'Fit-up and visual Accept')
})

test('what cannot be saved as it stands says so', async () => {
  const welds = [
    weld('W-1', { ndeSelected: true, ndeTier: 1 }),
    weld('W-2', { ndeSelected: true, ndeResult: 'Accept' }),
  ]
  await using app = await openApp({ data: database({ welds }) })
  await openWeld(app, 'W-1')
  // A blank alone counts as no number.
  await type(app, 'weldNo', ' ')
  await app.act('save-weld')
  assert.deepEqual(await app.texts('.field-error'), ['Weld number is required'])
  await type(app, 'weldNo', 'W-1')
  await app.page.focus(field('weldDate'))
  // A date field with one part missing gives an empty value, just like one without a date. Without
  // a message, the save could pass for a day that was cleared.
  await app.page.keyboard.press('Backspace')
  await app.act('save-weld')
  assert.deepEqual(await app.texts('.field-error'), ['This date is not complete'])
  await app.page.keyboard.type('2026')
  await app.page.click(field('ndeExcluded'))
  await app.act('save-weld')
  assert.equal(await app.said(), 'Excluded from NDE — selection cleared')
  // This weld has a result, so excluding it does not take back its selection: it was in fact
  // examined. W-1 has none, and loses both selection and tier.
  await openWeld(app, 'W-2')
  await app.page.click(field('ndeExcluded'))
  await app.act('save-weld')
  const after = (await app.saved()).welds
  assert.equal(after[0]?.weldDate?.slice(0, 4), '2026')
  assert.deepEqual(
    after.map(({ ndeSelected, ndeTier }) => [ndeSelected, ndeTier]),
    [
      [false, 0],
      [true, undefined],
    ],
  )
})

test('heats are picked from the mill test reports, or typed', async () => {
  // The fields come last, so X9 can be put into another project; it must then appear in neither
  // list.
  const heat = (name: string, fields: Partial<MaterialRecord>) => ({ id: name, projectId: 'p', heat: name, ...fields })
  const materials = [
    heat('P3', { form: 'Pipe', size: '3' }),
    heat('P4', { form: 'Pipe', size: '4', spec: 'A106 Gr B' }),
    heat('F2', { form: 'Fitting', size: '2' }),
    heat('X9', { projectId: 'other' }),
  ]
  await using app = await openApp({ data: database({ welds: [weld('W-1', { material: '' })], materials }) })
  const { page } = app
  await openWeld(app, 'W-1')
  const groups = async (name: string) => {
    await page.click(field(name))
    await page.keyboard.press('Escape')
    return page.$$eval(`${field(name)} optgroup`, found =>
      (found as HTMLOptGroupElement[]).map(({ label, children }) => [
        label,
        ...[...children].map(option => option.getAttribute('value')),
      ]),
    )
  }
  // The weld is NPS 4, so P4 leads the list and is not repeated under its form. After it come the
  // pipes for the first heat, the fittings for the second, and the rest last.
  assert.deepEqual(await groups('heat1'), [
    ['Size matches this weld', 'P4'],
    ['Pipe', 'P3'],
    ['Other heats', 'F2'],
  ])
  assert.deepEqual(await groups('heat2'), [
    ['Size matches this weld', 'P4'],
    ['Fittings and flanges', 'F2'],
    ['Other heats', 'P3'],
  ])
  await page.select(field('heat1'), 'P4')
  // The weld had no material, so the heat's specification fills it in.
  assert.deepEqual(await shown(app, 'material'), ['A106 Gr B'])

  await page.select(field('heat2'), '*type*')
  // Choosing to type puts a text field with the focus in place of the list, so no click is needed.
  // The redraw after it must not bring the list back or lose the text.
  await page.keyboard.type('K207')
  await app.act('wfilter', { v: 'all' })
  assert.deepEqual(await shown(app, 'heat1', 'heat2'), ['P4', 'K207'])
  await app.act('save-weld')
  await page.waitForSelector('.drawer small ::-p-text(Not in the MTR log)')
  const { heat1, heat2 } = await stored(app, 'W-1')
  assert.deepEqual([heat1, heat2], ['P4', 'K207'])
})

test('suggestions fill the form as if typed', async () => {
  const contDate = new Date().toISOString().slice(0, 10)
  // Two welders with continuity up to today can be suggested. The third is qualified for another
  // process and stands on the weld, so there is somebody to warn of.
  const welders = ['D101', 'D102'].map(stamp => welder(stamp, qualified('GTAW', { contDate })))
  welders.push(welder('D103', qualified('SMAW')))
  await using app = await openApp({ data: database({ welds: [weld('W-1', { welders: 'D103', thk: '' })], welders }) })
  const { page } = app
  await openWeld(app, 'W-1')
  assert.match((await app.texts('.suggestions .warning')).join(), /^D103: /)
  const pick = async (text: string, key?: 'Control') => {
    // The key is held through the click and released after it, as the next pick has to be a plain
    // one again.
    if (key) await page.keyboard.down(key)
    await page.click(`.suggestions ::-p-text(${text})`)
    if (key) await page.keyboard.up(key)
  }
  await pick('Sch 40')
  // A plain click replaces D103, and the click with the key held then adds D102 beside D101.
  await pick('D101')
  await pick('D102', 'Control')
  assert.deepEqual(await shown(app, 'thk', 'welders'), ['0.237', 'D101, D102'])
  // The suggestions follow the form only after a short pause, so the warnings are read once the
  // chip of D102 shows as pressed; sooner, they could be the old ones.
  await page.waitForSelector('.suggestions [aria-pressed=true] ::-p-text(D102)')
  assert.deepEqual(await app.texts('.suggestions .warning'), [])
  await pick('D101', 'Control')
  assert.deepEqual(await shown(app, 'welders'), ['D102'])
})

test('a finding of the opened weld leads to the register where it is put right', async () => {
  // No welder in this database has the stamp X9, which is what the finding is about.
  await using app = await openApp({ data: database({ welds: [weld('1', { welders: 'X9' })] }) })
  await openWeld(app, '1')
  await app.page.locator('.drawer .flag ::-p-text(X9 is not in the welder register)').click()
  assert.deepEqual(await app.texts('h1'), ['Welders'])
})
