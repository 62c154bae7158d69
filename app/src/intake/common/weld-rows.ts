// How the rows of a weld log get into the project's weld log.
import { addTo, ofProject } from '../../kernel/common/groups.ts'
import type { Project } from '../../kernel/common/records.ts'
import { remember } from '../../kernel/common/remember.ts'
import { inParts, type Steps } from '../../kernel/common/steps.ts'
import { nameKey } from '../../kernel/common/text.ts'
import { normDate } from '../../readers/forms/dates.ts'
import { parseLength } from '../../readers/forms/values.ts'
import { detectMethod } from '../../readers/nde/methods.ts'
import { joinStamps } from '../../readers/sheets/import-columns.ts'
import { weldNumber } from '../../readers/weld-key.ts'
import { ndeRule } from '../../welding/common/nde-rules.ts'
import { fmtNps, read } from '../../welding/common/pipe-sizes.ts'
import type { ExamEntry, InspectionResult, WelderRecord, WeldRecord, WpsRecord } from '../../welding/common/records.ts'
import { normResult } from '../../welding/common/result-words.ts'
import { stampsForNames } from '../../welding/common/typed-values.ts'
import { lineClassFromRef, pNoFor, sizeFields, thicknessTyped, wallInSize } from '../../welding/common/weld-entry.ts'
import { weldIdentity } from '../../welding/common/weld-identity.ts'
import { EXTRA_NDE } from './import-fields.ts'
import { mergeExams } from './nde-results.ts'

/** A row of a sheet: each field that has a column, with the text of its cell. */
export type ImportedRow = Readonly<Record<string, string>>

export interface ImportResult {
  /** What is said afterwards, of the records that were taken in. */
  summary: (isTaken: (record: { id: string }) => boolean) => string
  /** What is not taken in, such as "2 skipped". */
  kept: readonly string[]
  /** By the record's id: the cells whose text is no value of their field. */
  unread?: ReadonlyMap<string, ImportedRow>
  /** Texts of cells that should hold a day. */
  undated?: readonly string[]
  /** Rows that a later row of the same record replaces. */
  repeated?: number
}

interface WeldLog {
  project: Project
  /** The registers whose names the log may write in another way. */
  welders?: readonly Pick<WelderRecord, 'stamp' | 'name'>[]
  wps?: readonly Pick<WpsRecord, 'number'>[]
  /** All of them; new ones are added. */
  welds: WeldRecord[]
  newId: () => string
}

/** A cell of a mapped column counts also when it is blank. */
export function* applyWeldRows(
  rows: readonly ImportedRow[],
  { project, welds, newId, ...registers }: WeldLog,
): Steps<ImportResult> {
  const find = yield* weldsOf(ofProject(welds, project.id), rows)
  const stampOf = registeredName(registers.welders?.map(({ stamp }) => stamp))
  const inStamps = stampsForNames(registers.welders ?? [])
  const wpsOf = registeredName(registers.wps?.map(({ number }) => number))
  const done: { weld: WeldRecord; isNew: boolean; isInferred: boolean }[] = []
  const unread = new Map<string, ImportedRow>()
  for (const [at, written] of rows.entries()) {
    if (at % ROWS_A_STEP === 0) yield
    const row = withNdeResult(written)
    if (!row.weldNo) continue
    const known = find(row)
    const { exams, isInferred, ...values } = valuesFor(project, row, known)
    if (row.welders)
      values.welders = joinStamps(
        joinStamps([inStamps(row.welders)])
          .split('/')
          .map(stampOf),
      )
    if (row.wps) values.wps = wpsOf(row.wps)
    const weld = known ?? { id: newId(), projectId: project.id }
    if (known) {
      keepReject(known, values)
      leaveReport(known, values)
    } else {
      welds.push(weld)
      find.add(Object.assign(weld, { drawing: values.drawing, weldNo: values.weldNo }))
    }
    Object.assign(weld, known ? withoutNothing(values, known) : values)
    const rule = ndeRule(project, weld)
    if (weld.ndeResult && !weld.ndeMethod && !rule.excluded) {
      weld.ndeMethod = rule.method
      weld.ndeTier ??= 0
    }
    // "Date" beside "Result" under "RT" is the day of that result.
    const examined = row.ndeResult && !exams.some(({ method }) => method === weld.ndeMethod)
    if (examined) weld.ndeDate = normDate(row[`x_${weld.ndeMethod}_date`]) || weld.ndeDate
    if (exams.length > 0) mergeExams(project, weld, exams)
    done.push({ weld, isNew: !known, isInferred })
    unread.set(weld.id, unreadOf(row, values))
  }
  const skipped = (taken: number): string[] => (taken < rows.length ? [`${rows.length - taken} skipped`] : [])
  return {
    unread,
    repeated: done.length - unread.size,
    kept: skipped(done.length),
    summary(isTaken) {
      const taken = done.filter(({ weld }) => isTaken(weld))
      const added = taken.filter(({ isNew }) => isNew).length
      const inferred = taken.filter(({ isInferred }) => isInferred).length
      const counts = [`${added} added`, `${taken.length - added} updated`, ...skipped(taken.length)]
      return `Weld log: ${counts.join(', ')}${inferred > 0 ? ` · line class read from the drawing number on ${inferred}` : ''}`
    },
  }
}

