// Reads a welder's performance qualification record: who was tested, when, and
// what each process qualifies him or her for.
import type { ReaderResult } from '../document.ts'
import { marksOf, withFound } from '../found.ts'
import { normProcesses } from '../processes.ts'
import { dateAfter, findDate } from './dates.ts'
import { cellAfter, cols, formLines, notLabel, procRow, restOf } from './lines.ts'
import { diameterOf } from './pipe-diameter.ts'
import { greatestThickness } from './thickness.ts'
import { cleanId, firstLast, fNumberRanges } from './values.ts'
import { isPersonName, isStamp } from './welder-identity.ts'
import { DEPOSIT_ROW, F_NUMBER, type QualifiedProcess, wpqTable } from './wpq-table.ts'

/**
 * These lists give both the keys of the types and the marks to be set, so a field added here must
 * also be filled by `identityOf` or by the rows below.
 */
const IDENTITY = ['name', 'stamp', 'wpqNo', 'wpsFollowed', 'qualDate'] as const
const ROW_MARKS = ['process', 'maxThk', 'diaQual', 'positions', 'fNo'] as const
type Identity = Record<(typeof IDENTITY)[number], string>

/**
 * One process with marks of its own. The diameter is read once for the form and is the same in
 * each row.
 */
export interface WpqProcessRow extends QualifiedProcess {
  diaQual: string
  found: Record<(typeof ROW_MARKS)[number], boolean>
}

/** `empty` tells of the identity alone; the qualifications may still be there. */
export interface WpqFormResult extends Identity, ReaderResult<keyof Identity | 'quals'> {
  quals: WpqProcessRow[]
}

/**
 * The column table is tried first, and `processRows` takes over only when it returns null.
 * Diameter and positions are read for the whole form; positions that a row brings itself take
 * precedence over the shared ones.
 */
export function parseWPQ(text: unknown): WpqFormResult {
  const lines = formLines(text)
  const identity = identityOf(lines)
  const diaQual = diameterOf(lines)
  const positions = positionsQualified(lines)
  const quals = (wpqTable(lines) ?? processRows(lines)).map(read => {
    const row = { ...read, diaQual, positions: read.positions || positions }
    return { ...row, found: marksOf(row, ROW_MARKS) }
  })
  // Taken before `quals` joins the values, and spread last below, so that it overrides the `empty`
  // of the second call.
  const { empty } = withFound(identity, IDENTITY)
  return { ...withFound({ ...identity, quals }, [...IDENTITY, 'quals']), empty }
}

/**
 * Each field is looked for in a cell by its label, then in the running text, where the name, stamp
 * and record numbers have patterns of their own and the date goes through `testDate`. A candidate
 * must pass its test in both searches, so a neighbouring label is passed over and the search goes
 * on.
 */
