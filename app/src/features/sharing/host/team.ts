// One team folder with its members' changes merged, kept up to date while others work. Own changes are safe in
// the journal first; the folder gets a copy, renewed whenever it lacks any.
import { diff, type Rec, type State } from '../../../base/kernel/common/changes.ts'
import { fieldOf } from '../../../base/kernel/common/parts.ts'
import type { Role } from '../../../base/kernel/common/roles.ts'
import { inTurns } from '../../../base/kernel/common/turns.ts'
import type { TeamActivity, TeamChange, TeamNews } from '../common/channels.ts'
import { applyAll, build, compact, inOrder, pending } from '../common/merge.ts'
import type { TeamChangeFile, TeamPatch, TeamSnapshot, Tombs } from '../common/records.ts'
import type { Journal } from './journal.ts'
import { changeFile, nameOf, oldChangeFile, SNAPSHOT, type teamFiles } from './team-files.ts'
import type { TeamLink } from './team-link.ts'

/** Changes stay apart for two weeks, so that who was away for less needs no second look. */
const FOLDED_AFTER = 14 * 86_400_000
const MOST_RECENT = 300
/** So many changes are written and read in no time. */
const MOST_EACH_TIME = 500
/** Clocks that nobody sets right differ by minutes. */
const CLOCKS_DIFFER = 10 * 60_000

/** This computer as a member of the team. All but the id and the name is kept up to date. */
type Member = Pick<TeamLink, 'memberId' | 'name' | 'role' | 'team' | 'seen' | 'sent'>

interface Merged {
  snapshot: TeamSnapshot
  data: State
  tombs: Tombs
  /** What is in it beyond the snapshot, in order. */
  patches: TeamPatch[]
  known: Set<string>
}

export type Team = ReturnType<typeof openTeam>

export function openTeam(member: Member, files: ReturnType<typeof teamFiles>, journal: Journal) {
  const { memberId } = member
  const author = () => ({ memberId, name: member.name })
  let merged: Merged | undefined
  /** What the window has to be told: records, and single values under "$". */
  let touched = new Set<string>()
  /** The folder is read and written by one piece of work at a time. */
  const inTurn = inTurns()
  let ahead: { name: string; by: number }[] = []

  const own = (name: string): TeamPatch[] => files.last<TeamChangeFile>(name)?.patches ?? []

  /** A user-data folder that was restored from a copy may lack changes that the team folder has. */
  function completeJournal(changes: readonly TeamChangeFile[]): void {
    const known = new Set(journal.patches.map(nameOf))
    const there = changes.filter(file => file.memberId === memberId).flatMap(({ patches }) => patches)
    journal.add(there.filter(patch => !known.has(nameOf(patch))))
  }

  function take(snapshot: TeamSnapshot, changes: readonly TeamChangeFile[]): void {
    const all = [...changes.filter(file => file.memberId !== memberId), { ...author(), patches: [...journal.patches] }]
    const last = all.map(({ patches }) => patches.at(-1)?.t ?? 0)
    member.seen = Math.max(member.seen, ...last, ...Object.values(snapshot.folded))
    const fresh = pending(snapshot, all).filter(patch => !merged?.known.has(nameOf(patch)))
    if (merged && merged.snapshot === snapshot && canFollow(merged.patches, fresh)) {
      add(merged, fresh)
      for (const patch of fresh) touch(patch)
      return
    }
    const next = build(snapshot, all)
    for (const change of merged ? diff(merged.data, next.data) : []) touch(change)
    merged = { snapshot, ...next, known: new Set(next.patches.map(nameOf)) }
  }

  function add(state: Merged, fresh: readonly TeamPatch[]): void {
    applyAll(state.data, fresh, state.tombs)
    state.patches.push(...fresh)
    state.patches.sort(inOrder)
    for (const patch of fresh) state.known.add(nameOf(patch))
  }

  const touch = ({ c, id }: { c: string; id: string }): void => void touched.add(`${c} ${id}`)

  /**
   * Renews the folder's copy of the own changes when it lacks any. What is folded in moves to a second file, and so
   * does an import: the first one is written at each save.
   */
  async function publish(): Promise<void> {
    const { patches } = journal
    const last = patches.at(-1)?.t ?? 0
    const folded = files.last<TeamSnapshot>(SNAPSHOT)?.folded[memberId] ?? 0
    let cut = Math.max(folded, own(oldChangeFile(memberId)).at(-1)?.t ?? 0)
    if (patches.filter(({ t }) => t > cut).length > MOST_EACH_TIME) cut = last
    const old = patches.filter(({ t }) => t <= cut)
    const recent = patches.filter(({ t }) => t > cut)
    const isThere = (name: string, wanted: readonly TeamPatch[]) =>
      files.isWhole(name) && own(name).length === wanted.length && own(name).at(-1)?.t === wanted.at(-1)?.t
    if (old.length > 0 && !isThere(oldChangeFile(memberId), old)) {
      await files.write(oldChangeFile(memberId), { ...author(), patches: old })
    }
    if (!isThere(changeFile(memberId), recent)) {
      await files.write(changeFile(memberId), {
        ...author(),
        from: old.at(-1)?.t ?? 0,
        clock: Date.now(),
        patches: recent,
      })
    }
    member.sent = last
    await files.mend()
  }

  /** Something was read that is not in the merged state yet. */
  let isBehind = false

  async function read() {
    isBehind = true
    const found = await files.read()
    const { snapshot, changes } = found
    member.team ??= snapshot.created
    // Its data may hold the own changes already, and later ones: sent again, they would win.
    if (snapshot.created !== member.team)
      throw new Error('The folder now holds another team. Stop sharing on this computer, then join that team.')
    ahead = changes
      .map(({ memberId: author, name, clock = 0 }) => ({ name, by: author === memberId ? 0 : clock - Date.now() }))
      .filter(({ by }) => by > CLOCKS_DIFFER)
    completeJournal(changes)
    take(snapshot, changes)
    const members = (merged?.data.members ?? []) as Rec[]
    member.role = (members.find(({ id }) => id === memberId)?.role as Role | undefined) ?? 'viewer'
    isBehind = false
    return found
  }

  /** Whoever asks while a look waits for its turn is served by that one: a slow folder gathers no queue of them. */
  let next: Promise<void> | undefined

  return {
    /** Fails when the folder is out of reach. One that can only be read will do, and one that was read before. */
    async load(): Promise<State> {
      if (!merged) await inTurn(read)
      touched = new Set()
      return merged!.data
    },

    /** Returns once the changes are safe on this computer. */
    save(changes: readonly TeamChange[]): void {
      if (!merged) throw new Error('The team folder is not reachable, so nothing can be changed yet.')
      const first = Math.max(Date.now(), member.seen + 1)
      const { memberId: by, name: who } = member
      const patches = changes.map((change, seq): TeamPatch => ({ ...change, t: first + seq, seq, by, who }))
      journal.add(patches)
      member.seen = Math.max(member.seen, first + patches.length - 1)
      add(merged, patches)
      // A record that is brought back has what others changed meanwhile.
      for (const patch of patches) if (patch.back) touch(patch)
    },

    /** Fails when the folder is out of reach, or does not take own changes. */
    look(): Promise<void> {
      next ??= inTurn(async () => {
        next = undefined
        if (isBehind || (await files.hasChanged())) await read()
        await publish()
      })
      return next
    },

    /** Whether the window has something to hear, also from a folder that can only be read. */
    hasNews: (): boolean => touched.size > 0,

    news(): Pick<TeamNews, 'records' | 'values'> {
      const places = [...touched].map(place => place.split(' ') as Place)
      touched = new Set()
      return statesAt(places, merged?.data ?? {})
    },

    activity: (): TeamActivity => activityOf(merged?.patches ?? []),

    /** False when there is nothing to fold in, or a file is behind what the snapshot has of it. */
    compact: (): Promise<boolean> =>
      inTurn(async () => {
        const { snapshot, changes, missed } = await read()
        const cutoff = Date.now() - FOLDED_AFTER
        if (missed || !isComplete(snapshot, changes)) return false
        if (!pending(snapshot, changes).some(({ t }) => t <= cutoff)) return false
        await files.write(SNAPSHOT, compact(snapshot, changes, cutoff))
        return true
      }),

    /** Nobody renews the files of who has left: the last changes stand in both. */
    leave: (): Promise<void> =>
      inTurn(() => files.write(oldChangeFile(memberId), { ...author(), patches: journal.patches })),

    /** Whether this computer alone has changes of its user. */
    hasUnsent: (): boolean => (journal.patches.at(-1)?.t ?? 0) > member.sent,

    /** The data as this computer knows them, also without the folder. */
    current: (): State | undefined => merged?.data,

    ahead: () => ahead,
  }
}

