// What the checks find on a weld itself: its entry in the log, its WPS, its visual inspection and its NDE.
import { addDays, validDate } from '../../../base/kernel/common/days.ts'
import { isEarlier } from '../../../base/kernel/common/revisions.ts'
import { nameKey } from '../../../base/kernel/common/text.ts'
import { wallBeside } from '../../../trade/lengths.ts'
import { isMethodOf } from '../../../trade/nde-methods.ts'
import { fmtNps, fmtOd, npsOfRec } from '../../../trade/pipe-sizes.ts'
import type { Check } from './checks.ts'
import { hasFailedVisual } from './cut-out.ts'
import { isAccepted } from './examinations.ts'
import type { NdeRule } from './nde-rules.ts'
import { coversDiameter, coversPNo, coversThickness, type WeldSize, type WpsRange } from './qualified-ranges.ts'
import type { ExamEntry, WeldRecord } from './records.ts'
import { revisionOf, withRevision } from './registers.ts'
import { lotResult } from './results.ts'

/**
 * A check reads what it needs from this one object and searches nothing itself. An absent optional
 * field means that there is nothing to report on that point, and the messages rely on `when`
 * having asked for it.
 */
export interface WeldCase extends WeldSize {
  weld: WeldRecord
  /** An earlier weld has the same number on the same drawing. */
  repeated: boolean
  /** Its weld date is after today. */
  isAhead: boolean
  /** The WPS that the weld names, when it is in the register. */
  wps?: WpsRange
  stamps: string[]
  rule: NdeRule
  /** Where the weld names one revision of its WPS, and the register holds another. */
  revisions?: { named: string; held: string }
  /** An examination that accepted the weld before the day on which it was made. */
  early?: ExamEntry
  /** The NCR by which the client accepted what the visual inspection had rejected. */
  concession?: string
}

/**
 * `when` may return any truthy value, not just true. `group` gives the key under which findings
 * belong together, and `groupMsg` then speaks for them all, with {n} for their number.
 */
export const LOG_CHECKS: Check<WeldCase>[] = [
  {
    basis: 'Drawing and number identify a weld; two cannot be told apart on a report',
    severity: 'high',
    category: 'Weld log',
    when: ({ repeated }) => repeated,
    message: ({ weld }) => `Duplicate weld number ${no(weld)} on drawing ${weld.drawing || '(none)'}`,
  },
  {
    basis: 'Nobody can have welded it yet: the date is a typing error, and counts for no continuity',
    severity: 'high',
    category: 'Weld log',
    when: ({ isAhead }) => isAhead,
    message: ({ weld }) => `Weld ${no(weld)}: weld date ${weld.weldDate} is after today`,
  },
  {
    basis: 'Without its date a weld is taken for one that is still to be made: no other check and no lot looks at it',
    severity: 'high',
    category: 'Weld log',
    // An undated weld without any examination is simply still to be made and stays silent. A date
    // that is filled in but invalid counts as missing too.
    when: ({ weld }) => !validDate(weld.weldDate) && isExaminedAtAll(weld),
    message: ({ weld }) => `Weld ${no(weld)} was examined but has no weld date, so that nothing else of it is checked`,
    group: () => 'no-weld-date',
    groupMsg: () => '{n} weld(s) were examined but have no weld date, so that nothing else of them is checked',
  },
  {
    basis: 'A held weld is picked for no NDE and waits for a decision',
    severity: 'info',
    category: 'Hold',
    when: ({ weld }) => weld.hold,
    message: ({ weld }) => `Weld ${no(weld)} is on HOLD${weld.notes ? `: ${weld.notes}` : ''}`,
  },
]

/**
 * Gives something only when both sides state a revision and the two differ: a weld that names 1 of
 * a WPS held at 2 gives { named: '1', held: '2' }. If either side states none, nothing can be
 * compared.
 */
export function differingRevisions(weld: WeldRecord, wps: WpsRange | undefined): WeldCase['revisions'] {
  // A weld that writes the number just as the register has it names that very row, so its revision
  // is not asked for.
  if (!wps || weld.wps === wps.row.number) return undefined
  const { revision: named } = withRevision(weld.wps)
  const held = revisionOf(wps.row)
  return named && held && named !== held ? { named, held } : undefined
}

/**
 * Shared by the two revision checks, which differ in severity and basis but tell the same facts.
 */
