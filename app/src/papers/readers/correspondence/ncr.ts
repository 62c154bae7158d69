// Reads a nonconformance report, on whatever company's form, into the fields of the NCR register.
// Nothing is stored before a person has checked it.
import type { Day } from '../../../base/kernel/common/records.ts'
import { fold } from '../cell-kinds.ts'
import { dateLike } from '../dates.ts'
import type { ReaderResult } from '../document.ts'
import { withFound } from '../found.ts'
import type { KnownWeld } from '../nde/known-welds.ts'
import { type Disposition, dispositionNote, dispositionOf } from './disposition.ts'
import { writeOutCells } from './form-cells.ts'
import { clean, dateIn, fields, firstCell } from './form-fields.ts'
import { NCR_LABELS, NCR_SINGLE_LINE, NCR_STOPS, type NcrValues } from './ncr-labels.ts'
import { type ClientApproval, clientApprovalOf, type NcrStatus, statusOf } from './ncr-status.ts'
import { weldOf } from './ncr-weld.ts'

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
  closedDate: Day
}

export function parseNCR(text: unknown, { knownWelds = [] }: { knownWelds?: readonly KnownWeld[] } = {}): NcrReading {
  const page = String(text ?? '')
  const form = writeOutCells(page.replace(PAGE_FOOT, ''), NCR_LABELS, NCR_STOPS, true)
  const values = writtenIn(fields(form, NCR_LABELS, NCR_STOPS, NCR_SINGLE_LINE, true))
  const description = clean([values.nonconformance, values.description, values.details, values.section].find(hasWords))
  const disposition = decidedDisposition(values)
  const closedDate = dateIn(values.closedDate || CLOSED_ON.exec(page)?.[1])
  const status = closedDate ? 'Closed' : statusOf(values.status)
  const reading = withFound(
    {
      ref: numberOf(values, page),
      date: dateRaised(values, page),
      title: fold(values.title) || firstSentence(description),
      ...weldOf(values, description, knownWelds),
      requirement: fold(values.requirement || values.specification),
      description,
      raisedBy: firstCell(values.raisedBy),
      cause: fold(values.cause),
      disposition: dispositionOf(disposition),
      dispositionNote: dispositionNote(disposition),
      action: clean([values.corrective, values.preventive].filter(Boolean).join('\n')),
      clientApproval: clientApprovalOf(values.clientApproval),
      due: dateIn(values.due),
      status: status || 'Open',
      closedDate,
    },
    MARKS,
  )
  return { ...reading, found: { ...reading.found, status: status !== '' }, empty: page.trim() === '' }
}

/** The last line of a page, with its number, is no part of a text that goes on behind it. */
const PAGE_FOOT = /^[^\n:]*(?:https?:[^\n:]*)?\bpage \d+ (?:of|\/) \d+\s*(?=\f|(?![\s\S]))/gim

/** "Closed on 28 May 2026", as a sentence of its own. */
const CLOSED_ON = /^[^\S\n]*closed on ([^\n]{6,30})$/im

/** What a form prints where nobody has written anything yet. */
const BLANK = /^(?:[\s–—-]*|t\.?b\.?[acd]\.?|not yet written\.?|to be (?:agreed|advised|decided|determined)\.?)$/i

const writtenIn = (values: NcrValues): NcrValues =>
  Object.fromEntries(Object.entries(values).filter(([, value]) => !BLANK.test(value.trim()) && !areLabels(value)))

/** Below an empty field stand the next ones, whose names no list knows: "Probable cause of nonconformance:". */
const areLabels = (value: string): boolean =>
  value.includes(':') && value.split('\n').every(line => /^[^:]{2,60}:$|^\(.*\)$/.test(line.trim()))

const hasWords = (value?: string): boolean => /[a-z]{3}/i.test(value ?? '')

/** An NCR number anywhere in the text: "NCR-021", "BW-NCR-2026-014"; not the 12 of "NCR 12/03/2026". */
const NCR_NUMBER =
  /(?<![a-z])(?:[a-z]{1,6}[-/]){0,3}[a-z]?NCR[-/# \t]{0,5}(?:[a-z\d]{1,8}[-/]){0,3}\d{1,6}(?!\d|[/.]\d)/i

/** "NON CONFORMITY REPORT Nº 2026/09" */
const HEADING_WITH_NUMBER =
  /non-?\s?conform(?:ance|ity)[^\S\n]report[^\S\n](?:n[º°o]\.?[^\S\n]?)?([a-z\d/-]{0,20}\d[\w/-]*)/i

function numberOf(values: NcrValues, page: string): string {
  const labelled = firstCell(values.ref).split(/ \(?(?:date|rev|page|sheet)\b/i, 1)[0] ?? ''
  const headed = [values.heading, HEADING_WITH_NUMBER.exec(page)?.[1]].map(underHeading).find(Boolean)
  const number = /\d/.test(labelled) ? labelled : headed || NCR_NUMBER.exec(page)?.[0] || underHeading(values.document)
  return number
    .replace(/\s/g, '')
    .replace(/[.,;]$/, '')
    .toUpperCase()
}

/** The heading "NONCONFORMANCE REPORT" has the number below it, or the form's own number ("Form QC-12"), or a date. */
function underHeading(value = ''): string {
  const code = firstCell(value)
  return /^(?:NCR )?\S*\d\S*$/i.test(code) && !dateLike(code) ? code : ''
}

function dateRaised(values: NcrValues, page: string): Day {
  const labelled = [values.raised, values.date].find(value => dateLike(value ?? ''))
  if (labelled) return dateIn(labelled)
  // Without a label it is the first date at the top that is not the one to close by.
  const top = page.split('\n', 12).join(' ')
  return dateIn([values.due, values.closedDate].reduce<string>((rest, value = '') => rest.replace(value, ''), top))
}

/** A form can hold a proposal beside the decision; the proposal counts while nothing is decided. */
function decidedDisposition(values: NcrValues): string {
  const written = [values.finalDisposition, values.disposition, values.proposedDisposition].filter(
    value => value !== undefined,
  )
  return written.find(value => dispositionOf(value)) ?? written[0] ?? ''
}

/** A full stop after an abbreviation ("Weld No. 7") ends no sentence. */
const SENTENCE_END = /(?<!\b(?:no|nos|approx|dia|min|max|dwg|rev|ref|fig|sht))[.!?]\s/i

const firstSentence = (text: string): string => fold(text).split(SENTENCE_END, 1)[0]!.slice(0, 90).trim()
