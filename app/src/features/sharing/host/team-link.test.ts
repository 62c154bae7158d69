/*
 * Plays the members of a team against real folders on disk. A host made by member gets a user-data
 * folder of its own and the place where the team folder lies, and the tests drive it by its team
 * calls. Between calls they rename, copy or delete those folders, which stands for a lost drive, a
 * moved computer or a new team. Calling member again on the same user-data folder serves as a
 * restart: the new host goes on from the link and the changes kept there.
 */
import assert from 'node:assert/strict'
import { cpSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import test from 'node:test'
import type { Database } from '../../../base/kernel/common/records.ts'
import { database, weld } from '../../welding/testing/records.ts'
import { member } from '../testing/member.ts'
import { SNAPSHOT } from './file-contents.ts'
import { documentsIn, readLink, writeLink } from './team-link.ts'

/** A host may be writing there still. */
const WHOLE = { recursive: true, maxRetries: 5 }

test('no document is kept elsewhere while the team folder is out of reach', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'link-'))
  assert.equal(await documentsIn(folder), join(folder, 'documents'))

  const dir = join(folder, 'drive')
  mkdirSync(dir)
  // documentsIn looks for this file and not for the folder around it; what the file says plays no
  // part there.
  writeFileSync(join(dir, SNAPSHOT), '{}')
  writeLink(folder, {
    dir,
    memberId: 'ann',
    author: 'ann',
    name: 'Ann',
    role: 'manager',
    computer: 'desk',
    place: '',
    seen: 0,
    sent: 0,
  })
  assert.equal(await documentsIn(folder), join(dir, 'documents'))

  renameSync(dir, `${dir}-away`)
  await assert.rejects(documentsIn(folder), /out of reach/)
  // The empty place of a drive that is not connected.
  mkdirSync(dir)
  // The folder can be found again but has no snapshot in it, so it still counts as away. Otherwise
  // documents would land on the local disk, under the drive's path.
  await assert.rejects(documentsIn(folder), /out of reach/)
  rmSync(folder, { recursive: true })
})

test('a user-data folder that travels is one member with one history, and a computer with a new name goes on as before', async () => {
  const place = mkdtempSync(join(tmpdir(), 'copied-'))
  const [home, copy] = ['home', 'copy'].map(name => join(place, name)) as [string, string]
  mkdirSync(home)
  const ann = member(home, place)
  await ann['team:create']({ name: 'Ann', teamName: '', data: database({}) as Database })
  await ann['team:load']()
  // Nothing of this ever reached the folder.
  renameSync(join(place, 'Tolvex Team Data'), join(place, 'away'))
  await ann['team:save']([{ c: 'actions', id: 'a', set: { description: 'Only here' }, add: true }])
  // Only the name is replaced, so home can still be known by its place mark. The copy is a new
  // directory with a mark of its own, and fits neither.
  writeLink(home, { ...readLink(home)!, computer: 'a-former-name' })
  cpSync(home, copy, { recursive: true })
  renameSync(join(place, 'away'), join(place, 'Tolvex Team Data'))

  const load = async (folder: string) => {
    const host = member(folder, place)
    const loaded = (await host['team:load']())!
    // What it brings to the folder by itself is there before the next one looks.
    await host['team:compact']()
    return loaded
  }
  // The second await starts only when the first has ended, so the copy meets a folder to which
  // home has already brought its change.
  const [renamed, copied] = [await load(home), await load(copy)]
  const { memberId } = (await ann['team:status']())!
  assert.equal(renamed.memberId, memberId)
  assert.equal(copied.memberId, memberId)
  assert.equal(copied.data.actions[0]?.description, 'Only here')
  assert.equal(copied.data.members.length, 1)

  // Twelve moves later.
  let last = copy
  for (let move = 1; move <= 12; move++) {
    const next = join(place, `move-${move}`)
    cpSync(last, next, { recursive: true })
    // Neither name nor mark fits after this, and with authors emptied movedTo finds nothing under
    // this computer's real name. It then makes up a new author from the member id and four random
    // characters, so the moves leave several change files of one member.
    writeLink(next, { ...readLink(next)!, computer: `pc-${move}`, authors: {} })
    const there = member(next, place)
    await there['team:load']()
    await there['team:save']([{ c: 'actions', id: 'a', set: { description: `Move ${move}` } }])
    // After whatever the host does with the folder by itself.
    await there['team:compact']()
    last = next
  }
  // Home took no part in the twelve moves, so it can know the last description from the team
  // folder alone.
  const { data, recent } = (await member(home, place)['team:load']())!
  assert.deepEqual([data.members.length, data.actions[0]?.description], [1, 'Move 12'])
  const changes = join(place, 'Tolvex Team Data/changes')
  // Every file is parsed as plain JSON, so a compressed one in this folder would make the test
  // fail.
  const written = readdirSync(changes).flatMap(name => JSON.parse(readFileSync(join(changes, name), 'utf8')).patches)
  // A move that wrote its predecessor's changes again under its new author would make the files'
  // sum larger than the merged list.
  assert.equal(written.length, recent.length, 'each change stands in one file')
  rmSync(place, WHOLE)
})

