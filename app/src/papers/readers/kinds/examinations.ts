// Reports of examinations, of heat treatment and of hardness.
import { isPair } from '../header-columns.ts'
import { cellsOf, tables } from '../layout-tables.ts'
import { headingInEnglish, wordsInEnglish } from '../nde/other-languages.ts'
import { weldColumn } from '../nde/result-columns.ts'
import { headingOf } from '../nde/tables/column-kinds.ts'
import { isTick } from '../nde/ticks.ts'
import { verdictOf } from '../nde/verdicts.ts'
import { isMillTest } from './certificates.ts'
import { type Paper, titlesOf } from './paper.ts'
import { METHOD, mayBeWeldLog, namesExamination } from './titles.ts'
import { WELDING_FORM } from './welding-forms.ts'

export const isExamination = ({ title, text }: Paper): boolean => title === 'nde' && !isMillTest(text)

/** A furnace load of welds; that of a forging comes with its mill test. */
export const isFurnaceLoad = ({ top, text }: Paper): boolean =>
  /(?:HEAT TREATMENT|STRESS[\s-]*RELIE\w*).{0,40}CERTIFICATE|CERTIFICATE OF .{0,20}(?:HEAT TREATMENT|STRESS[\s-]*RELIE)/.test(
    top,
  ) &&
  /\b(?:WELD|JOINT)S? ?(?:NO|#|ID)/.test(text) &&
  !isMillTest(text)

/** "We certify that the welds listed above were tested" is about no person. */
const OF_PERSON = /CERTIFY THAT(?! (?:THE |ALL )?(?:\w+ )?(?:WELDS|JOINTS|ITEMS|RESULTS))|CERTIFICATE OF QUALIFICATION/

const OF_METHOD =
  '(?:PENETRANT|PARTICLE|ULTRASONIC|RADIOGRAPHIC|VISUAL|HARDNESS) (?:TEST(?:ING)?|INSPECTION|EXAMINATION)'
const CERTIFICATE = new RegExp(
  String.raw`${OF_METHOD} CERTIFICATE|CERTIFICATE OF (?:\w+ )?${OF_METHOD}|(?:MATERIAL IDENTIFICATION|\b(?:PMI|MPI|[LD]PI|ND[ET]))(?: TEST)? CERTIFICATE`,
)

/** What British offices call the report. Others name the method below their "CERTIFICATE OF INSPECTION". */
export const isExaminationCertificate = (paper: Paper): boolean => {
  const { top, text } = paper
  const namesMethod =
    /CERTIFICATE OF (?:INSPECTION|EXAMINATION)/.test(top) &&
    /(?:PENETRANT|PARTICLE|ULTRASONIC|RADIOGRAPHIC) METHOD/.test(text)
  const isOfWelds = /\b(?:WELD|JOINT|SEAM)S? ?(?:NO|#|ID|REF)/.test(text) || hasTableOfResults(paper)
  return (
    !OF_PERSON.test(text) &&
    (((CERTIFICATE.test(top) || namesMethod) && isOfWelds) ||
      (/CERTIFICATE N/.test(top) && METHOD.test(top) && hasTableOfResults(paper)))
  )
}

export const hasMethodOnTop = ({ top, text }: Paper): boolean =>
  METHOD.test(top) &&
  !OF_PERSON.test(top) &&
  /REPORT|RECORD|CHECKLIST|\bLOG\b|EXAMINATION/.test(top) &&
  !/PROCEDURE\s+SPECIFICATION/.test(text) &&
  !WELDING_FORM.test(text) &&
  !isMillTest(text)

/**
 * It names an examination above a table of welds. A log tells of the welding, too, unless its welds are ticked as accepted
 * or rejected, but it has no number of its own.
 */
export const isTitledForm = (paper: Paper): boolean =>
  (titlesOf(paper).some(namesExamination) || SOURCE.test(paper.text) || listsFilms(paper) || isToOneStandard(paper)) &&
  hasTableOfResults(paper, isNumbered(paper))

/** ISO 17637 of visual testing, say. Where letters of the title are drawn apart, no word tells it; a log names several or none. */
const isToOneStandard = ({ text }: Paper): boolean =>
  new Set(text.match(/(?<=\bISO[ -]?)(?:1763[678]|17640|13588|10863|3452)\b/g)).size === 1

const isNumbered = (paper: Paper): boolean =>
  paper.lines.slice(0, 15).some(line => /\breport no\b/i.test(wordsInEnglish(line))) &&
  !titlesOf(paper).some(mayBeWeldLog)

/** The form of a radiographer may have no title but his name. */
const SOURCE = /\b(?:IR|SE)[- ]?(?:192|75)\b|\bIR \d+ CI\b/

/** "Film   IQI   Density" */
const listsFilms = ({ layout }: Paper): boolean =>
  tables(layout).some(({ headers }) => {
    const names = headers.map(headingInEnglish)
    return [/\bfilms?\b/i, /\bIQI\b|penetrameter/i].every(name => names.some(header => name.test(header)))
  })

/** Some laboratories write to their client, and the results stand in the letter. */
export const isReportInLetter = (paper: Paper): boolean => {
  const top = paper.lines.slice(0, 15)
  return (
    top.some(line => /\bREPORT (?:NO\b|#|NUMBER)|^REPORT \S*\d\S*$/.test(line)) &&
    top.some(namesExamination) &&
    hasTableOfResults(paper)
  )
}

const hasTableOfResults = ({ layout }: Paper, isReport = false): boolean =>
  tables(layout).some(table => {
    const headers = table.headers.map(headingInEnglish)
    const weld = weldColumn(headers)
    const kinds = new Set(headers.map(header => headingOf(header).kind))
    const arePaired = headers.some((s, at) => isPair({ s }, { s: headers[at + 1] ?? '' }))
    const isTicked = (kinds.has('accept') && kinds.has('reject')) || arePaired
    const isSure = isTicked || (isReport && kinds.has('result'))
    return weld !== -1 && (isSure || !headers.some(header => OF_WELDING.test(header)))
  })

const OF_WELDING = /\bheat\b(?! tint)|\bwps\b|fit-?up (?:date|by|no)/i

/** Drawings have weld numbers, too, but judge no weld. */
export const judgesWelds = (paper: Paper): boolean =>
  (paper.lines
    .slice(0, 15)
    .some(line => namesExamination(line) || /\bND[ET]\b|\b(?:LEAK|BUBBLE|AIR) TEST/.test(line)) ||
    hasTableOfResults(paper, true)) &&
  countResults(paper) >= FEWEST_RESULTS

const FEWEST_RESULTS = 3

const countResults = ({ layout }: Paper): number =>
  (layout ?? [])
    .flatMap(({ lines }) => lines.flatMap(cellsOf))
    .filter(({ s }) => isTick(s) || /^(?:Accept|Reject)$/.test(verdictOf(s))).length

export const speaksOfReport = ({ top, text }: Paper): boolean =>
  !OF_PERSON.test(top) &&
  /(?:EXAMINATION|INSPECTION|TEST) REPORT/.test(text) &&
  /RADIOGRAPH|ULTRASON|PENETRANT|MAGNETIC PARTICLE|PHASED|\b[RUMP]T\b/.test(text)

export const speaksOfResults = ({ text, top }: Paper): boolean =>
  (/RADIOGRAPH|ULTRASON|PENETRANT|MAGNETIC PARTICLE/.test(text) && /ACC|REJ/.test(text)) ||
  // "Magnetisch onderzoek" over a sentence that accepts the welds
  (top.split('\n').some(namesExamination) && /\b(?:accept|reject|pass\b|fail\b)/i.test(wordsInEnglish(text)))
