// Reads a procedure qualification record: what was welded, under which
// conditions, and how the tests went. The procedure builder drafts a WPS from it.

import { statesNothing } from '../../../trade/lengths.ts'
import { cleanId } from '../../../trade/written-values.ts'
import type { ReaderResult } from '../document.ts'
import { withDaysInOrder } from './dates.ts'
import { type Field, type Form, isLabelled, readForm, rowsOf, under, valueFor, type Wording } from './fields.ts'
import { heatTreatment } from './heat-treatment.ts'
import { weldingLines } from './lines.ts'
import { type BaseMetalRead, baseMetals, type CouponRead, couponOf } from './pqr-coupon.ts'
import { type PqrProcessRead, processesOf } from './pqr-fillers.ts'
import { type BendTestRead, bendTests, overallResult, type TensionTestRead, tensionTests } from './pqr-tests.ts'
import { recordNumber as numberIn, recordNumberOf } from './record-numbers.ts'
import { withoutSecondLanguage } from './second-language.ts'
import { interpassOf, preheatOf } from './temperatures.ts'
import { testDate } from './test-date.ts'
import { ticked } from './tick-boxes.ts'
import { stampOf } from './welder-identity.ts'

/**
 * The parts whose presence is reported in `found`. `base` speaks for both metals, and fields such
 * as `welder`, `company` or `interpass` have no mark, so only their empty string shows that they
 * were not read.
 */
type Mark =
  | 'number'
  | 'date'
  | 'wpsPrelim'
  | 'position'
  | 'preheat'
  | 'pwht'
  | 'processes'
  | 'base'
  | 'coupon'
  | 'tension'
  | 'bends'
  | 'result'

/**
 * Measures stay strings, and an empty one means that nothing was read. Two fields never are empty:
 * `pwht` falls back to "None" and `code` to "asme", so neither value proves that the paper says
 * so.
 */
export interface PqrFormResult extends ReaderResult<Mark> {
  number: string
  date: string
  wpsPrelim: string
  code: 'asme' | 'd11' | 'api1104'
  company: string
  processes: PqrProcessRead[]
  base1: BaseMetalRead
  base2: BaseMetalRead
  coupon: CouponRead
  position: string
  progression: 'Uphill' | 'Downhill' | ''
  /** °F, as the interpass temperature. */
  preheat: string
  interpass: string
  /** "None" also when nothing was read; `found.pwht` tells. */
  pwht: string
  backingGas: string
  tension: TensionTestRead[]
  bends: BendTestRead[]
  welder: string
  lab: string
  labReport: string
  result: 'Accepted' | 'Rejected' | ''
}

const COMPANY: readonly Wording[] = [
  ['organization', 'name'],
  ['company', 'name'],
  ['contractor', 'name'],
  ['manufacturer', 'name'],
]

/**
 * The text is first turned into clean lines, from which come the labelled fields (`form`) and the
 * running text (`whole`). Readers that get both can fall back on the text when no label helps.
 * Nothing is thrown for empty text: the result then has `empty` set.
 */
export function parsePQR(text: unknown): PqrFormResult {
  const lines = withoutSecondLanguage(weldingLines(withDaysInOrder(text, false)))
  const form = readForm(lines)
  const whole = lines.join('\n')
  const [base1, base2] = baseMetals(form, lines)
  // Read before the other values because the overall result is judged from these same bends
  // together with the lines.
  const bends = bendTests(lines)
  // Kept as read, since "None" replaces an empty string below and foundIn could no longer tell the
  // two apart.
  const pwht = heatTreatment(form)
  const values = {
    number: recordNumber(form, whole),
    date: testDate(form) ?? '',
    wpsPrelim: recordNumberOf(form, WPS),
    code: codeOf(whole),
    company: valueFor(form, COMPANY, isWritten),
    processes: processesOf(form, lines),
    base1,
    base2,
    coupon: couponOf(form),
    position: positionOf(form, whole),
    progression: progressionOf(form, whole),
    preheat: preheatOf(form, whole),
    interpass: interpassOf(form, whole),
    pwht: pwht || 'None',
    backingGas: backingGas(form),
    tension: tensionTests(lines),
    bends,
    welder: stampOf(form),
    lab: valueFor(form, LABORATORY, isWritten),
    labReport: reportOf(form),
    result: overallResult(lines, bends),
  }
  return { ...values, ...foundIn(values, pwht) }
}

