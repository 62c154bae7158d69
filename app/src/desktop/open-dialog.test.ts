/*
 * Answers the browser's real file dialog twice, once with files and once by cancelling, and
 * compares what chooseFiles returns.
 */
import assert from 'node:assert/strict'
import { mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import test from 'node:test'
import { chooseFiles } from './open-dialog.ts'
import { useBrowser } from './testing/shared-browser.ts'

const TYPE = { name: 'QC backup', extensions: ['json'] }

test('the host learns the full paths of the files that the user chose, and of a cancelled dialog', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'open-'))
  // The second name has a space and a letter beyond ASCII, which the path must keep.
  const files = ['a.json', 'Ü b.json'].map(name => join(folder, name))
  for (const file of files) writeFileSync(file, '{}')
  const { browser, leave } = await useBrowser()
  const page = await browser.newPage()

  // Both start before either is awaited: chooseFiles ends only once the dialog is answered, so
  // awaiting it first would hang.
  const [dialog, chosen] = [page.waitForFileChooser(), chooseFiles(page, { type: TYPE, several: true })]
  await (await dialog).accept(files)
  assert.deepEqual(await chosen, files)

  const [next, none] = [page.waitForFileChooser(), chooseFiles(page, { type: TYPE })]
  await (await next).cancel()
  assert.deepEqual(await none, [])
  await page.close()
  await leave()
})
