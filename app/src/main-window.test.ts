// Every screen and dialog as a user meets them: in a small and a large window, light and dark.
// A new one joins by a line.
import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { test } from 'node:test'
import type { AxeResults } from 'axe-core'
import { openApp, type TestApp } from './base/desktop/testing/open-app.ts'
import type { ListKey, RecordOf } from './base/kernel/window/registry.ts'
import { drop } from './features/intake/testing/papers.ts'
import { newNcr } from './features/ncrs/common/ncrs.ts'
import { database, exam, qualified, weld, welder, wps } from './features/welding/testing/records.ts'

/** The screen, then what is clicked on it, one after the other. */
const PLACES: Record<string, [screen: string, ...clicked: string[]]> = {
  Dashboard: ['dashboard'],
  'New project': ['dashboard', '[data-act=new-project]'],
  'Command palette': ['dashboard', '[data-act=cmdk]'],
  'Weld log': ['welds'],
  'Weld log menu': ['welds', '[data-menu=weldMore]'],
  'Weld log columns': ['welds', '[data-act=wl-cols]'],
  'Clearing the weld log': ['welds', '[data-act=clear-welds]'],
  Weld: ['welds', '#weldTable tbody tr', '[data-act=ex-add]'],
  'New weld': ['welds', '[data-act=add-weld]'],
  'Bulk edit': ['welds', '[data-pick]', '[data-act=sel-edit]'],
  'Excluding welds': ['welds', '[data-pick]', '[data-act=sel-excl]'],
  'NDE lots': ['lots'],
  Welders: ['welders'],
  Welder: ['welders', '[data-act=edit-welder]'],
  'Continuity entry': ['welders', '[data-act=add-cont]'],
  'WPS register': ['wps'],
  Procedures: ['procedures'],
  'New WPS': ['procedures', '[data-act=wb-new]'],
  WPS: ['procedures', '[data-act=wb-new]', '[data-v=prequalified]'],
  'New PQR': ['procedures', '[data-act=wb-back]', '[data-act=wb-tab][data-v=pqr]', '[data-act=wb-new]'],
  PQR: ['procedures', '[data-act=wb-new]', '[data-act=wb-create][data-v=cs-pipe]'],
  'Welder test': [
    'procedures',
    '[data-act=wb-back]',
    '[data-act=wb-tab][data-v=wpq]',
    '[data-act=wb-new]',
    '[data-act=wb-create][data-v=cs-pipe]',
  ],
  NCRs: ['ncr'],
  NCR: ['ncr', '#ncr-register tbody tr'],
  'New NCR': ['ncr', '[data-act=ncr-new]'],
  'Client mail': ['mail', '[data-act=mail-filter][data-v=all]'],
  'Client e-mails': ['mail', '#threads tbody tr'],
  'Moving an e-mail': ['mail', '#threads tbody tr', '[data-act=mail-move]'],
  'E-mail to the client': ['mail', '#threads tbody tr', '[data-act=mail-new]'],
  'Project rules': ['settings'],
  'Deleting a project': ['settings', '[data-act=del-project]'],
  'Import / export': ['data'],
  'Rating a job': ['data', '[data-act=rate-request]'],
  About: ['data', '[data-act=about]'],
}

/**
 * The small size is the resting state: the app opens in it, and each turn of the loop returns to
 * it.
 */
const SMALL = { width: 1000, height: 640 }
const LARGE = { width: 1920, height: 1080 }

