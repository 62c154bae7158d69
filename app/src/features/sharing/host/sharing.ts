// The host's part of team sharing: the link to the team folder, the watch on it, and who joins or leaves.
import { copyFileSync, existsSync, mkdirSync, rmSync } from 'node:fs'
import { stat } from 'node:fs/promises'
import { join } from 'node:path'
import type { Handlers } from '../../../base/desktop/common/bridge.ts'
import type { State } from '../../../base/kernel/common/changes.ts'
import { today } from '../../../base/kernel/common/days.ts'
import type { Database } from '../../../base/kernel/common/records.ts'
import { inBackground } from '../../../base/kernel/host/background.ts'
import { dataFileIn } from '../../../base/kernel/host/data-file.ts'
import { asJson, fileError, writeWhole } from '../../../base/kernel/host/files.ts'
import type { Host } from '../../../base/kernel/host/host.ts'
import { answered } from '../../../base/kernel/host/silent-folder.ts'
import type { SharingChannels, TeamStatus } from '../common/channels.ts'
import type { TeamSnapshot } from '../common/records.ts'
import { copiesIn, placeOfCopies } from './copies.ts'
import { journalIn, openJournal } from './journal.ts'
import { openTeam, type Team } from './team.ts'
import { SNAPSHOT, teamFiles } from './team-files.ts'
import { memberName, newMemberId, readLink, removeLink, type TeamLink, thisComputer, writeLink } from './team-link.ts'
import { type Watch, watchTeam } from './watch.ts'

const TEAM_DIR_NAME = 'Tolvex Team Data'

const { copyDocuments } = inBackground<typeof import('../../../base/kernel/host/copy-documents.ts')>(
  import.meta.resolve('../../../base/kernel/host/copy-documents.ts'),
  { seconds: 86_400 },
)

