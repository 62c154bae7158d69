// What a backup or a copy of the data file holds, in words.
import type { Database } from '../../../database.ts'
import type { SavedState } from '../common/channels.ts'
import { localTime } from '../common/days.ts'
import { plural } from '../common/text.ts'

/** Some other program's file may have lists of these names as well. */
export function isDatabase(data: unknown): data is Database {
  const { projects, welds } = (data ?? {}) as Partial<Database>
  return (
    areRecords(projects) &&
    projects.some(({ id, name }) => typeof id === 'string' && typeof name === 'string') &&
    areRecords(welds) &&
    welds.every(weld => !weld || typeof weld.projectId === 'string')
  )
}

/** An entry that is damaged is left out later, and keeps nobody from the others. */
const areRecords = (list: unknown): list is Record<string, unknown>[] =>
  Array.isArray(list) && list.every(entry => typeof entry === 'object')

/** "15 welds in 2 projects" */
export const contents = ({ projects, welds }: Database): string =>
  `${plural(welds.length, 'weld')} in ${plural(projects.length, 'project')}`

/** "15 welds in 2 projects, saved 2026-12-30 14:05" */
export const whatIsIn = ({ saved }: SavedState, data: Database): string =>
  `${contents(data)}, saved ${localTime(saved)}`
