// Brings the stored documents of one folder into another when the data move: from the app's former folder,
// into a team's folder, and back.
import { existsSync, mkdirSync, readdirSync, statSync } from 'node:fs'
import { dirname, join, relative } from 'node:path'
import { copyWhole } from './files.ts'

/**
 * Each comes whole, and never over one that is there. `failed` hears of a document that is locked or damaged; the
 * others come all the same, unless it throws.
 */
export function copyDocuments(from: string, to: string, failed: (failure: unknown) => void): void {
  if (!existsSync(from)) return
  for (const entry of readdirSync(from, { withFileTypes: true, recursive: true })) {
    if (!entry.isFile()) continue
    const source = join(entry.parentPath, entry.name)
    try {
      copyNew(source, join(to, relative(from, source)))
    } catch (failure) {
      failed(failure)
    }
  }
}

function copyNew(source: string, target: string): void {
  if (statSync(target, { throwIfNoEntry: false })?.isFile()) return
  mkdirSync(dirname(target), { recursive: true })
  copyWhole(source, target)
}
