// Finds the value of a label in the head of a certificate: behind the label, or below it in its column.
import type { LayoutCell } from '../document.ts'
import { placesUnder, type TableLine } from './row-places.ts'

/** A value that stands below may have an empty line or a translated label in between. */
const MOST_LINES_BELOW = 2

/** Answers the first value that `read` takes; labels are passed over where the text before them says so. */
export function labelledValue(
  lines: readonly TableLine[],
  label: RegExp,
  read: (text: string) => string,
  isOther: (before: string, cell: string) => boolean = () => false,
): string {
  for (const [at, line] of lines.entries()) {
    for (const [index, { s, x0 }] of line.cells.entries()) {
      const found = label.exec(s)
      if (!found || isOther(`${adjoining(line.cells[index - 1], x0)}${s.slice(0, found.index)}`, s)) continue
      const behind = s
        .slice(found.index + found[0].length)
        .replace(TRANSLATION, '')
        .replace(SIGNS, '')
      const next =
        line.cells.slice(index + 1).find(cell => /[\p{L}\d]/u.test(cell.s) && !FIELD_CODE.test(cell.s))?.s ?? ''
      const value = read(behind || next.replace(SIGNS, '')) || (behind ? '' : readBelow(lines, at, index, read))
      if (value) return value
    }
  }
  return ''
}

/** What runs on into the next cell: "ISO 9001 certified  Cert. No. Q-118" is one phrase, parted by a wide blank. */
const adjoining = (cell: LayoutCell | undefined, end: number): string =>
  cell && end > cell.x1 && end - cell.x1 < WIDE_BLANK ? `${cell.s} ` : ''
/** Points. */
const WIDE_BLANK = 8

/** "Bestell-Nr. / Order No.", "P.O. No. & Date" */
const TRANSLATION = /^\s?(?:\/\s?[\p{L} .'’#°-]{3,}|(?:&|and)\s?(?:dated?|dt)\b\.?)/iu

/** Between a label and its value. */
const SIGNS = /^[\s:#.–-]+/

/** European certificates number their fields: "Certificate No.   A03   4711". */
const FIELD_CODE = /^[[(]?[A-DZ]\d\d[\])]?(?: \p{L}|$)/u

function readBelow(lines: readonly TableLine[], at: number, index: number, read: (text: string) => string): string {
  const head = lines[at]!
  for (const row of lines.slice(at + 1, at + 1 + MOST_LINES_BELOW)) {
    const cell = row.cells[placesUnder(head, row)?.indexOf(index) ?? -1]
    const value = cell && !FIELD_CODE.test(cell.s) ? read(cell.s.replace(SIGNS, '')) : ''
    if (value) return value
  }
  return ''
}

/** A label with its translation, "Zeugnis-Nr. / Certificate No.", or as a scan gives it: "Certlflcate N0." */
export function labelOf(words: string, end = ''): RegExp {
  const scanned = words.replace(/\[[^\]]*\]|i|o/g, part => ({ i: '[il1|]', o: '[o0]' })[part] ?? part)
  return new RegExp(String.raw`(?<![\p{L}\d])(?:${scanned})(?:\s?/\s?(?:${scanned}))?${end}`, 'iu')
}
