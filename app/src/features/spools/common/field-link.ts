// What the QR codes on tags and travelers say: a link that opens the thing in the phone app for the field.
import { FIELD_APP } from '../../../base/product.ts'
import type { WeldRecord } from '../../welding/common/records.ts'

/** How the link names each kind of thing, and by what: a weld or a spool by its drawing and number. */
const KINDS = { weld: 'w', spool: 'sp', pack: 'tp', joint: 'fj', equipment: 'eq' } as const

export const fieldLink = (kind: keyof typeof KINDS, ...names: (string | undefined)[]): string =>
  `${FIELD_APP}#${KINDS[kind]}=${names.map(inLink).join('~')}`

const inLink = (name = ''): string => encodeURIComponent(name.trim().toWellFormed())

/**
 * The links of a project's welds. Where a drawing has several welds of one number, each on its sheet or spool, the link
 * goes on to name that; all others are those of the labels that hang on the pipe already.
 */
export function weldLinks(welds: readonly WeldRecord[]): (weld: WeldRecord) => string {
  const linkOf = ({ drawing, weldNo }: WeldRecord) => fieldLink('weld', drawing, weldNo)
  const alike = Map.groupBy(welds, linkOf)
  return weld => {
    const link = linkOf(weld)
    return weld.sheet && alike.get(link)!.length > 1 ? `${link}&sheet=${inLink(weld.sheet)}` : link
  }
}

/** The same on the traveler, on the tag and on the screen. */
export const spCode = (
  { drawing, spoolNo }: { drawing: string; spoolNo: string },
  welds: readonly { drawing?: string }[],
): string => fieldLink('spool', drawing || welds[0]?.drawing, spoolNo)
