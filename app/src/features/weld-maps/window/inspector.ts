// The column beside the drawing: the selected joint or else the sheet, to be corrected, and the joints of the sheet.
// Everything is taken over while one types.

import { part } from '../../../base/page/dom.ts'
import { ACTIONS } from '../../../base/page/events.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { patchIfOther } from '../../../base/page/patch.ts'
import { fmtNps } from '../../../trade/pipe-sizes.ts'
import type { NumberedRow } from '../common/weld-numbers.ts'
import { shown } from './frame.ts'
import { cssColor } from './joint-markers.ts'
import { installJointPanel, jointPanel } from './joint-panel.ts'
import { rowsOf } from './numbers.ts'
import { inWork } from './open-project.ts'
import { currentJoint, currentSheet, selectJoint } from './selection.ts'
import { mark } from './sheet-list.ts'
import { installSheetPanel, sheetPanel } from './sheet-panel.ts'

export function drawInspector(): void {
  const sheet = currentSheet()
  part('inspector').inert = sheet !== undefined && inWork.has(sheet.id)
  const rows = sheet ? rowsOf(sheet) : []
  const joint = currentJoint()
  const row = rows.find(({ id }) => id === joint?.id)
  drawAnew(
    'panel',
    joint?.id ?? sheet?.id,
    html`${sheet && (joint && row ? jointPanel(joint, row) : sheetPanel(sheet))}`,
  )
  drawAnew('jointList', sheet?.id, html`${rows.length > 0 && html`<h3>Joints on this sheet</h3>`}${rows.map(line)}`)
  mark(part('jointList'), `line-${shown.joint}`)
}

/** What is about another joint or sheet has nothing to keep of the last one, such as what was typed. */
function drawAnew(id: string, about = '', content: Html): void {
  const place = part(id)
  if (place.dataset.about !== about) place.replaceChildren()
  place.dataset.about = about
  patchIfOther(place, content)
}

const line = ({ id, weldNo, kind, epcId, clientId, size, check }: NumberedRow): Html =>
  html`<button id="line-${id}" data-act="select-joint" data-id="${id}">
    <i style="background: ${cssColor(kind)}"></i><b>${weldNo}</b><span class="muted">${epcId || clientId}</span>
    <span>${size !== '' && `${fmtNps(size)}"`}</span>${check && html`<span class="tag warn" title="To check">!</span>`}</button>`

export function installInspector(): void {
  ACTIONS['select-joint'] = ({ dataset }) => selectJoint(dataset.id!)
  installJointPanel()
  installSheetPanel()
}
