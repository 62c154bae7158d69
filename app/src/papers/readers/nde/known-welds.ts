// Finds the project's weld that a report means, however the report writes its number and drawing.
// When several welds fit and nothing tells them apart, none is found: a person decides, not the reader.
import { normWeld, stationAndNumber, weldKey, weldNumber } from '../../../trade/weld-key.ts'
import {
  drawingKey,
  drawingOf,
  type KnownPlace,
  type Places,
  placeOf,
  SHEET_NUMBER,
  sheetOf,
  withoutSpool,
  withoutZeros,
  wordsOf,
} from './drawing-names.ts'
import { isSheet, placeReader } from './places.ts'

export interface KnownWeld extends KnownPlace {
  id: string
}

/** W-12-R1, also written W-12R1, W-12 (R1) or W-12R, is a repair of W-12; W-12RW was welded anew. */
const REPAIR = /(?<=\d[A-Z]?)[-. /(]*R(?:W|EP)?[-. ]?\d?\)?$|(?<=^[A-Z]) R\d$/i

/** W-12 for W-12-R1. */
export const withoutRepair = (token = ''): string => token.trim().replace(REPAIR, '')

/** Whether the number names a repair; a log may list one as a weld of its own, and "12R" may be a number like any other. */
export const isRepair = (token: string, weld?: KnownWeld): boolean =>
  REPAIR.test(token.trim()) &&
  (weld ? weldKey(weld.weldNo) !== weldKey(token) || /R\d$/i.test(token) : /\d\)?$/.test(token))

/** "KP 12+350 J-1" and "12+350/J-1" are at one station of a pipeline, where another section may have a J-1, too. */
const stationOf = (weldNo = ''): string => stationAndNumber(weldNo)[0].replace(/\D/g, '')

const MOST_WORDS = 10

/** In a short log each drawing may have other numbers by chance. */
const ENOUGH_TO_TELL = 30

/** What a report says of where a weld is. */
export interface Where {
  /** Texts that name its drawing: the nearest first. */
  drawings: readonly string[]
  sheet?: string | undefined
  spool?: string | undefined
}

export type WeldFinder = (token: string, where?: string | Where) => KnownWeld | undefined

