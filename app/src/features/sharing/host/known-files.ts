// The team's files as this computer has last read or written them, and which of them the folder no longer has so.
import { extended, goesAsFar, reaches } from '../common/reach.ts'
import type { SnapshotHead, TeamChangeFile, TeamPatch } from '../common/records.ts'
import type { Copies } from './copies.ts'
import { type Content, isPlain, nameOf, reachOf, SNAPSHOT, secondFile } from './file-contents.ts'
import type { TeamFolder } from './team-folder.ts'

/** A team's folder, with what this computer knows and keeps of it. */
export interface TeamPlace {
  /** Whose files are its own. */
  author: string
  folder: TeamFolder
  known: KnownFiles
  copies: Copies
}

interface Known {
  /** Size and time when it was read; nothing when it is gone since, and empty when it can no longer be read. */
  stamp: string | undefined
  content: Content
}

/** How long a synchronising program may take to bring a file whole. What cannot be read then is damaged. */
const COMES_WITHIN = 60_000

type KnownFiles = ReturnType<typeof knownFiles>

export function knownFiles() {
  const known = new Map<string, Known>()
  /** Since when a file cannot be read, has lost changes, or is gone. */
  const lost = new Map<string, number>()

  const all = (): [name: string, content: Content][] => [...known].map(([name, { content }]) => [name, content])
  const besides = (name: string) => all().filter(([other]) => other !== name)
  const isDamaged = (name: string): boolean => Date.now() - (lost.get(name) ?? Infinity) > COMES_WITHIN

  /** Whether an author has packed this change away. */
  const isPackedAway = (patch: TeamPatch): boolean =>
    all().some(([, content]) => 'reach' in content && reaches(content.reach, patch))

  /** What has moved to another file would be missing until that one is here, too, or a snapshot that has it. */
  function lacksOther(name: string, content: Content): boolean {
    if (!('patches' in content) || !content.from) return false
    const { memberId, from } = content
    const others = besides(name).filter(([other]) => !isPlain(other) || other === secondFile(memberId))
    const there = others.map(([, other]) => ('folded' in other ? other.folded : reachOf(other)))
    return !there.some(reach => goesAsFar(reach, { [memberId]: from }))
  }

  /** Whether no other file has some of these changes. */
  function isOnlyIn(name: string, content: Content): boolean {
    const others = besides(name).flatMap(([other, content]) => (isDamaged(other) ? [] : content))
    if ('reach' in content) return !others.some(other => 'reach' in other && goesAsFar(other.reach, content.reach))
    const there = new Set(others.flatMap(other => ('patches' in other ? other.patches.map(nameOf) : [])))
    return (content as TeamChangeFile).patches.some(patch => !there.has(nameOf(patch)) && !isPackedAway(patch))
  }

  return {
    all,
    isDamaged,
    isPackedAway,
    isOnlyIn,
    lacksOther,
    has: (name: string): boolean => known.has(name),
    stampOf: (name: string): string | undefined => known.get(name)?.stamp,

    /** What was last read of a file. */
    last: <Last extends Content>(name: string): Last | undefined => known.get(name)?.content as Last | undefined,

    /** From an own copy: the folder may have lost it. */
    recall: (name: string, stamp: string, content: Content): void => void known.set(name, { stamp, content }),

    /** As the folder has it now. */
    keep(name: string, stamp: string, content: Content): void {
      known.set(name, { stamp, content })
      lost.delete(name)
    },

    /** It counts as it was last read, and is tried again. */
    lose(name: string, stamp: string | undefined): void {
      if (!lost.has(name)) lost.set(name, Date.now())
      const last = known.get(name)
      if (last) last.stamp = stamp && ''
    },

    /** Each file has its time again once the folder is back. */
    loseNone: (): void => lost.clear(),

    /** From now on it counts as it is. */
    forget(name: string): void {
      known.delete(name)
      lost.delete(name)
    },

    /**
     * Whether it had changes that are neither in this content nor in another file. An older snapshot will do: the change
     * files hold the rest.
     */
    hadMore(name: string, content: Content): boolean {
      const last = known.get(name)?.content
      return last !== undefined && !goesAsFar(reachOf(content), reachOf(last)) && isOnlyIn(name, last)
    },

    /** Whether every author's changes are here that the snapshot has, and none waits for another file. */
    isComplete({ folded }: SnapshotHead): boolean {
      const files = besides(SNAPSHOT)
      // A file may hold what its author brought along from a former computer.
      const there = files.map(([, content]) => extended(reachOf(content), 'patches' in content ? content.patches : []))
      return (
        Object.entries(folded).every(([by, t]) => there.some(reach => reaches(reach, { by, t }))) &&
        files.every(([name, content]) => !lacksOther(name, content))
      )
    },
  }
}
