// Reads a welding procedure specification into a row for the WPS register: the
// QW-482 form, API 1104 and AWS layouts, and companies' own forms.
import { normProcesses, processesInField } from '../../../trade/processes.ts'
import { awsClasses, cleanId } from '../../../trade/written-values.ts'
import type { ReaderResult } from '../document.ts'
import { withFound } from '../found.ts'
import { baseThickness } from './base-thickness.ts'
import { type Form, readForm, rowsOf, together, under, valueFor, type Wording } from './fields.ts'
import { heatTreatment } from './heat-treatment.ts'
import { withLabelsFirst } from './labels-below.ts'
import { weldingLines } from './lines.ts'
import { fNumbers, pNumbers } from './metal-numbers.ts'
import { diameterOf } from './pipe-diameter.ts'
import { processTables } from './process-table.ts'
import { withRanges } from './range-columns.ts'
import { recordNumber, recordNumberOf, recordNumbers } from './record-numbers.ts'
import { withoutSecondLanguage } from './second-language.ts'
import { preheatOf } from './temperatures.ts'
import { processesAbove, ticked } from './tick-boxes.ts'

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
  code: string
  /** Empty where a PQR stands behind it, or the form does not tell. */
  basis: 'SWPS' | 'Prequalified' | ''
}

export function parseWPS(text: unknown): WpsFormResult {
  const lines = withRanges(withLabelsFirst(withoutSecondLanguage(weldingLines(text))))
  const form = readForm(lines)
  const whole = lines.join('\n')
  const [thkMin, thkMax] = baseThickness(form)
  const [, standard] = STANDARD_WPS.exec(whole) ?? []
  const values = {
    number: procedureNumber(form, whole),
    revision: revision(lines),
    process: processes(form, lines).join('/'),
    pNos: pNumbers(form, lines),
    thkMin,
    thkMax,
    diaQual: diameterOf(lines),
    fNo: fNumbers(form, lines),
    positions: positions(form),
    pqr: supportingPqrs(form, whole) || (standard ? `SWPS ${standard}` : ''),
    fillers: fillers(form, lines),
    preheat: preheatOf(form, whole),
    pwht: heatTreatment(form),
    code: codeOf(whole),
    basis: standard ? 'SWPS' : PREQUALIFIED.test(whole) ? 'Prequalified' : '',
  } as const
  return withFound(values, MARKS)
}

