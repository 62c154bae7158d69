// The window opened without the team's data, as their folder cannot be reached.
import { EXT } from '../../../base/kernel/window/registry.ts'
import { modal } from '../../../base/page/dialogs.ts'
import { html } from '../../../base/page/html.ts'
import { toast } from '../../../base/page/toast.ts'
import { openTeam, TEAM } from './team.ts'

/** Stays until the folder is back, or this computer works on its own again. */
export const tellUnreachable = (): Promise<void> =>
  modal(() => ({
    stays: true,
    title: 'Team folder not reachable',
    body: html`<p>Your team’s data lie in <b>${TEAM?.dir}</b>, which this computer cannot read now.</p>
      <p>${TEAM?.problem}</p>
      <p>Changes that you made earlier are kept on this computer.</p>`,
    foot: html`<button class="button apart" data-act="team-leave">Stop sharing…</button>
      <button class="button" data-act="team-move">The folder has moved…</button>
      <button class="button main-action" data-act="team-retry" autofocus>Retry</button>`,
  }))

export function installUnreachable(): void {
  EXT.actions['team-retry'] = async () => {
    if (TEAM && !(await openTeam(TEAM))) toast('Still not reachable')
  }
}
