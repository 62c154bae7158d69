// Many forms are tables without a colon: labels head columns, or stand in the cell before their value.
// Both are written out as "Label: value", so that they read as on any other form.
import { labelsAround } from '../labels-over-values.ts'
import { type LabelRow, labelTest } from './form-labels.ts'

export function writeOutCells(
  text: string,
  labels: readonly LabelRow[],
  stops: readonly RegExp[] = [],
  numbered = false,
): string {
  const isLabel = labelTest(labels, stops, numbered)
  const rows = text.split('\n').map(line => ({ line, cells: cellsOf(line) }))
  const written: string[] = []
  for (let at = 0; at < rows.length; at++) {
    const { line, cells } = rows[at]!
    const below = rows[at + 1]?.cells.length ? at + 1 : at + 2
    const values = rows[below]?.cells ?? []
    const list = listBelow(rows, at, isLabel)
    if (isHeading(cells, isLabel) && values.length === cells.length && !values.some(isLabel)) {
      written.push(...cells.map((label, column) => pair(label, values[column]!)))
      at = below
    } else if (list.length > 0) {
      written.push(...list.map(([label, value]) => pair(label, value)))
      at += 2 * list.length - 1
    } else {
      const isInList = [at - 1, at, at + 1].filter(near => isField(rows[near]?.cells ?? [], isLabel)).length > 1
      written.push(joinPairs(line, cells, isLabel, isInList))
    }
  }
  return written.join('\n')
}

const cellsOf = (line: string): string[] =>
  line
    .split(/\s{3,}|[\t|]/)
    .map(cell => cell.trim())
    .filter(Boolean)

/** All labels of a row, one below the other, with the values that follow in the same order. */
function listBelow(
  rows: readonly { cells: string[] }[],
  at: number,
  isLabel: (cell: string) => boolean,
): [label: string, value: string][] {
  const cellOn = (line: number) => (rows[line]?.cells.length === 1 ? rows[line].cells[0]! : '')
  const { labels, values } = labelsAround(
    at,
    line => line >= at && isLabel(cellOn(line)),
    line => cellOn(line) !== '' && !isLabel(cellOn(line)),
  )
  const isList = labels > 1 && values >= labels && isLabel(cellOn(at))
  return isList
    ? Array.from({ length: labels }, (_, column) => [cellOn(at + column), cellOn(at + labels + column)])
    : []
}

const isHeading = (cells: string[], isLabel: (cell: string) => boolean): boolean =>
  cells.length > 1 && cells.filter(isLabel).length * 2 > cells.length

const pair = (label: string, value: string): string => `${label.replace(/:$/, '')}: ${value}`

/** A line that is a label and its value, as in a table whose first column names the fields. */
const isField = ([label = '', value = '', ...others]: string[], isLabel: (cell: string) => boolean): boolean =>
  others.length === 0 && value !== '' && isLabel(`${label}:`) && !isLabel(value)

/**
 * A single word after a label may be the next heading ("Description   Remarks"), so it is left alone, but not in a list
 * of such fields.
 */
function joinPairs(line: string, cells: string[], isLabel: (cell: string) => boolean, isInList: boolean): string {
  const isPair = cells.map((cell, at) => {
    const next = cells[at + 1] ?? ''
    // "Rework: cut out and weld again" is a value, "Date: 5 May" the next field.
    const [opening = '', ...others] = next.split(/:(?=\s|$)/)
    const isOther = others.length > 0 && (isLabel(opening) || !others.join('').trim())
    return !/:$/.test(cell) && isLabel(`${cell}:`) && (isInList || /\d|\S\s\S/.test(next)) && !isLabel(next) && !isOther
  })
  if (!isPair.includes(true)) return line
  return cells
    .map((cell, at) => (isPair[at] ? `${cell}: ` : `${cell}   `))
    .join('')
    .trimEnd()
}
