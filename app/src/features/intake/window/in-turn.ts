// Reviews come one after the other, and never in place of a dialog in which the user is typing.
import { inTurns } from '../../../base/kernel/common/turns.ts'
import { db, proj } from '../../../base/kernel/window/database.ts'
import { switchProject } from '../../../base/kernel/window/projects.ts'
import { closeModal, isDialogOpen } from '../../../base/page/dialogs.ts'
import { unsavedIn } from '../../../base/page/patch.ts'

const next = inTurns()

/** Starts the work when all that was asked for before is done, and no dialog is open. */
export const inTurn = (work: () => Promise<unknown> | unknown): Promise<void> =>
  next(async () => {
    await untilNoDialog()
    await work()
  })

let waiting: (() => void)[] = []

export async function untilNoDialog(): Promise<void> {
  while (isDialogOpen()) await new Promise<void>(resolve => waiting.push(resolve))
}

const TYPING_MS = 500

/** Documents belong to the project for which they were brought in, also when the user has gone to another meanwhile. */
export async function backIn(project: string): Promise<void> {
  while (proj().id !== project && db.projects.some(({ id }) => id === project)) {
    await untilNoDialog()
    if (unsavedIn(document.body).length === 0) switchProject(project)
    else await new Promise(resolve => setTimeout(resolve, TYPING_MS))
  }
}

export function installInTurn(): void {
  closeModal.extend(next => () => {
    next()
    const resolved = waiting
    waiting = []
    // Whoever closed it may open the next dialog at once.
    setTimeout(() => {
      for (const resolve of resolved) resolve()
    })
  })
}
