// What the buttons of a paper do: open and leave it, add and remove rows, a new revision, its PDF, deleting.
import { today } from '../../../base/kernel/common/days.ts'
import { nextInOrder, nextRevision } from '../../../base/kernel/common/revisions.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { deleteRecords } from '../../../base/kernel/window/record-editor.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { commit, drawFromTop } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { askConfirm } from '../../../base/page/dialogs.ts'
import { showUndo, toast } from '../../../base/page/toast.ts'
import { savePaper } from '../../../base/reports/window/report-page.ts'
import { withRevision } from '../common/numbering.ts'
import type { PqrRecord, WpsDocRecord } from '../common/records.ts'
import { blankProc } from '../common/templates.ts'
import { wbFillFromPqr } from '../common/wps-from-pqr.ts'
import { add } from './new-paper.ts'
import {
  anyOpenPaper,
  type Kind,
  nameRows,
  openPaper,
  type PaperOf,
  showList,
  showPaper,
  supportingPqrs,
  WB_LIST,
  wb,
  withdrawApproval,
} from './papers.ts'
import { printedPqr } from './print/pqr.ts'
import { printedWpq } from './print/wpq.ts'
import { printedWps } from './print/wps.ts'

/**
 * Connects the buttons of the procedure builder to what they do to the open paper. Handlers find
 * that paper through the shared wb state at the moment of the click, and give up quietly if it is
 * gone. Edits withdraw an approval before the record is committed; refilling and removing a row
 * also call takeUndo before they touch anything. Moves between list and paper change wb first and
 * then draw, because showList and showPaper do not draw.
 */
const PRINTED: { [K in Kind]: (paper: PaperOf[K]) => string } = {
  wps: wps => printedWps(wps, supportingPqrs(wps)),
  pqr: printedPqr,
  wpq: printedWpq,
}

/** The page of a paper as it is printed. */
const printed = <K extends Kind>(paper: PaperOf[K], kind: K): string => PRINTED[kind](paper)

async function savePdf(): Promise<void> {
  const paper = anyOpenPaper()
  if (!paper || !wb.kind) return
  // A WPS is named with its revision, so the PDFs of two revisions do not share a file name.
  const number = wb.kind === 'wps' ? withRevision(paper as WpsDocRecord) : paper.number
  await savePaper(`${number}.pdf`, printed(paper, wb.kind))
}

/** Changes the open paper, if it is still there. */
const change = (how: (paper: PaperOf[Kind], button: HTMLElement) => void) => (button: HTMLElement) => {
  const paper = anyOpenPaper()
  if (!paper) return
  withdrawApproval(paper)
  how(paper, button)
  // Rows added by the change have no id yet. They get one here, ahead of the commit.
  nameRows(paper)
  commit(paper)
}

async function refill(): Promise<void> {
  const asked = openPaper('wps')
  const pqr = asked && supportingPqrs(asked)[0]
  if (!pqr) return toast('Pick a supporting PQR first')
  const question = `Refill this WPS from ${pqr.number}? Your edits to these fields are replaced.`
  if (!(await askConfirm(question, { ok: 'Refill' }))) return
  // The question is awaited, and meanwhile the paper may have been closed or its PQRs changed.
  // Both are looked up again, so the refill acts on what is there now.
  const wps = openPaper('wps')
  const source = wps && supportingPqrs(wps)[0]
  if (!source) return
  takeUndo('Refilled')
  withdrawApproval(wps)
  wbFillFromPqr(wps, source)
  commit(wps)
  showUndo(`Refilled from ${source.number}`)
}

function startRevision(): void {
  const wps = openPaper('wps')
  if (!wps) return
  const last = wps.rev || '0'
  // A blank revision counts as 0. The second rule is the fallback when the first yields nothing.
  const rev = nextInOrder(last) || nextRevision(last)
  // A deep copy, so that editing the rows of the new revision leaves those of the old one as they
  // were.
  const copy = structuredClone(wps)
  add('wps', { ...copy, id: uid(), rev, status: 'Draft', date: today(), approvedBy: '', approvedDate: '' })
  toast(`Revision ${rev} started`)
}

function removeRow(list: 'processes' | 'tension' | 'bends', at: number, said: string): void {
  const paper = anyOpenPaper() as PqrRecord | undefined
  // Also stops an index that is not a number: splice would read NaN as 0 and remove the first row.
  if (!paper?.[list]?.[at]) return
  takeUndo(said)
  withdrawApproval(paper)
  paper[list].splice(at, 1)
  commit(paper)
  showUndo(said)
}

export function installPaperActions(): void {
  Object.assign(EXT.actions, {
    'wb-tab': ({ dataset }: HTMLElement) => {
      showList(dataset.v as Kind)
      drawFromTop()
    },
    'wb-open': ({ dataset }: HTMLElement) => {
      showPaper(wb.tab, dataset.id ?? '')
      drawFromTop()
    },
    'wb-back': () => {
      showList(wb.tab)
      drawFromTop()
    },
    'wb-del': () => {
      if (!wb.kind) return
      // Taken before showList, which empties wb.id; the deletion would otherwise get an empty id.
      const { kind, id } = wb
      showList(kind)
      deleteRecords(WB_LIST[kind], [id], 'Deleted')
    },
    'wb-copy': startRevision,
    'wb-pdf': savePdf,
    'wb-fill': refill,
    'wb-pqr': change((paper, { dataset }) => {
      const wps = paper as WpsDocRecord
      const { pqrIds = [] } = wps
      const id = dataset.id ?? ''
      // Clicking toggles, and a PQR chosen again goes to the end. From a, b, two clicks on a give
      // b, a, and a refill now starts from b.
      wps.pqrIds = pqrIds.includes(id) ? pqrIds.filter(other => other !== id) : [...pqrIds, id]
    }),
    'wb-proc-add': change(paper => {
      paper.processes.push(wb.kind === 'wpq' ? { process: 'SMAW' } : blankProc('SMAW'))
    }),
    'wb-proc-rm': ({ dataset }: HTMLElement) => {
      // The last process stays, so the paper keeps at least one row.
      if (anyOpenPaper()?.processes.length !== 1) removeRow('processes', Number(dataset.i), 'Process removed')
    },
    'wb-row-add': change((paper, { dataset }) => {
      const list = dataset.v as 'tension' | 'bends'
      const tests = paper as PqrRecord
      tests[list] = [...(tests[list] ?? []), {}]
    }),
    'wb-row-rm': ({ dataset }: HTMLElement) =>
      removeRow(dataset.v as 'tension' | 'bends', Number(dataset.i), 'Test removed'),
  })
}
