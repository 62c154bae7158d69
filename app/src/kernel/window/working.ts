// Says in the top bar what the host is busy with; the window stays usable meanwhile.
import { part } from '../../page/dom.ts'
import { onNotice } from './qc.ts'

export function installWorking(): void {
  onNotice('working', what => {
    part('working').textContent = what
  })
}
