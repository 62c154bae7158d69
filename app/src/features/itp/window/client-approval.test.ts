/*
 * Drives the running app through a plan's exchange with the client and checks the screen, the
 * files on disk and the saved data. The first test is one long story in which each step needs the
 * state left by the one before: issue, import of a marked-up workbook, second issue, approval and
 * application. The second makes the e-mail fail and expects the plan to be untouched. Both fill in
 * the issue form through one helper, which also checks that an address is required.
 */
import assert from 'node:assert/strict'
import { readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { read, utils, write } from '@e965/xlsx'
import PostalMime from 'postal-mime'
import { openApp, type TestApp } from '../../../base/desktop/testing/open-app.ts'
import { addSigner, sign } from '../../quality/testing/signer.ts'
import { database } from '../../welding/testing/records.ts'

/**
 * Saves once without an address to see the form refuse, then completes it. Callers therefore need
 * a plan that has no client address yet.
 */
async function issue(app: TestApp): Promise<void> {
  await app.act('itp-issue')
  await app.page.click('[data-act=save-fields]')
  assert.deepEqual(await app.texts('.field-error'), ['Enter the client email address'])
  await app.page.type('[name=to]', 'ann@client.example')
  // Sets the value as a whole, since keys typed into a date field are read according to the
  // browser's locale.
  await app.page.locator('[name=due]').fill('2031-03-01')
  await app.page.click('[data-act=save-fields]')
}

test('the plan goes to the client, and the marked-up workbook comes back row by row', async () => {
  await using app = await openApp({ data: database({}) })
  const { page } = app
  await app.act('go', { v: 'itp' })
  await app.act('itp-build')
  await issue(app)
  await app.hears('Email draft opened')
  const folder = join(app.folder, 'documents/itp/ITP-BOIL-001 Rev 0')
  // The names are told apart by sort order alone: draft, then workbook, then plan. Renaming one of
  // these files can swap the variables.
  const [draft = '', workbook = '', plan = ''] = readdirSync(folder).sort()
  assert.deepEqual(app.opened, [join(folder, draft)])
  const mail = await PostalMime.parse(readFileSync(join(folder, draft)))
  assert.match(mail.text!, /confirm approval, by 2031-03-01\./)
  assert.deepEqual(mail.attachments.map(({ filename }) => filename).sort(), [workbook, plan])

  // The client changes a point, adds a row, and numbers another one by itself.
  const { Sheets } = read(readFileSync(join(folder, workbook)))
  const rows = utils.sheet_to_json<Record<string, string>>(Sheets.ITP!)
  // One edit changes a point, the other only text columns. The first must show as S → H, while the
  // second keeps its R and reports the edits as client comments.
  Object.assign(rows.find(({ ID }) => ID === 'vt')!, { Client: 'Client hold' })
  Object.assign(rows.find(({ ID }) => ID === 'rt')!, {
    'Acceptance criteria': 'ASME B31.3 severe cyclic',
    Notice: '48 h',
  })
  // The row without an ID counts as new. The one with ID 17 matches no activity, so it is left out
  // and causes the warning checked below.
  rows.push({ Activity: 'Flange faces', Client: 'W' }, { ID: '17', Activity: 'Bolt tension', Client: 'H' })
  const returned = utils.book_new()
  // Placed first on purpose: the import has to pick the sheet by its name and not simply take the
  // first one.
  utils.book_append_sheet(returned, utils.aoa_to_sheet([['Read me']]), 'Instructions')
  utils.book_append_sheet(returned, utils.json_to_sheet(rows), 'ITP')
  writeFileSync(join(app.folder, 'returned.xlsx'), write(returned, { type: 'buffer', bookType: 'xlsx' }))
  app.dialogs.open = ['returned.xlsx']
  await app.act('itp-markup')
  await page.waitForSelector('[data-act=itp-markup-ok]')
  // The cells of a row run together in this text, so the "—" after "S → H" is the empty
  // third-party cell.
  assert.deepEqual(await app.texts('#modal tbody tr'), [
    'Visual examination of completed welds S → H—',
    'Radiographic / ultrasonic examination of butt welds R—Acceptance criteria: ASME B31.3 severe cyclic; Notice: 48 h',
    'new Flange faces W—',
  ])
  assert.match((await app.texts('#modal .warning'))[0]!, /^1 row\(s\) have an ID that this ITP does not know/)
  // The dialog is only a preview, so the saved plan must still be as issued.
  assert.equal((await app.saved()).itps[0]!.status, 'issued', 'nothing is stored before it is accepted')
  await page.click('[data-act=itp-markup-ok]')

  // Sent again, the first issue's files stay as they were.
  await page.click('[data-act=itp-issue]')
  // No address is typed this time, as the plan kept the one from the first issue.
  await page.click('[data-act=save-fields]')
  await page.waitForFunction(() =>
    document.querySelector('h1')?.parentElement?.textContent.includes('Issued for approval'),
  )
  await app.hears('Email draft opened')
  await addSigner(app)
  await app.act('itp-approve')
  // Leaves the approval form before signing. The count of one signature below shows that this
  // attempt recorded none.
  await page.keyboard.press('Escape')
  await app.act('itp-approve')
  await page.type('[name=approvedBy]', 'A. Client')
  await page.keyboard.press('Enter')
  await sign(app)
  await page.locator('[data-act=itp-apply]').click()
  const { client, itps, projects, signatures } = await app.saved()
  assert.equal(signatures.length, 1, 'none for the approval that was cancelled')
  // Each issue opened its own submittal. The markup closed the first and the approval closed the
  // second.
  assert.deepEqual(
    client.map(({ ref, status, response, itpId }) => [ref, status, response, itpId === itps[0]!.id]),
    [
      ['CI-001', 'Closed', 'Markup returned: 2 changed, 1 added', true],
      ['CI-002', 'Closed', 'Approved', true],
    ],
  )
  // The last "approved" comes from applying the plan, which logs the status it finds.
  assert.deepEqual(
    itps[0]!.history.map(({ status }) => status),
    ['draft', 'issued', 'returned', 'issued', 'approved', 'approved'],
  )
  assert.equal(projects[0]!.itpId, itps[0]!.id)
  assert.deepEqual(readdirSync(join(app.folder, 'documents/itp')).sort(), [
    'ITP-BOIL-001 Rev 0',
    'ITP-BOIL-001 Rev 0 (2)',
  ])
})

test('an e-mail that could not be written leaves the plan as it was', async () => {
  await using app = await openApp({ data: database({}) })
  await app.act('go', { v: 'itp' })
  await app.act('itp-build')
  // Where its folder should be lies a file.
  writeFileSync(join(app.folder, 'documents'), '')
  // With a file named "documents" in the way, no folder can be created beneath it, so writing the
  // draft fails.
  await issue(app)
  await app.page.waitForSelector('#failures p')
  assert.match((await app.texts('#failures span'))[0]!, /^Could not create the email: /)
  const { client, itps } = await app.saved()
  const { status, history, issued } = itps[0]!
  // No new status, history entry, issue data or submittal may remain from the failed attempt.
  assert.deepEqual([status, history.length, issued, client], ['draft', 1, undefined, []])
})
