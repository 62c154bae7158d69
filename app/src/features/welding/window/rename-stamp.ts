// A welder's stamp that was corrected: his welds and continuity entries name him by it, and would know nobody.
import { plural } from '../../../base/kernel/common/text.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { askConfirm } from '../../../base/page/dialogs.ts'
import { showUndo } from '../../../base/page/toast.ts'
import { renamed, stampKey, weldersOf } from '../../../trade/typed-values.ts'

/** Answers whether they were renamed. He may also have got a new stamp, and made his earlier welds under the old one. */
export async function renameStamp(before: string, now: string): Promise<boolean> {
  const isOld = (stamp: string) => stampKey(stamp) === stampKey(before)
  const welds = () => db.welds.filter(({ welders }) => weldersOf(welders).some(isOld))
  const entries = () => db.continuity.filter(({ stamp }) => isOld(stamp))
  const [count, uses] = [welds().length, entries().length]
  if (count + uses === 0 || db.welders.some(({ stamp }) => isOld(stamp))) return false
  const what = [count > 0 && plural(count, 'weld'), uses > 0 && plural(uses, 'continuity entry', 'continuity entries')]
  const named = what.filter(Boolean).join(' and ')
  const isWanted = await askConfirm(
    `${named} ${count + uses === 1 ? 'carries' : 'carry'} the stamp ${before}. Put ${now} there, too?`,
    {
      ok: `Rename to ${now}`,
      cancel: `Leave ${before}`,
    },
  )
  if (!isWanted) return false
  takeUndo(`Stamp ${before} renamed`)
  const [changedWelds, changedEntries] = [welds(), entries()]
  for (const weld of changedWelds) weld.welders = renamed(weld.welders ?? '', stamp => (isOld(stamp) ? now : stamp))
  for (const entry of changedEntries) entry.stamp = now
  commit(changedWelds, changedEntries)
  showUndo(`${before} is now ${now} on ${named}`)
  return true
}
