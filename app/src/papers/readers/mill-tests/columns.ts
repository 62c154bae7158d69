// Tells which columns a line of a table's heading names, and under which column a printed word stands.
// Words are matched by their place on the page, never by counting: a blank cell stays blank.
import type { LayoutCell } from '../document.ts'
import type { LayoutToken } from './cell-words.ts'
import { isElement } from './chemistry.ts'
import { type ColumnKey, keyOf } from './column-names.ts'
import { heatHeading } from './heat-heading.ts'
import { namesLimit } from './limits.ts'
import { type StrengthUnit, unitOf } from './values.ts'

export interface TableColumn {
  key: ColumnKey
  /** As printed: "Plate No." */
  label: string
  x0: number
  x1: number
  unit: StrengthUnit
  /** Set when the column has its own: "x1000" under P. */
  scale?: number
  /** Beside another for the analysis of the heat. */
  isOfProduct?: true
}

/** A line with more words is a page run together, not part of a table. */
export const MOST_WORDS = 100
const RESULT = /^[<≤]?(?:\d*[.,]\d+|\d{2,})$/
/** "A 50 mm %" names the length on which the elongation was measured. */
const isResult = ({ s, cell }: LayoutToken, at: number, tokens: LayoutToken[]) =>
  RESULT.test(s) && !(tokens[at + 1]?.cell === cell && /^(?:mm|in\.?|["”])$/i.test(tokens[at + 1]!.s))

/** The columns that a line names, from left to right; none when it holds results or hardly any names. */
export function namedColumns(tokens: LayoutToken[]): TableColumn[] | undefined {
  if (tokens.length > MOST_WORDS) return undefined
  const heading = heatHeading(tokens)
  const keys = keysOf(tokens, heading)
  const known = keys.filter(key => key).length
  const isSentence = tokens.filter((token, at) => !keys[at] && /\p{L}{2}/u.test(token.s)).length > 4 * known
  if (!known || isSentence || tokens.filter(isResult).length > Math.max(1, known / 2)) return undefined

  const [heat] = heading
  const columns: TableColumn[] = heat ? [columnOf('heat', heat, heading.at(-1)!.x1)] : []
  const namesIn = (cell: LayoutCell) => new Set(keys.filter((key, at) => key && tokens[at]!.cell === cell)).size
  tokens.forEach((token, at) => {
    const { s, cell } = token
    const key = keys[at]
    if (key === 'heat') return
    const names = namesIn(cell)
    if (!key) {
      const isOwnColumn = names ? names > 1 && !isFiller(s) : tokens[at - 1]?.cell !== cell && !isMark(cell.s)
      if (isOwnColumn) columns.push(columnOf('?', token, names ? token.x1 : cell.x1))
      return
    }
    const first = keys.indexOf(key)
    const isRepeated = first < at && !isElement(key) && !ITEMS.test(key)
    // "Hardness HRB" and "Size O.D. x Wall" are one column; a second yield, in another unit, keeps its values out of
    // its neighbours.
    if ((isRepeated || (first < at && names === 1)) && tokens[first]!.cell === cell) return
    columns.push(
      columnOf(isRepeated ? '?' : key, names > 1 ? token : { ...token, x0: cell.x0 }, names > 1 ? token.x1 : cell.x1),
    )
  })
  return columns.sort((a, b) => a.x0 - b.x0)
}

/** The cells of a heading's line that names nothing known: "Orient." keeps its values out of the yield strength. */
export const unnamedColumns = (tokens: LayoutToken[]): TableColumn[] =>
  tokens
    .filter(({ cell }, at) => cell !== tokens[at - 1]?.cell && !isMark(cell.s))
    .map(token => columnOf('?', token, token.cell.x1))

const columnOf = (key: ColumnKey, { cell, x0, x1 }: LayoutToken, end = x1): TableColumn => ({
  key,
  label: cell.s,
  x0,
  x1: end,
  unit: '',
})

/** "Description: 6 IN PIPE GR B" */
const LABELLED_VALUE = /^\p{L}[\p{L} .]{2,30}: ?\S/u
/** "Chemical composition (C, Mn: % x 100; P, S: % x 1000)" */
const TITLE = /^.{0,30}\b(?:composition|analysis)\b ?\(.*:/i

/** What each word names. Of "YS min" and "YS actual" the first holds what the standard asks for, so it names nothing. */
function keysOf(tokens: LayoutToken[], heading: LayoutToken[]): (ColumnKey | undefined)[] {
  const keys = tokens.map((token, at) => {
    if (heading.includes(token)) return 'heat'
    const isSum = [tokens[at - 1]?.s, tokens[at + 1]?.s].includes('+')
    return isSum ||
      isWithinName(tokens, at) ||
      isTranslated(tokens, at) ||
      LABELLED_VALUE.test(token.cell.s) ||
      TITLE.test(token.cell.s)
      ? undefined
      : keyOf(token.s, tokens[at + 1]?.s)
  })
  // "Tensile" can stand before "Yield (ksi)" and "UTS (ksi)" as the name of the whole table.
  if (/^tensile$/i.test(tokens[0]?.cell.s ?? '') && keys.indexOf('ts', 1) > 0) keys[0] = undefined
  const isLimit = tokens.map(token => namesLimit(token.cell.s))
  return keys.map((key, at) => {
    const hasResults =
      key && !ITEMS.test(key) && isLimit[at] && keys.some((other, index) => other === key && !isLimit[index])
    return hasResults ? '?' : key
  })
}

/** The CR of "CR / TS" is a "carga de rotura". */
const isTranslated = (tokens: LayoutToken[], at: number): boolean =>
  tokens[at + 1]?.s === '/' &&
  isElement(keyOf(tokens[at]!.s) ?? '') &&
  STRENGTHS.test(keyOf(tokens[at + 2]?.s ?? '') ?? '')

/** The V of "Charpy V -46 °C" and of "Pevnost v tahu Rm" is no vanadium; those of "Heat C Mn V Ti" stand together. */
function isWithinName(tokens: LayoutToken[], at: number): boolean {
  const { s, cell } = tokens[at]!
  const own = tokens.filter(token => token.cell === cell)
  const place = own.indexOf(tokens[at]!)
  return (
    /^\p{L}$/u.test(s) &&
    /^\p{L}{4,}$/u.test(own[place - 1]?.s ?? '') &&
    /[\p{L}\d]/u.test(own[place + 1]?.s ?? '') &&
    own.filter(token => isElement(keyOf(token.s) ?? '')).length === 1
  )
}

/** A unit, a scale or a number heads no column of its own, but the 1, 2 and 3 of impact tests do. */
const isMark = (text: string) =>
  !/^\d$/.test(text) &&
  ((unitOf(text) !== '' && !/\p{L}{3}.* [([]/u.test(text)) ||
    /^(?:[\s\d%()[\].,#x×*^⁻−²³-]*|(?:mm|in|ppm|max|min|wt)\b.*)$/i.test(text))

/** What goes on with the name before it, where several names share a cell. */
const isFiller = (word: string) =>
  unitOf(word) !== '' || /^(?:strength|str|stress|point|no|nr|min|max|avg|in|of|mm|[#/+%\d.,()[\]-]*)\.?$/i.test(word)

const STRENGTHS = /^(?:ys|ts|elong)$/
const ITEMS = /^(?:size|sch|desc|grade|qty)$/

/** Whether the columns are those of a table of heats; of a sentence with "heat" and "material" in it they are not. */
export function headTable(columns: TableColumn[]): boolean {
  const count = (test: (key: string) => boolean) => columns.filter(column => test(column.key)).length
  const elements = new Set(columns.map(({ key }) => key).filter(isElement)).size
  const strengths = count(key => STRENGTHS.test(key))
  const items = count(key => ITEMS.test(key))
  const isEnough = columns.some(column => column.key === 'heat') ? strengths + items > 0 : strengths >= 2
  const known = count(key => key !== 'heat' && key !== '?')
  const unknown = columns.filter(({ key, label }) => key === '?' && !/^\d$/.test(label)).length
  return (elements >= 3 || isEnough) && unknown <= known + 2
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
