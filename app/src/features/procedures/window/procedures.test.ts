/*
 * Drives the procedure builder in an opened app, the way a user would, and checks both what the
 * screen says and what was saved. Each test opens its own app with its own data, so none depends
 * on another. Within a test the order matters: each step works on the record that the steps before
 * it left open. `fill`, `click` and `problems` are the shared helpers; values are set through the
 * first, and the keyboard is used where the keystrokes themselves are being tested.
 */
import assert from 'node:assert/strict'
import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { openApp, type TestApp } from '../../../base/desktop/testing/open-app.ts'
import { twoMembers } from '../../sharing/testing/two-members.ts'
import { database, weld, welder } from '../../welding/testing/records.ts'
import { newPqr, newWps } from '../common/new-papers.ts'
import type { WpsDocRecord } from '../common/records.ts'

/**
 * Replaces the whole value of a field at once, found by `data-path` in the builder or by `data-k`
 * in the review of read documents.
 */
const fill = (app: TestApp, path: string, text: string) =>
  app.page.$eval(
    `:is([data-path="${path}"], [data-k="${path}"])`,
    (field, value) => {
      // Setting the value by script raises no event, so it is sent by hand after the value is in
      // place. It must bubble to reach a listener further up the page.
      const control = field as HTMLInputElement
      control.value = value
      control.dispatchEvent(new Event('input', { bubbles: true }))
    },
    text,
  )

const problems = (app: TestApp) => app.texts('.problems li')

/**
 * Clicks the button of an action; `v` narrows it down where several buttons share the action, such
 * as the templates of `wb-create`.
 */
const click = (app: TestApp, act: string, v?: string) =>
  app.page.locator(`[data-act=${act}]${v === undefined ? '' : `[data-v="${v}"]`}`).click()

// Follows one procedure all the way: coupon, results, WPS, approval, PDF and next revision.
test('from the test coupon to the WPS register', async () => {
  // The register starts empty though a weld already names WPS-001. The approver in the project's
  // plan is expected on the approved document further down.
  const open = database({ welds: [weld('1', { wps: 'WPS-001', thk: '1' })], wps: [] })
  Object.assign(open.projects[0]!, { plan: { approvedBy: 'S. Okafor' } })
  await using app = await openApp({ data: open, dialogs: { save: 'wps.pdf' } })
  await app.act('go', { v: 'procedures' })
  await app.act('wb-tab', { v: 'pqr' })
  await app.act('wb-new')
  await click(app, 'wb-create', 'cs-pipe')

  // What one types stays as it is, and what follows from it stands beside it at once.
  const { page } = app
  // The field lies in a folded block, which must be open before it can be clicked.
  await page.click('details:nth-of-type(3) summary')
  const thickness = '[data-path="coupon.thk"]'
  // Three clicks select the old text, so typing replaces it.
  await page.click(thickness, { count: 3 })
  await page.keyboard.type('1/2"')
  // The entry must not be rewritten as 0.5 while the ranges beside it are already worked out from
  // it.
  assert.equal(await page.$eval(thickness, field => (field as HTMLInputElement).value), '1/2"')
  // Twice the half inch welded gives the upper limit of 1".
  assert.match((await app.texts('.live-panel dd'))[0]!, /^0\.188" to 1" QW-451\.1$/)
  await fill(app, 'tension.0.width', '0.75')
  await fill(app, 'tension.0.thk', '0.5')
  // The section is 0.75 × 0.5 = 0.375 in², so 15000 lb make 40 ksi. The 27000 lb entered next make
  // 72 ksi, which clears the minimum of 60.
  await fill(app, 'tension.0.load', '15000')
  assert.deepEqual(await problems(app), ['Tension 1: 40 ksi is below the 60 ksi minimum.'])
  await fill(app, 'tension.0.load', '27000')
  assert.deepEqual(await problems(app), [])
  await fill(app, 'tension.1.width', '0.75')
  await fill(app, 'tension.1.thk', '0.5')
  await fill(app, 'tension.1.load', '27500')
  for (const at of [0, 1, 2, 3]) await fill(app, `bends.${at}.result`, 'Accept')
  await fill(app, 'result', 'Accepted')
  // Pressed once too often, the button is taken back: the test would be missing its result for good.
  await click(app, 'wb-row-add', 'bends')
  // Rows count from 0: the four bends filled in are 0 to 3, so the one just added is 4.
  await page.locator('[data-act=wb-row-rm][data-v=bends][data-i="4"]').click()

  // The second click of a double click would meet the button that approves.
  await page.locator('[data-act=wb-to-wps]').click({ count: 2 })
  assert.deepEqual(await app.texts('.fine'), ['Inside what the PQR supports.'])
  // The PQR supports 1", so 3" must raise a problem, and approval must ask first. Escape declines,
  // and nothing may have reached the register.
  await fill(app, 'thkMax', '3')
  assert.deepEqual(await app.texts('small.problem'), ['Maximum thickness 3" is above what the PQR supports (1").'])
  await click(app, 'wb-approve')
  await page.keyboard.press('Escape')
  assert.deepEqual((await app.saved()).wps, [], 'declined')
  await fill(app, 'thkMax', '1')
  await fill(app, 'rev', 'B')
  await click(app, 'wb-approve')
  // The tag appears once the approval is through; the saved data is read after that.
  await app.page.waitForSelector('.screen-head .tag.good')
  const { wps, wpsdocs } = await app.saved()
  const { process, pNos, thkMin, thkMax, pqr, builderId } = wps[0]!
  assert.deepEqual([process, pNos, thkMin, thkMax, pqr], ['GTAW/SMAW', '1', '0.188', '1', 'PQR-001'])
  // The row in the register points back to its document by `builderId`.
  assert.deepEqual([wpsdocs[0]!.id, wpsdocs[0]!.approvedBy], [builderId, 'S. Okafor'])

  await click(app, 'wb-pdf')
  await app.hears('PDF saved')
  assert.ok(existsSync(join(app.folder, 'wps.pdf')))

  // The next revision takes the register's row over.
  await click(app, 'wb-copy')
  await click(app, 'wb-approve')
  await app.page.waitForSelector('.screen-head .tag.good')
  // The copy of revision B is C, and there must still be one row, not one for each revision.
  const registered = (await app.saved()).wps
  assert.deepEqual(
    registered.map(({ number, revision }) => [number, revision]),
    [['WPS-001', 'C']],
  )
})

