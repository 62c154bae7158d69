// Tells what a dropped document is, so that it goes to the reader that fits it.
import { isClosing, SALUTATION } from '../correspondence/closings.ts'
import { withMailHead } from '../correspondence/mail-head.ts'
import type { PageLayout, ReaderSheet } from '../document.ts'
import { lines } from '../labelled-values.ts'
import { tables } from '../layout-tables.ts'
import { withoutScanErrors } from '../scan-errors.ts'
import { inEnglish } from '../sheets/headings.ts'
import { follows, sheetsKind } from './sheet-kind.ts'
import { METHOD, titleKind, WELDER_TEST } from './titles.ts'

export type DocumentKind =
  | 'continuity'
  /** A register of welder qualifications. */
  | 'wpqlog'
  /** A register of welding procedures. */
  | 'wpslog'
  | 'nde'
  | 'weldlog'
  | 'mtr'
  | 'ncr'
  /** Also a transmittal, an RFI or a printed e-mail. */
  | 'letter'
  /** A client's specification. */
  | 'spec'
  | 'wps'
  | 'wpq'
  | 'iso'
  /** A person's certificate or card. */
  | 'cert'

/** All texts in capitals. */
interface Paper {
  text: string
  lines: string[]
  /** The first ten lines: the title stands there. */
  top: string
  /** What the title there says; nothing without one that is known. */
  title: DocumentKind | '' | undefined
  file: string
  layout: PageLayout | null | undefined
}

/** Empty when nothing fits. A spreadsheet is judged by its headers alone. */
export function classify(
  text: unknown,
  file: unknown = '',
  sheets?: readonly ReaderSheet[] | null,
  layout?: PageLayout | null,
): DocumentKind | '' {
  if (sheets?.length) return sheetsKind(sheets)
  // "W.P.S. NUMBER"
  const capitals = withoutScanErrors(withMailHead(String(text ?? '')))
    .toUpperCase()
    .replace(/(?<=(?<![A-Z])[A-Z])\.(?=[A-Z](?![A-Z]))/g, '')
  const all = lines(capitals)
  const top = all.slice(0, 10)
  const paper = {
    text: capitals,
    lines: all,
    top: top.join('\n'),
    title: titleKind(top) ?? titleAbroad(top),
    file: String(file ?? '').toUpperCase(),
    layout,
  }
  return RULES.find(([, fits]) => fits(paper))?.[0] ?? ''
}

/** "PROTOKÓŁ BADAŃ WIZUALNYCH" is a visual report. */
const titleAbroad = (top: string[]): 'nde' | undefined =>
  titleKind(top.map(line => inEnglish(line).toUpperCase())) === 'nde' ? 'nde' : undefined

const MILL_TEST =
  /MILL TEST|MATERIAL TEST REPORT|MATERIAL CERTIFICATION|INSPECTION CERTIFICATE|QUALITY CERTIFICATE|EN\s*10204/
