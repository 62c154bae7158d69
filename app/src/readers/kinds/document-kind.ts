// Tells what a dropped document is, so that it goes to the reader that fits it.
import type { PageLayout, ReaderSheet } from '../document.ts'
import { lines } from '../labelled-values.ts'
import { tables } from '../layout-tables.ts'
import { withoutScanErrors } from '../scan-errors.ts'
import { follows, sheetsKind } from './sheet-kind.ts'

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
  const capitals = withoutScanErrors(String(text ?? '')).toUpperCase()
  const all = lines(capitals)
  const top = all.slice(0, 10).join('\n')
  const paper = { text: capitals, lines: all, top, file: String(file ?? '').toUpperCase(), layout }
  return RULES.find(([, fits]) => fits(paper))?.[0] ?? ''
}

const METHOD =
  /RADIOGRAPH|ULTRASONIC|PHASED\s*ARRAY|\bPAUT\b|PENETRANT|MAGNETIC\s*PARTICLE|VISUAL\s+(?:INSPECTION|EXAMINATION)|\bTOFD\b|HARDNESS|\bPMI\b/
const MILL_TEST = /MILL TEST|MATERIAL TEST REPORT|INSPECTION CERTIFICATE|EN\s*10204/
const WELDING_FORM = /QW-?48[24]/
const WELDER_TEST =
  /WELDER PERFORMANCE QUALIFICATION|WELDING OPERATOR PERFORMANCE|WELDER(?:['’]?S)? QUALIFICATION (?:TEST|RECORD)|\bWPQ\b/
const ISOMETRIC =
  /ISOMETRIC|BILL OF MATERIAL|(?:FABRICATION|ERECTION) MATERIALS|CUT PIPE LENGTH|\bCONT\b\.?\s+(?:ON|FROM)\b|\bCONN\b\.?\s+TO\b/

/** The first that fits decides. NCRs and letters come first: they quote welds, films and specifications of every kind. */
const RULES: [DocumentKind | '', (paper: Paper) => boolean][] = [
  [
    'ncr',
    ({ top, text }) =>
      /NON-?\s?CONFORM(?:ANCE|ITY)\s+REPORT|\bNCR\s*(?:NO|#|NUMBER)|NONCONFORMANCE\s*REPORT/.test(top) &&
      /DISPOSITION|DESCRIPTION|NONCONFORM/.test(text),
  ],
  [
    'letter',
    ({ top }) =>
      /\bTRANSMITTAL\b|REQUEST\s+FOR\s+INFORMATION|TECHNICAL\s+QUERY|\bTQ\s*(?:NO|#)/.test(top) ||
      /\bRFI\s*(?:NO\.?|#|NUMBER)\s*[:-]?\s*\S/.test(top),
  ],
  [
    'letter',
    ({ lines }) => [/^\s*FROM:\s./, /^\s*(?:SENT|DATE):\s./, /^\s*SUBJECT:\s./].every(label => hasLine(lines, label)),
  ],
  [
    'letter',
    ({ text, lines }) =>
      text.length < 8000 &&
      /\b(?:REGARDS|SINCERELY|YOURS TRULY|YOURS FAITHFULLY|RESPECTFULLY)\b/.test(text) &&
      hasLine(lines, /^\s*(?:SUBJECT|RE|REF|REFERENCE)\s*:\s./),
  ],
  // An ultrasonic report speaks of discontinuities.
  [
    'continuity',
    ({ text }) =>
      /(?<!DIS)CONTINUITY/.test(text) && /\b(?:GTAW|SMAW|GMAW|FCAW)\b/.test(text) && !WELDING_FORM.test(text),
  ],
  ['spec', ({ text }) => text.length > 3000 && count(text, /\bSHALL\b/g) >= 8],
  // A welder's test record names the procedure that was followed.
  [
    'wps',
    ({ top, text, lines, file }) =>
      !WELDER_TEST.test(top) &&
      (/QW-?482|WELDING PROCEDURE SPECIFICATION/.test(text) ||
        /^\s*PROCEDURE SPECIFICATION NO/.test(top) ||
        lines.some(line => follows(line, /\bWPS\b/, /\bPQR\b/)) ||
        /\bWPS\b/.test(file)),
  ],
  ['wpq', ({ text, file }) => /QW-?484/.test(text) || WELDER_TEST.test(text) || /\bWPQ\b/.test(file)],
  // A procedure's qualification record is none of these kinds, though it lists heats, tensile tests and a certifier.
  ['', ({ top, text }) => /QW-?483/.test(text) || /PROCEDURE QUALIFICATION RECORD/.test(top)],
  ['weldlog', paper => !hasNdeTitle(paper) && hasWeldLogTable(paper.layout)],
  [
    'nde',
    ({ top, text }) =>
      METHOD.test(top) &&
      !/CERTIFY THAT|CERTIFICATE OF QUALIFICATION/.test(top) &&
      /REPORT|RECORD|CHECKLIST|LOG|EXAMINATION/.test(top) &&
      !/PROCEDURE\s+SPECIFICATION/.test(text) &&
      !WELDING_FORM.test(text) &&
      !MILL_TEST.test(text),
  ],
  [
    'mtr',
    ({ text, lines }) =>
      MILL_TEST.test(text) ||
      /\bMTR\b/.test(text) ||
      (/HEAT/.test(text) && (/YIELD|TENSILE/.test(text) || lines.some(line => follows(line, /\bC\b/, /\bMN\b/)))),
  ],
  // A package of isometrics may carry no weld numbers.
  [
    'iso',
    ({ text }) =>
      ISOMETRIC.test(text) &&
      /\bPIPE\b/.test(text) &&
      /\b(?:ELB|ELBOW|FLANGE|TEE)\b/.test(text) &&
      count(text, /\bSHALL\b/g) < 3,
  ],
  [
    'iso',
    ({ text, file }) =>
      /BILL OF MATERIAL|ISOMETRIC|\bISO\b/.test(`${text} ${file}`) &&
      /\b\d{1,2}(?:"|'')?\s*-\s*[A-Z]{1,5}\s*-\s*\d{2,6}|\b[FS]W ?-?\d/.test(text),
  ],
  [
    'nde',
    ({ text }) =>
      /(?:EXAMINATION|INSPECTION|TEST) REPORT/.test(text) &&
      /RADIOGRAPH|ULTRASON|PENETRANT|MAGNETIC PARTICLE|PHASED|\b[RUMP]T\b/.test(text),
  ],
  [
    'cert',
    ({ text }) =>
      text.length < 2500 &&
      /CERTIF(?:Y|IED|ICATE|ICATION)/.test(text) &&
      /INSPECTOR|LEVEL\s*(?:I{1,3}|[123])\b|TECHNICIAN|\b(?:AWS|API)\b|NACE|AMPP|AMERICAN CONCRETE|SNT-TC-1A/.test(
        text,
      ),
  ],
  ['nde', ({ text }) => /RADIOGRAPH|ULTRASON|PENETRANT|MAGNETIC PARTICLE/.test(text) && /ACC|REJ/.test(text)],
]

/** "RADIOGRAPHIC EXAMINATION REPORT": its table names welders and schedules too, as a weld log's does. */
const hasNdeTitle = ({ top }: Paper) =>
  top.split('\n').some(line => METHOD.test(line) && !/VISUAL/.test(line) && /REPORT/.test(line))

const WELDING_DETAILS = [
  /\bWPS\b|PROCEDURE/,
  /WELDER|STAMP/,
  /WELD(?:ED)?\s*DATE|DATE\s*WELDED/,
  /HEAT/,
  /\bSCH(?:EDULE)?\b/,
  /SPOOL/,
]

const hasWeldLogTable = (layout: PageLayout | null | undefined) =>
  tables(layout).some(({ headers, rows }) => {
    const labels = headers.join(' | ').toUpperCase()
    const details = WELDING_DETAILS.filter(detail => detail.test(labels)).length
    return rows.length >= 2 && details >= 2 && /WELD|JOINT/.test(labels)
  })

const hasLine = (lines: string[], pattern: RegExp) => lines.some(line => pattern.test(line))

const count = (text: string, word: RegExp) => text.match(word)?.length ?? 0