test('who belongs to a former team of the same folder changes nothing in the new one', async () => {
  const place = mkdtempSync(join(tmpdir(), 'anew-'))
  const [home, other] = ['home', 'other'].map(name => join(place, name)) as [string, string]
  for (const folder of [home, other]) mkdirSync(folder)
  const [ann, bob] = [member(home, place), member(other, place)]
  const share = async (notes: string) => {
    const data = database({ welds: [weld('1', { notes })] }) as Database
    await ann['team:create']({ name: 'Ann', teamName: '', data })
    return ann['team:load']()
  }
  await share('first')
  await bob['team:join']('Bob')
  await bob['team:load']()
  await bob['team:save']([{ c: 'welds', id: '1', set: { notes: 'second' } }])
  // After whatever the host does with the folder by itself.
  await bob['team:compact']()
  // Only the shared folder goes. The links of Ann and Bob stay in their user-data folders, and
  // Bob's still points to this place.
  rmSync(join(place, 'Tolvex Team Data'), WHOLE)
  await share('third')
  // The restarted host finds a snapshot where Bob's link says, but of a team that began later. The
  // async wrapper turns an error thrown by member itself into a rejection, too.
  await assert.rejects(async () => member(other, place)['team:load'](), /another team/)
  assert.equal((await member(home, place)['team:load']())?.data.welds[0]?.notes, 'third')
  rmSync(place, WHOLE)
})

test('nobody leaves with changes that no other has, unless a copy keeps them', async () => {
  const place = mkdtempSync(join(tmpdir(), 'leaving-'))
  const home = join(place, 'home')
  const dir = join(place, 'Tolvex Team Data')
  mkdirSync(home)
  const ann = member(home, place)
  await ann['team:create']({ name: 'Ann', teamName: '', data: database({ welds: [weld('1')] }) as Database })
  await ann['team:load']()
  await ann['team:compact']()
  renameSync(dir, `${dir}-away`)
  await ann['team:save']([{ c: 'welds', id: '1', set: { notes: 'Only here' } }])
  // Without a copy, leaving has to bring the last change to the folder first, and that is away.
  // The refusal must come before the link is given up, as the next line checks.
  await assert.rejects(async () => ann['team:leave'](false), /not there/)
  assert.ok(await ann['team:status'](), 'still on the team')
  assert.deepEqual(await ann['team:leave'](true), { documents: 0 })
  assert.equal(await ann['team:status'](), null)
  assert.match(readFileSync(join(home, 'qc-data.json'), 'utf8'), /Only here/)
  // The link team.json has become team-left.json, from which a later join of the same team goes
  // on.
  assert.deepEqual(readdirSync(home), ['qc-data.json', 'team-changes.jsonl', 'team-left.json'], 'no colleague’s data')
  rmSync(place, WHOLE)
})

