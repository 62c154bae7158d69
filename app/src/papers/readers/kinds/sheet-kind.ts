// Tells by its column headers what a spreadsheet is: a continuity log, a register, a weld log, NDE results or heats.
import { isName, labelish } from '../cell-kinds.ts'
import type { ReaderSheet } from '../document.ts'
import { labelWords } from '../forms/label-words.ts'
import { withoutOtherScript } from '../forms/lines.ts'
import { areOfAlloys } from '../nde/columns-of-methods.ts'
import { monthOf, periodOf } from '../sheets/dates.ts'
import { inEnglish, parted } from '../sheets/headings.ts'
import { guessColumns } from '../sheets/import-columns.ts'
import { WELD_LOG } from '../sheets/import-fields.ts'
import { withPassNames } from '../sheets/table.ts'
import type { DocumentKind } from './document-kind.ts'
import { METHOD, titleKind } from './titles.ts'

const ROWS_SEARCHED = 15

/** The cells of the row with the most labels; a title above it stands alone in its row. */
function sheetHeads(sheet: ReaderSheet): string[] {
  if (!sheet.aoa?.length) return Object.keys(sheet.rows?.[0] ?? {})
  let heads: string[] = []
  let most = -1
  for (const row of sheet.aoa.slice(0, ROWS_SEARCHED)) {
    const cells = filled(row)
    const labels = cells.filter(
      cell => cell.length <= 32 && ((/^\D/.test(cell) && /[a-z]/i.test(cell) && !isName(cell)) || monthOf(cell)),
    ).length
    if (cells.length >= 2 && labels > most) {
      heads = cells
      most = labels
    }
  }
  return heads
}

/** A form set in cells is known by its title; a register of them has another. */
const FORMS: [DocumentKind, RegExp][] = [
  ['ncr', /^(?:\w+ )?NON-?\s?CONFORM(?:ANCE|ITY) (?:REPORT|NOTICE)(?: FORM)?(?: \(NCR\))?$/],
  [
    'letter',
    /^(?:(?:DOCUMENT |LETTER OF )?TRANSMITTAL(?: NOTE| FORM| SHEET)?|(?:REQUEST FOR INFORMATION|TECHNICAL QUERY)(?: FORM)?(?: \((?:RFI|TQ)\))?)$/,
  ],
]

function formKind(sheets: readonly ReaderSheet[]): DocumentKind | '' | undefined {
  const top = sheets.flatMap(({ aoa }) => (aoa ?? []).slice(0, 5).flatMap(filled)).map(cell => cell.toUpperCase())
  const named = FORMS.find(([, title]) => top.some(cell => title.test(cell)))?.[0]
  return named ?? (sheets.some(isWeldingForm) ? top.map(cell => titleKind([cell])).find(isOfWelding) : undefined)
}

/** Nothing is the kind of a procedure's qualification record. */
const isOfWelding = (kind: DocumentKind | '' | undefined) => kind === 'wpq' || kind === 'wps' || kind === ''

/** A form has its labels one below the other, "Process", "Position", "Thickness"; a register has them in one row. */
const isWeldingForm = ({ aoa }: ReaderSheet): boolean =>
  (aoa ?? []).slice(0, 40).filter(row => {
    // "WPS No.: KP-8" may be all of a row.
    const words = withoutOtherScript(filled(row)[0]?.split(':')[0] ?? '')
      .split(/[\s/()]+/)
      .filter(Boolean)
    return words.length > 0 && words.every(word => labelWords(word) !== null)
  }).length >= 5

