// A weld that is cut out and welded anew, where the user types it into the weld's form.
import { db, proj } from '../../../base/kernel/window/database.ts'
import { idsByName } from '../../../base/kernel/window/ids.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { saveTyped } from '../../welding/window/weld-drawer.ts'
import { endCutOuts, isMadeByOthers, isMadeLongAfter, logInPlaceOf } from '../common/cut-outs.ts'

export function installTypedCutOuts(): void {
  saveTyped.extend(next => (weld, typed) => {
    const isAnew = isMadeByOthers(weld, typed) || isMadeLongAfter(weld, typed)
    if (isAnew) takeUndo(`Weld ${weld.weldNo} made anew`)
    const saved = isAnew ? logInPlaceOf(proj(), weld, typed.weldDate!, addWeld) : weld
    // What the user left as it stood in the form holds for the new weld, too.
    const { wps, welders } = weld
    const changed = next(saved, isAnew ? { wps, welders, ...typed } : typed)
    return [...changed, ...(isAnew ? [weld] : []), ...endCutOuts(proj(), changed, db.welds)]
  })
}

/** A colleague who logs it at the same time, or imports a log with it, adds no second one. */
function addWeld(values: Partial<WeldRecord>): WeldRecord {
  const { id: projectId } = proj()
  const { drawing, sheet, weldNo } = values
  const weld = { ...values, id: idsByName(db.welds)(projectId, drawing, sheet, weldNo), projectId }
  db.welds.push(weld)
  return weld
}
