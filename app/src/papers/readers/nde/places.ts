// Finds the drawings of the weld log that a report means, with their sheets and spools. Each office shortens their
// numbers in its own way: "RL-2104 Blatt 2" is CF24-RL-2104-02, and "61204-1A" a spool on CW-61204-1. So a shortened
// name has only words that the full one has, in whatever order.
import { sheetKey, weldKey } from '../../../trade/weld-key.ts'
import {
  drawingKey,
  drawingOf,
  FIT,
  fitOf,
  isInOrder,
  isOn,
  isOnAny,
  type KnownPlace,
  type Name,
  namesOf,
  type Places,
  SHEET,
  SHEET_NUMBER,
  SHEET_WORD,
  WORD,
  withoutZeros,
  wordsOf,
} from './drawing-names.ts'
import { type Group, groupsOf, sheetsAt } from './word-groups.ts'

interface Mention {
  words: readonly string[]
  fit: number
  isSpool: boolean
  places: Places
  /** Of no other sheet than the one named beside it. */
  isOnSheet: boolean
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
  /** What "004 bl. 1" means beside a weld below "HW-150-K11-004 and -005". */
  placesAmong: (text: string, above: readonly string[], sheet?: string) => Places | undefined
  /** The parts of any text that name drawings, and the text without them. */
  findDrawing: DrawingFinder
}

