/*
 * Drives the real app through the life of an NCR: raised from a weld, closed, signed, changed,
 * reopened, deleted, or updated from the client's form. Steps are taken through the page as a user
 * would, and results are checked both on screen and in the saved data. The helpers open the first
 * NCR of the register, wait for the dialog to go, and read the printed PDF. Signing needs a
 * signer, so those tests add one first.
 */
import assert from 'node:assert/strict'
import { randomUUID } from 'node:crypto'
import { existsSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { test } from 'node:test'
import { setTimeout } from 'node:timers/promises'
import { openApp, type TestApp } from '../../../base/desktop/testing/open-app.ts'
import { readPdfText } from '../../../papers/documents/host/pdf-text.ts'
import { drop } from '../../intake/testing/papers.ts'
import { addSigner, sign } from '../../quality/testing/signer.ts'
import { twoMembers } from '../../sharing/testing/two-members.ts'
import { database, exam, weld } from '../../welding/testing/records.ts'
import { newNcr } from '../common/ncrs.ts'

const CLOSING = 'NCR closed — disposition completed and verified'

/**
 * Clicks the first row of the register, so the tests that use it keep a single NCR in the project.
 */
const open = async (app: TestApp) => {
  await app.act('go', { v: 'ncr' })
  await app.page.click('#ncr-register tbody tr')
  await app.page.waitForSelector('#recordForm')
}

const closed = ({ page }: TestApp) => page.waitForFunction(() => !document.querySelector('#modal[open]'))

/** The text of the open NCR as a PDF. */
async function printed(app: TestApp): Promise<string> {
  // Each call takes a new file name. With a fixed one, the wait below would end at once on the PDF
  // of an earlier call and return its old text.
  const file = join(app.folder, `${randomUUID()}.pdf`)
  app.dialogs.save = file
  await app.page.click('[data-act=ncr-pdf]')
  while (!existsSync(file)) await setTimeout(50)
  return (await readPdfText(file, 1, 9)).read.join()
}

// Three runs of the app share one folder. Each block closes its app at the end, so the next one
// starts from what was really saved and not from memory.
test('an NCR of a rejected weld is closed with the client’s approval, and signed once', async () => {
  const rejected = { ...weld('W-12'), drawing: 'ISO-100', spool: 'S3', visual: 'Reject' as const }
  const folder = mkdtempSync(join(tmpdir(), 'tolvex-ncr-'))
  try {
    {
      // It has the same weld number and comes first in the list, and its drawing ISO-10 is the
      // beginning of ISO-100. A lookup by number alone, or by part of the drawing, would pick the
      // wrong weld.
      const namesake = { ...weld('other'), weldNo: 'W-12', drawing: 'ISO-10', visual: 'Reject' as const }
      await using app = await openApp({ folder, data: database({ welds: [namesake, rejected] }) })
      const { page } = app
      await addSigner(app)
      await app.act('go', { v: 'welds' })
      await app.act('open-weld', { id: 'W-12' })
      await page.click('#drawer [data-act=weld-ncr]')
      await page.waitForSelector('#recordForm')
      const description = page.locator('[name=description]')
      assert.equal(
        await description.map(field => (field as HTMLInputElement).value).wait(),
        'Visual inspection rejected',
      )
      // With the title empty too, the NCR says nothing about itself and must be refused. A title
      // alone is enough, as the next save shows.
      await description.fill('')
      await page.click('[data-act=save-record]')
      assert.deepEqual(await app.texts('.field-error'), ['Give the NCR a title or description'])
      await page.type('[name=title]', 'Undercut')
      await page.select('[name=disposition]', 'Repair')
      await page.click('[data-act=save-record]')
      await closed(app)
      assert.deepEqual(await app.texts('#drawer [data-act=weld-ncr]'), ['NCR-001 · Open', 'Raise NCR'])
      await app.act('open-weld', { id: 'other' })
      // Its namesake has an NCR by now, but this weld must offer only the button to raise one.
      assert.deepEqual(await app.texts('#drawer [data-act=weld-ncr]'), ['Raise NCR'], 'W-12 of another drawing')

      await open(app)
      assert.equal(await page.$eval('[name=location]', field => (field as HTMLInputElement).value), 'ISO-100 / S3')
      await page.select('[name=status]', 'Closed')
      await page.click('[data-act=save-record]')
      await page.click('.question [value=no]')
      // A repair cannot be closed while the client's approval is outstanding, so the form stays
      // open with this message until the approval is set.
      assert.deepEqual(await app.texts('.field-error'), ['The client has not approved it yet'])
      await page.select('[name=clientApproval]', 'Approved')
      // The double click must not upset the save or the PIN dialog that follows it.
      await page.click('[data-act=save-record]', { count: 2 })
      await page.waitForSelector('[name=pin]')
      // The closing is stored before the PIN is asked for. Escape therefore leaves a closed NCR
      // without a signature, which the next run finds on the dashboard.
      assert.equal((await app.saved()).ncrs[0]!.status, 'Closed')
      await page.keyboard.press('Escape')
      assert.equal((await app.saved()).signatures.length, 0)
    }
    {
      // The next day it is still to be signed.
      await using app = await openApp({ folder })
      const { page } = app
      await app.act('go', { v: 'dashboard' })
      await page.waitForSelector('::-p-text(NCR NCR-001 is closed without an electronic signature)')
      await open(app)
      await page.click('[data-act=ncr-sign]')
      await sign(app, '0000')
      await page.waitForSelector('.field-error ::-p-text(Wrong PIN)')
      // The wrong PIN is selected so that typing replaces it instead of adding to it.
      await page.$eval('[name=pin]', field => (field as HTMLInputElement).select())
      await page.type('[name=pin]', '4711')
      // Two clicks and one direct action ask for the same signature three times, and only one may
      // be stored.
      await page.click('[data-act=sig-go]', { count: 2 })
      await app.act('sig-go')
      await closed(app)
      const { signatures, ncrs } = await app.saved()
      assert.deepEqual(
        signatures.map(({ name, meaning }) => [name, meaning]),
        [['Ann Lee', CLOSING]],
      )
      // The NCR itself lists the ids of its signatures, so the link must be there as well as the
      // signature.
      assert.deepEqual(ncrs[0]!.sigIds, [signatures[0]!.id])
    }
    {
      await using app = await openApp({ folder })
      const { page } = app
      await open(app)
      assert.equal((await app.texts('#modal .signature b'))[0], `✓ ${CLOSING}`)
      assert.deepEqual(await app.texts('#modal .signature .tag'), [])
      assert.doesNotMatch(await printed(app), /changed after signing/)
      // A valid signature leaves nothing to sign, so the button is gone. It comes back after the
      // change below.
      assert.equal(await page.$('[data-act=ncr-sign]'), null)
      // Any text will do here: the record now differs from what was signed, and both the form and
      // the printed page have to say so.
      await page.type('[name=verification]', 'PT-7')
      await page.click('[data-act=save-record]')
      await closed(app)
      await open(app)
      assert.deepEqual(await app.texts('#modal .signature .tag'), ['record changed after signing'])
      assert.match(await printed(app), /Record changed after signing/)

      // Signed again, it is in order.
      const flag = '::-p-text(NCR NCR-001 was changed after Ann Lee signed it)'
      await app.act('go', { v: 'dashboard' })
      await page.waitForSelector(flag)
      await open(app)
      await page.click('[data-act=ncr-sign]')
      await sign(app)
      await closed(app)
      await app.act('go', { v: 'dashboard' })
      // The tiles are awaited first, since the flag would also be absent from a dashboard that is
      // not drawn yet.
      await page.waitForSelector('.tile')
      assert.equal(await page.$(flag), null)

      await open(app)
      await page.select('[name=status]', 'Open')
      await page.click('[data-act=save-record]')
      await closed(app)
      // Reopening clears the closing date, so an open NCR does not carry one.
      assert.equal((await app.saved()).ncrs[0]!.closedDate, '')
    }
  } finally {
    rmSync(folder, { recursive: true, force: true })
  }
})

test('a weld that the client accepts as it is asks for no repair any more', async () => {
  // The reading of 240 is above the limit of 225 set in the heat rules, while 212 is within it.
  // Without the NCR the weld would count as rejected.
  const tooHard = exam('HT', 'Reject', { report: 'HT-2', date: '2026-05-04', readings: '212, 240' })
  const heatRules = [{ ht: true, htMax: '225' }]
  const ncr = newNcr({
    ...{ id: 'a', projectId: 'p', ref: 'NCR-001', date: '2026-05-06', weldNo: 'W-5', status: 'Closed' },
    ...{ description: 'Report HT-2: 240 HB', disposition: 'Use as is', clientApproval: 'Approved' },
  })
  const data = { ...database({ welds: [weld('W-5', { exams: [tooHard] })] }, { heatRules }), ncrs: [ncr] }
  await using app = await openApp({ data })
  await app.act('go', { v: 'dashboard' })
  const told = (await app.texts('.flag')).filter(text => text.includes('W-5'))
  // The comparison is with the whole list, so the weld may have this one notice and no further
  // flag asking for a repair.
  assert.deepEqual(told, ['infoNDEWeld W-5 rejected by HT (report HT-2), accepted as it is under NCR-001 ISO-1'])
})

test('of two welds 4 the one that is picked gives an NCR its drawing', async () => {
  // Both welds have the number 4, and only the drawing tells them apart. The test picks the
  // second, because a lookup that stops at the first match would give ISO-1.
  const welds = [weld('4', { drawing: 'ISO-1' }), weld('4', { id: 'other', drawing: 'ISO-2' })]
  await using app = await openApp({ data: database({ welds }) })
  await app.act('go', { v: 'ncr' })
  await app.act('ncr-new')
  await app.page.locator('[name=title]').fill('Undercut')
  // The picked entry holds number and drawing together. Saving must split them: "4" stays as the
  // weld number, and ISO-2 becomes the location.
  await app.page.locator('[name=weldNo]').fill('4 · ISO-2')
  await app.page.click('[data-act=save-record]')
  await closed(app)
  const [ncr] = (await app.saved()).ncrs
  assert.deepEqual([ncr?.weldNo, ncr?.location], ['4', 'ISO-2'])
})

test('an NCR that is deleted takes its e-mails along, and Undo brings both back', async () => {
  const ncrs = [newNcr({ id: 'a', projectId: 'p', ref: 'NCR-001', title: 'Crack' })]
  const message = {
    from: '',
    to: '',
    cc: '',
    subject: '',
    text: '',
    attachments: [],
    file: '',
    added: '',
    date: '2026-05-04',
  }
  // The key names the NCR with id "a", and by it the deletion finds the message.
  const mail = [{ id: 'm', projectId: 'p', recKey: 'ncr:a', dir: 'in' as const, ...message }]
  await using app = await openApp({ data: { ...database({}), ncrs, mail } })
  // Reads the saved data anew at each call and gives the number of NCRs and of e-mails, so [0, 0]
  // means that both are gone.
  const left = async () => {
    const { ncrs, mail } = await app.saved()
    return [ncrs.length, mail.length]
  }
  await open(app)
  await app.page.click('[data-act=delete-record]')
  assert.deepEqual(await left(), [0, 0])
  await app.act('undo')
  assert.deepEqual(await left(), [1, 1])
})

test('of two who sign an NCR the first one does, and a colleague’s change shows on the signature at once', async () => {
  const ncrs = [newNcr({ id: 'a', projectId: 'p', ref: 'NCR-001', title: 'Crack', status: 'Closed' })]
  await twoMembers({ ...database({}), ncrs }, async (ann, bob) => {
    await addSigner(ann)
    await bob.act('go', { v: 'audit' })
    await bob.page.waitForSelector('#main td ::-p-text(Ann Lee)')
    // Both dialogs are open before either member signs, so the second one was opened while a
    // signature was still due.
    for (const member of [ann, bob]) {
      await open(member)
      await member.page.click('[data-act=ncr-sign]')
    }
    // Bob stops halfway through his PIN. Ann's signature then arrives, the NCR no longer lacks
    // one, and his dialog has to give way with the message below.
    await (await bob.page.waitForSelector('[name=pin]'))!.type('47')
    await sign(ann)
    await closed(ann)
    await bob.page.click('[name=note]')
    await bob.hears('Not signed: a colleague was quicker with NCR NCR-001')
    await open(ann)
    assert.equal((await ann.texts('#modal .signature')).length, 1)
    assert.deepEqual(await ann.texts('#modal .signature .tag'), [])
    await open(bob)
    // Ann has the NCR open all this while. The mark must appear on her signature without her
    // opening the record again.
    await bob.page.type('[name=cause]', 'Wet electrodes')
    await bob.page.click('[data-act=save-record]')
    await ann.page.waitForSelector('#modal .signature .tag')
  })
})

test('an NCR that the client answered on its form shows what it replaces, and Undo brings that back', async () => {
  const stored = newNcr({
    ...{ id: 'n', projectId: 'p', ref: 'NCR-004', date: '2026-03-02', due: '2026-04-01', title: 'Undercut' },
    ...{ disposition: 'Repair', clientApproval: 'Requested', status: 'Awaiting client' },
  })
  // The number is in small letters and must still match NCR-004. The form gives no closing
  // deadline, so the stored one has to stay, and its "Open" must not set back an NCR that is
  // already awaiting the client.
  const answer = `Nonconformance Report\nProject: 26-002 Brewery\nNCR No: ncr-004\nDate: 2026-03-02\nTitle: Undercut
Disposition: Use as is\nClient Approval: Approved\nStatus: Open`
  const data = database({})
  // The answer names this project while the other one is selected, which is what brings up the
  // warning on the card.
  data.projects.push({ ...data.projects[0]!, id: 'q', name: '26-002 Brewery' })
  await using app = await openApp({ data: { ...data, ncrs: [stored] } })
  const stands = () => app.texts('#review .review:first-child small')
  // The signed original, and its scan.
  await drop(app, { 'ncr.txt': answer, 'ncr-scan.txt': answer })
  await app.page.waitForSelector('#review')
  assert.deepEqual(await app.texts('.review .tag'), ['updates NCR-004', 'updates NCR-004'])
  // Each project has its NCR-004.
  assert.match((await app.texts('#review .problem')).join(), /names “26-002 Brewery”, and goes into “Boiler house”/)
  // "was" marks a value that the document replaces, and "stays" one that the register keeps.
  assert.deepEqual(await stands(), ['stays 2026-04-01', 'was Repair', 'was Requested', 'stays Awaiting client'])
  // With a number that the project does not have, the first card becomes a new NCR, so it has
  // nothing left to replace. The scan still updates NCR-004, which makes one added and one
  // updated.
  await app.page.locator('#review [data-i="0"][data-k=ref]').fill('NCR-005')
  assert.deepEqual(await stands(), [])
  await app.act('review-save')
  assert.equal(await app.said(), 'NCR register: 1 added, 1 updated Undo')
  const { disposition, clientApproval, status, due } = (await app.saved()).ncrs[0]!
  assert.deepEqual(
    [disposition, clientApproval, status, due],
    ['Use as is', 'Approved', 'Awaiting client', '2026-04-01'],
  )
  await app.act('undo')
  // One Undo takes back the whole save: the added NCR is gone, and the updated one equals the
  // stored record again.
  assert.deepEqual((await app.saved()).ncrs, [stored])
})
