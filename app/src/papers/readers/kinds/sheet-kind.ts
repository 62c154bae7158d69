// Tells by its column headers what a spreadsheet is: a continuity log, a register, a weld log, NDE results or heats.
import type { ReaderSheet } from '../document.ts'
import { wordsInEnglish } from '../nde/other-languages.ts'
import { areOfAlloys } from '../nde/tables/examinations.ts'
import { periodOf } from '../sheets/dates.ts'
import type { DocumentKind } from './document-kind.ts'
import { formKind, isMillForm, isOfOneWeld } from './forms-in-cells.ts'
import { follows } from './paper.ts'
import { filled, type Heads, headsOf, MONTH } from './sheet-heads.ts'
import { mayBeWeldLog, namesExamination } from './titles.ts'
import { countOfDetails } from './welding-details.ts'

export function sheetsKind(sheets: readonly ReaderSheet[]): DocumentKind | '' {
  const form = formKind(sheets)
  if (form !== undefined) return form
  const heads = headsOf(sheets)
  return RULES.find(([, fits]) => fits(heads))?.[0] ?? 'weldlog'
}

/** The first that fits decides: lists of welders and of procedures, which may speak of welds, come before those of welds. */
const RULES: readonly [DocumentKind | '', (heads: Heads) => boolean][] = [
  // A card names its welder above the table.
  ['continuity', ({ title, namesWelders, has }) => title === 'continuity' && (namesWelders || has(/PROCESS/))],
  ['wpqlog', isTitledWelderList],
  ['continuity', tellsLastUse],
  ['wpqlog', tellsQualifications],
  ['wpqlog', tellsTestPieces],
  ['continuity', tellsDaysOfWork],
  ['wpslog', isOfProcedures],
  [
    'weldlog',
    ({ titles, namesWelds, labels }) =>
      namesWelds && titles.some(mayBeWeldLog) && countOfDetails(labels.join(' | ')) >= 3,
  ],

  ['nde', ({ title, isWeldLog, sheets }) => title === 'nde' && !isWeldLog && sheets.some(isOfOneWeld)],
  // The store's list of electrodes and wire is no certificate of them.
  ['', heads => isOfNoWelds(heads) && heads.has(/\bAWS CLASS|\bELECTRODE|\bFILLER/, /\bQTY|\bQUANTITY|\bRECEIVED/)],
  ['mtr', heads => isOfNoWelds(heads) && (heads.has(/HEAT/) || isMillForm(heads.sheets))],
  // "Item   Location   Cr %   Ni %"
  ['nde', ({ title, labels }) => title === 'nde' && areOfAlloys(labels)],
  ['', isOfNoWelds],
  ['nde', ({ title }) => title === 'nde'],
  ['nde', ({ labels, namesWelders }) => areOfAlloys(labels) && !namesWelders],
  ['weldlog', ({ isWeldLog }) => isWeldLog],
  // It may tell of the fit-up of its welds, too.
  ['nde', heads => isNumberedReport(heads) && isOfOneMethod(heads)],
  ['weldlog', isOfFitUps],
  ['nde', isLogOfExams],
  ['nde', isOfOneMethod],
  ['nde', tellsOnlyResults],
]

/** "Last weld" in such a list is a day. */
function isTitledWelderList({ title, namesWelders, namesWelds, namesDrawings, isWeldLog }: Heads): boolean {
  if (!namesWelders) return false
  return title === 'wpqlog' ? !namesWelds || !(namesDrawings || isWeldLog) : title === 'wpq' && !namesWelds
}

function tellsLastUse({ namesWelders, namesWelds, labels, has }: Heads): boolean {
  const isOfTests = has(/\bMAX\b|\bTHK|THICKNESS/)
  // "Continuity Due" may be the last column of a list of tests.
  const namesUse = has(/(?<!DIS)CONTINUITY|LAST USED|DATE USED|LAST WELD/) && !(isOfTests && has(F_NUMBER))
  return namesWelders && !namesWelds && (namesUse || (isContinuityGrid(labels) && !isOfTests))
}

/** Months or processes across the columns, or a date for each process. */
const isContinuityGrid = (labels: string[]): boolean =>
  labels.filter(label => MONTH.test(label)).length >= 3 ||
  labels.filter(label => /^(?:GTAW|SMAW|GMAW|FCAW|SAW|111|135|136|141)$/.test(label)).length >= 2 ||
  labels.some(label => periodOf(label)) ||
  labels.some(label => follows(label, /\b(?:GTAW|SMAW|GMAW|FCAW|SAW|TIG|STICK|MIG)\b/, /LAST|USED|DATE/))

