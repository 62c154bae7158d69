// The XML of Primavera P6, with an Activity for each line of the schedule, and of Microsoft Project, with a Task.
import { unescaped } from '../../../papers/documents/host/word-xml.ts'
import { toISO } from '../../../papers/readers/dates.ts'
import type { ReadSchedule } from '../common/channels.ts'
import type { PlannedWork } from '../common/records.ts'

const BASELINES = /<BaselineProject[\s>][\s\S]*?<\/BaselineProject>/g
const ACTIVITY = /<(Task|Activity)>([\s\S]*?)<\/\1>/g
/** Parts of a task that have dates of their own. They stand behind its own. */
const OTHER_DATES = /<(?:Baseline|TimephasedData)>/

export function readXml(text: string): ReadSchedule {
  const activities: PlannedWork[] = []
  for (const [, , content = ''] of text.replace(BASELINES, '').matchAll(ACTIVITY)) {
    const [own = ''] = content.split(OTHER_DATES, 1)
    const first = (...names: string[]) => names.map(name => value(own, name)).find(Boolean) ?? ''
    const name = value(own, 'Name')
    if (!name || isNoWork(own)) continue
    const hasBegun = value(own, 'ActualStartDate') !== ''
    activities.push({
      code: first('WBS', 'Id', 'ID', 'UID'),
      name,
      start: toISO(hasBegun ? first('ActualStartDate', 'StartDate') : first('Start', 'PlannedStartDate', 'StartDate')),
      finish: toISO(
        hasBegun
          ? first('ActualFinishDate', 'FinishDate', 'PlannedFinishDate')
          : first('Finish', 'PlannedFinishDate', 'FinishDate'),
      ),
    })
  }
  return { activities, codesMove: text.includes('<Task>') }
}

/** A heading over other tasks, a task of another project that this one waits for, or one that was switched off. */
const isNoWork = (task: string): boolean =>
  value(task, 'Summary') === '1' || value(task, 'ExternalTask') === '1' || value(task, 'Active') === '0'

/** The text of the first element of that name. */
function value(content: string, name: string): string {
  const tag = `<${name}>`
  const at = content.indexOf(tag)
  if (at < 0) return ''
  const end = content.indexOf('<', at + tag.length)
  return content.startsWith(`</${name}>`, end) ? unescaped(content.slice(at + tag.length, end)).trim() : ''
}
