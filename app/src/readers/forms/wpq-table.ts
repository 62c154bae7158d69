// Reads the ranges qualified from a welder's test record that has a column for each process.

import { normProcesses } from '../processes.ts'
import { cols, lineOf, spaced, valueCells } from './lines.ts'
import { greatestThickness } from './thickness.ts'
import { fNumberRanges } from './values.ts'

export interface QualifiedProcess {
  process: string
  /** Inches, or "Unlimited". */
  maxThk: string
  positions: string
  fNo: string
}

export const DEPOSIT_ROW = spaced(/^(?:weld deposit|deposit(?:ed)? (?:weld metal)?) thickness/)

export const F_NUMBER = /(?<!\w)F-?\s?(?:number|no\b\.?)(?:\(?s\)?)?/i

/** One entry for each process, or nothing when the form is no such table. */
export function wpqTable(lines: string[]): QualifiedProcess[] | null {
  const columns = processColumns(cols(lineOf(lines, /^welding\s+process/i)).slice(1))
  if (!columns) return null
  const ranges = (row: string) => rangesOf(row, columns)
  const deposits = ranges(lineOf(lines, DEPOSIT_ROW))
  const fNumbers = ranges(lineOf(lines, F_NUMBER))
  const positions = lines.filter(line => /^(?:groove|fillet)\s*[-–—]/i.test(line)).map(ranges)
  if (!deposits.length && !positions.length) return null
  return columns.processes.map((process, at) => ({
    process,
    maxThk: greatestThickness(deposits[at] ?? ''),
    positions: joinPositions(positions.map(row => row[at] ?? '')),
    fNo: fNumberRanges(fNumbers[at] ?? '').join(', '),
  }))
}

interface Columns {
  processes: string[]
  /** Test value and range stand side by side for each process, not all values before all ranges. */
  inPairs: boolean
}

function processColumns(cells: string[]): Columns | null {
  const named = cells.map(normProcesses).filter(codes => codes.length > 0)
  const codes = named.flat()
  // A cell with two processes has no column for either.
  if (codes.length < 2 || codes.length > named.length) return null
  const half = codes.slice(0, codes.length / 2)
  if (codes.length % 2 === 0 && half.every((code, at) => code === codes[half.length + at])) {
    return { processes: half, inPairs: false }
  }
  const firsts = codes.filter((_, at) => at % 2 === 0)
  const inPairs = codes.length % 2 === 0 && firsts.every((code, at) => code === codes[2 * at + 1])
  return { processes: inPairs ? firsts : codes, inPairs }
}

/** The ranges of a row; none when a blank cell leaves it open which values are there. */
function rangesOf(row: string, { processes, inPairs }: Columns): string[] {
  const cells = valueCells(cols(row).slice(1)).filter(cell => !/^\(actual/i.test(cell))
  const count = processes.length
  if (cells.length !== count && cells.length < 2 * count) return []
  return inPairs && cells.length > count ? cells.slice(-2 * count).filter((_, at) => at % 2 === 1) : cells.slice(-count)
}

function joinPositions(positions: string[]): string {
  if (positions.length > 0 && positions.every(position => /^all$/i.test(position))) return 'All'
  return [...new Set(positions)].filter(position => !/^(?:-|none|n\/a|)$/i.test(position)).join(', ')
}
