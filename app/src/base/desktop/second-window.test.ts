import assert from 'node:assert/strict'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import test from 'node:test'
import { startHost } from '../../../main.ts'
import { documentStore } from '../kernel/host/keep-document.ts'
import { closeWindows, openWindow } from './app-window.ts'
import { buildPage } from './page-files.ts'
import { servePage } from './page-server.ts'
import { systemDesktop } from './system-desktop.ts'
import type { Channels, Questions } from './testing/second-window.ts'

test('a second window has its own page and host, and closes without the first', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'windows-'))
  const log = () => {}
  const main = await startHost(folder, systemDesktop)
  const second = await servePage<Channels, unknown, Questions>({
    portFile: join(folder, 'second-port'),
    files: buildPage('base/desktop/testing/second-window', ''),
    handlers: { drawing: () => 'ISO-101' },
    documents: documentStore(async () => join(folder, 'documents')),
  })
  const [mainWindow, secondWindow] = await Promise.all([
    openWindow({ server: main, folder, profile: 'browser', log }),
    systemDesktop.openWindow({ server: second, folder, profile: 'second-browser', log }),
  ])
  // On a busy machine everything takes many times as long.
  for (const { page } of [mainWindow, secondWindow]) page.setDefaultTimeout(120_000)
  await mainWindow.page.waitForSelector('#projectSel option')
  await secondWindow.page.waitForSelector('::-p-text(ISO-101: Sheet 1 of 2)')
  await secondWindow.close()
  await secondWindow.closed
  assert.equal(await mainWindow.page.title(), 'Tolvex ZOD')
  await closeWindows()
  assert.equal(mainWindow.page.isClosed(), true)
  for (const server of [main, second]) server.close()
  rmSync(folder, { recursive: true, force: true, maxRetries: 5 })
})
