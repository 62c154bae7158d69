// Whether a weld is made in the shop or on site, where its own record tells.
import type { WeldRecord } from './records.ts'

/** Weld maps and isometrics note it on the weld, and most offices number field welds FW-1, FW-2 … */
export function madeWhere({
  weldNo = '',
  notes = '',
}: Pick<WeldRecord, 'weldNo' | 'notes'>): 'Field fit' | 'Field' | '' {
  const told = notes.split(/;\s*/).filter(note => !NAMES.test(note))
  const isNoted = (place: RegExp) => told.some(note => place.test(note))
  if (isNoted(/field\s*fit|\bFFW\b/i) || /^\s*FFW/i.test(weldNo)) return 'Field fit'
  return isNoted(/field weld|\bFW\b/i) || /^\s*FW/i.test(weldNo) ? 'Field' : ''
}

/** A line such as 6"-FW-1001 carries feed water, and says nothing of its welds. */
const NAMES = /^\s*(?:Line|Tolvex no\.|Client ID) /

/** What a column "Shop / Field" says of it, in the words of the weld map; empty when the text says neither. */
export function placeNamed(text: string): 'Shop' | 'Field' | 'Field fit' | '' {
  if (/\bFFW\b|\bFIELD\W*FIT/i.test(text)) return 'Field fit'
  if (/\b(?:FW|FIELD)\b|^F$/i.test(text)) return 'Field'
  return /\bSHOP\b|^SW?$/i.test(text) ? 'Shop' : ''
}

/** The notes of a weld with the place that a log names for it, as weld maps note it. */
export function withPlace(place: 'Shop' | 'Field' | 'Field fit', weld: Pick<WeldRecord, 'weldNo' | 'notes'>): string {
  const { notes = '' } = weld
  if (madeWhere(weld) === (place === 'Shop' ? '' : place)) return notes
  const others = notes.split(/;\s*/).filter(note => !/^field(?: fit)? weld$/i.test(note))
  return [...others, place !== 'Shop' && `${place} weld`].filter(Boolean).join('; ')
}
