// The procedure builder: PQRs, WPSs and welder tests, from the coupon to the registers.
import { EXT } from '../../kernel/window/registry.ts'
import type { Html } from '../../page/html.ts'
import { installApproval } from './approval.ts'
import { editor, installEditor } from './editor.ts'
import { installNewPaper } from './new-paper.ts'
import { installPaperActions } from './paper-actions.ts'
import { anyOpenPaper, showList, wb } from './papers.ts'
import { wbList } from './procedure-list.ts'

/**
 * An open paper takes the whole screen with its editor. Without one, or without a kind, showList
 * is called with the current tab before the list is drawn.
 */
function proceduresView(): Html {
  const paper = anyOpenPaper()
  if (paper && wb.kind) return editor(wb.kind, paper)
  showList(wb.tab)
  return wbList()
}

/**
 * Enters the lists and the view in the shared EXT registry, then lets the other parts of the
 * builder install themselves.
 */
export function installProcedures(): void {
  Object.assign(EXT.lists, { pqrs: {}, wpsdocs: {}, wpqs: {} })
  EXT.views.procedures = {
    draw: proceduresView,
    label: 'Procedure builder',
    icon: 'procedures',
    section: 'Welding QC',
    place: 70,
  }
  installNewPaper()
  installEditor()
  installPaperActions()
  installApproval()
}