// Goes through three stages: no PQR attached, a PQR without a result, and a PQR called accepted
// without test results behind it. The first is refused outright, the other two lead to a question.
test('a WPS on a PQR that is not qualified is approved only when one says so', async () => {
  await using app = await openApp({ data: database({}) })
  await app.act('go', { v: 'procedures' })
  await app.act('wb-tab', { v: 'pqr' })
  await app.act('wb-new')
  await click(app, 'wb-create', 'ss-pipe')
  // The PQR is left as the template made it, so it exists but has no result yet.
  await click(app, 'wb-back')
  await app.act('wb-tab', { v: 'wps' })
  await app.act('wb-new')
  await click(app, 'wb-new-wps')
  await click(app, 'wb-approve')
  assert.match((await app.said())!, /^Attach the supporting PQR/)
  await click(app, 'wb-pqr')
  await click(app, 'wb-fill')
  await app.page.click('.question [value=yes]')
  // Filling in from the PQR ends with one problem on the list; approving before that would ask
  // about something else.
  await app.page.waitForFunction(() => document.querySelectorAll('.problems li').length === 1)
  await click(app, 'wb-approve')
  assert.match((await app.texts('.question'))[0]!, /This WPS has 1 problem:PQR-001 is not qualified\.Approve anyway\?/)
  await app.page.keyboard.press('Escape')

  // Nor is one that was set to "Accepted" without a single result.
  await app.act('wb-tab', { v: 'pqr' })
  await click(app, 'wb-open')
  // Changing the word alone must not help: the missing tension results are now named, and there
  // are two problems instead of one.
  await fill(app, 'result', 'Accepted')
  await click(app, 'wb-back')
  await app.act('wb-tab', { v: 'wps' })
  await click(app, 'wb-open')
  await click(app, 'wb-approve')
  assert.match(
    (await app.texts('.question'))[0]!,
    /2 problems:PQR-001: The result of the tension tests is still missing/,
  )
})

