// What the main window tells the builder of the open project's weld log, and how the builder's joints get into it.
import { db, proj } from '../../../base/kernel/window/database.ts'
import { answer } from '../../../base/kernel/window/host.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { whyNotSaved } from '../../../base/kernel/window/rights.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { showUndo } from '../../../base/page/toast.ts'
import { pWelds } from '../../welding/window/weld-list.ts'
import type { HandOff } from '../common/hand-off.ts'
import { logRowOf } from '../common/own-weld-log.ts'
import { takeJoints } from '../common/take-joints.ts'

function takeIn(handOff: HandOff): string {
  // Both refusals come before anything is touched: first the right to change welds, then whether
  // the open project is still the one the joints were meant for.
  const refused = whyNotSaved('welds')
  if (refused) throw new Error(refused)
  const project = proj()
  if (project.id !== handOff.to) throw new Error(`Another project was opened meanwhile: ${project.name}. Send again.`)
  // Handed over rather than called here, so that a hand-off which is refused above leaves no step
  // to undo.
  const beforeChange = () => takeUndo('joints from the weld map')
  const { changed, said } = takeJoints(handOff, { project, welds: db.welds, newId: uid, beforeChange })
  // When nothing changed there is nothing to commit or undo, but the caller still gets the
  // message.
  if (changed.length > 0) {
    commit(changed)
    showUndo(said)
  }
  return said
}

export function installWeldLog(): void {
  // Project and welds are looked up at each question, so the answer follows whichever project is
  // open then.
  answer('weld-log:target', () => ({ id: proj().id, name: proj().name, welds: pWelds().length }))
  answer('weld-log:rows', () => ({ name: proj().name, rows: pWelds().map(logRowOf) }))
  answer('weld-log:take', takeIn)
}
