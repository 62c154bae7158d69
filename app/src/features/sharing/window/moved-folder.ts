// A server, a drive letter or a synchronised folder gets another name sooner or later: the user tells where the team's
// folder is now, and goes on as the same member.
import { askFields } from '../../../base/kernel/window/ask-fields.ts'
import { askHost } from '../../../base/kernel/window/host.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { storeData } from '../../../base/kernel/window/saving.ts'
import { closeModal } from '../../../base/page/dialogs.ts'
import { html } from '../../../base/page/html.ts'
import { showFailure, toast } from '../../../base/page/toast.ts'
import type { TeamStatus } from '../common/channels.ts'
import { openTeam, TEAM } from './team.ts'
import { tellUnreachable } from './unreachable.ts'

/** Once it is found. */
let found: TeamStatus | undefined

async function askWhere(): Promise<void> {
  found = undefined
  await askFields<{ place: string }>({
    title: 'Where is the team folder now?',
    about: 'Whoever moved it can tell its path. Your changes wait on this computer, and go there.',
    fields: [{ k: 'place', label: 'Path of the “Tolvex Team Data” folder', full: true }],
    values: { place: TEAM?.dir },
    check: async ({ place }) => {
      const problem = place ? await lookIn(place) : 'Enter the path, or choose the folder'
      return problem ? { place: problem } : undefined
    },
    saveLabel: 'Connect',
    apart: html`<button type="button" class="button apart" data-act="team-move-choose">Choose folder…</button>`,
  })
  if (found && (await openTeam(found))) toast('Connected to the team folder')
  else if (TEAM?.isEmpty) void tellUnreachable()
}

/** Answers what is wrong with it. */
async function lookIn(place?: string): Promise<string | undefined> {
  // What was changed until now goes along.
  if (!TEAM?.isEmpty) await storeData(false)
  const answer = await askHost('team:move', place).catch(({ message }: Error) => message)
  if (typeof answer === 'string') return answer
  found = answer ?? undefined
  return undefined
}

export function installMovedFolder(): void {
  EXT.actions['team-move'] = askWhere
  EXT.actions['team-move-choose'] = async () => {
    const problem = await lookIn()
    if (problem) showFailure(problem)
    if (found) closeModal()
  }
}
