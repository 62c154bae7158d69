// Finds the welds that a line names among its words.

import { type KnownWeld, type Named, withoutRepair } from '../known-welds.ts'
import { wordsInEnglish } from '../other-languages.ts'
import { UNIT, weldsOfCell } from '../weld-cell.ts'
import type { Log } from '../weld-log.ts'

export const OF_WELDS = /\b(?:welds?|joints?|seams?)\b(?! ?(?:prep|type|process|by|length|map))/i

const NUMBER = String.raw`(?!(?:at|to|of|in|on|by|is|and|has|was|for) )(?:\d{1,3}/\d{1,2}|(?:[A-Z]{1,3}[- ]?)?\d{1,4}[A-Z]?(?:-?R\d)?)(?![\w.,/"”″%°]*\d)(?! ?(?:(?:mm|cm|m|in|inch)\b|[%"”″°]))`
const AND = String.raw`(?: ?[,;&/~–-] ?| (?:and|to|thru|through|y|e|et|und|og|och|en|i|a|à|bis|al|do|t\/m) )(?:and |y |e |et |und )?`
/** "Welds 1, 2 and 7", "weld no. 6" */
const LIST = new RegExp(
  String.raw`\b(?:weld(s?)|joint(s?)|seam(s?))\b(?: (?:offered|examined|inspected|tested|shot|presented))?(?:[. ]*(?:nos?|numbers?|nr|n|#)\b\.?|[. ]*[nN]\.?[º°]|[. ]*č\.)?(?: (?:examined|inspected|tested))?[.: ]*(${NUMBER}(?:${AND}${NUMBER})*)`,
  'giu',
)
/** "Jt. No. 9S, 10S & 12F" */
const SHORT_OF_JOINT = /\bj(?:oin)?n?t(s?)\b\.? ?(?=no|\d)/gi
const LETTERED = /(?<![\p{L}\d./_-])\p{Lu}{1,4}[- ]?\d{1,5}(?:-\d{1,3})?[A-Z]?(?: ?-?R\d)?(?![\p{L}\d"”″_])/gu
/** "FW-1 thru FW-5, FW-7 and FW-8: acceptable" */
const SPAN =
  /(?<![\p{L}\d./_-])(\p{Lu}{1,4}[- ]?)\d{1,4} ?(?:thru|through|to|bis|al?|à|tot|do|t\/m|[~–-]) ?\1\d{1,4}(?![\p{L}\d"”″_])/gu
/** "Accepted: 14, 16", "Rejected: 15 (undersize fillet)" */
export const RESULT_LIST =
  /^(?:\p{L}+ ){0,2}(?:accept|reject|repair|unaccept|satisf|pass|fail)\p{L}*(?: \p{L}+){0,2} ?: ?(.+)$/iu

/** It lists welds, and says nothing else. */
const isPure = (cell: string): boolean =>
  !/\p{L}{3}/u.test(
    cell.replace(/\b(?:and|thru|through|und|bis|weld|joint|welds|joints|nos?)\b/gi, ' ').replace(/\([^()]*\)/g, ' '),
  )

/**
 * Plain numbers and the letters of others count behind "weld" alone, or where a line lists nothing else below such a
 * label. `told`: the welds named before; "Rejected: 1" may be a sum of them.
 */
export function namedIn(
  text: string,
  near: readonly string[],
  log: Log,
  isBelowLabel: boolean,
  told: readonly { token: string; weld?: KnownWeld | undefined }[] = [],
): Named[] {
  const rest = log.index
    .mentions(text)
    .reduceRight((left, { start, end }) => `${left.slice(0, start)} ${left.slice(end)}`, text)
  // "Weld 3" names none where the tables have one on each drawing.
  const alike = Map.groupBy(told, ({ token }) => withoutRepair(token))
  const names = new Set(
    told.flatMap(({ token }) =>
      new Set(alike.get(withoutRepair(token))!.flatMap(({ weld }) => weld ?? [])).size < 2 ? [token] : [],
    ),
  )
  const isKnown = (token: string) => !/^R\d$|\.$|^[.+–-]\d/.test(token) && (names.has(token) || log.has(token, near))
  const isWritten = (token: string) =>
    !/^R\d$|\.$|^[.+–-]\d/.test(token) && (names.has(token) || log.writes(token, near))
  const cells = rest
    .split(/\s{3,}/)
    .filter(cell => /[\p{L}\d]/u.test(cell))
    // "#1142, 1143 – UT OK"
    .map(cell => cell.replace(/^#(?=\d{1,4}\b)/, 'weld ').replace(/(?<=\d, )#(?=\d)/g, ''))
  const each = cells.map(cell => weldsOfCell(cell.replace(/ ?\([^()]*\p{L}{3}[^()]*\)/gu, ''), log.prefixes))
  const isList = each.filter(own => own.length > 0 && own.every(isKnown)).length > 0.7 * cells.length
  // "7   12   Accept": one of them counts the rows.
  const numbers = cells.filter(cell => /^\d+$/.test(cell)).length
  const tokens = cells.flatMap((cell, at) => {
    const own = each[at]!
    const label = at > 0 && !/\d/.test(cells[at - 1]!) ? wordsInEnglish(cells[at - 1]!) : ''
    const isTold =
      (OF_WELDS.test(label) && !/\b(?:length|number|qty|type|size)\b/i.test(label)) || (isBelowLabel && isList)
    const isOfList = isList && cells.length > 2 && /^\p{L}/u.test(cell)
    if (
      !isTold &&
      !isOfList &&
      /^\d+$/.test(cell) &&
      (numbers > 1 || cells.length === 1 || UNIT.test(cells[at + 1] ?? ''))
    )
      return []
    const spans = Array.from(cell.matchAll(SPAN), ([span]) => weldsOfCell(span, log.prefixes)).flat()
    const lettered = [...spans, ...Array.from(cell.matchAll(LETTERED), ([token]) => token)].filter(isWritten)
    const goesOn = /^weld \d+(?:, \d+)+ [–-] /.test(cell)
    if (
      isPure(cell) &&
      !goesOn &&
      own.length > 0 &&
      own.length >= lettered.length &&
      own.every(isTold ? isKnown : isWritten)
    )
      return own
    const english = wordsInEnglish(cell).replace(SHORT_OF_JOINT, 'joint$1 ')
    const labelled = Array.from(english.matchAll(LIST), ([, ...found]) => {
      const list = found.pop()!.replace(/[\s,;.:&-]+$/, '')
      // "Welds examined: 3" counts them.
      return found.some(Boolean) && /^\d+$/.test(list) ? [] : weldsOfCell(list, log.prefixes)
    }).flat()
    const behind = RESULT_LIST.exec(english)?.[1]?.replace(/ ?\([^()]*\)| [–-] .*|\.$/g, '') ?? ''
    const listed = behind && !(Number(behind) <= told.length) ? weldsOfCell(behind, log.prefixes) : []
    return [...labelled.filter(isKnown), ...(listed.every(isKnown) ? listed : []), ...lettered]
  })
  return [...new Set(tokens)].map(token => ({ token, near }))
}
