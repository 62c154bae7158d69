// Takes a welding form apart into its labels, each with what stands right of it, or else below it in its own column.
import { labelish } from '../cell-kinds.ts'
import { labelsAround } from '../labels-over-values.ts'
import { type Cell, type Label, readCell } from './cell-labels.ts'
import { WELDING } from './label-words.ts'
import { cols, isMetric, withUnit } from './lines.ts'
import type { Vocabulary } from './vocabulary.ts'

/** Its values are the cells right of the label, up to the next one. */
export interface Field extends Label {
  line: number
  /** Which cell of its line the label stands in. */
  cell: number
}

export interface Form {
  fields: Field[]
  lines: Cell[][]
}

export function readForm(lines: string[], vocabulary = WELDING): Form {
  const isInMm = isMetric(lines.join('\n'))
  const cells = lines.map(line => cols(line).map(cell => readCell(cell, vocabulary)))
  const fields = cells.flatMap((row, line) => {
    const found: Field[] = []
    const isHeading = isHeadingRow(row, cells[line + 1])
    row.forEach(({ value, labels }, cell) => {
      if (value && !isHeading) found.at(-1)?.values.push(value)
      found.push(...labels.map(label => ({ ...label, line, cell })))
    })
    return found
  })
  for (const field of isInMm ? fields : []) if (isLengthInMm(field)) field.remark += ' (mm)'
  return { fields: fields.flatMap(field => [field, ...partsOf(field, cells, vocabulary)]), lines: cells }
}

/** "F No. / A No.   4 / 1" are two labels, each with its value. */
function partsOf(field: Field, lines: Cell[][], vocabulary: Vocabulary): Field[] {
  const { text, labels } = lines[field.line]![field.cell]!
  const values = field.values.length === 1 && !vocabulary.hasSentences ? field.values[0]!.split(/ \/ /) : []
  const names = text.split(/ ?\/ ?/).map(name => readCell(name, vocabulary).labels)
  const areParts = labels.length === 1 && values.length > 1 && names.length === values.length
  if (!areParts || !names.every(found => found.length === 1 && !found[0]!.values.length)) return []
  return names.map(([label], at) => ({ ...field, ...label!, values: [values[at]!] }))
}

/** A paper that knows millimetres alone need not say so at each number. But 0.187 is no wall in them. */
const isLengthInMm = ({ words, remark, values }: Label): boolean =>
  words.some(word => ['thk', 'deposit', 'dia', 'od'].includes(word)) &&
  !/mm|in\b/i.test(remark) &&
  !values.some(value => /(?<![\d.,])0?\.\d{3}/.test(value))

/** "WPS No.   Extent   Date" over as many values: the heading that nobody knows is no value of the one before it. */
function isHeadingRow(row: Cell[], below: Cell[] = []): boolean {
  const isBare = ({ value, labels }: Cell) => !value && !labels.some(({ values }) => values.length)
  const others = row.filter(cell => !isBare(cell))
  return (
    row.length === below.length &&
    others.length * 2 < row.length &&
    others.every(({ text }) => labelish(text)) &&
    !below.some(isBare)
  )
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

/** The wordings of one value's labels, the surest first. */
export type Labels = readonly (readonly Wording[])[]

export const likeliest = (form: Form, labels: Labels, accept: (value: string) => boolean): string =>
  labels.map(wordings => valueFor(form, wordings, accept)).find(Boolean) ?? ''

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

/** Forms name the metals of all passes on one line or two; further down such a label speaks of others. */
export const together = (rows: ReturnType<typeof rowsOf>): string[][] =>
  rows.filter(({ field }) => field.line <= rows[0]!.field.line + 1).map(({ cells }) => cells)

/** The first such label below a heading and in its own column: headings often stand side by side. */
export function under(form: Form, headings: readonly Wording[], wordings: readonly Wording[]): Form {
  const heading = form.fields.find(({ words }) => isLabelled(words, headings))
  if (!heading) return { ...form, fields: [] }
  const { line, cell } = heading
  const inBlock = form.fields
    .slice(form.fields.indexOf(heading) + 1)
    .filter(field => field.line <= line + LINES_OF_BLOCK && (field.line > line || field.cell === cell))
  const found = inBlock.filter(field => isLabelled(field.words, wordings))
  const isAlone = form.lines[line]!.length === 1
  const own = found.find(field => isAlone || form.lines[field.line]!.length === 1 || field.cell > 0 === cell > 0)
  return { ...form, fields: own ? [own] : [] }
}

const LINES_OF_BLOCK = 4

/** The cells that may hold a label's values, the likeliest first. */
export function placesOf(form: Form, at: number): string[][] {
  const field = form.fields[at]!
  const next = form.fields[at + 1]
  const isGrooveNext = next?.line === field.line && next.words.join() === 'groove' && next.values.length > 0
  // "Position   6G   Groove: All, Fillet: All"
  if (field.values.length) return [isGrooveNext ? [...field.values, ...next.values] : field.values]
  // "Thickness:   Groove   1/8 to 1 in.   Fillet   All"
  const ofGroove = next?.line === field.line && next.words[0] === 'groove' && next.values.length ? [next.values] : []
  return [...ofGroove, ...below(form, field)]
}

/** Without the places of its cells, a line tells its columns only when it has as many as the one above. */
function below({ lines }: Form, { line, cell }: Field): string[][] {
  const [row, next = []] = [lines[line]!, lines[line + 1]]
  const under = next.length === row.length || row.length === 1 ? next[cell] : undefined
  const label = (under ?? next[0])?.value ? undefined : (under ?? next[0])?.labels[0]
  if (label?.words[0] === 'groove' && (under || cell === 0)) return label.values.length ? [label.values] : []
  if (row.length === 1) return oneBelowTheOther(lines, line)
  // 'Thickness of test coupon:   Shielding: Argon' over '0.500"': a narrow cell broke behind its label.
  const isOnlyBlank = row.every(({ labels }, at) => (at === cell) !== Boolean(labels.at(-1)?.values.length))
  if (isOnlyBlank && next.length === 1 && next[0]!.value && !next[0]!.labels.length) return [[next[0]!.value]]
  return under?.value ? [[under.value]] : []
}

/** The text of a Word table has each cell on its line. */
function oneBelowTheOther(lines: Cell[][], line: number): string[][] {
  const isBare = (row?: Cell[]) =>
    row?.length === 1 && !SECTION.test(row[0]!.text) && !row[0]!.value && !row[0]!.labels.at(-1)!.values.length
  const isTitle = (row: Cell[]) => isLabelled(row[0]!.labels[0]!.words, TITLES)
  const { labels, last, values } = labelsAround(
    line,
    at => isBare(lines[at]) && (at > line || !isTitle(lines[at]!)),
    at => Boolean(lines[at]?.[0]?.value),
  )
  const own = values === labels ? lines[line + labels] : line === last && values ? lines[line + 1] : undefined
  return own ? [[own[0]!.value]] : []
}

/** "3. Root cause" heads its own lines, also when nothing is written there. */
const SECTION = /^(?:\d{1,2}[.)]|[A-H]\.)\s/

const TITLES: readonly Wording[] = [
  ['procedure spec', 'weld wps'],
  ['nonconformance report'],
  ['record', 'procedure weld welder qualification performance test'],
]
