// Finds a drawing by its numbers, as a clerk does: "8"-GP-0611-C3, Sht 1" is FHD-2-PIP-ISO-0611-001, though no other
// word of the two is the same.
import { sheetKey } from '../../../trade/weld-key.ts'
import { type KnownPlace, type Places, placeOf, SHEET_NUMBER, SHEET_WORD, withoutZeros } from './drawing-names.ts'
import { NO_NAMES } from './word-groups.ts'

/** The numbers of a drawing: that of its line, those behind it, and the letters before it. */
interface Numbers {
  /** Three digits or more: 8840 and 33 of TW-8840-ISO-0033. */
  long: string[]
  /** 012 of ISO-012 */
  isShortLine: boolean
  /** 1 of P-2204-01 */
  short: string[]
  /** "P" of P-2204, unless it only says that it is a drawing. */
  service: string
}

interface Drawing extends Numbers {
  places: Set<string>
}

export type NumberFinder = (text: string, sheet?: string) => Places | undefined

/** Nothing when no drawing has the number, or drawings of several lines; none when the line lacks the sheet. */
export function numberFinder(known: readonly KnownPlace[]): NumberFinder {
  const drawings = Array.from(
    Map.groupBy(known, ({ drawing = '', sheet }) => `${drawing} ${sheetKey(sheet)}`),
    ([name, welds]): Drawing => ({ ...numbersOf(name), places: new Set(welds.map(placeOf)) }),
  )
  const byLine = Map.groupBy(drawings, ({ long }) => long.at(-1))
  const numbers = new Set(drawings.flatMap(({ long }) => long))
  const services = new Set(drawings.map(({ service }) => service))

  const find = (text: string, beside = ''): Places | undefined => {
    const said = numbersOf(text)
    const line = said.long.at(-1)
    const others = said.long.slice(0, -1).filter(number => numbers.has(number))
    // 001 may be on any line, but CW-001 is one.
    const isTelling = said.isShortLine ? said.service !== '' && services.has(said.service) : line !== undefined
    const alike = (isTelling ? (byLine.get(line) ?? []) : []).filter(
      ({ long, service }) => others.every(number => long.includes(number)) && isSame(service, said.service),
    )
    const lines = new Set(alike.map(({ long, service }) => [...long, service].join()))
    if (lines.size !== 1) return undefined
    // The size of "21114-3" is in the names of all its sheets.
    const telling = said.short.filter(number => !alike.every(({ short }) => short.includes(number)))
    const sheets = [SHEET_NUMBER.exec(sheetKey(beside))?.[1] ?? telling].flat()
    // "Sht 1-3"
    const isOn = (sheet: string | undefined) => {
      const [first, last] = [Math.min, Math.max].map(end => end(...sheets.map(Number)))
      return !sheets.length || sheet === undefined || (Number(sheet) >= first! && Number(sheet) <= last!)
    }
    const onSheet = alike.filter(({ short }) => isOn(short.at(-1)))
    return new Set(onSheet.flatMap(({ places }) => [...places]))
  }
  /** SL-1104 is not CW-1104. */
  const isSame = (service: string, said: string) =>
    service === said || !said || !service || (services.size === 1 && !services.has(said))

  return (text, sheet) => {
    if (text.length > LONGEST) return undefined
    // "P-2204, P-2205", but "P-2204, Sht 1" and "P-2204-01 & 02"
    const parts = text.split(/(?: ?[,;&+] ?| (?:and|et|und|y|e|en|och|og|i|si|și|ve|ja|и) )(?=[^,;&+]*\d{3})/i)
    const places = parts.map(part => find(part, sheet))
    return places.includes(undefined) ? undefined : new Set(places.flatMap(places => [...places!]))
  }
}

/** Damaged papers have cells without end. */
const LONGEST = 300

function numbersOf(text: string): Numbers {
  const words =
    text
      .replace(OF_SEVERAL, (all, sheet, total) => (Number(total) < Number(sheet) || / \/ 0/.test(all) ? all : sheet))
      .replace(NO_NAMES, ' ')
      .replace(NO_NUMBERS, ' ')
      .toUpperCase()
      .match(/[\p{L}\d]+/gu) ?? []
  const long: string[] = []
  let short: string[] = []
  let service = ''
  let isTold = false
  let isShortLine = false
  words.forEach((word, at) => {
    const [, letters = '', number = ''] = /^(\p{L}*)(\d+)\p{L}?$/u.exec(word) ?? []
    const isSheet = SHEET_WORD.test((letters || words[at - 1]) ?? '') && number.length < 4
    // The 001 of 0611-001 is its sheet, but "014 and 012" are two drawings.
    const isBehindLine = long.length > 0 && !isShortLine
    if (/\d{3}/.test(number) && !isSheet && !(isBehindLine && /^0\d\d$/.test(number))) {
      long.push(withoutZeros(number))
      short = []
      isShortLine = /^0\d\d$/.test(number)
      service = letters || (/^\p{L}+$/u.exec(words[at - 1] ?? '')?.[0] ?? '')
    } else if (number && long.length > 0 && (isSheet || !letters || /^S\d$/.test(word))) {
      if (isSheet && !isTold) short = []
      short.push(withoutZeros(number))
      isTold ||= isSheet
    }
  })
  return { long, short, isShortLine, service: OF_ANY.test(service) ? '' : service }
}

/** They say no more than that it is a drawing. */
const OF_ANY = /^(?:iso\w*|dwg|drg|drawing|line|pip|pipe|piping|sk|no|nr)$/i

/** Sizes, thicknesses, ratings, steels, revisions and spools */
export const NO_NUMBERS =
  /(?<!\d)\d+(?:[./-]\d+){0,2} ?(?:["”″]|(?:inch(?:es)?|in|mm)\b)|\b(?:DN|NPS|Ø|SCH\w*\.?|rev\w*\.?|spools?|spl|sp)[ .:#-]*\w+|(?<!\d)\d+ ?#|(?<!\w)\.\d+|(?<!\d)\d{3} ?(?:SS|stainless|lbs?|psi)\b/gi
/** "2 of 3", but "P-1204-01 / 02" are two sheets. */
const OF_SEVERAL = /(?<!\d)(\d{1,2}) ?(?:\/|of|de|von|di|van) ?(\d{1,2})(?!\d)/gi
