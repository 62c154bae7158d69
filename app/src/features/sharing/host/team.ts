// One team folder with its members' changes merged, kept up to date while others work.
import type { Rec, State } from '../../../base/kernel/common/changes.ts'
import type { Role } from '../../../base/kernel/common/roles.ts'
import { inTurns } from '../../../base/kernel/common/turns.ts'
import type { TeamChange } from '../common/channels.ts'
import type { Reach } from '../common/reach.ts'
import type { SnapshotHead, TeamChangeFile, TeamPatch } from '../common/records.ts'
import { LATEST, SNAPSHOT } from './file-contents.ts'
import { CLOCKS_DIFFER } from './folder-clock.ts'
import type { Journal } from './journal.ts'
import { ownFiles } from './own-files.ts'
import { teamData } from './team-data.ts'
import type { TeamFiles } from './team-files.ts'
import type { TeamLink } from './team-link.ts'

/** Changes stay apart for two weeks, so that who was away for less needs no second look. */
const FOLDED_AFTER = 14 * 86_400_000
/** Own changes that are brought in while a question may wait. */
const AT_ONCE = 4000

/** Each by itself, as the others may be packed away by then. What is new replaces nothing. */
const tellsHeard = ({ add }: TeamChange, seq: number): boolean => seq === 0 || (seq < MOST_TELLING && !add)
/** Of thousands that are changed at once, the first one tells it for all. */
const MOST_TELLING = 100

/** This computer as a member of the team. All but the ids and the name is kept up to date. */
type Member = Pick<TeamLink, 'memberId' | 'author' | 'name' | 'role' | 'team' | 'seen' | 'sent'>

export type Team = ReturnType<typeof openTeam>

export function openTeam(member: Member, files: TeamFiles, journal: Journal) {
  const { memberId, author } = member
  const data = teamData(files)
  const own = ownFiles(member, files, journal)
  /** The folder is read and written by one piece of work at a time. */
  const inTurn = inTurns()
  let ahead: { name: string; by: number }[] = []
  let clock = () => Date.now()
  /** Own changes that the disk has and the merged state does not: thousands go in between two answers of the host. */
  let left: readonly TeamPatch[] = []

  /** What the window knows of the others' changes. */
  let heard: Reach = {}

  function hear(): void {
    const { [author]: _own, ...others } = data.reach()
    heard = others
  }

  function addOwn(count = left.length): void {
    const next = left.slice(0, count)
    left = left.slice(count)
    data.addOwn(next)
    if (left.length > 0) setImmediate(addOwn, AT_ONCE)
  }

  /** What the window and the folder get is complete. */
  const current = (): State | undefined => {
    addOwn()
    return data.now()
  }

  const withOwn = (changes: readonly TeamChangeFile[]) => () => [
    ...changes.filter(file => file.memberId !== author),
    { patches: [...journal.patches] },
  ]

  /** Something was read that is not in the merged state yet. */
  let isBehind = false

  async function read() {
    isBehind = true
    const found = await files.read()
    const { head, changes } = found
    member.team ??= head.created
    // Its data may hold the own changes already, and later ones: sent again, they would win.
    if (head.created !== member.team)
      throw new Error('The folder now holds another team. Stop sharing on this computer, then join that team.')
    ahead = changes
      .map(({ memberId: by, name, clock = 0 }) => ({ name, by: by === author ? 0 : clock - Date.now() }))
      .filter(({ by }) => by > CLOCKS_DIFFER)
    own.compare(changes)
    const times = withOwn(changes)().map(({ patches }) => patches.at(-1)?.t ?? 0)
    member.seen = Math.max(member.seen, ...times, ...Object.values(head.folded))
    await data.take(head, withOwn(changes))
    const members = (data.now()?.members ?? []) as Rec[]
    member.role = (members.find(({ id }) => id === memberId)?.role as Role | undefined) ?? 'viewer'
    isBehind = false
    return found
  }

  /** Whoever asks while a look waits for its turn is served by that one: a slow folder gathers no queue of them. */
  let next: Promise<void> | undefined

  return {
    /** Fails when the folder is out of reach. One that can only be read will do, and one that was read before. */
    async load(): Promise<State> {
      if (!data.now()) {
        const { head } = await inTurn(read)
        clock = await files.clock(Date.parse(head.created))
      }
      // The window gets them all.
      addOwn()
      data.news()
      hear()
      return data.now()!
    },

    /** Returns once the changes are safe on this computer. */
    save(changes: readonly TeamChange[]): void {
      if (!data.now()) throw new Error('The team folder is not reachable, so nothing can be changed yet.')
      const now = clock()
      const first = Math.max(now < LATEST ? now : 0, member.seen + 1)
      const patches = changes.map(
        (change, seq): TeamPatch => ({
          ...change,
          ...{ t: first + seq, seq, by: author, who: member.name },
          ...(tellsHeard(change, seq) && { heard }),
        }),
      )
      journal.add(patches)
      member.seen = Math.max(member.seen, first + patches.length - 1)
      left = [...left, ...patches]
      if (patches.length <= AT_ONCE) addOwn()
      else setImmediate(addOwn, AT_ONCE)
    },

    /** Fails when the folder is out of reach, or does not take own changes. */
    look(): Promise<void> {
      next ??= inTurn(async () => {
        next = undefined
        if (isBehind || (await files.hasChanged())) await read()
        await own.publish(files.last<SnapshotHead>(SNAPSHOT)!)
      })
      return next
    },

    /** Whether the window has something to hear, also from a folder that can only be read. */
    hasNews() {
      addOwn()
      return data.hasNews()
    },
    news() {
      addOwn()
      hear()
      return data.news()
    },
    activity: data.activity,

    /** False when there is nothing to fold in, or a file is behind what the snapshot has of it. */
    compact: (): Promise<boolean> =>
      inTurn(async () => {
        const { head, changes, missed } = await read()
        const cutoff = clock() - FOLDED_AFTER
        if (missed || !files.isComplete(head)) return false
        const due = (await data.beyond(head, withOwn(changes))).filter(({ t }) => t <= cutoff)
        return due.length > 0 && files.foldIn(head, due, cutoff)
      }),

    leave: (): Promise<void> => inTurn(own.leave),

    /** Whether this computer alone has changes of its user. */
    hasUnsent: (): boolean => (journal.patches.at(-1)?.t ?? 0) > member.sent,

    /** The data as this computer knows them, also without the folder. */
    current,

    ahead: () => ahead,
  }
}
