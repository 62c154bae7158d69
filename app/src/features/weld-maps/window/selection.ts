// What is selected on the Drawings tab, and the ways from joint to joint and from sheet to sheet.
import { $ } from '../../../base/page/dom.ts'
import { ACTIONS } from '../../../base/page/events.ts'
import { toast } from '../../../base/page/toast.ts'
import type { WeldMapDrawing, WeldMapJoint } from '../common/records.ts'
import { needsCheck } from '../common/weld-numbers.ts'
import { redraw, shown } from './frame.ts'
import { countsOf, rowsOf } from './numbers.ts'
import { project, projectOpened } from './open-project.ts'

/** The sheet that is shown; the first one when the selected one is gone. */
export function currentSheet(): WeldMapDrawing | undefined {
  const sheets = project?.drawings ?? []
  return sheets.find(({ id }) => id === shown.sheet) ?? sheets[0]
}

/** None on a sheet that is left out of the package. */
export function currentJoint(): WeldMapJoint | undefined {
  const sheet = currentSheet()
  return sheet?.excluded ? undefined : sheet?.joints.find(({ id, deleted }) => id === shown.joint && !deleted)
}

export function selectJoint(id: string): void {
  shown.joint = id
  void redraw()
}

export function showSheet(id: string, joint = ''): void {
  Object.assign(shown, { sheet: id, joint })
  void redraw()
}

/** Shows a joint on its drawing, from a list on another tab. */
function showJoint(id: string): void {
  // A line that is about no joint of the map.
  if (!id) return
  const sheet = project?.drawings.find(({ joints }) => joints.some(joint => joint.id === id))
  if (!sheet) return toast('This joint is no longer there')
  shown.tab = 'drawings'
  showSheet(sheet.id, id)
}

function nextSheet(step: -1 | 1): void {
  const sheets = project?.drawings ?? []
  const next = sheets[sheets.indexOf(currentSheet()!) + step]
  if (next) showSheet(next.id)
}

/** Begins at the first joint of the sheet, or at its last. */
function nextJoint(step: -1 | 1): void {
  const sheet = currentSheet()
  const rows = sheet ? rowsOf(sheet) : []
  const at = rows.findIndex(({ id }) => id === shown.joint)
  const next = at < 0 ? rows.at(step > 0 ? 0 : -1) : rows[at + step]
  if (next) selectJoint(next.id)
}

/** The next joint that somebody has to look at, on this sheet or the ones after it. */
function nextToCheck(): void {
  const sheets = project?.drawings ?? []
  const sheet = currentSheet()
  if (!sheet) return
  const here = sheets.indexOf(sheet)
  const after = sheet.joints.findIndex(({ id }) => id === shown.joint) + 1
  const isOpen = (joint: WeldMapJoint) => !joint.deleted && needsCheck(joint)
  const found = !sheet.excluded && sheet.joints.slice(after).find(isOpen)
  if (found) return selectJoint(found.id)
  // Around the package, and back to the joints before this one.
  const next = [...sheets.slice(here + 1), ...sheets.slice(0, here + 1)].find(one => countsOf(one).toCheck > 0)
  if (next) showSheet(next.id, next.joints.find(isOpen)!.id)
  else toast('No joint is left to check')
}

export function installSelection(): void {
  projectOpened.extend(next => () => {
    Object.assign(shown, { tab: 'drawings', sheet: '', joint: '' })
    next()
  })
  Object.assign(ACTIONS, {
    'show-joint': ({ dataset }: HTMLElement) => showJoint(dataset.id!),
    'next-joint': () => nextJoint(1),
    'previous-joint': () => nextJoint(-1),
    'next-to-check': nextToCheck,
    'next-sheet': () => nextSheet(1),
    'previous-sheet': () => nextSheet(-1),
    'type-joint': () => $('#inspector :is(input, select)')?.focus(),
  })
}
