// A new revision of a drawing: issued with its file, and the welds of the one before checked against it.
import { today } from '../../../base/kernel/common/days.ts'
import { nextInOrder } from '../../../base/kernel/common/revisions.ts'
import { plural } from '../../../base/kernel/common/text.ts'
import { askFields } from '../../../base/kernel/window/ask-fields.ts'
import { mine } from '../../../base/kernel/window/database.ts'
import { askHost } from '../../../base/kernel/window/host.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { askConfirm } from '../../../base/page/dialogs.ts'
import { html } from '../../../base/page/html.ts'
import { showUndo } from '../../../base/page/toast.ts'
import { supersede } from '../common/drawings.ts'
import { DRAW_STATUS, type DrawingRecord } from '../common/records.ts'
import { weldsOn } from './drawing-welds.ts'

/**
 * Looked up afresh after each wait, because a colleague may have changed or deleted the record
 * while a dialog was open.
 */
const find = (id: string): DrawingRecord | undefined => mine('drawings').find(drawing => drawing.id === id)

interface Revision {
  rev: string
  revDate: string
  status: string
  note: string
}

/**
 * Nothing is changed until the dialog is answered and the drawing is found again. The revision is
 * committed before the file is asked for, so declining the file leaves it issued with an empty
 * doc.
 */
async function issueRevision(id: string): Promise<void> {
  const before = find(id)
  if (!before) return
  const revision = await askFields<Revision>({
    title: `New revision of ${before.number}`,
    fields: [
      { k: 'rev', label: 'New revision' },
      { k: 'revDate', label: 'Revision date', type: 'date' },
      { k: 'status', label: 'Status', type: 'select', options: DRAW_STATUS },
      { k: 'note', label: 'What changed', type: 'textarea', full: true },
    ],
    values: { rev: nextInOrder(before.rev), revDate: today(), status: before.status || 'IFC' },
    extra: html`<p class="muted">The current revision moves to the history. Welds recorded on the older revision are flagged until they are checked against the new one. You can attach the new drawing file next.</p>`,
    saveLabel: 'Issue revision',
    // Lets the dialog end when the drawing disappears while it is open.
    isThere: () => find(id) !== undefined,
    // Compares with the revision as it is now, not as it was when the dialog opened.
    check: ({ rev }) => (!rev || rev === find(id)?.rev ? { rev: 'Give the new revision' } : undefined),
  })
  const drawing = find(id)
  if (!revision || !drawing) return
  const { rev, revDate, status, note } = revision
  const said = `${drawing.number} is now rev ${rev}`
  // The undo point has to come before the first change, or it would hold the new state.
  takeUndo(said)
  // Must run before doc is cleared: it copies the current file path into the history entry.
  supersede(drawing, { rev, revDate, status }, today(), note)
  Object.assign(drawing, { doc: '', docName: '', lastChange: note })
  commit(drawing)
  showUndo(said)
  if (await askConfirm(`Attach the rev ${rev} drawing file now?`)) await attachDrawing(id)
}

/**
 * A cancelled file choice changes nothing.
 */
async function attachDrawing(id: string): Promise<void> {
  const file = await askHost('doc:attach', 'drawings')
  const drawing = find(id)
  if (!file || !drawing) return
  Object.assign(drawing, { doc: file.stored, docName: file.name })
  commit(drawing)
}

/**
 * The list of old welds is read twice: once for the number in the question, and again after the
 * answer, so that what is recorded fits the welds as they are then.
 */
async function acknowledge(id: string): Promise<void> {
  const asked = find(id)
  if (!asked) return
  const { number, rev } = asked
  const question = `Record ${plural(weldsOn(asked).old.length, 'weld')} on ${number} as checked against rev ${rev}?`
  const drawing = (await askConfirm(question)) && find(id)
  // Somebody may have issued another one meanwhile.
  if (!drawing || drawing.rev !== rev) return
  const welds = weldsOn(drawing).old
  const said = `${plural(welds.length, 'weld')} now on rev ${rev}`
  takeUndo(said)
  for (const weld of welds) {
    // Both values are worked out before either is assigned, so isoRevChecked still sees the old
    // revision: a weld on 1 checked against 2 gets '1→2' and the day.
    Object.assign(weld, { isoRevChecked: `${weld.isoRev}→${rev} ${today()}`, isoRev: rev })
  }
  commit(welds)
  showUndo(said)
}

/**
 * The names match the data-act of the buttons. A button without an id passes an empty one, for
 * which the handlers find no drawing.
 */
export function installRevisions(): void {
  EXT.actions['dwg-rev'] = ({ dataset }) => issueRevision(dataset.id ?? '')
  EXT.actions['dwg-ack'] = ({ dataset }) => acknowledge(dataset.id ?? '')
}
