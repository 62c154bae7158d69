// Primavera's XER: tables, one after the other. A line begins with %T and the table's name, %F and its fields, or %R and
// the values of a row.
import { toISO } from '../../../papers/readers/dates.ts'
import type { ReadSchedule } from '../common/channels.ts'
import type { PlannedWork } from '../common/records.ts'

type Row = Readonly<Record<string, string | undefined>>

export function readXer(text: string): ReadSchedule {
  const tables = { PROJECT: [] as Row[], TASK: [] as Row[] }
  let rows: Row[] | undefined
  let fields: string[] = []
  for (const line of text.split(/\r?\n/)) {
    const [kind, ...cells] = line.split('\t')
    if (kind === '%T') {
      rows = tables[cells[0] as keyof typeof tables]
      fields = []
    } else if (kind === '%F') fields = cells
    else if (kind === '%R' && fields.length > 0)
      rows?.push(Object.fromEntries(fields.map((field, at) => [field, cells[at]])))
  }
  const isLinked = linkedAmong(tables.PROJECT)
  return { activities: tables.TASK.filter(({ proj_id }) => !isLinked(proj_id)).map(activity) }
}

/** Of a project that another one merely refers to, the file has some activities at level 1. */
function linkedAmong(projects: readonly Row[]): (project: string | undefined) => boolean {
  const levels = new Map(projects.map(({ proj_id, loaded_scope_level }) => [proj_id, Number(loaded_scope_level)]))
  const hasWhole = [...levels.values()].some(level => level > 1)
  return project => hasWhole && levels.get(project) === 1
}

/** The planned dates stay what they were once the work has begun: then its actual and expected ones hold. */
function activity(task: Row): PlannedWork {
  const hasBegun = /^TK_(?:Active|Complete)$/.test(task.status_code ?? '') && task.act_start_date
  const kinds = hasBegun ? ['act', 'early', 'target'] : ['target', 'early', 'act']
  const day = (end: 'start' | 'end') => toISO(kinds.map(kind => task[`${kind}_${end}_date`]).find(Boolean))
  return {
    code: task.task_code?.trim() ?? '',
    name: task.task_name?.trim() ?? '',
    start: day('start'),
    finish: day('end'),
  }
}
