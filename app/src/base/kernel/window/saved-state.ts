// What a backup or a copy of the data file holds, in words.
import type { SavedState } from '../common/channels.ts'
import { localTime } from '../common/days.ts'
import type { Database } from '../common/records.ts'
import { plural } from '../common/text.ts'
import { EXT, type ListKey } from './registry.ts'

const countedLists = () =>
  Object.entries(EXT.lists).flatMap(([key, { counted, ofProject = '' }]) =>
    counted ? [{ key: key as ListKey, name: ofProject }] : [],
  )

/** Some other program's file may have lists of these names as well. */
export function isDatabase(data: unknown): data is Database {
  const lists = (data ?? {}) as Record<string, unknown>
  return (
    areRecords(lists.projects) &&
    lists.projects.some(({ id, name }) => typeof id === 'string' && typeof name === 'string') &&
    countedLists().every(({ key }) => {
      const list = lists[key]
      return areRecords(list) && list.every(record => !record || typeof record.projectId === 'string')
    })
  )
}

/** An entry that is damaged is left out later, and keeps nobody from the others. */
const areRecords = (list: unknown): list is Record<string, unknown>[] =>
  Array.isArray(list) && list.every(entry => typeof entry === 'object')

/** "15 welds in 2 projects" */
export const contents = (data: Database): string =>
  `${countedLists().map(({ key, name }) => plural((data[key] ?? []).length, name))} in ${plural(data.projects.length, 'project')}`

/** "15 welds in 2 projects, saved 2026-12-30 14:05" */
export const whatIsIn = ({ saved }: SavedState, data: Database): string =>
  `${contents(data)}, saved ${localTime(saved)}`
