// Finds the weld that a nonconformance report is about, and the drawing and spool that it stands on.
import { fold } from '../cell-kinds.ts'
import { type KnownWeld, weldFinder } from '../nde/known-welds.ts'

interface NcrWeld {
  /** As the weld log writes it when the weld is known; "W-4, W-5" where there are several. */
  weldNo: string
  weldId?: string
  /** Drawing and spool, or the place as the form words it. */
  location: string
}

const NUMBER = String.raw`[a-z]{0,4}-?\d{1,5}[a-z]?(?:-[a-z]{0,3}\d{1,4}){0,2}`
/** "Weld W-12", "weld no. 7"; a length, a percentage or a date after the word is no weld number. */
const WELD =
  /\b(?:weld|joint)s?\s*(?:no\.?\s*|#\s*)?([a-z]{0,4}-?\d{1,5}[a-z]?(?:-[a-z]{0,3}\d{1,4}){0,2})(?![\w"%]|-\w|[/.]\d|\s(?:%|mm\b|in\.))/i
/** Behind the first of "welds 4, 5 and 6". */
const MORE_WELDS = new RegExp(String.raw`^(?:(?:,| &|,? and) ${NUMBER}(?![\w"%]|[/.]\d| (?:%|mm\b|in\.)))+`, 'i')
const DRAWING = /(?<![a-z])[a-z]{2,6}-(?:ISO|DWG|P|L)-?\d{2,6}(?:-\d+)?/i

interface Places {
  weld: string
  drawing: string
  spool: string
  place: string
}

export function weldOf(written: Places, description: string, knownWelds: readonly KnownWeld[]): NcrWeld {
  const text = fold(`${written.place} ${description}`)
  const [weldNo = '', ...others] = weldNumbers(written.weld) ?? weldsNamedIn(text)
  const drawing = firstCode(written.drawing) || (DRAWING.exec(text)?.[0] ?? '').toUpperCase()
  const find = weldFinder(knownWelds)
  const known = find(weldNo, withoutRevision(drawing))
  const more = others.map(other => find(other, withoutRevision(drawing || known?.drawing || ''))?.weldNo ?? other)
  const drawingAndSpool = [drawing || known?.drawing, firstCode(written.spool)].filter(Boolean).join(' / ')
  return {
    weldNo: [known?.weldNo ?? weldNo, ...more].join(', '),
    ...(known && { weldId: known.id }),
    location: drawingAndSpool || written.place.replace(new RegExp(`${WELD.source}[,\\s]*`, 'gi'), '').trim(),
  }
}

/** All of them: an open report holds up each weld that it is about. */
function weldNumbers(value: string): string[] | undefined {
  const [first = '', ...others] = fold(value).split(/ ?(?:[,;&]|\band\b) ?/i)
  const end = others.findIndex(other => !new RegExp(`^${NUMBER}$`, 'i').test(other))
  const numbers = [first, ...others.slice(0, end < 0 ? undefined : end)].map(weldNumber).filter(Boolean)
  return numbers.length ? numbers : undefined
}

function weldsNamedIn(text: string): string[] {
  const found = WELD.exec(text)
  if (!found) return []
  const behind = text.slice(found.index + found[0].length)
  const [more = ''] = (/^\w+s\b/.test(found[0]) && MORE_WELDS.exec(behind)) || []
  return [found[1]!, ...(more.match(new RegExp(NUMBER, 'gi')) ?? [])].map(number => number.toUpperCase())
}

/** The first weld that the text names, "W 12" written as W12. A text without a digit (N/A, TBA) names none. */
const weldNumber = (value = ''): string =>
  (/^(?:[a-z]{1,4}\s)?[^\s,;]*\d[^\s,;]*/i.exec(value)?.[0] ?? '').replace(/\s/, '').toUpperCase()

const firstCode = (value = ''): string => {
  const code = fold(value.split(/\s{2}|[\t,;]/, 1)[0])
  return /^(?:n\W?a\W?|none|-+)$/i.test(code) ? '' : code
}

const withoutRevision = (drawing: string): string => drawing.replace(/\s(?:rev|sht|sheet)\b.*/i, '')