/** A matcher of weld number and place to a project weld. Where no weld has a number's own key, 4020 finds W-4020, and W-4 finds 4. */
export function weldFinder(known: readonly KnownWeld[]): WeldFinder {
  const entries = known.map(weld => ({
    weld,
    key: weldKey(weld.weldNo),
    place: placeOf(weld),
    station: stationOf(weld.weldNo),
  }))
  type Entry = (typeof entries)[number]
  const byKey = Map.groupBy(entries, ({ key }) => key)
  const byKind = Map.groupBy(entries, ({ key }) => withKind(key))
  const byNumber = Map.groupBy(entries, ({ key }) => /^[A-Z]*(\d+[A-Z]?)$/.exec(withKind(key))?.[1] ?? '')
  const letters = weldPrefixes(known)
  const beginnings = commonBeginnings(known)
  const byShort = Map.groupBy(entries, ({ weld }) => shortNumber(weld, beginnings))
  const { placesIn, placesAmong, spoolAmong } = placeReader(known)
  const areNumbersUnique =
    entries.length >= ENOUGH_TO_TELL &&
    byKey.values().every(([first, ...more]) => more.every(({ place }) => place === first!.place))

  /** Of those with the number the ones that are there. What is further off may only tell them apart. */
  function there<Entry extends { weld: KnownWeld; place: string }>(
    numbered: readonly Entry[],
    { drawings, sheet = '', spool }: Where,
    isAnywhere = false,
  ): readonly Entry[] {
    let possible = numbered
    let isTold = false
    // "0601-001" may stand under "Sheet".
    const onSheet = /^[A-Z]$/i.test(sheet) ? drawings.slice(0, 1).map(drawing => `${drawing} ${sheet}`) : [sheet]
    const named = sheet && !isSheet(sheet) ? [...onSheet, ...drawings] : drawings
    for (const [at, drawing] of named.entries()) {
      const places = placesAmong(drawing, named.slice(at + 1), sheet) ?? placesIn(drawing, sheet)
      if (!places && !isTold && OTHER_DRAWING.test(drawing)) break
      if (!places) continue
      const own = on(places, possible)
      // The project knows the drawing, so a weld that the log has on another drawing is another weld.
      if (own.length > 0) possible = own
      else if (!isTold && !isAnywhere) possible = possible.filter(({ weld }) => !weld.drawing)
      isTold = true
    }
    const onSpool = spool && [placesIn(spool), spoolAmong(spool, drawings)].find(places => places?.size)
    for (const more of [!isTold && sheet && placesIn(`Sheet ${sheet}`), onSpool]) {
      const own = more ? on(more, possible) : []
      if (own.length > 0) possible = own
    }
    return possible
  }

  const find: WeldFinder = (token, where = '') => {
    const key = weldKey(withoutRepair(token))
    if (!key) return undefined
    // "X-112 R1" comes with the welds of the next drawing.
    const isAnywhere = areNumbersUnique && REPAIR.test(token.trim())
    const possible =
      numberedAlike(token, key)
        .values()
        .map(entries => there(entries, whereOf(where), isAnywhere))
        .find(({ length }) => length > 0) ?? []
    const atStation = possible.filter(({ station }) => station === stationOf(token))
    const [found, ...more] = atStation.length > 0 ? atStation : possible
    // 12 may be FW-12 and SW-12.
    const isSame = ({ key, place, station }: Entry) =>
      key === found?.key && place === found.place && station === found.station
    return more.every(isSame) ? found?.weld : undefined
  }

  /** The welds with a number, and those that are written in another way: the surest first. */
  function numberedAlike(token: string, key: string): readonly Entry[][] {
    const all = [
      // A log may list the repair as a weld of its own.
      byKey.get(weldKey(token)),
      byKey.get(key),
      ...(/^\d+[A-Z]?$/.test(key)
        ? [byNumber.get(key)]
        : [byKey.get(weldNumber(key)), byKey.get(key.replace(JOINT, ''))]),
      byKind.get(withKind(key)),
      // A "W" says nothing where the log has other letters.
      /^[WJ]\d+$/.test(key) && !letters.has(key[0]!) ? byNumber.get(key.slice(1)) : undefined,
      byShort.get(key),
      // "01-S" and "04-F" were made in the shop and on site, where the log has the numbers alone.
      letters.has('') && letters.size === 1 ? byKey.get(key.replace(/(?<=\d)[SF]$/, '')) : undefined,
    ]
    return all.filter(entries => entries !== undefined)
  }

  const drawings = new Set(known.map(({ drawing }) => drawingKey(drawing)).filter(Boolean))

  /** "5008-01-W06" is W06 on TV-5008-01: the number carries its drawing, or the drawing's end. */
  const findWithDrawing: WeldFinder = (token, where) => {
    const words = drawingKey(token).split('-')
    if (words.length > MOST_WORDS) return undefined
    const above = new Set(whereOf(where).drawings.flatMap(text => Array.from(placesIn(text) ?? [], drawingOf)))
    for (let at = words.length - 1; at > 0; at--) {
      const end = words.slice(0, at).join('-')
      // Below "HPS-0012 & HPS-0013" also "12 / 1".
      const isShortOf = new RegExp(`-0*${RegExp.escape(end)}$`)
      const ending = drawings
        .values()
        .filter(
          drawing => drawing === end || drawing.endsWith(`-${end}`) || (above.has(drawing) && isShortOf.test(drawing)),
        )
      // "2411-J15" is J15 on GZ-2411-F1, "5101-S2-3" is weld 3 of S2, but "P-2411-1" a sheet.
      const isShort = /\d{3}/.test(end) && (/^[A-Z]+\d/.test(words[at]!) || /^[A-Z]+\d+$/.test(words[at - 1]!))
      const others = isShort ? Array.from(placesIn(end) ?? [], drawingOf) : []
      const named = new Set([...ending, ...others])
      const onNamed = Array.from(named, drawing => {
        const weld = find(words.slice(at).join('-'), drawing)
        return drawingKey(weld?.drawing) === drawing ? weld : undefined
      }).filter(weld => weld !== undefined)
      const all = onNamed.map(weld => ({ weld, place: placeOf(weld) }))
      const wanted = there(all, whereOf(where))
      const [found, other] = wanted.length > 0 ? wanted : all
      if (found) return other ? undefined : found.weld
    }
    return undefined
  }
  const spools = new Map(known.map(({ spool = '' }) => [spoolKey(spool), spool]))

  /** "SP02-K1" is K1 on SP-02, and "GL-BW-13" is BW-13 on line GL. */
  const findWithPrefix: WeldFinder = (token, where) => {
    // "1-S01" is S01 on sheet 1.
    const [, onSheet = '', own = ''] = /^(\d{1,2})[-/]([A-Z]+-?\d.*)$/i.exec(token) ?? []
    if (onSheet) return find(own, { ...whereOf(where), sheet: withoutZeros(onSheet) })
    const [, prefix = '', number = ''] = /^([A-Z]{1,4}-?\d{0,3}[A-Z]?)(?:-| ?\/ ?)([A-Z]+-?\d.*)$/i.exec(token) ?? []
    if (!prefix) return undefined
    const spool = spools.get(spoolKey(prefix))
    // "LBA20-FW014" below "FW-10-LBA20-001"
    const isLine = whereOf(where).drawings.some(drawing =>
      drawingKey(drawing).split('-').includes(prefix.toUpperCase()),
    )
    // "SH2-W1"
    const sheet = spool ? undefined : SHEET_NUMBER.exec(prefix.toUpperCase())?.[1]
    if (/\d/.test(prefix) && !spool && !isLine && !sheet) return undefined
    return find(number, { ...whereOf(where), ...(spool && { spool }), ...(sheet && { sheet }) })
  }

  /** "MS 209" is W0209 on MS-0101. */
  const findOnLine: WeldFinder = (token, where) => {
    const [, line = '', number = ''] = /^([A-Z]{2,3})[- ]?(\d+)$/.exec(token.toUpperCase()) ?? []
    if (!line || letters.has(line)) return undefined
    const places = whereOf(where).drawings.flatMap(drawing => [...(placesIn(drawing) ?? [])])
    const isLine = places.length > 0 && places.every(place => drawingOf(place).split('-').includes(line))
    return isLine ? find(number, where) : undefined
  }
  const finders = [find, findWithDrawing, findWithPrefix, findOnLine]
  return (token, where) =>
    finders
      .values()
      .map(find => find(token, where))
      .find(Boolean)
}

