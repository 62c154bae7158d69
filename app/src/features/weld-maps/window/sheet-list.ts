// The sheets of the package, at the left of the drawing. Only those in sight are numbered and drawn.
import { plural } from '../../../base/kernel/common/text.ts'
import { part } from '../../../base/page/dom.ts'
import { ACTIONS } from '../../../base/page/events.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { patchIfOther } from '../../../base/page/patch.ts'
import { redrawOnScroll, rowsInSight, scrollToRow, withGaps } from '../../../base/page/rows-in-sight.ts'
import type { WeldMapDrawing } from '../common/records.ts'
import { rowsOf } from './numbers.ts'
import { inWork, project } from './open-project.ts'
import { currentSheet, showSheet } from './selection.ts'

/** The stylesheet gives every sheet this height. */
const LIST = { id: 'sheets', rowHeight: 58 }

let scrolledTo = ''

export function drawSheetList(): void {
  const sheets = project!.drawings
  const current = currentSheet()
  if (current && current.id !== scrolledTo) {
    scrolledTo = current.id
    scrollToRow(LIST, sheets.indexOf(current))
  }
  const { from, to } = rowsInSight(LIST)
  const rows = sheets.map((sheet, at) => at >= from && at < to && entry(sheet, sheet === current))
  patchIfOther(part(LIST.id), html`<table><tbody>${withGaps(rows, LIST)}</tbody></table>`)
}

function entry(sheet: WeldMapDrawing, isCurrent: boolean): Html {
  const rows = rowsOf(sheet)
  const toCheck = rows.filter(({ check }) => check).length
  const range = rows.length > 0 && ` · ${rows[0]!.weldNo}–${rows.at(-1)!.weldNo}`
  return html`<tr id="sheet-${sheet.id}" class="${isCurrent && 'open'}" data-act="show-sheet" data-id="${sheet.id}"
      aria-current="${String(isCurrent)}" title="${sheet.number}"><td>
    <b>${sheet.number}</b>${sheet.excluded && html` <span class="muted">(left out)</span>`}
    <div class="muted">${plural(rows.length, 'joint')}${range}</div>
    <div>${inWork.has(sheet.id) && html`<span class="tag">Reading…</span>`}
      ${toCheck > 0 && html`<span class="tag warn">${toCheck} to check</span>`}
      ${!sheet.vector && html`<span class="tag">Scanned sheet</span>`}</div></td></tr>`
}

export function installSheetList(): void {
  ACTIONS['show-sheet'] = ({ dataset }) => {
    if (dataset.id !== currentSheet()?.id) showSheet(dataset.id!)
  }
  redrawOnScroll(LIST, drawSheetList)
}
