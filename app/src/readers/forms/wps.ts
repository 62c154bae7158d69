// Reads a welding procedure specification into a row for the WPS register: the
// QW-482 form, API 1104 and AWS layouts, and companies' own forms.
import type { ReaderResult } from '../document.ts'
import { withFound } from '../found.ts'
import { normProcesses } from '../processes.ts'
import { heatTreatment } from './heat-treatment.ts'
import { after, CLASSIFICATION_ROW, formLines, joinLabelLines, lineOf, procRow, restOf, spaced } from './lines.ts'
import { withoutMaterials } from './material-spec.ts'
import { diameterOf } from './pipe-diameter.ts'
import { thicknessRange } from './thickness.ts'
import { processesAbove, ticked } from './tick-boxes.ts'
import { awsClasses, bareList, cleanId, numList, tempF } from './values.ts'

/**
 * Gives the keys of the result and the marks that `withFound` sets. `code` is left out and so has
 * no mark.
 */
const MARKS = [
  'number',
  'revision',
  'process',
  'pNos',
  'thkMin',
  'thkMax',
  'diaQual',
  'fNo',
  'positions',
  'pqr',
  'fillers',
  'preheat',
  'pwht',
] as const
type Mark = (typeof MARKS)[number]

/** Lengths in inches, the preheat in °F, lists parted by commas; empty when not found. */
export interface WpsFormResult extends Record<Mark, string>, ReaderResult<Mark> {
  /**
   * Empty when the text names none of the three codes.
   */
  code: string
}

/**
 * Reads from three views: the lines as they came, the same lines with labels joined to their
 * values, and the whole text. The number and the code are searched for in the whole text; the
 * thickness, P-numbers, positions, PQRs and fillers need the joined lines, where a value can stand
 * with its label.
 */
export function parseWPS(text: unknown): WpsFormResult {
  const lines = formLines(text)
  const joined = joinLabelLines(lines)
  const whole = lines.join('\n')
  const [thkMin, thkMax] = baseThickness(joined)
  const values = {
    number: procedureNumber(whole),
    revision: revision(lines),
    process: processes(lines, joined).join('/'),
    pNos: pNumbers(joined),
    thkMin,
    thkMax,
    diaQual: diameterOf(joined),
    fNo: fNumbers(joined, whole),
    positions: positions(joined.join('\n')),
    pqr: supportingPqrs(joined),
    fillers: fillers(joined),
    preheat: tempF(after(joined, PREHEAT, value => tempF(value) !== '')),
    pwht: heatTreatment(joined),
    code: codeOf(whole),
  }
  return withFound(values, MARKS)
}

/**
 * The look-ahead demands a digit in the token, so a label followed by "Date" gives nothing. A bare
 * "WPS" counts as a label only before a colon.
 */