/** "Qualified by: AWS SWPS B2.1-1-021" */
const STANDARD_WPS = /\bSWPS[\s:#-]{0,3}(?:no\.?\s)?([A-Z]\d\.\d[\w./-]{2,12})/i
/** Ticked, or named in place of a PQR; blank forms print the word, too. */
const PREQUALIFIED =
  /\bprequalified[\s:]{1,4}(?:x\b|☒)|☒ ?prequalified|(?:\bqualified by|\bPQR(?: no\.?(?:\(s\)|s)?)?)[\s:]{1,4}prequalified/i

const NUMBER: readonly Wording[] = [
  ['wps', 'no id record weld procedure spec'],
  ['procedure no', 'id record weld spec'],
  ['procedure id', 'no record weld spec'],
  ['id no'],
]
const TITLE: readonly Wording[] = [
  ['procedure spec', 'weld wps'],
  ['procedure', 'weld'],
]
const DOCUMENT: readonly Wording[] = [['document', 'no id']]
const UNLABELLED = /(?<![\w./-])(?:[\w./-]{1,20}[./-])?WPS[- ]?\d[\w.-]{0,30}/i

/** "WELDING PROCEDURE DATA SHEET HW-DS-4" refers to another procedure below. */
const DATA_SHEET = /\bdata sheet(?: no\b\.?)?[ :#]{1,4}((?=\S*\d)\S+)/i

function procedureNumber(form: Form, whole: string): string {
  const titled = recordNumber(DATA_SHEET.exec(whole)?.[1] ?? '')
  if (titled) return titled
  const labelled = [NUMBER, TITLE, DOCUMENT].map(wordings => recordNumberOf(form, wordings)).find(Boolean)
  return labelled ?? cleanId(UNLABELLED.exec(whole)?.[0] ?? '')
}

/** "Revision Date" and "Rev. by" hold no revision. A small l is a scan's 1. */
const REVISION = /^(?:no\.?\s*)?[:#-]?\s*([a-z](?!\w)|(?=[a-z]{0,3}\d)\w{1,4}(?!\w|[-./]\d))/i

function revision(lines: string[]): string {
  // The form has a revision of its own: "Form QC-017 Rev. 3".
  const own = lines.filter(line => !/^form\b|\bform\s+no/i.test(line))
  const form = readForm(own)
  // Among the pages of a book it is the procedure's own that counts.
  const labels: readonly Wording[][] = [[['rev wps', 'no']], [['rev', 'no']], [['issue', 'no']]]
  const labelled = labels.map(label => valueFor(form, label, value => REVISION.test(value))).find(Boolean)
  const written =
    labelled ||
    (/(?<!\w)rev(?:ision|\.)?\s?(?=[a-z\d]{1,4}(?!\w|[-./]\d))([^\n]{1,9})/i.exec(own.join('\n'))?.[1] ?? '')
  const mark = REVISION.exec(written)?.[1] ?? ''
  return mark === 'l' ? '' : mark
}

function processes(form: Form, lines: string[]): string[] {
  // "Process (root)   GTAW   Process (fill and cap)   SMAW"
  const named = together(
    rowsOf(form, [['process', 'weld']]).filter(({ cells }) => processesInField(ticked(cells.join(' '))).length > 0),
  ).flat()
  const found = processesInField(ticked(named.join(' ')))
  const inTables = [...new Set(processTables(form).flatMap(table => table.map(({ process }) => process)))]
  if (found.every(process => inTables.includes(process)) && inTables.length > 0) return inTables
  return found.length ? found : processesAbove(lines, 0, 15)
}

const POSITION = String.raw`(?<!\w)(?:[1-6][GF]R?|P[A-HJK]|[HJ]-L045|[FHV]|O\.?H?\.?|all|flat|horizontal|vertical|overhead|fixed|rolled)(?!\w)`
const POSITIONS = new RegExp(String.raw`^(?:groove\W*)?(${POSITION}(?:\s*(?:,|&|\/|and)+\s*${POSITION})*)`, 'i')

function positions(form: Form): string {
  const labels: readonly Wording[][] = [[['position groove', 'weld test qualified']], [['position', 'weld qualified']]]
  const isPosition = (value: string) => POSITIONS.test(value)
  const written =
    labels.map(label => valueFor(form, label, isPosition)).find(Boolean) ??
    valueFor(under(form, [['position']], [['groove']]), [['groove']], isPosition)
  // "6G (qualified: all)"
  const qualified = /(?<!\bnot )\bqualified(?: for)?:? (.+)/i.exec(written)?.[1] ?? ''
  return (POSITIONS.exec(qualified) ?? POSITIONS.exec(written))?.[1] ?? ''
}

const PQR: readonly Wording[] = [
  ['pqr', 'supporting qualified by no id reference weld procedure qualification record'],
  ['qualification record', 'supporting weld no'],
  ['procedure qualification record', 'supporting no weld'],
]

/** "Qualified by   CL-PQR-12" */
const QUALIFIED_BY = /\bqualified by:? +((?=\S*PQR)\S*\d\S*)/i

const supportingPqrs = (form: Form, whole: string): string =>
  recordNumbers(form, PQR).join(', ') || (QUALIFIED_BY.exec(whole)?.[1] ?? '')

const CLASS: readonly Wording[] = [['class', 'aws filler metal electrode no sfa'], ['aws no']]
const FILLER: readonly Wording[] = [
  ['filler', 'metal aws no bead type size material'],
  ['electrode', 'type class size'],
  ['wire', 'filler electrode flux'],
  ['consumable', 'weld filler'],
]
const PASS = /\b(?:root|hot|fill(?:er)?|cap|passe?s?|layers?|beads?)\b|^(?:\d{1,2}|all)\b/i

/** Those that a label names, or those of the passes where these are more. */
function fillers(form: Form, lines: string[]): string {
  const labelled = [CLASS, FILLER].map(label => {
    const rows = rowsOf(form, label).filter(({ cells }) => awsClasses(cells.join(' ')).length)
    return awsClasses(together(rows).flat().join(' '))
  })
  const named = labelled.find(classes => classes.length) ?? []
  const ofPasses = awsClasses(lines.filter(line => PASS.test(line) || normProcesses(line).length).join('\n'))
  return (named.every(name => ofPasses.includes(name)) ? ofPasses : named).join(' / ')
}

function codeOf(whole: string): string {
  if (/D1\.1/i.test(whole)) return 'AWS D1.1'
  if (/API\s*(?:standard|std\.?)?\s*1104/i.test(whole)) return 'API 1104'
  return /section\s*IX|ASME\s*IX|QW-?4\d\d/i.test(whole) ? 'ASME IX' : ''
}
