// Reads a procedure qualification record: what was welded, under which
// conditions, and how the tests went. The procedure builder drafts a WPS from it.
import type { ReaderResult } from '../document.ts'
import { dateAfter, findDate } from './dates.ts'
import { readForm } from './fields.ts'
import { heatTreatment } from './heat-treatment.ts'
import { after, formLines, joinLabelLines, spaced, withUnit } from './lines.ts'
import { type BaseMetalRead, baseMetals, type CouponRead, couponOf } from './pqr-coupon.ts'
import { type PqrProcessRead, processesOf } from './pqr-fillers.ts'
import { type BendTestRead, bendTests, overallResult, type TensionTestRead, tensionTests } from './pqr-tests.ts'
import { cleanId, tempF } from './values.ts'
import { isStamp } from './welder-identity.ts'

/**
 * The readings that report whether they were found, as `foundIn` fills them. The two base metals
 * share the mark `base`, while company, progression, interpass, backing gas and the testers have
 * none: an empty string is their only sign.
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
 * Text that was not read is an empty string, with two exceptions: `pwht` falls back to "None" and
 * `code` to "asme".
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

const HEADINGS =
  /^(?:tensile|bend|guided|toughness|filler|base|joints|position|preheat|postweld|gas|electrical|technique)/i

/**
 * Works on two views of the same text. The tests, the heat treatment and the overall result are
 * read from the separate lines; labelled values come from the joined ones. The bends are read
 * ahead of the other values because `overallResult` needs them too.
 */
export function parsePQR(text: unknown): PqrFormResult {
  const separate = formLines(text)
  const whole = separate.join('\n')
  const lines = joinLabelLines(separate, HEADINGS)
  const [base1, base2] = baseMetals(lines)
  const bends = bendTests(separate)
  const form = readForm(separate)
  // Kept as read, since `values` replaces an empty one with "None" and `foundIn` could no longer
  // tell the two apart.
  const pwht = heatTreatment(form)
  const values = {
    number: recordNumber(whole),
    date: findDate(dateAfter(whole, /test\s*date|(?<![a-z]|rev(?:ision|\.)?\s*)date/i)),
    wpsPrelim: wpsFollowed(lines),
    code: codeOf(whole),
    company: after(lines, /organization name|company(?: name)?|contractor/),
    processes: processesOf(lines),
    base1,
    base2,
    coupon: couponOf(lines),
    ...positionOf(lines, whole),
    ...temperatures(lines),
    pwht: pwht || 'None',
    backingGas: backingGas(lines),
    tension: tensionTests(separate),
    bends,
    ...testers(lines),
    result: overallResult(separate, bends),
  }
  return { ...values, ...foundIn(values, pwht) }
}

/**
 * `pwht` is the raw reading. `empty` asks for less than the marks do: a form on which only a
 * P-number was read has `found.base` true and is still empty, because a number, a named process or
 * the first metal's specification is needed.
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
  return { found, empty: !found.number && !read.processes.some(({ process }) => process) && !read.base1.spec }
}

/**
 * The look-ahead wants a digit within the token, so that a label followed by the next label, as in
 * "PQR No. Date", yields no number.
 */
