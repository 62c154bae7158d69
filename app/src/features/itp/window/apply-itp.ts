// Records the client's approval of a plan, and makes a plan the project's own.
import { today } from '../../../base/kernel/common/days.ts'
import { askFields } from '../../../base/kernel/window/ask-fields.ts'
import { db, proj } from '../../../base/kernel/window/database.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { askConfirm } from '../../../base/page/dialogs.ts'
import { showUndo } from '../../../base/page/toast.ts'
import { needSig } from '../../quality/window/signatures.ts'
import { signFlow } from '../../quality/window/signing.ts'
import { withItpLine } from '../common/plan-line.ts'
import type { ItpRecord } from '../common/records.ts'
import { isApplied, it, onItp, overtaken } from './itp-state.ts'
import { closeSubmittals } from './submittal.ts'

interface Approval {
  approvedBy: string
  approvedDate: string
  note: string
}

/**
 * Keeps the id, revision and status the plan had on opening and passes them to overtaken at each
 * later check, because the plan can change while a dialog waits for the user.
 */
async function approve({ id, docNo, rev, status }: ItpRecord): Promise<void> {
  const approval = await askFields<Approval>({
    title: 'Mark ITP approved',
    fields: [
      { k: 'approvedBy', label: 'Approved by (client name)' },
      { k: 'approvedDate', label: 'Date', type: 'date' },
      { k: 'note', label: 'Approval reference / comments', type: 'textarea', full: true },
    ],
    values: { approvedDate: today() },
    check(typed) {
      // A missing name is reported first. Once there is a name, overtaken supplies the message if
      // the plan has moved on. Both appear at the name field, and undefined lets the form be
      // saved.
      const approvedBy = typed.approvedBy ? overtaken({ id, rev, status }) : 'Who approved it?'
      return approvedBy ? { approvedBy } : undefined
    },
    saveLabel: 'Approve',
  })
  if (!approval) return
  // Last, so that nobody has signed for an approval that was cancelled.
  const meaning = `ITP ${docNo} rev ${rev} approved`
  const isOpen = () => !overtaken({ id, rev, status })
  if (needSig('itpApprove') && !(await signFlow({ type: 'itp', id, meaning, isOpen }))) return
  // Looked up again after the dialogs. The record passed in may be out of date by now, and a plan
  // that has gone ends the approval here.
  const itp = db.itps.find(itp => itp.id === id)
  if (!itp) return
  const { approvedBy, approvedDate, note } = approval
  Object.assign(itp, { status: 'approved', approvedBy, approvedDate })
  // The reference is optional. "A. Client" with an empty note gives "Approved by A. Client", and
  // with the note "Letter 5" it gives "Approved by A. Client — Letter 5".
  const said = `Approved by ${approvedBy}${note && ` — ${note}`}`
  itp.history.push({ rev: itp.rev, status: 'approved', date: approvedDate, note: said })
  // Follows the assignment above, so that the project's text is written from the approved record.
  if (isApplied(itp)) writeInPlan(itp)
  commit(itp, proj(), ...closeSubmittals(itp, approvedDate, 'Approved'))
}

async function apply({ id, status }: ItpRecord): Promise<void> {
  const question = 'This ITP is not approved by the client yet. Apply it to the project anyway?'
  // An approved plan skips the question. With any other status, declining leaves everything
  // unchanged.
  if (status !== 'approved' && !(await askConfirm(question))) return
  const itp = db.itps.find(itp => itp.id === id)
  if (!itp) return
  // Must precede the first change, or the undo point would already contain the newly applied plan.
  takeUndo('ITP applied to the project')
  proj().itpId = id
  itp.applied = today()
  // Repeats the current status, so applying an approved plan leaves two "approved" entries in a
  // row.
  itp.history.push({ rev: itp.rev, status: itp.status, date: today(), note: 'Applied to the project' })
  writeInPlan(itp)
  it.tab = 'holds'
  commit(itp, proj())
  showUndo(`${itp.docNo} Rev ${itp.rev} is now the project ITP — hold points are in the register`)
}

/**
 * Changes the project in place without committing it, so both callers pass proj() to commit
 * afterwards.
 */
function writeInPlan(itp: ItpRecord): void {
  const project = proj()
  project.plan ??= {}
  project.plan.inspection = withItpLine(project.plan.inspection ?? '', itp)
}

export function installApplyItp(): void {
  onItp('itp-approve', approve)
  onItp('itp-apply', apply)
}
