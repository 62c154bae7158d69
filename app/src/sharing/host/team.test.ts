/*
 * Runs several members in one process against one shared temporary folder and checks that they end
 * up with the same welds despite crashes, lost or damaged files, wrong clocks and a folder that
 * goes away. withTeam prepares the folder and the members, start opens a team from what the disk
 * holds, and settle has the members look in turn until changes have gone round. Members share only
 * that folder: each has a home with a journal and copies of its own. Date is mocked for the whole
 * process, so a test resets it before anybody else acts.
 */
import assert from 'node:assert/strict'
import {
  appendFileSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readFileSync,
  renameSync,
  rmSync,
  writeFileSync,
} from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { mock, test } from 'node:test'
import type { Rec, State } from '../../kernel/common/changes.ts'
import { seededRandom } from '../../welding/common/seeded-random.ts'
import type { TeamSnapshot } from '../common/records.ts'
import { copiesIn } from './copies.ts'
import { journalIn, openJournal } from './journal.ts'
import { openTeam, type Team } from './team.ts'
import { SNAPSHOT, teamFiles } from './team-files.ts'

interface Member {
  name: string
  home: string
  team: Team
}

/**
 * Sorting by id lets deepEqual compare two computers whatever order their records are in. The sort
 * makes a new array, so the team's own list stays as it is.
 */
const weldsOf = (data: State | undefined): Rec[] =>
  ((data?.welds ?? []) as Rec[]).toSorted((a, b) => (a.id < b.id ? -1 : 1))

/**
 * The work begins only when all members are loaded and settled, so a test starts from an equal
 * state. Homes, the shared folder and its "-away" name all lie under one root, which is removed
 * even when the work fails.
 */
async function withTeam(names: string[], work: (members: Member[], dir: string) => Promise<void>): Promise<void> {
  const root = mkdtempSync(join(tmpdir(), 'tolvex-team-'))
  const dir = join(root, 'shared')
  const snapshot: TeamSnapshot = {
    format: 1,
    teamName: '',
    created: '',
    at: 1,
    data: { welds: [] },
    tombs: {},
    folded: {},
  }
  // The team is only a placeholder until start fills it in, before the work gets to see the
  // member.
  const members: Member[] = names.map(name => ({
    name,
    home: mkdtempSync(join(root, name)),
    team: undefined as unknown as Team,
  }))
  try {
    mkdirSync(dir)
    await teamFiles(dir, 'ann', copiesIn('')).write(SNAPSHOT, snapshot)
    for (const member of members) start(member, dir)
    for (const { team } of members) await team.load()
    await settle(members)
    await work(members, dir)
  } finally {
    rmSync(root, { recursive: true, force: true })
  }
}

/** As after a crash: only what is on the disk is left. */
function start(member: Member, dir: string): void {
  const { name, home } = member
  const files = teamFiles(dir, name, copiesIn(join(home, 'copies')))
  // This replaces the team on the member and does not close the old one. A variable that took the
  // team out of the member before a restart still holds the old object, so tests that restart go
  // through member.team.
  member.team = openTeam(
    { memberId: name, name, role: 'inspector', seen: 0, sent: 0 },
    files,
    openJournal(journalIn(home)),
  )
}

/**
 * One round is not enough: ann looks first and cannot see what bob sends after her in the same
 * round. She reads it in the second. The looks are awaited one by one, so no two members are at
 * the folder at once.
 */
async function settle(members: Member[]): Promise<void> {
  for (let round = 0; round < 3; round++) for (const { team } of members) await team.look()
}

