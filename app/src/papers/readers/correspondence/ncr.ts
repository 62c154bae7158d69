// Reads a nonconformance report, on whatever company's form, into the fields of the NCR register.
// Nothing is stored before a person has checked it.
import type { Day } from '../../../base/kernel/common/records.ts'
import { fold } from '../cell-kinds.ts'
import { daysComeFirst, inOneOrder } from '../date-order.ts'
import { dateLike } from '../dates.ts'
import type { ReaderResult } from '../document.ts'
import { type Labels, likeliest, readForm } from '../forms/fields.ts'
import { formLines, withoutOtherScript } from '../forms/lines.ts'
import { textFor } from '../forms/texts.ts'
import { withFound } from '../found.ts'
import type { KnownWeld } from '../nde/known-welds.ts'
import { SALUTATION } from './closings.ts'
import { type Disposition, dispositionNote, dispositionOf } from './disposition.ts'
import { belowGreeting } from './letter-body.ts'
import { sender } from './letter-head.ts'
import { clean, dateIn, isDated } from './lines.ts'
import {
  CAUSE,
  CLIENT_APPROVAL,
  CLOSED_ON,
  CLOSURE,
  CORRECTIVE,
  DATE_RAISED,
  DESCRIPTION,
  DISPOSITION,
  DRAWING,
  DUE,
  LOCATION,
  NCR_WORDS,
  PREVENTIVE,
  RAISED_BY,
  REF,
  REQUIREMENT,
  SPOOL,
  STATUS,
  TITLE,
  WELD,
} from './ncr-labels.ts'
import { type ClientApproval, clientApprovalOf, isReopened, type NcrStatus, statusOf } from './ncr-status.ts'
import { weldOf } from './ncr-weld.ts'
import { signedDates, signedNames } from './sign-offs.ts'

const MARKS = [
  'ref',
  'date',
  'title',
  'weldNo',
  'location',
  'requirement',
  'description',
  'disposition',
  'raisedBy',
] as const

/** `found.status` is false when the form names no status: one that is already stored then stays. */
export interface NcrReading extends ReaderResult<(typeof MARKS)[number] | 'status'> {
  ref: string
  date: Day
  title: string
  weldNo: string
  /** The known weld that the report names. */
  weldId?: string
  /** Drawing and spool, or the place as the form words it. */
  location: string
  requirement: string
  description: string
  raisedBy: string
  cause: string
  disposition: Disposition | ''
  /** What the form says besides the disposition itself. */
  dispositionNote: string
  action: string
  clientApproval: ClientApproval | ''
  due: Day
  status: NcrStatus
  /** It was closed before. */
  isReopened?: boolean
  closedDate: Day
}

interface NcrOptions {
  knownWelds?: readonly KnownWeld[]
  /** How dates are written where the report's own do not tell. */
  isDayFirst?: boolean
}

export function parseNCR(text: unknown, { knownWelds = [], isDayFirst }: NcrOptions = {}): NcrReading {
  const report = readReport(String(text ?? ''), isDayFirst)
  const { page, value, textUnder, dayIn, isLetter } = report
  const description = clean(textUnder(DESCRIPTION)) || (isLetter ? belowGreeting(page) : '')
  const disposition = textUnder(DISPOSITION, text => dispositionOf(text) !== '') || textUnder(DISPOSITION)
  const written = textUnder(STATUS)
  const closedDate = closedOn(report, written)
  const status = closedDate ? 'Closed' : statusOf(written)
  const due = dayIn(value(DUE, text => isDated(text) && !isSignedOff(text)))
  const named = {
    weld: value(WELD, hasDigit),
    drawing: value(DRAWING, hasDigit),
    spool: value(SPOOL, hasDigit),
    place: value(LOCATION),
  }
  const reading = withFound(
    {
      ref: numberOf(value, page),
      date: raisedOn(report, [due, closedDate]),
      title: fold(textUnder(TITLE).split(/ {3}/, 1)[0]) || firstSentence(description),
      ...weldOf(named, description, knownWelds),
      requirement: fold(textUnder(REQUIREMENT)),
      description,
      raisedBy: raisedBy(report),
      cause: fold(textUnder(CAUSE)),
      disposition: dispositionOf(disposition),
      dispositionNote: dispositionNote(disposition),
      action: clean([textUnder(CORRECTIVE), textUnder(PREVENTIVE)].filter(Boolean).join('\n')),
      clientApproval: clientApprovalOf(textUnder(CLIENT_APPROVAL, text => clientApprovalOf(text) !== '')),
      due,
      status: status || 'Open',
      ...(status === 'Open' && isReopened(written) && { isReopened: true }),
      closedDate,
    },
    MARKS,
  )
  return { ...reading, found: { ...reading.found, status: status !== '' }, empty: page.trim() === '' }
}

