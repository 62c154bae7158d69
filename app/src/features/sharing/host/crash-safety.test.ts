import assert from 'node:assert/strict'
import { mkdirSync, mkdtempSync, renameSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import test from 'node:test'
import { setTimeout } from 'node:timers/promises'
import { plainScript, runUntilKilled } from '../../../base/kernel/host/testing/kill.ts'
import { seededRandom } from '../../welding/common/seeded-random.ts'
import { member } from '../testing/member.ts'

const NAMES = ['ann', 'bob', 'cleo']
const KILLS_EACH = 10

test('killed while they save, in a slow folder that comes and goes, all members keep every saved change', async () => {
  const root = mkdtempSync(join(tmpdir(), 'crashes-'))
  const place = join(root, 'drive')
  const homes = NAMES.map(name => join(root, name))
  for (const folder of [place, ...homes]) mkdirSync(folder)
  const saver = await plainScript(join(import.meta.dirname, '../testing/save-forever.ts'), root)

  const random = seededRandom(14)
  const saved: string[] = []
  const run = async (at: number, time: number) => {
    const [, ...ids] = await runUntilKilled([saver, homes[at]!, place, NAMES[at]!], time)
    saved.push(...ids)
  }
  for (const at of NAMES.keys()) await run(at, 0)

  let isOver = false
  const comesAndGoes = (async () => {
    while (!isOver) {
      renameSync(place, `${place}-away`)
      await setTimeout(random() * 100)
      renameSync(`${place}-away`, place)
      await setTimeout(random() * 500)
    }
  })()
  await Promise.all(
    NAMES.map(async (_, at) => {
      for (let kill = 0; kill < KILLS_EACH; kill++) await run(at, random() * 600)
    }),
  )
  isOver = true
  await comesAndGoes

  // Each host brings what a crash kept from the folder there, before it tidies up.
  for (const home of homes) {
    const host = member(home, place)
    await host['team:load']()
    await host['team:compact']()
  }
  const [first, ...others] = await Promise.all(
    homes.map(async home => {
      const loaded = await member(home, place)['team:load']()
      return Object.fromEntries(loaded!.data.welds.map(weld => [weld.id, weld]))
    }),
  )
  for (const other of others) assert.deepEqual(other, first)
  assert.ok(saved.length > KILLS_EACH * NAMES.length, `only ${saved.length} changes were saved`)
  assert.deepEqual(
    saved.filter(id => first![id]?.weldNo !== id),
    [],
  )
  rmSync(root, { recursive: true })
})