const REVISION_MESSAGES = {
  message: ({ weld, wps, revisions }: WeldCase) =>
    `Weld ${no(weld)} names revision ${revisions?.named} of WPS ${wps?.row.number}, and is checked against revision ${revisions?.held}`,
  // The named revision is part of the key, because the message states it: welds that name 0 and 1
  // of one WPS make two groups.
  group: ({ wps, revisions }: WeldCase) => `wps-revision|${wps?.row.number}|${revisions?.named}`,
  groupMsg: ({ wps, revisions }: WeldCase) =>
    `{n} welds name revision ${revisions?.named} of WPS ${wps?.row.number}, and are checked against revision ${revisions?.held}`,
  groupLeads: { groupTo: { view: 'wps' } },
}

/** These and the following concern welds that are welded. */
export const WPS_CHECKS: Check<WeldCase>[] = [
  {
    basis: 'ASME B31.3, 328.2: every weld is made to a qualified procedure',
    severity: 'high',
    category: 'WPS',
    when: ({ weld }) => !nameKey(weld.wps),
    message: ({ weld }) => `Weld ${no(weld)} has no WPS recorded`,
    // Many a weld log has no column for it.
    group: () => 'no-wps',
    groupMsg: () => '{n} weld(s) have no WPS recorded',
  },
  {
    basis: 'ASME B31.3, 328.2',
    severity: 'high',
    category: 'WPS',
    // A blank name is left to the check above, so a weld gets one of the two findings at most.
    when: ({ weld, wps }) => !wps && nameKey(weld.wps),
    message: ({ weld }) => `Weld ${no(weld)}: WPS ${weld.wps} is not in the WPS register`,
    // A weld log is often there before the registers.
    group: ({ weld }) => `wps|${nameKey(weld.wps)}`,
    // The text takes the spelling of a single weld, while the key is built with `nameKey`, so
    // spellings that it makes equal share one line.
    groupMsg: ({ weld }) => `WPS ${weld.wps} is not in the WPS register — {n} weld(s) name it`,
    groupLeads: { groupTo: { view: 'wps' } },
  },
  {
    basis: 'Nobody can tell which tests its welders need',
    severity: 'high',
    category: 'WPS',
    // Without a registered WPS the left side is undefined and not 0, so an unknown WPS is not
    // reported a second time here.
    when: ({ wps }) => wps?.processes.length === 0,
    message: ({ weld, wps }) => `Weld ${no(weld)}: WPS ${wps?.row.number} has no process, so its welder is not checked`,
    group: ({ wps }) => `wps-process|${wps?.row.number}`,
    groupMsg: ({ wps }) => `WPS ${wps?.row.number} has no process: the welders of {n} welds are not checked`,
    groupLeads: { groupTo: { view: 'wps' } },
  },
  {
    basis: 'The limits of the revision that the weld was made to may differ',
    severity: 'medium',
    category: 'WPS',
    // Takes whatever is not known to be earlier than the held revision. The next check asks the
    // exact opposite, so each differing weld gets one of the two.
    when: ({ revisions }) => revisions && !isEarlier(revisions.named, revisions.held),
    ...REVISION_MESSAGES,
  },
  {
    basis: 'The weld was made before the WPS was revised',
    severity: 'info',
    category: 'WPS',
    when: ({ revisions }) => revisions && isEarlier(revisions.named, revisions.held),
    ...REVISION_MESSAGES,
  },
  {
    basis: 'ASME IX, QW-451: thickness that the procedure qualifies',
    severity: 'high',
    category: 'WPS',
    // The case itself is passed as the size, since it extends `WeldSize` and carries the thickness
    // and diameter of the weld.
    when: subject => !coversThickness(subject.wps, subject),
    // `limitText` leaves a limit of 12.7 mm as it was typed and adds the inch mark to a bare 0.5.
    // The weld's own wall is formatted with both limits at hand.
    message: ({ weld, thickness, wps }) =>
      `Weld ${no(weld)}: thickness ${wallBeside(thickness, wps?.row.thkMin, wps?.row.thkMax)} is outside WPS ${wps?.row.number} range ${limitText(wps?.row.thkMin)}–${limitText(wps?.row.thkMax)}`,
  },
  {
    basis: 'ASME IX, QW-403 and QW-420: base metals by P-Number',
    severity: 'high',
    category: 'WPS',
    when: ({ weld, wps }) => !coversPNo(wps, weld.pNo),
    message: ({ weld, wps }) =>
      `Weld ${no(weld)}: material P-No ${weld.pNo} is not covered by WPS ${wps?.row.number} (P-No ${wps?.row.pNos})`,
  },
  {
    basis: 'The diameters that the WPS itself states',
    severity: 'high',
    category: 'WPS',
    when: subject => !coversDiameter(subject.wps, subject),
    message: ({ weld, od, wps }) =>
      `Weld ${no(weld)}: ${diameterText(weld, od)} is outside the diameter WPS ${wps?.row.number} qualifies (${wps?.row.diaQual})`,
  },
]

