// The own changes as the team's folder has them. They are safe in the journal; the folder gets a copy, renewed whenever
// it lacks any.
import { reaches } from '../common/reach.ts'
import type { OldChanges, SnapshotHead, TeamChangeFile, TeamPatch } from '../common/records.ts'
import { changeFile, nameOf, packedFile, secondFile } from './file-contents.ts'
import type { Journal } from './journal.ts'
import type { TeamFiles } from './team-files.ts'
import type { TeamLink } from './team-link.ts'

/** So many changes are written and read in no time. */
const MOST_EACH_TIME = 500

export function ownFiles(member: Pick<TeamLink, 'author' | 'name' | 'sent'>, files: TeamFiles, journal: Journal) {
  const { author } = member
  const own = (name: string): TeamPatch[] => files.last<TeamChangeFile>(name)?.patches ?? []

  /** A user-data folder that was restored from a copy may lack changes that the team folder has. */
  function completeJournal(changes: readonly TeamChangeFile[]): void {
    const known = new Set(journal.patches.map(nameOf))
    const there = changes.filter(file => file.memberId === author).flatMap(({ patches }) => patches)
    journal.add(there.filter(patch => !known.has(nameOf(patch))))
  }

  /** A user-data folder that came from another computer brings its journal along: the team has most of that. */
  function dropBrought(changes: readonly TeamChangeFile[]): void {
    const brought = journal.patches.filter(({ by }) => by !== author)
    if (brought.length === 0) return
    const others = changes.filter(file => file.memberId !== author)
    const there = new Set(others.flatMap(({ patches }) => patches.map(nameOf)))
    const isThere = (patch: TeamPatch) => there.has(nameOf(patch)) || files.isPackedAway(patch)
    journal.drop(patch => patch.by === author || !isThere(patch))
  }

  const packedUntil = (): number => files.last<OldChanges>(packedFile(author))?.reach[author] ?? 0

  async function renew(name: string, patches: readonly TeamPatch[], from: number): Promise<void> {
    const there = own(name)
    if (files.isWhole(name) && there.length === patches.length && there.at(-1)?.t === patches.at(-1)?.t) return
    // Most members never import anything.
    if (name === secondFile(author) && patches.length === 0 && !files.last(name)) return
    await files.write(name, { memberId: author, name: member.name, from, clock: Date.now(), patches: [...patches] })
  }

  return {
    /** Brings the journal in line with the folder. */
    compare(changes: readonly TeamChangeFile[]): void {
      completeJournal(changes)
      dropBrought(changes)
    },

    /**
     * Renews the folder's copy of the own changes when it lacks any. What the snapshot has is packed away, and an import
     * moves to a second file: the first one is written at each save.
     */
    async publish(head: SnapshotHead): Promise<void> {
      const isFolded = (patch: TeamPatch) => reaches(head.folded, patch)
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
    },

    /** Nobody renews the files of who has left: the last changes stand in both. */
    leave: (): Promise<void> => renew(secondFile(author), journal.patches, packedUntil()),
  }
}
