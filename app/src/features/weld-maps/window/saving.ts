// The open project is saved when its user pauses, at once after joints are confirmed, and before the window closes.
import { timeNow } from '../../../base/kernel/common/days.ts'
import { inTurns } from '../../../base/kernel/common/turns.ts'
import { askConfirm } from '../../../base/page/dialogs.ts'
import { showSaveState } from '../../../base/page/save-state.ts'
import { showFailure } from '../../../base/page/toast.ts'
import type { WeldMapProject } from '../common/records.ts'
import { answer, askHostWritten } from './host.ts'
import { adopt, project, projectChanged, projectOpened } from './open-project.ts'
import { written } from './written-project.ts'

const QUIET_MS = 600
/** What a crash costs whoever works without a pause. */
const LONGEST_MS = 3000
/** After a failure, such as a folder that is away. */
const AGAIN_MS = 5000

let timer: ReturnType<typeof setTimeout> | undefined
/** When the oldest change was made that no save holds yet. */
let pendingSince = 0
/** The state that stands on the disk. */
let onDisk: WeldMapProject | undefined
/** What the user has read already. */
let lastFailure = ''

const isSaved = (): boolean => project === onDisk

/** Also after Undo has led back to what is on the disk: another state may be on its way there. */
function saveSoon(): void {
  showSaveState('Saving…', 'busy')
  pendingSince ||= Date.now()
  saveIn(Math.min(QUIET_MS, Math.max(0, pendingSince + LONGEST_MS - Date.now())))
}

function saveIn(time: number): void {
  clearTimeout(timer)
  timer = setTimeout(save, time)
}

const inTurn = inTurns()

/** True once the project as it is now stands on the disk. */
export const save = (): Promise<boolean> => {
  clearTimeout(timer)
  return inTurn(saveNow)
}

async function saveNow(): Promise<boolean> {
  const sent = project
  pendingSince = 0
  if (!sent) return true
  if (isSaved()) {
    showSaveState(`Saved ${timeNow()}`)
    return true
  }
  try {
    const added = await askHostWritten('wm:project:save', await written(sent))
    lastFailure = ''
    const isLatest = project === sent
    onDisk = sent
    if (added.length > 0 && project?.id === sent.id) takeIn(added, isLatest)
    if (isSaved()) showSaveState(`Saved ${timeNow()}`)
    return isSaved()
  } catch (failure) {
    const { message } = failure as Error
    showSaveState('Not saved', 'fail', message)
    if (message !== lastFailure) showFailure(`Could not save: ${message}`)
    lastFailure = message
    saveIn(AGAIN_MS)
    return false
  }
}

/** Proposals that another program has added to the file. */
function takeIn(added: NonNullable<WeldMapProject['aiDrafts']>, isLatest: boolean): void {
  adopt(state => ({ ...state, aiDrafts: [...(state.aiDrafts ?? []), ...added] }))
  if (isLatest) onDisk = project
}

export function installSaving(): void {
  projectOpened.extend(next => () => {
    onDisk = project
    showSaveState('')
    next()
  })
  projectChanged.extend(next => () => {
    next()
    saveSoon()
  })
  answer('save-now', save)
  answer('has-drafts', () => false)
  answer('close-unsaved', () =>
    askConfirm('The last changes could not be saved. Close the window and discard them?', {
      ok: 'Close anyway',
      cancel: 'Keep it open',
    }),
  )
  // Without this the browser would close at once, and what is pending would be lost.
  window.addEventListener('beforeunload', event => {
    // Some entries count once their field is left.
    ;(document.activeElement as HTMLElement | null)?.blur()
    if (!isSaved()) event.preventDefault()
  })
}
