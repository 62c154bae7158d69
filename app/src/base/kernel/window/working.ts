// In the top bar, what the app is busy with while the window stays usable; and what failed meanwhile.
import { part } from '../../page/dom.ts'
import { showFailure } from '../../page/toast.ts'
import type { Steps } from '../common/steps.ts'
import { onNotice } from './host.ts'
import { finish } from './steps.ts'

const say = (what: string): void => {
  part('working').textContent = what
}

/** Long work of the window itself. */
export async function whileWorking(what: string, steps: Steps<void>): Promise<void> {
  say(what)
  try {
    await finish(steps, () => false)
  } finally {
    say('')
  }
}

export function installWorking(): void {
  onNotice('working', say)
  onNotice('failed', showFailure)
}
