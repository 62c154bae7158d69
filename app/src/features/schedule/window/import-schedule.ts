// Each import replaces the project's schedule.
import { ofProject } from '../../../base/kernel/common/groups.ts'
import { plural } from '../../../base/kernel/common/text.ts'
import { db, mine, proj } from '../../../base/kernel/window/database.ts'
import { askHost } from '../../../base/kernel/window/host.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { deleteRecords } from '../../../base/kernel/window/record-editor.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { commit } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { askConfirm } from '../../../base/page/dialogs.ts'
import { showFailure, showUndo, toast } from '../../../base/page/toast.ts'
import { keptIds } from '../common/keep-ids.ts'

async function importSchedule(): Promise<void> {
  // Taken before the first wait, as proj() would answer with another project if the user switched
  // meanwhile.
  const projectId = proj().id
  const read = await askHost('schedule:read').catch(({ message }: Error) =>
    showFailure(`Could not read that file: ${message}`),
  )
  // Reading takes a while: the user may have gone on to another project.
  if (!read || !db.projects.some(({ id }) => id === projectId)) return
  const { activities, file } = read
  if (activities.length === 0) return toast('No activities found in that file')
  const said = `${plural(activities.length, 'activity', 'activities')} imported from ${file}`
  // Has to run while db.schedule still holds the earlier activities, since it matches the new ones
  // against them. The map is keyed by the activity objects themselves, so the ones from read must
  // be used below, not copies. A kept id lets a request that was raised for an activity still find
  // it after the next import.
  const ids = keptIds(ofProject(db.schedule, projectId), read)
  // Comes before the change, so that undo can lead back to the earlier schedule.
  takeUndo(said)
  // Activities of other projects pass through untouched. One that has no match in the earlier
  // schedule gets a new id.
  db.schedule = [
    ...db.schedule.filter(activity => activity.projectId !== projectId),
    ...activities.map(activity => ({ ...activity, id: ids.get(activity) ?? uid(), projectId, source: file })),
  ]
  commit()
  showUndo(said)
  // The import stands even then; this merely tells why the look-ahead stays empty. A single
  // activity with a start is enough to keep it quiet.
  if (!activities.some(({ start }) => start))
    showFailure(`${file} tells no start of its activities, so no inspection comes up. Name that column “Start”.`)
}

async function clearSchedule(): Promise<void> {
  if (!(await askConfirm('Remove the imported schedule from this project?'))) return
  deleteRecords(
    'schedule',
    mine('schedule').map(({ id }) => id),
    'Schedule removed',
  )
}

export function installImport(): void {
  EXT.actions['sched-import'] = importSchedule
  EXT.actions['sched-clear'] = clearSchedule
}
