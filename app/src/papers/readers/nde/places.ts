// Finds the drawings of the weld log that a report means, with their sheets and spools. Each office shortens their
// numbers in its own way: "RL-2104 Blatt 2" is CF24-RL-2104-02, and "61204-1A" a spool on CW-61204-1. So a shortened
// name has only words that the full one has, in whatever order.
import { sheetKey, weldKey } from '../../../trade/weld-key.ts'
import {
  drawingKey,
  drawingOf,
  FIT,
  isInOrder,
  isOn,
  type KnownPlace,
  LETTERS_OR_DIGITS,
  type Name,
  type Places,
  SHEET,
  SHEET_NUMBER,
  SHEET_WORD,
  withoutZeros,
  wordsOf,
} from './drawing-names.ts'
import { numberFinder } from './drawings-by-numbers.ts'
import { type Mention, mentionsIn } from './mentions.ts'
import { type NameSearch, nameSearch } from './name-search.ts'

export type DrawingFinder = (text: string) => { drawing: string; rest: string }

interface PlaceReader {
  /**
   * The places that a text names which is about nothing else, such as a cell under "Drawing". Nothing when the log has no
   * drawing like it; none when it lacks the sheet. `sheet`: named beside it.
   */
  placesIn: (text: string, sheet?: string) => Places | undefined
  /** What "004 bl. 1" means beside a weld below "HW-150-K11-004 and -005". */
  placesAmong: (text: string, above: readonly string[], sheet?: string) => Places | undefined
  /** Those of the spool "B" on "MS-1002", whether the log has it as MS-1002-SPL-B or as the spool 1002-B. */
  spoolAmong: (spool: string, above: readonly string[]) => Places
  /** The parts of any text that name drawings, and the text without them. */
  findDrawing: DrawingFinder
  /**
   * Whether a row below the drawings `above` is on this one: on "ISO-009" below "ISO-007", but the file "HS_002" of a
   * scan is no sheet 2 of HS-14001.
   */
  isNamedBelow: (drawing: string, above: readonly string[]) => boolean
}

