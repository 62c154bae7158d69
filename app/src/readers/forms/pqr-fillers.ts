// The processes of a qualified procedure, each with its filler metal and deposit.
import { normProcesses } from '../processes.ts'
import { after, CLASSIFICATION_ROW, procRow, spaced } from './lines.ts'
import { greatestThickness } from './thickness.ts'
import { processesAbove, ticked } from './tick-boxes.ts'
import { awsClasses } from './values.ts'

export interface PqrProcessRead {
  process: string
  type: 'Manual' | 'Semi-automatic' | 'Machine'
  filler: string
  fNo: string
  /** As written. */
  size: string
  /** Deposited weld metal in inches. */
  deposit: string
}

const F_ROW = spaced(/(?:^|\s{3})(?:filler metal)? F-? (?:no\.?|number)/)
/**
 * The alternatives must stay in their group: DEPOSIT_ROW puts ^ before this source, and without
 * the group it would bind to the first one alone.
 */
const DEPOSIT = /(?:deposit(?:ed)?(?: weld metal)?|weld metal|weld deposit) thickness/
const DEPOSIT_ROW = spaced(new RegExp(`^${DEPOSIT.source}`))
const SIZE_ROW = spaced(/^size of (?:filler|electrode) (?:metals?)?/)

/**
 * Values are matched to processes by position: the second cell of a row belongs to the second
 * process. Where a row gives nothing, filler and F-number fall back to the text beside the filler
 * label.
 */
export function processesOf(lines: string[]): PqrProcessRead[] {
  const named = normProcesses(ticked(after(lines, /welding process(?:es|\(es\))?|process(?:es|\(es\))?/)))
  const processes = named.length ? named : processesAbove(lines, 0, 12)
  // At least one, so that a form whose process was not found can still yield its filler.
  const count = Math.max(processes.length, 1)
  const row = (label: RegExp) => forEach(procRow(lines, label, count), count)
  const classes = row(CLASSIFICATION_ROW)
  const fNumbers = row(F_ROW)
  const deposits = row(DEPOSIT_ROW)
  const sizes = row(SIZE_ROW)
  const fillerLine = after(lines, /filler(?: metal)?|electrode/)
  const types = after(lines, /types?|mode/, value => /manual|semi|machine|auto/i.test(value))
  // A single thickness cannot be shared out among several processes, so it counts for one alone.
  const deposit = count === 1 ? after(lines, DEPOSIT) : ''
  return (processes.length ? processes : [''])
    .map((process, at) => ({
      process,
      type: typeOf(types.split(/\s*\/\s*|,/)[at] ?? types),
      filler: awsClasses(classes[at])[0] ?? fillerIn(fillerLine, process, at),
      fNo: /\d+/.exec(fNumbers[at] ?? '')?.[0] ?? fNumberIn(fillerLine, at, count),
      size: sizes[at] ?? '',
      deposit: greatestThickness(deposits[at] ?? deposit),
    }))
    .filter(read => read.process || read.filler)
}

/** One value for each process, or none: with one missing nobody can tell whose the others are. */
function forEach(cells: string[], count: number): string[] {
  // A slash parts values only with blanks around it: "6 / 4" becomes two, while "1/8" stays a
  // fraction.
  const values = cells.length === 1 && count > 1 ? cells[0]!.split(/\s+\/\s+|\s*[,;&]\s*|\s+and\s+/i) : cells
  return values.length === count ? values : []
}

function typeOf(text: string): PqrProcessRead['type'] {
  // Tested first, because "semi-automatic" also contains "automatic" and would pass for Machine
  // below.
  if (/semi/i.test(text)) return 'Semi-automatic'
  return /machine|automatic/i.test(text) ? 'Machine' : 'Manual'
}

/**
 * With fewer classes than processes the first one is tried for the rest, and dropped where it does
 * not suit: a lone "ER70S-2" is kept for GTAW but left empty for SMAW.
 */
function fillerIn(line: string, process: string, at: number): string {
  const classes = awsClasses(line)
  const filler = classes[at] ?? classes[0] ?? ''
  // Covered electrodes are for SMAW alone, bare wire is for the others.
  const isCovered = /^E\d{4,5}(?!\d)|-1[5-8]$/.test(filler)
  const isBare = /^E[RC]/.test(filler)
  // Without a process there is nothing to contradict, so the filler is kept.
  return (process === 'SMAW' ? isBare : process && isCovered) ? '' : filler
}

function fNumberIn(line: string, at: number, count: number): string {
  const numbers = [...line.matchAll(/F[- ]?No\.?\s*:?\s*(\d{1,2})/gi)].map(found => found[1]!)
  // Two numbers for one process are as useless as one for two: unless the counts agree, the result
  // is empty.
  return numbers.length === count ? numbers[at]! : ''
}
