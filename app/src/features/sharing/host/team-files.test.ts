/*
 * Takes one team folder through reads, an own write, damage and the loss of the whole folder, and
 * checks whether the next look still notices what was left unread. A single teamFiles instance
 * lives through all steps, so the test rests on what it remembers of earlier reads.
 */
import assert from 'node:assert/strict'
import { mkdirSync, mkdtempSync, readdirSync, renameSync, rmSync, utimesSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { mock, test } from 'node:test'
import { copiesIn } from './copies.ts'
import { changeFile, SNAPSHOT } from './file-contents.ts'
import { teamFiles } from './team-files.ts'

test('what could not be read, or came beside an own save, is read at the next look', async () => {
  const dir = mkdtempSync(join(tmpdir(), 'files-'))
  mkdirSync(join(dir, 'changes'))
  const file = (name: string, content: unknown) => {
    writeFileSync(join(dir, name), typeof content === 'string' ? content : JSON.stringify(content))
    // With a fixed time, the size is the only part of a stamp by which two versions can differ.
    utimesSync(join(dir, name), 1, 1)
  }
  file(SNAPSHOT, { data: {}, tombs: {}, folded: {} })
  const bob = JSON.stringify({ memberId: 'bob', patches: [{ c: 'welds', id: 'w', t: 1, by: 'bob', who: 'Bob' }] })
  file(changeFile('bob'), bob)
  const files = teamFiles(dir, 'ann', copiesIn(join(dir, 'copies')))
  await files.read()
  assert.equal(await files.hasChanged(), false)

  file(changeFile('cleo'), bob.replaceAll('bob', 'cleo'))
  await files.write(changeFile('ann'), { memberId: 'ann', name: 'ann', patches: [] })
  assert.equal(await files.hasChanged(), true)
  assert.equal((await files.read()).changes.length, 3)

  // A scanner holds it, and lets go of it as it was.
  file(changeFile('bob'), `${bob} `)
  await files.read()
  // One character for another keeps size and time, so the good file written next has the same
  // stamp as this one. Only the memory of the failed read can tell that another look is due.
  file(changeFile('bob'), bob.replace('{', '?'))
  assert.equal((await files.read()).missed, true)
  file(changeFile('bob'), bob)
  assert.equal(await files.hasChanged(), true)

  // A file that comes after the others, when the folder is back, is not damaged yet.
  const away = `${dir}-away`
  renameSync(dir, away)
  await assert.rejects(files.read(), /not there/)
  // Only Date jumps, by 100 seconds, so the empty file turns up long after the earlier reads. Even
  // then mend must not rename it to .damaged.
  mock.timers.enable({ apis: ['Date'], now: Date.now() + 100_000 })
  renameSync(away, dir)
  file(changeFile('bob'), '')
  await files.read()
  await files.mend()
  mock.timers.reset()
  assert.deepEqual(readdirSync(join(dir, 'changes')), ['ann.json', 'bob.json', 'cleo.json'])
  rmSync(dir, { recursive: true })
})
