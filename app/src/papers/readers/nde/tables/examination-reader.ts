// Reads the result of one examination from the rows of a table, with what its other columns say of it.
import type { MeasurementReader } from '../../measurements/measured.ts'
import { isRepair } from '../known-welds.ts'
import { detectMethod, type NdeMethod } from '../methods.ts'
import { wordsInEnglish } from '../other-languages.ts'
import { drawingColumn } from '../result-columns.ts'
import { isTick } from '../ticks.ts'
import { type Verdict, verdictOf } from '../verdicts.ts'
import type { Log } from '../weld-log.ts'
import type { Block } from './blocks.ts'
import { type Heading, headingOf } from './column-kinds.ts'
import { type Examination, factsReader } from './examinations.ts'
import type { Group } from './groups.ts'
import { DEFECT, TO_FOLLOW, withRemarks } from './remarks.ts'
import { AGAIN, answerIn, type Column, isStage, schemeOf } from './schemes.ts'

/** What a reader of tables is told about the report. */
export interface Around {
  log: Log
  legend: ReadonlyMap<string, Verdict>
  /** What the notes below its tables conclude, by their marks */
  notes: ReadonlyMap<string, Verdict>
  isDayFirst: boolean
  /** Whether cells stand below their headings; else a row with a blank one tells nothing of its columns. */
  isAligned: boolean
  measurementsOf: (method: NdeMethod | '', headers: readonly string[]) => MeasurementReader | undefined
  /** Each row is of an examination of its own, and tells its day and report. */
  isLog: boolean
  /** "A" in place of a drawing, where the report lists what it means */
  drawings: ReadonlyMap<string, string>
}

