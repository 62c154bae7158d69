// Gives each weld of a log its drawing, where that stands once for many: "Drawing: ISO-102" in a row of its own above
// its welds, or beside the first of them only. Without it two welds 1 would be one.
import { fold } from '../cell-kinds.ts'
import { DRAWING, inEnglish } from './headings.ts'

const DRAWING_ABOVE =
  /^(?:drawing|dwg|iso(?:metri[ce])?|line|zeichnungs?)\b\.?(?:[\s-]*(?:n[or]\b\.?|number\b|#))?\s*[:#-]?\s*(?=.*\d)(\S.*)$/i
/** Its first letters belong to it. */
const DRAWING_NUMBER = /^(?:iso|dwg|line)-\S*\d\S*$/i
/** "Sheet 1" and "Rev. 3", beside the drawing or behind it. */
const DETAIL = /(?:^|[\s,;/(]+)(?:sheet|sht|sh|rev(?:ision)?|line|spool|(?:line )?class|title|service|unit)\b/i
const SHEET = /\b(?:sheet|sht|sh)\b[ .:#]*(?:no\b\.?:? ?)?(\d{1,3})\b/i

/** Its value stands in the next cell. */
const LABEL =
  /^(?:drawing|dwg|iso(?:metri[ce])?|line|sheet|sht|rev(?:ision)?|spool|(?:line )?class|service|unit)\b\.?(?: ?(?:no\b\.?|#))? ?:?$/i

/** What a row of its own says of the welds below it: "Isometric: CW-22   Sheet 1   Rev. 3". */
export function placeIn(row: readonly unknown[]): { drawing: string; sheet: string } | undefined {
  const cells = row.map(fold).filter(cell => cell !== '')
  const isLabel = (at: number) => LABEL.test(cells[at] ?? '') && !LABEL.test(cells[at - 1] ?? '')
  const [text = '', ...others] = cells.flatMap((cell, at) =>
    isLabel(at - 1) ? [] : isLabel(at) ? `${cell} ${cells[at + 1] ?? ''}` : cell,
  )
  const named = DRAWING_NUMBER.test(text) ? text : DRAWING_ABOVE.exec(text)?.[1]
  if (!named || !others.every(other => DETAIL.exec(other)?.index === 0 || other.includes(': '))) return undefined
  return { drawing: named.split(DETAIL)[0]!, sheet: SHEET.exec([text, ...others].join(' '))?.[1] ?? '' }
}

/** `headers` and the rows below them, with the drawing in each row; that of the first can stand above the headers. */
export function withDrawings(
  headers: string[],
  rows: unknown[][],
  titles: unknown[][],
): { headers: string[]; grid: unknown[][] } {
  const own = headers.findIndex(header => DRAWING.test(inEnglish(header)))
  const mayBeCentred = own >= 0 && nameWelds(headers) && !titles.some(placeIn)
  const centred = mayBeCentred ? withCentredDrawings(rows, own) : undefined
  if (centred) return { headers, grid: centred }
  const places = rows.map(placeIn)
  const isAbove = places.some(Boolean) || isWrittenOnce(rows.map(row => fold(row[own])))
  if (!nameWelds(headers) || headers.length < 3 || !isAbove) return { headers, grid: rows }
  const hasSheets = places.some(place => place?.sheet) && !headers.some(header => /\b(?:sheet|sht)\b/i.test(header))
  const added = [...(own < 0 ? ['Drawing'] : []), ...(hasSheets ? ['Sheet'] : [])]
  const column = own < 0 ? headers.length : own
  let { drawing, sheet } = titles.map(placeIn).findLast(Boolean) ?? { drawing: '', sheet: '' }
  const grid = rows.flatMap((row, at) => {
    const place = places[at]
    if (place) ({ drawing, sheet } = place)
    else drawing = fold(row[own]) || drawing
    const cells = headers.map((_, at) => row[at])
    const beside = { [column]: drawing, ...(hasSheets && { [headers.length + added.length - 1]: sheet }) }
    return place ? [] : [Object.assign(cells, beside)]
  })
  return { headers: [...headers, ...added], grid }
}

/**
 * On a printed page a drawing stands beside the middle of its welds, or on a line between two of them: each group reaches
 * as far below its drawing as above it. Where that does not come out, nobody can tell whose welds they are.
 */
function withCentredDrawings(rows: unknown[][], own: number): unknown[][] | undefined {
  const welds: unknown[][] = []
  const named: { drawing: string; middle: number; isAlone: boolean }[] = []
  for (const row of rows) {
    const drawing = fold(row[own])
    const isAlone = drawing !== '' && row.every((cell, at) => at === own || fold(cell) === '')
    if (drawing) named.push({ drawing, middle: isAlone ? welds.length : welds.length + 0.5, isAlone })
    if (!isAlone) welds.push(row)
  }
  const isFirstBelow = (named[0]?.middle ?? 0) >= 1
  if (!isFirstBelow || named.length < 2) return undefined
  const ends: number[] = []
  for (const { middle } of named) ends.push(2 * middle - (ends.at(-1) ?? 0))
  const isSound = ends.every((end, at) => end > (ends[at - 1] ?? 0)) && ends.at(-1) === welds.length
  if (!isSound) return named.some(({ isAlone }) => isAlone) ? welds : undefined
  return welds.map((row, at) => Object.assign([...row], { [own]: named[ends.findIndex(end => at < end)]!.drawing }))
}

export const nameWelds = (headers: readonly string[]): boolean =>
  headers.some(header => /\b(?:weld|joint|jt|seam)\b/i.test(inEnglish(header)))

const NO = String.raw`(?:-?n[or]\b\.?|number\b)`
const inTitle = (label: string, alone = label): RegExp =>
  new RegExp(
    String.raw`(?:^|[–—-] )(?:(?:${label})\b\.?\s*(?:${NO}?\s*[:#]|${NO}|(?=[a-z]\w*-))\s*|(?:${alone})\b\.? (?=\S+(?: rev\b.*)?$))(\S*\d\S*)`,
    'im',
  )
/** "Isometric Drawing No." */
const ON_ISOMETRIC = String.raw`(?:iso(?:metri[ce])?\b\.? )?(?:drawing|dwg)`
const TITLES: [heading: string, own: RegExp, title: RegExp][] = [
  // "ISO 9001" is no drawing.
  ['Drawing', DRAWING, inTitle(`${ON_ISOMETRIC}|iso(?:metri[ce])?|zeichnungs?`, `${ON_ISOMETRIC}|isometri[ce]`)],
  [
    'Sheet',
    /\b(?:sheet|sht|page)\b/i,
    /^(?:drawing|dwg|iso(?:metri[ce])?)\b.{3,50}?[\s,]\(?(?:sheet|sht|sh)\b\.? ?(\d{1,3})\b/im,
  ],
  ['Line No.', /^line\b(?! class)/i, inTitle('line')],
  ['Line Class', /\b(?:class|spec)\b/i, inTitle('(?:(?:line|pip(?:e|ing)) )?class')],
]

/** "ISO-1, ISO-2", "ISO-1 to ISO-4": nobody can tell which a weld is on. */
const MORE = /^\S+?(?: ?[,;&+]| \/| (?:and|to|thru|through|und|bis|et|à|y|e|en|och|og|i|a|do|ja)) ?\S*\d/

/** A log may have a sheet for each isometric, with "ISO: AM-4105-01" among its titles alone. */
export function withTitles(headers: string[], rows: unknown[][], above: readonly string[]) {
  const text = above.join('\n')
  const said = TITLES.flatMap(([heading, own, title]) => {
    const found = headers.some(header => own.test(inEnglish(header))) ? null : title.exec(text)
    const value = found?.[1]
    const isFirst = found && MORE.test(`${value}${text.slice(found.index + found[0].length)}`)
    // Under "Line" others may stand beside it.
    const isOfSome = value && rows.some(row => row.includes(value)) && !rows.every(row => row.includes(value))
    return value && !isFirst && !isOfSome ? [{ heading, value }] : []
  })
  if (!nameWelds(headers) || said.length === 0) return { headers, grid: rows }
  const values = said.map(({ value }) => value)
  return {
    headers: [...headers, ...said.map(({ heading }) => heading)],
    grid: rows.map(row => [...headers.map((_, at) => row[at]), ...values]),
  }
}

/** Many rows say nothing, and no two say the same. */
export function isWrittenOnce(texts: readonly string[]): boolean {
  const filled = texts.filter(text => text !== '')
  return texts[0] !== '' && texts.length >= 1.5 * filled.length && new Set(filled).size === filled.length
}
