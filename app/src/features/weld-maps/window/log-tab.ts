// The Weld log tab: every joint of the package on a line, and what the company's AI proposes for them.

import { forSearch } from '../../../base/kernel/common/text.ts'
import { ACTIONS, INPUTS } from '../../../base/page/events.ts'
import { type Html, html, type Value } from '../../../base/page/html.ts'
import { icon } from '../../../base/page/icons.ts'
import { type Column, register } from '../../../base/page/register.ts'
import { toast } from '../../../base/page/toast.ts'
import { fmtNps } from '../../../trade/pipe-sizes.ts'
import { proposedValues } from '../common/joint-values.ts'
import type { WeldMapAiDraft } from '../common/records.ts'
import type { NumberedRow } from '../common/weld-numbers.ts'
import { figures, redraw, TABS, tabHead } from './frame.ts'
import { allRows, countsOf } from './numbers.ts'
import { editProject, project, projectOpened } from './open-project.ts'

/**
 * The filter of this tab. The input handlers below write it and then redraw; it is no part of the
 * project, so it is neither saved nor undone.
 */
const shown = { search: '', toCheck: false }

/**
 * Worked out anew at each call, so after a decision it already reflects the new state. Without a
 * project or drafts it is empty.
 */
const pending = (): WeldMapAiDraft[] => project?.aiDrafts?.filter(({ status }) => status === 'pending') ?? []

const COLUMNS: Column<NumberedRow>[] = [
  { label: 'Weld no.', style: 'whole', cell: ({ weldNo }) => weldNo },
  { label: 'Client ID', style: 'whole', cell: ({ clientId }) => clientId },
  { label: 'FW / FFW', cell: ({ epcId }) => epcId },
  { label: 'Drawing', style: 'whole', cell: ({ drawing }) => drawing },
  { label: 'Size', cell: ({ size }) => size && `${fmtNps(size)}"` },
  { label: 'Line', cell: ({ line }) => line },
  { label: 'Spool', cell: ({ spool }) => spool },
  { label: 'Shop / Field', cell: ({ shopField }) => shopField },
  { label: 'Status', cell: ({ status }) => status },
  { label: 'Notes', style: 'wide', cell: ({ notes }) => notes },
]

/**
 * The figures count all rows of the package, whatever is searched for; only the table gets the
 * filtered ones. The text of an empty table also goes by the unfiltered rows, to tell a search
 * without a match from a package without joints.
 */
function draw(): Html {
  const rows = allRows()
  const count = (isCounted: (row: NumberedRow) => boolean) => rows.filter(isCounted).length
  return html`${tabHead('Weld log', 'All joints of the package, as the exported weld log has them.')}
    ${figures([
      ['Joints', rows.length],
      ['Shop', count(({ kind }) => kind === 'Shop')],
      ['Field (FW)', count(({ kind }) => kind === 'FW')],
      ['Field fit (FFW)', count(({ kind }) => kind === 'FFW')],
      ['On HOLD', count(({ hold }) => hold), true],
      ['To check', count(({ check }) => check), true],
    ])}
    ${suggestions()}
    <div class="toolbar between"><div class="search">${icon('search')}<input data-input="log-search" value="${shown.search}" autocomplete="off" spellcheck="false"
        placeholder="Search weld no., client ID, drawing, notes…" aria-label="Search the weld log"></div>
      <label class="tick"><input type="checkbox" data-input="log-to-check" ${shown.toCheck && html`checked`}>Only joints to check</label></div>
    ${register({
      id: 'weldLog',
      label: 'Weld log',
      columns: COLUMNS,
      rows: foundIn(rows),
      open: 'show-joint',
      mark: ({ hold, check }) => [hold && 'on-hold', check && 'to-check'].filter(Boolean).join(' '),
      empty: { text: rows.length > 0 ? 'No joint matches.' : 'Add isometrics to see their joints here.' },
    })}`
}

/**
 * Both conditions must hold for a row. With only the tick set, the search text is empty, and every
 * text includes the empty one, so the tick alone decides. With neither set, the rows are passed on
 * without building any search text.
 */
