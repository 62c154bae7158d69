/*
 * Drives the project rules and the NDE lots in an opened app, and checks what the page shows as
 * well as what is saved. Each test opens its own app with openRules, which starts on the settings
 * screen, then clicks, types or calls actions. Where a rule affects the lots, the test moves to
 * that screen and compares whole table rows as text. `await using` disposes of the app when the
 * test ends, also when an assertion fails.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openApp, type TestApp } from '../../../base/desktop/testing/open-app.ts'
import type { WeldingSettings, WeldRecord } from '../common/records.ts'
import { database, qualified, weld, welder } from '../testing/records.ts'

const openRules = async (welds: WeldRecord[], settings?: WeldingSettings): Promise<TestApp> => {
  const app = await openApp({ data: database({ welds, welders: [welder('D101', qualified('GTAW'))] }, settings) })
  await app.act('go', { v: 'settings' })
  return app
}

/**
 * Reads the saved data and not the page, so an edit that was only displayed would fail here.
 */
const settingsOf = async (app: TestApp): Promise<WeldingSettings> => (await app.saved()).projects[0]!.settings

/** The lots, one text each; the last column is a bar. */
const lots = ({ page }: TestApp): Promise<string[]> =>
  page.$$eval('#main tbody tr', rows =>
    (rows as HTMLTableRowElement[]).map(({ cells }) =>
      [...cells]
        .slice(0, -1)
        .map(cell => cell.textContent.trim())
        .join(' '),
    ),
  )

/**
 * Takes the field's live value, which follows typing, and not the attribute it was drawn with.
 */
const value = (app: TestApp, selector: string): Promise<string> =>
  app.page.$eval(selector, field => (field as HTMLInputElement).value)

test('lots are grouped anew at once, by ticks or a common grouping', async () => {
  // Weld 1 has two welders and counts in both lots, so D101 has 2 welds and D102 has 1. Weld 3 has
  // no date and is in neither. 5% of so few welds still requires 1.
  await using app = await openRules([
    weld('1', { welders: 'D101, D102', wps: 'unknown' }),
    weld('2'),
    weld('3', { weldDate: '' }),
  ])
  const { page } = app
  await app.act('go', { v: 'lots' })
  // Both welders of a weld answer for it.
  assert.deepEqual(await lots(app), ['B2 D101 RT 5% 2 1 0 0 0 0', 'B2 D102 RT 5% 1 1 0 0 0 0'])
  // The second row is D102's lot, which holds weld 1 alone; the "of 3" in the heading includes the
  // undated weld.
  await page.click('#lots tbody tr:nth-child(2)')
  assert.deepEqual(await app.texts('#weldTable tbody b'), ['1'])
  assert.match((await app.texts('.screen-head p')).join(), /^NDE lot: Line class B2, welder D102 \(RT\) · 1 weld of 3$/)
  await app.act('go', { v: 'lots' })
  assert.equal(await value(app, '[data-lot-preset]'), 'lineClass,welder')
  // Weld 1 names a WPS that is not in the register, so it gets a lot of its own beside GTAW.
  await page.select('[data-lot-preset]', 'process')
  assert.deepEqual(await lots(app), ['WPS not in register RT 5% 1 1 0 0 0 0', 'GTAW RT 5% 1 1 0 0 0 0'])
  assert.equal(await app.said(), 'NDE lots now grouped by welding process')
  // This unticks the last dimension, so the rows lose their leading column and both dated welds
  // fall into one lot. The choice is saved as an empty list.
  await page.click('[data-lot-by=process]')
  assert.deepEqual(await lots(app), ['RT 5% 2 1 0 0 0 0'])
  assert.equal(await app.said(), 'NDE lots now grouped by NDE method only')
  assert.match((await app.texts('.screen-head p')).join(), /^One lot for the whole project, per NDE method\./)
  assert.deepEqual((await settingsOf(app)).lotBy, [])
})

