/*
 * Loads the demo project in a running app and compares what is saved and shown with fixed
 * expectations. The tests cover three things: that two loads give the same welds, that the planted
 * problems lead to their findings, and that deleting the project takes its register entries along.
 * The numbers follow from the seed and the tables in demo.ts, so a change there usually means a
 * change here.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openApp } from '../../../base/desktop/testing/open-app.ts'
import { inDays } from '../../../base/kernel/common/days.ts'
import { database, qualified, weld, welder } from '../testing/records.ts'

test('the demo project is the same at every load, and adds only what the registers lack', async () => {
  // Has the stamp of a demo welder but another qualification, which shows that loading leaves an
  // existing entry untouched.
  const own = welder('D101', qualified('SAW'))
  await using app = await openApp({ data: database({ welders: [own], wps: [] }) })
  await app.act('demo')
  await app.act('demo')
  const { projects, welds, welders, wps, continuity } = await app.saved()
  // Two loads of 108 welds make 216. The registers gain only once: D102 to D104 join the existing
  // D101, and the second load's continuity entry is a duplicate.
  assert.deepEqual([projects.length, welds.length, welders.length, wps.length, continuity.length], [3, 216, 4, 3, 1])
  assert.deepEqual(welders[0], own)

  // Cuts the welds into one slice for each load and drops the fields that hold ids, which differ
  // between loads.
  const facts = [0, 1].map(load => {
    const loaded = welds.slice(load * 108, load * 108 + 108)
    return loaded.map(({ id: _id, projectId: _project, progressiveOf: _parent, ...fields }) => fields)
  })
  const [first, second] = facts as [(typeof facts)[0], (typeof facts)[0]]
  assert.deepEqual(second, first)
  const { weldNo, drawing, sheet, spool, welders: stamp, thk, size, weldDate } = first[0]!
  assert.deepEqual(
    [weldNo, drawing, sheet, spool, stamp, thk, size, weldDate],
    ['W4000', 'LOM-ISO-001', '1 of 4', 'LOM-001', 'D101', '0.280', '2', inDays(-100)],
  )
  assert.deepEqual([first[1]!.welders, first[2]!.welders, first[107]!.weldNo], ['D103', 'D103', 'W4107'])
  const count = (jointType: string) => first.filter(weld => weld.jointType === jointType).length
  // There are 12 drawings of 9 welds: the last weld of each is SW, one on the third drawing of
  // each of the 3 systems is ATT, and 93 remain.
  assert.deepEqual([count('SW'), count('ATT'), count('BW')], [12, 3, 93])
})

test('the demo project shows the checks at work', async () => {
  await using app = await openApp()
  await app.act('demo')
  await app.page.waitForSelector('.flag')
  const flags = await app.texts('.flag > span:last-child')
  for (const finding of [
    /W4003: welder D199 is not in the welder register/,
    /W4007: 0.875" exceeds welder D102's GTAW qualified thickness/,
    /W4007: thickness 0.875" is outside WPS DEMO-WPS-001 range/,
    /W4011: material P-No 8 is not covered/,
    /W4015: welder D102 is not qualified for SMAW/,
    /W4020 failed visual inspection/,
    /W4023: .* outside welder D104's SMAW qualified diameter/,
    /W4000 rejected by RT/,
    /reject on weld W4000 needs 2 more progressive examination/,
    /Welder D101: repair rate/,
    /W4030 is on HOLD/,
    /W4041 rejected by RT/,
  ]) {
    assert.ok(
      flags.some(message => finding.test(message)),
      String(finding),
    )
  }
  await app.page.click('[data-act=sev][data-v=medium]')
  assert.deepEqual([...new Set(await app.texts('.flag > span:first-child'))], ['medium'])
  const square = (number: string) => app.page.$eval(`.weld[title^="${number}"]`, found => found.getAttribute('title'))
  assert.equal(await square('W4022'), 'W4022 · D103 · No NDE required')
  assert.equal(await square('W4033'), 'W4033 · D102 · Not welded')
  await app.act('go', { v: 'welders' })
  // 312 days lie between D103's test, written as 2025-11-20, and the day the demo is written for,
  // 2026-09-28.
  assert.match((await app.texts(`tr:has(.tag[title^="No records between the ${inDays(-312)} test"])`)).join(), /^D103/)
})

test('what came with the demo goes with it, unless another project uses it', async () => {
  // The weld names one own welder with a demo stamp, one demo welder and one demo WPS. So D102 and
  // DEMO-WPS-003 must outlive the demo, while D103, D104 and the continuity entry go.
  const own = {
    welders: [welder('D7'), welder('D101')],
    welds: [weld('1', { welders: 'D7/D101/D102', wps: 'DEMO-WPS-003' })],
  }
  await using app = await openApp({ data: database(own) })
  await app.act('demo')
  await app.act('del-project')
  // Typed in small letters and with a plain hyphen for the long dash: the confirmation accepts
  // both.
  await app.page.keyboard.type('demo - powerhouse piping')
  await app.page.keyboard.press('Enter')
  assert.match((await app.said()) ?? '', /^Deleted/)
  const { welders, wps, continuity, equipment, coatSystems } = await app.saved()
  assert.deepEqual([equipment, coatSystems], [[], []])
  assert.deepEqual(
    [welders.map(({ stamp }) => stamp), wps.map(({ number }) => number), continuity],
    [['D7', 'D101', 'D102'], ['WPS-1', 'DEMO-WPS-003'], []],
  )
  await app.act('undo')
  // D7 and D101 plus the three demo welders that loading had added.
  assert.equal((await app.saved()).welders.length, 5)
})
