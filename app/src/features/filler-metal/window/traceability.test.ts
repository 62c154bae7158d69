// From the papers of a material to the welds that it went into, and back.
import assert from 'node:assert/strict'
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { openApp, type TestApp } from '../../../base/desktop/testing/open-app.ts'
import { database, weld, welder } from '../../welding/testing/records.ts'

/**
 * Waits until no dialog is open. Saving closes the form only after its checks, so later steps
 * would otherwise run against a form that is still there.
 */
const closed = ({ page }: TestApp) => page.waitForFunction(() => !document.querySelector('#modal[open]'))

test('a filler lot leads to its welds and back, and takes its certificate while it is edited', async () => {
  // Weld 2 names L1 before that lot is in the register, and weld 3 has no date. Both are meant to
  // stay untouched when a lot is assigned by date further down.
  const welds = [weld('1'), weld('2', { drawing: 'ISO-2', fillerLots: 'L1' }), weld('3', { weldDate: '' })]
  await using app = await openApp({ data: database({ welds }), dialogs: { open: ['cert.pdf'] } })
  const { page } = app
  // The file dialog is answered with cert.pdf, so the file must be in the app's folder before the
  // certificate button is clicked.
  writeFileSync(join(app.folder, 'cert.pdf'), 'certificate')
  await app.act('go', { v: 'consumables' })
  await page.click('.nothing-yet [data-act=lot-new]')
  await page.type('#modal [name=lot]', 'L1')
  // Saves with a lot number alone, to see that the class is asked for and the form stays open.
  await app.act('save-record')
  await page.waitForSelector('.field-error ::-p-text(AWS class are required)')
  await page.type('#modal [name=cls]', 'e7018')
  await app.act('save-record')
  await closed(app)

  await page.click('#fillerLots tbody tr')
  // The certificate number is typed but not saved before the file is attached. It must survive the
  // attaching, which commits the lot while the editor is open.
  await page.type('#modal [name=certNo]', 'C-1')
  await page.click('#modal [data-act=lot-cert]')
  await page.waitForSelector('#modal ::-p-text(Open certificate)')
  await app.act('save-record')
  await closed(app)
  const [lot] = (await app.saved()).consumables
  // The class was typed in small letters and is stored in capitals. The first 12 characters of the
  // file reference are just the folder, "consumables/".
  assert.deepEqual([lot?.cls, lot?.certNo, lot?.certDoc?.slice(0, 12)], ['E7018', 'C-1', 'consumables/'])

  await page.click('#fillerLots tbody tr')
  // From the lot to its welds, then back from the list to the same lot's editor.
  await page.click('#modal [data-act=used-on]')
  await page.waitForSelector('.drawer h2 ::-p-text(Weld 2)')
  await page.click('.drawer [data-act=lot-edit]')
  await page.waitForSelector('#modal h2 ::-p-text(Filler lot L1)')
  await app.act('close-modal')

  await app.act('consumables-tab', { v: 'trace' })
  await page.click('#main [data-act=lot-assign]')
  // Two lots in one entry; the end date is typed to take in the date of weld 1.
  await page.type('#modal [name=lot]', 'L1, L2')
  await page.type('#modal [name=to]', '2026-12-31')
  await app.act('save-fields')
  await closed(app)
  // One weld of three is changed: weld 2 keeps the L1 that it had, and weld 3 without a date gets
  // nothing.
  assert.match((await app.said()) ?? '', /^Lot recorded on 1 weld/)
  assert.deepEqual(
    (await app.saved()).welds.map(({ fillerLots }) => fillerLots),
    ['L1, L2', 'L1', undefined],
  )
})