function foundIn(rows: readonly NumberedRow[]): readonly NumberedRow[] {
  const wanted = forSearch(shown.search)
  if (!wanted && !shown.toCheck) return rows
  return rows.filter(row => (row.check || !shown.toCheck) && textOf(row).includes(wanted))
}

/** Of each row, since the next letter is looked for in the same ones. */
const texts = new WeakMap<NumberedRow, string>()

/**
 * The row object itself is the key. When a sheet, its first number or the settings change, rowsOf
 * makes new rows, so a kept text cannot go stale, and the old entries can be collected along with
 * their rows.
 */
function textOf(row: NumberedRow): string {
  const { weldNo, clientId, epcId, drawing, notes, status } = row
  const text = texts.get(row) ?? forSearch([weldNo, clientId, epcId, drawing, notes, status].join(' '))
  texts.set(row, text)
  return text
}

/**
 * Gives false instead of an empty card when nothing is pending. A proposed change of size to 4
 * reads “size → 4”.
 */
const suggestions = (): Value => {
  const drafts = pending()
  return (
    drafts.length > 0 &&
    html`<section class="card"><h2>Suggestions from your company AI</h2>${drafts.map(
      ({ id, weldNo, change = {}, reason, by }) => html`<div class="line"><p><b>${weldNo}</b>: ${Object.entries(change)
        .map(([field, value]) => `${field} → ${value}`)
        .join(', ')} <span class="muted">${reason && `— ${reason}`} ${by && `(${by})`}</span></p>
        <div class="buttons"><button class="button small main-action" data-act="approve-draft" data-id="${id}">Approve</button>
          <button class="button small" data-act="reject-draft" data-id="${id}">Reject</button></div></div>`,
    )}</section>`
  )
}

/**
 * Settles one draft. A draft that is no longer pending is not found, so a second click does
 * nothing. Its new status and the joint's new values are written in the same change, so one Undo
 * takes back both.
 */
function decide(id: string, isApproved: boolean): void {
  const draft = pending().find(one => one.id === id)
  if (!draft) return
  // A rejection carries no values, so the loop below assigns nothing to the joint.
  const values = isApproved ? proposedValues(draft.change) : {}
  const change = (edited: NonNullable<typeof project>) => {
    // Looked up again by id, because the draft found above belongs to the present state. Writing
    // to that one would alter a state that Undo returns to.
    const decided = edited.aiDrafts!.find(one => one.id === id)!
    Object.assign(decided, { status: isApproved ? 'approved' : 'rejected', decided: new Date().toISOString() })
    // The draft names only its joint, so all sheets are searched. If the joint is gone, the draft
    // is still marked as decided.
    for (const { joints } of edited.drawings)
      for (const joint of joints) if (joint.id === draft.jointId) Object.assign(joint, values)
  }
  // Sheets are frozen and must be copied before a joint is written to, which only an approval
  // does. The copy also makes editProject refuse while any sheet is in work; a rejection goes
  // through even then.
  editProject(change, { withSheets: isApproved })
  // While a sheet is being read, nothing changes.
  if (!pending().some(one => one.id === id)) toast(isApproved ? 'Change applied' : 'Suggestion rejected')
}

export function installLog(): void {
  TABS.log = {
    label: 'Weld log',
    place: 20,
    draw,
    // Adds up the cached counts of the sheets, so the tab's number does not require numbering the
    // whole package. Two pending drafts and sheets with 3 and 1 joints to check give 6.
    count: () => pending().length + (project?.drawings ?? []).reduce((sum, sheet) => sum + countsOf(sheet).toCheck, 0),
  }
  Object.assign(ACTIONS, {
    'approve-draft': ({ dataset }: HTMLElement) => decide(dataset.id!, true),
    'reject-draft': ({ dataset }: HTMLElement) => decide(dataset.id!, false),
  })
  // The filter is emptied before the other handlers run, so that whatever they draw does not use
  // the last project's search.
  projectOpened.extend(next => () => {
    Object.assign(shown, { search: '', toCheck: false })
    next()
  })
  INPUTS['log-search'] = ({ value }) => {
    // Kept as typed, since the search box is drawn from it again; foundIn normalises it for
    // comparing.
    shown.search = value
    void redraw()
  }
  INPUTS['log-to-check'] = ({ checked }) => {
    shown.toCheck = checked
    void redraw()
  }
}
