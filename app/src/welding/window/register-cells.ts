// What the registers and the grids of rules show alike.
import { type Html, html } from '../../page/html.ts'
import { diaRange, rangeText } from '../common/diameter-range.ts'

/** A click on it opens the paper, not the row. */
export const docLink = (stored: string | undefined): Html | '' =>
  stored
    ? html`<button type="button" class="button small" data-act="open-doc" data-doc="${stored}" title="Open the uploaded PDF">PDF</button>`
    : ''

/** At the end of its row; `row` is the attribute by which the action finds it. A double click removes one row only. */
export const removeButton = (action: string, row: Html | '' = ''): Html =>
  html`<button type="button" class="button small quiet only-icon" data-act="${action}" data-once ${row} title="Remove">✕</button>`

/** How a qualified diameter reads, since the checks test what they understand. */
export function diaTip(diameter: string | undefined): string {
  if (!diameter?.trim()) return 'Diameter qualified, e.g. 2-7/8" OD and over, 1.0 min, All. Blank = not checked.'
  const range = diaRange(diameter)
  return range
    ? `Checked as ${rangeText(range)}`
    : 'Not understood as a diameter range — welds are not checked against it'
}
