// Where the files of e-mails lie in the documents folder: "mail/2026-05/mb3k2x9a4f1-0-report.pdf".
import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { writeWhole } from '../../../base/kernel/host/files.ts'
import type { MailAttachment } from '../common/records.ts'

/** Files what belongs to one e-mail, from others or our own, under a stamp of its own. Each answers the stored path. */
export function mailFiler(documents: string, folder: string, from: 'others' | 'us') {
  const stamp = Date.now().toString(36) + Math.random().toString(36).slice(2, 5).padEnd(3, '0')
  mkdirSync(join(documents, folder), { recursive: true })
  const file = (name: string, content: string | Uint8Array): string => {
    const stored = `${folder}/${stamp}-${name}`
    writeWhole(join(documents, stored), content)
    if (from === 'others') markAsForeign(join(documents, stored))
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

/** Windows then warns before it opens the file, and programs open it without its macros. */
function markAsForeign(file: string): void {
  if (process.platform !== 'win32') return
  try {
    writeFileSync(`${file}:Zone.Identifier`, '[ZoneTransfer]\r\nZoneId=3\r\n')
  } catch {
    // Not every drive keeps such marks.
  }
}
