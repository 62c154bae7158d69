// The plan's own particulars, its revisions, and what it leaves when it is deleted.
import { today } from '../../../base/kernel/common/days.ts'
import { nextRevision } from '../../../base/kernel/common/revisions.ts'
import { askFields } from '../../../base/kernel/window/ask-fields.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { editRecord, type FieldDef } from '../../../base/kernel/window/record-editor.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { showUndo } from '../../../base/page/toast.ts'
import { exportX } from '../../../base/reports/window/export.ts'
import { savePaper } from '../../../base/reports/window/report-page.ts'
import type { ItpRecord } from '../common/records.ts'
import { itpHtml, itpSheets } from './itp-report.ts'
import { onItp, overtaken } from './itp-state.ts'

const DETAILS: readonly FieldDef<ItpRecord>[] = [
  { k: 'docNo', label: 'ITP number' },
  { k: 'rev', label: 'Revision' },
  { k: 'title', label: 'Title', full: true },
  { k: 'clientEmail', label: 'Client email (To)' },
  { k: 'cc', label: 'Cc' },
]

/**
 * The undo point is taken before anything is removed, so that it covers the plan, its hold points
 * and the links from projects together. Every project is checked, not just the open one, so that
 * none keeps the id of a deleted plan.
 */
function deleteItp(id: string): void {
  takeUndo('ITP deleted')
  db.itps = db.itps.filter(itp => itp.id !== id)
  db.holds = db.holds.filter(({ itpId }) => itpId !== id)
  for (const project of db.projects) if (project.itpId === id) project.itpId = ''
  commit()
  showUndo('ITP deleted')
}

/**
 * Turns an issued or approved plan back into a draft under the next revision, in the same record:
 * the id stays, and with it the mail thread and the project's link.
 */
async function revise({ id, rev, status }: ItpRecord): Promise<void> {
  const values = await askFields<{ note: string }>({
    title: 'New revision',
    fields: [{ k: 'note', label: 'Reason for revision', type: 'textarea', full: true }],
    // A reason is required, and then overtaken compares against the revision and status from when
    // the form opened.
    check(typed) {
      const note = typed.note ? overtaken({ id, rev, status }) : 'Give the reason'
      return note ? { note } : undefined
    },
    saveLabel: 'Start revision',
  })
  const itp = db.itps.find(itp => itp.id === id)
  if (!values || !itp) return
  itp.rev = nextRevision(itp.rev)
  itp.status = 'draft'
  // The marks of what the client changed belong to the revision before, so they are dropped; the
  // client's inspection points themselves stay in the rows.
  itp.rows = itp.rows.map(({ clientChanged: _, ...row }) => row)
  // The first entry of the new revision, whose date itpHtml prints beside the preparer's name.
  itp.history.push({ rev: itp.rev, status: 'draft', date: today(), note: values.note })
  commit(itp)
}

const nameOf = ({ docNo, rev }: ItpRecord): string => `${docNo} Rev ${rev}`

export function installItpRecords(): void {
  // Deleting is reached through this editor, which is handed deleteItp.
  onItp('itp-details', ({ id }) =>
    editRecord({ list: 'itps', id, title: 'ITP details', fields: DETAILS, remove: deleteItp }),
  )
  onItp('itp-revise', revise)
  // Both exports use the same builders as the e-mail to the client.
  onItp('itp-xlsx', itp => exportX(nameOf(itp), itpSheets(itp)))
  onItp('itp-pdf', itp => savePaper(`${nameOf(itp)}.pdf`, itpHtml(itp), true))
}
