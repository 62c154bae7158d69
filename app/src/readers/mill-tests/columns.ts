// Finds the header of a table of heats and tells under which column a printed word stands.
// Words are matched by their place on the page, never by counting: a blank cell stays blank.
import type { LayoutCell } from '../document.ts'
import { type AnalysisKey, EL_ALIAS, ELS, isElement } from './chemistry.ts'
import { namesLimit } from './limits.ts'
import { isHeatLike, type StrengthUnit, unitOf } from './values.ts'

type StrengthKey = 'ys' | 'ts'
type ItemKey = 'size' | 'desc' | 'grade' | 'qty'
/** "?" is a word that was not recognised: it keeps the values under it out of its neighbours. */
export type ColumnKey =
  AnalysisKey | StrengthKey | ItemKey | 'elong' | 'hard' | 'ratio' | 'type' | 'impact' | 'heat' | '?'

/** One word of a line with its edges in points. */
export interface LayoutToken {
  s: string
  x0: number
  x1: number
  /** That it stands in. */
  cell: LayoutCell
}

/** The words of a cell; each letter takes an equal part of its width. */
export function wordsOf(cell: LayoutCell): LayoutToken[] {
  const { s, x0, x1 } = cell
  const at = (offset: number) => x0 + ((x1 - x0) * offset) / (s.length || 1)
  return Array.from(s.matchAll(/\S+/g), ({ 0: word, index }) => ({
    s: word,
    x0: at(index),
    x1: at(index + word.length),
    cell,
  }))
}

export interface TableColumn {
  key: ColumnKey
  x0: number
  x1: number
  unit: StrengthUnit
  /** Set when the column has its own: "x1000" under P. */
  scale?: number
}

const HEADER_WORDS: [ColumnKey, string][] = [
  ['Pcm', 'PCM'],
  ['CE', 'CE CEQ CEV CEIIW CET'],
  ['ys', 'YIELD YS Y/S REH REL RP02 RT05 YP STRECKGRENZE'],
  ['ts', 'TENSILE TS T/S UTS RM ZUGFESTIGKEIT'],
  ['elong', 'ELONG ELONGATION EL A5 A50 A2 A% E% DEHNUNG BRUCHDEHNUNG'],
  ['hard', 'HARDNESS HB HRB HRC HV HV5 HV10 HBW HÄRTE'],
  ['ratio', 'Y/T YT RATIO'],
  ['type', 'TYPE ANAL ANALYSIS H/P'],
  ['size', 'SIZE DIMENSION ABMESSUNG OD NPS'],
  ['desc', 'DESCRIPTION ITEM BEZEICHNUNG PRODUCT'],
  ['grade', 'MATERIAL GRADE SPEC WERKSTOFF'],
  ['qty', 'QTY QUANTITY MENGE PCS PIECES'],
  ['impact', 'IMPACT CVN KV KV1 KV2 KV3 KV8 CHARPY KERBSCHLAG'],
  // The 1 % proof strength of stainless steel stands between the yield and the tensile strength.
  ['?', 'RP10 RP1'],
]

const KEYS = new Map<string, ColumnKey>([
  ...ELS.map((symbol): [string, ColumnKey] => [symbol.toUpperCase(), symbol]),
  ...Object.entries(EL_ALIAS),
  ...HEADER_WORDS.flatMap(([key, words]) => words.split(' ').map((word): [string, ColumnKey] => [word, key])),
])

