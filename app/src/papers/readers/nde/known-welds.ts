// Finds the project's weld that a report means, however the report writes its number and drawing.
// When several welds fit and nothing tells them apart, none is found: a person decides, not the reader.
import { normWeld, sheetKey, stationAndNumber, weldKey, weldNumber } from '../../../trade/weld-key.ts'

export interface KnownWeld {
  id: string
  weldNo?: string
  drawing?: string
  sheet?: string
}

/** W-12-R1, also written W-12R1, W-12 (R1) or W-12R, is a repair of W-12; W-12RW was welded anew. */
const REPAIR = /(?<=\d[A-Z]?)[-. /(]*R(?:W|EP)?[-. ]?\d?\)?$/i

/** W-12 for W-12-R1. */
export const withoutRepair = (token = ''): string => token.trim().replace(REPAIR, '')

/** Whether the number names a repair; a log may list one as a weld of its own, and "12R" may be a number like any other. */
export const isRepair = (token: string, weld?: KnownWeld): boolean =>
  REPAIR.test(token.trim()) &&
  (weld ? weldKey(weld.weldNo) !== weldKey(token) || /R\d$/i.test(token) : /\d\)?$/.test(token))

/** "KP 12+350 J-1" and "12+350/J-1" are at one station of a pipeline, where another section may have a J-1, too. */
const stationOf = (weldNo = ''): string => stationAndNumber(weldNo)[0].replace(/\D/g, '')

const MOST_WORDS = 10

export type WeldFinder = (token: string, drawing?: string) => KnownWeld | undefined

/** A matcher of weld number and drawing to a project weld. Where no weld has a number's own key, 4020 finds W-4020, and W-4 finds 4. */
export function weldFinder(known: readonly KnownWeld[]): WeldFinder {
  const entries = known.map(weld => {
    const place = { drawing: drawingKey(weld.drawing), sheet: sheetKey(weld.sheet), station: stationOf(weld.weldNo) }
    return { weld, key: weldKey(weld.weldNo), ...place }
  })
  const byKey = Map.groupBy(entries, ({ key }) => key)
  const byNumber = Map.groupBy(entries, ({ key }) => /^[A-Z]*(\d+[A-Z]?)$/.exec(key)?.[1] ?? '')
  const drawings = new Set(entries.map(({ drawing }) => drawing).filter(Boolean))

  const sheets = new Set(entries.map(({ drawing, sheet }) => `${drawing}-${sheet}`))

  /** "1001-P-204 Sht 2" is "1001-P-204-2" or "1001-P-204-SH2" in other logs, and the other way round. */
  function placeOf(onDrawing = ''): [drawing: string, sheet?: string] {
    const whole = drawingKey(onDrawing)
    if (drawings.has(whole)) return [whole]
    const [drawing, sheet = ''] = withoutSheet(onDrawing)
    const isSheet = (name: string) =>
      name.startsWith(`${drawing}-`) && sheetKey(name.slice(drawing.length + 1)) === sheet
    const named = sheet && !drawings.has(drawing) && drawings.values().find(isSheet)
    if (named) return [named]
    // Behind a low line often stands the revision.
    const [, base = '', last = ''] = /^(.+)-0*(\d{1,3})\s*$/.exec(onDrawing) ?? []
    return sheets.has(`${drawingKey(base)}-${last}`) ? [drawingKey(base), last] : [drawing, sheet]
  }

  const find: WeldFinder = (token, onDrawing) => {
    const key = weldKey(withoutRepair(token))
    if (!key) return undefined
    // A log may list the repair as a weld of its own.
    const numbered =
      byKey.get(weldKey(token)) ??
      byKey.get(key) ??
      (/^\d+[A-Z]?$/.test(key) ? byNumber.get(key) : byKey.get(weldNumber(key))) ??
      []
    const [wanted, onSheet] = placeOf(onDrawing)
    const isThere = (drawing: string) => drawing === wanted || (!drawings.has(wanted) && isSheetOf(drawing, wanted))
    const exact = numbered.filter(({ drawing }) => isThere(drawing))
    // The project knows the report's drawing, so a weld that the log has on another drawing is another weld.
    const others = drawings.has(wanted) ? numbered.filter(({ drawing }) => !drawing) : numbered
    const possible = (exact.length > 0 ? exact : others).filter(({ sheet }) => !onSheet || !sheet || sheet === onSheet)
    const there = possible.filter(({ station }) => station === stationOf(token))
    const [first, ...more] = there.length > 0 ? there : possible
    const isOnly = more.every(
      ({ drawing, sheet, station }) => drawing === first?.drawing && sheet === first.sheet && station === first.station,
    )
    return isOnly ? first?.weld : undefined
  }

  /** "5008-01-W06" is W06 on TV-5008-01: the number carries its drawing, or the drawing's end. */
  const findWithDrawing: WeldFinder = (token, onDrawing) => {
    const words = token.toUpperCase().match(WORD) ?? []
    const found = new Set<KnownWeld>()
    if (words.length > MOST_WORDS) return undefined
    for (let at = words.length - 1; at > 0; at--) {
      const end = words.slice(0, at).join('-')
      const named = drawings.values().filter(drawing => drawing === end || drawing.endsWith(`-${end}`))
      const onNamed = Array.from(named, drawing => {
        const weld = find(words.slice(at).join('-'), drawing)
        return drawingKey(weld?.drawing) === drawing ? weld : undefined
      }).filter(weld => weld !== undefined)
      const wanted = onNamed.filter(weld => drawingKey(weld.drawing) === drawingKey(onDrawing))
      for (const weld of wanted.length ? wanted : onNamed) found.add(weld)
      if (found.size) break
    }
    return found.size === 1 ? [...found][0] : undefined
  }
  return (token, drawing) => find(token, drawing) ?? findWithDrawing(token, drawing)
}

