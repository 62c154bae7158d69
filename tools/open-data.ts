// What the host has to do for a team's data, and for the same data alone: each in a program of its own.
//   node --expose-gc tools/open-data.ts alone|team FOLDER [DAYS]
// Prints what opening takes, in milliseconds of the processor and megabytes of memory; of a team also how long the host
// answers nobody while it tidies up, so many days from now.
import { monitorEventLoopDelay } from 'node:perf_hooks'
import { setTimeout } from 'node:timers/promises'
import { dataFileHandlers } from '../app/src/base/kernel/host/data-file.ts'
import type { Host } from '../app/src/base/kernel/host/host.ts'
import { member } from '../app/src/features/sharing/testing/member.ts'
import { at } from '../app/src/features/sharing/testing/small-team.ts'

const [, , kind, folder = '', days = '0'] = process.argv

function memory(): number {
  globalThis.gc!()
  return process.memoryUsage().heapUsed / 1e6
}

const team = member(folder, '')
const open = kind === 'team' ? team['team:load'] : dataFileHandlers({ folder } as Host)['db:load']
const before = memory()
const started = process.cpuUsage()
const data = await open()
JSON.stringify(data)
const { user, system } = process.cpuUsage(started)
const opened = { time: (user + system) / 1000, memory: memory() - before }
// It is held until here: alone the host need not keep it.
if (!data) throw new Error(`No data in ${folder}`)
console.log(JSON.stringify({ ...opened, wait: kind === 'team' ? await tidyUp() : 0 }))
process.exit()

async function tidyUp(): Promise<number> {
  const delay = monitorEventLoopDelay({ resolution: 1 })
  delay.enable()
  await at(Date.now() + Number(days) * 86_400_000, async () => {
    if (!(await team['team:compact']())) throw new Error('There was nothing to tidy up.')
    // The host reads what it has written, and packs its own changes.
    await setTimeout(5000)
  })
  return delay.max / 1e6
}
