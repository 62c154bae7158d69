// Finds the welds that a cell names among other words, by the log: "8" butt weld, PO-5207, joint F4", "No. 7".
import { AND, TO } from './and-words.ts'
import { rangeOf } from './weld-cell.ts'

/** A number with or without letters; no size, length, share or date, and no part of a longer name. */
const NUMBER =
  /(?<![\p{L}\d./+_-])(?:[A-Z]{1,4}[-. ]?)?\d{1,4}[A-Z]?(?: ?-?R\d)?(?![\p{L}\d"”″%°+_]|[./,-]\d| ?(?:mm|cm|m|in|inch|nos|off|pcs?|films?|h)\b| of \d)/gu

/** "ST1 to ST5", "4 – 6" */
const RANGE = new RegExp(`^ ?(?:${TO}|-|–) ?$`, 'i')
const NEXT = new RegExp(`^ ?(?:[,&+/]|${AND}|${TO}|-|–) ?$`, 'i')

/** "No. 7", "weld 7" */
const LABEL = /\b(?:no|nr|weld|joint|seam|jt)\b\.? ?$/i

/** Plain numbers count only behind their label. `isKnown`: whether the log has the weld where the row is. */
export function weldsAmongWords(written: string, isKnown: (token: string) => boolean): string[] {
  // "Field weld 3" is FW-3.
  const cell = written.replace(
    /\b(field|shop) (?:weld|joint) (?=\d)/gi,
    (_, place: string) => `${place[0]!.toUpperCase()}W`,
  )
  const welds: { token: string; end: number; range: string[] }[] = []
  for (const { 0: token, index } of cell.matchAll(NUMBER)) {
    const last = welds.at(-1)
    const between = last ? cell.slice(last.end, index) : ''
    const isTold = /^[A-Z]/.test(token) || LABEL.test(cell.slice(0, index)) || (last && NEXT.test(between))
    if (!isTold || !isKnown(token)) continue
    const range = last && RANGE.test(between) ? (rangeOf(`${last.token} TO ${token}`) ?? []) : []
    welds.push({ token, end: index + token.length, range: range.slice(1, -1).filter(isKnown) })
  }
  return welds.flatMap(({ token, range }) => [...range, token])
}
