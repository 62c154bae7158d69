// Records that somebody deleted without knowing what a colleague had changed there. Who may change them is told, and
// can bring them back or leave them deleted.
import { clone, type Rec, type State } from '../../../base/kernel/common/changes.ts'
import { bringBack } from '../../../base/kernel/window/changes.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { mayWrite } from '../../../base/kernel/window/rights.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { showFailure, toast } from '../../../base/page/toast.ts'
import { AUDIT_COLLS } from '../../quality/common/audited.ts'
import { fieldInWords } from '../../quality/common/field-names.ts'
import type { Overlooked } from '../common/overlooked.ts'
import { labelOf } from '../common/rights.ts'
import { confirmChange, TEAM } from './team.ts'
import { untold } from './untold.ts'

/**
 * An entry is known by collection and id, as in "welds w". The text stays the same whoever deleted
 * the record and whichever fields were changed.
 */
const untoldOf = untold<Overlooked>('tolvex-team-overlooked', ({ c, id }) => `${c} ${id}`)

/** With its project a record is gone for good. */
const overlooked = (): Overlooked[] =>
  (TEAM?.overlooked ?? []).filter(
    ({ c, record: { projectId } }) => mayWrite(c) && (!projectId || db.projects.some(({ id }) => id === projectId)),
  )

/** "Weld 12 · ISO-1" */
export function nameOf(c: string, record: Rec): string {
  // A collection without an entry in AUDIT_COLLS gets its name from labelOf() and an empty label;
  // trim() then takes away the space left at the end.
  const { name, label } = AUDIT_COLLS[c] ?? { name: labelOf({ c, id: '' }), label: () => '' }
  return `${name} ${label(record)}`.trim()
}

const changeOf = ({ changedBy, fields }: Overlooked): string => `${changedBy}: ${fields.map(fieldInWords).join(', ')}`

export function tellOverlooked(): void {
  // Without untold entries first is undefined and nothing is shown. One entry is told in full,
  // several only by their number: with three, others holds two and the message says 3.
  const [first, ...others] = untoldOf(overlooked())
  if (!first) return
  showFailure(
    others.length === 0
      ? `${first.deletedBy} has deleted ${nameOf(first.c, first.record)}, and did not know of a change by ${changeOf(first)}. Team sharing can bring it back.`
      : `${others.length + 1} records were deleted by colleagues who did not know of the latest changes there. Team sharing can bring them back.`,
  )
}

export function overlookedCard(): Html | false {
  // Takes the whole list and not just the untold part, so a record stays on the card after its
  // message until it is settled.
  const all = overlooked()
  if (all.length === 0) return false
  return html`<section class="card between"><h2>Deleted without knowing of a change</h2>
    <div class="table-box"><table><thead><tr><th>Record</th><th>Deleted by</th><th>Changed by</th><th><span class="unseen">Return</span></th></tr></thead>
      <tbody>${all.map(
        one => html`<tr><td><b>${nameOf(one.c, one.record)}</b></td><td>${one.deletedBy}</td><td class="wide">${changeOf(one)}</td>
          <td class="number"><button class="button small" data-act="team-leave-deleted" data-id="${one.id}">Leave deleted</button>
            <button class="button small" data-act="team-bring-back" data-id="${one.id}">Bring back</button></td></tr>`,
      )}</tbody></table></div></section>`
}

/**
 * Both actions look the entry up again at the click, as it may have been settled, or its project
 * deleted, since the card was drawn.
 */
export function installOverlooked(): void {
  EXT.actions['team-leave-deleted'] = async ({ dataset }) => {
    const found = overlooked().find(({ id }) => id === dataset.id)
    // The record is already gone from db, so nothing changes there; the same deletion is only
    // handed to confirmChange().
    if (found) await confirmChange({ c: found.c, id: found.id, del: true })
  }
  EXT.actions['team-bring-back'] = ({ dataset }) => {
    const found = overlooked().find(({ id }) => id === dataset.id)
    if (!TEAM || !found) return
    // The copy keeps later edits in db from reaching into the record that the entry holds.
    const record = clone(found.record)
    // Taken off the list before the commit, so that whatever is drawn then no longer offers the
    // record.
    TEAM.overlooked = TEAM.overlooked.filter(one => one !== found)
    ;((db as unknown as State)[found.c] as Rec[]).push(record)
    bringBack(() => commit(record))
    toast(`${nameOf(found.c, record)} is back`)
  }
}