/** The first rule that fits all headers of all sheets decides. */
export function sheetsKind(sheets: readonly ReaderSheet[]): DocumentKind | '' {
  const form = formKind(sheets)
  if (form !== undefined) return form
  const cells = sheets
    .flatMap(sheet => [...labelsAbove(sheet), ...sheetHeads(sheet), ...monthsBelowYear(sheet)])
    .map(cell => inEnglish(parted(cell)).toUpperCase())
  const heads = withPassNames(cells).join(' | ').toUpperCase()
  const has = (pattern: RegExp) => pattern.test(heads)

  const titles = sheets.flatMap(titlesOf)
  const title = titleKind(titles)
  const isWeldLog = titles.some(text =>
    /\bWELD(?:ING|ER)? (?:LOG|SUMMARY|MAP LOG|TRACEABILITY|HISTORY|TRACKER)\b/.test(text),
  )
  const isOfWelders = has(/STAMP|STENCIL|WELDER/)
  const logged = guessColumns(WELD_LOG, cells)
  const isOfWelds =
    has(/WELD NO|WELD #|(?:^|\| )WELD(?= \||$)|JOINT(?! (?:TYPE|DESIGN))/) ||
    logged.weldNo !== undefined ||
    (logged.drawing !== undefined && (logged.welders ?? logged.wps) !== undefined)
  // A card names its welder above the table.
  if ((isOfWelders || has(/PROCESS/)) && title === 'continuity') return 'continuity'
  if (isOfWelders && !isOfWelds && (title === 'wpq' || title === 'wpqlog')) return 'wpqlog'
  // "Last weld" is a day.
  if (isOfWelders && title === 'wpqlog' && logged.drawing === undefined && !isWeldLog) return 'wpqlog'
  // "Continuity Due" may be the last column of a list of tests.
  const isOfTests = has(/\bMAX\b|\bTHK|THICKNESS/)
  const namesUse = has(CONTINUITY) && !(isOfTests && has(/\bF[- ]?(?:NO\b|#)/))
  if (isOfWelders && !isOfWelds && ((isContinuityGrid(cells) && !isOfTests) || namesUse)) return 'continuity'
  if (
    isOfWelders &&
    !isOfWelds &&
    !has(/DRAWING/) &&
    (has(QUALIFICATION) || has(/\bF[- ]?(?:NO\b|#)/) || follows(heads, /MAX/, /TH/))
  ) {
    return 'wpqlog'
  }
  // "Joint" tells there how the test piece was prepared, and what a procedure is for.
  const isOfJoints = has(/WELD (?:NO|#|DATE)|DATE WELDED|DRAWING|\bISO\b|HEAT/)
  if (isOfWelders && !isOfJoints && has(/PROCESS/) && has(/POSITION/) && has(/TEST DATE|DATE TESTED|QUALIF/))
    return 'wpqlog'
  const isOfProcedures = has(/PROCESS/) && has(/POSITION|PQR|PREQUAL/) && !isOfWelders && !isOfJoints
  // One row for each day on which a welder used a process.
  if (isOfWelders && !isOfWelds && has(/PROCESS/) && has(/\bDATE/) && !has(/DRAWING|\bISO\b|HEAT|SIZE|RESULT/))
    return 'continuity'
  if (has(/WPS/) && has(/P-NO|PNO|THICK|PQR/) && (!isOfWelds || isOfProcedures) && !has(/DRAWING|STAMP/))
    return 'wpslog'
  if (title === 'nde' && !isWeldLog && sheets.some(isOfOneWeld)) return 'nde'
  if (!isWeldLog && !isOfWelds && !has(/WELD|JOINT/)) return has(/HEAT/) || isMillTest(sheets) ? 'mtr' : ''
  if (title === 'nde' || (areOfAlloys(cells) && !isOfWelders)) return 'nde'
  // A log of examinations may name the welder, but not how or when he welded.
  const isOfExams =
    has(/RESULT|DISPOSITION|OUTCOME|INTERPRETATION/) &&
    has(/\b(?:REPORT|RPT)\b/) &&
    has(/\b(?:[RUMPV]T|ND[ET]|EXAM|TEST)\w* DATE\b/)
  if (!isWeldLog && isOfExams && !has(WELDED)) return 'nde'
  // "Sichtprüfung / Visual testing" is all that some reports have for a title.
  const isOfMethod = titles.some(text => METHOD.test(text) || METHOD.test(inEnglish(text).toUpperCase()))
  if (!isWeldLog && isOfMethod && has(/(?:^|\| )RESULT/) && !has(/WPS|HEAT|(?:^|\| )DATE|WELD DATE/)) return 'nde'
  const isOfResults = has(/(?:RESULT|ACCEPT|REPORT|RPT|NDE|RT|UT)\b/)
  return !isWeldLog && isOfResults && !has(/WPS|WELD DATE|DATE WELDED|WELDER|STAMP|HEAT|\bROOT\b|\bCAP\b/)
    ? 'nde'
    : 'weldlog'
}

/** "Heat No.", "Heat: 4711", but no "Heat exchanger" */
const HEAT_LABEL = /^(?:heat|cast|melt)(?:\W*$|\W*(?:no|nr|number|id|code)\b|\W+\S*\d)/i

/** A certificate set in cells, with its elements one below the other. */
const isMillTest = (sheets: readonly ReaderSheet[]): boolean => {
  const cells = sheets.flatMap(({ aoa }) => (aoa ?? []).slice(0, ROWS_SEARCHED).flatMap(filled))
  return (
    cells.some(cell =>
      /\b(?:mill|material) test (?:certificate|report)\b|\btest certificate\b|\bEN 10204\b/i.test(cell),
    ) && cells.some(cell => HEAT_LABEL.test(cell))
  )
}

/** A form may have its welds beside their label, not below it. */
const isOfOneWeld = ({ aoa }: ReaderSheet): boolean =>
  (aoa ?? []).slice(0, 40).some(row => /^(?:weld|joint|seam)\b.{0,12}$/i.test(inEnglish(filled(row)[0] ?? '')))

/** A header may stand on two rows: "Weld No   Drawing   RT" over "Date   Result". */
function labelsAbove(sheet: ReaderSheet): string[] {
  const rows = (sheet.aoa ?? []).slice(0, ROWS_SEARCHED).map(filled)
  const heads = sheetHeads(sheet).join()
  const above = rows[rows.findIndex(row => row.join() === heads) - 1] ?? []
  return above.length > 1 && above.every(cell => labelish(cell) && !isName(cell)) ? above : []
}

const filled = (row: readonly unknown[] | undefined): string[] =>
  Array.from(row ?? [], cell => String(cell ?? '').trim()).filter(Boolean)

/** What stands alone in its row, above the header. */
const titlesOf = ({ aoa }: ReaderSheet): string[] =>
  (aoa ?? []).slice(0, 5).flatMap(row => {
    const cells = filled(row)
    return cells.length === 1 ? [cells[0]!.toUpperCase()] : []
  })

/** A year may stand in the row with the other labels, and its months in the next. */
const monthsBelowYear = ({ aoa }: ReaderSheet): string[] =>
  (aoa ?? [])
    .slice(0, ROWS_SEARCHED)
    .map(row => filled(row).filter(cell => MONTH.test(cell.toUpperCase())))
    .find(months => months.length >= 3) ?? []

const WELDED =
  /WPS|WELD(?:ING)? DATE|DATE WELDED|(?:^|\| )(?:DATE|WELDED|COMPLETED)(?= \||$)|PROCESS|HEAT|FIT-?UP|MATERIAL|SIZE|\bDIA|\bSCH|\bNPS\b|\bINCH|JOINT TYPE|\bROOT\b|\bCAP\b/

const CONTINUITY = /(?<!DIS)CONTINUITY|LAST USED|DATE USED|LAST WELD/
const QUALIFICATION = /WPQ|QUALIF|TEST DATE|DATE TESTED|POSITION/

/** Months or processes across the columns, or a date for each process. */
const isContinuityGrid = (cells: string[]) =>
  cells.filter(cell => MONTH.test(cell)).length >= 3 ||
  cells.filter(cell => /^(?:GTAW|SMAW|GMAW|FCAW|SAW|111|135|136|141)$/.test(cell)).length >= 2 ||
  cells.some(cell => periodOf(cell)) ||
  cells.some(cell => follows(cell, PROCESS, /LAST|USED|DATE/))

const MONTH =
  /\b(?:JAN(?:UARY)?|FEB(?:RUARY)?|MAR(?:CH)?|APR(?:IL)?|MAY|JUNE?|JULY?|AUG(?:UST)?|SEP(?:T|TEMBER)?|OCT(?:OBER)?|NOV(?:EMBER)?|DEC(?:EMBER)?)(?:\s*$|[-' ]{1,2}\d\d)/

const PROCESS = /\b(?:GTAW|SMAW|GMAW|FCAW|SAW|TIG|STICK|MIG)\b/

/** Whether the second word stands somewhere after the first. */
export function follows(text: string, first: RegExp, second: RegExp): boolean {
  const found = first.exec(text)
  return found !== null && second.test(text.slice(found.index + found[0].length))
}
