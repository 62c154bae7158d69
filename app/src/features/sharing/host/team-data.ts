// The data that the team shares, as this computer has merged them, and what of it the window has not heard yet.
import { diff, type Rec, type State } from '../../../base/kernel/common/changes.ts'
import { fieldOf } from '../../../base/kernel/common/parts.ts'
import type { TeamActivity, TeamNews } from '../common/channels.ts'
import { applyAll, inOrder, key, pending, withLater } from '../common/merge.ts'
import { overlookedIn } from '../common/overlooked.ts'
import { extended, goesAsFar, memberOf, type Reach } from '../common/reach.ts'
import type { SnapshotHead, TeamChangeFile, TeamPatch, TeamSnapshot, Tombs } from '../common/records.ts'
import { replacedIn } from '../common/replaced.ts'
import { recordName } from '../common/rights.ts'
import { nameOf } from './file-contents.ts'
import type { TeamFiles } from './team-files.ts'

const MOST_RECENT = 300

interface Merged {
  data: State
  tombs: Tombs
  /** What the snapshot had when the data were opened. */
  folded: TeamSnapshot['folded']
  /** What was made since, in order. */
  patches: TeamPatch[]
  known: Set<string>
}

/** All changes that are in no packed file, as they are when asked for: the user goes on while files are read. */
type Changes = () => Pick<TeamChangeFile, 'patches'>[]

export function teamData(files: TeamFiles) {
  let merged: Merged | undefined
  /** What the window has to be told: records, and single values under "$". */
  let touched = new Set<string>()
  /** What the window itself has deleted, and nobody changed since: it knows all of it that can come back. */
  const deletedHere = new Set<string>()

  /** What the team has changed beyond a snapshot, with what packed files have to say about it. */
  async function beyond(head: SnapshotHead, changes: Changes): Promise<TeamPatch[]> {
    const late = pending(head, changes()).filter(({ t }) => t <= head.at)
    const old = await files.unpacked(head, new Set(late.map(key)))
    return pending(head, [...changes(), { patches: old }])
  }

  async function open(head: SnapshotHead, changes: Changes): Promise<Merged> {
    const { data, tombs, folded } = await files.snapshot()
    const patches = await beyond(head, changes)
    applyAll(data, patches, tombs)
    return { data, tombs, folded, patches, known: new Set(patches.map(nameOf)) }
  }

  function add(made: readonly TeamPatch[]): void {
    if (!merged || made.length === 0) return
    const { data, tombs, patches, known } = merged
    applyAll(data, made, tombs)
    for (const patch of made) {
      const name = nameOf(patch)
      if (known.has(name)) continue
      known.add(name)
      patches.push(patch)
    }
    patches.sort(inOrder)
  }

  const touch = ({ c, id }: { c: string; id: string }): void => void touched.add(`${c} ${id}`)

  return {
    beyond,

    /** Brings in what was read. */
    async take(head: SnapshotHead, changes: Changes): Promise<void> {
      if (!merged || !hasAllOf(head, merged)) {
        const next = await open(head, changes)
        if (merged) {
          const { data, known } = merged
          // Of a change that a later one has replaced the window learns at least that it was there.
          const fresh = next.patches.filter(patch => !known.has(nameOf(patch)))
          for (const change of [...diff(data, next.data), ...fresh]) touch(change)
        }
        deletedHere.clear()
        merged = next
        return
      }
      const { folded, known } = merged
      const fresh = pending({ folded }, changes()).filter(patch => !known.has(nameOf(patch)))
      const isLate = fresh.some(({ t }) => t <= head.at)
      const old = isLate ? await files.unpacked(head, new Set(fresh.map(key))) : []
      const made = withLater(fresh, [...merged.patches, ...old])
      add(made)
      for (const patch of made) {
        touch(patch)
        deletedHere.delete(key(patch))
      }
    },

    /**
     * Own changes, unless they came in with what was read meanwhile. The window knows them, but not what others did to a
     * record that is brought back.
     */
    addOwn(patches: readonly TeamPatch[]): void {
      const isGone = ({ c, id }: TeamPatch) => merged?.tombs[c]?.[id] !== undefined
      const deletions = new Set(patches.filter(patch => patch.del && !isGone(patch)))
      add(patches.filter(patch => !merged?.known.has(nameOf(patch))))
      for (const patch of patches) {
        if (deletions.has(patch)) deletedHere.add(key(patch))
        else if (patch.back && !deletedHere.delete(key(patch))) touch(patch)
      }
    },

    /** Nothing before the folder was read. */
    now: (): State | undefined => merged?.data,

    reach: (): Reach => (merged ? reachOf(merged) : {}),

    hasNews: (): boolean => touched.size > 0,

    news(): Pick<TeamNews, 'records' | 'values'> {
      const places = [...touched].map(place => place.split(' ') as Place)
      touched = new Set()
      return statesAt(places, merged?.data ?? {})
    },

    activity: (): TeamActivity => activityOf(merged?.patches ?? [], merged?.tombs ?? {}),
  }
}

/** A newer snapshot holds nothing that this computer lacks, unless it has slept for weeks. */
const hasAllOf = (head: SnapshotHead, merged: Merged): boolean => goesAsFar(reachOf(merged), head.folded)

/** How far the changes of each author are in it. */
const reachOf = ({ folded, patches }: Merged): Reach => extended(folded, patches)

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

function activityOf(patches: readonly TeamPatch[], tombs: Tombs): TeamActivity {
  const lastBy = lastByOf(patches)
  // Who works alone replaces nothing unseen.
  const isAlone = new Set(Object.keys(lastBy).map(memberOf)).size < 2
  return {
    recent: patches
      .slice(-MOST_RECENT)
      .reverse()
      .map(({ t, who, c, id, add, del, set = {} }) => {
        const fields = [...new Set(Object.keys(set).map(fieldOf))]
        return { t, who, c, id, add, del, fields, gone: recordName(tombs[c]?.[id]?.record) }
      }),
    lastBy,
    overlooked: isAlone ? [] : overlookedIn(patches, tombs),
    replaced: isAlone ? [] : replacedIn(patches),
  }
}

/** Somebody may write on several computers. */
function lastByOf(patches: readonly TeamPatch[]): TeamActivity['lastBy'] {
  const last = extended({}, patches)
  return extended(
    last,
    Object.entries(last).map(([by, t]) => ({ by: memberOf(by), t })),
  )
}