// Sends the same test to the welder records several times. Each time its rows must replace the
// ones it left before, even when the process or the stamp has changed.
test('a passed test stands in the welder record, once', async () => {
  await using app = await openApp({ data: database({ welders: [{ ...welder('D7'), name: 'Ann Reid' }] }) })
  await app.act('go', { v: 'procedures' })
  await app.act('wb-tab', { v: 'wpq' })
  await app.act('wb-new')
  await click(app, 'wb-create', 'cs-pipe')
  await fill(app, 'welderName', 'Bo Lund')
  await fill(app, 'result', 'Accepted')
  await click(app, 'wb-to-welder')
  assert.equal(await app.said(), 'Enter the welder stamp first')
  // Small letters and a space at the end must still find the welder D7.
  await fill(app, 'stamp', 'd7 ')
  await click(app, 'wb-to-welder')
  assert.match((await app.texts('.question'))[0]!, /The result of the visual examination is still missing/)
  await app.page.keyboard.press('Escape')
  for (const result of ['visual', 'bends.0.result', 'bends.1.result']) await fill(app, result, 'Accept')
  await click(app, 'wb-to-welder')
  // Reads the first welder afresh from the saved data at each call, so the same check serves
  // before and after a change.
  const rows = async () => (await app.saved()).welders[0]!.quals.map(row => [row.process, row.maxThk, row.fNo])
  assert.match((await app.texts('.question')).join(), /D7 is the stamp of Ann Reid, not of Bo Lund\./)
  await app.page.keyboard.press('Escape')
  // An initial with the right surname is close enough to the registered name: no question comes up
  // and the rows are written.
  await fill(app, 'welderName', 'A. Reid')
  await click(app, 'wb-to-welder')
  const first = [
    ['GTAW', '0.25', '6'],
    ['SMAW', '0.614', '1, 2, 3, 4'],
  ]
  assert.deepEqual(await rows(), first)

  // The first process turns from GTAW to SMAW. Had the rows been matched by process, the old GTAW
  // row would have stayed behind. The 0.5" deposit now has an empty `maxThk`.
  await fill(app, 'coupon.thk', '0.625')
  await fill(app, 'processes.1.deposit', '0.5')
  await fill(app, 'processes.0.process', 'SMAW')
  await fill(app, 'processes.0.filler', 'E309L-16')
  await click(app, 'wb-to-welder')
  assert.deepEqual(await rows(), [
    ['SMAW', '0.25', '5'],
    ['SMAW', '', '1, 2, 3, 4'],
  ])

  // No welder has the stamp D8 yet, so one is added. The rows move there, and D7 is left with
  // none.
  await fill(app, 'stamp', 'D8')
  await click(app, 'wb-to-welder')
  assert.deepEqual(
    (await app.saved()).welders.map(({ stamp, quals }) => [stamp, quals.length]),
    [
      ['D7', 0],
      ['D8', 2],
    ],
  )

  // Undo must bring the deleted test back.
  await click(app, 'wb-del')
  await click(app, 'undo')
  assert.equal((await app.saved()).wpqs.length, 1)
})

// Checks that values derived from a stamp, a metal or a filler do not outlive the entry they came
// from.
test('what followed from a value goes when the value changes', async () => {
  await using app = await openApp({ data: database({ welders: [{ ...welder('D7'), name: 'Dana Reyes' }] }) })
  await app.act('go', { v: 'procedures' })
  await app.act('wb-tab', { v: 'wpq' })
  await app.act('wb-new')
  await click(app, 'wb-create', 'pipeline-smaw')
  const { page } = app
  // Typed key by key on purpose: on the way to D71 the field holds D7, a known stamp. The name
  // that belongs to it must be gone again at the end.
  await page.type('[data-path=stamp]', 'D71')
  await fill(app, 'base.spec', 'B444 N06625')
  await fill(app, 'processes.0.filler', 'E8018-B2')
  const { welderName, base, processes } = (await app.saved()).wpqs[0]!
  const { fNo, fillerGroup } = processes[0]!
  // The new metal clears the P-No of the template. The new filler has F-No 4 but leaves its group
  // empty.
  assert.deepEqual([welderName, base?.p, fNo, fillerGroup], ['', '', '4', ''])
})