type Report = ReturnType<typeof readReport>

function readReport(page: string, isDayFirst: boolean | undefined) {
  const areDaysFirst = daysComeFirst([page], isDayFirst)
  const labelled = page
    .replace(PAGE_FOOT, '')
    .replace(DECIDED, '$1: ')
    .replace(CONDITION_REPORT, 'NCR')
    .replace(ONLY_PLANNED, '$1')
  const form = readForm(formLines(labelled).map(withoutOtherScript), NCR_WORDS)
  return {
    page,
    form,
    isLetter: page.split('\n').some(line => SALUTATION.test(line)),
    value: (labels: Labels, accept = hasWords) => likeliest(form, labels, accept),
    textUnder: (labels: Labels, accept = hasWords) => textFor(form, labels, accept),
    dayIn: (written = ''): Day => dateIn(inOneOrder(written, areDaysFirst)),
    signed: signedDates(form).filter(({ value }) => isDated(value)),
  }
}

/** `status` is what the form says of it. */
function closedOn({ page, value, dayIn, signed }: Report, status: string): Day {
  const signature = signed.find(({ of }) => of.some(isOfClosing) && !of.some(isOfPlan))?.value
  return (
    dayIn(value(CLOSED_ON, isDated)) ||
    dayIn(value(CLOSURE, isSignedOff)) ||
    dayIn(signature ?? CLOSED_SENTENCE.exec(page)?.[1]) ||
    (statusOf(status) === 'Closed'
      ? dayIn(status) || dayIn(signed.findLast(({ of }) => of.includes('verified'))?.value)
      : '')
  )
}

/** Without a label the first date at the top is that of the report, unless it is one of the others. */
function raisedOn({ page, value, dayIn, signed }: Report, others: readonly Day[]): Day {
  const labelled = dayIn(value(DATE_RAISED, isDated)) || dayIn(signed.find(({ of }) => !of.some(isOfLater))?.value)
  if (labelled) return labelled
  const atTop = page.split('\n', LINES_OF_TOP).map(dayIn)
  return atTop.find(day => day && !others.includes(day)) ?? ''
}

const LINES_OF_TOP = 12

const raisedBy = ({ page, form, value, isLetter }: Report): string =>
  value(RAISED_BY) ||
  signedNames(form).find(({ of }) => of.some(isOfRaising))?.value ||
  (isLetter ? sender('Letter', page) : '')

/** The last line of a page, with its number, is no part of a text that goes on behind it. */
const PAGE_FOOT = /^[^\n:]*(?:https?:[^\n:]*)?\bpage \d+ (?:of|\/) \d+\s*(?=\f|(?![\s\S]))/gim

