// What the cells of a weld log say of a weld, in the words and units of this log.
import { remember } from '../../../base/kernel/common/remember.ts'
import { normDate } from '../../../papers/readers/forms/dates.ts'
import { detectMethod } from '../../../papers/readers/nde/methods.ts'
import { EXTRA_NDE, PT_OR_MT } from '../../../papers/readers/sheets/import-fields.ts'
import { readings } from '../../../trade/hardness.ts'
import { lengthText } from '../../../trade/lengths.ts'
import { surfaceMethod } from '../../../trade/nde-methods.ts'
import { fmtNps, numOf, read } from '../../../trade/pipe-sizes.ts'
import { normResult } from '../../../trade/result-words.ts'
import { pNoOf } from '../../../trade/steels.ts'
import { placeNamed, withPlace } from '../../welding/common/made-where.ts'
import { tierNamed } from '../../welding/common/progressive.ts'
import type { ExamEntry, InspectionResult, WeldRecord } from '../../welding/common/records.ts'
import { pNoFor, sizeFields, thicknessTyped, wallInSize } from '../../welding/common/weld-entry.ts'
import type { ImportedRow } from './weld-rows.ts'

/** '3" S/80', '2" x S80', '2"-SCH40', '2" x 10S', '1" XS' */
const SCHEDULE_BESIDE_SIZE = /(?<=\d["”″]?)[ x×/,-]+(?:S(?:CH)?[. /-]*(?=\d{1,3}S?$)|(?=(?:\d{1,2}S|STD|XX?S)$))/i

export function readRow(
  written: ImportedRow,
  known: WeldRecord | undefined,
): Partial<WeldRecord> & { exams: ExamEntry[] } {
  const row = Object.fromEntries(
    Object.entries({ ...written, ...bothMetals(written) }).filter(([key, text]) => !isNoLength(key, text)),
  )
  if (row.size) row.size = row.size.trim().replace(SCHEDULE_BESIDE_SIZE, ' sch ')
  // "76,1 x 2,9" tells the pipe's own diameter, too: DN 65 is wider in Europe.
  const wall = /[x×] ?\d/i.test(row.thk ?? '') ? wallInSize(row.thk) : ''
  if (wall.endsWith('mm')) row.od ||= `${numOf(row.thk)} mm`
  const texts = Object.fromEntries(Object.entries(row).filter(([key]) => !key.startsWith('x_')))
  const values: Partial<WeldRecord> & { exams: ExamEntry[] } = {
    ...texts,
    exams: examsOf(row),
  } as Partial<WeldRecord> & { exams: ExamEntry[] }
  for (const key of ['weldDate', 'fitUpDate', 'visualDate', 'ndeDate'] as const)
    if (row[key]) values[key] = normDate(row[key])
  Object.assign(values, sizesOf(row))
  const thickness = wall || row.thk || wallInSize(row.size)
  if (thickness) values.thk = wallOf(thickness, values.size || known?.size || '')
  const material = row.material ?? known?.material
  // "1.2" may be P-No 1 Group 2, or a group of ISO 15608 that P-No 3 shares: the steel tells.
  const isGroup = /^\s*\d\d?\.\d\s*$/.test(row.pNo ?? '')
  // Few logs have a column for it.
  const pNo = (isGroup && pNoOf(material)) || row.pNo || pNoFor(material, row.pNo === '' ? {} : { ...known })
  if (pNo) values.pNo = pNo
  if (row.ndeReport && saysNothing(row.ndeReport)) values.ndeReport = ''
  for (const key of ['fitUp', 'visual'] as const) if (row[key]) values[key] = inspected(row[key])
  // "Radiography" is the lot's RT; of "RT/PT" nobody can tell which is.
  if (row.ndeMethod && !/[/,+&]/.test(row.ndeMethod)) values.ndeMethod = detectMethod(row.ndeMethod) || row.ndeMethod
  if (row.ndeResult) values.ndeResult = resultOf(row.ndeResult)
  // A later selection must not fall out because an older copy of the log comes back.
  delete values.ndeSelected
  if (ASKED_FOR.test(row.ndeSelected ?? '')) values.ndeSelected = true
  delete values.ndeTier
  if (row.ndeTier) values.ndeTier = tierNamed(row.ndeTier)
  delete values.hold
  if (isOnHold(row.notes) || (!saysNothing(row.hold) && isOnHold(`hold ${row.hold}`.replace(/^hold hold/i, 'hold'))))
    values.hold = true
  const place = placeNamed(row.x_place?.trim() ?? '')
  if (place) values.notes = withPlace(place, { weldNo: row.weldNo, notes: row.notes || known?.notes })
  const names = `${row.jointType ?? ''} ${row.weldNo ?? ''}`
  if (TIE_IN.test(names)) values.tieIn = true
  if (CROSSING.test(names)) values.crossing = true
  if (row.ndeExcluded !== undefined) values.ndeExcluded = EXCLUDED.test(row.ndeExcluded.trim())
  return values
}

/** Where each side has a column: a weld of A335 P91 to A335 P22 joins P-No 15E to 5A. */
function bothMetals({ material, x_material2: other, pNo }: ImportedRow): ImportedRow {
  const [one, two] = [pNoOf(material), pNoOf(other)]
  return one && two && one !== two ? { material: `${material} / ${other}`, pNo: pNo || `${one}/${two}` } : {}
}

/** Of a pipeline, where all of them are examined. */
const TIE_IN = /\btie[- ]?ins?\b/i
const CROSSING = /\bcrossing\b/i

/** A cell that is filled, and yet names no value. */
export const saysNothing = (text = ''): boolean =>
  /^(?:\W*|n\W?[ar]\W?|no|none|nil|tb[ad]|open|pending|(?:not )?re(?:q|quired))$/i.test(text)

/** "See iso", "varies" and the class of a fitting, 3000#, are no sizes: what is on record stays. */
const isNoLength = (key: string, text: string): boolean =>
  ['size', 'od', 'thk'].includes(key) && text !== '' && (!LENGTH.test(text) || /\d ?(?:#|lbs?\b)/i.test(text))

const LENGTH = /^\W*(?:(?:DN|NPS|NB|O\.?D\.?|WT|sch\w*)\W*)?[\d.,]*\d|^\W*(?:(?:sch\w*)\W*)?(?:STD|X{1,2}S)\b/i

/** A hold point is one of the plan, and a hold time one of the heat treatment. */
function isOnHold(text = ''): boolean {
  const isHeld = /\bhold\b(?![ -]?(?:point|time|period))/i.test(text)
  const isOver =
    /(?<!\b(?:until|till?|pending|await\w*|not|to be)\b.*)\b(?:released|lifted|removed|cleared|cancelled|no|off)\b/i
  return isHeld && !isOver.test(text)
}

/** The same few words stand in thousands of cells. */
const resultOf = remember(normResult)

/** A tick, also as Excel keeps the one of the font Wingdings. */
const TICK = /^[✓✔☑√ü]$/i

/** Of a fit-up or a visual inspection: a weld that was repaired is sound now. */
function inspected(words: string): InspectionResult {
  const result = TICK.test(words.trim()) ? 'Accept' : resultOf(words)
  return result === 'Repaired - Accept' ? 'Accept' : result
}

const EXCLUDED = /^(?:y|yes|true|x|1|excluded|exempt|n\/a|na|no nde)$/i

/** "sch 40" is the wall of the pipe's size, "6.02 mm" and "3/8" are lengths. */
function wallOf(thickness: string, size: string): string {
  if (/^\d*\.?\d+$/.test(thickness)) return thickness.replace(/^\./, '0.')
  const typed = thicknessTyped(thickness, size)
  if (typed !== thickness || /^\s*(?:sch|std|xx?s)/i.test(thickness)) return typed
  return lengthText(thickness) || thickness
}

/** The size says more than an outside diameter, unless that belongs to no standard size. */
function sizesOf({ size, od }: ImportedRow): Pick<WeldRecord, 'size' | 'od'> {
  const measured = od ? ofDiameter(od) : {}
  if (size) {
    const typed = sizeFields(size, 'nps')
    // A cell holds 0.75 where a drawing says 3/4.
    const nominal = /^\d*\.\d+$/.test(typed.size) ? { size: fmtNps(Number(typed.size)), od: '' } : typed
    return measured.od ? { ...nominal, od: measured.od } : nominal
  }
  return { ...(size === '' && { size }), ...(od === '' && { od }), ...measured }
}

/** In inches or millimetres, whichever a standard size has. */
function ofDiameter(text: string): Pick<WeldRecord, 'size' | 'od'> {
  const [inches, millimetres] = [read(text, 'od'), read(text, 'odmm')]
  const isMetric = /mm/i.test(text) || (millimetres.nps !== undefined && inches.nps === undefined)
  const { nps, od } = isMetric ? millimetres : inches
  if (nps !== undefined) return { size: fmtNps(nps), od: '' }
  return od === undefined ? {} : { od: String(od) }
}

const ASKED_FOR = /^(?:y|yes|x|req|required|sel|selected)$/i

/** Which of the two it was, the report tells, or else the metal. */
function methodMade(report: string, { pNo, material }: ImportedRow): string {
  const named = detectMethod(report)
  return named === 'PT' || named === 'MT' ? named : surfaceMethod(PT_OR_MT, pNo || pNoFor(material, {}))
}

/** Of a heat treatment, whose chart is examined elsewhere. */
const DONE = /^(?:done|completed?|performed|carried out)$/i

/** "185, 192 HV", where others write OK: the limits of the project's rules are held against it. 1024 is a report. */
const isHardness = (written: string): boolean =>
  /^[\d.,;/\s<≤–-]+(?:H[VBR]\w*)?$/i.test(written) &&
  readings(written, 'HB').every((value = 0) => value >= 15 && value < 1000)

function examsOf(row: ImportedRow): ExamEntry[] {
  const ofMethods = EXTRA_NDE.flatMap(([method]) => {
    const [written = '', named = '', date = ''] = ['', '_report', '_date'].map(end => row[`x_${method}${end}`])
    const report = saysNothing(named) ? '' : named
    const found =
      method === 'HT' && /\d/.test(written) && isHardness(written.trim()) ? { readings: written.trim() } : {}
    // A log that has no column for the result of a heat treatment tells of those that were made.
    const isMade = DONE.test(written.trim()) || (row.x_PWHT === undefined && report && normDate(date))
    const isDone = found.readings || (method === 'PWHT' && isMade)
    const result = isDone ? 'Accept' : resultOf(written)
    const isAskedFor = [written, named].some(text => [TICK, ASKED_FOR].some(word => word.test(text.trim())))
    if (!result && !report && !isAskedFor) return []
    const exam = {
      method: method === PT_OR_MT ? methodMade(report, row) : method,
      result,
      report,
      date: normDate(date),
    }
    return { ...exam, ...found }
  })
  // "PT Accept PT-101; MT pending", as the app writes them.
  const together = (row.x_exams ?? '').split(';').flatMap(text => {
    const [, method, result, report = ''] =
      /^\s*(\S+) (Accept|Reject|Repaired - Accept|pending)\b ?(.*?)\s*$/.exec(text) ?? []
    return method ? { method, result: resultOf(result), report, date: '' } : []
  })
  return [...ofMethods, ...together]
}

/** Under "NDE" some logs have the method, others "OK" or "RT repair". */
export function withNdeResult(row: ImportedRow): ImportedRow {
  const { ndeMethod = '', ndeResult } = row
  if (ndeResult || !resultOf(ndeMethod)) return row
  const { ndeMethod: _, ...others } = row
  const method = detectMethod(ndeMethod)
  return { ...others, ...(method && { ndeMethod: method }), ndeResult: ndeMethod }
}
