/*
 * Runs eight lanes side by side, each in a folder of its own, where a saving program is killed
 * after a random delay and the files it leaves are read back. The last number the program reported
 * is held against the one in the data file. The folder is deleted only after all lanes have
 * passed.
 */
import assert from 'node:assert/strict'
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import test from 'node:test'
import { kills, plainScript, runUntilKilled } from './testing/kill.ts'

const SIDE_BY_SIDE = 8
const KILLS_EACH = 25

test('killed at any moment of a save, the host leaves the last state or the one before, whole', async () => {
  const place = mkdtempSync(join(tmpdir(), 'crash-'))
  const saver = await plainScript(join(import.meta.dirname, 'testing/save-forever.ts'), place)

  const lanes = Array.from({ length: SIDE_BY_SIDE }, async (_, lane) => {
    const folder = join(place, String(lane))
    const read = (ending: string) => JSON.parse(readFileSync(join(folder, `qc-data.json${ending}`), 'utf8'))
    await kills(KILLS_EACH, async () => {
      const reported = await runUntilKilled([saver, folder], Math.random() * 10)
      const safe = Number(reported.at(-1))
      const { saved, welds } = read('')
      // The save that was under way may have come through, though nobody heard of it.
      assert.ok(saved === safe || saved === safe + 1, `${safe} was safe, found ${saved}`)
      assert.equal(welds.length, 200)
      // The copy is replaced just before the new file moves in. A kill between the two steps
      // leaves the same state in both files, otherwise the copy is one behind.
      if (saved > 1) assert.ok([saved - 1, saved].includes(read('.bak').saved))
    })
  })
  await Promise.all(lanes)
  rmSync(place, { recursive: true })
})
