// What the title at the top of a paper says that it is. A form names other papers in its fields, and a procedure
// tells how papers are to be written; neither is a title of its own.
import { translator } from '../../../trade/languages/in-english.ts'
import type { DocumentKind } from './document-kind.ts'

const WELDER = String.raw`(?:WELD(?:ER|ING OPERATOR)(?:['’]?S?|\(S\))|OPERATOR(?:['’]?S)?)`

export const WELDER_TEST = new RegExp(
  String.raw`${WELDER} (?:PERFORMANCE|(?:QUALIFICATION|APPROVAL)(?:S\b)? (?:TEST|RECORD|REPORT|CERTIFICATE|CARD|SHEET)|TEST (?:CERTIFICATE|RECORD|REPORT|SHEET|FORM)|CERTIFICAT(?:E|ION)\b|(?:ID(?:ENTIFICATION)? )?CARD)|WELDING OPERATOR PERFORMANCE|PERFORMANCE QUALIFICATION|(?<![\w-])WPQ(?![\w-])`,
)

export const METHOD = new RegExp(
  [
    /RADIOGRAPH|\bX-?RAY (?!FLUO)|\bFILM (?:INTERPRET|READ)/,
    /ULTRASONI|PHASED[\s-]*ARRAY|\bP?AUT\b|\bTOFD\b/,
    /MAGNETIC[\s-]*(?:PARTICLE|TEST|CRACK)|MAGNAFLUX|PENETRANT|\bDYE[ -]?(?:CHECK|PEN)\b/,
    /VISUAL\s+(?:(?:&|AND) (?:\w+ ){1,2}|\/ ?\w+ )?(?:WELD(?:ING)?\s+)?(?:INSPECTION|EXAMINATION|TEST|ACCEPTANCE|CHECK)/,
    /BOR[EO]SCOPE/,
    /\b(?:[RUMPV]T|MPI|[DL]PI) (?:WELD )?(?:EXAMINATION|INSPECTION|TEST)/,
    /HARDNESS|\bPMI\b|POSITIVE MATERIAL|ALLOY VERIFICATION/,
    /PWHT|POST[\s-]*WELD HEAT TREATMENT|^(?:.{0,30}\s)?HEAT TREATMENT (?:CHART|RECORD|REPORT|LOG)\b|STRESS[\s-]*RELIE/,
  ]
    .map(({ source }) => source)
    .join('|'),
)

