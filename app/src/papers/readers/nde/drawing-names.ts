// The names that the weld log has for its drawings, sheets and spools, and how well the words of a report fit one.
import { sheetKey } from '../../../trade/weld-key.ts'

export interface KnownPlace {
  weldNo?: string
  drawing?: string
  sheet?: string
  spool?: string
}

/** Keys of drawings with their sheets and spools. */
export type Places = ReadonlySet<string>

export const placeOf = ({ drawing, sheet, spool }: KnownPlace): string =>
  [drawingKey(drawing), sheetKey(sheet), drawingKey(spool)].join('|')

export const drawingOf = (place: string): string => place.slice(0, place.indexOf('|'))

/** The drawing with its sheet. */
export const withoutSpool = (place: string): string => place.slice(0, place.lastIndexOf('|'))

export const WORD = /[\p{L}\d]+/gu
/** Some write "PL0045" for PL-0045, or "004 A" for 004A. */
export const LETTERS_OR_DIGITS = /\p{L}+|\d+/gu

/** "LOM ISO 101", "lom-iso-101" and "LOM_ISO_101" are one drawing. */
export const drawingKey = (drawing: unknown): string =>
  (String(drawing ?? '').match(WORD) ?? []).join('-').toUpperCase()

export const withoutZeros = (word: string) =>
  (word.startsWith('0') ? word.replace(/^0+(?=\d+$)/, '') : word).toUpperCase()
export const wordsOf = (text: string, word = WORD): string[] => (text.match(word) ?? []).map(withoutZeros)

/** What the log calls a drawing with its sheet, or a spool. */
export interface Name {
  words: readonly string[]
  /** "1" of P-204-SH1, of P-204-1/2, and of P-204 with a sheet of its own */
  sheet: string
  isSpool: boolean
  places: Set<string>
}

export function namesOf(known: readonly KnownPlace[], word = WORD): Name[] {
  const names = new Map<string, Name>()
  const add = (key: string, name: Omit<Name, 'places'>, place: string) => {
    if (!name.words.length) return
    if (!names.has(key)) names.set(key, { ...name, places: new Set() })
    names.get(key)!.places.add(place)
  }
  for (const [place, { drawing = '', sheet, spool = '' }] of new Map(known.map(one => [placeOf(one), one]))) {
    const own = sheetKey(sheet)
    const words = [...wordsOf(drawing, word), ...wordsOf(own, word)]
    const number = SHEET_NUMBER.exec(own)?.[1] ?? own
    const name = { words, sheet: number || sheetIn(drawing), isSpool: false }
    add(`${drawingKey(drawing)}|${own}`, name, place)
    // Of "P-204-1/2" and "P-204 (1 of 2)" a report may have "P-204 sheet 1".
    const single = drawing.replace(WITH_TOTAL, '')
    if (single !== drawing) add(`${drawingKey(drawing)}||`, { ...name, words: wordsOf(single, word) }, place)
    if (words.some(word => OF_UNIT.test(word)))
      add(`${drawingKey(drawing)}|${own}|`, { ...name, words: words.map(word => word.replace(OF_UNIT, '')) }, place)
    add(place, { words: wordsOf(spool, word), sheet: '', isSpool: true }, place)
  }
  return [...names.values()]
}

/** In power plants "10LAB20" is LAB20 of unit 10. */
const OF_UNIT = /^\d{1,2}(?=[A-Z]{3}\d{2}(?:[A-Z]{2}\d{3})?$)/

/** Its number alone, wherever the log has it. */
export const sheetOf = ({ drawing = '', sheet }: KnownPlace): string =>
  SHEET_NUMBER.exec(sheetKey(sheet))?.[1] ?? sheetIn(drawing)

/** "1" of P-204-1/2 and of P-204-SH1 */
const sheetIn = (drawing: string): string => withoutZeros((OF_SEVERAL.exec(drawing) ?? AT_END.exec(drawing))?.[1] ?? '')

const OF_SEVERAL = /(?<!\d)(0?[1-9]|[1-9]\d)(?:\/| of )\d{1,2}\)?$/i
const WITH_TOTAL = /(?<=(?<!\d)(?:0?[1-9]|[1-9]\d))(?:\/| of )\d{1,2}\)?$/i
const AT_END = /\d.*[\W_][A-Z]{0,5}0*(\d{1,2})$/i

export const SHEET =
  'SHEETS?|SHTS?|SH|PAGE|PG|BLATT|BL|FOLIOS?|FOL|F|FEUILLES?|FOAI[AE]|PLANȘA|FOGLI(?:O)?|FG|HOJAS?|H|FOLHAS?|FL|ARKUSZ|ARK|BLAD|SAYFA|PAFTA|LIST|FILA|LAPA|LAPAS|LAP|LEHTI?|LEMBAR|ЛИСТЫ?|АРКУШ|ΦΥΛΛΟ'
export const SHEET_WORD = new RegExp(`^(?:${SHEET})$`)
export const SHEET_NUMBER = new RegExp(String.raw`^(?:${SHEET})? ?0*(\d{1,3})$`)

/** All of a name; all but its sheet; one piece of it; words in its order; or with the size elsewhere */
export const FIT = { whole: 5, stem: 4, piece: 3, inOrder: 2, resized: 1, none: 0 }

export function fitOf({ words: all, sheet }: Name, words: readonly string[]): number {
  const left = [...all]
  for (const word of words) {
    const at = left.indexOf(word)
    if (at === -1) return FIT.none
    left.splice(at, 1)
  }
  // "MS-001-2" is not MS-002-1.
  if (!left.length) return isInOrder(all, words) ? FIT.whole : FIT.resized
  const others = left.filter(word => !SHEET_WORD.test(word))
  const isStem = others.length < 2 && others.every(word => SHEET_NUMBER.exec(word)?.[1] === sheet)
  if (isStem && isInOrder(all, words)) return FIT.stem
  if (all.some((_, at) => words.every((word, index) => all[at + index] === word))) return FIT.piece
  if (isInOrder(all, words)) return FIT.inOrder
  if (isTurned(all, words)) return FIT.resized
  // 10-HS-0013 is HS-10-0013, but P-1001 is not 1001-P-204.
  return isInOrder(
    all,
    words.filter(word => !/^\d{1,2}$/.test(word)),
  )
    ? FIT.resized
    : FIT.none
}

/** "1304-EW" is EW-1304, where the drawing has no other number of that length. */
function isTurned(all: readonly string[], [number = '', service = '', other]: readonly string[]): boolean {
  const isLine = (word: string) => /^\d{3,}$/.test(word)
  const at = all.indexOf(service)
  return (
    !other && isLine(number) && /^[A-Z]+$/.test(service) && all[at + 1] === number && all.filter(isLine).length === 1
  )
}

export function isInOrder(all: readonly string[], words: readonly string[]): boolean {
  const ahead = all.values()
  return words.every(word => ahead.some(other => other === word))
}

/** Where neither says a sheet, it may be any. */
export const isOn =
  (sheet = '') =>
  (name: Name): boolean =>
    !sheet || !name.sheet || name.sheet === sheet

export const isOnAny =
  (sheets: readonly string[]) =>
  (name: Name): boolean =>
    sheets.some(sheet => isOn(sheet)(name))
