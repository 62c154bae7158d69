// Finds the drawings, sheets and spools of the weld log that a report means. Each office shortens their names in its own
// way, "6"-CWS-0602 Sht. 1" for JFB-CWS-12-0602-SHT-001: the numbers of the line tell which it is, and all other words
// only which of several.
import { sheetKey } from '../../../trade/weld-key.ts'
import { isLineNumber, keyOf, type Word, wordsIn } from './name-words.ts'
import { wordsInEnglish } from './other-languages.ts'

/**
 * weldNo plays no part in telling places apart: welds with the same drawing, sheet and spool share
 * one Place.
 */
export interface KnownPlace {
  weldNo?: string
  drawing?: string
  sheet?: string
  spool?: string
}

/** A drawing with its sheet and spool, and the words of their names. */
export interface Place {
  key: string
  drawing: string
  /**
   * The words of the drawing come first, then those of the spool. fit takes the first for the unit
   * of a plant, and areTogether compares rows of words, so both rely on this order.
   */
  words: readonly Word[]
  keys: ReadonlySet<string>
  /** Without its spool */
  ofDrawing: ReadonlySet<string>
  /** Its number alone, wherever the log has it; empty where it tells none. */
  sheet: string
  /** The drawing's name ends with a number that may be one. */
  isSheetInName: boolean
  spool: string
}

/**
 * More than one place means that the text leaves open which is meant, as "RL-2104" does where the
 * log has sheets 01 and 02 of it. An empty set with isOther false means that it names no drawing.
 */
export interface NamedPlaces {
  places: ReadonlySet<Place>
  /** Several of its sheets */
  hasSheets: boolean
  /** It names a drawing, and the log has none like it. */
  isOther: boolean
}

interface Mention extends NamedPlaces {
  text: string
  /** It begins within a number, as the 2204 of "18-2204". */
  isPart: boolean
  /**
   * Offsets into the text given to mentions; the end is exclusive.
   */
  start: number
  end: number
}

export interface PlaceIndex {
  all: ReadonlySet<Place>
  /**
   * Only for welds of the list that the index was built from. Another weld may have a key that was
   * not stored, and the result would be undefined in spite of its type.
   */
  of: (weld: KnownPlace) => Place
  /** Of a text that is about nothing else, as a cell under "Drawing". */
  named: (text: string, sheet?: string) => NamedPlaces
  /** Of any text. */
  mentions: (text: string) => Mention[]
}

/**
 * The identity of a place. Case and outer blanks of drawing and spool do not count, so "p-204 "
 * and "P-204" are one drawing.
 */
const placeKey = ({ drawing = '', sheet, spool = '' }: KnownPlace): string =>
  [drawing.trim().toUpperCase(), sheetKey(sheet), spool.trim().toUpperCase()].join('|')

function placeOf(known: KnownPlace): Place {
  const { drawing = '', sheet = '', spool = '' } = known
  // A count of sheets goes first: "P-204-1/2" becomes "P-204-1". Then sheets told in words, as
  // "Blatt 04", leave the name, so that their number is not among the words of the place.
  const { rest, sheets } = withoutSheet(drawing.replace(OF_SEVERAL, '$1'))
  const ownSheet = sheetKey(sheet)
  const words = [...wordsIn(rest), ...wordsIn(spool)]
  const last = wordsIn(rest).at(-1)
  // A closing number of one or two digits, or of three with a leading zero, may be the sheet: the
  // 02 of CF24-RL-2104-02. It stays among the words as well, since it may just as well belong to
  // the name. A name of one word has no such sheet.
  const behind =
    last && !last.isSize && wordsIn(rest).length > 1 && /^(?:0\d\d|\d{1,2})$/.test(last.raw) ? last.key : ''
  const keys = new Set(words.map(({ key }) => key))
  // The sheet comes from the first source that has one: the number in the log's own column, that
  // column as it stands (a letter), a sheet told in the drawing's name, and last the number that
  // ends the name.
  return {
    key: placeKey(known),
    drawing,
    words,
    keys,
    ofDrawing: new Set(wordsIn(rest).map(({ key }) => key)),
    sheet: /\d/.test(ownSheet) ? keyOf(/\d+/.exec(ownSheet)![0]) : ownSheet || sheets[0] || behind,
    isSheetInName: !ownSheet && !sheets.length && behind !== '',
    spool,
  }
}

