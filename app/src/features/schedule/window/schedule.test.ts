/*
 * Follows one project's schedule through its life: failed imports, a first import, a request
 * raised from it, a second import, removal, undo, and a file with foreign headings. The steps
 * build on each other, so their order matters. The file dialog always answers with the same
 * plan.csv, which the test rewrites between imports. Dates are counted from today, so that the
 * window of 21 days falls alike on any day.
 */
import assert from 'node:assert/strict'
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { openApp } from '../../../base/desktop/testing/open-app.ts'
import { inDays } from '../../../base/kernel/common/days.ts'
import { database } from '../../welding/testing/records.ts'

test('the schedule calls for an inspection once, however often it is imported', async () => {
  await using app = await openApp({ data: database({}), dialogs: { open: ['plan.csv'] } })
  const { page } = app
  const write = (...lines: string[]) =>
    writeFileSync(join(app.folder, 'plan.csv'), ['Activity ID,Activity Name,Start,Finish', ...lines].join('\n'))
  // The line ends in a comma: the finish stays empty, which must not keep an activity out of the
  // look-ahead.
  const starts = (days: number) => `P${days},Hydrotest ${days},${inDays(days)},`
  await app.act('go', { v: 'docs' })
  await app.act('docs-tab', { v: 'schedule' })
  // The file doesn't exist yet, so the first import has to fail with a message.
  await page.click('.nothing-yet .main-action')
  await page.waitForSelector('#failures ::-p-text(Could not read that file: )')
  await page.click('#failures button')
  // Just the headings: the file can be read but holds no activity.
  write()
  await page.click('.nothing-yet .main-action')
  await app.hears('No activities found in that file')

  // Days -1 and 22 lie just outside the window, 0 and 21 on its edges. The concrete lies within it
  // but calls for no inspection, so of five activities two come up.
  write(...[-1, 0, 21, 22].map(starts), `P3,Pour concrete,${inDays(3)},`)
  await page.click('.nothing-yet .main-action')
  await app.hears('5 activities imported from plan.csv')
  // Leaves out the first cell of each row, the start.
  const coming = () => app.texts('#comingInspections tbody td:not(:first-child)')
  const points = 'Pressure test witness (H)'
  assert.deepEqual(await coming(), [
    ...['P0 — Hydrotest 0', points, 'Raise request'],
    ...['P21 — Hydrotest 21', points, 'Raise request'],
  ])
  // The first button belongs to P0, the earliest activity.
  await page.click('[data-act=req-from-sched]')
  await page.waitForSelector('#modal [name=activity]')
  await page.click('[data-act=save-record]')
  await page.waitForSelector('#comingInspections .tag.good')
  const [request] = (await app.saved()).requests
  assert.equal(request?.activity, 'Pressure test witness — Hydrotest 0')
  assert.deepEqual([request.date, request.point, request.location], [inDays(0), 'Client H', 'Schedule activity P0'])

  // A week later, a day later and with another name; the screen of the requests shows it, too.
  write(starts(4), `P0,Hydrotest of loop A,${inDays(1)},`)
  // P0 now has another name and starts on day 1, yet the request for day 0 must still be found. It
  // shows the old date instead of offering a second request.
  await app.act('sched-import')
  await app.hears('2 activities imported')
  await app.act('go', { v: 'requests' })
  assert.deepEqual(await coming(), [
    ...['P0 — Hydrotest of loop A', points, `requested for ${inDays(0)}`],
    ...['P4 — Hydrotest 4', points, 'Raise request'],
  ])

  await app.act('go', { v: 'docs' })
  await page.click('[data-act=sched-clear]')
  await page.click('.question [value=yes]')
  await page.waitForSelector('#main .nothing-yet')
  assert.deepEqual((await app.saved()).schedule, [])
  await page.click('#toast [data-act=undo]')
  await page.waitForSelector('#comingInspections')

  // The start column isn't recognized under this heading, so the activity comes in without a start
  // and the user is told.
  writeFileSync(join(app.folder, 'plan.csv'), 'Vorgangsname;Anfang;Ende\nDruckprüfung;04.01.2027;05.01.2027')
  await app.act('sched-import')
  await page.waitForSelector('#failures ::-p-text(plan.csv tells no start)')
})
