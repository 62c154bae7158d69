// Which records each role of a team may change, as the QC manager sets it.
import type { Role } from '../../../base/kernel/common/roles.ts'
import { NUMCMP } from '../../../base/kernel/common/text.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { myRole } from '../../../base/kernel/window/rights.ts'
import { persist } from '../../../base/kernel/window/saving.ts'
import { afterScreen, commit } from '../../../base/kernel/window/screen.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { LABELS, listsOf, ROLES } from '../common/rights.ts'
import { TEAM } from './team.ts'

/** They follow rules of their own. */
const FIXED = ['members', 'teamRoles', 'projects', 'auditLog', 'signatures']

const AREAS = Object.entries(LABELS)
  .filter(([key]) => !FIXED.includes(key))
  .sort(([, a], [, b]) => NUMCMP(a, b))

const COLUMNS = (Object.keys(ROLES) as Role[]).filter(role => role !== 'manager')

const rights = (): Html => html`<section class="card between"><h2>Edit rights by role</h2>
  <p class="muted">What each role may change. Everyone can read everything; the QC manager can change everything. Everyone always records their own signatures and the audit trail. These are guardrails for a shared folder, not security.</p>
  <div class="table-box long"><table class="edit-rights"><thead><tr><th>Records</th>${COLUMNS.map(
    role =>
      html`<th>${ROLES[role].label}${
        db.teamRoles[role] && html` <button class="link" data-act="trole-reset" data-v="${role}">reset</button>`
      }</th>`,
  )}</tr></thead>
  <tbody>${AREAS.map(
    ([list, label]) =>
      html`<tr><td>${label}</td>${COLUMNS.map(
        role => html`<td><input type="checkbox" data-input="team-right" data-role="${role}" data-list="${list}"
        aria-label="${ROLES[role].label} may change ${label}" ${listsOf(role, db.teamRoles).includes(list) && html`checked`}></td>`,
      )}</tr>`,
  )}</tbody></table></div></section>`

export function installEditRights(): void {
  afterScreen.add(screen => screen === 'sharing' && TEAM && myRole() === 'manager' && rights())
  EXT.inputs['team-right'] = ({ dataset, checked }) => {
    const role = dataset.role as Role
    const list = dataset.list ?? ''
    const others = listsOf(role, db.teamRoles).filter(other => other !== list)
    db.teamRoles[role] = checked ? [...others, list] : others
    persist()
  }
  EXT.actions['trole-reset'] = button => {
    delete db.teamRoles[button.dataset.v as Role]
    commit()
  }
}
