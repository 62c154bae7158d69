// A spool on hold: nobody is kept from signing, but whoever does is asked first. The history keeps every hold.
import { today } from '../../../base/kernel/common/days.ts'
import { askFields } from '../../../base/kernel/window/ask-fields.ts'
import { mine } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { askConfirm } from '../../../base/page/dialogs.ts'
import { part } from '../../../base/page/dom.ts'
import { myName } from '../../quality/window/user.ts'
import type { SpoolRecord } from '../common/records.ts'

const find = (id = ''): SpoolRecord | undefined => mine('spools').find(spool => spool.id === id)

async function placeOnHold(id?: string): Promise<void> {
  const answer = await askFields<{ reason: string }>({
    title: `Place spool ${find(id)?.spoolNo} on hold`,
    fields: [{ k: 'reason', label: 'Reason (e.g. NCR-014, missing MTR, drawing revision)', full: true }],
    saveLabel: 'Place on hold',
    isThere: () => find(id) !== undefined,
    check: ({ reason }) => (reason ? undefined : { reason: 'Enter a reason' }),
  })
  const spool = find(id)
  if (!answer || !spool) return
  spool.hold = { on: true, reason: answer.reason, by: myName(), date: today() }
  commit(spool)
  // The button that held it releases it now: a second Enter would.
  part('main').focus({ preventScroll: true })
}

async function release(id?: string): Promise<void> {
  const isSure = await askConfirm(`Release the hold on spool ${find(id)?.spoolNo}?`)
  const spool = find(id)
  // A colleague may have released it, or placed it anew for another reason.
  if (!isSure || !spool?.hold?.on) return
  spool.holdHistory = [...(spool.holdHistory ?? []), { ...spool.hold, released: today(), releasedBy: myName() }]
  spool.hold = { on: false }
  commit(spool)
}

export function installSpoolHold(): void {
  EXT.actions['sp-hold'] = ({ dataset }) => placeOnHold(dataset.id)
  EXT.actions['sp-release'] = ({ dataset }) => release(dataset.id)
}
