// The procedure builder: PQRs, WPSs and welder tests, from the coupon to the registers.
import { db } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { headButtons } from '../../../base/kernel/window/screen.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { toast } from '../../../base/page/toast.ts'
import { welderFlags, wpsFlags } from '../common/register-checks.ts'
import { installApproval } from './approval.ts'
import { editor, installEditor } from './editor.ts'
import { installNewPaper } from './new-paper.ts'
import { installPaperActions } from './paper-actions.ts'
import { anyOpenPaper, showList, WB_NAME, wb } from './papers.ts'
import { installPqrReview } from './pqr-review.ts'
import { wbList } from './procedure-list.ts'

/**
 * Draws the editor when the open paper is found, otherwise the list. A kind without a paper means
 * that the paper went away while it was open, which the user is told before showList resets the
 * view.
 */
function proceduresView(): Html {
  const paper = anyOpenPaper()
  if (paper && wb.kind) return editor(wb.kind, paper)
  if (wb.kind) toast(`This ${WB_NAME[wb.kind]} was deleted meanwhile`)
  showList(wb.tab)
  return wbList()
}

export function installProcedures(): void {
  // These fields are read elsewhere without a check, as in coupon.thk, base1.spec or
  // processes.map, so a record of each list has to have them even when they are empty.
  EXT.lists.pqrs = { always: { number: '', processes: [], base1: {}, base2: {}, coupon: {} } }
  EXT.lists.wpsdocs = { always: { number: '', processes: [] } }
  EXT.lists.wpqs = { always: { number: '', processes: [], coupon: {} } }
  EXT.views.procedures = {
    draw: proceduresView,
    label: 'Procedure builder',
    icon: 'procedures',
    section: 'Welding QC',
    place: 70,
    back: 'wb-back',
  }
  // Passed as functions, so that the registers are read when the flags are asked for and not once
  // at installation.
  EXT.flags.push(
    () => welderFlags(db.welders, db.wpqs),
    () => wpsFlags(db.wps, db),
  )
  // On any screen but the WPS register this gives false, and no buttons.
  headButtons.add(
    screen =>
      screen === 'wps' &&
      html`<button class="button" data-act="pqr-upload" title="Read PQRs into the procedure builder, where their qualified ranges are worked out">Upload PQR PDFs</button>
        <button class="button" data-act="wps-preapproved">Add pre-approved WPS</button>`,
  )
  installNewPaper()
  installEditor()
  installPaperActions()
  installApproval()
  installPqrReview()
}
