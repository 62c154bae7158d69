// Reviews come one after the other, and never in place of a dialog in which the user is typing.
import { inTurns } from '../../kernel/common/turns.ts'
import { closeModal, isDialogOpen } from '../../page/dialogs.ts'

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
