/*
 * Runs the drawing register in the real app: pages are opened, dialogs answered and files chosen,
 * and then the screen and the saved data are compared with what is expected. The cases follow a
 * drawing from its first appearance in the weld log or on an uploaded isometric through later
 * revisions, corrections and undo. The last two open two members' windows on the same data, to
 * show what one sees when the other changes it. Steps wait for the page to show a result before
 * going on, since changes arrive with a delay.
 */
import assert from 'node:assert/strict'
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { openApp } from '../../../base/desktop/testing/open-app.ts'
import { printed } from '../../intake/testing/papers.ts'
import { twoMembers } from '../../sharing/testing/two-members.ts'
import { database, weld } from '../../welding/testing/records.ts'

// Welds 1 and 2 name the same drawing in two spellings, so three welds yield two drawings. Weld 2
// has no revision and is never old, which is why one weld is acknowledged at the end.
test('drawings come from the weld log, and a new revision asks for its welds to be checked', async () => {
  const welds = [
    weld('1', { drawing: 'ISO_1', isoRev: '1' }),
    weld('2', { drawing: 'iso-1' }),
    weld('3', { drawing: 'ISO-7' }),
  ]
  await using app = await openApp({ data: database({ welds }), dialogs: { open: ['rev 2.pdf'] } })
  const { page } = app
  // Written after the start, because the folder is known once the app is open; the open dialog was
  // told the name beforehand.
  writeFileSync(join(app.folder, 'rev 2.pdf'), 'rev 2')
  await app.act('go', { v: 'drawings' })
  await page.click('#main ::-p-text(Add 2 drawings from the weld log)')
  await page.waitForSelector('#drawings-register')
  const { drawings } = await app.saved()
  const id = drawings[0]!.id
  assert.deepEqual(
    drawings.map(({ number, rev }) => `${number} ${rev}`),
    ['ISO_1 1', 'ISO-7 '],
  )

  // The next revision is already filled in as 2, so the test types the note and nothing else.
  await app.act('dwg-rev', { id })
  await page.type('#modal [name=note]', 'Support moved')
  await page.click('#modal ::-p-text(Issue revision)')
  // Agrees to attach the file, which takes 'rev 2.pdf' from the prepared dialog.
  await page.click('.question [value=yes]')
  await page.waitForSelector('#drawings-register [data-act=open-doc]')
  await page.click('#drawings-register ::-p-text(Checked against rev 2)')
  await page.click('.question [value=yes]')
  // The button goes once no weld on the drawing is old.
  await page.waitForFunction(() => !document.querySelector('[data-act=dwg-ack]'))
  assert.match((await app.said()) ?? '', /^1 weld now on rev 2/)
  const after = await app.saved()
  const [{ rev, docName, lastChange, history } = drawings[0]!] = after.drawings
  assert.deepEqual([rev, docName, lastChange, history.length], ['2', 'rev 2.pdf', 'Support moved', 1])
  assert.match(after.welds[0]?.isoRevChecked ?? '', /^1→2 \d{4}-/)
})

test('welds that a log puts on an older revision need no check once that is known as the as-built', async () => {
  // The weld stands on 1 while its log names 2. The register is raised to 2, and the check button
  // appears for the weld.
  const welds = [weld('1', { isoRev: '1', isoRevInLog: '2' })]
  const drawing = { id: 'd', projectId: 'p', number: 'ISO-1', rev: '1', status: 'IFC', history: [] }
  await using app = await openApp({ data: { ...database({ welds }), drawings: [drawing] } as never })
  const { page } = app
  await app.act('go', { v: 'drawings' })
  await page.waitForSelector('[data-act=dwg-ack]')
  await app.act('drawings-edit', { id: 'd' })
  // As an as-built, revision 2 asks for no check of the weld made to 1, so the button has to
  // vanish without an acknowledgement.
  await page.select('#modal [name=status]', 'As-built')
  await page.click('[data-act=save-record]')
  await page.click('.question [value=yes]')
  await page.waitForFunction(() => !document.querySelector('[data-act=dwg-ack]'))
  assert.equal((await app.saved()).drawings[0]!.status, 'As-built')
})

test('a later isometric raises the register, and a revision that is taken back stays so', async () => {
  const drawing = { id: 'd', projectId: 'p', number: 'ISO-1', rev: '1', status: 'IFC', history: [] }
  // Revision 8 on the weld raises the drawing from 1 as soon as the register is worked out.
  const data = { ...database({ welds: [weld('1', { isoRev: '8' })] }), drawings: [drawing] } as never
  await using app = await openApp({ data })
  const { page } = app
  await app.act('go', { v: 'drawings' })
  const shown = async () => (await app.texts('#drawings-register tbody td:nth-child(3)'))[0]
  await page.waitForSelector('#drawings-register td ::-p-text(8)')
  await app.act('drawings-edit', { id: 'd' })
  // Selects the old text so that typing replaces it; otherwise 3 would be added to the 8.
  await page.$eval('#modal [name=rev]', field => (field as HTMLInputElement).select())
  await page.type('#modal [name=rev]', '3')
  await app.act('save-record')
  await page.waitForFunction(() => !document.querySelector('#modal[open]'))
  // Leaving and coming back gives the weld, which still names 8, another chance to raise the
  // drawing.
  await app.act('go', { v: 'dashboard' })
  await app.act('go', { v: 'drawings' })
  assert.equal(await shown(), '3')
  // One entry, from the step 1 to 8. The correction to 3 adds none, since 8 was a misreading and
  // not a revision that was replaced.
  assert.equal((await app.saved()).drawings[0]?.history.length, 1)
})