test('electrodes go to a suspended welder only on purpose, and come back with their hours', async () => {
  // Suspended through the status alone, with a stamp in capitals, while the form below gets it in
  // small letters.
  const welders = [{ ...welder('D101'), status: 'Suspended' }]
  await using app = await openApp({ data: database({ welders }) })
  const { page } = app
  await app.act('go', { v: 'consumables' })
  await app.act('rod-issue')
  await page.type('#modal [name=stamp]', 'd101')
  // The lot isn't in the register, so there is no question about an expiry and the first one is
  // about the welder.
  await page.type('#modal [name=lot]', 'L1')
  await app.act('save-record')
  // No must leave the form open with the reason at the field, so that the second save can ask once
  // more.
  await page.click('.question [value=no]')
  await page.waitForSelector('.field-error ::-p-text(Welder D101 is suspended)')
  await app.act('save-record')
  await page.click('.question [value=yes]')
  await closed(app)
  await app.act('consumables-tab', { v: 'issue' })
  await page.click('#main [data-act=rod-return]')
  // The return is saved as preset, without any typing.
  await app.act('save-fields')
  await closed(app)
  const [issue] = (await app.saved()).rodIssues
  // Issue and return both take today's date, so the two must be equal; the disposition is the
  // preset one.
  assert.deepEqual([issue?.stamp, issue?.disposition, issue?.retDate], ['D101', 'Back to oven', issue?.date])
})

test('an oven that is read in °C is held against limits in °F', async () => {
  await using app = await openApp({ data: database({}) })
  const { page } = app
  await app.act('go', { v: 'consumables' })
  // Opens a form by its button on the screen, fills it in and saves it. Typing adds to what a
  // field already holds, so the helper suits fields that start empty.
  const save = async (button: string, fields: Record<string, string>) => {
    await page.click(`#main [data-act=${button}]`)
    for (const [name, text] of Object.entries(fields)) await page.type(`#modal [name=${name}]`, text)
    await page.click('#modal [data-act=save-record]')
    await closed(app)
  }
  // The limit is typed in °C and must be stored as 248, as 120 × 1.8 + 32 = 248.
  await save('oven-new', { name: 'Ofen 1', minF: '120 °C' })
  await app.act('consumables-tab', { v: 'ovens' })
  // A decimal comma has to be understood too: 130.5 × 1.8 + 32 = 266.9, which is stored rounded as
  // 267.
  await save('oven-log', { tempF: '130,5 °C' })
  const { ovens, ovenLogs } = await app.saved()
  assert.deepEqual([ovens[0]?.minF, ovenLogs[0]?.tempF], ['248', '267'])
})

test('a delivery brings its heats to the welds; a rejected one brings none, and can become an NCR', async () => {
  // The weld already names heat H-1, so the delivery that brings this heat can be followed to a
  // weld.
  await using app = await openApp({ data: database({ welds: [weld('1', { heat1: 'H-1' })] }) })
  const { page } = app
  await app.act('go', { v: 'suppliers' })
  // Doesn't wait for the form to close, because a rejected delivery brings up a question first.
  // Each caller waits for what it expects.
  const receive = async (heats: string, result: string) => {
    await app.act('rcv-new')
    await page.type('#modal [name=heats]', heats)
    await page.type('#modal [name=items]', `Pipe ${heats}`)
    await page.select('#modal [name=result]', result)
    await app.act('save-record')
  }
  // The heat is typed in small letters and must be found as H-1, both in the register and on the
  // weld.
  await receive('h-1', 'Accepted')
  await closed(app)
  assert.match((await app.said()) ?? '', /^1 heat added to the material register/)
  await app.act('suppliers-tab', { v: 'receiving' })
  await page.click('#receiving tbody tr')
  // From the delivery to the welds with its heat, and back to the same delivery.
  await page.click('#modal [data-act=used-on]')
  await page.click('.drawer [data-act=rcv-edit]')
  await page.waitForSelector('#modal h2 ::-p-text(Receiving RI-001)')
  await app.act('close-modal')

  await receive('H-2', 'Rejected')
  // Yes to the question opens the form for an NCR, which is recognised by its field causeCat.
  await page.click('.question [value=yes]')
  await page.waitForSelector('#modal [name=causeCat]')
  // The title must be filled in already, from the result and the items of the delivery.
  assert.equal(
    await page.$eval('#modal [name=title]', field => (field as HTMLInputElement).value),
    'Rejected at receiving: Pipe H-2',
  )
  await app.act('save-record')
  await closed(app)
  const { materials = [], ncrs } = await app.saved()
  // Only the accepted heat is in the register. H-2 is missing there, and its rejection has left
  // exactly one NCR.
  assert.deepEqual([materials.map(({ heat }) => heat), ncrs.length], [['H-1'], 1])
})