test('members who edit, crash, leave and lose their folder show the same in the end, with every saved change', async () => {
  // Thirty seeds with 60 steps each. The seed stands in the messages of the final checks, so that
  // a failing run can be repeated with the same random numbers.
  for (let seed = 1; seed <= 30; seed++) {
    await withTeam(['ann', 'bob', 'cleo'], async (members, dir) => {
      const random = seededRandom(seed)
      const pick = <T>(list: readonly T[]): T => list[Math.floor(random() * list.length)]!
      // Holds the value of field "a" for each weld added. That field is set once, by the member
      // who adds the weld, so its value at the end is certain; edits go to "b", where members may
      // overwrite each other.
      const latest = new Map<string, string>()
      const gone = new Set<string>()
      const away = `${dir}-away`
      let isAway = false
      const here = [...members]
      for (let step = 0; step < 60; step++) {
        // The last of the list, cleo, leaves at this step, but only if the folder is there;
        // otherwise she stays to the end. What she saved before stays in latest and is still
        // demanded of the others.
        if (step === 40 && !isAway) {
          const { team } = here.pop()!
          await team.look()
          await team.leave()
        }
        const member = pick(here)
        // Takes the first weld that passes a 30 percent draw, and may find none. Edits and
        // deletions then fall through to a later branch: a roll of 0.4 without a weld ends as a
        // look.
        const [known] = weldsOf(member.team.current()).filter(() => random() < 0.3)
        const value = `${seed}-${step}`
        const roll = random()
        if (roll < 0.3) {
          member.team.save([{ c: 'welds', id: `w${step}`, set: { a: value }, add: true }])
          latest.set(`w${step}`, value)
        } else if (roll < 0.6 && known) {
          member.team.save([{ c: 'welds', id: known.id, set: { b: value } }])
        } else if (roll < 0.65 && known) {
          member.team.save([{ c: 'welds', id: known.id, del: true }])
          gone.add(known.id)
        } else if (roll < 0.8) await member.team.look().catch(() => {})
        else if (roll < 0.86) {
          // One roll takes the folder away and a later one brings it back. In between members can
          // still save, and a look may fail, which is why its failure is swallowed above. Restarts
          // and old files wait until the folder is back: a roll of 0.9 while it is away does
          // nothing.
          renameSync(isAway ? away : dir, isAway ? dir : away)
          isAway = !isAway
        } else if (roll < 0.92 && !isAway) {
          start(member, dir)
          await member.team.load()
        } else if (!isAway) {
          // An older version of a change file comes back, as synchronising tools and servers do.
          const file = join(dir, 'changes', `${pick(members).name}.json`)
          // The chosen member may have no file at this moment. Otherwise the file loses its last
          // two patches, and with one or two in it nothing is left. The owner may also be the
          // member who has left and can no longer write it again.
          if (existsSync(file)) {
            const content = JSON.parse(readFileSync(file, 'utf8'))
            writeFileSync(file, JSON.stringify({ ...content, patches: content.patches.slice(0, -2) }))
          }
        }
      }
      // The folder has to be back before the last looks, since they would reject without it.
      if (isAway) renameSync(away, dir)
      await settle(here)
      const [first, ...others] = here.map(({ team }) => weldsOf(team.current()))
      for (const other of others) assert.deepEqual(other, first, `seed ${seed}: computers differ`)
      for (const [id, value] of latest) {
        // A weld that anybody deleted is not checked for its value, only for being the same on all
        // computers.
        if (gone.has(id)) continue
        assert.equal(first!.find(weld => weld.id === id)?.a, value, `seed ${seed}: ${id}`)
      }
    })
  }
})

test('a save that a crash cut off or the disk garbled spoils no other', async () => {
  await withTeam(['ann'], async ([ann], dir) => {
    ann!.team.save([{ c: 'welds', id: 'a', set: { no: '1' }, add: true }])
    appendFileSync(journalIn(ann!.home), Buffer.from('\0\0\xff\xfe\n[{"c":"welds","id":"b","se', 'latin1'))
    start(ann!, dir)
    await ann!.team.load()
    ann!.team.save([{ c: 'welds', id: 'c', set: { no: '3' }, add: true }])
    start(ann!, dir)
    await ann!.team.load()
    assert.deepEqual(
      weldsOf(ann!.team.current()).map(({ id }) => id),
      ['a', 'c'],
    )
  })
})

