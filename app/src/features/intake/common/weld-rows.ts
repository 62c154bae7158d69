// How the rows of a weld log get into the project's weld log.
import { validDate } from '../../../base/kernel/common/days.ts'
import { addTo, ofProject } from '../../../base/kernel/common/groups.ts'
import type { Day, Project } from '../../../base/kernel/common/records.ts'
import { remember } from '../../../base/kernel/common/remember.ts'
import { isEarlier } from '../../../base/kernel/common/revisions.ts'
import { inParts, type Steps } from '../../../base/kernel/common/steps.ts'
import { normDate } from '../../../papers/readers/forms/dates.ts'
import { detectMethod } from '../../../papers/readers/nde/methods.ts'
import { isMethodOf } from '../../../trade/nde-methods.ts'
import { sheetKey, stationAndNumber } from '../../../trade/weld-key.ts'
import { heatReq } from '../../heat-treatment/common/heat-treatment.ts'
import { isTooHard } from '../../heat-treatment/common/treatment-exams.ts'
import { ndeRule } from '../../welding/common/nde-rules.ts'
import type { WelderRecord, WeldRecord, WpsRecord } from '../../welding/common/records.ts'
import { lineClassFromRef } from '../../welding/common/weld-entry.ts'
import { mayBeOnSheet, numberOnDrawing, weldIdentity } from '../../welding/common/weld-identity.ts'
import { endCutOuts } from './cut-outs.ts'
import { type LogResult, lotMethod, mergeExams, takeLogResult, WITHOUT_REPAIR } from './nde-results.ts'
import { registeredName, registeredWelders, withWeldersOf } from './registered-names.ts'
import { keepRepairs, ofRepaired, repairOf, repairRows } from './repair-rows.ts'
import { goOnOverSheets, withoutRevisions } from './sheets-of-drawings.ts'
import { readRow, saysNothing, withNdeResult } from './weld-log-cells.ts'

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
  /** Results on record that the log has blank, or accepts without telling a later report. */
  stays?: number
}

interface WeldLog {
  project: Project
  /** The registers whose names the log may write in another way. */
  welders?: readonly Pick<WelderRecord, 'stamp' | 'name'>[]
  wps?: readonly Pick<WpsRecord, 'number'>[]
  /** All of them; new ones are added. */
  welds: WeldRecord[]
  newId: () => string
  /** Its blank cells empty results, and what it accepts was repaired: the user says so. */
  isLastWord?: boolean
  /** The numbers are written as in the log: its weld 4 is not the W-04 of a row. */
  isExact?: boolean
}

