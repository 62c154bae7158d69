// Reads the schedule that the user chooses, on a thread of its own: those of large plants have 20,000 activities.
import { statSync } from 'node:fs'
import { basename } from 'node:path'
import type { Handlers } from '../../../base/desktop/common/bridge.ts'
import { FOREIGN, inBackground } from '../../../base/kernel/host/background.ts'
import { fileError } from '../../../base/kernel/host/files.ts'
import type { Host } from '../../../base/kernel/host/host.ts'
import type { ScheduleChannels } from '../common/channels.ts'

const SCHEDULE = { name: 'Schedules', extensions: ['xer', 'xml', 'csv', 'txt'] }
/** XML takes 5 KB for each activity, and as much again for each in a baseline. */
const LARGEST = 250 * 1024 * 1024

const { readSchedule } = inBackground<typeof import('./read-schedule.ts')>(
  import.meta.resolve('./read-schedule.ts'),
  FOREIGN,
)

export function scheduleHandlers({ desktop, working }: Host): Handlers<ScheduleChannels> {
  return {
    async 'schedule:read'() {
      const [path] = await desktop.openFiles({ title: 'Import schedule', type: SCHEDULE })
      if (!path) return null
      if (sizeOf(path) > LARGEST) throw new Error('File is too large')
      return { file: basename(path), ...(await working('Reading the schedule…', readSchedule(path))) }
    },
  }
}

function sizeOf(path: string): number {
  try {
    return statSync(path).size
  } catch (failure) {
    throw fileError(path, failure)
  }
}
