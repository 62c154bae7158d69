// The files of a team folder, as this computer sees them: what was last read of each (known-files), how they are read
// (read-files) and written (write-files), and where changes go that the snapshot has (packed-files). What they say is
// merged in team-data.
import { inBackground } from '../../../base/kernel/host/background.ts'
import type { SnapshotHead, TeamPatch } from '../common/records.ts'
import type { Copies } from './copies.ts'
import { SNAPSHOT } from './file-contents.ts'
import { folderClock } from './folder-clock.ts'
import { knownFiles } from './known-files.ts'
import { packedFiles } from './packed-files.ts'
import { fileReader } from './read-files.ts'
import { teamFolder } from './team-folder.ts'
import { fileWriter } from './write-files.ts'

const old = inBackground<typeof import('./old-changes.ts')>(import.meta.resolve('./old-changes.ts'))

export type TeamFiles = ReturnType<typeof teamFiles>

export function teamFiles(dir: string, author: string, copies: Copies) {
  const folder = teamFolder(dir, author)
  const known = knownFiles()
  const place = { author, folder, known, copies }
  const reader = fileReader(place)
  const writer = fileWriter(place, reader)
  return {
    ...reader,
    ...writer,
    ...packedFiles(place, reader, writer),

    /** Answers whether this computer was the one that did it. */
    async foldIn({ at }: SnapshotHead, patches: TeamPatch[], cutoff: number): Promise<boolean> {
      const file = folder.pathOf(SNAPSHOT)
      return old.foldIn(file, at, patches, cutoff, `${file}.${author}.tmp`)
    },

    /** The time by which changes are dated. `since` is when the team began. */
    clock: (since: number) => folderClock(dir, author, since),

    last: known.last,
    isComplete: known.isComplete,
    isPackedAway: known.isPackedAway,

    /** Whether a file stands in the folder as it was last read. */
    isWhole: (name: string): boolean => Boolean(known.stampOf(name)),

    /** Changes that are left out, as they would harm the others. */
    refused: (): { file: string; count: number }[] =>
      known
        .all()
        .flatMap(([file, content]) =>
          'refused' in content && content.refused ? { file, count: content.refused } : [],
        ),
  }
}
