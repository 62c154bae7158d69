// Reads what a welder's test qualifies for, process by process: from a table with a row or a column for each
// process, or from a form that names them all in one cell.
import { normProcesses, processesInField } from '../../../trade/processes.ts'
import { fNumberRanges } from '../../../trade/written-values.ts'
import { cellsOf, type Form, readForm, rowsOf, type Wording } from './fields.ts'
import { cols, isMetric, withUnit } from './lines.ts'
import { diameterOf } from './pipe-diameter.ts'
import { headedColumns, processColumns, rangesOf } from './process-columns.ts'
import { processTables } from './process-table.ts'
import { greatestThickness, thicknessRange } from './thickness.ts'
import { ticked } from './tick-boxes.ts'

export interface QualifiedProcess {
  process: string
  /** Inches; only where the form names a range. */
  minThk?: string
  /** Inches, or "Unlimited". */
  maxThk: string
  diaQual: string
  positions: string
  fNo: string
}

const PROCESS: readonly Wording[] = [['process', 'weld type no followed qualified variables']]
const DEPOSIT: readonly Wording[] = [
  ['deposit thk', 'weld metal max range process qualified each'],
  ['weld metal thk', 'max range qualified'],
  ['weld thk', 'max range qualified'],
  ['max thk', 'weld metal range qualified'],
  ['thk range', 'qualified weld metal'],
  ['thk qualified', 'weld metal'],
  ['deposit', 'weld metal max range qualified'],
]
/** Beside the column of what was welded. */
const DEPOSIT_QUALIFIED: readonly Wording[] = [
  ['thk qualified', 'weld metal deposit max range'],
  ['max thk', 'weld metal deposit range'],
  ['thk range', 'weld metal deposit'],
]
const BASE_METAL: readonly Wording[] = [
  ['thk', 'plate pipe groove base metal material wall range qualified test piece group'],
]
const F_NUMBER: readonly Wording[] = [['f-no', 'filler metal electrode range qualified tested']]
const POSITION: readonly Wording[] = [['position', 'weld range qualified groove']]
const DIAMETER: readonly Wording[] = [
  ['dia', 'pipe outside range qualified od'],
  ['od', 'pipe range qualified'],
]

export function qualifiedProcesses(form: Form, lines: string[]): QualifiedProcess[] {
  const tables = tableForEach(form, lines)
  if (!tables) return inRows(form) ?? inColumns(form, lines) ?? together(form, lines)
  return tables.flatMap(table =>
    qualifiedProcesses(readForm(table), table).map(row => ({ ...row, diaQual: row.diaQual || diameterOf(table) })),
  )
}

/** Some forms repeat all their variables for each process, one table below the other. */
function tableForEach(form: Form, lines: string[]): string[][] | null {
  const starts = rowsOf(form, PROCESS).filter(({ cells }) => isProcess(cells))
  const processes = starts.map(({ cells }) => processesInField(ticked(cells.at(-1)!)))
  if (starts.length < 2 || processes.some(named => named.length !== 1)) return null
  if (new Set(processes.flat()).size < starts.length) return null
  return starts.map(({ field }, at) => lines.slice(field.line, starts[at + 1]?.field.line))
}

/** "Process   F-No.   Position   Max. thickness" over a line for each process. */
function inRows(form: Form): QualifiedProcess[] | null {
  // A single line may tell of the test rather than of the range.
  const table = processTables(form).find(rows => rows.length > 1 || rows[0]!.under(DEPOSIT))
  return (
    table?.map(({ process, under }) => ({
      process,
      ...walls(under(DEPOSIT_QUALIFIED) || under(DEPOSIT)),
      diaQual: under(DIAMETER),
      positions: under(POSITION),
      fNo: fNumberRanges(under(F_NUMBER)).join(', '),
    })) ?? null
  )
}

