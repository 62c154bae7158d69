// Brings the stored documents of one folder into another when the data move: from the app's former folder,
// into a team's folder, and back.
import { existsSync, mkdirSync, readdirSync, statSync } from 'node:fs'
import { dirname, join, relative } from 'node:path'
import { copyWhole } from './files.ts'

/**
 * Each comes whole, and never over one that is there. With `since` only those that were added after that time. Answers
 * what went wrong with those that are locked or damaged.
 */
export function copyDocuments(from: string, to: string, since = 0): string[] {
  const failures: string[] = []
  for (const entry of existsSync(from) ? readdirSync(from, { withFileTypes: true, recursive: true }) : []) {
    if (!entry.isFile()) continue
    const source = join(entry.parentPath, entry.name)
    try {
      if (since && statSync(source).ctimeMs < since) continue
      copyNew(source, join(to, relative(from, source)))
    } catch (failure) {
      failures.push((failure as Error).message)
    }
  }
  return failures
}

function copyNew(source: string, target: string): void {
  if (statSync(target, { throwIfNoEntry: false })?.isFile()) return
  mkdirSync(dirname(target), { recursive: true })
  copyWhole(source, target)
}
