// Outlook can pack the attachments of a mail into one file, winmail.dat, that only Outlook opens.

interface PackedFile {
  name: string
  bytes: Uint8Array
}

/** Kinds of its records. */
const NEW_FILE = 0x69002
const NAME = 0x18010
const CONTENT = 0x6800f

const SIGNATURE = 0x223e9f78

/** Each record: level (1 byte), kind, length (4 bytes each), data, checksum (2 bytes). */
export function filesInWinmail(packed: Uint8Array): PackedFile[] {
  const view = new DataView(packed.buffer, packed.byteOffset, packed.byteLength)
  const files: PackedFile[] = []
  if (packed.length < 6 || view.getUint32(0, true) !== SIGNATURE) return files
  for (let at = 6; at + 9 <= packed.length; ) {
    const kind = view.getUint32(at + 1, true)
    const end = at + 9 + view.getUint32(at + 5, true)
    const data = packed.subarray(at + 9, end)
    const file = files.at(-1)
    if (kind === NEW_FILE) files.push({ name: '', bytes: new Uint8Array() })
    else if (kind === NAME && file) file.name = nameOf(data)
    else if (kind === CONTENT && file) file.bytes = data
    at = end + 2
  }
  return files.filter(({ bytes }) => bytes.length > 0)
}

const nameOf = (data: Uint8Array): string => decoded(data).replace(/\0.*$/s, '')

/** Programs do not say in which encoding they wrote. */
export function decoded(bytes: Uint8Array, otherwise = 'windows-1252'): string {
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes)
  } catch {
    return new TextDecoder(otherwise).decode(bytes)
  }
}
