// The Drawings tab: the sheets at the left, the shown one with a marker on each joint, and at the right what is selected.
import { part } from '../../../base/page/dom.ts'
import { ACTIONS } from '../../../base/page/events.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { patchIfOther } from '../../../base/page/patch.ts'
import { slot } from '../../../base/page/slot.ts'
import { showFailure, toast } from '../../../base/page/toast.ts'
import type { WeldMapDrawing } from '../common/records.ts'
import type { NumberedRow } from '../common/weld-numbers.ts'
import { isDrawingsShown, redraw, shown, whenDrawn } from './frame.ts'
import { askHost } from './host.ts'
import { drawInspector } from './inspector.ts'
import { addJoint, moveJoint } from './joint-edits.ts'
import type { Marker } from './joint-markers.ts'
import { countsOf, rowsOf } from './numbers.ts'
import { canUndo, project, redo, undo } from './open-project.ts'
import { addIsos } from './read-sheets.ts'
import { installRevisedSheets, sheetTwiceNote } from './revised-sheets.ts'
import { currentJoint, currentSheet, selectJoint } from './selection.ts'
import { drawSheetList } from './sheet-list.ts'
import { type Sheet, SheetView } from './sheet-view.ts'
import { detectAgain, renumberSheet } from './sheet-work.ts'

/** Tools that other features add for the shown sheet. */
export const sheetTools = slot<[sheet: WeldMapDrawing]>()

/**
 * Made in installDrawings(), before the first redraw can reach it.
 */
let view: SheetView

/**
 * First brings the selection in line with the project, then draws the parts that read it: the
 * list, the tools, the inspector and the sheet.
 */
function drawDrawings(): void {
  const sheet = currentSheet()
  shown.sheet = sheet?.id ?? ''
  // A joint that is gone, or belongs to another sheet, must not stay selected, since the list, the
  // markers and the scrolling go by this id.
  if (!currentJoint()) shown.joint = ''
  drawSheetList()
  part('nothingToDraw').hidden = sheet !== undefined
  patchIfOther(part('sheetTools'), html`${sheet && tools(sheet)}`)
  patchIfOther(
    part('warnings'),
    html`${sheet && sheetTwiceNote(sheet)}${sheet && sheet.warnings.length > 0 && html`<p class="note">${sheet.warnings.join(' · ')}</p>`}`,
  )
  drawInspector()
  drawSheet(sheet)
}

function drawSheet(sheet: WeldMapDrawing | undefined): void {
  const sheets = project?.drawings ?? []
  const at = sheets.indexOf(sheet!)
  // In the order next, previous, next but one: for the sheet at index 2 of five these are 3, 1 and
  // 4. Places beyond either end give undefined and are dropped.
  const near = [sheets[at + 1], sheets[at - 1], sheets[at + 2]].filter(one => one !== undefined)
  view.show(sheet && drawable(sheet), near.map(drawable))
  view.setMarkers(sheet ? markersOf(sheet) : NONE, shown.joint)
  // Scrolls when the selection changes and not at every redraw, or each edit would pull the view
  // back to the joint after the user has panned away.
  if (shown.joint !== seen) view.scrollTo(shown.joint, true)
  seen = shown.joint
}

const NONE: Marker[] = []
/**
 * Markers are kept for the very array that rowsOf() returns. This holds as long as changed rows
 * come in a new array; rows changed in place would keep their old markers.
 */
const markers = new WeakMap<NumberedRow[], Marker[]>()

function markersOf(sheet: WeldMapDrawing): Marker[] {
  const rows = rowsOf(sheet)
  const known = markers.get(rows)
  if (known) return known
  // The rows settle which joints get a marker and its label. Whether AI placed one is known to the
  // joint alone, so it is looked up by id.
  const joints = new Map(sheet.joints.map(joint => [joint.id, joint]))
  const made = rows.map(({ id, pt, kind, weldNo, check }) => {
    return { id, pt, kind, label: weldNo, check, ai: joints.get(id)?.ai === true }
  })
  markers.set(rows, made)
  return made
}

/** The joint that was last brought into sight. */
let seen = ''

/** The host serves a project's folder under its name. */
export const drawable = ({ id, file, page, width, height }: WeldMapDrawing): Sheet => {
  // Takes either kind of slash and keeps the last three parts, each encoded by itself so that the
  // slashes between them stay: C:\jobs\Unit 5\sheets\a#1.pdf becomes
  // stored/Unit%205/sheets/a%231.pdf.
  const address = file.split(/[\\/]/).slice(-3).map(encodeURIComponent).join('/')
  return { id, file: `stored/${address}`, page, width, height }
}

function tools(sheet: WeldMapDrawing): Html {
  // Without isPressed the button has no aria-pressed at all; false is written out, since a toggle
  // that is off must still say so.
  const button = (act: string, label: string, tip: string, isPressed?: boolean) =>
    html`<button class="button small" data-act="${act}" title="${tip}" ${
      isPressed !== undefined && html`aria-pressed="${String(isPressed)}"`
    }>${label}</button>`
  return html`${button('select-mode', 'Select', 'Select and drag joints (Esc)', view.mode === 'select')}
    ${button('add-mode', 'Add joints', 'Click on the drawing to add joints (A)', view.mode === 'add')}<span class="gap"></span>
    ${button('fit', 'Fit', 'Fit width (0)')}${button('zoom-out', '−', 'Smaller (−)')}${button('zoom-in', '+', 'Larger (+)')}<span class="gap"></span>
    ${button('re-detect', 'Re-detect', 'Find the joints again with the offline engine')}
    ${button('renumber', 'Renumber from selected', 'Renumber along the pipe from the selected joint')}
    ${sheetTools(sheet)}<span class="gap"></span>
    <button class="button small" data-act="undo" title="Undo (Ctrl+Z)" ${!canUndo() && html`disabled`}>Undo</button>
    <span class="muted small">${countsOf(sheet).joints} joints · Ctrl+scroll to zoom · drag to pan</span>`
}

function setMode(mode: 'select' | 'add'): void {
  // Refused before the view is touched, so the mode stays as it was. Going back to selecting is
  // possible on any sheet.
  if (mode === 'add' && currentSheet()?.excluded) return toast('This sheet is left out of the package')
  view.setMode(mode)
  // The mode is no part of the project, so no project change would redraw the two mode buttons.
  void redraw()
}

export function installDrawings(): void {
  installRevisedSheets()
  view = new SheetView(part('sheetView'), {
    select: selectJoint,
    add: addJoint,
    move: moveJoint,
    failed: why => showFailure(`Could not show this drawing: ${why}`),
  })
  // The frame's own redraw and earlier extensions come first. Under another tab the drawing is
  // left alone.
  whenDrawn.extend(next => () => {
    next()
    if (isDrawingsShown()) drawDrawings()
  })
  Object.assign(ACTIONS, {
    'add-isos': async () => addIsos(await askHost('wm:iso:pick')),
    'select-mode': () => setMode('select'),
    'add-mode': () => setMode('add'),
    'toggle-mode': () => setMode(view.mode === 'add' ? 'select' : 'add'),
    'select-nothing'() {
      setMode('select')
      selectJoint('')
    },
    fit: () => view.fit(),
    'zoom-in': () => view.setZoom(view.zoom * 1.25),
    'zoom-out': () => view.setZoom(view.zoom / 1.25),
    're-detect': detectAgain,
    renumber: renumberSheet,
    undo,
    redo,
  })
}
