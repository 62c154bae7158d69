// Finds what a letter speaks of: records by their numbers, and the project's welds and drawings.
import { nameKey } from '../../../base/kernel/common/text.ts'
import { weldKey } from '../../../trade/weld-key.ts'
import { withoutDates } from '../dates.ts'
import type { KnownWeld } from '../nde/known-welds.ts'

/** "NCR-014", "BW-RFI-2026-014", "RFI 014", "RFI No. 014", "L-21-044". */
const RECORD_NUMBER =
  /\b((?:[A-Z]{2,6}-){0,4}(?:NCR|RFI|TQ|CI|ITP|TRN?|LTR|L|SI|CO|DCN|ECN|NOI|CAR|PO|RPT|QF))(-| ?# ?| (?:N[oO]\.? ?)?)?((?:[A-Z]{1,6}-)?\d{2,6}(?:-\d+)*)\b/g

/** Each record number once, in the order of the texts, without the document's own. */
export function recordNumbers(texts: string[], own: string): string[] {
  const bare = (number: string) => number.toUpperCase().replace(/[^A-Z\d]/g, '')
  const numbers = texts.flatMap(text =>
    Array.from(
      text.matchAll(RECORD_NUMBER),
      ([, kind, separator, number]) => `${kind}${separator ? '-' : ''}${number}`,
    ),
  )
  return [...new Set(numbers)].filter(number => bare(number) !== bare(own))
}

/** W-12, FW12A, W11-R1 (the first repair of W11); a number without letters too. */
const WELD = /(?<![A-Z\d])((?:[A-Z]{1,4}[-#]?)?\d{1,5}[A-Z]?)(?:-R\d)?(?![A-Z\d])/g
const WELD_RANGE = /(?<![A-Z\d])([A-Z]{0,4})-?(\d{1,5})\s{0,3}(?:THROUGH|THRU|TO|[-–—])\s{0,3}\1-?(\d{1,5})(?![A-Z\d])/g

/** The numbers of known welds that the text names, alone or within a range such as "W10 through W12". */
export function weldsIn(text: string, knownWelds: readonly KnownWeld[]): string[] {
  const known = new Map(knownWelds.filter(weld => weld.weldNo).map(weld => [weldKey(weld.weldNo), weld.weldNo!]))
  const page = withoutOtherNumbers(text)
  const named = Array.from(page.matchAll(WELD), ([, token]) => weldKey(token))
  const inRanges = Array.from(page.matchAll(WELD_RANGE)).flatMap(([, prefix = '', first, last]) => {
    const [start, end] = [Number(first), Number(last)]
    if (end <= start || end - start >= 200) return []
    return Array.from({ length: end - start + 1 }, (_, index) => weldKey(`${prefix}${start + index}`))
  })
  return [...new Set([...named, ...inRanges].map(key => known.get(key)).filter(weldNo => weldNo !== undefined))]
}

/** A number without letters names a weld only on a line about welds or joints, and only when it is nothing else. */
const withoutOtherNumbers = (text: string): string =>
  withoutDates(text.toUpperCase())
    .replace(RECORD_NUMBER, number => (/[ #]/.test(number) ? ' ' : number))
    .replace(MEASURE, ' ')
    .split('\n')
    .map(line => (/\b(?:WELD|JOINT)S?\b/.test(line) ? line.replace(LIST_NUMBER, '') : line.replace(BARE_NUMBER, ' ')))
    .join('\n')

const LIST_NUMBER = /^\s*\d{1,2}[.)]\s/
const BARE_NUMBER = /(?<![A-Z][-#]?|\d)\d+/g
const MEASURE = /(?<![A-Z][-#]?|[\d.,/])\d[\d.,/]{0,12}\s?(?:%|"|MM\b|IN\.)/g

/** The drawings of known welds that the text names in full: ISO-10 does not stand in ISO-101. */
export function drawingsIn(text: string, knownWelds: readonly KnownWeld[]): string[] {
  const page = text.toUpperCase()
  const drawings = new Set(knownWelds.map(({ drawing }) => nameKey(drawing)))
  return [...drawings].filter(drawing => /[A-Z]/.test(drawing) && standsIn(page, drawing))
}

function standsIn(page: string, name: string): boolean {
  const isPart = (letter = '') => /[A-Z\d]/.test(letter)
  for (let at = page.indexOf(name); at >= 0; at = page.indexOf(name, at + 1)) {
    if (!isPart(page[at - 1]) && !isPart(page[at + name.length])) return true
  }
  return false
}