/**
 * The key of "01" for WFI-002/01 on WFI-002, and of "W01" for GL-W01 and MS12/W01, which have the letters of their line;
 * empty for others.
 */
function shortNumber({ weldNo, drawing, sheet }: KnownWeld, beginnings: ReadonlyMap<string, string>): string {
  const [own, whole] = [drawingKey(drawing), drawingKey(weldNo)]
  if (own && whole.startsWith(`${own}-`)) return weldKey(whole.slice(own.length + 1))
  const beginning = beginnings.get(own)
  if (beginning) return weldKey(whole.slice(beginning.length))
  // "0113-01-W01" on BR-20-L-0113-01, "552/1" on ISO-0552
  const words = wordsOf(weldNo ?? '')
  const before = words.slice(0, -1).join('-')
  // "01-4" on sheet 1
  if (before !== '' && before === sheetOf({ drawing, sheet })) return weldKey(words.at(-1))
  if (/\d{3}/.test(before) && `-${wordsOf(drawing ?? '').join('-')}-`.includes(`-${before}-`))
    return weldKey(words.at(-1))
  return weldKey(/^[A-Z]+-([A-Z]+\d+[A-Z]?)$/.exec(whole)?.[1] ?? /\/([A-Z]+-?\d+[A-Z]?)$/i.exec(weldNo ?? '')?.[1])
}

/** By drawing: "N4-" where its welds are N4-01, N4-02 and so on, which a report on node N4 calls 01 and 02. */
function commonBeginnings(known: readonly KnownWeld[]): Map<string, string> {
  const onDrawing = Map.groupBy(known, ({ drawing }) => drawingKey(drawing))
  return new Map(
    Array.from(onDrawing, ([drawing, welds]) => {
      const begins = new Set(welds.map(({ weldNo }) => /^.*\d.*-(?=[^-]+$)/.exec(drawingKey(weldNo))?.[0] ?? ''))
      return [drawing, drawing && welds.length > 1 && begins.size === 1 ? [...begins][0]! : '']
    }),
  )
}

/** "SP-02" is SP2. */
const spoolKey = (spool: string): string => spool.toUpperCase().replace(/[^A-Z\d]|0+(?=\d)/g, '')

/** Those on the spools named, or else on their drawings. */
function on<Entry extends { place: string }>(places: Places, entries: readonly Entry[]): readonly Entry[] {
  const there = entries.filter(({ place }) => places.has(place))
  if (there.length > 0) return there
  const drawings = new Set(Array.from(places, withoutSpool))
  return entries.filter(({ place }) => drawings.has(withoutSpool(place)))
}

/** "FW-12", "F12" and "12F" were made on site, "SW-12", "S12" and "12S" in the shop. */
const withKind = (key: string): string =>
  key.replace(/^([FS])W(?=\d+$)/, '$1').replace(/^J?(\d+[A-Z]?)([FS])W?$/, '$2$1')

/** Joint 2 is J-2, where the log has no J-2 of its own. */
const JOINT = /^J(?=\d)/

const whereOf = (where: string | Where = ''): Where => (typeof where === 'string' ? { drawings: [where] } : where)

/** The number of a drawing that the log lacks, where a short cell may say anything. */
const OTHER_DRAWING = /^(?=\S*\d)[a-z\d][\w"'./-]{3,}/i

/** The letters that the project's weld numbers begin with; empty text for plain numbers. */
export const weldPrefixes = (known: readonly KnownWeld[]): Set<string> =>
  new Set(known.filter(weld => weld.weldNo).map(weld => weldPrefix(weld.weldNo)))

export const weldPrefix = (token: unknown): string => normWeld(token).replace(/[-–·#]?\d.*$/, '')
