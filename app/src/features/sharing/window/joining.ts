// A computer that works on its own: it shares its data with a team, or joins one.
import { apply, clone, diff, type State } from '../../../base/kernel/common/changes.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { askHost } from '../../../base/kernel/window/host.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { commit, go, screenHead } from '../../../base/kernel/window/screen.ts'
import { formData, part } from '../../../base/page/dom.ts'
import { extendable } from '../../../base/page/extendable.ts'
import { field, fieldError, textInput } from '../../../base/page/fields.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { settle } from '../../../base/page/patch.ts'
import { showFailure, toast } from '../../../base/page/toast.ts'
import type { TeamStatus } from '../common/channels.ts'
import { openTeam, TEAM } from './team.ts'

/**
 * In this literal two backslashes stand for one: the field shows two in front of the server and
 * one after it.
 */
const PLACE_HINT = 'e.g. \\\\server\\quality'
/** Where the system has no dialog for folders, or one that does not show servers. */
const PLACE_TIP = 'Without it you choose the folder in the next step'

/**
 * The handlers find the forms by the ids createTeam and joinTeam, and enter() reads the inputs by
 * their names. A renamed id or input has to be renamed there as well.
 */
export const ownView =
  (): Html => html`${screenHead('Team sharing', 'Right now everything is saved on this computer only.')}
  <div class="cards">
    <section class="card"><h2>Share this data with my team</h2>
      <p>Pick a folder everyone can reach — a network drive, or a OneDrive / SharePoint / Teams folder synced to each computer. Your current projects become the team’s starting point and you become the QC manager. Uploaded PDFs move to the shared folder too.</p>
      <form id="createTeam" class="fields" data-submit="team-create">
        ${field('Your name', textInput('name', '', { hint: 'e.g. Ann Lee' }))}
        ${field('Team or company name', textInput('teamName', '', { hint: 'e.g. Hartwell Piping' }))}
        ${field('Path of the folder, if you know it', textInput('place', '', { hint: PLACE_HINT, tip: PLACE_TIP }), true)}
        <div class="wide"><button class="button main-action" data-act="team-create">Choose shared folder…</button></div>
      </form></section>
    <section class="card"><h2>Join a shared folder</h2>
      <p>Your QC manager has already shared a folder named “Tolvex Team Data”. You’ll see the team’s projects and can log welds, NDE, welders, continuity, materials, hold point releases and corrective actions. The QC manager can change your role.</p>
      <form id="joinTeam" class="fields" data-submit="team-join">
        ${field('Your name', textInput('name', '', { hint: 'e.g. Bo Ek' }))}
        ${field('Path of the folder, if you know it', textInput('place', '', { hint: PLACE_HINT, tip: PLACE_TIP }), true)}
        <div class="wide"><button class="button main-action" data-act="team-join">Find the team folder…</button></div>
      </form>
      <p class="muted">Data already on this computer stays here untouched. Leaving the team later brings you back to it.</p></section>
  </div>
  <section class="card between"><h2>How it works</h2><ul>
    <li>Everyone works at the same time. Each person’s changes are saved in their own file in the folder, and Tolvex combines them weld by weld and field by field, so two people logging different welds — or different fields of the same weld — never overwrite each other. If two people change the same field, the later change wins.</li>
    <li>Changes from others appear within a few seconds. Every change is listed with who made it and when.</li>
    <li><b>QC manager</b> changes everything, including project rules, specs, ITPs and the quality plan. <b>Inspector</b> logs welds, NDE, welders and continuity, materials, hold point releases and corrective actions. <b>Viewer</b> reads and exports only.</li>
    <li>No Tolvex server is involved: the data stays in your company’s folder.</li>
  </ul></section>`

/**
 * One flag for all callers of once(): creating, joining and, in the sharing screen, leaving. None
 * of them can start while another is running.
 */
let isBusy = false

/** Copying documents can take long: a second click meanwhile does nothing. */
export async function once<Answer>(work: () => Promise<Answer>): Promise<Answer | undefined> {
  // No await lies between this check and the next line, so two clicks cannot both get past it.
  // Callers take undefined as a sign to stop.
  if (isBusy) return undefined
  isBusy = true
  try {
    // The await is needed: with a bare promise the finally block would free the flag while the
    // work is still going on.
    return await work()
  } finally {
    // Runs after a failure too, or one rejected request would block sharing until the window is
    // loaded again.
    isBusy = false
  }
}

/** Why the data in the window are not this user's to share, in a sentence; empty when they are. */
export const whyNotShared = extendable((): string => '')

/**
 * The way both forms take: check the name, check that the data may be shared, ask the host, open
 * the team. The status comes back only once the team is open, so the callers go on only with a
 * truthy answer.
 */
async function enter(
  form: HTMLFormElement,
  ask: (typed: Record<string, string>) => Promise<TeamStatus | string | null>,
) {
  const typed = formData(form) as Record<string, string>
  if (!typed.name) return fieldError(form, 'name', 'Enter your name first')
  if (whyNotShared()) return showFailure(whyNotShared())
  const answer = await once(() => ask(typed))
  // A string is the reason of a failure and is shown. Null from the host, or undefined from a busy
  // once(), ends quietly on the next line.
  if (typeof answer === 'string') return showFailure(answer)
  if (!answer) return
  settle(form)
  if (!(await openTeam(answer))) return showFailure(`The team folder is not reachable: ${answer.dir}`)
  return answer
}

async function createTeam(): Promise<void> {
  // Holds on to the object that the user edits while waiting. The imported db can stand for other
  // data once the team is open, so apply() below names db afresh.
  const own = db as unknown as State
  // Has to be taken before the request. Nothing is awaited between here and askHost(), so this
  // copy equals the data handed over there.
  const sent = clone(own)
  const joined = await enter(part('createTeam'), ({ name = '', teamName = '', place }) =>
    askHost('team:create', { name, teamName, place, data: db }),
  )
  if (!joined) return
  // The user went on working while the documents were copied.
  const meanwhile = diff(sent, own)
  // A weld logged while the documents were copied is in own but not in sent, so diff() finds it
  // and it is applied to the data now in the window. Without such edits there is nothing to
  // commit.
  if (meanwhile.length > 0) {
    apply(db as unknown as State, meanwhile)
    commit()
  }
  toast('Sharing is on. Others can now join this folder.')
}

/**
 * Only the name and the path are sent. The records of this computer do not go to the team, so
 * nothing has to be compared afterwards as in createTeam().
 */
async function joinTeam(): Promise<void> {
  const joined = await enter(part('joinTeam'), ({ name = '', place }) => askHost('team:join', name, place))
  if (!joined) return
  go('dashboard')
  toast(`Joined ${TEAM?.teamName}`)
}

/**
 * The names must match the data-act and data-submit values in ownView().
 */
export function installJoining(): void {
  EXT.actions['team-create'] = createTeam
  EXT.actions['team-join'] = joinTeam
}
