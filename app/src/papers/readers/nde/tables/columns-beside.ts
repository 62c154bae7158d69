// Reads what the columns beside the results of an examination say of them: a second result, what is still to follow, and
// repairs.
import { detectMethod, type NdeMethod } from '../methods.ts'
import { wordsInEnglish } from '../other-languages.ts'
import { isTick } from '../ticks.ts'
import { type Verdict, verdictOf } from '../verdicts.ts'
import { type Heading, headingOf } from './column-kinds.ts'
import type { Examination } from './examinations.ts'
import { DEFECT, TO_FOLLOW } from './remarks.ts'
import { AGAIN, answerIn, type Column, isStage, type Scheme } from './schemes.ts'

type Cells = readonly string[]

/** One examination in a table */
interface Examined {
  examination: Examination
  columns: readonly Column[]
  scheme: Scheme | undefined
  /** Of each weld */
  rows: readonly (readonly Cells[])[]
  legend: ReadonlyMap<string, Verdict>
}

const NOTHING: Heading = { kind: 'never', isEarlier: false, isFinal: false }
const kindsOf = (columns: readonly Column[]): Heading[] =>
  columns.map(({ label, group, isOther }) => (isOther ? NOTHING : headingOf(label, group)))

/** `names`: the columns of the weld and its drawing */
export function columnsBeside({ examination, columns, scheme, rows, legend }: Examined, names: readonly number[]) {
  const kinds = kindsOf(columns)
  const isBeside = (at: number) => !scheme?.columns.has(at) && !kinds[at]!.isEarlier
  const isNamedResult = (at: number) =>
    kinds[at]!.kind === 'result' && !kinds[at]!.isEarlier && /^results?$/i.test(columns[at]!.label)

  // "+ none or acceptable, - not acceptable" beside a line of a checklist explains it for all welds.
  const isForAll = (at: number) => {
    const cells = rows.map(([first]) => first?.[at] ?? '')
    return cells.length > 2 && cells[0]!.length > 20 && cells.every(cell => cell === cells[0])
  }
  // "R1" and "R2" of each weld are parts of a pipe.
  const isOfParts = (at: number) =>
    kinds[at]!.kind === 'other' &&
    rows.filter(([first]) => /^\p{Lu}\d{1,2}$/u.test(first?.[at] ?? '')).length > 0.8 * rows.length
  const isRemark = (at: number) =>
    isBeside(at) && REMARKS.has(kinds[at]!.kind) && !names.includes(at) && !isForAll(at) && !isOfParts(at)
  // "MPI to follow" beside the result of VT
  const isOfOther = (remark: string) =>
    examination.own.length > 0 &&
    ((followingIn(remark) ?? examination.method) !== examination.method || OF_AIR_TEST.test(remark))
  const remarksIn = (cells: Cells) => cells.filter((cell, at) => cell !== '' && isRemark(at) && !isOfOther(cell))

  // Where each film has its result, one with a dash and a remark is still to be judged.
  const films = rows.flatMap(own => (own.length > 1 ? own : []))
  const haveResults = films.length > 0 && films.filter(cells => scheme?.of(cells)).length >= 0.8 * films.length
  // "N11 R1   repair of report 0852" stands between its films.
  const judged = films.filter(cells => scheme?.of(cells))
  const ofEach = [...columns.keys()].filter(at => !names.includes(at) && judged.every(cells => cells[at]))
  const isFilm = (cells: Cells) => films.includes(cells) && (!ofEach.length || ofEach.some(at => cells[at]))
  const isToBeJudged = (cells: Cells, remarks: Cells) =>
    haveResults &&
    isFilm(cells) &&
    // Each other film is ticked.
    (scheme!.columns.size > 1 ||
      scheme!.columns.values().some(at => OPEN.test(cells[at] ?? '')) ||
      (remarks.length > 0 && scheme!.columns.values().some(at => /^[–-]$/.test(cells[at] ?? ''))))

  // "Acceptable, film 2 to be reshot"
  const isToFollow = (cell: string, at: number) =>
    TO_FOLLOW.test(cell) && (scheme!.columns.has(at) || /^(?:result|status)$/.test(kinds[at]!.kind))
  // Inside and outside are fine, and the status is "Pending".
  const isOpen = (cell: string, at: number) =>
    OPEN.test(cell) && !examination.own.length && /^(?:result|status)$/.test(kinds[at]!.kind) && !kinds[at]!.isEarlier
  // "Tight" over "☒ Yes ☐ No", and a "No" in one row
  const denials = columns.flatMap((_, at) => {
    const cells = rows.map(([first]) => first?.[at] ?? '')
    const isOfChoices = !scheme?.columns.has(at) && kinds[at]!.kind === 'other' && cells.some(cell => /☒/.test(cell))
    const decided = cells.filter(cell => isAffirmed(cell) || isDenied(cell))
    return isOfChoices && cells.filter(isAffirmed).length > 0.6 * decided.length ? [at] : []
  })

  // "Review by TPIA"
  const isOfParty = (at: number) =>
    isBeside(at) && kinds[at]!.kind !== 'never' && PARTY.test(`${columns[at]!.group} ${columns[at]!.label}`)
  // Beside "Status", somebody may write "Reject" in place of the initials under "Final".
  const isWritten = (cell: string, at: number) =>
    isBeside(at) &&
    /^(?:result|status|seen)$/.test(kinds[at]!.kind) &&
    // "返修后" is one word for "after repair".
    ((/^(?!re-?(?:p|take|sho))\p{L}{3,}$/iu.test(cell) && !/^after\b/.test(wordsInEnglish(cell))) ||
      ((isNamedResult(at) || kinds[at]!.isFinal) && /^repair$/i.test(cell)) ||
      // "Not satisfactory, to be repaired"
      (kinds[at]!.kind === 'result' && NOT_ACCEPTED.test(wordsInEnglish(cell))) ||
      (kinds[at]!.kind === 'result' && legend.has(cell)))
  const isRejected = (cell: string, at: number) =>
    (isWritten(cell, at) || (isOfParty(at) && (/\p{L}{3}/u.test(cell) || legend.has(cell)))) &&
    verdictOf(cell, legend) === 'Reject'
  // "Pass   Fail" of the outside, and again of the inside
  const isFailed = (cell: string, at: number) =>
    isBeside(at) && kinds[at]!.kind === 'reject' && !isStage(columns, at) && isTick(cell)
  // "Agency   Contractor   Client" under "Interpretation", and one of them asks for another film.
  const isToBeShot = (cell: string, at: number) =>
    (isNamedResult(at) || isOfParty(at) || (isBeside(at) && kinds[at]!.kind === 'result' && legend.has(cell))) &&
    verdictOf(cell, legend) === 'Retake'

  return {
    // "OK" under "Undercut" accepts no weld where no column judges it.
    remarksOf: (cells: Cells): string[] =>
      scheme ? remarksIn(cells) : cells.filter((cell, at) => cell !== '' && kinds[at]!.kind === 'seen'),

    /** What holds in place of the stated result */
    against: (stated: Verdict, cells: Cells): Verdict | undefined => {
      if (stated === 'Accept') {
        if (cells.some((cell, at) => isToFollow(cell, at) || isOpen(cell, at))) return 'Unclear'
        if (denials.some(at => isDenied(cells[at]!))) return 'Unclear'
        if (cells.some((cell, at) => isRejected(cell, at) || isFailed(cell, at))) return 'Reject'
      }
      if (stated === '' && cells.some((cell, at) => isNamedResult(at) && isRejected(cell, at))) return 'Reject'
      if (/^(?:Accept)?$/.test(stated) && cells.some(isToBeShot)) return 'Retake'
      const remarks = remarksIn(cells)
      if (remarks.some(remark => followingIn(remark) === examination.method))
        return stated === 'Accept' ? 'Unclear' : stated
      if (!stated && isToBeJudged(cells, remarks)) return 'Retake'
      // "Not acceptable", though elsewhere it may be "not applicable".
      const isUnsure =
        /^(?:Unclear)?$/.test(stated) && scheme?.columns.values().some(at => /^NA$/i.test(cells[at] ?? ''))
      return isUnsure && DEFECT.test(remarks.join()) ? 'Reject' : undefined
    },
  }
}

