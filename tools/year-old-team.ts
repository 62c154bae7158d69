// A team folder after a year's work of ten people, made by the app's own files: 100,000 changes of welds, and as many
// entries of the audit trail.
import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { State } from '../app/src/base/kernel/common/changes.ts'
import type { Database } from '../app/src/base/kernel/common/records.ts'
import type { TeamPatch } from '../app/src/features/sharing/common/records.ts'
import { copiesIn } from '../app/src/features/sharing/host/copies.ts'
import { SNAPSHOT } from '../app/src/features/sharing/host/file-contents.ts'
import { journalIn, openJournal } from '../app/src/features/sharing/host/journal.ts'
import { teamFiles } from '../app/src/features/sharing/host/team-files.ts'
import { thisComputer, writeLink } from '../app/src/features/sharing/host/team-link.ts'
import { at, type Member, start } from '../app/src/features/sharing/testing/small-team.ts'
import { seededRandom } from '../app/src/features/welding/common/seeded-random.ts'

/**
 * The order counts: ann must stay first, since the snapshot, the link and the returned home are
 * hers, and the blocks of work in yearsWork follow this order.
 */
const NAMES = ['ann', 'bob', 'cleo', 'dan', 'eva', 'finn', 'gus', 'hana', 'ivo', 'jon']
const CHANGES = 100_000
const DAY = 86_400_000
/** The trail is cut to that length, a thousand entries at a time. */
const MOST_LOGGED = 25_000
const CUT = 1000

/**
 * Ann's computer is linked to it with the user-data folder `home`. In `alone` the same data are a data file of their
 * own.
 */
export async function yearOldTeam(
  data: Database,
  place: string,
): Promise<{ dir: string; home: string; alone: string }> {
  const [dir, alone] = [join(place, 'Tolvex Team Data'), join(place, 'alone')]
  for (const folder of [dir, alone]) mkdirSync(folder)
  // A member has no team until lookAnew has called start; before that, only the home may be used.
  const members: Member[] = NAMES.map(name => ({
    name,
    home: join(place, name),
    team: undefined as never,
    refused: () => [],
  }))
  for (const { home } of members) mkdirSync(home)
  const began = Date.now() - 365 * DAY
  const people = NAMES.map(name => ({ id: name, name, role: 'manager', joined: '2026-01-01' }))
  // The shared data go without currentProjectId, and their trail starts empty: what it holds later
  // comes from yearsWork.
  const { currentProjectId: _, ...shared } = data
  const whole = { ...shared, members: people, auditLog: [] } as unknown as State
  const snapshot = { format: 1, teamName: 'Boiler house', created: 'then', at: began, tombs: {}, folded: {} } as const
  await teamFiles(dir, 'ann', copiesIn(join(place, 'none'))).write(SNAPSHOT, { ...snapshot, data: whole })

  const work = yearsWork(data, began)
  // Each has a month of their own, and the last days belong to all.
  const recent = Date.now() - 13 * DAY
  const [first] = members as [Member]
  for (const member of members) {
    const own = work.filter(({ by }) => by === member.name)
    openJournal(journalIn(member.home)).add(own.filter(({ t }) => t < recent))
    // findLast relies on yearsWork being in order of time. The stretch that all share begins after
    // recent, so this is the end of the member's own month.
    const last = own.findLast(({ t }) => t < recent)!.t
    await at(last, () => lookAnew(member, dir))
    await at(last + 14 * DAY + 1000, async () => {
      if (member !== first) await lookAnew(first, dir)
      await first.team.compact()
      await member.team.look()
      // Added only after compact has run, so this round's compaction works without this member's
      // recent changes.
      openJournal(journalIn(member.home)).add(own.filter(({ t }) => t >= recent))
    })
  }
  for (const member of members) await lookAnew(member, dir)
  // Ann looked before the others did, so she looks once more; the data file written next then has
  // their recent changes too.
  await first.team.look()
  writeFileSync(join(alone, 'qc-data.json'), JSON.stringify(first.team.current()))
  const ann = { memberId: 'ann', author: 'ann', name: 'ann', role: 'manager' } as const
  writeLink(first.home, { dir, ...ann, ...thisComputer(first.home), seen: Date.now(), sent: 0 })
  return { dir, home: first.home, alone }
}

async function lookAnew(member: Member, dir: string): Promise<void> {
  start(member, dir)
  await member.team.load()
  await member.team.look()
}

/** In order of time. */
function yearsWork({ welds }: Database, began: number): TeamPatch[] {
  // The fixed seed picks the same welds in each run on the same data; only the times move with the
  // clock.
  const random = seededRandom(365)
  const work: TeamPatch[] = []
  const step = (Date.now() - began) / CHANGES
  for (let made = 0; made < CHANGES; made++) {
    // A step is 315,360 ms, a little over five minutes. The parts of one change reach at most CUT
    // + 1 ms past its time, so they end before the next change, and the two seconds taken off keep
    // the last ones in the past.
    const time = Math.floor(began + (made + 1) * step) - CUT * 2
    // The last 3.5 % are about 12.8 days, which lies within the 13 days of recent. Before them the
    // names take blocks of 9,650 changes, so change 50,000 is finn's; after that they alternate,
    // and change 97,003 is dan's.
    const isRecent = made > CHANGES * 0.965
    const by = NAMES[isRecent ? made % NAMES.length : Math.floor((made / CHANGES / 0.965) * NAMES.length)]!
    const weld = welds[Math.floor(random() * welds.length)]!
    const value = `Looked at ${made}`
    // A weld's change replaces the default collection and id, while t, seq and by come last and
    // cannot be replaced.
    const add = (change: Partial<TeamPatch>, seq: number) =>
      work.push({ c: 'auditLog', id: `entry-${made}`, ...change, t: time + seq, seq, by, who: by })
    const changes = [['notes', `Looked at ${made - 1}`, value]]
    const entry = { at: new Date(time).toISOString(), by, coll: 'welds', recId: weld.id, action: 'change' }
    add({ c: 'welds', id: weld.id, set: { notes: value, visual: 'Accept' } }, 0)
    add(
      {
        set: { ...entry, projectId: 'generated', label: `Weld ${weld.weldNo} of ${weld.drawing}`, changes },
        add: true,
      },
      1,
    )
    // The first cut comes with change 26,000 and deletes entry-0 to entry-999; the last, with
    // 99,000, deletes entry-73000 to entry-73999.
    if (made % CUT === 0 && made > MOST_LOGGED)
      for (let cut = 0; cut < CUT; cut++) add({ id: `entry-${made - MOST_LOGGED - CUT + cut}`, del: true }, 2 + cut)
  }
  return work
}