/**
 * Works from the finished values, except for `pwht`, which must come in as it was read. A coupon
 * counts as found by its thickness alone: "NPS 6 x 0.432 in." is found without a diameter, a plate
 * with no thickness read is not.
 */
function foundIn(read: Omit<PqrFormResult, 'found' | 'empty'>, pwht: string): ReaderResult<Mark> {
  const found = {
    number: read.number !== '',
    date: read.date !== '',
    wpsPrelim: read.wpsPrelim !== '',
    position: read.position !== '',
    preheat: read.preheat !== '',
    pwht: pwht !== '',
    processes: read.processes.length > 0,
    base: Boolean(read.base1.spec || read.base1.p),
    coupon: read.coupon.thk !== '',
    tension: read.tension.length > 0,
    bends: read.bends.length > 0,
    result: read.result !== '',
  }
  // Stricter than the marks: a lone P-number sets `found.base`, and a process row without a name
  // sets `found.processes`, yet the record still counts as empty. A number, a named process or the
  // first metal's spec is needed.
  return { found, empty: !found.number && !read.processes.some(({ process }) => process) && !read.base1.spec }
}

/** Not a dash, "N/A" or "None". */
const isWritten = (value: string): boolean => !statesNothing(value)

const NUMBER: readonly Wording[] = [
  ['pqr', 'no record id weld procedure qualification manufacturer'],
  ['procedure qualification record', 'no weld test'],
]
const WPS: readonly Wording[] = [
  ['pwps', 'no wps reference manufacturer'],
  ['wps', 'no preliminary followed tested record id reference manufacturer'],
]
const LABORATORY: readonly Wording[] = [
  ['test conducted', 'by'],
  ['laboratory', 'name test'],
]
const REPORT: readonly Wording[] = [
  ['laboratory test no', 'report reference'],
  ['laboratory report', 'no reference'],
  ['report no', 'test laboratory'],
  ['test no'],
]

/** A table of all tests names the report of each: that of the mechanical ones counts. */
function reportOf(form: Form): string {
  // A heading has no value of its own and shares its line with at least two more cells; "Report
  // No.: 12" is an ordinary field and stays with the labelled search.
  const isOfTable = ({ words, values, line }: Field) =>
    !values.length && form.lines[line]!.length > 2 && isLabelled(words, [['report no']])
  const column = form.fields.find(isOfTable)
  if (!column) return recordNumberOf(form, REPORT)
  const rows = form.lines.slice(column.line + 1)
  // The first tensile or bend row that reaches the column counts. A radiography row above it is
  // passed over, and so is a shorter row, which has no cell there.
  const row = rows.find(cells => /\b(?:tens\w+|bend)\b/i.test(cells[0]!.text) && cells.length > column.cell)
  // A report number labelled elsewhere on the form goes first. The column headings are taken out
  // for that search, so that it cannot answer with a number from the table, such as the
  // radiograph's.
  return (
    recordNumberOf({ ...form, fields: form.fields.filter(field => !isOfTable(field)) }, REPORT) ||
    numberIn(row?.[column.cell]?.text ?? '')
  )
}

/**
 * Labels come first, "record no" only after those that name the PQR, and last a number anywhere in
 * the text. The pattern keeps a prefix, so "HW-PQR-001" stays whole, and needs a digit right
 * behind PQR, so "PQR No." is no number. Its second half takes "TI-18" from "PQR TI-18", without
 * the PQR.
 */
