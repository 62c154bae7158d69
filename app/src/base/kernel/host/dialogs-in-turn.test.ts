/*
 * Tests the rule of one file dialog at a time with a made-up desktop that takes its answers from a
 * queue, and the browser's file chooser with a real page. In the first test the order of calls is
 * the order of the queue: one dialog that stays open until it is resolved, then two that fail and
 * send the file to Downloads.
 */
import assert from 'node:assert/strict'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { test } from 'node:test'
import { chooseInPage } from '../../desktop/choose-in-page.ts'
import type { Desktop } from '../../desktop/desktop.ts'
import { useBrowser } from '../../desktop/testing/shared-browser.ts'
import { dialogsInTurn } from './dialogs-in-turn.ts'
import type { Host } from './host.ts'

const WORKBOOK = { name: 'Excel workbook', extensions: ['xlsx'] }

test('a second click brings no second dialog, and without any the file goes to Downloads', async () => {
  const home = mkdtempSync(join(tmpdir(), 'home-'))
  const { HOME, USERPROFILE } = process.env
  // The home folder is looked up when a dialog fails, from HOME or, on Windows, USERPROFILE. Both
  // lead to the temporary folder, so the user's own Downloads stays untouched.
  Object.assign(process.env, { HOME: home, USERPROFILE: home })
  const told: string[] = []
  const opened: string[] = []
  const first = Promise.withResolvers<string | null>()
  const answers = [
    () => first.promise,
    () => Promise.reject(new Error('No dialog.')),
    () => Promise.reject(new Error('No dialog.')),
  ]
  const { saveFile } = dialogsInTurn(
    { saveFile: () => answers.shift()!(), open: target => void opened.push(target) } as Partial<Desktop> as Desktop,
    {
      window: { notify: (_notice, sentence) => void told.push(sentence as string) } as Host['window'],
      working: (_what, work) => work,
    },
  )
  const save = () => saveFile({ title: 'Export report', name: 'log.xlsx', type: WORKBOOK })
  const one = save()
  // Answered at once while the first dialog is pending, and without taking an entry from
  // `answers`.
  assert.equal(await save(), null)
  first.resolve('/chosen.xlsx')
  assert.equal(await one, '/chosen.xlsx')

  const downloads = join(home, 'Downloads')
  assert.equal(await save(), join(downloads, 'log.xlsx'))
  // Choosing a place only returns a path. The file has to exist before the next choice moves on to
  // "log (2).xlsx".
  writeFileSync(join(downloads, 'log.xlsx'), '')
  assert.equal(await save(), join(downloads, 'log (2).xlsx'))
  assert.equal(told[1], 'No dialog. log (2).xlsx goes to your Downloads folder.')
  assert.deepEqual(opened, [downloads, downloads])
  Object.assign(process.env, { HOME, USERPROFILE })
  rmSync(home, { recursive: true })
})

test("the browser's own dialog answers the paths of files", async () => {
  const { browser, leave } = await useBrowser()
  const page = await browser.newPage()
  const file = join(import.meta.dirname, 'desktop.ts')
  for (const chosen of [[file, import.meta.filename], []]) {
    // Waiting for the chooser has to begin before the click that opens it, so neither promise is
    // awaited here.
    const [chooser, answer] = [page.waitForFileChooser(), chooseInPage(page, WORKBOOK, true)]
    if (chosen.length) await (await chooser).accept(chosen)
    else await (await chooser).cancel()
    assert.deepEqual(await answer, chosen)
  }
  await page.close()
  await leave()
})
