// Tickets to the maker's support: what went wrong, and the data if the user agrees; replies, and corrected data.
import { copyFileSync, existsSync, mkdirSync, readFileSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import type { Handlers, WrittenJson } from '../../../base/desktop/common/bridge.ts'
import { dataFileIn } from '../../../base/kernel/host/data-file.ts'
import { writePieces } from '../../../base/kernel/host/files.ts'
import type { Host } from '../../../base/kernel/host/host.ts'
import { supportLog } from '../../../base/kernel/host/support-log.ts'
import { SUPPORT_MAIL } from '../../../base/product.ts'
import type { NewTicket, SupportChannels } from '../common/channels.ts'
import { RELEASE_KEY } from './release-key.ts'
import { ask, get, tell } from './service.ts'
import { updates } from './updates.ts'

/** Where to put the data. */
interface Upload {
  url: string
  headers?: Record<string, string>
}

const EVENT = 'app/ticket_event'

export function supportHandlers(host: Host, releaseKey = RELEASE_KEY): Handlers<SupportChannels> {
  const { folder, version, log } = host
  const updater = updates(host, releaseKey)
  const { recentLog } = supportLog(folder)
  const installId = () => updater.about().installId

  async function send(data: WrittenJson, ticket: NewTicket): Promise<string> {
    const bytes = Buffer.concat(data)
    const { ref, upload } = await ask<{ ref?: string; upload?: Upload }>('app/ticket', {
      ...updater.about(),
      ...ticket,
      appVersion: version,
      errorLog: recentLog(),
      ...(bytes.length > 0 && { dataBytes: bytes.length }),
    })
    if (!ref) throw new Error('The support service gave no reference. Try again later.')
    if (bytes.length > 0 && upload) {
      // Without them a team cannot take over what support corrects, but gets its answer all the same.
      await keepSent(folder, ref, bytes).catch(log)
      await putData(bytes, upload, ref)
      await tell(EVENT, { kind: 'data_uploaded', installId: installId(), ref })
    }
    void updater.check()
    return ref
  }

  return {
    'update:status': updater.status,
    'update:check': updater.check,
    'update:install': updater.install,
    'update:auto': updater.setAuto,
    async 'support:send'(data, ticket) {
      try {
        return await send(data, ticket)
      } catch (failure) {
        log(`support send: ${(failure as Error).message}`)
        throw failure
      }
    },
    async 'support:reply'(ref, body) {
      await tell(EVENT, { kind: 'reply', installId: installId(), ref, body })
      return updater.check()
    },
    async 'support:fix'(ref, url) {
      const response = await get(url, 300)
      if (!response.ok) throw new Error(`Could not download the fix (${response.status})`)
      return { fixed: await response.json(), sent: readSent(folder, ref) }
    },
    async 'support:fix-applied'(ref, messageId) {
      await tell(EVENT, { kind: 'fix_applied', installId: installId(), messageId })
      rmSync(sentFile(folder, ref), { force: true })
      return updater.check()
    },
    'support:backup-before-fix'(ref) {
      const file = dataFileIn(folder)
      if (!existsSync(file)) return null
      const copy = `${file}.before-fix-${plain(ref)}-${Date.now()}`
      copyFileSync(file, copy)
      return copy
    },
  }
}

async function putData(body: Buffer<ArrayBuffer>, { url, headers }: Upload, ref: string): Promise<void> {
  const put = await get(url, 600, { method: 'PUT', headers, body }).catch(({ message }: Error) => ({
    ...{ ok: false, status: message },
  }))
  if (put.ok) return
  throw new Error(
    `Your message was sent (ticket ${ref}) but the data upload failed (${put.status}). Try again or email ${SUPPORT_MAIL}.`,
  )
}

const plain = (ref: string): string => ref.replace(/[^\w-]/g, '')

/** The data as support got them: what differs in the corrected ones is the correction. */
const sentFile = (folder: string, ref: string): string => join(folder, 'support', `${plain(ref)}.json`)

async function keepSent(folder: string, ref: string, data: Uint8Array): Promise<void> {
  mkdirSync(join(folder, 'support'), { recursive: true })
  await writePieces(sentFile(folder, ref), [data])
}

function readSent(folder: string, ref: string): unknown {
  try {
    return JSON.parse(readFileSync(sentFile(folder, ref), 'utf8'))
  } catch {
    return null
  }
}
