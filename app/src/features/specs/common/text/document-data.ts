// A specification's number, revision, title and date, from its first two pages. Many documents carry them only in
// the header of each page, so they are read before headers are taken out.
import { dateLike, toISO } from '../../../../papers/readers/dates.ts'
import type { SpecMeta } from '../records.ts'
import { clauseOf, itemOf } from './clause-numbers.ts'
import { asksInWords } from './cues.ts'
import { isHeading } from './headings.ts'
import { CONTENTS, type PageLine } from './pages.ts'

/** How far down a title page and the first page of text may carry them. */
const HEAD_LINES = 40

/** A number holds a digit: "Document No. Revision Date" is the heading of a table. */
const NUMBER = /(?=[\w./-]*\d)[A-Z\d][\w./-]{3,30}/.source
const NUMBER_LABELS = [
  String.raw`\b(?:document|doc|spec(?:ification)?|standard|procedure)\b\.?\s*(?:no\b|number\b|id\b|#)\.?\s*[:#-]?\s*`,
  String.raw`\b(?:document|doc|spec(?:ification)?)\b\.?\s*:\s*`,
  String.raw`\bdoc\b\.?\s+`,
  String.raw`^SECTION\s+(?=\d{5})`,
]
  .map(label => new RegExp(`${label}(${NUMBER})`, 'i'))
  // "CONSTRUCTION SPECIFICATION CS-610", "SECTION 33 11 13"
  .concat(
    /\b(?:specification|standard|requirements?)\s+([A-Z]{1,5}-\d[\w-]*)$/i,
    // "Works Standard WN 40-112", "ENGINEERING PRACTICE EP-3-14-2", but no "Standard EN 10204"
    /\b(?:[Ss]pecification|SPECIFICATION|[Ss]tandard|STANDARD|[Pp]ractice|PRACTICE)\s+((?!EN|ISO|AS|API|AWS|BS|DIN|NACE|SSPC|MSS|IS|JIS|GB)[A-Z]{1,5}(?:[ -]\d[\w.-]*|(?:\/[A-Z\d]{1,6})+))$/,
    // "ENGINEERING SPECIFICATION No. ET-3000.00-1200-200"
    /(?:^|\b(?:SPECIFICATION|Specification)\s)N[oº°]\.?\s*([A-Z]{1,4}-\d[\w./-]{3,40})/,
    /(?:^|\s)SECTION\s+(\d\d \d\d \d\d(?:\.\d\d)?)(?!\d)/,
  )

/** "CAS-3000-JP-EG-SPE-005": capitals and figures in at least three parts, the last one a figure. */
const IN_PARTS =
  /(?<![\w-])(?!SSPC|ASTM|ASME|NACE)[A-Z]{2,5}(?:-[A-Z\d]{1,6}){0,6}-[A-Z]{1,5}(?:-[A-Z\d]{1,6}){0,3}-\d{2,5}(?:-\d+)?(?![\w-])/
/** "EP 30.10.60.18-Gen", "GP 18-07-01" */
const IN_FIGURES = /\b(?:[A-Z]{2,5} \d\d(?:\.\d\d){3}(?:-[A-Z]\w+)?|(?:GP|GS|IP) \d{1,2}-\d{1,2}-\d{1,2}\b)/
const WHOLE_NUMBER = new RegExp(`${IN_PARTS.source}|${IN_FIGURES.source}`, 'g')

/** "GS-114 Rev 5", "4PW-215 Rev. 7", "NFL/PIP/TS/0042 Rev. 2" */
const BEFORE_REVISION =
  /(?<![\w/-])(\d{0,3}[A-Z]{1,6}-?\d[\w.-]{1,20}|[A-Z]{2,6}(?:\/[\w-]{1,8}){1,4}\/\d{2,5}),?\s(?:rev|revision)\b/i

