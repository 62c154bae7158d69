// QA/QC team: who is on the project, in what role, and whether each holds what the quality plan asks for.
import { daysBetween, today, validDate } from '../../../base/kernel/common/days.ts'
import { plainOrder, plural } from '../../../base/kernel/common/text.ts'
import { askFields } from '../../../base/kernel/window/ask-fields.ts'
import { db, proj } from '../../../base/kernel/window/database.ts'
import { datesInOrder } from '../../../base/kernel/window/dates-in-order.ts'
import type { FieldDef } from '../../../base/kernel/window/record-editor.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { commit, screenHead } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { type Column, register } from '../../../base/page/register.ts'
import { showUndo } from '../../../base/page/toast.ts'
import { exportX } from '../../../base/reports/window/export.ts'
import { type CompetenceRow, competence } from '../common/competence.ts'
import type { Certificate, StaffRecord, TeamAssignment } from '../common/records.ts'
import { editStaff, roleChoices } from './staff.ts'

/**
 * Shows who works on the open project, which of the required certifications each person holds, and
 * every certificate in the staff register. A member is an assignment from the project's team
 * joined with the person it names; the joined form serves drawing and editing and is not stored.
 * Adding, editing and removing find an assignment by staffId and put a new team array on the
 * project. The dialogs wait for the user while colleagues go on working, so the project is read
 * again after them. The table and the exported sheet take their states from the same competence
 * calculation.
 */
interface Member extends TeamAssignment {
  id: string
  person: StaffRecord
}

const members = (): Member[] =>
  (proj().team ?? []).flatMap(assignment => {
    // An assignment whose person is no longer in the register is left out. The id is set to the
    // person's, as an assignment may be stored without one and the buttons and cells look members
    // up by it.
    const person = db.staff.find(({ id }) => id === assignment.staffId)
    return person ? [{ ...assignment, id: person.id, person }] : []
  })

function teamView(): Html {
  const team = members()
  // Right only while a person is on the team at most once, which addMember sees to. With ten
  // people on file and three members it gives 7; at 0 the line below is not drawn.
  const others = db.staff.length - team.length
  return html`${screenHead(
    'QA/QC team',
    'Who is on this project, in what role, and whether each holds the certifications the quality plan requires.',
    html`<button class="button" data-act="export-team">Export competence matrix</button>
      <button class="button main-action" data-act="team-add">Add team member</button>`,
  )}
  ${register({
    id: 'team',
    label: 'QA/QC team',
    columns: matrix(),
    rows: team,
    open: 'staff-edit',
    empty: {
      text: 'No team members yet. Add the QC manager, inspectors and NDE technicians for this project.',
      buttons: [['Add team member', 'team-add']],
    },
  })}
  <div class="section-head"><h2>All certifications on file</h2></div>
  ${register({
    id: 'certificates',
    label: 'All certifications on file',
    columns: CERTIFICATES,
    rows: certificates(),
    recordId: ({ person }) => person.id,
    open: 'staff-edit',
    empty: { text: 'No certifications recorded.' },
  })}
  ${
    others > 0 &&
    html`<p class="muted">${plural(others, 'other person in the staff register is', 'other people in the staff register are')} not on this project.</p>`
  }`
}

/** One column for each certification that the plan asks for. */
function matrix(): Column<Member>[] {
  // Worked out once per drawing; the cells only search in the result.
  const rows = competence(proj(), db.staff, today())
  // Two roles that ask for the same certification share one column, and plan rows without a
  // certification give none.
  const needed = [...new Set((proj().plan?.roleReqs ?? []).map(({ cert }) => cert).filter(Boolean))]
  return [
    { label: 'Name', cell: ({ person }) => html`<b>${person.name}</b>` },
    { label: 'Project role', cell: ({ role, person }) => role || person.role },
    { label: 'Company', cell: ({ person }) => person.company },
    {
      label: 'Contact',
      cell: ({ person }) => [person.email, person.phone].filter(Boolean).join(' · '),
      style: 'wide',
    },
    { label: 'On project', cell: ({ from, to }) => [from, to].filter(Boolean).join(' to '), style: 'whole' },
    ...needed.map(
      (cert): Column<Member> => ({
        label: cert,
        cell: ({ id }) => state(rows.find(row => row.staffId === id && row.cert === cert)),
      }),
    ),
    {
      label: 'Removal',
      unseen: true,
      stays: true,
      cell: ({ id }) =>
        html`<button class="button small" data-act="team-edit" data-id="${id}" title="Role and days on this project">Edit</button>
          <button class="button small" data-act="team-del" data-id="${id}" title="Remove from project">Remove</button>`,
    },
  ]
}