test('who takes a deletion back gets what others changed meanwhile, and news tell it', async () => {
  await withTeam(['ann', 'bob'], async members => {
    const [ann, bob] = members.map(({ team }) => team) as [Team, Team]
    ann.save([{ c: 'welds', id: 'a', set: { no: '1', note: '' }, add: true }])
    await settle(members)
    assert.deepEqual(bob.news().records, [
      ['welds', 'a', { id: 'a', no: '1', note: '', _by: 'ann', _at: weldsOf(bob.current())[0]!._at }],
    ])
    // Neither has seen the other's change when both save: bob edits the weld that ann deletes.
    // After the looks the deletion hides it from bob as well.
    bob.save([{ c: 'welds', id: 'a', set: { note: 'undercut' } }])
    ann.save([{ c: 'welds', id: 'a', del: true }])
    await settle(members)
    assert.deepEqual(weldsOf(bob.current()), [])
    // The set is empty, so ann sends no values of her own. The note can only come from bob's edit,
    // which must therefore have been kept while the weld was deleted.
    ann.save([{ c: 'welds', id: 'a', set: {}, add: true, back: true }])
    await settle(members)
    assert.equal(weldsOf(bob.current())[0]!.note, 'undercut')
    // Ann asks for news for the first time here and gets the weld once, in its final state.
    assert.deepEqual(
      ann.news().records.map(([, , record]) => record?.note),
      ['undercut'],
    )
  })
})

