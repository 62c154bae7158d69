// How a team begins, who joins it or leaves it, and where its folder has moved.
import { existsSync, mkdirSync, rmSync } from 'node:fs'
import { rm } from 'node:fs/promises'
import { isAbsolute, join } from 'node:path'
import type { Handlers } from '../../../base/desktop/common/bridge.ts'
import type { Rec, State } from '../../../base/kernel/common/changes.ts'
import { today } from '../../../base/kernel/common/days.ts'
import type { Database } from '../../../base/kernel/common/records.ts'
import { inBackground } from '../../../base/kernel/host/background.ts'
import type { Copied } from '../../../base/kernel/host/copy-documents.ts'
import { dataFileIn } from '../../../base/kernel/host/data-file.ts'
import { fileError, keepState, writePieces } from '../../../base/kernel/host/files.ts'
import type { Host } from '../../../base/kernel/host/host.ts'
import { indented } from '../../../base/kernel/host/indented-json.ts'
import type { SharingChannels } from '../common/channels.ts'
import type { TeamSnapshot } from '../common/records.ts'
import { copiesIn, placeOfCopies } from './copies.ts'
import { SNAPSHOT } from './file-contents.ts'
import { folderClock } from './folder-clock.ts'
import { journalIn } from './journal.ts'
import type { Membership } from './membership.ts'
import { teamIn } from './read-files.ts'
import { teamFiles } from './team-files.ts'
import {
  forgetFormerLink,
  memberName,
  newMember,
  readFormerLink,
  statsOf,
  type TeamLink,
  thisComputer,
} from './team-link.ts'

const TEAM_DIR_NAME = 'Tolvex Team Data'

const WHOLE = { recursive: true, force: true, maxRetries: 5 }

const NO_TEAM = 'No Tolvex team data in that folder. Pick the "Tolvex Team Data" folder your QC manager shared.'

const { copyDocuments } = inBackground<typeof import('../../../base/kernel/host/copy-documents.ts')>(
  import.meta.resolve('../../../base/kernel/host/copy-documents.ts'),
  { seconds: 86_400 },
)

type JoiningChannels = Pick<SharingChannels, 'team:create' | 'team:join' | 'team:move' | 'team:leave'>

