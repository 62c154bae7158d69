// E-mails come in as files: dropped on the window, or chosen. One that can't be read holds up none of the others.
import { rmSync } from 'node:fs'
import { basename } from 'node:path'
import type { Handlers } from '../../../base/desktop/common/bridge.ts'
import { inBackground } from '../../../base/kernel/host/background.ts'
import { storedDocument } from '../../../base/kernel/host/documents.ts'
import type { Host } from '../../../base/kernel/host/host.ts'
import { keepCopy } from '../../../base/kernel/host/keep-document.ts'
import { DROPPED_KIND, type MailChannels, type MailFile, MOST_AT_ONCE, type ReadEntry } from '../common/channels.ts'

/** The largest takes a few seconds; a damaged one would ask for minutes. */
const { storeEmail } = inBackground<typeof import('./store-email.ts')>(import.meta.resolve('./store-email.ts'), {
  seconds: 20,
  megabytes: 1500,
})

type ReceivedChannels = Pick<MailChannels, 'mail:read' | 'mail:pick' | 'mail:attach-pick'>

export function receivedHandlers({ desktop, documents, working }: Host): Handlers<ReceivedChannels> {
  async function read(item: MailFile): Promise<ReadEntry> {
    const { name } = item
    const isDropped = 'stored' in item && item.stored.startsWith(`${DROPPED_KIND}/`)
    let dropped: string | undefined
    try {
      if (isDropped) dropped = await storedDocument(await documents(), item.stored)
      const path = 'path' in item ? item.path : dropped
      if (!path) throw new Error('It is gone.')
      return { ok: true, ...(await storeEmail(await documents(), path, name)) }
    } catch (failure) {
      return { ok: false, source: name, error: (failure as Error).message }
    } finally {
      if (dropped) rmSync(dropped, { force: true })
    }
  }

  const named = (paths: readonly string[]) => paths.map(path => ({ path, name: basename(path) }))

  return {
    'mail:read': items => working('Reading e-mails…', Promise.all(items.slice(0, MOST_AT_ONCE).map(read))),

    async 'mail:pick'() {
      const type = { name: 'Emails and letters', extensions: ['msg', 'eml', 'pdf', 'docx'] }
      const files = named(await desktop.openFiles({ title: 'Add emails or letters', type, several: true }))
      return Promise.all(
        files.map(async ({ name, path }) =>
          /\.(?:msg|eml)$/i.test(name)
            ? { name, path }
            : { name, stored: await keepCopy(await documents(), 'letters', path) },
        ),
      )
    },

    async 'mail:attach-pick'() {
      const type = { name: 'All files', extensions: [] }
      return named(await desktop.openFiles({ title: 'Attach files', type, several: true }))
    },
  }
}