const REVISION =
  /\b(?:revision|rev|version)(?:\.?\s*no\b)?([\s.:-]*)([A-Z]{0,3}\d{0,3}[A-Z]?(?:\.\d{1,2})?)(?![\w/]|-\w|\.\w)/gi
/** "Issue 9", but not "Previous issue: 30 October 2019" */
const ISSUE =
  /\bissue(?:\s*no\b\.?)?[\s.:-]+(\d{1,2})(?![\w/-]|\.\d|\s(?:jan|feb|mar|apr|may|jun|jul|aug|sep|oct|nov|dec))/i
/** "Rev By Date" heads a table. */
const NO_REVISION = /^(?:by|no|of|in|to|on|is|as|or|and|the|for|log)$/i

/** Labels, and who issued the document. */
const NO_TITLE =
  /^(?:(?:[Ii]ssued|[Aa]pproved|ISSUED|APPROVED) (?:for|FOR)\b|[Dd]ocument|DOCUMENT|[Dd]oc|DOC|[Ss]pec(?:ification|\.)? [Nn]o|[Rr]ev|REV|[Rr]evision|[Vv]ersion|[Dd]ate|DATE|[Pp]age|PAGE|[Ss]heet|[Ss]tatus|[Ii]ssued|ISSUED|[Ee]dition|[Vv]alid|[Ee]ffective)\b|\b(?:[Ll]td|[Ll]imited|Inc|LLC|LLP|PLC|LTD|LIMITED|GmbH|AG|AB|AS|BV|Corp|Corporation|Company|COMPANY|Department|DEPARTMENT|City of|CITY OF)\b|\b(?:[Pp]age|[Ss]heet) \d+ of \d|\b(?:[Cc]lient|CLIENT|[Pp]roject|PROJECT|[Dd]ate|DATE|[Dd]oc\S* [Nn]o\.?)\s?:/
const KIND = /specification|procedure|requirements|standard\b/i
/** It says what kind of document this is, and not what about. */
const KIND_ALONE =
  /^(?:construction|project|engineering|technical|general|works|company) (?:specification|standard|requirements?|practice)(?: [A-Z]+-\d[\w-]*)?$/i
const TOPIC = /weld|pip(?:e|ing)|pressure|inspection|examination|testing|fabrication|construction|coating|quality/i

export function documentData(pages: readonly PageLine[][]): SpecMeta {
  const top = pages
    .slice(0, 2)
    .flat()
    .filter(line => line.text !== '')
    .slice(0, HEAD_LINES)
  const texts = top.map(line => line.text)
  const docNo =
    labelledNumber(top) ||
    mostFrequent(pages.flat().flatMap(({ text }) => text.match(WHOLE_NUMBER) ?? [])) ||
    firstOf(texts, BEFORE_REVISION)
  const issues = issuesIn(top)
  const rev =
    texts.map(revisionIn).find(Boolean) ??
    issues[0]?.rev ??
    (belowLabel(top, REVISION_LABEL, /^[A-Z\d]{1,3}$/) || firstOf(texts, ISSUE))
  return {
    docNo,
    rev,
    title: titleOf(top, docNo),
    date:
      texts
        .filter(text => !dateLike(withoutFirstDate(text)))
        .map(text => dateLike(/\b(?:date|valid from|effective)\b(.*)/i.exec(text)?.[1] ?? ''))
        .find(Boolean) ??
      dateInRow(top, rev) ??
      issues.find(issue => issue.rev === rev)?.date ??
      (belowLabel(top, /^date\b/i, /^\d.*\d$/) || dateOfIssue(top)),
  }
}

const withoutFirstDate = (text: string): string => text.replace(dateLike(text), '')

