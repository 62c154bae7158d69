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
  let make: (() => void) | undefined
  function* steps(): Steps<void> {
    while (!make) make = yield* untilChanged(work)
  }
  if (await whileWorking(what, steps(), true)) return make
  toast('Cancelled: nothing was changed')
  return undefined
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