// Faults of all places are gathered and compared once at the end, so a single run reports the
// whole list instead of stopping at the first.
test('every screen and dialog can be read, at any size and in both themes', async () => {
  // `await using` closes the app when the test's scope ends, also after a failed assertion.
  await using app = await openApp({ size: SMALL })
  const { page } = app
  await app.act('demo')
  // The subject names two records alike, so the e-mail cannot be filed by itself and the app asks
  // where it belongs. That question is answered before the tour starts.
  await drop(app, {
    'answer.eml': 'From: ann@client.example\nSubject: RE: CI-001 CI-002\n\nAccepted.\n\n> Please\n> look.',
  })
  // The dropped file is read asynchronously; without this wait the answer could be given before
  // there is a question.
  await page.waitForSelector('#whereForm')
  await app.act('mail-ask-ok')
  // Of the weld log a quarter shows every kind of row, in a quarter of the time.
  await app.act('go', { v: 'welds' })
  await page.type('#weldSearch', 'iso-003')
  // Run as plain source inside the page, this defines the global `axe` that `inaccessible` calls
  // later. It is loaded once and has to outlive all places, so the page must not be reloaded in
  // the loop.
  await page.evaluate(readFileSync(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8'))

  const faults: string[] = []
  for (const [name, steps] of Object.entries(PLACES)) {
    // Puts the place and the circumstances before each fault, as in "Weld log, dark: …", since the
    // functions in the page know neither.
    const note = (how: string, found: string[]) => faults.push(...found.map(fault => `${name}, ${how}: ${fault}`))
    await openPlace(app, steps)
    // Light comes first because it runs the full set of rules; the dark run adds the contrast of
    // its own colours. The dark theme then stays on while the sizes are measured, until the next
    // place sets light again.
    note('light', await page.evaluate(inaccessible, 'light'))
    note('dark', await page.evaluate(inaccessible, 'dark'))
    note('small', await page.evaluate(misfits))
    await page.setViewport(LARGE)
    note('large', await page.evaluate(misfits))
    // Back to the small size before the next place opens, or its light, dark and small checks
    // would run in the large window.
    await page.setViewport(SMALL)
  }
  assert.deepEqual(faults, [])
})

// Walks through the same places and presses each action the first time it is met, so buttons that
// recur on many screens, such as those of the side bar, cost one press in all.
test('every button does something, and none breaks the page', async () => {
  await using app = await openApp()
  await app.act('demo')
  const pressed = new Set<string>()
  for (const [name, steps] of Object.entries(PLACES)) {
    await openPlace(app, steps)
    // `document.links` counts anchors that have an `href`; navigation here goes through actions
    // instead.
    assert.equal(await app.page.evaluate(() => document.links.length), 0, `${name} has a link that opens a window`)
    for (const action of await app.page.evaluate(actionsShown)) {
      // `actionsShown` gives an empty text for a button that lies in no element with `data-act`,
      // and that fails here.
      assert.ok(action, `${name} has a button without an action`)
      if (pressed.has(action)) continue
      pressed.add(action)
      // The press before may have led anywhere, so the place is built up again from its first
      // step.
      await openPlace(app, steps)
      await app.page.evaluate(CLICK, `[data-act="${action}"]`)
      // The list of errors runs on through the whole test. Since the first entry ends it, the
      // message names the action that was pressed last before the error showed.
      assert.deepEqual(app.errors, [], `${name}: "${action}"`)
    }
  }
})

test('names are text wherever they show, whatever is in them', async () => {
  // The quotes and the bracket would end an attribute and its tag, the image would become an
  // element, and `&amp;` would shrink to `&` if it were read as markup. Shown as text, all of it
  // stays character for character.
  const name = `"'><img src=x onerror=alert(1)>&amp;`
  // Gives each listed key the same awkward name; the type keeps the keys, so the result can be
  // spread into typed records.
  const named = <Key extends string>(...keys: Key[]) =>
    Object.fromEntries(keys.map(key => [key, name])) as Record<Key, string>
  const { projects, ...records } = database(
    {
      welds: [
        weld('1', {
          ...named(
            'weldNo',
            'drawing',
            'sheet',
            'system',
            'spool',
            'lineClass',
            'size',
            'thk',
            'pNo',
            'material',
            'heat1',
            'heat2',
          ),
          ...named('jointType', 'wps', 'welders', 'notes', 'ndeMethod', 'ndeReport', 'fitUpBy', 'isoDoc', 'isoRev'),
          ndeSelected: true,
          exams: [{ ...exam('PT', 'Reject'), ...named('method', 'report', 'doc') }],
          ndeHistory: [{ ...exam('RT', 'Reject'), ...named('method', 'report') }],
        }),
        weld('2', { ndeExcluded: true, ndeExcludeReason: name }),
        weld('3'),
      ],
      wps: [
        {
          ...wps('WPS-1'),
          ...named('number', 'process', 'pNos', 'thkMin', 'thkMax', 'diaQual', 'pqr', 'basis', 'doc'),
        },
      ],
      welders: [
        {
          ...welder('D101', { ...qualified('GTAW'), ...named('process', 'diaQual', 'doc') }),
          ...named('stamp', 'name', 'company'),
        },
      ],
      continuity: [{ id: 'c', date: '2026-01-01', ...named('stamp', 'process', 'ref', 'source') }],
      materials: [{ id: 'm', projectId: 'p', ...named('heat', 'spec', 'size', 'schedule') }],
    },
    {
      lineClasses: [{ ...named('lineClass', 'service', 'method', 'description', 'pct') }],
      jointRules: [{ action: 'method', lineClass: '', pct: '', ...named('jointType', 'method', 'reason') }],
      lotBy: ['lineClass', 'welder', 'wps', 'process'],
    },
  )
  // The project comes out of `database` with ordinary texts, so its three visible fields are
  // overwritten afterwards.
  Object.assign(projects[0]!, named('name', 'client', 'site'))
  const procedure = {
    ...{
      id: 'p1',
      coupon: named('thk'),
      base1: named('spec', 'p'),
      base2: {},
      processes: [named('process', 'filler')],
    },
    ...named('number', 'company', 'position'),
  }
  // The ids have to fit together: the project is "p", and the e-mail below hangs on the thread
  // "ncr:n", which is this NCR.
  const ncrs = [
    newNcr({ id: 'n', projectId: 'p', ...named('ref', 'title', 'weldNo', 'location', 'description', 'doc') }),
  ]
  const texts = named('from', 'to', 'subject', 'text', 'file')
  const mail = [
    { id: 'm', projectId: 'p', recKey: 'ncr:n', dir: 'in' as const, date: '2026-05-04', added: '', cc: '', ...texts },
  ].map(one => ({ ...one, attachments: [{ size: 1, ...named('name', 'stored') }] }))
  await using app = await openApp({ data: { projects, ...records, pqrs: [procedure], ncrs, mail } })
  const shownOn = new Set<string>()
  for (const [place, steps] of Object.entries(PLACES)) {
    await openPlace(app, steps)
    // Counted over the whole document, dialogs and drawer included, while the text is taken from
    // the main area alone. Values of inputs are added because `textContent` does not contain them.
    const { foreign, main } = await app.page.evaluate(() => {
      const fields = document.querySelectorAll<HTMLInputElement>('#main input')
      return {
        foreign: document.querySelectorAll('img, [onerror]').length,
        main: [document.getElementById('main')!.textContent, ...[...fields].map(field => field.value)].join('\n'),
      }
    })
    assert.equal(foreign, 0, place)
    // Notes the screen, not the place: "Weld log" and "Bulk edit" both count as "welds".
    if (main.includes(name)) shownOn.add(steps[0])
  }
  // Guards against an empty success: a screen that shows the name nowhere would pass the check for
  // foreign elements too. A set keeps the order of insertion, so this list follows the order of
  // `PLACES`.
  assert.deepEqual(
    [...shownOn],
    ['dashboard', 'welds', 'lots', 'welders', 'wps', 'procedures', 'ncr', 'mail', 'settings', 'data'],
  )
  // The palette lies outside the main area and finds its entries by typed text, so it is checked
  // separately.
  await app.act('cmdk')
  await app.page.keyboard.type('img src')
  assert.equal((await app.texts('.palette-entry')).filter(text => text.includes(name)).length, 3)
})

/**
 * Two ways for an entry to be empty: an object without fields, and null, on which reading any
 * field throws. The cast lets the one list stand in for lists of any record type.
 */
const HOLLOW = [{}, null] as never[]

/** The lists inside records, whose entries lost their values as well. */
const INSIDE: { [Key in ListKey]?: Partial<RecordOf<Key>> } = {
  welds: { exams: HOLLOW, ndeHistory: HOLLOW },
  welders: { quals: HOLLOW, statusLog: HOLLOW },
  staff: { certs: HOLLOW },
  suppliers: { scopes: HOLLOW },
  pqrs: { processes: HOLLOW, tension: HOLLOW, bends: HOLLOW },
  wpsdocs: { processes: HOLLOW, pqrIds: HOLLOW },
  wpqs: { processes: HOLLOW, bends: HOLLOW },
  drawings: { history: HOLLOW },
  mail: { attachments: HOLLOW },
  reviews: { snapshot: { kpis: HOLLOW, counts: {} } },
  qcManuals: { sections: HOLLOW, revs: HOLLOW, history: HOLLOW },
  itps: { rows: HOLLOW, history: HOLLOW },
  specs: {
    sections: HOLLOW,
    reqs: HOLLOW,
    others: HOLLOW,
    values: {
      ...{ codes: HOLLOW, nde: HOLLOW, ndeExcl: HOLLOW, certs: HOLLOW, notices: HOLLOW, holdPoints: HOLLOW },
      hydro: {},
      at: {},
    },
  },
}

/** As somebody's script leaves them. */
const OF_OTHER_KINDS: { [Key in ListKey]?: object } = {
  auditLog: { changes: null },
  mail: { date: 6 },
  materials: { heat: 4711, chem: null },
  testPacks: { gauges: 6, type: null },
  welds: { exams: null, drawing: null, thk: 0.237 },
}

// Three rounds, each in a fresh app: records with nothing but their ids, records whose inner lists
// hold hollow entries, and records whose values have the wrong type.
test('records that lost their values keep no screen from opening', async () => {
  await using first = await openApp()
  await first.act('demo')
  // The saved demo data supply the names of the lists, so a list that the demo saves later joins
  // without a change here.
  const { projects, currentProjectId, ...lists } = await first.saved()
  // Screens are read from the side bar rather than written down, so a new one with a button there
  // is covered at once.
  const screens = await first.page.$$eval('.side [data-act=go]', buttons =>
    buttons.map(button => (button as HTMLElement).dataset.v!),
  )
  const tests = ['pqr', 'wpq'].map(kind => ['procedures', '[data-act=wb-back]', `[data-act=wb-tab][data-v=${kind}]`])
  for (const inside of [{}, INSIDE, OF_OTHER_KINDS]) {
    // The project object is shared by all rounds and stays changed, which does no harm because
    // this is the last one.
    if (inside === OF_OTHER_KINDS) Object.assign(projects[0]!, { settings: 6 })
    // One record for each list, tied to the open project so that its screens do not filter it out.
    // For a key that `inside` lacks, the spread adds nothing.
    const bare = (key: string) => [{ id: 'bare', projectId: currentProjectId, ...inside[key as ListKey] }]
    // What is no list, such as a single value, is passed on as it was saved.
    const data = Object.entries(lists).map(([key, list]) => [key, Array.isArray(list) ? bare(key) : list])
    await using app = await openApp({ data: { ...Object.fromEntries(data), projects, currentProjectId } })
    for (const [screen = '', ...steps] of [...screens.map(screen => [screen]), ...tests]) {
      // The last step opens the first row where there is a table; `CLICK` passes over a screen
      // without one.
      await openPlace(app, [screen, ...steps, '#main tbody tr'])
      assert.deepEqual(app.errors, [], screen)
      // A screen can fail without an error by staying blank, so some text is required as well.
      assert.notEqual(await app.page.$eval('#main', main => main.textContent), '', screen)
    }
  }
})

// Here `exams` is an object where a list belongs, so going through it throws. One finding has to
// say that checks failed, another has to come from a check that still works, and of the two
// screens opened afterwards just the weld log may give up.
test('a record that no check can read is a finding, and keeps nobody from the rest', async () => {
  await using app = await openApp({ data: database({ welds: [weld('1', { visual: 'Reject', exams: {} as never })] }) })
  assert.match((await app.texts('.findings')).join(), /Not everything could be checked/)
  assert.match((await app.texts('.findings')).join(), /quality plan is not approved/)
  await app.act('go', { v: 'welds' })
  assert.match((await app.texts('#main')).join(), /^This screen cannot be shown/)
  await app.act('go', { v: 'wps' })
  assert.match((await app.texts('#main')).join(), /^WPS register/)
  // `splice(0)` takes the errors out while counting them: they were expected here, and the list is
  // left empty.
  assert.notEqual(app.errors.splice(0).length, 0)
})

/**
 * Brings the app from whatever state the last place left to the one wanted. Dialogs go first, then
 * the selection, then the screen changes, and after that the clicks follow in their order.
 */
async function openPlace({ page, act }: TestApp, [screen, ...clicked]: [string, ...string[]]): Promise<void> {
  await page.evaluate(LEAVE)
  // Closing or leaving can itself raise a question about unsaved input, so `LEAVE` runs again
  // after each action; otherwise the next one would meet an open dialog.
  for (const [action, v = ''] of [['close-modal'], ['sel-none'], ['go', screen]] as const) {
    await act(action, { v })
    await page.evaluate(LEAVE)
  }
  // Stops here if the change of screen was held up; the clicks below pass over missing elements
  // and would hide it.
  assert.ok(await page.$(`.side [data-v=${screen}][aria-current]`), `${screen} did not open`)
  // A selector that matches nothing is skipped in silence, so a step such as `wb-back` may stand
  // in a path even when there is nothing to go back from.
  for (const selector of clicked) await page.evaluate(CLICK, selector)
  // This dialog is waited for by name, as it need not be open yet when the click returns.
  if (clicked.includes('[data-act=about]')) await page.waitForSelector('#modal[open]')
  // Colours and positions are measured next, and halfway through a transition they would be wrong.
  // `allSettled` is needed because `finished` rejects when an animation is cancelled.
  await page.evaluate(() => Promise.allSettled(document.getAnimations().map(animation => animation.finished)))
}

/** Drops what was typed, and answers no other question. */
const LEAVE = (): void => {
  // `#modal` is left out because `openPlace` closes it by its own action. Of the others, one that
  // offers to drop the input gets that click, a plain question is cancelled as by Escape, and the
  // rest are removed outright.
  for (const dialog of document.querySelectorAll('dialog:not(#modal)')) {
    const drop = dialog.querySelector<HTMLElement>('[value=drop]')
    if (drop) drop.click()
    else if (dialog.matches('.question')) dialog.dispatchEvent(new Event('cancel'))
    else dialog.remove()
  }
}

/**
 * Clicks from within the page, so it also reaches an element that is covered or scrolled away;
 * whether a user could reach it is for `misfits` to tell.
 */
const CLICK = (selector: string): void => document.querySelector<HTMLElement>(selector)?.click()

/** Of every button that can be reached; empty for one that has none. */
function actionsShown(): string[] {
  // With a dialog open the page behind it is out of reach, so just the dialog's buttons count.
  const layer = document.querySelector('dialog[open]') ?? document
  // A button that has an id but no `data-act` is left out. `closest` also finds an action on an
  // element around the button, and the set drops repeats: ten rows with the same action give one
  // entry.
  const buttons = [...layer.querySelectorAll<HTMLElement>('button:not([id]), [data-act]')]
  return [...new Set(buttons.map(button => button.closest<HTMLElement>('[data-act]')?.dataset.act ?? ''))]
}

/** What axe-core finds on the topmost layer; in the dark, only the colours can differ. */
async function inaccessible(theme: string): Promise<string[]> {
  // The attribute stays after the function returns, so the caller decides by its order of calls
  // which theme is left on.
  document.documentElement.dataset.theme = theme
  // From the top down: a dialog or menu hides the drawer, and the drawer hides the page. The first
  // that is open is examined alone.
  const layer =
    document.querySelector('dialog[open], .menu:not([hidden])') ??
    document.querySelector('.drawer:not([hidden])') ??
    document
  const { axe } = window as unknown as { axe: { run(place: Node, options: object): Promise<AxeResults> } }
  // Spreading `false` adds no option, so the light theme runs all rules.
  const { violations } = await axe.run(layer, {
    resultTypes: ['violations'],
    ...(theme === 'dark' && { runOnly: ['color-contrast'] }),
  })
  // One line for each element: a rule broken by three buttons gives three faults, each with its
  // markup.
  return violations.flatMap(({ help, nodes }) => nodes.map(node => `${help}: ${node.html}`))
}

/** Text that is cut off, what runs out of its box, and controls that lie under something else. */
function misfits(): string[] {
  // A set, because nested or repeated elements can yield the same description.
  const found = new Set<string>()
  const layer = document.querySelector('dialog[open]') ?? document.body
  // The id, or else the classes, and the first 40 characters of text are enough to find the
  // element again.
  const nameOf = (element: Element) =>
    `<${element.tagName.toLowerCase()} ${element.id || element.className}> ${element.textContent?.trim().slice(0, 40)}`

  for (const element of layer.querySelectorAll<HTMLElement>('*')) {
    if (!element.checkVisibility({ visibilityProperty: true }) || element.closest('.unseen, svg, option, datalist'))
      continue
    const { overflowX } = getComputedStyle(element)
    // One pixel is allowed for rounding: a box 200 wide may hold 201, while 202 is a fault. Inline
    // elements report a `clientWidth` of 0 and are left out.
    const isWider = element.scrollWidth > element.clientWidth + 1 && element.clientWidth > 0
    // Only tables may scroll sideways, and only a tooltip makes up for text that is cut off; in registers the mouse brings it.
    const hasTip = overflowX === 'hidden' && element.closest('[title], .register td')
    if (isWider && !element.matches('input, .table-box, .register') && !hasTip) {
      found.add(`too wide for its box: ${nameOf(element)}`)
    }
    // Just controls are tested for cover, since they are what a user has to hit.
    if (element.matches('button, a, input, select, textarea') && isCovered(element))
      found.add(`covered: ${nameOf(element)}`)
  }
  // Turned into an array because a set does not survive the way from the page back to the test.
  return [...found]

  // Nested inside `misfits` on purpose: only the source of the function handed to `evaluate`
  // reaches the page, so a helper beside it would be unknown there.
  function isCovered(control: HTMLElement): boolean {
    const { x, y, width, height } = control.getBoundingClientRect()
    // The middle stands for the whole control: one at x 100 with a width of 40 is tested at 120.
    const [left, top] = [x + width / 2, y + height / 2]
    for (let box = control.parentElement; box; box = box.parentElement) {
      // A box whose overflow is visible clips nothing, so its edges do not matter.
      if (getComputedStyle(box).overflowY === 'visible') continue
      const edge = box.getBoundingClientRect()
      // Scrolled out of sight.
      if (left < edge.left || left > edge.right || top < edge.top || top > edge.bottom) return false
    }
    // Both the rectangle and this lookup count from the corner of the viewport, so no scroll
    // offset is needed. A point outside the viewport gives null.
    const shown = document.elementFromPoint(left, top)
    // Hitting an icon inside the button, or an element that encloses the control, is no cover.
    if (!shown || control.contains(shown) || shown.contains(control)) return false
    // Drawers, menus, toasts and table headings may lie over other content, so a control beneath
    // one of them is not reported.
    return !shown.closest('.drawer, .menu, .toast, th')
  }
}
