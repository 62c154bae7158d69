// The number that a specification goes by: beside its label, after the word for its kind, or running through its headers.
import { toISO } from '../../../../papers/readers/dates.ts'
import type { PageLine } from './pages.ts'

/** A number holds a digit: "Document No. Revision Date" is the heading of a table. */
const NUMBER = /(?=[\w./-]*\d)[A-Z\d][\w./-]{3,30}/.source
const IS_NUMBER = new RegExp(`^${NUMBER}$`, 'i')

const CODE_ALONE = /^(?!(?:ISO|EN|ASME|API|ASTM|AWS|NACE|REV)\b)(?=.*\d)[A-Z]{2,6}\d*(?:[-/][A-Z\d]+){2,6}$/

/** Those of other bodies: "See Standard EN 13480". */
const NOT_OF_OWNER = '(?!(?:EN|ISO|AS|API|AWS|BS|DIN|NACE|SSPC|MSS|IS|JIS|GB)(?![A-Z]))'

const LABELS = [
  String.raw`\b(?:document|doc|spec(?:ification)?|standard|procedure)\b\.?\s*(?:no\b|number\b|id\b|#)\.?\s*[:#-]?\s*`,
  String.raw`\b(?:document|doc|spec(?:ification)?)\b\.?\s*:\s*`,
  String.raw`\bdoc\b\.?\s+`,
  String.raw`^SECTION\s+(?=\d{5})`,
]
  .map(label => new RegExp(`${label}(${NUMBER})`, 'i'))
  .concat(
    // "CONSTRUCTION SPECIFICATION CS-610"
    /\b(?:specification|standard|requirements?)\s+((?=\S*\d)[A-Z][A-Z\d]{0,5}(?:-[A-Z\d]+)+)$/i,
    // "Works Standard WN 40-112", "Specification 25-M-401", "Construction Standard 7.10 – Steel Pipelines"
    new RegExp(
      String.raw`\b(?:[Ss]pecification|SPECIFICATION|[Ss]tandard|STANDARD|[Pp]ractice|PRACTICE|[Gg]uideline|GUIDELINE|[Ii]nstruction)\s+(${NOT_OF_OWNER}[A-Z]{1,5}(?:-[A-Z]{1,3})?(?:[ -]\d[\w.-]*|(?:\/[A-Z\d]{1,6})+)|(?=[\w.-]{4})\d{1,3}(?:[.-][A-Z\d]{1,5}){1,4})(?=$|:|\s[–—-]\s|\s[A-Z][a-z])`,
    ),
    // "ENGINEERING SPECIFICATION No. ET-3000.00-1200-200"
    /(?:^|\b(?:SPECIFICATION|Specification)\s)N[oº°]\.?\s*([A-Z]{1,4}-\d[\w./-]{3,40})/,
    /(?:^|\s)SECTION\s+(\d\d \d\d \d\d(?:\.\d\d)?)(?!\d)/,
    /\b[Dd]ocument\s+((?=\S*\d)[A-Z][A-Z\d]*(?:-[A-Z\d]+)+)/,
    new RegExp(String.raw`^ref(?:erence)?\.?\s*:\s*(${NUMBER})`, 'i'),
  )

/** "CAS-3000-JP-EG-SPE-005": capitals and figures in at least three parts, the last one a figure. */
const IN_PARTS =
  /(?<![\w-])(?!SSPC|ASTM|ASME|NACE|MIL)(?:\d{2,5}-)?[A-Z]{2,5}(?:-[A-Z\d]{1,6}){0,6}-[A-Z]{1,5}(?:-[A-Z\d]{1,6}){0,3}-\d{2,5}(?:-\d+)?(?![\w-])/
/** "EP 30.10.60.18-Gen", "PTS 31.40.20", "GP 18-07-01" */
const IN_FIGURES = /\b(?:[A-Z]{2,5} \d\d(?:\.\d\d){2,3}(?![.\d])(?:-[A-Z]\w+)?|(?:GP|GS|IP) \d{1,2}-\d{1,2}-\d{1,2}\b)/
const WHOLE_NUMBER = new RegExp(`${IN_PARTS.source}|${IN_FIGURES.source}`, 'g')

/** "GS-114 Rev 5", "4PW-215 Rev. 7", "NFL/PIP/TS/0042 Rev. 2" */
const BEFORE_REVISION =
  /(?<![\w/-])(\d{0,3}[A-Z]{1,6}-?\d[\w.-]{1,20}|[A-Z]{2,6}(?:\/[\w-]{1,8}){1,4}\/\d{2,5}),?\s(?:rev|revision)\b/i

export const documentNumber = (top: readonly PageLine[], pages: readonly PageLine[][]): string =>
  labelledNumber(top) ||
  mostFrequent(
    pages
      .flat()
      .flatMap(({ text }) => text.match(WHOLE_NUMBER) ?? [])
      .filter(number => !toISO(number)),
  ) ||
  firstOf(
    top.map(line => line.text),
    BEFORE_REVISION,
  )

/** The document's own number runs through its headers; others are references. */
function mostFrequent(numbers: readonly string[]): string {
  const [most = ['']] = Array.from(Map.groupBy(numbers, number => number).values()).sort((a, b) => b.length - a.length)
  return most[0]!
}

function labelledNumber(top: readonly PageLine[]): string {
  const texts = top.map(line => line.text)
  for (const label of LABELS) {
    const found = firstOf(texts, label)
    if (found) return found.replace(/[.,/-]+$/, '')
  }
  const row = top.find(
    ({ cells }) =>
      /^(?:document|standard|spec(?:ification)?|reference)$/i.test(cells[0]!) &&
      /^(?=.*\d)[A-Z][\w ./-]{3,30}$/.test(cells[1] ?? ''),
  )
  if (row) return row.cells[1]!
  const below = belowLabel(top, /^(?:document|doc|spec)[\w. ]*\b(?:no|number)\b/i, IS_NUMBER)
  // "RCA-ET-TUB-031-E" in a cell of its own
  return below || (top.flatMap(({ cells }) => cells).find(cell => CODE_ALONE.test(cell)) ?? '')
}

export const firstOf = (texts: readonly string[], pattern: RegExp): string =>
  texts.map(text => pattern.exec(text)?.[1] ?? '').find(Boolean) ?? ''

/** In a ruled title block the values stand in the row below their headings. */
export function belowLabel(top: readonly PageLine[], label: RegExp, value: RegExp): string {
  for (const [at, { cells }] of top.entries()) {
    const column = cells.length > 1 ? cells.findIndex(cell => label.test(cell)) : -1
    const below = top[at + 1]?.cells ?? []
    if (column >= 0 && below.length === cells.length && value.test(below[column]!)) return below[column]!
  }
  return ''
}
