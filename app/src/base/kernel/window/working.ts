// In the top bar, what the app is busy with while the window stays usable; and what failed meanwhile.
import { part } from '../../page/dom.ts'
import { showFailure } from '../../page/toast.ts'
import type { Steps } from '../common/steps.ts'
import { askHost, onNotice } from './host.ts'
import { EXT } from './registry.ts'
import { finish } from './steps.ts'

const say = (what: string, canCancel = false): void => {
  part('working').textContent = what
  part('cancelWork').hidden = !canCancel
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
  EXT.actions['cancel-work'] = () => askHost('working:cancel')
  onNotice('failed', showFailure)
}
