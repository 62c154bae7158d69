// Brings in procedure qualification records that laboratories and clients sent as documents.
import { basename } from 'node:path'
import { documentText } from '../../documents/host/document-text.ts'
import type { Handlers } from '../../kernel/common/bridge.ts'
import type { Host } from '../../kernel/host/host.ts'
import { keepCopy } from '../../kernel/host/keep-document.ts'
import type { ProcedureChannels } from '../common/channels.ts'
import type { ReadFile } from '../common/pqr-upload.ts'

const FORM = { name: 'PDF or Word', extensions: ['pdf', 'docx'] }

export function procedureHandlers(host: Host): Handlers<ProcedureChannels> {
  // Keeps the copy before reading, so that a document that cannot be read still has one to open. A
  // failed reading comes back as an error with empty text; thrown, it would reject the Promise.all
  // below and lose the other files too.
  async function take(path: string): Promise<ReadFile> {
    const file = basename(path)
    const stored = await keepCopy(host.documents(), 'pqr', path)
    try {
      return { file, stored, text: await documentText(path, host, file) }
    } catch (failure) {
      return { file, stored, text: '', error: (failure as Error).message }
    }
  }
  return {
    async 'pqr:pick'() {
      const files = await host.desktop.openFiles({ title: 'Upload PQR forms (PDF or Word)', type: FORM, several: true })
      // Null tells the caller that nothing was chosen; otherwise the results keep the order of the
      // chosen files.
      return files.length ? Promise.all(files.map(take)) : null
    },
  }
}
