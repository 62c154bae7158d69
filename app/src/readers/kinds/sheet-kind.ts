// Tells by its column headers what a spreadsheet is: a continuity log, a register, a weld log, NDE results or heats.
import { isName } from '../cell-kinds.ts'
import type { ReaderSheet } from '../document.ts'
import type { DocumentKind } from './document-kind.ts'

const ROWS_SEARCHED = 15

/** The cells of the row with the most labels; a title above it stands alone in its row. */
export function sheetHeads(sheet: ReaderSheet): string[] {
  if (!sheet.aoa?.length) return Object.keys(sheet.rows?.[0] ?? {})
  let heads: string[] = []
  let most = -1
  for (const row of sheet.aoa.slice(0, ROWS_SEARCHED)) {
    const cells = Array.from(row ?? [], cell => String(cell ?? '').trim()).filter(Boolean)
    const labels = cells.filter(
      cell => cell.length <= 32 && /^\D/.test(cell) && /[a-z]/i.test(cell) && !isName(cell),
    ).length
    if (cells.length >= 2 && labels > most) {
      heads = cells
      most = labels
    }
  }
  return heads
}

/** The first rule that fits all headers of all sheets decides. */
export function sheetsKind(sheets: readonly ReaderSheet[]): DocumentKind | '' {
  const cells = sheets.flatMap(sheetHeads).map(cell => cell.toUpperCase())
  const heads = cells.join(' | ')
  const has = (pattern: RegExp) => pattern.test(heads)

  const isOfWelders = has(/STAMP|STENCIL|WELDER/)
  const isOfWelds = has(/WELD NO|WELD #|JOINT/)
  if (isOfWelders && !isOfWelds && (isContinuityGrid(cells) || has(CONTINUITY))) return 'continuity'
  if (isOfWelders && !isOfWelds && !has(/DRAWING/) && (has(QUALIFICATION) || follows(heads, /MAX/, /TH/))) {
    return 'wpqlog'
  }
  if (has(/WPS/) && has(/P-NO|PNO|THICK|PQR/) && !has(/WELD NO|WELD #|DRAWING|STAMP/)) return 'wpslog'
  if (!has(/WELD|JOINT/)) return has(/HEAT/) ? 'mtr' : ''
  const isOfResults = has(/(?:RESULT|ACCEPT|REPORT|RPT|NDE|RT|UT)\b/)
  return isOfResults && !has(/WPS|WELD DATE|DATE WELDED|WELDER|STAMP|HEAT/) ? 'nde' : 'weldlog'
}

const CONTINUITY = /(?<!DIS)CONTINUITY|LAST USED|DATE USED|LAST WELD/
const QUALIFICATION = /WPQ|QUALIF|TEST DATE|DATE TESTED|POSITION/

/** Months across the columns, or a date for each process. */
const isContinuityGrid = (cells: string[]) =>
  cells.filter(cell => MONTH.test(cell)).length >= 3 || cells.some(cell => follows(cell, PROCESS, /LAST|USED|DATE/))

const MONTH =
  /\b(?:JAN(?:UARY)?|FEB(?:RUARY)?|MAR(?:CH)?|APR(?:IL)?|MAY|JUNE?|JULY?|AUG(?:UST)?|SEP(?:T|TEMBER)?|OCT(?:OBER)?|NOV(?:EMBER)?|DEC(?:EMBER)?)(?:\s*$|[-' ]{1,2}\d\d)/

const PROCESS = /\b(?:GTAW|SMAW|GMAW|FCAW|SAW|TIG|STICK|MIG)\b/

/** Whether the second word stands somewhere after the first. */
export function follows(text: string, first: RegExp, second: RegExp): boolean {
  const found = first.exec(text)
  return found !== null && second.test(text.slice(found.index + found[0].length))
}
