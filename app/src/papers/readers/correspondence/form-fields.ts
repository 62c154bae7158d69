// Splits a filled form or a letter's head into its fields. Each company has its own form, so a value
// is found by its label, in any of many wordings, and runs from there to the next label.
import type { Day } from '../../../base/kernel/common/records.ts'
import { fold } from '../cell-kinds.ts'
import { dateLike, toISO } from '../dates.ts'
import { type LabelRow, labelPlaces } from './form-labels.ts'

/**
 * The first value found for each name, and what is "(continued)" on later pages. Blanks between words are kept,
 * since a run of them parts a value from what stands beside it. Stops end a value and have none themselves;
 * single-line values end with their line. On some forms the labels are numbered.
 */
export function fields<Name extends string>(
  text: unknown,
  labels: readonly LabelRow<Name>[],
  stops: readonly RegExp[] = [],
  singleLine: readonly Name[] = [],
  numbered = false,
): Partial<Record<Name, string>> {
  const page = withoutLongGaps(String(text ?? '').replaceAll('\r', ''))
  const places = labelPlaces(page, labels, stops, numbered)
  const values: Partial<Record<Name, string>> = {}
  places.forEach(({ name, start, end }, index) => {
    const isContinued = /\(cont(?:inued|['’]?d|\.)?\)/i.test(page.slice(start, end))
    if (!name || (values[name] && !isContinued)) return
    const lines = valueLines(page.slice(end, places[index + 1]?.start))
    const value = singleLine.includes(name) ? lines[0] : lines.join('\n')
    if (value) values[name] = values[name] ? `${values[name]}\n${value}` : value
  })
  return values
}

/** A wide gap parts as a narrow one does, but each wording would be tried from each of its blanks. */
const withoutLongGaps = (text: string): string =>
  text.replace(/[^\S\n]{9,}/g, ' '.repeat(8)).replace(/\n(?:[^\S\n]{0,8}\n){3,}/g, '\n\n\n')

/** Each line with single blanks, blank lines left out. */
export const clean = (value = ''): string => value.split('\n').map(fold).filter(Boolean).join('\n')

/** The value up to the first run of that many blanks, or tab: what follows stands in the next cell. */
export const firstCell = (value = '', blanks = 2): string => fold(value.split(new RegExp(`\\s{${blanks}}|\\t`), 1)[0])

/** The first date in a value, also with a short year: "14-Mar-26". */
export const dateIn = (value = ''): Day => toISO(dateLike(value).replace(/(?<=[a-z]-)(?=\d\d$)/i, '20'))

/** Upright bars are the borders of boxes: one after a value ends it; in lines further down they part the cells. */
function valueLines(value: string): string[] {
  const rows = value
    .split('\n')
    .map(line =>
      line
        .split('|')
        .map(cell => cell.trim())
        .filter(Boolean),
    )
    .filter(cells => cells.length > 0)
  return rows.map((cells, row) => (row ? cells.join(' | ') : cells[0]!))
}
