// Tells which columns of a form belong to which process, where each has its own for what was tested and what it qualifies.
import { normProcesses, processesInField } from '../../../trade/processes.ts'
import { cols, valueCells } from './lines.ts'

interface Columns {
  processes: string[]
  /** Test value and range stand side by side for each process, not all values before all ranges. */
  inPairs: boolean
}

export function processColumns(cells: string[]): Columns | null {
  const named = cells.map(processesInField).filter(codes => codes.length > 0)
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

const MOST_VARIABLES = 20

/** "GTAW   SMAW" over "Actual   Qualified   Actual   Qualified" */
export function headedColumns(lines: string[]): Columns | null {
  for (const [at, line] of lines.entries()) {
    const paired = processesInPairs(cols(line))
    if (paired.length > 1) return { processes: paired, inPairs: true }
    const processes = processesAcross(cols(line))
    if (processes.length < 2) continue
    const below = cols(lines[at + 1] ?? '').filter(cell => /\b(?:qualified|approved|range)\b/i.test(cell))
    if (below.length === processes.length) return { processes, inPairs: true }
    const rows = lines.slice(at + 1, at + 1 + MOST_VARIABLES).map(cols)
    const hasRange = rows.some(row => /\bqualified\b/i.test(row[0]!) && row.length === processes.length + 1)
    if (hasRange) return { processes, inPairs: false }
  }
  return null
}

/** "Variable   GTAW tested   GTAW qualified   GMAW tested   GMAW qualified" */
function processesInPairs(cells: string[]): string[] {
  const heads = cells.slice(cells.length % 2)
  const codes = heads.map(cell => (cell.length <= 24 ? normProcesses(cell).join() : ''))
  const arePairs = heads.every((cell, at) =>
    at % 2 === 0 ? /\b(?:tested|actual|used|test)\b/i.test(cell) : /\b(?:qualified|range|approved)\b/i.test(cell),
  )
  const firsts = codes.filter((_, at) => at % 2 === 0)
  return arePairs && firsts.every((code, at) => code && code === codes[2 * at + 1]) ? firsts : []
}

/** Each alone in its cell, behind a heading at most. */
function processesAcross(cells: string[]): string[] {
  const codes = cells.map(cell => (cell.length <= 12 ? normProcesses(cell) : []))
  const named = codes[0]?.length ? codes : codes.slice(1)
  return named.every(found => found.length === 1) && new Set(named.flat()).size === named.length ? named.flat() : []
}

/** The ranges of a row; none when a blank cell leaves it open which values are there. */
export function rangesOf(row: string[], { processes, inPairs }: Columns): string[] {
  const cells = valueCells(row).filter(cell => !/^\(actual/i.test(cell))
  const count = processes.length
  if (cells.length !== count && cells.length < 2 * count) return []
  return inPairs && cells.length > count ? cells.slice(-2 * count).filter((_, at) => at % 2 === 1) : cells.slice(-count)
}
