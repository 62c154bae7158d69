// This member's own changes, on this computer's disk: a change is safe once it stands here, wherever the team
// folder is. One line a change, so that a save writes as much as was changed.
import { closeSync, existsSync, fsyncSync, ftruncateSync, openSync, readFileSync, writeSync } from 'node:fs'
import { join } from 'node:path'
import { fileError } from '../../kernel/host/files.ts'
import type { TeamPatch } from '../common/records.ts'

export interface Journal {
  readonly patches: readonly TeamPatch[]
  /** Returns once the disk has them. */
  add(patches: readonly TeamPatch[]): void
}

export const journalIn = (folder: string): string => join(folder, 'team-changes.jsonl')

export function openJournal(file: string): Journal {
  const text = existsSync(file) ? readFileSync(file, 'utf8') : ''
  // A line that a crash cut off was never reported as saved.
  const whole = text.slice(0, text.lastIndexOf('\n') + 1)
  const patches = whole
    .split('\n')
    .filter(Boolean)
    .map(line => JSON.parse(line) as TeamPatch)
  let length = Buffer.byteLength(whole)
  return {
    patches,
    add(added) {
      if (added.length === 0) return
      const lines = Buffer.from(added.map(patch => `${JSON.stringify(patch)}\n`).join(''))
      try {
        const handle = openSync(file, existsSync(file) ? 'r+' : 'w')
        try {
          ftruncateSync(handle, length)
          writeSync(handle, lines, 0, lines.length, length)
          fsyncSync(handle)
        } finally {
          closeSync(handle)
        }
      } catch (failure) {
        throw fileError(file, failure)
      }
      length += lines.length
      patches.push(...added)
    },
  }
}
