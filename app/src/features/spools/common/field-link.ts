// What the QR codes on tags and travelers say: a link that opens the thing in the phone app for the field.
import { FIELD_APP } from '../../../base/product.ts'

/** How the link names each kind of thing, and by what: a weld or a spool by its drawing and number. */
const KINDS = { weld: 'w', spool: 'sp', pack: 'tp', joint: 'fj', equipment: 'eq' } as const

export const fieldLink = (kind: keyof typeof KINDS, ...names: (string | undefined)[]): string =>
  `${FIELD_APP}#${KINDS[kind]}=${names.map(name => encodeURIComponent((name ?? '').trim().toWellFormed())).join('~')}`

/** The same on the traveler, on the tag and on the screen. */
export const spCode = (
  { drawing, spoolNo }: { drawing: string; spoolNo: string },
  welds: readonly { drawing?: string }[],
): string => fieldLink('spool', drawing || welds[0]?.drawing, spoolNo)