/** A cell of a mapped column counts also when it is blank. */
export function* applyWeldRows(
  log: readonly ImportedRow[],
  { project, welds, newId, isLastWord = false, isExact = false, ...registers }: WeldLog,
): Steps<ImportResult> {
  const logged = ofProject(welds, project.id)
  const rows = withoutRevisions(log, logged)
  const find = yield* weldFinder(logged, rows, isExact)
  const repairs = yield* repairRows(rows, logged)
  const retold = new Set([...repairs].map(row => find(ofRepaired(row))))
  const byMethod = yield* listedByMethod(rows)
  const lastOfLog = lastDay(rows)
  const weldersOf = registeredWelders(withWeldersOf(logged, registers.welders))
  const wpsOf = registeredName(registers.wps?.map(({ number }) => number))
  const done: { weld: WeldRecord; isNew: boolean; isInferred: boolean }[] = []
  const unread = new Map<string, ImportedRow>()
  const staying = new Set<WeldRecord>()
  let merged = 0
  const repairsLast = [...rows.filter(row => !repairs.has(row)), ...repairs]
  for (const [at, written] of repairsLast.entries()) {
    if (at % ROWS_A_STEP === 0) yield
    const repaired = repairs.has(written) ? find(ofRepaired(written)) : undefined
    const row = withNdeResult(repaired ? repairOf(written, repaired) : written)
    if (!row.weldNo) continue
    const known = repaired ?? find(row)
    const { exams, isInferred, ...values } = valuesFor(project, row, known)
    if (known && isSameWithoutStation(row, known)) delete values.weldNo
    if (row.welders) values.welders = weldersOf(row.welders)
    if (row.wps) values.wps = wpsOf(row.wps)
    const weld = known ?? { id: newId(), projectId: project.id }
    let stays = known && !repaired && !isLastWord ? withoutOverruling(values, known) : false
    const { ndeMethod, ndeResult, ndeReport, ndeDate, ...others } = values
    const notes = known?.notes
    Object.assign(weld, known ? withoutBlanks(others, known, lastOfLog) : others)
    if (notes && !retold.has(known)) keepRepairs(weld, notes)
    if (!known) {
      welds.push(weld)
      find.add(weld)
    }
    const said: LogResult = { ndeMethod, ndeResult, ndeReport, ndeDate }
    // "Report No." beside columns of methods is that of the only result.
    const [only, other] = exams.filter(exam => exam.result && !exam.report && !WITHOUT_REPAIR.includes(exam.method))
    if (!ndeResult && ndeReport && only && !other && ['', only.method].includes(detectMethod(ndeReport))) {
      only.report = ndeReport
      delete said.ndeReport
    }
    const lot = lotMethod(project, weld)
    const method = ndeMethod || row.x_method || lot
    // "Date" beside "Result" under "RT" is the day of that result.
    const day = exams.some(exam => exam.method === method) ? '' : normDate(row[`x_${method}_date`])
    if (ndeResult && day) said.ndeDate ||= day
    // "RT Result" is no ultrasonic one, where the weld's lot is examined so.
    const isOfLot = (ndeMethod && !byMethod.has(numberOnDrawing(row))) || !lot || isMethodOf(lot, method)
    if (!isOfLot && ndeResult)
      exams.push({ method, result: ndeResult, report: ndeReport ?? '', date: said.ndeDate ?? '' })
    if (isOfLot && takeLogResult(project, weld, said, isLastWord)) stays = true
    for (const exam of exams) if (exam.readings && isTooHard(exam, heatReq(project, weld))) exam.result = 'Reject'
    if (exams.length > 0) mergeExams(project, weld, exams)
    if (stays) staying.add(weld)
    else staying.delete(weld)
    if (repaired && unread.has(weld.id)) {
      merged++
      continue
    }
    done.push({ weld, isNew: !known, isInferred })
    unread.set(weld.id, unreadOf(row, values))
  }
  const made = done.map(({ weld }) => weld)
  endCutOuts(project, made, welds)
  const count = rows.length - merged
  const skipped = (taken: number): string[] => (taken < count ? [`${count - taken} skipped`] : [])
  return {
    unread,
    repeated: done.length - unread.size,
    stays: staying.size,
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

/** A log with the stations in a column of their own writes J-0412 for KP12+350 J-0412, which keeps its name. */
const isSameWithoutStation = ({ weldNo = '' }: ImportedRow, known: WeldRecord): boolean =>
  !stationAndNumber(weldNo)[0] && stationAndNumber(known.weldNo ?? '')[0] !== ''

/** They take a millisecond or two. */
const ROWS_A_STEP = 50

/** The welds that have a row for each of their examinations: only one of these is that of the lot. */
function* listedByMethod(rows: readonly ImportedRow[]): Steps<ReadonlySet<string>> {
  const methods = new Map<string, string>()
  const several = new Set<string>()
  for (const part of inParts(rows)) {
    for (const row of part) {
      if (!row.ndeMethod) continue
      const weld = numberOnDrawing(row)
      if ((methods.get(weld) ?? row.ndeMethod) !== row.ndeMethod) several.add(weld)
      methods.set(weld, row.ndeMethod)
    }
    yield
  }
  return several
}

/** An inspection that rejected the weld is answered by a later one; a blank cell says nothing of any. */
function withoutOverruling(values: Partial<WeldRecord>, known: WeldRecord): boolean {
  let stays = false
  for (const [result, date] of INSPECTIONS) {
    const [was, is] = [known[result], values[result]]
    const isLater = validDate(known[date]) && (values[date] ?? '') > known[date]!
    if (!was || !(is === '' || (was === 'Reject' && is === 'Accept' && !isLater))) continue
    delete values[result]
    delete values[date]
    stays = true
  }
  return stays
}

const INSPECTIONS = [
  ['fitUp', 'fitUpDate'],
  ['visual', 'visualDate'],
] as const

/**
 * A blank cell empties what is there. It says nothing of what the weld has from its drawing, nor of a weld that was made
 * after the log was written.
 */
function withoutBlanks(values: Partial<WeldRecord>, known: WeldRecord, lastOfLog: Day): Partial<WeldRecord> {
  const isLater = lastOfLog !== '' && validDate(known.weldDate) && known.weldDate! > lastOfLog
  const isEmptied = (key: string) =>
    known[key as keyof WeldRecord] && !isLater && !(known.isoDoc && OF_DRAWING.includes(key))
  return Object.fromEntries(Object.entries(values).filter(([key, value]) => value || isEmptied(key)))
}

const OF_DRAWING = ['isoRev', 'sheet', 'system', 'size', 'thk', 'material', 'pNo', 'jointType', 'notes']

/** The log tells of nothing that happened after it. */
const lastDay = (rows: readonly ImportedRow[]): Day =>
  rows
    .flatMap(row => DAYS.map(key => dayOf(row[key])))
    .reduce((last, day) => (validDate(day) && day > last ? day : last), '')

const DAYS = ['weldDate', 'fitUpDate', 'visualDate', 'ndeDate']

/** The same few days stand in thousands of cells. */
const dayOf = remember((text: string | undefined) => normDate(text))

const unreadOf = (row: ImportedRow, values: Partial<WeldRecord>): ImportedRow =>
  Object.fromEntries(
    (['weldDate', 'fitUp', 'visual', 'ndeResult', 'size', 'od', 'thk'] as const).flatMap(key => {
      const text = row[key] ?? ''
      // The outside diameter of a standard size is not kept.
      const isRead = values[key] || (key === 'od' && values.od === '')
      return !saysNothing(text) && !isRead ? [[key, text]] : []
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
  // The weld was checked against a later revision since.
  if (isEarlier(values.isoRev, known?.isoRev)) delete values.isoRev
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
export function* weldFinder(
  welds: readonly WeldRecord[],
  rows: readonly ImportedRow[],
  isExact = false,
): Steps<WeldFinder> {
  const known = yield* grouped(welds, numberOnDrawing)
  const asked = yield* grouped(rows, numberOnDrawing)
  const goOn = yield* goOnOverSheets(welds, rows)
  const byIdentity = new Map<string, WeldRecord[]>()
  const byNumber = new Map<string, WeldRecord[]>()
  const add = (weld: WeldRecord) => {
    addTo(byIdentity, weldIdentity(weld), weld)
    addTo(byNumber, weldIdentity({ weldNo: weld.weldNo }), weld)
  }
  for (const part of inParts(welds)) {
    part.forEach(add)
    yield
  }
  const find = (row: ImportedRow) => {
    const isOnSheet = (other: WeldRecord | ImportedRow) => mayBeOnSheet(row, other) || goOn(row.drawing)
    const found = byIdentity.get(weldIdentity(row))?.filter(isOnSheet) ?? []
    if (found.length > 0) return onItsSheet(found, row)
    if (isExact && row.drawing) return undefined
    if (row.drawing) {
      const [alike, ...others] = known.get(numberOnDrawing(row))?.filter(isOnSheet) ?? []
      const isAskedOnce = asked.get(numberOnDrawing(row))?.filter(isOnSheet).length === 1
      return others.length > 0 || !isAskedOnce ? undefined : alike
    }
    if (row.drawing !== undefined) return undefined
    const [only, other] = byNumber.get(weldIdentity(row)) ?? []
    return other ? undefined : only
  }
  return Object.assign(find, { add })
}

/** Of a row without a sheet nobody can tell which of two sheets it means. */
function onItsSheet(welds: readonly WeldRecord[], { sheet }: ImportedRow): WeldRecord | undefined {
  const own = welds.findLast(weld => sheetKey(weld.sheet) === sheetKey(sheet))
  return own ?? (sheet || welds.every(weld => mayBeOnSheet(weld, welds[0]!)) ? welds.at(-1) : undefined)
}

function* grouped<Item>(items: readonly Item[], keyOf: (item: Item) => string): Steps<Map<string, Item[]>> {
  const groups = new Map<string, Item[]>()
  for (const part of inParts(items)) {
    for (const item of part) addTo(groups, keyOf(item), item)
    yield
  }
  return groups
}
