// Takes the client's answer into the plan, once the user has seen what it changes.
import { today } from '../../../base/kernel/common/days.ts'
import { plural } from '../../../base/kernel/common/text.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { askHost } from '../../../base/kernel/window/host.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { cancelButton, closeModal, modal } from '../../../base/page/dialogs.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { showFailure, showUndo } from '../../../base/page/toast.ts'
import type { MarkupFile } from '../common/channels.ts'
import { mergeClient } from '../common/merge-client.ts'
import type { ItpRecord, ItpRow } from '../common/records.ts'
import { it, itpById, onItp } from './itp-state.ts'
import { closeSubmittals } from './submittal.ts'

/** Also for a workbook that came with an e-mail. */
export function itpMarkupFrom({ file, sheets }: MarkupFile): void {
  const itp = itpById()
  // For the sheets "Instructions" and "ITP" this takes the second. If no name contains "itp", the
  // first sheet is used, and a file without sheets leaves undefined.
  const sheet = sheets.find(({ name }) => /itp/i.test(name)) ?? sheets[0]
  if (!itp) return
  if (!sheet) return showFailure(`${file}: no table could be read`)
  // Keeps the client's raw rows and not a merged plan. The dialog and the acceptance each merge
  // them again through merged().
  it.markup = { of: itp.id, file, rows: sheet.rows }
  void modal(markupDialog)
}

/** Into the plan as it stands now: a colleague may have gone on with it. */
function merged() {
  // Finds the plan by the id stored with the markup, not by what is open on screen. Gives
  // undefined once the plan is gone or the markup has been cleared, which ends both callers.
  const { markup } = it
  const itp = db.itps.find(({ id }) => id === markup?.of)
  if (!itp || !markup) return undefined
  // Whoever issues a plan locks it until the client has answered.
  const isAsSent = itp.status === 'issued'
  // New rows get fresh ids on every merge, so an added row has a different id in the preview than
  // after acceptance. Don't carry ids from one to the other.
  return { itp, file: markup.file, ...mergeClient(itp.rows, markup.rows, () => `c-${uid().slice(0, 7)}`, isAsSent) }
}

function markupDialog() {
  const markup = merged()
  if (!markup) return null
  // The warning about missing activities appears only if some, but not all, of the plan's rows are
  // absent from the file. The one about ignored rows needs at least one unknown ID.
  const { itp, file, rows, changed, added, ignored, missing } = markup
  // Holds added rows as well as changed ones. If it is empty, the accept button is disabled.
  const shown = rows.filter(({ clientChanged }) => clientChanged)
  const count = `${plural(changed, 'activity', 'activities')} changed by the client, ${added} added.`
  return {
    title: `Client markup: ${file}`,
    wide: true,
    body: html`<p>${count}</p>
      ${ignored > 0 && html`<p class="warning">${ignored} row(s) have an ID that this ITP does not know, and are left out. If the client numbered its own new rows, empty their ID cells and import the file again.</p>`}
      ${missing.length > 0 && missing.length < itp.rows.length && html`<p class="warning">The client's file lacks these activities, which stay in the ITP: ${missing.join('; ')}. Ask the client if they were deleted on purpose.</p>`}
      ${shown.length > 0 ? changes(itp, shown) : html`<p>No changes found — check the client returned the ITP sheet with the ID column intact.</p>`}`,
    foot: html`${cancelButton}<button class="button main-action" data-act="itp-markup-ok" ${shown.length === 0 && html`disabled`}>Accept markup into the ITP</button>`,
  }
}

/**
 * Compares the merged rows with the plan's current ones by id. A row with no counterpart is tagged
 * as new.
 */
function changes({ rows }: ItpRecord, shown: readonly ItpRow[]): Html {
  // A new or unchanged point is shown once, a changed one as old → new. S and H give "S → H", an
  // empty point and W give "— → W", and two empty ones give "—".
  const point = (before: string | undefined, after: string) =>
    before === undefined || before === after ? html`${after || '—'}` : html`${before || '—'} → <b>${after || '—'}</b>`
  return html`<div class="table-box"><table><thead><tr><th>Activity</th><th>Client point</th><th>Third party</th><th>Client comments</th></tr></thead>
    <tbody>${shown.map(row => {
      const before = rows.find(({ id }) => id === row.id)
      return html`<tr><td class="wrap">${!before && html`<span class="tag warn">new</span> `}${row.activity}</td>
        <td>${point(before?.client, row.client)}</td><td>${point(before?.tpi, row.tpi)}</td><td class="wrap">${row.clientComments}</td></tr>`
    })}</tbody></table></div>`
}

function accept(): void {
  // Merges anew instead of reusing the preview, so edits made to the plan while the dialog was
  // open are kept.
  const markup = merged()
  if (!markup) return
  const { itp, file, rows, changed, added } = markup
  takeUndo('Client markup accepted')
  const note = `Client markup from ${file}: ${changed} changed, ${added} added`
  // The merge has already read the status by now. Setting "returned" first would make an issued
  // plan look as if it had not been locked.
  Object.assign(itp, { rows, status: 'returned', returned: today() })
  itp.history.push({ rev: itp.rev, status: 'returned', date: today(), note })
  // Clearing the markup makes a second acceptance stop at merged(), so the same answer cannot be
  // logged twice.
  Object.assign(it, { markup: undefined, tab: 'itp' })
  closeModal()
  // closeSubmittals runs while the arguments are built, and the records it returns are committed
  // together with the plan.
  commit(itp, ...closeSubmittals(itp, today(), `Markup returned: ${changed} changed, ${added} added`))
  showUndo('Client markup merged — changed rows are highlighted. Review, then approve or reissue.')
}

export function installClientMarkup(): void {
  // Not bound through onItp, because accept finds its plan from the stored markup.
  EXT.actions['itp-markup-ok'] = accept
  onItp('itp-markup', async () => {
    const file = await askHost('itp:markup')
    // Without an answer from the host, nothing is stored and no dialog opens.
    if (file) itpMarkupFrom(file)
  })
}
