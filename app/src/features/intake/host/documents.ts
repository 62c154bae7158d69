// Keeps copies of the documents that the user brings in, and reads them.
import { basename } from 'node:path'
import type { Handlers } from '../../../base/desktop/common/bridge.ts'
import { inBackground } from '../../../base/kernel/host/background.ts'
import { storedDocument } from '../../../base/kernel/host/documents.ts'
import type { Host } from '../../../base/kernel/host/host.ts'
import { keepCopy } from '../../../base/kernel/host/keep-document.ts'
import { readDocument } from '../../../papers/documents/host/read-document.ts'
import type { IntakeChannels, KeptFile, SortedDocument } from '../common/channels.ts'

const { classify } = inBackground<typeof import('../../../papers/readers/kinds/document-kind.ts')>(
  import.meta.resolve('../../../papers/readers/kinds/document-kind.ts'),
  { seconds: 60 },
)

export function intakeHandlers({ desktop, documents, working, log }: Host): Handlers<IntakeChannels> {
  async function read({ file, stored }: KeptFile): Promise<SortedDocument> {
    try {
      const path = await storedDocument(await documents(), stored)
      if (!path) throw new Error('its copy is not in the documents folder any more')
      const content = await readDocument(path)
      const kind = await classify(content.text, file, content.sheets, content.layout)
      return { file, stored, ...content, kind }
    } catch (failure) {
      log(`reading ${stored}: ${(failure as Error).stack}`)
      return { file, stored, text: '', kind: '', error: (failure as Error).message }
    }
  }

  return {
    async 'documents:pick'({ kind, title, extensions }) {
      const paths = await desktop.openFiles({ title, type: { name: 'Documents', extensions }, several: true })
      if (paths.length === 0) return null
      const kept: KeptFile[] = []
      for (const path of paths)
        kept.push({ file: basename(path), stored: await keepCopy(await documents(), kind, path) })
      return kept
    },
    'documents:read': (kept, progress) => working(progress, read(kept)),
  }
}