/**
 * Typed over all states of a row, so a state added to CompetenceRow does not compile until it has
 * a text and a tone here.
 */
const STATES: Record<CompetenceRow['status'], [text: string, tone: string]> = {
  current: ['✓ current', 'good'],
  expiring: ['! expiring', 'warn'],
  expired: ['✕ expired', 'bad'],
  missing: ['✕ missing', 'bad'],
}

/**
 * A dash means that there is no row for this person and certification, which differs from a row
 * whose state is missing.
 */
function state(row: CompetenceRow | undefined): Html | string {
  if (!row) return '—'
  const [text, tone] = STATES[row.status]
  return html`<span class="tag ${tone}" title="${row.expires && `Expires ${row.expires}`}">${text}</span>`
}

/**
 * The id is built from the person's id and the certificate's position, such as s1-0 and s1-1, to
 * tell apart the rows of one person. It names no stored record, so the register opens the editor
 * by the person's id instead.
 */
interface OnFile extends Certificate {
  id: string
  person: StaffRecord
}

/** What runs out first stands first. */
const certificates = (): OnFile[] =>
  db.staff
    .flatMap(person => person.certs.map((cert, at) => ({ ...cert, id: `${person.id}-${at}`, person })))
    .sort((a, b) => plainOrder(a.expires || '~', b.expires || '~'))

const CERTIFICATES: Column<OnFile>[] = [
  { label: 'Person', cell: ({ person }) => html`<b>${person.name}</b>` },
  { label: 'Certification', cell: ({ type }) => type },
  { label: 'Number', cell: ({ number }) => number },
  { label: 'Level', cell: ({ level }) => level },
  { label: 'Issued', cell: ({ issued }) => issued },
  { label: 'Expires', cell: ({ expires }) => expires },
  { label: 'State', unseen: true, cell: ({ expires = '' }) => timeLeft(expires) },
]

/**
 * The last day itself still counts as valid. A certificate that ran out yesterday gives -1 and is
 * expired; one that ends today shows 0 days. Up to 30 days the tag warns, from 31 to 90 it shows
 * the days without a warning, and from 91 it just says current. Without a valid date there is no
 * tag.
 */
function timeLeft(expires: string): Html | '' {
  if (!validDate(expires)) return ''
  const days = daysBetween(today(), expires)
  if (days < 0) return html`<span class="tag bad">expired</span>`
  if (days > 90) return html`<span class="tag good">current</span>`
  return html`<span class="tag ${days <= 30 && 'warn'}">${plural(days, 'day')}</span>`
}

const BACKWARDS = 'The last day stands before the first'

/**
 * A function and not a constant, because the suggested roles include those of the open project's
 * plan and have to be read when a dialog opens.
 */
const assignmentFields = (): FieldDef<TeamAssignment>[] => [
  { k: 'role', label: 'Role on this project', list: roleChoices(['QC Manager', 'QC Inspector', 'NDE Technician']) },
  { k: 'from', label: 'From', type: 'date' },
  { k: 'to', label: 'To', type: 'date' },
]

/**
 * Reads the project anew at each call, so it also gives a current answer after a dialog has been
 * open.
 */
const isMember = (staffId: string): boolean => Boolean(proj().team?.some(member => member.staffId === staffId))

/**
 * Offers only people who are not on the team yet. The empty first choice leads on to the staff
 * editor once this dialog is done; cancelling either of them adds nobody.
 */
