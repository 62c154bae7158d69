// Backups that the user places, and reading one back.
import { basename } from 'node:path'
import type { Handlers } from '../../desktop/common/bridge.ts'
import { PRODUCT } from '../../product.ts'
import type { AppChannels } from '../common/channels.ts'
import { today } from '../common/days.ts'
import { savedAt } from './data-file.ts'
import { fileError, readJson, writePieces } from './files.ts'
import type { Host } from './host.ts'
import { indented } from './indented-json.ts'

const BACKUP = { name: 'QC backup', extensions: ['json'] }

export function backupHandlers({ desktop, working }: Host): Handlers<Pick<AppChannels, 'backup:save' | 'backup:open'>> {
  return {
    async 'backup:save'(json) {
      const day = today()
      const file = await desktop.saveFile({ title: 'Save backup', name: `qc-backup-${day}.json`, type: BACKUP })
      if (file) await working('Saving the backup…', writePieces(file, indented(json)))
      return file
    },
    async 'backup:open'() {
      const [file] = await desktop.openFiles({ title: 'Restore backup', type: BACKUP })
      if (!file) return null
      try {
        return { file: basename(file), saved: savedAt(file), data: readJson(file) }
      } catch (failure) {
        if (!(failure instanceof SyntaxError)) throw fileError(file, failure)
        throw new Error(
          `${basename(file)} is no backup of ${PRODUCT}. Drop logs and reports on the window to read them.`,
        )
      }
    },
  }
}
