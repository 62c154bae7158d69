// The title of a specification: what it is about, without its number, its owner and its day.
import { dateLike } from '../../../../papers/readers/dates.ts'
import { clauseOf, itemOf } from './clause-numbers.ts'
import { asksInWords } from './cues.ts'
import { firstOf } from './document-number.ts'
import { revisionIn } from './document-revision.ts'
import { isHeading } from './headings.ts'
import { CONTENTS, type PageLine } from './pages.ts'

/** Labels, and who issued the document. */
const NO_TITLE =
  /^(?:(?:[Ii]ssued|[Aa]pproved|ISSUED|APPROVED) (?:for|FOR)\b|[Dd]ocument|DOCUMENT|[Dd]oc|DOC|[Ss]pec(?:ification|\.)? [Nn]o|[Rr]ev|REV|[Rr]evision|[Vv]ersion|[Dd]ate|DATE|[Pp]age|PAGE|[Ss]heet|[Ss]tatus|[Ii]ssued|ISSUED|[Ee]dition|[Vv]alid|[Ee]ffective|[Ss]ee|[Rr]eplaces|[Ss]upersedes)\b|\b(?:[Ll]td|[Ll]imited|Inc|LLC|LLP|LP|PLC|LTD|LIMITED|GmbH|AG|AB|AS|BV|Corp|Corporation|Company|COMPANY|Department|DEPARTMENT|City of|CITY OF)\b|\b(?:[Pp]age|[Ss]heet) \d+ of \d|\b(?:[Cc]lient|CLIENT|[Pp]roject|PROJECT|[Dd]ate|DATE|[Dd]oc\S* [Nn]o\.?)\s?:/
const KIND = /specification|procedure|requirements|standard\b/i
/** It says what kind of document this is, and not what about. */
const KIND_ALONE =
  /^(?:construction|project|engineering|technical|general|works|company) (?:specification|standard|requirements?|practice)(?: [A-Z]+-\d[\w-]*)?$/i
const TOPIC = /weld|pip(?:e|ing)|pressure|inspection|examination|testing|fabrication|construction|coating|quality/i

/** "Piping Standard" is short for the title below it. */
const IN_SHORT = /^\S+ (?:specification|standard|requirements)$/i

/** "Specification for Welding" */
const saysAll = (line: string): boolean => KIND.test(line) && TOPIC.test(line) && line.split(' ').length > 2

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

export function titleOf(lines: readonly PageLine[], docNo: string): string {
  return titleIn(lines.map(inCells), docNo)
}

/** "Pelican Terminals – Piping Fabrication – PT-300 – Rev. 9" */
function inCells(line: PageLine): PageLine {
  const parts = line.text.split(/ [–—-] /)
  return line.cells.length === 1 && parts.length > 3 && parts.some(part => TOPIC.test(part))
    ? { ...line, cells: parts }
    : line
}

function titleIn(top: readonly PageLine[], docNo: string): string {
  const labelled = firstOf(
    top.map(line => line.cells.join('\t')),
    /\btitle\s*:?[\s\t]+([^\t]{8,})/i,
  )
  if (labelled) return labelled

  const text = top.findIndex(
    ({ text }) => !CONTENTS.test(text) && (clauseOf(text) || /^\d{1,2}$|^\d{1,2}\.?\s[A-Z]/.test(text)),
  )
  const lines = top
    .slice(0, text < 0 ? undefined : text)
    .flatMap(line => line.cells)
    .map(cell => withoutOwner(withoutNumber(cell, docNo)))
  const chosen = likeliest(top, lines, docNo)
  if (!chosen) return withoutRevision(lines.map(behindOwner).find(isTitle) ?? atFoot(top) ?? '')
  const alone = standingAlone(chosen, lines)
  if (alone) return withoutRevision(alone)
  const next = lines.includes(chosen) ? (lines[lines.indexOf(chosen) + 1] ?? '') : ''
  const isOwnLine = top.some(({ cells }) => cells.length === 1 && cells[0] === next)
  return withoutRevision(isOwnLine && goesOn(chosen, next) ? `${chosen} ${next}` : chosen)
}

function likeliest(top: readonly PageLine[], lines: readonly string[], docNo: string): string | undefined {
  const ofNumber = docNo ? top.filter(line => line.text.includes(docNo)) : []
  const beside = ofNumber.flatMap(({ cells }) => besideNumber(cells, docNo).map(withoutOwner)).filter(isTitle)
  const candidates = lines.filter(isTitle)
  const namesTopic = (line: string) => TOPIC.test(line) && !IN_SHORT.test(line)
  return (
    beside.find(saysAll) ||
    candidates.find(saysAll) ||
    beside.find(namesTopic) ||
    candidates.find(namesTopic) ||
    runningThrough(top).filter(isTitle).find(namesTopic) ||
    candidates.find(line => KIND.test(line)) ||
    beside[0] ||
    candidates[0]
  )
}

