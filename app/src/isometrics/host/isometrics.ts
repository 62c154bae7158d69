// Reads the welds off stored isometrics for the window.
import { extname } from 'node:path'
import type { Handlers } from '../../kernel/common/bridge.ts'
import { storedDocument } from '../../kernel/host/documents.ts'
import type { Host } from '../../kernel/host/host.ts'
import type { IsometricChannels } from '../common/channels.ts'
import { readPackage } from './read-package.ts'

export function isometricHandlers({ documents, working }: Host): Handlers<IsometricChannels> {
  return {
    async 'iso:read'(stored) {
      // Null answers both a stored document that is not found and one that is no PDF; the ending
      // is compared in lower case, so "A1.PDF" passes.
      const file = storedDocument(documents(), stored)
      if (!file || extname(file).toLowerCase() !== '.pdf') return null
      const reading = readPackage([file], () => {})
      // The list held one file, so its sheets are the first entry.
      const [sheets] = await working('Reading the isometric…', reading)
      return sheets!
    },
  }
}
