// Letters, e-mails, transmittals, queries and NCRs. They speak of welds, films and procedures of every kind.
import { isClosing, SALUTATION } from '../correspondence/closings.ts'
import { hasLine, type Paper } from './paper.ts'

/** A greeting with a closing below it, whatever stands between. */
export function isLetter({ lines }: Paper): boolean {
  const greeting = lines.slice(0, 60).findIndex(line => SALUTATION.test(line))
  return greeting >= 0 && lines.slice(greeting + 1).some(isClosing)
}

/** Its subject may name an NCR. */
export const isEmail = ({ lines }: Paper): boolean =>
  hasLine(lines, /^\s*FROM:.*@|^\s*SENT:\s./) && hasLine(lines, /^\s*SUBJECT:\s./)

export const isMemo = ({ lines }: Paper): boolean =>
  [/(?:^\s*|\s{3})FROM:\s./, /(?:^\s*|\s{3})(?:SENT|DATE):\s./, /(?:^\s*|\s{3})(?:SUBJECT|RE):\s./].every(label =>
    hasLine(lines, label),
  )

/** Without a greeting. */
export const isSignedNote = ({ text, lines }: Paper): boolean =>
  text.length < 8000 &&
  (/\b(?:REGARDS|SINCERELY|YOURS TRULY|YOURS FAITHFULLY|RESPECTFULLY)\b/.test(text) || lines.some(isClosing)) &&
  hasLine(lines, /^\s*(?:SUBJECT|RE|REF|REFERENCE)\s*:\s./)

/** An inspection's report names the request for it, which many yards call RFI, too. */
export const isTransmittalOrQuery = ({ top, title }: Paper): boolean =>
  title !== 'nde' &&
  (/\bTRANSMITTAL\b|\bSUBMITTAL (?:RETURN|REVIEW|COVER|FORM)\b|REQUEST\s+FOR\s+INFORMATION|(?:TECHNICAL|SITE)\s+QUERY|\bRFI FORM\b|\bTQ\s*(?:NO|#)/.test(
    top,
  ) ||
    (/\bRFI\s*(?:NO\.?|#|NUMBER)\s*[:-]?\s*\S|^\s*RFI \d{1,5}\b/m.test(top) && !OF_INSPECTION.test(top)))

/** In a title: a query may be about one. */
const OF_INSPECTION =
  /^(?!\s*(?:SUBJECT|RE|TITLE|QUESTION|QUERY)\b).*\b(?:REQUEST FOR (?:\w+ )?INSPECTION|(?:INSPECTION|TEST) (?:REPORT|RECORD|REQUEST|CERTIFICATE|CHECKLIST))\b/m

const NONCONFORMANCE =
  /NON-?\s?CONFORM(?:ANCE|ITY)\s+(?:(?:AND|&|\/) CORRECTIVE ACTION )?(?:REPORT|NOTICE)|NOTICE OF NON-?\s?CONFORM|NON-?\s?CONFORM(?:ANCE|ITY) NOTIFICATION|\bNCR(?:\/\w{2,4})?\s*(?:NO|#|NUMBER|FORM\b|\d\d-\d)|(?:INFORME|RELATÓRIO|RAPPORTO|RAPPORT) (?:DE|DI) N(?:O|ON|ÃO)[- ]CONFORMI|\bABWEICHUNGSBERICHT|RAPORT NIEZGODNO/
/** Below the addresses of several offices, where other titles are those of papers that are mentioned. */
const NONCONFORMANCE_ALONE =
  /^\s*(?:\w+ )?(?:NON-?\s?CONFORM(?:ANCE|ITY)\s+(?:REPORT|NOTICE)|NOTICE OF NON-?\s?CONFORM(?:ANCE|ITY))(?:\s*\(NCR\))?(?:\s*$|\s{2}|\s*(?:NO\b|NUMBER|#|:))/
const LONG_LETTERHEAD = 30

/** A radiographic report may name the NCR that its reject led to. */
export const isNonconformance = ({ lines, top, text, title }: Paper): boolean =>
  ((title !== 'nde' && NONCONFORMANCE.test(top)) ||
    lines.slice(0, LONG_LETTERHEAD).some(line => NONCONFORMANCE_ALONE.test(line))) &&
  /DISPOSITION|\bDISP\b|DESCRIPTION|CONFORM|ABWEICH|NIEZGOD/.test(text)

/** Sent as a letter, it is one all the same. */
const NOTICE = /^\s*(?:NOTICE OF NON-?\s?CONFORM(?:ANCE|ITY)|NON-?\s?CONFORM(?:ANCE|ITY) NOTICE)\b/

export const isNoticeInLetter = (paper: Paper): boolean =>
  paper.lines.slice(0, LONG_LETTERHEAD).some(line => NOTICE.test(line)) && isLetter(paper)
