// Finds the drawings of the weld log that a report means, with their sheets and spools. Each office shortens their
// numbers in its own way: "RL-2104 Blatt 2" is CF24-RL-2104-02, and "61204-1A" a spool on CW-61204-1. So a shortened
// name has only words that the full one has, in whatever order.
import { sheetKey, weldKey } from '../../../trade/weld-key.ts'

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

const WORD = /[\p{L}\d]+/gu

/** "LOM ISO 101", "lom-iso-101" and "LOM_ISO_101" are one drawing. */
export const drawingKey = (drawing: unknown): string =>
  (String(drawing ?? '').match(WORD) ?? []).join('-').toUpperCase()

const withoutZeros = (word: string) => (word.startsWith('0') ? word.replace(/^0+(?=\d+$)/, '') : word).toUpperCase()
const wordsOf = (text: string): string[] => (text.match(WORD) ?? []).map(withoutZeros)

/** What the log calls a drawing with its sheet, or a spool. */
interface Name {
  words: readonly string[]
  /** "1" of P-204-SH1, of P-204-1/2, and of P-204 with a sheet of its own */
  sheet: string
  isSpool: boolean
  places: Set<string>
}

function namesOf(known: readonly KnownPlace[]): Name[] {
  const names = new Map<string, Name>()
  const add = (key: string, name: Omit<Name, 'places'>, place: string) => {
    if (!name.words.length) return
    if (!names.has(key)) names.set(key, { ...name, places: new Set() })
    names.get(key)!.places.add(place)
  }
  for (const [place, { drawing = '', sheet, spool = '' }] of new Map(known.map(one => [placeOf(one), one]))) {
    const own = sheetKey(sheet)
    const words = [...wordsOf(drawing), ...wordsOf(own)]
    const number = SHEET_NUMBER.exec(own)?.[1] ?? own
    const name = { words, sheet: number || sheetIn(drawing), isSpool: false }
    add(`${drawingKey(drawing)}|${own}`, name, place)
    if (words.some(word => OF_UNIT.test(word)))
      add(`${drawingKey(drawing)}|${own}|`, { ...name, words: words.map(word => word.replace(OF_UNIT, '')) }, place)
    add(place, { words: wordsOf(spool), sheet: '', isSpool: true }, place)
  }
  return [...names.values()]
}

/** In power plants "10LAB20" is LAB20 of unit 10. */
const OF_UNIT = /^\d{1,2}(?=[A-Z]{3}\d{2}$)/

const sheetIn = (drawing: string): string =>
  (/(?<!\d)(?:0?([1-9])|[1-9]\d)\/\d{1,2}$/.exec(drawing) ?? /\d.*[\W_][A-Z]{0,5}0*(\d{1,2})$/i.exec(drawing))?.[1] ??
  ''

const SHEET =
  'SHEETS?|SHTS?|SH|PAGE|PG|BLATT|BL|FOLIOS?|FOL|F|FEUILLES?|FOGLI(?:O)?|FG|HOJAS?|H|FOLHAS?|FL|ARKUSZ|ARK|BLAD|SAYFA|PAFTA|LIST|FILA|LAPAS|LEHT'
const JOINED = /^(?:AND|ET|UND|Y|E|EN|OCH|OG|TO|THRU)$/
const SHEET_WORD = new RegExp(`^(?:${SHEET})$`)
const SHEET_NUMBER = new RegExp(String.raw`^(?:${SHEET})? ?0*(\d{1,3})$`)

/** All of a name; all but its sheet; one piece of it; words in its order; or with the size elsewhere */
const FIT = { whole: 5, stem: 4, piece: 3, inOrder: 2, resized: 1, none: 0 }

