/*
 * Drives the whole app through the certificates of a system, from the figures in the list to the
 * saved record and the PDF. Each test opens the app on a small database, works the "mc" screen as
 * a user would, and compares the texts on the page; the first also reads back what was saved.
 * Within a test the steps build on each other: a certificate has to be withdrawn before it is
 * signed anew, and signed before the handover, so no step can be moved alone.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openApp, type TestApp } from '../../../base/desktop/testing/open-app.ts'
import { addSigner, sign } from '../../quality/testing/signer.ts'
import { database, weld } from '../../welding/testing/records.ts'

/**
 * Signing is over when the dialog has closed. The first test waits for this before it goes on or
 * reads the saved record.
 */
const closed = ({ page }: TestApp) => page.waitForFunction(() => !document.querySelector('#modal[open]'))

/**
 * Reads the saved data afresh at each call; the first entry will do, since only one system is ever
 * certified here.
 */
const record = async (app: TestApp) => (await app.saved()).systemsMc[0]!

test('a system is certified with its exceptions, withdrawn, certified anew and handed over', async () => {
  // Weld 2 awaits its NDE and is the one open item; weld 3 names no system. Two of two welds and
  // none of one examination are done, which is the 67% expected below.
  const welds = [weld(1, { system: 'Steam' }), weld(2, { system: 'Steam', ndeSelected: true }), weld(3)]
  const data = database({ welds })
  data.projects[0]!.team = [{ staffId: 'ann', role: 'QC Manager', from: '2026-01-05', to: '' }]
  await using app = await openApp({ data })
  const { page } = app
  await addSigner(app)
  await app.act('go', { v: 'mc' })
  assert.match((await app.texts('#systems tbody tr')).join(), /^Steam 67%✓1✓—+1 blockingafter MC/)

  // The figure leads to the weld.
  await page.click('#systems [data-k=nde]')
  await page.waitForSelector('#weldTable')
  assert.match((await app.texts('.screen-head p')).join(), /^Open in system: Steam — NDE results.* · 1 weld of 3$/)

  await app.act('go', { v: 'mc' })
  await page.click('#systems [data-act=mc-cert]')
  const exceptions = await page.waitForSelector('#modal [name=exceptions]')
  // The suggested text ends in "…", and the form refuses it as long as that is left in.
  assert.equal(
    await exceptions!.evaluate(field => (field as HTMLTextAreaElement).value),
    'NDE results in and accepted: 1 open — to be completed by …',
  )
  await page.click('[data-act=save-fields]')
  assert.deepEqual(await app.texts('#modal .field-error'), ['Say who completes each, and by when'])
  // A blank alone counts as no exceptions, which is not accepted while something is open.
  await page.locator('#modal [name=exceptions]').fill(' ')
  await page.click('[data-act=save-fields]')
  assert.deepEqual(await app.texts('#modal .field-error'), ['List the exceptions, or clear the open items first'])
  await page.locator('#modal [name=exceptions]').fill('RT of weld 2 by Smith NDT\n\nby 30 June')
  await page.click('[data-act=save-fields]')
  await sign(app)
  await closed(app)
  const { mc } = await record(app)
  // Each line became one exception, and the empty line between them was dropped.
  assert.deepEqual([mc?.by, mc?.exceptions], ['Ann Lee, QC Manager', ['RT of weld 2 by Smith NDT', 'by 30 June']])

  await page.click('#systems tbody tr b')
  await page.click('[data-act=delete-record]')
  await page.click('.question [value=yes]')
  await page.waitForSelector('#systems [data-act=mc-cert][data-v=mc]')
  const withdrawn = await record(app)
  // Withdrawing moves the certificate to mcVoided and does not erase it.
  assert.deepEqual([withdrawn.mc, withdrawn.mcVoided?.length], [undefined, 1])

  // With nothing open the certificate is signed at once.
  await app.act('open-weld', { id: '2' })
  await page.select('#weldForm [name=ndeResult]', 'Accept')
  await app.act('save-weld')
  await app.act('go', { v: 'mc' })
  // Now that the result is in, no form for exceptions comes first and the signature follows
  // directly.
  await page.click('#systems [data-act=mc-cert]')
  await sign(app)
  await closed(app)
  await page.click('#systems [data-act=mc-cert][data-v=ho]')
  await page.type('#modal [name=to]', 'Operations')
  await page.click('[data-act=save-fields]')
  await sign(app)
  await closed(app)
  const { mc: again, ho } = await record(app)
  assert.deepEqual([again?.exceptions, ho?.to], [[], 'Operations'])
  const { signatures, projects } = await app.saved()
  // Two for mechanical completion and one for the handover: the signature of the withdrawn
  // certificate is kept.
  assert.equal(signatures.length, 3)
  assert.equal(projects[0]!.team![0]!.to, ho?.date, 'the work of the team is done')

  // The answer of the save dialog has to be set before the click that opens it.
  app.dialogs.save = 'certificate.pdf'
  await page.click('#systems [data-act=mc-pdf]')
  await app.hears('PDF saved')
})

test('whoever certifies a system is told of untested and unsampled welds, and of unqualified welders', async () => {
  // Weld 2 gives cause for the questions: its drawing is not in the pack, which holds ISO-1 only,
  // and its welder X9 is not registered.
  const welds = [weld(1, { system: 'Steam' }), weld(2, { system: 'Steam', drawing: 'ISO-2', welders: 'X9' })]
  const pack = {
    id: 'tp',
    projectId: 'p',
    number: 'TP-1',
    system: 'Steam',
    drawings: 'ISO-1',
    status: 'Accepted',
  } as const
  await using app = await openApp({ data: { ...database({ welds }), testPacks: [pack] } })
  await app.act('go', { v: 'mc' })
  await app.page.click('#systems [data-act=mc-cert]')
  assert.match(
    (await app.texts('.question')).join(),
    /^1 weld of system Steam is in no test pack: .* Sign all the same\?/,
  )
  // The questions come one after another, each after a yes to the one before. Waiting for the
  // words of the next one keeps the test from answering the old one twice.
  await app.page.click('.question [value=yes]')
  await app.page.waitForSelector('.question ::-p-text(with welds of system Steam lack examinations)')
  await app.page.click('.question [value=yes]')
  await app.page.waitForSelector('.question ::-p-text(welder X9 is not in the welder register)')
})