export function sharingHandlers(host: Host): Handlers<SharingChannels> {
  const { folder, desktop, window, log, working } = host
  const copies = copiesIn(placeOfCopies(folder))
  let link = readLink(folder)
  let files = link && teamFiles(link.dir, link.memberId, copies)
  let team: Team | undefined
  let watch: Watch | undefined

  /**
   * Opens the linked folder. What was copied from another computer goes on as a member of its own, with the changes
   * that perhaps no other has. It keeps the role: the only QC manager may have got a new computer.
   */
  function open(): Team {
    if (!link || !files) throw new Error('Not connected to a team folder')
    const here = thisComputer(folder)
    if (link.computer !== here.computer && link.place !== here.place)
      enterAnew({ ...link, ...here, memberId: newMemberId() })
    Object.assign(link, here)
    team ??= openTeam(link, files, openJournal(journalIn(folder)))
    return team
  }

  /** Links this computer as a new member, who stands among the others from then on. */
  function enterAnew(next: TeamLink): void {
    const { memberId: id, name, role, seen } = next
    const t = Math.max(Date.now(), seen + 1)
    const set = { name, role, joined: today() }
    // First of all: a member without a record could change nothing.
    openJournal(journalIn(folder)).add([{ c: 'members', id, set, add: true, t, seq: 0, by: id, who: name }])
    enter(next)
  }

  function enter(next: TeamLink): void {
    writeLink(folder, next)
    link = next
    files = teamFiles(next.dir, next.memberId, copies)
    team = undefined
    endWatch()
  }

  function forgetFormerTeam(): void {
    // A last look at the folder may still be writing copies.
    for (const former of [journalIn(folder), placeOfCopies(folder)])
      rmSync(former, { recursive: true, force: true, maxRetries: 5 })
  }

  const status = (): TeamStatus => {
    const { dir, memberId, name } = link!
    return {
      dir,
      memberId,
      name,
      teamName: files?.last<TeamSnapshot>(SNAPSHOT)?.teamName ?? '',
      reachable: files?.isHere() ?? false,
      problem: watch?.problem() ?? null,
      ahead: team?.ahead() ?? [],
    }
  }

  function endWatch(): void {
    watch?.end()
    watch = undefined
  }

  function startWatch(): Watch {
    const member = link!
    let kept = 0
    return watchTeam(open(), {
      log,
      tell: () => window.notify('team:changed'),
      settled() {
        if (member !== link || kept === member.seen) return
        writeLink(folder, member)
        kept = member.seen
      },
    })
  }

  return {
    'team:status': () => (link ? status() : null),

    async 'team:load'() {
      if (!link) return null
      try {
        const { dir } = link
        // Where it hangs, the window would stay empty for minutes.
        await answered(() => stat(dir).catch(() => {}))
        const data = await open().load()
        return { ...status(), ...open().activity(), data: data as unknown as Database }
      } finally {
        // Own changes reach the folder now, if it takes any.
        watch ??= startWatch()
        void watch.look()
      }
    },

    'team:save'(changes) {
      open().save(changes)
      // The folder gets them at once, yet nobody waits for a slow one.
      void watch?.look()
      return true
    },

    'team:news': () => ({ ...status(), ...open().activity(), ...open().news() }),

    async 'team:create'({ name, teamName, data }) {
      const place = await desktop.chooseFolder({
        title: 'Choose a shared folder for the team (network drive, OneDrive or SharePoint)',
      })
      if (!place) return null
      const dir = join(place, TEAM_DIR_NAME)
      if (existsSync(join(dir, SNAPSHOT)))
        return 'That folder already holds team data. Use "Join a shared folder" instead.'
      try {
        mkdirSync(dir, { recursive: true })
      } catch (failure) {
        throw fileError(dir, failure)
      }
      // The documents first: a copy that is cut short leaves no team whose manager nobody is, or that lacks some.
      const began = Date.now()
      const failures = await bringDocuments(folder, dir)
      // Those that were added meanwhile.
      failures.push(...(await bringDocuments(folder, dir, began)))
      if (failures[0]) throw new Error(failures[0])
      const manager = { memberId: newMemberId(), name: memberName(name), role: 'manager' } as const
      const snapshot = firstSnapshot(teamName, manager, data)
      await teamFiles(dir, manager.memberId, copies).write(SNAPSHOT, snapshot)
      forgetFormerTeam()
      enter({ dir, ...manager, ...thisComputer(folder), seen: snapshot.at, sent: 0 })
      return status()
    },

    async 'team:join'(name) {
      const place = await desktop.chooseFolder({ title: 'Choose the shared "Tolvex Team Data" folder' })
      if (!place) return null
      const dir = [place, join(place, TEAM_DIR_NAME)].find(one => existsSync(join(one, SNAPSHOT)))
      if (!dir) return 'No Tolvex team data in that folder. Pick the "Tolvex Team Data" folder your QC manager shared.'
      forgetFormerTeam()
      const inspector = { memberId: newMemberId(), name: memberName(name), role: 'inspector' } as const
      enterAnew({ dir, ...inspector, ...thisComputer(folder), seen: 0, sent: 0 })
      return status()
    },

    'team:compact': () => open().compact(),

    'team:rename'(name) {
      if (!link) return
      link.name = memberName(name)
      writeLink(folder, link)
    },

    async 'team:leave'(keepCopy, evenIfLost) {
      if (!link) return false
      const { dir } = link
      // Own changes that only this computer has would be gone, unless the user keeps them in the copy.
      await team
        ?.look()
        .then(team.leave)
        .catch(failure => {
          if (!keepCopy && !evenIfLost && team?.hasUnsent()) throw failure
        })
      if (keepCopy && team?.current()) await takeDocuments(dir)
      // What was changed until now belongs to the copy.
      const data = keepCopy ? team?.current() : undefined
      if (data) keepAsOwn(folder, data)
      endWatch()
      removeLink(folder)
      link = files = team = undefined
      try {
        forgetFormerTeam()
      } catch {
        // Whoever joins again forgets it then.
      }
      return data !== undefined
    },

    'team:reveal'() {
      if (link) desktop.open(link.dir)
    },
  }

  async function takeDocuments(dir: string): Promise<void> {
    const failures = existsSync(join(dir, SNAPSHOT))
      ? await bringDocuments(dir, folder)
      : ['The team folder is out of reach.']
    for (const failure of failures) log(`documents copy: ${failure}`)
    if (failures.length > 0)
      window.notify('failed', `Some documents could not be copied, and stay in the team folder. ${failures[0]}`)
  }

  /** Gigabytes can take an hour: the host goes on answering meanwhile. */
  async function bringDocuments(from: string, to: string, since?: number): Promise<string[]> {
    const [source, target] = [from, to].map(place => join(place, 'documents')) as [string, string]
    return existsSync(source) ? working('Copying documents…', copyDocuments(source, target, since)) : []
  }
}

function firstSnapshot(
  teamName: string,
  { memberId: id, name, role }: Pick<TeamLink, 'memberId' | 'name' | 'role'>,
  data: Database,
): TeamSnapshot {
  const { currentProjectId: _, ...shared } = data
  const at = Date.now()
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
function keepAsOwn(folder: string, data: State): void {
  const file = dataFileIn(folder)
  if (existsSync(file)) copyFileSync(file, `${file}.before-team-copy`)
  writeWhole(file, asJson(data))
}
