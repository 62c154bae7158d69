// The project's quality plan: its texts, its targets and what each role must be certified for.
import { today } from '../../../base/kernel/common/days.ts'
import { nextRevision } from '../../../base/kernel/common/revisions.ts'
import { askFields } from '../../../base/kernel/window/ask-fields.ts'
import { db, proj } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { persist } from '../../../base/kernel/window/saving.ts'
import { commit, redrawWhenLeft, screenHead } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { $ } from '../../../base/page/dom.ts'
import { field, inputType } from '../../../base/page/fields.ts'
import { removeButton } from '../../../base/page/grid.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { showUndo, toast } from '../../../base/page/toast.ts'
import { savePdf } from '../../../base/reports/window/report-page.ts'
import { blankPlan, isApproved, PLAN_SECTIONS, planTemplate, TARGETS, type TargetKey, targets } from '../common/plan.ts'
import type { QualityPlan } from '../common/records.ts'
import { planReport } from './plan-report.ts'
import { staffNames } from './staff-names.ts'

/**
 * The default is evaluated at each call, so without an argument this means the project open at
 * that moment. A project without a plan gets a blank one attached to it, and the object returned
 * is the live one: callers change the project by changing it. Saving is left to them.
 */
const planOf = (project = proj()): QualityPlan => {
  project.plan ??= blankPlan(today())
  return project.plan
}

/**
 * The text boxes and the lines above them share one input handler, which tells them apart by
 * data-k alone. The staffNames list is placed once in the first card and serves the inputs that
 * refer to it.
 */
function planView(): Html {
  const plan = planOf()
  return html`${screenHead(
    'Quality plan',
    html`Project quality strategy and ZOD — the base for every check, KPI and audit. Rev ${plan.rev} · ${
      isApproved(plan)
        ? `approved by ${plan.approvedBy} on ${plan.approvedDate}`
        : html`<span class="tag warn">not approved</span>`
    }`,
    html`<button class="button" data-act="plan-template">Fill empty sections with standard wording</button>
      <button class="button" data-act="plan-rev">Issue new revision</button>
      <button class="button main-action" data-act="pdf-plan">Quality plan PDF</button>`,
  )}
  <section class="card plan-head">
    ${line('rev', 'Revision')}${line('date', 'Issue date', 'date')}
    ${line('preparedBy', 'Prepared by')}${line('approvedBy', 'Approved by')}${line('approvedDate', 'Approval date', 'date')}
    ${staffNames()}
  </section>
  <div class="plan-sections">${PLAN_SECTIONS.map(
    ([key, title, hint]) => html`<section class="card"><h2>${title}</h2><p class="muted">${hint}</p>
      <textarea data-input="plan" data-k="${key}" aria-label="${title}">${plan[key]}</textarea></section>`,
  )}</div>
  <div class="cards between">${targetCard()}${requirementCard()}</div>
  ${history()}`
}

/**
 * Keys that end in By hold a person's name and get the staff suggestions, which here means
 * preparedBy and approvedBy. The cast holds only for text fields: a key such as history or targets
 * would pass the type but print an array or object into the input.
 */
function line(key: keyof QualityPlan, label: string, type?: 'date'): Html {
  const list = key.endsWith('By') && html`list="staffNames"`
  return field(
    label,
    html`<input data-input="plan" data-k="${key}" ${inputType(type)} value="${planOf()[key] as string}" ${list} autocomplete="off">`,
  )
}

/**
 * The box shows only what this plan sets for itself, with the default as its placeholder, while
 * the "now" column shows what targets works out. With a default of 5 and nothing set, the box is
 * empty and shows a faint 5. Filling in the default as a value would make it look like the plan's
 * own choice.
 */
function targetCard(): Html {
  const now = targets(proj())
  const rows = Object.entries(TARGETS).map(([key, { label, unit, side, default: usual }]) => {
    const own = planOf().targets?.[key] ?? ''
    return html`<tr><td>${label}</td><td class="muted">${side}</td>
      <td><input type="number" min="0" data-input="plan-target" data-k="${key}" value="${String(own)}" placeholder="${usual}" aria-label="${label}"></td>
      <td>${unit}</td><td class="muted">now ${now[key as TargetKey]}</td></tr>`
  })
  return html`<section class="card"><h2>KPI targets</h2>
    <p class="muted">Quality performance is measured against these. Blank uses the default shown.</p>
    <table class="grid"><tbody>${rows}</tbody></table></section>`
}

/**
 * Rows are addressed by their position, so removing one shifts the index of those below and needs
 * a redraw. A row without a role stays editable here, but the PDF leaves it out.
 */
const requirementCard = (): Html => html`<section class="card"><h2>Competence requirements</h2>
  <p class="muted">Certifications each project role must hold. Team members are checked against these.</p>
  <table class="grid"><thead><tr><th>Role</th><th>Required certification</th><th><span class="unseen">Removal</span></th></tr></thead>
    <tbody>${(planOf().roleReqs ?? []).map(
      (row, at) =>
        html`<tr>${(['role', 'cert'] as const).map(
          key => html`<td><input data-input="role-req" data-i="${at}" data-k="${key}" value="${row[key]}"
          aria-label="${key === 'role' ? 'Role' : 'Required certification'}" autocomplete="off"></td>`,
        )}<td>${removeButton('rr-del', html`data-i="${at}"`)}</td></tr>`,
    )}</tbody></table>
  <p class="between"><button class="button small" data-act="rr-add">+ Add requirement</button></p></section>`

