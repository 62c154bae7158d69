// What the schedule asks of the host.
import type { PlannedWork } from './records.ts'

export interface ReadSchedule {
  activities: PlannedWork[]
  /** Their codes are places in an outline or a list: whatever is put in above gives them others. */
  codesMove?: boolean
}

export interface ScheduleChannels {
  /** Asks for a schedule and reads it; null when the user cancels. */
  'schedule:read': () => (ReadSchedule & { file: string }) | null
}
