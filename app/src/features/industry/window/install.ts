// Industry templates: rules to start from, for a project that is open or a new one.
import { plural } from '../../../base/kernel/common/text.ts'
import { askFields } from '../../../base/kernel/window/ask-fields.ts'
import { db, newProject, proj } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { commit, screenHead, showScreen } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { askConfirm } from '../../../base/page/dialogs.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { showUndo } from '../../../base/page/toast.ts'
import { SIG_KINDS } from '../../quality/common/authority.ts'
import { MANUAL_TEMPLATES } from '../../quality/common/manual-templates.ts'
import { addManual } from '../../quality/window/manual.ts'
import { applyIndustry } from '../common/apply.ts'
import { INDUSTRY, type IndustryTemplate } from '../common/templates.ts'

const templatesView = (): Html => html`${screenHead(
  'Industry templates',
  'Starting rules for the kind of work: line classes and NDE percentages, PWHT / hardness rules, who may sign, the test code and a QC manual template. Apply one to this project (existing rules are kept — only missing ones are added) or start a new project from it. Always check against your contract, the client spec and the code edition.',
)}
<div class="industry">${Object.entries(INDUSTRY).map(card)}</div>`

/**
 * Shows what applying would bring, read from the template itself. Each button carries the
 * template's key in data-k, which the actions use to find it again.
 */
const card = ([key, template]: [string, IndustryTemplate]): Html => {
  const { label, description, lineClasses, heatRules, signing, manual } = template
  // Reads like "NORMAL 5% RT".
  const classes = lineClasses.map(({ lineClass, pct, method }) => `${lineClass} ${pct}% ${method}`)
  // A kind of signature without a name in SIG_KINDS is shown by its key.
  const signers = signing.map(([kind, cert]) => `${SIG_KINDS[kind as keyof typeof SIG_KINDS] ?? kind} → ${cert}`)
  return html`<section class="card"><h2>${label} ${proj().industry === key && html`<span class="tag good">applied</span>`}</h2>
    <p>${description}</p>
    <ul class="muted"><li>${classes.length} line classes: ${classes.join(', ')}</li>
      <li>${heatRules.length > 0 ? plural(heatRules.length, 'heat-treatment rule') : 'No heat-treatment rules'}</li>
      <li>Signing: ${signers.join('; ')}</li><li>QC manual: ${MANUAL_TEMPLATES[manual]?.label}</li>
      <li>Sets: ${valuesOf(template)}</li></ul>
    <div class="buttons"><button class="button" data-act="ind-apply" data-k="${key}">Apply to this project</button>
      <button class="button" data-act="ind-manual" data-k="${key}">Start the QC manual</button>
      <button class="button main-action" data-act="ind-new" data-k="${key}">New project from it</button></div></section>`
}

/** What replaces the project's own. */
const valuesOf = ({ rules, testCode, pipeline }: IndustryTemplate): string =>
  [
    `NDE ${rules.defaultPct}% ${rules.defaultMethod} by default`,
    `welder continuity ${rules.continuityMonths} months`,
    `repair alert above ${rules.repairAlertPct}%`,
    testCode && `pressure tests to ${testCode}`,
    pipeline && `pipeline mode for ${pipeline.system}, class location ${pipeline.classLocation}, ${pipeline.code}`,
  ]
    .filter(Boolean)
    .join(', ')

/**
 * Changes the open project only after the user has agreed. The question lists the values to be
 * replaced through valuesOf, the same text as on the card.
 */
async function applyHere({ dataset: { k = '' } }: HTMLElement): Promise<void> {
  // The id is noted before the question, so the answer applies to the project that was named in
  // it, even if another one is opened meanwhile.
  const { id, name } = proj()
  const template = INDUSTRY[k]
  if (!template) return
  const question = `Apply "${template.label}" to ${name}? Missing line classes, heat rules and signing rules are added; the default NDE % and method are set; nothing is deleted.\nIt sets: ${valuesOf(template)}.`
  if (!(await askConfirm(question))) return
  // Looked up again after the wait; if the project is gone by then, nothing is done.
  const project = db.projects.find(one => one.id === id)
  if (!project) return
  // Must precede applyIndustry, which changes the project in place.
  takeUndo('Template applied')
  applyIndustry(project, k)
  commit(project)
  showUndo('Template applied — review Project rules')
}

/**
 * Builds the project completely before adding it to the database. Cancelling the form therefore
 * leaves nothing behind.
 */
async function startProject({ dataset: { k = '' } }: HTMLElement): Promise<void> {
  const asked = await askFields<{ name: string; client: string; site: string }>({
    title: `New project — ${INDUSTRY[k]?.label}`,
    fields: [
      { k: 'name', label: 'Project name', full: true },
      { k: 'client', label: 'Client' },
      { k: 'site', label: 'Site' },
    ],
    // Only the name is required; client and site may stay blank.
    check: ({ name }) => (name ? undefined : { name: 'Name the project' }),
  })
  if (!asked) return
  // Copies the name, client and site from the form onto the new project; the template then adds
  // its rules to what newProject supplies.
  const project = Object.assign(newProject(asked.name), asked)
  applyIndustry(project, k)
  db.projects.push(project)
  // Set before the screen changes, so that the settings shown are those of the new project and not
  // of the one open before.
  db.currentProjectId = project.id
  showScreen('settings')
  // Comes last and names no record, since both the list of projects and the current project have
  // changed.
  commit()
}

export function installIndustry(): void {
  EXT.views.templates = {
    draw: templatesView,
    label: 'Industry templates',
    icon: 'templates',
    section: 'Welding QC',
    place: 140,
  }
  Object.assign(EXT.actions, {
    'ind-apply': applyHere,
    'ind-new': startProject,
    'ind-manual': ({ dataset }: HTMLElement) => {
      // Starts only the manual: the template's rules are not applied, and the project is not
      // marked with its key. An unknown key passes on an empty text.
      addManual(INDUSTRY[dataset.k ?? '']?.manual ?? '')
      showScreen('manual')
      commit()
    },
  })
}