/** "T11" in a log is the welder T-11 of the register, unless it has a T11 as well. */
function registeredName(names: readonly string[] = []): (written: string) => string {
  const plain = (name: string) => nameKey(name).replace(/[^\p{L}\d]/gu, '')
  const known = new Set(names.map(nameKey))
  const alike = Map.groupBy(names, plain)
  return written => {
    const [only, other] = alike.get(plain(written)) ?? []
    return !only || other || known.has(nameKey(written)) ? written : only
  }
}

/** They take a millisecond or two. */
const ROWS_A_STEP = 50

/** A blank cell over a blank value changes nothing. */
const withoutNothing = (values: Partial<WeldRecord>, known: WeldRecord): Partial<WeldRecord> =>
  Object.fromEntries(Object.entries(values).filter(([key, value]) => value || known[key as keyof WeldRecord]))

/** A cell that is filled, and yet names no value. */
export const saysNothing = (text = ''): boolean =>
  /^(?:\W*|n\W?a\W?|no|none|nil|tb[ad]|open|pending|(?:not )?re(?:q|quired))$/i.test(text)

/** A tick, also as Excel keeps the one of the font Wingdings. */
const TICK = /^[✓✔☑√ü]$/i

const unreadOf = (row: ImportedRow, values: Partial<WeldRecord>): ImportedRow =>
  Object.fromEntries(
    (['weldDate', 'fitUp', 'visual', 'ndeResult'] as const).flatMap(key => {
      const text = row[key] ?? ''
      return !saysNothing(text) && !values[key] ? [[key, text]] : []
    }),
  )

/** What the row says of the weld, beside what the project's rules say already. */
function valuesFor(project: Project, row: ImportedRow, known: WeldRecord | undefined) {
  const values = { ...readRow(row, known), isInferred: false }
  if (!values.lineClass) {
    // What somebody entered is better than nothing, and than a guess.
    delete values.lineClass
    const ofLine = known?.lineClass ? '' : lineClassFromRef(project, row.x_line)
    const named = known?.lineClass ? '' : ofLine || lineClassFromRef(project, row.drawing ?? known?.drawing)
    if (named) Object.assign(values, { lineClass: named, isInferred: !ofLine })
  }
  // An exported log tells of welds that a rule leaves out: they must follow the rule when it changes.
  if (values.ndeExcluded && ndeRule(project, { ...known, ...values, ndeExcluded: false }).excluded) {
    delete values.ndeExcluded
    delete values.ndeExcludeReason
  }
  return values
}

type WeldFinder = ((row: ImportedRow) => WeldRecord | undefined) & { add(weld: WeldRecord): void }

/**
 * By drawing and number; a log without drawings means the only weld of that number. An isometric may call 4 what the
 * log calls W-04: that is one weld, unless either has two of them.
 */
function* weldsOf(welds: readonly WeldRecord[], rows: readonly ImportedRow[]): Steps<WeldFinder> {
  const known = yield* grouped(welds, numberOnDrawing)
  const asked = yield* grouped(rows, numberOnDrawing)
  const byIdentity = new Map<string, WeldRecord>()
  const byNumber = new Map<string, WeldRecord[]>()
  const add = (weld: WeldRecord) => {
    byIdentity.set(weldIdentity(weld), weld)
    addTo(byNumber, weldIdentity({ weldNo: weld.weldNo }), weld)
  }
  for (const part of inParts(welds)) {
    part.forEach(add)
    yield
  }
  const find = (row: ImportedRow) => {
    const found = byIdentity.get(weldIdentity(row))
    if (found) return found
    if (row.drawing) {
      const [alike, ...others] = known.get(numberOnDrawing(row)) ?? []
      return others.length > 0 || asked.get(numberOnDrawing(row))?.length !== 1 ? undefined : alike
    }
    if (row.drawing !== undefined) return undefined
    const [only, other] = byNumber.get(weldIdentity(row)) ?? []
    return other ? undefined : only
  }
  return Object.assign(find, { add })
}

