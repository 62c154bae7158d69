// Finds the weld that a nonconformance report is about, and the drawing and spool that it stands on.
import { fold } from '../cell-kinds.ts'
import { type KnownWeld, weldFinder } from '../nde/known-welds.ts'

interface NcrWeld {
  /** As the weld log writes it when the weld is known. */
  weldNo: string
  weldId?: string
  /** Drawing and spool, or the place as the form words it. */
  location: string
}

/** "Weld W-12", "weld no. 7"; a length, a percentage or a date after the word is no weld number. */
const WELD =
  /\b(?:weld|joint)s?\s*(?:no\.?\s*|#\s*)?([a-z]{0,4}-?\d{1,5}[a-z]?(?:-\d{1,4}){0,2})(?![\w"%]|[/.]\d|\s(?:%|mm\b|in\.))/i
const DRAWING = /(?<![a-z])[a-z]{2,6}-(?:ISO|DWG|P|L)-?\d{2,6}(?:-\d+)?/i

interface Places {
  weld: string
  drawing: string
  spool: string
  place: string
}

export function weldOf(written: Places, description: string, knownWelds: readonly KnownWeld[]): NcrWeld {
  const text = `${written.place} ${fold(description)}`
  const weldNo = weldNumber(written.weld) || (WELD.exec(text)?.[1] ?? '').toUpperCase()
  const drawing = firstCode(written.drawing) || (DRAWING.exec(text)?.[0] ?? '').toUpperCase()
  const known = weldFinder(knownWelds)(weldNo, withoutRevision(drawing))
  const drawingAndSpool = [drawing || known?.drawing, firstCode(written.spool)].filter(Boolean).join(' / ')
  return {
    weldNo: known?.weldNo ?? weldNo,
    ...(known && { weldId: known.id }),
    location: drawingAndSpool || written.place.replace(new RegExp(`${WELD.source}[,\\s]*`, 'gi'), '').trim(),
  }
}

/** The first weld that the field names, "W 12" written as W12. A text without a digit (N/A, TBA) names none. */
const weldNumber = (value = ''): string =>
  (/^(?:[a-z]{1,4}\s)?[^\s,;]*\d[^\s,;]*/i.exec(value)?.[0] ?? '').replace(/\s/, '').toUpperCase()

const firstCode = (value = ''): string => {
  const code = fold(value.split(/\s{2}|[\t,;]/, 1)[0])
  return /^(?:n\W?a\W?|none|-+)$/i.test(code) ? '' : code
}

const withoutRevision = (drawing: string): string => drawing.replace(/\s(?:rev|sht|sheet)\b.*/i, '')
