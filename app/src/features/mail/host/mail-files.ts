// Where the files of e-mails lie in the documents folder: "mail/2026-05/mb3k2x9a4f1-0-report.pdf".
import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import { writeWhole } from '../../../base/kernel/host/files.ts'
import type { MailAttachment } from '../common/records.ts'

/** Files what belongs to one e-mail under a stamp of its own. Each answers the stored path. */
export function mailFiler(documents: string, folder: string) {
  const stamp = Date.now().toString(36) + Math.random().toString(36).slice(2, 5).padEnd(3, '0')
  mkdirSync(join(documents, folder), { recursive: true })
  const file = (name: string, content: string | Uint8Array): string => {
    const stored = `${folder}/${stamp}-${name}`
    writeWhole(join(documents, stored), content)
    return stored
  }
  return {
    file,
    /** `safe` is the name that the copy gets. */
    attachment: (at: number, name: string, bytes: Uint8Array, safe = name): MailAttachment => ({
      name,
      stored: file(`${at}-${safe}`, bytes),
      size: bytes.length,
    }),
  }
}