const recordNumber = (form: Form, whole: string): string =>
  recordNumberOf(form, NUMBER) ||
  recordNumberOf(form, [['record no']]) ||
  cleanId(
    /(?<![\w./-])(?:[\w./-]{1,20}[./-])?W?PQR[- ]?\d[\w./-]{0,30}|(?<=\bPQR )[A-Z]{1,6}-\S*\d\S*/i.exec(whole)?.[0] ??
      '',
  )

/**
 * D1.1 is looked for first and wins where a paper names both codes. A paper that names neither
 * counts as "asme".
 */
function codeOf(whole: string): PqrFormResult['code'] {
  if (/D1\.1/i.test(whole)) return 'd11'
  return /API\s*(?:standard|std\.?)?\s*1104/i.test(whole) ? 'api1104' : 'asme'
}

/** In capitals only: 6g is six grams. The 6F of "ER70S-6F-No." is none either. */
const POSITION = /(?<![\w-])[1-6][GF]R?(?![\w-])/

/**
 * Must match a whole value, and is tried on labelled values only: two letters such as PC in
 * running text would prove nothing.
 */
const ISO_POSITION = /^(?:P[A-HJK]|[HJ]-L045)$/

/**
 * A labelled European name goes first, then a labelled one like 6G, then the first of that kind
 * anywhere in the text. The pattern runs once more on the chosen value to cut "6G" out of longer
 * wording.
 */
function positionOf(form: Form, whole: string): string {
  const labels: readonly Wording[] = [['position', 'groove test weld']]
  const iso = valueFor(form, labels, value => ISO_POSITION.test(value))
  return iso || (POSITION.exec(valueFor(form, labels, value => POSITION.test(value)) || whole)?.[0] ?? '')
}

/** Forms print both words: the one with the mark counts, and without a mark neither. */
function progressionOf(form: Form, whole: string): PqrFormResult['progression'] {
  // Tick boxes are settled row by row before the rows are joined, so a box counts only for the
  // words of its own row.
  const stated = rowsOf(form, [['progression', 'weld vertical']]).map(({ cells }) => ticked(cells.join(' ')))
  // "(uphill or downhill)" belongs to the label.
  const written = stated.length ? stated.join(' ') : whole.replace(/\([^()]{0,60}\)/g, ' ')
  // In "Up   X   Down" the word before the x is kept, which gives "Up". With no such mark the
  // whole text stays, and where it has both words they cancel out below.
  const [marked] = /\b(?:up|down)(?:hill|ward)?s?(?=\s*x\b)/i.exec(written) ?? [written]
  // Behind the label a bare "up" is enough. In running text it could belong to anything, so there
  // it has to be "uphill" or "vertical up".
  const isUp = stated.length ? /\bup/i.test(marked) : /\b(?:uphill|vertical\s+up)\b/i.test(marked)
  const isDown = stated.length ? /\bdown/i.test(marked) : /\b(?:downhill|vertical\s+down)\b/i.test(marked)
  // Equal means both or neither was found, and either way the form does not tell.
  if (isUp === isDown) return ''
  return isUp ? 'Uphill' : 'Downhill'
}

function backingGas(form: Form): string {
  // "Yes" or "without" tells whether there is backing, not which gas, so such a value is passed
  // over and the search goes on.
  const isGas = (value: string) => isWritten(value) && !/^(?:yes|no|with|without|weld|material)\b/i.test(value)
  const backing: readonly Wording[] = [['backing', 'gas']]
  // Labels that speak of gas or purge go first. A bare "Backing" may also mean a strip, so it is
  // asked last and only among the fields that `under` gives for gas.
  return (
    valueFor(
      form,
      [
        ['backing gas', 'type'],
        ['purge', 'gas'],
      ],
      isGas,
    ) || valueFor(under(form, [['gas']], backing), backing, isGas)
  )
}
