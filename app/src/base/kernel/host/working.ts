// Tells the window what the host is busy with. While several works run, the one begun last shows.
import type { Host } from './host.ts'

export function tellWorking(tell: (what: string) => void): Host['working'] {
  const running: string[] = []
  return (what, work) => {
    running.push(what)
    tell(what)
    return work.finally(() => {
      running.splice(running.indexOf(what), 1)
      tell(running.at(-1) ?? '')
    })
  }
}