/**
 * Newest first here, while the PDF prints the oldest first; toReversed copies, so the stored order
 * stays as the PDF needs it. The current revision is not in the list, since an entry is made only
 * when a revision is replaced.
 */
function history(): Html | '' {
  const entries = (planOf().history ?? []).toReversed()
  if (entries.length === 0) return ''
  return html`<div class="section-head"><h2>Revision history</h2></div>
    <div class="table-box"><table><thead><tr><th>Rev</th><th>Issued</th><th>Approved by</th><th>Approved</th><th>Reason for revision</th></tr></thead>
    <tbody>${entries.map(
      ({ rev, date, approvedBy, approvedDate, note }) =>
        html`<tr><td>${rev}</td><td>${date}</td><td>${approvedBy}</td><td>${approvedDate}</td><td class="wrap">${note}</td></tr>`,
    )}</tbody></table></div>`
}

function fillSections(): void {
  const plan = planOf()
  const standard = planTemplate(proj())
  // A section of nothing but spaces or line breaks counts as empty. Those with any other text are
  // left as they are.
  const empty = PLAN_SECTIONS.filter(([key]) => !plan[key]?.trim())
  if (empty.length === 0) return toast('Every section already has text')
  // Taken only once it is certain that something will change, so a click with nothing to fill
  // leaves no undo behind.
  takeUndo('Standard wording filled in')
  for (const [key] of empty) plan[key] = standard[key]
  commit(proj())
  showUndo(`Filled ${empty.length} empty section(s) — edit them to suit the project`)
}

/**
 * Closes the current revision and opens the next one on the same plan. The entry in the history
 * keeps the revision, its dates, its approver and the reason, but not the texts of the sections,
 * which carry on unchanged.
 */
async function issueRevision(): Promise<void> {
  const asked = await askFields<{ note: string }>({
    title: 'Issue new revision',
    fields: [{ k: 'note', label: 'Reason for revision', type: 'textarea', full: true }],
    check: ({ note }) => (note ? undefined : { note: 'Give the reason for the revision' }),
    saveLabel: 'Issue revision',
  })
  if (!asked) return
  // Read after the dialog has closed, so the values put into the history are those of that moment.
  const plan = planOf()
  const { rev = '', date = '', approvedBy = '', approvedDate = '' } = plan
  // Has to come before the fields below are overwritten, or the old approval would be lost. The
  // spread of asked adds the note. A new array is built, so a plan without a history works too.
  plan.history = [...(plan.history ?? []), { rev, date, approvedBy, approvedDate, ...asked }]
  // The approval is cleared because it belonged to the revision just closed.
  Object.assign(plan, { rev: nextRevision(rev), date: today(), approvedBy: '', approvedDate: '' })
  commit(proj())
  toast(`Revision ${plan.rev} issued — it needs approval`)
}

export function installPlan(): void {
  EXT.views.plan = { draw: planView, label: 'Quality plan', icon: 'plan', section: 'Quality management', place: 50 }
  // Brings each project it is given into the shape the screen relies on. The project is passed on
  // explicitly, as it need not be the open one. The role requirements matter most: the add and
  // remove actions use optional chaining, so without an array they would do nothing and give no
  // error. Array.isArray also replaces a value of the wrong kind, where a test for undefined would
  // keep it.
  EXT.projects.push(project => {
    const plan = planOf(project)
    plan.targets ??= {}
    if (!Array.isArray(plan.roleReqs)) plan.roleReqs = []
    if (!Array.isArray(plan.history)) plan.history = []
    if (!Array.isArray(project.team)) project.team = []
  })
  Object.assign(EXT.actions, {
    'plan-template': fillSections,
    'plan-rev': issueRevision,
    'pdf-plan': () => savePdf('Quality Plan', planReport(proj(), db, planOf())),
    'rr-add': () => {
      planOf().roleReqs?.push({ role: '', cert: '' })
      commit(proj())
      // The new row exists on the page only after commit has drawn it. The selector picks the role
      // input in the first cell of the last row.
      $('tr:last-child > td:first-child > [data-input=role-req]')?.focus()
    },
    'rr-del': (button: HTMLElement) => {
      takeUndo('Requirement removed')
      // data-i is the position at the last draw, which commit renews for the rows that remain.
      planOf().roleReqs?.splice(Number(button.dataset.i), 1)
      commit(proj())
      showUndo('Requirement removed')
    },
  })
  // Each keystroke is saved, but the redraw waits until the field is left. The line at the top
  // that gives the revision and approval catches up then.
  EXT.inputs.plan = field => {
    Object.assign(planOf(), { [field.dataset.k ?? '']: field.value })
    persist(proj())
    redrawWhenLeft(field)
  }
  EXT.inputs['plan-target'] = field => {
    // Copies the targets and replaces one, which also works when the plan has none yet. The value
    // is kept as the text typed, so a cleared box stores an empty text and not a zero.
    planOf().targets = { ...planOf().targets, [field.dataset.k ?? '']: field.value }
    persist(proj())
    redrawWhenLeft(field)
  }
  // No redraw is asked for, since nothing else on this screen repeats a requirement. If the row
  // has gone, the value goes to a throwaway object.
  EXT.inputs['role-req'] = ({ dataset, value }) => {
    Object.assign(planOf().roleReqs?.[Number(dataset.i)] ?? {}, { [dataset.k ?? '']: value })
    persist(proj())
  }
}
