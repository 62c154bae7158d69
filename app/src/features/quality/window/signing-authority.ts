// Which certification a person must hold to sign each kind of record. It stands at the foot of the QA/QC team.
import { addMonths, today, validDate } from '../../../base/kernel/common/days.ts'
import type { QcFlag } from '../../../base/kernel/common/records.ts'
import { plainOrder } from '../../../base/kernel/common/text.ts'
import { db, proj } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { persist } from '../../../base/kernel/window/saving.ts'
import { afterScreen, commit } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { datalist, options } from '../../../base/page/fields.ts'
import { removeButton } from '../../../base/page/grid.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { showUndo } from '../../../base/page/toast.ts'
import { pWelds } from '../../welding/window/weld-list.ts'
import { SIG_KINDS, staffOf } from '../common/authority.ts'
import { uncertifiedInspections } from '../common/inspector-certificates.ts'
import type { SigningAuthority } from '../common/records.ts'
import { activeSigners } from './signers.ts'

/**
 * Keeps the open project's rules on which certification a signature needs, and draws them as a
 * card on the team screen. The rules and the mode live in the project's settings; the card, the
 * flags and the input handlers all reach them through one accessor, so they share the same stored
 * object. A rule has no id: its position in the array is written into the row as data-i, and the
 * handlers use that number to find it again.
 */
const USUAL = ['CWI', 'SCWI', 'API 570', 'API 510', 'NDE Level II', 'NDE Level III', 'NACE/AMPP CIP']

/**
 * Stores the default on first use instead of just answering it, because the handlers change the
 * returned object in place. A detached default would lose their changes.
 */
const authority = (): SigningAuthority => {
  const { settings } = proj()
  settings.signAuth ??= { mode: 'warn', rules: [] }
  return settings.signAuth
}

function section(): Html {
  const { mode, rules } = authority()
  // One entry per certificate, so types repeat here; the Set in the datalist merges them with the
  // usual ones, and the filter there drops empty types.
  const held = db.staff.flatMap(({ certs }) => certs.map(({ type }) => type))
  const unlinked = activeSigners().filter(signer => !signer.staffId && !staffOf(signer, db.staff))
  const soon = expiringSoon()
  return html`<section class="card between"><h2>Signing authority</h2>
    <p class="muted">Which certification a person must hold — current on the day — to sign each kind of record. Signers are matched to the staff register by name (or linked on the signer).</p>
    ${
      rules.length > 0 &&
      html`<div class="table-box"><table class="grid"><thead><tr><th>Signature</th><th>Required certification</th><th><span class="unseen">Removal</span></th></tr></thead>
      <tbody>${rules.map(
        ({ kind, cert }, at) => html`<tr>
          <td><select data-input="sign-rule" data-i="${at}" data-k="kind" aria-label="Signature">${options(Object.entries(SIG_KINDS), kind)}</select></td>
          <td><input data-input="sign-rule" data-i="${at}" data-k="cert" value="${cert}" list="signCerts" aria-label="Required certification" autocomplete="off"></td>
          <td>${removeButton('sa-del', html`data-i="${at}"`)}</td></tr>`,
      )}</tbody></table></div>`
    }
    <div class="toolbar"><button class="button small" data-act="sa-add">+ Add rule</button>
      <label>When the signer lacks it: <select data-input="sign-mode">${options(
        [
          ['warn', 'Warn and allow'],
          ['block', 'Do not allow'],
        ],
        mode,
      )}</select></label>${datalist('signCerts', [...new Set([...held, ...USUAL])].filter(Boolean))}</div>
    ${unlinked.length > 0 && html`<p class="note">Signers not found in the staff register (their certifications can't be checked): ${unlinked.map(({ name }) => name).join(', ')}.</p>`}
    ${soon.length > 0 && html`<p class="note">Expiring in the next 2 months: ${soon.join('; ')}</p>`}
  </section>`
}

/**
 * Both ends of the span count, and what ran out before today is left out. Dates are compared as
 * text, which is right for year-month-day. If today is 2026-01-05 and the span ends on 2026-03-05,
 * a certificate of 2026-03-05 is listed and one of 2026-01-04 is not.
 */
function expiringSoon(): string[] {
  const [from, to] = [today(), addMonths(today(), 2)]
  return db.staff
    .flatMap(({ name, certs }) => certs.map(({ type, expires = '' }) => ({ name, type, expires })))
    .filter(({ expires }) => validDate(expires) && expires >= from && expires <= to)
    .sort((a, b) => plainOrder(a.expires, b.expires))
    .map(({ name, type, expires }) => `${name} — ${type} (${expires})`)
}

const flags = (): QcFlag[] => uncertifiedInspections(pWelds(), db.staff, authority())

export function installSigningAuthority(): void {
  afterScreen.add(screen => screen === 'team' && section())
  EXT.flags.push(flags)
  // A new rule starts with a complete pair of values, which the user then changes in its row.
  EXT.actions['sa-add'] = () => {
    authority().rules.push({ kind: 'hold', cert: 'CWI' })
    commit(proj())
  }
  // takeUndo runs before the splice, while the rule is still in the list.
  EXT.actions['sa-del'] = button => {
    takeUndo('Rule removed')
    authority().rules.splice(Number(button.dataset.i), 1)
    commit(proj())
    showUndo('Rule removed')
  }
  // data-k names the property to write, kind or cert. With two rules left, an input that still
  // says data-i 2 finds nothing, so its value goes into a throwaway object and no rule is touched.
  EXT.inputs['sign-rule'] = ({ dataset, value }) => {
    Object.assign(authority().rules[Number(dataset.i)] ?? {}, { [dataset.k ?? '']: value.trim() })
    persist(proj())
  }
  EXT.inputs['sign-mode'] = ({ value }) => {
    authority().mode = value as SigningAuthority['mode']
    persist(proj())
  }
}