type Place = [list: string, id: string]

function statesAt(places: readonly Place[], data: State): Pick<TeamNews, 'records' | 'values'> {
  const lists = new Map<string, Map<string, Rec>>()
  for (const [list] of places) {
    if (list === '$' || lists.has(list)) continue
    lists.set(list, new Map(((data[list] ?? []) as Rec[]).map(record => [record.id, record])))
  }
  return {
    records: places.filter(([list]) => list !== '$').map(([list, id]) => [list, id, lists.get(list)!.get(id) ?? null]),
    values: Object.fromEntries(places.filter(([list]) => list === '$').map(([, key]) => [key, data[key] ?? null])),
  }
}

const activityOf = (patches: readonly TeamPatch[]): TeamActivity => ({
  recent: patches
    .slice(-MOST_RECENT)
    .reverse()
    .map(({ t, who, c, id, add, del, set = {} }) => {
      const fields = [...new Set(Object.keys(set).map(fieldOf))]
      return { t, who, c, id, add, del, fields }
    }),
  lastBy: Object.fromEntries(patches.map(({ by, t }) => [by, t])),
})

/** Whether changes can be made after others that are later: when none of these concerns the same record. */
function canFollow(made: readonly TeamPatch[], fresh: readonly TeamPatch[]): boolean {
  const [first] = fresh
  if (!first) return true
  const place = ({ c, id }: TeamPatch) => `${c} ${id}`
  const later = new Set(made.slice(made.findLastIndex(patch => inOrder(patch, first) < 0) + 1).map(place))
  return !fresh.some(patch => later.has(place(patch)))
}

/** Whether every author's changes are here that the snapshot has folded in, and none waits for its second file. */
function isComplete({ folded }: TeamSnapshot, files: readonly TeamChangeFile[]): boolean {
  const reaches = (author: string, time: number, list: readonly TeamChangeFile[]) =>
    list.some(({ memberId, patches }) => memberId === author && (patches.at(-1)?.t ?? 0) >= time)
  const secondFiles = files.filter(({ from }) => !from)
  return (
    Object.entries(folded).every(([author, time]) => reaches(author, time, files)) &&
    files.every(({ memberId, from }) => !from || reaches(memberId, from, secondFiles))
  )
}
