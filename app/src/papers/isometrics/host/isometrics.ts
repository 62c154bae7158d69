// Reads the welds off stored isometrics for the window.
import { extname } from 'node:path'
import type { Handlers } from '../../../base/desktop/common/bridge.ts'
import { storedDocument } from '../../../base/kernel/host/documents.ts'
import type { Host } from '../../../base/kernel/host/host.ts'
import type { IsometricChannels } from '../common/channels.ts'
import { readPackage } from './read-package.ts'

export function isometricHandlers({ documents, working }: Host): Handlers<IsometricChannels> {
  return {
    // Answers one entry for each stored path, in the order asked.
    async 'iso:read'(stored) {
      const folder = await documents()
      const files = await Promise.all(stored.map(async path => (await storedDocument(folder, path)) ?? ''))
      const drawings = files.filter(file => extname(file).toLowerCase() === '.pdf')
      const reading = readPackage(drawings, (done, all) => {
        // `reading` is already set here, since `readPackage` reports only after its first await.
        // The last report is skipped, so no new notice starts once the count is full.
        if (done < all) void working(`Reading the welds: ${done} of ${all} sheets…`, reading).catch(() => {})
      })
      const sheets = await working('Reading the isometrics…', reading)
      // A file that is no PDF has index -1, which gives null.
      return files.map(file => sheets[drawings.indexOf(file)] ?? null)
    },
  }
}