export function examinationReader(
  examination: Examination,
  { weld, headers }: Block,
  groups: readonly Group[],
  { legend, isDayFirst, measurementsOf }: Around,
) {
  const repairs = repairColumn(examination.columns, groups)
  // "Rep." over "0   0   1" rejects no weld.
  const columns = examination.columns.map((column, at) => (at === repairs ? { ...column, isOther: true } : column))
  const scheme = schemeOf(
    columns,
    groups.map(({ rows }) => rows.map(({ row }) => row.cells)),
    legend,
    weld,
  )
  const kinds = columns.map(({ label, group, isOther }) => (isOther ? NOTHING : headingOf(label, group)))
  const drawing = drawingColumn(headers, weld)
  // "+ none or acceptable, - not acceptable" beside a line of a checklist explains it for all welds.
  const isForAll = (at: number) => {
    const cells = groups.map(({ rows }) => rows[0]?.row.cells[at] ?? '')
    return cells.length > 2 && cells[0]!.length > 20 && cells.every(cell => cell === cells[0])
  }
  const isRemark = (at: number) =>
    !isForAll(at) &&
    at !== weld &&
    at !== drawing &&
    !scheme?.columns.has(at) &&
    !kinds[at]!.isEarlier &&
    REMARKS.has(kinds[at]!.kind)
  // "R" and "F" are root and final.
  const haveFinal = (at: number) =>
    groups.some(({ rows }) => rows.some(({ row }) => /^f(?:inal)?$/i.test(row.cells[at]!)))
  const isRepairShot = (cells: readonly string[]) =>
    /[1-9]/.test(cells[repairs] ?? '') ||
    columns.some(({ label }, at) =>
      /^rep/i.test(label) && isStage(columns, at)
        ? isTick(cells[at])
        : STAGE.test(label) &&
          !haveFinal(at) &&
          // "R = Released"
          legend.get(cells[at] ?? '') !== 'Accept' &&
          /^(?:R\d?|rep(?:air)?(?: ?\d)?)$/i.test(cells[at] ?? ''),
    )
  // "Reinsp." with a tick beside the reject
  const isMended = (cells: readonly string[]) =>
    columns.some(
      ({ label }, at) => AGAIN.test(label) && (isTick(cells[at]) || verdictOf(cells[at], legend) === 'Accept'),
    )
  const wasRejected = (cells: readonly string[]) =>
    kinds.some(
      ({ isEarlier }, at) => isEarlier && !scheme?.columns.has(at) && verdictOf(cells[at], legend) === 'Reject',
    )
  // Where each film has its result, one with a dash and a remark is still to be judged.
  const films = groups.flatMap(({ rows }) => (rows.length > 1 ? rows.map(({ row }) => row.cells) : []))
  const haveResults = films.length > 0 && films.filter(cells => scheme?.of(cells)).length >= 0.8 * films.length
  const isToBeJudged = (cells: readonly string[], remarks: readonly string[]) =>
    haveResults &&
    films.includes(cells as string[]) &&
    // Each other film is ticked.
    (scheme!.columns.size > 1 ||
      (remarks.length > 0 && scheme!.columns.values().some(at => /^[–-]$/.test(cells[at] ?? ''))))
  // Inside and outside are fine, and the status is "Pending".
  const isOpen = (at: number, cell: string) =>
    !examination.own.length && /^(?:result|status)$/.test(kinds[at]!.kind) && !kinds[at]!.isEarlier && OPEN.test(cell)
  const isNamedResult = (at: number) =>
    kinds[at]!.kind === 'result' && !kinds[at]!.isEarlier && /^results?$/i.test(columns[at]!.label)
  // "Tight" over "☒ Yes ☐ No", and a "No" in one row
  const denials = columns.flatMap((_, at) => {
    const cells = groups.map(({ rows }) => rows[0]?.row.cells[at] ?? '')
    const isOfChoices = !scheme?.columns.has(at) && kinds[at]!.kind === 'other' && cells.some(cell => /☒/.test(cell))
    const decided = cells.filter(cell => isAffirmed(cell) || isDenied(cell))
    return isOfChoices && cells.filter(isAffirmed).length > 0.6 * decided.length ? [at] : []
  })
  // "MPI to follow" beside the result of VT
  const followingIn = (remark: string) => detectMethod(FOLLOWS.exec(remark)?.[1]) || undefined
  const isOfOther = (remark: string) =>
    examination.own.length > 0 && (followingIn(remark) ?? examination.method) !== examination.method
  return {
    examination,
    scheme,
    factsOf: factsReader(examination, isDayFirst),
    inRow: measurementsOf(examination.method, headers)?.inRow(headers, weld),
    verdictOf: (cells: readonly string[], withoutRemarks = false): Verdict => {
      const stated = scheme?.of(cells) ?? ''
      if (withoutRemarks) return stated
      // "Acceptable, film 2 to be reshot"
      const tellsResult = (at: number) => scheme!.columns.has(at) || /^(?:result|status)$/.test(kinds[at]!.kind)
      if (stated === 'Accept' && cells.some((cell, at) => tellsResult(at) && TO_FOLLOW.test(cell))) return 'Unclear'
      if (stated === 'Accept' && denials.some(at => isDenied(cells[at]!))) return 'Unclear'
      if (stated === 'Accept' && kinds.keys().some(at => isOpen(at, cells[at] ?? ''))) return 'Unclear'
      if (stated === 'Reject' && isMended(cells)) return 'Repaired - Accept'
      // Beside "Status", somebody may write "Reject" in place of the initials under "Final".
      const isRejected = (at: number) =>
        /^(?:result|status|seen)$/.test(kinds[at]!.kind) &&
        !kinds[at]!.isEarlier &&
        !scheme?.columns.has(at) &&
        (/^(?!re-?(?:p|take|sho))\p{L}{3,}$/iu.test(cells[at] ?? '') ||
          (isNamedResult(at) && /^repair$/i.test(cells[at] ?? '')) ||
          (kinds[at]!.kind === 'result' && legend.has(cells[at] ?? ''))) &&
        verdictOf(cells[at], legend) === 'Reject'
      // "Pass   Fail" of the outside, and again of the inside
      const isFailed = (at: number) =>
        kinds[at]!.kind === 'reject' && !kinds[at]!.isEarlier && !scheme!.columns.has(at) && isTick(cells[at])
      if (stated === 'Accept' && kinds.keys().some(at => isRejected(at) || isFailed(at))) return 'Reject'
      if (stated === '' && kinds.keys().some(at => isNamedResult(at) && isRejected(at))) return 'Reject'
      const isToBeShot = (at: number) => isNamedResult(at) && verdictOf(cells[at], legend) === 'Retake'
      if (/^(?:Accept)?$/.test(stated) && kinds.keys().some(isToBeShot)) return 'Retake'
      const remarks = cells.filter((cell, at) => cell !== '' && isRemark(at) && !isOfOther(cell))
      if (remarks.some(remark => followingIn(remark) === examination.method))
        return stated === 'Accept' ? 'Unclear' : stated
      if (!stated && isToBeJudged(cells, remarks)) return 'Retake'
      // "Not acceptable", though elsewhere it may be "not applicable".
      if (
        /^(?:Unclear)?$/.test(stated) &&
        DEFECT.test(remarks.join()) &&
        scheme?.columns.values().some(at => /^NA$/i.test(cells[at] ?? ''))
      )
        return 'Reject'
      // "OK" under "Undercut" accepts no weld where no column judges it.
      const seen = scheme ? remarks : cells.filter((cell, at) => cell !== '' && kinds[at]!.kind === 'seen')
      return withRemarks(stated, {
        remarks: seen,
        hasResults: scheme !== undefined,
        isOfRepair:
          wasRejected(cells) ||
          isRepairShot(cells) ||
          /\bafter (?:the )?repair|\(rep(?:air)?\b/i.test(wordsInEnglish(cells[weld] ?? '')),
        isNumbered: isRepair(cells[weld] ?? ''),
      })
    },
  }
}

/** The one that counts the repairs of each weld; -1 without one. */
const repairColumn = (columns: readonly Column[], groups: readonly Group[]): number =>
  columns.findIndex(({ label }, at) => {
    const cells = /^rep(?:air)?s?\b/i.test(label) ? groups.map(({ rows }) => rows[0]?.row.cells[at] ?? '') : []
    return cells.includes('0') && cells.every(cell => /^\d?$/.test(cell))
  })

const isAffirmed = (cell: string): boolean => /^yes$/i.test(answerIn(cell))
const isDenied = (cell: string): boolean => /^no$/i.test(answerIn(cell))

const OPEN =
  /^(?:pend(?:ing)?|(?:on )?hold|open|await\w*|(?:under|in) (?:review|progress)|tb[ad]|not complete\w*|incomplete)\b/i

const FOLLOWS = /\b([RUMPV]T|PAUT|MPI|[DL]PI)\b(?: results?| report)? (?:to follow|pending|outstanding|awaited)\b/i

const NOTHING: Heading = { kind: 'never', isEarlier: false, isFinal: false }
const REMARKS = new Set(['seen', 'other', 'stage'])
const STAGE = /^(?:shot|stage|type of shot|exam(?:ination)? type|status|orig\w* rep\w*.*|rep(?:air)?\.?(?: no\.?)?)$/i
