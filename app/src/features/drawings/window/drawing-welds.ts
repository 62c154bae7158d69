// The welds that stand on each drawing.
import { mine } from '../../../base/kernel/window/database.ts'
import { memoData } from '../../../base/kernel/window/flags.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { pWelds } from '../../welding/window/weld-list.ts'
import { drawingFinder, isOnOldRev } from '../common/drawings.ts'
import type { DrawingRecord } from '../common/records.ts'

interface WeldsOn {
  count: number
  old: WeldRecord[]
}

/**
 * Shared by every drawing without welds, so callers must not add to it.
 */
const NONE: WeldsOn = { count: 0, old: [] }

/** The project's welds on a drawing, and those recorded on an older revision. */
export const weldsOn = ({ id }: DrawingRecord): WeldsOn => memoData('welds on drawings', countWelds).get(id) ?? NONE

/**
 * One pass over the welds serves all drawings. Two welds on ISO_1, one at revision 1 and one
 * without a revision, give count 2 and one old when the drawing is at 2. Welds on unregistered
 * drawings are left out.
 */
function countWelds(): Map<string, WeldsOn> {
  const drawingOf = drawingFinder(mine('drawings'))
  const found = new Map<string, WeldsOn>()
  for (const weld of pWelds()) {
    const drawing = drawingOf(weld.drawing)
    if (!drawing) continue
    const welds = found.get(drawing.id) ?? { count: 0, old: [] }
    found.set(drawing.id, welds)
    welds.count++
    if (isOnOldRev(weld, drawing)) welds.old.push(weld)
  }
  return found
}
