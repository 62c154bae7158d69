// The processes of a qualified procedure, each with its filler metal and deposit.
import { processesInField } from '../../../trade/processes.ts'
import { awsClasses } from '../../../trade/written-values.ts'
import { cellsOf, type Form, valueFor, type Wording } from './fields.ts'
import { valueCells } from './lines.ts'
import { processTables } from './process-table.ts'
import { greatestThickness } from './thickness.ts'
import { processesAbove, ticked } from './tick-boxes.ts'

export interface PqrProcessRead {
  /**
   * Empty when no process could be read but a filler was; an entry with neither is dropped.
   */
  process: string
  /** Empty when the record does not tell. */
  type: 'Manual' | 'Semi-automatic' | 'Machine' | ''
  filler: string
  fNo: string
  /** As written. */
  size: string
  /** Deposited weld metal in inches. */
  deposit: string
}

const PROCESS: readonly Wording[] = [['process', 'weld']]
const CLASS: readonly Wording[] = [['class', 'aws sfa filler metal electrode no'], ['aws no']]
const F_NUMBER: readonly Wording[] = [['f-no', 'filler metal']]
const DEPOSIT: readonly Wording[] = [['deposit thk', 'weld metal'], ['weld metal thk']]
const SIZE: readonly Wording[] = [['size filler', 'metal'], ['size electrode']]
/**
 * The looser wordings serve table columns alone; inRows keeps to SIZE and DEPOSIT.
 */
const SIZE_IN_TABLE: readonly Wording[] = [...SIZE, ['size'], ['dia', 'filler electrode wire']]
const DEPOSIT_IN_TABLE: readonly Wording[] = [...DEPOSIT, ['deposit', 'max']]
const FILLER: readonly Wording[] = [['filler', 'metal material'], ['electrode']]
const TYPE: readonly Wording[] = [['type', 'weld process'], ['mode']]

export function processesOf(form: Form, lines: string[]): PqrProcessRead[] {
  // Only undefined, when no table qualifies, leads on to the separate fields.
  return inTable(form) ?? inRows(form, lines)
}

/** "Process   Type   AWS class   F-No   Size   Deposit" over a line for each process. */
function inTable(form: Form): PqrProcessRead[] | undefined {
  // One row with no AWS class, or with two, rules out the whole table and the next is tried. The
  // assertion on the first class below rests on this.
  const table = processTables(form).find(rows => rows.every(({ under }) => awsClasses(under(CLASS)).length === 1))
  const read = table?.map(({ process, under }) => ({
    process,
    type: typeOf(under(TYPE)),
    filler: awsClasses(under(CLASS))[0]!,
    fNo: /\d+/.exec(under(F_NUMBER))?.[0] ?? '',
    size: under(SIZE_IN_TABLE),
    deposit: greatestThickness(under(DEPOSIT_IN_TABLE)),
  }))
  // A table of passes names most of them more than once.
  return read?.filter(
    ({ process, filler }, at) => at === read.findIndex(one => one.process === process && one.filler === filler),
  )
}

/**
 * Reads each field apart from the others and matches values to processes by position, so the order
 * of processes decides which filler, F-number, size and deposit each gets.
 */
function inRows(form: Form, lines: string[]): PqrProcessRead[] {
  const named = cellsOf(form, PROCESS, cells => processesInField(ticked(cells.join('   '))).length > 0).join('   ')
  const processes = named ? processesInField(ticked(named)) : processesAbove(lines, 0, 12)
  // At least 1, so that a form naming no process can still give one filler through the blank
  // process below.
  const count = Math.max(processes.length, 1)
  const row = (wordings: readonly Wording[]) => forEach(valueCells(cellsOf(form, wordings, () => true)), count)
  const classes = row(CLASS)
  const fNumbers = row(F_NUMBER)
  const deposits = row(DEPOSIT)
  const sizes = row(SIZE)
  const fillerLine = valueFor(form, FILLER, value => awsClasses(value).length > 0)
  // The type may be written in the process field itself. "Manual / Machine" is dealt out in order,
  // while a lone "Manual" goes to both of two processes, as the missing second part falls back to
  // the whole text.
  const types = typesIn(form) || named
  return (processes.length ? processes : [''])
    .map((process, at) => ({
      process,
      type: typeOf(types.split(/\s*\/\s*|,/).filter(isType)[at] ?? types),
      filler: awsClasses(classes[at])[0] ?? fillerIn(fillerLine, process, at),
      fNo: /\d+/.exec(fNumbers[at] ?? '')?.[0] ?? fNumberIn(fillerLine, at, count),
      size: sizes[at] ?? '',
      deposit: greatestThickness(deposits[at] ?? ''),
    }))
    .filter(read => read.process || read.filler)
}

const isType = (value: string): boolean => typeOf(value) !== ''

/** "Manual", or one for each process. */
export const typesIn = (form: Form): string => valueFor(form, TYPE, isType)

/** One value for each process, or none: with one missing nobody can tell whose the others are. */
function forEach(cells: string[], count: number): string[] {
  if (cells.length === count) return cells
  // "5.28 5.5", "ER80S-B2 / E8018-B2"
  const parted = [/\s+[/+]\s+|\s*[,;&]\s*|\s+and\s+/i, /\s+/].map(gap => cells[0]?.split(gap) ?? [])
  // The bare space is tried last: for two processes "ER80S-B2 / E8018-B2" parts at the slash, and
  // "5.28 5.5" only at the space. An empty list sends class and F-number to the filler line, and
  // leaves size and deposit empty.
  return (cells.length === 1 && parted.find(values => values.length === count)) || []
}

function typeOf(text: string): PqrProcessRead['type'] {
  const written = ticked(text)
  // Must come before the next test, since "Semi-automatic" also contains "automatic".
  if (/semi/i.test(written)) return 'Semi-automatic'
  if (/machine|mechani[sz]ed|automatic|orbital/i.test(written)) return 'Machine'
  return /manual/i.test(written) ? 'Manual' : ''
}

function fillerIn(line: string, process: string, at: number): string {
  const classes = awsClasses(line)
  // A lone class is offered to every process and then checked: "ER70S-2" stays with GTAW but is
  // blanked for SMAW. With no process known, nothing is blanked.
  const filler = classes[at] ?? classes[0] ?? ''
  // Covered electrodes are for SMAW alone, bare wire is for the others.
  const isCovered = /^E\d{4,5}(?!\d)|-1[5-8]$/.test(filler)
  const isBare = /^E[RC]/.test(filler)
  return (process === 'SMAW' ? isBare : process && isCovered) ? '' : filler
}

function fNumberIn(line: string, at: number, count: number): string {
  const numbers = [...line.matchAll(/F[- ]?No\.?\s*:?\s*(\d{1,2})/gi)].map(found => found[1]!)
  // "F-No. 6, F-No. 4" gives two processes 6 and 4; a single number for two gives neither.
  return numbers.length === count ? numbers[at]! : ''
}
