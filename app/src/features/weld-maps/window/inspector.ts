// The column beside the drawing: the selected joint or else the sheet, to be corrected, and the joints of the sheet.
// Everything is taken over while one types.
import { part } from '../../../base/page/dom.ts'
import { ACTIONS } from '../../../base/page/events.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { patchIfOther } from '../../../base/page/patch.ts'
import type { WeldMapDrawing } from '../common/records.ts'
import type { NumberedRow } from '../common/weld-numbers.ts'
import { shown } from './frame.ts'
import { cssColor } from './joint-markers.ts'
import { installJointPanel, jointPanel } from './joint-panel.ts'
import { rowsOf } from './numbers.ts'
import { inWork } from './open-project.ts'
import { currentJoint, currentSheet, selectJoint } from './selection.ts'
import { installSheetPanel, sheetPanel } from './sheet-panel.ts'

export function drawInspector(): void {
  const sheet = currentSheet()
  part('inspector').inert = sheet !== undefined && inWork.has(sheet.id)
  patchIfOther(part('inspector'), html`${sheet && content(sheet)}`)
}

function content(sheet: WeldMapDrawing): Html {
  const rows = rowsOf(sheet)
  const joint = currentJoint()
  const row = rows.find(({ id }) => id === joint?.id)
  return html`${joint && row ? jointPanel(joint, row) : sheetPanel(sheet)}
    <h3>Joints on this sheet</h3>
    <div class="joint-list">${rows.map(line)}</div>`
}

const line = ({ id, weldNo, kind, epcId, clientId, size, check }: NumberedRow): Html =>
  html`<button id="line-${id}" data-act="select-joint" data-id="${id}" aria-current="${String(id === shown.joint)}">
    <i style="background: ${cssColor(kind)}"></i><b>${weldNo}</b><span class="muted">${epcId || clientId}</span>
    <span>${size !== '' && `${size}"`}</span>${check && html`<span class="tag warn" title="To check">!</span>`}</button>`

export function installInspector(): void {
  ACTIONS['select-joint'] = ({ dataset }) => selectJoint(dataset.id!)
  installJointPanel()
  installSheetPanel()
}
