// One team folder with its members' changes merged, kept up to date while others work. Own changes are safe in
// the journal first; the folder gets a copy, renewed whenever it lacks any.
import { diff, type Rec, type State } from '../../../base/kernel/common/changes.ts'
import { fieldOf } from '../../../base/kernel/common/parts.ts'
import type { Role } from '../../../base/kernel/common/roles.ts'
import { inTurns } from '../../../base/kernel/common/turns.ts'
import type { TeamActivity, TeamChange, TeamNews } from '../common/channels.ts'
import { applyAll, inOrder, key, pending, withLater } from '../common/merge.ts'
import type { OldChanges, SnapshotHead, TeamChangeFile, TeamPatch, TeamSnapshot, Tombs } from '../common/records.ts'
import { changeFile, LATEST, packedFile, SNAPSHOT, secondFile } from './file-contents.ts'
import type { Journal } from './journal.ts'
import { goesAsFar, nameOf, type teamFiles } from './team-files.ts'
import type { TeamLink } from './team-link.ts'

/** Changes stay apart for two weeks, so that who was away for less needs no second look. */
const FOLDED_AFTER = 14 * 86_400_000
const MOST_RECENT = 300
/** So many changes are written and read in no time. */
const MOST_EACH_TIME = 500
/** Clocks that nobody sets right differ by minutes. */
const CLOCKS_DIFFER = 10 * 60_000

/** This computer as a member of the team. All but the ids and the name is kept up to date. */
type Member = Pick<TeamLink, 'memberId' | 'author' | 'name' | 'role' | 'team' | 'seen' | 'sent'>

interface Merged {
  data: State
  tombs: Tombs
  /** What the snapshot had when the data were opened. */
  folded: TeamSnapshot['folded']
  /** What was made since, in order. */
  patches: TeamPatch[]
  known: Set<string>
}

export type Team = ReturnType<typeof openTeam>

