/*
 * Runs a saving process for each of three members, who have a home folder each and share one team
 * folder, and kills it again and again while a loop renames the shared folder away and back.
 * Reported ids gather in `saved`, and `heard` tells the loop whether anybody got further. Once the
 * folder is back, the homes load and compact in turn, and are then compared with each other and
 * with `saved`.
 */
import assert from 'node:assert/strict'
import { mkdirSync, mkdtempSync, renameSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import test from 'node:test'
import { setTimeout } from 'node:timers/promises'
import { kills, plainScript, runUntilKilled } from '../../../base/kernel/host/testing/kill.ts'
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
  let heard = 0
  const hear = () => void heard++
  const run = async (at: number, time: number, words: number) => {
    // The first word is no id, so a run that is killed after one word may add nothing.
    const [, ...ids] = await runUntilKilled([saver, homes[at]!, place, NAMES[at]!], time, { words, hear })
    saved.push(...ids)
  }
  for (const at of NAMES.keys()) await run(at, 0, 1)

  let isOver = false
  const comesAndGoes = (async () => {
    while (!isOver) {
      renameSync(place, `${place}-away`)
      await setTimeout(random() * 100)
      renameSync(`${place}-away`, place)
      const before = heard
      // On a busy machine nobody may have come further by then.
      do await setTimeout(random() * 500)
      while (heard === before && !isOver)
    }
  })()
  // Kill 3 asks for 5 words, kill 4 for 1.
  await Promise.all(
    // Some while they open the folder, others after some saves.
    NAMES.map((_, at) => kills(KILLS_EACH, kill => run(at, random() * 300, 1 + ((kill + 1) % 5)))),
  )
  // This also ends the inner wait, which no further word would end now.
  isOver = true
  await comesAndGoes

  // Each host brings what a crash kept from the folder there, before it tidies up.
  for (const home of homes) {
    const host = member(home, place)
    await host['team:load']()
    await host['team:compact']()
  }
  // Loaded anew, since the first home compacted before the later ones brought their changes.
  const [first, ...others] = await Promise.all(
    homes.map(async home => {
      const loaded = await member(home, place)['team:load']()
      return Object.fromEntries(loaded!.data.welds.map(weld => [weld.id, weld]))
    }),
  )
  for (const other of others) assert.deepEqual(other, first)
  assert.ok(saved.length >= NAMES.length, `only ${saved.length} changes were saved`)
  // A weld that is missing fails here, too: undefined is not its id.
  assert.deepEqual(
    saved.filter(id => first![id]?.weldNo !== id),
    [],
  )
  rmSync(root, { recursive: true })
})