function fitOf({ words: all, sheet }: Name, words: readonly string[]): number {
  const left = [...all]
  for (const word of words) {
    const at = left.indexOf(word)
    if (at === -1) return FIT.none
    left.splice(at, 1)
  }
  if (!left.length) return FIT.whole
  const isStem = left.every(word => SHEET_WORD.test(word) || SHEET_NUMBER.exec(word)?.[1] === sheet)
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

function isInOrder(all: readonly string[], words: readonly string[]): boolean {
  const ahead = all.values()
  return words.every(word => ahead.some(other => other === word))
}

/** What stands between two blanks, "25-P-10432-B3A", in words. */
interface Group {
  words: string[]
  start: number
  /** Of each word. */
  ends: number[]
  /** A sign or a wide gap stands before it; a comma may part the sheet from its drawing. */
  isApart: boolean
  isBehindComma: boolean
  isBehindGap: boolean
}

/** `isName`: "PRD/U05/0503" may be one name, "ISO-1/ISO-2" are two. */
function groupsOf(text: string, isName: (words: string[]) => boolean): Group[] {
  const groups: Group[] = []
  const add = (group: string, start: number) => {
    const words = Array.from(group.matchAll(WORD))
    const names = words.map(([word]) => withoutZeros(word))
    const slash = /(?<!\d)\/|\/(?!\d)/.exec(group)?.index
    if (slash !== undefined && !isName(names)) {
      add(group.slice(0, slash), start)
      add(group.slice(slash + 1), start + slash + 1)
      return
    }
    if (!words.length) return
    const between = text.slice(groups.at(-1)?.ends.at(-1) ?? 0, start)
    groups.push({
      words: names,
      start,
      ends: words.map(({ 0: word, index }) => start + index + word.length),
      isApart: /[^\s(),."”″]|\s{2}/.test(between),
      isBehindComma: between.includes(','),
      isBehindGap: /^\s{2,}$/.test(between),
    })
  }
  for (const { 0: group, index } of text.matchAll(/[^\s,;:=&+()]+/g)) add(group, index)
  return groups
}

/** "SHT. 2 of 3", "Blatt 2", "SH2" */
function sheetAt(groups: readonly Group[], at: number): { sheet: string; next: number } | undefined {
  if (groups[at]?.isApart) return undefined
  const [words = [], others = []] = groups.slice(at, at + 2).map(group => group.words)
  const isAlone = words.length === 1 && SHEET_WORD.test(words[0]!)
  const told = (isAlone ? [words[0], others[0]] : words.slice(0, 2)).join(' ')
  const sheet = /^\d/.test(told) ? undefined : SHEET_NUMBER.exec(told)?.[1]
  const next = at + (isAlone ? 2 : 1)
  return sheet ? { sheet, next } : undefined
}

const isOn =
  (sheet = '') =>
  (name: Name): boolean =>
    !sheet || !name.sheet || name.sheet === sheet

interface Mention {
  words: readonly string[]
  fit: number
  isSpool: boolean
  places: Places
  start: number
  end: number
  /** The group behind it. */
  next: number
}

export type DrawingFinder = (text: string) => { drawing: string; rest: string }

interface PlaceReader {
  /**
   * The places that a text names which is about nothing else, such as a cell under "Drawing". Nothing when the log has no
   * drawing like it; none when it lacks the sheet. `sheet`: named beside it.
   */
  placesIn: (text: string, sheet?: string) => Places | undefined
  /** The parts of any text that name drawings, and the text without them. */
  findDrawing: DrawingFinder
}

/** 1-1/2" */
const LONGEST_SIZE = 8

function newReader(known: readonly KnownPlace[]): PlaceReader {
  const names = namesOf(known)
  const most = 2 + names.reduce((most, { words }) => Math.max(most, words.length), 0)
  const ofWords = names.flatMap(name => Array.from(new Set(name.words), word => ({ word, name })))
  const byWord = Map.groupBy(ofWords, ({ word }) => word)
  const welds = new Set(known.map(({ weldNo }) => weldKey(weldNo)))

  /** A short number alone is the end of a name: "08" of 24330-ISO-08, but not the size of 8-P-101. */
  const isEnd = (name: Name, [word = '', other]: readonly string[]) =>
    other !== undefined || !/^\d{1,2}$/.test(word) || name.words.at(-1) === word || name.sheet === word
  const having = (words: readonly string[], among = byWord.get(words[0] ?? '')?.map(({ name }) => name) ?? []) =>
    among.filter(name => fitOf(name, words) !== FIT.none)

  /** As many words from a group on as stand together in some name. */
  function wordsFrom(groups: readonly Group[], at: number, text: string) {
    const { start, ends, words: all } = groups[at]!
    const group = all.slice(0, most)
    // The log may leave out the size: 6"-PL-2016.
    const size = having(group).length
      ? ''
      : (/^\d+(?:[./]\d+)?["”″]/.exec(text.slice(start, start + LONGEST_SIZE))?.[0] ?? '')
    const from = wordsOf(size).length
    let words = group.slice(from)
    // "ISO-101_2" ends with the revision, "ISO-101-W5" with a weld.
    while (words.length > 1 && !having(words).length) words = words.slice(0, -1)
    let names = having(words)
    let next = at + 1
    if (from + words.length < all.length)
      return { words, names, next, end: ends[from + words.length - 1]!, isCut: true }
    for (; next < groups.length && !groups[next]!.isApart; next++) {
      const { words: others, isBehindComma } = groups[next]!
      const still = having([...words, ...others], names)
      // "P-1043, ISO 3", but not "P-1043, 3 welds"
      if (!still.length || (isBehindComma && /^\d/.test(others[0]!))) break
      words = [...words, ...others]
      names = still
    }
    return { words, names, next, isCut: false }
  }

  function mentionAt(groups: readonly Group[], at: number, text: string, sheetBeside = ''): Mention | undefined {
    const { words, names, next: behind, end, isCut } = wordsFrom(groups, at, text)
    const fit = Math.max(FIT.none, ...names.map(name => fitOf(name, words)))
    if (fit === FIT.none || (isCut && fit < FIT.stem)) return undefined
    const alike = names.filter(name => fitOf(name, words) === fit && isEnd(name, words))
    const drawings = alike.filter(name => !name.isSpool)
    // A piece of a drawing's number may stand in that of its spools.
    const meant = drawings.length > 0 && fit !== FIT.whole ? drawings : alike
    if (!meant.length) return undefined
    const isWithSheet = meant.every(name => words.at(-1) === name.words.at(-1))
    const told = isCut || isWithSheet ? undefined : sheetAt(groups, behind)
    const named = meant.filter(isOn(told?.sheet))
    let next = told?.next ?? behind
    const more = () => sheetBehind(groups, next, named[0], text, told !== undefined)
    for (let other = more(); other; other = more()) {
      named.push(other.name)
      next = other.next
    }
    // "Sheet 1 of 2"
    if (groups[next]?.words.join() === 'OF' && /^\d+$/.test(groups[next + 1]?.words.join() ?? '')) next += 2
    const beside = named.filter(isOn(SHEET_NUMBER.exec(sheetKey(sheetBeside))?.[1]))
    const onSheet = (told || isWithSheet) && !beside.length ? named : beside
    return {
      words,
      fit,
      isSpool: meant.every(name => name.isSpool),
      places: new Set(onSheet.flatMap(name => [...name.places])),
      start: groups[at]!.start,
      end: end ?? groups[next - 1]!.ends.at(-1)!,
      next,
    }
  }

  /** "P-1203-SH1 & SH2", "P-1203-F1, F2": the last word is that of another sheet. */
  function sheetBehind(
    groups: readonly Group[],
    at: number,
    first: Name | undefined,
    text: string,
    isBehindSheet: boolean,
  ) {
    const isJoined = JOINED.test(groups[at]?.words.join() ?? '')
    const from = at + (isJoined ? 1 : 0)
    // "Blatt 04, Blatt 05"
    const isTold = SHEET_WORD.test(groups[from]?.words.join() ?? '') && groups[from + 1] !== undefined
    const next = from + (isTold ? 2 : 1)
    const [word, more] = groups[next - 1]?.words ?? []
    const isListed = isJoined || groups[at]?.isApart || groups[at]?.isBehindComma
    // In "P-204-1   2" the last is the revision.
    if (!first || !word || more || !isListed || groups[at]!.isBehindGap) return undefined
    // "LAB20-001 / 3" is its weld 3.
    const { start, ends } = groups[next - 1]!
    if (
      /(?<!\d)0+[1-9]\d*$/.test(text.slice(0, groups[at - 1]!.ends.at(-1))) &&
      /^[1-9]$/.test(text.slice(start, ends[0]))
    )
      return undefined
    const stem = first.words.slice(0, -1).join()
    // "Blatt 1 und 2" are B1 and B2.
    const isSheet = ({ words, sheet }: Name) => words.at(-1) === word || (isBehindSheet && sheet === word)
    const name = names.find(name => name.words.slice(0, -1).join() === stem && isSheet(name))
    return name && { name, next }
  }

  function mentionsIn(
    text: string,
    isMeant: (mention: Mention, before?: Mention) => boolean,
    sheet?: string,
  ): Mention[] {
    // Most lines have nothing of any name.
    if (!text.match(WORD)?.some(word => byWord.has(withoutZeros(word)))) return []
    const groups = groupsOf(text, words => having(words.slice(0, most)).length > 0)
    const mentions: Mention[] = []
    for (let at = 0; at < groups.length; at++) {
      const mention = mentionAt(groups, at, text, sheet)
      if (!mention || !isMeant(mention, mentions.at(-1))) continue
      mentions.push(mention)
      at = mention.next - 1
    }
    return mentions
  }

  /** A drawing named "2" or "101" would be found in every line, "08-02" in dates, and "BV-2" may be a weld on CH-30-BV-2. */
  function isTelling(text: string, { words, fit, isSpool, start, end }: Mention): boolean {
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
  function described(text: string): string {
    const said = DESCRIPTION.exec(text)?.[1] ?? ''
    const sheet = SHEET_TOLD.exec(said)?.[1] ?? ''
    const numbers = new Set(Array.from(said.matchAll(LINE_NUMBER), ([number]) => withoutZeros(number)))
    if (!numbers.size) return ''
    const words = new Set(wordsOf(said))
    const alike = names
      .filter(name => !name.isSpool && isOn(sheet)(name) && name.words.some(word => numbers.has(word)))
      .map(name => ({ name, count: new Set(name.words).intersection(words).size }))
    const most = Math.max(...alike.map(({ count }) => count))
    const [best, other] = alike.filter(({ count }) => count === most)
    return best && !other ? [...best.name.places].map(place => place.split('|')[0]).join(', ') : ''
  }

  const placesIn = (text: string, sheet?: string) => placesOf(mentionsIn(text, isNaming, sheet))

  /** "Line No.   P-11012   Sheet No.   02", but "Sheet 1 of 2" is a page of the report. */
  function withSheet(drawing: string, behind: string): string {
    const sheet = SHEET_BESIDE.exec(behind)?.[1]
    const onSheet = `${drawing} sheet ${sheet}`
    return sheet && placesIn(onSheet)?.size ? onSheet : drawing
  }

  return {
    placesIn,
    findDrawing(text) {
      const mentions = mentionsIn(
        text,
        (mention, before) => isTelling(text, mention) || isLabelled(text, mention) || isNext(text, mention, before),
      )
      const named = mentions.map(({ start, end }) => text.slice(start, end)).join(', ')
      const drawing = named ? withSheet(named, text.slice(mentions.at(-1)!.end)) : described(text)
      const rest = mentions.reduceRight((rest, { start, end }) => `${rest.slice(0, start)} ${rest.slice(end)}`, text)
      return { drawing, rest }
    },
  }
}

const SHEET_BESIDE = /^ {2,}(?:sheet|sht)\b\.?(?: ?no\b\.?)?[ :]*0*(\d{1,2})(?=$| {2})/i
const DESCRIPTION =
  /(?:^|\s{2})(?:\p{L}+ ?\/ ?)?(?:line|drawing|dwg|isometric|iso|item|component|object|pipe|system)\b\.?(?: ?no\b\.?)?[ :]*(\S(?: ?\S)*)/iu
/** Not of a steel, "304 SS", nor of a rating, "150#". */
const LINE_NUMBER = /(?<![\d/.]|(?<!\p{L}\S*)-)\d{3,}(?![\d/.#]|-\d\d-\d\d\b| ?(?:SS|stainless|mm|lbs?|psi|L)\b)/giu
const SHEET_TOLD = new RegExp(String.raw`\b(?:${SHEET})\.? ?0*(\d{1,3})\b`, 'i')

/** "Shop" and "Line 3" are no names, "HTRS" may be that of R-302 HTRS. */
const isNaming = ({ words }: Mention): boolean =>
  words.some(
    word => /\d/.test(word) || (/^\p{L}{3}/u.test(word) && !/^(?:ISO|DWG|DRAWING|LINE|SPOOL|SHEET|SHT)$/.test(word)),
  )

/** "DIS-01, DIS-02", but in "DIS-01 / 3" the last may be a weld. */
const isNext = (text: string, { start, words }: Mention, before?: Mention): boolean =>
  before !== undefined && /\d.|.\d/.test(words.join('')) && /^ ?(?:[,;&/]|and) ?$/i.test(text.slice(before.end, start))

/** A short number counts only behind its label: "Drawing No.: 101". */
const isLabelled = (text: string, { start, words }: Mention): boolean =>
  /\d/.test(words.join('')) && LABEL.test(text.slice(Math.max(0, start - LONGEST_LABEL), start))

const LONGEST_LABEL = 60
const LABEL =
  /\b(?:drawing|dwg|isometric|iso|piece mark|spool|line(?= no))s?\b\.?(?: ?(?:nos?\b\.?|numbers?\b|#))?(?: ?: ?| {2,}|(?<=[.#]) )$/i

/** "P-204, P-204 sheet 1" is about that sheet, but the welds beside a spool may be on the next one. */
function placesOf(mentions: readonly Mention[]): Places | undefined {
  if (!mentions.length) return undefined
  // In "P-2210 blad 1 / 3" the last number names nothing.
  const isLone = ({ words: [word = '', other] }: Mention) => !other && /^\d{1,2}$/.test(word)
  const named = mentions.every(isLone) ? mentions : mentions.filter(mention => !isLone(mention))
  const placesOfAll = (all: Mention[]) => new Set(all.flatMap(({ places }) => [...places]))
  const { spools = [], drawings = [] } = Object.groupBy(named, ({ isSpool }) => (isSpool ? 'spools' : 'drawings'))
  const onBoth = placesOfAll(spools).intersection(placesOfAll(drawings))
  if (onBoth.size > 0) return onBoth
  const ofSheets = named.filter(({ isSpool, places }) => !isSpool && places.size > 0)
  const isWider = ({ places }: Mention) =>
    ofSheets.some(other => other.places.size < places.size && other.places.isSubsetOf(places))
  return new Set(named.flatMap(mention => (isWider(mention) ? [] : [...mention.places])))
}

/** Of the log a sheet column may hold "0601-001". */
export const isSheet = (text: string): boolean => SHEET_NUMBER.test(sheetKey(text))

/** Without the spool. */
export const drawingOf = (place: string): string => place.slice(0, place.lastIndexOf('|'))

/** Each report asks in several places, and a log has thousands of welds. */
const readers = new WeakMap<readonly KnownPlace[], PlaceReader>()

export function placeReader(known: readonly KnownPlace[]): PlaceReader {
  const reader = readers.get(known) ?? newReader(known)
  readers.set(known, reader)
  return reader
}
