// What the host says by itself: in the top bar what it is busy with, while the window stays usable, and what failed.
import { part } from '../../page/dom.ts'
import { showFailure } from '../../page/toast.ts'
import { onNotice } from './host.ts'

export function installWorking(): void {
  onNotice('working', what => {
    part('working').textContent = what
  })
  onNotice('failed', showFailure)
}
