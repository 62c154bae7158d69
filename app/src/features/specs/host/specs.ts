// Brings in client specifications, and writes and reads files of the code library.
import { basename } from 'node:path'
import type { Handlers } from '../../../base/desktop/common/bridge.ts'
import { today } from '../../../base/kernel/common/days.ts'
import { inBackground } from '../../../base/kernel/host/background.ts'
import { storedDocument } from '../../../base/kernel/host/documents.ts'
import { readJson, writeWhole } from '../../../base/kernel/host/files.ts'
import type { Host } from '../../../base/kernel/host/host.ts'
import { keepCopy } from '../../../base/kernel/host/keep-document.ts'
import { documentText } from '../../../papers/documents/host/document-text.ts'
import type { SpecChannels, SpecFile } from '../common/channels.ts'

const SPECIFICATION = { name: 'Specification', extensions: ['pdf', 'docx', 'txt'] }
const LIBRARY = { name: 'Code library', extensions: ['json'] }

const { parseSpec } = inBackground<typeof import('../common/parse-spec.ts')>(
  import.meta.resolve('../common/parse-spec.ts'),
)

export function specHandlers(host: Host): Handlers<SpecChannels> {
  const { desktop, documents, working } = host

  async function read({ file, stored }: Pick<SpecFile, 'file' | 'stored'>): Promise<SpecFile> {
    try {
      const path = await storedDocument(await documents(), stored)
      if (!path) throw new Error('its copy is not in the documents folder any more')
      return { file, stored, ...(await documentText(path, host, file)), error: '' }
    } catch (failure) {
      return { file, stored, text: '', error: (failure as Error).message }
    }
  }

  return {
    async 'specs:pick'() {
      const files = await desktop.openFiles({
        title: 'Upload client specification',
        type: SPECIFICATION,
        several: true,
      })
      const take = async (path: string) =>
        read({ file: basename(path), stored: await keepCopy(await documents(), 'specs', path) })
      return files.length ? Promise.all(files.map(take)) : null
    },

    'specs:read': read,

    'specs:parse': text => working('Reading the requirements…', parseSpec(text)),

    async 'library:save'(library) {
      const name = `code-library-${today()}.json`
      const file = await desktop.saveFile({ title: 'Export code library', name, type: LIBRARY })
      if (file) writeWhole(file, JSON.stringify(library, null, 1))
      return file
    },

    async 'library:open'() {
      const [file] = await desktop.openFiles({ title: 'Import code library', type: LIBRARY })
      return file ? readJson(file) : null
    },
  }
}
