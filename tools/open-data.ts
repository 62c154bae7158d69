// What it costs the host to open a team's data, or the same data alone: each in a program of its own.
//   node --expose-gc tools/open-data.ts team|alone FOLDER       prints milliseconds of the processor, and megabytes
import { dataFileHandlers } from '../app/src/base/kernel/host/data-file.ts'
import type { Host } from '../app/src/base/kernel/host/host.ts'
import { member } from '../app/src/features/sharing/testing/member.ts'

const [, , kind, folder = ''] = process.argv

const memory = (): number => {
  globalThis.gc!()
  return process.memoryUsage().heapUsed / 1e6
}

const before = memory()
const started = process.cpuUsage()
const open = kind === 'team' ? member(folder, '')['team:load'] : dataFileHandlers({ folder } as Host)['db:load']
const data = await open()
JSON.stringify(data)
const { user, system } = process.cpuUsage(started)
console.log(JSON.stringify({ time: (user + system) / 1000, memory: memory() - before, is: Boolean(data) }))
process.exit()
