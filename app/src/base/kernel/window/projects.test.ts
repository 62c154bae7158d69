/*
 * Runs the making, switching, clearing and deleting of projects through the opened app, by the
 * same selectors, keys and actions that a user has. Each test opens its own app with its own data,
 * then compares what the screen shows with what was saved. Typed confirmations get the most
 * attention: which words pass, what the question lists, and whether Undo brings everything back.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { database, project, weld } from '../../../features/welding/testing/records.ts'
import { openApp, type TestApp } from '../../desktop/testing/open-app.ts'

/**
 * Each project has one weld, so a count or a deletion that mixes them up shows. It is a function
 * so that each test gets its own records.
 */
const two = () => ({
  ...database({ welds: [weld('1'), weld('2', { projectId: 'q' })] }),
  projects: [project(), { ...project(), id: 'q', name: 'North Yard' }],
  currentProjectId: 'p',
})

const title = (app: TestApp): Promise<string[]> => app.texts('#main h1')
const chosen = (app: TestApp): Promise<string[]> => app.texts('#projectSel option:checked')

async function press({ page }: TestApp, ...keys: Parameters<typeof page.keyboard.press>[0][]): Promise<void> {
  for (const key of keys) await page.keyboard.press(key)
}

test('a project is deleted by typing its name as it reads on the screen', async () => {
  // Name, a word that must be refused, and one that must pass. Case, outer blanks and repeated
  // inner blanks do not count; a name with markup must read as plain text. A name of blanks is as
  // good as none, so the word is DELETE, and blanks do not pass for it.
  const cases = [
    ['North Yard', 'DELETE', ' north yard'],
    ['  Unit  5 ', 'Unit', 'Unit 5'],
    ['<img src=x onerror=alert(1)>', 'img', '<img src=x onerror=alert(1)>'],
    ['  ', '  ', 'delete'],
  ] as const
  // The name serves as the id too, so the selector can pick a project by it.
  const projects = cases.map(([name]) => ({ ...project(), id: name, name }))
  const welds = [weld('1'), ...cases.map(([name]) => weld('2', { projectId: name }))]
  await using app = await openApp({ data: { ...database({ welds }), projects: [project(), ...projects] } })
  for (const [at, [name, wrong, right]] of cases.entries()) {
    await app.page.select('#projectSel', name)
    await app.act('del-project')
    await app.page.keyboard.type(wrong)
    await press(app, 'Enter')
    // Five projects at the start: in the first round the wrong word leaves 5 and the right one 4;
    // in the last, 2 and then 1.
    assert.equal((await app.texts('#projectSel option')).length, 5 - at)
    // Selected, the refused word is replaced by the next one typed.
    await app.page.$eval('#typedWord', field => (field as HTMLInputElement).select())
    await app.page.keyboard.type(right)
    await press(app, 'Enter')
    assert.equal((await app.texts('#projectSel option')).length, 4 - at, name)
  }
  // The second weld of each deleted project went along with it.
  assert.deepEqual((await app.saved()).welds, [weld('1')])
})

test('the question names all that goes with the project', async () => {
  const records = {
    materials: [{ id: 'h1', projectId: 'p' }],
    ncrs: [1, 2].map(at => ({ id: `n${at}`, projectId: 'p' })),
  }
  await using app = await openApp({ data: { ...two(), ...records } as never })
  await app.act('del-project')
  const [question] = await app.texts('#modal p')
  // The second weld belongs to the other project and is not counted.
  assert.match(
    question!,
    /^This deletes Boiler house: its rules, its quality plan, 1 weld, 1 heat, and 2 NCRs\. Welders, WPSs and/,
  )
})

test('the only project is emptied, and comes back with Undo', async () => {
  // A percentage other than the default, so that the reset to 5 below can be seen.
  const data = { ...database({ welds: [weld('1')] }, { defaultPct: 20 }), currentProjectId: 'p' }
  data.projects[0]!.client = 'Sample Power Co.'
  await using app = await openApp({ data })
  await app.act('go', { v: 'settings' })
  await app.act('del-project')
  await app.page.keyboard.type('delete')
  await press(app, 'Enter')
  const { projects, welds, welders } = await app.saved()
  const { id, name, client, settings } = projects[0]!
  // Id and name stay, while client and rules start afresh. The welder is shared by projects and is
  // kept.
  assert.deepEqual([id, name, client, settings.defaultPct], ['p', 'Boiler house', '', 5])
  assert.deepEqual([projects.length, welds.length, welders.length], [1, 0, 1])
  await app.page.click('[data-act=undo]')
  // Clearing led to the dashboard; Undo brings back the screen as well as the records.
  assert.deepEqual(await title(app), ['Project rules'])
  const after = await app.saved()
  assert.deepEqual([after.projects[0]!.client, after.welds.length], ['Sample Power Co.', 1])
})

test('Enter in a typed confirmation does not reach the button that asked for it, and Undo stays', async () => {
  await using app = await openApp({ data: two() })
  const { page } = app
  await app.act('go', { v: 'data' })
  await page.click('[data-act=clear-register][data-v=welders]')
  await page.keyboard.type('delete')
  await press(app, 'Enter')
  // A second press of the button would have put a new question over this message.
  assert.equal(await app.said(), '1 welder deleted Undo')
})

test('a change of project closes the drawer, whatever the way', async () => {
  await using app = await openApp({ data: two() })
  const { page } = app
  // The order matters: `undo` takes back the deletion just before it, so it must stay last.
  const ways: Record<string, () => Promise<unknown>> = {
    selector: () => page.select('#projectSel', 'q'),
    async palette() {
      await app.act('cmdk')
      await page.keyboard.type('north ya')
      await press(app, 'Enter')
    },
    async 'new project'() {
      await app.act('new-project')
      // A blank name is refused and the question stays open, so the typing that follows still
      // lands in its field.
      await press(app, 'Space', 'Enter')
      await page.keyboard.type(' Unit 5 ')
      await press(app, 'Enter')
    },
    demo: () => app.act('demo'),
    async deletion() {
      await app.act('del-project')
      await page.keyboard.type('boiler house')
      await press(app, 'Enter')
    },
    undo: () => app.act('undo'),
  }
  for (const [way, change] of Object.entries(ways)) {
    // Each way starts from the same project, except `undo`, which starts from where the deletion
    // led.
    if (way !== 'undo') await page.select('#projectSel', 'p')
    // Opens the drawer, so that there is something to close.
    await app.act('add-weld')
    const before = await chosen(app)
    await change()
    // Makes sure the project did change; otherwise a closed drawer would prove nothing.
    assert.notDeepEqual(await chosen(app), before, way)
    assert.equal(await page.$('.drawer:not([hidden])'), null, way)
  }
  const { projects } = await app.saved()
  // Boiler house is there again through `undo`, and the new name was saved without its outer
  // blanks.
  assert.deepEqual(
    projects.map(({ name }) => name),
    ['Boiler house', 'North Yard', 'Unit 5', 'Demo — Powerhouse piping'],
  )
})

test('a new name shows while it is typed, and the field stays in use', async () => {
  await using app = await openApp({ data: two() })
  await app.act('go', { v: 'settings' })
  // The letters arrive one by one: a redraw that replaced the field after the first would lose the
  // others.
  await app.page.type('[data-proj=name]', 'New ')
  assert.deepEqual(await chosen(app), ['New Boiler house'])
  assert.equal((await app.saved()).projects[0]!.name, 'New Boiler house')
})
