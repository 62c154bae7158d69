// Whether the screen is about to change: who has it read out, and every test, waits until it shows the last change with
// all that the checks find.
import { part } from '../../page/dom.ts'
import { isChecking } from './flags.ts'

let inWork = 0

/** Does what the screen will show. */
export async function unfinished(work: () => Promise<unknown>): Promise<void> {
  inWork++
  tellWhetherDone()
  await work().finally(() => inWork--)
  tellWhetherDone()
}

export const tellWhetherDone = (): void => {
  part('main').ariaBusy = String(inWork > 0 || isChecking)
}
