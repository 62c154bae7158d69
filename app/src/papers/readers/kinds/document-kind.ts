// Tells what a dropped document is, so that it goes to the reader that fits it.
import { withMailHead } from '../correspondence/mail-head.ts'
import type { PageLayout, ReaderSheet } from '../document.ts'
import { lines } from '../labelled-values.ts'
import { withoutScanErrors, withoutSpacing } from '../scan-errors.ts'
import { isPersonCertificate, namesHeats } from './certificates.ts'
import {
  hasMethodOnTop,
  isExamination,
  isExaminationCertificate,
  isFurnaceLoad,
  isReportInLetter,
  isTitledForm,
  judgesWelds,
  speaksOfReport,
  speaksOfResults,
} from './examinations.ts'
import { isIsometric, isPackageOfIsometrics } from './isometrics.ts'
import {
  isEmail,
  isLetter,
  isMemo,
  isNonconformance,
  isNoticeInLetter,
  isSignedNote,
  isTransmittalOrQuery,
} from './letters.ts'
import type { Paper } from './paper.ts'
import { sheetsKind } from './sheet-kind.ts'
import { isLongSpecification, isProcedure, isSpecification } from './specifications.ts'
import { titleKind } from './titles.ts'
import {
  hasWeldLogTable,
  isContinuityLog,
  isNumberedProcedure,
  isProcedureRecord,
  isTableOf,
  isWeldersCoupon,
  isWelderTest,
  isWeldLogOfInspections,
  isWeldLogWithProcedures,
  isWps,
} from './welding-forms.ts'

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

/** Empty when nothing fits. A spreadsheet is judged by its headers alone. */
export function classify(
  text: unknown,
  file: unknown = '',
  sheets?: readonly ReaderSheet[] | null,
  layout?: PageLayout | null,
): DocumentKind | '' {
  if (sheets?.length) return sheetsKind(sheets)
  // "W.P.S. NUMBER"
  const capitals = withoutScanErrors(withoutSpacing(withMailHead(String(text ?? ''))))
    .toUpperCase()
    .replace(/(?<=(?<![A-Z])[A-Z])\.(?=[A-Z](?![A-Z]))/g, '')
  const all = lines(capitals)
  const top = all.slice(0, 10)
  const paper = {
    text: capitals,
    lines: all,
    top: top.join('\n'),
    title: titleKind(top),
    file: String(file ?? '').toUpperCase(),
    layout,
  }
  return RULES.find(([, fits]) => fits(paper))?.[0] ?? ''
}

const isDrawing = (paper: Paper): boolean => isPackageOfIsometrics(paper) || isIsometric(paper)

/**
 * The first that fits decides, so whatever speaks of other papers stands before them: letters, then what is told in
 * clauses, then what has a title, then what is known by its words alone. The signs of a kind stand in a file of its own.
 */
const RULES: readonly [DocumentKind | '', (paper: Paper) => boolean][] = [
  // Sent as a letter, it is one all the same.
  ['ncr', isNoticeInLetter],
  ['nde', isReportInLetter],
  ['letter', isLetter],
  ['letter', isEmail],
  ['spec', isSpecification],
  ['', isProcedure],
  ['ncr', isNonconformance],
  ['letter', isTransmittalOrQuery],
  ['letter', isMemo],
  ['letter', isSignedNote],

  ['wpqlog', ({ title }) => title === 'wpqlog'],
  ['wpslog', ({ title }) => title === 'wpslog'],
  ['weldlog', isWeldLogWithProcedures],
  ['wps', isNumberedProcedure],
  ['weldlog', isWeldLogOfInspections],
  ['nde', isExamination],
  ['nde', isFurnaceLoad],
  ['nde', isExaminationCertificate],
  ['continuity', isContinuityLog],
  ['spec', isLongSpecification],
  ['wps', ({ title }) => title === 'wps'],
  ['wpq', ({ title }) => title === 'wpq'],
  ['wpq', isWeldersCoupon],
  ['', isProcedureRecord],

  ['wps', isWps],
  ['wpq', isWelderTest],
  ['nde', isTitledForm],
  ['weldlog', paper => hasWeldLogTable(paper)],
  ['nde', hasMethodOnTop],
  ['mtr', namesHeats],
  ['nde', paper => isDrawing(paper) && judgesWelds(paper)],
  ['iso', isDrawing],
  ['nde', speaksOfReport],
  ['cert', isPersonCertificate],
  ['nde', speaksOfResults],
  ['wpqlog', isTableOf('wpqlog')],
  ['weldlog', isTableOf('weldlog')],
  ['nde', isTableOf('nde')],
  ['nde', judgesWelds],
]
