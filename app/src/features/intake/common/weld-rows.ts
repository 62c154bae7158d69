// How the rows of a weld log get into the project's weld log.
import { ofProject } from '../../../base/kernel/common/groups.ts'
import type { Project } from '../../../base/kernel/common/records.ts'
import { remember } from '../../../base/kernel/common/remember.ts'
import { isAsBuilt, isEarlier } from '../../../base/kernel/common/revisions.ts'
import type { Steps } from '../../../base/kernel/common/steps.ts'
import { fmtOd } from '../../../trade/pipe-sizes.ts'
import { stationAndNumber } from '../../../trade/weld-key.ts'
import { ndeRule } from '../../welding/common/nde-rules.ts'
import type { WelderRecord, WeldRecord, WpsRecord } from '../../welding/common/records.ts'
import { isReject } from '../../welding/common/results.ts'
import { type ClassOfLine, classOfLine } from './class-of-line.ts'
import { endCutOuts, isMadeByOthers, logInPlaceOf, withReplaced } from './cut-outs.ts'
import { lastDay, withoutBlanks, withoutOverruling } from './kept-values.ts'
import { listedByMethod, takeExams } from './log-exams.ts'
import { registeredName, registeredWelders, withWeldersOf } from './registered-names.ts'
import { followNumbers, giveNumber, otherWelds } from './renumbered-welds.ts'
import { keepRepairs, ofRepaired, repairOf, repairRows } from './repair-rows.ts'
import { partedBySpool, withoutRevisions } from './sheets-of-drawings.ts'
import { weldFinder } from './weld-finder.ts'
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
  /** How many welds got another number, as their drawing counts anew. */
  renumbered?: number
  /** Ids of welds whose numbers seem to mean others in the log: the user decides. */
  unsure?: ReadonlySet<string>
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
  /** What looks like another weld under an old number is one: the user says so. */
  areOthers?: boolean
  /** The numbers are written as in the log: its weld 4 is not the W-04 of a row. */
  isExact?: boolean
}

/** A row that was taken in. */
interface TakenRow {
  weld: WeldRecord
  isNew: boolean
  /** Whether its line class was read from the drawing number. */
  isInferred: boolean
}

/** A cell of a mapped column counts also when it is blank. */
export function* applyWeldRows(
  log: readonly ImportedRow[],
  { project, welds, newId, isLastWord = false, areOthers = false, isExact = false, ...registers }: WeldLog,
): Steps<ImportResult> {
  const logged = ofProject(welds, project.id)
  const names = {
    welders: remember(registeredWelders(withWeldersOf(logged, registers.welders))),
    wps: registeredName(registers.wps?.map(({ number }) => number)),
    lineClass: classOfLine(project, log),
  }
  const written = withReplaced(partedBySpool(withoutRevisions(log, logged), logged), logged)
  const { rows, renumbered } = isExact
    ? { rows: written, renumbered: 0 }
    : yield* followNumbers(written, logged, names.welders)
  let find = yield* weldFinder(logged, rows, isExact)
  const repairs = yield* repairRows(rows, logged)
  const inDoubt = yield* otherWelds(
    rows.filter(row => !repairs.has(row)),
    find,
    names.welders,
  )
  if (areOthers) {
    for (const weld of inDoubt) giveNumber(weld)
    find = yield* weldFinder(logged, rows, isExact)
  }
  const retold = new Set([...repairs].map(row => find(ofRepaired(row))))
  const examLog = { project, isLastWord, byMethod: yield* listedByMethod(rows) }
  const lastOfLog = lastDay(rows)
  const add = (values: Partial<WeldRecord>): WeldRecord => {
    const weld = { id: newId(), projectId: project.id, ...values }
    welds.push(weld)
    find.add(weld)
    return weld
  }
  const update = (weld: WeldRecord, values: Partial<WeldRecord>): WeldRecord => {
    const { notes } = weld
    Object.assign(weld, withoutBlanks(values, weld, lastOfLog))
    if (notes && !retold.has(weld)) keepRepairs(weld, notes)
    return weld
  }
  /** The weld on record, unless others have made another one in its place. */
  const inPlace = (weld: WeldRecord | undefined, row: ImportedRow): WeldRecord | undefined => {
    if (!weld || !isReject(weld) || inDoubt.has(weld)) return weld
    const told = { ...readRow(row, weld), welders: names.welders(row.welders ?? '') }
    return isMadeByOthers(weld, told) ? logInPlaceOf(project, weld, told.weldDate!, add) : weld
  }
  const taken: TakenRow[] = []
  const unread = new Map<string, ImportedRow>()
  const staying = new Set<WeldRecord>()
  let merged = 0
  const repairsLast = [...rows.filter(row => !repairs.has(row)), ...repairs]
  for (const [at, written] of repairsLast.entries()) {
    if (at % ROWS_A_STEP === 0) yield
    const repaired = repairs.has(written) ? find(ofRepaired(written)) : undefined
    const row = withNdeResult(repaired ? repairOf(written, repaired) : written)
    if (!row.weldNo) continue
    const before = repaired ?? find(row)
    const known = repaired ?? inPlace(before, row)
    // A revision took it out before it was made: whoever deleted it does not want it back each week.
    if (row.x_deleted && !row.weldDate && !known) continue
    const { exams, isInferred, ...values } = valuesFor(project, row, known, names)
    const notRead = unreadOf(row, values)
    const isOverruled = known && !repaired && !isLastWord && withoutOverruling(values, known)
    const { ndeMethod, ndeResult, ndeReport, ndeDate, ...others } = values
    const weld = known ? update(known, others) : add(others)
    const stays = takeExams(examLog, weld, row, { ndeMethod, ndeResult, ndeReport, ndeDate, exams })
    if (isOverruled || stays) staying.add(weld)
    else staying.delete(weld)
    if (repaired && unread.has(weld.id)) merged++
    else {
      taken.push({ weld, isNew: weld !== before, isInferred })
      unread.set(weld.id, notRead)
    }
  }
  const made = taken.map(({ weld }) => weld)
  endCutOuts(project, made, welds)
  const { kept, summary } = counted(taken, rows.length - merged)
  const isOutdated = rows.some((row, at) => !row.weldNo && written[at]!.weldNo)
  return {
    unread,
    repeated: taken.length - unread.size,
    stays: staying.size,
    renumbered,
    unsure: new Set(areOthers ? [] : [...inDoubt].map(({ id }) => id)),
    kept: isOutdated ? [...kept, 'as the drawing was numbered anew since'] : kept,
    summary,
  }
}

