// Backups that the user places, and reading one back.
import { readFile } from 'node:fs/promises'
import { basename } from 'node:path'
import type { Handlers } from '../../desktop/common/bridge.ts'
import { PRODUCT } from '../../product.ts'
import type { AppChannels } from '../common/channels.ts'
import { today } from '../common/days.ts'
import { inBackground } from './background.ts'
import { savedAt } from './data-file.ts'
import { fileError, writePieces } from './files.ts'
import type { Host } from './host.ts'
import { indented } from './indented-json.ts'

const BACKUP = { name: 'QC backup', extensions: ['json'] }

/**
 * Without limits of its own it gets the defaults of 600 seconds and 4000 MB.
 */
const { backupLines } = inBackground<typeof import('./backup-lines.ts')>(import.meta.resolve('./backup-lines.ts'))

export function backupHandlers({
  desktop,
  longWork,
}: Host): Handlers<Pick<AppChannels, 'backup:save' | 'backup:open'>> {
  return {
    // Answers the path of the written file, or null if no file was chosen or the user cancelled.
    async 'backup:save'(json) {
      const day = today()
      const file = await desktop.saveFile({ title: 'Save backup', name: `qc-backup-${day}.json`, type: BACKUP })
      if (!file) return null
      return longWork('Saving the backup…', (_say, signal) =>
        unlessCancelled(
          signal,
          writePieces(file, indented(json), undefined, signal).then(() => file),
        ),
      )
    },
    async 'backup:open'() {
      const [file] = await desktop.openFiles({ title: 'Restore backup', type: BACKUP })
      if (!file) return null
      try {
        const about = { file: basename(file), saved: savedAt(file) }
        // Reading and parsing form one promise, so that a failure of either reaches the catch
        // below.
        const read = async () => backupLines(about, await readFile(file))
        // The await is needed: a promise returned without it would reject outside this try.
        return await longWork('Reading the backup…', (_say, signal) => unlessCancelled(signal, read()))
      } catch (failure) {
        // A SyntaxError thrown on the thread is still one here, since the structured clone keeps
        // the standard error types. Anything else, such as a failed read or a call that took too
        // long, is told as a trouble with the file.
        if (!(failure instanceof SyntaxError)) throw fileError(file, failure)
        throw new Error(
          `${basename(file)} is no backup of ${PRODUCT}. Drop logs and reports on the window to read them.`,
        )
      }
    },
  }
}

/** Nothing once the user has cancelled: what still goes on in the background is not waited for. */
const unlessCancelled = <Result>(signal: AbortSignal, work: Promise<Result>): Promise<Result | null> =>
  new Promise((resolve, reject) => {
    // Whichever comes first settles the promise, and later calls change nothing. Work that fails
    // after the cancelling is therefore dropped silently, and its rejection still counts as
    // handled.
    signal.addEventListener('abort', () => resolve(null))
    work.then(resolve, reject)
  })
