// Which weld a row of another log means: the same number on the same drawing, however both are written.
import { sheetKey, weldNumber } from '../../../trade/weld-key.ts'
import type { WeldRecord } from './records.ts'

/** ISO-1-12, "ISO 1 12" and iso_1-12 are one drawing; ISO-11-2 is another, so a hyphen between two digits counts. */
export const plainName = (text: string | undefined): string =>
  String(text ?? '')
    .toLowerCase()
    .replace(/(?<=\d)[^\p{L}\p{N}#]+(?=\d)/gu, '-')
    .replace(/[^\p{L}\p{N}#-]+|(?<!\d)-|-(?!\d)/gu, '')

export const weldIdentity = ({ drawing, weldNo }: Pick<WeldRecord, 'drawing' | 'weldNo'>): string =>
  `${plainName(drawing)}#${plainName(weldNo)}`

/** By which a weld of a drawing, or of another log, is one that the log has already. */
export const numberOnDrawing = ({ drawing, weldNo }: Pick<WeldRecord, 'drawing' | 'weldNo'>): string =>
  weldIdentity({ drawing, weldNo: weldNumber(weldNo) })

/** Where each sheet of a drawing counts its welds from 1. A weld without a sheet may be on any. */
export const mayBeOnSheet = (one: { sheet?: string }, other: { sheet?: string }): boolean =>
  !one.sheet || !other.sheet || sheetKey(one.sheet) === sheetKey(other.sheet)
