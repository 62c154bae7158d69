/*
 * Tries the holding of a folder with real locks and connections, in a new temporary folder for
 * each case. Several calls in one process can stand for several copies of the app, because each
 * opens a lock of its own. Only the kill needs a second process, since what counts there is that
 * its end alone gives the lock back.
 */
import assert from 'node:assert/strict'
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync } from 'node:fs'
import { connect } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import test from 'node:test'
import { holdFolder, leaveFolders, meetingPoint } from './one-instance.ts'

const newFolder = () => mkdtempSync(join(tmpdir(), 'one-'))

test('of many starts at once one holds the folder, and each other brings it to the front', async () => {
  const folder = newFolder()
  let brought = 0
  const starts = await Promise.all(Array.from({ length: 10 }, () => holdFolder(folder, () => brought++)))
  assert.equal(starts.filter(Boolean).length, 1)
  assert.equal(brought, 9)
  assert.equal(await holdFolder(newFolder(), () => {}), true)
})

test('a copy that was killed, or is about to end, holds nothing', async () => {
  const folder = newFolder()
  // The interval keeps the other process alive: its listening server is unref'd and would not.
  const script = `import(${JSON.stringify(import.meta.resolve('./one-instance.ts'))})
    .then(({ holdFolder }) => holdFolder(process.argv[1], () => {})).then(held => { console.log(held); setInterval(() => {}, 1000) })`
  const other = spawn(process.execPath, ['-e', script, folder], { stdio: ['ignore', 'pipe', 'inherit'] })
  assert.equal(String((await once(other.stdout, 'data'))[0]), 'true\n')
  assert.equal(await holdFolder(folder, () => {}), false)
  other.kill('SIGKILL')
  await once(other, 'close')
  assert.equal(await holdFolder(folder, () => {}), true)
  // Gives up the lock taken just above, which would otherwise make the last call answer false.
  leaveFolders()
  assert.equal(await holdFolder(folder, () => {}), true)
})

test('a stranger who calls at the meeting point can do nothing but bring the window to the front', async () => {
  const folder = newFolder()
  let brought = 0
  await holdFolder(folder, () => brought++)
  for (const words of ['quit', 'front and more', '\0'.repeat(100_000)])
    await new Promise(resolve => {
      const call = connect(meetingPoint(folder), () => call.end(words))
      call
        .on('close', resolve)
        .on('error', () => {})
        .resume()
    })
  // Counted before the next call, which sends the real word and so raises the number to 1.
  assert.equal(brought, 0)
  assert.equal(await holdFolder(folder, () => {}), false)
})