/** "CR No. 25-118" is a condition report, "Cr: 2.25" chromium. */
const CONDITION_REPORT = /\bCR(?= (?:no\b|number\b|#))/gi

/** "Closure date (target): 14/4/2026" */
const ONLY_PLANNED = /\((target|planned|due|required)\)(?=\s*:)/gi

/** "Disposition Use as is", in one cell */
const DECIDED = /(?<=^|\s{3})(disposition) (?=(?:use as is|repair|rework|reject|scrap)(?:$|\s{3}|[.,;:]))/gim

/** "Closed on 28 May 2026", as a sentence of its own; "CLOSED 28 MAY 2026", as a stamp. */
const CLOSED_SENTENCE = /(?<=^ {0,2}| {3})closed(?: on)?:? (\d[^\n]{5,20}|\p{L}{3,9}\.? \d{1,2},? \d{4})(?= {3}|$)/imu

/** What a form prints where nobody has written anything yet. */
const BLANK = /^(?:t\.?b\.?[acd]\.?|not yet written\.?|to be (?:agreed|advised|decided|determined)\b.*)$/i

const hasWords = (text: string): boolean => /[\p{L}\d]{2}/u.test(text) && !BLANK.test(text)
const hasDigit = (text: string): boolean => /\d/.test(text)

/** An NCR number anywhere in the text: "NCR-021", "BW-NCR-2026-014"; not the 12 of "NCR 12/03/2026". */
const NCR_NUMBER =
  /(?<![a-z])(?:[a-z]{1,6}[-/]){0,3}[a-z]?NCR[-/# \t]{0,5}(?:[a-z\d]{1,8}[-/]){0,3}\d{1,6}(?!\d|[/.]\d)/i

/** "NON CONFORMITY REPORT Nº 2026/09" */
const HEADING_WITH_NUMBER =
  /non-?\s?conform(?:ance|ity)[^\S\n]report[^\S\n](?:n[º°o]\.?[^\S\n]?)?([a-z\d/-]{0,20}\d[\w/-]*)/i

function numberOf(value: (labels: Labels, accept: (text: string) => boolean) => string, page: string): string {
  const [labelled, below, bare, ofDocument] = REF.map(wordings => value([wordings], isNumber))
  const number =
    labelled || HEADING_WITH_NUMBER.exec(page)?.[1] || below || bare || NCR_NUMBER.exec(page)?.[0] || ofDocument || ''
  return number
    .split(/ \(?(?:date|rev|page|sheet)\b/i, 1)[0]!
    .replace(/\s/g, '')
    .replace(/[.,;]$/, '')
    .toUpperCase()
}

/** Below "NONCONFORMANCE REPORT" the form's own number may stand ("Form QC-12"), or a date. */
const isNumber = (text: string): boolean =>
  /^(?:NCR )?\S*\d\S*(?: \(?(?:date|rev|page|sheet)\b.*)?$/i.test(text) && !/^\d[\d/.-]+$/.test(dateLike(text))

/** "Date 26/09/2025   Signature L. Ferri" */
const isSignedOff = (text: string): boolean =>
  isDated(text) &&
  /\b(?:sign(?:ed|ature)?|firma|podpis|unterschrift|assinatura)\b(?!.*\b(?:refused|pending|missing|outstanding)\b)/i.test(
    text,
  )

const isOfRaising = (word: string): boolean => ['raised', 'prepared', 'originator'].includes(word)
const isOfClosing = (word: string): boolean => word === 'close' || word === 'closed'
/** "Target closure date": the signature beside it closes nothing. */
const isOfPlan = (word: string): boolean => ['target', 'due', 'required', 'be'].includes(word)
const isOfLater = (word: string): boolean =>
  isOfClosing(word) ||
  ['approved', 'approval', 'verified', 'reviewed', 'signature', 'rev', 'client', 'engineering', 'disposition'].includes(
    word,
  )

/** A full stop after an abbreviation ends no sentence: "Weld No. 7", "2 in. from the toe". */
const SENTENCE_END =
  /(?<!\b(?:[Nn]os?|NO|approx|dia|min|max|[Dd]wg|DWG|[Rr]ev|[Rr]ef|[Ff]ig|[Ss]ht))[.!?](?:\s+(?!\p{Ll})|$)/u

const firstSentence = (text: string): string => fold(text).split(SENTENCE_END, 1)[0]!.slice(0, 90).trim()
