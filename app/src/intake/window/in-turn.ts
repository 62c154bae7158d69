// Reviews come one after the other, and never in place of a dialog in which the user is typing.
import { closeModal, isDialogOpen } from '../../page/dialogs.ts'

let last: Promise<unknown> = Promise.resolve()

/** Starts the work when all that was asked for before is done, and no dialog is open. */
export function inTurn(work: () => Promise<unknown> | unknown): Promise<void> {
  const done = last.then(untilNoDialog).then(async () => void (await work()))
  last = done.catch(() => {})
  return done
}

let waiting: (() => void)[] = []

export async function untilNoDialog(): Promise<void> {
  while (isDialogOpen()) await new Promise<void>(resolve => waiting.push(resolve))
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