function newReader(known: readonly KnownPlace[]): PlaceReader {
  const search = nameSearch(known)
  const apart = nameSearch(known, LETTERS_OR_DIGITS)
  const { names } = search
  const welds = new Set(known.map(({ weldNo }) => weldKey(weldNo)))

  function onSpool(spool: string, there: Places): Places {
    const words = wordsOf(spool, LETTERS_OR_DIGITS).filter(word => !SPOOL_WORD.test(word))
    const isEnd = (name: Name) =>
      words.length > 0 && words.every((word, at) => name.words.at(at - words.length) === word)
    const meant = apart.names.filter(name => isEnd(name) && !there.isDisjointFrom(name.places))
    return new Set(meant.flatMap(name => [...name.places])).intersection(there)
  }

  const byNumbers = numberFinder(known)

  const placesIn = (text: string, sheet?: string) => {
    const named = placesNamed(text, sheet)
    if (named && named.size < 2) return named
    const numbered = byNumbers(text, sheet)
    return !named || (numbered && numbered.size > 0 && numbered.isSubsetOf(named)) ? numbered : named
  }

  const placesNamed = (text: string, sheet?: string) => {
    // "UREA / 4101"
    const cell = text
      .replace(/(?<=^\p{L}+) ?\/ ?(?=\d{3,}$)/u, '-')
      .replace(OF_TOTAL, '')
      // "RX2-51- 2"-CI-5107", where a line was wrapped
      .replace(/(?<=\d-? )\d+(?:[./]\d+)?["”″]-(?=\p{L})/gu, '')
    const named = (search: NameSearch, isMeant: (mention: Mention) => boolean) => {
      const all = mentionsIn(cell, search, isMeant, sheet ?? '')
      const onSheet = sheet ? all.filter(({ isOnSheet }) => isOnSheet) : []
      return onSheet.length > 0 ? onSheet : all
    }
    const whole = named(search, isNaming)
    // Of "PL 0045 Sht. 2" the 2 alone would name the second sheet of any line.
    const isOther = /\d{3}/.test(cell) && (sheet ? mentionsIn(cell, search, isNaming, '') : whole).every(isSheetAlone)
    const places = isOther ? undefined : placesOf(whole)
    const isSure = places !== undefined && places.size > 0 && !whole.every(isLone)
    // "STM-3010-S02" is the S2 of several.
    const isOneOf = isSure && places.size > 1 && /^[^\s,;&+]+$/.test(cell)
    const runTogether = isSure && !isOneOf ? undefined : placesOf(named(apart, isNumbered))
    const isNearer = runTogether && runTogether.size > 0 && (!isSure || runTogether.isSubsetOf(places))
    const found = isNearer ? runTogether : places
    if (!found || found.size < 2) return found
    // "ISO-50 Spool 2"
    const spools = Array.from(text.matchAll(SPOOL), ([, spool]) => onSpool(spool!, found))
    const onSpools = new Set(spools.flatMap(places => [...places]))
    return onSpools.size > 0 ? onSpools : found
  }

  /** "Line No.: GP-0611-C3" */
  function numbered(text: string): string {
    const said = DESCRIPTION.exec(text)?.[1] ?? ''
    return byNumbers(said)?.size ? said : ''
  }

  /** "Line No.   P-11012   Sheet No.   02", but "Sheet 1 of 2" is a page of the report. */
  function withSheet(drawing: string, behind: string): { drawing: string; told?: string } {
    if (SHEETS_BEHIND.test(behind)) return { drawing: drawing.replace(/(?<=\d)[ ,]+(?:\p{L}+\.? ?)?\d{1,2}$/u, '') }
    const [told, sheet] = SHEET_BESIDE.map(beside => beside.exec(behind)).find(Boolean) ?? []
    const onSheet = `${drawing} sheet ${sheet}`
    return told && placesIn(onSheet)?.size ? { drawing: onSheet, told } : { drawing }
  }

  function findDrawing(text: string): ReturnType<DrawingFinder> {
    const isNamed = (mention: Mention, before?: Mention) =>
      isTelling(text, mention, welds) || isLabelled(text, mention) || isNext(text, mention, before)
    const whole = mentionsIn(text, search, isNamed)
    const withoutClass = text.replace(PIPE_CLASS, '')
    if (!whole.length && withoutClass !== text) return findDrawing(withoutClass)
    const mentions =
      whole.length > 0
        ? whole
        : mentionsIn(text, apart, (mention, before) => isNumbered(mention) && isNamed(mention, before))
    const named = mentions.map(({ start, end }) => text.slice(start, end)).join(', ')
    const { drawing, told = '' } = named
      ? withSheet(named, text.slice(mentions.at(-1)!.end))
      : { drawing: numbered(text) || described(text, names) }
    const rest = mentions.reduceRight((rest, { start, end }) => `${rest.slice(0, start)} ${rest.slice(end)}`, text)
    return { drawing, rest: rest.replace(told, ' ') }
  }

  return {
    placesIn,
    isNamedBelow(drawing, above) {
      if (/[1-9]\d{2}|\d{4}/.test(drawing) || !above.some(other => placesIn(other))) return true
      const name = `${wordsOf(drawing).join('-')}-`
      return Array.from(placesIn(drawing) ?? []).some(place => `${wordsOf(drawingOf(place)).join('-')}-`.includes(name))
    },
    placesAmong(text, above, sheet) {
      const words = wordsOf(text).filter(word => !SHEET_WORD.test(word))
      const there = new Set(above.flatMap(other => [...(placesIn(other) ?? [])]))
      if (!there.size || !/\d/.test(words.join(''))) return undefined
      const isBeside = isOn(SHEET_NUMBER.exec(sheetKey(sheet))?.[1])
      const meant = names.filter(
        name => !name.isSpool && isBeside(name) && !there.isDisjointFrom(name.places) && isInOrder(name.words, words),
      )
      return meant.length > 0 ? new Set(meant.flatMap(name => [...name.places])) : undefined
    },
    spoolAmong: (spool, above) => onSpool(spool, new Set(above.flatMap(other => [...(placesIn(other) ?? [])]))),
    findDrawing,
  }
}

/** A drawing named "2" or "101" would be found in every line, "08-02" in dates, and "BV-2" may be a weld on CH-30-BV-2. */
function isTelling(text: string, { words, fit, isSpool, start, end }: Mention, welds: ReadonlySet<string>): boolean {
  const name = drawingKey(text.slice(start, end))
  const hasNumber = /\d{3}/.test(name)
  if (fit >= FIT.stem && !isSpool) return name.length > 2 && !/^\d+$/.test(name) && (hasNumber || /\p{L}/u.test(name))
  if ([name, text.slice(start, end)].some(written => welds.has(weldKey(written)))) return false
  const isCode = /^(?=.*\p{L})(?=.*\d{3})/u.test(name)
  return hasNumber
    ? words.length > 1 || name.length > 4 || isCode
    : words.length > 2 && /\p{L}/u.test(name) && /\d/.test(name)
}

/** "Line   24" tailings 001, sheet 2" is TL-24-001-02, where no other drawing has as many of its words. */
function described(text: string, names: readonly Name[]): string {
  const said = DESCRIPTION.exec(text)?.[1] ?? ''
  const sheets = new Set(Array.from(said.matchAll(SHEET_TOLD), ([, sheet]) => sheet!))
  const numbers = new Set(Array.from(said.matchAll(LINE_NUMBER), ([number]) => withoutZeros(number)))
  if (!numbers.size) return ''
  const words = new Set(wordsOf(said))
  const alike = names
    .filter(name => !name.isSpool && name.words.some(word => numbers.has(word)))
    .filter(({ sheet }) => !sheets.size || !sheet || sheets.has(sheet))
    .map(name => ({ name, count: new Set(name.words).intersection(words).size }))
  const most = Math.max(...alike.map(({ count }) => count))
  const best = alike.filter(({ count }) => count === most)
  const lines = new Set(best.map(({ name }) => name.words.filter(word => word !== name.sheet).join()))
  const isSure = lines.size === 1 || (best.length === sheets.size && new Set(best.map(one => one.name.sheet)).size > 1)
  return isSure && most > 2 ? best.flatMap(({ name }) => Array.from(name.places, drawingOf)).join(', ') : ''
}

/** "P-204 (1/2)" */
const OF_TOTAL = /(?<=\d.* \(?0?\d)\/\d\)?$/
/** 1CS9P of 4"-FG-10305-1CS9P, which is no sheet 1 */
const PIPE_CLASS = /(?<=\d["”″]-[A-Z]{1,4}-\d{3,6})-(?=\w*[A-Z])(?=\w*\d)\w{2,8}(?!\w)/g
const SPOOL_WORD = /^(?:SPOOLS?|SPL|SP|S)$/
const SPOOL = /(?<!\p{L})(?:spools?|spl|sp)[ .:#-]*(?:no\b\.? ?)?(\d{1,3}|[A-Z]\d{0,2})(?![\p{L}\d])/giu
/** "SM-114, 1. und 2. Blatt" and "KW-0024, Bl. 1 u. 2" are on both sheets. */
const SHEETS_BEHIND = /^\. ?(?:&|\p{L}{1,4}) ?\d{1,2}\. ?\p{L}|^ \p{L}\. ?\d{1,2}(?!\d)/u
const SHEET_BESIDE = [
  // "LINE NO. : 8"-P-1046   SHEET : 1/2" over a table
  /^ +(?:sheet|sht)\b\.? ?: ?0*(\d{1,2})\/\d{1,2}(?=$| {2})/i,
  /^ {2,}(?:(?:iso(?:metric)?|dwg|drg|drawing|plan)\b\.?(?: ?no\b\.?)?[ /]*)?(?:sheet|sht)\b\.?(?: ?no\b\.?)?[ :]*(?:sh(?:ee)?t?[ .-]?|[fhs])?0*(\d{1,2})(?=$| {2})/i,
]
const DESCRIPTION =
  /(?:^|\s{2})(?:\p{L}+ ?\/ ?)?(?:line|drawing|dwg|isometric|iso|plan|item|component|object|pipe|system)\b\.?(?: ?no\b\.?)?[ :]*(\S(?: ?\S)*)/iu
/** Too short to tell a line by itself */
const LINE_NUMBER = /(?<![\d/.-])0\d\d(?![\d/.#-])/g
const SHEET_TOLD = new RegExp(String.raw`\b(?:${SHEET})\.?[ -]?0*(\d{1,3})\b`, 'gi')

/** "Shop" and "Line 3" are no names, "HTRS" may be that of R-302 HTRS. */
const isNaming = ({ words }: Mention): boolean =>
  words.some(
    word => /\d/.test(word) || (/^\p{L}{3}/u.test(word) && !/^(?:ISO|DWG|DRAWING|LINE|SPOOL|SHEET|SHT)$/.test(word)),
  )

/** "PL0045" is PL-0045, but "316L" is no piece of P-316-L-01. */
const isNumbered = ({ words, fit }: Mention): boolean =>
  (fit >= FIT.stem ||
    (fit === FIT.piece && (words.length > 3 || (words.length > 2 && words.some(word => /\d{3}/.test(word)))))) &&
  words.some(word => /^\d/.test(word)) &&
  words.some(word => /^\p{L}/u.test(word))

/** "DIS-01, DIS-02", but in "DIS-01 / 3" the last may be a weld. */
const isNext = (text: string, { start, words }: Mention, before?: Mention): boolean =>
  before !== undefined && /\d.|.\d/.test(words.join('')) && AND.test(text.slice(before.end, start))

/** "Ja" is also Finnish. */
const AND = /^ ?(?:[,;&/]|(?:and|et|und|y|e|en|och|og|i|si|și|ve|ja|yes|и|та)(?= )) ?$/i

/** A short number counts only behind its label: "Drawing No.: 101". */
const isLabelled = (text: string, { start, words }: Mention): boolean =>
  /\d/.test(words.join('')) && LABEL.test(text.slice(Math.max(0, start - LONGEST_LABEL), start))

const LONGEST_LABEL = 60
const LABEL =
  /\b(?:drawing|dwg|isometric|iso|piece mark|spool|line(?= no))s?\b\.?(?: ?(?:nos?\b\.?|numbers?\b|#))?(?: \([^()]{2,20}\))?(?: ?: *| {2,}|(?<=[.#]|spool) )$/i

const isLone = ({ words: [word = '', other] }: Mention): boolean => !other && /^\d{1,2}$/.test(word)

/** "1" and "Bl. 1" */
const isSheetAlone = ({ words }: Mention): boolean => {
  const [word = '', other] = words.filter(word => !SHEET_WORD.test(word))
  return !other && /^\d{1,2}$/.test(word)
}

/** "P-204, P-204 sheet 1" is about that sheet, but the welds beside a spool may be on the next one. */
function placesOf(mentions: readonly Mention[]): Places | undefined {
  if (!mentions.length) return undefined
  // In "P-2210 blad 1 / 3" the last number names nothing.
  const named = mentions.every(isLone) ? mentions : mentions.filter(mention => !isLone(mention))
  const placesOfAll = (all: Mention[]) => new Set(all.flatMap(({ places }) => [...places]))
  // "P-11204 / ISO-01" and "P-41023 / SPL-02": the second tells which part of the line.
  const isLine = ({ isSpool, words }: Mention) => !isSpool && words.some(word => /\d{3}/.test(word))
  const { lines = [], parts = [] } = Object.groupBy(named, mention => (isLine(mention) ? 'lines' : 'parts'))
  const onBoth = placesOfAll(parts).intersection(placesOfAll(lines))
  if (onBoth.size > 0) return onBoth
  const ofSheets = named.filter(({ isSpool, places }) => !isSpool && places.size > 0)
  const isWider = ({ places }: Mention) =>
    ofSheets.some(other => other.places.size < places.size && other.places.isSubsetOf(places))
  return new Set(named.flatMap(mention => (isWider(mention) ? [] : [...mention.places])))
}

/** Of the log a sheet column may hold "0601-001". */
export const isSheet = (text: string): boolean => SHEET_NUMBER.test(sheetKey(text))

/** Each report asks in several places, and a log has thousands of welds. */
const readers = new WeakMap<readonly KnownPlace[], PlaceReader>()

export function placeReader(known: readonly KnownPlace[]): PlaceReader {
  const reader = readers.get(known) ?? newReader(known)
  readers.set(known, reader)
  return reader
}