/** What a row tells of earlier results and repairs */
export function repairsBeside({ columns, scheme, rows, legend }: Omit<Examined, 'examination'>, counted: number) {
  const kinds = kindsOf(columns)
  // "R" and "F" are root and final.
  const haveFinal = (at: number) => rows.some(own => own.some(cells => /^f(?:inal)?$/i.test(cells[at]!)))
  const isRepairShot = (cells: Cells) =>
    // "Repaired before?" over "No" and "Yes, sheet 128"
    columns.some(({ label }, at) => /^repaired before\b/i.test(label) && /^yes\b/i.test(cells[at] ?? '')) ||
    columns.some(({ label }, at) =>
      /^rep/i.test(label) && isStage(columns, at)
        ? isTick(cells[at])
        : STAGE.test(label) &&
          !haveFinal(at) &&
          // "R = Released"
          legend.get(cells[at] ?? '') !== 'Accept' &&
          /^(?:R\d?|rep(?:air)?(?: ?\d)?)$/i.test(cells[at] ?? ''),
    )
  const wasRejected = (cells: Cells) =>
    cells.some((cell, at) => kinds[at]!.isEarlier && !scheme?.columns.has(at) && verdictOf(cell, legend) === 'Reject')
  return {
    /** "Reinsp." with a tick beside the reject */
    isMended: (cells: Cells): boolean =>
      columns.some(
        ({ label }, at) => AGAIN.test(label) && (isTick(cells[at]) || verdictOf(cells[at], legend) === 'Accept'),
      ),
    isOfRepair: (cells: Cells): boolean =>
      /[1-9]/.test(cells[counted] ?? '') || isRepairShot(cells) || wasRejected(cells),
  }
}