/** One entry for each process, or nothing when the form is no such table. */
function inColumns(form: Form, lines: string[]): QualifiedProcess[] | null {
  const named = cellsOf(form, PROCESS, cells => cells.length > 1 && isProcess(cells))
  const columns = processColumns(named) ?? headedColumns(lines)
  if (!columns) return null
  const ranges = (wordings: readonly Wording[]) => {
    // "Position: 6G" may stand above the table, too.
    const rows = rowsOf(form, wordings).filter(({ cells }) => rangesOf(cells, columns).length > 0)
    return rangesOf(rangeAmong(rows)?.cells ?? [], columns)
  }
  const deposits = rangesOf(deposit(form, columns.processes.length), columns)
  const fNumbers = ranges(F_NUMBER)
  const diameters = ranges(DIAMETER)
  const places = lines
    .filter(line => /^(?:groove|fillet)\s?[-–—]\s?\w/i.test(line))
    .map(line => rangesOf(cols(line).slice(1), columns))
  const positions = places.length ? places : [ranges(POSITION)]
  if (!deposits.length && !positions.flat().length) return null
  return columns.processes.map((process, at) => ({
    process,
    ...walls(deposits[at] ?? ownDeposit(process, at, lines)),
    diaQual: diameters[at] ?? '',
    positions: joinPositions(positions.map(row => row[at] ?? '')),
    fNo: fNumberRanges(fNumbers[at] ?? '').join(', '),
  }))
}

function walls(text: string): Pick<QualifiedProcess, 'minThk' | 'maxThk'> {
  // '24" dia. and over' stands under the thickness of pipe.
  if (/\bdia/i.test(text)) return { maxThk: '' }
  const [least] = thicknessRange(text) ?? []
  return { ...(least && { minThk: least }), maxThk: greatestThickness(text) }
}

const isProcess = (cells: string[]) => processesInField(ticked(cells.join('   '))).length > 0

function joinPositions(positions: string[]): string {
  if (positions.length > 0 && positions.every(position => /^all$/i.test(position))) return 'All'
  return [...new Set(positions)].filter(position => !/^(?:-|none|n\/a|)$/i.test(position)).join(', ')
}

/** Forms that name all processes in one cell, and each one's deposit on a line of its own or in one cell too. */
function together(form: Form, lines: string[]): QualifiedProcess[] {
  const cells = cellsOf(form, PROCESS, isProcess)
  // The last one is the range; boxes stand in several cells.
  const isBoxes = cells.some(cell => /[☐☒]/.test(cell))
  const isNamed = (cell: string) => processesInField(cell).length > 0
  // A test with flux-cored wire, 136, may cover 138, which is only a part of what others call GMAW.
  const isByNumber = cells.some(cell => /\b136\b.*\b138\b/.test(cell))
  const range = isBoxes ? cells.join('   ') : ((isByNumber ? cells.find(isNamed) : cells.findLast(isNamed)) ?? '')
  const processes = processesInField(ticked(range))
  const fNumbers = fNumberRanges(lastCell(form, F_NUMBER) || besideFiller(lines))
  const positions = positionsQualified(form)
  return processes.map((process, at) => {
    const fNo =
      ownFNumber(lines, process) || (processes.length > 1 ? (fNumbers[at] ?? fNumbers[0] ?? '') : fNumbers.join(', '))
    // Bare wire is F-No. 6, covered electrodes never are (QW-432).
    const isWire = process === 'SMAW' && fNo === '6'
    const thickness = walls(
      ownDeposit(process, at, lines) || partOf(ofGroove(deposit(form, 1)), process, at, processes.length),
    )
    return { process, ...thickness, diaQual: '', positions, fNo: isWire ? '' : fNo }
  })
}

