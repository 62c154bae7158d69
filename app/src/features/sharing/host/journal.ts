// This member's own changes, on this computer's disk: a change is safe once it stands here, wherever the team
// folder is. One line a save, so that it writes as much as was changed, and a crash leaves all of it or nothing.
import { closeSync, existsSync, fsyncSync, ftruncateSync, openSync, readFileSync, writeSync } from 'node:fs'
import { join } from 'node:path'
import { fileError, writeWhole } from '../../../base/kernel/host/files.ts'
import { inOrder } from '../common/merge.ts'
import type { TeamPatch } from '../common/records.ts'

export interface Journal {
  /** In order of time. */
  readonly patches: readonly TeamPatch[]
  /** Returns once the disk has them. */
  add(patches: readonly TeamPatch[]): void
  /** Forgets what the team has for good. */
  drop(isKept: (patch: TeamPatch) => boolean): void
}

export const journalIn = (folder: string): string => join(folder, 'team-changes.jsonl')

export function openJournal(file: string): Journal {
  const bytes = existsSync(file) ? readFileSync(file) : Buffer.of()
  // A line that a crash cut off was never reported as saved.
  let length = bytes.lastIndexOf('\n') + 1
  const patches = bytes.toString('utf8', 0, length).split('\n').flatMap(savedIn).sort(inOrder)
  return {
    patches,
    add(added) {
      if (added.length === 0) return
      const line = Buffer.from(`${JSON.stringify(added)}\n`)
      try {
        const handle = openSync(file, existsSync(file) ? 'r+' : 'w')
        try {
          ftruncateSync(handle, length)
          // A disk that is nearly full takes a part, and fails at the next one.
          for (let at = 0; at < line.length; ) at += writeSync(handle, line, at, line.length - at, length + at)
          fsyncSync(handle)
        } finally {
          closeSync(handle)
        }
      } catch (failure) {
        throw fileError(file, failure)
      }
      length += line.length
      for (const patch of added) patches.push(patch)
      patches.sort(inOrder)
    },
    drop(isKept) {
      const kept = patches.filter(isKept)
      if (kept.length === patches.length) return
      const lines = Buffer.from(kept.map(patch => `${JSON.stringify([patch])}\n`).join(''))
      writeWhole(file, lines)
      length = lines.length
      patches.splice(0, patches.length, ...kept)
    },
  }
}

/** A line that the disk has damaged keeps nobody from the others: the team folder has it, too. */
function savedIn(line: string): TeamPatch[] {
  try {
    return JSON.parse(line)
  } catch {
    return []
  }
}