test('a joint rule takes its joints out of the lots, or into one of their own', async () => {
  // Weld 1 spells its joint type out and weld 2 abbreviates it; the one rule for SW has to catch
  // both. Weld 3 stays as the only joint in a lot.
  const welds = [weld('1', { jointType: 'Socket weld' }), weld('2', { jointType: 'SW', lineClass: 'A1' }), weld('3')]
  await using app = await openRules(welds, { lotBy: [] })
  const { page } = app
  await app.act('add-jr', { v: 'SW|exclude' })
  assert.equal(await page.$eval('[data-jr=method]', choice => (choice as HTMLSelectElement).disabled), true)
  assert.deepEqual(await app.texts('tr:has([data-jr]) td:nth-child(7)'), ['2'])
  await app.act('go', { v: 'lots' })
  assert.deepEqual(await lots(app), ['RT 5% 1 1 0 0 0 0'])
  await page.click('[data-act=go-welds]')
  assert.deepEqual(await app.texts('#weldTable tbody b'), ['1', '2'])

  await app.act('go', { v: 'settings' })
  await page.select('[data-jr=action]', 'method')
  // Typed in lower case against the class A1 of weld 2. Only that weld meets both conditions, so
  // it gets the 100% lot, and weld 1 returns to the common one beside weld 3.
  await page.type('[data-jr=lineClass]', 'a1')
  await page.type('[data-jr=pct]', '100')
  await app.act('go', { v: 'lots' })
  assert.deepEqual(await lots(app), ['PT SW 100% 1 1 0 0 0 0', 'RT 5% 2 1 0 0 0 0'])
})

test('line classes of new welds join the rules, and wait for their percentage', async () => {
  // The weld's 'b2' differs from the rule's 'B2' only in case, and must not add a second row.
  await using app = await openRules([weld('1', { lineClass: 'b2' })], {
    lineClasses: [{ lineClass: 'B2' }],
    defaultPct: 10,
  })
  const { page } = app
  await app.act('add-weld')
  // Selecting what the field holds lets the typing replace it. The spaces typed around C3 must be
  // gone in the saved rule.
  await page.$eval('#weldForm [name=lineClass]', field => (field as HTMLInputElement).select())
  await page.keyboard.type(' C3 ')
  await app.act('save-weld')
  const added = (await settingsOf(app)).lineClasses
  assert.deepEqual(
    added?.map(({ lineClass, pct, auto }) => [lineClass, pct, auto]),
    [
      ['B2', undefined, undefined],
      ['C3', '', true],
    ],
  )
  const percentage = '[data-lc=pct][data-i="1"]'
  assert.equal(await page.$eval(percentage, field => field.matches('.needs-value[placeholder="default 10"]')), true)
  // 'all' is no percentage and leaves the field marked; '20%' is accepted with its sign and clears
  // the mark.
  for (const [typed, isMarked] of [
    ['all', true],
    ['20%', false],
  ] as const) {
    await page.locator(percentage).fill(typed)
    assert.equal(await page.$eval(percentage, field => field.matches('.needs-value')), isMarked, typed)
  }
  // The text is saved as typed, sign included, and the edit has removed the auto flag.
  const { pct, auto } = (await settingsOf(app)).lineClasses![1]!
  assert.deepEqual([pct, auto], ['20%', undefined])
  // A weld still carries it, so it comes back.
  await page.click('[data-act=del-lc][data-i="1"]')
  // The row is back at the same index, with an empty percentage and not the deleted 20%.
  assert.equal(await value(app, percentage), '')
})

test('the wheel scrolls the rules, and changes none', async () => {
  await using app = await openRules([], { defaultPct: 5 })
  const { page } = app
  const field = (await page.waitForSelector('[data-set=defaultPct]'))!
  // The click gives the number field the focus, since a focused one is what a browser may step
  // with the wheel. Waiting for the scroll shows that the wheel did arrive before the value is
  // compared.
  await field.click()
  await page.mouse.wheel({ deltaY: 240 })
  await page.waitForFunction(() => document.querySelector('#main')!.scrollTop > 0)
  assert.equal(await value(app, '[data-set=defaultPct]'), '5')
  assert.equal((await settingsOf(app)).defaultPct, 5)
})