test('a team begins only once all documents are in its folder', async () => {
  const place = mkdtempSync(join(tmpdir(), 'documents-'))
  const home = join(place, 'home')
  const documents = join(place, 'Tolvex Team Data', 'documents')
  mkdirSync(join(home, 'documents'), { recursive: true })
  writeFileSync(join(home, 'documents', 'mtr.pdf'), 'Heat 4711')
  mkdirSync(dirname(documents))
  // A plain file stands where the documents directory has to be, so copying mtr.pdf must fail.
  writeFileSync(documents, 'in the way')
  const ann = member(home, place)
  const create = async () => ann['team:create']({ name: 'Ann', teamName: '', data: database({}) as Database })
  await assert.rejects(create)
  // The failed attempt leaves neither a link nor a snapshot nor a changes folder, so the same call
  // can simply be made again below.
  assert.deepEqual([await ann['team:status'](), readdirSync(dirname(documents))], [null, ['documents']])
  rmSync(documents)
  await create()
  assert.equal(readFileSync(join(documents, 'mtr.pdf'), 'utf8'), 'Heat 4711')

  writeFileSync(join(documents, 'from-a-colleague.pdf'), 'Heat 4712')
  await ann['team:load']()
  // Both count: mtr.pdf, which Ann brought along, and the one a colleague added later.
  assert.deepEqual(await ann['team:leave'](true), { documents: 2 })
  assert.equal(readFileSync(join(home, 'documents/from-a-colleague.pdf'), 'utf8'), 'Heat 4712')
  rmSync(place, WHOLE)
})

test('who joins the team they belonged to goes on as that member, with what never arrived', async () => {
  const place = mkdtempSync(join(tmpdir(), 'again-'))
  const [home, other, moved] = ['home', 'other', 'moved'].map(name => join(place, name)) as [string, string, string]
  for (const folder of [home, other, moved]) mkdirSync(folder)
  const ann = member(home, place)
  await ann['team:create']({ name: 'Ann', teamName: '', data: database({ welds: [weld('1')] }) as Database })
  await ann['team:load']()
  await ann['team:compact']()
  const { memberId } = (await ann['team:status']())!
  // Bob's host looks in the place to which the team folder moves next, while Ann's goes on looking
  // in the old one.
  const bob = member(other, moved)
  renameSync(join(place, 'Tolvex Team Data'), join(moved, 'Tolvex Team Data'))
  await ann['team:save']([{ c: 'welds', id: '1', set: { notes: 'on the way' } }])

  // A folder that is not found is answered with a message, whereas a relative path, as in the next
  // call, is an error.
  assert.match(String(await ann['team:move']()), /No Tolvex team data/)
  await assert.rejects(async () => ann['team:move']('quality'), /no whole path/)
  // The folder is away and a change has not arrived, which in an earlier test made leave(false)
  // fail. The second argument lets her go all the same.
  await ann['team:leave'](false, true)
  // The path comes in quotation marks, as people paste it, and join must take it without them.
  const again = await ann['team:join']('Ann Lee', `"${moved}"`)
  assert.equal(typeof again === 'object' && again?.memberId, memberId)
  await ann['team:load']()
  await ann['team:compact']()
  await bob['team:join']('Bob')
  const { data } = (await bob['team:load']())!
  // Ann saved this before she left, and Bob can have it only from the folder, so her second join
  // must have brought it there.
  assert.equal(data.welds[0]?.notes, 'on the way')
  assert.deepEqual(
    data.members.map(({ name, role }) => [name, role]),
    [
      ['Ann Lee', 'manager'],
      ['Bob', 'inspector'],
    ],
  )

  // Removed, one starts anew.
  await ann['team:leave'](false)
  await bob['team:save']([{ c: 'members', id: memberId, del: true }])
  await bob['team:compact']()
  await ann['team:join']('Ann', moved)
  const { data: seen } = (await ann['team:load']())!
  // The member id is still the former one, but the role is no longer manager: a removed member
  // does not get back old rights by joining again.
  assert.equal(seen.members.find(({ id }) => id === memberId)?.role, 'inspector')
  rmSync(place, WHOLE)
})
