// Tells which columns of a result table hold the weld, its drawing and its result, and reads a row's result.
import type { ExamResult } from '../../welding/common/records.ts'
import { resultInWords, resultOf, standing } from './results.ts'

/** Places among the headers; -1 for a column that the table lacks. */
export interface ResultColumns {
  /** Columns to be ticked. */
  accept: number
  reject: number
  /** Columns that hold a result in words. */
  results: number[]
  /** The number of the repair that was examined: R1, or 1. */
  repair: number
  /** Columns in which a result may hide when the others hold none. */
  remarks: number[]
}

// Each list goes from the surest name to the vaguest: an item number is the weld's only when nothing else is.
const WELD = [/\b(?:weld|joint)\s*(?:no|number|#|id)/i, /^(?:weld|joint|jt|wn|w\/n)\b|^id$/i, /^item\b/i]
const NOT_WELD = /type|size|length|thk|process|date/i
const DRAWING = [/drawing|dwg|\biso\b|isometric/i, /line\s*(?:no|number|\/)/i]
const ACCEPT = [/^(?:acc|accept|accepted|acceptable)\.?$|^(?:sat|satisfactory|pass)$/i]
const REJECT = [/^(?:rej|reject|rejected)\.?$|^(?:unsat|unsatisfactory|fail|repair)$/i]
const RESULT =
  /result|final|disposition|eval|status|acc\.?\s*\/\s*rej|\ba\s*\/\s*r\b|accept\s*\/\s*reject|interpretation/i

const REPAIR = [/^rep(?:air)?s?\b\.?(?: ?(?:no|number|cycle)\b\.?| ?#)?$/i]
const REMARKS = /remark|comment|note|observ|indication|defect|discontinuit|finding/i

export const weldColumn = (headers: readonly string[]): number =>
  columnFor(headers, WELD, header => !NOT_WELD.test(header))

export const drawingColumn = (headers: readonly string[], weld: number): number =>
  columnFor(headers, DRAWING, (_, index) => index !== weld)

export function resultColumns(headers: readonly string[], weld: number): ResultColumns {
  const others = (pattern: RegExp) =>
    headers.flatMap((header, index) => (index !== weld && pattern.test(header) ? [index] : []))
  const reject = columnFor(headers, REJECT, (_, index) => index !== weld)
  const letters = headers.findIndex((header, index) => header === 'A' && headers[index + 1] === 'R')
  const results = others(RESULT)
  return {
    // Without a column for rejects, "Pass" counts the runs of the weld.
    accept: letters === -1 ? columnFor(headers, ACCEPT, header => reject !== -1 || !/^pass$/i.test(header)) : letters,
    reject: letters === -1 ? reject : letters + 1,
    results,
    repair: columnFor(headers, REPAIR),
    remarks: others(REMARKS).filter(index => !results.includes(index)),
  }
}

/** Parts a row into its blocks: narrow tables are printed two or three times across the page, with the same headers. */
export function blocksOf(headers: readonly string[]): <Cell>(row: readonly Cell[]) => Cell[][] {
  const labels = headers.map(header => header.toLowerCase())
  const second = labels.indexOf(labels[0]!, 1)
  const isRepeated =
    second > 1 && labels.length % second === 0 && labels.every((label, at) => label === labels[at % second])
  const width = isRepeated ? second : labels.length
  return row => Array.from({ length: labels.length / width }, (_, at) => row.slice(at * width, (at + 1) * width))
}

/** The place of the first header that fits the first pattern that any header fits; -1 without one. */
export function columnFor(
  headers: readonly string[],
  patterns: readonly RegExp[],
  mayBe: (header: string, index: number) => boolean = () => true,
): number {
  for (const pattern of patterns) {
    const found = headers.findIndex((header, index) => pattern.test(header.trim()) && mayBe(header, index))
    if (found !== -1) return found
  }
  return -1
}

export function resultOfRow(cells: readonly string[], columns: ResultColumns): ExamResult {
  const isRepair =
    /^R?[1-9]$/i.test(cells[columns.repair]?.trim() ?? '') ||
    columns.results.some(at => /\bR[1-9]\b/.test(cells[at] ?? ''))
  if (isMarked(cells[columns.reject]) && !(isRepair && columns.reject === columns.repair)) return 'Reject'
  const stated = isMarked(cells[columns.accept])
    ? resultOf(cells[columns.accept]) || 'Accept'
    : columns.results.map(index => resultOf(cells[index])).reduce(standing, '')
  if (stated === 'Reject') return stated
  const said = resultInWords(columns.remarks.map(index => cells[index]).join('; '))
  if (stated === '') return said
  return isRepair || said === 'Repaired - Accept' ? 'Repaired - Accept' : stated
}

/** Ticked, crossed or filled in; an empty field often holds a dash, a zero or "N/A". */
const isMarked = (cell = '') => /\S/.test(cell) && !/^(?:n\.?\/?a\.?|[-–—]+|no|none|nil|0|[□☐])$/i.test(cell.trim())
