// Tells which columns of a result table hold the weld, its drawing and its result, and reads a row's result.
import type { ExamResult } from '../../welding/common/records.ts'
import { resultOf, standing } from './results.ts'

/** Places among the headers; -1 for a column that the table lacks. */
export interface ResultColumns {
  /** Columns to be ticked. */
  accept: number
  reject: number
  /** Columns that hold a result in words. */
  results: number[]
}

// Each list goes from the surest name to the vaguest: an item number is the weld's only when nothing else is.
const WELD = [/\b(?:weld|joint)\s*(?:no|number|#|id)/i, /^(?:weld|joint|jt|wn|w\/n)\b|^id$/i, /^item\b/i]
const NOT_WELD = /type|size|length|thk|process|date/i
const DRAWING = [/drawing|dwg|\biso\b|isometric/i, /line\s*(?:no|number|\/)/i]
const ACCEPT = [/^(?:acc|accept|accepted|acceptable)\.?$|^(?:sat|satisfactory|pass)$/i]
const REJECT = [/^(?:rej|reject|rejected)\.?$|^(?:unsat|unsatisfactory|fail|repair)$/i]
const RESULT =
  /result|final|disposition|eval|status|acc\.?\s*\/\s*rej|\ba\s*\/\s*r\b|accept\s*\/\s*reject|interpretation/i

export const weldColumn = (headers: readonly string[]): number =>
  columnFor(headers, WELD, header => !NOT_WELD.test(header))

export const drawingColumn = (headers: readonly string[], weld: number): number =>
  columnFor(headers, DRAWING, (_, index) => index !== weld)

export function resultColumns(headers: readonly string[], weld: number): ResultColumns {
  const reject = columnFor(headers, REJECT, (_, index) => index !== weld)
  return {
    reject,
    // Without a column for rejects, "Pass" counts the runs of the weld.
    accept: columnFor(headers, ACCEPT, header => reject !== -1 || !/^pass$/i.test(header)),
    results: headers.flatMap((header, index) => (index !== weld && RESULT.test(header) ? [index] : [])),
  }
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

export function resultOfRow(cells: readonly string[], { accept, reject, results }: ResultColumns): ExamResult {
  if (isMarked(cells[reject])) return 'Reject'
  if (isMarked(cells[accept])) return resultOf(cells[accept]) || 'Accept'
  return results.map(index => resultOf(cells[index])).reduce(standing, '')
}

/** Ticked, crossed or filled in; an empty field often holds a dash, a zero or "N/A". */
const isMarked = (cell = '') => /\S/.test(cell) && !/^(?:n\.?\/?a\.?|[-–—]+|no|none|nil|0|[□☐])$/i.test(cell.trim())
