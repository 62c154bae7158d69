// One change of thousands of records. It is worked out in steps, between which keys and clicks get through, and can be
// cancelled; then it is made at once. So the data have all of it or nothing, and so has Undo.
import { toast } from '../../page/toast.ts'
import type { Steps } from '../common/steps.ts'
import { type Change, prepareChanges } from './changes.ts'
import { revision } from './database.ts'
import { whileWorking } from './working.ts'

/**
 * Answers what makes the change: call it at once, right before `commit`, which may name any record. Nothing when the
 * user has cancelled. `work` begins anew when the data have changed meanwhile.
 */
export async function workOut(what: string, work: () => Steps<readonly Change[]>): Promise<(() => void) | undefined> {
  const done = await whileWorking(what, upToDate(work), true)
  if (!done) toast('Cancelled: nothing was changed')
  return done?.result
}

function* upToDate(work: () => Steps<readonly Change[]>): Steps<() => void> {
  for (;;) {
    const make = yield* untilChanged(work)
    if (make) return make
  }
}

function* untilChanged(work: () => Steps<readonly Change[]>): Steps<(() => void) | undefined> {
  const begun = revision
  const steps = prepared(work)
  for (let step = steps.next(); revision === begun; step = steps.next()) {
    if (step.done) return step.value
    yield
  }
  return undefined
}

function* prepared(work: () => Steps<readonly Change[]>): Steps<() => void> {
  return yield* prepareChanges(yield* work())
}
