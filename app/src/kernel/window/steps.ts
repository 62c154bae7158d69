// Long work in steps, so that no key press waits for it: a generator yields where it may pause.

export type Steps<T> = Generator<void, T>

/** A key press that comes at the start of a slice waits this long at most. */
const SLICE_MS = 8

/** Works for one slice; true when all is done. */
export function workOn(steps: Steps<unknown>): boolean {
  const end = performance.now() + SLICE_MS
  while (performance.now() < end) if (steps.next().done) return true
  return false
}

/** Lets keys, clicks and drawing through, then goes on. */
const pause = (): Promise<void> => new Promise(resolve => setTimeout(resolve))

/** Runs to the end in slices; false when `isStale` said to give up. */
export async function finish(steps: Steps<unknown>, isStale: () => boolean): Promise<boolean> {
  while (!isStale()) {
    if (workOn(steps)) return true
    await pause()
  }
  return false
}
