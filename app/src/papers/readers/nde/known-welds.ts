// Finds the welds of the log that a report means. Its welds are matched together: of several sheets with a weld 3 the one
// is meant that has all others of the list, too. Where several welds fit and nothing tells them apart, none is found: a
// person decides, not the reader.
import { remember } from '../../../base/kernel/common/remember.ts'
import { normWeld, stationAndNumber } from '../../../trade/weld-key.ts'
import { type KnownPlace, type Place, type PlaceIndex, placeIndex } from './places.ts'

export interface KnownWeld extends KnownPlace {
  id: string
}

/** A weld as a report names it. */
export interface Named {
  token: string
  /** What tells its drawing, the nearest first: its cell, the heading over its rows, that of the page. */
  near: readonly string[]
  sheet?: string | undefined
  spool?: string | undefined
}

export interface Found {
  weld?: KnownWeld
  /** The report names another drawing, which the log lacks. */
  isElsewhere: boolean
}

/** W-12-R1, also written W-12R1, W-12 (R1), W-12R or "W12 (repair 1)", is a repair of W-12; W-12RW was welded anew. */
const REPAIR = /(?<=\d[A-Z]?|\d-[A-Z](?=[ (]))[-. /(]*(?:[RР](?:EP(?:AIR)?)?[-. ]?\d?|N[1-3](?=\)?$))\)?$/i
export const withoutRepair = (token = ''): string => token.trim().replace(REPAIR, '')
export const isRepair = (token: string): boolean => REPAIR.test(token.trim())

interface Parts {
  letters: string
  /** From the first digit on: "14-U" of T14-U. */
  number: string
}

const runsOf = (text: string): string[] =>
  (
    text
      .toUpperCase()
      .replace(/\b(?:WELD|WLD|JOINT|JNT|JT|SEAM)S?\b\.?(?: ?NO\b\.?)?/g, ' ')
      // "L.S. 1", "C/S-2"
      .replace(/(?<![\p{L}\d])(\p{L})[./] ?(?=\p{L}(?![\p{L}\d]))/gu, '$1')
      .match(/\p{L}+|\d+/gu) ?? []
  ).map(run => run.replace(/^0+(?=\d)/, ''))

const digitsOf = (runs: readonly string[]): string => runs.filter(run => /^\d/.test(run)).join('-')

/** "12F" and "13SW" have their letters behind the number. */
const turned = (runs: readonly string[]): readonly string[] =>
  runs.length === 2 && /^\d/.test(runs[0]!) && /^[FS]W?$/.test(runs[1]!) ? [runs[1]!, runs[0]!] : runs

function partsOf(written: readonly string[]): Parts {
  const runs = turned(written)
  const at = runs.findIndex(run => /\d/.test(run))
  return at === -1
    ? { letters: '', number: runs.join('-') }
    : { letters: runs.slice(0, at).join(''), number: runs.slice(at).join('-') }
}

/** Without the drawing in front: "HS-1203-5" on 16"-HS-1203-D2A. */
function withoutPlace(runs: readonly string[], { keys, spool, sheet }: Place): readonly string[] {
  const ofSpool = /\d+$/.exec(spool)?.[0].replace(/^0+(?=\d)/, '')
  const last = runs.findLastIndex(run => /\d/.test(run))
  const line = runs.findLastIndex((run, at) => at < last && /^\d{3,}$/.test(run) && keys.has(run))
  if (line !== -1) return runs.slice(line + 1)
  const isOfPlace = (run: string, at: number) =>
    [run, `${run}"`, `${run}${runs[at + 1]}`, `${runs[at - 1]}${run}`].some(key => keys.has(key)) ||
    (SHEET.test(run) && runs[at + 1] === sheet) ||
    (SHEET.test(runs[at - 1] ?? '') && run === sheet) ||
    // "S2/W4" on SP02
    (ofSpool !== undefined && ((run === 'S' && runs[at + 1] === ofSpool) || (runs[at - 1] === 'S' && run === ofSpool)))
  const own = runs.findIndex((run, at) => at >= last || !isOfPlace(run, at))
  // The letters before the number are its own.
  const start =
    own === last && last > 0 && /^\p{L}+$/u.test(runs[last - 1]!) && !keys.has(runs[last - 1]!) ? last - 1 : own
  return /\d/.test(runs.slice(0, start).join('')) ? runs.slice(start) : runs
}

