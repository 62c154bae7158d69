/*
 * Measures how long look and compact hold up the event loop, on a team loaded from folders under
 * /tmp/y2. The steps share that one team and run strictly in turn, so each look after compact
 * works on whatever compact left.
 */
import { monitorEventLoopDelay } from 'node:perf_hooks'
import { copiesIn, placeOfCopies } from '../app/src/features/sharing/host/copies.ts'
import { journalIn, openJournal } from '../app/src/features/sharing/host/journal.ts'
import { openTeam } from '../app/src/features/sharing/host/team.ts'
import { teamFiles } from '../app/src/features/sharing/host/team-files.ts'
import { at } from '../app/src/features/sharing/testing/small-team.ts'

const home = '/tmp/y2/ann'
const team = openTeam(
  { memberId: 'ann', author: 'ann', name: 'ann', role: 'manager', seen: 0, sent: 0 },
  teamFiles('/tmp/y2/Tolvex Team Data', 'ann', copiesIn(placeOfCopies(home))),
  openJournal(journalIn(home)),
)
await team.load()
const step = async (name: string, work: () => Promise<unknown>) => {
  const delay = monitorEventLoopDelay({ resolution: 1 })
  delay.enable()
  const t = performance.now(),
    c = process.cpuUsage()
  const answer = await at(Date.now() + 4 * 86_400_000, work)
  // The delay monitor records from a timer, so this pause lets it register a block that lasted
  // until the work ended; the printed elapsed time includes these 20 ms.
  await new Promise(r => setTimeout(r, 20))
  // The delay histogram is in nanoseconds and CPU usage in microseconds, hence the different
  // divisors.
  console.log(
    name,
    answer,
    'longest',
    (delay.max / 1e6).toFixed(0),
    'ms; took',
    (performance.now() - t).toFixed(0),
    'cpu',
    process.cpuUsage(c).user / 1000,
  )
}
await step('look', () => team.look())
await step('look', () => team.look())
await step('compact', () => team.compact())
await step('look', () => team.look())
await step('look', () => team.look())
process.exit()
