// Finds the number of a report: behind its label, beside or below its title, or known by the method that it names.
import { toISO } from '../dates.ts'
import { labelled, lines, NUMBERED } from '../labelled-values.ts'

const OTHER_WORD =
  '(?:nro|nr|rev|date|page|sheet|job|po|of|and|no|on|for|to|item|api|iso|en|bs|as|aws|astm|asme|awwa|din|csa|a|i|x)\\b'

/** None of the form's own numbers, "1. Client", of a day, "2 May 2024", nor a letter that is explained, "R = Reject". */
const NONE = String.raw`\d{1,2}\. \p{Lu}|\d{1,2} (?:jan|feb|mar|apr|may|jun|jul|aug|sep|oct|nov|dec)|\w+ ?=`
/** "KTI / LPT / 1147", "SBI / NC174 / RT / 061" */
const PARTED = String.raw`(?:[A-Z]{2,5}\d{0,4} \/ (?=[A-Z]{2,5}\d{0,4} \/|\d))*`
/** What follows the letters of "LP 045/26", "CAC 24-R-0519", "SWT 4471", "R 22841" and "PT 24 0533" */
const BEHIND_LETTERS = String.raw`\d+ ?[/-] ?(?:[A-Z]-)?\d|\d\d\.\d{4}\b|\d{5}|(?!20)\d{4}(?!\w)|\d\d \d{4}\b`
const LETTERS = String.raw`(?:(?!${OTHER_WORD})\p{L}{1,4}(?:-[a-z]{1,3})? (?=${BEHIND_LETTERS}))?`
/** The rest of "PT 24 0533", "RX 22 / 1458", "LP 61 / 2024", "GCT / 1190 / DPT" and "SITS / PT / 0229 / 25-26" */
const REST = String.raw`(?:(?<=^[a-z]+ \d\d) (?:\/ )?\d{4}\b| \/ (?:20\d\d|\d\d-\d\d\b|[RUMPV]T|DPT|LPT?|[DL]PI|MPI|PMI|PWHT)\b)?`
const REPORT_NUMBER = new RegExp(`^(?!${NONE})${PARTED}${LETTERS}${NUMBERED.source.slice(1)}${REST}`, 'iu')

/** "PWHT REPORT   Doc. No.: USHT-PWHT-0316", but beside "Report No." it is that of the form. */
const OF_DOCUMENT = /\breport {2,}doc(?:ument)?\b\.? ?no\b/i