const TRACER = /(?<=\d)-?T[12]$/i

const SHEET = /^(?:SH|SHT|SHEET|BL)$/

/** AL-2107-08 and AL-2107-09 */
const isNextSheet = (one: Place, other: Place): boolean =>
  one.words.length > 1 &&
  one.sheet === one.words.at(-1)!.key &&
  other.sheet === other.words.at(-1)!.key &&
  one.words.length === other.words.length &&
  one.words.slice(0, -1).every(({ key }, at) => key === other.words[at]!.key)

/** In the shop or on site */
const madeIn = (letters: string): string => /^([SF])[WJB]?$/.exec(letters)?.[1] ?? ''

export function weldMatcher(known: readonly KnownWeld[], index: PlaceIndex = placeIndex(known)) {
  const begins = beginsOf(known)
  const runsOfPlace = remember(runsOf)
  const entries = known.map(weld => {
    const place = index.of(weld)
    const runs = runsOf(weld.weldNo ?? '')
    const [, number] = stationAndNumber(weld.weldNo ?? '')
    const whole = partsOf(runs)
    const begun = begins.get(weld.drawing) ?? 0
    const short = begun
      ? { letters: whole.letters, number: partsOf(runs.slice(begun)).number }
      : partsOf(withoutPlace(runsOf(number), place))
    return { weld, place, whole, short }
  })
  type Entry = (typeof entries)[number]
  const byNumber = Map.groupBy(
    entries.flatMap(entry =>
      Array.from(new Set([entry.whole.number, entry.short.number]), number => ({ number, entry })),
    ),
    ({ number }) => number,
  )
  /** "14/1" of C14-J1 */
  const byDigits = Map.groupBy(entries, ({ weld }) => digitsOf(runsOf(weld.weldNo ?? '')))
  /** "27R" of a return pipe */
  const likeRepairs = new Set(
    known.flatMap(({ weldNo = '' }) => (isRepair(weldNo) && !/R\d$/i.test(weldNo) ? normWeld(weldNo) : [])),
  )
  const lettersOn = Map.groupBy(entries, ({ weld }) => weld.drawing)
  const letters = new Map(
    Array.from(lettersOn, ([drawing, all]) => [drawing, new Set(all.map(({ short }) => short.letters))]),
  )

  /** How surely a token is a weld's number; 0 where it is another one. */
  function likeness(token: Parts, { whole, short, weld }: Entry): number {
    return Math.max(
      ...[whole, short].map(own => {
        if (own.number !== token.number) return 0
        if (own.letters === token.letters) return 4
        if (!own.letters || !token.letters) return 3
        if (letters.get(weld.drawing)!.has(token.letters)) return 0
        const [place, other] = [madeIn(own.letters), madeIn(token.letters)]
        return place && other ? (place === other ? 3 : 0) : 2
      }),
    )
  }

  function options(token: string, places: ReadonlySet<Place>): Entry[] {
    const runs = runsOf(token)
    if (!runs.some(run => /\d/.test(run)) && runs.join('').length > 3) return []
    const rated = new Map<Entry, number>()
    const rate = (own: readonly string[], there: (entry: Entry) => boolean, parts = partsOf(own)) => {
      for (const { entry } of byNumber.get(parts.number) ?? [])
        if (places.has(entry.place) && there(entry))
          rated.set(entry, Math.max(rated.get(entry) ?? 0, likeness(parts, entry)))
    }
    rate(runs, () => true)
    // "9S" of J-09S
    if (!rated.size && turned(runs) !== runs) rate(runs, () => true, { letters: '', number: runs.join('-') })
    const [station, number] = stationAndNumber(token)
    if (station && !rated.size) rate(runsOf(number), () => true)
    if (!rated.size && runs.length === 2 && runs.every(run => /^\d/.test(run)))
      for (const entry of byDigits.get(digitsOf(runs)) ?? []) if (places.has(entry.place)) rated.set(entry, 1)
    // "1396/97" is the tie-in of 1396 to 1397.
    const [, from = '', to = ''] = /^(\d{4,})\/(\d{2})(?!\d)/.exec(token) ?? []
    if (from && !rated.size)
      rate(runsOf(`${from}/${from.slice(0, -2)}${to}${token.slice(from.length + 3)}`), () => true)
    // "7T1" was shot because a weld of the same welder was rejected.
    if (!rated.size && TRACER.test(token)) rate(runsOf(token.replace(TRACER, '')), () => true)
    if (runs.length > 1)
      for (const place of places.size < 60 ? places : []) {
        const own = withoutPlace(runs, place)
        if (own.length < runs.length) rate(own, entry => entry.place === place)
        // "102-1 / 3" on sheet 1
        if (own.length > 1 && own[0] === place.sheet && !rated.size) rate(own.slice(1), entry => entry.place === place)
      }
    const most = Math.max(1, ...rated.values())
    return Array.from(rated, ([entry, rating]) => (rating === most ? entry : undefined)).filter(
      entry => entry !== undefined,
    )
  }

  /** Some logs do not tell the drawings of all welds. */
  const untold = new Set(index.all.values().filter(({ drawing }) => !drawing))

  interface Near {
    places: ReadonlySet<Place>
    /** Also on other sheets and spools than those beside the weld */
    around: ReadonlySet<Place>
    isTold: boolean
    /** Its weld 1 may be on either of them. */
    hasSheets: boolean
    isElsewhere: boolean
  }

  function placesNear({ near, sheet, spool }: Named): Near {
    let places: ReadonlySet<Place> = index.all
    let isTold = false
    let hasSheets = false
    let first: ReadonlySet<Place> | undefined
    for (const text of near) {
      const named = index.named(text, sheet)
      if (named.isOther && !isTold)
        return { places: untold, around: untold, isTold: true, hasSheets, isElsewhere: true }
      const both = places.intersection(named.places)
      if (!both.size) continue
      places = both
      first ??= both
      isTold = true
      hasSheets = named.hasSheets
    }
    const around = places
    for (const [told, of] of [
      [sheet, ({ sheet }: Place) => sheet],
      [spool, ({ spool }: Place) => spool],
    ] as const) {
      // "1/3" is the first of three.
      const runs = told ? runsOf(told.replace(/^(\d+) ?(?:\/|of|von|van|de|di) ?\d+$/i, '$1')) : []
      const said =
        runs.findLast(run => /\d/.test(run)) ?? (/^\p{L}$/u.test(runs.at(-1) ?? '') ? runs.at(-1) : undefined)
      const ends = (place: Place) => runsOfPlace(of(place)).at(-1) === said
      // Spool 01 is AM-1140-02-01, and not AM-1140-01-02.
      const areEnded = said !== undefined && [...places].some(ends)
      const isThere = (place: Place) =>
        (areEnded ? ends(place) : runsOfPlace(of(place)).includes(said!)) ||
        (of(place) === '' && place.words.at(-1)?.key === said)
      // The heading may tell the spools of all drawings.
      const there = [places, first ?? places]
        .map(all => new Set(said ? [...all].filter(isThere) : []))
        .find(({ size }, at) => size > 0 || at > 0)!
      if (there.size > 0) places = there
      // "Alignment sheets AL-2107-08 / 09" over "08" and "09"
      else if (said && told === sheet) {
        const beside = [...index.all].filter(
          place =>
            isThere(place) && [...places].some(other => isNextSheet(place, other) || place.drawing === other.drawing),
        )
        if (beside.length > 0) places = new Set(beside)
      }
    }
    return { places, around, isTold, hasSheets, isElsewhere: false }
  }

  const sheetOf = ({ weld }: Entry) => `${weld.drawing}|${weld.sheet ?? ''}`

  /** Whether a weld there has this number with the same letters: in running text others may be of anything. */
  const isWritten = (token: string, near: readonly string[]): boolean => {
    const { places } = placesNear({ token, near })
    const parts = partsOf(runsOf(withoutRepair(token)))
    return options(withoutRepair(token), places).some(entry => likeness(parts, entry) === 4)
  }

  /** Whether any weld of the log, wherever it is, may be meant. */
  const isNumber = (token: string): boolean => options(withoutRepair(token), index.all).length > 0

  /** In the order of the names. */
  const match = (names: readonly Named[]): Found[] => {
    const found: Found[] = names.map(() => ({ isElsewhere: false }))
    const unsure = new Map<number, KnownWeld[]>()
    const groups = Map.groupBy(names.keys(), at =>
      JSON.stringify([names[at]!.near, names[at]!.sheet, names[at]!.spool]),
    )
    for (const group of groups.values()) {
      const { places, around, isTold, hasSheets, isElsewhere } = placesNear(names[group[0]!]!)
      const all = group.map(at => {
        const { token: written } = names[at]!
        const token = likeRepairs.has(normWeld(written)) ? written : withoutRepair(written)
        const others = around === places ? [untold] : [around, untold]
        return [places, ...others].map(there => options(token, there)).find(({ length }) => length > 0) ?? []
      })
      // The sheets that have every weld of the list
      const sheets = all
        .filter(one => one.length > 0)
        .map(one => new Set(one.map(sheetOf)))
        .reduce<Set<string> | undefined>((common, one) => common?.intersection(one) ?? one, undefined)
      const isOnOne =
        sheets?.size === 1 && !hasSheets && (isTold || new Set(group.map(at => names[at]!.token)).size > 2)
      group.forEach((at, place) => {
        const possible = all[place]!
        const there = isOnOne ? possible.filter(entry => sheets.has(sheetOf(entry))) : possible
        const [weld, ...others] = new Set(there.map(({ weld }) => weld))
        found[at] = weld && !others.length ? { weld, isElsewhere } : { isElsewhere }
        if (others.length > 0 && !isTold) unsure.set(at, [weld!, ...others])
      })
    }
    // A list of indications names welds that another table has with their drawings.
    const sure = new Set(found.flatMap(({ weld }) => weld ?? []))
    for (const [at, possible] of unsure) {
      const [weld, other] = possible.filter(one => sure.has(one))
      if (weld && !other) found[at] = { ...found[at]!, weld }
    }
    return withoutDoubles(found, names)
  }
  return Object.assign(match, { isWritten, isNumber })
}