async function addMember(): Promise<void> {
  const others = db.staff.filter(({ id }) => !isMember(id))
  const asked = await askFields<TeamAssignment>({
    title: 'Add team member',
    fields: [
      {
        k: 'staffId',
        label: 'Person',
        type: 'select',
        options: [
          ['', '+ New person…'],
          ...others.map(({ id, name, role }) => [id, role ? `${name} — ${role}` : name] as const),
        ],
      },
      ...assignmentFields(),
    ],
    values: { from: today() },
    check: typed => datesInOrder(typed, undefined, ['from', 'to'], BACKWARDS),
    saveLabel: 'Add',
  })
  if (!asked) return
  const person = asked.staffId ? db.staff.find(({ id }) => id === asked.staffId) : await editStaff()
  // A colleague may have added the same person meanwhile.
  if (!person || isMember(person.id)) return
  // Only a person just created takes over the project role as the usual one, and only if the
  // editor left it empty. Somebody picked from the register keeps theirs.
  if (!asked.staffId) person.role ||= asked.role
  const project = proj()
  // For a new person the asked staffId is empty, so it is set from the saved record after the
  // spread. An empty role falls back to the person's usual one.
  project.team = [
    ...(project.team ?? []),
    { ...asked, id: person.id, staffId: person.id, role: asked.role || person.role },
  ]
  // The person goes along because the usual role may have been filled in above.
  commit(project, person)
}

/** Such as the last day of somebody who leaves. */
async function editMember(staffId: string): Promise<void> {
  // This is the state when the dialog opens. The answers are compared with it later to see what
  // the user really changed.
  const member = members().find(({ id }) => id === staffId)
  if (!member) return
  const asked = await askFields<TeamAssignment>({
    title: `${member.person.name} on this project`,
    fields: assignmentFields(),
    values: member,
    // Lets the dialog ask whether the person is still on the team, as a colleague may remove them
    // while it is open.
    isThere: () => isMember(staffId),
    check: typed => datesInOrder(typed, member, ['from', 'to'], BACKWARDS),
  })
  if (!asked) return
  // A colleague may have changed the others meanwhile.
  const typed = (['role', 'from', 'to'] as const).filter(key => asked[key] !== member[key])
  // Holds just the fields that the user altered. If the user sets only the last day while a
  // colleague changes the role, this is the last day alone, and the colleague's role survives the
  // merge.
  const changed = Object.fromEntries(typed.map(key => [key, asked[key]]))
  const project = proj()
  // Spreads the assignment as it is stored now, not the joined member, which would copy the whole
  // person into the project. If the assignment is gone by now, nothing matches and none is added
  // back.
  project.team = project.team?.map(one => (one.staffId === staffId ? { ...one, ...changed, id: staffId } : one))
  commit(project)
}

/**
 * Takes away the assignment only; the person and their certificates stay in the register. The undo
 * step is taken before the team changes.
 */
function removeMember(staffId: string): void {
  const project = proj()
  takeUndo('Removed from the project')
  project.team = project.team?.filter(member => member.staffId !== staffId)
  commit(project)
  showUndo('Removed from the project')
}

/**
 * One row per person and required certification, so somebody who needs two appears twice. Without
 * a held certificate the number stays empty.
 */
const sheet = () => ({
  name: 'Competence',
  rows: competence(proj(), db.staff, today()).map(({ name, role, cert, held, expires, status }) => ({
    Name: name,
    Role: role,
    'Required Cert': cert,
    Number: held?.number ?? '',
    Expires: expires,
    Status: status.toUpperCase(),
  })),
})

export function installTeamScreen(): void {
  EXT.views.team = { draw: teamView, label: 'QA/QC team', icon: 'team', section: 'Quality management', place: 70 }
  EXT.actions['team-add'] = addMember
  // Without an id the empty string matches no member, and editMember ends without opening a
  // dialog.
  EXT.actions['team-edit'] = button => editMember(button.dataset.id ?? '')
  EXT.actions['team-del'] = button => removeMember(button.dataset.id ?? '')
  EXT.actions['export-team'] = () => exportX('Competence matrix', [sheet()])
  // Registered as a function, so the sheet is built from the project that is open when it is asked
  // for.
  EXT.sheets.push(() => [sheet()])
}
