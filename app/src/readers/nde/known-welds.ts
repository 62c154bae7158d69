// Finds the project's weld that a report means, however the report writes its number and drawing.
// When several welds fit and nothing tells them apart, none is found: a person decides, not the reader.
import type { WeldRecord } from '../../welding/common/records.ts'
import { normWeld, weldKey } from '../weld-key.ts'

export type KnownWeld = Pick<WeldRecord, 'id' | 'weldNo' | 'drawing'>

/** W-12-R1, also written W-12R1, is the first repair of W-12. */
const REPAIR = /(?<=\d[A-Z]?)[- ]?R\d$/i

export const isRepair = (token: string): boolean => REPAIR.test(token.trim())

/** A matcher of weld number and drawing to a project weld. Where no weld has a number's own key, 4020 finds W-4020. */
export function weldFinder(known: readonly KnownWeld[]): (token: string, drawing?: string) => KnownWeld | undefined {
  const entries = known.map(weld => ({ weld, key: weldKey(weld.weldNo), drawing: drawingKey(weld.drawing) }))
  const byKey = Map.groupBy(entries, ({ key }) => key)
  const byNumber = Map.groupBy(entries, ({ key }) => /^[A-Z]*(\d+[A-Z]?)$/.exec(key)?.[1] ?? '')
  const drawings = new Set(entries.map(({ drawing }) => drawing).filter(Boolean))

  return (token, onDrawing) => {
    const key = weldKey(token.trim().replace(REPAIR, ''))
    if (!key) return undefined
    // A log may list the repair as a weld of its own.
    const numbered =
      byKey.get(weldKey(token)) ?? byKey.get(key) ?? (/^\d+[A-Z]?$/.test(key) ? byNumber.get(key) : undefined) ?? []
    const wanted = drawingKey(onDrawing)
    const exact = numbered.find(({ drawing }) => drawing === wanted)
    if (exact) return exact.weld
    // The project knows the report's drawing, so a weld that the log has on another drawing is another weld.
    const [first, ...others] = drawings.has(wanted) ? numbered.filter(({ drawing }) => !drawing) : numbered
    return others.every(({ drawing }) => drawing === first?.drawing) ? first?.weld : undefined
  }
}

/** The letters that the project's weld numbers begin with; empty text for plain numbers. */
export const weldPrefixes = (known: readonly KnownWeld[]): Set<string> =>
  new Set(known.filter(weld => weld.weldNo).map(weld => weldPrefix(weld.weldNo)))

export const weldPrefix = (token: unknown): string => normWeld(token).replace(/[-–·#]?\d.*$/, '')

/** Finds the longest of the project's drawing numbers that stands in a text as a whole, and what is left without it. */
export type DrawingFinder = (text: string) => { drawing: string; rest: string }

export function drawingFinder(known: readonly KnownWeld[]): DrawingFinder {
  const drawings = new Set(known.map(weld => drawingKey(weld.drawing)).filter(isTelling))
  const firstWords = new Set(Array.from(drawings, drawing => drawing.split('-', 1)[0]!))
  const mostWords = drawings.values().reduce((most, drawing) => Math.max(most, drawing.split('-').length), 0)

  return text => {
    const words = Array.from(text.matchAll(WORD))
    let longest = { drawing: '', rest: text }
    words.forEach((first, at) => {
      if (!firstWords.has(first[0].toUpperCase())) return
      let drawing = ''
      for (const word of words.slice(at, at + mostWords)) {
        drawing += (drawing && '-') + word[0].toUpperCase()
        if (drawing.length <= longest.drawing.length || !drawings.has(drawing)) continue
        const rest = `${text.slice(0, first.index)} ${text.slice(word.index + word[0].length)}`
        longest = { drawing, rest }
      }
    })
    return longest
  }
}

const WORD = /[\p{L}\d]+/gu

/** "LOM ISO 101", "lom-iso-101" and "LOM_ISO_101" are one drawing. */
const drawingKey = (drawing: unknown): string => (String(drawing ?? '').match(WORD) ?? []).join('-').toUpperCase()

/** A drawing named "2" or "101" would be found in every line. */
const isTelling = (drawing: string) => drawing.length > 2 && !/^\d+$/.test(drawing)
