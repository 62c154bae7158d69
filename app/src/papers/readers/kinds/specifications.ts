// Specifications of clients, and procedures of an office: both ask for something in numbered clauses.
import { isOfHeat } from './certificates.ts'
import { isOfFittings } from './isometrics.ts'
import { isMemo, isNonconformance } from './letters.ts'
import { count, hasLine, type Paper } from './paper.ts'
import { titleKind } from './titles.ts'
import { hasProcedureNumber, WPS_TITLE } from './welding-forms.ts'

/** How NCRs, queries or examinations are to be handled is told in clauses. A WPS may have them too. */
export const isProcedure = ({ lines, top, title }: Paper): boolean =>
  !(title === 'wps' && hasProcedureNumber(top)) &&
  !WPS_TITLE.test(top) &&
  (hasLine(lines, CLAUSE) || lines.filter(line => HEADING.test(line)).length >= 3)

const CLAUSE =
  /^\s*\d{1,2}(?:\.\d{1,2})?[.)]?\s+(?:PURPOSE|SCOPE|APPLICABILITY|RESPONSIBILIT(?:Y|IES)|DEFINITIONS?)\W*(?:$|\b(?:THIS|TO|THE)\b)/
const HEADING =
  /^\s*(?:PURPOSE|SCOPE|GENERAL|INTRODUCTION|RESPONSIBILIT(?:Y|IES)|DEFINITIONS?|PROCEDURE|REFERENCES)\W*$/

export const isLongSpecification = ({ text }: Paper): boolean => text.length > 3000 && count(text, ASKS) >= 8

/** However short. */
export const isSpecification = (paper: Paper): boolean =>
  isInThreeParts(paper) || isInClauses(paper) || (isLongSpecification(paper) && isProcedure(paper))

/** American cities write theirs in three parts, and without a "shall". */
const isInThreeParts = ({ lines }: Paper) =>
  hasLine(lines, /^\s*PART 1\b\W*GENERAL\b/) && hasLine(lines, /^\s*PART 3\b\W*EXECUTION\b/)

/** Short specifications are known by their clauses, the more easily where the title says so. */
function isInClauses(paper: Paper): boolean {
  if (saysOtherwise(paper)) return false
  const { lines, top, text } = paper
  const asked = count(text, ASKS)
  const numbered = lines.filter(line => NUMBERED_CLAUSE.test(line)).length
  const inWords = lines.filter(line => CLAUSE_IN_WORDS.test(line)).length
  // A page that asks for something, and has a table of percentages
  if (asked >= 2 && numbered >= 2 && count(text, /\d ?%/g) >= 6) return true
  const shares = count(text, SHARE_OF_WELDS)
  if (shares > 0 && numbered >= (shares > 1 ? 3 : 8)) return true
  return /\b(?:SPEC(?:IFICATION)?|STANDARD|PRACTICE|GUIDELINE|REQUIREMENTS?)\b/.test(top)
    ? asked >= 8 || (asked >= 4 && (numbered >= 8 || inWords >= 3)) || inWords >= 8
    : asked >= 6 && inWords >= 6
}

/** "10% OF THE BUTT WELDS", "FUEL OIL: 5% X-RAY": only who asks for examinations says of how many welds. */
const SHARE_OF_WELDS =
  /\b\d{1,3} ?(?:%|PER ?CENT)(?: \w+){0,3} (?:WELDS|JOINTS|RT|X-?RAY\w*|RADIOGRAPH\w*|(?:LIQUID )?PENETRANT|MAGNETIC)\b|\b(?:WELDS|JOINTS)[ :,]+[RUMP]T \d{1,3} ?%/g

const ASKS = /\b(?:SHALL|MUST|(?:IS|ARE) TO (?:BE|HOLD|HAVE))\b/g

/** "1.0 GENERAL", "PW-4 Welders shall be qualified", but no row of a table: "FW-4   Accept", "1 GTAW   2.4 mm" */
const NUMBERED_CLAUSE =
  /^\s*(?:[•▪]|\(\d{1,2}\)|[A-Z]{1,4}-\d{1,3}\b|\d{1,2}(?:\.\d{1,3}){0,3}\.?|[A-Z]\.(?:\d{1,2})?)\s+[A-Z]\S*(?: \S+){3}|^\s*\d{1,2}(?:\.\d{1,3}){0,3}\.?\s+[A-Z]\S*(?: \S+)*$/

/** "2.2 Hold and witness points are announced by e-mail" */
const CLAUSE_IN_WORDS = /^\s*\d{1,2}\.\d{1,2}\s+\p{L}+(?: \S+){6}/u

/** Reports, certificates and drawings name their standard on top, too, and ask for something in their notes. */
function saysOtherwise(paper: Paper): boolean {
  const { lines, top, text } = paper
  const isDrawing = isOfFittings(text) && !hasLine(lines, CLAUSE_IN_WORDS)
  const first = lines.findIndex(line => NUMBERED_CLAUSE.test(line))
  const aboveClauses = lines.slice(0, first < 0 ? 10 : Math.min(first, 10))
  return (
    Boolean(titleKind(aboveClauses)) ||
    isOfHeat(aboveClauses.join('\n')) ||
    isDrawing ||
    WPS_TITLE.test(top) ||
    isNonconformance(paper) ||
    isMemo(paper)
  )
}
