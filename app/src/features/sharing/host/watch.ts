// Looks at the team folder every few seconds, and knows what keeps it from working.
import type { Team } from './team.ts'

const EVERY_MS = 4000
/** A scanner or a synchronising program may hold a file for a moment. */
const MOMENT_MS = 2000
const SILENT_MS = 10_000

export type Watch = ReturnType<typeof watchTeam>

interface Hearer {
  /** Others have changed something, or the folder has come or gone. */
  tell(): void
  /** The folder has all own changes. */
  settled(): void
  log(line: string): void
}

export function watchTeam(team: Team, { tell, settled, log }: Hearer) {
  let problem: string | null = null
  /** When the first look began of those that have not gone well. */
  let since: number | undefined
  const timer = setInterval(look, EVERY_MS).unref()

  async function look(): Promise<void> {
    since ??= Date.now()
    if (!problem && Date.now() - since > SILENT_MS) say('The team folder does not answer. Have a look at the network.')
    try {
      await team.look()
      since = undefined
      settled()
      say(null)
    } catch (failure) {
      if (since && Date.now() - since > MOMENT_MS) say((failure as Error).message)
    }
    if (team.hasNews()) tell()
  }

  function say(next: string | null): void {
    if (next === problem) return
    problem = next
    if (problem) log(`team folder: ${problem}`)
    tell()
  }

  return { look, problem: () => problem, end: () => clearInterval(timer) }
}