/** The one that counts the repairs of each weld; -1 without one. */
export const repairColumn = (columns: readonly Column[], rows: Examined['rows']): number =>
  columns.findIndex(({ label }, at) => {
    const cells = /^rep(?:air)?s?\b/i.test(label) ? rows.map(([first]) => first?.[at] ?? '') : []
    return cells.includes('0') && cells.every(cell => /^\d?$/.test(cell))
  })

const followingIn = (remark: string): NdeMethod | undefined => detectMethod(FOLLOWS.exec(remark)?.[1]) || undefined
const FOLLOWS =
  /\b([RUMPV]T|PAUT|TOFD|MPI|[DL]PI)\b(?: results?| report)? (?:is |still )?(?:on hold|to follow|pending|outstanding|awaited)\b/i

/** Beside VT and MT somebody may have tested the weld with air, too. */
const OF_AIR_TEST = /\b(?:air|soap|leak(?:age)?)[ -]test|essai à l['’]air/i

const isAffirmed = (cell: string): boolean => /^yes$/i.test(answerIn(cell))
const isDenied = (cell: string): boolean => /^no$/i.test(answerIn(cell))

const OPEN =
  /^(?:pend(?:ing)?|pdte|(?:on )?hold|open|await\w*|(?:under|in) (?:review|progress)|tb[ad]|not complete\w*|incomplete)\b/i

const NOT_ACCEPTED = /^(?:not (?:acc|sat|approved)|un(?:acc|sat)|reject)\w* \S/i

/** Somebody who judges the films after the examiner */
const PARTY =
  /\b(?:review(?:ed)?|client|tpia?|aia?|third party|owner|surveyor|inspectorate)\b(?!.*\b(?:witness|date|sign\w*|name|remarks?|comments?)\b)/i

const REMARKS = new Set(['seen', 'other', 'stage'])
const STAGE = /^(?:shot|stage|type of shot|exam(?:ination)? type|status|orig\w* rep\w*.*|rep(?:air)?\.?(?: no\.?)?)$/i