export const INSPECTION_CHECKS: Check<WeldCase>[] = [
  {
    basis: 'ASME B31.3, 341.3.3: defects are repaired or replaced, and examined again',
    severity: 'high',
    category: 'Visual',
    // A concession takes the weld out of this check and into the next, so the same failure is not
    // shown both as high and as info.
    when: ({ weld, concession }) => hasFailedVisual(weld) && !concession,
    message: ({ weld }) => `Weld ${no(weld)} failed visual inspection — needs repair or NCR`,
  },
  {
    basis: 'The client has accepted the weld as it is',
    severity: 'info',
    category: 'Visual',
    // Asks for the concession alone, yet the message speaks of a failed visual inspection: the
    // field may be filled only for a weld that failed it.
    when: ({ concession }) => concession,
    message: ({ weld, concession }) =>
      `Weld ${no(weld)} failed visual inspection, accepted as it is under ${concession}`,
  },
  {
    basis: 'The weld was made anew since, or a date is wrong: perhaps nobody examined what is there now',
    severity: 'medium',
    category: 'NDE',
    // The search for such an examination is done by `acceptedBefore`; here its presence is enough.
    when: ({ early }) => early,
    message: ({ weld, early }) =>
      `Weld ${no(weld)} was accepted by ${early?.method || 'NDE'} on ${early?.date}, before it was welded on ${weld.weldDate}`,
    group: () => 'accepted-before',
    groupMsg: () => '{n} welds were accepted by NDE or heat treatment before the day on which they were welded',
  },
  {
    basis: 'The project rules and the weld log contradict each other',
    severity: 'info',
    category: 'NDE',
    when: ({ weld, rule }) => rule.excluded && isPending(weld),
    // The second test of `rule.excluded` narrows the type to the kind of rule that has a reason.
    // `when` has already made sure of it.
    message: ({ weld, rule }) =>
      `Weld ${no(weld)} is excluded from NDE (${rule.excluded && rule.reason}) but is still selected — clear the selection or the exclusion`,
  },
  {
    basis: 'A selected weld is open until its result is recorded',
    severity: 'info',
    category: 'NDE',
    // The counterpart of the check above: a pending selection is reported either as a
    // contradiction or as awaiting its result.
    when: ({ weld, rule }) => !rule.excluded && isPending(weld),
    message: ({ weld }) => `Weld ${no(weld)} selected for ${weld.ndeMethod || 'NDE'}, result pending`,
    group: () => 'nde-pending',
    groupMsg: () => '{n} weld(s) selected for NDE are awaiting results',
    groupLeads: { groupTo: { lot: 'pending' } },
  },
  {
    basis: 'The client specification gives this joint type a method of its own',
    severity: 'medium',
    category: 'NDE',
    // Only a rule that comes from the joint type is compared. A selection without a method is
    // passed over, as there is nothing to set against the rule.
    when: ({ weld, rule }) =>
      !rule.excluded &&
      rule.source === 'joint' &&
      weld.ndeSelected &&
      weld.ndeMethod &&
      !isMethodOf(rule.method, weld.ndeMethod),
    message: ({ weld, rule }) =>
      `Weld ${no(weld)} (${rule.jointType}) is selected for ${weld.ndeMethod}, but the project requires ${!rule.excluded && rule.method} for this joint type`,
  },
  {
    basis: 'An exclusion needs the client reference that allows it',
    severity: 'info',
    category: 'NDE',
    // Looks at the exclusion entered on the weld itself, not at one that follows from the rules.
    when: ({ weld }) => weld.ndeExcluded && !weld.ndeExcludeReason,
    message: ({ weld }) => `Weld ${no(weld)} is excluded from NDE with no reason recorded`,
    group: () => 'nde-excl-noreason',
    groupMsg: () => '{n} weld(s) excluded from NDE without a reason',
  },
]

