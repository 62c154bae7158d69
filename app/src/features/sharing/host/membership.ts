// This computer's place in a team: the link to its folder, the team that is open there, and the watch on it.
import { today } from '../../../base/kernel/common/days.ts'
import type { Host } from '../../../base/kernel/host/host.ts'
import type { TeamStatus } from '../common/channels.ts'
import type { SnapshotHead } from '../common/records.ts'
import { copiesIn, placeOfCopies } from './copies.ts'
import { SNAPSHOT } from './file-contents.ts'
import { type Journal, journalIn, openJournal } from './journal.ts'
import { openTeam, type Team } from './team.ts'
import { teamFiles } from './team-files.ts'
import { leaveLink, movedTo, readLink, type TeamLink, thisComputer, writeLink } from './team-link.ts'
import { type Watch, watchTeam } from './watch.ts'

export type Membership = ReturnType<typeof membershipOf>

export function membershipOf({ folder, window, log }: Host) {
  const copies = copiesIn(placeOfCopies(folder))
  const filesOf = ({ dir, author }: TeamLink) => teamFiles(dir, author, copies)
  let link = readLink(folder)
  let files = link && filesOf(link)
  let team: Team | undefined
  /** One for all who write there: each knows where the file ends. */
  let journal: Journal | undefined
  let watch: Watch | undefined

  /**
   * Opens the linked folder. What was copied from another computer goes on as the same member, with the changes that
   * perhaps no other has, and writes files of its own: both may be in use.
   */
  function open(): Team {
    if (!link || !files) throw new Error('Not connected to a team folder')
    const here = thisComputer(folder)
    if (link.computer !== here.computer && link.place !== here.place) enter(movedTo(here, link))
    Object.assign(link, here)
    team ??= openTeam(link, files, ownJournal())
    return team
  }

  /** Links this computer as a new member, who stands among the others from then on. */
  function enterAnew(next: TeamLink, now: number): void {
    const { memberId: id, name, role, seen } = next
    const t = Math.max(now, seen + 1)
    const set = { name, role, joined: today() }
    // First of all: a member without a record could change nothing.
    ownJournal().add([{ c: 'members', id, set, add: true, t, seq: 0, by: next.author, who: name }])
    enter(next)
  }

  function ownJournal(): Journal {
    journal ??= openJournal(journalIn(folder))
    return journal
  }

  function enter(next: TeamLink): void {
    writeLink(folder, next)
    link = next
    files = filesOf(next)
    team = undefined
    endWatch()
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
    /** Nothing while this computer works on its own. */
    link: (): TeamLink | undefined => link,
    /** As far as it is open. */
    team: (): Team | undefined => team,
    open,
    enter,
    enterAnew,

    status(): TeamStatus {
      const { dir, memberId, name } = link!
      return {
        dir,
        memberId,
        name,
        teamName: files?.last<SnapshotHead>(SNAPSHOT)?.teamName ?? '',
        reachable: files?.isHere() ?? false,
        problem: watch?.problem() ?? null,
        ahead: team?.ahead() ?? [],
        refused: files?.refused() ?? [],
      }
    },

    /** Own changes reach the folder now, if it takes any. Nobody waits for a slow one. */
    look(): void {
      watch ??= startWatch()
      void watch.look()
    },

    rename(name: string): void {
      if (!link) return
      link.name = name
      writeLink(folder, link)
    },

    end(): void {
      endWatch()
      leaveLink(folder)
      link = files = team = journal = undefined
    },
  }
}