/** What is said of a log with so many rows. */
function counted(rows: readonly TakenRow[], count: number): Pick<ImportResult, 'kept' | 'summary'> {
  const skipped = (taken: number): string[] => (taken < count ? [`${count - taken} skipped`] : [])
  return {
    kept: skipped(rows.length),
    summary(isTaken) {
      const taken = rows.filter(({ weld }) => isTaken(weld))
      const added = taken.filter(({ isNew }) => isNew).length
      const inferred = taken.filter(({ isInferred }) => isInferred).length
      const counts = [`${added} added`, `${taken.length - added} updated`, ...skipped(taken.length)]
      return `Weld log: ${counts.join(', ')}${inferred > 0 ? ` · line class read from the drawing number on ${inferred}` : ''}`
    },
  }
}

/** They take a millisecond or two. */
const ROWS_A_STEP = 50

const unreadOf = (row: ImportedRow, values: Partial<WeldRecord>): ImportedRow =>
  Object.fromEntries(
    (['weldDate', 'fitUp', 'visual', 'ndeResult', 'size', 'od', 'thk'] as const).flatMap(key => {
      const text = row[key] ?? ''
      // A standard size is kept without its outside diameter, and the tubes of dairies by that alone.
      const isRead = values[key] || (key === 'od' && values.od === '') || (key === 'size' && values.od)
      return !saysNothing(text) && !isRead ? [[key, text]] : []
    }),
  )

/** The names that a cell means, as the registers write them. */
interface Names extends Record<'welders' | 'wps', (written: string) => string> {
  lineClass: ClassOfLine
}

/** What the row says of the weld, beside what the project's rules say already. */
function valuesFor(project: Project, row: ImportedRow, known: WeldRecord | undefined, names: Names) {
  const values = { ...readRow(row, known), isInferred: false }
  if (!values.lineClass) {
    // What somebody entered is better than nothing, and than a guess.
    delete values.lineClass
    if (!known?.lineClass) Object.assign(values, names.lineClass(row.x_line, row.drawing ?? known?.drawing))
  }
  // The weld was checked against a later revision since, or made to the one that an as-built followed.
  const isDrawnAfter = Boolean(known?.weldDate && known.isoRev) && isAsBuilt(values.isoRev)
  if (isDrawnAfter || isEarlier(values.isoRev, known?.isoRev)) delete values.isoRev
  // Whoever made it had the drawing of that day, and only a check brings it to the next one.
  if (known?.weldDate && isEarlier(known.isoRev, values.isoRev)) {
    values.isoRevInLog = values.isoRev
    delete values.isoRev
  }
  // An exported log tells of welds that a rule leaves out: they must follow the rule when it changes.
  if (values.ndeExcluded && ndeRule(project, { ...known, ...values, ndeExcluded: false }).excluded) {
    delete values.ndeExcluded
    delete values.ndeExcludeReason
  }
  if (known && isSameWithoutStation(row, known)) delete values.weldNo
  // Our own workbook has 2.087 for the 2.0866 of a tube of 53 mm.
  if (known?.od && values.od && fmtOd(Number(values.od)) === fmtOd(Number(known.od))) values.od = known.od
  if (row.welders) values.welders = names.welders(row.welders)
  if (row.wps) values.wps = names.wps(row.wps)
  return values
}

/** A log with the stations in a column of their own writes J-0412 for KP12+350 J-0412, which keeps its name. */
const isSameWithoutStation = ({ weldNo = '' }: ImportedRow, known: WeldRecord): boolean =>
  !stationAndNumber(weldNo)[0] && stationAndNumber(known.weldNo ?? '')[0] !== ''