test('an isometric that is uploaded adds its drawing, and a later one raises it, also without a new weld', async () => {
  const sheet = (number: string, rev: string) =>
    printed(`<p>ISOMETRIC DRAWING</p><p>Drawing No: ${number}</p><p>Rev: ${rev}</p><p>W1 W2</p>`)
  await using app = await openApp({ data: database({}), dialogs: { open: ['iso.pdf', 'other.pdf'] } })
  const offered: string[] = []
  // Each round writes two sheets of one drawing. The first brings revisions 1 and 0, the second
  // brings 2 on both under another spelling of the number.
  for (const [number, ...revisions] of [
    ['ISO-1001', '1', '0'],
    ['iso_1001', '2', '2'],
  ] as const) {
    // The position picks the file name, so the second round overwrites the files of the first and
    // the dialog can offer the same two names again.
    for (const [at, rev] of revisions.entries())
      writeFileSync(join(app.folder, app.dialogs.open[at]!), await sheet(number, rev))
    await app.act('iso-upload')
    await app.page.waitForSelector('#review')
    offered.push(...(await app.texts('dialog .main-action')), ...(await app.texts('.review-head .good')))
    await app.act('review-save')
    await app.page.waitForFunction(() => !document.querySelector('#modal[open]'))
  }
  // The first round offers two welds. The second finds W1 and W2 already there, so the action
  // changes to recording the revision, and each of the two files reports the step from 1 to 2.
  assert.deepEqual(offered, ['Add 2 welds', '2 new welds', 'Record revision 2', 'Revision 1 → 2', 'Revision 1 → 2'])
  const { drawings, welds } = await app.saved()
  // Still one drawing under its first spelling. Revision 0 left no trace in the history, being
  // earlier than 1.
  assert.deepEqual(
    drawings.map(({ number, rev, history }) => [number, rev, history.map(({ rev }) => rev)]),
    [['ISO-1001', '2', ['1']]],
  )
  // The welds stay on 1 although the drawing moved to 2: raising a drawing does not claim that its
  // welds were checked.
  assert.deepEqual(
    welds.map(({ weldNo, isoRev }) => [weldNo, isoRev]),
    [
      ['W1', '1'],
      ['W2', '1'],
    ],
  )
  // Undo takes back the raise together with the rest of the second upload.
  await app.act('undo')
  assert.equal((await app.saved()).drawings[0]?.rev, '1')
})

// Bob moves a weld at revision 2 onto ISO-1, which stands at 1. His window saves the weld alone,
// and Ann's window then raises the drawing to 2.
test('who may not write the register changes welds without raising it; the QC manager’s window does', async () => {
  const drawing = { id: 'd', projectId: 'p', number: 'ISO-1', rev: '1', status: 'IFC', history: [] }
  const data = { ...database({ welds: [weld('1', { drawing: 'ISO-9', isoRev: '2' })] }), drawings: [drawing] }
  await twoMembers(data as never, async (ann, bob) => {
    await ann.act('go', { v: 'sharing' })
    const role = await ann.page.waitForSelector('[data-input=member-role][aria-label="Role of Bob"]')
    await role!.select('nde')
    // Waits until the new role has reached Bob's window, or he would save with his former rights.
    await bob.page.waitForFunction(() => !document.querySelector('[data-act=go][data-v=production]'))
    await bob.act('open-weld', { id: '1' })
    await bob.page.click('#weldForm summary')
    await bob.page.$eval('#weldForm [name=drawing]', field => (field as HTMLInputElement).select())
    await bob.page.type('#weldForm [name=drawing]', 'ISO-1')
    await bob.act('save-weld')
    await ann.act('go', { v: 'drawings' })
    await ann.page.waitForSelector('#drawings-register td:nth-child(3) ::-p-text(2)')
    // Bob's save must not have tried to write the register, which would show up as a failure.
    assert.deepEqual(await bob.texts('#failures p'), [])
    assert.deepEqual(await ann.texts('#drawings-register tbody td:nth-child(9)'), ['1'])
  })
})

// Covers the isThere check of the revision dialog: Ann has typed a note when Bob deletes the
// drawing.
test('a revision that is being issued ends when a colleague deletes the drawing, and says so', async () => {
  const drawing = { id: 'd', projectId: 'p', number: 'ISO-1', rev: '1', status: 'IFC', history: [] }
  await twoMembers({ ...database({}), drawings: [drawing] } as never, async (ann, bob) => {
    await ann.act('go', { v: 'drawings' })
    await ann.act('dwg-rev', { id: 'd' })
    await ann.page.type('#modal [name=note]', 'Support moved')
    await bob.act('go', { v: 'drawings' })
    await bob.act('drawings-edit', { id: 'd' })
    await bob.act('delete-record')
    // The dialog closes by itself; Ann presses nothing.
    await ann.page.waitForFunction(() => !document.querySelector('#modal[open]'))
    // The message repeats what she had typed, so the note is not lost with the dialog.
    assert.match((await ann.said()) ?? '', /deleted the record that you had open\. You had typed: Support moved/)
  })
})
