/*
 * Starts a saving process, kills it at a random moment and reads what it left on the disk, again
 * and again. The lanes run at once, each in a folder of its own; within a lane every start meets
 * the files that the last kill left. The last number the process reported is then held against the
 * data file and its copy.
 */
import assert from 'node:assert/strict'
import { spawn } from 'node:child_process'
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import test from 'node:test'
import { buildSync } from 'esbuild'

const SIDE_BY_SIDE = 8
const KILLS_EACH = 25

test('killed at any moment of a save, the host leaves the last state or the one before, whole', async () => {
  const place = mkdtempSync(join(tmpdir(), 'crash-'))
  // As plain JavaScript it starts in half the time.
  const saver = join(place, 'save-forever.mjs')
  const source = join(import.meta.dirname, 'testing/save-forever.ts')
  buildSync({ entryPoints: [source], outfile: saver, bundle: true, platform: 'node', format: 'esm' })

  const lanes = Array.from({ length: SIDE_BY_SIDE }, async (_, lane) => {
    const folder = join(place, String(lane))
    const read = (ending: string) => JSON.parse(readFileSync(join(folder, `qc-data.json${ending}`), 'utf8'))
    for (let kill = 0; kill < KILLS_EACH; kill++) {
      const safe = await saveUntilKilled(saver, folder)
      const { saved, welds } = read('')
      // The save that was under way may have come through, though nobody heard of it.
      assert.ok(saved === safe || saved === safe + 1, `${safe} was safe, found ${saved}`)
      assert.equal(welds.length, 200)
      // A save renews the copy before the file. With 7 in the file, the copy holds 6, or already 7
      // when the kill fell between the two steps.
      if (saved > 1) assert.ok([saved - 1, saved].includes(read('.bak').saved))
    }
  })
  await Promise.all(lanes)
  rmSync(place, { recursive: true })
})

/** Answers the number of the last state that was reported as saved. */
function saveUntilKilled(saver: string, folder: string): Promise<number> {
  return new Promise(resolve => {
    const host = spawn(process.execPath, [saver, folder], { stdio: ['ignore', 'pipe', 'inherit'] })
    let reported = ''
    // The countdown starts with the first output, so the time to start up does not use up the ten
    // milliseconds.
    host.stdout.on('data', text => {
      if (!reported) setTimeout(() => host.kill('SIGKILL'), Math.random() * 10)
      reported += text
    })
    // Unlike "exit", "close" waits until the output has been read to its end, so the last report
    // is not missed.
    host.on('close', () => resolve(Number(reported.trim().split(' ').at(-1))))
  })
}
