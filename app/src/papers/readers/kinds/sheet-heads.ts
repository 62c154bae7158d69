// What stands at the head of a workbook's sheets: their titles, and the labels of their columns.
import { isName, labelish } from '../cell-kinds.ts'
import type { ReaderSheet } from '../document.ts'
import { monthOf } from '../sheets/dates.ts'
import { inEnglish, parted } from '../sheets/headings.ts'
import { guessColumns } from '../sheets/import-columns.ts'
import { WELD_LOG } from '../sheets/import-fields.ts'
import { withPassNames } from '../sheets/table.ts'
import { holdsValue } from '../title-block.ts'
import type { DocumentKind } from './document-kind.ts'
import { isReportAbroad, namesExamination, titleKind, WELD_LOG_TITLE } from './titles.ts'

/** What the heads of all sheets say together, in capitals. */
export interface Heads {
  sheets: readonly ReaderSheet[]
  titles: string[]
  /** What the titles say; nothing without one that is known. */
  title: DocumentKind | '' | undefined
  /** By its title. */
  isWeldLog: boolean
  /** In English. */
  labels: string[]
  /** Whether each of these stands in the row of labels, "ISO | WELD NO | DATE". */
  has: (...words: RegExp[]) => boolean
  namesWelders: boolean
  namesWelds: boolean
  namesDrawings: boolean
}

export function headsOf(sheets: readonly ReaderSheet[]): Heads {
  const labels = sheets.flatMap(labelsOf).map(label => inEnglish(parted(label)).toUpperCase())
  const row = withPassNames(labels).join(' | ').toUpperCase()
  const has = (...words: RegExp[]) => words.every(word => word.test(row))
  const titles = sheets.flatMap(titlesOf)
  const { weldNo, drawing, welders, wps } = guessColumns(WELD_LOG, labels)
  return {
    sheets,
    titles,
    title: titleKind(titles),
    isWeldLog: titles.some(title => WELD_LOG_TITLE.test(title)),
    labels,
    has,
    namesWelders: has(/STAMP|STENCIL|WELDER/),
    namesWelds:
      has(/WELD NO|WELD #|(?:^|\| )WELD(?= \||$)|JOINT(?! (?:TYPE|DESIGN))/) ||
      weldNo !== undefined ||
      (drawing !== undefined && (welders ?? wps) !== undefined),
    namesDrawings: drawing !== undefined,
  }
}

/** What stands alone in its row, above the header, or in words of its own beside the company and the report's number. */
const titlesOf = (sheet: ReaderSheet): string[] => {
  const header = headerOf(sheet).join()
  return (sheet.aoa ?? []).slice(0, 5).flatMap(row => {
    const cells = filled(row)
    if (cells.length === 1) return [cells[0]!.toUpperCase()]
    return cells.join() === header
      ? []
      : cells
          .filter(
            cell =>
              TITLE.test(cell) ||
              isReportAbroad(cell) ||
              (/^\D{6,}$/.test(cell.replace(/\([^()]*\)/g, '')) && namesExamination(cell.toUpperCase())),
          )
          .map(cell => cell.toUpperCase())
  })
}

const TITLE = /^(?!see )\D*(?:\S+ ){2,}(?:report|record|log|register|list|certificate|inspection|examination)$/i

const labelsOf = (sheet: ReaderSheet): string[] => {
  const header = headerOf(sheet)
  return [...labelsAbove(sheet, header), ...header, ...monthsBelowYear(sheet)]
}

/** The cells of the row with the most labels; a title above it stands alone in its row. */
function headerOf(sheet: ReaderSheet): string[] {
  if (!sheet.aoa?.length) return Object.keys(sheet.rows?.[0] ?? {})
  let header: string[] = []
  let most = -1
  for (const row of sheet.aoa.slice(0, ROWS_SEARCHED)) {
    const cells = filled(row)
    // Of a checklist each row has more cells than the heading: "C   C   C   C" are answers.
    const labels = new Set(
      cells.filter(
        cell =>
          cell.length <= 32 &&
          ((/^\D/.test(cell) && /\p{L}/u.test(cell) && !isName(cell) && !holdsValue(cell)) || monthOf(cell)),
      ),
    ).size
    // "Penetrant   Cleaner   Dwell" of the form above may be as long.
    const isLonger = labels > most || (labels === most && namesWeld(cells) && !namesWeld(header))
    if (cells.length >= 2 && isLonger) {
      header = cells
      most = labels
    }
  }
  return header
}

const namesWeld = (cells: readonly string[]): boolean =>
  cells.some(cell => /^(?:weld|joint)(?: ?(?:no\b|#|id\b|number)|$)/i.test(inEnglish(cell)))

/** A header may stand on two rows: "Weld No   Drawing   RT" over "Date   Result". */
function labelsAbove({ aoa }: ReaderSheet, header: string[]): string[] {
  const rows = (aoa ?? []).slice(0, ROWS_SEARCHED).map(filled)
  const above = rows[rows.findIndex(row => row.join() === header.join()) - 1] ?? []
  // "WPS:   SM-1-1" is of the form above.
  const isForm = above.some(cell => /:$|\d \S/.test(cell) || isName(cell) || !labelish(cell))
  return above.length > 1 && !isForm ? above : []
}

/** A year may stand in the row with the other labels, and its months in the next. */
const monthsBelowYear = ({ aoa }: ReaderSheet): string[] =>
  (aoa ?? [])
    .slice(0, ROWS_SEARCHED)
    .map(row => filled(row).filter(cell => MONTH.test(cell.toUpperCase())))
    .find(months => months.length >= 3) ?? []

/** In capitals. */
export const MONTH =
  /\b(?:JAN(?:UARY)?|FEB(?:RUARY)?|MAR(?:CH)?|APR(?:IL)?|MAY|JUNE?|JULY?|AUG(?:UST)?|SEP(?:T|TEMBER)?|OCT(?:OBER)?|NOV(?:EMBER)?|DEC(?:EMBER)?)(?:\s*$|[-' ]{1,2}\d\d)/

export const ROWS_SEARCHED = 25

export const filled = (row: readonly unknown[] | undefined): string[] =>
  Array.from(row ?? [], cell => String(cell ?? '').trim()).filter(Boolean)
