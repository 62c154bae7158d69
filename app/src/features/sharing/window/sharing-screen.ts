// Team sharing: who is on the team, what they changed last, and how one leaves it.
import type { State } from '../../../base/kernel/common/changes.ts'
import { localTime, today } from '../../../base/kernel/common/days.ts'
import type { Role } from '../../../base/kernel/common/roles.ts'
import { NUMCMP, plural } from '../../../base/kernel/common/text.ts'
import { askFields } from '../../../base/kernel/window/ask-fields.ts'
import { db, emptyDb } from '../../../base/kernel/window/database.ts'
import { askHost } from '../../../base/kernel/window/host.ts'
import { deleteRecords } from '../../../base/kernel/window/record-editor.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { myRole } from '../../../base/kernel/window/rights.ts'
import { persist, showSaved, storeData } from '../../../base/kernel/window/saving.ts'
import { commit, screenHead } from '../../../base/kernel/window/screen.ts'
import { askConfirm, cancelButton, modal } from '../../../base/page/dialogs.ts'
import { options } from '../../../base/page/fields.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { showFailure, toast } from '../../../base/page/toast.ts'
import { PRODUCT } from '../../../base/product.ts'
import { dataPlace } from '../../../base/reports/window/data-screen.ts'
import type { KeptCopy, RecentChange } from '../common/channels.ts'
import type { MemberRecord } from '../common/records.ts'
import { describe, ROLES } from '../common/rights.ts'
import { formerPlaces } from './former-place.ts'
import { once, ownView } from './joining.ts'
import { overlookedCard } from './overlooked.ts'
import { replacedCard } from './replaced.ts'
import { refreshTeam, showData, stopTeam, TEAM } from './team.ts'
import { tellUnreachable } from './unreachable.ts'

/**
 * Limits what is drawn, not what TEAM.recent holds. It is applied after the entries of the audit
 * trail are taken out, so these use up none of the 60 lines.
 */
const MOST_RECENT = 60

/**
 * TEAM is read at each drawing: the same menu entry offers creating and joining without a team,
 * and the member list with one.
 */
const sharingView = (): Html => (TEAM ? teamView() : ownView())

function teamView(): Html {
  // The assertion holds because sharingView() draws this only when there is a team.
  const { teamName, dir, name, reachable, refused } = TEAM!
  // The trail has an entry for each change that stands here already.
  const recent = TEAM!.recent.filter(({ c }) => c !== 'auditLog')
  // Decides here only what is offered: the role lists, the buttons for removal, and the link for a
  // former manager, which others see when formerPlaces() finds something.
  const isManager = myRole() === 'manager'
  // toSorted() leaves db.members in its own order. QC managers come first: with b a manager and a
  // not, the difference is 1 and b moves ahead. Equal ranks give 0, and then the names decide.
  const members = db.members.toSorted(
    (a, b) => Number(b.role === 'manager') - Number(a.role === 'manager') || NUMCMP(a.name, b.name),
  )
  return html`${screenHead(
    'Team sharing',
    html`${teamName} · shared folder <button class="link" data-act="team-reveal">${dir}</button>${
      !reachable && html` · <button class="link" data-act="team-move">The folder has moved…</button>`
    }`,
    html`<button class="button" data-act="team-refresh">Refresh now</button>`,
  )}
  <section class="card"><h2>Team</h2>
    <div class="table-box"><table><thead><tr><th>Name</th><th>Device</th><th>Role</th><th>Joined</th><th>Last change</th><th><span class="unseen">Removal</span></th></tr></thead>
      <tbody>${members.map(member => memberRow(member, isManager))}</tbody></table></div>
    <p class="muted">To add someone: install ${PRODUCT} on their computer, give them access to the shared folder, and have them choose Team sharing → Join a shared folder. They start as Inspector.${!isManager && ' Only the QC manager can change roles.'}</p>
    <p class="muted">Field inspectors on a phone or tablet: share this folder with them in OneDrive or SharePoint, then have them open the companion phone app’s web address, sign in with their work account and pick the folder. Their fit-up, visual, NDE results and photos arrive here like anyone else’s changes. To take a phone off the team, set it to Viewer or remove it, and remove their access to the folder.</p>
    <p>You are <b>${name}</b> (${ROLES[myRole()].label}). <button class="link" data-act="team-rename">Change my name</button> · <button class="link" data-act="team-leave">Stop sharing on this computer</button>${
      !isManager &&
      formerPlaces().length > 0 &&
      html` · <button class="link" data-act="team-former-place">I was the QC manager on another computer</button>`
    }</p>
    ${refused.map(
      ({ file, count }) =>
        html`<p class="note">${plural(count, 'change')} in the file ${file} of the team folder ${count === 1 ? 'is' : 'are'} damaged, or not written by ${PRODUCT}, and left out. The rest of the file counts.</p>`,
    )}
  </section>
  ${overlookedCard()}${replacedCard()}
  <section class="card between"><h2>Recent changes</h2>
    ${
      recent.length === 0
        ? html`<p class="muted">No changes yet since the last tidy-up of the change files.</p>`
        : html`<div class="recent-changes">${recent.slice(0, MOST_RECENT).map(recentLine)}</div>`
    }</section>`
}