function* grouped<Item>(items: readonly Item[], keyOf: (item: Item) => string): Steps<Map<string, Item[]>> {
  const groups = new Map<string, Item[]>()
  for (const part of inParts(items)) {
    for (const item of part) addTo(groups, keyOf(item), item)
    yield
  }
  return groups
}

/** Under "NDE" some logs have the method, others "OK" or "RT repair". */
function withNdeResult(row: ImportedRow): ImportedRow {
  const { ndeMethod = '', ndeResult } = row
  if (ndeResult || !resultOf(ndeMethod)) return row
  const { ndeMethod: _, ...others } = row
  const method = detectMethod(ndeMethod)
  return { ...others, ...(method && { ndeMethod: method }), ndeResult: ndeMethod }
}

/** By which a weld of a drawing, or of another log, is one that the log has already. */
export const numberOnDrawing = ({ drawing, weldNo }: Pick<WeldRecord, 'drawing' | 'weldNo'>): string =>
  weldIdentity({ drawing, weldNo: weldNumber(weldNo) })

/** A log that knows only the last result must not wipe out a reject. */
function keepReject(weld: WeldRecord, { ndeResult, ndeReport }: Partial<WeldRecord>): void {
  const { ndeMethod: method = '', ndeResult: result = '', ndeReport: report = '', ndeDate: date = '' } = weld
  const isSame = ndeResult === 'Reject' && (ndeReport ?? report) === report
  const history = weld.ndeHistory ?? []
  // A log that is imported again tells again of the reject and of its repair.
  const isKept = history.some(old => old.method === method && old.result === result && old.report === report)
  if (result !== 'Reject' || ndeResult === undefined || isSame || isKept) return
  weld.ndeHistory = [...history, { method, result, report, date }]
}

/** The day, the technician and the copy of a report do not belong to the next one. */
function leaveReport(weld: WeldRecord, { ndeReport }: Partial<WeldRecord>): void {
  const plain = (report = '') => report.toUpperCase().replace(/\W/g, '')
  if (!plain(ndeReport) || !plain(weld.ndeReport) || plain(ndeReport) === plain(weld.ndeReport)) return
  for (const key of ['ndeDate', 'ndeTech', 'ndeDoc', 'ndeDocName'] as const) if (weld[key]) weld[key] = ''
}

function readRow(row: ImportedRow, known: WeldRecord | undefined): Partial<WeldRecord> & { exams: ExamEntry[] } {
  const texts = Object.fromEntries(Object.entries(row).filter(([key]) => !key.startsWith('x_')))
  const values: Partial<WeldRecord> & { exams: ExamEntry[] } = {
    ...texts,
    exams: examsOf(row),
  } as Partial<WeldRecord> & { exams: ExamEntry[] }
  for (const key of ['weldDate', 'fitUpDate', 'visualDate'] as const) if (row[key]) values[key] = normDate(row[key])
  Object.assign(values, sizesOf(row))
  const thickness = row.thk || (/\bsch.*/i.exec(row.size ?? '')?.[0] ?? wallInSize(row.size))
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
  return String(parseLength(thickness) ?? thickness)
}

/** '4" Sch 40' */
const INCHES_AND_SCHEDULE = /(?<=\d) ?(?:["”″]|in(?:ch(?:es)?)?\b\.?)?(?: ?x? ?sch.*)?$/i

/** The size says more than an outside diameter, unless that belongs to no standard size. */
function sizesOf({ size, od }: ImportedRow): Pick<WeldRecord, 'size' | 'od'> {
  const measured = od ? ofDiameter(od) : {}
  if (size) {
    // A cell holds 0.75 where a drawing says 3/4.
    const written = /^\d*\.\d+$/.test(size) ? fmtNps(Number(size)) : size.replace(INCHES_AND_SCHEDULE, '')
    const typed = sizeFields(size, 'nps')
    const nominal = typed.size === size ? { size: written, od: '' } : typed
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