/** The header has the company's name before the title: "AL REEM GAS SPECIFICATION FOR PIPING". */
function standingAlone(chosen: string, lines: readonly string[]): string | undefined {
  const own = behindOwner(chosen)
  const owner = chosen.slice(0, chosen.indexOf(own))
  if (own && /^(?:[\p{Lu}\d.-]+ (?:No\. )?){2,6}$/u.test(owner) && !TOPIC.test(owner)) return own
  return lines.find(
    line =>
      line !== chosen &&
      isTitle(line) &&
      TOPIC.test(line) &&
      withoutRevision(chosen).toLowerCase().endsWith(` ${line.toLowerCase()}`),
  )
}

/** "SAGAR REFINERY JOB SPECIFICATION FOR PIPING WELDS Page 1 of 3", as a narrow header runs together. */
const behindOwner = (line: string): string =>
  /\b(?:(?:JOB|STANDARD|TECHNICAL|PROJECT|GENERAL|ENGINEERING|MATERIAL|INSPECTION|QUALITY|MINIMUM) )*(?:STANDARD|SPECIFICATION|REQUIREMENTS) FOR .+?(?=$| (?:PAGE|SHEET) \d)/i.exec(
    line,
  )?.[0] ?? ''

/** Some have it in the footer alone. */
const atFoot = (top: readonly PageLine[]): string | undefined =>
  top
    .filter(({ text }) => /\bpage \d+ of \d/i.test(text))
    .flatMap(({ cells }) => cells)
    .find(cell => isTitle(cell) && TOPIC.test(cell))

/** In large letters a title takes two lines. */
const goesOn = (title: string, next: string): boolean =>
  next.length < 30 &&
  !/\b(?:19|20)\d\d\b|^(?:scope|purpose|general|introduction|summary|(?:table of )?contents)$/i.test(next) &&
  isTitle(`${title} ${next}`) &&
  !isHeading(next) &&
  !NO_TITLE.test(next) &&
  (TOPIC.test(next) || !KIND.test(next))

/** "NILE REFINING CO. PIPING FABRICATION", as a narrow header runs together */
const withoutOwner = (cell: string): string => {
  const [, title = ''] =
    /^.{3,50}?\b(?:Co\.|Ltd\.?|LTD\.?|LLC|LP|Inc\.?|S\.A\.|S\.p\.A\.|B\.V\.|A\/S|GmbH|Limited|S[Dd][Nn]\.? B[Hh][Dd]\.?)\s+(.+)$/i.exec(
      cell,
    ) ?? []
  return isTitle(title) && TOPIC.test(title) ? title : cell
}

/** "Specification MW-S-318 Welded Steel Pipework", "PIPING – GS-PVV-0611" */
function withoutNumber(cell: string, docNo: string): string {
  if (!docNo || !cell.includes(docNo)) return cell
  const [before = '', after = ''] = cell.split(docNo).map(part => part.replace(/^[\s:–-]+|[\s:–-]+$/g, ''))
  return (after.length > 11 || revisionIn(after) !== undefined) &&
    /^(?:(?:.{0,50} )?(?:specification|standard|practice|guideline|section)|(?:spec|doc)(?:\. no)?\.?(?: no\.?)?)$/i.test(
      before,
    )
    ? after
    : `${before} ${after}`.trim()
}

/** Headers and footers come again on the second page. */
const runningThrough = (top: readonly PageLine[]): string[] =>
  top.flatMap(line => line.cells).filter((cell, at, all) => all.indexOf(cell) < at)

/** The other cells of its line, or the text around it. */
const besideNumber = (cells: readonly string[], docNo: string): string[] =>
  cells.length > 1 ? cells.filter(cell => !cell.includes(docNo)) : cells.map(cell => withoutNumber(cell, docNo))

function withoutRevision(line: string): string {
  // "Mesa Verde Semiconductor – High Purity Gas Piping Specification"
  const [, owner = '', own = ''] = /^(.+?) [–—] (.+)$/.exec(line) ?? []
  const written = owner && !TOPIC.test(owner) && KIND.test(own) && TOPIC.test(own) ? own : line
  const day = dateLike(written)
  const title = day && written.endsWith(day) ? written.slice(0, -day.length).trim() : written
  const label = /\sR\d{1,2}$|\s\(?(?:rev|revision|version)\b\S*(?:\s\S{1,3})?$/i.exec(title)
  return (label && (revisionIn(label[0]) || /^\sR\d/.test(label[0])) ? title.slice(0, label.index) : title).trim()
}