function memberRow({ id, name, role, joined, device }: MemberRecord, isManager: boolean): Html {
  const isMe = id === TEAM?.memberId
  // The time kept for the member's id comes first. Failing that, the first recent change under the
  // same name is taken, here with the entries of the audit trail included. With neither, the cell
  // shows a dash.
  const last = TEAM?.lastBy[id] ?? TEAM?.recent.find(({ who }) => who === name)?.t
  const roles = Object.entries(ROLES).map(([key, { label }]) => [key, label] as const)
  // Without the manager's list a role that ROLES does not know is shown as Viewer. A manager gets
  // no Remove button in the own row; the way out is to stop sharing.
  return html`<tr><td><b>${name}</b> ${isMe && html`<span class="tag">you</span>`}</td>
    <td>${device ? html`${device} <span class="tag">phone app</span>` : 'Computer'}</td>
    <td>${
      isManager
        ? html`<select data-input="member-role" data-id="${id}" aria-label="Role of ${name}">${options(roles, role)}</select>`
        : (ROLES[role] ?? ROLES.viewer).label
    }</td>
    <td>${joined}</td><td>${last ? timeText(last) : '—'}</td>
    <td class="number">${isManager && !isMe && html`<button class="button small" data-act="team-remove" data-id="${id}">Remove</button>`}</td></tr>`
}

function recentLine(change: RecentChange): Html {
  // A change may name something that is not a list of records, or that db does not have, hence the
  // check with Array.isArray() below.
  const list = (db as unknown as State)[change.c] as { id: string }[] | undefined
  // Stays undefined when the record has been deleted since; describe() then has only the change to
  // go by.
  const record = Array.isArray(list) ? list.find(({ id }) => id === change.id) : undefined
  return html`<div><time>${timeText(change.t)}</time><b>${change.who || '?'}</b><span>${describe(change, record)}</span></div>`
}

/** Today's times need no day. */
const timeText = (at: number): string => localTime(new Date(at).toISOString()).replace(`${today()} `, '')

async function rename(): Promise<void> {
  const asked = await askFields<{ name: string }>({
    title: 'Your name on this team',
    fields: [{ k: 'name', label: 'Your name', full: true }],
    values: { name: TEAM?.name },
    // An empty name gives an error at the field; undefined means that nothing is wrong.
    check: ({ name }) => (name ? undefined : { name: 'Enter your name' }),
  })
  // The dialog may have been cancelled, or the team left while it was open.
  if (!asked || !TEAM) return
  const { name } = asked
  // The host comes first: if it fails, the name in TEAM and in the member list stays as it was.
  await askHost('team:rename', name)
  TEAM.name = name
  const member = db.members.find(({ id }) => id === TEAM?.memberId)
  if (member) member.name = name
  // Without a member record of one's own commit() still runs, just with no record to name.
  commit(...(member ? [member] : []))
}

/**
 * The box for a copy is drawn only when the window holds team data. leave() finds it by its id,
 * keepTeamCopy, so the two must agree.
 */
const askToLeave = (): Promise<void> =>
  modal(() => ({
    title: 'Stop sharing on this computer?',
    body: html`<p>The team’s data stays in the shared folder for everyone else. This computer goes back to working on its own.</p>
      ${!TEAM?.isEmpty && html`<label class="tick"><input type="checkbox" id="keepTeamCopy" checked>Keep a copy of the team’s current data on this computer (replaces the data that was here before; the old file is kept as a backup)</label>`}`,
    foot: html`${cancelButton}<button class="button danger" data-act="team-leave-go">Stop sharing</button>`,
  }))

