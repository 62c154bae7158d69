// Values that somebody replaced without knowing them, as two have set one field offline. Who may change the record is
// told, and chooses.
import type { Rec, State } from '../../../base/kernel/common/changes.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { mayWrite } from '../../../base/kernel/window/rights.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { showFailure } from '../../../base/page/toast.ts'
import { AUDIT_COLLS } from '../../quality/common/audited.ts'
import { fieldChanges } from '../../quality/common/field-changes.ts'
import { fieldInWords } from '../../quality/common/field-names.ts'
import type { FieldChange } from '../../quality/common/records.ts'
import type { Replaced } from '../common/replaced.ts'
import { nameOf } from './overlooked.ts'
import { confirmChange, TEAM } from './team.ts'
import { untold } from './untold.ts'

const recordOf = ({ c, id }: Replaced): Rec | undefined =>
  ((db as unknown as State)[c] as Rec[]).find(record => record.id === id)

/** It names another record, and says nothing to people. */
const IS_ID = /^(?=.*\d)(?:[a-z]+-)?[a-z\d]{12}$/

/** As the audit trail tells them: long texts are cut, and secrets left out. */
const valuesOf = ({ id, field, value, now }: Replaced): FieldChange | undefined =>
  [value, now].some(text => IS_ID.test(text))
    ? undefined
    : fieldChanges({ id, [field]: value }, { id, [field]: now })[0]

/** Of the records that count for quality, as they are now. */
const replaced = (): Replaced[] =>
  (TEAM?.replaced ?? []).filter(one => {
    // The test for AUDIT_COLLS comes first, so recordOf() is asked only for collections that the
    // audit trail knows and this user may change.
    const record = one.c in AUDIT_COLLS && mayWrite(one.c) ? recordOf(one) : undefined
    // An entry counts only while the newer value still stands. If now is "Accept" and somebody
    // sets "Reject" later, the entry drops out by itself. A missing field is compared as an empty
    // text.
    return record !== undefined && (record[one.field] ?? '') === one.now && valuesOf(one) !== undefined
  })

/**
 * The replaced value is part of the key, so another value lost in the same field of the same
 * record counts as a new entry.
 */
const untoldOf = untold<Replaced>('tolvex-team-replaced', ({ id, field, value }) => `${id} ${field} ${value}`)

/**
 * The record must exist: entries have to come from replaced(), which leaves out those without one.
 * The same holds for the assertions on valuesOf() below.
 */
const placeOf = (one: Replaced): string => `${nameOf(one.c, recordOf(one)!)}, ${fieldInWords(one.field)}`

export function tellReplaced(): void {
  const [first, ...others] = untoldOf(replaced())
  if (!first) return
  const { by, nowBy } = first
  // These are the texts as fieldChanges() gives them for display. The stored values stay in
  // first.value and first.now.
  const [, value, now] = valuesOf(first)!
  showFailure(
    others.length === 0
      ? `${placeOf(first)}: ${nowBy} has set “${now}”, and did not know that ${by} had set “${value}”. See Team sharing.`
      : `${others.length + 1} values were replaced by colleagues who did not know them. See Team sharing.`,
  )
}

export function replacedCard(): Html | false {
  // All open entries, also those already told, so that the choice stays on the screen until it is
  // made or the field changes.
  const all = replaced()
  if (all.length === 0) return false
  return html`<section class="card between"><h2>Set by two who did not know of each other</h2>
    <div class="table-box"><table><thead><tr><th>Record</th><th>Counts now</th><th>Was replaced</th><th><span class="unseen">Choice</span></th></tr></thead>
      <tbody>${all.map(replacedRow)}</tbody></table></div></section>`
}

function replacedRow(one: Replaced): Html {
  const { id, field, by, nowBy } = one
  const [, value, now] = valuesOf(one)!
  // A newer value that is empty, as when a colleague cleared the field, is drawn as a dash.
  return html`<tr><td><b>${placeOf(one)}</b></td><td class="wide">${nowBy}: ${now || '—'}</td><td class="wide">${by}: ${value}</td>
    <td class="number"><button class="button small" data-act="team-keep-latest" data-id="${id}" data-k="${field}">Keep ${nowBy}’s</button>
      <button class="button small" data-act="team-take-replaced" data-id="${id}" data-k="${field}">Take ${by}’s</button></td></tr>`
}

/**
 * Searches the list as it is at the click. If the field has changed since the row was drawn, there
 * is no match and both actions do nothing.
 */
const chosen = ({ dataset }: HTMLElement): Replaced | undefined =>
  replaced().find(({ id, field }) => id === dataset.id && field === dataset.k)

export function installReplaced(): void {
  EXT.actions['team-keep-latest'] = async button => {
    const found = chosen(button)
    // The record already holds this value, so db is left alone and the choice goes to
    // confirmChange() instead of commit().
    if (found) await confirmChange({ c: found.c, id: found.id, set: { [found.field]: found.now } })
  }
  EXT.actions['team-take-replaced'] = button => {
    const found = chosen(button)
    const record = found && recordOf(found)
    if (!record) return
    // Puts back the stored value, not the shortened text of the table. The field then differs from
    // now, so replaced() drops the entry without its being removed from TEAM.replaced.
    record[found.field] = found.value
    commit(record)
  }
}
