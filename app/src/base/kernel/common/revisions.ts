// Revisions of documents: their order, and the one that follows.
import { nameKey } from './text.ts'

/** Places revisions in their order, A, B, C, then 0, 1, 2; nothing for any other kind. */
export function revKey(rev: string | undefined): number | undefined {
  const key = nameKey(rev)
  if (/^\d+$/.test(key)) return 1000 + Number(key)
  return /^[A-Z]$/.test(key) ? key.charCodeAt(0) - 64 : undefined
}

/** Of two revisions whose order nobody knows, each counts as older than the other. */
export function revOlder(rev: string | undefined, than: string | undefined): boolean {
  const isOrdered = revKey(rev) !== undefined && revKey(than) !== undefined
  return isOrdered ? isEarlier(rev, than) : nameKey(rev) !== nameKey(than)
}

/** Known to be older: it never goes back and forth between revisions that have no order. P01 comes before P02. */
export function isEarlier(rev: string | undefined, than: string | undefined): boolean {
  const [series, otherSeries] = [rev, than].map(seriesOf)
  const isOfSeries = series !== '' && series === otherSeries
  return isOfSeries ? numberOf(rev) < numberOf(than) : (revKey(rev) ?? Number.NaN) < (revKey(than) ?? Number.NaN)
}

/** "C" for C1 and C2; empty for any other kind. */
const seriesOf = (rev: string | undefined): string => /^[A-Z]{1,2}(?=\d{1,3}$)/.exec(nameKey(rev))?.[0] ?? ''
const numberOf = (rev = ''): number => Number(/\d+/.exec(rev)?.[0])

/** "AB", "AB1", "2 As-Built": of a drawing that shows what was made. */
export const isAsBuilt = (rev: string | undefined): boolean =>
  /^(?:REV)?\d*(?:AS?B|ASBUILT|TQC)(?:REV)?\d*$/.test(nameKey(rev).replace(/[^A-Z\d]/g, ''))

/** The one that is likely to follow: 3 after 2, C after B; empty after any other kind. */
export function nextInOrder(rev: string): string {
  const key = nameKey(rev)
  if (/^\d+$/.test(key)) return String(Number(key) + 1)
  return /^[A-Y]$/.test(key) ? String.fromCharCode(key.charCodeAt(0) + 1) : ''
}

/** Of a document whose letters stand for its stage: "0" becomes "1", "A" becomes "A1", "A1" becomes "A2". */
export function nextRevision(rev: string): string {
  const [, letters = '', number = '0'] = /^(.*?)(\d+)?$/.exec(rev.trim()) ?? []
  return `${letters}${Number(number) + 1}`
}