test('damaged and foreign files in the folder keep nobody from the sound changes', async () => {
  await withTeam(['ann', 'bob'], async ([ann, bob], dir) => {
    bob!.team.save([{ c: 'welds', id: 'b', set: { no: '1' }, add: true }])
    await bob!.team.look()
    const change = { c: 'welds', id: 'e', t: 1, seq: 0, by: 'eve', who: 'Eve' }
    // Each entry is broken in its own way: no patch at all, no values, an absurd time, a dangerous
    // id, or a collection that does not fit. The sound change comes after them in the same file,
    // so reading must go on past the bad ones.
    const damage = [
      null,
      { ...change, set: null },
      { ...change, t: 1e300 },
      { ...change, id: '__proto__', set: { reached: 1 } },
      { ...change, c: '$', id: 'lots', set: { v: 'no list' } },
      { ...change, c: 'lots', t: 2 },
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
    // Values written to the id "__proto__" could land on the prototype that plain objects share,
    // and "reached" would then show up in this empty one.
    assert.ok(!('reached' in {}))
  })
})

test('a colleague whose clock is ahead is named, until it is set right', async () => {
  await withTeam(['ann', 'bob'], async ([ann, bob]) => {
    const hour = 3_600_000
    const saveAt = async (time: number) => {
      // Only bob's save and look run under the shifted clock. It is reset before ann looks, so
      // that she measures his time against the real one. The second call, with the right time,
      // must take his name off the list again.
      mock.timers.enable({ apis: ['Date'], now: time })
      bob!.team.save([{ c: 'welds', id: `w${time}`, set: { no: '1' }, add: true }])
      await bob!.team.look()
      mock.timers.reset()
      await ann!.team.look()
      // Some real time passes between save and check, hence the rounding: about 10,800,000 ms
      // divided by 3,600,000 gives 3.
      return ann!.team.ahead().map(({ name, by }) => [name, Math.round(by / hour)])
    }
    assert.deepEqual(await saveAt(Date.now() + 3 * hour), [['bob', 3]])
    assert.deepEqual(await saveAt(Date.now()), [])
  })
})

test('a folder that takes nothing still tells what others did, also at the start', async () => {
  await withTeam(['ann', 'bob'], async ([ann, bob], dir) => {
    const file = join(dir, 'changes', 'ann.json')
    rmSync(file)
    // A directory that is not empty now has the name of ann's change file, so no file can be
    // written there or renamed over it. Her sending fails while the rest of the folder stays
    // readable.
    mkdirSync(join(file, 'in-the-way'), { recursive: true })
    ann!.team.save([{ c: 'welds', id: 'a', set: { no: '1' }, add: true }])
    bob!.team.save([{ c: 'welds', id: 'b', set: { no: '2' }, add: true }])
    await bob!.team.look()
    // The look rejects because of the sending, yet the news after it hold bob's weld: a failed
    // write must not keep her from reading.
    await assert.rejects(ann!.team.look())
    assert.deepEqual(
      ann!.team.news().records.map(([, id]) => id),
      ['b'],
    )
    start(ann!, dir)
    // Two welds: her own, which the folder never took, comes from the journal, and the other is
    // bob's. It still counts as unsent until the way is free and settle delivers it.
    assert.equal(weldsOf(await ann!.team.load()).length, 2)
    await assert.rejects(ann!.team.look())
    assert.ok(ann!.team.hasUnsent())
    rmSync(file, { recursive: true })
    await settle([ann!, bob!])
    assert.equal(weldsOf(bob!.team.current()).length, 2)
  })
})

test('after an import a save writes that change alone, and nobody misses what moved to the second file', async () => {
  await withTeam(['ann', 'bob'], async ([ann, bob], dir) => {
    const weld = (id: string) => ({ c: 'welds', id, set: { no: id }, add: true as const })
    // All 600 go in with one save, like an import. After the next save the member's file holds one
    // patch, so small saves do not write the large batch again. Ann looks only once, at the end,
    // and must find 600 + 1 welds.
    bob!.team.save(Array.from({ length: 600 }, (_, at) => weld(`w${at}`)))
    await bob!.team.look()
    bob!.team.save([weld('one')])
    await bob!.team.look()
    const written = readFileSync(join(dir, 'changes/bob.json'), 'utf8')
    assert.equal(JSON.parse(written).patches.length, 1)
    await ann!.team.look()
    assert.equal(weldsOf(ann!.team.current()).length, 601)
  })
})

test('what arrives while the change files are tidied up is shown as well', async () => {
  await withTeam(['ann', 'bob'], async ([ann, bob]) => {
    bob!.team.save([{ c: 'welds', id: 'b', set: { no: '1' }, add: true }])
    await bob!.team.look()
    // Tidying up reads bob's change before ann has been told of it. The look that follows must
    // still report it as news, although it is no longer new to her computer.
    await ann!.team.compact()
    await ann!.team.look()
    assert.equal(ann!.team.news().records.length, 1)
  })
})

test('what the folder loses of own changes comes back, though nobody saves', async () => {
  await withTeam(['ann', 'bob'], async ([ann, bob], dir) => {
    const file = join(dir, 'changes', 'bob.json')
    bob!.team.save([{ c: 'welds', id: 'b', set: { no: '1' }, add: true }])
    await bob!.team.look()
    // The file is first gone and then cut off in the middle of its JSON. Both times a look must
    // put it right although bob has saved nothing new.
    for (const lose of [() => rmSync(file), () => writeFileSync(file, '{"memberId":"bo')]) {
      lose()
      await bob!.team.look()
      start(ann!, dir)
      assert.equal(weldsOf(await ann!.team.load()).length, 1)
    }
    renameSync(dir, `${dir}-away`)
    await assert.rejects(bob!.team.look(), 'who has nothing to send is told as well')
    // A write that created missing folders would put an empty one where the drive belongs, so it
    // has to fail instead.
    await assert.rejects(teamFiles(dir, 'bob', copiesIn('')).write(SNAPSHOT, {}))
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
      assert.equal(weldsOf(await ann!.team.load()).length, 1)
      // It may be on its way.
      await ann!.team.look()
      // Straight after the loss a look must leave the snapshot as it is, missing or cut off. Only
      // with the clock 100 seconds ahead does the next look write it again, byte for byte as it
      // was.
      assert.ok(!existsSync(file) || readFileSync(file, 'utf8') !== whole)
      mock.timers.enable({ apis: ['Date'], now: Date.now() + 100_000 })
      await ann!.team.look()
      mock.timers.reset()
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
      // Returns the raw bytes, so that before can later put back the file as it stood with weld 1
      // alone.
      return readFileSync(file)
    }
    const before = await save('1')
    await save('2')
    await ann!.team.look()
    // The losses add up, since bob does not look between them: his file is set back, then removed,
    // and then bob-ann.json goes too. That removal would throw if there were no such file.
    const losses = [
      () => writeFileSync(file, before),
      () => rmSync(file),
      () => rmSync(join(dir, 'changes', 'bob-ann.json')),
    ]
    for (const lose of losses) {
      // Nobody has the app open.
      lose()
      assert.deepEqual(await weldsFor(ann!), ['1', '2'])
      mock.timers.enable({ apis: ['Date'], now: Date.now() + 100_000 })
      await ann!.team.look()
      mock.timers.reset()
      // With an empty home the newcomer has neither copies nor a journal. What he sees must stand
      // in the shared folder, so ann's look has to have put bob's welds back there.
      rmSync(newcomer!.home, { recursive: true })
      mkdirSync(newcomer!.home)
      assert.deepEqual(await weldsFor(newcomer!), ['1', '2'])
    }
    // Nobody has read the last change yet.
    await save('3')
    await bob!.team.leave()
    // The file is set back to weld 1, and ann has not looked since weld 3 was saved. She can get
    // it only from another place than this file.
    writeFileSync(file, before)
    assert.deepEqual(await weldsFor(ann!), ['1', '2', '3'])
  })
})