/** "REV. 0 | REV. A | REV. B" above "DATE | 12/03/2024 | 20/09/2024 | 05/02/2025" */
function dateInRow(top: readonly PageLine[], rev: string): string | undefined {
  const dates = top.find(({ cells }) => /^date\b/i.test(cells[0] ?? '') && cells.length > 2)?.cells ?? []
  const revisions =
    top.find(({ cells }) => cells.filter(cell => /^rev\.? ?\w{1,3}$/i.test(cell)).length > 1)?.cells ?? []
  const at = revisions.findIndex(cell => revisionIn(cell) === rev)
  return (at >= 0 && dateLike(dates.at(at - revisions.length) ?? '')) || undefined
}

/** "Issued 14 August 2023", or a day alone on the cover; editions may name the month only. */
function dateOfIssue(top: readonly PageLine[]): string {
  const cells = top.flatMap(line => line.cells)
  const issued = cells.map(cell => dateLike(/^issued?:?\s(.*)/i.exec(cell)?.[1] ?? '')).find(Boolean)
  const alone = cells.find(cell => dateLike(cell) === cell)
  // "Spec no. 24-118-PP, rev 0, 4/2/2025"
  const ofRevision = cells
    .filter(cell => revisionIn(cell) && !/\b(?:replaces|supersedes|previous)/i.test(cell))
    .map(dateLike)
    .find(Boolean)
  const edition = cells.map(cell => /^(?:edition|issued?|version):?\s((?:19|20)\d\d-\d\d)$/i.exec(cell)?.[1])
  return issued ?? alone ?? ofRevision ?? edition.find(Boolean) ?? ''
}

const REVISION_LABEL = /^rev(?:ision)?\b/i

/** The rows of a revision history, the latest first: some owners add theirs at the top, others at the foot. */
function issuesIn(top: readonly PageLine[]): { rev: string; date: string }[] {
  const at = top.findIndex(({ cells }) => cells.some(cell => REVISION_LABEL.test(cell)) && cells.includes('Date'))
  const headings = top[at]?.cells ?? []
  const rows = top.slice(at + 1).map(line => line.cells)
  const end = rows.findIndex(cells => cells.length !== headings.length)
  return rows
    .slice(0, end < 0 ? undefined : end)
    .map(cells => ({
      rev: cells[headings.findIndex(cell => REVISION_LABEL.test(cell))]!,
      date: cells[headings.indexOf('Date')]!,
    }))
    .filter(({ rev, date }) => /^[A-Z\d]{1,3}$/.test(rev) && toISO(date))
    .sort((a, b) => toISO(b.date).localeCompare(toISO(a.date)))
}

/** The document's own number runs through its headers; others are references. */
function mostFrequent(numbers: readonly string[]): string {
  const [most = ['']] = Array.from(Map.groupBy(numbers, number => number).values()).sort((a, b) => b.length - a.length)
  return most[0]!
}

function labelledNumber(top: readonly PageLine[]): string {
  const texts = top.map(line => line.text)
  for (const label of NUMBER_LABELS) {
    const found = firstOf(texts, label)
    if (found) return found.replace(/[.,/-]+$/, '')
  }
  return belowLabel(top, /^(?:document|doc|spec)[\w. ]*\b(?:no|number)\b/i, new RegExp(`^${NUMBER}$`, 'i'))
}

const firstOf = (texts: readonly string[], pattern: RegExp): string =>
  texts.map(text => pattern.exec(text)?.[1] ?? '').find(Boolean) ?? ''

/** Letters count only when parted from the label: "Revisions" has none, and "revision a contractor" neither. */
function revisionIn(text: string): string | undefined {
  const isRevision = (gap: string, value: string) =>
    value !== '' && value === value.toUpperCase() && (gap !== '' || /^\d/.test(value)) && !NO_REVISION.test(value)
  for (const [, gap = '', value = ''] of text.matchAll(REVISION)) if (isRevision(gap, value)) return value
  return undefined
}

/** In a ruled title block the values stand in the row below their headings. */
function belowLabel(top: readonly PageLine[], label: RegExp, value: RegExp): string {
  for (const [at, { cells }] of top.entries()) {
    const column = cells.length > 1 ? cells.findIndex(cell => label.test(cell)) : -1
    const below = top[at + 1]?.cells ?? []
    if (column >= 0 && below.length === cells.length && value.test(below[column]!)) return below[column]!
  }
  return ''
}

