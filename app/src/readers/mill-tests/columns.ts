// Finds the header of a table of heats and tells under which column a printed word stands.
// Words are matched by their place on the page, never by counting: a blank cell stays blank.
import type { LayoutCell } from '../document.ts'
import { type AnalysisKey, EL_ALIAS, ELS, isElement } from './chemistry.ts'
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
  /** The text of the cell that it stands in. */
  cell: string
}

/** The words of a cell; each letter takes an equal part of its width. */
export function wordsOf({ s, x0, x1 }: LayoutCell): LayoutToken[] {
  const at = (offset: number) => x0 + ((x1 - x0) * offset) / (s.length || 1)
  return Array.from(s.matchAll(/\S+/g), ({ 0: word, index }) => ({
    s: word,
    x0: at(index),
    x1: at(index + word.length),
    cell: s,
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
  ['hard', 'HARDNESS HB HRB HRC HV HBW HÄRTE'],
  ['ratio', 'Y/T YT RATIO'],
  ['type', 'TYPE ANAL ANALYSIS H/P'],
  ['size', 'SIZE DIMENSION ABMESSUNG OD NPS'],
  ['desc', 'DESCRIPTION ITEM BEZEICHNUNG PRODUCT'],
  ['grade', 'MATERIAL GRADE SPEC WERKSTOFF'],
  ['qty', 'QTY QUANTITY MENGE PCS PIECES'],
  ['impact', 'IMPACT CVN KV CHARPY KERBSCHLAG'],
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
const AFTER_HEAT = /^(?:no\.?|number|#|code|n°|nr\.?|\/|\/? ?lot):?$/i

/** A line with more words is a page run together, not a header. */
const MOST_WORDS = 100

/** The columns of a line that heads a table of heats, from left to right; none when the line is no such header. */
export function headerCols(tokens: LayoutToken[]): TableColumn[] | undefined {
  if (tokens.length > MOST_WORDS) return undefined
  const heatAt = tokens.findIndex(token => HEAT_WORD.test(token.s))
  const heat = tokens[heatAt]
  if (!heat) return undefined
  const label = tokens[heatAt + 1]
  const isPair = label !== undefined && AFTER_HEAT.test(label.s)
  const after = tokens[heatAt + (isPair ? 2 : 1)]?.s ?? ''
  // "Heat treatment: normalized", "Melt practice" and "Heat No.: 5H2207  Size: 6 IN" head no table.
  if (/^(?:treat|practi[cs]e)/i.test(after) || (isHeatLike(after) && !keyOf(after))) return undefined

  const keys = tokens.map((token, at) => {
    if (at === heatAt || (isPair && at === heatAt + 1)) return 'heat'
    return keyOf(token.s, tokens[at + 1]?.s)
  })
  const knownCells = new Set(tokens.filter((_, at) => keys[at]).map(token => token.cell))
  const columns: TableColumn[] = [{ key: 'heat', x0: heat.x0, x1: isPair ? label.x1 : heat.x1, unit: '' }]
  tokens.forEach((token, at) => {
    const key = keys[at] ?? (isMisread(token.s) || !knownCells.has(token.cell) ? '?' : undefined)
    const isRepeated = key !== '?' && columns.some(column => column.key === key)
    if (key && (!isRepeated || isElement(key))) columns.push({ key, x0: token.x0, x1: token.x1, unit: '' })
  })
  const unknown = tokens.filter((_, at) => !keys[at]).map(token => token.s)
  return isTable(columns, unknown) ? columns.sort((a, b) => a.x0 - b.x0) : undefined
}

/** A short word that OCR may have misread, such as a V as a backslash; not "No.", "%" or a unit. */
const isMisread = (word: string) => word.length <= 3 && !/^(?:no\.?|nr\.?|#|[[(]?%[\])]?)$/i.test(word) && !unitOf(word)

const RESULTS_AND_ITEMS = /^(?:ys|ts|elong|size|desc|grade|qty)$/

/** Most of a header's words name columns; those of a sentence with "heat" and "material" in it do not. */
function isTable(columns: TableColumn[], unknown: string[]): boolean {
  const elements = columns.filter(column => isElement(column.key)).length
  const others = columns.filter(column => RESULTS_AND_ITEMS.test(column.key)).length
  const known = elements + others
  return (elements >= 3 || others >= 1) && unknown.filter(isMisread).length <= known && unknown.length <= 4 * known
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