const NUMBER = spaced(
  /(?:procedure\s+qualification\s+record (?:\(PQR\))?|PQR) (?:record)? (?:number|no\.|no(?![a-z])|#) [:-]? (?=[\w./-]{0,30}\d)([a-z0-9][\w./-]{1,30})/,
)

/**
 * The labelled number goes first. Without one, a bare mark anywhere in the text will do, together
 * with its prefix: "FD-PQR-7" is taken whole, not from "PQR" on.
 */
const recordNumber = (whole: string): string =>
  cleanId(
    NUMBER.exec(whole)?.[1] ?? /(?<![\w./-])(?:[\w./-]{1,20}[./-])?W?PQR[- ]?\d[\w./-]{0,30}/i.exec(whole)?.[0] ?? '',
  )

/**
 * The value may have words around the number, so the first word with a digit is taken: "see WPS-12
 * rev 3" gives "WPS-12".
 */
function wpsFollowed(lines: string[]): string {
  const labels = /preliminary WPS(?: no\.?)?|pWPS(?: no\.?)?|WPS (?:no\.?|number|followed|record number)/
  const value = after(lines, labels, value => /\d/.test(value))
  return cleanId(value.split(/\s+/).find(word => /\d/.test(word)) ?? '')
}

/**
 * D1.1 is looked for first and wins where a form names several codes. ASME is the fallback, not a
 * finding.
 */
function codeOf(whole: string): PqrFormResult['code'] {
  if (/D1\.1/i.test(whole)) return 'd11'
  return /API\s*(?:standard|std\.?)?\s*1104/i.test(whole) ? 'api1104' : 'asme'
}

/** In capitals only: 6g is six grams. */
const POSITION = /\b[1-6][GF]R?\b/

/**
 * A labelled position comes before the first one found anywhere in the text. The progression is
 * searched for in the label's value and the whole text together; signs of both directions, or of
 * neither, leave it empty.
 */
function positionOf(lines: string[], whole: string): Pick<PqrFormResult, 'position' | 'progression'> {
  const stated = after(lines, /position of groove|(?:test|welding)? position/, value => POSITION.test(value))
  const progression = after(lines, /(?:weld|welding|vertical)? progression/)
  // "(uphill or downhill)" belongs to the label.
  const written = `${progression} ${whole.replace(/\([^()]{0,60}\)/g, ' ')}`
  // A plain "up" counts only at the start of the labelled value, as the word is too common
  // elsewhere.
  const isUp = /\b(?:uphill|vertical\s+up)\b/i.test(written) || /^up(?:ward)?s?\b/i.test(progression)
  const isDown = /\b(?:downhill|vertical\s+down)\b/i.test(written) || /^down(?:ward)?s?\b/i.test(progression)
  return {
    position: POSITION.exec(stated || whole)?.[0] ?? '',
    progression: isUp === isDown ? '' : isUp ? 'Uphill' : 'Downhill',
  }
}

/**
 * One cell may hold both values, as in "50 / 350", and is split at the slash. Preheat tries that
 * shared cell before its own label; interpass does the reverse and uses the cell's second half
 * last. `tempF` then converts, so 10 °C becomes "50".
 */
function temperatures(lines: string[]): Pick<PqrFormResult, 'preheat' | 'interpass'> {
  const isTemperature = (value: string) => tempF(value) !== ''
  const [least = '', most = ''] = after(
    lines,
    /preheat(?: temp(?:erature|\.)?)? \/ interpass(?: temp(?:erature|\.)?)?/,
  ).split('/')
  const preheat = withUnit(least, most) || after(lines, /preheat(?: temp(?:erature|\.)?)?/, isTemperature)
  const interpass = after(lines, /interpass(?: temp(?:erature|\.)?)? ,? (?:max(?:imum)?\.?)?/, isTemperature)
  return { preheat: tempF(preheat), interpass: tempF(interpass || most) }
}

/**
 * "Backing gas" or "purge" counts on any line. The bare word "backing" counts only in the gas
 * block, the heading and five lines after it, because the joint's backing has the same label;
 * `isGas` turns away answers such as "yes" or "weld metal".
 */
function backingGas(lines: string[]): string {
  const start = lines.findIndex(line => /^gas\b|QW-408/i.test(line))
  const isGas = (value: string) => !/^(?:yes|no|with|without|weld|material)\b/i.test(value)
  const inBlock = start < 0 ? '' : after(lines.slice(start, start + 6), /backing/, isGas)
  return after(lines, /backing gas|purge(?: gas)?/) || inBlock
}

/**
 * The stamp is judged and kept by its first word, so a name behind it does no harm. A laboratory
 * that starts with "test", "no" or "report" is the rest of another label, and a report number must
 * have a digit.
 */
function testers(lines: string[]): Pick<PqrFormResult, 'welder' | 'lab' | 'labReport'> {
  const firstWord = (value: string) => value.split(' ')[0]!
  const stamp = after(lines, /stamp(?: no\.?)?|welder id|identification no\.?/, value => isStamp(firstWord(value)))
  const lab = /tests? conducted by|testing laboratory|laboratory(?! test)|lab(?:oratory)? name/
  const report = /laboratory test no\.?|lab(?:oratory)? report(?: no\.?)?|(?:test )?report no\.?/
  return {
    welder: cleanId(firstWord(stamp)).toUpperCase(),
    lab: after(lines, lab, value => !/^(?:test|no|report)/i.test(value)),
    labReport: cleanId(after(lines, report, value => /\d/.test(value))),
  }
}
