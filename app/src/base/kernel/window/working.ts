// In the top bar, what the app is busy with while the window stays usable; and what failed meanwhile.
import { part } from '../../page/dom.ts'
import { showFailure } from '../../page/toast.ts'
import type { Steps } from '../common/steps.ts'
import { askHost, onNotice } from './host.ts'
import { EXT } from './registry.ts'
import { finish } from './steps.ts'
import { unfinished } from './unfinished.ts'

/** What lasts no longer is over before anybody has read of it. */
const SEEN_AFTER_MS = 300

interface Work {
  what: string
  cancel?: () => void
}

let ofHost: Work = { what: '' }
let own: Work | undefined

function showWork(): void {
  const { what, cancel } = own ?? ofHost
  part('working').textContent = what
  part('cancelWork').hidden = !cancel
}

/** Long work of the window itself. Nothing when the user has cancelled it, where that can be done. */
export async function whileWorking<Result>(
  what: string,
  steps: Steps<Result>,
  canCancel = false,
): Promise<{ result: Result } | undefined> {
  let done: { result: Result } | undefined
  function* work(): Steps<void> {
    done = { result: yield* steps }
  }
  let isCancelled = false
  const cancel = () => {
    isCancelled = true
  }
  const shown: Work = { what, ...(canCancel && { cancel }) }
  const seen = setTimeout(() => {
    own = shown
    showWork()
  }, SEEN_AFTER_MS)
  try {
    await unfinished(() => finish(work(), () => isCancelled))
    return done
  } finally {
    clearTimeout(seen)
    if (own === shown) own = undefined
    showWork()
  }
}

export function installWorking(): void {
  onNotice('working', (what, canCancel) => {
    ofHost = { what, ...(canCancel && { cancel: () => void askHost('working:cancel') }) }
    showWork()
  })
  EXT.actions['cancel-work'] = () => (own ?? ofHost).cancel?.()
  onNotice('failed', showFailure)
}
