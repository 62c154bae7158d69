// Every change reaches the disk on one path: `persist` waits for a quiet moment and
// sends the whole database to the host. A window that closes earlier saves first.
import type { WrittenJson } from '../../desktop/common/bridge.ts'
import { askConfirm, mayLeave } from '../../page/dialogs.ts'
import { extendable } from '../../page/extendable.ts'
import { unsavedIn } from '../../page/patch.ts'
import { showSaveState } from '../../page/save-state.ts'
import { showFailure } from '../../page/toast.ts'
import { timeNow } from '../common/days.ts'
import { atOnce, type Steps } from '../common/steps.ts'
import { takeChanges, whenChanged } from './changes.ts'
import { dataChanged, db, replaceDb, revision } from './database.ts'
import { answer, askHostToWrite } from './host.ts'
import { whyNotSaved } from './rights.ts'
import { finish } from './steps.ts'
import { whileWorking } from './working.ts'
import { writeJson } from './written-json.ts'

const QUIET_MS = 250
/** What a crash costs whoever types without a pause. */
const LONGEST_MS = 2500
/** After a failure, such as a full disk. */
const AGAIN_MS = 5000

/** One scheduled save at most. */
let saveTimer: ReturnType<typeof setTimeout> | undefined
/** When the oldest change was made that no save holds yet. */
let pendingSince = 0
/** What the user has read already. */
let lastFailure = ''
let savedRevision = 0
let held = false

/**
 * Schedules a save. Name the records that changed, one by one or as lists, so that nobody has to compare all of them:
 * a list of thousands has no room among the arguments of a call. Answers how many did change.
 */
export const persist = extendable((...changed: object[]): number => {
  dataChanged()
  const changes = takeChanges(changed)
  whenChanged(changes)
  if (!held) saveSoon()
  return changes.length
})

function saveSoon(): void {
  showSaveState('Saving…', 'busy')
  pendingSince ||= Date.now()
  const isLate = Date.now() - pendingSince > LONGEST_MS
  saveIn(isLate ? 0 : QUIET_MS, !isLate)
}

function saveIn(time: number, inSteps: boolean): void {
  clearTimeout(saveTimer)
  saveTimer = setTimeout(save, time, inSteps)
}

/**
 * Puts the data as they are now where they are kept: into the data file, unless a feature keeps them elsewhere.
 * With `inSteps` it lets whoever types go first, and answers false when the data changed meanwhile.
 */
export const storeData = extendable(async (inSteps: boolean): Promise<boolean> => {
  const json: WrittenJson = []
  const writing = writeJson(db, json)
  const sent = revision
  if (!inSteps) atOnce(writing)
  // A change made meanwhile has scheduled the next save: this one would hold half of it.
  else if (!(await finish(writing, () => revision !== sent))) return false
  await askHostToWrite('db:save', json)
  return true
})

/** True once the data as it is now stands on the disk; else the user was told why not. */
export async function saveNow(): Promise<boolean> {
  lastFailure = ''
  let isStored = true
  // What was changed while the host wrote has its own turn.
  while (isStored) {
    clearTimeout(saveTimer)
    isStored = (await save(false)) && !isSaved()
  }
  return isSaved()
}

/** Adds what has to be saved with the changes. */
export const beforeSaving = extendable(async (_inSteps: boolean): Promise<void> => {})

/** False when the data could not be stored. */
async function save(inSteps: boolean): Promise<boolean> {
  await beforeSaving(inSteps)
  // This save has what was changed until now.
  clearTimeout(saveTimer)
  saveTimer = undefined
  const sent = revision
  const since = pendingSince
  pendingSince = 0
  try {
    if (!(await storeData(inSteps))) {
      pendingSince = since
      return false
    }
  } catch (failure) {
    const { message } = failure as Error
    showSaveState('Not saved', 'fail', message)
    if (message !== lastFailure) showFailure(`Could not save: ${message}`)
    lastFailure = message
    if (!saveTimer) saveIn(AGAIN_MS, true)
    return false
  }
  lastFailure = ''
  savedRevision = Math.max(savedRevision, sent)
  if (!saveTimer) showSaved(timeNow())
  return true
}

/** Keeps the data as they are now in a dated file, before others take their place. */
export const keepState = extendable(async (): Promise<void> => {
  const written = !held && (await whileWorking('Keeping the present data…', writtenData()))
  if (written) await askHostToWrite('db:keep', written.result)
})

/** The data as they are now. Whoever types goes first, and the writing begins anew. */
export function* writtenData(): Steps<WrittenJson> {
  for (;;) {
    const json: WrittenJson = []
    const begun = revision
    for (const writing = writeJson(db, json); revision === begun; yield) if (writing.next().done) return json
  }
}

/** Says where the data were saved, and when. */
export const showSaved = extendable((time: string): void => showSaveState(`Saved locally ${time}`))

/** The last chance to put what a feature holds back into the data. */
export const beforeClosing = extendable((): void => {})

/** What would be lost beside the typed changes, each as a sentence. */
export const leftUndone = extendable((): string[] => [])

const hasDrafts = (): boolean => unsavedIn(document.body).length > 0

const needsUser = (): boolean => hasDrafts() || leftUndone().length > 0

const isSaved = (): boolean => held || savedRevision === revision

/** The data file cannot be read: until a backup is restored, nothing may be written over it. */
export function holdSaving(): void {
  held = true
  showSaveState('Not saved', 'fail')
}

/** What was just loaded needs no save. */
export const markSaved = (): void => {
  savedRevision = revision
}

export function installSaving(): void {
  // The host asks before the window closes; then, with the window in sight, whatever needs the user.
  answer('save-now', async () => {
    beforeClosing()
    return isSaved() || saveNow()
  })
  answer('has-drafts', needsUser)
  answer('close-unsaved', async () => {
    if (needsUser()) {
      if (hasDrafts() && !(await mayLeave(document.body))) return false
      const undone = leftUndone()
      const question = [...undone, 'Close the window all the same?'].join(' ')
      if (undone.length > 0 && !(await askConfirm(question, { ok: 'Close anyway', cancel: 'Keep it open' })))
        return false
      if (isSaved() || (await saveNow())) return true
    }
    return askConfirm('The last changes could not be saved. Close the window and discard them?', {
      ok: 'Close anyway',
      cancel: 'Keep it open',
    })
  })
  whyNotSaved.extend(next => list => (held ? 'The data file cannot be read: restore a backup first.' : next(list)))
  replaceDb.extend(next => (data, kind) => {
    if (kind === 'restore') held = false
    next(data, kind)
  })
  // Without this the browser would close at once, and what is pending would be lost.
  window.addEventListener('beforeunload', event => {
    beforeClosing()
    if (!isSaved() || needsUser()) event.preventDefault()
  })
}