const F_NUMBER = /\bF[- ]?(?:NO\b|#)/

function tellsQualifications({ namesWelders, namesWelds, has }: Heads): boolean {
  const isOfTests = has(/WPQ|QUALIF|TEST DATE|DATE TESTED|POSITION|MAX.*TH/s) || has(F_NUMBER)
  return namesWelders && !namesWelds && isOfTests && !has(/DRAWING/)
}

function tellsTestPieces({ namesWelders, has }: Heads): boolean {
  return namesWelders && !has(OF_JOINTS) && has(/PROCESS/, /POSITION/, /TEST DATE|DATE TESTED|QUALIF/)
}

/** "Joint" alone may tell how a test piece was prepared, or what a procedure is for. */
const OF_JOINTS = /WELD (?:NO|#|DATE)|DATE WELDED|DRAWING|\bISO\b|HEAT/

/** One row for each day on which a welder used a process. */
function tellsDaysOfWork({ namesWelders, namesWelds, has }: Heads): boolean {
  return namesWelders && !namesWelds && has(/PROCESS/, /\bDATE/) && !has(/DRAWING|\bISO\b|HEAT|SIZE|RESULT/)
}

function isOfProcedures({ namesWelders, namesWelds, has }: Heads): boolean {
  const isOfWelds = namesWelds && (namesWelders || has(OF_JOINTS) || !has(/PROCESS/, /POSITION|PQR|PREQUAL/))
  return !isOfWelds && has(/WPS/, /P-NO|PNO|THICK|PQR/) && !has(/DRAWING|STAMP/)
}

/** Flanges have joints, too, spools a day on which they were welded, and who takes electrodes from the store is a welder. */
function isOfNoWelds({ isWeldLog, namesWelds, has }: Heads): boolean {
  const isOfFlanges = has(/\bBOLT|\bGASKET|\bTORQUE/) && !has(/WELD/)
  return !isWeldLog && (isOfFlanges || (!namesWelds && !has(/WELD(?!ED\b|ERS?\b)|JOINT/)))
}

/** Nothing is examined before it is welded: "OK" is no radiograph there. Often the tab alone says what it is. */
function isOfFitUps({ sheets, has }: Heads): boolean {
  return has(/\bGAP\b|\bHI-? ?LO\b|\bMIS-?ALIGN/) || sheets.every(({ name }) => /fit[ -]?up/i.test(name ?? ''))
}

/** It may name the welder, but not how or when he welded. */
function isLogOfExams({ has }: Heads): boolean {
  const hasExams = has(
    /RESULT|DISPOSITION|OUTCOME|INTERPRETATION/,
    /\b(?:REPORT|RPT)\b/,
    /\b(?:[RUMPV]T|ND[ET]|EXAM|TEST)\w* DATE\b/,
  )
  return hasExams && !has(WELDED)
}

const WELDED =
  /WPS|WELD(?:ING)? DATE|DATE WELDED|(?:^|\| )(?:DATE|WELDED|COMPLETED)(?= \||$)|PROCESS|HEAT|FIT-?UP|MATERIAL|SIZE|\bDIA|\bSCH|\bNPS\b|\bINCH|JOINT TYPE|\bROOT\b|\bCAP\b/

/** "Sichtprüfung / Visual testing" is all that some reports have for a title. */
function isOfOneMethod(heads: Heads): boolean {
  const { titles, labels, sheets } = heads
  const isAnswer = (cell: unknown) => /^(?:ok|acc\w*|rej\w*|pass|fail)$/i.test(String(cell ?? ''))
  const answers = sheets.flatMap(({ aoa = [] }) => aoa.flatMap(row => row.filter(isAnswer)))
  const hasResults = labels.some(label => RESULT.test(wordsInEnglish(label))) || answers.length > 1
  const most = isNumberedReport(heads) ? 5 : 2
  return titles.some(namesExamination) && hasResults && countOfDetails(labels.join(' | ')) <= most
}

/** A report has a number of its own, a log has none: "Report No.", or "Report" beside "VT-4410". */
const isNumberedReport = ({ titles, sheets }: Heads): boolean =>
  !titles.some(mayBeWeldLog) &&
  sheets.some(({ aoa = [] }) =>
    aoa.slice(0, 8).some(row => {
      const cells = filled(row).map(wordsInEnglish)
      return cells.some(
        (cell, at) =>
          /\breport ?(?:no\b|#|n[°º])/i.test(cell) || (/^report:?$/i.test(cell) && /\d{2}/.test(cells[at + 1] ?? '')),
      )
    }),
  )

const RESULT = /\b(?:result|acc|rej|pass|fail|p ?\/ ?f\b|status|disposition|verdict|conclusion|visual|final|reader)/i

function tellsOnlyResults({ has }: Heads): boolean {
  return (
    has(/(?:RESULT|ACCEPT|REPORT|RPT|NDE|RT|UT)\b/) &&
    !has(/WPS|WELD DATE|DATE WELDED|WELDER|STAMP|HEAT|\bROOT\b|\bCAP\b/)
  )
}