/** "F No. SMAW   4   F1 thru F4", "GTAW F-No.   6   6" */
function ownFNumber(lines: string[], process: string): string {
  const isOwn = ([name = '', ...values]: string[]) =>
    values.length > 0 && /\bF-?(?:No\b|#)/i.test(name) && normProcesses(name).join() === process
  return fNumberRanges(lines.map(cols).find(isOwn)?.at(-1) ?? '').join(', ')
}

/** "Filler: ER308L  F-6" */
const besideFiller = (lines: string[]): string =>
  lines.map(line => /^(?:filler|electrode)\b.*?\b(F-?[1-6])\b/i.exec(line)?.[1]).find(Boolean) ?? ''

/** What was used may stand on lines of its own, above what it qualifies for. */
const rangeAmong = (rows: ReturnType<typeof rowsOf>) =>
  rows.find(({ field }) => field.words.includes('qualified')) ?? rows[0]

const lastCell = (form: Form, wordings: readonly Wording[]): string =>
  rangeAmong(rowsOf(form, wordings))?.cells.at(-1) ?? ''

/**
 * The cells of the qualified deposit, for AWS tests those of the base metal. What was welded stands before its
 * range, or on a line of its own: alone it tells nothing of the range.
 */
function deposit(form: Form, processes: number): string[] {
  const rows = [DEPOSIT, BASE_METAL].flatMap(wordings => rowsOf(form, wordings))
  const isRange = ({ field, cells }: (typeof rows)[number]) =>
    cells.length >= 2 * processes ||
    field.words.some(word => /^(?:range|qualified|max|group)$/.test(word)) ||
    cells.some(cell => /\bmax|unlimit|\bup to\b|\dt\b/i.test(cell) || thicknessRange(cell))
  return rows.find(isRange)?.cells ?? []
}

/** The range for fillet welds stands behind that for grooves, and allows more. */
const ofGroove = (cells: string[]): string => cells.find(cell => thicknessRange(cell)) ?? cells.at(-1) ?? ''

/** "3.0 to 6.0 / 3.0 to 8.2" for two processes, or "141: 3.0 to 6.0; 111: 3.0 to 8.2". */
function partOf(cell: string, process: string, at: number, count: number): string {
  const named = cell.split(/[;,/] /).map(part => part.split(/: ?/))
  const own = named.find(([name, range]) => range && processesInField(name).join() === process)
  if (own) return own[1]!
  const parts = count > 1 ? cell.split(/\s+\/\s+/) : [cell]
  return parts.length === count ? parts[at]! : ''
}

/** "SMAW   0.278 in.   0.556 in." or "Process 2   3 layers minimum   0.278 in.   0.556 in." */
function ownDeposit(process: string, at: number, lines: string[]): string {
  // "Thickness: GTAW 6 mm, SMAW 16 mm"
  const together = new RegExp(String.raw`\b${process}\W{1,3}(?:max\.? |up to )?([\d.,/-]+ ?(?:mm|in\b|"))`, 'i')
  const ofAll = lines
    .filter(line => /\bth(?:ickness|k)\b/i.test(line))
    .flatMap(cols)
    .find(cell => normProcesses(cell).length > 1 && together.test(cell))
  if (ofAll) return together.exec(ofAll)![1]!
  // "Qualified: GTAW up to .250"   SMAW up to .438""
  const isStated = (cell: string) => cell.length <= 40 && normProcesses(cell).join() === process
  const stated = lines.flatMap(cols).find(cell => isStated(cell) && /\bup to [.\d]/i.test(cell))
  if (stated) return stated.replace(/^.*?(?=\bup to)/i, '')
  const numbered = new RegExp(String.raw`^process\s(?:no\.?\s)?${at + 1}\s.*\blayers?\b`, 'i')
  const isOwnRow = (line: string) =>
    normProcesses(line).join() === process &&
    (/\b(?:in|mm|layers?|max)\b|unlimit/i.test(line) || /\b(?:th(?:ickness|k)|deposit)\b.*\d["”″]/i.test(line)) &&
    !/welding\s+process|\bWPS\b|coupon|base\s+metal|dia(?:m|\b)/i.test(line)
  // "GTAW thickness deposited   3 mm" tells what was welded.
  const isRange = (line: string) =>
    !/\bdeposit(?:ed)?\b/i.test(line) || cols(line).length > 2 || /max|up to|unlimit|qualif|range|[≤<]/i.test(line)
  const line = lines.find(line => isOwnRow(line) && isRange(line)) ?? lines.find(line => numbered.test(line)) ?? ''
  const cells = cols(line)
  const unit = isMetric(lines.join('\n')) ? '(mm)' : cells[0]
  return withUnit((cells.at(-1) ?? '').replace(/\d+\s*layers?/i, ''), unit)
}

const IS_POSITION = /\b(?:[1-6][GF]R?|P[A-HJK]|[HJ]-L045|all|any|flat|horizontal|vertical|overhead|[FHVO])\b/i

/** Test and range stand side by side; a position alone may be that of the test, unless none else is named. */
function positionsQualified(form: Form): string {
  const tested = rowsOf(form, [['position tested'], ['position test']]).filter(({ cells }) => cells.length > 1)
  const rows = [...rowsOf(form, POSITION), ...tested].filter(({ cells }) => IS_POSITION.test(cells.at(-1)!))
  const range = rows.find(({ field, cells }) => cells.length > 1 || field.words.includes('qualified'))
  const position = (range ?? rows.at(-1))?.cells.findLast(cell => IS_POSITION.test(cell)) ?? ''
  // "Roll ☐ Fixed ☒ 6G"
  return /[☐☒]/.test(position) ? (position.match(/\b[1-6][GF]R?\b/g) ?? []).join(', ') : position
}
