// Says so at once when a record is changed that somebody has signed, in projects that ask for it.
import { db, proj } from '../../../base/kernel/window/database.ts'
import { toast } from '../../../base/page/toast.ts'
import { AUDIT_COLLS } from '../common/audited.ts'
import { fieldOf } from '../common/field-changes.ts'
import { whenLogged } from './audit-trail.ts'
import { VOLATILE } from './signatures.ts'

export function installSignedChanges(): void {
  whenLogged.extend(next => entries => {
    next(entries)
    if (!proj().settings.sigs?.lockSigned) return
    const signed = new Set(db.signatures.map(({ recId }) => recId))
    const found = entries.find(
      ({ recId = '', changes = [] }) =>
        signed.has(recId) && changes.some(change => !VOLATILE.includes(fieldOf(change))),
    )
    if (!found) return
    const name = `${AUDIT_COLLS[found.coll]?.name} ${found.label}`
    // After the message of the change itself.
    setTimeout(() => toast(`${name} has been signed — check whether it needs re-signing`), 300)
  })
}
