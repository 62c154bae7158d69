/*
 * Damages, removes or brings back files in a team's folder on disk and checks what the members
 * still see and write. Each test gets its members and the folder from withTeam; a member saves,
 * looks and loads, and the folder carries changes from one to another. What a member knows beyond
 * the folder lies in its own home, so a test that wants somebody without memories empties that
 * home first. Time matters as well: at runs a call for a given moment, as mending and tidying up
 * depend on age. Steps build on one another, so their order counts.
 */
import assert from 'node:assert/strict'
import { cpSync, existsSync, mkdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import type { TeamSnapshot } from '../common/records.ts'
import { at, type Member, settle, start, weldsOf, withTeam } from '../testing/small-team.ts'
import { copiesIn } from './copies.ts'
import { SNAPSHOT } from './file-contents.ts'
import { teamFiles } from './team-files.ts'

test('damaged and foreign files in the folder keep nobody from the sound changes', async () => {
  await withTeam(['ann', 'bob'], async ([ann, bob], dir) => {
    bob!.team.save([{ c: 'welds', id: 'b', set: { no: '1' }, add: true }])
    await bob!.team.look()
    const change = { c: 'welds', id: 'e', t: 1, seq: 0, by: 'eve', who: 'Eve' }
    // The sound change comes last in eve's file, behind all the damage, so a reader that gave up
    // at the first bad entry would lose weld "e".
    const damage = [
      null,
      { ...change, set: null },
      { ...change, t: 1e300 },
      { ...change, id: '__proto__', set: { reached: 1 } },
      { ...change, c: '$', id: 'lots', set: { v: 'no list' } },
      { ...change, c: 'lots', t: 2 },
      { ...change, t: Number.MAX_SAFE_INTEGER },
      { ...change, unset: [{}] },
      { ...change, unset: ['id'] },
      { ...change, set: { 'photos/+{': true } },
      { ...change, set: { deep: JSON.parse(`${'['.repeat(8000)}${']'.repeat(8000)}`) } },
    ]
    const files = { notes: null, settings: { theme: 'dark' }, eve: { memberId: 'eve', patches: [...damage, change] } }
    for (const [name, content] of Object.entries(files))
      writeFileSync(join(dir, 'changes', `${name}.json`), JSON.stringify(content))
    start(ann!, dir)
    await ann!.team.load()
    assert.deepEqual(
      weldsOf(ann!.team.current()).map(({ id }) => id),
      ['b', 'e'],
    )
    // Writing to a record looked up as "__proto__" would reach Object.prototype, and then every
    // object, even this empty one, would have "reached".
    assert.ok(!('reached' in {}))
    // Eleven bad entries stand before the sound one and nine are refused, so two pass that check
    // and must do no harm in the merge. The two foreign files are not listed.
    assert.deepEqual(
      ann!.refused().map(({ file, count }) => [file, count]),
      [['changes/eve.json', 9]],
    )
    // Whoever saves next is heard.
    await settle([ann!, bob!])
    bob!.team.save([{ c: 'welds', id: 'b', set: { no: '2' } }])
    await settle([ann!, bob!])
    assert.equal(weldsOf(ann!.team.current())[0]!.no, '2')
    assert.equal(await at(Date.now() + 30 * 86_400_000, ann!.team.compact), true, 'nor from being tidied up')
  })
})

test('a folder that takes nothing still tells what others did, also at the start', async () => {
  await withTeam(['ann', 'bob'], async ([ann, bob], dir) => {
    const file = join(dir, 'changes', 'ann.json')
    // A directory with something in it stands where ann's file belongs, so her writing fails while
    // bob's file can still be read.
    rmSync(file)
    mkdirSync(join(file, 'in-the-way'), { recursive: true })
    ann!.team.save([{ c: 'welds', id: 'a', set: { no: '1' }, add: true }])
    bob!.team.save([{ c: 'welds', id: 'b', set: { no: '2' }, add: true }])
    await bob!.team.look()
    await assert.rejects(ann!.team.look())
    // The failed look has still brought in bob's weld. Her own is not news: the window made it.
    assert.deepEqual(
      ann!.team.news().records.map(([, id]) => id),
      ['b'],
    )
    start(ann!, dir)
    assert.equal(weldsOf(await ann!.team.load()).length, 2)
    await assert.rejects(ann!.team.look())
    // Her change stays marked as unsent through the restart and both failures, so it goes out once
    // the way is free.
    assert.ok(ann!.team.hasUnsent())
    rmSync(file, { recursive: true })
    await settle([ann!, bob!])
    assert.equal(weldsOf(bob!.team.current()).length, 2)
  })
})

test('what the folder loses of own changes comes back, though nobody saves', async () => {
  await withTeam(['ann', 'bob'], async ([ann, bob], dir) => {
    const file = join(dir, 'changes', 'bob.json')
    bob!.team.save([{ c: 'welds', id: 'b', set: { no: '1' }, add: true }])
    await bob!.team.look()
    // The file is lost in two ways: gone altogether, or there but cut off in the middle of its
    // JSON.
    for (const lose of [() => rmSync(file), () => writeFileSync(file, '{"memberId":"bo')]) {
      lose()
      // This look follows no save. It must notice by itself that the folder's copy lacks something
      // and write it again.
      await bob!.team.look()
      start(ann!, dir)
      assert.equal(weldsOf(await ann!.team.load()).length, 1)
    }
    renameSync(dir, `${dir}-away`)
    await assert.rejects(bob!.team.look(), 'who has nothing to send is told as well')
    // The content does not matter, as writing has to fail before it. Creating the missing folder
    // instead would leave the data in a place that nobody else reads.
    await assert.rejects(teamFiles(dir, 'bob', copiesIn('')).write(SNAPSHOT, {} as TeamSnapshot))
    assert.ok(!existsSync(dir), 'no folder takes the place of the drive')
  })
})

test('a damaged snapshot keeps none out who knew it, and is mended', async () => {
  await withTeam(['ann', 'bob'], async ([ann, bob], dir) => {
    const file = join(dir, SNAPSHOT)
    const whole = readFileSync(file, 'utf8')
    bob!.team.save([{ c: 'welds', id: 'b', set: { no: '1' }, add: true }])
    await bob!.team.look()
    for (const lose of [() => rmSync(file), () => writeFileSync(file, whole.slice(0, 20))]) {
      lose()
      start(ann!, dir)
      // The snapshot in the folder is of no use here, so she opens with the copy that her computer
      // kept.
      assert.equal(weldsOf(await ann!.team.load()).length, 1)
      // It may be on its way.
      await ann!.team.look()
      assert.ok(!existsSync(file) || readFileSync(file, 'utf8') !== whole)
      // The look just before had to leave the file alone; 100 seconds later the wait is over, and
      // the same text must be back.
      await at(Date.now() + 100_000, ann!.team.look)
      assert.equal(readFileSync(file, 'utf8'), whole)
    }
  })
})

test('what somebody changed who is no longer there outlasts their files', async () => {
  await withTeam(['ann', 'bob', 'newcomer'], async ([ann, bob, newcomer], dir) => {
    const file = join(dir, 'changes', 'bob.json')
    const weldsFor = async (member: Member) => {
      start(member, dir)
      return weldsOf(await member.team.load()).map(({ id }) => id)
    }
    const save = async (id: string) => {
      bob!.team.save([{ c: 'welds', id, set: { no: id }, add: true }])
      await bob!.team.look()
      return readFileSync(file)
    }
    const before = await save('1')
    await save('2')
    await ann!.team.look()
    // An older version comes back, the file vanishes, and then the copy beside it vanishes. rmSync
    // without force throws for a missing file, so the last step also proves that bob-ann.json was
    // written.
    const losses = [
      () => writeFileSync(file, before),
      () => rmSync(file),
      () => rmSync(join(dir, 'changes', 'bob-ann.json')),
    ]
    for (const lose of losses) {
      // Nobody has the app open.
      lose()
      assert.deepEqual(await weldsFor(ann!), ['1', '2'])
      await at(Date.now() + 100_000, ann!.team.look)
      // With an empty home the newcomer can learn both welds from the folder alone, which shows
      // that ann's look has put them back there.
      rmSync(newcomer!.home, { recursive: true })
      mkdirSync(newcomer!.home)
      assert.deepEqual(await weldsFor(newcomer!), ['1', '2'])
    }
    // Nobody has read the last change yet.
    await save('3')
    // Leaving writes the whole journal to bob's second file. That is why "3" survives the next
    // line, which sets the first file back to "1" alone.
    await bob!.team.leave()
    writeFileSync(file, before)
    assert.deepEqual(await weldsFor(ann!), ['1', '2', '3'])
  })
})

test('change files are tidied up only when all of them are there', async () => {
  await withTeam(['ann', 'bob', 'newcomer'], async ([ann, bob, newcomer], dir) => {
    const daysAgo = (days: number) => Date.now() - days * 86_400_000
    const weld = (id: string) => ({ c: 'welds', id, set: { no: id }, add: true as const })
    await at(daysAgo(30), () => bob!.team.save([weld('1')]))
    await at(daysAgo(20), () => ann!.team.save([weld('2')]))
    await settle([ann!, bob!])
    const snapshot = join(dir, SNAPSHOT)
    const before = readFileSync(snapshot)
    assert.equal(await at(daysAgo(10), ann!.team.compact), true)
    await settle([ann!, bob!])

    // Starts from an empty home each time, so that no remembered copy can stand in for a file
    // taken out of the folder.
    const compact = async () => {
      rmSync(newcomer!.home, { recursive: true })
      mkdirSync(newcomer!.home)
      start(newcomer!, dir)
      return newcomer!.team.compact()
    }
    const [first, second, other] = ['bob.json', 'bob.gz', 'other.json'].map(name => join(dir, 'changes', name)) as [
      string,
      string,
      string,
    ]
    writeFileSync(other, '{"patches":')
    assert.equal(await compact(), false, 'one is damaged')
    rmSync(other)
    renameSync(second, `${second}-away`)
    const tidied = readFileSync(snapshot)
    // The snapshot from before the tidying up lacks what was folded in since, and with bob.gz away
    // nothing in the folder can supply it.
    writeFileSync(snapshot, before)
    assert.equal(await compact(), false, 'the second one is missing, and the snapshot is still on its way')
    writeFileSync(snapshot, tidied)
    renameSync(first, `${first}-away`)
    assert.equal(await compact(), false, 'both are missing')
    for (const file of [first, second]) renameSync(`${file}-away`, file)
    assert.equal(await compact(), true)
  })
})

test('what a user-data folder brings along to another computer keeps nobody from tidying up', async () => {
  const daysAgo = (days: number) => Date.now() - days * 86_400_000
  const weld = (id: string) => ({ c: 'welds', id, set: { no: id }, add: true as const })
  // Who goes on after the first tidying up: the new computer, the former one, both, or none.
  for (const goOn of [['new'], ['former'], ['new', 'former'], []]) {
    await withTeam(['former', 'bob'], async ([former, bob], dir) => {
      await at(daysAgo(40), () => former!.team.save([weld('1')]))
      await settle([former!, bob!])
      // Nobody settles after this save, so weld "2" travels to both copies in the journal and
      // reaches the team through them.
      await at(daysAgo(39), () => former!.team.save([weld('2')]))
      const copyTo = async (name: string): Promise<Member> => {
        const copy = { ...former!, name, home: `${former!.home}-${name}` }
        cpSync(former!.home, copy.home, { recursive: true })
        start(copy, dir)
        await copy.team.load()
        return copy
      }
      const [moved, movedLater] = [await copyTo('new'), await copyTo('newer')]
      await settle([moved, bob!])
      // Bob's change is 15 days old when it is folded in: tidyUp(20) saves it as of 35 days ago
      // and compacts as of 20 days ago.
      const tidyUp = async (days: number) => {
        await at(daysAgo(days + 15), () => bob!.team.save([weld(`${days}`)]))
        await settle([moved, former!].filter(({ name }) => goOn.includes(name)).concat(bob!))
        assert.equal(await at(daysAgo(days), bob!.team.compact), true, `${goOn}: ${days} days ago`)
      }
      await tidyUp(20)
      await tidyUp(4)
      // This copy has been silent through two rounds and still brings its old journal along; the
      // third round must succeed all the same.
      await settle([movedLater, bob!])
      await tidyUp(0)
      await settle([movedLater])
      // Welds "1" and "2" from the former computer and "20", "4" and "0" from bob make five.
      assert.equal(weldsOf(movedLater.team.current()).length, 5)
    })
  }
})