const REPORT =
  /\b(?:REPORT|RECORD|CHECKLIST|LOG|SUMMARY|(?<=HARDNESS )SURVEY|(?:READER['’]?S?|REVIEW|INTERPRETATION|EVALUATION) SHEET)(?!\p{L})/u
/** That of the finished welds by eye; a daily one tells of the work done. */
const WELD_INSPECTION =
  /^(?!DAILY).{0,30}\b(?:(?:WELD(?:ING|MENT)?S?|JOINT) INSPECTION|VISUAL(?: WELD(?:ING)?)?(?: INSPECTION| EXAMINATION)?) (?:REPORT|RECORD|CHECK ?LIST|(?:CHECK ?)?SHEET)S?\b/
/** Of films, or one for all examinations. */
const SHORT_SHEET =
  /^(?:[RUMPV]T (?:WELD )?(?:LOG|REGISTER|TRACKER)|(?:FILM )?READER['’]?S? SHEET|(?:100 ?% )?VT\b[^/&,+]{0,25}\b(?:LOG|REGISTER|TRACKER)|NON[- ]?DESTRUCTIVE (?:TEST(?:ING)?|EXAMINATION|INSPECTION) (?:REPORT|RECORD)|RT\b.{0,20}\b(?:READER['’]?S?|REVIEW|INTERPRETATION|EVALUATION) SHEET|ND[ET] (?:RESULTS? )?(?:LOG|TRACKER|REGISTER)|(?:(?:DAILY|WEEKLY|MONTHLY) )?(?:[RUMPV]T|ND[ET]) (?:SUMMARY|STATUS))\b/
const SHORT_METHOD = /\b(?:[RUMPV]T|MP[IT]|[DL]P[IT]|ND[ET])\b/

/** In the order in which a title with two of them is read. */
const TITLES: readonly [DocumentKind | '', RegExp][] = [
  ['wps', /\bWELD(?:ING)?\s+PROCEDURE\s+(?:SPECIFICATION|DATA SHEET)|\bWELDING DATA SHEET|^PROCEDURE SPECIFICATION NO/],
  // Of a gauge: neither a person's certificate nor, for a hardness tester, the test of a weld.
  ['', /\bCALIBRATION (?:TEST )?(?:CERTIFICATE|REPORT|RECORD)\b|\bCERTIFICATE OF (?:\w+ )?CALIBRATION\b/],
  // Qualification records of procedures are read on their own screen.
  [
    '',
    /PROCEDURE\s+(?:QUALIFICATION|APPROVAL|TEST)\s+(?:TEST\s+)?(?:RECORD|REPORT|CERTIFICATE)|(?<!\b(?:BY|SUPPORTING|REF\.?) )\bWPQR\b(?![-\d])|^COUPON TEST REPORT/,
  ],
  // Each of its rows names a paper of another kind.
  ['', /\bINSPECTION (?:AND|&) TEST PLAN\b|\bMINUTES(?: OF MEETING)?$|^DAILY (?:\w+ )?INSPECTION REPORT(?!.*VISUAL)/],
  ['', /\b(?:HYDRO(?:STATIC)?|PRESSURE|PNEUMATIC|LEAK) ?TEST (?:REPORT|RECORD)\b/],
  ['', /\b(?:RADIOGRAPH(?:Y|IC)|ND[ET]|INSPECTION|EXAMINATION) REQUEST\b(?!.*\b(?:REPORT|RESULTS)\b)/],
  [
    'wpqlog',
    /\bLIST OF (?:\w+ )?WELDERS\b|^WELDERS?['’]? (?:LIST|REGISTER)\b|\b(?:APPROVED|QUALIFIED) WELDERS?['’]? (?:LIST|REGISTER|LOG)\b|\bWELDER['’]?S?['’]? (?:PERFORMANCE )?QUALIFICATIONS? (?:TEST )?(?:STATUS|LIST|REGISTER|LOG|MATRIX|SUMMARY)\b/,
  ],
  [
    'wpslog',
    /\bWPS (?:LIST|REGISTER|LOG|INDEX|MATRIX|SUMMARY|SCHEDULE|STATUS)\b|\bLIST OF (?:\w+ )?(?:WPSS?|WELDING PROCEDURES)\b/,
  ],
  [
    'continuity',
    /(?<!DIS)CONTINUITY\s+(?:LOG|RECORD|REPORT|REGISTER|FORM|CARD)|\bWELDER CONTINUITY$|\bWELDER['’]?S? (?:ACTIVITY|(?:QUALIFICATION )?MAINTENANCE) (?:LOG|RECORD|REPORT)/,
  ],
  ['wpq', WELDER_TEST],
]

/** The kind that the first title names; nothing when the top holds no title that is known. */
export function titleKind(top: string[]): DocumentKind | '' | undefined {
  const english = top.map(line => inEnglish(line).toUpperCase())
  for (const at of top.keys()) {
    const kind = kindOnLine(top, at) ?? kindOnLine(english, at)
    if (kind !== undefined) return kind
  }
  return undefined
}

/** "Röntgenprotokoll" */
export const isReportAbroad = (title: string): boolean => {
  const english = inEnglish(title).toUpperCase()
  return english !== title.toUpperCase() && METHOD.test(english) && REPORT.test(english)
}

/** "VISUAL WELD INSPECTION", without a word for report. */
export const namesExamination = (top: string): boolean =>
  [top, inEnglish(top).toUpperCase()].some(line => METHOD.test(line)) && !WELD_LOG_TITLE.test(top)

export const WELD_LOG_TITLE =
  /\bWELD(?:ING|ER)? (?:LOG|SUMMARY|HISTORY|TRACEABILITY|TRACKER)\b|\bWELD(?:ING)? (?:MAP|REGISTER|LIST)\b/

/** "WELD INSPECTION REPORT" names no examination: its columns tell whether it is a log of the welding. */
export const mayBeWeldLog = (title: string): boolean =>
  WELD_LOG_TITLE.test(title) ||
  /\bFIT-?UP\b.*\b(?:INSPECTION|REPORT|RECORD|LOG)\b/.test(title) ||
  (/\b(?:WELD(?:ING|MENT)?S?|JOINT) INSPECTION\b/.test(title) && !METHOD.test(title))

const inEnglish = translator('titles', 'reports', 'fields')

function kindOnLine(top: string[], at: number): DocumentKind | '' | undefined {
  const line = top[at]!
  // "1.2 The contractor sends the WPS list"
  if (/^\s*\d{1,2}\.\d{1,2}\s+\S+(?:\s\S+){3}/.test(line)) return undefined
  const title = cellsOf(line).find(cell => cell.length <= 90) ?? ''
  // A title in large letters takes two lines.
  const next = top[at + 1]?.trim() ?? ''
  if (isExamination(line) || (!/\s{2}/.test(`${title}${next}`) && isExamination(`${title} ${next}`))) return 'nde'
  if (at < 3 && isListOfResults(cellsOf(line))) return 'nde'
  return cellsOf(line)
    .map(cell => TITLES.find(([, wording]) => wording.test(cell)))
    .find(Boolean)?.[0]
}

const cellsOf = (line: string) => line.trim().split(/\s{2,}|\t|\s\|\s/)

/** "RT RESULTS", but "VT RESULTS   RT RESULTS" and "JOINT   WELDING   NDE RESULTS" are columns of a log. */
const isListOfResults = (cells: string[]): boolean =>
  cells.length < 4 &&
  !cells.some(cell => /^(?:WELD(?:ING|S)?|JOINTS?|FIT-?UP|MATERIALS?)\b|\bWELD LOG\b/.test(cell)) &&
  cells.filter(cell => /^(?:[RUMPV]T|ND[ET]) RESULTS\b/.test(cell)).length === 1

/** "RADIOGRAPHIC EXAMINATION REPORT", "REPORT OF UT OF WELDS"; in a table's heading "RT Report" is a column. */
function isExamination(line: string): boolean {
  const cells = cellsOf(line)
  // The company, the number, the drawing and the date of a report stand beside its title; other names make the heading of a table.
  const names = cells.slice(1).filter(cell => !/\d/.test(cell))
  const others = names.filter(name => !METHOD.test(name))
  if (cells.length > 3 && names.length > 0 && others.length > names.length - others.length) return false
  return cells.some(cell => {
    const isShort =
      /^(?:\W*(?:WELD|FIELD|SHOP|SITE|OUTAGE|SHUTDOWN|MANUAL|AUTOMATED|FINAL)\W+)?(?:[RUMPV]T|MP[IT]|[DL]P[IT]|ND[ET])\b.{0,30}\b(?:REPORT|RECORD)(?: SUMMARY| SHEET)?(?: [-–:] .{1,30}| (?:NO\b\W*)?\S*\d\S*)?(?: DATE\b.*)?$|^REPORT OF\b|^REPORT (?!NO\b)(?:.{1,25} )?[RUMPV]T$/.test(
        cell,
      )
    // "HARDNESS   REPORT NO 25-H-017"
    const isWithReport = /(?:EXAMINATION|INSPECTION|TEST(?:ING)?)$/.test(cell) || /\bREPORT NO\W*\S*\d/.test(line)
    const isLong = METHOD.test(cell) && REPORT.test(isWithReport ? line : cell)
    const isVisual = WELD_INSPECTION.test(cell)
    const isOther = /PROCEDURE|SPECIFICATION|QUALIFICATION|REQUEST|CERTIF|CALIBRATION|MILL/.test(
      cell.replace(/\bREQUEST ?(?:\/|AND|&) ?/, ''),
    )
    return (
      cell.length <= 90 &&
      !isOther &&
      (isLong || isVisual || SHORT_SHEET.test(cell) || (isShort && SHORT_METHOD.test(cell)))
    )
  })
}