const isTitle = (line: string): boolean =>
  /^[A-Z“"(\d].{11,120}(?<![.,;:])$/.test(line) &&
  /[a-z]{4}/i.test(line) &&
  !NO_TITLE.test(line) &&
  !KIND_ALONE.test(line) &&
  !isHeading(line) &&
  !clauseOf(line) &&
  !itemOf(line) &&
  !asksInWords(line) &&
  !CONTENTS.test(line)

function titleOf(top: readonly PageLine[], docNo: string): string {
  const labelled = firstOf(
    top.map(line => line.cells.join('\t')),
    /\btitle\s*:?[\s\t]+([^\t]{8,})/i,
  )
  if (labelled) return labelled

  const beside = docNo
    ? top.filter(line => line.text.includes(docNo)).flatMap(({ cells }) => besideNumber(cells, docNo))
    : []
  const text = top.findIndex(
    ({ text }) => !CONTENTS.test(text) && (clauseOf(text) || /^\d{1,2}$|^\d{1,2}\.?\s[A-Z]/.test(text)),
  )
  const lines = top
    .slice(0, text < 0 ? undefined : text)
    .flatMap(line => line.cells)
    .map(cell => withoutNumber(cell, docNo))
  const candidates = lines.filter(isTitle)
  const chosen =
    beside.find(line => isTitle(line) && TOPIC.test(line)) ||
    candidates.find(line => KIND.test(line) && TOPIC.test(line)) ||
    candidates.find(line => TOPIC.test(line)) ||
    runningThrough(top).find(line => isTitle(line) && TOPIC.test(line)) ||
    beside.find(isTitle) ||
    candidates.find(line => KIND.test(line)) ||
    candidates[0]
  if (!chosen) return ''
  // The header has the company's name before it.
  const alone = candidates.find(
    line => line !== chosen && TOPIC.test(line) && withoutRevision(chosen).endsWith(` ${line}`),
  )
  if (alone) return alone
  const next = lines[lines.indexOf(chosen) + 1] ?? ''
  const goesOn =
    lines.includes(chosen) &&
    next.length < 30 &&
    top.some(({ cells }) => cells.length === 1 && cells[0] === next) &&
    !/\b(?:19|20)\d\d\b/.test(next) &&
    isTitle(`${chosen} ${next}`) &&
    !isHeading(next) &&
    !NO_TITLE.test(next) &&
    (TOPIC.test(next) || !KIND.test(next))
  return withoutRevision(goesOn ? `${chosen} ${next}` : chosen)
}

/** "Specification MW-S-318 Welded Steel Pipework", "PIPING – GS-PVV-0611" */
function withoutNumber(cell: string, docNo: string): string {
  if (!docNo || !cell.includes(docNo)) return cell
  const [before = '', after = ''] = cell.split(docNo).map(part => part.replace(/^[\s:–-]+|[\s:–-]+$/g, ''))
  return after && /^(?:\w+ )?(?:specification|standard|practice|section)$/i.test(before)
    ? after
    : `${before} ${after}`.trim()
}

/** Headers and footers come again on the second page. */
const runningThrough = (top: readonly PageLine[]): string[] =>
  top.flatMap(line => line.cells).filter((cell, at, all) => all.indexOf(cell) < at)

/** The other cells of its line, or the text around it. */
const besideNumber = (cells: readonly string[], docNo: string): string[] =>
  cells.length > 1 ? cells.filter(cell => !cell.includes(docNo)) : cells.map(cell => withoutNumber(cell, docNo))

function withoutRevision(title: string): string {
  const label = /\s(?:rev|revision|version)\b\S*(?:\s\S{1,3})?$/i.exec(title)
  return (label && revisionIn(label[0]) ? title.slice(0, label.index) : title).trim()
}
