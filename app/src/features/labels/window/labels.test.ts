/*
 * Opens the app with 31 welds of one spool, then reads the QR codes back from the screen and from
 * the saved PDF. That is one weld more than a sheet holds, so the second page is covered as well.
 * Texts are compared in full and places in inches.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openApp } from '../../../base/desktop/testing/open-app.ts'
import { type Area, codeOnScreen, codesInPdf } from '../../../base/desktop/testing/qr-codes.ts'
import { database, welds } from '../../welding/testing/records.ts'

const link = (what: string) => `https://field.tolvex.example/#${what}`

/** Of Avery 5160. */
const LABELS = Array.from(
  { length: 30 },
  (_, at): Area => [0.1875 + 2.75 * (at % 3), 0.5 + Math.floor(at / 3), 2.625, 1],
)

test('labels lie in their places on the sheet, and what they say is read back', async () => {
  const data = database({ welds: welds(31, { drawing: 'P-12 A/B', spool: 'SP-1' }) })
  await using app = await openApp({ data, dialogs: { save: 'labels.pdf' }, dark: true })
  await app.act('go', { v: 'labels' })
  // The last card is weld 31, as the screen shows up to 60.
  assert.equal((await codeOnScreen(app, '.labels > :last-child'))?.text, link('w=P-12%20A%2FB~31'))
  await app.act('labels-pdf')
  await app.hears('Label sheet saved')
  const [first = [], second = []] = await codesInPdf(app, 'labels.pdf', LABELS)
  assert.deepEqual([first.length, second.length], [30, 1])
  assert.deepEqual(
    first.map(({ text }) => text),
    Array.from({ length: 30 }, (_, at) => link(`w=P-12%20A%2FB~${at + 1}`)),
  )
  for (const [at, { x, y, width }] of first.entries()) {
    const [left, top] = LABELS[at]!
    // The code starts after the label's side padding of .1 in and is centred in its height: (1 −
    // .85) / 2 = .075 in.
    const place = [left + 0.1, top + 0.075, 0.85]
    for (const [which, inches] of [x, y, width].entries()) assert.ok(Math.abs(inches - place[which]!) < 0.02)
  }

  await app.act('label-kind', { v: 'spools' })
  // All 31 welds name SP-1, so they share one spool tag.
  assert.equal((await codeOnScreen(app, '.labels'))?.text, link('sp=P-12%20A%2FB~SP-1'))
})
