import { localEncoding } from './local-encoding.ts'

/** The text of a file without a format of its own; what is not Unicode, in the encoding `usual` on this computer. */
export function plainText(bytes: Uint8Array, usual = localEncoding): string {
  if (bytes[0] === 0xff && bytes[1] === 0xfe) return new TextDecoder('utf-16le').decode(bytes)
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes)
  } catch {
    const text = new TextDecoder(usual()).decode(bytes)
    const [, other] = FROM_ELSEWHERE.find(([shows]) => shows(text)) ?? []
    return other ? new TextDecoder(other).decode(bytes) : text
  }
}

/** A Western computer shows š and ž of a Baltic one as ð and þ. Icelandic uses those too, but not without í, ó, ú and ý. */
const isBaltic = (text: string): boolean => /[ðþ]/i.test(text) && !/[íóúý]/i.test(text)

/** Of a Polish one it shows "Gruboœæ", "Materia³" and "£ukasz". But m³ and mm³ stand in any log. */
const isPolish = (text: string): boolean => /œæ|[£¯]\p{L}{2}|\p{L}[³¹¿]\p{L}|\p{L}{3}³/iu.test(text)

const FROM_ELSEWHERE = [
  [isPolish, 'windows-1250'],
  [isBaltic, 'windows-1257'],
] as const
