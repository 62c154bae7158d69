/*
 * Drives two windows of the app, Ann's and Bob's, that share one team folder, and checks what each
 * shows after the other has changed something. Each test hands starting data and a callback to
 * twoMembers; the callback triggers actions with act and then waits for the page. Changes travel
 * through the folder and arrive at no fixed moment, so the waits are assertions as well: what
 * never appears ends in a timeout. Where both must work without news of each other, the folder is
 * renamed and later given its name back. Ann starts as QC manager and Bob as Inspector, which the
 * tests about rights rely on.
 */
import assert from 'node:assert/strict'
import { renameSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import type { TestApp } from '../../../base/desktop/testing/open-app.ts'
import type { Database } from '../../../base/kernel/common/records.ts'
import { addSigner } from '../../quality/testing/signer.ts'
import { database, weld } from '../../welding/testing/records.ts'
import { twoMembers } from '../testing/two-members.ts'

/**
 * The row counts below start from these two welds: 1 after a deletion, 3 after an addition.
 * Several tests share the object, so a test that needs other data builds its own and leaves this
 * one unchanged.
 */
const WELDS = database({ welds: [weld('1'), weld('2')] })

const open = async (app: TestApp, id: string): Promise<void> => {
  await app.act('go', { v: 'welds' })
  await app.act('open-weld', { id })
  // Fields in a closed section are not displayed, and so could be neither focused nor filled.
  // Every section is opened here, whichever field the caller wants.
  await app.page.$$eval('#weldForm details', sections => {
    for (const section of sections) section.open = true
  })
}

/**
 * Polls in the page until the field holds exactly this value; a form that is not drawn yet counts
 * as not there yet. The function runs in the browser and cannot see variables of the test, so name
 * and value are passed as arguments.
 */
const shows = (app: TestApp, name: string, value: string) =>
  app.page.waitForFunction(
    (field, wanted) => document.querySelector<HTMLInputElement>(`#weldForm [name=${field}]`)?.value === wanted,
    {},
    name,
    value,
  )

/**
 * Tells only that no save is running. It has to follow the action that starts one, as an idle
 * window meets it at once.
 */
const isSaved = ({ page }: TestApp) => page.waitForSelector('#saveState:not(.busy)')

/** Ann enters one report for weld 1, and Bob another one. His save comes later, and counts. */
async function reportBoth(ann: TestApp, bob: TestApp): Promise<void> {
  // One after the other, not at the same time: the tests expect PT-8 to count as the later value
  // and PT-7 as the one it replaced.
  for (const [member, report] of [
    [ann, 'PT-7'],
    [bob, 'PT-8'],
  ] as const) {
    await open(member, '1')
    await member.page.locator('#weldForm [name=ndeReport]').fill(report)
    await member.act('save-weld')
    // Without this wait Bob could save before Ann's report is stored, and the order of the two
    // would be left to chance.
    await isSaved(member)
  }
}

test('two members edit one weld at once, and nothing of either is lost', async () => {
  await twoMembers(WELDS, async (ann, bob) => {
    await open(ann, '1')
    await open(bob, '1')
    // Stays unsaved on purpose: Bob's save has to reach Ann while her text exists only in the
    // form.
    await ann.page.type('#weldForm [name=notes]', 'Ann is typing')
    await bob.page.type('#weldForm [name=material]', 'A106 Gr B')
    await bob.act('save-weld')
    await shows(ann, 'material', 'A106 Gr B')
    // Material has arrived by now, so the form has been through the refresh, and this tells
    // whether the typed notes survived it.
    await shows(ann, 'notes', 'Ann is typing')
    await ann.act('save-weld')
    await shows(bob, 'notes', 'Ann is typing')

    // Each knows what the other has set.
    for (const [member, other, result] of [
      [bob, ann, 'Reject'],
      [ann, bob, 'Accept'],
      [bob, ann, 'Reject'],
    ] as const) {
      // Every round picks a value other than the present one, so there is a real change to send.
      // As the former round has reached both windows, nobody overwrites a value unknowingly.
      await member.page.select('#weldForm [name=visual]', result)
      await member.act('save-weld')
      await shows(other, 'visual', result)
    }
    await ann.act('go', { v: 'sharing' })
    // Waits for the page first: the check that a heading is absent would also pass on a screen
    // that is not drawn yet.
    await ann.page.waitForSelector('#main ::-p-text(Recent changes)')
    assert.doesNotMatch((await ann.texts('#main h2')).join(), /Set by two/)

    // Undo takes back the own deletion, and leaves what a colleague did meanwhile.
    await open(bob, '2')
    // Not saved either. When Ann deletes the weld, the form loses its record, and the failure
    // message is where Bob finds his words again.
    await bob.page.type('#weldForm [name=notes]', 'Undercut, 3 mm')
    await open(ann, '2')
    await ann.act('del-weld')
    await bob.page.waitForSelector('#failures ::-p-text(You had typed: Undercut, 3 mm)')
    await bob.page.waitForFunction(() => document.querySelectorAll('#weldTable tbody tr').length === 1)
    await bob.act('add-weld')
    await bob.act('save-weld')
    // Bob's new weld must be in Ann's data before she presses Undo; otherwise the test would not
    // show that Undo leaves it alone. The count goes 2, 1, 2, and then 3 with the weld that
    // returns.
    await ann.page.waitForFunction(() => document.querySelectorAll('#weldTable tbody tr').length === 2)
    await ann.act('undo')
    await bob.page.waitForFunction(() => document.querySelectorAll('#weldTable tbody tr').length === 3)
    // Compared in sorted order, as the question is whether both have the same welds, not how each
    // window arranges them.
    assert.deepEqual(
      (await ann.texts('#weldTable tbody b')).toSorted(),
      (await bob.texts('#weldTable tbody b')).toSorted(),
    )
  })
})

test('a change that a role may not make goes back, with a sentence', async () => {
  await twoMembers(WELDS, async (ann, bob) => {
    await bob.act('go', { v: 'settings' })
    // In one go: letter by letter, the first ones may be refused before the last are typed.
    await bob.page.focus('[data-proj=client]')
    await bob.page.keyboard.sendCharacter('Mine')
    await bob.page.waitForSelector('#failures ::-p-text(As Inspector you can’t change Projects & project rules)')
    // A refused save loads the team's data again and draws them before it shows the sentence, so
    // the field can be read without another wait.
    assert.equal(await bob.page.$eval('[data-proj=client]', field => (field as HTMLInputElement).value), '')
    await ann.act('go', { v: 'sharing' })
    // Until Bob is listed, the last row could be Ann's own, and the next line would change her
    // role.
    await ann.page.waitForSelector('#main td ::-p-text(Bob)')
    await ann.page.select('#main tr:last-child [data-input=member-role]', 'viewer')
    // Bob's role comes from the shared member list. Deleting before the news arrives would still
    // be judged by his rights as Inspector.
    await bob.page.waitForSelector('#saveState ::-p-text(Viewer)')
    await open(bob, '1')
    await bob.act('del-weld')
    await bob.page.waitForSelector('#failures ::-p-text(You can view this team’s data but not change it)')
    // The deletion had already taken the row away in his window; the reload after the refusal
    // brings it back, so there are 2 again.
    assert.equal((await bob.texts('#weldTable tbody tr')).length, 2)
    assert.deepEqual(await bob.texts('#toast'), [''], 'nothing is called deleted')
    await open(ann, '1')
    await ann.page.type('#weldForm [name=notes]', 'Logged')
    // Makes an audit entry that the backup written next does not contain. Finding it after the
    // restore shows that the present trail was kept.
    await ann.act('save-weld')
    writeFileSync(join(ann.folder, 'before-sharing.json'), JSON.stringify(WELDS))
    ann.dialogs.open = ['before-sharing.json']
    await ann.act('restore')
    await ann.page.locator('.question [value=yes]').click()
    await ann.hears('Backup restored')
    await ann.act('go', { v: 'audit' })
    assert.match((await ann.texts('.trail tbody tr')).join(' '), /Logged/, 'the trail goes on')
    await ann.act('go', { v: 'sharing' })
    // Members are taken from the present data when a backup is restored in a team, as the audit
    // log is. The file itself knows neither Ann nor Bob.
    assert.deepEqual(await ann.texts('#main td:first-child b'), ['Ann', 'Bob'], 'a backup brings no other team')
  })
})

test('of two who change one record at once, each stands in the audit trail with their own change', async () => {
  await twoMembers(WELDS, async (ann, bob) => {
    await ann.act('go', { v: 'sharing' })
    await ann.page.waitForSelector('#main td ::-p-text(Bob)')
    // As Inspector, Bob would be refused any change to the project settings, as the test before
    // this one shows.
    await ann.page.select('#main tr:last-child [data-input=member-role]', 'manager')
    await bob.page.waitForSelector('#saveState ::-p-text(QC manager)')
    await ann.act('go', { v: 'settings' })
    await bob.act('go', { v: 'settings' })
    // Client and site belong to the same project, so both change one record, though not the same
    // field.
    await ann.page.type('[data-proj=client]', 'Harbour')
    await bob.page.type('[data-proj=site]', 'Quay')
    await bob.act('go', { v: 'welds' })
    await ann.page.waitForFunction(() => document.querySelector<HTMLInputElement>('[data-proj=site]')?.value === 'Quay')
    await ann.act('go', { v: 'audit' })
    // Bob's entry may follow his change.
    await ann.page.waitForSelector('.trail tbody tr ::-p-text(Site:)')
    const lines = await ann.texts('.trail tbody tr')
    // Two lines where Ann's change reaches Bob while he types.
    const whose = lines.filter(line => line.includes('Site:')).map(line => /Ann|Bob/.exec(line)?.[0])
    // Repeated names fall together: two lines by Bob give one name. A line for the site under
    // Ann's name would add a second and fail.
    assert.deepEqual([...new Set(whose)], ['Bob'])

    // Who steps down may do so as the manager they were.
    await ann.act('go', { v: 'sharing' })
    // Rights are judged by the member list as it was before the change. Judged by her new role,
    // Ann could not save the step down.
    await ann.page.select('#main tr:first-child [data-input=member-role]', 'inspector')
    await ann.page.waitForSelector('#saveState ::-p-text(Inspector · saved)')
    await bob.act('go', { v: 'sharing' })
    // Two managers become one in Bob's list, which shows that the change was accepted and reached
    // the team.
    await bob.page.waitForFunction(() => document.querySelectorAll('#main option[value=manager]:checked').length === 1)
  })
})

test('of two who deleted one weld and both press Undo, the second leaves what was typed since', async () => {
  const welds = [weld('1', { notes: 'Root' }), weld('2')]
  await twoMembers(database({ welds }), async (ann, bob) => {
    const dir = join(ann.dialogs.folder!, 'Tolvex Team Data')
    const rows = ({ page }: TestApp, count: number) =>
      page.waitForFunction(wanted => document.querySelectorAll('#weldTable tbody tr').length === wanted, {}, count)
    // With the folder away neither hears of the other's deletion, so both delete weld 1 and both
    // have something to undo.
    renameSync(dir, `${dir}-away`)
    for (const member of [ann, bob]) {
      await open(member, '1')
      await member.act('del-weld')
      await rows(member, 1)
      // A deletion that is saved after Ann's Undo would count as the later change.
      await isSaved(member)
    }
    renameSync(`${dir}-away`, dir)
    await ann.act('undo')
    // Two rows again: Ann's Undo has reached Bob, though his own is still to come.
    await rows(bob, 2)
    await open(ann, '1')
    await ann.page.focus('#weldForm [name=notes]')
    // The cursor goes behind the present text, so that “Root” becomes “Root repaired”.
    await ann.page.keyboard.press('End')
    await ann.page.keyboard.type(' repaired')
    await ann.act('save-weld')
    await open(bob, '1')
    // Bob must have the newer notes before he presses Undo. What he deleted still said “Root”, and
    // putting that back would lose the repair.
    await shows(bob, 'notes', 'Root repaired')
    await bob.act('undo')
    // Opening another weld and coming back draws the form afresh, so the check reads the record
    // and not what the form showed before Undo.
    await open(bob, '2')
    await open(bob, '1')
    await shows(bob, 'notes', 'Root repaired')
  })
})

test('who worked offline learns of a weld that was deleted meanwhile, and of numbers that were given twice', async () => {
  // Two records with one number but different origins, ours and the client's. They are the
  // counterexample for the warning about duplicate numbers at the end.
  const rfi = { projectId: 'p', ref: 'RFI-014', type: 'RFI', status: 'Open' }
  const client = [
    { ...rfi, id: 'ours', origin: 'Us' },
    { ...rfi, id: 'theirs', origin: 'Client' },
  ]
  await twoMembers({ ...WELDS, client } as Partial<Database>, async (ann, bob) => {
    const dir = join(ann.dialogs.folder!, 'Tolvex Team Data')
    renameSync(dir, `${dir}-away`)
    // Each computer gives the next number from the data it has. Apart from each other, both arrive
    // at NCR-001 and PL-001.
    for (const { act, page } of [ann, bob])
      for (const [add, field] of [
        ['ncr-new', 'title'],
        ['punch-edit', 'description'],
      ] as const) {
        await act(add)
        await page.locator(`#recordForm [name=${field}]`).fill('Crack')
        await act('save-record')
        // The dialog must be gone before the next record is begun, or the following steps could
        // meet the old form.
        await page.waitForFunction(() => !document.querySelector('#modal[open]'))
      }
    // Bob changes weld 2 before Ann deletes it, and she cannot know. Her deletion is later and
    // counts, but both must be told what it swept away.
    await open(bob, '2')
    await bob.page.select('#weldForm [name=visual]', 'Reject')
    await bob.act('save-weld')
    await reportBoth(ann, bob)
    await open(ann, '2')
    await ann.act('del-weld')
    renameSync(`${dir}-away`, dir)
    const replaced = 'Bob has set “PT-8”, and did not know that Ann had set “PT-7”'
    for (const { page } of [ann, bob]) await page.waitForSelector(`#failures ::-p-text(${replaced})`)
    const deleted = 'Ann has deleted Weld 2 · ISO-1, and did not know of a change by Bob: visual.'
    for (const { page } of [ann, bob]) await page.waitForSelector(`#failures ::-p-text(${deleted})`)
    await ann.act('go', { v: 'sharing' })
    // Ann decides for the team: the deleted weld returns, and PT-7 takes the place of PT-8. Bob's
    // window has to follow without any answer from him.
    await ann.page.locator('[data-act=team-bring-back]').click()
    await ann.page.locator('[data-act=team-take-replaced]').click()
    await open(bob, '1')
    await shows(bob, 'ndeReport', 'PT-7')
    await open(ann, '2')
    await shows(ann, 'visual', 'Reject')
    await bob.act('go', { v: 'welds' })
    // The weld was gone from Bob's list as well, so he can open it only once its row is back.
    await bob.page.waitForSelector('#weldTable [data-id="2"]')
    await open(bob, '2')
    await shows(bob, 'visual', 'Reject')
    // Bob's entry came later, of what he did earlier.
    await ann.act('go', { v: 'audit' })
    await ann.page.waitForSelector('.trail tbody tr ::-p-text(Accept → Reject)')
    const trail = await ann.texts('.trail tbody tr')
    const [deletion, rejection] = ['deleted', 'Accept → Reject'].map(words =>
      trail.findIndex(row => row.includes(words)),
    )
    // The smaller index stands higher in the trail. Bob's rejection was made before the deletion,
    // so its row belongs below, although it reached Ann afterwards.
    assert.ok(deletion! < rejection!, trail.join('\n'))
    await bob.act('go', { v: 'flags' })
    await bob.page.waitForSelector(
      '#main ::-p-text(2 NCRs have the number NCR-001: “Crack”, “Crack”. Give each its own)',
    )
    const flags = (await bob.texts('#main')).join()
    assert.match(flags, /2 punch items have the number PL-001/)
    assert.doesNotMatch(flags, /RFI-014/, 'the client counts his own')
  })
})

test('what both of two log offline stands there once: the weld made in place of another, and who has left', async () => {
  // A weld with a rejected test. A weld date and welder entered after 2026-05-02 are saved as a
  // new weld, and the rejected one keeps its record under another name.
  const rejected = { ndeResult: 'Reject', ndeReport: 'RT-1', ndeDate: '2026-05-02' } as const
  const staff = [{ id: 's', name: 'Lee', role: 'QC Inspector', company: '', email: '', phone: '', certs: [] }]
  const team = [{ staffId: 's', role: '', from: '2026-01-05', to: '' }]
  const { projects, ...others } = database({ welds: [weld('1', rejected)] })
  await twoMembers({ ...others, projects: [{ ...projects[0]!, team }], staff }, async (ann, bob) => {
    await ann.act('go', { v: 'sharing' })
    await ann.page.waitForSelector('#main td ::-p-text(Bob)')
    await ann.page.select('#main tr:last-child [data-input=member-role]', 'manager')
    // The role has to arrive before the folder goes away; offline, Bob would remain Inspector and
    // could not edit the project's team.
    await bob.page.waitForSelector('#saveState ::-p-text(QC manager)')
    const dir = join(ann.dialogs.folder!, 'Tolvex Team Data')
    renameSync(dir, `${dir}-away`)
    for (const [app, to] of [
      [ann, '2026-05-29'],
      [bob, '2026-06-05'],
    ] as const) {
      // Both go through the same steps on their own, so the replacement weld and the leaving of
      // one person are each recorded twice, with different end dates.
      await open(app, '1')
      await app.page.locator('#weldForm [name=weldDate]').fill('2026-05-20')
      await app.page.locator('#weldForm [name=welders]').fill('D202')
      await app.act('save-weld')
      await app.hears('Saved as a weld of its own')
      await app.act('go', { v: 'team' })
      await app.page.click('[data-act=team-edit]')
      await app.page.locator('#modal [name=to]').fill(to)
      await app.act('save-fields')
      await app.page.waitForSelector(`#main td ::-p-text(${to})`)
    }
    renameSync(`${dir}-away`, dir)
    // The later change, with all that Bob did before it.
    await ann.page.waitForSelector('#main td ::-p-text(2026-06-05)')
    // One entry for Lee, not one per computer: the end date 2026-05-29 gave way to 2026-06-05.
    assert.equal((await ann.texts('#main [data-act=team-edit]')).length, 1)
    await ann.act('go', { v: 'welds' })
    // Two welds in all, the new one and the rejected one. Had both replacements been kept, there
    // would be more rows.
    assert.deepEqual(await ann.texts('#weldTable tbody b'), ['1', '1 (before 2026-05-20)'])
  })
})

test('of what two did offline, whoever leaves it as it is spares the others the question', async () => {
  await twoMembers(WELDS, async (ann, bob) => {
    const dir = join(ann.dialogs.folder!, 'Tolvex Team Data')
    renameSync(dir, `${dir}-away`)
    await open(bob, '2')
    await bob.page.select('#weldForm [name=visual]', 'Reject')
    await bob.act('save-weld')
    await reportBoth(ann, bob)
    await open(ann, '2')
    await ann.act('del-weld')
    await isSaved(ann)
    for (const { act } of [ann, bob]) await act('go', { v: 'sharing' })
    renameSync(`${dir}-away`, dir)
    const choices = ['[data-act=team-keep-latest]', '[data-act=team-leave-deleted]']
    // Both questions must stand in both windows first. The later wait for them to vanish would
    // otherwise pass before they had ever appeared.
    for (const { page } of [ann, bob]) for (const choice of choices) await page.waitForSelector(choice)
    // The first answer moves the other question from under the mouse.
    for (const choice of choices) await ann.page.$eval(choice, button => (button as HTMLElement).click())
    // Only Ann has answered; the questions have to disappear from Bob's window, too.
    for (const { page } of [ann, bob])
      for (const choice of choices) await page.waitForSelector(choice, { hidden: true })
    await open(ann, '1')
    // Keeping the latest leaves PT-8, and leaving the deletion leaves weld 1 alone in the list.
    await shows(ann, 'ndeReport', 'PT-8')
    assert.deepEqual(await ann.texts('#weldTable tbody b'), ['1'])
  })
})

test('a folder that takes nothing is told of until it does, and the work goes on', async () => {
  await twoMembers(WELDS, async (ann, bob) => {
    const changes = join(ann.dialogs.folder!, 'Tolvex Team Data/changes')
    renameSync(changes, `${changes}-away`)
    // A file now stands where the folder for changes was. The team folder itself can still be
    // reached but takes no changes, which calls for the note on the page and not for the message
    // about an unreachable folder.
    writeFileSync(changes, '')
    await open(ann, '1')
    await ann.page.type('#weldForm [name=notes]', 'undercut')
    await ann.act('save-weld')
    await ann.page.waitForSelector('#main ::-p-text(stay on this computer)')
    // The file must go first, as a folder cannot be renamed onto it.
    rmSync(changes)
    renameSync(`${changes}-away`, changes)
    await open(bob, '1')
    // Ann does nothing more: the change kept on her computer has to reach Bob by itself once the
    // folder takes it.
    await shows(bob, 'notes', 'undercut')
    await ann.page.waitForFunction(() => !document.querySelector('#main .note'))
  })
})

test('whose folder has moved tells where it is, and the QC manager of a lost computer takes his place back', async () => {
  await twoMembers(WELDS, async (ann, bob) => {
    const dir = join(ann.dialogs.folder!, 'Tolvex Team Data')
    // Done while the folder is in its place, so that Bob's computer can learn of the signer whose
    // PIN he enters later.
    await addSigner(ann)
    renameSync(dir, `${dir} 2`)
    for (const { page, act, hears } of [ann, bob]) {
      await act('go', { v: 'sharing' })
      await page.waitForSelector('#main [data-act=team-move]')
      await act('team-move')
      // Sends the old path unchanged first, to see it refused in the dialog. Adding “ 2” at its
      // end then gives the new name.
      await act('save-fields')
      await page.waitForSelector('#modal .field-error ::-p-text(There is no folder)')
      await page.keyboard.press('End')
      await page.keyboard.type(' 2')
      await act('save-fields')
      await hears('Connected to the team folder')
    }
    await bob.page.waitForSelector('#main [data-act=team-former-place]')
    await bob.act('team-former-place')
    await bob.page.type('#modal [name=pin]', '1')
    await bob.act('save-fields')
    await bob.page.waitForSelector('#modal .field-error ::-p-text(Wrong PIN)')
    // Removes the single wrong digit; left there, it would stand in front of the right PIN and
    // make that wrong as well.
    await bob.page.keyboard.press('Backspace')
    await bob.page.keyboard.type('4711')
    await bob.act('save-fields')
    await bob.page.waitForSelector('#saveState ::-p-text(QC manager)')
    await ann.page.waitForSelector('#saveState ::-p-text(Viewer)')
    // The place has changed hands and was not doubled: one member is left, and Ann's window has
    // fallen back to Viewer.
    assert.deepEqual(await bob.texts('#main td:first-child b'), ['Bob'])
  })
})

test('who stops sharing goes on with a copy, but the only QC manager stays with the team', async () => {
  await twoMembers(WELDS, async (ann, bob) => {
    const stop = async (app: TestApp) => {
      await app.act('team-leave')
      await app.page.locator('#modal [data-act=team-leave-go]').click()
    }
    await ann.act('go', { v: 'sharing' })
    await ann.page.waitForSelector('#main td ::-p-text(Bob)')
    await stop(ann)
    // Bob is only Inspector, so the team would have no manager without Ann. She stays connected,
    // which the last check of this test needs.
    await ann.page.waitForSelector('#failures ::-p-text(The team needs at least one QC manager)')
    await bob.act('add-weld')
    await bob.act('save-weld')
    await stop(bob)
    await bob.hears('a copy of the team data is on this computer')
    // Two welds from the start and the one Bob has just added: his copy holds his latest work,
    // too.
    assert.equal((await bob.saved()).welds.length, 3)
    await ann.act('go', { v: 'welds' })
    // Bob's last weld reached the team before he left, and Ann still receives what the team has.
    await ann.page.waitForFunction(() => document.querySelectorAll('#weldTable tbody tr').length === 3)
  })
})