function identityOf(lines: string[]): Identity {
  const whole = lines.join('\n')
  const cell = {
    stamp: cellAfter(lines, STAMP_CELL, isStamp),
    name: cellAfter(lines, /welder['’]?s? name/, isPersonName),
    wps: cellAfter(
      lines,
      /WPS(?: record)? (?:no\.?|number|followed)|identification of WPS followed|welding procedure specification no\./,
      hasDigit,
    ),
    wpq: cellAfter(lines, /WPQ(?: record)? (?:no\.?|number)|(?:qualification )?record (?:no\.?|number)/, hasDigit),
    date: cellAfter(
      lines,
      /test date|date of (?:test|welding)|date welded|date tested/,
      value => findDate(value) !== '',
    ),
  }
  return {
    name: firstLast(cell.name || first(whole, NAME, isPersonName)),
    stamp: (cell.stamp || first(whole, STAMP, isStamp)).toUpperCase(),
    wpqNo: cleanId(cell.wpq || first(whole, WPQ_NUMBER) || first(whole, /catalog\s*(?:n°|no\.?)\s*([\w-]{1,30})/gi)),
    wpsFollowed: cleanId(cell.wps || first(whole, WPS_FOLLOWED)),
    qualDate: findDate(cell.date) || testDate(lines),
  }
}

/**
 * Also what `first` asks for by default: record numbers have a digit, while words that follow a
 * label often have none.
 */
const hasDigit = (value: string) => /\d/.test(value) && notLabel(value)

const STAMP_CELL =
  /stamp(?: (?:no\.?|number|#))?|welder['’]?s? stamp|id (?:no\.?|number)|identification no\.?|welder id/

// In running text. Forms name other records too: "WPS Record No.", "Procedure Qualification Record No.".
const NAME =
  /(?:welder['’]?s?\s*name|^name(?=.*(?:identification|stamp|\bID\b)))\s*[:-]?\s*([^\n]{1,60}?)[,;:]?(?=\s{2}|\s?identification|\s?stamp|\s?\bID\b|$)/gim
/**
 * The bare word "stamp" needs a colon, a hyphen, a wide gap or a line end behind it, which keeps
 * sentences about stamps out.
 */
const STAMP =
  /(?<!\w)(?:identification\s*no\.?|stamp\s*no\.?|stamp(?=\s*[:-]|\s{2}|\n)|(?:welder\s*I\.?D|I\.?D\.?\s*no)\.?)\s*[:-]?\s*([a-z0-9][a-z0-9-]{0,11})(?![\w-])/gi
/**
 * The look-behind has "qualification" as an optional part because a match could otherwise start at
 * "Record" alone, in the middle of "Procedure Qualification Record No.".
 */
const WPQ_NUMBER =
  /(?<!(?:WPS|PQR|procedure(?:\s+qualification)?)\s*)(?:WPQ|qualification\s+record|record)\s*(?:number|no\.?|#)\s*[:-]?\s*([a-z0-9][\w./-]{1,30})/gi
/**
 * A bare "WPS" is label enough when a colon follows: "WPS: W-12" gives "W-12".
 */
const WPS_FOLLOWED =
  /WPS\s*(?:followed\s*(?:by\s+welder\s*(?:during\s+welding\s+of\s+test\s+coupon)?)?|(?:record\s*)?(?:number|no\.?)|(?=:))\s*[:-]?\s*([a-z0-9][\w./-]{1,30})/gi

/** The first value behind the label that can be one. */
function first(text: string, label: RegExp, accept: (value: string) => boolean = hasDigit): string {
  // `matchAll` throws on a pattern without the g flag, so each label handed in must carry it.
  for (const found of text.matchAll(label)) {
    // Trimmed before it is judged, so that a joined label such as the "Date" in "WPS-101Date" is
    // gone by then.
    const value = cleanId(found[1]!)
    if (value && accept(value)) return value
  }
  return ''
}

/** The date beside its label, else the first on the form that is not known to be another one. */
function testDate(lines: string[]): string {
  const written = dateAfter(lines.join('\n'), /date\s*(?:welded|of\s*(?:test|welding)|tested|test)/i)
  // Drops the whole line, along with any other date on it.
  const isOther = (line: string) => /birth|hire|expir|valid|revis|\brev\b|\bform\b/i.test(line)
  return findDate(written || lines.filter(line => !isOther(line)).join('\n'))
}

/**
 * The last fitting cell wins: in a row with "6G" and then "All", the range is "All". A cell with a
 * colon is another label with its value.
 */
function positionsQualified(lines: string[]): string {
  const row = restOf(lines, /positions?\s+qualified\s*(?:\([^()]{0,60}\))?\s*[:-]?/i) ?? ''
  const isPosition = /\b(?:[1-6][GF]R?|all|any|flat|horizontal|vertical|overhead|[FHVO])\b/i
  return cols(row).findLast(cell => isPosition.test(cell) && !cell.includes(':')) ?? ''
}

/** Forms that name all processes in one cell, and each one's deposit on a line of its own. */
function processRows(lines: string[]): QualifiedProcess[] {
  const processes = processesOf(lines)
  const fNumbers = fNumberRanges(cols(restOf(lines, F_NUMBER) ?? '').at(-1) ?? '')
  return processes.map((process, at) => {
    // With fewer numbers than processes, the first number serves for the rest. "F6 / F1 thru F4"
    // gives "6" to the first process and "1–4" to the second.
    const fNo = fNumbers[at] ?? fNumbers[0] ?? ''
    // Bare wire is F-No. 6, covered electrodes never are (QW-432).
    const isWire = process === 'SMAW' && fNo === '6'
    return { process, maxThk: depositOf(process, lines, processes.length), positions: '', fNo: isWire ? '' : fNo }
  })
}

/**
 * The last cell that names a process is used; without one, the first twenty lines are searched.
 */
function processesOf(lines: string[]): string[] {
  const row = cols(restOf(lines, /welding\s+process(?:es|\(es\))?/i) ?? '').map(normProcesses)
  return row.findLast(codes => codes.length > 0) ?? normProcesses(lines.slice(0, 20).join(' '))
}

/**
 * A line belongs to the process if it names that one alone and has a unit, a layer count or a
 * limit. The general deposit row is used only when the form has a single process, since it does
 * not say whose thickness it gives. Layer counts are removed so that "3 layers" is not read as a
 * thickness.
 */
function depositOf(process: string, lines: string[], processes: number): string {
  const isOwnRow = (line: string) =>
    normProcesses(line).join() === process &&
    /\b(?:in|mm|layers?|max)\b|unlimit/i.test(line) &&
    !/welding\s+process|\bWPS\b|coupon|base\s+metal/i.test(line)
  const row = cols(lines.find(isOwnRow) ?? '').at(-1) ?? (processes === 1 ? procRow(lines, DEPOSIT_ROW).at(-1) : '')
  return greatestThickness((row ?? '').replace(/\d+\s*layers?/i, ''))
}
