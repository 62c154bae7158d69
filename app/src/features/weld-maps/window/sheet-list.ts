// The sheets of the package, at the left of the drawing. Only those in sight are numbered and drawn.
import { plural } from '../../../base/kernel/common/text.ts'
import { $, part } from '../../../base/page/dom.ts'
import { ACTIONS } from '../../../base/page/events.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { redrawOnScroll, rowsInSight, scrollToRow, withGaps } from '../../../base/page/rows-in-sight.ts'
import type { WeldMapDrawing } from '../common/records.ts'
import { rowsOf } from './numbers.ts'
import { inWork, project } from './open-project.ts'
import { currentSheet, showSheet } from './selection.ts'

/** The stylesheet gives every sheet this height. */
const LIST = { id: 'sheets', rowHeight: 58 }

let scrolledTo = ''
let drawn = ''

export function drawSheetList(): void {
  const sheets = project!.drawings
  const current = currentSheet()
  if (current && current.id !== scrolledTo) {
    scrolledTo = current.id
    scrollToRow(LIST, sheets.indexOf(current))
  }
  const { from, to } = rowsInSight(LIST)
  const rows = sheets.map((sheet, at) => at >= from && at < to && entry(sheet))
  // Whoever deletes a joint changes the numbers of all sheets after it: comparing each part would take too long.
  const content = html`<table><tbody>${withGaps(rows, LIST)}</tbody></table>`.toString()
  if (content !== drawn) part(LIST.id).innerHTML = content
  drawn = content
  mark(part(LIST.id), `sheet-${current?.id}`)
}

function entry(sheet: WeldMapDrawing): Html {
  const rows = rowsOf(sheet)
  const toCheck = rows.filter(({ check }) => check).length
  const range = rows.length > 0 && ` · ${rows[0]!.weldNo}–${rows.at(-1)!.weldNo}`
  return html`<tr id="sheet-${sheet.id}" data-act="show-sheet" data-id="${sheet.id}" title="${sheet.number}"><td>
    <b>${sheet.number}</b>${sheet.excluded && html` <span class="muted">(left out)</span>`}
    <div class="muted">${plural(rows.length, 'joint')}${range}</div>
    <div>${inWork.has(sheet.id) && html`<span class="tag">Reading…</span>`}
      ${toCheck > 0 && html`<span class="tag warn">${toCheck} to check</span>`}
      ${!sheet.vector && html`<span class="tag">Scanned sheet</span>`}</div></td></tr>`
}

/** Marks one entry of a list as the selected one, which is no reason to draw the list again. */
export function mark(list: HTMLElement, id: string): void {
  const marked = $('[aria-current]', list)
  if (marked?.id === id) return
  marked?.removeAttribute('aria-current')
  document.getElementById(id)?.setAttribute('aria-current', 'true')
}

export function installSheetList(): void {
  ACTIONS['show-sheet'] = ({ dataset }) => {
    if (dataset.id !== currentSheet()?.id) showSheet(dataset.id!)
  }
  redrawOnScroll(LIST, drawSheetList)
}