async function leave(): Promise<void> {
  if (!TEAM) return
  // Somebody who is alone on the team may always go. With one manager and two inspectors the
  // manager is held back, but only while the folder can be reached.
  const isLastManager = myRole() === 'manager' && managers().length === 1 && db.members.length > 1
  if (isLastManager && TEAM.reachable) return showFailure(ONE_MANAGER)
  // Read before the first await, while the dialog is still there. Where no box was drawn, this
  // gives false and no copy is kept.
  const keep = document.querySelector<HTMLInputElement>('#keepTeamCopy')?.checked ?? false
  // Stores what was changed until now before the folder is left. A window without team data has
  // nothing to store.
  if (!TEAM.isEmpty) await storeData(false)
  const copy = await once(() => leaveFolder(keep))
  // Must be compared with undefined exactly: null means that the team was left without a copy, and
  // the steps below still have to run.
  if (copy === undefined) return
  stopTeam()
  // Brings back the data this computer has for itself; where the host has none, the window starts
  // with an empty database.
  showData((await askHost('db:load')) ?? emptyDb(), 'start')
  showSaved('')
  // With three documents this reads ", with 3 documents", with none it is empty. When copy is null
  // the text is not used.
  const documents = copy && (copy.documents > 0 ? `, with ${plural(copy.documents, 'document')}` : '')
  toast(copy ? `Sharing stopped — a copy of the team data is on this computer${documents}` : 'Sharing stopped')
}

/** Answers what was kept of a copy, if one was; nothing when this computer stays on the team. */
async function leaveFolder(keep: boolean): Promise<KeptCopy | null | undefined> {
  try {
    // The await keeps a failure inside this try. Without it the rejected promise would go straight
    // to the caller and the catch block would not run.
    return await askHost('team:leave', keep)
  } catch {
    // With data in the window a copy can be kept: nobody is held by a folder that is gone for good.
    if (!TEAM?.isEmpty) return void showFailure('Team folder not reachable — changes kept, retrying')
    // Reached only when the window has no team data, since the branch above returns otherwise.
    const question =
      'Your last changes have not reached the team folder. They will if you join the same team again next. Stop sharing now?'
    // Asks the host a second time, without a copy, as there are no data to keep, and with the
    // extra true only after the user agreed. A refusal gives undefined, and the computer stays on
    // the team. A failure of this second call goes on to the caller.
    return (await askConfirm(question, { ok: 'Stop sharing' })) ? askHost('team:leave', false, true) : undefined
  }
}

/**
 * Told both when the last manager wants to leave and when that manager would get another role.
 */
const ONE_MANAGER = 'The team needs at least one QC manager'

const managers = (): MemberRecord[] => db.members.filter(({ role }) => role === 'manager')

export function installSharingScreen(): void {
  // Without a team the question goes on to next(), so the answer from before this extension still
  // stands.
  dataPlace.extend(
    next => () =>
      TEAM
        ? {
            text: `Shared with ${TEAM.teamName} through the team folder.`,
            button: ['Open team folder', 'team-reveal'],
          }
        : next(),
  )
  EXT.views.sharing = { draw: sharingView, label: 'Team sharing', icon: 'share', section: 'Data', place: 20 }
  // The keys are the data-act values of the buttons drawn above and, for team-reveal, of the one
  // given to dataPlace.
  Object.assign(EXT.actions, {
    'team-refresh': refreshTeam,
    'team-reveal': () => askHost('team:reveal'),
    'team-rename': rename,
    'team-leave': async () => {
      await askToLeave()
      // Somebody who closes the dialog without leaving, and has no team data in the window, is
      // told again that the folder cannot be reached; otherwise an empty window would be left.
      if (TEAM?.isEmpty) void tellUnreachable()
    },
    'team-leave-go': leave,
    'team-remove': async (button: HTMLElement) => {
      const member = db.members.find(({ id }) => id === button.dataset.id)
      // Put together before the member is checked, hence the question mark; it is asked only if
      // the member is still there.
      const question = `Remove ${member?.name} from the team? Their past changes stay. They can still open the folder unless you remove their access to it.`
      if (member && (await askConfirm(question))) deleteRecords('members', [member.id], `${member.name} removed`)
    },
  })
  EXT.inputs['member-role'] = choice => {
    const member = db.members.find(({ id }) => id === choice.dataset.id)
    if (!member) return
    // Keeps at least one manager on the team. Choosing manager again, or changing one of two
    // managers, passes.
    if (member.role === 'manager' && choice.value !== 'manager' && managers().length === 1) {
      // The browser already shows the new choice, so the list has to be set back by hand to agree
      // with the unchanged record.
      choice.value = 'manager'
      return showFailure(ONE_MANAGER)
    }
    // The cast holds for the lists drawn by memberRow(), whose values are the keys of ROLES.
    member.role = choice.value as Role
    persist(member)
  }
}
