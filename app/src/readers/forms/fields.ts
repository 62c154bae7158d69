// Takes a welding form apart into its labels, each with what stands right of it, or else below it in its own column.
import { isSmall, isSubject, labelWords } from './label-words.ts'
import { cols, withUnit } from './lines.ts'

export interface Field {
  /** What the label is made of: "Min. Preheat Temp. (°C)" is min, pre, heat, temp. */
  words: string[]
  /** Units and brackets within the label: "(°C)". */
  remark: string
  /** The cells right of the label, up to the next one. */
  values: string[]
  line: number
  /** Which cell of its line the label stands in. */
  cell: number
}

export interface Form {
  fields: Field[]
  lines: Cell[][]
}

interface Cell {
  text: string
  labels: Label[]
}

type Label = Pick<Field, 'words' | 'remark' | 'values'>

export function readForm(lines: string[]): Form {
  const cells = lines.map(line => cols(line).map(text => ({ text, labels: labelsIn(text) })))
  const fields = cells.flatMap((row, line) => {
    const found: Field[] = []
    row.forEach(({ text, labels }, cell) => {
      found.push(...labels.map(label => ({ ...label, line, cell })))
      if (!labels.length) found.at(-1)?.values.push(text)
    })
    return found
  })
  return { fields, lines: cells }
}

/** The words that a label must have, and those that it may have beside them. */
export type Wording = readonly [needed: string, optional?: string]

export function isLabelled(words: string[], wordings: readonly Wording[]): boolean {
  return wordings.some(([needed, optional = '']) => {
    const must = needed.split(' ')
    const may = [...must, ...optional.split(' ')]
    return must.every(word => words.includes(word)) && words.every(word => may.includes(word))
  })
}

/** The first value of such a label that passes the test, with the unit that the label names; empty without one. */
export const valueFor = (form: Form, wordings: readonly Wording[], accept: (value: string) => boolean): string =>
  cellsOf(form, wordings, cells => accept(cells[0]!))[0] ?? ''

/** The cells beside or below the first such label that pass the test. */
export const cellsOf = (form: Form, wordings: readonly Wording[], accept: (cells: string[]) => boolean): string[] =>
  rowsOf(form, wordings).find(({ cells }) => accept(cells))?.cells ?? []

/** All such labels with each place where their values may stand. */
export const rowsOf = (form: Form, wordings: readonly Wording[]): { field: Field; cells: string[] }[] =>
  form.fields.flatMap((field, at) =>
    isLabelled(field.words, wordings)
      ? placesOf(form, at).map(cells => ({ field, cells: cells.map(cell => withUnit(cell, field.remark)) }))
      : [],
  )

/** The first such label below a heading and in its own column: headings often stand side by side. */
export function under(form: Form, headings: readonly Wording[], wordings: readonly Wording[]): Form {
  const heading = form.fields.find(({ words }) => isLabelled(words, headings))
  if (!heading) return { ...form, fields: [] }
  const { line, cell } = heading
  const inBlock = form.fields.filter(field => field.line > line && field.line <= line + LINES_OF_BLOCK)
  const found = inBlock.filter(field => isLabelled(field.words, wordings))
  const isAlone = form.lines[line]!.length === 1
  const own = found.find(field => isAlone || form.lines[field.line]!.length === 1 || field.cell > 0 === cell > 0)
  return { ...form, fields: own ? [own] : [] }
}

const LINES_OF_BLOCK = 4

/** The cells that may hold a label's values, the likeliest first. */
export function placesOf(form: Form, at: number): string[][] {
  const field = form.fields[at]!
  if (field.values.length) return [field.values]
  const next = form.fields[at + 1]
  // "Thickness:   Groove   1/8 to 1 in.   Fillet   All"
  const ofGroove = next?.line === field.line && next.words[0] === 'groove' && next.values.length ? [next.values] : []
  return [...ofGroove, ...below(form, field)]
}

/** Without the places of its cells, a line tells its columns only when it has as many as the one above. */
function below({ lines }: Form, { line, cell }: Field): string[][] {
  const [row, next = []] = [lines[line]!, lines[line + 1]]
  const under = next.length === row.length || row.length === 1 ? next[cell] : undefined
  const [label] = (under ?? next[0])?.labels ?? []
  if (label?.words[0] === 'groove' && (under || cell === 0)) return label.values.length ? [label.values] : []
  if (row.length === 1) return oneBelowTheOther(lines, line)
  return under && !label ? [[under.text]] : []
}

const MOST_COLUMNS = 12

/** The text of a Word table has each cell on its line: all labels of a row, then as many values. */
function oneBelowTheOther(lines: Cell[][], line: number): string[][] {
  const isBare = (row?: Cell[]) =>
    row?.length === 1 && row[0]!.labels.length > 0 && !row[0]!.labels.at(-1)!.values.length
  const isTitle = (row: Cell[]) => isLabelled(row[0]!.labels[0]!.words, TITLES)
  const isValue = (row?: Cell[]) => row !== undefined && row.length > 0 && !row[0]!.labels.length
  let [first, last] = [line, line]
  while (line - first < MOST_COLUMNS && isBare(lines[first - 1]) && !isTitle(lines[first - 1]!)) first--
  while (last - line < MOST_COLUMNS && isBare(lines[last + 1])) last++
  const labels = last - first + 1
  const end = lines.slice(last + 1, last + 2 + labels).findIndex(row => !isValue(row))
  const values = end < 0 ? Math.min(lines.length - last - 1, labels + 1) : end
  const own = values === labels ? lines[line + labels] : line === last && values ? lines[line + 1] : undefined
  return own ? [[own[0]!.text]] : []
}

