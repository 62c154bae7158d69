// What the cells of a weld log say of a weld, in the words and units of this log.
import { remember } from '../../../base/kernel/common/remember.ts'
import { normDate } from '../../../papers/readers/forms/dates.ts'
import { detectMethod } from '../../../papers/readers/nde/methods.ts'
import { lengthText } from '../../../trade/lengths.ts'
import { fmtNps, read } from '../../../trade/pipe-sizes.ts'
import { normResult } from '../../../trade/result-words.ts'
import type { ExamEntry, InspectionResult, WeldRecord } from '../../welding/common/records.ts'
import { pNoFor, sizeFields, thicknessTyped, wallInSize } from '../../welding/common/weld-entry.ts'
import { EXTRA_NDE } from './import-fields.ts'
import type { ImportedRow } from './weld-rows.ts'

export function readRow(row: ImportedRow, known: WeldRecord | undefined): Partial<WeldRecord> & { exams: ExamEntry[] } {
  const texts = Object.fromEntries(Object.entries(row).filter(([key]) => !key.startsWith('x_')))
  const values: Partial<WeldRecord> & { exams: ExamEntry[] } = {
    ...texts,
    exams: examsOf(row),
  } as Partial<WeldRecord> & { exams: ExamEntry[] }
  for (const key of ['weldDate', 'fitUpDate', 'visualDate'] as const) if (row[key]) values[key] = normDate(row[key])
  Object.assign(values, sizesOf(row))
  const thickness = row.thk || wallInSize(row.size)
  if (thickness) values.thk = wallOf(thickness, values.size || known?.size || '')
  // Few logs have a column for it.
  const pNo = row.pNo || pNoFor(row.material ?? known?.material, row.pNo === '' ? {} : { ...known })
  if (pNo) values.pNo = pNo
  for (const key of ['fitUp', 'visual'] as const) if (row[key]) values[key] = inspected(row[key])
  // "Radiography" is the lot's RT; of "RT/PT" nobody can tell which is.
  if (row.ndeMethod && !/[/,+&]/.test(row.ndeMethod)) values.ndeMethod = detectMethod(row.ndeMethod) || row.ndeMethod
  if (row.ndeResult) values.ndeResult = resultOf(row.ndeResult)
  if (values.ndeResult) values.ndeSelected = true
  if (/hold/i.test(row.notes ?? '')) values.hold = true
  if (row.ndeExcluded !== undefined) values.ndeExcluded = EXCLUDED.test(row.ndeExcluded.trim())
  return values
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
  if (/^\d*\.?\d+$/.test(thickness)) return thickness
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

function examsOf(row: ImportedRow): ExamEntry[] {
  return EXTRA_NDE.flatMap(([method]) => {
    const [written = '', report = '', date = ''] = ['', '_report', '_date'].map(end => row[`x_${method}${end}`])
    const result = resultOf(written)
    const isAskedFor = [TICK, ASKED_FOR].some(word => word.test(written.trim()))
    if (!result && !report && !isAskedFor) return []
    return { method, result, report, date: normDate(date) }
  })
}

/** Under "NDE" some logs have the method, others "OK" or "RT repair". */
export function withNdeResult(row: ImportedRow): ImportedRow {
  const { ndeMethod = '', ndeResult } = row
  if (ndeResult || !resultOf(ndeMethod)) return row
  const { ndeMethod: _, ...others } = row
  const method = detectMethod(ndeMethod)
  return { ...others, ...(method && { ndeMethod: method }), ndeResult: ndeMethod }
}