const JOINED = /^(?:AND|YES|ET|UND|Y|E|EN|OCH|OG|A|I|SI|ȘI|VE|JA|TO|THRU|及び|および|和|및)$/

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

  /** As many words from a group on as stand together in some name, and what is left of the group. */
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
    const left = all.slice(from + words.length)
    if (left.length > 0) return { words, names, next, left, end: ends[from + words.length - 1]! }
    for (; next < groups.length && !groups[next]!.isApart; next++) {
      const { words: others, isBehindComma } = groups[next]!
      const still = having([...words, ...others], names)
      // "P-1043, ISO 3", but not "P-1043, 3 welds"
      if (!still.length || (isBehindComma && /^\d/.test(others[0]!))) break
      words = [...words, ...others]
      names = still
    }
    return { words, names, next, left }
  }

  function bestOf(names: readonly Name[], words: readonly string[]): { meant: readonly Name[]; fit: number } {
    const fit = Math.max(FIT.none, ...names.map(name => fitOf(name, words)))
    const alike = fit === FIT.none ? [] : names.filter(name => fitOf(name, words) === fit && isEnd(name, words))
    const drawings = alike.filter(name => !name.isSpool)
    // A piece of a drawing's number may stand in that of its spools.
    return { fit, meant: drawings.length > 0 && fit !== FIT.whole ? drawings : alike }
  }

  /** "PG-6021-01A" is spool 01A of that line. */
  function spoolsOn(meant: readonly Name[], left: readonly string[]): readonly Name[] {
    const drawings = new Set(meant.flatMap(({ places }) => Array.from(places, drawingOf)))
    const isSpool = ({ isSpool, words, places }: Name) =>
      isSpool && words.join() === left.join() && places.values().some(place => drawings.has(drawingOf(place)))
    return left.length > 0 ? names.filter(isSpool) : []
  }

  /** `sheetBeside`: empty where a cell names a drawing without one, nothing in other texts. */
  function mentionAt(groups: readonly Group[], at: number, text: string, sheetBeside?: string): Mention | undefined {
    const { words, names, next, left, end } = wordsFrom(groups, at, text)
    const { meant, fit } = bestOf(names, words)
    // "20114-1" is sheet 1 of HC-20114-B1A.
    const isSheet = left.length === 1 && /^\d{4,}$/.test(words.at(-1)!) && names.some(name => name.sheet === left[0])
    const spools = spoolsOn(meant, left)
    const isCut = left.length > 0 && !isSheet && !spools.length
    if (!meant.length || (isCut && fit < FIT.stem)) return undefined
    const isWithSheet = meant.every(name => words.at(-1) === name.words.at(-1))
    const behindSlash = () => (sheetBeside === undefined ? undefined : sheetBehindSlash(groups, next, meant))
    const toldBehind = () => (isSheet ? { sheets: left, next } : (sheetsAt(groups, next) ?? behindSlash()))
    const told = isCut || isWithSheet ? undefined : toldBehind()
    const named = told ? meant.filter(isOnAny(told.sheets)) : meant
    const all =
      spools.length > 0
        ? { names: spools, next }
        : withSheetsBehind(groups, told?.next ?? next, named, text, told !== undefined)
    const isBeside = isOn(SHEET_NUMBER.exec(sheetKey(sheetBeside))?.[1])
    // What stands beside the weld goes before the heading.
    const beside = (sheetBeside && !all.names.some(isBeside) ? meant : all.names).filter(isBeside)
    const onSheet = (told || isWithSheet) && !beside.length ? all.names : beside
    return {
      words,
      fit,
      isSpool: meant.every(name => name.isSpool),
      places: new Set(onSheet.flatMap(name => [...name.places])),
      isOnSheet: beside.length > 0,
      start: groups[at]!.start,
      end: (isCut && end) || groups[all.next - 1]!.ends.at(-1)!,
      next: all.next,
    }
  }

  /** The names with those of all sheets that are listed behind them, and the group behind the last. */
  function withSheetsBehind(
    groups: readonly Group[],
    at: number,
    named: readonly Name[],
    text: string,
    isBehindSheet: boolean,
  ): { names: readonly Name[]; next: number } {
    const others = sheetsBehind(groups, at, named, text, isBehindSheet)
    if (others) return withSheetsBehind(groups, others.next, [...named, ...others.names], text, isBehindSheet)
    const isOfSeveral = groups[at]?.words.join() === 'OF' && /^\d+$/.test(groups[at + 1]?.words.join() ?? '')
    return { names: named, next: isOfSeveral ? at + 2 : at }
  }

  /** "P-1203-SH1 & SH2", "P-1203-F1, F2": the last word is that of another sheet. */
  function sheetsBehind(
    groups: readonly Group[],
    at: number,
    before: readonly Name[],
    text: string,
    isBehindSheet: boolean,
  ) {
    const listed = listedWord(groups, at)
    if (!listed || isWeldBehindDrawing(text, groups[at - 1]!, listed.group)) return undefined
    const [word] = listed.group.words
    // "Blatt 1 und 2" are B1 and B2.
    const isSheet = ({ words, sheet }: Name) => words.at(-1) === word || (isBehindSheet && sheet === word)
    const stemOf = ({ words }: Name) => words.slice(0, -1).join()
    const stems = new Set(before.map(stemOf))
    const others = names.filter(name => isSheet(name) && stems.has(stemOf(name)))
    return others.length > 0 ? { names: others, next: listed.next } : undefined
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
    const isSure =
      best.length === 1 || (best.length === sheets.size && new Set(best.map(one => one.name.sheet)).size > 1)
    return isSure ? best.flatMap(({ name }) => Array.from(name.places, drawingOf)).join(', ') : ''
  }

  const placesIn = (text: string, sheet?: string) => {
    const all = mentionsIn(text, isNaming, sheet ?? '')
    const onSheet = sheet ? all.filter(({ isOnSheet }) => isOnSheet) : []
    return placesOf(onSheet.length > 0 ? onSheet : all)
  }

  /** "Line No.   P-11012   Sheet No.   02", but "Sheet 1 of 2" is a page of the report. */
  function withSheet(drawing: string, behind: string): string {
    const sheet = SHEET_BESIDE.exec(behind)?.[1]
    const onSheet = `${drawing} sheet ${sheet}`
    return sheet && placesIn(onSheet)?.size ? onSheet : drawing
  }

  function placesAmong(text: string, above: readonly string[], sheet?: string): Places | undefined {
    const words = wordsOf(text).filter(word => !SHEET_WORD.test(word))
    const there = new Set(above.flatMap(other => [...(placesIn(other) ?? [])]))
    if (!/\d/.test(words.join(''))) return undefined
    const isBeside = isOn(SHEET_NUMBER.exec(sheetKey(sheet))?.[1])
    const meant = names.filter(
      name => !name.isSpool && isBeside(name) && !there.isDisjointFrom(name.places) && isInOrder(name.words, words),
    )
    return meant.length > 0 ? new Set(meant.flatMap(name => [...name.places])) : undefined
  }

  return {
    placesIn,
    placesAmong,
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

/** A lone word that goes on with a list: ", F2", "& SH2", ", Blatt 05". In "P-204-1   2" the last is the revision. */
function listedWord(groups: readonly Group[], at: number): { group: Group; next: number } | undefined {
  const first = groups[at]
  const isJoined = JOINED.test(first?.words.join() ?? '')
  if (!first || first.isBehindGap || !(isJoined || first.isApart || first.isBehindComma)) return undefined
  const from = at + (isJoined ? 1 : 0)
  const isTold = SHEET_WORD.test(groups[from]?.words.join() ?? '') && groups[from + 1] !== undefined
  const next = from + (isTold ? 2 : 1)
  const group = groups[next - 1]
  return group?.words.length === 1 ? { group, next } : undefined
}

/** "14-GL-30021 / 01", where the log has several sheets of it */
function sheetBehindSlash(groups: readonly Group[], at: number, before: readonly Name[]) {
  const [sheet = '', other] = groups[at]?.words ?? []
  const isSheet = groups[at]?.isBehindSlash && !other && before.some(name => name.sheet === sheet)
  return isSheet ? { sheets: [sheet], next: at + 1 } : undefined
}

/** "LAB20-001 / 3" is its weld 3. */
const isWeldBehindDrawing = (text: string, drawing: Group, { start, ends }: Group): boolean =>
  /(?<!\d)0+[1-9]\d*$/.test(text.slice(0, drawing.ends.at(-1))) && /^[1-9]$/.test(text.slice(start, ends[0]))

const SHEET_BESIDE =
  /^ {2,}(?:(?:iso(?:metric)?|dwg|drg|drawing|plan)\b\.?(?: ?no\b\.?)?[ /]*)?(?:sheet|sht)\b\.?(?: ?no\b\.?)?[ :]*(?:sh(?:ee)?t?[ .-]?|[fhs])?0*(\d{1,2})(?=$| {2})/i
const DESCRIPTION =
  /(?:^|\s{2})(?:\p{L}+ ?\/ ?)?(?:line|drawing|dwg|isometric|iso|item|component|object|pipe|system)\b\.?(?: ?no\b\.?)?[ :]*(\S(?: ?\S)*)/iu
/** Not of a steel, "304 SS", nor of a rating, "150#". */
const LINE_NUMBER = /(?<![\d/.]|(?<!\p{L}\S*)-)\d{3,}(?![\d/.#]|-\d\d-\d\d\b| ?(?:SS|stainless|mm|lbs?|psi|L)\b)/giu
const SHEET_TOLD = new RegExp(String.raw`\b(?:${SHEET})\.?[ -]?0*(\d{1,3})\b`, 'gi')

/** "Shop" and "Line 3" are no names, "HTRS" may be that of R-302 HTRS. */
const isNaming = ({ words }: Mention): boolean =>
  words.some(
    word => /\d/.test(word) || (/^\p{L}{3}/u.test(word) && !/^(?:ISO|DWG|DRAWING|LINE|SPOOL|SHEET|SHT)$/.test(word)),
  )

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
  /\b(?:drawing|dwg|isometric|iso|piece mark|spool|line(?= no))s?\b\.?(?: ?(?:nos?\b\.?|numbers?\b|#))?(?: ?: ?| {2,}|(?<=[.#]|spool) )$/i

/** "P-204, P-204 sheet 1" is about that sheet, but the welds beside a spool may be on the next one. */
function placesOf(mentions: readonly Mention[]): Places | undefined {
  if (!mentions.length) return undefined
  // In "P-2210 blad 1 / 3" the last number names nothing.
  const isLone = ({ words: [word = '', other] }: Mention) => !other && /^\d{1,2}$/.test(word)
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
