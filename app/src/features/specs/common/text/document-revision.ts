// Which revision of a specification this is, and of what day: from its title block, its cover or its list of revisions.
import { dateLike, toISO } from '../../../../papers/readers/dates.ts'
import { belowLabel, firstOf } from './document-number.ts'
import type { PageLine } from './pages.ts'

const REVISION =
  /\b(?:r[eé]vision|rev|version)(?:\.?\s*no\b)?([\s.:-]*)([A-Z]{0,3}\d{0,3}[A-Z]?(?:\.\d{1,2})?)(?![\w/]|-\w|\.\w)/gi
/** "Issue 9", but not "Previous issue: 30 October 2019" */
const ISSUE =
  /\b(?:issue|edition|ed)(?:\s*no\b\.?)?[\s.:-]+(\d{1,2})(?![\w/-]|\.\d|\s(?:jan|feb|mar|apr|may|jun|jul|aug|sep|oct|nov|dec))/i
/** "Index B", as the French say, and "issue H" */
const ISSUE_LETTER = /\b(?:[Ii]ssue|ISSUE|[Ii]ndex|INDEX)[\s.:]+([A-Z])(?=$|,|\s[–—|-]|\s\d|\s[A-Z][a-z]+\s\d)/
/** "ENG-STD-0455 v5.0" */
const SHORT_VERSION = /(?:^|\s)[vV](\d{1,2}(?:\.\d{1,2})?)(?=\s|$)/
/** "Rev By Date" heads a table. */
const NO_REVISION = /^(?:by|no|of|in|to|on|is|as|or|and|the|for|log)$/i
const LABEL = /^rev(?:ision)?\b/i
const OF_EARLIER = /\b(?:replaces|supersedes|previous)/i

export function revisionAndDate(top: readonly PageLine[]): { rev: string; date: string } {
  // "Rev. 4   Replaces Rev. 3"
  const texts = top.map(line => line.text.split(OF_EARLIER, 1)[0]!)
  const issues = issuesIn(top)
  const rev =
    texts.map(revisionIn).find(Boolean) ??
    issues[0]?.rev ??
    (belowLabel(top, LABEL, /^[A-Z\d]{1,3}$/) ||
      firstOf(texts, ISSUE) ||
      firstOf(texts, ISSUE_LETTER) ||
      firstOf(texts, SHORT_VERSION))
  const date =
    labelledDate(top) ??
    dateInRow(top, rev) ??
    issues.find(issue => issue.rev === rev)?.date ??
    (belowLabel(top, /^date\b/i, /^\d.*\d$/) || dateOfIssue(top))
  return { rev, date }
}

/** Letters count only when parted from the label: "Revisions" has none, and "revision a contractor" neither. */
export function revisionIn(text: string): string | undefined {
  const isRevision = (gap: string, value: string) =>
    value !== '' && value === value.toUpperCase() && (gap !== '' || /^\d/.test(value)) && !NO_REVISION.test(value)
  for (const [, gap = '', value = ''] of text.matchAll(REVISION)) if (isRevision(gap, value)) return value
  return undefined
}

/** The rows of a revision history, the latest first: some owners add theirs at the top, others at the foot. */
function issuesIn(top: readonly PageLine[]): { rev: string; date: string }[] {
  const at = top.findIndex(({ cells }) => cells.some(cell => LABEL.test(cell)) && cells.includes('Date'))
  const headings = top[at]?.cells ?? []
  const rows = top.slice(at + 1).map(line => line.cells)
  const end = rows.findIndex(cells => cells.length !== headings.length)
  return rows
    .slice(0, end < 0 ? undefined : end)
    .map(cells => ({
      rev: cells[headings.findIndex(cell => LABEL.test(cell))]!,
      date: cells[headings.indexOf('Date')]!,
    }))
    .filter(({ rev, date }) => /^[A-Z\d]{1,3}$/.test(rev) && toISO(date))
    .sort((a, b) => toISO(b.date).localeCompare(toISO(a.date)))
}

/** As written; "PTS 31.40.20" holds none. */
const dayIn = (text: string): string => (toISO(dateLike(text)) ? dateLike(text) : '')

const isDate = (cell: string): boolean => cell !== '' && dayIn(cell) === cell

/** "DATE | 12/03/2024 | 20/09/2024" is a row with the dates of all revisions. */
const isRowOfDates = ({ cells }: PageLine): boolean => cells.length > 2 && cells.slice(1).every(isDate)

const labelledDate = (top: readonly PageLine[]): string | undefined =>
  top
    .filter(line => !isRowOfDates(line))
    .map(({ text }) => dayIn(/\b(?:date|valid from|effective|eff\.)(?!\w)(.*)/i.exec(text)?.[1] ?? ''))
    .find(Boolean)

/** "REV. 0 | REV. A | REV. B" above "DATE | 12/03/2024 | 20/09/2024 | 05/02/2025" */
function dateInRow(top: readonly PageLine[], rev: string): string | undefined {
  const dates = top.find(isRowOfDates)?.cells ?? []
  const revisions =
    top.find(({ cells }) => cells.filter(cell => /^rev\.? ?\w{1,3}$/i.test(cell)).length > 1)?.cells ?? []
  const at = revisions.findIndex(cell => revisionIn(cell) === rev)
  return (at >= 0 && dates.at(at - revisions.length)) || undefined
}

/** "Issued 14 August 2023", a day alone on the cover or beside the revision; editions may name the month only. */
function dateOfIssue(top: readonly PageLine[]): string {
  const cells = top
    .flatMap(line => line.cells.map(cell => cell.replace(/\.$/, '')))
    .filter(cell => !OF_EARLIER.test(cell))
  const issued = cells.map(cell => dayIn(/(?:^|\. )(?:issued?|revised):?\s(.*)/i.exec(cell)?.[1] ?? '')).find(Boolean)
  const ofRevision = cells
    .filter(revisionIn)
    .map(cell => dayIn(cell.replace(/\brev(?:ision)?[\s.:]+\w+/i, '')))
    .find(Boolean)
  const edition = cells.map(cell => /^(?:edition|issued?|version):?\s((?:19|20)\d\d-\d\d)$/i.exec(cell)?.[1])
  // "INSPECTION OF PIPING   12-Nov-2025"
  const atEnd = cells.filter(cell => cell.length < 90 && cell.endsWith(dayIn(cell))).map(dayIn)
  return issued ?? cells.find(isDate) ?? ofRevision ?? edition.find(Boolean) ?? atEnd.find(Boolean) ?? ''
}
