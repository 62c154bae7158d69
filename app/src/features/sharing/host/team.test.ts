/*
 * Lets small teams work on one shared folder and checks that their computers agree in the end. A
 * save stays with its member until a look exchanges it with the folder; settle does this for a
 * whole group until they can be compared. The helper at runs a step under another time, and start
 * begins a member anew, as after a crash. Two tests draw long random histories from a seed, the
 * others play one short story each, where the order of saves, looks and news decides who knew
 * what.
 */
import assert from 'node:assert/strict'
import { appendFileSync, existsSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { seededRandom } from '../../welding/common/seeded-random.ts'
import { at, type Member, settle, start, weldsOf, withTeam } from '../testing/small-team.ts'
import { SNAPSHOT } from './file-contents.ts'
import { journalIn } from './journal.ts'
import type { Team } from './team.ts'

test('members who edit, crash, leave and lose their folder show the same in the end, with every saved change', async () => {
  for (let seed = 1; seed <= 30; seed++) {
    await withTeam(['ann', 'bob', 'cleo'], async (members, dir) => {
      // All choices of a run come from this one sequence, so the seed in a failure message is
      // enough to repeat it. One draw more or less changes everything after it.
      const random = seededRandom(seed)
      const pick = <T>(list: readonly T[]): T => list[Math.floor(random() * list.length)]!
      const latest = new Map<string, string>()
      const gone = new Set<string>()
      const away = `${dir}-away`
      let isAway = false
      // A copy, so that who leaves is no longer picked or compared, while the change file left
      // behind can still be rolled back below.
      const here = [...members]
      for (let step = 0; step < 60; step++) {
        // Leaving needs the folder. If it happens to be away at step 40, all three stay to the
        // end.
        if (step === 40 && !isAway) {
          const { team } = here.pop()!
          await team.look()
          await team.leave()
        }
        const member = pick(here)
        // Takes the first weld that passes a draw of 30 percent. When none does, known is
        // undefined, and a roll from 0.3 up to 0.65 ends in a look instead.
        const [known] = weldsOf(member.team.current()).filter(() => random() < 0.3)
        const value = `${seed}-${step}`
        const roll = random()
        if (roll < 0.3) {
          member.team.save([{ c: 'welds', id: `w${step}`, set: { a: value }, add: true }])
          // The id contains the step, so it is added once, and later edits touch only b and list.
          // The value of a must therefore survive whatever follows.
          latest.set(`w${step}`, value)
        } else if (roll < 0.6 && known) {
          const was = (known.list ?? []) as string[]
          // Drops about a fifth of the entries and adds one. The list it started from goes along
          // as was, so that entries others add meanwhile need not be taken for removed.
          const list = [...was.filter(() => random() < 0.8), value]
          member.team.save([{ c: 'welds', id: known.id, set: { b: value, list }, was: { list: was } }])
        } else if (roll < 0.65 && known) {
          member.team.save([{ c: 'welds', id: known.id, del: true }])
          gone.add(known.id)
        } else if (roll < 0.8) await member.team.look().catch(() => {})
        else if (roll < 0.86) {
          renameSync(isAway ? away : dir, isAway ? dir : away)
          isAway = !isAway
        } else if (roll < 0.92 && !isAway) {
          start(member, dir)
          await member.team.load()
        } else if (!isAway) {
          // An older version of a change file comes back, as synchronising tools and servers do.
          const file = join(dir, 'changes', `${pick(members).name}.json`)
          if (existsSync(file)) {
            const content = JSON.parse(readFileSync(file, 'utf8'))
            // The last two patches vanish from the file, and a file with one or two becomes empty.
            // The final check still asks for them, so they have to find their way back.
            writeFileSync(file, JSON.stringify({ ...content, patches: content.patches.slice(0, -2) }))
          }
        }
      }
      // Members can only exchange their changes through the folder, so it must be back before they
      // settle.
      if (isAway) renameSync(away, dir)
      await settle(here)
      const [first, ...others] = here.map(({ team }) => weldsOf(team.current()))
      for (const other of others) assert.deepEqual(other, first, `seed ${seed}: computers differ`)
      for (const [id, value] of latest) {
        // A deletion may stand or give way to an edit made elsewhere. Here it only matters that
        // all computers agree on it, which the loop above has checked.
        if (gone.has(id)) continue
        assert.equal(first!.find(weld => weld.id === id)?.a, value, `seed ${seed}: ${id}`)
      }
    })
  }
})

test('over months of tidying up, late colleagues and an old snapshot that comes back change nothing', async () => {
  const day = 86_400_000
  for (let seed = 1; seed <= 5; seed++) {
    await withTeam(['ann', 'bob', 'cleo', 'newcomer'], async ([ann, bob, cleo, newcomer], dir) => {
      const random = seededRandom(seed)
      const pick = <T>(list: readonly T[]): T => list[Math.floor(random() * list.length)]!
      const began = Date.now()
      const snapshot = join(dir, SNAPSHOT)
      // Holds the bytes of the first snapshot and of later ones, from which an outdated one is put
      // back now and then.
      const older = [readFileSync(snapshot)]
      const latest = new Map<string, string>()
      for (let step = 0; step < 90; step++) {
        // Cleo is at sea for weeks, and works there.
        const member = pick([ann!, bob!, cleo!])
        // Cleo is away in steps 0 to 29, 40 to 69 and 80 to 89, so she can meet the folder only in
        // steps 30 to 39 and 70 to 79.
        const isAway = member === cleo && step % 40 < 30
        await at(began + step * day, async () => {
          const id = `w${Math.floor(random() * 6)}`
          const value = `${seed}-${step}`
          // With six ids the members keep meeting on the same welds. All of them write a, while
          // the field under the own name has one writer, so a lost save also shows where a was
          // overwritten.
          member.team.save([{ c: 'welds', id, set: { a: value, [member.name]: value }, add: true }])
          latest.set(id, value)
          if (isAway) return
          if (random() < 0.1) {
            start(member, dir)
            await member.team.load()
          }
          await member.team.look()
          // Compact answers true only for the computer that did the work, so only then is there a
          // new snapshot to keep.
          if (random() < 0.3 && (await member.team.compact())) older.push(readFileSync(snapshot))
          if (random() < 0.05) writeFileSync(snapshot, pick(older))
        })
      }
      const members = [ann!, bob!, cleo!, newcomer!]
      await at(began + 91 * day, async () => {
        await settle(members)
        // The newcomer has saved nothing, so what this fresh start shows tests the snapshot and
        // change files rather than own work.
        start(newcomer!, dir)
        await newcomer!.team.load()
      })
      // At least three snapshots must have followed the first, or the run would say little about
      // tidying up.
      assert.ok(older.length > 3)
      const [first, ...others] = members.map(({ team }) => weldsOf(team.current()))
      for (const other of others) assert.deepEqual(other, first, `seed ${seed}: computers differ`)
      // Steps run in order of time, so the last save of a weld must win by its date, even when
      // Cleo brought it weeks later.
      assert.deepEqual(Object.fromEntries(first!.map(({ id, a }) => [id, a])), Object.fromEntries([...latest].sort()))
    })
  }
})

test('a save that a crash cut off or the disk garbled spoils no other', async () => {
  await withTeam(['ann'], async ([ann], dir) => {
    ann!.team.save([{ c: 'welds', id: 'a', set: { no: '1' }, add: true }])
    // Zero bytes and bytes that are not valid UTF-8, then a record cut off inside a string. With
    // latin1, \xff and \xfe are written as single bytes and not as proper two-byte characters.
    appendFileSync(journalIn(ann!.home), Buffer.from('\0\0\xff\xfe\n[{"c":"welds","id":"b","se', 'latin1'))
    start(ann!, dir)
    await ann!.team.load()
    // The torn record has no line end. If this save simply ran on from it, both would be
    // unreadable at the next start.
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
    // Neither has heard of the other's change when saving, so the note meets a deletion that was
    // made without knowing it.
    bob.save([{ c: 'welds', id: 'a', set: { note: 'undercut' } }])
    ann.save([{ c: 'welds', id: 'a', del: true }])
    await settle(members)
    assert.deepEqual(weldsOf(bob.current()), [])
    // Told of the undercut, she leaves it deleted at first.
    ann.news()
    // This time she deletes after the news, so the undercut is no longer unseen, and yet it must
    // not be lost.
    ann.save([{ c: 'welds', id: 'a', del: true }])
    // The set is empty, so number and note can come back only from what was kept of the deleted
    // weld.
    ann.save([{ c: 'welds', id: 'a', set: {}, add: true, back: true }])
    await settle(members)
    assert.equal(weldsOf(bob.current())[0]!.note, 'undercut')
    assert.deepEqual(
      ann.news().records.map(([, , record]) => record?.note),
      ['undercut'],
    )
  })
})

test('what was made offline is told as replaced or deleted unseen, until somebody who heard of it has chosen', async () => {
  await withTeam(['ann', 'bob', 'cleo'], async members => {
    const [ann, bob, cleo] = members.map(({ team }) => team) as [Team, Team, Team]
    const visual = (value: string) => ({ c: 'welds', id: 'a', set: { visual: value } })
    const meet = async () => {
      await settle(members)
      // Reading the news is what makes members know of a change; having it on their computer is
      // not enough.
      for (const { team } of members) team.news()
    }
    const told = () => {
      const { replaced, overlooked } = cleo.activity()
      return [...replaced.map(({ by, value, now }) => [by, value, now]), ...overlooked.map(({ id }) => id)]
    }
    ann.save(['a', 'b', 'c'].map(id => ({ c: 'welds', id, set: { no: id }, add: true })))
    await meet()
    bob.save([visual('Reject'), { c: 'welds', id: 'c', set: { notes: 'undercut' } }])
    ann.save([visual('Accept')])
    ann.save([visual('Repair')])
    ann.save(['b', 'c'].map(id => ({ c: 'welds', id, del: true })))
    await meet()
    // Bob's Reject is told with the final Repair. Ann's Accept is not, as she replaced it herself,
    // nor is the deletion of b, which nobody else had changed. The deleted c had Bob's unseen
    // note.
    assert.deepEqual(told(), [['bob', 'Reject', 'Repair'], 'c'])
    // The value stays Repair, but now it is set by somebody who has heard of the Reject, and that
    // settles it.
    cleo.save([visual('Repair')])
    assert.deepEqual(told(), ['c'])
    cleo.save([{ c: 'welds', id: 'c', del: true }])
    assert.deepEqual(told(), [])
  })
})

test('a reject that arrives after weeks at sea is told, though the accept that replaced it is packed away', async () => {
  const daysAgo = (days: number) => Date.now() - days * 86_400_000
  // Runs the same story with the tidying up long before Cleo's return and again just before it.
  for (const tidiedUp of [14, 1]) {
    await withTeam(['ann', 'bob', 'cleo'], async ([ann, bob, cleo], dir) => {
      const save = (days: number, { team }: Member, id: string, set: object, knew = 0) =>
        at(daysAgo(days), () => team.save([{ c: 'welds', id, set: { ...set }, knew }]))
      const meet = async () => {
        // Cleo is left out, so her Reject stays on her computer until the end.
        await settle([ann!, bob!])
        for (const { team } of [ann!, bob!]) team.news()
      }
      await save(40, ann!, 'a', { no: '1' })
      await settle([ann!, bob!, cleo!])
      await save(30, cleo!, 'a', { visual: 'Reject' })
      await save(29.5, ann!, 'a', { notes: 'x' })
      await meet()
      await save(29, bob!, 'b', { no: '2' })
      // What Bob knew reaches to 29.4 days ago, which is later than the date of the Reject, 30
      // days ago. Going by dates alone he would seem to have seen it, although it had not arrived.
      await save(20, bob!, 'a', { visual: 'Accept' }, daysAgo(29.4))
      await meet()
      assert.equal(await at(daysAgo(tidiedUp), ann!.team.compact), true)
      await meet()
      // Both lose what they held in memory: Ann must find the packed Accept again, and Cleo her
      // unsent Reject.
      for (const member of [ann!, cleo!]) {
        start(member, dir)
        await member.team.load()
      }
      await settle([cleo!, ann!, bob!])
      for (const { name, team } of [ann!, bob!, cleo!])
        assert.deepEqual(
          team.activity().replaced.map(({ value, now }) => [value, now]),
          [['Reject', 'Accept']],
          `${name}, tidied up ${tidiedUp} days ago`,
        )
    })
  }
})

test('who comes back after weeks hears of a change that the own later one has replaced', async () => {
  await withTeam(['ann', 'cleo'], async ([ann, cleo]) => {
    const save = (days: number, { team }: Member, id: string, notes: string) =>
      at(Date.now() - days * 86_400_000, () => team.save([{ c: 'welds', id, set: { notes } }]))
    await save(40, ann!, 'a', '')
    await settle([ann!, cleo!])
    cleo!.team.news()
    await save(30, ann!, 'b', 'x')
    await save(10, ann!, 'a', 'x')
    // Cleo has not looked since day 40, so she replaces the x of day 10 without knowing it. Her y
    // is what all will show.
    await save(5, cleo!, 'a', 'y')
    await ann!.team.look()
    assert.equal(await ann!.team.compact(), true)
    await settle([ann!, cleo!])
    // Else she would seem not to know it the next time.
    assert.deepEqual(
      cleo!.team
        .news()
        .records.map(([, id]) => id)
        .sort(),
      ['a', 'b'],
    )
  })
})

test('a colleague whose clock is ahead is named, until it is set right', async () => {
  await withTeam(['ann', 'bob'], async ([ann, bob]) => {
    const hour = 3_600_000
    const saveAt = async (time: number) => {
      await at(time, () => {
        bob!.team.save([{ c: 'welds', id: `w${time}`, set: { no: '1' }, add: true }])
        return bob!.team.look()
      })
      await ann!.team.look()
      // The lead is rounded to hours, since some moments pass between the save and the look.
      return ann!.team.ahead().map(({ name, by }) => [name, Math.round(by / hour)])
    }
    assert.deepEqual(await saveAt(Date.now() + 3 * hour), [['bob', 3]])
    assert.deepEqual(await saveAt(Date.now()), [])
  })
})

test('on a server’s drive a computer whose clock is a year ahead wins over nobody who changes the same later', async () => {
  await withTeam(['ann', 'bob'], async (members, dir) => {
    const [ann, bob] = members as [Member, Member]
    ann.team.save([{ c: 'welds', id: 'a', set: { no: '1' }, add: true }])
    await settle(members)
    await at(Date.now() + 365 * 86_400_000, async () => {
      // The third argument puts Bob on a server's drive, where his changes must not be dated by
      // his own clock.
      start(bob, dir, true)
      await bob.team.load()
      bob.team.save([{ c: 'welds', id: 'a', set: { no: 'old' } }])
    })
    // She has not heard of it.
    ann.team.save([{ c: 'welds', id: 'a', set: { no: 'new' } }])
    // By the two computers' clocks Bob's change would be a year later than Ann's and would win.
    // Hers was made afterwards, so it must.
    await settle(members)
    for (const { team } of members) assert.equal(weldsOf(team.current())[0]!.no, 'new')
  })
})

test('after an import a save writes that change alone, and nobody misses what moved to the second file', async () => {
  await withTeam(['ann', 'bob'], async ([ann, bob], dir) => {
    const weld = (id: string) => ({ c: 'welds', id, set: { no: id }, add: true as const })
    // Here at is the index in the array and hides the clock helper of that name.
    bob!.team.save(Array.from({ length: 600 }, (_, at) => weld(`w${at}`)))
    await bob!.team.look()
    bob!.team.save([weld('one')])
    await bob!.team.look()
    const written = readFileSync(join(dir, 'changes/bob.json'), 'utf8')
    // The 600 imported changes have left this file, so a single save does not write them all
    // again.
    assert.equal(JSON.parse(written).patches.length, 1)
    await ann!.team.look()
    assert.equal(weldsOf(ann!.team.current()).length, 601)
  })
})

test('what arrives while the change files are tidied up is shown as well', async () => {
  await withTeam(['ann', 'bob'], async ([ann, bob]) => {
    bob!.team.save([{ c: 'welds', id: 'b', set: { no: '1' }, add: true }])
    await bob!.team.look()
    // Ann has not looked yet, so this is where she first meets Bob's file. The look that follows
    // may find nothing new in the folder, and the news must tell of the weld all the same.
    await ann!.team.compact()
    await ann!.team.look()
    assert.equal(ann!.team.news().records.length, 1)
  })
})

test('whoever corrects what a colleague just set wins, also with a clock that is behind', async () => {
  await withTeam(['ann', 'bob'], async members => {
    const [ann, bob] = members.map(({ team }) => team) as [Team, Team]
    ann.save([{ c: 'welds', id: 'a', set: { no: '1' }, add: true }])
    await settle(members)
    // Bob has seen Ann's value, but his clock is an hour behind. Dated by that clock his
    // correction would lie before hers and lose, so it must be dated after what he has met.
    await at(Date.now() - 3_600_000, () => bob.save([{ c: 'welds', id: 'a', set: { no: '2' } }]))
    await settle(members)
    for (const { team } of members) assert.equal(weldsOf(team.current())[0]!.no, '2')
  })
})