export function joiningHandlers(host: Host, membership: Membership): Handlers<JoiningChannels> {
  const { folder, desktop, window, log, working } = host

  return {
    async 'team:create'({ name, teamName, place: typed, data }) {
      const place = await placeOf('Choose a shared folder for the team (network drive, OneDrive or SharePoint)', typed)
      if (!place) return null
      const dir = join(place, TEAM_DIR_NAME)
      if (await statsOf(join(dir, SNAPSHOT)))
        return 'That folder already holds team data. Use "Join a shared folder" instead.'
      try {
        mkdirSync(dir, { recursive: true })
      } catch (failure) {
        throw fileError(dir, failure)
      }
      // The documents first: a copy that is cut short leaves no team whose manager nobody is, or that lacks some.
      const began = Date.now()
      const { failures } = await bringDocuments(folder, dir)
      // Those that were added meanwhile.
      failures.push(...(await bringDocuments(folder, dir, began)).failures)
      if (failures[0]) throw new Error(failures[0])
      const manager = { ...newMember(), name: memberName(name), role: 'manager' } as const
      const clock = await folderClock(dir, manager.author)
      const snapshot = firstSnapshot(teamName, manager, data, clock())
      await teamFiles(dir, manager.author, copiesIn(placeOfCopies(folder))).write(SNAPSHOT, snapshot)
      forgetFormerTeam()
      membership.enter({ dir, ...manager, ...thisComputer(folder), seen: snapshot.at, sent: 0 })
      return membership.status()
    },

    async 'team:join'(typedName, typed) {
      const place = await placeOf('Choose the shared "Tolvex Team Data" folder', typed)
      if (!place) return null
      const dir = await teamFolder(place)
      if (!dir) return NO_TEAM
      const name = memberName(typedName)
      const former = readFormerLink(folder)
      const { created } = await teamIn(dir)
      if (former?.team === created) await joinAgain({ ...former, dir, name })
      else {
        forgetFormerTeam()
        const inspector = { ...newMember(), name, role: 'inspector' } as const
        const clock = await folderClock(dir, inspector.author, Date.parse(created))
        membership.enterAnew({ dir, ...inspector, ...thisComputer(folder), seen: 0, sent: 0 }, clock())
      }
      return membership.status()
    },

    async 'team:move'(typed) {
      const link = membership.link()
      const place = link && (await placeOf('Choose where the "Tolvex Team Data" folder is now', typed))
      if (!place) return null
      const dir = await teamFolder(place)
      if (!dir) return 'No Tolvex team data in that folder. Pick the "Tolvex Team Data" folder of your team.'
      const { created, teamName } = await teamIn(dir)
      if (link.team && link.team !== created) return `That folder holds another team: ${teamName}.`
      membership.enter({ ...link, dir })
      return membership.status()
    },

    async 'team:leave'(keepCopy, evenIfLost) {
      const link = membership.link()
      if (!link) return null
      const team = membership.team()
      // Own changes that only this computer has reach nobody, unless the user keeps them in the copy.
      await team
        ?.look()
        .then(team.leave)
        .catch(failure => {
          if (!keepCopy && !evenIfLost && team?.hasUnsent()) throw failure
        })
      const documents = keepCopy && team?.current() ? await takeDocuments(link.dir) : 0
      // What was changed until now belongs to the copy.
      const data = keepCopy ? team?.current() : undefined
      if (data) await keepAsOwn(folder, data)
      membership.end()
      // Colleagues' changes do not stay on a computer that has left. A last look may still be writing them.
      await rm(placeOfCopies(folder), WHOLE).catch(() => {})
      return data ? { documents } : null
    },
  }

  /** Whoever joins the team they belonged to goes on as the member they were, with the changes that it still lacks. */
  async function joinAgain(link: TeamLink): Promise<void> {
    const { memberId: id, name } = link
    membership.enter(link)
    try {
      const team = membership.open()
      const member = ((await team.load()).members as Rec[]).find(one => one.id === id)
      // The QC manager has removed them meanwhile.
      const set = member ? { name } : { name, role: 'inspector', joined: today() }
      if (member?.name !== name) team.save([{ c: 'members', id, set, ...(!member && { add: true, back: true }) }])
    } catch (failure) {
      membership.end()
      throw failure
    }
  }

  /** As typed, or as chosen in the system's dialog, which not every computer has. */
  async function placeOf(title: string, typed = ''): Promise<string | null> {
    // Windows copies a path with quotes around it.
    const place = typed.trim().replace(/^"(.*)"$/, '$1')
    if (!place) return desktop.chooseFolder({ title })
    if (!isAbsolute(place)) throw new Error(`“${place}” is no whole path. Type it from the drive or the server on.`)
    if (!(await statsOf(place))) throw new Error(`There is no folder ${place}, or this computer cannot reach it.`)
    return place
  }

  function forgetFormerTeam(): void {
    forgetFormerLink(folder)
    for (const former of [journalIn(folder), placeOfCopies(folder)]) rmSync(former, WHOLE)
  }

  /** Answers how many the copy has. */
  async function takeDocuments(dir: string): Promise<number> {
    const { count, failures }: Copied = existsSync(join(dir, SNAPSHOT))
      ? await bringDocuments(dir, folder)
      : { count: 0, failures: ['The team folder is out of reach.'] }
    for (const failure of failures) log(`documents copy: ${failure}`)
    if (failures.length > 0)
      window.notify('failed', `Some documents could not be copied, and stay in the team folder. ${failures[0]}`)
    return count
  }

  /** Gigabytes can take an hour: the host goes on answering meanwhile. */
  async function bringDocuments(from: string, to: string, since?: number): Promise<Copied> {
    const [source, target] = [from, to].map(place => join(place, 'documents')) as [string, string]
    return existsSync(source)
      ? working('Copying documents…', copyDocuments(source, target, since))
      : { count: 0, failures: [] }
  }
}

/** The team's own folder, or the one around it. */
async function teamFolder(place: string): Promise<string | undefined> {
  for (const dir of [place, join(place, TEAM_DIR_NAME)]) if (await statsOf(join(dir, SNAPSHOT))) return dir
  return undefined
}

function firstSnapshot(
  teamName: string,
  { memberId: id, name, role }: Pick<TeamLink, 'memberId' | 'name' | 'role'>,
  data: Database,
  at: number,
): TeamSnapshot {
  const { currentProjectId: _, ...shared } = data
  return {
    format: 1,
    teamName: teamName.trim() || 'Tolvex team',
    created: new Date(at).toISOString(),
    at,
    data: { ...shared, members: [{ id, name, role, joined: today() }] } as unknown as State,
    tombs: {},
    folded: {},
  }
}

/** The former data file stays beside it. */
async function keepAsOwn(folder: string, data: State): Promise<void> {
  const file = dataFileIn(folder)
  if (existsSync(file)) keepState(file, `${file}.before-team-copy`)
  await writePieces(file, indented([Buffer.from(JSON.stringify(data))]))
}