test('two engineers write one PQR, and an approved WPS that is changed is a draft again', async () => {
  const pqr = newPqr({ id: 'a', number: 'PQR-001', date: '2026-05-01', company: '' }, 'cs-pipe')
  // The rows get fixed ids before the WPS is made from this PQR and before both members receive
  // the data.
  for (const [at, row] of pqr.processes.entries()) row.id = String(at)
  const wps = { ...newWps({ id: 'b', number: 'WPS-001', date: '2026-05-01', company: '' }, pqr), status: 'Approved' }
  await twoMembers({ ...database({}), pqrs: [pqr], wpsdocs: [wps as WpsDocRecord] }, async (ann, bob) => {
    await ann.act('go', { v: 'sharing' })
    // Both members must be listed before a role is set, as the last entry is the one changed.
    await ann.page.waitForFunction(() => document.querySelectorAll('[data-input=member-role]').length === 2)
    await (await ann.page.$$('[data-input=member-role]')).at(-1)!.select('manager')
    // Waits until a field shows a text, since a change takes time to reach the other member. The
    // function runs in the browser and cannot see the variables here, so both are passed as
    // arguments.
    const shows = ({ page }: TestApp, path: string, text: string) =>
      page.waitForFunction(
        (path, text) => document.querySelector<HTMLInputElement>(`[data-path="${path}"]`)?.value === text,
        {},
        path,
        text,
      )
    for (const app of [ann, bob]) {
      await app.act('go', { v: 'procedures' })
      await app.act('wb-tab', { v: 'pqr' })
      await app.act('wb-open', { id: 'a' })
    }
    // With it comes the role in which Bob may write.
    await fill(ann, 'lab', 'Fenwick')
    await shows(bob, 'lab', 'Fenwick')
    // Both write at the same moment, in different rows of one table. Each must then see the
    // other's figure, which fails if the later save overwrites the whole list.
    await Promise.all([fill(ann, 'processes.0.deposit', '0.2'), fill(bob, 'processes.1.deposit', '0.25')])
    await shows(ann, 'processes.1.deposit', '0.25')
    await shows(bob, 'processes.0.deposit', '0.2')

    await ann.act('wb-tab', { v: 'wps' })
    await ann.act('wb-open', { id: 'b' })
    // Who prepared the document does not touch what was approved, so the tag stays. The thickness
    // below does, and takes the WPS back to a draft.
    await fill(ann, 'preparedBy', 'Ann')
    assert.equal((await ann.texts('.screen-head .tag'))[0], 'Approved')
    await fill(ann, 'thkMax', '0.5')
    assert.equal((await ann.texts('.screen-head .tag'))[0], 'Draft')
  })
})

// Reads the same form twice: first as a new PQR, then as an update of the stored one.
test('PQRs are read from documents, checked, and stored once for each number', async () => {
  const form = join(import.meta.dirname, '../../../papers/readers/fixtures/pqr/asme-qw-483.txt')
  await using app = await openApp({ data: database({}), dialogs: { open: [form] } })
  const { page } = app
  // The dialog hands over the same file at each call; the helper returns once the review is on the
  // page.
  const upload = async () => {
    await app.act('pqr-upload')
    await page.waitForSelector('#review')
  }
  const edit = (path: string, text: string) => fill(app, path, text)
  await upload()
  assert.deepEqual(await app.texts('.review .tag'), ['new PQR', 'Pass', 'Pass'])
  // Without a number the PQR cannot be stored, and the message says how many still need one.
  await edit('number', '')
  await app.act('review-save')
  assert.equal(await app.said(), '1 PQR still needs a PQR number')
  await edit('number', 'PQR-7')

  // What was typed is not lost by a key.
  await page.keyboard.press('Escape')
  await page.click('.question [value=save]')
  await page.waitForSelector('#pqrPapers')
  assert.match((await app.said())!, /^PQRs: 1 added, 0 updated/)

  await upload()
  // The number is matched regardless of case, and the record keeps its first spelling, as the last
  // check shows.
  await edit('number', 'pqr-7')
  assert.equal((await app.texts('.review .tag'))[0], 'updates PQR-7')
  // One field holds P-No and group: "1 / 2" is stored with 2 as `base1.g`, and the old value is
  // shown beside it.
  await edit('base1.p', '1 / 2')
  assert.deepEqual(await app.texts('label:has([data-k^=base1]) small'), ['was 1 / 1'])
  // A process that is left out goes from the record.
  await page.click('#review tbody tr:last-child [type=checkbox]')
  assert.deepEqual(await app.texts('#review .problem'), ['No longer on this PQR: SMAW.'])
  await app.act('review-save')
  const { pqrs } = await app.saved()
  const { number, base1, doc, result } = pqrs[0]!
  // Still one record after two uploads, with the corrected group.
  assert.deepEqual([pqrs.length, number, base1.g, result], [1, 'PQR-7', '2', 'Accepted'])
  assert.ok(existsSync(join(app.folder, 'documents', doc!)))
})
