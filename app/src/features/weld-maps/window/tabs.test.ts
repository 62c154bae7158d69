/*
 * Drives the builder's window through a whole package, from approving a draft and numbering to
 * spooling and checking against a log, then asserts on the saved project. The steps build on one
 * another: the prefix set under Settings is in the joint numbers that the check reports, and the
 * assigned spool exists only after the spooling. Refused entries are mixed in, and the saved
 * values show that they left nothing behind.
 */
import assert from 'node:assert/strict'
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import test from 'node:test'
import { hears } from '../../../base/desktop/testing/open-app.ts'
import { openBuilder } from '../testing/open-builder.ts'
import { drawing, joint } from '../testing/weld-map-project.ts'

/**
 * The break on c makes two spools of the three joints, a and b in SP-001 and c in SP-002. The
 * sheet is therefore shared, and its one item gets a select.
 */
const sheet = drawing('ISO-1', [joint('a', { kind: 'FW' }), joint('b'), joint('c', { spoolBreak: true })], {
  analysedAt: '2026-01-01T00:00:00.000Z',
  bom: [{ mark: '1', size: '2', sizeNum: 2, desc: 'PIPE', qty: '1', pipe: true }],
})
const aiDrafts = [
  {
    id: 'd',
    status: 'pending' as const,
    jointId: 'b',
    weldNo: 'W-002',
    change: { size: 4, id: 'x' },
    reason: 'BOM',
    by: 'AI',
  },
]

test('a package is numbered, spooled and checked against a weld log', async () => {
  await using builder = await openBuilder({
    project: { drawings: [sheet], aiDrafts },
    size: { width: 1400, height: 900 },
  })
  const { page, app } = builder
  const open = (tab: string) => page.locator(`.tabs ::-p-text(${tab})`).click()

  await open('Weld log')
  await page.locator('[data-act=approve-draft]').click()
  await page.waitForSelector('#weldLog tr:nth-child(2) ::-p-text(4")')

  await open('Settings')
  await page.locator('[name=weldPrefix]').fill('FW-')
  await page.locator('[name=holdPattern]').fill('(')
  await page.locator('[name=fwPattern]').fill(' ')
  await hears(page, 'not a valid regular expression')

  await open('Spools')
  await page.locator('[data-act=auto-spool]').click()
  await hears(page, '2 spools numbered')
  await page.locator('#spoolList tbody tr').click()
  await page.locator('[data-input=assign-spool]').fill('SP-002')

  const log = join(app.folder, 'log.csv')
  // FW-2 is left out on purpose, to be the finding that is clicked. The log writes FW-1 where the
  // builder has FW-001, and the two have to match.
  writeFileSync(log, 'Weld No.,Drawing,Spool\nFW-1,ISO-1,SP-001\nFW-3,ISO-1,SP-009\n')
  app.dialogs.open = [log]
  await open('Check')
  await page.locator('[data-act=check-file]').click()
  await page.locator('#findings ::-p-text(not in the log: FW-002)').click()
  await page.waitForSelector('#inspector ::-p-text(Joint FW-002)')
  await page.click('#inspector [name=size]', { count: 3 })
  await page.keyboard.type('large')
  await page.keyboard.press('Tab')
  await hears(page, 'is no pipe size')

  const { drawings, settings, aiDrafts: decided } = await builder.saved()
  assert.deepEqual(
    drawings[0]!.joints.map(({ id, size, spool }) => [id, size, spool]),
    [
      ['a', 2, 'SP-001'],
      ['b', 4, 'SP-001'],
      ['c', 2, 'SP-002'],
    ],
  )
  assert.deepEqual(drawings[0]!.bomSpool, { 1: 'SP-002' })
  assert.equal(decided![0]!.status, 'approved')
  // Neither the broken pattern nor the blank one was stored in place of a working one.
  assert.equal(settings.profile.holdPattern, String.raw`^HOLD\b`)
  assert.match(settings.profile.fwPattern, /FW/)
})
