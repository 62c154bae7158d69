import { localEncoding } from './local-encoding.ts'

/** The text of a file without a format of its own. */
export function plainText(bytes: Uint8Array): string {
  if (bytes[0] === 0xff && bytes[1] === 0xfe) return new TextDecoder('utf-16le').decode(bytes)
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes)
  } catch {
    return new TextDecoder(localEncoding()).decode(bytes)
  }
}
