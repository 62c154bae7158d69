// The long work on a team's data, on a thread of its own: all the changes of years, and the snapshot with all data.
import { readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { gunzipSync } from 'node:zlib'
import { inAscii } from '../../../base/desktop/common/ascii-json.ts'
import { compact, key } from '../common/merge.ts'
import { reaches } from '../common/reach.ts'
import type { SnapshotHead, TeamPatch } from '../common/records.ts'
import { headOf, isChange, snapshotIn, startOfPacked } from './file-contents.ts'

/** Buffers lose their name on the way to a thread. */
export const headIn = ({ buffer, byteOffset, length }: Uint8Array): SnapshotHead =>
  headOf(snapshotIn(Buffer.from(buffer, byteOffset, length)))

/** Folds changes into the snapshot, unless a colleague has just done so. */
export function foldIn(file: string, at: number, patches: TeamPatch[], cutoff: number, half: string): boolean {
  const snapshot = snapshotIn(readFileSync(file))
  if (snapshot.at !== at) return false
  try {
    writeFileSync(half, inAscii(JSON.stringify(compact(snapshot, [{ patches }], cutoff))), { flush: true })
    renameSync(half, file)
  } finally {
    rmSync(half, { force: true })
  }
  return true
}

/**
 * What packed files hold beyond a snapshot that is older than they are, and whatever else was changed in these records
 * (by their `key`).
 */
export function unpack(files: string[], { folded }: Pick<SnapshotHead, 'folded'>, records: Set<string>): TeamPatch[] {
  const isWanted = (patch: TeamPatch) => !reaches(folded, patch) || records.has(key(patch))
  return files.flatMap(file => changesOf(file).filter(patch => isChange(patch) && isWanted(patch)))
}

/** A damaged file keeps nobody out: the snapshot has what was in it. */
function changesOf(file: string): TeamPatch[] {
  try {
    const bytes = readFileSync(file)
    const lines = gunzipSync(bytes.subarray(startOfPacked(bytes)))
      .toString()
      .split('\n')
    return lines.filter(Boolean).flatMap(line => JSON.parse(line))
  } catch {
    return []
  }
}
