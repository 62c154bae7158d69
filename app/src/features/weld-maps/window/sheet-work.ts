// What the host does on the shown sheet at the user's wish: finding its joints again, and numbering them along the pipe.
import { askConfirm } from '../../../base/page/dialogs.ts'
import { toast } from '../../../base/page/toast.ts'
import type { WeldMapDrawing, WeldMapSettings } from '../common/records.ts'
import { redraw } from './frame.ts'
import { askHost } from './host.ts'
import { askAboutSheet, editSheet, project } from './open-project.ts'
import { currentJoint, currentSheet, selectJoint } from './selection.ts'
import { tellWorking } from './working.ts'

type AskSheet = (sheet: WeldMapDrawing, settings: WeldMapSettings) => Promise<WeldMapDrawing>

const detect: AskSheet = (sheet, settings) => askHost('wm:iso:detect', sheet, settings)

/** Has the host change a sheet, as one step. False when the project was closed meanwhile. */
export async function workOn(id: string, what: string, ask: AskSheet): Promise<boolean> {
  const sheet = project?.drawings.find(one => one.id === id)
  if (!sheet) return false
  const working = tellWorking(what, askAboutSheet(sheet, true, ask))
  void redraw()
  const answer = await working.finally(redraw)
  if (answer) editSheet(id, edited => void Object.assign(edited, answer))
  return answer !== undefined
}

export async function detectAgain(): Promise<void> {
  const sheet = currentSheet()
  if (!sheet) return
  const question =
    'Find the joints on this sheet again? Joints you added by hand are kept; automatic joints and their edits are replaced.'
  const isEmpty = sheet.joints.every(({ deleted }) => deleted)
  if (!isEmpty && !(await askConfirm(question))) return
  if (!(await workOn(sheet.id, 'Reading the drawing…', detect))) return
  selectJoint('')
  toast('Done')
}

/** Along the pipe, from one of the joints or the usual start. */
export async function renumber(start: string): Promise<boolean> {
  const sheet = currentSheet()
  const ask: AskSheet = (sent, settings) => askHost('wm:iso:reorder', sent, settings, start)
  return sheet !== undefined && workOn(sheet.id, 'Following the pipe…', ask)
}

export async function renumberSheet(): Promise<void> {
  const start = currentJoint()?.id ?? ''
  if (await renumber(start)) toast(start ? 'Renumbered from the selected joint' : 'Renumbered along the pipe')
}
