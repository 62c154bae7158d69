// Where a finished paper takes effect: an approved WPS in the WPS register, a passed test in the welder's record.
// The weld log checks against them from then on.
import { today } from '../../../base/kernel/common/days.ts'
import { isEarlier } from '../../../base/kernel/common/revisions.ts'
import { nameKey, plural } from '../../../base/kernel/common/text.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { askConfirm } from '../../../base/page/dialogs.ts'
import { showUndo, toast } from '../../../base/page/toast.ts'
import { stampKey } from '../../../trade/typed-values.ts'
import { approver } from '../../quality/window/user.ts'
import type { QualificationRow } from '../../welding/common/records.ts'
import { holderOf } from '../../welding/common/stamp-holder.ts'
import { replacedBy } from '../../welding/common/wps-revisions.ts'
import { missingPqrResults, missingResults } from '../common/coupon-tests.ts'
import { missingLimit, registerRow, withTest } from '../common/filing.ts'
import { withRevision } from '../common/numbering.ts'
import type { Problem } from '../common/problems.ts'
import type { PqrRecord, WpsDocRecord } from '../common/records.ts'
import { basisOf } from '../common/wps-checks.ts'
import { problemsOf } from './panel.ts'
import { openPaper, supportingPqrs } from './papers.ts'

/**
 * Approval runs in two halves around the dialog: before it the open WPS is only read, after it the
 * record is found afresh and changed. Listed problems can be overruled by the user, but a WPS with
 * neither a valid basis nor a PQR is turned away.
 */
async function approve(): Promise<void> {
  const asked = openPaper('wps')
  if (!asked) return
  const pqrs = supportingPqrs(asked)
  // A basis counts only under its own code: a WPS marked prequalified whose code is now ASME gives
  // '' here and needs a PQR like any other.
  if (!basisOf(asked) && pqrs.length === 0) {
    return toast('Attach the supporting PQR, or set "Qualified by" to an SWPS or prequalified WPS')
  }
  // With a basis the PQRs do not carry the WPS, so their problems are left out.
  const problems = [
    ...problemsOf('wps', asked),
    ...(basisOf(asked) ? [] : pqrs.flatMap(problemsOfPqr)),
    ...db.wpsdocs
      .filter(other => wouldBeReplaced(other, asked))
      .map(other => ({
        text: `${withRevision(other)} is approved already, and this one would take its place in the register.`,
      })),
  ]
  if (!(await isAccepted('This WPS has', problems, 'Approve anyway'))) return
  // The dialog may have stood open for long and the record been deleted meanwhile, so it is looked
  // up again by id before anything changes.
  const wps = db.wpsdocs.find(({ id }) => id === asked.id)
  if (!wps) return
  takeUndo('WPS approved')
  wps.status = 'Approved'
  // A name or date typed beforehand stays; only an empty one is filled.
  wps.approvedBy ||= approver()
  wps.approvedDate ||= today()
  const row = registerRow(wps, supportingPqrs(wps))
  // The row this WPS wrote earlier is sought first, so that a WPS whose number has changed updates
  // its own row instead of adding a second. Failing that, a row of the same number is taken over.
  const known =
    db.wps.find(({ builderId }) => builderId === wps.id) ??
    db.wps.find(({ number }) => nameKey(number) === nameKey(wps.number))
  // Arguments are worked out before Object.assign runs, so replacedBy still sees the old row. The
  // new row is applied last and wins where both set a field.
  const registered = Object.assign(known ?? { id: uid() }, known && replacedBy(known, row.revision), row)
  if (!known) db.wps.push(registered)
  commit(wps, registered)
  showUndo(`${withRevision(wps)} approved and in the WPS register — the weld log now checks against it`)
}

/** An older revision, or another WPS of the same number, must not slip in for the approved one. */
const wouldBeReplaced = (other: WpsDocRecord, { id, number, rev }: WpsDocRecord): boolean =>
  other.id !== id &&
  other.status === 'Approved' &&
  nameKey(other.number) === nameKey(number) &&
  !isEarlier(other.rev || '0', rev || '0')

/** Of one that is not qualified the WPS says so itself. */
const problemsOfPqr = (pqr: PqrRecord): Problem[] =>
  pqr.result === 'Accepted'
    ? [...problemsOf('pqr', pqr), ...untested(missingPqrResults(pqr))].map(({ text }) => ({
        text: `${pqr.number}: ${text}`,
      }))
    : []

/**
 * No field is given, as these texts are only listed in the dialog.
 */
const untested = (missing: string[]): Problem[] => missing.map(text => ({ text }))

/**
 * With no problems it answers true at once, without a dialog.
 */
async function isAccepted(has: string, problems: Problem[], ok: string): Promise<boolean> {
  if (problems.length === 0) return true
  const list = problems.map(({ text }) => text).join('\n')
  return askConfirm(`${has} ${plural(problems.length, 'problem')}:\n\n${list}\n\n${ok}?`, { ok })
}

async function fileTest(): Promise<void> {
  const asked = openPaper('wpq')
  if (!asked) return
  // The stamp comes first because the welder is found by it. Unlike the problems below, a missing
  // stamp or limit cannot be overruled.
  const missing = stampKey(asked.stamp) ? missingLimit(asked) : 'welder stamp'
  if (missing) return toast(`Enter the ${missing} first`)
  const holder = holderOf({ stamp: asked.stamp, name: asked.welderName }, db.welders)
  const problems = [
    ...problemsOf('wpq', asked),
    ...untested(missingResults(asked)),
    ...(holder ? [{ text: `${holder}.` }] : []),
  ]
  if (!(await isAccepted('This test has', problems, 'File anyway'))) return
  const test = db.wpqs.find(({ id }) => id === asked.id)
  if (!test) return
  takeUndo('Welder test filed')
  const stamp = stampKey(test.stamp)
  // Both sides go through stampKey, so a stamp written differently but with the same key finds the
  // same welder instead of adding another.
  const known = db.welders.find(welder => stampKey(welder.stamp) === stamp)
  const welder = known ?? {
    id: uid(),
    stamp,
    name: test.welderName ?? '',
    company: test.company ?? '',
    quals: [],
  }
  welder.quals = withTest(welder.quals, test)
  if (!known) db.welders.push(welder)
  test.filed = true
  // The stamp was corrected since: who did not weld the coupon is not qualified by it.
  const isOfTest = ({ builderId }: QualificationRow) => builderId === test.id
  // Say the test was filed under D101 and its stamp then corrected to D102: filing again gives
  // D102 the rows and takes from D101 those with this test's id, leaving his other qualifications
  // alone.
  const others = db.welders.filter(other => other !== welder && other.quals.some(isOfTest))
  for (const other of others) other.quals = other.quals.filter(row => !isOfTest(row))
  commit(test, welder, others)
  showUndo(`Welder ${welder.stamp}'s qualifications updated from ${test.number} — continuity starts from ${test.date}`)
}

/**
 * The names must match the data-act of the buttons in the editor's heading.
 */
export function installApproval(): void {
  EXT.actions['wb-approve'] = approve
  EXT.actions['wb-to-welder'] = fileTest
}
