// The top bar says what takes a while, whether the host or the window is busy with it.
import { part } from '../../../base/page/dom.ts'
import { ACTIONS } from '../../../base/page/events.ts'
import { showFailure } from '../../../base/page/toast.ts'
import { askHost, onNotice } from './host.ts'

let ofHost = { what: '', canCancel: false }
const own: string[] = []

function show(): void {
  part('working').textContent = ofHost.what || (own.at(-1) ?? '')
  part('cancelWork').hidden = !ofHost.canCancel
}

export async function tellWorking<Result>(what: string, work: Promise<Result>): Promise<Result> {
  own.push(what)
  show()
  try {
    return await work
  } finally {
    own.splice(own.indexOf(what), 1)
    show()
  }
}

export function installWorking(): void {
  onNotice('working', (what, canCancel) => {
    ofHost = { what, canCancel }
    show()
  })
  ACTIONS['cancel-work'] = () => askHost('working:cancel')
  onNotice('failed', showFailure)
}