/** The column that a header word names. An "A" is the elongation when "%" follows it. */
export function keyOf(word: string, next = ''): ColumnKey | undefined {
  const name = word.replace(/[.:,*()[\]=|\\'"`~_]/g, '').toUpperCase()
  if (name === 'A' && /^[[(]?%/.test(next)) return 'elong'
  return KEYS.get(name) ?? KEYS.get(name.replaceAll('%', ''))
}

const HEAT_WORD = /\b(?:heat|cast|melt|schmelzen?|chargen?)\b/i
export const AFTER_HEAT = /^(?:no\.?|number|#|code|n°|nr\.?|\/|\/? ?lot):?$/i

/** The words that head the column of heats; none in "Heat treatment", "Melt practice" and "Heat No.: 5H2207". */
export function heatHeading(tokens: LayoutToken[]): LayoutToken[] {
  const at = tokens.findIndex(token => HEAT_WORD.test(token.s))
  if (at < 0) return []
  const heading = tokens.slice(at, AFTER_HEAT.test(tokens[at + 1]?.s ?? '') ? at + 2 : at + 1)
  const next = tokens[at + heading.length]?.s ?? ''
  const isOther = /^(?:treat|practi[cs]e)/i.test(next) || (isHeatLike(next) && !keyOf(next))
  return isOther ? [] : heading
}

/** A line with more words is a page run together, not a header. */
const MOST_WORDS = 100
const RESULT = /^[<≤]?(?:\d*[.,]\d+|\d{2,})$/

/**
 * The columns of a line that heads a table of heats, from left to right; none when the line is no such header.
 * The tables of a certificate for one heat may do without a heat column.
 */
export function headerCols(tokens: LayoutToken[], isOneHeat = false): TableColumn[] | undefined {
  const heading = heatHeading(tokens)
  const [heat] = heading
  if ((!heat && !isOneHeat) || tokens.length > MOST_WORDS) return undefined
  if (tokens.filter(token => RESULT.test(token.s)).length > 1) return undefined

  const keys = keysOf(tokens, heading)
  const knownCells = new Set(tokens.filter((_, at) => keys[at]).map(token => token.cell))
  const columns: TableColumn[] = heat ? [{ key: 'heat', x0: heat.x0, x1: heading.at(-1)!.x1, unit: '' }] : []
  tokens.forEach((token, at) => {
    const key = keys[at] ?? (isMisread(token.s) || !knownCells.has(token.cell) ? '?' : undefined)
    if (!key || key === 'heat') return
    const first = keys.indexOf(key)
    const isRepeated = first >= 0 && first < at && !isElement(key) && !ITEMS.test(key)
    // "Hardness HRB" is one column; a second yield, in another unit, keeps its values out of its neighbours.
    if (isRepeated && tokens[first]!.cell === token.cell) return
    columns.push({ key: isRepeated ? '?' : key, x0: token.x0, x1: token.x1, unit: '' })
  })
  const unknown = tokens.filter((_, at) => !keys[at]).map(token => token.s)
  return isTable(columns, unknown) ? columns.sort((a, b) => a.x0 - b.x0) : undefined
}

/** What each word names. Of "YS min" and "YS actual" the first holds what the standard asks for, so it names nothing. */
function keysOf(tokens: LayoutToken[], heading: LayoutToken[]): (ColumnKey | undefined)[] {
  const keys = tokens.map((token, at) => (heading.includes(token) ? 'heat' : keyOf(token.s, tokens[at + 1]?.s)))
  const isLimit = tokens.map(token => namesLimit(token.cell.s))
  return keys.map((key, at) => {
    const hasResults =
      key && !ITEMS.test(key) && isLimit[at] && keys.some((other, index) => other === key && !isLimit[index])
    return hasResults ? '?' : key
  })
}

/** A short word that OCR may have misread, such as a V as a backslash; not "No.", "max", "%" or a unit. */
const isMisread = (word: string) =>
  word.length <= 3 && !/^(?:(?:no|nr|min|max|avg)\.?|[#/]|[[(]?%[\])]?)$/i.test(word) && !unitOf(word)

const STRENGTHS = /^(?:ys|ts|elong)$/
const ITEMS = /^(?:size|desc|grade|qty)$/

/** Most of a header's words name columns; those of a sentence with "heat" and "material" in it do not. */
function isTable(columns: TableColumn[], unknown: string[]): boolean {
  const count = (test: (key: string) => boolean) => columns.filter(column => test(column.key)).length
  const elements = count(isElement)
  const strengths = count(key => STRENGTHS.test(key))
  const items = count(key => ITEMS.test(key))
  const isEnough = columns.some(column => column.key === 'heat') ? strengths + items > 0 : strengths >= 2
  const known = count(key => key !== 'heat' && key !== '?')
  const isLegible = unknown.filter(isMisread).length <= known && unknown.length <= 4 * known
  return (elements >= 3 || isEnough) && isLegible
}

/** How far, in points, a word may stand beside its column and how near counts as under it. */
const REACH = { beside: 40, under: 6 }

export function colFor(columns: TableColumn[], token: { x0: number; x1: number }): TableColumn | undefined {
  const centre = (token.x0 + token.x1) / 2
  let nearest: TableColumn | undefined
  let least = REACH.beside
  for (const column of columns) {
    const { x0, x1 } = column
    const isUnder = centre >= x0 - REACH.under && centre <= x1 + REACH.under
    const edges = [x0, x1, (x0 + x1) / 2].map(x => Math.abs(centre - x))
    const distance = isUnder ? 0 : Math.min(...edges)
    if (distance < least || (distance === least && !nearest)) {
      nearest = column
      least = distance
    }
  }
  return nearest
}