test('whoever corrects what a colleague just set wins, also with a clock that is behind', async () => {
  await withTeam(['ann', 'bob'], async members => {
    const [ann, bob] = members.map(({ team }) => team) as [Team, Team]
    ann.save([{ c: 'welds', id: 'a', set: { no: '1' }, add: true }])
    await settle(members)
    // Bob's clock is an hour behind, so by plain time his correction is older than the value it
    // replaces. He had seen that value when he saved, and therefore his must win.
    mock.timers.enable({ apis: ['Date'], now: Date.now() - 3_600_000 })
    bob.save([{ c: 'welds', id: 'a', set: { no: '2' } }])
    mock.timers.reset()
    await settle(members)
    for (const { team } of members) assert.equal(weldsOf(team.current())[0]!.no, '2')
  })
})

test('change files are tidied up only when all of them are there', async () => {
  await withTeam(['ann', 'bob', 'newcomer'], async ([ann, bob, newcomer], dir) => {
    const day = 86_400_000
    const now = Date.now()
    // The work has to be awaited before the reset, or the rest of it would run at the real time.
    const at = async (daysAgo: number, work: () => unknown) => {
      mock.timers.enable({ apis: ['Date'], now: now - daysAgo * day })
      await work()
      mock.timers.reset()
    }
    const weld = (id: string) => ({ c: 'welds', id, set: { no: id }, add: true as const })
    await at(30, () => bob!.team.save([weld('1')]))
    await at(20, () => ann!.team.save([weld('2')]))
    await settle([ann!, bob!])
    const snapshot = join(dir, SNAPSHOT)
    // Kept from before the tidying, to play a snapshot that lags behind the change files later on.
    const before = readFileSync(snapshot)
    await at(10, async () => assert.equal(await ann!.team.compact(), true))
    await settle([ann!, bob!])

    // The newcomer starts with an empty home each time, so nothing on his own disk can stand in
    // for a file that the folder lacks. The answer depends on the folder alone.
    const compact = async () => {
      rmSync(newcomer!.home, { recursive: true })
      mkdirSync(newcomer!.home)
      start(newcomer!, dir)
      return newcomer!.team.compact()
    }
    const [first, second, other] = ['bob', 'bob_old', 'other'].map(name => join(dir, `changes/${name}.json`)) as [
      string,
      string,
      string,
    ]
    writeFileSync(other, '{"patches":')
    assert.equal(await compact(), false, 'one is damaged')
    rmSync(other)
    renameSync(second, `${second}-away`)
    const tidied = readFileSync(snapshot)
    // The old snapshot does not yet tell of the tidying, and only bob's first file is there.
    // Compacting must still notice that the second is absent.
    writeFileSync(snapshot, before)
    assert.equal(await compact(), false, 'the second one is missing, and the snapshot is still on its way')
    writeFileSync(snapshot, tidied)
    renameSync(first, `${first}-away`)
    assert.equal(await compact(), false, 'both are missing')
    // With both files back and the tidied snapshot in place the same call succeeds, which shows
    // that the refusals came from the missing files.
    for (const file of [first, second]) renameSync(`${file}-away`, file)
    assert.equal(await compact(), true)
  })
})
