// Selects the welds that the project's rules still want examined.
import { plural } from '../../../base/kernel/common/text.ts'
import { command } from '../../../base/kernel/window/commands.ts'
import { db, proj } from '../../../base/kernel/window/database.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { extendable } from '../../../base/page/extendable.ts'
import { showUndo, toast } from '../../../base/page/toast.ts'
import { autoSelect } from '../common/nde-selection.ts'
import type { WeldRecord } from '../common/records.ts'

/** Marks the picks on the open project's welds, and answers those welds. */
export function selectWelds(random?: () => number): WeldRecord[] {
  const byId = new Map(db.welds.map(weld => [weld.id, weld]))
  return autoSelect(db, proj().id, random).flatMap(({ weldId, ...pick }) => {
    const weld = byId.get(weldId)
    return weld ? [Object.assign(weld, pick, { ndeSelected: true })] : []
  })
}

/** Selects what other rules than those of the lots still want examined, and answers those welds. */
export const selectMore = extendable((): WeldRecord[] => [])

export function installAutoSelect(): void {
  const run = () => {
    const picked = [...selectWelds(), ...selectMore()]
    if (picked.length === 0) return toast('NDE selection already meets the project rules')
    // Not before: without picks it would stand for whatever changes next.
    takeUndo('Automatic NDE selection')
    const progressive = picked.filter(weld => weld.ndeTier).length
    commit(picked)
    showUndo(
      `Selected ${plural(picked.length, 'weld')} for NDE${progressive > 0 ? ` (${progressive} progressive)` : ''}`,
    )
  }
  command({ name: 'autoselect', label: 'Auto-select welds for NDE', icon: 'lots', place: 20, run })
}