/** "P-204-1/2" */
const OF_SEVERAL = /(?<=\d[-_ (]+| \()(0?\d{1,2})(?:\/| of )\d{1,2}\)?$/i

/**
 * This goes into several patterns, some of which read their groups by number. Its groups have to
 * stay non-capturing, and whoever uses it has to put it in a group of its own.
 */
const SHEET =
  'SHEETS?|SHTS?|SH|PAGE|PG|BLATT|BL|FOLIOS?|FOL|FEUILLES?|FOAI[AE]|PLANȘA|FOGLI(?:O)?|FG|HOJAS?|H|FOLHAS?|FL|ARKUSZ|ARK|BLAD|SAYFA|PAFTA|LIST|FILA|LAPA|LAPAS|LAP|LEHTI?|LEMBAR|ЛИСТЫ?|Л|АРКУШ|ΦΥΛΛΟ'
/** "3100-PG-0077", "6-FG-0012" and "KL-PG-003" name a service. */
const SERVICE = String.raw`(?<=^|[\p{L}\d]["”]?-)(?:PG|FG|FL|BL|H|FOL)-\d{3,4}(?!\d)`
/**
 * Leading zeros are dropped, and a total is passed over: "sht. 2 of 2" gives 2, "Sht 001 & 002"
 * gives 1 and 2, "Sh. 1-2" the same. With its g flag, test or exec would remember a position
 * between calls; replace starts anew.
 */
const SHEET_TOLD = new RegExp(
  String.raw`(?<![\p{L}\d])(?!${SERVICE})(?:${SHEET})(?:\.? ?no\b)?[ .:#/-]{0,5}(?=0{0,3}\d{1,2}(?!\d))0*(\d{1,3})(?!-\d{2})(?:(?: ?(?:\/|of|de|von|di|van) ?)\d{1,2})?(?!\d)(?:(?: ?(?:[&+,–-]|and|und|et|y|e|a|og|och|i) ?)(?:(?:${SHEET})[ .:#-]{0,3})?0*(\d{1,3})(?![\d-]))?`,
  'giu',
)

/**
 * Each told sheet leaves a blank behind, so that the words on both sides of it do not run
 * together.
 */
function withoutSheet(text: string): { rest: string; sheets: string[] } {
  const sheets: string[] = []
  const rest = text.replace(SHEET_TOLD, (_, first: string, second?: string) => {
    sheets.push(first, ...(second ? [second] : []))
    return ' '
  })
  return { rest, sheets }
}

/** "P-2204 sht 2, P-2205" parts into two names, "P-2204 Sht 1 & 2" is one. */
const namesIn = (text: string): { rest: string; sheets: string[] }[] => {
  const lists: string[] = []
  // Sheets are set aside as §0§, §1§ before the text is split, otherwise the "&" of "Sht 1 & 2"
  // would part a name. The comma before a mark goes too, so "GP-0611-C3, Sht 1" stays one name
  // with its sheet. In "GP-0611 sht 2, GP-0614" the comma behind the mark remains and splits.
  const marked = text.replace(SHEET_TOLD, list => ` §${lists.push(list) - 1}§ `).replace(/[\s,;/(]+(?=§\d)/g, ' ')
  return marked.split(SEVERAL).map(part => withoutSheet(part.replace(/§(\d+)§/g, (_, at) => lists[at]!)))
}

/** They say no more than that it is a drawing. */
const OF_ANY = /^(?:ISO|ISOMETRI[CE]|DWG|DRG|DRAWING|LINE|PIP|PIPE|PIPING|NO|NR|SPOOL)$/

/** Revisions, steels, schedules, and what stands in brackets behind a name */
const NO_NAME =
  /\brev(?:ision|isie)?\b[.: ]*[A-Z\d]{1,2}\b|\b(?:r[eé]v|ind|ed)\b\.? ?[A-Z\d]{1,2}\b|\bSCH\w*\.? ?\w+|\(?\b\d{1,2} (?:shts|sheets|pages|feuilles|hojas|folhas|fogli)\b(?! ?\d)\)?|\([A-Z]{1,4}-?\d+[^()]*\)/gi

/**
 * All lookups are built once from the log, and the functions below share them. named reads a text
 * as names and asks best, which ranks the places by fit. mentions first finds where a name begins
 * and ends, then has named read that piece.
 */
export function placeIndex(known: readonly KnownPlace[]): PlaceIndex {
  const byKey = new Map<string, Place>()
  for (const weld of known) {
    const key = placeKey(weld)
    if (!byKey.has(key)) byKey.set(key, placeOf(weld))
  }
  const all = new Set(byKey.values())
  // The keys of a place are a set, so a place stands once under each word, and the length of a
  // list is the number of places with that word.
  const byWord = Map.groupBy(
    [...all].flatMap(place => Array.from(place.keys, key => ({ key, place }))),
    ({ key }) => key,
  )
  const drawings = new Set(Array.from(all, ({ drawing }) => drawing)).size
  // Rare words weigh more. Of 4 drawings, a word in one of them weighs log(1 + 4/1) = 1.61, a word
  // in all of them log(1 + 4/4) = 0.69. Drawings are counted, not places, so that many sheets or
  // spools of one drawing do not make its number look common.
  const weights = new Map(
    Array.from(byWord, ([key, places]) => [
      key,
      Math.log(1 + drawings / new Set(places.map(({ place }) => place.drawing)).size),
    ]),
  )
  /** By all words of its drawing, also of "ISO-1" */
  const whole = new Map(
    Map.groupBy(
      all.values().filter(({ drawing }) => /\d/.test(drawing)),
      ({ drawing }) => keysOf(wordsIn(drawing)),
    )
      .entries()
      .map(([keys, places]) => [keys, new Set(places)]),
  )
  /** "CIPS 014" of CIP-S-014 */
  const joined = new Map(
    whole
      .entries()
      .map(([keys, places]): [string, ReadonlySet<Place>] => [inOnePiece(keys), places])
      .filter(([keys]) => /\d{2}/.test(keys)),
  )
  /** By all words of its spool, as "016-2" */
  const ofSpool = new Map(
    Map.groupBy(all, ({ spool }) => keysOf(wordsIn(spool)))
      .entries()
      .flatMap(([keys, places]) => (/\d.* /.test(keys) ? [[keys, new Set(places)]] : [])),
  )
  const weightOf = (key: string) => weights.get(key) ?? 0
  const serviceOf = (words: readonly Word[]): string => {
    // Without a line number this is -1, and words[-2] below is undefined, as is words[-1] where
    // the number comes first. Both give no service.
    const at = words.findIndex(isLineNumber)
    const before = words[at - 1]
    return before && /^\p{L}+$/u.test(before.raw) && !OF_ANY.test(before.key) ? before.key : ''
  }
  const services = new Set(Array.from(all, ({ words }) => serviceOf(words)).filter(Boolean))

  /** How well the words of a report fit a place; nothing where they contradict it. */
  function fit(words: readonly Word[], sheets: readonly string[], place: Place): number | undefined {
    // A copy, because each word of the place can answer only one word of the report. What remains
    // in it afterwards is what the report did not say.
    const left = [...place.words]
    // The 01 of "FG-1182 / 01" is its sheet, and not spool S-1.
    const end = words.at(-1)!
    const isOwnNumber = !place.isSheetInName && place.ofDrawing.has(end.key)
    const isSheetOf = words.length > 1 && !end.isSize && end.key === place.sheet && !place.ofDrawing.has(end.key)
    const take = ({ key, raw }: Word) => {
      const at = left.findIndex(word => word.raw === raw)
      // "MS-2-014" is U2-MS-014.
      const isUnit = (word: Word) =>
        word === place.words[0] && /^\d$/.test(key) && /^[A-Z]{1,2}\d$/.test(word.key) && word.key.endsWith(key)
      // The 001 of "BR001" is not the unit of 1LBA20BR002.
      const isNumber = (word: Word) => word.key === key && !(word === place.words[0] && /^0\d/.test(raw))
      // The same spelling goes first, then the same key, then the unit. Where a place has both 1
      // and 01, the 01 of a report thus takes the 01 and leaves the other for a later word.
      const found = [at, left.findIndex(isNumber), left.findIndex(isUnit)].find(place => place !== -1) ?? -1
      return found !== -1 && left.splice(found, 1).length > 0
    }
    // take removes words from left while this filter runs, so the checks on left below have to
    // come after it.
    const matched = words.filter(word => !(isSheetOf && word === end) && take(word))
    const others = words.filter(word => !matched.includes(word))
    const isTelling = words.some(word => isLineNumber(word) && !/^0\d\d$/.test(word.raw))
    const isOther = (word: Word) =>
      isLineNumber(word) && left.some(one => isLineNumber(one) && one.raw.length === word.raw.length)
    // K4-PV-1104 is not K4-PV-1105: the report has a line number that the place lacks, and the
    // place has another of the same length left over.
    if (others.some(isOther)) return undefined
    const [last] = others
    const isSheet =
      others.length === 1 &&
      last === words.at(-1) &&
      words.length > 1 &&
      /^(?:0\d\d|\d{1,2})$/.test(last!.raw) &&
      !last!.isSize
    const isOnSheet = isSheet && place.sheet === last!.key
    // With a telling line number, one matching line number is enough, and strange words such as
    // the GP and C3 of "GP-0611-C3" are forgiven. Without one, each word has to match, except a
    // last one that is the sheet.
    if (isTelling ? !matched.some(isLineNumber) : others.length > 0 && !isOnSheet) return undefined
    // A closing 03 speaks against a place on sheet 1. A bare 3 does not, as it may be a revision
    // or the number of a weld.
    if (isSheet && !isOnSheet && place.sheet && /^0/.test(last!.raw)) return undefined
    // The letters before the line number contradict only where the log itself has several
    // services. With CW-1104 and P-1105 in the log, "SL-1104" fits neither; where the log has one
    // service, another office may simply use other letters.
    const [service, own] = [serviceOf(words), serviceOf(place.words)]
    if (service && own && service !== own && services.size > 1 && !place.words.some(({ key }) => key === service))
      return undefined
    // The 045 of "RH-2-045 sh 1" is no sheet.
    const isNamed = place.isSheetInName && /^0\d\d$/.test(words.at(-1)!.raw) && words.at(-1)!.key === place.sheet
    if (sheets.length > 0 && place.sheet && !isNamed && !sheets.includes(place.sheet)) return undefined
    // Words that are no line numbers count a fifth, so they choose between places with the same
    // number but hardly outweigh it. The small start value lets a matching sheet break a tie.
    return matched.reduce(
      (sum, word) => sum + weightOf(word.key) * (isLineNumber(word) ? 1 : 0.2),
      // The 01 of "VHP-1107-01" is its own, whatever sheet 1 holds.
      isOnSheet ? 0.2 : /^\d{1,3}$/.test(end.key) && end.key === place.sheet && !isOwnNumber ? 0.1 : 0,
    )
  }

  function best(words: readonly Word[], sheets: readonly string[]): ReadonlySet<Place> {
    // Where the log has none of the words, nothing is left to compare and the result is empty. An
    // empty list of words ends here too, which fit needs, since it reads the last word unchecked.
    const telling = words.filter(({ key }) => byWord.has(key) && !OF_ANY.test(key))
    const [rarest = []] = telling.map(({ key }) => byWord.get(key)!).toSorted((one, other) => one.length - other.length)
    // With a line number, places that share any telling word are compared. Without one, only those
    // with the rarest word are, so that a common word alone brings in no others.
    const among = words.some(isLineNumber)
      ? new Set(telling.flatMap(({ key }) => byWord.get(key)!.map(one => one.place)))
      : new Set(rarest.map(one => one.place))
    const fits = Array.from(among, place => ({ place, fit: fit(words, sheets, place) ?? -1 }))
    const most = Math.max(0, ...fits.map(({ fit }) => fit))
    // Equal fits stay together, as both sheets do for "RL-2104". The margin is for sums of
    // fractions that were added in different orders.
    return new Set(fits.filter(({ fit }) => fit > 0 && fit >= most - 0.001).map(({ place }) => place))
  }

  /** "BA3 Blatt 04" */
  const onSheet = (text: string): ReadonlySet<Place> => {
    const { rest, sheets } = withoutSheet(text)
    return best(
      wordsIn(rest).filter(({ key }) => !OF_ANY.test(key)),
      sheets,
    )
  }

  function named(text: string, sheetBeside = ''): NamedPlaces {
    // Used only for names that tell no sheet of their own.
    const beside = /\d+/.exec(sheetKey(sheetBeside))?.[0] ?? ''
    const all: ReadonlySet<Place>[] = []
    let isOther = false
    let hasSheets = false
    let before: Word[] = []
    const keys = keysOf(wordsIn(text))
    // The name of a whole drawing wins over that of a spool, and letters run together, as in "CIPS
    // 014", are tried last.
    const exact = whole.get(keys) ?? ofSpool.get(keys) ?? joined.get(inOnePiece(keys))
    if (exact) return { places: exact, isOther, hasSheets }
    for (const { rest, sheets } of namesIn(text.replace(NO_NAME, ' ').replace(OF_SEVERAL, '$1'))) {
      const onSheets = sheets.length > 0 ? sheets : beside ? [keyOf(beside)] : []
      hasSheets ||= sheets.length > 1
      const own = wordsIn(rest).filter(({ key }) => !OF_ANY.test(key))
      if (!own.length) continue
      // "HW-150-K11-004 and -005"
      const isEnd = before.length > 0 && !own.some(word => isLineNumber(word) && !/^0\d\d$/.test(word.raw))
      // The end replaces as many words as it has: after "RL-2104-01", the "02" makes RL 2104 02.
      const words = isEnd ? [...before.slice(0, -own.length), ...own] : own
      // The 01 of "6204-01 sht 1" is no spool 01 of 6204-02.
      const inFull = [...(own.length > 1 ? (whole.get(keysOf(wordsIn(rest))) ?? []) : [])].filter(
        ({ sheet }) => !onSheets.length || !sheet || onSheets.includes(sheet),
      )
      // A name written in full is not ranked, as long as its places agree with the sheets told
      // beside it.
      const found = inFull.length > 0 ? new Set(inFull) : best(words, onSheets)
      if (found.size > 0) all.push(found)
      isOther ||= !found.size && own.some(isLineNumber)
      // An end leaves the full name in place, so a further "-006" is completed from the same one.
      if (!isEnd) before = own
    }
    // Of "NB318, 721-05" the second tells which of the first.
    const narrow = all.filter(one => !all.some(other => other.size < one.size && other.isSubsetOf(one)))
    const places = new Set(narrow.flatMap(one => [...one]))
    // "VAP-021/B"
    const letter = / ?[/ -](\p{Lu})$/u.exec(text)?.[1]
    // A letter that is the sheet of none of the places found is ignored.
    const lettered = letter ? [...places].filter(({ sheet }) => sheet === letter) : []
    return {
      places: lettered.length > 0 ? new Set(lettered) : places,
      isOther: isOther && !places.size,
      hasSheets: hasSheets || all.length > 1,
    }
  }

  const shapes = new Set(Array.from(all, ({ drawing }) => shapeOf(drawing)).filter(shape => /\d{2}/.test(shape)))
  // Built like the log's own numbers, yet naming none of its places. With K4-PV-1104 in the log,
  // K4-PV-1199 has the known shape K0-PV-0000.
  const isForeign = (name: string) => shapes.has(shapeOf(name)) && !named(name).places.size

  /** "Drawing: ISO-102" where the log has an ISO-101 alone */
  const foreignIn = (text: string): Mention[] =>
    Array.from(text.matchAll(LABELLED)).flatMap(({ index, 0: whole, 1: name = '' }) =>
      isForeign(name)
        ? {
            text: name,
            isPart: false,
            start: index + whole.length - name.length,
            end: index + whole.length,
            places: new Set<Place>(),
            isOther: true,
            hasSheets: false,
          }
        : [],
    )

  /** The words in a row that one place has, among them its number. */
  function mentions(text: string): Mention[] {
    const found = foreignIn(text)
    const words = wordsIn(text)
    // Names in the log's style but not in it are returned even where no word of the text is known.
    // They come before the others, whatever their order in the text.
    if (!words.some(({ key }) => byWord.has(key))) return found
    for (let at = 0; at < words.length; at++) {
      if (!byWord.has(words[at]!.key) && !OF_ANY.test(words[at]!.key)) continue
      const before = text.slice(Math.max(0, words[at]!.start - 60), words[at]!.start)
      if (STANDARD.test(before)) continue
      const isLabelled = LABEL.test(before) || LABEL.test(wordsInEnglish(before))
      let end = at
      let places: ReadonlySet<Place> = new Set()
      // The row grows word by word, and the longest one that still names a place wins. A longer
      // row that fits nothing keeps the earlier result.
      for (let next = at + 1; next <= Math.min(words.length, at + 12); next++) {
        if (next > at + 1 && APART.test(text.slice(words[next - 2]!.end, words[next - 1]!.start))) break
        // "50-CD-21051 (2" sch 80)"
        if (next > at + 1 && words[next - 1]!.isSize) continue
        const own = words.slice(at, next)
        // A single word, or numbers alone, may be anything, so they are looked up as a whole name
        // only behind a label.
        const exact =
          isLabelled || (own.length > 1 && own.some(({ raw }) => /\p{L}/u.test(raw)))
            ? whole.get(keysOf(own))
            : undefined
        if (exact) [end, places] = [next, exact]
        if (!own.some(isLineNumber) && !isLabelled && own.length < 2) continue
        const telling = own.filter(({ key, isSize }) => !OF_ANY.test(key) && !isSize)
        const fits = own.some(isLineNumber)
          ? best(
              own.filter(({ key }) => !OF_ANY.test(key)),
              [],
            )
          : onSheet(text.slice(own[0]!.start, own.at(-1)!.end))
        const isKnown = telling.every(({ key }) => [...fits].some(place => place.keys.has(key)))
        const hasLine = telling.some(isLineNumber)
        // At least two known words are needed: letters with a line number, three words, or numbers
        // that stand side by side in a name of the log. "PO 2104" fails, as 2104 remains alone.
        const isName =
          telling.length > 1 &&
          isKnown &&
          (telling.some(({ raw }) => /\p{L}/u.test(raw))
            ? hasLine || telling.length > 2
            : hasLine && areTogether(telling, fits))
        const isEnd = own.length > 1 && hasLine && areTogether(own, fits)
        const isNamed =
          fits.size > 0 &&
          (isName ||
            isEnd ||
            (isLabelled && telling.length > 0 && !IS_SHEET.test(own.at(-1)!.raw) && (hasLine || telling.length > 1)))
        if (isNamed) [end, places] = [next, fits]
      }
      if (!places.size) continue
      const start = words[at]!.start
      const rest = text.slice(words[end - 1]!.end)
      const numbered = SHEET_OF_WELD.exec(rest)
      // The 1 of "GT-4401/1 – V5" is taken along only if one of the places found has a sheet 1;
      // otherwise it stays outside the name.
      const behind =
        [SHEET_BEHIND, SHEET_BESIDE].map(told => told.exec(rest)?.[0]).find(Boolean) ??
        (numbered && places.values().some(({ sheet }) => sheet === (numbered[1] ?? numbered[2])) ? numbered[0] : '')
      const endsWithSheet = ENDS_WITH_SHEET.test(text.slice(start, words[end - 1]!.end + behind.length))
      const more = endsWithSheet ? MORE_SHEETS : MORE
      const own = words[end - 1]!.end + behind.length
      // Whichever list reaches further sets the end; with neither, the name stops at its own end.
      const stop = Math.max(
        own + (more.exec(text.slice(own))?.[0].length ?? 0),
        start + (ALIKE.exec(text.slice(start))?.[0].length ?? 0),
      )
      const name = text.slice(start, stop)
      // The places found while searching only set the extent. The whole piece, now with its sheets
      // and lists, is read anew by named, and that answer counts.
      found.push({ text: name, isPart: /\d-$/.test(text.slice(0, start)), start, end: stop, ...named(name) })
      // Words within the piece start no further mention.
      while (at + 1 < words.length && words[at + 1]!.start < stop) at++
    }
    return found
  }

  /** "ISO-007 drain" */
  function namedOrMentioned(text: string, sheet?: string): NamedPlaces {
    const found = named(text, sheet)
    // "GL-27-0143-01 Indications: None" names one of two sheets.
    if (found.places.size > 0 && !/ \p{L}{4,}: /u.test(text)) return found
    // Only a mention shorter than the text can tell more than the text as a whole. It is used
    // where the whole named nothing, or where it leaves fewer places.
    const inside = mentions(text).filter(({ places, text: name }) => places.size > 0 && name.length < text.length)
    const places = new Set(inside.flatMap(({ places }) => [...places]))
    return places.size > 0 && (!found.places.size || places.size < found.places.size)
      ? { ...found, isOther: false, places }
      : found
  }

  return { all, of: weld => byKey.get(placeKey(weld))!, named: namedOrMentioned, mentions }
}

/** Its letters together, and its numbers as they stand */
const inOnePiece = (keys: string): string => keys.replace(/(?<=\p{L}) (?=\p{L})/gu, '')

const keysOf = (words: readonly Word[]): string => words.map(({ key }) => key).join(' ')

/** "20417-03" of KS-20417-03, but no day and no length */
const areTogether = (words: readonly Word[], places: ReadonlySet<Place>): boolean => {
  // The hyphens around both sides keep 2041 from being found within 20417. The spelling as written
  // is compared, so "20417-3" is not "20417-03".
  const said = words.map(({ raw }) => raw).join('-')
  return places.values().some(place => `-${place.words.map(({ raw }) => raw).join('-')}-`.includes(`-${said}-`))
}

/**
 * The words for "and" part names only where a digit follows somewhere behind them; the signs do so
 * anywhere.
 */
const SEVERAL = / ?[,;&+] ?| (?:and|und|et|y|e|en|og|och|i|și|si|ve|ja|и|та) (?=.*\d)/i
/**
 * A letter, comma or colon between two words ends a row, and so do two blanks, the gap between
 * columns.
 */
const APART = /[^\s.\-_/"”″'()]|\s{2}/
/**
 * LABELLED below cuts the closing $ off this source and reads its own first group as the name. The
 * pattern therefore has to end with $ and must have no capturing group.
 */
const LABEL =
  /\b(?:drawings?|dwg|isometri[ce]|iso|line|plan|map|piece mark|spool)\b\.?(?: ?(?:nos?\b\.?|numbers?\b|#))?(?: \([^()]{2,20}\))?(?: ?[:#] *| {1,9})$/i
/** "AWWA C206" */
const STANDARD = /\b(?:AWWA|ASTM|ASME|API|AWS|BS|DIN|CSA|NACE|NORSOK|EN|JIS|GB)[ -]$/
/**
 * A labelled row that ends with such a word is not yet a name, since its number is still to come.
 */
const IS_SHEET = new RegExp(`^(?:${SHEET})$`, 'u')
const LABELLED = new RegExp(`${LABEL.source.slice(0, -1)}(\\S*\\d\\S*)(?=$| )`, 'gi')
/**
 * "P-204/1" and "P 317-2" both become P-000-0: digits count by their number, separators not by
 * their kind.
 */
const shapeOf = (drawing: string): string =>
  drawing
    .toUpperCase()
    .replace(/\d/g, '0')
    .replace(/[^A-Z\d]+/g, '-')
/** "Drawing P-204   Sheet 2", but "Sheet 2 of 2" there counts the pages. */
const SHEET_BESIDE = new RegExp(
  String.raw`^ {2,9}(?:(?:drawing|dwg|iso\w*) )?(?:${SHEET})(?:\.? ?no\b)?[ .:#-]{0,4}0*\d{1,2}(?=$| {2})`,
  'iu',
)
const ENDS_WITH_SHEET = new RegExp(String.raw`(?<!\p{L})(?!${SERVICE})(?:${SHEET})[ .:#-]{0,3}\d{1,3}$`, 'iu')
/** "Sht 001 & 002" */
const MORE_SHEETS = new RegExp(
  String.raw`^ ?(?:[+&,]|and|und|et|y|e|a|og|och|i|en) ?(?:(?:${SHEET})[ .]?)?0*\d{1,2}(?![\p{L}\d"”″/-])`,
  'iu',
)
/** "FJV-3-K12, K13", "K4-PV-1104, 1105, 1107" */
const ALIKE =
  /^(?:\p{L}+\.? )?\S*-(?:(\p{L}{1,2})\d{2}(?:, ?\1\d{2})+|\d{3}(?:(?:, ?| & | and )\d{3})+|\d{4}(?:(?:, ?| & | and )\d{4})+)(?![\p{L}\d-])/u
/** "MS-1002 Spool B + Spool A", "HW-150-004 & -005" */
const MORE = new RegExp(
  String.raw`^(?: ?[+&,]| and) ?(?:(?:spool|${SHEET})(?:[ .]\p{L}|[ .]?\d{1,3})|-\d{2,3})(?![\p{L}\d])`,
  'iu',
)
/** "P-2204-01 / S08", "GT-4401/1 – V5" */
const SHEET_OF_WELD = /^(?:[-_]0*(\d{1,2})(?= ?\/ ?\p{L}{1,3}-?\d)|\/0*(\d{1,2})(?= [–-] \p{L}{1,3}-?\d))/u
/**
 * At most one blank may open it; a wider gap is left to SHEET_BESIDE. So close to the name, "of 2"
 * counts the sheets of the drawing and is taken along.
 */
const SHEET_BEHIND = new RegExp(
  String.raw`^(?! {2})[ ,/(–-]{1,4}(?:(?:iso\w*|dwg|drawing) )?(?:${SHEET})(?:\.? ?no\b)?[ .:#-]{0,3}\d{1,3}(?:(?: ?\/ ?| of )\d{1,2})?\)?`,
  'iu',
)