const HEAT =
  /\bHEAT\b|\bMELT\b|\b(?:CAST|FURNACE) (?:NO|NUMBER|#)|^CAST {2}|SCHMELZE|\bCHARGE\b|COLATA|COLADA|CORRIDA|COUL[EÉ]E|\bWYTOP|\bTAVB|DÖKÜM NO|ПЛАВК|炉号|溶番|鋼番/m
/** "ISO 9606-1 141 T BW" says all that a welder's test qualifies for. */
const DESIGNATION = /\b9606-\d\s+(?:11[14]|12\d|13[1-8]|14[1-5]|15)\b/
const OF_PERSON = /CERTIFY THAT|CERTIFICATE OF QUALIFICATION/
const WELDING_FORM = /QW-?48[24]/
const ISOMETRIC =
  /ISOMETRIC|BILL OF MATERIAL|(?:FABRICATION|ERECTION) MATERIALS|CUT PIPE LENGTH|\bCONT\b\.?\s+(?:ON|FROM)\b|\bCONN\b\.?\s+TO\b/
/** Not the standards: ISO 9606 and ISO 15614 stand on welders' and procedures' tests. */
const ISO_DRAWING = /\bISO\b(?! \d{4,5}\b|\/TR\b)/

const NONCONFORMANCE =
  /NON-?\s?CONFORM(?:ANCE|ITY)\s+(?:(?:AND|&|\/) CORRECTIVE ACTION )?(?:REPORT|NOTICE)|NOTICE OF NON-?\s?CONFORM|NON-?\s?CONFORM(?:ANCE|ITY) NOTIFICATION|\bNCR(?:\/\w{2,4})?\s*(?:NO|#|NUMBER|FORM\b|\d\d-\d)|(?:INFORME|RELATÓRIO|RAPPORTO|RAPPORT) (?:DE|DI) N(?:O|ON|ÃO)[- ]CONFORMI|\bABWEICHUNGSBERICHT|RAPORT NIEZGODNO/
/** Below the addresses of several offices, where other titles are those of papers that are mentioned. */
const NONCONFORMANCE_ALONE =
  /^\s*(?:\w+ )?(?:NON-?\s?CONFORM(?:ANCE|ITY)\s+(?:REPORT|NOTICE)|NOTICE OF NON-?\s?CONFORM(?:ANCE|ITY))(?:\s*\(NCR\))?(?:\s*$|\s{2}|\s*(?:NO\b|NUMBER|#|:))/
const LONG_LETTERHEAD = 30
/** Sent as a letter, it is one all the same. */
const NOTICE = /^\s*(?:NOTICE OF NON-?\s?CONFORM(?:ANCE|ITY)|NON-?\s?CONFORM(?:ANCE|ITY) NOTICE)\b/

/** Letters come first: they speak of welds, films and procedures of every kind. */
const RULES: [DocumentKind | '', (paper: Paper) => boolean][] = [
  ['ncr', ({ lines }) => lines.slice(0, LONG_LETTERHEAD).some(line => NOTICE.test(line)) && isLetter(lines)],
  ['letter', ({ lines }) => isLetter(lines)],
  // Its subject may name an NCR.
  ['letter', ({ lines }) => hasLine(lines, /^\s*FROM:.*@|^\s*SENT:\s./) && hasLine(lines, /^\s*SUBJECT:\s./)],
  ['spec', paper => isInThreeParts(paper) || isInClauses(paper) || (isSpecification(paper) && isProcedure(paper))],
  ['', paper => isProcedure(paper)],
  ['ncr', paper => isNonconformance(paper)],
  [
    'letter',
    ({ top, title }) =>
      // A report names the request for its inspection.
      title !== 'nde' &&
      (/\bTRANSMITTAL\b|\bSUBMITTAL (?:RETURN|REVIEW|COVER|FORM)\b|REQUEST\s+FOR\s+INFORMATION|(?:TECHNICAL|SITE)\s+QUERY|\bRFI FORM\b|\bTQ\s*(?:NO|#)/.test(
        top,
      ) ||
        /\bRFI\s*(?:NO\.?|#|NUMBER)\s*[:-]?\s*\S|^\s*RFI \d{1,5}\b/m.test(top)),
  ],
  ['letter', paper => isMemo(paper)],
  [
    'letter',
    ({ text, lines }) =>
      text.length < 8000 &&
      (/\b(?:REGARDS|SINCERELY|YOURS TRULY|YOURS FAITHFULLY|RESPECTFULLY)\b/.test(text) || lines.some(isClosing)) &&
      hasLine(lines, /^\s*(?:SUBJECT|RE|REF|REFERENCE)\s*:\s./),
  ],
  ['wpqlog', ({ title }) => title === 'wpqlog'],
  ['wpslog', ({ title }) => title === 'wpslog'],
  ['wps', ({ title, top }) => title === 'wps' && PROCEDURE_NUMBER.test(top)],
  ['nde', ({ title, text }) => title === 'nde' && !isMillTest(text)],
  // A furnace load of welds; that of a forging comes with its mill test.
  [
    'nde',
    ({ top, text }) =>
      /(?:HEAT TREATMENT|STRESS[\s-]*RELIE\w*).{0,40}CERTIFICATE|CERTIFICATE OF .{0,20}(?:HEAT TREATMENT|STRESS[\s-]*RELIE)/.test(
        top,
      ) &&
      /\b(?:WELD|JOINT)S? ?(?:NO|#|ID)/.test(text) &&
      !isMillTest(text),
  ],
  // What British offices call the report of an examination.
  [
    'nde',
    ({ top, text }) =>
      /(?:PENETRANT|PARTICLE|ULTRASONIC|RADIOGRAPHIC|VISUAL|HARDNESS) (?:TEST(?:ING)?|INSPECTION|EXAMINATION) CERTIFICATE|(?:MATERIAL IDENTIFICATION|\b(?:PMI|MPI|[LD]PI|ND[ET]))(?: TEST)? CERTIFICATE/.test(
        top,
      ) &&
      /\b(?:WELD|JOINT|SEAM)S? ?(?:NO|#|ID|REF)/.test(text) &&
      !OF_PERSON.test(text),
  ],
  // An ultrasonic report speaks of discontinuities.
  [
    'continuity',
    ({ title, text }) =>
      // "Valid only with a continuity record", says a welder's card.
      (title === 'continuity' ||
        (title !== 'wpq' && /(?<!DIS)CONTINUITY/.test(text) && /\b(?:GTAW|SMAW|GMAW|FCAW)\b/.test(text))) &&
      !WELDING_FORM.test(text),
  ],
  ['spec', paper => isSpecification(paper)],
  ['wps', ({ title }) => title === 'wps'],
  ['wpq', ({ title }) => title === 'wpq'],
  // Pipelines have one form for the tests of procedures and of welders.
  [
    'wpq',
    ({ top, text }) =>
      /^\s*COUPON TEST REPORT/m.test(top) &&
      (/\bWELDER['’]?S? QUALIFICATION/.test(top) || /(?:\[X\]|\(X\)|☒) ?QUALIFYING TEST/.test(text)),
  ],
  // A procedure's qualification record is none of these kinds, though it lists heats, tensile tests and a certifier.
  ['', ({ title, text }) => title === '' || /QW-?483/.test(text)],
  [
    'wps',
    ({ top, text, lines, file }) =>
      /QW-?482|WELD(?:ING)? PROCEDURE SPECIFICATION/.test(text) ||
      lines.some(line => follows(line, /\bWPS\b/, /\bPQR\b/)) ||
      ((PROCEDURE_NUMBER.test(text) || /^\s*WPS[ #-]{1,2}\S*\d/m.test(top)) && /\bPQR\b|QW-?40\d/.test(text)) ||
      (/WELDING PROCEDURE\s*$|^\s*WPS\b|\s{3}WPS [A-Z\d/-]*\d/m.test(top) && /\bW?PQRS?\b/.test(text)) ||
      (/WELDING PROCEDURE/.test(top) && /DIRECTION OF WELDING|NUMBER OF (?:WELDERS|BEADS)|LINE-?UP CLAMP/.test(text)) ||
      /\bWPS\b/.test(file),
  ],
  [
    'wpq',
    ({ text, file }) =>
      /QW-?484/.test(text) || DESIGNATION.test(text) || WELDER_TEST.test(text) || /\bWPQ\b/.test(file),
  ],
  ['weldlog', ({ layout }) => hasWeldLogTable(layout)],
  [
    'nde',
    ({ top, text }) =>
      METHOD.test(top) &&
      !OF_PERSON.test(top) &&
      /REPORT|RECORD|CHECKLIST|\bLOG\b|EXAMINATION/.test(top) &&
      !/PROCEDURE\s+SPECIFICATION/.test(text) &&
      !WELDING_FORM.test(text) &&
      !isMillTest(text),
  ],
  [
    'mtr',
    ({ text, lines }) =>
      isMillTest(text) ||
      (/\bMTR\b/.test(text) && HEAT.test(text)) ||
      ((/HEAT/.test(text) || HEAT.test(text)) &&
        (/YIELD|TENSILE/.test(text) || lines.some(line => follows(line, /\bC\b/, /\bMN\b/)))),
  ],
  // A package of isometrics may carry no weld numbers.
  ['iso', ({ text }) => isOfFittings(text) && count(text, /\bSHALL\b/g) < 3],
  [
    'iso',
    ({ text, file }) =>
      (/BILL OF MATERIAL|ISOMETRIC/.test(`${text} ${file}`) || ISO_DRAWING.test(`${text} ${file}`)) &&
      /\b\d{1,2}(?:"|'')?\s*-\s*[A-Z]{1,5}\s*-\s*\d{2,6}|\b[FS]W ?-?\d/.test(text),
  ],
  [
    'nde',
    ({ top, text }) =>
      !OF_PERSON.test(top) &&
      /(?:EXAMINATION|INSPECTION|TEST) REPORT/.test(text) &&
      /RADIOGRAPH|ULTRASON|PENETRANT|MAGNETIC PARTICLE|PHASED|\b[RUMP]T\b/.test(text),
  ],
  [
    'cert',
    ({ text }) =>
      text.length < 2500 &&
      !MILL_TEST.test(text) &&
      /CERTIF(?:Y|IED|ICATE|ICATION)/.test(text) &&
      /INSPECTOR|LEVEL\s*(?:I{1,3}|[123])\b|TECHNICIAN|ISO 9712|\b(?:AWS|API)\b|NACE|AMPP|AMERICAN CONCRETE|SNT-TC-1A/.test(
        text,
      ),
  ],
  ['nde', ({ text }) => /RADIOGRAPH|ULTRASON|PENETRANT|MAGNETIC PARTICLE/.test(text) && /ACC|REJ/.test(text)],
]

/** "WPS SG-P8-01" */
const WPS_TITLE = /(?:^|\s{3})WPS [A-Z\d/-]*\d/m

const PROCEDURE_NUMBER = /\b(?:WPS|PROCEDURE SPECIFICATION)[\s.]{0,4}(?:\(WPS\)\s*)?(?:ID\w*\s*)?(?:NO\b|NUMBER|#|:)/

/** A greeting with a closing below it, whatever stands between. */
function isLetter(lines: string[]): boolean {
  const greeting = lines.slice(0, 60).findIndex(line => SALUTATION.test(line))
  return greeting >= 0 && lines.slice(greeting + 1).some(isClosing)
}

/** A radiographic report may name the NCR that its reject led to. */
const isNonconformance = ({ lines, top, text, title }: Paper) =>
  ((title !== 'nde' && NONCONFORMANCE.test(top)) ||
    lines.slice(0, LONG_LETTERHEAD).some(line => NONCONFORMANCE_ALONE.test(line))) &&
  /DISPOSITION|\bDISP\b|DESCRIPTION|CONFORM|ABWEICH|NIEZGOD/.test(text)

const isOfFittings = (text: string) =>
  ISOMETRIC.test(text) && /\bPIPE\b/.test(text) && /\b(?:ELB|ELBOW|FLANGE|TEE)\b/.test(text)

const isMemo = ({ lines }: Paper) =>
  [/(?:^\s*|\s{3})FROM:\s./, /(?:^\s*|\s{3})(?:SENT|DATE):\s./, /(?:^\s*|\s{3})(?:SUBJECT|RE):\s./].every(label =>
    hasLine(lines, label),
  )

const isSpecification = ({ text }: Paper) => text.length > 3000 && count(text, ASKS) >= 8

const ASKS = /\b(?:SHALL|MUST|(?:IS|ARE) TO (?:BE|HOLD|HAVE))\b/g
/** "1.0 GENERAL", "PW-4 Welders shall be qualified", but no row of a table: "FW-4   Accept", "1 GTAW   2.4 mm" */
const NUMBERED_CLAUSE =
  /^\s*(?:[•▪]|\(\d{1,2}\)|[A-Z]{1,4}-\d{1,3}\b|\d{1,2}(?:\.\d{1,3}){0,3}\.?|[A-Z]\.(?:\d{1,2})?)\s+[A-Z]\S*(?: \S+){3}|^\s*\d{1,2}(?:\.\d{1,3}){0,3}\.?\s+[A-Z]\S*(?: \S+)*$/

/** "2.2 Hold and witness points are announced by e-mail" */
const CLAUSE_IN_WORDS = /^\s*\d{1,2}\.\d{1,2}\s+\p{L}+(?: \S+){6}/u

/** American cities write theirs in three parts, and without a "shall". */
const isInThreeParts = ({ lines }: Paper) =>
  hasLine(lines, /^\s*PART 1\b\W*GENERAL\b/) && hasLine(lines, /^\s*PART 3\b\W*EXECUTION\b/)

/** Reports, certificates and drawings name their standard on top, too, and ask for something in their notes. */
function saysOtherwise(paper: Paper): boolean {
  const { lines, top, text } = paper
  const isDrawing = isOfFittings(text) && !hasLine(lines, CLAUSE_IN_WORDS)
  const first = lines.findIndex(line => NUMBERED_CLAUSE.test(line))
  const aboveClauses = lines.slice(0, first < 0 ? 10 : Math.min(first, 10))
  const isOfHeat = [MILL_TEST, HEAT].every(words => words.test(aboveClauses.join('\n')))
  return (
    Boolean(titleKind(aboveClauses)) ||
    isOfHeat ||
    isDrawing ||
    WPS_TITLE.test(top) ||
    isNonconformance(paper) ||
    isMemo(paper)
  )
}

/** Short specifications are known by their clauses, the more easily where the title says so. */
function isInClauses(paper: Paper): boolean {
  if (saysOtherwise(paper)) return false
  const { lines, top, text } = paper
  const asked = count(text, ASKS)
  const numbered = lines.filter(line => NUMBERED_CLAUSE.test(line)).length
  const inWords = lines.filter(line => CLAUSE_IN_WORDS.test(line)).length
  return /\b(?:SPEC(?:IFICATION)?|STANDARD|PRACTICE|GUIDELINE|REQUIREMENTS?)\b/.test(top)
    ? asked >= 10 || (asked >= 4 && (numbered >= 8 || inWords >= 3)) || inWords >= 8
    : asked >= 6 && inWords >= 6
}

const CLAUSE =
  /^\s*\d{1,2}(?:\.\d{1,2})?[.)]?\s+(?:PURPOSE|SCOPE|APPLICABILITY|RESPONSIBILIT(?:Y|IES)|DEFINITIONS?)\W*(?:$|\b(?:THIS|TO|THE)\b)/
const HEADING =
  /^\s*(?:PURPOSE|SCOPE|GENERAL|INTRODUCTION|RESPONSIBILIT(?:Y|IES)|DEFINITIONS?|PROCEDURE|REFERENCES)\W*$/

/** How NCRs, queries or examinations are to be handled is told in clauses. A WPS may have them too. */
const isProcedure = ({ lines, top, title }: Paper) =>
  !(title === 'wps' && PROCEDURE_NUMBER.test(top)) &&
  !WPS_TITLE.test(top) &&
  (hasLine(lines, CLAUSE) || lines.filter(line => HEADING.test(line)).length >= 3)

/** A leaflet on certificates names no heat, and gives no figures. */
const isMillTest = (text: string) =>
  /MILL TEST (?:REPORT|CERTIFICATE)(?!S? \p{L}+ )/u.test(text) ||
  ((MILL_TEST.test(text) || STEEL_TESTS.every(test => test.test(text))) &&
    HEAT.test(text) &&
    count(text, FIGURE) >= 4) ||
  (FILLER_LOT.every(word => word.test(text)) && count(text, FIGURE) >= 4)

/** What a mill that writes no more than "Test report" on top tells of its steel. */
const STEEL_TESTS = [/\b(?:LADLE|HEAT|CHECK|PRODUCT|CHEMICAL) ANALYSIS\b/, /\bYIELD\b/, /\bTENSILE\b/]

/** The certificate of a lot of electrodes also tells of the radiograph of their test weld. */
const FILLER_LOT = [
  /\bAWS ?A ?5\.\d|\bSFA[- ]?5\.|\bE(?:R|C)?\d{2,4}\w*-\w+/,
  /\b(?:LOT|BATCH|HEAT) ?(?:NO\b|NUMBER|NR\b|#|:)/,
  /\bMN\b|\bMANGANESE\b/,
  /\bSI\b|\bSILICON\b/,
]

const FIGURE = /(?<![\d.,])(?:0?[.,]\d{2,4}|(?!(?:19|20)\d\d\b|10204)\d{3,6})(?![\d.,])/g

const WELDING_DETAILS = [
  /\bWPS\b|PROCEDURE/,
  /WELDER|STAMP/,
  /WELD(?:ED|ING)?\s*DATE|DATE\s*WELDED/,
  /HEAT/,
  /\bSCH(?:EDULE)?\b/,
  /SPOOL/,
]

const hasWeldLogTable = (layout: PageLayout | null | undefined) =>
  tables(layout).some(({ headers, rows }) => {
    const labels = headers.join(' | ').toUpperCase()
    const details = WELDING_DETAILS.filter(detail => detail.test(labels)).length
    return rows.length >= 2 && details >= 2 && /\bWELDS?\b|JOINT|\bJ(?:OIN)?T\b|\bSEAM\b/.test(labels)
  })

const hasLine = (lines: string[], pattern: RegExp) => lines.some(line => pattern.test(line))

const count = (text: string, word: RegExp) => text.match(word)?.length ?? 0