/** How many runs all numbers of a drawing begin with: "FL12-0016" is 0016 in a column headed "Weld No. FL12-". */
function beginsOf(known: readonly KnownWeld[]): Map<string | undefined, number> {
  const drawings = Map.groupBy(known, ({ drawing }) => drawing)
  return new Map(
    Array.from(drawings, ([drawing, welds]) => {
      const all = welds.map(({ weldNo = '' }) => runsOf(weldNo))
      const end = all[0]!.findIndex((run, at) => all.some(runs => runs[at] !== run))
      const haveStations = welds.some(({ weldNo = '' }) => stationAndNumber(weldNo)[0])
      const isSure = !haveStations && all.length >= FEWEST_ALIKE && /^\p{L}+\d/u.test(all[0]!.slice(0, end).join(''))
      return [drawing, isSure && all.every(runs => /^\d/.test(runs[end] ?? '')) ? end : 0]
    }),
  )
}

const FEWEST_ALIKE = 5

/** "FW-301" and "SW-301" are two welds, though the log has one 301. */
function withoutDoubles(found: readonly Found[], names: readonly Named[]): Found[] {
  const lettersOf = (token = '') => partsOf(runsOf(withoutRepair(token))).letters
  const places = Map.groupBy(
    found.keys().filter(at => found[at]!.weld),
    at => found[at]!.weld!,
  )
  const unsure = new Set(
    places.entries().flatMap(([{ weldNo }, all]) => {
      const written = new Set(all.map(at => lettersOf(names[at]!.token)).filter(Boolean))
      return written.size > 1 ? all.filter(at => lettersOf(names[at]!.token) !== lettersOf(weldNo)) : []
    }),
  )
  return found.map((one, at) => (unsure.has(at) ? { isElsewhere: one.isElsewhere } : one))
}

/** What a report says of where a weld is. */
export interface Where {
  /** Texts that name its drawing: the nearest first. */
  drawings: readonly string[]
  sheet?: string | undefined
  spool?: string | undefined
}

export type WeldFinder = (token: string, where?: string | Where) => KnownWeld | undefined

/** Finds one weld by its number and place. */
export function weldFinder(known: readonly KnownWeld[]): WeldFinder {
  const index = placeIndex(known)
  const match = weldMatcher(known, index)
  return (token, where = '') => {
    const { drawings, ...part } = typeof where === 'string' ? { drawings: [where] } : where
    // "102-1 / 3"
    const own = index.mentions(token).map(mention => mention.text)
    return match([{ token, near: [...own, ...drawings.filter(Boolean)], ...part }])[0]!.weld
  }
}

/** The letters that the project's weld numbers begin with; empty text for plain numbers. */
export const weldPrefixes = (known: readonly KnownWeld[]): Set<string> =>
  new Set(known.flatMap(({ weldNo }) => (weldNo ? normWeld(weldNo).replace(/[-–·#]?\d.*$/, '') : [])))
