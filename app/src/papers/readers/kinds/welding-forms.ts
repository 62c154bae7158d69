// Procedures, tests of welders, and logs of welds and of welders' continuity.
import { tables, toAoa } from '../layout-tables.ts'
import { inEnglish } from '../sheets/headings.ts'
import { follows, type Paper, titlesOf } from './paper.ts'
import { sheetsKind } from './sheet-kind.ts'
import { mayBeWeldLog, WELDER_TEST } from './titles.ts'
import { countOfDetails } from './welding-details.ts'

/** "WPS SG-P8-01" */
export const WPS_TITLE = /(?:^|\s{3})WPS [A-Z\d/-]*\d/m

const PROCEDURE_NUMBER = /\b(?:WPS|PROCEDURE SPECIFICATION)[\s.]{0,4}(?:\(WPS\)\s*)?(?:ID\w*\s*)?(?:NO\b|NUMBER|#|:)/

export const hasProcedureNumber = (text: string): boolean => PROCEDURE_NUMBER.test(text)

export const isNumberedProcedure = ({ title, top }: Paper): boolean => title === 'wps' && hasProcedureNumber(top)

export const WELDING_FORM = /QW-?48[24]/

/** An ultrasonic report speaks of discontinuities, and "Valid only with a continuity record", says a welder's card. */
export const isContinuityLog = ({ title, text }: Paper): boolean =>
  (title === 'continuity' ||
    (title !== 'wpq' && /(?<!DIS)CONTINUITY/.test(text) && /\b(?:GTAW|SMAW|GMAW|FCAW)\b/.test(text))) &&
  !WELDING_FORM.test(text)

/** Pipelines have one form for the tests of procedures and of welders. */
export const isWeldersCoupon = ({ top, text }: Paper): boolean =>
  /^\s*COUPON TEST REPORT/m.test(top) &&
  (/\bWELDER['’]?S? QUALIFICATION/.test(top) || /(?:\[X\]|\(X\)|☒) ?QUALIFYING TEST/.test(text))

/** None of the kinds, though it lists heats, tensile tests and a certifier. */
export const isProcedureRecord = ({ title, text }: Paper): boolean => title === '' || /QW-?483/.test(text)

export const isWps = ({ top, text, lines, file }: Paper): boolean =>
  /QW-?482|WELD(?:ING)? PROCEDURE SPECIFICATION/.test(text) ||
  lines.some(line => follows(line, /\bWPS\b/, /\bPQR\b/)) ||
  ((hasProcedureNumber(text) || /^\s*WPS[ #-]{1,2}\S*\d/m.test(top)) && /\bPQR\b|QW-?40\d/.test(text)) ||
  (/WELDING PROCEDURE\s*$|^\s*WPS\b|\s{3}WPS [A-Z\d/-]*\d/m.test(top) && /\bW?PQRS?\b/.test(text)) ||
  (/WELDING PROCEDURE/.test(top) && /DIRECTION OF WELDING|NUMBER OF (?:WELDERS|BEADS)|LINE-?UP CLAMP/.test(text)) ||
  /\bWPS\b/.test(file)

/** "ISO 9606-1 141 T BW" says all that a welder's test qualifies for. */
const DESIGNATION = /\b9606-\d\s+(?:11[14]|12\d|13[1-8]|14[1-5]|15)\b/

export const isWelderTest = ({ text, file }: Paper): boolean =>
  /QW-?484/.test(text) || DESIGNATION.test(text) || WELDER_TEST.test(text) || /\bWPQ\b/.test(file)

export const hasWeldLogTable = ({ layout }: Paper, leastDetails = 2): boolean =>
  tables(layout).some(({ headers, rows }) => {
    const labels = headers.map(inEnglish).join(' | ').toUpperCase()
    return (
      rows.length >= 2 &&
      countOfDetails(labels) >= leastDetails &&
      /\bWELDS?\b|JOINT|\bJ(?:OIN)?T\b|\bSEAM\b/.test(labels)
    )
  })

/** Its title has the look of a procedure's where "DMOS" heads one of its columns. */
export const isWeldLogWithProcedures = (paper: Paper): boolean =>
  paper.title === 'wps' && hasWeldLogTable(paper, /\bWELD(?:ING)? LOG\b/.test(paper.top) ? 2 : 3)

export const isWeldLogOfInspections = (paper: Paper): boolean =>
  titlesOf(paper).some(mayBeWeldLog) && hasWeldLogTable(paper, 3)

/** "Pressure Welder Qualifications" or "Weld Map Table", say, over a table that tells what it is. */
export const isTableOf =
  (kind: 'wpqlog' | 'weldlog' | 'nde') =>
  ({ layout }: Paper): boolean =>
    tables(layout).some(table => table.rows.length > 1 && sheetsKind([{ name: '', aoa: toAoa(table) }]) === kind)