/** The letters that the project's weld numbers begin with; empty text for plain numbers. */
export const weldPrefixes = (known: readonly KnownWeld[]): Set<string> =>
  new Set(known.filter(weld => weld.weldNo).map(weld => weldPrefix(weld.weldNo)))

export const weldPrefix = (token: unknown): string => normWeld(token).replace(/[-–·#]?\d.*$/, '')

/** Finds the longest of the project's drawing numbers that stands in a text as a whole, and what is left without it. */
export type DrawingFinder = (text: string) => { drawing: string; rest: string }

/**
 * "P-1203-A1" in the heading is what the numbers of its sheets, P-1203-A1-SH1 and -SH2, have in common: a column or the
 * weld itself tells which is meant.
 */
export function drawingFinder(known: readonly KnownWeld[]): DrawingFinder {
  const drawings = drawingNames(known)
  const firstWords = new Set(Array.from(drawings.keys(), drawing => drawing.split('-', 1)[0]!))
  const mostWords = drawings.keys().reduce((most, drawing) => Math.max(most, drawing.split('-').length), 0)

  const all = new Set(known.map(weld => drawingKey(weld.drawing)).filter(Boolean))

  return text => {
    // A short number counts only behind its label: "Drawing No.: 101".
    const labelled = LABELLED.exec(text)
    if (labelled && all.has(drawingKey(labelled[1]))) {
      const rest = text.slice(0, labelled.index) + text.slice(labelled.index + labelled[0].length)
      return { drawing: drawingKey(labelled[1]), rest }
    }
    const words = Array.from(text.matchAll(WORD))
    let longest = { drawing: '', rest: text }
    let length = 0
    words.forEach((first, at) => {
      if (!firstWords.has(first[0].toUpperCase())) return
      let name = ''
      for (const word of words.slice(at, at + mostWords)) {
        name += (name && '-') + word[0].toUpperCase()
        const drawing = drawings.get(name)
        if (name.length <= length || !drawing) continue
        length = name.length
        const below = text.slice(word.index + word[0].length)
        const [others = '', other = ''] = MORE_SHEETS.exec(below) ?? []
        const common = stemOf(drawing)
        const isOneOfSeveral = common && drawings.has(`${common}-${other.toUpperCase()}`)
        longest = {
          drawing: isOneOfSeveral ? common : drawing,
          rest: `${text.slice(0, first.index)} ${isOneOfSeveral ? below.slice(others.length) : below}`,
        }
      }
    })
    return longest
  }
}

const LABELLED = /\b(?:drawing|dwg|isometric|iso)\.?(?: ?(?:no\b\.?|number\b|#))?(?: ?: ?| {2,}|(?<=[.#]) )([\w./-]+)/i

/** The project's drawings by their numbers, and by the ends of these that no other has: ISO-009 of OFS-FH-ISO-009. */
function drawingNames(known: readonly KnownWeld[]): Map<string, string> {
  const drawings = new Set(known.map(weld => drawingKey(weld.drawing)).filter(isTelling))
  const names = new Map<string, string>()
  // Weld BV-2 may be on drawing CH-30-BV-2.
  const welds = new Set(known.map(({ weldNo }) => weldKey(weldNo)))
  for (const drawing of drawings) {
    const words = drawing.split('-')
    for (let at = 1; at < words.length - 1; at++) {
      const end = words.slice(at).join('-')
      if (/\d/.test(end) && isTelling(end) && !welds.has(weldKey(end))) names.set(end, names.has(end) ? '' : drawing)
    }
  }
  const stems = Map.groupBy(drawings, stemOf)
  for (const [stem, sheets] of stems) if (stem && sheets.length > 1 && !welds.has(weldKey(stem))) names.set(stem, stem)
  for (const drawing of drawings) names.set(drawing, drawing)
  return names
}

/** "SH1 & SH2", "F1, F2", behind the first of them. */
const MORE_SHEETS = /^(?:\s*(?:[,;&+]|and\b|to\b|thru\b)\s*([a-z]{0,5}\d{1,2})(?![\w./-]))+/i

/** What the numbers of a drawing's sheets have in common; empty where the last word is no sheet. */
const stemOf = (drawing: string): string => /^(.*\d{2}.*)-[A-Z]{0,5}\d{1,2}$/.exec(drawing)?.[1] ?? ''

/** Of drawings by their keys. */
export const isSheetOf = (drawing: string, stem: string): boolean => stem !== '' && stemOf(drawing) === stem

const WORD = /[\p{L}\d]+/gu

/** "LOM ISO 101", "lom-iso-101" and "LOM_ISO_101" are one drawing. */
export const drawingKey = (drawing: unknown): string =>
  (String(drawing ?? '').match(WORD) ?? []).join('-').toUpperCase()

/** "ISO-101 SHT 2 of 3" is sheet 2 of ISO-101. */
export function withoutSheet(onDrawing = ''): [drawing: string, sheet?: string] {
  const [, drawing, sheet] = /^(.*?)[\s,;/_-]*\b((?:sheet|sht|sh)\b\W*\w+(?:\s*of\s*\d+)?)\W*$/i.exec(onDrawing) ?? []
  return drawing ? [drawingKey(drawing), sheetKey(sheet)] : [drawingKey(onDrawing)]
}

/** A drawing named "2" or "101" would be found in every line, and "08-02" in dates and welds. */
const isTelling = (drawing: string) => drawing.length > 2 && !/^\d+$/.test(drawing) && /\p{L}|\d{3}/u.test(drawing)
