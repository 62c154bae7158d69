// Forms that are set in the cells of a workbook, with their labels one below the other.
import type { ReaderSheet } from '../document.ts'
import { labelWords } from '../forms/label-words.ts'
import { withoutOtherScript } from '../forms/lines.ts'
import { inEnglish } from '../sheets/headings.ts'
import type { DocumentKind } from './document-kind.ts'
import { filled, ROWS_SEARCHED } from './sheet-heads.ts'
import { titleKind } from './titles.ts'

/** A form set in cells is known by its title; a register of them has another. */
export function formKind(sheets: readonly ReaderSheet[]): DocumentKind | '' | undefined {
  const top = sheets.flatMap(({ aoa }) => (aoa ?? []).slice(0, 5).flatMap(filled)).map(cell => cell.toUpperCase())
  const named = FORMS.find(([, title]) => top.some(cell => title.test(cell)))?.[0]
  return named ?? (sheets.some(isWeldingForm) ? top.map(cell => titleKind([cell])).find(isOfWelding) : undefined)
}

const FORMS: [DocumentKind, RegExp][] = [
  ['ncr', /^(?:\w+ )?NON-?\s?CONFORM(?:ANCE|ITY) (?:REPORT|NOTICE)(?: FORM)?(?: \(NCR\))?$/],
  [
    'letter',
    /^(?:(?:DOCUMENT |LETTER OF )?TRANSMITTAL(?: NOTE| FORM| SHEET)?|(?:REQUEST FOR INFORMATION|TECHNICAL QUERY)(?: FORM)?(?: \((?:RFI|TQ)\))?)$/,
  ],
]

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

/** A form may have its welds beside their label, not below it. */
export const isOfOneWeld = ({ aoa }: ReaderSheet): boolean =>
  (aoa ?? []).slice(0, 40).some(row => /^(?:weld|joint|seam)\b.{0,12}$/i.test(inEnglish(filled(row)[0] ?? '')))

/** A certificate set in cells, with its elements one below the other. */
export const isMillForm = (sheets: readonly ReaderSheet[]): boolean => {
  const cells = sheets.flatMap(({ aoa }) => (aoa ?? []).slice(0, ROWS_SEARCHED).flatMap(filled))
  return (
    cells.some(cell =>
      /\b(?:mill|material) test (?:certificate|report)\b|\btest certificate\b|\bEN 10204\b/i.test(cell),
    ) && cells.some(cell => HEAT_LABEL.test(cell))
  )
}

/** "Heat No.", "Heat: 4711", but no "Heat exchanger" */
const HEAT_LABEL = /^(?:heat|cast|melt)(?:\W*$|\W*(?:no|nr|number|id|code)\b|\W+\S*\d)/i
