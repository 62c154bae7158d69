// Of two who change the same the later one counts: whose clock is a year ahead would win over everybody, with values of
// long ago. The server that a team's folder lies on has a clock of its own, and dates by it what is written there.
import { rm, stat, writeFile } from 'node:fs/promises'
import { join } from 'node:path'

/** Clocks that nobody sets right differ by minutes. */
export const CLOCKS_DIFFER = 10 * 60_000

/** Tells the time, and none later than the folder's. One that lies on this disk has the time of this computer. */
export async function folderClock(dir: string, author: string, since = 0): Promise<() => number> {
  const file = join(dir, `clock.${author}.tmp`)
  const ownTime = () => Date.now()
  const began = ownTime()
  try {
    await writeFile(file, '')
    const { mtimeMs } = await stat(file)
    const ahead = began - mtimeMs
    // A server that has lost the time itself dates its files before the team began.
    if (ahead < CLOCKS_DIFFER || mtimeMs < since) return ownTime
    return () => {
      const now = ownTime()
      // The clock was set right meanwhile.
      return now < began ? now : Math.round(now - ahead)
    }
  } catch {
    return ownTime
  } finally {
    await rm(file, { force: true }).catch(() => {})
  }
}
