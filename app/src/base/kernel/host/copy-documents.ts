// Brings the stored documents of one folder into another when the data move: from the app's former folder,
// into a team's folder, and back.
import { existsSync, lstatSync, mkdirSync, readdirSync, statSync } from 'node:fs'
import { dirname, join, relative } from 'node:path'
import { copyWhole } from './files.ts'

export interface Copied {
  /** How many are there now, those included that were there before. */
  count: number
  /** What went wrong with those that are locked or damaged. */
  failures: string[]
}

/** Each comes whole, and never over one that is there. With `since` only those that were added after that time. */
export function copyDocuments(from: string, to: string, since = 0): Copied {
  const failures: string[] = []
  let count = 0
  for (const source of existsSync(from) ? filesIn(from) : []) {
    try {
      if (since && statSync(source).ctimeMs < since) continue
      copyNew(source, join(to, relative(from, source)))
      count++
    } catch (failure) {
      failures.push((failure as Error).message)
    }
  }
  return { count, failures }
}

/** A folder's listing takes files for links that are only in the cloud as yet; a look at each tells what it is. */
function filesIn(folder: string): string[] {
  return readdirSync(folder).flatMap(name => {
    const path = join(folder, name)
    const found = lstatSync(path, { throwIfNoEntry: false })
    if (found?.isDirectory()) return filesIn(path)
    return found?.isFile() ? path : []
  })
}

function copyNew(source: string, target: string): void {
  if (statSync(target, { throwIfNoEntry: false })?.isFile()) return
  mkdirSync(dirname(target), { recursive: true })
  copyWhole(source, target)
}
