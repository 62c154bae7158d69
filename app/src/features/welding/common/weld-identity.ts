// Which weld a row of another log means: the same number on the same drawing, however both are written.
import type { WeldRecord } from './records.ts'

/** ISO-1-12, "ISO 1 12" and iso_1-12 are one drawing; ISO-11-2 is another, so a hyphen between two digits counts. */
export const plainName = (text: string | undefined): string =>
  String(text ?? '')
    .toLowerCase()
    .replace(/(?<=\d)[^\p{L}\p{N}#]+(?=\d)/gu, '-')
    .replace(/[^\p{L}\p{N}#-]+|(?<!\d)-|-(?!\d)/gu, '')

export const weldIdentity = ({ drawing, weldNo }: Pick<WeldRecord, 'drawing' | 'weldNo'>): string =>
  `${plainName(drawing)}#${plainName(weldNo)}`