/** Each reject that no later examination closed, and each examination that still lacks its result. */
export const EXAM_CHECKS: Check<{ weld: WeldRecord; exam: ExamEntry; concession?: string }>[] = [
  {
    basis: 'ASME B31.3, 341.3.3',
    severity: 'high',
    category: 'NDE',
    // A reject under a concession goes to the next check instead. One still without a result is no
    // reject and is caught by the last.
    when: ({ exam, concession }) => exam.result === 'Reject' && !concession,
    message: ({ weld, exam }) => `${rejected(weld, exam)} — repair and re-examine`,
  },
  {
    basis: 'The client has accepted the weld as it is',
    severity: 'info',
    category: 'NDE',
    // The result is not asked for, though the text says rejected, so a concession may be given
    // only along with a rejected examination.
    when: ({ concession }) => concession,
    message: ({ weld, exam, concession }) => `${rejected(weld, exam)}, accepted as it is under ${concession}`,
  },
  {
    basis: 'An examination is open until its result is recorded',
    severity: 'info',
    category: 'NDE',
    when: ({ exam }) => !exam.result,
    message: ({ weld, exam }) => `Weld ${no(weld)}: ${exam.method} result pending`,
    group: () => 'exam-pending',
    groupMsg: () => '{n} additional NDE examination(s) (PT, MT, PMI…) are awaiting results',
  },
]

/**
 * This and the other constants below are used by the lists above only inside functions. They must
 * not be called while the lists are being built, since they have no value yet at that point.
 */
const rejected = (weld: WeldRecord, { method, report }: ExamEntry): string =>
  `Weld ${no(weld)} rejected by ${method || 'NDE'}${report ? ` (report ${report})` : ''}`

export const no = (weld: WeldRecord): string => weld.weldNo ?? ''

/** As the register has it. */
const limitText = (wall = '') => (/mm/i.test(wall) ? wall : `${wall}"`)

/**
 * A rejected visual inspection counts, an accepted one alone does not. An additional examination
 * counts once it has a result.
 */
const isExaminedAtAll = ({ ndeResult, visual, exams = [] }: WeldRecord) =>
  ndeResult || visual === 'Reject' || exams.some(({ result }) => result)

/** Beside the examination of the lot: of alloys, bevels and roots. */
const ALSO_BEFORE = new Set(['PMI', 'PT', 'MT'])

/** A night's work may be logged under either day. */
export function acceptedBefore(weld: WeldRecord): ExamEntry | undefined {
  const { weldDate = '', ndeDate = '', exams = [] } = weld
  // Spares most of the work where there is only a lot result dated on or after the weld. Without a
  // weld date it ends here too, as any date sorts after ''.
  if (exams.length === 0 && (!ndeDate || ndeDate >= weldDate)) return undefined
  // Kept in a variable because it is recognised by identity below: a PT that is the lot's own
  // examination is judged, a PT among the additional ones is not.
  const ofLot = lotResult(weld)
  const accepted = [ofLot, ...exams].filter(exam => isAccepted(exam) && validDate(exam.date))
  // For a weld of the 10th, an RT accepted on the 9th passes and one on the 8th is returned,
  // unless RT accepted the weld again on the 10th or later. The plain comparison comes first, so
  // that with a blank weld date `addDays` is not reached.
  return accepted.find(
    exam =>
      exam.date < weldDate &&
      exam.date < addDays(weldDate, -1) &&
      (exam === ofLot || !ALSO_BEFORE.has(exam.method)) &&
      !accepted.some(({ method, date }) => method === exam.method && date >= weldDate),
  )
}

/**
 * Any recorded result ends the waiting, a reject as well as an acceptance.
 */
const isPending = (weld: WeldRecord) => weld.ndeSelected && !weld.ndeResult

/** 2.375" OD (NPS 2) */
export function diameterText(weld: WeldRecord, od: number | undefined): string {
  // A size for which no NPS is found shows its diameter alone.
  const nps = npsOfRec(weld)
  return `${fmtOd(od)}" OD${nps === undefined ? '' : ` (NPS ${fmtNps(nps)})`}`
}
