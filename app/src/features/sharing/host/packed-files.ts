// Changes that the snapshot holds already. Each author packs their own away; hardly anybody ever needs them again.
import { promisify } from 'node:util'
import { gzip } from 'node:zlib'
import { inBackground } from '../../../base/kernel/host/background.ts'
import { extended, goesAsFar, reaches } from '../common/reach.ts'
import type { OldChanges, SnapshotHead, TeamPatch } from '../common/records.ts'
import { packedFile, packedIn, reachOf, startOfPacked } from './file-contents.ts'
import type { TeamPlace } from './known-files.ts'
import type { FileReader } from './read-files.ts'
import type { FileWriter } from './write-files.ts'

const packed = promisify<string, Buffer>(gzip)

const { unpack } = inBackground<typeof import('./old-changes.ts')>(import.meta.resolve('./old-changes.ts'))

export function packedFiles(
  { author, folder, known, copies }: TeamPlace,
  { bytesOf }: FileReader,
  { write }: FileWriter,
) {
  const own = packedFile(author)

  return {
    /**
     * What is in packed files alone: changes that the snapshot lacks, as an older one has come back, and whatever was
     * changed in these records, to which something arrives late.
     */
    async unpacked(head: SnapshotHead, records: Set<string>): Promise<TeamPatch[]> {
      const all = known.all().filter(([, content]) => 'reach' in content)
      const wanted = all.filter(([, content]) => records.size > 0 || !goesAsFar(head.folded, reachOf(content)))
      if (wanted.length === 0) return []
      const kept = await copies.versions()
      const files = wanted.map(([name]) => (kept.has(name) ? copies.pathOf(name) : folder.pathOf(name)))
      return unpack(await Promise.all(files), head, records)
    },

    /** Puts own changes that the snapshot has into the packed file, behind those that are there. */
    async pack(patches: readonly TeamPatch[]): Promise<void> {
      const there = known.last<OldChanges>(own)?.reach ?? {}
      if (patches.every(patch => reaches(there, patch))) return
      const before = await bytesOf(own)
      const reachBefore = before ? packedIn(before).reach : {}
      const fresh = patches.filter(patch => !reaches(reachBefore, patch))
      const reach = extended(reachBefore, fresh)
      const rest = before?.subarray(startOfPacked(before)) ?? Buffer.of()
      const line = await packed(`${JSON.stringify(fresh)}\n`)
      await write(own, { reach }, Buffer.concat([Buffer.from(`${JSON.stringify({ reach })}\n`), rest, line]))
    },
  }
}
