import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openApp } from '../../../base/desktop/testing/open-app.ts'
import { database, welds } from '../testing/records.ts'

test('a weld log that is there before the registers gives a line for each that is missing', async () => {
  const wpsOf = (at: number) => (at < 2 ? '' : at < 400 ? `OLD-${at}` : 'WPS-7')
  const log = welds(450).map((weld, at) => ({ ...weld, wps: wpsOf(at), welders: 'D7' }))
  await using app = await openApp({ data: database({ welds: log, welders: [], wps: [] }) })
  const { page } = app
  const lines = () => app.texts('.findings .flag')
  assert.equal((await lines())[0], 'criticalWelderWelder D7 is not in the welder register — 450 welds carry the stamp')
  assert.equal((await lines()).length, 200)
  await page.click('[data-act=sev][data-v=high]')
  assert.equal((await lines())[0], 'highWPS2 welds have no WPS recorded')
  await page.click('[data-act=more-flags]')
  assert.equal((await lines()).at(-1), 'highWPSWPS WPS-7 is not in the WPS register — 50 welds name it')
  assert.equal(await page.$('[data-act=more-flags]'), null)
  await page.click('.findings .flag:last-child')
  assert.deepEqual(await app.texts('#main h1'), ['WPS register'])
})
