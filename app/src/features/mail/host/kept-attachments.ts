// Which attachments of a mail are worth keeping: no logos, pasted pictures or leftovers of mail programs.
import type { ReceivedFile } from './parsed-email.ts'
import { filesInWinmail } from './winmail.ts'

const LARGEST = 40 * 1024 * 1024
/** Logos and icons are smaller. */
const SMALLEST_PICTURE = 15 * 1024

const PICTURE = /^image\//i
const SIGNATURE = /^application\/(?:(?:x-)?pkcs7|pgp)-signature$/i
/** Pasted pictures, and the text that some servers cut into pieces around attachments. */
const LEFTOVER = /^(?:(?:image\d{3}|outlook-)\.(?:png|jpe?g|gif)|att\d{5}\.(?:png|jpe?g|gif|html?|txt))$/i

/** What mails attach without a name. */
const ENDINGS: Readonly<Record<string, string>> = {
  'text/calendar': '.ics',
  'message/rfc822': '.eml',
  'text/plain': '.txt',
  'message/delivery-status': '.txt',
  'text/rfc822-headers': '.txt',
}

const PICTURES = new Map([
  ['png', 'image/png'],
  ['jpg', 'image/jpeg'],
  ['jpeg', 'image/jpeg'],
  ['gif', 'image/gif'],
])

export function keptAttachments(files: readonly ReceivedFile[]): ReceivedFile[] {
  return files
    .flatMap(unpacked)
    .filter(file => !isJunk(file) && file.bytes.length <= LARGEST)
    .map(file => ({ ...file, name: nameOf(file) }))
}

function unpacked(file: ReceivedFile): ReceivedFile[] {
  if (!/ms-tnef/i.test(file.type) && !/^winmail\.dat$/i.test(file.name)) return [file]
  return filesInWinmail(file.bytes).map(({ name, bytes }) => {
    const type = PICTURES.get(/\.(\w+)$/.exec(name)?.[1]?.toLowerCase() ?? '') ?? ''
    return { name, bytes, type, inline: false }
  })
}

function isJunk({ name, type, inline, bytes }: ReceivedFile): boolean {
  if (SIGNATURE.test(type) || LEFTOVER.test(name)) return true
  return PICTURE.test(type) && (inline || bytes.length < SMALLEST_PICTURE)
}

/** Without signs that nobody sees, some of which turn a name around: "fdp.exe" would read "exe.pdf". */
function nameOf({ name, type }: ReceivedFile): string {
  const shown = name.replace(/[\p{Cc}\p{Cf}]/gu, '').trim() || 'attachment'
  return shown.includes('.') ? shown : shown + (ENDINGS[type.toLowerCase()] ?? '')
}
