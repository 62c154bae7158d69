// The top bar says what takes a while, whether the host or the window is busy with it.
import { part } from '../../../base/page/dom.ts'
import { showFailure } from '../../../base/page/toast.ts'
import { onNotice } from './host.ts'

let ofHost = ''
const own: string[] = []

function show(): void {
  part('working').textContent = ofHost || (own.at(-1) ?? '')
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
  onNotice('working', what => {
    ofHost = what
    show()
  })
  onNotice('failed', showFailure)
}