const NUMBER = spaced(
  /(?:(?:procedure\s+specification (?:\(WPS\))?|WPS|procedure) (?:record|identification|id)? (?:number|no\.|no(?![a-z])|#)|identification #|WPS(?=:)) [:-]? (?=[\w./-]{0,30}\d)([a-z0-9][\w./-]{1,30})/,
)

/**
 * Without a labelled number, a bare mark is taken with its prefix, as "WPS-12A" is from "Procedure
 * WPS-12A for shop welds".
 */
function procedureNumber(whole: string): string {
  const number =
    NUMBER.exec(whole)?.[1] ?? /(?<![\w./-])(?:[\w./-]{1,20}[./-])?WPS[- ]?\d[\w.-]{0,30}/i.exec(whole)?.[0]
  return cleanId(number ?? '')
}

/** A letter, or a mark with a digit: "Revision Date" and "Rev. by" hold no revision. */
const REVISION_MARK = /(?:no\.?)? [:-]? ([a-z](?!\w)|(?=[a-z]{0,3}\d)\w{1,4}(?!\w|[-./]\d))/

function revision(lines: string[]): string {
  // The form has a revision of its own: "Form QC-017 Rev. 3".
  const whole = lines.filter(line => !/^form\b|\bform\s+no/i.test(line)).join('\n')
  // The full word is tried over the whole text before the short form. In "Revision Date:
  // 12/05/2021   Rev B" the first pattern fails, as "Date" is neither a single letter nor a mark
  // with a digit, and the second finds B. A number that runs on into a date, like the 12 of
  // "12/05", is refused.
  const found = [/revision /, /(?<!\w)rev\.? /].map(label =>
    spaced(new RegExp(label.source + REVISION_MARK.source)).exec(whole),
  )
  const mark = found.find(Boolean)?.[1] ?? ''
  // A scan's 1.
  return mark === 'l' ? '' : mark
}

/**
 * Takes what follows the label up to the word "type", which opens the next field: "GTAW / SMAW
 * Type(s): Manual" leaves "GTAW / SMAW". If that names no process, the second to fifteenth lines
 * are searched.
 */
function processes(lines: string[], joined: string[]): string[] {
  const line = lineOf(joined, /welding\s+process|^process(?:es|\(es\))?\s*[:-]/i)
  const named = /process(?:es|\(es\))?\s*[:-]?(.*)/i.exec(line)?.[1]?.split(/type/i)[0] ?? ''
  const found = normProcesses(ticked(named))
  return found.length ? found : processesAbove(lines, 1, 15)
}

/**
 * Looks in the eight lines from the base metal heading on, then in lines that print "P-No"
 * anywhere. Materials are taken out first, because the grade in "SA-335 P11" would otherwise read
 * as P-number 11.
 */
function pNumbers(joined: string[]): string {
  const start = joined.findIndex(line => /base\s+metals?|QW-403|base\s+material/i.test(line))
  const block = start < 0 ? joined : joined.slice(start, start + 8)
  const numbersIn = (lines: string[]) => numList(withoutMaterials(lines.join('\n')), 'P')
  return numbersIn(block) || numbersIn(joined.filter(line => /P[- ]?No/i.test(line)))
}

/** Least and greatest thickness of the base metal in groove welds; deposits and single passes have ranges too. */
function baseThickness(joined: string[]): [string, string] {
  // Two passes over the form: a line that mentions a groove is preferred wherever it stands, and a
  // general thickness range is used only when no such line gave one.
  for (const wanted of [/groove/i, /thickness.*(?:groove|range)/i]) {
    for (const [at, line] of joined.entries()) {
      // "Groove: 3 to 25 mm" does not say what it measures, so the line above it serves as the
      // heading. On the first line there is none, and the empty text fails the test below.
      const heading = /base\s*metal|thickness/i.test(line) ? line : (joined[at - 1] ?? '')
      const isOther = /deposit|weld\s*metal|fillet\s*only/i.test(heading)
      if (!wanted.test(line) || !/base\s*metal|thickness/i.test(heading) || isOther) continue
      // Cuts away the label in front and the fillet range behind, which has limits of its own.
      const range = thicknessRange(line.replace(/^.*?(?:groove|range)/i, '').split(/fillet/i)[0]!, heading)
      if (range) return range
    }
  }
  return ['', '']
}

/**
 * The row ends at the first cell that starts with three letters and names no process: "6
 * Position: 6G" gives just "6". Without a row, labelled F-numbers are collected from the whole
 * text.
 */
function fNumbers(joined: string[], whole: string): string {
  const row = procRow(joined, /(?:^|\s{3})(?:filler\s+metal\s+)?F[- ]?(?:No\.?|Number)(?:\(?s\)?)?\s*[:-]?\s+(?=\d)/i)
  const next = row.findIndex(cell => /^[a-z]{3}/i.test(cell) && !normProcesses(cell).length)
  const numbers = row.slice(0, next < 0 ? undefined : next).join(' ')
  // Classifications and remarks between the numbers hold digits of their own: "6 (ER70S-2)".
  if (numbers) return bareList(numbers.replace(/\([^()]*\)|\bE[RC]?\d\S*/g, ' '))
  // The F of a temperature label looks like an F-number: "°F: 50" would add 50 to the list.
  const fahrenheit = /(?<!\w)F(?=[\s:]+-?\d)/gi
  return numList(whole.replace(fahrenheit, ' '), 'F')
}

/**
 * Kept as source text because both the check in `positions` and the list pattern are built from
 * it.
 */
const POSITION = String.raw`(?<!\w)(?:[1-6][GF]R?|[FHV]|OH?|all|flat|horizontal|vertical|overhead)(?!\w)`
const OF_GROOVE =
  /positions?(?:\(s\))?\s*of\s*groove\s*[:-]?\s*([\w ,/&]{1,60}?)(?=\s{2}|\s*welding|\s*progression|\s*$)/im
const POSITION_LIST = new RegExp(
  String.raw`positions?\s*(?:qualified)?(?:\s*[:-]|\s{2})\s*(${POSITION}(?:\s*(?:,|&|\/|and)\s*${POSITION})*)`,
  'i',
)

/**
 * The groove label's value is returned as written, so "F, H" stays as it is, but only if it holds
 * a position; the pattern can run on into the next line. Otherwise a list behind a plain
 * "position" label is used.
 */
function positions(text: string): string {
  const ofGroove = OF_GROOVE.exec(text)?.[1]?.trim() ?? ''
  return new RegExp(POSITION, 'i').test(ofGroove) ? ofGroove : (POSITION_LIST.exec(text)?.[1] ?? '')
}

const PQR_LABEL = spaced(/(?<!\w)(?:supporting\s+)?W?PQR(?:\(s\)|s)? (?:nos?\.?|number|#)? (?:\(s\))? [:-]?(?=\s)/)
const PQR_NUMBER = /^(?:W?PQR)?[\s#-]*(?=[\w./-]*\d)[\w./-]{1,30}(?:\s+rev\.?\s*\w{1,3})?$/i

/**
 * The first line that gives a number decides, and later ones are not added.
 */
function supportingPqrs(joined: string[]): string {
  for (const line of joined) {
    // A line that starts with a number, as "PQR-101 supports this procedure" does, is a sentence
    // about the record and not a label.
    const rest = /^PQR[- ]?\d/i.test(line) ? undefined : restOf([line], PQR_LABEL)
    const [list = ''] = (rest ?? '')
      .trim()
      .replace(/([,&/])\s+/g, '$1 ')
      .split(/\s{2}|\s(?=(?:date|type|by|welding)\b)/i)
    // A slash parts two numbers only when a space follows, since it may also belong to a number.
    const numbers = list.split(/\s*(?:,|&|\band\b|\/(?=\s))\s*/i).map(cleanId)
    const found = numbers.filter(number => PQR_NUMBER.test(number))
    if (found.length) return found.join(', ')
  }
  return ''
}

/**
 * The classification row comes first; the looser filler and electrode labels are a second choice.
 */
function fillers(joined: string[]): string {
  const row = procRow(joined, CLASSIFICATION_ROW).join(' ')
  return awsClasses(row || after(joined, /filler(?: metal)?(?: \(AWS\)| and no\. of beads)?|electrode/)).join(' / ')
}

const PREHEAT =
  /preheat(?: temp(?:erature|\.)?)? ,? (?:min(?:imum)?\.?)?|min(?:imum|\.)? preheat(?: temp(?:erature|\.)?)?/

/**
 * The order matters: "QW-482 and D1.1" is AWS D1.1, although the QW number alone would make it
 * ASME IX.
 */
function codeOf(whole: string): string {
  if (/D1\.1/i.test(whole)) return 'AWS D1.1'
  if (/API\s*(?:standard|std\.?)?\s*1104/i.test(whole)) return 'API 1104'
  return /section\s*IX|ASME\s*IX|QW-?4\d\d/i.test(whole) ? 'ASME IX' : ''
}
