// Tells the window what the host is busy with. While several works run, the one begun last shows.
import type { Host } from './host.ts'

interface Running {
  what: string
  cancel?: () => void
}

type Telling = Pick<Host, 'working' | 'longWork'> & {
  /** Ends the last long work that was begun. */
  cancel(): void
}

export function tellWorking(tell: (what: string, canCancel: boolean) => void): Telling {
  const running: Running[] = []
  const tellLast = () => {
    const last = running.at(-1)
    tell(last?.what ?? '', last?.cancel !== undefined)
  }
  function during<Result>(one: Running, work: Promise<Result>): Promise<Result> {
    running.push(one)
    tellLast()
    return work.finally(() => {
      running.splice(running.indexOf(one), 1)
      tellLast()
    })
  }
  return {
    working: (what, work) => during({ what }, work),
    longWork(what, work) {
      const control = new AbortController()
      const one: Running = { what, cancel: () => control.abort() }
      const say = (text: string) => {
        one.what = text
        tellLast()
      }
      return during(one, work(say, control.signal))
    },
    cancel: () => running.findLast(({ cancel }) => cancel)?.cancel?.(),
  }
}