const TITLES: readonly Wording[] = [
  ['procedure spec', 'weld wps'],
  ['record', 'procedure weld welder qualification performance test'],
]

const TOKEN = /:|\([^()]{0,80}\)|\[[^[\]]{0,80}\]|[^\s:()[\]]+|[()[\]]/g
const NUMBERING = /^(?:\*+\s*|\d{1,2}(?:\.\d{1,2}){0,2}[.)]?\s+(?=[a-z]{2})|[a-z]\)\s+)/i
const UNIT = /^(?:[°º˚][CF]|mm|in\.|inch(?:es)?|deg\.?)[,.]?$/i
const PARAGRAPH = /^QW-?\d{3}(?:\.\d+)*$/i
const LIMIT = /^m(?:in|ax)(?:imum|\.)?:?$/i
const BETWEEN = /^[-–—&/,*.]+$/
/** The names of processes that begin as a label does: "Gas metal arc". */
const PROCESS = /^(?:flux[- ]?core|gas[- ](?:tungsten|metal)[- ]arc)/i

interface Token {
  word: string
  start: number
  end: number
  words: string[] | null
}

const isRemark = ({ word }: Token) => /^[([].+[)\]]$/.test(word) || UNIT.test(word) || PARAGRAPH.test(word)
const isPart = (token: Token) => token.words !== null || isRemark(token) || BETWEEN.test(token.word)
const hasSubject = (tokens: Token[]) => tokens.some(({ words }) => words?.some(isSubject))

/** The labels of a cell with the values behind them; a text that holds none is a value. */
function labelsIn(cell: string): Label[] {
  const text = cell
    .replace(NUMBERING, '')
    .replace(/^(?:[A-Z] ){2,5}[A-Z](?= )/, spread => spread.replaceAll(' ', ''))
    .replace(/(?<=\b(?:no|rev|min|max|temp))\.(?=\d)/gi, '. ')
  if (text.length > 400 || PROCESS.test(text)) return []
  const tokens: Token[] = Array.from(text.matchAll(TOKEN), ({ 0: word, index }) => ({
    word,
    start: index,
    end: index + word.length,
    words: labelWords(ofMetal(text, word, index)),
  }))
  const labels = labelPlaces(text, tokens)
  return labels.map(({ from, to }, at) => {
    const label = tokens.slice(from, to)
    const words = label.flatMap(token =>
      isRemark(token) || BETWEEN.test(token.word) ? [] : (token.words ?? [token.word.toLowerCase()]),
    )
    const value = text.slice(label.at(-1)!.end, tokens[labels[at + 1]?.from ?? tokens.length]?.start)
    const behind = value.replace(/^\s*:?\s*(?:[–—-]+(?=\s)\s*)?/, '').replace(/[;,]?\s*$/, '')
    // "Temperature: Minimum   125 °C"
    const limit = LIMIT.exec(behind)
    const written = limit || /^\([^()]*\)$/.test(behind) ? '' : behind
    return {
      words: [...new Set([...words, ...(limit ? labelWords(limit[0])! : [])])].filter(word => !isSmall(word)),
      remark: label
        .filter(isRemark)
        .map(({ word }) => word)
        .join(' '),
      values: written ? [written] : [],
    }
  })
}

/** The first label may do without a colon; a further one in the same cell has one: "Type: Butt Welder: J. Roe". */
function labelPlaces(text: string, tokens: Token[]): { from: number; to: number }[] {
  const places: { from: number; to: number }[] = []
  const colons = tokens.flatMap(({ word }, at) => (word === ':' ? [at] : []))
  const [colon = -1] = colons
  const end = tokens.findIndex(token => !isPart(token))
  let opening = end < 0 ? tokens.length : end
  while (opening > 1 && BETWEEN.test(tokens[opening - 1]!.word)) opening--
  // "Type of lineup clamp:" and "Expiry date:" are labels, though not all of their words are known.
  const isUnknown =
    colon > opening &&
    colon <= 8 &&
    (!opening || !isPart(tokens[colon - 1]!)) &&
    !/\d/.test(text.slice(0, tokens[colon]!.start))
  if (isUnknown) places.push({ from: 0, to: colon })
  else if (tokens[0]?.words && hasSubject(tokens.slice(0, opening))) places.push({ from: 0, to: opening })
  for (const to of colons) {
    const before = places.at(-1)?.to ?? 0
    let from = to
    while (from > before && isPart(tokens[from - 1]!)) from--
    while (from < to && !tokens[from]!.words?.some(word => !isSmall(word))) from++
    if (hasSubject(tokens.slice(from, to))) places.push({ from, to })
  }
  // "Thickness: Groove   1/8 to 1 in."
  const last = tokens.length - 1
  if (
    places.length &&
    last > places.at(-1)!.to &&
    tokens[last - 1]!.word === ':' &&
    /^(?:groove|fillet)$/i.test(tokens[last]!.word)
  ) {
    places.push({ from: last, to: last + 1 })
  }
  return places
}

/** "P No." is the P-number; a P alone is no label. */
const ofMetal = (text: string, word: string, index: number): string =>
  /^[PFA]$/.test(word) && /^[PFA][ -](?:No|Num|#)/i.test(text.slice(index, index + 6)) ? `${word}-No` : word