export function openTeam(member: Member, files: ReturnType<typeof teamFiles>, journal: Journal) {
  const { memberId, author } = member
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
    const there = changes.filter(file => file.memberId === author).flatMap(({ patches }) => patches)
    journal.add(there.filter(patch => !known.has(nameOf(patch))))
  }

  /** A user-data folder that came from another computer brings its journal along: the team has most of that. */
  function dropBrought({ head, changes }: { head: SnapshotHead; changes: readonly TeamChangeFile[] }): void {
    const brought = journal.patches.filter(({ by }) => by !== author)
    if (brought.length === 0) return
    const others = changes.filter(file => file.memberId !== author)
    const there = new Set(others.flatMap(({ patches }) => patches.map(nameOf)))
    const isThere = (patch: TeamPatch) => patch.t <= (head.folded[patch.by] ?? 0) || there.has(nameOf(patch))
    journal.drop(patch => patch.by === author || !isThere(patch))
  }

  /** All changes that are in no packed file. */
  const withOwn = (changes: readonly TeamChangeFile[]) => [
    ...changes.filter(file => file.memberId !== author),
    { patches: [...journal.patches] },
  ]

  /** What the team has changed beyond a snapshot, with what packed files have to say about it. */
  async function beyond(head: SnapshotHead, changes: readonly TeamChangeFile[]): Promise<TeamPatch[]> {
    const late = pending(head, withOwn(changes)).filter(({ t }) => t <= head.at)
    const old = await files.unpacked(head, new Set(late.map(key)))
    // The user may have gone on meanwhile.
    return pending(head, [...withOwn(changes), { patches: old }])
  }

  async function open(head: SnapshotHead, changes: readonly TeamChangeFile[]): Promise<Merged> {
    const { data, tombs, folded } = await files.snapshot()
    const patches = await beyond(head, changes)
    applyAll(data, patches, tombs)
    return { data, tombs, folded, patches, known: new Set(patches.map(nameOf)) }
  }

  /** A newer snapshot holds nothing that this computer lacks, unless it has slept for weeks. */
  function hasAllOf({ folded }: SnapshotHead, state: Merged): boolean {
    const reach = { ...state.folded }
    for (const { by, t } of state.patches) reach[by] = Math.max(t, reach[by] ?? 0)
    return goesAsFar(reach, folded)
  }

  async function take(head: SnapshotHead, changes: readonly TeamChangeFile[]): Promise<void> {
    const lastOf = ({ patches }: { patches: readonly TeamPatch[] }) => patches.at(-1)?.t ?? 0
    member.seen = Math.max(member.seen, ...withOwn(changes).map(lastOf), ...Object.values(head.folded))
    if (!merged || !hasAllOf(head, merged)) {
      const next = await open(head, changes)
      for (const change of merged ? diff(merged.data, next.data) : []) touch(change)
      merged = next
      return
    }
    const { known } = merged
    const fresh = pending(merged, withOwn(changes)).filter(patch => !known.has(nameOf(patch)))
    const isLate = fresh.some(({ t }) => t <= head.at)
    const old = isLate ? await files.unpacked(head, new Set(fresh.map(key))) : []
    const made = withLater(fresh, [...merged.patches, ...old])
    add(merged, made)
    for (const patch of made) touch(patch)
  }

  function add(state: Merged, made: readonly TeamPatch[]): void {
    if (made.length === 0) return
    applyAll(state.data, made, state.tombs)
    const fresh = made.filter(patch => !state.known.has(nameOf(patch)))
    state.patches.push(...fresh)
    state.patches.sort(inOrder)
    for (const patch of fresh) state.known.add(nameOf(patch))
  }

  const touch = ({ c, id }: { c: string; id: string }): void => void touched.add(`${c} ${id}`)

  /**
   * Renews the folder's copy of the own changes when it lacks any. What the snapshot has is packed away, and an import
   * moves to a second file: the first one is written at each save.
   */
  async function publish(head: SnapshotHead): Promise<void> {
    const isFolded = ({ by, t }: TeamPatch) => t <= (head.folded[by] ?? 0)
    await files.pack(journal.patches.filter(isFolded))
    journal.drop(patch => !isFolded(patch))
    const { patches } = journal
    const last = patches.at(-1)?.t ?? 0
    let cut = own(secondFile(author)).at(-1)?.t ?? 0
    if (patches.filter(({ t }) => t > cut).length > MOST_EACH_TIME) cut = last
    const old = patches.filter(({ t }) => t <= cut)
    await renew(secondFile(author), old, packedUntil())
    await renew(changeFile(author), patches.slice(old.length), old.at(-1)?.t ?? packedUntil())
    member.sent = Math.max(last, member.sent)
    await files.mend()
  }

  const packedUntil = (): number => files.last<OldChanges>(packedFile(author))?.reach[author] ?? 0

  async function renew(name: string, patches: readonly TeamPatch[], from: number): Promise<void> {
    const there = own(name)
    if (files.isWhole(name) && there.length === patches.length && there.at(-1)?.t === patches.at(-1)?.t) return
    // Most members never import anything.
    if (name === secondFile(author) && patches.length === 0 && !files.last(name)) return
    await files.write(name, { memberId: author, name: member.name, from, clock: Date.now(), patches: [...patches] })
  }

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
    completeJournal(changes)
    dropBrought(found)
    await take(head, changes)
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
      const now = Date.now()
      const first = Math.max(now < LATEST ? now : 0, member.seen + 1)
      const patches = changes.map(
        (change, seq): TeamPatch => ({ ...change, t: first + seq, seq, by: author, who: member.name }),
      )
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
        await publish(files.last<SnapshotHead>(SNAPSHOT)!)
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
        const { head, changes, missed } = await read()
        const cutoff = Date.now() - FOLDED_AFTER
        if (missed || !files.isComplete(head)) return false
        const due = (await beyond(head, changes)).filter(({ t }) => t <= cutoff)
        return due.length > 0 && files.foldIn(head, due, cutoff)
      }),

    /** Nobody renews the files of who has left: the last changes stand in both. */
    leave: (): Promise<void> => inTurn(() => renew(secondFile(author), journal.patches, packedUntil())),

    /** Whether this computer alone has changes of its user. */
    hasUnsent: (): boolean => (journal.patches.at(-1)?.t ?? 0) > member.sent,

    /** The data as this computer knows them, also without the folder. */
    current: (): State | undefined => merged?.data,

    ahead: () => ahead,
  }
}

/** Whoever works on several computers writes a file on each: "ann", "ann-b7x2". */
const memberOf = (author: string): string => author.split('-')[0]!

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
  // Somebody may write on several computers.
  lastBy: Object.fromEntries(
    patches.flatMap(({ by, t }) => [
      [memberOf(by), t],
      [by, t],
    ]),
  ),
})
