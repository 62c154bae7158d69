// Runs long work so that nobody who types waits for it: between two of its steps a key press or a click goes first.
import type { Steps } from '../common/steps.ts'

/** What moves on the screen stands still this long at most. */
const SLICE_MS = 100

/** True when all is done; false when the user did something, the time is over, or there is something to show. */
export function workOn(steps: Steps<unknown>, time = SLICE_MS, hasNews = () => false): boolean {
  const end = performance.now() + time
  do if (steps.next().done) return true
  while (performance.now() < end && !isSomebodyWaiting() && !hasNews())
  return false
}

/** Every browser whose engine shows our windows can tell, although it is no standard. */
const isSomebodyWaiting = (): boolean =>
  (navigator as Navigator & { scheduling: { isInputPending(): boolean } }).scheduling.isInputPending()

/** Runs to the end in slices; false when `isStale` said to give up. */
export async function finish(steps: Steps<unknown>, isStale: () => boolean): Promise<boolean> {
  while (!isStale()) {
    if (workOn(steps)) return true
    await pause()
  }
  return false
}

/** Lets keys and clicks through. */
export const pause = (): Promise<void> => new Promise(resolve => setTimeout(resolve))

/** Lets the user see what was drawn: it is on the screen when the next frame begins. A hidden window has no frames. */
export const frameShown = (): Promise<void> =>
  new Promise(resolve => {
    requestAnimationFrame(() => requestAnimationFrame(() => setTimeout(resolve)))
    setTimeout(resolve, SLICE_MS)
  })