/** A form's own number and a technician's certificate stand close by, so the surest label comes first. */
const LABELS = [
  /\b(?:report|rpt|(?<!\w\s)rep)\.?\s*(?:\/\s*chart\s*)?(?:n[or]\b(?!-)|number\b|id\b|#|n[°º]),?(?: +nro\b)?|(?<=^|\s{2})(?:číslo|numer|numéro|número|nummer) ?:(?= ?\S*\d)/i,
  /\breport ?:(?= ?\S*\d)/i,
  // "After repair, see report 0866"
  /(?<!\b(?:see|ref\.?|vide|per|of|in|i|im|w|from|le|el|nel|del|du|dem|zum) |[,(] ?)\breport\b(?!\s+(?:report|rpt|ref)\b)(?:\s?\([^()]{1,20}\))?(?: +nro\b)?/i,
  // "Report on the radiographic examination no. 318/RT/2024"
  /\breport(?: no)?\b(?!\W*(?:doc|form)\w*\b)[^:\d]{3,60}\s(?:n(?:(?:o|r|umber)\b|[°º]|\.(?= ?\d))|(?:č|br|št)\.(?=[ :]*\S*\d)|№)/i,
  OF_DOCUMENT,
  /\b(?:record|itr|cert(?:ificate)?\b\.?|chart|data ?sheet|checklist|protocol|log|report) ?(?:n(?:o|r|umber)\b|id\b|#)/i,
  /\b(?:test|inspection|examination) certificate(?= (?:[A-Z]{1,5}[-/]?\d|\d{3}))/i,
  /\brecord(?: ?(?=:)| {2,}(?=\S*\d))/i,
  /\b(?:report|record) no\b\.? date(?= \S*\d)/i,
  /\b(?:[RUMPV]T|MPI|[LD]PI)\b\.? ?(?:no\b|number\b|#)/i,
  /\b(?:our|report) ref(?:erence)?\b\.?\s*(?:no\b)?/i,
]

/** Behind one of its labels, in the text or in other readings of its fields. Further down other reports are named. */
export const numberLabelled = (...texts: readonly string[]): string =>
  texts
    .flatMap(text => [lines(text).slice(0, HEADING_LINES).join('\n'), text])
    .map(text => text.replace(OF_OTHERS, '').replace(OTHER_NAME, ''))
    .flatMap(text => {
      const labels = /\breport (?:no|number)\b/i.test(text) ? LABELS.filter(label => label !== OF_DOCUMENT) : LABELS
      const isCount = (value: string, label: RegExp) => label !== LABELS[0] && /^\d$/.test(value)
      return labels.map(label => {
        const value = labelled(text, label, REPORT_NUMBER)
        return isCount(value, label) ? '' : value
      })
    })
    .find(value => /\d/.test(value) && !toISO(value) && !NO_REPORT.test(value)) ?? ''

const HEADING_LINES = 12

/** "Remarks: W-14 R1, see report no. 141", also on the line below "Remarks" */
const OF_OTHERS =
  /^\s*(?:remarks?|notes?|comments?)\b(?:\W*(?:remarks?|notes?|comments?)?\W*\n(?!.*\breport (?:no|number)\b)(?:\S+ )+\S+$|.*$)/gim

/** Of the laboratory: ISO/IEC 17025. "Rep. No." may head the repairs, and "2024. 03. 19" is a day. */
const NO_REPORT = /^(?:(?:19|20)\d\d|170[12]\d|9712|9001|R\d)$/

/** "Report No. / Số báo cáo   RT-12" */
const OTHER_NAME = /(?<=\bno\b\.?) ?\/ ?\p{L}[\p{L} .°'-]{1,30}(?=\s{2}| ?:)/giu

const cellsOnTop = (text: string, most: number): string[] =>
  lines(text)
    .slice(0, most)
    .flatMap(line => line.split(/\s{2,}/))

/** "VISUAL INSPECTION REPORT" over or beside "No. VI-019   Date 21.08.2024"; but "NR-RT-0052" is a number. */
export const belowTitle = (text: string): string =>
  labelled(
    cellsOnTop(text, 5).join('\n'),
    /^\s*(?:\p{L}{1,8} ?\/ ?)?(?:n[or]\b(?!-)|nro\b|n(?:\.?[°º]|\.(?= ?\d))|№|#(?!\d\b))(?:\.? ?\/ ?no\b)?(?: [A-Z]{2}(?= ?:))?/iu,
    REPORT_NUMBER,
  )

const reference = (text: string): string =>
  labelled(
    [...cellsOnTop(text, 3), ...lines(text).slice(0, 8)].join('\n'),
    /^\s*r[eé]f(?:erence)?\b\.?(?: ?no\b\.?)? ?:/i,
    REPORT_NUMBER,
  )

const ofSheet = (text: string): string => labelled(text, /\bsheet (?:no\b|#)/i, /^(?=\S*[a-z])(?=\S*\d)[\w./-]{5,}/i)

/** "ULTRASONIC TEST REPORT   DPU-25-041" */
const besideTitle = (text: string): string =>
  lines(text)
    .slice(0, 5)
    .map(line => BESIDE_TITLE.exec(line)?.[1] ?? '')
    .find(number => number && !toISO(number)) ?? ''

const BESIDE_TITLE =
  /\breport\b[^\d:]*\s{2,}((?=[A-Z\d/-]*[A-Z])(?=\S*\d{3})[A-Z\d]+(?:[-/][A-Z\d]+)+)(?: (?:sheet|page)\b.*)?$/i

const ofDocument = (text: string): string =>
  labelled(cellsOnTop(text, 5).join('\n'), /^doc(?:ument|\.)?(?: ?no\b\.?)? ?:?/i, REPORT_NUMBER)

/** In Mexico, where it may count the sheets, too. */
const ofFolio = (text: string): string =>
  labelled(cellsOnTop(text, 5).join('\n'), /^folio ?(?:no\b\.?)?(?: ?:| (?=\d{4}))/i, /^\d{3,6}\b/)

/** Pads of forms have their numbers printed in a corner: "HARROW X-RAY LTD.   PX 44817", "HWT No. 4416". */
function inCorner(text: string): string {
  const top = lines(text).slice(0, 3)
  const number = /^\D+\s{2,}((?:[A-Z]{1,3}[ -]?)?\d{4,6})$/.exec(top[0] ?? '')?.[1]
  const codes = top.map(line => /^\D+\s{2,}((?=\S*\d{3})[A-Z]{1,5}(?:[/-][A-Z\d]+)+)$/.exec(line)?.[1])
  const named = cellsOnTop(text, 5).map(cell => /^(?:[A-Z]{2,5}\.?|[\d-]{9,14}) no\.? ?(\d{3,6})$/i.exec(cell)?.[1])
  return [number, ...codes, ...named].find(Boolean) ?? ''
}

/** "Skeena NDT Services   UT-24-0331", "PV N° : RX 22 / 1458", "Certificate   RX 1442/24", "Sichtprüfung VT-0388": it stands for itself. */
const byMethod = (text: string): string =>
  cellsOnTop(text, 6)
    .map(cell => WITH_METHOD.exec(cell)?.[0] ?? '')
    .find(number => /\d{3}/.test(number)) ?? ''

const WITH_METHOD =
  /(?<=^|[\s#])(?:[A-Z\d]{1,8}[-/]){0,3}?(?:[RUMPV]T|VI|RX|US|PA(?:UT)?|AUT|LPT?|MPI?|[LD]PI|PMI|HT)(?:[-/][A-Z]{1,3})?(?:(?:[-/]| (?=\d{2,}))(?=\S*\d{3})[\w/-]+| \d\d \/ \d{3,5})(?=$| )/

/** "PWI-V-2307" alone on its line below the title */
const alone = (text: string): string =>
  lines(text)
    .slice(0, 5)
    .find(line => /^(?=\S*\d{3})[A-Z]{2,5}(?:[/-][A-Z\d]+)+$/.test(line.trim())) ?? ''

const ofTicket = (text: string): string =>
  labelled(text, /\b(?:lab(?:oratory)?|ticket|RS)\b\.? ?(?:no\b|number\b|#)|\bticket(?= \S*\d{3})/i, REPORT_NUMBER)

const ON_TOP = [reference, ofSheet, besideTitle, byMethod, ofDocument, ofFolio, inCorner, alone, ofTicket]

/** Where nothing else on the page is labelled as one. */
export const numberOnTop = (text: string): string =>
  ON_TOP.values()
    .map(numberIn => numberIn(text))
    .find(Boolean) ?? ''
